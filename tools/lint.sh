#!/usr/bin/env bash
# Usage: tools/lint.sh [FILE.cpp ...]
# Looks for usual mistakes (.clang-tidy) in these files, or in all of them.
set -euo pipefail
shopt -s globstar
command -v clang-tidy >/dev/null || { echo "first install clang-tidy"; exit 1; }
root=$(dirname "$(dirname "$(realpath "${BASH_SOURCE[0]}")")")

[ $# != 0 ] || set -- "$root"/{engine,game}/**/*.cpp
cmake --preset lint -S "$root" >/dev/null
printf '%s\0' "$@" | xargs -0 -n 1 -P "$(nproc)" clang-tidy --quiet -p "$root/build/lint" 2>/dev/null
