#!/usr/bin/env bash
# Usage: tools/journey.sh day|night [FIRST]
# Plays from the title to the credits with one save, as assets/playthroughs/journey tells, a stretch after
# the other; those that end in .day or .night only at that time. By day the player has keyboard and mouse, by
# night a pad. The saves after each stretch stay in build/journey: `tools/journey.sh day 23` goes on with the
# 23rd stretch. GAME names another program.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
time=${1:?day or night} first=${2:-}
game=${GAME:-build/play/veilgate}
saves=build/journey/$time
if [ "$time" = day ]; then other=night hands=mouse; else other=day hands=pad; fi

mkdir -p "$saves"
before=
for script in assets/playthroughs/journey/*.txt; do
    stretch=$(basename "$script" .txt)
    [[ $stretch != *.$other ]] || continue
    if [[ $stretch > $first ]]; then
        rm -rf "${saves:?}/$stretch"
        if [ -n "$before" ]; then cp -r "$saves/$before" "$saves/$stretch"; fi
        { echo "hands $hands"; cat "$script"; } >"$saves/$stretch.txt"
        if ! timeout 1800 "$game" --headless --script "$saves/$stretch.txt" --data "$saves/$stretch" \
            >"$saves/$stretch.log" 2>&1; then
            tail -n 60 "$saves/$stretch.log"
            echo "FAILED  $game $script, by $time"
            exit 1
        fi
        echo "held    $game $script, by $time"
    fi
    before=$stretch
done
