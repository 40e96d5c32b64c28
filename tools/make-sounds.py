#!/usr/bin/env python3
"""Makes every sound file of content/sounds, from nothing but arithmetic.

    tools/make-sounds.py            all of them
    tools/make-sounds.py music ui   those whose name begins so

Needs oggenc (vorbis-tools). A sound is a list of samples. A `Loop` is one whose end runs on into its beginning:
whatever sticks out behind its end, also an echo, sounds at its start.
"""

import array
import math
import multiprocessing
import pathlib
import random
import subprocess
import sys

RATE = 48000
SOUNDS = {}  # name -> (function, peak)


def sound(name, peak=0.5):
    """Declares a sound file; `peak` is its loudest sample."""
    def add(make):
        SOUNDS[name] = (make, peak)
        return make
    return add


# ---- Canvas ----

class Take(list):
    """Samples that grow as sounds are laid into them."""

    def lay(self, samples, at=0.0, volume=1.0):
        start = int(at * RATE)
        self.extend([0.0] * (start + len(samples) - len(self)))
        for i, sample in enumerate(samples, start):
            self[i] += sample * volume
        return self


class Loop(list):
    def __init__(self, seconds):
        super().__init__([0.0] * int(seconds * RATE))

    def lay(self, samples, at=0.0, volume=1.0):
        start, length = int(at * RATE), len(self)
        for i, sample in enumerate(samples, start):
            self[i % length] += sample * volume
        return self


def echo(take, delays=((0.031, 0.30), (0.047, 0.27), (0.061, 0.23), (0.083, 0.2)), tail=1.2, volume=0.25):
    """A small soft room."""
    rounds = 2 if isinstance(take, Loop) else 1
    dry = list(take) if rounds == 2 else list(take) + [0.0] * int(tail * RATE)
    wet = [0.0] * len(dry)
    for seconds, share in delays:
        length = int(seconds * RATE)
        feedback = 0.001 ** (seconds / tail)
        line, at, dull = [0.0] * length, 0, 0.0
        for turn in range(rounds):  # the second time round a loop, its end already sounds
            for i, sample in enumerate(dry):
                out = line[at]
                dull += 0.35 * (out - dull)
                line[at] = sample + dull * feedback
                at = at + 1 if at + 1 < length else 0
                if turn == rounds - 1:
                    wet[i] += out * share
    take[:] = [a + b * volume * 4 for a, b in zip(dry, wet)]
    return take


# ---- Voices ----

NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def pitch(name):
    """"F#4" -> hertz."""
    steps = NOTES[name[0]] + name.count("#") - name.count("b") + 12 * int(name[-1])
    return 440.0 * 2 ** ((steps - 57) / 12)


def wave(*harmonics):
    """One turn of a tone with these loudnesses of its harmonics."""
    size = 2048
    return [sum(loud * math.sin(2 * math.pi * i * (n + 1) / size) for n, loud in enumerate(harmonics))
            for i in range(size + 1)]


FLUTE = wave(1, 0.35, 0.12, 0.04)
REED = wave(1, 0.7, 0.55, 0.42, 0.3, 0.22, 0.14, 0.08)
BRIGHT = wave(1, 0.6, 0.45, 0.3, 0.2, 0.12, 0.07)
ROUND = wave(1, 0.12)


def blown(table, hertz, seconds, attack=0.05, release=0.09, vibrato=0.004, breath=0.0, speed=5.2):
    """A held tone: flute or harmonica."""
    noise = random.Random(int(hertz))
    out, phase, air = [], 0.0, 0.0
    length = int(seconds * RATE)
    for i in range(length):
        t = i / RATE
        loud = min(t / attack, 1.0, (length - i) / RATE / release)
        loud = loud * loud * (3 - 2 * loud)
        sway = math.sin(2 * math.pi * speed * t) * min(t / 0.4, 1.0)
        phase = (phase + hertz * (1 + vibrato * sway) / RATE) % 1.0
        air += 0.2 * (noise.uniform(-1, 1) - air)
        out.append(loud * ((1 + 0.08 * sway) * table[int(phase * 2048)] + breath * air))
    return out


def plucked(hertz, seconds=1.2, hardness=0.5):
    """A string, or with little hardness a soft mallet."""
    out, phase = [], 0.0
    length = int(seconds * RATE)
    for i in range(length):
        t = i / RATE
        phase = (phase + hertz / RATE) % 1.0
        at = int(phase * 2048)
        edge = hardness * math.exp(-9 * t)
        loud = min(t / 0.003, 1.0) * math.exp(-3.2 * t) * min((length - i) / RATE / 0.1, 1.0)
        out.append(loud * (edge * BRIGHT[at] + (1 - edge) * ROUND[at]))
    return out


def thump(high, low, seconds, fall=30.0):
    """A struck skin: a tone that falls quickly."""
    out, phase = [], 0.0
    length = int(seconds * RATE)
    for i in range(length):
        t = i / RATE
        phase += (low + (high - low) * math.exp(-fall * t)) / RATE
        loud = min(t / 0.002, 1.0) * math.exp(-5 * t / seconds) * min((length - i) / RATE / 0.02, 1.0)
        out.append(loud * math.sin(2 * math.pi * phase))
    return out


def rustle(seconds, low, high, seed, attack=0.005, grains=0.0):
    """Noise between two pitches that swells and dies; `grains` makes it crumble."""
    noise = random.Random(seed)
    a, b = 1 - math.exp(-2 * math.pi * high / RATE), 1 - math.exp(-2 * math.pi * low / RATE)
    out, upper, lower, grain = [], 0.0, 0.0, 1.0
    length = int(seconds * RATE)
    for i in range(length):
        t = i / RATE
        upper += a * (noise.uniform(-1, 1) - upper)
        lower += b * (upper - lower)
        if grains and i % 480 == 0:
            grain = 1 - grains * noise.random()
        loud = min(t / attack, 1.0) * math.exp(-4.5 * t / seconds) * min((length - i) / RATE / 0.01, 1.0)
        out.append(loud * grain * (upper - lower))
    return out


def tune(take, voice, score, beat, volume=1.0, at=0.0):
    """Lays "D5:2 A4 -:1 B4:.5" into a take: notes with their beats, 1 unless said, "-" for a rest."""
    for word in score.replace("|", " ").split():
        name, _, beats = word.partition(":")
        beats = float(beats or 1)
        if name != "-":
            take.lay(voice(pitch(name), beats * beat), at, volume)
        at += beats * beat
    return take


def flute(hertz, seconds):
    return blown(FLUTE, hertz, seconds + 0.03, breath=0.25)


def harmonica(hertz, seconds):
    return blown(REED, hertz, seconds + 0.02, attack=0.035, vibrato=0.003, speed=6)


def string(hertz, seconds):
    return plucked(hertz, max(seconds, 1.4))


# ---- The interface: wood, paper and small bells ----

def knock(*notes, gap=0.06, hardness=0.35, seconds=0.35):
    take = Take()
    for i, note in enumerate(notes):
        take.lay(plucked(pitch(note), seconds, hardness), i * gap)
    return take


for name, notes in {"hover": ["A5"], "click": ["E5", "A5"], "back": ["A5", "E5"], "deny": ["D#4", "D4"],
                    "left": ["D5"], "right": ["F#5"], "check": ["D5", "F#5"], "uncheck": ["F#5", "D5"],
                    "tab": ["B4"]}.items():
    sound("ui/" + name, 0.12 if name == "hover" else 0.25)(lambda notes=notes: knock(*notes))

for name, notes in {"item": ["D5", "F#5", "A5", "D6"], "quest-new": ["A4", "D5", "F#5"],
                    "quest-complete": ["D5", "F#5", "A5", "F#5", "A5", "D6"],
                    "level-up": ["D5", "E5", "F#5", "A5", "B5", "D6"], "start": ["D4", "A4", "D5", "A5"],
                    "swap": ["G5", "D5", "G5"]}.items():
    sound("ui/" + name, 0.35)(lambda notes=notes: echo(knock(*notes, gap=0.11, seconds=0.9)))

for i, note in enumerate(["C4", "D4", "E4", "G4"], 1):
    sound(f"ui/letter-{i}", 0.18)(lambda note=note: knock(note, seconds=0.12, hardness=0.15))

sound("ui/paper-open", 0.25)(lambda: Take().lay(rustle(0.22, 900, 5000, 1, 0.08, 0.8))
                             .lay(rustle(0.2, 1500, 8000, 2, 0.03, 0.8), 0.14))
sound("ui/paper-close", 0.25)(lambda: Take().lay(rustle(0.2, 700, 4000, 3, 0.05, 0.8))
                              .lay(thump(160, 90, 0.12), 0.12, 0.12))


# Little sung sighs for the moods of a speaker.
for name, notes in {"happy": ["E5", "A5"], "sad": ["E4", "C4"], "angry": ["D4", "D4", "C4"], "plain": ["A4"],
                    "asking": ["D4", "A4"]}.items():
    sound("ui/mood-" + name, 0.25)(lambda notes=notes: tune(Take(), flute, " ".join(n + ":.5" for n in notes), 0.22))


# ---- The wanderer ----

for i in range(1, 4):
    sound(f"player/step-grass-{i}", 0.42)(lambda i=i: Take().lay(rustle(0.13, 700, 3000, i, 0.02, 0.7))
                                        .lay(thump(110, 70, 0.08), 0.01, 0.1))
    sound(f"player/step-earth-{i}", 0.5)(lambda i=i: Take().lay(rustle(0.1, 250, 1800, i + 10, 0.006, 0.5))
                                         .lay(thump(130, 65, 0.09), 0, 0.25))
    sound(f"player/step-wood-{i}", 0.45)(lambda i=i: Take().lay(thump(330 + 25 * i, 170 + 9 * i, 0.1, 60))
                                       .lay(rustle(0.03, 800, 4000, i + 20), 0, 0.4))
    sound(f"player/step-stone-{i}", 0.45)(lambda i=i: Take().lay(rustle(0.05, 900, 4500, i + 30, 0.001))
                                         .lay(thump(700 + 60 * i, 380, 0.04, 90), 0, 0.3))

sound("player/jump", 0.3)(lambda: Take().lay(rustle(0.2, 500, 2600, 40, 0.07)).lay(thump(140, 240, 0.12, 12), 0, 0.1))
sound("player/land", 0.7)(lambda: Take().lay(thump(170, 55, 0.17)).lay(rustle(0.14, 400, 3500, 41), 0, 0.5))


# ---- The three instruments ----

@sound("instruments/harmonica", 0.45)
def harmonica_lure():
    """Beckons: two hands full of notes that never quite come home."""
    score = "D4:1.5 E4:.5 G4:1 A4:1 | B4:1.5 A4:.5 G4:2 | A4:1.5 B4:.5 D5:1 B4:1 | A4:3 -:1"
    loop = Loop(16 * 0.42)
    tune(loop, harmonica, score, 0.42)
    tune(loop, harmonica, "G3:8 D4:8", 0.42, 0.35)
    return echo(loop, volume=0.15)


@sound("instruments/harmonica-end", 0.5)
def harmonica_end():
    take = tune(Take(), harmonica, "G4:.5 B4:.5 D5:2", 0.3)
    return echo(tune(take, harmonica, "-:1 G4:2", 0.3, 0.7))


@sound("instruments/flute", 0.45)
def flute_sleep():
    """A lullaby that sinks with every phrase."""
    score = "E5:2 C5:1 | D5:2 B4:1 | C5:2 A4:1 | G4:3 | A4:2 C5:1 | B4:2 G4:1 | A4:3 | E4:2 -:1"
    return echo(tune(Loop(24 * 0.4), flute, score, 0.4), volume=0.3)


sound("instruments/flute-end", 0.45)(lambda: echo(tune(Take(), flute, "A4:.5 C5:.5 E5:.5 A5:3", 0.25)))

for i in (1, 2):
    sound(f"instruments/drum-{i}", 0.7)(lambda i=i: echo(
        Take().lay(thump(260, 88 + 6 * i, 0.45, 35)).lay(rustle(0.05, 600, 5000, 50 + i), 0, 0.5), volume=0.08))

sound("instruments/drum-end", 0.7)(lambda: echo(
    Take().lay(thump(240, 90, 0.3)).lay(thump(240, 90, 0.3), 0.14, 0.7).lay(thump(260, 75, 0.6), 0.28)))


# ---- The valley ----

def wind(seconds, low, high, seed, gusts=0.5):
    """Noise without a seam: the end is blended into what came before the beginning."""
    noise, blend = random.Random(seed), RATE
    length = int(seconds * RATE)
    a, b = 1 - math.exp(-2 * math.pi * high / RATE), 1 - math.exp(-2 * math.pi * low / RATE)
    upper = lower = 0.0
    out = []
    for i in range(length + blend):
        upper += a * (noise.uniform(-1, 1) - upper)
        lower += b * (upper - lower)
        turn = 2 * math.pi * i / length
        out.append((upper - lower) * (1 - gusts + gusts * (0.5 + 0.3 * math.sin(2 * turn) + 0.2 * math.sin(5 * turn + 1))))
    for i in range(blend):
        share = i / blend
        out[i] = out[i] * math.sqrt(share) + out[length + i] * math.sqrt(1 - share)
    return out[:length]


def chirp(seed):
    """A bird says one thing, a few times over."""
    choice = random.Random(seed)
    take, at = Take(), 0.0
    base, span = choice.uniform(2300, 3800), choice.uniform(-900, 900)
    for _ in range(choice.randint(2, 5)):
        length = choice.uniform(0.05, 0.12)
        out, phase = [], 0.0
        for i in range(int(length * RATE)):
            share = i / (length * RATE)
            phase += (base + span * math.sin(math.pi * share)) / RATE
            out.append(math.sin(math.pi * share) ** 2 * math.sin(2 * math.pi * phase))
        take.lay(out, at)
        at += length + choice.uniform(0.03, 0.12)
    return take


@sound("ambience/meadow", 0.3)
def meadow():
    loop = Loop(16)
    loop.lay(wind(16, 150, 700, 1)).lay(wind(16, 1800, 5000, 2), 0, 0.35)
    for i, at in enumerate([0.8, 2.9, 3.6, 6.2, 8.8, 9.3, 12.1, 14.2]):
        loop.lay(chirp(i % 5 + 3), at, 0.03 + 0.02 * (i % 3))
    return echo(loop, volume=0.12)


@sound("ambience/creek", 0.3)
def creek():
    choice = random.Random(8)
    loop = Loop(8)
    loop.lay(wind(8, 400, 2500, 3, 0.2), 0, 0.5)
    for _ in range(260):  # drops
        low = choice.uniform(350, 1100)
        loop.lay(thump(low, low * 1.7, choice.uniform(0.03, 0.09), 25), choice.uniform(0, 8), choice.uniform(0.01, 0.06))
    return loop


@sound("ambience/wood", 0.3)
def wood():
    loop = Loop(20)
    loop.lay(wind(20, 120, 480, 5, 0.6)).lay(wind(20, 900, 3200, 6, 0.7), 0, 0.3)
    for at in (2.0, 12.6):  # a pigeon
        for step, (hertz, length) in enumerate([(392, 0.25), (440, 0.55), (392, 0.35), (370, 0.25), (370, 0.3)]):
            loop.lay(blown(ROUND, hertz, length, 0.07, 0.12, 0.01), at + step * 0.52, 0.06)
    for i in range(9):  # a woodpecker
        loop.lay(thump(900, 420, 0.04, 60), 8.2 + i * 0.062, 0.09 - i * 0.006)
    for i, at in enumerate([0.6, 5.4, 10.4, 17.1]):
        loop.lay(chirp(i + 11), at, 0.025)
    return echo(loop, volume=0.3)


@sound("ambience/windmill", 0.3)
def windmill():
    """Each of the four sails passes by, and the old axle creaks."""
    loop = Loop(14)
    for i in range(4):
        loop.lay(rustle(2.6, 150, 900, i, attack=0.9), i * 3.5, 0.8)
        creak = blown(REED, 150 + 13 * (i % 3), 0.5, 0.12, 0.2, 0.05, 0.4, 23)
        loop.lay(creak, i * 3.5 + 0.7, 0.05).lay(thump(130, 70, 0.15), i * 3.5 + 1.3, 0.12)
    return echo(loop, volume=0.15)


@sound("ambience/fire", 0.3)
def fire():
    choice = random.Random(4)
    loop = Loop(9)
    loop.lay(wind(9, 90, 420, 4, 0.4), 0, 0.5)
    for _ in range(110):  # crackling wood
        low = choice.uniform(900, 2600)
        loop.lay(thump(low, low * 0.5, choice.uniform(0.008, 0.03), 90), choice.uniform(0, 9), choice.uniform(0.02, 0.16))
    return loop


@sound("ambience/bees", 0.25)
def bees():
    loop = Loop(8)
    for i in range(14):
        length = 1.6 + i % 4 * 0.7
        loop.lay(blown(REED, 178 + 11 * (i * 5 % 9), length, length * 0.45, length * 0.45, 0.03, 0, 3 + i % 5),
                 i * 0.57, 0.1 + 0.05 * (i % 3))
    return loop


# ---- Music ----

CHORDS = {"D": "D3 A3 F#4", "G": "G2 B3 D4", "A": "A2 C#4 E4", "Bm": "B2 B3 F#4", "Em": "E3 B3 G4", "C": "C3 C4 E4",
          "Am": "A2 C4 E4", "F": "F2 A3 C4", "Dm": "D3 A3 F4", "Bb": "A#2 A#3 D4"}


def strum(take, chords, beat, pattern, volume=0.5):
    """Picks each bar's chord: `pattern` names its strings, one a half beat, "." for none."""
    for bar, chord in enumerate(chords.split()):
        for step, which in enumerate(pattern):
            if which != ".":
                note = CHORDS[chord].split()[int(which)]
                at = (bar * len(pattern) + step) * beat / 2
                take.lay(string(pitch(note), beat), at, volume * (1 if step == 0 else 0.7))
    return take


@sound("music/theme", 0.6)
def theme():
    """The wanderer's waltz."""
    beat = 60 / 112
    loop = Loop(48 * beat)
    strum(loop, "D G D A Bm G A D G D Em A Bm G A D", beat, "0.1.2.")
    tune(loop, flute, """F#4 A4 D5 | B4:2 A4 | F#4:1.5 G4:.5 A4 | E4:3 | F#4 B4 C#5 | D5:2 B4 | A4 G4 E4 | F#4:2 -
                         G4 B4 D5 | F#5:2 D5 | E5 D5 B4 | C#5:2 A4 | D5 C#5 B4 | A4 G4 B4 | A4 E4 G4 | D4:2 -""", beat, 0.5)
    tune(loop, harmonica, "-:24 | D4:3 | F#4:3 | G4:3 | E4:3 | F#4:3 | D4:3 | C#4:3 | D4:2 -", beat, 0.12)
    return echo(loop)


@sound("music/wander", 0.6)
def wander():
    """For the road."""
    beat = 60 / 96
    loop = Loop(40 * beat)
    strum(loop, "G C G D G C Em D C G", beat, "0.12.12.")
    tune(loop, harmonica, """D4:.5 G4:.5 B4:1.5 A4:.5 G4 | E4 G4:2 - | D4:.5 G4:.5 B4:1.5 D5:.5 B4 | A4:3 -
                             B4:1.5 A4:.5 G4 D4 | E4:1.5 G4:.5 C5:2 | B4 A4 G4 E4 | F#4:2 A4 - | G4:1.5 E4:.5 C4 E4
                             D4:3 -""", beat, 0.28)
    return echo(loop)


@sound("music/fireside", 0.5)
def fireside():
    beat = 60 / 76
    loop = Loop(32 * beat)
    strum(loop, "Am F C G Am F G Am", beat, "0121.121", 0.4)
    tune(loop, flute, "-:4 | A4:2 C5:2 | G4:3 E4 | D4:4 | -:2 E4 G4 | A4:3 C5 | B4 G4 D4 G4 | A4:3 -", beat, 0.3)
    return echo(loop, volume=0.35)


@sound("music/town", 0.5)
def town():
    beat = 60 / 104
    loop = Loop(32 * beat)
    strum(loop, "F Bb C F Dm Bb C F", beat, "0.2.1.2.")
    tune(loop, string, """F4:.5 A4:.5 C5 A4 F4 | D5 C5:.5 A#4:.5 A4:2 | G4 C5:.5 A#4:.5 A4 G4 | A4:3 -
                          D5 A4 F4 A4 | G4 A#4:.5 A4:.5 G4:2 | C5:.5 A#4:.5 A4 G4 E4 | F4:3 -""", beat, 0.6)
    return echo(loop)


@sound("music/town-band", 0.45)
def town_band():
    """Joins "town" once the valley has something to celebrate."""
    beat = 60 / 104
    loop = Loop(32 * beat)
    for half in range(64):
        if half % 8 in (0, 3, 4, 6):
            loop.lay(thump(230, 95 if half % 4 == 0 else 130, 0.25), half * beat / 2, 0.8 if half % 4 == 0 else 0.4)
    tune(loop, harmonica, "A4:4 | A#4:4 | G4:4 | A4:3 - | F4:4 | G4:4 | E4:4 | F4:3 -", beat, 0.2)
    return echo(loop)


# ---- Writing ----

def write(name):
    make, peak = SOUNDS[name]
    samples = make()
    loudest = max(abs(sample) for sample in samples)
    data = array.array("h", (int(sample / loudest * peak * 32767) for sample in samples))
    file = pathlib.Path(__file__).parent.parent / "content/sounds" / (name + ".ogg")
    file.parent.mkdir(exist_ok=True)
    quality = "3" if name.startswith("music") else "2"
    subprocess.run(["oggenc", "-Q", "-r", "-R", str(RATE), "-C", "1", "-q", quality, "-s", "1", "-o", file, "-"],
                   input=data.tobytes(), check=True)
    return f"{name}: {len(samples) / RATE:.2f} s, {file.stat().st_size // 1024 + 1} KB"


if __name__ == "__main__":
    wanted = [name for name in SOUNDS if name.startswith(tuple(sys.argv[1:]) or "")]
    with multiprocessing.Pool() as pool:
        for line in pool.imap(write, wanted):
            print(line)
