#!/usr/bin/env bash
# Usage: tools/lint.sh [FILE.cpp ...]
# Looks for usual mistakes (.clang-tidy) in these files, or in all of them. Needs clang-tidy.
set -euo pipefail
shopt -s globstar
root=$(dirname "$(dirname "$(realpath "${BASH_SOURCE[0]}")")")

[ $# != 0 ] || set -- "$root"/{engine,game}/**/*.cpp
cmake --preset lint -S "$root" >/dev/null
printf '%s\0' "$@" | xargs -0 -n 1 -P "$(nproc)" clang-tidy --quiet -p "$root/build/lint" 2>/dev/null
