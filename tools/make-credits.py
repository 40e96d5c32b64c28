#!/usr/bin/env python3
"""Paints the pictures of the credits: the people of the valley, from their portraits, with what the hero helped them to.

    tools/make-credits.py      writes content/art/credits/*.svg
"""
import json
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
PEOPLE = ROOT / "content/art/people"
ITEMS = ROOT / "content/art/items"

MORNING = ("#f2c19a", "#fff0cf", "#b58aa0", "#7d6a95")
MEADOW = ("#bfe0dc", "#fff6d8", "#94b9a4", "#6f9d79")
SUPPER = ("#f5d9a0", "#fff3d0", "#d8a07c", "#a8705f")
NIGHT = ("#5d5384", "#ffe3a6", "#4a4168", "#3a3356")

# Name of the picture, its light, who stands where (from the left, lower edge, size, and how he looks), and what he has
# from the hero: things from art/items, from the left, upper edge, size.
PICTURES = [
    ("Orvanel", MORNING, [("Orvanel", 180, 900, 0.86, "Happy")], [("Harmonica", 40, 560, 1.7), ("Flute", 660, 440, 1.6)]),
    ("Bramwistle", SUPPER, [("Bramwistle", 210, 900, 0.84, "Happy")], [("Kettle", 600, 560, 2)]),
    ("Quellip", MEADOW, [("Quellip", 190, 890, 0.82, "Happy")], [("Note", 110, 200, 1.4), ("Note", 640, 330, 1.1)]),
    ("Duck and Kelbin", MEADOW, [("Duck", 70, 900, 0.72, "Thinking"), ("Kelbin", 410, 900, 0.66, "Happy")], []),
    ("Hedgehog", NIGHT, [("Hedgehog", 190, 890, 0.8, "Happy")], [("Lantern", 600, 360, 1.9)]),
    ("Rumbelow", SUPPER, [("Rumbelow", 120, 900, 0.86, "Happy")], [("Drum", 590, 590, 2)]),
    ("Brannock and Ellvy", MEADOW, [("Brannock", 50, 900, 0.74, "Happy"), ("Ellvy", 420, 900, 0.68, "Surprised")], [("Flour", 360, 690, 1.5)]),
    ("Pimsey", MORNING, [("Pimsey", 200, 900, 0.84, "Happy")], []),
    ("Flannel", NIGHT, [("Flannel", 190, 890, 0.82, "Happy")], [("Lantern", 90, 300, 1.3), ("Lantern", 660, 420, 1.5)]),
    ("Tibbit", NIGHT, [("Tibbit", 190, 900, 0.84, "Happy")], [("Note", 650, 300, 1.3)]),
    ("Durrow and Tobrin", NIGHT, [("Durrow", 60, 900, 0.74, "Lids"), ("Tobrin", 450, 900, 0.7, "Happy")], [("Note", 700, 190, 1), ("Note", 400, 130, 0.8)]),
]


def drawing(file):
    """What an SVG file shows, without its frame."""
    return re.search(r"<svg[^>]*>(.*)</svg>", file.read_text(), re.S)[1].strip()


def face_place(person):
    """Where on the body the face has its middle."""
    portrait = json.loads((ROOT / f"content/templates/portraits/{person}.template.json").read_text())
    face = next(part for part in portrait["children"][0]["children"] if part["name"] == "Happy")
    x, y = face["components"]["RectTransform"]["anchoredPosition"]
    return 320 + x, 380 - y - 30


def figure(person, left, bottom, size, mood):
    x, y = face_place(person)
    face = drawing(PEOPLE / person / "Neutral.svg") + drawing(PEOPLE / person / "Lids.svg") if mood == "Lids" else \
        drawing(PEOPLE / person / f"{mood}.svg")
    return (f'<g transform="translate({left} {bottom - 760 * size:g}) scale({size})">{drawing(PEOPLE / person / "Body.svg")}\n'
            f'<g transform="translate({x:g} {y:g})">{face}</g></g>')


def thing(name, left, top, size):
    return f'<g transform="translate({left} {top}) scale({size})">{drawing(ITEMS / f"{name}.svg")}</g>'


def picture(colors, people, things):
    sky, sun, far, near = colors
    figures = "\n".join([*(figure(*each) for each in people), *(thing(*each) for each in things)])
    return f"""<svg xmlns="http://www.w3.org/2000/svg" width="900" height="900" viewBox="0 0 900 900">
<clipPath id="frame"><circle cx="450" cy="450" r="430"/></clipPath>
<g clip-path="url(#frame)"><rect width="900" height="900" fill="{sky}"/>
<circle cx="640" cy="230" r="130" fill="{sun}" opacity="0.35"/><circle cx="640" cy="230" r="78" fill="{sun}"/>
<path d="M0 470C180 380 360 420 520 470S780 400 900 440V900H0Z" fill="{far}"/>
<path d="M0 600C200 520 420 620 620 580S820 540 900 570V900H0Z" fill="{near}"/>
{figures}</g>
<circle cx="450" cy="450" r="432" fill="none" stroke="#f8edd8" stroke-width="16"/>
<circle cx="450" cy="450" r="414" fill="none" stroke="#c99a54" stroke-width="4"/>
</svg>
"""


folder = ROOT / "content/art/credits"
folder.mkdir(exist_ok=True)
for name, *whole in PICTURES:
    (folder / f"{name}.svg").write_text(picture(*whole))
