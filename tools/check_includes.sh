#!/usr/bin/env bash
# Usage: tools/check_includes.sh CORE SCENE ...
# The engine knows nothing of the game; an engine folder knows only those named before it; the
# game leaves the libraries to the engine. The compiler doesn't mind, so this test does.
#
# The game's folders are floors, too: each knows those before it in this list, and those on its own
# line. Who has to reach higher raises an Event, as Pot::broke, or calls an operation that those above
# override, as Damageable::Swallow.
floors="
    core platform
    input_camera actors ai weapons rooms ui/hud
    effects
    world/signals
    places
    ui
    story
    world
    battles
    enemies
    bosses
    examples
    platform/devtools
    playthroughs"
set -euo pipefail
export LC_ALL=C
cd "$(dirname "${BASH_SOURCE[0]}")/.."

wrong=$(
    later=("$@")
    for folder in "$@"; do
        later=("${later[@]:1}")
        [ -d "engine/$folder" ] || continue
        forbidden=$(IFS='|'; echo "game|${later[*]/#/engine/}")
        grep -rnE "^ *#include \"(${forbidden%|})/" "engine/$folder" || true
    done
    [ ! -d game ] ||
        grep -rnE '^ *#include [<"](SDL|AL/|al\.h|bt|Bullet|Recast|Detour|nlohmann|epoxy|EGL|ft2build|stb)' game || true
)
if [ -n "$wrong" ]; then
    echo "These includes lead the wrong way (tools/check_includes.sh says which way is right):"
    echo "$wrong"
    exit 1
fi
[ -d game ] || exit 0

looking_up=$(grep -roE '^ *#include "game/[^"]+' game | awk -v floors="${floors//$'\n'/|}" '
    BEGIN {
        for (i = split(floors, lines, "|"); i > 0; --i)
            for (k = split(lines[i], names, " "); k > 0; --k) floor[names[k]] = i
    }
    function folder(path,  parts) {
        split(path, parts, "/")
        return (parts[2] "/" parts[3]) in floor ? parts[2] "/" parts[3] : parts[2]
    }
    {
        split($0, found, /: *#include "/)
        from = folder(found[1]); to = folder(found[2])
        if (found[1] == "game/main.cpp") next
        if (!(from in floor)) print found[1] " lies in a folder that is no floor"
        else if (floor[to] > floor[from]) print found[1] " includes " found[2]
    }' | sort -u)
if [ -n "$looking_up" ]; then
    echo "These look up to a higher floor (tools/check_includes.sh has their order):"
    echo "$looking_up"
    exit 1
fi
