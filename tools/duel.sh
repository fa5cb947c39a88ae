#!/usr/bin/env bash
# Lets a player who learns fight a boss where he is met, and one who only strikes, at 20, 60 and 144 frames a
# second: how long it takes, how often he is hurt, and what the boss did. A duel is a script in
# assets/playthroughs/duels.
#   tools/duel.sh                               all of them
#   SEEDS="1 2 3 4" MANNERS=learn RATES=60 tools/duel.sh yeti witch
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
game=${GAME:-build/play/veilgate}
[ -x "$game" ] || { echo "first build it: tools/setup.sh play"; exit 1; }
duels=assets/playthroughs/duels
if [ $# = 0 ]; then
    # shellcheck disable=SC2046
    set -- $(basename -s .txt $duels/*.txt)
fi

bout() { # boss manner rate seed
    local folder; folder=$(mktemp -d)
    sed -E "s/^scene .*/&\nrate $3/; s/^(duel \S+ \S+)/\1 $2/" "$duels/$1.txt" >"$folder/script.txt"
    "$game" --headless --seed "$4" --script "$folder/script.txt" --data "$folder" >"$folder/log" 2>&1 || true
    local told; told=$(grep -ohE 'DUEL .*' "$folder/log" | sed -E 's/^DUEL (\S+) \S+/\1/') ||
        told="FAILED $(grep -i error "$folder/log" | tail -1)"
    printf '%-14s %-6s %3s #%s %s\n' "$1" "$2" "$3" "$4" "$told"
    rm -rf "$folder"
}
export -f bout
export game duels
for boss in "$@"; do
    for manner in ${MANNERS:-learn strike}; do
        for rate in ${RATES:-20 60 144}; do
            for seed in ${SEEDS:-1 2}; do echo "$boss $manner $rate $seed"; done
        done
    done
done | xargs -P "${JOBS:-4}" -L 1 bash -c 'bout "$@"' bout
