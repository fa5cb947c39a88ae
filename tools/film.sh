#!/usr/bin/env bash
# Usage: tools/film.sh day|night [STRETCH…]
# Plays the stretches of the journey side by side, with the saves that tools/journey.sh has left, and prints
# where the picture shows nothing, loses the player or jumps (game/playthroughs/film.cpp). What is told at
# 95.2 s is seen with `--seconds 95.2 --shot FILE.png`. GAME names another program, JOBS how many at once.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
time=${1:?day or night}
shift
[ "$time" = day ] && other=night || other=day

film() { # stretch, the one before
    local data status=0; data=$(mktemp -d)
    if [ -n "${2-}" ]; then cp -r "build/journey/$time/$2/." "$data"; fi
    { echo film; cat "assets/playthroughs/journey/$1.txt"; } >"$data/film.txt"
    timeout 1800 "$game" --headless --script "$data/film.txt" --data "$data" >"$data/log" 2>&1 || status=$?
    {
        grep -a '^FILM \|^ERROR: Playthrough' "$data/log" || true
        [ "$status" = 0 ] || echo "ended with $status"
    } | sed "s/^/$1, $time: /" | tee "$data/told"
    [ ! -s "$data/told" ] || status=1
    rm -rf "$data"
    return "$status"
}
export -f film
# Without drawing threads: on a busy machine Mesa's now and then write into memory that is free by then.
export time game=${GAME:-build/play/veilgate} LP_NUM_THREADS=0

before=
for script in assets/playthroughs/journey/*.txt; do
    stretch=$(basename "$script" .txt)
    [[ $stretch != *.$other ]] || continue
    if [ $# = 0 ] || [[ " $* " = *" $stretch "* ]]; then echo "$stretch${before:+ $before}"; fi
    before=$stretch
done | xargs -P "${JOBS:-$(nproc)}" -L 1 bash -c 'film "$@"' _
