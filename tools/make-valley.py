#!/usr/bin/env python3
"""Makes the land of the valley: the ground's form, the picture painted on it, and all that grows.

    tools/make-valley.py            writes it into content/
    tools/make-valley.py at X Z     tells how high the ground is there, for things that are placed by hand
    tools/make-valley.py check      fails when it would write anything else than what is there

Change the plan below and run it again. What people placed by hand, in templates/valley/Landmarks and in the scenes,
stays as it is: nothing grows where it stands. But whoever edits one of the files that are made here loses that with
the next run, so it stops when it finds such a file; delete the file to have it made anew.
"""
import hashlib
import json
import math
import random
import re
import sys
from pathlib import Path

CONTENT = Path(__file__).resolve().parent.parent / "content"

# ---- The plan: places are x and z in the world, in metres ----

CHUNK = 40
CHUNKS = [(x, y) for y in range(3) for x in range(3)]
START = (1, 2)  # the chunk in whose middle the world has its origin

GROUND = dict(center=(0, 40), size=160, fields=128)  # what one sees
FLOOR = dict(center=(0, 40), size=125, fields=100)   # the part of it that one can touch
BANK = dict(FLOOR)                                    # keeps walkers in
EDGE = dict(west=-56, east=56, south=-17, north=94.5)  # cliffs begin here

WATER = -0.7
STREAM = [(-95, 56), (-62, 49), (-50, 46), (-37, 42), (-24, 41), (-10, 40), (10, 40), (24, 36), (34, 35), (50, 35),
          (62, 31), (95, 22)]
STREAM_WIDTH = 4.4
POND = (-41, 46, 12)  # with its radius
ISLET = (-41, 49, 5)

PATHS = [  # width, then the places that it leads through
    (2.2, [(0, -16), (-1, -6), (0, 4), (2, 15), (0, 27), (0, 36), (0, 44), (1, 53), (0, 62)]),
    (2.0, [(0, 62), (-3, 72), (0, 82), (0, 95), (-1, 102), (-2.5, 107), (-8, 111), (-18, 112.5), (-40, 113)]),
    (1.7, [(0, 2), (-9, 5), (-18, 3), (-27, 4)]),
    (1.5, [(-26, 4), (-33, 14), (-30, 24), (-26, 32), (-25, 36)]),
    (1.5, [(-25, 46), (-24, 54), (-29, 66)]),
    (1.4, [(-31, 21), (-37, 26), (-41, 32.5)]),
    (1.5, [(-8, 4), (-9, 14), (-13, 25), (-13, 35.5)]),
    (1.5, [(-13, 45), (-14, 53), (-12, 61)]),
    (1.7, [(2, 14), (13, 12), (25, 7), (37, 8), (43, 17), (42, 28), (42, 39), (39, 50), (30, 61)]),
    (1.7, [(0, 62), (10, 58), (20, 62), (30, 62), (40, 60), (50, 65), (53, 76), (49, 83), (42, 81)]),
    (1.6, [(25, 62), (27, 65), (28.6, 68.6)]),
    (1.6, [(0, 62), (-12, 61), (-22, 66), (-32, 69), (-39, 76)]),
]
DOWNSTREAM = (1.5, [(43, 19), (46, 24), (52, 26.4), (58, 25.6), (64, 23.6), (72, 20.6), (84, 17)])  # out to Dabblemead
TO_GARDEN = (1.4, [(-32, 12.5), (-37, 14.6), (-43, 14.2), (-48, 15.4), (-50.5, 18), (-50.5, 22)])  # behind the hut
CLEARINGS = [(0, 62, 6), (-40, 78, 6.5), (-27, 4, 4), (40, 80, 5.5)]

HILL = dict(center=(40, 80), top=7.5, height=4.1)
HILLS = [(-22, 20, 11, 1.1), (17, 24, 9, 1.0), (-14, 82, 12, 1.3), (24, -6, 10, 0.8), (-44, -4, 12, 1.6),
         (14, 78, 10, 0.9)]
WOOD = (-36, 78, 27)

# ---- The ground's form ----


def smooth(low, high, x):
    t = min(1, max(0, (x - low) / (high - low)))
    return t * t * (3 - 2 * t)


def to_line(x, z, line):
    """How far a place is from a line."""
    best = 1e9
    for (ax, az), (bx, bz) in zip(line, line[1:]):
        dx, dz = bx - ax, bz - az
        t = min(1, max(0, ((x - ax) * dx + (z - az) * dz) / (dx * dx + dz * dz)))
        best = min(best, math.hypot(x - ax - t * dx, z - az - t * dz))
    return best


def curve(points):
    """The same line with its corners rounded off."""
    for _ in range(3):
        rounder = [points[0]]
        for a, b in zip(points, points[1:]):
            rounder += [(a[0] * 0.75 + b[0] * 0.25, a[1] * 0.75 + b[1] * 0.25),
                        (a[0] * 0.25 + b[0] * 0.75, a[1] * 0.25 + b[1] * 0.75)]
        points = rounder + [points[-1]]
    return points


STREAM_CURVE = curve(STREAM)
PATH_CURVES = [(width, curve(points)) for width, points in PATHS]
# These were laid through what grew already: the rest of it stays where it was.
LATER_PATHS = [(width, curve(points)) for width, points in (TO_GARDEN, DOWNSTREAM)]
ALL_PATHS = [*PATH_CURVES, *LATER_PATHS]
PASSES = [PATH_CURVES[1][1], LATER_PATHS[-1][1]]  # through the rim: behind the gate, and along the stream


def to_water(x, z):
    """How far the bank is; negative in the water."""
    stream = to_line(x, z, STREAM_CURVE) - STREAM_WIDTH / 2
    pond = math.hypot(x - POND[0], z - POND[1]) - POND[2]
    return max(min(stream, pond), ISLET[2] - math.hypot(x - ISLET[0], z - ISLET[1]))


def to_path(x, z):
    return min(min(to_line(x, z, line) - width / 2 for width, line in PATH_CURVES),
               min(math.hypot(x - cx, z - cz) - r for cx, cz, r in CLEARINGS))


def to_pass(x, z):
    return min(to_line(x, z, way) for way in PASSES)


def beyond_edge(x, z):
    """How far outside the walkable valley a place is; negative inside."""
    stray = 1.6 * math.sin(x * 0.21 + 1) + 1.6 * math.sin(z * 0.17) - 0.8
    sides = (EDGE["west"] - x, x - EDGE["east"], z - EDGE["north"])
    outside = [max(0, side + stray) for side in sides]
    return math.hypot(*outside) if any(outside) else max(sides) + stray


def height(x, z, is_barred=False):
    y = 0.35 + 0.16 * math.sin(x * 0.13 + 1) * math.sin(z * 0.10) + 0.14 * math.sin(x * 0.06 + z * 0.08)
    for hx, hz, radius, high in HILLS:
        near = max(0, 1 - ((x - hx) ** 2 + (z - hz) ** 2) / radius ** 2)
        y += high * near * near * (3 - 2 * near)

    # The windmill's hill: a cliff to the south-west, where the steps are, and a slope all around.
    dx, dz = x - HILL["center"][0], z - HILL["center"][1]
    far = math.hypot(dx, dz)
    cliff = smooth(0.45, 0.8, (-dx - dz) / (1.415 * max(far, 0.01)))
    across = abs(dx - dz) / 1.415
    if dx + dz < 0:  # it begins to fall below the uppermost of the steps, so that it nowhere cuts through them
        far += 1.7 * (1 - smooth(1.6, 3.2, across))
    y += HILL["height"] * (1 - smooth(HILL["top"], HILL["top"] + 12.5 - 9.5 * cliff, far))

    # A bank to the west, north and east, and hills behind it; the passes and the stream lead through.
    outside = beyond_edge(x, z)
    rim = 2.2 * smooth(0, 4.5, outside) + 4 * smooth(3, 16, outside) + 8 * smooth(16, 34, outside)
    bank = to_water(x, z)
    if is_barred:  # nobody climbs it
        rim += 24 * smooth(1, 5, outside) - 1.5
    else:
        rim *= 0.2 + 0.8 * smooth(1, 12, bank)
    if z > 60:
        rim *= smooth(2.6, 8, to_line(x, z, PASSES[0]))
    if x > 40:
        rim *= smooth(1.2, 6.5, to_line(x, z, PASSES[1]))
    y += rim * (1 + 0.25 * math.sin(x * 0.3) * math.sin(z * 0.26))
    # To the south the land drops, so that nothing stands between the hero and whoever looks on.
    y -= 6 * smooth(EDGE["south"] - 1.5, EDGE["south"] - 6.5, z + 0.7 * math.sin(x * 0.3))

    return y + (WATER - 1.3 - y) * (1 - smooth(-0.6, 2.4, bank))


def grid(of):
    step = of["size"] / of["fields"]
    low = (of["center"][0] - of["size"] / 2, of["center"][1] - of["size"] / 2)
    return [[round(height(low[0] + x * step, low[1] + z * step, of is BANK), 2) for x in range(of["fields"] + 1)]
            for z in range(of["fields"] + 1)]


class Ground:
    """The heights as the triangles have them."""

    def __init__(self):
        self.rows = grid(GROUND)
        self.step = GROUND["size"] / GROUND["fields"]
        self.low = [GROUND["center"][i] - GROUND["size"] / 2 for i in (0, 1)]

    def at(self, x, z):
        x, z = (x - self.low[0]) / self.step, (z - self.low[1]) / self.step
        i, k = int(x), int(z)
        x, z = x - i, z - k
        a, b, c, d = self.rows[k][i], self.rows[k + 1][i], self.rows[k + 1][i + 1], self.rows[k][i + 1]
        return a + z * (b - a) + x * (c - b) if z > x else a + x * (d - a) + z * (c - d)

    def slope(self, x, z):
        return math.hypot(self.at(x + 0.5, z) - self.at(x - 0.5, z), self.at(x, z + 0.5) - self.at(x, z - 0.5))


# ---- The picture on it ----


def hexed(r, g, b):
    return "#%02x%02x%02x" % (round(r * 255), round(g * 255), round(b * 255))


def painting():
    size, low = GROUND["size"], [GROUND["center"][i] - GROUND["size"] / 2 for i in (0, 1)]
    pick = random.Random(5)

    def place(p):
        return "%.2f %.2f" % (p[0] - low[0], low[1] + size - p[1])

    def line(points, width, color, more=""):
        return ('<polyline points="%s" fill="none" stroke="%s" stroke-width="%.2f" stroke-linecap="round" '
                'stroke-linejoin="round" %s/>' % (" ".join(place(p) for p in points), color, width, more))

    def blot(x, z, r, color, more=""):
        return '<circle cx="%s" cy="%s" r="%.2f" fill="%s" %s/>' % (*place((x, z)).split(), r, color, more)

    grass, sunny, wood, cliff = hexed(.60, .70, .43), hexed(.70, .75, .45), hexed(.40, .55, .43), hexed(.47, .60, .41)
    bank, earth, path, light = hexed(.78, .72, .53), hexed(.55, .58, .38), hexed(.87, .80, .64), hexed(.93, .87, .72)
    out = ['<svg xmlns="http://www.w3.org/2000/svg" width="2048" height="2048" viewBox="0 0 %d %d">' % (size, size), "<!-- %s -->" % MADE,
           '<defs><filter id="soft"><feGaussianBlur stdDeviation="2.2"/></filter>'
           '<filter id="edge"><feGaussianBlur stdDeviation="0.12"/></filter></defs>',
           '<rect width="%d" height="%d" fill="%s"/>' % (size, size, grass), '<g filter="url(#soft)">']
    for _ in range(130):  # the meadow's own patches
        x, z = pick.uniform(-80, 80), pick.uniform(-40, 120)
        out.append(blot(x, z, pick.uniform(2, 7), pick.choice([sunny, sunny, grass, hexed(.53, .66, .43)]),
                        'opacity="0.55"'))
    out.append(blot(*WOOD, wood))
    out.append(blot(*HILL["center"], 9, sunny))
    edge = [(EDGE["west"], -50), (EDGE["west"], EDGE["north"]), (EDGE["east"], EDGE["north"]), (EDGE["east"], -50)]
    out.append(line(edge, 7, cliff))
    out.append('<path d="M%s L%s" stroke="%s" stroke-width="60" fill="none"/>' %
               (place((-87, -50)), place((-87, 130)), cliff))
    out.append('<path d="M%s L%s" stroke="%s" stroke-width="60" fill="none"/>' %
               (place((87, -50)), place((87, 130)), cliff))
    out.append('<path d="M%s L%s" stroke="%s" stroke-width="46" fill="none"/></g><g filter="url(#edge)">' %
               (place((-90, 121)), place((90, 121)), cliff))
    # A path is a light ribbon with a darker rim, so its edge reads from afar.
    for widen, color in ((0.55, earth), (0.1, path)):
        for width, points in ALL_PATHS:
            out.append(line(points, width + widen, color))
        for x, z, r in CLEARINGS:
            out.append(blot(x, z, r * 0.72 + widen / 2, color))
    for width, points in ALL_PATHS:
        out.append(line(points, width * 0.45, light, 'opacity="0.7"'))
    for width, points in ALL_PATHS:  # stones and tufts along it
        for x, z in points[::2]:
            for _ in range(3):
                out.append(blot(x + pick.uniform(-1, 1) * width / 2, z + pick.uniform(-1, 1) * width / 2,
                                pick.uniform(.06, .16), pick.choice([hexed(.84, .74, .56), hexed(.88, .80, .62)])))
    for widen, color in ((2.4, earth), (1.7, bank), (-0.8, hexed(.45, .56, .50))):
        out.append(line(STREAM_CURVE, STREAM_WIDTH + widen, color))
        out.append(blot(POND[0], POND[1], POND[2] + widen / 2, color))
    for narrow, color in ((1.2, bank), (1.9, earth), (2.2, grass)):
        out.append(blot(ISLET[0], ISLET[1], ISLET[2] - narrow, color))
    for _ in range(1500):  # strokes of the brush in the grass
        x, z = pick.uniform(-58, 58), pick.uniform(-20, 100)
        if to_path(x, z) > 0.5 and to_water(x, z) > 1.6:
            a = pick.uniform(-0.5, 0.5)
            out.append(line([(x, z), (x + 0.7 * math.sin(a), z + 0.7 * math.cos(a))], pick.uniform(.08, .18),
                            pick.choice([hexed(.52, .65, .41), hexed(.74, .79, .49)]), 'opacity="0.6"'))
    return "\n".join(out + ["</g></svg>"]) + "\n"


# ---- What grows ----


def scatter(pick, count, fits, apart, area=(-60, 60, -20, 100)):
    """Places that fit, none near another."""
    found = []
    for _ in range(count * 30):
        if len(found) == count:
            break
        x, z = pick.uniform(*area[:2]), pick.uniform(*area[2:])
        if all((x - a) ** 2 + (z - b) ** 2 > apart ** 2 for a, b in found) and fits(x, z):
            found.append((x, z))
    return found


def read(file):
    return json.loads((CONTENT / file).read_text())


def objects_in(each, left_out, x=0, z=0, turn=0, scale=1):
    """An object with all that its template, its row and its children hold: each one, its x and z and its scale."""
    if "row" in each:
        one, count = dict(each), each["row"]["count"]
        end = one.pop("row")["to"]
        for i in range(count):
            place = [a + (b - a) * i / (count - 1) for a, b in zip(each["position"], end)]
            yield from objects_in({**one, "position": place}, left_out, x, z, turn, scale)
        return
    template = each.get("template", "")
    if (template + " ").startswith((*left_out, "minds/")):
        return
    px, _, pz = each.get("position", (0, 0, 0))
    x, z = (x + scale * (px * math.cos(turn) + pz * math.sin(turn)),
            z + scale * (pz * math.cos(turn) - px * math.sin(turn)))
    turn += math.radians(each.get("rotation", (0, 0, 0))[1])
    scale *= max(each.get("scale", (1,)))
    if template:
        yield from objects_in({**read(template + ".template.json"), "position": (0, 0, 0)}, left_out, x, z, turn, scale)
    yield each, x, z, scale
    for child in each.get("children", []):
        yield from objects_in(child, left_out, x, z, turn, scale)


def objects_of_valley(left_out):
    """All but the ground, and those of some templates by how their addresses and a blank behind them begin."""
    left_out += ("templates/valley/Land ",)
    yield from objects_in(read("templates/valley/Landmarks.template.json"), left_out)
    for each in read("scenes/Levels/Valley Parent.scene.json")["objects"]:
        yield from objects_in(each, left_out)
    for chunk in CHUNKS:
        for each in read("scenes/Levels/Valley %d %d.scene.json" % chunk)["objects"]:
            yield from objects_in(each, left_out, (chunk[0] - START[0]) * CHUNK, (START[1] - chunk[1]) * CHUNK)


def placed_by_hand():
    """x, z and radius of all that is solid, or where somebody or something appears."""
    found = [(x, z, width / 2) for width, line in LATER_PATHS for x, z in line]
    for each, x, z, scale in objects_of_valley(("templates/valley/Meadow ",)):
        if each.get("layer") == "Weather":
            continue
        for kind, values in each.get("components", {}).items():
            for one in values if isinstance(values, list) else [values]:
                middle, radius = one.get("center", (0, 0, 0)), one.get("radius", 0.8)
                if kind == "BoxCollider":
                    radius = math.hypot(one["size"][0], one["size"][2]) / 2
                if kind.endswith("Collider") or kind in ("LevelSpawnPoint", "Spawner"):
                    if radius < CHUNK / 2:  # else a wall around everything
                        found.append((x + middle[0] * scale, z + middle[2] * scale, radius * scale))
    return found


def clear(things, placed, room):
    """Takes away what grew where something stands. Nothing else moves for it."""
    return [each for each in things
            if all(math.hypot(each["position"][0] - x, each["position"][2] - z) > r + room for x, z, r in placed)]


def thing(pick, ground, name, x, z, low, high, color=None, material=None, shadow=True, collider=None, sink=0.05):
    size = round(pick.uniform(low, high), 2)
    look = {"mesh": "meshes/" + name}
    if material:
        look["materials"] = ["materials/" + material]
    if color:
        look["color"] = color
    if not shadow:
        look["castsShadow"] = False
    components = {"MeshRenderer": look}
    if collider:
        components.update(collider)
    return {"name": name, "position": [round(x, 2), round(ground.at(x, z) - sink, 2), round(z, 2)],
            "rotation": [0, pick.randrange(360), 0], "scale": [size] * 3, "components": components}


def trees(ground, placed):
    """What stands in the way: it belongs to the whole valley, since the walkable ground goes around it."""
    pick = random.Random(11)
    trunk = {"CapsuleCollider": {"center": [0, 1, 0], "radius": 0.4, "height": 2.6}}
    stone = {"CapsuleCollider": {"center": [0, 0.3, 0], "radius": 0.6, "height": 2.4}}  # too steep to step on
    result = []

    def inside(x, z, path, water=1.5):
        return (beyond_edge(x, z) < -1.5 and z > EDGE["south"] + 1.5 and to_path(x, z) > path and
                to_water(x, z) > water and ground.slope(x, z) < 0.5)

    def in_wood(x, z):
        return math.hypot(x - WOOD[0], z - WOOD[1]) < WOOD[2]

    def in_view(x, z):
        """Whether a tree here would stand between the camera, which looks north, and a path."""
        return any(to_path(x, z + step) < 1.1 for step in (2, 3.5, 5, 6.5, 8, 9.5))

    for x, z in scatter(pick, 85, lambda x, z: in_wood(x, z) and inside(x, z, 1.4) and not in_view(x, z), 3.1):
        result.append(thing(pick, ground, pick.choice(["Pine", "Pine", "Pine", "RoundTree"]), x, z, .95, 1.5,
                            material="Leaves", collider=trunk))
    for x, z in scatter(pick, 46, lambda x, z: not in_wood(x, z) and inside(x, z, 2.2) and not in_view(x, z), 6.5):
        result.append(thing(pick, ground, pick.choice(["RoundTree", "RoundTree", "Birch"]), x, z, .85, 1.25,
                            material="Leaves", collider=trunk))
    for x, z in scatter(pick, 60, lambda x, z: inside(x, z, 0.9) and in_view(x, z), 6):
        result.append(thing(pick, ground, "Bush", x, z, .6, 1.05, material="Leaves",
                            color=[.74, .86, .86] if in_wood(x, z) else None, collider=stone))
    pick = random.Random(13)  # each kind has its own, so that none moves for another
    for x, z in scatter(pick, 30, lambda x, z: inside(x, z, 1.0, 0.9), 8):
        result.append(thing(pick, ground, "Rock", x, z, .5, 1.1, collider=stone))
    # On the hills around, out of reach.
    pick = random.Random(14)
    for x, z in scatter(pick, 150, lambda x, z: 9 < beyond_edge(x, z) < 22 and to_water(x, z) > 4 and
                        to_pass(x, z) > 6, 4, (-76, 76, -24, 116)):
        result.append(thing(pick, ground, pick.choice(["Pine", "Pine", "RoundTree"]), x, z, 1.1, 1.8,
                            material="Leaves", sink=0.3))
    # A thicket on their foot: a bare slope would fill the picture of whoever stands before it.
    pick = random.Random(12)
    for x, z in scatter(pick, 330, lambda x, z: 1.8 < beyond_edge(x, z) < 9 and to_water(x, z) > 1.5 and
                        to_pass(x, z) > 4, 2.9, (-67, 67, -24, 107)):
        kind, low, high = pick.choice([("Pine", .8, 1.3), ("Pine", .8, 1.3), ("Pine", .6, 1), ("RoundTree", .7, 1),
                                       ("Bush", .9, 1.5), ("Bush", .9, 1.5), ("Rock", .7, 1.3)])
        result.append(thing(pick, ground, kind, x, z, low, high, sink=0.35,
                            material=None if kind == "Rock" else "Leaves", shadow=kind != "Bush"))
    # The slope that closes the view through the north gate.
    pick = random.Random(15)
    for x, z in scatter(pick, 26, lambda x, z: to_pass(x, z) > 3.2, 2.6, (-8, 14, 106, 120)):
        kind, low, high = pick.choice([("Pine", .9, 1.4), ("Pine", .7, 1.1), ("RoundTree", .7, 1), ("Bush", 1, 1.6)])
        result.append(thing(pick, ground, kind, x, z, low, high, sink=0.35, material="Leaves", shadow=kind != "Bush"))
    return clear(result, placed, 2)


def meadow(ground, placed, chunk):
    """The small things of one chunk, around its middle."""
    pick = random.Random(chunk[0] * 7 + chunk[1] * 31 + 3)
    middle = ((chunk[0] - START[0]) * CHUNK, (START[1] - chunk[1]) * CHUNK)
    area = (middle[0] - 20, middle[0] + 20, middle[1] - 20, middle[1] + 20)

    def free(path, water=1.2):
        return lambda x, z: (beyond_edge(x, z) < 0 and z > EDGE["south"] and to_path(x, z) > path and
                             to_water(x, z) > water and ground.slope(x, z) < 0.7)

    def is_dark(x, z):
        return math.hypot(x - WOOD[0], z - WOOD[1]) < WOOD[2]

    petals = [[1, 1, 1], [1, .78, .72], [1, .9, .55], [.82, .80, 1]]
    result = []
    for x, z in scatter(pick, 95, free(0.3), 1.7, area):
        result.append(thing(pick, ground, "GrassPatch", x, z, .8, 1.35, material="Grass", shadow=False, sink=0.02,
                            color=[.80, .92, .86] if is_dark(x, z) else None))
    for x, z in scatter(pick, 16, lambda x, z: free(0.6)(x, z) and not is_dark(x, z), 3, area):
        result.append(thing(pick, ground, "FlowerPatch", x, z, .8, 1.2, material="Grass", shadow=False, sink=0.02,
                            color=petals[int(2 + 2 * math.sin(x * .12 + z * .07)) % 4]))
    for x, z in scatter(pick, 10, lambda x, z: free(0.5)(x, z) and is_dark(x, z), 3, area):
        result.append(thing(pick, ground, "Toadstool", x, z, .4, .9, sink=0.02))
    for x, z in scatter(pick, 16, lambda x, z: 0.1 < to_water(x, z) < 1.0 and abs(x) > 3 and beyond_edge(x, z) < 0,
                        1.6, area):
        result.append(thing(pick, ground, "Reeds", x, z, .8, 1.2, material="Grass", shadow=False, sink=0.1))
    # Up the bank around the valley, too.
    for x, z in scatter(pick, 60, lambda x, z: 0 < beyond_edge(x, z) < 7 and to_water(x, z) > 1.2 and
                        to_pass(x, z) > 2.5 and ground.slope(x, z) < 0.6, 1.8, area):
        kind = pick.choice(["GrassPatch"] * 5 + ["FlowerPatch"])
        result.append(thing(pick, ground, kind, x, z, .8, 1.5, material="Grass", shadow=False, sink=0.04,
                            color=[.80, .92, .86] if kind == "GrassPatch" else petals[0]))
    result = clear(result, placed, 0.1)
    for each in result:
        each["position"][0] = round(each["position"][0] - middle[0], 2)
        each["position"][2] = round(each["position"][2] - middle[1], 2)
    return result


# ---- Files ----

MADE = "made by tools/make-valley.py; edits are lost"  # and behind it the checksum of the file without it
made = {}


def sealed(text):
    return text.replace(MADE, "%s [%s]" % (MADE, hashlib.md5(text.encode()).hexdigest()[:8]))


def write_all(only_check):
    changed = []
    for file, text in made.items():
        old = (CONTENT / file).read_text() if (CONTENT / file).exists() else None
        if old and old != sealed(re.sub(re.escape(MADE) + r" \[\w+\]", MADE, old)):
            sys.exit("%s was edited since it was made. Nothing is written; delete it to have it made anew." % file)
        if old != sealed(text):
            changed.append(file)
    if only_check and changed:
        sys.exit("Run tools/make-valley.py: something was placed where this grows: " + ", ".join(changed))
    for file in changed:
        (CONTENT / file).parent.mkdir(parents=True, exist_ok=True)
        (CONTENT / file).write_text(sealed(made[file]))


def write_template(name, children):
    lines = ",\n".join("    " + json.dumps(child) for child in children)
    made[f"templates/valley/{name}.template.json"] = (
        '{"name": "%s", "note": "%s", "components": {"CullableStatics": {}}, "children": [\n%s\n]}\n'
        % (name, MADE, lines))


def write_ground(name, of):
    rows = ",\n".join(",".join("%g" % y for y in row) for row in grid(of))
    made[f"meshes/valley/{name}.asset.json"] = (
        '{"type": "Mesh", "note": "%s", "shapes": [{"kind": "Ground", "size": [%d, 1, %d], "sides": %d, '
        '"color": [1, 1, 1], "heights": [\n%s\n]}]}\n' % (MADE, of["size"], of["size"], of["fields"], rows))


def main():
    ground = Ground()
    if sys.argv[1:2] == ["at"]:
        print(round(ground.at(float(sys.argv[2]), float(sys.argv[3])), 2))
        return
    only_check = sys.argv[1:] == ["check"]
    if sys.argv[1:] and not only_check:
        sys.exit(__doc__)
    write_ground("Ground", GROUND)
    write_ground("Floor", FLOOR)
    write_ground("Bank", BANK)
    made["art/valley/Ground.svg"] = painting()
    placed = placed_by_hand()
    write_template("Trees", trees(ground, placed))
    for chunk in CHUNKS:
        write_template("Meadow %d %d" % chunk, meadow(ground, placed, chunk))
    write_all(only_check)


if __name__ == "__main__":
    main()
