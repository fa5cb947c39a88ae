#!/usr/bin/env bash
# Usage: tools/flood.sh LEVEL [STRIDE]
# Walks and rolls from every place that the player can get to in a level, one in each STRIDE units (1), and
# says from where he falls for ever or never gets out again. GAME names another program.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
level=${1:?the name of a level} stride=${2:-1}
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
# Enemies who stand still may fall and complain; that is for the playthroughs to judge.
printf '%s\n' "scene $level" 'allow error ""' 'wait 9' "flood $stride" >"$data/flood.txt"
if timeout 1800 "${GAME:-build/play/veilgate}" --headless --script "$data/flood.txt" --data "$data" \
    >"$data/log" 2>&1 && ! grep -aE '^ERROR: flood: ' "$data/log"; then
    echo "held    flood $level"
else
    tail -n 3 "$data/log"
    echo "FAILED  flood $level"
    exit 1
fi
