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


# ---- Voices ----
# Nobody says real words: letters that appear on the screen are heard as syllables, and a change of mood as a few of them.

VOWELS = {"a": (800, 1150, 2900), "e": (530, 1840, 2480), "i": (300, 2250, 3000), "o": (450, 800, 2830),
          "u": (325, 650, 2700), "m": (220, 900, 2200)}


def vowel(name, hertz, size):
    """One turn of a voice that holds a vowel. A small head has small hollows, which ring higher."""
    def ring(frequency):
        return sum(loud / (1 + ((frequency - place / size) / (60 + 0.07 * place / size)) ** 2)
                   for place, loud in zip(VOWELS[name], (1, 0.5, 0.15)))
    return wave(*((ring(n * hertz) + 0.01) / n ** 0.5 for n in range(1, min(40, int(9000 / hertz)))))


def syllable(hertz, vowels, seconds, size=1.0, glide=1.0, rough=0.0, breath=0.0):
    """Glides from vowel to vowel, and in pitch: 2 is an octave up. `rough` is a creak, `breath` a whisper."""
    noise = random.Random(int(hertz) + len(vowels))
    tables = [vowel(each, hertz, size) for each in vowels]
    tables.append(tables[-1])
    out, phase, air = [], 0.0, 0.0
    length = int(seconds * RATE)
    for i in range(length):
        share = i / length
        phase += hertz * glide ** share * (1 + rough * noise.uniform(-0.5, 0.5)) / RATE
        at = min(share * 1.6, 1.0) * (len(tables) - 2)
        mix = at - int(at)
        place = int(phase % 1 * 2048)
        tone = (1 - mix) * tables[int(at)][place] + mix * tables[int(at) + 1][place]
        creak = 1 - rough * (int(phase) % 2)
        air += 0.5 * (noise.uniform(-1, 1) - air)
        loud = min(i / RATE / 0.012, 1.0, (length - i) / RATE / 0.045)
        out.append(loud * (creak * tone + breath * air))
    return out


# How each one speaks: pitch, what the syllables are made of, how long they are, and the sound of the voice.
SPEAKERS = {
    "orvanel": (185, "ua oe ea io", 0.11, {"breath": 0.15}),
    "bramwistle": (98, "mo ua mu oa", 0.13, {"size": 1.15, "rough": 0.35, "glide": 0.85}),
    "duck": (290, "ae ea ae a", 0.09, {"size": 0.75, "rough": 0.3, "glide": 0.8}),
    "hedgehog": (440, "mi i ie mi", 0.08, {"size": 0.6, "breath": 0.5}),
    "rumbelow": (73, "uo mu u ou", 0.14, {"size": 1.3, "glide": 0.75}),
    "brannock": (146, "a ao ea a", 0.12, {"size": 1.05, "rough": 0.15, "glide": 1.15}),
    "pimsey": (349, "ia ie ea i", 0.08, {"size": 0.72, "glide": 1.2}),
    "durrow": (116, "oa mo ou mm", 0.16, {"size": 1.1, "breath": 0.3, "glide": 0.75}),
    "quellip": (392, "ui ie iu mi", 0.07, {"size": 0.55, "glide": 1.35}),
    "tobrin": (220, "eo oa ie ao", 0.11, {"size": 0.95, "glide": 1.1}),
}

# In steps of a half-tone above the usual pitch, and how slowly.
MOODS = {"happy": ((0, 4, 9), 0.9), "sad": ((0, -2, -5), 1.7), "angry": ((-3, -3, -5), 1.1), "plain": ((0, -1), 1.0),
         "asking": ((0, 7), 1.3)}


def utter(speaker, steps, slowness):
    hertz, syllables, seconds, timbre = SPEAKERS[speaker]
    take, at = Take(), 0.0
    for step, vowels in zip(steps, syllables.split()):
        take.lay(syllable(hertz * 2 ** (step / 12), vowels, seconds * slowness, **timbre), at)
        at += seconds * slowness * 0.9
    return take


for name, (hertz, syllables, seconds, timbre) in SPEAKERS.items():
    for i, vowels in enumerate(syllables.split(), 1):
        sound(f"voices/{name}-{i}", 0.2)(
            lambda hertz=hertz * 2 ** ((i - 2) / 12), vowels=vowels, seconds=seconds, timbre=timbre:
            syllable(hertz, vowels, seconds, **timbre))
    for mood, (steps, slowness) in MOODS.items():
        if name != "orvanel" and (mood != "angry" or name in ("bramwistle", "tobrin")):
            sound(f"voices/{name}-{mood}", 0.25)(
                lambda name=name, steps=steps, slowness=slowness: echo(utter(name, steps, slowness), tail=0.4, volume=0.1))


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
# Each is in G, as is the music of the road, and grows with the hero: what stands lower in a table joins in at a higher
# level, and is heard together with all above it. See sounds/Instruments.sounds.json.

MELLOW = wave(1, 0.6, 0.4, 0.24, 0.14, 0.08, 0.04)


def reeds(hertz, seconds):
    """Two harmonica reeds that never quite agree."""
    return [a + b for a, b in zip(blown(MELLOW, hertz * 1.0016, seconds + 0.05, 0.05, 0.1, 0.003, 0.02, 5.6),
                                  blown(MELLOW, hertz * 0.9984, seconds + 0.05, 0.07, 0.1, 0.003, 0.02, 5.1))]


def chug(hertz, seconds):
    return reeds(hertz, seconds * 0.35)


def whisper(hertz, seconds):
    """A flute that is blown with little air."""
    return blown(FLUTE, hertz, seconds + 0.06, 0.09, 0.14, 0.004, 0.35, 4.8)


def glint(hertz, seconds):
    return plucked(hertz, max(seconds, 1.6), 0.1)


LURE = [  # beckons: four bars of four, at 104
    (0.34, reeds, ["D4:.5 G4:.5 B4:1 B4:.5 A4:.5 G4:1 | E4:.5 G4:.5 C5:1 B4:.5 A4:.5 G4:1 | "
                   "D4:.5 G4:.5 B4:1 D5:1.5 B4:.5 | A4:3 -:1"]),
    (0.27, reeds, ["G3:4 | G3:4 | G3:4 | F#3:4", "D4:4 | E4:4 | D4:4 | D4:4"]),
    (0.25, reeds, ["B3:.5 D4:.5 G4:1 G4:.5 F#4:.5 D4:1 | C4:.5 E4:.5 G4:1 G4:.5 F#4:.5 E4:1 | "
                   "B3:.5 D4:.5 G4:1 B4:1.5 G4:.5 | F#4:3 -:1"]),
    (0.24, chug, [" | ".join("-:.5 %s:1 %s:1 %s:1 %s:.5" % ((note,) * 4) for note in notes)
                  for notes in (("B3", "C4", "B3", "A3"), ("G4", "G4", "G4", "F#4"))]),
    (0.17, glint, ["G5 D5 B4 D5 | G5 E5 C5 E5 | B5 G5 D5 G5 | A5 F#5 D5 A4"]),
]

SLEEP = [  # a lullaby that sinks with every phrase: four bars of three, at 76
    (0.30, flute, ["E5:2 D5:.5 B4:.5 | C5:2 B4:.5 G4:.5 | A4:2 B4:.5 A4:.5 | G4:2 -:1"]),
    (0.21, whisper, ["E4:3 | E4:3 | F#4:3 | D4:3"]),
    (0.20, whisper, ["B4:2 B4:.5 G4:.5 | G4:2 G4:.5 E4:.5 | F#4:2 G4:.5 F#4:.5 | B3:3"]),
    (0.32, string, ["E3 B3 G4 | C3 G3 E4 | D3 A3 F#4 | G3 D4 B4"]),
    (0.13, glint, ["-:2 E6 | -:2 D6 | -:2 A5 | -:2 G5"]),
]


def played(voice, lines, beat, beats):
    loop = Loop(beats * beat)
    for line in lines:
        tune(loop, voice, line, beat)
    return echo(loop, volume=0.2)


for name, layers, beat, beats in ("harmonica", LURE, 60 / 104, 16), ("flute", SLEEP, 60 / 76, 12):
    for i, (peak, voice, lines) in enumerate(layers, 1):
        sound(f"instruments/{name}-{i}", peak)(
            lambda voice=voice, lines=lines, beat=beat, beats=beats: played(voice, lines, beat, beats))


@sound("instruments/harmonica-end", 0.45)
def harmonica_end():
    take = tune(Take(), reeds, "D4:.5 G4:.5 B4:.5 D5:3", 0.26)
    return echo(tune(tune(take, reeds, "-:1.5 G4:3", 0.26, 0.6), reeds, "-:1.5 B4:3", 0.26, 0.5))


sound("instruments/flute-end", 0.42)(lambda: echo(tune(Take(), flute, "G4:.5 B4:.5 D5:.5 G5:.5 E5:.5 D5:3", 0.24)))


def jingles():
    take = Take()
    for i, hertz in enumerate((2150, 2900, 3550, 2500, 3150)):
        take.lay(thump(hertz * 1.01, hertz, 0.16, 30), i * 0.011, 1 - i * 0.12)
    return take


SCARE = [  # what one beat of the drum is made of
    (0.55, lambda: Take().lay(thump(330, 135, 0.4, 30)).lay(thump(540, 225, 0.2, 40), 0, 0.4)
     .lay(rustle(0.05, 500, 3000, 51), 0, 0.5)),
    (0.35, lambda: Take().lay(thump(190, 74, 0.65, 14)).lay(thump(300, 118, 0.4, 16), 0, 0.3)),
    (0.10, jingles),
    (0.30, lambda: echo(Take().lay(thump(300, 128, 0.35, 30), 0.17).lay(thump(290, 124, 0.35, 30), 0.31, 0.5))),
    (0.28, lambda: Take().lay(rustle(0.9, 60, 300, 62, 0.06)).lay(thump(98, 98, 0.9, 1), 0, 0.5)),
]
for i, (peak, make) in enumerate(SCARE, 1):
    sound(f"instruments/drum-{i}", peak)(make)

sound("instruments/drum-end", 0.7)(lambda: echo(
    Take().lay(thump(330, 135, 0.3)).lay(thump(330, 135, 0.3), 0.14, 0.7).lay(thump(340, 110, 0.6), 0.28)
    .lay(thump(190, 74, 0.65, 14), 0.28, 0.6)))


# ---- What answers ----

def bell(hertz, seconds=2.2):
    """Cast, not struck hard: each partial dies in its own time, the high ones first."""
    parts = ((0.5, 0.3, 0.7), (1, 1, 1), (1.19, 0.45, 1.7), (1.5, 0.3, 2.2), (2, 0.4, 2.6), (2.74, 0.12, 5), (3, 0.1, 6))
    out = []
    for i in range(int(seconds * RATE)):
        t = i / RATE
        loud = min(t / 0.004, 1.0) * min((seconds - t) / 0.2, 1.0)
        out.append(loud * sum(part * math.exp(-1.8 * fall * t) * math.sin(2 * math.pi * hertz * ratio * t)
                              for ratio, part, fall in parts))
    return out


def creak(hertz, seconds, seed=1):
    """Wood or rope that gives way: it sticks and slips."""
    choice, take, at = random.Random(seed), Take(), 0.0
    while at < seconds:
        share = at / seconds
        take.lay(thump(hertz * (1 + 0.25 * share), hertz * 0.8, 0.03, 60), at, 0.4 + math.sin(math.pi * share))
        at += choice.uniform(0.012, 0.03)
    return take


def grinding(seconds, seed):
    """Stone on stone, without a seam."""
    loop, choice = Loop(seconds), random.Random(seed)
    loop.lay(wind(seconds, 70, 380, seed, 0.3))
    for _ in range(int(seconds * 14)):
        low = choice.uniform(90, 260)
        loop.lay(thump(low * 1.5, low, choice.uniform(0.03, 0.09), 40), choice.uniform(0, seconds), choice.uniform(0.05, 0.2))
    return loop


def chord(voice, names, seconds, gap=0.0, at=0.0):
    take = Take()
    for i, name in enumerate(names.split()):
        take.lay(voice(pitch(name), seconds), at + i * gap)
    return take


def run(notes, gap, beats, voice=glint, volume=1.0):
    """Notes that go round and round."""
    loop = Loop(gap * beats)
    for i, note in enumerate(notes.split()):
        loop.lay(voice(pitch(note), gap), i * gap, volume * (1 if i % 4 == 0 else 0.7))
    return echo(loop, volume=0.3)


def landing(*takes):
    """Something heavy that comes to rest."""
    take = Take().lay(thump(170, 62, 0.35, 20)).lay(rustle(0.25, 120, 1200, 70, 0.004, 0.5), 0, 0.5)
    for each in takes:
        take.lay(each, 0, 0.5)
    return take


def clapping(people, seconds, seed):
    """Each of them claps at a beat of his own, and gets tired."""
    chance = random.Random(seed)
    take = Take()
    for person in range(people):
        at, beat = chance.uniform(0, 0.3), chance.uniform(0.19, 0.27)
        clap = rustle(0.07, chance.uniform(500, 900), chance.uniform(2200, 3800), seed + person, 0.001)
        while at < seconds * chance.uniform(0.75, 1):
            take.lay(clap, at, chance.uniform(0.5, 1) * min(1, 1.6 * (1 - at / seconds)))
            at += beat * chance.uniform(0.92, 1.08)
    return echo(take)


ANSWERS = {
    # A tune target: while it fills and while it loses again, full, and the wrong tune.
    "target-fill": (0.22, lambda: run("G4 B4 D5 G5 A4 D5 E5 A5 B4 D5 G5 B5 A4 D5 E5 A5", 0.11, 16)),
    "target-drain": (0.16, lambda: run("B4 - A4 - G4 - E4 - D4 - E4 - G4 - A4 -".replace("-", "D4"), 0.17, 16, volume=0.6)),
    "target-full": (0.38, lambda: echo(chord(glint, "G4 B4 D5 G5 B5", 1.8, 0.07).lay(bell(pitch("G5")), 0.3, 0.3))),
    "target-miss": (0.26, lambda: knock("D4", "C#4", gap=0.13, hardness=0.1, seconds=0.45)),

    # The pipe: hollow and breathy.
    "pipe-open": (0.32, lambda: Take().lay(creak(210, 0.35, 2), 0, 0.6).lay(whisper(pitch("G3"), 0.5), 0.2)),
    "pipe-play": (0.20, lambda: played(whisper, ["G3:4 | C4:4", "D4:4 | E4:4", "B4:2 A4:2 | G4:4"], 0.55, 8)),
    "pipe-fill": (0.18, lambda: played(whisper, ["G3:2 D4:2", "-:2 G4:2"], 0.45, 4)),
    "pipe-low": (0.45, lambda: echo(Take().lay(blown(ROUND, pitch("G2"), 0.55, 0.03, 0.3, 0.01, 0.5))
                                    .lay(blown(ROUND, pitch("D3"), 0.5, 0.03, 0.3, 0.01), 0, 0.5))),
    "pipe-complete": (0.38, lambda: echo(chord(whisper, "G4 D5 G5", 1.1, 0.16))),
    "pipe-wrong": (0.25, lambda: Take().lay(blown(MELLOW, pitch("A#2"), 0.4, 0.03, 0.15, 0.05, 0.6, 21))),

    # Inspiration, and other things to find.
    "note-near": (0.12, lambda: run("G5 D5 B5 D5 A5 E5 B5 D5", 0.22, 8, volume=0.7)),
    "note-taken": (0.32, lambda: echo(chord(glint, "D5 G5 B5", 1.2, 0.055))),
    "note-gone": (0.18, lambda: echo(chord(glint, "B5 G5 D5", 0.9, 0.09))),
    "found": (0.32, lambda: echo(knock("G4", "B4", "D5", gap=0.08, seconds=0.7))),
    "fruit-picked": (0.30, lambda: Take().lay(rustle(0.14, 600, 3000, 71, 0.03, 0.7)).lay(thump(420, 260, 0.07, 60), 0.1, 0.5)),

    # Puzzles and what they are made of.
    "piece": (0.32, lambda: knock("G4", "D5", gap=0.07, seconds=0.4)),
    "solved": (0.42, lambda: echo(tune(Take().lay(bell(pitch("G4"), 3), 0.62, 0.35), glint, "D4 G4 B4 D5 G5:4", 0.155))),
    "failed": (0.28, lambda: knock("G4", "E4", "D#4", gap=0.14, hardness=0.1, seconds=0.5)),
    "button-down": (0.35, lambda: Take().lay(thump(260, 140, 0.09, 50)).lay(rustle(0.03, 500, 2500, 72), 0, 0.4)),
    "button-up": (0.25, lambda: Take().lay(thump(150, 280, 0.08, 30)).lay(rustle(0.03, 500, 2500, 73), 0.02, 0.3)),
    "lever": (0.35, lambda: Take().lay(creak(190, 0.22, 3), 0, 0.5).lay(thump(240, 120, 0.14, 40), 0.24)),

    # Bells and chimes.
    "bell": (0.45, lambda: echo(bell(pitch("G4"), 3.2))),
    "bell-rope": (0.25, lambda: creak(160, 0.4, 4)),
    "chime-low": (0.34, lambda: echo(bell(pitch("G4"), 1.8))),
    "chime-middle": (0.32, lambda: echo(bell(pitch("B4"), 1.7))),
    "chime-high": (0.30, lambda: echo(bell(pitch("D5"), 1.6))),
    "windchime": (0.20, lambda: echo(chord(lambda hertz, seconds: bell(hertz, 1.4), "D5 A5 G5 B5 E5", 1, 0.13))),

    # What moves by music: bridges, platforms, gates, loads.
    "wood-moves": (0.30, lambda: Loop(1.6).lay(creak(120, 0.9, 5), 0.1).lay(creak(150, 0.5, 6), 1.0, 0.7)
                   .lay(wind(1.6, 90, 420, 7, 0.3), 0, 0.5)),
    "stone-moves": (0.32, lambda: grinding(2.0, 8)),
    "gate": (0.40, lambda: Take().lay(creak(115, 0.8, 11), 0, 0.5).lay(thump(210, 85, 0.25, 30), 0.85)),
    "sets-out": (0.35, lambda: Take().lay(creak(130, 0.3, 9), 0, 0.6).lay(thump(140, 70, 0.25), 0.1)),
    "wood-lands": (0.50, lambda: landing(thump(420, 190, 0.12, 50))),
    "stone-lands": (0.50, lambda: landing(rustle(0.2, 300, 2500, 74, 0.002, 0.8))),
    "breaks": (0.45, lambda: Take().lay(rustle(0.22, 400, 3000, 75, 0.002, 0.9)).lay(thump(520, 200, 0.08, 50), 0.01, 0.8)
               .lay(thump(400, 170, 0.08, 50), 0.09, 0.6)),
    "taken": (0.30, lambda: Take().lay(rustle(0.1, 400, 2200, 76, 0.02)).lay(thump(210, 150, 0.08, 40), 0.06, 0.5)),
    "put-down": (0.40, lambda: Take().lay(thump(230, 95, 0.18, 35)).lay(rustle(0.1, 300, 2000, 77, 0.004), 0, 0.4)),
    "rope": (0.28, lambda: creak(230, 0.16, 10)),
    "out-of-breath": (0.25, lambda: Take().lay(rustle(0.4, 300, 900, 80, 0.16)).lay(rustle(0.5, 250, 700, 81, 0.2), 0.55, 0.8)),
    "whoosh": (0.28, lambda: rustle(0.32, 250, 800, 78, 0.12)),
    "splash": (0.40, lambda: Take().lay(rustle(0.5, 250, 1300, 79, 0.01, 0.5)).lay(thump(300, 620, 0.09, 20), 0.12, 0.3)
               .lay(thump(380, 760, 0.07, 20), 0.22, 0.2)),
    "applause": (0.34, lambda: clapping(14, 3.2, 82)),
    "curtain": (0.28, lambda: Take().lay(rustle(1.4, 250, 1100, 100, 0.5, 0.4)).lay(creak(230, 0.5, 12), 0.1, 0.5)),
    "spring": (0.35, lambda: Take().lay(thump(150, 420, 0.32, 9)).lay(thump(230, 80, 0.12, 30), 0, 0.6)),
}
for name, (peak, make) in ANSWERS.items():
    sound("answers/" + name, peak)(make)


# ---- The rhythm game ----
# Four beats to a bar and four bars to a loop; the first beat is the loop's beginning. Its three notes fit every bar.

def groove(beat, chords, pattern, drums, lead=()):
    loop = Loop(16 * beat)
    strum(loop, chords, beat, pattern, 0.55)
    for half, stroke in enumerate(drums * 4):
        if stroke in "xo":
            high, low, loud = (340, 150, 0.6) if stroke == "x" else (560, 320, 0.35)
            loop.lay(thump(high, low, 0.2, 35), half * beat / 2, loud)
    for voice, line, volume in lead:
        tune(loop, voice, line, beat, volume)
    return echo(loop, volume=0.15)


sound("game/harmonica", 0.6)(lambda: groove(60 / 96, "G C Em D", "0.12.12.", "x.o.x.oo", [
    (reeds, "G3:4 | G3:4 | G3:4 | F#3:4", 0.12), (chug, "- B3 - B3 | - C4 - C4 | - B3 - B3 | - A3 - A3", 0.14)]))
sound("game/flute", 0.6)(lambda: groove(60 / 80, "Em C G D", "01210121", "o...o...", [
    (whisper, "E4:4 | E4:4 | D4:4 | F#4:4", 0.16)]))
sound("game/drum", 0.65)(lambda: groove(60 / 104, "G G C D", "0...0...", "x.xoo.xo", [
    (string, "G2 - D3 - | G2 - D3 - | C3 - G2 - | D3 - A2 -", 0.4)]))

for i, note in enumerate(("G4", "B4", "D5"), 1):
    sound(f"game/note-{i}", 0.32)(lambda note=note: echo(
        Take().lay(string(pitch(note), 0.9)).lay(blown(FLUTE, pitch(note), 0.3, 0.01, 0.2), 0, 0.3)))
sound("game/long-note", 0.32)(lambda: played(reeds, ["G4:8", "D5:8"], 0.5, 8))  # longer than anybody holds it
sound("game/pop", 0.35)(lambda: Take().lay(thump(280, 640, 0.07, 18)).lay(plucked(pitch("G5"), 0.4, 0.1), 0.03, 0.4))
sound("game/wrong", 0.30)(lambda: Take().lay(thump(190, 120, 0.16, 25)).lay(knock("C#4", "C4", gap=0.07, hardness=0.05)))
sound("game/complete", 0.45)(lambda: echo(tune(tune(Take(), reeds, "D4:.5 G4:.5 B4:.5 D5:.5 B4:.5 D5:.5 G5:3", 0.3, 0.6),
                                              glint, "D4:.5 G4:.5 B4:.5 D5:.5 B4:.5 D5:.5 G5:3", 0.3)))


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


@sound("ambience/drips", 0.3)
def drips():
    choice = random.Random(12)
    loop = Loop(11)
    for at in (0.4, 2.3, 3.1, 5.6, 7.2, 7.5, 9.4):
        low = choice.uniform(420, 800)
        loop.lay(thump(low, low * 2.1, 0.08, 22), at, choice.uniform(0.4, 1))
    return echo(loop)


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


@sound("ambience/rain", 0.3)
def rain():
    choice = random.Random(21)
    loop = Loop(10)
    loop.lay(wind(10, 1400, 6000, 21, 0.15), 0, 0.6).lay(wind(10, 300, 900, 22, 0.3), 0, 0.25)
    for _ in range(900):  # on leaves, on the hat
        low = choice.uniform(700, 2400)
        loop.lay(thump(low, low * 0.7, choice.uniform(0.004, 0.014), 70), choice.uniform(0, 10), choice.uniform(0.01, 0.08))
    return loop


@sound("ambience/gale", 0.3)
def gale():
    """It leans on the trees and lets go again, and whistles in between."""
    loop = Loop(16)
    loop.lay(wind(16, 90, 420, 31, 0.9)).lay(wind(16, 500, 1900, 32, 0.95), 0, 0.5)
    for at, hertz, length in ((1.5, 392, 4.2), (6.4, 330, 5), (11.2, 440, 4)):
        loop.lay(blown(ROUND, hertz, length, length * 0.45, length * 0.45, 0.03, 0.8, 0.7), at, 0.05)
    return echo(loop, volume=0.2)


def thunder(seed, near):
    """After the flash there is half a second of silence. The nearer it is, the more it cracks."""
    choice = random.Random(seed)
    take = Take().lay(rustle(0.5, 700, 4200, seed, attack=0.004), 0.5, 0.9 * near)
    take.lay(thump(150, 38, 0.5, 6), 0.5, 0.9 * near)
    at, volume = 0.5, 1.0
    while volume > 0.12:  # it rolls from hill to hill
        length = choice.uniform(0.9, 1.7)
        take.lay(rustle(length, 40, 170 + 260 * volume * near, choice.randrange(1000), attack=0.12), at, volume * 2)
        at += choice.uniform(0.25, 0.6)
        volume *= choice.uniform(0.68, 0.9)
    return echo(take, ((0.071, 0.3), (0.113, 0.27), (0.163, 0.23), (0.229, 0.2)), 2.6, 0.3)


for i, near in enumerate((1, 0.6, 0.25), 1):
    sound(f"ambience/thunder-{i}", 0.62 + 0.1 * near)(lambda i=i, near=near: thunder(40 + i, near))


@sound("ambience/bees", 0.25)
def bees():
    loop = Loop(8)
    for i in range(14):
        length = 1.6 + i % 4 * 0.7
        loop.lay(blown(REED, 178 + 11 * (i * 5 % 9), length, length * 0.45, length * 0.45, 0.03, 0, 3 + i % 5),
                 i * 0.57, 0.1 + 0.05 * (i % 3))
    return loop


# ---- Small creatures ----

def peep(low, high, seconds):
    """One small voice that goes from one pitch to another."""
    out, phase = [], 0.0
    length = int(seconds * RATE)
    for i in range(length):
        share = i / length
        phase += (low + (high - low) * share) / RATE
        out.append(math.sin(math.pi * share) * (math.sin(2 * math.pi * phase) + 0.3 * math.sin(4 * math.pi * phase)))
    return out


def wings(beats, gap, seed):
    take = Take()
    for i in range(beats):
        take.lay(rustle(0.09, 250, 1500, seed + i, 0.02), i * gap, 1 - 0.7 * i / beats)
    return take


def angry_bee():
    loop = Loop(2)
    for i, hertz in enumerate((172, 174, 261)):  # whole swings from their middle, so that the end meets the beginning
        loop.lay([(1 + 0.5 * math.sin(2 * math.pi * 5 * t / RATE + i)) * ((hertz * t / RATE + 0.5) % 1.0 - 0.5)
                  for t in range(2 * RATE)], 0, 0.5)
    return loop


CREATURES = {
    "cheep": (0.2, lambda: echo(Take().lay(peep(2300, 3100, 0.07)).lay(peep(2500, 3500, 0.09), 0.11).lay(peep(2400, 3300, 0.08), 0.26))),
    "flock": (0.3, lambda: echo(wings(16, 0.055, 120).lay(wings(13, 0.062, 150), 0.04).lay(chirp(4), 0.05, 0.25).lay(chirp(6), 0.2, 0.2))),
    "jay": (0.26, lambda: echo(Take().lay(peep(1500, 2700, 0.12)).lay(peep(2700, 1200, 0.3), 0.13).lay(wings(5, 0.06, 170), 0.1, 0.6))),
    "angry-bee": (0.22, angry_bee),
}
for name, (peak, make) in CREATURES.items():
    sound("creatures/" + name, peak)(make)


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


def along_wander(voice, line, volume=1.0):
    """Joins "wander" in some part of the valley."""
    beat = 60 / 96
    return echo(tune(Loop(40 * beat), voice, line, beat, volume), volume=0.4)


sound("music/wander-wood", 0.22)(lambda: along_wander(whisper, """
    D4:2 B4:2 | E4:2 G4:2 | D4:2 D5:2 | F#4:2 A4:2 | G4:2 B4:2 | E4:2 C5:2 | G4:2 B4:2 | F#4:2 A4:2 | E4:2 G4:2 | D4:4"""))
sound("music/wander-hill", 0.20)(lambda: along_wander(glint, """
    G5 D5 B4 D5 | G5 E5 C5 E5 | B5 G5 D5 G5 | A5 F#5 D5 F#5 | G5 D5 B4 D5 | C6 G5 E5 G5 | B5 G5 E5 G5 | A5 F#5 D5 F#5 |
    G5 E5 C5 E5 | G5 D5 B4 -"""))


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


@sound("music/hush", 0.42)
def hush():
    """For parks in which nobody may play: it goes on tiptoe, and holds its breath."""
    beat = 60 / 100
    loop = Loop(32 * beat)
    tune(loop, string, """D3 - F3 - | A3 G#3 - - | D3 - F3 - | C4 A#3 A3 - | A#2 - D3 - | G3 F3 - - | E3 - C#3 - | A2 - - -""",
         beat, 0.8)
    tune(loop, glint, """-:6 D5:.5 F5:.5 - | -:6 A5:.5 G#5:.5 - | -:6 G5:.5 F5:.5 - | -:5 E5:.5 C#5:.5 A4:.5 -:1.5""", beat, 0.35)
    for bar in range(8):
        for at, loud in ((1, 0.10), (3, 0.14), (3.5, 0.07)):
            loop.lay(thump(900, 700, 0.04, 60), (bar * 4 + at) * beat, loud)
    return echo(loop, volume=0.3)


# ---- Guards ----

def pea_whistle(seconds):
    """A little ball in it makes it trill."""
    out, phase = [], 0.0
    length = int(seconds * RATE)
    for i in range(length):
        t = i / RATE
        trill = math.sin(2 * math.pi * 27 * t)
        phase += (2350 + 190 * trill) / RATE
        loud = min(t / 0.02, 1.0) * min((length - i) / RATE / 0.05, 1.0) * (0.72 + 0.28 * trill)
        out.append(loud * (math.sin(2 * math.pi * phase) + 0.25 * math.sin(4 * math.pi * phase)))
    return out


def snore(seconds):
    loop = Loop(seconds)
    for i in range(34):
        loop.lay(thump(95, 70, 0.045, 30), 0.1 + i * 0.034, 0.25 + 0.5 * math.sin(math.pi * i / 34))
    return loop.lay(rustle(1.1, 350, 900, 92, 0.45), 1.75, 0.5)


GUARDS = {
    "whistle": (0.30, lambda: echo(Take().lay(pea_whistle(0.18)).lay(pea_whistle(0.45), 0.24))),
    "caught": (0.36, lambda: echo(Take().lay(pea_whistle(0.7), 0, 0.6).lay(knock("A3", "F3", "D3", gap=0.17, seconds=0.7), 0.55))),
    "wonders": (0.22, lambda: knock("D4", "G#4", gap=0.14, hardness=0.1, seconds=0.5)),
    "asleep": (0.22, lambda: snore(3.2)),
    "complete": (0.45, lambda: echo(tune(tune(Take(), reeds, "D4:.5 D4:.5 G4 B4:.5 G4:.5 D5:3", 0.3, 0.6), string,
                                         "G3 D4 G4:.5 B4:.5 D5:3", 0.3))),
}
for i in (1, 2):
    GUARDS[f"step-{i}"] = (0.22, lambda i=i: Take().lay(thump(190 + 15 * i, 85, 0.09, 40)).lay(rustle(0.05, 500, 2200, 90 + i, 0.003), 0, 0.5))
for name, (peak, make) in GUARDS.items():
    sound("guards/" + name, peak)(make)


# ---- Ghosts ----

def howl(hertz, seconds, rise=1.5):
    """A wail that swells, rises and sinks again; mostly breath."""
    out, phase, air = [], 0.0, 0.0
    noise = random.Random(int(hertz))
    length = int(seconds * RATE)
    for i in range(length):
        share = i / length
        swell = math.sin(math.pi * share)
        phase = (phase + hertz * rise ** swell * (1 + 0.02 * math.sin(2 * math.pi * 6 * i / RATE)) / RATE) % 1.0
        air += 0.15 * (noise.uniform(-1, 1) - air)
        out.append(swell * (FLUTE[int(phase * 2048)] + 0.7 * air))
    return out


def ghost_hum():
    """So that one finds it: three notes, over and over, as to itself."""
    loop = Loop(6)
    return echo(tune(loop, lambda hertz, seconds: howl(hertz, seconds, 1.04), "A4:1.5 C5:.5 G4:2 -:2", 1.0))


GHOSTS = {
    "boo-small": (0.3, lambda: echo(Take().lay(howl(520, 0.7)))),
    "boo-large": (0.42, lambda: echo(Take().lay(howl(165, 1.5, 1.8)).lay(howl(247, 1.4, 1.8), 0.05, 0.6).lay(howl(392, 1.2), 0.1, 0.3))),
    "ghost-grows": (0.3, lambda: echo(knock("A4", "C5", "E5", "A5", gap=0.09, hardness=0.1, seconds=0.8).lay(howl(440, 0.8, 2), 0, 0.3))),
    "ghost-hum": (0.16, ghost_hum),
}
for name, (peak, make) in GHOSTS.items():
    sound("creatures/" + name, peak)(make)


@sound("music/ghosts", 0.42)
def ghosts():
    """A waltz for whoever comes out at night. Nobody has to be really afraid."""
    beat = 60 / 132
    loop = Loop(48 * beat)
    strum(loop, "Am Am Dm Am F C Dm Am Am Am Dm F C Am F Am", beat, "0.1.2.", 0.45)
    tune(loop, glint, """A5:2 E5 | C5:2 E5 | F5 D5 A4 | E5:3 | F5:2 A5 | G5 E5 C5 | D5 F5 D5 | C5:2 -
                         A5:2 E5 | C5:2 A4 | D5 F5 A5 | A5:2 F5 | G5:2 E5 | A5 E5 C5 | F5 E5 C5 | A4:2 -""", beat, 0.35)
    tune(loop, lambda hertz, seconds: howl(hertz, seconds, 1.02), "-:24 | A4:3 | E4:3 | F4:3 | A4:3 | G4:3 | E4:3 | F4:3 | E4:2 -", beat, 0.25)
    for bar in range(16):
        loop.lay(thump(700, 500, 0.05, 60), (bar * 3 + 1) * beat, 0.08).lay(thump(700, 500, 0.05, 60), (bar * 3 + 2) * beat, 0.05)
    return echo(loop, volume=0.3)


# ---- The Skarrow ----

@sound("creatures/skarrow-chase", 0.34)
def skarrow_chase():
    """Heavy feet, and a breath that rattles."""
    loop = Loop(2.88)
    for i in range(8):
        loop.lay(thump(92 + 8 * (i % 2), 38, 0.3, 16), i * 0.36, 0.9 if i % 2 == 0 else 0.7)
    for at in (0.1, 1.54):
        loop.lay(blown(REED, 62, 0.95, 0.25, 0.4, 0.06, 0.7, 19), at, 0.5).lay(rustle(0.9, 160, 900, 7, 0.35), at, 0.5)
    return loop


CHASE_BEAT = 60 / 138  # eight bars of four


def drummed(loop, bar, high, low, volume, seconds):
    """A bar of half beats, over and over: "x" is a stroke, "o" a soft one."""
    halves = round(len(loop) / RATE / CHASE_BEAT * 2)
    for half in range(halves):
        stroke = bar[half % len(bar)]
        if stroke != ".":
            loop.lay(thump(high, low, seconds, 35), half * CHASE_BEAT / 2, volume * (1 if stroke == "x" else 0.5))
    return loop


@sound("music/chase", 0.5)
def chase():
    """Somebody big is behind the hero: a heart that beats, and strings that hurry on tiptoe."""
    loop = drummed(Loop(32 * CHASE_BEAT), "xo..xo..", 120, 58, 0.8, 0.3)
    chords = "D3 A3 D4 | D3 A3 F4 | A#2 F3 D4 | A2 E3 C#4 | D3 A3 D4 | G2 D3 A#3 | A2 E3 G3 | A2 C#3 G3"
    for bar, chord in enumerate(chords.split("|")):
        low, middle, high = (note + ":.5 " for note in chord.split())
        tune(loop, string, low + middle + high + middle + low + high + middle + high, CHASE_BEAT, 0.45, bar * 4 * CHASE_BEAT)
    return echo(loop, volume=0.2)


@sound("music/chase-near", 0.34)
def chase_near():
    """Joins "chase" when it comes nearer: sticks, and a harmonica out of breath."""
    loop = drummed(Loop(32 * CHASE_BEAT), "..x.o.xo", 620, 330, 0.35, 0.12)
    tune(loop, chug, """D4 - F4 D4 | - A4 G#4 - | D4 - F4 D4 | - E4 C#4 - | D4 - F4 A4 | - A#4 A4 G4 | E4 - G4 E4 | - C#4 E4 -""",
         CHASE_BEAT, 0.3)
    return echo(loop, volume=0.25)


@sound("music/chase-last", 0.34)
def chase_last():
    """Joins for the last stretch: a flute that runs ahead, with small bells at its heels."""
    loop = Loop(32 * CHASE_BEAT)
    line = """D5:1.5 E5:.5 F5 A5 | G#5:1.5 A5:.5 F5 D5 | D5:1.5 F5:.5 A#5 A5 | G5:1.5 E5:.5 C#5:2
              D5:1.5 E5:.5 F5 A5 | A#5:1.5 A5:.5 G5 D5 | E5:1.5 G5:.5 A5 G5 | E5 C#5 A4 -"""
    tune(loop, flute, line, CHASE_BEAT, 0.3)
    tune(loop, glint, "- D6:.5 A5:.5 - F5:.5 A5:.5 |" * 2 + "- D6:.5 A#5:.5 - F5:.5 A#5:.5 | - C#6:.5 A5:.5 - E5:.5 G5:.5 |"
         "- D6:.5 A5:.5 - F5:.5 A5:.5 | - D6:.5 A#5:.5 - G5:.5 A#5:.5 |" + "- C#6:.5 A5:.5 - E5:.5 G5:.5 |" * 2, CHASE_BEAT, 0.2)
    return echo(loop, volume=0.3)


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
    if not wanted:
        sys.exit(__doc__)
    with multiprocessing.Pool() as pool:
        for line in pool.imap(write, wanted):
            print(line)
