#!/usr/bin/env bash
# Usage: tools/mash.sh SEED [ROUNDS [SITUATION [RATE]]]
# Presses buttons at random, and prints each round after which the player can't go on as before
# (game/playthroughs/random_hands.cpp), with what plays it again. A single round tells its whole log and
# leaves its last picture in build/mash.png. SITUATION is
#     lvl_Crypt                a level, beside anything
#     "lvl_Crypt Ladder"       beside something of this type
#     yeti                     a duel of assets/playthroughs/duels
#     day/20_king              a save that tools/journey.sh has left, beside anything
# Without it the number of the round chooses a level, without RATE 20, 60 or 144 frames a second. GAME
# names another program, JOBS how many at once.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
[ $# -gt 0 ] || { sed -n '2,/^set/s/^# \?//p' "tools/${0##*/}"; exit 1; }
first=$1 rounds=${2:-1}
export rounds situation=${3-} rate=${4-} game=${GAME:-build/play/veilgate} LP_NUM_THREADS=0
# Sines differ by a hair between processors, and from there on all else.
export GLIBC_TUNABLES=glibc.cpu.hwcaps=-FMA,-AVX2

write_script() { # situation rate seed
    local duel=assets/playthroughs/duels/$1.txt level thing
    if [ -f "$duel" ]; then
        sed "s/^scene .*/&\nrate $2/; s/^duel .*/mash $3/; /^mash/q" "$duel"
    elif [ -d "build/journey/$1" ]; then
        printf '%s\n' "rate $2" begin "mash $3 any"
    else
        read -r level thing <<<"$1"
        printf '%s\n' "scene $level" "rate $2" "wait scene $level" 'wait 1' "mash $3 ${thing:-any}"
    fi
}

round() { # seed
    local levels=(assets/scenes/lvl*.json) rates=(20 60 144) where=$situation pace=$rate data shot=()
    [ -n "$where" ] || where=$(basename "${levels[$1 % ${#levels[@]}]}" .json)
    [ -n "$pace" ] || pace=${rates[$1 / ${#levels[@]} % 3]}
    [ "$rounds" != 1 ] || shot=(--shot build/mash.png)
    data=$(mktemp -d)
    if [ -d "build/journey/$where" ]; then cp -r "build/journey/$where/." "$data"; fi
    write_script "$where" "$pace" "$1" >"$data/mash"
    local status=0
    timeout 600 "$game" --headless --script "$data/mash" --data "$data" "${shot[@]}" \
        >"$data/log" 2>&1 || status=$?
    if grep -aq "the game ended before" "$data/log"; then status=0; fi  # he has chosen "Quit"
    [ "$rounds" != 1 ] || cat "$data/log"
    [ $status = 0 ] || echo "FAILED  tools/mash.sh $1 1 '$where' $pace  #" \
        "$(grep -am 1 '^ERROR' "$data/log" | sed "s#$data/mash: ##" | grep . || echo "ended with $status")"
    rm -rf "$data"
    return "$((status > 0))"
}
export -f write_script round

seq "$first" $((first + rounds - 1)) | xargs -P "${JOBS:-3}" -L 1 bash -c 'round "$@"' _
echo "held    tools/mash.sh $*, $game"
