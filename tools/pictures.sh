#!/usr/bin/env bash
# Usage: tools/pictures.sh
# Takes the pictures of README.md again, into docs/pictures: moments of the journey, with the saves that
# `tools/journey.sh day` and `tools/journey.sh night` have left. Once a change has moved a moment, look for
# its new second here. Needs ImageMagick; GAME names another program.
set -euo pipefail
cd "$(dirname "$(realpath "${BASH_SOURCE[0]}")")/.."
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT

while read -r name time stretch second; do
    for save in "build/journey/$time"/*/; do
        if [[ $(basename "$save") < $stretch ]]; then before=$save; fi
    done
    rm -rf "${data:?}"/*
    cp -r "$before." "$data"
    # It ends in the middle of the playthrough, which then hasn't held.
    "${GAME:-build/play/veilgate}" --headless --script "assets/playthroughs/journey/$stretch.txt" \
        --data "$data" --seconds "$second" --shot "$data/picture.png" >"$data/log" 2>&1 </dev/null || true
    convert "$data/picture.png" -define jpeg:extent=110kb "docs/pictures/$name.jpg"
done <<END
title      day    34_after      7.2
flower     day    18_flower     42.4
graveyard  night  05_graveyard  118
library    day    13_library    19
fortress   day    24_redeemer   26
END
