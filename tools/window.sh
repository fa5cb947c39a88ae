#!/usr/bin/env bash
# Usage: tools/window.sh PROGRAM
# Plays as somebody at a desk does: in a real window, with keys from outside the game, and with a sound server
# whose outputs nobody hears. `tools/setup.sh sanitize` installs what that takes.
set -euo pipefail
program=$(realpath "$1")
if ! command -v pulseaudio >/dev/null; then
    echo "left out: $program in a real window, for want of PulseAudio"
    exit
fi
data=$(mktemp -d)
export XDG_RUNTIME_DIR=$data XDG_CONFIG_HOME=$data PULSE_SERVER=unix:$data/sound
export LP_NUM_THREADS=0  # on a busy machine Mesa's drawing threads now and then write into freed memory
unset SDL_VIDEODRIVER SDL_AUDIODRIVER ALSOFT_DRIVERS WAYLAND_DISPLAY
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$data"' EXIT

fail() {
    tail -n 20 "$data"/*.log "$data/saves/log.txt" || true
    echo "FAILED  $program in a real window: $1"
    exit 1
}

# Until it holds: a busy machine takes its time, and only what never comes is a fault.
patiently() {
    local end=$((SECONDS + 90))
    until "$@"; do
        [ "$SECONDS" -lt "$end" ] || return 1
        sleep 0.1
    done
}

# The loudest sample within a second at an output; nothing while that doesn't answer.
loudest() {
    timeout 1.2 parec -d "$1.monitor" --latency-msec=50 --format=u8 --rate=8000 --channels=1 2>/dev/null |
        od -An -v -tu1 -w1 |
        awk '{ far = $1 > 128 ? $1 - 128 : 128 - $1; if (far > most) most = far } END { if (NR) print most + 0 }'
}
isHeard() { [ "$(loudest "$1")" -gt 0 ] 2>/dev/null; }
isSilent() { [ "$(loudest "$1")" = 0 ]; }
plugIn() { pactl load-module module-null-sink sink_name="$1" >"$data/$1" && pactl set-default-sink "$1"; }
pullOut() { pactl unload-module "$(cat "$data/$1")"; }

hasEnded() { ! kill -0 "$1" 2>/dev/null; }

# Plays by itself, as the lines say that come in.
play() {
    cat >"$data/script"
    timeout -k 5 600 "$program" --headless --script "$data/script" --data "$data/saves" >"$data/game.log" 2>&1
}

Xvfb -displayfd 3 -screen 0 800x450x24 3>"$data/display" 2>"$data/x.log" &
patiently test -s "$data/display" || fail "no X server"
DISPLAY=:$(cat "$data/display")
export DISPLAY
openbox >"$data/openbox.log" 2>&1 &
pulseaudio -n --daemonize=no --exit-idle-time=-1 2>"$data/sound.log" \
    -L "module-native-protocol-unix auth-anonymous=1 socket=$data/sound" &
patiently plugIn speakers 2>/dev/null || fail "no sound server"

# He has been here before: that spares the opening. He wakes on a terrace with a wall around it, where each
# key takes him as far as that, however long it is held.
play <<<begin || fail "no game begins"
cat >"$data/script" <<'END_OF_SCRIPT'
begin
call ShowDoors AddItem currency
picture begun
wait at 123 -28 100
picture d
wait at 22 -129.5 100
picture s
wait at -80 -28 100
picture a
wait at 22 73 100
picture w
wait 600
END_OF_SCRIPT
timeout -k 5 600 "$program" --script "$data/script" --data "$data/saves" >"$data/game.log" 2>&1 &
game=$!
patiently test -f "$data/saves/pictures/begun.png" || fail "the game doesn't begin"
for key in d s a w; do
    xdotool keydown "$key"
    patiently test -f "$data/saves/pictures/$key.png" || fail "the key $key doesn't take him there"
    xdotool keyup "$key"
done

patiently isHeard speakers || fail "it is silent"
xmessage "Somebody writes" 2>"$data/other.log" &
patiently isSilent speakers || fail "it is heard while he is in another window"
kill $!
patiently isHeard speakers || fail "it is silent when he comes back"
plugIn headphones
patiently isHeard headphones || fail "it is not heard in the headphones that he plugs in"
pullOut headphones
patiently isHeard speakers || fail "it is silent once the headphones are gone"
pullOut speakers  # for a moment there is nothing left
plugIn speakers
patiently isHeard speakers || fail "it is silent with other speakers"

xdotool key alt+F4
patiently hasEnded "$game" || fail "its window doesn't close"
status=0
wait "$game" || status=$?  # 1: its script had more to play
[ "$status" -le 1 ] || fail "it crashes as it closes"
printf '%s\n' begin "expect record currency 1" | play || fail "what he has won is not in the slot"
echo "held    $program in a real window"
