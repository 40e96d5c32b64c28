#!/usr/bin/env python3
"""Paints the map of the valley from its plan and from what stands there, and tells the map where its places are.

    tools/make-map.py           writes art/map/Valley.svg below content/
    tools/make-map.py at X Z    tells where on the map a place of the valley is, for what stands in templates/map/Valley

Run it again after tools/make-valley.py, or when a landmark has moved.
"""
import importlib.util
import math
import random
import sys
from pathlib import Path

sys.dont_write_bytecode = True
TOOLS = Path(__file__).resolve().parent
CONTENT = TOOLS.parent / "content"
spec = importlib.util.spec_from_file_location("valley", TOOLS / "make-valley.py")
valley = importlib.util.module_from_spec(spec)
spec.loader.exec_module(valley)

# ---- Where things are on the picture: seen from high up in the south, everything upright ----

WIDTH, HEIGHT = 1560, 840
SCALE, TILT = 8.5, 0.7  # pixels for a metre to the east; how much of that is left to the north
MIDDLE, SOUTH = 780, (-24, 814)  # x = 0 is there; that z is there


def at(x, z):
    return MIDDLE + x * SCALE, SOUTH[1] - (z - SOUTH[0]) * SCALE * TILT


INK, PAPER = "#43364f", "#fbf0d8"
GRASS, SUNNY, DEEP, WOOD = "#b5c67a", "#cbd487", "#9db56b", "#82a272"
HILLS = (("#c3cf95", "#a3b97c"), ("#b3c596", "#93ad7f"), ("#a6bfa0", "#86a58d"), ("#cdd09a", "#b0bb80"))  # lit, and in the shade
BANK, WATER, GLINT = "#d9cf9f", "#8fbcb4", "#c4ded3"
EARTH, PATH = "#a58c5f", "#f3e2b6"
STONE, WOODEN, CORAL, GOLD, LILAC = "#b9adb8", "#b07a52", "#dc6b50", "#f0b64e", "#9a8fc4"

pick = random.Random(4)


def shape(d, fill="none", stroke=INK, width=2.0, more=""):
    return ('<path d="%s" fill="%s" stroke="%s" stroke-width="%g" stroke-linecap="round" stroke-linejoin="round" %s/>' %
            (d, fill, stroke, width, more))


def oval(x, y, rx, ry, fill, more=""):
    return '<ellipse cx="%.1f" cy="%.1f" rx="%.1f" ry="%.1f" fill="%s" %s/>' % (x, y, rx, ry, fill, more)


def line(points, width, color, more=""):
    """Along places of the valley. Widths are metres."""
    return ('<polyline points="%s" fill="none" stroke="%s" stroke-width="%.1f" stroke-linecap="round" '
            'stroke-linejoin="round" %s/>' % (" ".join("%.1f,%.1f" % at(*p) for p in points), color, width * SCALE * .85, more))


def patch(x, z, r, color, more=""):
    return oval(*at(x, z), r * SCALE, r * SCALE * TILT, color, more)


def placed(x, z, size, body, turn=0):
    """A drawing whose foot stands on (0, 0)."""
    px, py = at(x, z)
    return '<g transform="translate(%.1f %.1f) rotate(%g) scale(%g)">%s</g>' % (px, py, turn, size, body)


# ---- The things ----


def shadow(width):
    return oval(width * .25, 0, width, width * .32, INK, 'opacity=".16"')


def pine(dark):
    a, b = ("#4f7f74", "#6b9a83") if dark else ("#5d8f72", "#82ab7d")
    return (shadow(9) + shape("M0 0V-7", stroke="#6f5348", width=3) +
            shape("M0 -31L-9 -6Q0 -2 9 -6Z", a, INK, 1.5) + shape("M0 -29L-5.5 -13Q-1 -9 1 -13Z", b, "none", 0))


def round_tree(leaf="#86a95c", light="#a9c476"):
    return (shadow(9) + shape("M0 0V-10", stroke="#6f5348", width=3) +
            shape("M-10 -15C-12 -25 -4 -31 1 -30C9 -30 13 -22 10 -14C6 -8 -6 -8 -10 -15Z", leaf, INK, 1.5) +
            oval(-2, -22, 5, 4, light))


def birch():
    return (shadow(7) + shape("M0 0V-14", stroke="#efe6d6", width=3) + shape("M-1 -5H1M-1 -9H1", width=1) +
            shape("M-7 -17C-8 -27 -2 -33 1 -33C7 -31 9 -23 7 -16C3 -11 -4 -11 -7 -17Z", "#c5c765", INK, 1.5))


def hut():
    return (shadow(26) + shape("M-20 0V-20H20V0Z", "#f0d9ac", INK, 2) + shape("M-6 0V-13Q0 -18 6 -13V0Z", WOODEN, INK, 1.8) +
            shape("M-27 -17L-3 -43Q0 -45 3 -43L27 -17Q0 -24 -27 -17Z", CORAL, INK, 2) +
            shape("M-17 -23L0 -38L17 -23", "none", "#f0a27f", 2.4) + shape("M11 -35V-46H17V-30", STONE, INK, 1.8) +
            shape("M14 -51C8 -57 20 -61 14 -68C10 -73 17 -77 20 -79", "none", "#fff8e8", 3.2, 'opacity=".9"') +
            oval(13, -10, 3, 3.4, GOLD, 'stroke="%s" stroke-width="1.4"' % INK))


def windmill():
    sails = "".join('<g transform="translate(0 -46) rotate(%d)">%s%s</g>' %
                    (angle, shape("M0 0L3 -33L-8 -33L-3 -6Z", "#fff3d8", INK, 1.6), shape("M0 0L3 -33", width=2.2))
                    for angle in (20, 110, 200, 290))
    return (shadow(20) + shape("M-14 0L-9 -44H9L14 0Q0 4 -14 0Z", "#efe0c0", INK, 2) +
            shape("M-11 -42Q0 -66 11 -42Z", CORAL, INK, 2) + shape("M-4 1V-11Q0 -15 4 -11V1", WOODEN, INK, 1.6) +
            sails + oval(0, -46, 3, 3, GOLD, 'stroke="%s" stroke-width="1.5"' % INK))


def watchtower():
    return (shadow(16) + shape("M-12 0V-44H12V0Q0 3 -12 0Z", STONE, INK, 2) +
            shape("M-15 -42V-54H-9V-49H-3V-54H3V-49H9V-54H15V-42Z", "#cabfc8", INK, 2) +
            shape("M-4 -22V-30Q0 -34 4 -30V-22Z", INK, "none", 0) + shape("M-8 -10H-3M4 -14H8M-7 -36H-3M5 -37H9", width=1.3) +
            shape("M10 1C4 -8 13 -14 8 -21C5 -27 12 -31 10 -38", "none", "#6e9654", 5) +
            "".join(oval(x, y, 2.4, 1.8, "#95b869") for x, y in ((7, -6), (12, -14), (6, -23), (11, -31), (8, -39))))


def old_tree():
    lanterns = "".join(shape("M%g %gV%g" % (x, y - 7, y - 2), width=1.2) + oval(x, y, 2.9, 3.5, GOLD, 'stroke="%s" stroke-width="1.2"' % INK)
                       for x, y in ((-19, -19), (0, -17), (19, -21)))
    return (shadow(26) + shape("M-9 1C-4 -8 -5 -16 -9 -26L9 -26C5 -16 5 -8 10 1Q0 -3 -9 1Z", "#8a6552", INK, 2) +
            shape("M-29 -28C-35 -42 -22 -50 -16 -50C-12 -64 10 -65 15 -53C27 -53 35 -40 29 -29C20 -20 -20 -20 -29 -28Z",
                  "#e0a04a", INK, 2) + oval(-10, -45, 10, 6, "#f2c268") + oval(13, -40, 8, 5, "#f2c268") + lanterns)


def gate():
    return (shape("M-30 2V-34H-19V2ZM19 2V-34H30V2Z", STONE, INK, 2) + shape("M-19 2V-20Q0 -36 19 -20V2Z", WOODEN, INK, 2) +
            shape("M0 2V-28M-10 2V-25M10 2V-25M-19 -10H19", width=1.5) +
            shape("M-33 -34H-16M16 -34H33", width=3) + "".join(oval(x, -39, 3.4, 4, GOLD, 'stroke="%s" stroke-width="1.3"' % INK)
                                                             for x in (-24.5, 0, 24.5)))


def standing_stone(sign=LILAC, size=1):
    return '<g transform="scale(%g)">%s</g>' % (size, shadow(6) + shape("M-6 1C-7 -10 -5 -21 1 -23C6 -20 7 -9 6 1Q0 3 -6 1Z", STONE, INK, 1.7) +
                                                shape("M0 -8V-15L3 -14", "none", sign, 2.2))


def bridge(span=40):
    half = span / 2  # it leads north
    return (shape("M-9 %g L-9 %g L9 %g L9 %gZ" % (half, -half, -half, half), "#c9955f", INK, 1.8) +
            "".join(shape("M-9 %.1fH9" % (half - i * 5), width=1.1) for i in range(1, int(span / 5))) +
            shape("M-10 %gV%gM10 %gV%g" % (half + 2, -half - 2, half + 2, -half - 2), stroke="#7c543c", width=3))


def stepping_stones():
    return ""


def jetty():
    return shape("M-5 6V-14H5V6Z", "#c9955f", INK, 1.6) + shape("M-5 0H5M-5 -5H5M-5 -10H5", width=1)


def raft():
    return (shape("M-11 3L-9 -6H9L11 3Z", "#c9955f", INK, 1.6) + shape("M-4 3L-3 -6M4 3L3 -6", width=1) +
            shape("M0 -4V-20", width=1.8) + shape("M1 -20L12 -13L1 -9Z", PAPER, INK, 1.4))


def haystack():
    return shadow(9) + shape("M-9 0C-9 -10 -4 -15 0 -16C4 -15 9 -10 9 0Q0 3 -9 0Z", "#eccb72", INK, 1.6) + shape("M-4 -3L-2 -9M3 -2L2 -8", stroke="#b98f3c", width=1.4)


def beehive():
    return shadow(6) + shape("M-6 0C-8 -8 -4 -13 0 -13C4 -13 8 -8 6 0Z", GOLD, INK, 1.5) + shape("M-6.500 -4H6.500M-5.500 -8H5.500", width=1.1) + oval(0, -2, 1.6, 1.8, INK)


def signpost():
    return shape("M0 0V-18", stroke="#6f5348", width=2.6) + shape("M-1 -18H10L13 -15L10 -12H-1ZM1 -11H-8L-11 -8.500L-8 -6H1Z", "#e2b585", INK, 1.3)


def pumpkin():
    return shape("M-6 0C-9 -5 -5 -8 0 -7C5 -8 9 -5 6 0Q0 2 -6 0Z", "#ea8f4a", INK, 1.4) + shape("M0 -7V-10", stroke="#6e9654", width=2)


def fence():
    return shape("M-8 0V-7M0 0V-7M8 0V-7M-10 -4.500H10", stroke="#8a6552", width=1.8)


def briar():
    return shape("M-9 0C-6 -9 0 -8 1 -1C3 -9 9 -8 10 0", "none", "#6d5a80", 2.6) + shape("M-6 -6L-8 -9M5 -6L7 -9", stroke="#6d5a80", width=1.5)


def log_drum():
    return shape("M-7 0V-6H7V0Z", "#b07a52", INK, 1.4) + oval(7, -3, 2, 3, "#e2b585", 'stroke="%s" stroke-width="1.2"' % INK)


def hedge():
    return shape("M-11 1V-10Q-8 -15 -4 -12Q0 -16 4 -12Q8 -15 11 -10V1Z", "#6f9a58", INK, 1.4)


def garden_door():
    return shape("M-10 1V-20Q0 -32 10 -20V1Z", STONE, INK, 1.8) + shape("M-6 1V-17Q0 -25 6 -17V1Z", "#4b8f88", INK, 1.5) + oval(3, -8, 1.4, 1.4, GOLD)


def bench():
    return shape("M-7 0V-4M7 0V-4M-8 -4.500H8", stroke="#8a6552", width=2)


# What of the scenes is on the map, by the mesh that it shows.
MESHES = {
    "Pine": pine, "RoundTree": round_tree, "Birch": birch, "Hut": hut, "Windmill": windmill, "valley/Watchtower": watchtower,
    "OldTree": old_tree, "Gate": gate, "Haystack": haystack, "Beehive": beehive, "Signpost": signpost, "PumpkinForm": pumpkin,
    "Fence": fence, "valley/Briar": briar, "valley/LogDrum": log_drum, "Bench": bench, "StandingStone": standing_stone,
    "park/Hedge": hedge, "park/Doorway": garden_door,
}


def stands():
    """Mesh, x and z of everything in the valley that has one."""
    found = []
    for each, x, z, _ in valley.objects_of_valley(("templates/valley/Meadow ", "templates/valley/Trees ")):
        mesh = each.get("components", {}).get("MeshRenderer", {})
        if isinstance(mesh, dict) and mesh.get("mesh"):
            found.append((mesh["mesh"].removeprefix("meshes/"), x, z, each.get("name", "")))
    return found


# ---- The picture ----


def mound(x, z, size, color):
    """One of the hills around the valley. Its foot fades into the one before it."""
    px, py = at(x, z)
    w, h = 66 * size, 56 * size
    lean = pick.uniform(-10, 10)
    line_ = "M%.1f %.1fC%.1f %.1f %.1f %.1f %.1f %.1fC%.1f %.1f %.1f %.1f %.1f %.1f" % (
        px - w, py, px - w * .62, py - h * .35, px - w * .42 + lean, py - h, px + lean, py - h,
        px + w * .42 + lean, py - h, px + w * .62, py - h * .35, px + w, py)
    out = [shape(line_ + "Z", "url(#hill%d)" % color, "none", 0), shape(line_, "none", "url(#outline)", 2)]
    for i in range(3):  # strokes of a dry brush down its shaded side
        a, b = px + lean + w * (.10 + .12 * i), py - h * (.88 - .2 * i)
        out.append(shape("M%.1f %.1fq%.1f %.1f %.1f %.1f" % (a, b, w * .08, h * .12, w * .12, h * .30), "none", INK, 1.3, 'opacity=".28"'))
    return "".join(out)


def compass(px, py):
    rays = "".join('<g transform="rotate(%d)">%s%s</g>' % (
        turn, shape("M0 %gL%g -9L0 0Z" % (-long, wide), CORAL if turn == 0 else GOLD, INK, 1.6),
        shape("M0 %gL%g -9L0 0Z" % (-long, -wide), "#f0a27f" if turn == 0 else "#f9d888", INK, 1.6))
        for turn, long, wide in ((45, 32, 6), (135, 32, 6), (225, 32, 6), (315, 32, 6), (0, 58, 9), (90, 48, 9), (180, 48, 9), (270, 48, 9)))
    note = shape("M-5 -70V-88L9 -92V-75", "none", INK, 3) + oval(-9, -69, 5, 4, INK) + oval(5, -74, 5, 4, INK)
    return ('<g transform="translate(%g %g)">%s%s%s%s</g>' % (
        px, py, oval(0, 0, 40, 40, PAPER, 'opacity=".75" stroke="%s" stroke-width="2"' % INK),
        oval(0, 0, 33, 33, "none", 'stroke="%s" stroke-width="1.2" stroke-dasharray="2 5"' % INK), rays, note))


def picture():
    ground = valley.Ground()
    out = ['<svg xmlns="http://www.w3.org/2000/svg" width="1560" height="840" viewBox="0 0 %d %d">' % (WIDTH, HEIGHT),
           '<defs><filter id="wet" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="9"/></filter>'
           '<filter id="rough" x="-5%" y="-5%" width="110%" height="110%"><feTurbulence type="fractalNoise" baseFrequency="0.018" numOctaves="3" seed="3"/>'
           '<feDisplacementMap in="SourceGraphic" scale="46" xChannelSelector="R" yChannelSelector="G"/>'
           '<feGaussianBlur stdDeviation="5"/></filter>'
           '<filter id="hand" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency="0.03" numOctaves="2" seed="8"/>'
           '<feDisplacementMap in="SourceGraphic" scale="5" xChannelSelector="R" yChannelSelector="G"/></filter>'
           '<filter id="grain" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency="0.012 0.02" numOctaves="4" seed="11"/>'
           '<feColorMatrix values="0 0 0 0 1  0 0 0 0 0.95  0 0 0 0 0.8  1.6 0 0 0 -0.72"/></filter>'
           + "".join('<linearGradient id="hill%d" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="%s"/>'
                     '<stop offset=".55" stop-color="%s"/><stop offset="1" stop-color="%s" stop-opacity="0"/></linearGradient>' % (i, light, color, color)
                     for i, (light, color) in enumerate(HILLS)) +
           '<linearGradient id="outline" x1="0" y1="0" x2="0" y2="1"><stop offset=".2" stop-color="#43364f" stop-opacity=".75"/>'
           '<stop offset="1" stop-color="#43364f" stop-opacity="0"/></linearGradient>'
           '<mask id="painted"><g filter="url(#rough)"><rect x="60" y="34" width="%d" height="%d" rx="120" fill="#fff"/></g></mask></defs>' %
           (WIDTH - 120, HEIGHT - 68),
           '<g mask="url(#painted)">', '<rect width="%d" height="%d" fill="%s"/>' % (WIDTH, HEIGHT, DEEP)]

    # The meadow, in wet patches.
    out.append('<g filter="url(#wet)">')
    out.append(patch(0, 40, 57, GRASS))
    for _ in range(90):
        x, z = pick.uniform(-56, 56), pick.uniform(-16, 95)
        out.append(patch(x, z, pick.uniform(3, 8), pick.choice([SUNNY, SUNNY, GRASS, DEEP]), 'opacity=".6"'))
    out.append(patch(*valley.WOOD, WOOD))
    out.append(patch(*valley.HILL["center"], 14.5, DEEP))
    out.append(patch(*valley.HILL["center"], 9, SUNNY))
    for x, z, r, _ in valley.HILLS:
        out.append(patch(x, z, r * .7, SUNNY, 'opacity=".9"'))
    out.append("</g>")
    out.append('<g filter="url(#hand)">')

    # Water, then paths.
    for widen, color in ((2.6, BANK), (0.5, "#6f9c98"), (0, WATER)):
        out.append(line(valley.STREAM_CURVE, valley.STREAM_WIDTH + widen, color))
        out.append(patch(valley.POND[0], valley.POND[1], valley.POND[2] + widen / 2, color))
    for narrow, color in ((0.3, "#6f9c98"), (0.6, BANK), (1.7, GRASS)):
        out.append(patch(valley.ISLET[0], valley.ISLET[1], valley.ISLET[2] - narrow, color))
    for x, z in [p for p in valley.STREAM_CURVE[::3] if abs(p[0]) < 80]:
        px, py = at(x, z)
        out.append(shape("M%.1f %.1fq5 -4 10 0t10 0" % (px - 10, py + pick.uniform(-7, 7)), "none", GLINT, 2))
    for _ in range(13):
        a, r = pick.uniform(0, 6.3), pick.uniform(7, 10.5)
        px, py = at(valley.POND[0] + r * math.cos(a), valley.POND[1] + r * math.sin(a))
        if valley.to_water(valley.POND[0] + r * math.cos(a), valley.POND[1] + r * math.sin(a)) < -1:
            out.append(shape("M%.1f %.1fq5 -4 10 0t10 0" % (px - 10, py), "none", GLINT, 2))
    for widen, color in ((0.75, EARTH), (0.1, PATH)):
        for width, points in valley.ALL_PATHS:
            out.append(line(points, width * .8 + widen, color))
        for x, z, r in valley.CLEARINGS:
            out.append(patch(x, z, r * .66 + widen / 2, color))
    out.append("</g>")

    # The windmill's hill: a slope that catches the sun, and a cliff towards the valley.
    hx, hz = valley.HILL["center"]
    rim = [(hx + 11 * math.cos(a), hz + 11 * math.sin(a), math.sin(math.pi * i / 40) ** .6)
           for i, a in enumerate(math.radians(152 + i * 3.9) for i in range(41))]
    top = [(at(x, z)[0], at(x, z)[1] - 3 - 15 * high) for x, z, high in rim]
    foot = [(at(x, z)[0], at(x, z)[1] + 2 * high) for x, z, high in rim]
    points = lambda places: " ".join("%.1f,%.1f" % p for p in places)
    out.append(shape("M" + " ".join("%.1f %.1f" % p for p in top + foot[::-1]) + "Z", "#c4b194", "none", 0))
    for (x, y), (_, low), (_, _, high) in list(zip(top, foot, rim))[2:-2]:
        out.append(shape("M%.1f %.1fv%.1f" % (x, y + 3, (low - y) * pick.uniform(.3, .8)), "none", INK, 1.4, 'opacity=".4"'))
    out.append('<polyline points="%s" fill="none" stroke="%s" stroke-width="2.2" stroke-linecap="round" opacity=".75"/>' % (points(top), INK))

    # Whatever stands there, the farthest first.
    things = []
    for _ in range(2500):  # the hills around: those that the land truly has
        x, z = pick.uniform(-94, 94), pick.uniform(-24, 118)
        outside = valley.beyond_edge(x, z)
        if (outside < 5 or valley.to_water(x, z) < 8 or (z > 88 and abs(x) < 11) or
                any(math.hypot(x - a, z - b) < 8.2 for a, b, _ in things)):
            continue
        far = min(1, outside / 30)
        things.append((x, z, mound(x, z - 4, 0.8 + .4 * far, pick.randrange(4))))
    grown = valley.read("templates/valley/Trees.template.json")["children"]
    solid = [(x, z) for mesh, x, z, name in stands() if mesh in ("Hut", "Windmill", "valley/Watchtower", "OldTree", "Gate")]
    shown = []
    for each in grown:
        x, _, z = each["position"]
        if each["name"] not in MESHES or any(abs(x - a) < 5 and -2 < b - z < 9 or abs(x-a) < 5 and abs(z-b) < 3 for a, b in solid):
            continue
        apart = 4.2 if valley.beyond_edge(x, z) < 0 else 6.5
        if any(math.hypot(x - a, z - b) < apart for a, b in shown):
            continue
        shown.append((x, z))
        draw = MESHES[each["name"]]
        body = draw(math.hypot(x - valley.WOOD[0], z - valley.WOOD[1]) < valley.WOOD[2]) if draw is pine else draw()
        things.append((x, z, placed(x, z, each["scale"][0] * .78, body)))
    sizes = {"Hut": 1.05, "Windmill": 1.15, "valley/Watchtower": 1.1, "OldTree": 1.1, "Gate": 1.05}
    for mesh, x, z, name in stands():
        if mesh == "Bridge" or mesh == "BridgeDeck" or mesh == "valley/DrumBridge":
            things.append((x, z + 4, placed(x, z, 1, bridge(44))))
        elif mesh == "valley/Jetty":
            things.append((x, z + 1, placed(x, z, 1, jetty())))
        elif mesh == "Raft":
            things.append((x, z, placed(x, z, 1, raft())))
        elif mesh == "HillStep":
            things.append((x, z, placed(x, z, 1, shape("M-7 2V-2H7V2Z", STONE, INK, 1.4))))
        elif mesh == "SteppingStone" and name.startswith("Stepping"):
            things.append((x, z, placed(x, z, 1, oval(0, 0, 6, 4, STONE, 'stroke="%s" stroke-width="1.5"' % INK))))
        elif mesh in MESHES:
            things.append((x, z, placed(x, z, sizes.get(mesh, .9), MESHES[mesh]())))
    out += [body for x, z, body in sorted(things, key=lambda each: -each[1])]

    # To the south the land drops.
    south = [(x / 2, valley.EDGE["south"] - 2.2 - .7 * math.sin(x / 2 * .3)) for x in range(-190, 191, 8)]
    edge = " ".join("%.1f,%.1f" % at(*p) for p in south)
    out.append('<polygon points="%s %d,%d 0,%d" fill="#b9a98a"/>' % (edge, WIDTH, HEIGHT, HEIGHT))
    out.append('<polyline points="%s" fill="none" stroke="%s" stroke-width="2.4" opacity=".7"/>' % (edge, INK))
    for x, z in south[1:-1]:
        px, py = at(x + pick.uniform(-1, 1), z)
        out.append(shape("M%.1f %.1fq%.1f 12 %.1f %.1f" % (px, py + 3, pick.uniform(-4, 4), pick.uniform(-3, 3), pick.uniform(14, 40)), "none", INK, 1.6, 'opacity=".4"'))

    out.append(compass(1385, 655))
    out.append('<rect width="%d" height="%d" filter="url(#grain)" opacity=".35"/>' % (WIDTH, HEIGHT))
    out.append("</g>")
    return "\n".join(out + ["</svg>"]) + "\n"


def main():
    if sys.argv[1:2] == ["at"]:
        x, y = at(float(sys.argv[2]), float(sys.argv[3]))
        print("[%.1f, %.1f]" % (x - WIDTH / 2, HEIGHT / 2 - y))
        return
    if sys.argv[1:]:
        sys.exit(__doc__)
    (CONTENT / "art/map").mkdir(exist_ok=True)
    (CONTENT / "art/map/Valley.svg").write_text(picture())


if __name__ == "__main__":
    main()
