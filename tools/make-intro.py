#!/usr/bin/env python3
"""Paints the pictures with which a new game begins.

    tools/make-intro.py      writes them below content/art/intro/, and in "film" the layers that move in their film
"""
import itertools
import math
import sys
from pathlib import Path

ART = Path(__file__).resolve().parent.parent / "content" / "art"
WIDTH, HEIGHT = 1920, 816

INK = "#43364f"


def shape(d, fill, more=""):
    return '<path d="%s" fill="%s" %s/>' % (d, fill, more)


def line(d, color, width, more=""):
    return ('<path d="%s" fill="none" stroke="%s" stroke-width="%g" stroke-linecap="round" stroke-linejoin="round" %s/>'
            % (d, color, width, more))


def circle(x, y, r, fill, more=""):
    return '<circle cx="%g" cy="%g" r="%g" fill="%s" %s/>' % (x, y, r, fill, more)


def at(x, y, scale, body, turn=0, flip=False):
    return ('<g transform="translate(%g %g) rotate(%g) scale(%g %g)">%s</g>'
            % (x, y, turn, -scale if flip else scale, scale, "".join(body)))


def sky(*stops):
    steps = "".join('<stop offset="%g" stop-color="%s"/>' % stop for stop in stops)
    return ('<defs><linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">%s</linearGradient></defs>'
            '<rect width="%d" height="%d" fill="url(#sky)"/>' % (steps, WIDTH, HEIGHT))


def glow(x, y, r, color, strength=0.16):
    return "".join(circle(x, y, r * share, color, 'opacity="%g"' % strength) for share in (1, 0.72, 0.48, 0.28))


def hill(y, fill, *waves):
    """A ridge from edge to edge: each wave has a height, a length and where it begins."""
    points = []
    for x in range(-20, WIDTH + 41, 40):
        rise = sum(high * math.sin((x + begin) / length) for high, length, begin in waves)
        points.append("%d %.1f" % (x, y - rise))
    return shape("M-20 %d L%s L%d %d Z" % (HEIGHT + 20, " ".join(points), WIDTH + 40, HEIGHT + 20), fill)


def ridge(y, x, *waves):
    return y - sum(high * math.sin((x + begin) / length) for high, length, begin in waves)


class Moves(str):
    """A layer of its own in the film, or only in one of both."""
    picture = film = True


def moves(*drawings, picture=True, film=True):
    layer = Moves("".join(drawings))
    layer.picture, layer.film = picture, film
    return layer


# ---- What stands in the valley; every foot is at 0 0 ----

def pine(dark, light):
    return [shape("M-5 0V-22H5V0Z", INK), shape("M-34 -14L0 -64L34 -14Q0 -4 -34 -14Z", dark),
            shape("M-28 -42L0 -92L28 -42Q0 -32 -28 -42Z", dark), shape("M-20 -70L0 -122L20 -70Q0 -62 -20 -70Z", dark),
            shape("M0 -122L20 -70Q12 -66 4 -65Z", light), shape("M0 -92L28 -42Q16 -37 6 -36Z", light)]


def hut(wall, roof, window):
    return [shape("M-46 0V-44H46V0Z", wall), shape("M-60 -40L0 -96L60 -40Z", roof), shape("M24 -70V-104H38V-58Z", wall),
            shape("M-12 0V-28Q0 -38 12 -28V0Z", INK), shape("M20 -14V-32H36V-14Z", window)]


def tower(wall, roof):
    return [shape("M-18 0L-13 -130H13L18 0Z", wall), shape("M-24 -128H24V-150H-24Z", wall),
            shape("M-30 -150L0 -190L30 -150Z", roof)]


def mill(wall, roof, sail):
    sails = "".join(at(0, -88, 1, [shape("M-3 0V-74H-20V-20H3V0Z", sail)], turn) for turn in (20, 110, 200, 290))
    return [shape("M-26 0L-17 -84H17L26 0Z", wall), shape("M-24 -82Q0 -122 24 -82Z", roof), sails]


def note(color):
    return [line("M0 0V-34L22 -42V-8", color, 5), '<ellipse cx="-7" cy="1" rx="9" ry="7" fill="%s"/>' % color,
            '<ellipse cx="15" cy="-7" rx="9" ry="7" fill="%s"/>' % color]


# ---- The wanderer, as he walks to the right ----

def hat():
    return [shape("M-52 -2Q-26 -16 2 -15H34Q58 -16 66 0Q34 15 0 14Q-36 14 -52 -2Z", "#e28a52"),
            shape("M-22 -12Q-18 -50 2 -62Q24 -56 34 -12Q6 0 -22 -12Z", "#e28a52"),
            shape("M8 -58Q30 -50 34 -12L18 -8Q22 -40 8 -58Z", "#b95d3f"),
            shape("M-22 -13Q6 0 34 -13V-22Q6 -10 -20 -22Z", "#5e8780"),
            shape("M-14 -18Q-48 -34 -52 -72Q-20 -56 -8 -22Z", "#c9684f")]


def wanderer(plays, looks=0):
    """Plays his harmonica, or holds his hat."""
    arm = (line("M-4 -104Q20 -84 38 -124", "#4b6f97", 20) + shape("M26 -140H62V-124H26Z", "#f0b64e") +
           line("M30 -132H58", "#b9553f", 4) + circle(40, -124, 9, "#f8cfae")
           if plays else line("M-6 -106Q-46 -124 -32 -170", "#4b6f97", 20) + circle(-31, -174, 9, "#f8cfae"))
    return [line("M-14 -44L-34 -4H-18", INK, 15), line("M10 -44L30 -8L46 -4", INK, 15),
            shape("M-36 -34Q-34 -110 -10 -116H14Q36 -104 36 -32Q0 -22 -36 -34Z", "#34527a"),
            shape("M-36 -34Q-34 -110 -10 -116L-2 -116Q-22 -92 -18 -28Z", "#4b6f97"),
            shape("M-16 -116Q-60 -120 -86 -98Q-62 -92 -70 -78Q-34 -84 -10 -100Z", "#dd9c3f"),
            at(4, -136, 1, [circle(0, 0, 27, "#f8cfae"), shape("M-28 -4Q-32 20 -8 27Q-14 0 2 -20Z", "#6d4534"),
                            circle(17, 2, 3.4, INK), circle(12, 13, 5, "#f0a08a"), circle(28, 7, 5, "#f8cfae"),
                            at(0, -16, 0.92, hat(), -6)], looks),
            shape("M-24 -116Q4 -104 28 -116Q34 -104 26 -98Q0 -90 -24 -98Q-32 -106 -24 -116Z", "#f3bd5c"), arm]


def item(name):
    """As it looks in the bag, around 0 0."""
    drawn = (ART / "items" / (name + ".svg")).read_text()
    return ['<g transform="translate(-64 -64)">%s</g>' % drawn[drawn.index(">") + 1:drawn.rindex("</svg>")]]


# Somebody small outside, with a lantern.
TRAVELLER = [shape("M-30 0Q-32 -96 0 -104Q32 -96 30 0Z", "#4a3f5e"), circle(0, -122, 26, "#4a3f5e"),
             line("M-10 -74L-42 -92", "#4a3f5e", 14)]


def singer():
    """Tobrin, who sits and sings to the right."""
    return [shape("M-50 2V-32Q-22 -40 8 -32V2Z", "#4a3a4c"), line("M-8 -40Q34 -52 44 -8H62", "#55506b", 19), line("M-14 -34Q20 -44 28 -4H44", "#6a6484", 17),
            shape("M-36 -28Q-40 -112 -8 -118Q26 -112 24 -30Q-6 -22 -36 -28Z", "#e07a52"),
            shape("M-37 -28Q-40 -108 -14 -117Q-22 -70 -14 -25Z", "#8a6050"), shape("M24 -32Q28 -92 10 -115Q4 -70 10 -27Z", "#8a6050"),
            line("M-4 -98Q26 -88 54 -112", "#e07a52", 17), circle(58, -115, 9, "#f8cfae"),
            at(0, -142, 1, [circle(0, 0, 27, "#f8cfae"), shape("M-28 6Q-38 -34 4 -33Q26 -32 26 -12Q0 -18 -12 -4Q-14 10 -28 6Z", "#4a2f38"),
                            line("M-26 -8Q0 -20 25 -12", "#5fa8ab", 8), line("M10 -2q5 -5 9 0", INK, 3.4), circle(17, 13, 5.5, "#9c4a4a"),
                            circle(28, 5, 5, "#f8cfae")], -8)]


def sleeper():
    """Durrow, who sits there and has heard two notes."""
    return [shape("M-52 0Q-60 -104 -6 -120Q44 -104 50 -58Q104 -52 116 -8Q118 0 104 0Z", "#7d5a8c"),
            shape("M-52 0Q-60 -104 -6 -120Q-30 -70 -18 0Z", "#684a78"), shape("M96 0q-2 -26 18 -28q16 4 18 28Z", "#5b3f3a"),
            line("M-6 -92Q24 -62 46 -64", "#8f6aa0", 20), circle(52, -63, 10, "#f8cfae"),
            at(6, -144, 1, [circle(0, 0, 28, "#f8cfae"), shape("M-22 6Q-18 62 16 58Q40 44 27 2Q14 16 2 8Q-10 16 -22 6Z", "#e9e4ef"),
                            line("M6 -4q5 5 10 0", INK, 3.4), circle(29, 3, 7, "#f0a08a"),
                            shape("M-31 -4Q-32 -44 2 -46Q24 -50 52 -22Q30 -26 27 -8Q0 -18 -31 -4Z", "#6d8296"), circle(54, -18, 10, "#f3eef6"),
                            line("M-30 -6Q0 -20 28 -8", "#f3eef6", 10)], 16)]


# ---- The pictures ----

def lullaby():
    """Every evening Tobrin sings at the gate, until Durrow sleeps. That takes two notes."""
    body = [sky((0, "#5f5a92"), (0.5, "#c98a86"), (0.85, "#f5c58a")), hill(520, "#a9809a", (60, 300, 500), (16, 100, 0)),
            hill(640, "#7f6690", (16, 400, 0), (8, 90, 0)), shape("M900 640L700 830H1220L1020 640Z", "#d9a98c")]
    leaf = [shape("M0 0V-330Q26 -370 56 -384V0Z", "#7c5750"), line("M6 -70H52M6 -270H52", "#b9a6bd", 10)]
    body += [at(747, 668, 1, leaf), at(1173, 668, 1, leaf, 0, True)]
    for x in (690, 1230):
        body += [shape("M%d 690V250Q%d 214 %d 250V690Z" % (x - 58, x, x + 58), "#a893b4"),
                 shape("M%d 690V250Q%d 222 %d 232V690Z" % (x + 20, x + 34, x + 58), "#86719a"),
                 line("M%d 350h50M%d 440h60M%d 540h46" % (x - 50, x - 18, x - 44), "#86719a", 6)]
    body.append(line("M640 262Q960 96 1280 262", "#6d5560", 22))
    for x, y in ((800, 190), (960, 168), (1120, 190)):
        body += [line("M%d %dV%d" % (x, y - 8, y + 14), INK, 6), glow(x, y + 34, 120, "#ffe9b0", 0.15),
                 shape("M%d %dh40l-6 44h-28Z" % (x - 20, y + 14), "#fff0c2")]
    body.append(hill(722, "#5d4d74", (10, 300, 0), (5, 80, 0)))
    body += [at(x, y, s, pine("#4a3f5e", "#5a4d70")) for x, y, s in ((300, 770, 2.2), (450, 750, 1.5), (1500, 755, 1.7), (1660, 775, 2.4))]
    body += [moves(at(850, 742, 1.35, singer())), moves(at(1130, 746, 1.35, sleeper(), 0, True))]
    for i, (x, y) in enumerate(((950, 500), (1010, 430), (960, 360))):
        body.append(moves(at(x, y, 1 - i * 0.14, note("#fff0c8"), -12 + i * 9), film=False))
    return body


def evening():
    """He plays his way along the ridge, and the whole valley lies before him."""
    far, near = [(26, 210, 100), (16, 90, 0)], [(60, 420, 700), (14, 130, 0)]
    body = [sky((0, "#7d6ea3"), (0.45, "#e39a7b"), (0.8, "#f7cf87")), glow(1330, 470, 300, "#fff0c2"),
            circle(1330, 470, 62, "#fff3cf"),
            hill(470, "#b98a98", (40, 260, 300), (14, 80, 0)), hill(540, "#94789a", *far)]
    for x, thing, scale in ((980, mill("#e9d3b4", "#8f5f62", "#f6e7c4"), 0.8), (1560, tower("#75608a", "#5d4c68"), 0.8),
                            (1190, hut("#e9d3b4", "#b5574b", "#ffe39a"), 0.62)):
        body.append(at(x, ridge(543, x, *far), scale, thing))
    body += [at(x, ridge(548, x, *far), s, pine("#6b5b80", "#7c6a8d"))
             for x, s in ((1020, .5), (1090, .62), (1290, .5), (1340, .66), (1400, .52), (1660, .6), (1720, .7), (1790, .55))]
    body.append(moves(hill(690, "#d98f7c", *near), hill(702, "#55486c", *near)))
    body.append(moves(at(560, ridge(706, 560, *near), 1.42, wanderer(True), -5)))
    for i, (x, y) in enumerate(((700, 410), (790, 352), (890, 372), (985, 300), (1090, 330))):
        body.append(moves(at(x, y, 1.15 - i * 0.13, note("#fff0c8"), -12 + i * 9), film=False))
    body += [at(x, ridge(712, x, *near), s, pine("#463c5c", "#56496b")) for x, s in ((70, 1.9), (200, 1.45), (1850, 2.1))]
    return body


def storm():
    """The wind takes all three instruments. Its rain and leaves move: they stand in the cutscene's template."""
    near = [(34, 420, 500), (10, 130, 0)]
    body = [sky((0, "#2b2540"), (0.6, "#4d4468"), (1, "#6a5f86"))]
    for x, y, r in ((200, 90, 150), (420, 40, 190), (760, 70, 170), (1100, 20, 210), (1450, 80, 180), (1760, 40, 200)):
        body.append(circle(x, y, r, "#3a3254"))
    body += [moves(shape("M1380 190L1312 330H1362L1300 470L1436 296H1384L1440 190Z", "#fff2c4")),
             hill(610, "#3f3759", (40, 230, 40), (12, 70, 0)), hill(700, "#322b49", *near)]
    body.append(moves(*(line("M330 %d C700 %d 1050 %d 1290 %d S1640 %d 1560 %d" %
                             (y + 50, y - bend, y + bend, y - 40, y - 130, y - 30), "#a9a0cf", width, 'opacity="0.42"')
                        for y, bend, width in ((250, 60, 7), (360, -50, 9), (480, 44, 6), (590, -30, 8)))))
    body.append(moves(at(420, ridge(708, 420, *near), 1.42, wanderer(False, -10), -14)))
    for x, y, scale, turn, name in ((850, 420, 1.25, -24, "Harmonica"), (1120, 262, 1.35, 30, "Flute"),
                                    (1480, 372, 1.5, 18, "Drum")):
        body.append(moves(at(x, y, scale, item(name), turn), film=False))
    return body


def gate():
    """Far in the north the gate falls shut, and its lamps go out."""
    leaf = [shape("M0 0V-330Q70 -380 150 -392V0Z", "#6d4b46"), line("M40 -8V-346M78 -8V-368M116 -8V-382", "#513537", 6),
            line("M6 -70H144M6 -270H144", "#a99bb9", 12)]
    body = [sky((0, "#2b2540"), (1, "#5b5078")), hill(560, "#4b4368", (90, 300, 500), (20, 100, 0)),
            hill(660, "#3a3254", (20, 400, 0), (8, 90, 0)),
            shape("M960 660L820 830H1100Z", "#7f7496"), shape("M880 668V282Q960 250 1040 282V668Z", "#8f7aa6"), shape("M880 610Q930 560 970 590T1040 580V668H880Z", "#6f6189"),
            glow(948, 628, 62, "#ffe3a0", 0.2), at(966, 668, 0.42, TRAVELLER), circle(948, 628, 8, "#fff3cf"),
            moves(at(735, 668, 1, leaf, 0)), moves(at(1185, 668, 1, leaf, 0, True))]
    for x in (690, 1230):
        body += [shape("M%d 690V250Q%d 214 %d 250V690Z" % (x - 58, x, x + 58), "#8d82a6"),
                 shape("M%d 690V250Q%d 222 %d 232V690Z" % (x + 20, x + 34, x + 58), "#6c6189"),
                 line("M%d 350h50M%d 440h60M%d 540h46" % (x - 50, x - 18, x - 44), "#6c6189", 6)]
    body.append(line("M640 262Q960 96 1280 262", "#5a4a5a", 22))
    lamps = []
    for x, y, lit in ((800, 190, False), (960, 168, False), (1120, 190, True)):
        lamp = "M%d %dh40l-6 44h-28Z" % (x - 20, y + 14)
        body += [line("M%d %dV%d" % (x, y - 8, y + 14), INK, 6), shape(lamp, "#4f4a68")]
        lamps.append(moves(glow(x, y + 34, 120, "#8fe0c4", 0.13), shape(lamp, "#a8f0d4"), picture=lit))
        if not lit:
            lamps.append(moves(line("M%d %dq14 -18 0 -34t4 -30" % (x + 6, y + 4), "#b9b2d2", 5, 'opacity="0.6"'),
                               film=False))
    body += lamps
    body.append(moves(*(line("M120 %d C420 %d 560 %d 880 %d" % (y, y - 60, y + 50, y - 10), "#a9a0cf", 7, 'opacity="0.4"') +
                        line("M1330 %d C1480 %d 1620 %d 1830 %d" % (y - 30, y - 70, y + 20, y - 30), "#a9a0cf", 7, 'opacity="0.4"')
                        for y in (330, 470, 600))))
    body += [at(x, y, s, pine("#2b2540", "#352e4d"), turn)
             for x, y, s, turn in ((180, 800, 2.6, 9), (420, 770, 1.7, 8), (1530, 770, 1.8, 8), (1770, 810, 2.7, 10))]
    return body


def morning():
    """Quiet. Three things glitter somewhere below, and he goes down to look."""
    far, near = [(30, 260, 0), (12, 100, 60)], [(46, 400, 900), (10, 120, 0)]
    body = [sky((0, "#9fc7cf"), (0.6, "#e6e6c8"), (1, "#fbe9bf")), glow(420, 250, 230, "#fffbe0"), circle(420, 250, 50, "#fffdf0"),
            hill(440, "#a9c4b4", (44, 280, 100), (14, 90, 0)), hill(520, "#8db283", *far)]
    body.append(shape("M1130 544C1000 566 892 598 944 636S700 720 560 830H790C860 730 1060 690 1010 628S1060 574 1140 548Z", "#e9d3a4"))
    body += [shape("M1330 596Q1480 560 1650 596Q1480 640 1330 596Z", "#7fb6bd"),
             at(700, ridge(526, 700, *far), 0.85, hut("#f6e7c4", "#c9594b", "#fff3cf")),
             at(1760, ridge(526, 1760, *far), 0.85, tower("#cbbfae", "#8f7f8a"))]
    body += [at(x, y, s, pine("#5f8f62", "#7dab5a")) for x, y, s in
             ((800, 560, .7), (860, 574, .9), (1190, 570, .8), (1250, 590, 1), (1700, 600, .95), (1800, 620, 1.2), (560, 585, .9))]
    for x, y in ((905, 640), (1490, 588), (1236, 556)):
        body.append(moves(glow(x, y, 58, "#fff6c8", 0.22),
                          shape("M%d %dl7 -22l7 22l22 7l-22 7l-7 22l-7 -22l-22 -7Z" % (x - 7, y - 7), "#fffbe6")))
    body += [moves(hill(716, "#6f9a58", *near)), moves(at(330, ridge(722, 330, *near), 1.42, wanderer(False, 6), 3))]
    body += [at(x, ridge(730, x, *near), s, pine("#41704f", "#5a8a55")) for x, s in ((60, 2.3), (1840, 1.9))]
    return body


def write(name, drawings):
    file = ART / "intro" / (name + ".svg")
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text('<svg xmlns="http://www.w3.org/2000/svg" width="%d" height="%d" viewBox="0 0 %d %d">\n%s\n</svg>\n'
                    % (WIDTH, HEIGHT, WIDTH, HEIGHT, "\n".join(drawings)))


if sys.argv[1:]:
    sys.exit(__doc__)
for number, paint in enumerate((lullaby, evening, storm, gate, morning)):
    name = "%d %s" % (number, paint.__name__.capitalize())
    body = paint()
    write(name, (each for each in body if getattr(each, "picture", True)))
    layers = itertools.groupby((each for each in body if getattr(each, "film", True)),
                               lambda each: id(each) if isinstance(each, Moves) else None)
    for layer, (_, drawings) in enumerate(layers, 1):
        write("film/%s %d" % (name, layer), drawings)
