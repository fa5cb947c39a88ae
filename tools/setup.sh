#!/usr/bin/env bash
# Usage: tools/setup.sh PRESET
# Installs the Debian packages that are missing, then builds a preset of CMakePresets.json into
# build/PRESET. Used by ./play, ./test and .ci/run.
set -euo pipefail
cd -P "$(dirname "${BASH_SOURCE[0]}")/.."
preset=${1:?play, test or sanitize}

interrupted() {
    echo "Interrupted. The next time goes on from here."
    exit 130
}
trap interrupted INT

packages=(
    g++ cmake ninja-build pkg-config                       # build
    libglm-dev nlohmann-json3-dev                          # maths, scene files
    libbullet-dev librecast-dev                            # physics, paths
    libsdl2-dev libopenal-dev                              # window and devices, sound
    libepoxy-dev libegl-dev libgl1-mesa-dri libstb-dev     # picture
    libfreetype-dev libharfbuzz-dev libfontconfig-dev      # text
    fonts-noto-core fonts-noto-cjk fonts-vollkorn          # letters of all the game's languages
)
[ "$preset" = play ] || packages+=(
    ccache mold                                            # to build again and again
    libgtest-dev libbenchmark-dev python3                  # tests
)
case $preset in
    test | sanitize) packages+=(default-jdk-headless) ;;  # the tests of the player's service
esac
if [ "$preset" = sanitize ]; then
    packages+=(xvfb openbox xdotool x11-utils pulseaudio-utils)  # tools/window.sh
    # PulseAudio would drive out PipeWire, and with it the sound of whoever works here.
    command -v pipewire-pulse >/dev/null || packages+=(pulseaudio)
fi

# Reads what apt-get reports on its work and shows how far it is: one line that changes on a
# terminal, one for each quarter elsewhere. Its status tells whether Ctrl+C was pressed meanwhile.
show_progress() {
    local kind percent step= now before= stopped=
    trap 'stopped=1; [ "$step" != Installed ] || echo " Stopping as soon as the packages are whole."' INT
    while IFS=: read -r kind _ percent _; do
        case $kind in
            dlstatus) step="Fetched" ;;
            pmstatus) step="Installed" ;;
            "Waiting for cache lock") step="Waiting until another installation is over," percent=0 ;;
            *) continue ;;
        esac
        percent=${percent%%.*}
        [ -t 1 ] || percent=$((percent / 25 * 25))
        now="$step $percent %"
        [ "$now" = "$before" ] && continue
        before=$now
        if [ -t 1 ]; then printf '\r\033[K    %s' "$now"; else echo "    $now"; fi
    done
    if [ -t 1 ]; then printf '\r\033[K'; fi
    [ -z "$stopped" ] || return 130
}

# Goes on after a failure, but not after Ctrl+C: sudo may keep that for the command alone.
try() {
    "$@" >>"$log" 2>&1 || [ $? != 130 ] || interrupted
}

install_missing_packages() {
    local installed missing torn as_root=() log sizes
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null |
        sed -n 's/^installed //p') || true
    missing=$(printf '%s\n' "${packages[@]}" | grep -vxF -f <(echo "$installed")) || return 0

    echo "Veilgate is built and run with these Debian packages, which this machine lacks:"
    echo "   " $missing
    if [ "$(id -u)" != 0 ]; then
        if ! { command -v sudo >/dev/null && sudo true; }; then
            echo "Only root can install them, and $(id -un) has no right to sudo here. Please run as root:"
            echo "    apt-get update && apt-get install --no-install-recommends" $missing
            exit 1
        fi
        as_root=(sudo)
    fi
    as_root+=(env DEBIAN_FRONTEND=noninteractive LC_ALL=C)
    # With its own terminal for dpkg, as it has by default, apt-get keeps Ctrl+C from tearing a package
    # in the middle.
    local get=("${as_root[@]}" apt-get -q -o DPkg::Lock::Timeout=600 -o APT::Status-Fd=1
        --no-install-recommends)
    log=$(mktemp -t veilgate-packages.XXXXXX)

    # What an interrupted installation has left half done. Where nothing is, this does nothing.
    try "${as_root[@]}" dpkg --configure -a
    torn=$(dpkg-query -W -f '${db:Status-Eflag} ${binary:Package}\n' | sed -n 's/^reinstreq //p')
    [ -z "$torn" ] || missing="--reinstall $torn $missing"
    # A list that can't be fetched need not be one that matters here: the install will tell.
    try "${get[@]}" update
    sizes=$("${get[@]}" install --fix-broken --assume-no $missing 2>>"$log" |
        sed -n 's/^Need to get \(.*\) of archives.*/\1 to fetch/p; s/^After.*, \(.*\) of add.*/\1 on disk/p') || true
    [ -z "$sizes" ] || echo "Installing them with all that they need:" ${sizes/fetch/fetch,}

    local status=0
    "${get[@]}" install --fix-broken -y $missing 2>>"$log" | tee -ai "$log" | show_progress || status=$?
    if [ "$status" = 130 ]; then interrupted; fi
    if [ "$status" != 0 ]; then
        if grep -qE 'Failed to fetch|Unable to fetch' "$log"; then
            echo "They could not be fetched. Is this machine connected to the internet?"
        else
            grep '^E:' "$log" || true
        fi
        echo "What apt-get said is in $log"
        exit 1
    fi
    rm -f "$log"
}

if command -v dpkg-query >/dev/null; then
    install_missing_packages
else
    echo "This is no Debian system, so nothing is installed. Needed are:" "${packages[@]}"
fi

# One build at a time in a folder, also when two terminals ask for it.
if ! { mkdir -p build && : >>"build/$preset.lock"; } 2>/dev/null; then
    folder=$PWD
    [ ! -d build ] || folder+=/build
    echo "$(id -un) may not write to $folder, perhaps because root has made it."
    echo "This gives it back:  sudo chown -R $(id -un) $folder"
    exit 1
fi
exec 9>"build/$preset.lock"
flock 9

# A build folder belongs to the place where it was made: this one may have been moved since.
fresh=()
if [ -f "build/$preset/CMakeCache.txt" ] &&
    ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$(pwd -P)" "build/$preset/CMakeCache.txt"; then
    fresh=(--fresh)
fi
cmake --preset "$preset" "${fresh[@]}" >/dev/null
cmake --build --preset "$preset"
