#!/usr/bin/env python3
"""Paints the pictures beside the credits: the people of the valley, from their portraits, each group in its own light.

    tools/make-credits.py      writes content/art/credits/*.svg
"""
import json
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
PEOPLE = ROOT / "content/art/people"

# Name of the picture, then sky, sun, far hills, near hills, and who stands where: from the left, lower edge, size.
PICTURES = [
    ("1 On the road", ("#f2c19a", "#fff0cf", "#b58aa0", "#7d6a95"),
     [("Orvanel", 130, 900, 0.86), ("Quellip", 450, 850, 0.6)]),
    ("2 By the mill", ("#bfe0dc", "#fff6d8", "#94b9a4", "#6f9d79"),
     [("Brannock", 60, 900, 0.74), ("Pimsey", 470, 890, 0.62), ("Ellvy", 300, 930, 0.62)]),
    ("3 Soup and tea", ("#f5d9a0", "#fff3d0", "#d8a07c", "#a8705f"),
     [("Rumbelow", 40, 900, 0.8), ("Bramwistle", 420, 890, 0.7)]),
    ("4 On watch", ("#a9c3dd", "#f3f6ea", "#8397b8", "#5f6f97"),
     [("Durrow", 60, 900, 0.72), ("Tobrin", 460, 890, 0.68), ("Flannel", 275, 930, 0.56)]),
    ("5 Good night", ("#5d5384", "#ffe3a6", "#4a4168", "#3a3356"),
     [("Duck", 60, 900, 0.68), ("Hedgehog", 470, 890, 0.62), ("Kelbin", 290, 930, 0.56)]),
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


def figure(person, left, bottom, size):
    x, y = face_place(person)
    return (f'<g transform="translate({left} {bottom - 760 * size:g}) scale({size})">{drawing(PEOPLE / person / "Body.svg")}\n'
            f'<g transform="translate({x:g} {y:g})">{drawing(PEOPLE / person / "Happy.svg")}</g></g>')


def picture(colors, people):
    sky, sun, far, near = colors
    figures = "\n".join(figure(*each) for each in people)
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
for name, colors, people in PICTURES:
    (folder / f"{name}.svg").write_text(picture(colors, people))
