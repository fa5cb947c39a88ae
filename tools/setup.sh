#!/usr/bin/env bash
# Usage: tools/setup.sh PRESET
# Installs the Debian packages that are missing, then builds a preset of CMakePresets.json into
# build/PRESET. Used by ./play, ./test and .ci/run.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."
preset=$1

packages=(
    g++ cmake ninja-build pkg-config ccache mold           # build
    libglm-dev nlohmann-json3-dev                          # maths, scene files
    libbullet-dev librecast-dev                            # physics, paths
    libsdl2-dev libopenal-dev                              # window and devices, sound
    libepoxy-dev libegl-dev libgl1-mesa-dri libstb-dev     # picture
    libfreetype-dev libharfbuzz-dev libfontconfig-dev      # text
    fonts-noto-core fonts-noto-cjk fonts-vollkorn          # letters of all the game's languages
    libgtest-dev libbenchmark-dev python3                  # tests
)
case $preset in
    test | sanitize) packages+=(default-jdk-headless) ;;  # the tests of the player's service
esac

install_missing_packages() {
    local installed missing as_root=()
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null |
        sed -n 's/^installed //p') || true
    missing=$(printf '%s\n' "${packages[@]}" | grep -vxF -f <(echo "$installed")) || return 0

    echo "Veilgate is built and run with these Debian packages, which this machine lacks:"
    echo "   " $missing
    if [ "$(id -u)" != 0 ]; then
        if ! command -v sudo >/dev/null; then
            echo "Only root can install them, and there is no sudo here. Please run as root:"
            echo "    apt-get update && apt-get install" $missing
            exit 1
        fi
        as_root=(sudo)
    fi
    echo "Installing them with apt-get."
    as_root+=(env DEBIAN_FRONTEND=noninteractive
        apt-get -qq -o Dpkg::Use-Pty=0 -o DPkg::Lock::Timeout=600)
    # A list that can't be fetched need not be one that matters here: the install will tell.
    "${as_root[@]}" update || true
    "${as_root[@]}" install -y --no-install-recommends $missing
}

if command -v dpkg-query >/dev/null; then
    install_missing_packages
else
    echo "This is no Debian system, so nothing is installed. Needed are:" "${packages[@]}"
fi

# One build at a time in a folder, also when two terminals ask for it.
if ! { mkdir -p build && : >>"build/$preset.lock"; } 2>/dev/null; then
    echo "$(id -un) may not write to $PWD/build, perhaps because root has built there before."
    echo "This gives it back:  sudo chown -R $(id -un) $PWD/build"
    exit 1
fi
exec 9>"build/$preset.lock"
flock 9

cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset"
