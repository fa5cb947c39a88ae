#!/usr/bin/env bash
# Usage: tools/check_includes.sh CORE SCENE ...
# The engine knows nothing of the game; an engine folder knows only those named before it; the
# game leaves the libraries to the engine. The compiler doesn't mind, so this test does.
set -euo pipefail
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
        grep -rnE '^ *#include [<"](SDL|AL/|al\.h|bt|Bullet|Recast|Detour|nlohmann|epoxy|EGL|ft2build|stb|jni)' game || true
)
if [ -n "$wrong" ]; then
    echo "These includes lead the wrong way (tools/check_includes.sh says which way is right):"
    echo "$wrong"
    exit 1
fi
