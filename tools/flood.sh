#!/usr/bin/env bash
# Usage: tools/flood.sh LEVEL [STRIDE]
# Walks and rolls from every place that the player can get to in a level, one in each STRIDE units (1), and
# says from where he falls for ever or never gets out again. GAME names another program.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
level=$1 stride=${2:-1}
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
printf '%s\n' "scene $level" 'wait 9' "flood $stride" >"$data/flood.txt"
if timeout 1800 "${GAME:-build/play/veilgate}" --headless --script "$data/flood.txt" --data "$data" \
    >"$data/log" 2>&1; then
    echo "held    flood $level"
else
    grep -E '^ERROR: ' "$data/log" || tail "$data/log"
    echo "FAILED  flood $level"
    exit 1
fi
