#!/usr/bin/env bash
# Lets enemies fight alone against a player who stands, circles or strikes, at 20, 60 and 144 frames a
# second, and prints what came of it: whoever adds an enemy sees here whether it hits and can be hit,
# stays in the level, and leaves a soul.
#   tools/spar.sh                                  all of them, a minute each
#   SECONDS_EACH=120 MANNERS=circle tools/spar.sh enemies/grunt
set -euo pipefail
cd "$(dirname "$0")/.."
game=${GAME:-build/test/veilgate}
[ -x "$game" ] || { echo "first build it: tools/setup.sh test"; exit 1; }
seconds=${SECONDS_EACH:-60}
if [ $# = 0 ]; then
    # shellcheck disable=SC2046
    set -- $(cd assets/templates && grep -rl '"type": "AI_[A-Z]' enemies --include='*.json' |
        grep -vE 'newborn|/any|/fighter|on_stilts|slimes/small_sludge' | sed 's/\.json$//' | sort)
fi

bout() { # enemy manner rate
    local folder; folder=$(mktemp -d)
    printf 'scene examples/ring\nrate %s\nwait scene examples/ring\nwait 1\nspar %s %s %s\n' \
        "$3" "$1" "$seconds" "$2" > "$folder/script.txt"
    "$game" --headless --script "$folder/script.txt" --data "$folder" > "$folder/log" 2>&1 || true
    local told; told=$(grep -ohE 'SPAR .*' "$folder/log") ||
        told="$1 $2: FAILED $(grep -iE 'error' "$folder/log" | tail -1)"
    printf '%-4s%s\n' "$3" "${told#SPAR }"
    rm -rf "$folder"
}
export -f bout
export game seconds
for enemy in "$@"; do
    for manner in ${MANNERS:-stand circle strike}; do
        for rate in 20 60 144; do echo "$enemy $manner $rate"; done
    done
done | xargs -P "${JOBS:-4}" -L 1 bash -c 'bout "$@"' bout
