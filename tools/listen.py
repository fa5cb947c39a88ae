#!/usr/bin/env python3
"""What a playthrough sounds like, measured: tools/listen.py crypt [another ...]

Says which tunes and other loops went on from when to when, where it is silent, and by how many decibels each warning
stands above the fight in its own octave: 5 are enough. For that the playthrough is recorded twice, once
with the warnings alone and once without them. Needs a built test program."""
import os
import re
import subprocess
import sys
import tempfile
import wave

try:
    import numpy
except ImportError:
    sys.exit("first install python3-numpy")

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
PROGRAM = os.path.join(ROOT, "build/test/veilgate")
OCTAVES = (250, 500, 1000, 2000, 4000)  # their middles; hertz
EAR = numpy.array([-9, -3, 0, 1, 1])  # how well it hears them; decibels
FRAME = 2048  # samples, some 0.05 s


def program_with(folder, is_heard):
    """A copy of the program that plays only the groups of sounds for which that holds."""
    assets = os.path.join(folder, "assets")
    os.makedirs(os.path.join(assets, "audio"))
    for name in os.listdir(os.path.join(ROOT, "assets")):
        if name != "audio":
            os.symlink(os.path.join(ROOT, "assets", name), os.path.join(assets, name))
    for name in os.listdir(os.path.join(ROOT, "assets/audio")):
        with open(os.path.join(ROOT, "assets/audio", name), "rb") as bank:
            content = bank.read()
        if name == "game.json":
            content = re.sub(rb'"(\w+)": {"volume": [\d.]+',
                             lambda group: group[0] if is_heard(group[1].decode())
                             else b'"%s": {"volume": 0' % group[1], content)
        with open(os.path.join(assets, "audio", name), "wb") as bank:
            bank.write(content)
    program = os.path.join(folder, "veilgate")
    with open(PROGRAM, "rb") as original, open(program, "wb") as copy:
        copy.write(original.read())
    os.chmod(program, 0o755)
    return program


def record(playthrough, is_heard):
    """Its log, and the power of each octave in each frame."""
    with tempfile.TemporaryDirectory() as folder:
        sound = os.path.join(folder, "heard.wav")
        script = os.path.join(ROOT, "assets/playthroughs", playthrough + ".txt")
        run = subprocess.run([program_with(folder, is_heard), "--headless", "--seed", "1", "--trace",
                              "--script", script, "--data", os.path.join(folder, "data"),
                              "--sound", sound], capture_output=True, text=True, check=False)
        with wave.open(sound) as file:
            rate = file.getframerate()
            samples = numpy.frombuffer(file.readframes(file.getnframes()), numpy.int16)
    samples = samples.reshape(-1, 2).mean(axis=1) / 32768
    frames = samples[:len(samples) // FRAME * FRAME].reshape(-1, FRAME)
    power = abs(numpy.fft.rfft(frames * numpy.hanning(FRAME)) / FRAME) ** 2
    pitch = numpy.fft.rfftfreq(FRAME, 1 / rate)
    octaves = [power[:, (pitch > middle / 2 ** 0.5) & (pitch < middle * 2 ** 0.5)].sum(axis=1)
               for middle in OCTAVES]
    return run.stdout + run.stderr, numpy.array(octaves), rate / FRAME


def decibels(power):
    return 10 * numpy.log10(power + 1e-12)


def tell_tunes(log, octaves, a_second):
    loops = re.findall(r"Sound: (\w+) went on from ([\d.]+) s to ([\d.]+) s", log)
    for name, begin, end in dict.fromkeys(loops):  # many fires of a place burn alike
        print(f"  {float(begin):7.1f} to {float(end):7.1f} s  {name}")
    silent = 0
    for frame, loud in enumerate(numpy.append(octaves.sum(axis=0), 1) > 1e-8):
        if not loud:
            silent += 1
            continue
        if silent > 3 * a_second:
            print(f"  silence of {silent / a_second:.1f} s at {(frame - silent) / a_second:.1f} s")
        silent = 0


def tell_warnings(log, warnings, fight, a_second):
    """Half a second of each against the four seconds before and after it."""
    with open(os.path.join(ROOT, "assets/audio/warnings.json"), encoding="utf-8") as bank:
        known = set(re.findall(r'"(\w+)": {"group": "warnings"', bank.read()))
    stands = {}
    for name, time in re.findall(r"Sound: (\w+) at ([\d.]+) s", log):
        begin = int(float(time) * a_second)
        heard = warnings[:, begin:begin + int(a_second / 2)]
        if name not in known or heard.shape[1] < 4:
            continue
        loudest = numpy.array([numpy.convolve(octave, numpy.ones(4) / 4, "valid").max()
                               for octave in heard])
        own = (decibels(loudest) + EAR).argmax()
        around = fight[own, max(0, begin - int(4 * a_second)):begin + int(4 * a_second)].mean()
        stands.setdefault(name, []).append((decibels(loudest[own]) - decibels(around), OCTAVES[own]))
    for name, times in sorted(stands.items(), key=lambda entry: numpy.median([t[0] for t in entry[1]])):
        above = numpy.median([time[0] for time in times])
        print(f"  {above:5.1f} dB above the fight, {len(times):3} times, "
              f"around {times[0][1]} Hz: {name}")


for one in sys.argv[1:] or sys.exit(__doc__):
    print(one)
    rest_log, rest, frames_a_second = record(one, lambda group: group != "warnings")
    tell_tunes(rest_log, rest, frames_a_second)
    own_log, own_sounds, frames_a_second = record(one, lambda group: group == "warnings")
    tell_warnings(own_log, own_sounds, rest, frames_a_second)
