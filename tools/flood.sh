#!/usr/bin/env bash
# Usage: tools/flood.sh LEVEL [STRIDE [SAVE]]
# Looks for what loses the player in a level: corners between props out of which he can't walk, and then, from
# every place that he can get to, one in each STRIDE units (1), falls without end and ways of no return.
# STRIDE 0: only the corners. With SAVE, a folder as tools/journey.sh leaves it, the level is as that player
# finds it: late deeds open doors and put things up. GAME names another program.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
level=${1:?the name of a level} stride=${2:-1} save=${3-}
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
{
    # Enemies who stand still may fall and complain; that is for the playthroughs to judge.
    if [ -n "$save" ]; then
        cp -r "$save/." "$data"
        printf '%s\n' 'allow error ""' begin "travel $level" "wait scene $level"
    else
        printf '%s\n' "scene $level" 'allow error ""'
    fi
    printf '%s\n' 'wait 9' corners
    if [ "$stride" != 0 ]; then echo "flood $stride"; fi
} >"$data/flood.txt"
if timeout 1800 "${GAME:-build/play/veilgate}" --headless --script "$data/flood.txt" --data "$data" \
    >"$data/log" 2>&1 && ! grep -aE '^ERROR: (corners|flood): ' "$data/log"; then
    echo "held    flood $*"
else
    tail -n 3 "$data/log"
    echo "FAILED  flood $*"
    exit 1
fi
