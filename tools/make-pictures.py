#!/usr/bin/env python3
"""Draws the small pictures of the screens: buttons and keys in prompts, paper, tabs, sliders, and the titles.

    tools/make-pictures.py      writes them below content/art/

Letters are drawn with our own pen, so that no font is needed where pictures are made.
"""
import json
import math
import sys
from pathlib import Path

ART = Path(__file__).resolve().parent.parent / "content" / "art"

INK, PAPER, SHADE, LINE = "#43364f", "#fbf0d8", "#e3cfae", "#b89a7c"
GOLD, CORAL, LEAF, TEAL, LILAC, DUSK = "#f0b64e", "#dc6b50", "#7dab5a", "#4f9296", "#9a8fc4", "#5d4c68"


def save(name, width, height, body, view=None, border=None):
    """With a border, the picture can be stretched: the sprite of the same address knows how."""
    file = ART / (name + ".svg")
    file.parent.mkdir(parents=True, exist_ok=True)
    view = view or (0, 0, width, height)
    file.write_text('<svg xmlns="http://www.w3.org/2000/svg" width="%d" height="%d" viewBox="%g %g %g %g">\n%s\n</svg>\n'
                    % (width, height, *view, body))
    if border:
        sprite = {"type": "Sprite", "texture": "art/%s.svg" % name, "border": border}
        file.with_suffix(".asset.json").write_text(json.dumps(sprite) + "\n")


def path(d, stroke=INK, width=3.2, fill="none", more=""):
    return ('<path d="%s" fill="%s" stroke="%s" stroke-width="%g" stroke-linecap="round" stroke-linejoin="round" %s/>'
            % (d, fill, stroke, width, more))


def circle(x, y, r, fill, more=""):
    return '<circle cx="%g" cy="%g" r="%g" fill="%s" %s/>' % (x, y, r, fill, more)


def box(x, y, w, h, r, fill, more=""):
    return '<rect x="%g" y="%g" width="%g" height="%g" rx="%g" fill="%s" %s/>' % (x, y, w, h, r, fill, more)


# ---- Plain letters, each 10 wide and 14 high ----

LETTERS = {
    "A": "M0 14L5 0L10 14M1.8 9.2H8.2", "B": "M1 0V14H6A3.7 3.7 0 0 0 6 6.6H1M1 0H5.5A3.3 3.3 0 0 1 5.5 6.6",
    "C": "M9.6 2.6A5.4 7 0 1 0 9.6 11.4", "D": "M1 0V14H4A6 7 0 0 0 4 0Z", "E": "M9 0H1V14H9M1 7H7.5",
    "F": "M9 0H1V14M1 7H7", "G": "M9.4 2.6A5.4 7 0 1 0 9.6 11V7.8H6.5", "H": "M1 0V14M9 0V14M1 7H9", "I": "M5 0V14",
    "J": "M8 0V10A3.6 3.9 0 0 1 1 10.5", "K": "M1 0V14M9 0L1.2 8.2M4 5.6L9.4 14", "L": "M1.5 0V14H9",
    "M": "M0 14L1 0L5 9L9 0L10 14", "N": "M1 14V0L9 14V0", "O": "M5 0A5.2 7 0 1 0 5.01 0Z",
    "P": "M1 14V0H5.5A4 4 0 0 1 5.5 8H1", "Q": "M5 0A5.2 7 0 1 0 5.01 0ZM6.4 10.4L9.8 15",
    "R": "M1 14V0H5.5A4 4 0 0 1 5.5 8H1M5 8L9.5 14",
    "S": "M9 2.2C7.5 -.6 1.2 -.8 1.2 3.4C1.2 7.6 9.4 6 9.4 10.4C9.4 15 2 14.8 .8 11.4", "T": "M0 0H10M5 0V14",
    "U": "M1 0V9A4 5 0 0 0 9 9V0", "V": "M0 0L5 14L10 0", "W": "M-1 0L2 14L5 4L8 14L11 0",
    "X": "M.5 0L9.5 14M9.5 0L.5 14", "Y": "M0 0L5 7.2L10 0M5 7.2V14", "Z": "M1 0H9L1 14H9.4",
    "0": "M5 0A4.3 7 0 1 0 5.01 0Z", "1": "M2.5 2.8L5.5 0V14",
    "2": "M1 3.5C1.5 -1.2 9 -1.2 9 3.8C9 7.5 3 10 1 14H9.5",
    "3": "M1.2 1.8C3 -.8 8.8 -.6 8.6 3.4C8.5 6.4 5.5 6.7 4 6.7C6.5 6.7 9.4 7.3 9.4 10.4C9.4 14.8 2.6 15 .8 12",
    "4": "M7 14V0L.5 10H10", "5": "M8.8 0H2L1.2 6.4C3 5 9.3 4.6 9.3 9.6C9.3 15 2.2 14.9 .8 12.2",
    "6": "M8 .4C4 1.5 1 5.5 1 9.7M5.1 5.6A4.1 4.2 0 1 0 5.11 5.6Z", "7": "M1 0H9.3L4 14",
    "8": "M5 0A3.4 3.3 0 1 0 5.01 0ZM5 6.6A4.1 3.7 0 1 0 5.01 6.6Z",
    "9": "M5 0A4.1 4.2 0 1 0 5.01 0ZM9.1 4.3C9.1 8.6 6 12.6 2.2 13.8",
}


def write(text, x, y, height, color=INK, weight=2.2, gap=4.2):
    """Text around a middle."""
    scale, step = height / 14, 10 + gap
    left = -(len(text) * step - gap) / 2
    letters = "".join('<g transform="translate(%g -7)">%s</g>' % (left + i * step, path(LETTERS[c], color, weight))
                      for i, c in enumerate(text) if c != " ")
    return '<g transform="translate(%g %g) scale(%g)">%s</g>' % (x, y, scale, letters)


# ---- Prompts, 64 by 64 ----

ARROWS = {"Up": 0, "Right": 90, "Down": 180, "Left": 270}


def turned(angle, body):
    return '<g transform="rotate(%g 32 32)">%s</g>' % (angle, body)


def prompt(folder, name, body):
    save("prompts/%s/%s" % (folder, name), 96, 96, body, (0, 0, 64, 64))


def key(mark, wide=False):
    x, w = (2, 60) if wide else (7, 50)
    return box(x, 8, w, 50, 11, DUSK) + box(x, 6, w, 45, 11, PAPER) + box(x + 4, 9, w - 8, 36, 8, "#fff8e8") + mark


def keys():
    for c in "ABCDEFGHIJKLMNOPQRSTUVWXYZ":
        prompt("keys", "key" + c, key(write(c, 32, 27, 21)))
    for c in "0123456789":
        prompt("keys", "num" + c, key(write(c, 32, 27, 21) + circle(47, 14, 2, CORAL)))
    for name, text in (("Alt", "ALT"), ("Ctrl", "CTRL"), ("Esc", "ESC"), ("F1", "F1")):
        prompt("keys", "key" + name, key(write(text, 32, 27, 14 if len(text) < 4 else 12.5, weight=2.4), len(text) > 2))
    for way, angle in ARROWS.items():
        prompt("keys", "key" + way, key('<g transform="translate(0 -5)">%s</g>' %
                                        turned(angle, path("M32 44V21M22 30L32 20L42 30", width=4.2)), False))
    prompt("keys", "keySpace", key(path("M15 25V33H49V25", width=4), True))
    prompt("keys", "keyShift", key(path("M32 12L46 27H39V39H25V27H18Z", width=3.6), True))
    prompt("keys", "keyEnter", key(path("M47 15V29H18M26 21L18 29L26 37", width=4), True))

    mouse = path("M32 5C46 5 50 14 50 26V40C50 52 43 59 32 59S14 52 14 40V26C14 14 18 5 32 5Z", DUSK, 4, PAPER)
    split = path("M14.5 29H49.5M32 6V29", DUSK, 3)
    left = path("M30 8C19 8 16 16 16 27H30Z", CORAL, 0, CORAL)
    right = path("M34 8C45 8 48 16 48 27H34Z", CORAL, 0, CORAL)
    wheel = box(27.5, 13, 9, 15, 4.5, "%s", 'stroke="%s" stroke-width="2.5"' % DUSK)
    prompt("keys", "mouseLeftButton", mouse + left + split)
    prompt("keys", "mouseRightButton", mouse + right + split)
    prompt("keys", "mouseMiddleButton", mouse + split + wheel % CORAL)
    prompt("keys", "mouseScroll", mouse + path("M14.5 33H49.5", DUSK, 3) + box(28, 15, 8, 12, 4, CORAL) +
           path("M26 11L32 6L38 11", CORAL, 3.2) + path("M26 37L32 42L38 37", CORAL, 3.2))
    arrows = "".join(turned(a, path("M28 6L32 2L36 6", CORAL, 3)) for a in ARROWS.values())
    prompt("keys", "mousePosition", '<g transform="translate(10 10) scale(.68)">%s</g>' % (mouse + split) + arrows)


def knob(mark, ring=DUSK):
    return circle(32, 34, 27, "#33293d") + circle(32, 31, 27, ring) + circle(32, 30, 22.5, INK) + mark


def cross(lit=None):
    arm = "M24 8H40V24H56V40H40V56H24V40H8V24H24Z"
    body = path(arm, "#33293d", 7, "#33293d", 'transform="translate(0 2)"') + path(arm, DUSK, 6, INK)
    for way, angle in ARROWS.items():
        body += turned(angle, path("M27 17L32 11L37 17Z", GOLD if way == lit else PAPER, 2.4,
                                   GOLD if way == lit else PAPER, "" if way == lit or not lit else 'opacity=".35"'))
    return body


def shoulder(text, is_trigger):
    form = ("M14 56C9 56 8 52 9 47L14 19C16 10 23 7 32 7S48 10 50 19L55 47C56 52 55 56 50 56Z" if is_trigger else
            "M12 50C7 50 6 47 7 42L9 29C11 19 18 16 32 16S53 19 55 29L57 42C58 47 57 50 52 50Z")
    return (path(form, "#33293d", 4, "#33293d", 'transform="translate(0 2.5)"') + path(form, DUSK, 4, INK) +
            write(text, 32, 34, 16, PAPER, 2.5))


def stick(side, pressed=False):
    body = circle(32, 34, 28, "#33293d") + circle(32, 32, 28, DUSK) + circle(32, 32, 20, INK)
    if pressed:
        return body + path("M32 13V24M27 20L32 25L37 20", GOLD, 3.6) + write(side, 32, 40, 14, PAPER, 2.6)
    body += "".join(turned(a, path("M29.5 8L32 5.5L34.5 8", PAPER, 2.4)) for a in ARROWS.values())
    return body + write(side, 32, 32, 18, PAPER, 2.4)


def small(mark):
    return circle(32, 34, 20, "#33293d") + circle(32, 32, 20, DUSK) + circle(32, 31, 16, INK) + mark


def pads():
    def letter(c, color):
        return knob(write(c, 32, 30, 23, color, 2.8), color)

    def sign(d, color):
        return knob(path(d, color, 4.2), color)

    menu = small(path("M24 25H40M24 31H40M24 37H40", PAPER, 3))
    faces = {
        "xbox": dict(buttonSouth=letter("A", "#93c56c"), buttonEast=letter("B", "#e8795d"),
                     buttonWest=letter("X", "#7db4dd"), buttonNorth=letter("Y", GOLD), startButton=menu,
                     selectButton=small(path("M24 25H35V34H24ZM29 38H40V29", PAPER, 2.8))),
        "playstation": dict(buttonSouth=sign("M24 22L40 38M40 22L24 38", "#8fb9e6"),
                            buttonEast=sign("M32 20A10 10 0 1 0 32.01 20Z", "#e8795d"),
                            buttonWest=sign("M23.5 21.5H40.5V38.5H23.5Z", "#dfa0cd"),
                            buttonNorth=sign("M32 19L42 36.5H22Z", "#86c9a8"), startButton=menu,
                            selectButton=small(path("M32 40V31M25 37L21 30M39 37L43 30", PAPER, 3))),
        "nintendo": dict(buttonSouth=letter("B", PAPER), buttonEast=letter("A", PAPER), buttonWest=letter("Y", PAPER),
                         buttonNorth=letter("X", PAPER), minus=small(path("M24 31H40", PAPER, 4)),
                         plus=small(path("M24 31H40M32 23V39", PAPER, 4)), sl=shoulder("SL", False),
                         sr=shoulder("SR", False)),
    }
    names = {"xbox": ("LT", "RT", "LB", "RB"), "playstation": ("L2", "R2", "L1", "R1"),
             "nintendo": ("ZL", "ZR", "L", "R")}
    for family, pictures in faces.items():
        for control, text in zip(("leftTrigger", "rightTrigger", "leftShoulder", "rightShoulder"), names[family]):
            pictures[control] = shoulder(text, "Trigger" in control)
        pictures["dpad"] = cross()
        for way in ARROWS:
            pictures["dpad" + way] = cross(way)
        for side in ("left", "right"):
            pictures[side + "Stick"] = stick(side[0].upper())
            pictures[side + "StickPress"] = stick(side[0].upper(), True)
        for name, body in pictures.items():
            prompt(family, name, body)


def touch():
    marks = {
        "jump": path("M15 47C20 22 42 16 48 37M40 33L48.500 39L53 30", PAPER, 5),
        "instrument": path("M25 45V20L45 15V40", PAPER, 4.5) + circle(20, 45, 6, PAPER) + circle(40, 40, 6, PAPER),
        "pickUp": path("M17 33V42C17 50 23 52 32 52S47 50 47 42V33M32 40V13M22 23L32 12L42 23", PAPER, 4.8),
        "inventory": path("M17 27H47L44 51H20ZM24 27C24 12 40 12 40 27", PAPER, 4.5),
        "swapInstrument": path("M16 27C20 13 42 11 47 25M47 14V26H36M48 37C44 51 22 53 17 39M17 50V38H28", PAPER, 4.5),
        "interact": path("M15 18H49V41H33L23 50V41H15Z", PAPER, 4.5) + "".join(circle(x, 29.5, 2.6, PAPER)
                                                                              for x in (24, 32, 40)),
        "climb": path("M23 12V52M41 12V52M23 21H41M23 32H41M23 43H41", PAPER, 4.5),
        "running": circle(38, 14, 4.5, PAPER) + path("M22 25L34 22L30 36L39 42V53M30 36L24 45L14 45M34 23L41 31L49 29",
                                                     PAPER, 4.5),
        "map": path("M13 18L26 13L38 18L51 13V46L38 51L26 46L13 51ZM26 13V46M38 18V51", PAPER, 4),
        "marker": path("M32 53C22 40 18 34 18 26A14 14 0 0 1 46 26C46 34 42 40 32 53Z", PAPER, 4.5) +
                  circle(32, 26, 4.5, PAPER),
    }
    for name, mark in marks.items():
        prompt("touch", name, circle(32, 33, 30, "#33293d", 'opacity=".55"') + circle(32, 32, 29, DUSK) +
               circle(32, 32, 26, INK) + mark)


# ---- What screens are made of ----


def screens():
    # Paper with a hand-cut edge: its middle can be stretched.
    def sheet(grow, wave):
        points = []
        for i in range(64):
            a, b = 256 / 16 * (i % 16), (i // 16)
            out = 14 - grow + wave * math.sin(i * 2.4)
            x, y = [(a, out), (256 - out, a), (256 - a, 256 - out), (out, 256 - a)][b]
            points.append((min(max(x, 14 - grow), 242 + grow), min(max(y, 14 - grow), 242 + grow)))
        return "M" + "L".join("%.1f %.1f" % p for p in points) + "Z"

    save("ui/Panel", 256, 256, path(sheet(0, 1.2), "#2e2436", 10, "#2e2436", 'opacity=".28" transform="translate(0 5)"') +
         path(sheet(0, 1.2), LINE, 9, LINE) + path(sheet(-2, 1.2), PAPER, 8, PAPER) +
         '<rect x="25" y="25" width="206" height="206" rx="10" fill="none" stroke="%s" stroke-width="2" opacity=".8"/>' %
         SHADE, border=[44, 44, 44, 44])
    save("ui/Note", 128, 128, box(6, 10, 116, 112, 22, "#2e2436", 'opacity=".25"') + box(6, 6, 116, 112, 22, PAPER) +
         box(10, 10, 108, 104, 18, "none", 'stroke="%s" stroke-width="2"' % SHADE), border=[30, 30, 30, 30])
    save("ui/Dark", 64, 64, box(0, 0, 64, 64, 20, INK), border=[22, 22, 22, 22])

    def button(name, edge, face, shine, drop=6, width=192):
        save("ui/" + name, width, 80, box(4, 8 + 6 - drop + (6 - drop), width - 8, 66 - (6 - drop), 30, edge) +
             box(4, 4 + 6 - drop, width - 8, 64, 30, face) +
             path("M30 %d H%d" % (13 + 6 - drop, width - 30), shine, 4, more='opacity=".7"'), border=[36, 36, 36, 36])

    button("Button", "#c79a5e", "#f7dfae", "#fff6df")
    button("Button Selected", "#b9553f", "#ee8d63", "#ffc9a0")
    button("Button Pressed", "#b9553f", "#dc7752", "#ee9c78", 2)
    button("Button Disabled", "#b7aaa0", "#d9cfc0", "#e8e0d4")
    button("Icon Button", "#c79a5e", "#f7dfae", "#fff6df", width=80)
    button("Icon Button Selected", "#b9553f", "#ee8d63", "#ffc9a0", width=80)
    tab = "M8 72V26C8 12 16 6 30 6H130C144 6 152 12 152 26V72Z"
    save("ui/Tab", 160, 72, path(tab, LINE, 5, SHADE), border=[36, 8, 36, 36])
    save("ui/Tab Selected", 160, 72, path(tab, LINE, 5, PAPER) + path("M34 17H126", CORAL, 5), border=[36, 8, 36, 36])
    save("ui/Slider", 96, 32, box(2, 8, 92, 18, 9, LINE) + box(4, 10, 88, 13, 6.500, SHADE), border=[16, 15, 16, 15])
    save("ui/Slider Fill", 96, 32, box(4, 10, 88, 13, 6.500, CORAL), border=[16, 15, 16, 15])
    save("ui/Slider Knob", 64, 64, circle(32, 35, 25, "#a9802f") + circle(32, 31, 25, GOLD) +
         circle(32, 31, 17, "#f9d888") + path("M26 37V24L40 21V34", INK, 3) + circle(23.5, 37, 3.6, INK) +
         circle(37.5, 34, 3.6, INK))
    frame = box(5, 8, 54, 52, 13, LINE) + box(5, 5, 54, 52, 13, PAPER) + box(9, 9, 46, 44, 9, "#fff8e8")
    save("ui/Box", 64, 64, frame)
    save("ui/Tick", 64, 64, path("M15 32L28 45L52 12", "#4f7d3a", 11) + path("M15 31L28 43L52 11", LEAF, 7))
    save("ui/Cross", 64, 64, path("M17 17L47 47M47 17L17 47", "#a04434", 11) + path("M17 16L47 46M47 16L17 46", CORAL, 7))
    for name, angle in (("Up", 0), ("Right", 90), ("Down", 180), ("Left", 270)):
        save("ui/Arrow " + name, 64, 64, turned(angle, path("M14 42L32 20L50 42", "#c79a5e", 13) +
                                                path("M14 42L32 20L50 42", "#fff3d6", 8)))
    # A feather: its tip, in the upper left corner, is what points.
    save("ui/Cursor", 48, 48, path("M4 4C20 6 36 14 40 30C41 35 39 39 36 41C24 40 10 26 4 4Z", INK, 4.5, PAPER) +
         path("M4 4C14 20 24 30 44 45M17 21L27 18M23 28L34 26M17 21L16 28M23 28L24 35", INK, 2.6))
    save("ui/Wheel", 64, 64, "".join(turned(i * 45, circle(32, 10, 5.5 - i * 0.5, PAPER, 'opacity="%.2f"' % (1 - i * .1)))
                                     for i in range(8)))
    save("ui/Pause", 64, 64, "".join(path("M%d 18V46" % x, "#a04434", 13) + path("M%d 17V45" % x, CORAL, 9) for x in (22, 42)))
    save("ui/Music Note", 128, 128, path("M46 96V30L100 18V84", INK, 15) + path("M46 42L100 30", INK, 15) +
         "".join('<ellipse cx="%g" cy="%g" rx="19" ry="15" fill="%s" transform="rotate(-18 %g %g)"/>' % (x, y, INK, x, y)
                 for x, y in ((33, 98), (87, 86))) + path("M46 96V30L100 18V84M46 40L100 28", GOLD, 8) +
         "".join('<ellipse cx="%g" cy="%g" rx="14.5" ry="11" fill="%s" transform="rotate(-18 %g %g)"/>' % (x, y, GOLD, x, y)
                 for x, y in ((33, 98), (87, 86))))
    save("ui/Stick Ring", 300, 300, circle(150, 150, 140, INK, 'opacity=".28"') +
         circle(150, 150, 140, "none", 'stroke="%s" stroke-width="8" opacity=".75"' % PAPER))
    save("ui/Stick Knob", 130, 130, circle(65, 69, 58, INK, 'opacity=".35"') + circle(65, 65, 58, PAPER, 'opacity=".92"') +
         circle(65, 65, 44, "none", 'stroke="%s" stroke-width="4"' % SHADE))
    hills = (("M0 190C300 60 560 80 860 170S1500 60 1920 150V420H0Z", "#5b4f78"),
             ("M0 260C260 190 520 250 800 220S1400 290 1920 200V420H0Z", "#4a4168"),
             ("M0 330C420 250 760 360 1100 310S1650 270 1920 330V420H0Z", "#3a3356"))
    save("ui/Hills", 1920, 420, "".join('<path d="%s" fill="%s"/>' % hill for hill in hills))
    ribbon = "M4 18L28 18V54H4L14 36ZM252 18L228 18V54H252L242 36Z"
    save("ui/Ribbon", 256, 64, path(ribbon, "#9c4837", 2, "#b9553f") + box(20, 6, 216, 42, 5, CORAL) +
         path("M28 13H228M28 41H228", "#f0a27f", 2), border=[48, 20, 48, 20])


def quest_log():
    def medal(edge, face):
        return circle(64, 68, 54, edge) + circle(64, 62, 54, face) + circle(64, 62, 44, PAPER)

    note = path("M50 84V38L84 30V74M50 48L84 40", INK, 8) + "".join(
        '<ellipse cx="%g" cy="%g" rx="12" ry="9" fill="%s" transform="rotate(-18 %g %g)"/>' % (x, y, INK, x, y)
        for x, y in ((42, 85), (76, 75)))
    save("ui/Quest Main", 128, 128, medal("#b34a35", CORAL) + note)
    save("ui/Quest Side", 128, 128, medal("#5a7f45", LEAF) + path("M42 84C36 52 58 34 90 34C94 66 74 86 46 80", LEAF, 1, LEAF) +
         path("M36 92C48 74 60 62 78 48", INK, 6))
    save("ui/Task Open", 64, 64, circle(32, 33, 23, LINE) + circle(32, 31, 23, "#c7a788") + circle(32, 31, 17, "#fff8e8"))
    save("ui/Task Done", 64, 64, circle(32, 33, 23, "#4f7d3a") + circle(32, 31, 23, LEAF) + path("M21 32L29 40L44 22", "#fff8e8", 7))
    save("ui/Curl", 64, 64, path("M8 34C20 14 44 16 46 32C47 43 33 46 30 37", CORAL, 7) + circle(55, 47, 5, CORAL))
    save("ui/Blank Page", 256, 256, path("M58 40L190 28L206 218L74 230Z", SHADE, 1, SHADE) +
         path("M50 32L184 24L198 210L64 220Z", "#fff8e8", 1, "#fff8e8") + path("M76 74L164 68M79 108L168 102M82 142L142 138", SHADE, 7) +
         path("M222 40C190 70 160 120 146 170L152 174C190 150 222 100 226 44Z", CORAL, 1, CORAL) +
         path("M218 50C190 84 164 128 138 192", INK, 6))


# ---- Speech bubbles ----

# One wave, notch or arc of an edge: curves from (0, 0) to (1, 0) by way of two points each. The first number runs along
# the edge, the second is how far out it leads, in pixels.
PLAIN = [((.33, 0), (.67, 0), (1, 0))]
ROUND = [((.35, 7.500), (.65, 7.500), (1, 0))]
PUFFS = [((.09, 18), (.91, 18), (1, 0))]
SPIKES = [((.22, -4), (.42, -13), (.52, -13)), ((.62, -13), (.8, -4), (1, 0))]
TEETH = [((.17, -3), (.33, -6), (.5, -9)), ((.67, -6), (.83, -3), (1, 0))]
NOTCHES = [((.12, 1), (.26, 1), (.38, 0)), ((.42, -3), (.46, -7), (.5, -9)), ((.54, -7), (.58, -3), (.62, 0)),
           ((.74, 1), (.88, 1), (1, 0))]
WAVES = [((.18, 7), (.32, 7), (.5, 0)), ((.68, -7), (.82, -7), (1, 0))]


def bubble_outline(mark, along_edge, along_corner, radius=50, inset=14, corner=None):
    """Around a square of 192: corners of 64, and between them edges that can be repeated without a seam."""
    points = []
    for side in range(4):
        def place(share, out, is_corner):
            angle = math.pi / 2 * (share - 1)
            way = complex(math.cos(angle), math.sin(angle)) if is_corner else -1j
            foot = complex(192 - inset - radius, inset + radius) + way * radius if is_corner else complex(64 + 64 * share, inset)
            return (foot + way * out - 96 - 96j) * 1j ** side + 96 + 96j

        for is_corner, count in ((False, along_edge), (True, along_corner)):
            for i in range(count):
                for curve in corner if is_corner and corner else mark:
                    points.append([place((i + u) / count, v, is_corner) for u, v in curve])
    start = points[-1][-1]
    return "M%.4g %.4g" % (start.real, start.imag) + "".join(
        "C" + " ".join("%.4g %.4g" % (p.real, p.imag) for p in curve) for curve in points) + "Z"


# Tails hang from the bubble's edge, at 20, and end where the speaker is.
HOOK = "M19 18C21 34 17 52 8 70C30 60 45 40 48 18"
TAILS = {
    "Blast": "M15 18L20 38L12 36L10 76L36 34L30 34L50 18", "JaggedEdges": "M17 18L22 34L14 33L12 72L42 28L33 28L47 18",
    "Wavy": "M18 18C26 24 10 34 17 46C22 56 14 62 9 72C32 64 30 54 34 44C38 34 50 28 47 18",
    "Rectangular": "M17 18L10 72L47 18", "InwardsPointing": "M17 18C24 32 22 52 9 72C24 58 38 36 47 18",
}


def bubbles():
    def layers(d, fill, line, dashes=""):
        return (path(d, "#2e2436", 9, "#2e2436", 'opacity=".25" transform="translate(0 4)"') +
                path(d, fill, 4 if dashes else 9, fill) + path(d, line, 4.5, fill, dashes))

    def tail(d, fill, line, dashes=""):
        return (path(d, "#2e2436", 8, "#2e2436", 'opacity=".2" transform="translate(0 3)" clip-path="inset(24 0 0 0)"') +
                path("%sV1H%sZ" % (d, d[1:3]), fill, 1, fill) + path(d, line, 4.5, more=dashes))

    def bubble(name, d, fill=PAPER, line=DUSK, dashes=""):
        save("bubbles/" + name, 192, 192, layers(d, fill, line, dashes), border=[64, 64, 64, 64])
        if name != "NoTail" and name != "Cloud":
            save("bubbles/%s Tail" % name, 64, 84, tail(TAILS.get(name, HOOK), fill, line, dashes))

    soft = bubble_outline(PLAIN, 1, 1, corner=ROUND)
    bubble("Basic", soft)
    bubble("DashedLine", soft, line="#8a7a94", dashes='stroke-dasharray="13 12.6"')
    bubble("Inverted", soft, INK, GOLD)
    bubble("NoTail", bubble_outline(PLAIN, 1, 1, 18), "#f3e2bf", LINE)
    bubble("Rectangular", bubble_outline(PLAIN, 1, 1, 5))
    bubble("Cloud", bubble_outline(PUFFS, 2, 2, 42, 22))
    bubble("Blast", bubble_outline(SPIKES, 2, 2), "#fff3cf", "#b9553f")
    bubble("JaggedEdges", bubble_outline(TEETH, 3, 4))
    bubble("InwardsPointing", bubble_outline(NOTCHES, 1, 1, corner=ROUND))
    bubble("Wavy", bubble_outline(WAVES, 2, 2))
    save("bubbles/Cloud Tail", 64, 84, "".join(
        '<ellipse cx="%g" cy="%g" rx="%g" ry="%g" fill="%s" stroke="%s" stroke-width="4.5"/>' % (*each, PAPER, DUSK)
        for each in ((32, 38, 12, 9), (21, 59, 8, 6.5), (12, 74, 5, 4))))


# ---- The titles, with a broad pen held at an angle ----

PEN = {  # lines of cubic curves; the letters stand on 0, small ones are 46 high
    "L": (60, ["6 -82 C 12 -94 28 -96 27 -78 C 26 -54 24 -34 17 -12 C 14 -2 22 -1 32 -1 C 46 -1 58 -6 64 -20",
               "4 -5 C 10 -10 20 -9 30 -3"]),
    "i": (25, ["3 -40 C 8 -48 13 -46 13 -38 C 13 -28 12 -20 12 -12 C 12 0 19 2 25 -6"]),
    "r": (35, ["3 -40 C 8 -48 13 -46 13 -38 C 13 -26 13 -12 12 0", "13 -26 C 16 -42 28 -50 35 -40"]),
    "o": (46, ["24 -45 C -2 -45 -2 0 22 0 C 46 0 46 -45 24 -45"]),
    "w": (70, ["2 -41 C 7 -48 12 -45 12 -36 C 12 -24 10 -1 22 -1 C 34 -1 37 -18 38 -42",
               "38 -42 C 37 -20 37 -1 48 -1 C 62 -1 70 -32 59 -45"]),
    "a": (48, ["37 -36 C 30 -50 4 -48 4 -20 C 4 6 30 4 37 -22", "38 -44 C 38 -30 37 -20 37 -12 C 37 0 44 1 49 -6"]),
    "n": (50, ["3 -40 C 8 -48 13 -46 13 -38 C 13 -26 13 -12 12 0",
               "13 -24 C 18 -48 39 -54 39 -30 C 39 -22 38 -18 38 -12 C 38 0 45 1 50 -6"]),
    "d": (50, ["37 -36 C 30 -50 4 -48 4 -20 C 4 6 30 4 37 -22",
               "24 -90 C 34 -98 40 -92 39 -80 C 38 -58 37 -30 37 -12 C 37 0 44 1 50 -6"]),
}
TIGHT = {"Li": -3, "ro": -1, "ow": 0}


def flatten(line):
    numbers = [float(n) for n in line.replace("C", "").split()]
    points = list(zip(numbers[::2], numbers[1::2]))
    way = [points[0]]
    for i in range(1, len(points), 3):
        a, (b, c, d) = way[-1], points[i:i + 3]
        for k in range(1, 25):
            t = k / 24
            u = 1 - t
            way.append(tuple(u ** 3 * a[n] + 3 * u * u * t * b[n] + 3 * u * t * t * c[n] + t ** 3 * d[n] for n in (0, 1)))
    return way


def lettering(text, nib=9, angle=-38):
    """What the pen covers, as one path, and its width."""
    dx, dy = nib / 2 * math.cos(math.radians(angle)), nib / 2 * math.sin(math.radians(angle))
    x, parts, before = 0, [], ""
    for c in text:
        width, lines = PEN[c]
        x += TIGHT.get(before + c, 0)
        for line in lines:
            way = flatten(line)
            for (ax, ay), (bx, by) in zip(way, way[1:]):
                if (bx - ax) * dy > (by - ay) * dx:  # all pieces turn the same way, so that none cuts another out
                    ax, ay, bx, by = bx, by, ax, ay
                parts.append("M%.1f %.1fL%.1f %.1fL%.1f %.1fL%.1f %.1fZ" % (
                    x + ax - dx, ay - dy, x + ax + dx, ay + dy, x + bx + dx, by + dy, x + bx - dx, by - dy))
        x += width
        before = c
    return "".join(parts), x


def titles():
    outline, width = lettering("Lirrowand")
    leaf = "M0 0C4 -14 18 -17 25 -13C22 -2 12 5 0 0Z"

    def leaves(color, stroke, more):
        # The i's dot is a leaf; two more grow from the L's foot.
        return "".join('<g transform="translate(%g %g) rotate(%g) scale(%g)">%s</g>' %
                       (x, y, a, s, path(leaf, stroke, more / s, color))
                       for x, y, a, s in ((64, -57, -18, .62), (3, -3, 200, .7), (1, 0, 150, .5)))

    def note(color, more):
        return '<g transform="translate(%g -80)">%s</g>' % (
            width - 96, path("M0 0V-24L22 -30V-7", color, 4.5 + more) + circle(-5, 1, 6 + more / 2, color) +
            circle(17, -6, 6 + more / 2, color))

    def layer(letters, leaf_color, note_color, line):
        return ('<use href="#word" fill="%s" stroke="%s" stroke-width="%g" stroke-linejoin="round"/>' %
                (letters, letters, line) + leaves(leaf_color, leaf_color, line if line > 6 else 1) +
                note(note_color, line - 2 if line > 6 else 0))

    shadow = "#2b2035"
    body = ('<defs><path id="word" d="%s"/></defs>' % outline +
            '<g transform="translate(0 4)" opacity=".45">%s</g>' % layer(shadow, shadow, shadow, 15) +
            layer(INK, INK, INK, 13) + layer("#fff3d8", "#a9cc74", GOLD, 3.4))
    save("title/Lirrowand", 1200, 400, body, (-42, -128, width + 66, (width + 66) / 3))

    mark = (circle(0, -62, 44, DUSK) + circle(0, -62, 39, "#f6d9a0") + path("M-37 -50C-20 -66 -8 -48 4 -56S28 -62 37 -50"
            "C34 -32 18 -23 0 -23S-34 -32 -37 -50Z", LEAF, 0, LEAF) +
            path("M-11 -44V-79L14 -86V-52", INK, 5) + circle(-17, -43, 7.5, INK) + circle(8, -50, 7.5, INK))
    save("title/Vossmarden", 960, 480, mark + write("VOSSMARDEN", 0, 16, 22, PAPER, 2.3, 5.5) +
         path("M-88 42C-60 36 -30 46 0 41S60 36 88 42", GOLD, 2.4), (-130, -118, 260, 130 * 1.3))


if sys.argv[1:]:
    sys.exit(__doc__)
keys()
pads()
touch()
screens()
quest_log()
bubbles()
titles()
