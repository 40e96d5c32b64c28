#!/usr/bin/env python3
"""Draws the faces for the full-screen dialogues, each with its moods.

    tools/make-portraits.py      writes them into content/art/people/ and content/templates/portraits/

Everybody looks to the left, as one who stands on the right side of the screen; on the other side the picture is
mirrored. A person is a body, drawn once, and what changes with the mood: eyes, brows and mouth. To draw somebody new,
add him to the people at the end.
"""
import json
import sys
from pathlib import Path

CONTENT = Path(__file__).resolve().parent.parent / "content"

WIDTH, HEIGHT = 640, 760  # of a whole portrait, in units of the screen
FACE = (320, 300)         # of the part that changes with the mood
SHARPNESS = 0.8           # pixels for each unit

MOODS = ["Neutral", "Happy", "Sad", "Surprised", "Thinking", "Angry"]

INK = "#43364f"
SKIN, BLUSH, MOUTH, TONGUE = "#f8cfae", "#f0a08a", "#8e4143", "#e58a7c"
CREAM, GOLD, CORAL, CORAL_DARK = "#f6eedd", "#f3bd5c", "#dd7458", "#b4503f"


def shape(d, fill, line=INK, width=6, more=""):
    return ('<path d="%s" fill="%s" stroke="%s" stroke-width="%g" stroke-linejoin="round" stroke-linecap="round" %s/>'
            % (d, fill, line, width, more))


def tone(d, fill, more=""):
    """A shade or a light within a shape, without a line around it."""
    return '<path d="%s" fill="%s" %s/>' % (d, fill, more)


def line(d, color=INK, width=6):
    return shape(d, "none", color, width)


def oval(x, y, rx, ry, fill, stroke=INK, width=6, turn=0):
    return ('<ellipse cx="%g" cy="%g" rx="%g" ry="%g" fill="%s" stroke="%s" stroke-width="%g" transform="rotate(%g %g %g)"/>'
            % (x, y, rx, ry, fill, stroke, width, turn, x, y))


def spot(x, y, rx, ry, fill, turn=0, opacity=1):
    return ('<ellipse cx="%g" cy="%g" rx="%g" ry="%g" fill="%s" opacity="%g" transform="rotate(%g %g %g)"/>'
            % (x, y, rx, ry, fill, opacity, turn, x, y))


# ---- What changes with the mood ----


def eyes(mood, face):
    """Two eyes about the face's middle, which lies at 0, 0."""
    apart, size, drawn = face["apart"], face["eye"], []
    for side in (-1, 1):
        x, r = side * apart, size * (0.94 if side < 0 else 1)
        if mood == "Happy":
            drawn.append(line("M%g 6Q%g %g %g 6" % (x - r, x, -r * 1.7, x + r), width=8))
        elif mood == "Surprised":
            drawn += [oval(x, -3, r * 1.25, r * 1.6, "#fff", width=5), spot(x - 2, -2, r * 0.5, r * 0.62, INK),
                      spot(x + 2, -6, r * 0.16, r * 0.2, "#fff")]
        elif mood == "Thinking":
            drawn += [oval(x, 0, r * 1.1, r * 1.3, "#fff", width=5), spot(x - r * 0.3, -r * 0.5, r * 0.55, r * 0.68, INK),
                      spot(x - r * 0.1, -r * 0.7, r * 0.17, r * 0.2, "#fff")]
        else:
            drawn += [spot(x, 0, r * 0.82, r * 1.3, INK), spot(x + r * 0.25, -r * 0.5, r * 0.26, r * 0.36, "#fff")]
            if mood == "Sad":
                drawn.append(spot(x - r * 0.2, r * 0.6, r * 0.2, r * 0.24, "#fff", opacity=0.8))
            if mood == "Angry" or face.get("sleepy") and mood in ("Neutral", "Sad"):
                lid = -r * 0.5 if mood == "Angry" else -r * 0.1
                tilt = side * (-r * 0.45 if mood == "Angry" else r * 0.2)
                drawn.append(tone("M%g %gL%g %gV%gH%gZ" % (x - r * 1.4, lid - tilt, x + r * 1.4, lid + tilt,
                                                           -r * 1.42, x - r * 1.4), face["skin"]))
                drawn.append(line("M%g %gL%g %g" % (x - r, lid - tilt * 0.7, x + r, lid + tilt * 0.7), width=5))
    return drawn


def brows(mood, face):
    color, width = face.get("brow"), face.get("browWidth", 10)
    if not color:
        return []
    lift = {"Happy": 6, "Surprised": face.get("browLift", 20), "Thinking": 4, "Angry": -6}.get(mood, 0)
    inner = {"Sad": 12, "Angry": -13, "Surprised": 4}.get(mood, face.get("browInner", 0))
    drawn, high, half = [], -face["eye"] * 1.3 - 18, face["eye"] * 1.25
    for side in (-1, 1):
        x = side * face["apart"]
        more = 14 if mood == "Thinking" and side > 0 else 0
        drawn.append(line("M%g %gQ%g %g %g %g" % (
            x - side * half, high - lift - inner - more, x, high - lift - 9 - more, x + side * half,
            high - lift + inner * 0.5 + 2 - more), color, width))
    return drawn


def mouth(mood, face):
    x, y, w = face["mouth"]
    smile = {
        "Neutral": lambda: [line("M%g %gQ%g %g %g %g" % (x - w * .8, y, x, y + w * .5, x + w * .8, y - 2))],
        "Happy": lambda: [shape("M%g %gQ%g %g %g %gQ%g %g %g %gZ" % (x - w, y - 4, x, y + 6, x + w, y - 6, x, y + w * 1.9,
                                                                     x - w, y - 4), MOUTH),
                          spot(x, y + w * .62, w * .42, w * .2, TONGUE)],
        "Sad": lambda: [line("M%g %gQ%g %g %g %g" % (x - w * .7, y + 8, x, y - w * .4, x + w * .7, y + 6))],
        "Surprised": lambda: [oval(x, y + 8, w * .42, w * .56, MOUTH)],
        "Thinking": lambda: [line("M%g %gQ%g %g %g %g" % (x - w * .75, y + 4, x - w * .1, y - 6, x + w * .45, y + 5))],
        "Angry": lambda: [line("M%g %gL%g %gL%g %gL%g %g" % (x - w * .8, y + 8, x - w * .25, y, x + w * .3, y + 5,
                                                             x + w * .8, y))],
    }
    return smile[mood]()


def beak(mood, face):
    open_ = {"Happy": 26, "Surprised": 34, "Angry": 18}.get(mood, 0)
    corner = {"Sad": 9, "Happy": -8, "Angry": 5}.get(mood, 0)
    drawn = []
    if open_:
        drawn += [shape("M-112 52Q-70 %g -8 66Q-30 %g -86 %gQ-112 %g -112 52Z" % (60, 74 + open_, 62 + open_, 56 + open_), "#d9863a"),
                  tone("M-96 58Q-60 62 -20 66Q-40 %g -84 %gZ" % (66 + open_ * .7, 58 + open_ * .6), MOUTH)]
    drawn += [shape("M-124 %gQ-122 30 -74 26Q-40 2 6 22Q30 40 12 %gQ-30 74 -66 66Q-104 70 -124 %gZ" % (54, 62 + corner, 54), "#f0a24a"),
              tone("M-108 44Q-70 34 -30 24Q0 22 8 36Q-40 36 -108 44Z", "#fbc877"),
              line("M12 %gQ22 %g 26 %g" % (62 + corner, 60 + corner, 54 + corner), width=5),
              spot(-44, 32, 5, 3, "#a55c2b", -15), spot(-20, 28, 5, 3, "#a55c2b", -15)]
    return ['<g transform="translate(-6 26)">', *drawn, "</g>"]


def features(mood, face):
    drawn = face.get("under", lambda m: [])(mood)
    drawn += eyes(mood, face)
    drawn += face.get("draw_mouth", mouth)(mood, face)
    drawn += face.get("over", lambda m: [])(mood)
    return drawn + brows(mood, face)


def lids(face):
    """What lies over the eyes for the moment of a blink."""
    drawn = []
    for side in (-1, 1):
        x, r = side * face["apart"], face["eye"]
        drawn += [spot(x, -1, r * 1.35, r * 1.72, face["skin"]),
                  line("M%g 3Q%g %g %g 3" % (x - r, x, r * 0.9, x + r), width=7)]
    return drawn


# ---- Moustaches and the like, which move with the mouth ----


def moustache(y, color, light, width, curl):
    def draw(mood):
        rise = {"Happy": -10, "Surprised": -6, "Sad": 8, "Angry": 4}.get(mood, 0)
        w, tip = width, y + 18 + rise + curl
        return [shape("M-8 %gQ%g %g %g %gQ%g %g -8 %gQ%g %g %g %gQ%g %g -8 %gZ" % (
                    y, -w * .5, y - 22, -w, tip, -w * .45, y + 42 + rise * .4, y + 18,
                    w * .42, y + 42 + rise * .4, w * .92, tip, w * .45, y - 22, y), color),
                tone("M-14 %gQ%g %g %g %gQ%g %g -14 %gZ" % (y + 2, -w * .5, y - 14, -w * .86, tip - 4, -w * .45, y + 4, y + 8), light),
                tone("M-2 %gQ%g %g %g %gQ%g %g -2 %gZ" % (y + 2, w * .45, y - 14, w * .78, tip - 4, w * .4, y + 4, y + 8), light)]
    return draw


def nose(x, y, rx, ry, color, light):
    return [oval(x, y, rx, ry, color), spot(x - rx * .25, y - ry * .35, rx * .4, ry * .28, light)]


def with_nose(draw, *one):
    return lambda mood: draw(mood) + nose(*one)


def cheeks(x, y, apart, size=26):
    return [spot(x - apart * .92, y, size * .9, size * .62, BLUSH, opacity=.75), spot(x + apart, y, size, size * .66, BLUSH, opacity=.75)]


# ---- The people: a body, where its face is, and how that moves ----


def orvanel():
    hair, hat, hat_dark, coat, coat_light = "#6d4534", "#e28a52", "#b95d3f", "#34527a", "#4b6f97"
    return dict(at=(300, 372), skin=SKIN, apart=52, eye=19, brow=hair, browWidth=9, browLift=8, mouth=(-8, 74, 34),
                over=lambda mood: nose(-12, 40, 15, 13, "#f0a282", "#fbc7ab"),
                title=[0.75, 0.35, 0.16], body=[
        shape("M110 760Q118 590 226 548H400Q520 588 534 760Z", coat),
        tone("M140 760Q150 610 236 560L262 552Q190 620 186 760Z", coat_light),
        line("M318 590V760", "#28415f", 5), *[oval(304, y, 9, 9, GOLD, width=4) for y in (650, 716)],
        shape("M178 470Q150 330 190 268H424Q470 340 436 478Q400 520 300 520Q214 520 178 470Z", hair),
        shape("M186 372Q186 262 300 262Q424 262 424 376Q424 500 304 504Q186 500 186 372Z", SKIN),
        tone("M420 330Q440 470 320 502Q400 440 392 320Z", "#edb593"),
        tone("M186 352Q176 270 300 262Q424 264 426 350Q400 318 352 306Q318 330 262 312Q226 326 186 352Z", hair),
        *cheeks(290, 424, 88),
        shape("M206 520Q196 480 240 488Q310 516 380 484Q430 482 414 530Q400 572 306 574Q222 570 206 520Z", GOLD),
        tone("M222 520Q300 552 398 512Q400 548 306 556Q236 552 222 520Z", "#dd9c3f"),
        shape("M356 548L430 560L420 700L398 690L380 706L360 690L342 700Z", GOLD),
        line("M348 664L420 672", CORAL, 8),
        shape("M40 300Q90 238 210 246L420 240Q566 226 606 282Q570 344 320 344Q90 350 40 300Z", hat),
        tone("M60 304Q200 330 330 328Q520 326 588 288Q560 340 320 340Q100 344 60 304Z", hat_dark),
        shape("M196 256Q216 150 262 74Q300 20 340 52Q410 120 430 246Q320 292 196 256Z", hat),
        tone("M340 60Q402 130 420 244Q390 262 360 264Q380 150 340 60Z", hat_dark),
        shape("M190 262Q196 226 202 214Q310 246 426 206L434 250Q320 296 190 262Z", "#5e8780"),
    ], accessories={
        "Feather": ("normalHatAccessories", (400, 30, 110, 216), [
            shape("M424 236Q520 150 496 40Q420 96 410 216Z", "#c9684f"), line("M424 226Q466 150 486 70", "#8f4639", 4)]),
        "Berries": ("fruitHatAccessories", (370, 130, 140, 130), [
            shape("M424 226Q440 150 500 146Q496 206 424 226Z", "#7fa65c"), line("M430 220Q456 180 490 156", "#55773d", 4),
            oval(400, 214, 25, 25, "#c8473f"), oval(444, 228, 22, 22, "#dd5f4c"),
            spot(392, 205, 7, 5, "#f3a594", -30), spot(438, 221, 6, 4, "#f7b8a8", -30)]),
        "Straw": ("pipeMouthAccessories", (170, 430, 130, 70), [
            line("M290 448Q240 452 196 474", INK, 12), line("M290 448Q240 452 196 474", "#ecca7d", 6),
            shape("M214 466Q190 462 178 484Q200 492 214 466Z", "#ecca7d", width=4)]),
    })


def bramwistle():
    straw, dark, beard, shade, smock = "#ecca7d", "#c99a4f", "#f7f2e8", "#d9cfc6", "#5f7f56"
    return dict(at=(292, 330), skin=SKIN, apart=50, eye=16, brow=beard, browWidth=17, browInner=-5, mouth=(-10, 116, 24),
                over=with_nose(moustache(72, beard, "#ffffff", 92, 14), -14, 48, 27, 23, "#ea8f74", "#f9c0a4"),
                title=[0.3, 0.48, 0.25], body=[
        shape("M92 760Q104 590 220 540H404Q526 590 544 760Z", smock),
        tone("M120 760Q134 620 226 560L250 552Q176 640 170 760Z", "#7c9c6c"),
        shape("M380 640H488V720Q436 742 380 720Z", "#c19a6b"), shape("M424 656L440 560L456 656Z", "#ee8843"),
        shape("M440 564Q418 530 412 504Q440 516 442 548Q452 508 474 500Q470 540 448 564Z", "#7dab5a", width=5),
        oval(428, 336, 26, 34, SKIN), shape("M398 258Q452 270 440 350Q424 380 404 384Z", beard),
        shape("M178 336Q178 222 296 222Q416 224 416 340Q416 452 298 456Q178 450 178 336Z", SKIN),
        *cheeks(284, 374, 84),
        shape("M176 360Q196 400 226 396Q290 380 360 394Q402 398 418 346Q452 430 428 512Q404 600 340 640Q300 690 270 636"
              "Q196 600 172 512Q152 430 176 360Z", beard),
        tone("M418 372Q440 440 416 510Q394 588 336 626Q310 650 298 640Q372 560 388 398Q406 392 418 372Z", shade),
        line("M240 520Q246 570 270 596", shade, 6), line("M316 530Q316 580 300 610", shade, 6),
        shape("M30 262Q120 196 220 212L410 204Q560 176 612 226Q560 292 320 298Q80 312 30 262Z", straw),
        tone("M52 266Q200 286 330 280Q520 276 592 232Q554 286 320 294Q100 304 52 266Z", dark),
        shape("M186 220Q200 110 300 102Q414 104 426 212Q310 250 186 220Z", straw),
        shape("M184 226Q186 200 190 186Q310 216 422 178L428 214Q310 256 184 226Z", CORAL_DARK),
        shape("M196 206Q150 150 176 96Q226 130 218 196Z", "#7dab5a"), line("M202 196Q190 150 184 122", "#4f7a42", 4),
        line("M250 126Q300 112 350 124M230 158Q310 136 390 154", dark, 4),
    ])


def brannock():
    hair, light, shirt, white = "#b9663a", "#dd9257", "#78a0a2", "#f6eedd"
    return dict(at=(300, 338), skin=SKIN, apart=58, eye=18, brow=hair, browWidth=14, mouth=(-10, 122, 30),
                over=with_nose(moustache(80, hair, light, 128, -14), -14, 52, 32, 27, "#ec8f76", "#f9c0a4"),
                title=[0.66, 0.27, 0.18], body=[
        shape("M30 760Q60 590 190 540H440Q580 590 610 760Z", shirt),
        tone("M62 760Q90 620 200 556L230 548Q130 640 122 760Z", "#98bbb8"),
        shape("M200 760V622Q316 660 446 618V760Z", white), shape("M206 630L190 552L222 546L244 638Z", white),
        shape("M402 636L420 546L450 556L440 624Z", white),
        shape("M166 296Q140 400 176 440L460 434Q488 380 456 290Z", hair),
        shape("M168 348Q168 216 308 216Q452 218 452 352Q452 512 310 518Q168 512 168 348Z", SKIN),
        tone("M446 316Q460 480 330 514Q416 440 418 300Z", "#edb593"), *cheeks(298, 396, 108, 34),
        shape("M252 512Q310 532 370 506L390 552Q310 590 236 556Z", white),
        spot(372, 284, 22, 10, "#fff", 20, .8), spot(222, 424, 16, 8, "#fff", -30, .7),
        shape("M164 268Q160 214 176 196H440Q462 216 456 264Q310 300 164 268Z", white),
        shape("M130 170Q108 66 250 66Q330 30 420 66Q530 72 500 166Q470 224 310 222Q160 222 130 170Z", white),
        tone("M500 130Q512 212 330 216Q452 196 466 96Q496 104 500 130Z", "#dccfb9"),
        line("M214 212Q206 176 218 150M300 216V160M386 210Q396 176 386 148", "#cdbfa8", 5),
    ])


def durrow():
    coat, light, hair, pale, cap = "#5d5377", "#7b7096", "#8f8b96", "#b9b5bb", "#7ea8a6"
    return dict(at=(296, 350), skin=SKIN, apart=50, eye=18, sleepy=True, brow=hair, browWidth=14, browInner=5,
                mouth=(-10, 136, 24),
                over=with_nose(moustache(86, hair, pale, 84, 46), -14, 54, 28, 34, "#eb9a80", "#f9c6ac"),
                title=[0.42, 0.35, 0.61], body=[
        shape("M60 760Q84 610 212 562H416Q552 610 574 760Z", coat),
        tone("M92 760Q118 640 216 580L246 570Q152 660 146 760Z", light),
        line("M330 640V760", "#c6a676", 14), *[oval(302, y, 10, 10, GOLD, width=4) for y in (690, 744)],
        shape("M176 282Q146 400 190 460L424 456Q466 390 430 276Z", hair),
        shape("M182 360Q182 214 302 214Q424 216 424 364Q424 534 304 540Q182 532 182 360Z", SKIN),
        tone("M420 330Q432 500 320 536Q396 460 394 316Z", "#edb593"), *cheeks(292, 414, 90),
        shape("M184 560Q168 510 220 520Q306 552 396 516Q452 508 440 562Q420 614 310 618Q204 616 184 560Z", "#cf7a68"),
        tone("M202 566Q306 596 424 556Q410 600 310 602Q222 600 202 566Z", "#a95a50"),
        shape("M174 254Q196 110 320 72Q430 36 520 110Q568 156 560 226L520 232Q500 170 446 162Q440 210 434 252"
              "Q306 296 174 254Z", cap),
        tone("M446 162Q440 210 434 252Q410 262 388 266Q416 150 372 70Q470 60 520 112Q556 150 556 214Q520 140 446 162Z", "#5d8a8c"),
        oval(542, 250, 34, 33, CREAM), spot(534, 240, 12, 9, "#fff"),
        shape("M156 266Q150 222 184 220Q306 252 426 212Q460 212 452 260Q440 300 306 304Q176 304 156 266Z", CREAM),
        tone("M172 272Q306 290 442 260Q430 292 306 296Q192 296 172 272Z", "#dccfb9"),
    ])


def tobrin():
    hair, light, shirt, vest, band = "#4a3436", "#6d4c47", "#dd7a5e", "#86695a", "#66a5a5"
    return dict(at=(298, 346), skin=SKIN, apart=52, eye=19, brow=hair, browWidth=10, browInner=-3, mouth=(-8, 80, 36),
                over=lambda mood: nose(-14, 42, 16, 14, "#f0a282", "#fbc7ab"),
                title=[0.18, 0.5, 0.5], body=[
        shape("M102 760Q112 598 226 548H402Q520 598 532 760Z", shirt),
        shape("M124 760Q130 610 230 556L272 760Z", vest), shape("M510 760Q504 610 398 556L352 760Z", vest),
        tone("M146 760Q156 640 222 580Q180 660 182 760Z", "#a5846e"),
        shape("M262 500H368V556Q316 610 256 556Z", SKIN), tone("M272 520Q330 530 366 508V548Q320 540 272 520Z", "#e0a585"),
        oval(424, 360, 24, 32, SKIN),
        shape("M176 320Q146 176 300 158Q456 160 452 312L428 360L400 300H200L188 366Z", hair),
        shape("M186 350Q186 236 302 236Q422 238 422 354Q422 502 304 510Q186 502 186 350Z", SKIN),
        tone("M418 330Q430 470 320 506Q394 430 392 310Z", "#edb593"), *cheeks(290, 400, 88),
        spot(236, 452, 14, 6, "#cfa184", -20), spot(390, 300, 16, 6, "#cfa184", 30),
        shape("M170 262Q178 140 286 118Q250 150 266 156Q340 96 418 146Q390 148 398 162Q460 190 448 268Q310 300 170 262Z", hair),
        tone("M196 230Q214 160 270 144Q240 190 244 236ZM300 232Q310 160 370 142Q340 190 348 230Z", light),
        shape("M166 272Q166 236 174 222Q306 256 446 216L452 262Q306 306 166 272Z", band),
        shape("M446 236Q510 226 540 270Q500 272 486 262Q516 296 506 330Q466 296 446 262Z", band),
        tone("M186 266Q306 288 436 258L438 266Q306 302 186 272Z", "#467f82"),
    ])


def pimsey():
    hair, light, coat = "#cf7440", "#eea25f", "#f2bc55"
    return dict(at=(300, 402), skin=SKIN, apart=58, eye=23, brow=hair, browWidth=9, mouth=(-8, 82, 34),
                over=lambda mood: nose(-12, 44, 13, 11, "#f0a282", "#fbc7ab"),
                title=[0.71, 0.45, 0.06], body=[
        shape("M148 760Q150 632 236 590H386Q478 632 482 760Z", coat),
        tone("M168 760Q178 660 240 606Q206 680 204 760Z", "#fad989"), line("M312 640V760", "#cf9437", 5),
        *[oval(292, y, 11, 11, CORAL, width=4) for y in (680, 738)],
        shape("M160 372Q120 330 44 352Q88 380 70 430Q120 450 168 412Z", hair), shape("M456 372Q500 330 584 344Q540 380 560 430Q500 450 452 412Z", hair),
        tone("M150 384Q110 350 70 360Q104 380 92 416Q124 416 150 384Z", light),
        shape("M154 420Q128 224 306 214Q490 220 464 420Z", hair),
        shape("M170 408Q170 276 306 276Q446 278 446 412Q446 556 308 560Q170 554 170 408Z", SKIN),
        tone("M440 380Q452 520 330 556Q416 486 414 350Z", "#edb593"), *cheeks(292, 466, 100, 30),
        *[spot(x, y, 4, 3.4, "#cf8f66") for x, y in ((214, 448), (230, 456), (218, 464), (374, 450), (392, 446), (386, 462))],
        shape("M164 386Q158 236 306 224Q456 230 452 384Q430 320 372 306Q340 350 230 330Q190 340 164 386Z", hair),
        tone("M196 324Q216 256 296 242Q250 280 240 322ZM330 300Q360 270 350 246Q410 270 424 330Q390 300 330 300Z", light),
        oval(160, 386, 24, 24, CORAL), oval(456, 386, 24, 24, CORAL),
        shape("M212 590Q210 556 250 562Q310 578 372 560Q408 556 404 592Q390 624 308 626Q226 624 212 590Z", CORAL),
    ])


def rumbelow():
    fur, light, dark, belly, horn = "#6f7a8d", "#8b97a6", "#535d70", "#c9c3b8", "#f0e2bd"

    def muzzle(mood):
        return [shape("M-134 96Q-130 34 -12 34Q108 34 112 98Q108 168 -12 170Q-130 168 -134 96Z", belly),
                tone("M100 74Q112 160 0 166Q84 130 78 52Z", "#aaa59e")]

    def fangs(mood):
        low = 104 if mood not in ("Happy", "Surprised") else 100
        return [shape("M-66 %gL-56 %gL-44 %gZ" % (low, low - 26, low), "#fff", width=5),
                shape("M20 %gL32 %gL42 %gZ" % (low, low - 26, low), "#fff", width=5),
                *nose(-14, 40, 40, 27, "#e8986c", "#f9c79c")]
    return dict(at=(300, 322), skin=fur, apart=66, eye=19, brow=dark, browWidth=17, browInner=3, mouth=(-12, 108, 54),
                under=muzzle, over=fangs, title=[0.3, 0.4, 0.54], body=[
        shape("M-10 770Q-4 590 150 530H470Q640 590 650 770Z", fur),
        tone("M20 760Q40 630 160 556Q92 660 94 760Z", light), shape("M196 760Q206 640 320 632Q440 640 452 760Z", belly),
        shape("M40 640Q30 560 120 530Q190 530 210 560Q150 570 130 610Q100 600 90 640Q60 620 40 640Z", "#8fae5c"),
        shape("M108 540V500H126V540Z", CREAM, width=5), shape("M78 504Q80 460 118 458Q158 462 158 504Q118 518 78 504Z", CORAL),
        spot(104, 480, 8, 6, "#fff"), spot(132, 490, 6, 5, "#fff"),
        shape("M440 560Q500 520 560 556Q600 590 596 640Q560 610 540 630Q520 590 490 604Q480 570 440 560Z", "#8fae5c"),
        shape("M166 216Q96 190 96 90Q176 90 236 176Z", horn), shape("M438 212Q516 184 520 84Q436 88 372 172Z", horn),
        line("M122 130L152 116M140 166L182 140M494 124L464 110M476 162L436 136", "#c9b283", 5),
        shape("M130 290Q60 250 14 300Q40 380 136 372Z", fur), shape("M476 290Q548 250 600 296Q572 380 474 372Z", fur),
        shape("M110 350Q100 168 250 152L262 126L288 148L312 112L332 148L362 130L366 156Q508 176 498 350Q490 520 304 524"
              "Q118 520 110 350Z", fur),
        tone("M140 300Q160 190 260 172Q190 230 180 320ZM486 330Q492 500 330 518Q440 440 446 270Z", light),
        tone("M486 330Q492 500 330 518Q440 440 446 270Z", dark),
    ])


def hedgehog():
    spine, light, face, shade, scarf = "#7d5e54", "#a98670", "#f0d0a2", "#dcb381", "#66a5a5"
    import math
    points = []
    for i in range(0, 33):
        a = math.radians(200 - i * 7.2 * 1.0)
        r = 214 if i % 2 else 168
        points.append("%g %g" % (330 + r * math.cos(a), 380 - r * math.sin(a) * 1.04))
    crown = "M" + "L".join(points) + "L330 600Z"

    def tip(mood):
        return [oval(-96, 58, 27, 23, INK), spot(-104, 50, 8, 6, "#fff")]
    return dict(at=(316, 380), skin=face, apart=54, eye=20, brow="#a98670", browWidth=9, mouth=(-52, 100, 26), over=tip,
                title=[0.54, 0.37, 0.24], body=[
        shape("M170 770Q150 640 240 590H420Q510 640 490 770Z", spine), shape("M210 770Q204 640 306 620Q414 640 410 770Z", face),
        shape(crown, spine), *[line("M%g %gL%g %g" % (330 + 130 * math.cos(a), 380 - 135 * math.sin(a), 330 + 166 * math.cos(a),
                                                      380 - 172 * math.sin(a)), light, 7)
                               for a in (math.radians(d) for d in range(-10, 190, 18))],
        oval(214, 272, 34, 32, face), spot(214, 276, 18, 16, "#e6a88a"), oval(416, 270, 34, 32, face), spot(414, 274, 18, 16, "#e6a88a"),
        shape("M196 420Q190 290 316 286Q446 290 446 412Q440 540 320 544Q246 544 212 486Q176 490 196 420Z", face),
        tone("M440 390Q446 520 330 540Q410 480 410 350Z", shade),
        shape("M250 420Q206 404 206 438Q212 476 268 480Z", face, line="none"),
        *cheeks(330, 450, 70, 24),
        shape("M190 572Q180 524 232 532Q316 562 404 530Q456 524 446 574Q430 620 318 624Q206 620 190 572Z", scarf),
        tone("M206 578Q316 606 432 570Q420 608 318 610Q222 608 206 578Z", "#467f82"),
        shape("M238 610L300 618L290 720L268 708L250 722L226 704Z", scarf),
    ])


def duck():
    white, shade, head, light, cap = "#e9e1d6", "#cfc6c0", "#f8f4ec", "#ffffff", "#41608a"
    return dict(at=(330, 336), skin=head, apart=46, eye=21, draw_mouth=beak,
                title=[0.18, 0.48, 0.36], body=[
        shape("M120 770Q100 620 240 560H430Q570 620 560 770Z", white), tone("M220 770Q214 660 330 640Q440 660 438 770Z", "#f8f4ec"),
        tone("M540 760Q550 650 470 590Q520 680 500 760Z", shade),
        shape("M246 480H426L440 576Q336 610 236 574Z", head), shape("M232 566Q336 600 444 560L450 592Q336 632 228 600Z", CORAL),
        line("M190 620L420 730", "#7a543f", 14), shape("M376 700H490V770H376Z", "#a2745a"), oval(432, 738, 9, 9, GOLD, width=4),
        shape("M196 360Q186 214 336 206Q486 214 478 360Q470 512 336 516Q204 512 196 360Z", head),
        tone("M472 350Q470 490 350 510Q440 440 436 290Z", "#d9d0c9"), tone("M216 330Q224 250 290 230Q246 280 240 340Z", light),
        shape("M196 276Q190 232 204 212H470Q486 232 478 272Q336 308 196 276Z", cap),
        shape("M166 196Q140 110 270 104Q350 70 440 100Q536 112 508 194Q480 236 336 236Q190 236 166 196Z", white),
        tone("M506 164Q514 232 346 232Q466 212 476 122Q500 134 506 164Z", shade),
        shape("M186 270Q230 258 300 288Q286 318 230 314Q186 306 186 270Z", "#2f4668"), oval(262, 248, 17, 17, GOLD, width=5),
    ])


def quellip():
    fur, light, shade, belly, rose = "#9a8fd0", "#c3bbee", "#7468a8", "#f8edd8", "#f0a08a"
    ears = []
    for x, side, angle in ((232, -1, 20), (410, 1, 34)):
        ears.append('<g transform="translate(%g 350) scale(%g 1) rotate(%g)">%s%s%s</g>' % (
            x, side, angle, shape("M-44 26Q-84 -130 12 -262Q96 -136 52 26Z", fur),
            tone("M-20 16Q-48 -116 12 -214Q62 -120 28 16Z", rose), line("M4 0Q-2 -90 10 -172", "#d98474", 6)))

    def front(mood):
        return nose(-16, 38, 15, 11, "#6f5590", "#a994c6") + cheeks(0, 62, 112, 27)
    return dict(at=(314, 470), skin=fur, apart=62, eye=27, brow=shade, browWidth=9, mouth=(-14, 76, 26), over=front,
                title=(0.45, 0.36, 0.68), body=[
        *ears, oval(236, 742, 58, 26, shade), oval(404, 742, 58, 26, shade),
        shape("M96 530Q92 316 320 308Q548 316 544 530Q548 736 320 742Q92 736 96 530Z", fur),
        tone("M130 480Q146 356 280 332Q190 390 168 510Z", light), tone("M520 490Q546 700 340 730Q488 660 480 430Z", shade),
        tone("M190 660Q200 586 320 582Q440 586 450 660Q440 726 320 730Q200 726 190 660Z", belly),
        shape("M288 318Q258 252 318 226Q310 260 336 264Q354 236 386 248Q348 268 352 320Z", "#8fae5c"),
    ])


def ellvy():
    hair, light, dress, white = "#b9663a", "#dd9257", "#c26f66", "#f6eedd"
    return dict(at=(300, 384), skin=SKIN, apart=54, eye=19, brow=hair, browWidth=8, browInner=3, mouth=(-10, 80, 20),
                over=lambda mood: nose(-12, 42, 14, 12, "#f0a282", "#fbc7ab"),
                title=[0.62, 0.3, 0.3], body=[
        shape("M110 760Q122 620 232 566H394Q506 620 520 760Z", dress),
        tone("M138 760Q150 650 240 584Q190 660 184 760Z", "#dc9183"),
        shape("M214 760Q216 680 250 640H378Q410 680 412 760Z", white), shape("M232 650L206 560L236 556L262 644Z", white),
        shape("M368 644L394 556L422 562L396 650Z", white), *[spot(x, y, r, r * .7, "#fff", 20) for x, y, r in
                                                            ((170, 690, 16), (452, 668, 20), (474, 712, 11))],
        oval(330, 172, 84, 70, hair), tone("M266 172Q276 118 330 114Q296 140 296 186Z", light),
        line("M214 214L458 112", INK, 18), line("M214 214L458 112", GOLD, 8),
        shape("M164 420Q138 226 306 214Q476 222 452 420Q440 470 306 476Q180 470 164 420Z", hair),
        shape("M180 396Q180 270 304 270Q430 272 430 400Q430 536 306 542Q180 534 180 396Z", SKIN),
        tone("M426 370Q436 510 322 538Q402 466 400 340Z", "#edb593"), *cheeks(290, 450, 94, 28),
        shape("M174 392Q164 240 306 232Q446 240 440 392Q424 322 346 290Q300 352 174 392Z", hair),
        tone("M200 346Q214 268 300 250Q260 290 250 326ZM356 286Q370 270 366 258Q412 284 420 336Q396 300 356 286Z", light),
        shape("M206 576Q196 536 244 540Q310 568 380 538Q428 534 414 580Q396 616 308 618Q222 614 206 576Z", "#7ea8a6"),
        tone("M224 578Q308 602 398 570Q386 600 308 602Q236 600 224 578Z", "#5d8a8c"),
    ])


def kelbin():
    sister = duck()
    cap = next(i for i, drawn in enumerate(sister["body"]) if "M196 276Q190 232" in drawn)
    straw, dark = "#ecca7d", "#c99a4f"
    return {**sister, "title": [0.7, 0.4, 0.32], "body": [
        *sister["body"][:cap],
        shape("M150 330Q120 120 336 100Q556 118 522 330Q500 262 430 246Q336 226 244 246Q172 264 150 330Z", straw),
        tone("M486 200Q520 260 516 312Q492 256 430 242Q470 232 486 200Z", dark),
        shape("M178 268Q176 236 186 216Q336 172 486 216Q498 236 494 268Q336 206 178 268Z", CORAL),
        line("M236 150Q336 116 436 150", dark, 4),
        *[spot(440 + 17 * x, 196 + 17 * y, 13, 13, "#fff") for x, y in ((1, 0), (-1, 0), (0, 1), (0, -1))], spot(440, 196, 10, 10, GOLD),
    ]}


def flannel():
    sheet, light, shade, hem = "#e9ecf6", "#ffffff", "#c3cbe3", "#8f9cc6"
    return dict(at=(300, 330), skin=sheet, apart=58, eye=27, mouth=(-6, 86, 34), title=[0.36, 0.42, 0.66], body=[
        shape("M70 770Q150 560 164 330Q176 130 318 126Q466 130 478 330Q490 560 580 770Z", sheet),
        tone("M476 360Q490 560 566 764H448Q470 560 440 340Q424 220 372 150Q470 190 476 360Z", shade),
        tone("M196 330Q206 210 268 168Q226 250 226 360Q214 560 150 740Q188 540 196 330Z", light),
        line("M94 712Q200 746 318 722T552 716", hem, 12), line("M250 560Q240 650 206 742", shade, 8),
        line("M372 540Q392 650 430 736", hem, 6), spot(210, 402, 24, 14, BLUSH, opacity=.5), spot(388, 402, 26, 15, BLUSH, opacity=.5),
        *[line("M%d %dL%d %d" % (x, y, x + 16, y - 12), hem, 5) for x, y in ((420, 604), (434, 620), (448, 636))],
    ])


def tibbit():
    fur, light, shade, white, rose = "#e0a268", "#f4c88e", "#bd7c4c", "#f8efe0", "#e5968a"
    ears = []
    for x, side, angle in ((196, -1, 24), (430, 1, 30)):
        ears.append('<g transform="translate(%g 400) scale(%g 1) rotate(%g)">%s%s%s</g>' % (
            x, side, angle, shape("M-62 30Q-104 -150 20 -310Q122 -140 66 30Z", fur),
            tone("M-34 20Q-62 -130 18 -250Q78 -120 36 20Z", rose), line("M6 4Q0 -96 16 -196", "#c97a70", 6)))

    def muzzle(mood):
        return [spot(-22, 66, 74, 50, white), *nose(-38, 40, 20, 16, "#5a3d46", "#9b7f88")]
    return dict(at=(312, 466), skin=fur, apart=64, eye=25, brow=shade, browWidth=9, mouth=(-30, 82, 24), under=muzzle,
                title=[0.66, 0.4, 0.2], body=[
        shape("M470 770Q440 640 520 560Q612 560 610 660Q610 730 570 770Z", fur), tone("M540 572Q604 574 602 650Q570 610 530 606Z", white),
        shape("M190 770Q184 640 250 600H400Q452 640 450 770Z", fur), tone("M246 770Q236 660 320 626Q404 660 396 770Z", white),
        *ears,
        shape("M96 500Q104 340 316 334Q528 340 536 500Q500 600 384 632Q316 650 248 632Q132 600 96 500Z", fur),
        tone("M126 480Q146 372 282 352Q196 402 172 506Z", light), tone("M520 506Q486 592 372 624Q470 560 476 430Q516 450 520 506Z", shade),
        tone("M100 506Q150 520 190 566Q220 612 282 632Q150 604 100 506Z", white),
        shape("M288 342Q270 288 318 262Q316 296 340 300Q356 280 382 286Q350 306 352 344Z", light),
    ])


def stranger():
    """Whoever has no face of his own yet: a traveller, wrapped up well."""
    cloak, light, dark, scarf = "#6c7f86", "#8fa1a6", "#4d5c66", "#c79a5b"
    return dict(at=(300, 352), skin=SKIN, apart=50, eye=19, draw_mouth=lambda mood, face: [], brow="#5d4a44", title=[0.32, 0.4, 0.44], body=[
        shape("M70 770Q90 610 226 560H408Q548 610 566 770Z", cloak), tone("M104 760Q126 650 214 592Q160 670 158 760Z", light),
        shape("M146 380Q132 150 330 104Q520 150 492 400Q480 560 318 576Q160 560 146 380Z", cloak),
        tone("M484 330Q500 520 360 566Q446 450 420 260Q404 170 342 116Q474 160 484 330Z", dark),
        tone("M168 350Q176 200 280 142Q206 230 198 360Z", light),
        shape("M186 366Q184 236 302 230Q424 236 424 368Q420 500 304 508Q190 500 186 366Z", SKIN),
        tone("M188 340Q196 242 302 234Q416 240 422 340Q400 284 302 280Q208 284 188 340Z", "#d9a688"),
        shape("M164 432Q300 396 446 428Q470 500 424 552Q304 604 188 556Q142 504 164 432Z", scarf),
        tone("M180 470Q304 500 440 462L438 484Q304 524 180 492Z", "#a87c43"),
        shape("M394 540Q470 560 468 690L408 706Q404 610 366 562Z", scarf), line("M420 690V716M440 686V712M458 682V706", INK, 5),
    ])


PEOPLE = {"Orvanel": orvanel(), "Bramwistle": bramwistle(), "Brannock": brannock(), "Durrow": durrow(), "Tobrin": tobrin(),
          "Pimsey": pimsey(), "Rumbelow": rumbelow(), "Hedgehog": hedgehog(), "Duck": duck(),
          "Quellip": quellip(), "Ellvy": ellvy(), "Kelbin": kelbin(), "Flannel": flannel(), "Tibbit": tibbit(),
          "Stranger": stranger()}


def save(name, drawn, size, view):
    file = CONTENT / "art" / "people" / (name + ".svg")
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text('<svg xmlns="http://www.w3.org/2000/svg" width="%d" height="%d" viewBox="%g %g %g %g">\n%s\n</svg>\n'
                    % (size[0] * SHARPNESS, size[1] * SHARPNESS, *view, "\n".join(drawn)))


def image(name, picture, size, position, active=True):
    rect = {"sizeDelta": list(size)}
    if position != (0, 0):
        rect["anchoredPosition"] = list(position)
    look = {"sprite": "art/people/" + picture, "raycastTarget": False}
    return {"name": name, **({} if active else {"active": False}), "components": {"RectTransform": rect, "Image": look}}


def page(value, depth=0, used=0):
    """JSON as people write it: short things stand on one line."""
    flat = json.dumps(value, ensure_ascii=False)
    if depth * 4 + used + len(flat) < 118 or not isinstance(value, (dict, list)):
        return flat
    named = isinstance(value, dict)
    parts = ["    " * (depth + 1) + ('"%s": ' % each if named else "")
             + page(value[each] if named else each, depth + 1, len(each) + 5 if named else 1) for each in value]
    return "{["[not named] + "\n" + ",\n".join(parts) + "\n" + "    " * depth + "}]"[not named]


def main():
    if sys.argv[1:]:
        sys.exit(__doc__)
    for name, person in PEOPLE.items():
        x, y = person["at"]
        save(name + "/Body", person["body"], (WIDTH, HEIGHT), (0, 0, WIDTH, HEIGHT))
        view = (-FACE[0] / 2, -FACE[1] * 0.4, *FACE)
        for mood in MOODS:
            save(name + "/" + mood, features(mood, person), FACE, view)
        save(name + "/Lids", lids(person), FACE, view)
        place = (x - WIDTH / 2, HEIGHT / 2 - y - FACE[1] * 0.1)
        template(name, person, place)


def accessories(name, person):
    """What the player can choose to wear: the pictures, and the component that puts them on."""
    pictures, worn = [], {}
    for part, (kind, (x, y, width, height), drawn) in person.get("accessories", {}).items():
        save(name + "/" + part, drawn, (width, height), (x, y, width, height))
        middle = (x + width / 2 - WIDTH / 2, HEIGHT / 2 - y - height / 2)
        pictures.append(image(part, name + "/" + part, (width, height), middle, kind.startswith("normal")))
        worn[kind] = ["./Breath/" + part]
    return pictures, {"OrvanelAccessoryEnabler": worn} if worn else {}


def template(name, person, place):
    faces = [image(mood, name + "/" + mood, FACE, place, mood == "Neutral") for mood in MOODS]
    worn, enabler = accessories(name, person)
    whole = {
        "name": name,
        "components": {
            "RectTransform": {"sizeDelta": [WIDTH, HEIGHT]},
            "Animator": {"controller": "animations/people/Portrait Life"},
            "Character": {
                "characterId": name, "titleColor": person["title"],
                "moodData": [{"mood": mood, "clips": ["./Breath/" + mood]} for mood in MOODS],
            },
            **enabler,
        },
        "children": [{
            "name": "Breath",
            "components": {"RectTransform": {"pivot": [0.5, 0], "anchoredPosition": [0, -HEIGHT / 2], "sizeDelta": [WIDTH, HEIGHT]}},
            "children": [image("Body", name + "/Body", (WIDTH, HEIGHT), (0, 0)), *faces,
                         image("Lids", name + "/Lids", FACE, place, False), *worn],
        }],
    }
    file = CONTENT / "templates" / "portraits" / (name + ".template.json")
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(page(whole) + "\n")


if __name__ == "__main__":
    main()
