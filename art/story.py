"""What the story's pictures are put together from: the hamster's room by day and by night, its things, its bedding, and the
hamster asleep, afloat and on its way home.

The room is 192 x 108. Its window panes fill 35 x 41 from (11, 5); the game finds the sun and the city behind them by their
exact colours and lets them move, so those stand here as they are.
"""

import numpy

from hamster import EYES, FACE_KEY
from pixels import Picture

SUN = ("#f7f6ca", "#e4e2a7")
FAR = ("#af4f9e", "#c562b3")
MIDDLE = ("#5e356a", "#70447d")
NEAR = ("#472c58", "#614075")
FRONT = ("#201f2a", "#3f3c54")
LIT = ("#545268", "#6b678b")

# The morning sky, from above.
SKY = ("#7c83fc", "#8f8cfa", "#a896f4", "#c4a0ea", "#dcaade", "#efb6cc", "#fac6bc", "#fdd6b4")


def skyline(p, heights, left, colours, bottom):
    """Houses side by side: widths and the rows of their roofs. A light line marks the roof and the left wall."""
    x = left
    for width, roof in heights:
        house = (p.x >= x) & (p.x < x + width) & (p.y >= roof) & (p.y <= bottom)
        p.fill(house, colours[0])
        p.fill(house & ((p.y == roof) | (p.x == x)), colours[1])
        x += width


def view():
    """Behind the window: a city on a pink morning."""
    p = Picture(35, 41)
    for row in range(41):
        p.fill(p.y == row, SKY[min(len(SKY) - 1, row * len(SKY) // 34)])
    sun = p.ellipse(25, 19.5, 5.4, 5.4)
    p.fill(sun, SUN[0])
    p.fill(sun & (p.y > 20), SUN[1])
    # Strips of cloud.
    for x, y, width in ((3, 9, 7), (6, 10, 6), (20, 6, 8), (23, 7, 7), (1, 17, 5)):
        p.fill((p.y == y) & (p.x >= x) & (p.x < x + width), "#f6c8e0")
    skyline(p, ((4, 22), (3, 19), (3, 23), (4, 20), (3, 24)), 0, FAR, 40)
    skyline(p, ((3, 23), (4, 21), (3, 24), (4, 22), (3, 20)), 18, FAR, 40)
    skyline(p, ((5, 27), (3, 24), (5, 29), (4, 26), (5, 28), (4, 25), (5, 29), (4, 26)), 0, MIDDLE, 40)
    skyline(p, ((3, 32), (5, 29), (4, 33), (6, 31), (4, 29), (5, 33), (4, 30), (4, 32)), 0, NEAR, 40)
    skyline(p, ((6, 35), (4, 37), (6, 34), (5, 37), (6, 35), (4, 38), (4, 35)), 0, FRONT, 40)
    # Windows where somebody is awake.
    for i, (x, y) in enumerate(((2, 38), (4, 37), (12, 36), (14, 39), (13, 38), (23, 37), (25, 39), (32, 37), (19, 39))):
        p.fill((p.x == x) & (p.y == y), LIT[i % 2])
    return p


def room(outside):
    p = Picture(192, 108, "#946c6c")
    # Wallpaper: broad stripes with small berries.
    p.fill((p.x // 8 % 2 == 0) & (p.y < 84), "#9c7472")
    for y in range(4, 80, 12):
        for x in range(4 + y // 12 % 2 * 8, 192, 16):
            p.fill((p.x == x) & (p.y == y) | (p.x == x) & (p.y == y + 1) | (p.x == x + 1) & (p.y == y), "#b87c78")
            p.fill((p.x == x) & (p.y == y - 1), "#8c8a6c")
    # Skirting board and floor.
    p.fill((p.y >= 80) & (p.y < 84), "#b08a78")
    p.fill(p.y == 80, "#c8a28a")
    p.fill(p.y == 84, "#4a3038")
    p.fill(p.y > 84, "#7a4c40")
    for row, shift in ((85, 0), (91, 22), (98, 9)):
        p.fill((p.y == row + 5) & (p.y < 108), "#5e3836")
        p.fill((p.y >= row) & (p.y < row + 6) & ((p.x + shift) % 46 == 0), "#5e3836")
    # The carpet below the cage.
    carpet = p.polygon((68, 107.5), (74, 92.5), (185, 92.5), (191.5, 107.5))
    p.fill(carpet, "#8c3c58")
    p.fill(carpet & ((p.y == 93) | (p.y >= 105) & (p.y < 107)), "#d08a7c")
    p.fill(carpet & (p.y >= 100) & (p.y < 103), "#5e2c44")
    plant(p, 25, 99)
    # A picture of somebody's first strawberry.
    p.fill((p.x >= 149) & (p.x <= 165) & (p.y >= 5) & (p.y <= 21), "brown.0")
    p.fill((p.x >= 150) & (p.x <= 164) & (p.y >= 6) & (p.y <= 20), "gold.1")
    p.fill((p.x >= 152) & (p.x <= 162) & (p.y >= 8) & (p.y <= 18), "cream.3")
    p.rows("""
..g.g..
.ggggg.
.srrrr.
.rrsrd.
..rrd..
...d...
""", {"g": "green.2", "r": "red.2", "s": "red.3", "d": "red.1"}, 154, 10)
    window(p, outside)
    return p


def plant(p, x, y):
    """A strawberry in its pot."""
    leaves = [((x + dx, y + dy), (rx, ry)) for dx, dy, rx, ry in
              ((0, -17, 9, 4), (-9, -17, 4.6, 3.2), (9, -18, 4.6, 3.2), (-5, -23, 5.4, 3.8), (6, -24, 5.4, 3.8), (0, -29, 4.8, 3.6))]
    crown = numpy.zeros_like(p.solid)
    for centre, radius in leaves:
        crown |= p.ellipse(*centre, *radius)
    p.fill(p.rim(crown), "#2c4434")
    for (cx, cy), (rx, ry) in leaves:
        leaf = p.ellipse(cx, cy, rx, ry)
        p.fill(leaf, "green.1")
        p.fill(leaf & p.ellipse(cx - 0.8, cy - 1.2, rx - 0.8, ry - 0.6), "green.2")
        p.fill(leaf & p.line(cx - rx * 0.5, cy - ry * 0.5, cx, cy - ry * 0.7, 1.1), "green.3")
        p.fill(leaf & p.line(cx, cy + ry * 0.2, cx + rx * 0.5, cy + ry * 0.5, 1.1), "green.1")
    pot = p.polygon((x - 7.5, y - 11.5), (x + 7.5, y - 11.5), (x + 5.5, y + 0.5), (x - 5.5, y + 0.5))
    p.fill(p.rim(pot), "#4a3038")
    p.fill(pot, "brown.2")
    p.fill(pot & (p.x < x - 2), "brown.3")
    p.fill(pot & (p.x > x + 3), "brown.1")
    lip = (abs(p.x - x) <= 8) & (p.y >= y - 12) & (p.y <= y - 10)
    p.fill(lip, "brown.3")
    p.fill(lip & (p.y == y - 10), "brown.1")
    for dx, dy in ((-9, -13), (4, -12), (10, -14)):
        p.rows("..g..\n.ggg.\nrsrrd\nrrrsd\n.rrd.\n..d..", {"g": "green.3", "r": "red.2", "s": "red.4", "d": "red.1"}, x + dx - 2, y + dy)


def window(p, outside):
    wood, light, dark = "#a8766a", "#c9988a", "#6e4448"
    p.fill((p.x >= 6) & (p.x <= 50) & (p.y >= 1) & (p.y <= 4), wood)
    p.fill((p.x >= 6) & (p.x <= 50) & (p.y == 1), light)
    p.fill((p.x >= 8) & (p.x <= 48) & (p.y >= 5) & (p.y <= 45), wood)
    p.fill((p.x == 8) & (p.y >= 5) & (p.y <= 45) | (p.x == 46) & (p.y >= 5) & (p.y <= 45), light)
    p.fill((p.x == 10) & (p.y >= 5) & (p.y <= 45) | (p.x == 48) & (p.y >= 5) & (p.y <= 45), dark)
    p.fill((p.x >= 7) & (p.x <= 49) & (p.y >= 46) & (p.y <= 49), wood)
    p.fill((p.x >= 7) & (p.x <= 49) & (p.y == 46), light)
    p.fill((p.x >= 7) & (p.x <= 49) & (p.y == 49), dark)
    for x in (8, 45):
        p.fill((p.x >= x) & (p.x <= x + 3) & (p.y >= 50) & (p.y <= 53), dark)
    p.stamp(outside, 11, 5)
    p.fill((p.x == 28) & (p.y >= 5) & (p.y <= 45) | (p.y == 32) & (p.x >= 11) & (p.x <= 45), wood)


def night_view():
    """The same city at night: a moon, stars, and windows where somebody is still awake."""
    p = Picture(35, 41)
    for row in range(41):
        p.fill(p.y == row, ("#0f1238", "#141845", "#1b2056", "#242a68", "#303779", "#3f4689")[min(5, row * 6 // 30)])
    p.dots("#aab6e6", "3,3 9,7 14,2 22,4 32,12 5,14 15,16 20,17 33,3").dots("#f0f4ff", "6,9 12,12 31,7")
    moon = p.ellipse(25.5, 10, 4.6, 4.6)
    p.fill(moon, "#e8ecf6")
    p.fill(moon & ~p.ellipse(24.4, 9, 4.4, 4.4), "#b8c0de")
    p.dots("#ccd3ea", "24,8 27,11 25,12 23,11")
    skyline(p, ((4, 22), (3, 19), (3, 23), (4, 20), (3, 24), (1, 24), (3, 23), (4, 21), (3, 24), (4, 22), (3, 20)), 0, ("#2b2f6a", "#39407e"), 40)
    skyline(p, ((5, 27), (3, 24), (5, 29), (4, 26), (5, 28), (4, 25), (5, 29), (4, 26)), 0, ("#20224f", "#2b2f63"), 40)
    skyline(p, ((3, 32), (5, 29), (4, 33), (6, 31), (4, 29), (5, 33), (4, 30), (4, 32)), 0, ("#17183c", "#20224d"), 40)
    skyline(p, ((6, 35), (4, 37), (6, 34), (5, 37), (6, 35), (4, 38), (4, 35)), 0, ("#0e0e26", "#191a38"), 40)
    p.dots("#ffd878", "6,27 22,30 30,33 12,36 25,39").dots("#f0a850", "7,31 14,33 2,37 28,29")
    return p.fill((p.x == 17) | (p.y == 27), "#4b3a5a")


MOONLIT = (0.58, 0.52, 0.66)  # what stands in the light from the window


def asleep(p, dark=(0.34, 0.32, 0.52)):
    """A drawing with the lamp out. What light there is comes from the window, when the game paints it."""
    p.rgb[:] = numpy.round(p.rgb * dark + (8, 7, 20))
    return p


STRAW = ("#96642c", "#b07e38", "#c4964a", "#d4aa5c", "#ecca80")
MOON_STRAW = ("#7a5b2f", "#7a5b2f", "#83653a", "#866f40", "#8e7749")  # the moon finds it by these colours


def straw(p, where, seed, shades):
    """Blades that lie on each other, the light ones on top."""
    chance = numpy.random.RandomState(seed)
    p.fill(where, shades[2])
    for shade, count in ((0, 90), (1, 110), (3, 130), (4, 70)):
        for _ in range(count):
            x, y = chance.randint(0, p.width), chance.randint(0, p.height)
            slope = chance.choice((-1, 0, 0, 1))
            p.fill(where & p.line(x, y, x + chance.randint(2, 5), y + slope, 0.9), shades[shade])


def cage(shades=STRAW):
    """A low pen full of straw. Its rail repeats every five columns and is also drawn much larger."""
    width, height = 98, 48
    p = Picture(width, height)
    tray = height - 10
    bar, shade = p.x % 5 == 2, p.x % 5 == 3
    p.fill((p.y >= 1) & (p.y <= 2), "steel.3")
    p.fill(p.y == 0, "steel.4")
    p.fill(p.y == 3, "steel.1")
    p.fill((p.y >= 4) & (p.y < 18) & bar, "steel.3")
    p.fill((p.y >= 4) & (p.y < 18) & shade, "steel.1")
    p.fill(p.y == 6, "steel.1")
    # The straw: higher in the corners, with a hollow for the one who sleeps there.
    top = numpy.round(12.5 + 1.4 * numpy.sin(p.x / 7) + numpy.sin(p.x / 3.1) - 3 * numpy.exp(-p.x / 9) - 3 * numpy.exp((p.x - width) / 7))
    floor = (p.y >= top) & (p.y < tray)
    straw(p, floor, 4, shades)
    p.fill(floor & (p.y == top), shades[3])
    p.fill(floor & (p.y == top) & (p.x % 4 == 1), shades[4])
    for x, y, rx, ry in ((61, 30, 13.5, 3.6), (22, 28.4, 10.5, 1.8), (83, 18.6, 13.5, 1.7)):  # below hamster, bowl and wheel
        p.fill(p.ellipse(x, y, rx, ry), shades[0])
        p.fill(p.ellipse(x, y, rx - 1.5, ry - 0.9), "#4c3040")
    p.fill(floor & p.ellipse(61, 32, 13, 3.2) & ~p.ellipse(61, 30.6, 14, 3.2), shades[4])
    # The tray from the front; some straw hangs over its rim.
    p.fill((p.y >= tray) & (p.y < height - 1), "water.1")
    p.fill(p.y == tray, "water.3")
    p.fill(p.y == tray + 1, "water.2")
    p.fill((p.y >= height - 3) & (p.y < height - 1), "water.0")
    for x, length in ((9, 2), (10, 1), (22, 3), (23, 1), (36, 2), (61, 3), (62, 1), (77, 2), (88, 2)):
        p.fill((p.x == x) & (p.y >= tray) & (p.y < tray + length), shades[4])
    plate = (p.x >= 42) & (p.x <= 55) & (p.y >= tray + 2) & (p.y <= tray + 7)
    p.fill(plate, "cream.2")
    p.fill(plate & (p.y == tray + 2), "cream.3")
    p.dots("red.2", f"46-47,{tray + 3} 49-50,{tray + 3} 46-50,{tray + 4} 47-49,{tray + 5} 48,{tray + 6}")
    for x in (0, width - 1):
        p.fill((p.x == x) & (p.y < height - 1), "ink")
    p.fill((p.y == height - 1) & (p.x > 0) & (p.x < width - 1), "ink")
    return p


def wheel():
    """To run in: a slice of orange on a stand."""
    p = Picture(28, 45)
    x, y = 13.5, 13.5
    for side in (-1, 1):
        p.fill(p.line(x, y, x + side * 9, 42, 2.6), "steel.1")
        p.fill(p.line(x - 0.5, y, x + side * 9 - 0.5, 42, 1.1), "steel.3")
    p.fill((p.y >= 42) & (p.y <= 43) & (p.x >= 3) & (p.x <= 24), "steel.1")
    p.fill((p.y == 42) & (p.x >= 3) & (p.x <= 24), "steel.3")
    rim = p.ellipse(x, y, 12.8, 12.8)
    p.fill(rim, "orange.2")
    p.fill(rim & ~p.ellipse(x + 1, y + 1.1, 12.6, 12.6), "orange.4")
    p.fill(rim & ~p.ellipse(x - 1, y - 1.1, 12.6, 12.6), "orange.1")
    p.fill(p.ellipse(x, y, 10.4, 10.4), "cream.2")
    flesh = p.ellipse(x, y, 9, 9)
    p.fill(flesh, "orange.2")
    p.fill(flesh & ~p.ellipse(x + 1.2, y + 1.4, 9, 9), "orange.1")
    p.fill(flesh & ~p.ellipse(x - 1.6, y - 1.8, 9, 9), "orange.3")
    for angle in (0, 45, 90, 135):
        dx, dy = numpy.cos(numpy.radians(angle)) * 9, numpy.sin(numpy.radians(angle)) * 9
        p.fill(flesh & p.line(x - dx, y - dy, x + dx, y + dy, 1.1), "cream.2")
    p.fill(p.ellipse(x, y, 1.6, 1.6), "steel.1")
    p.fill((p.x == 13) & (p.y == 13), "steel.4")
    return p.outline()


def bowl():
    """Full of seeds."""
    p = Picture(21, 13)
    p.fill(p.ellipse(10, 4, 8.6, 3.2), "brown.0")
    for x, y in ((4, 4), (7, 3), (10, 2), (13, 3), (16, 4), (6, 5), (9, 4), (12, 5), (15, 5), (10, 6)):
        p.fill((p.y == y) & ((p.x == x) | (p.x == x + 1)), "steel.1")
        p.fill((p.y == y) & (p.x == x), "cream.2")
    body = p.polygon((1, 4), (19.5, 4), (17, 11.5), (4, 11.5)) & ~p.ellipse(10, 3.6, 8.4, 3)
    p.round(body, (10, 7), (11, 9), ["rose.0", "rose.1", "rose.2", "rose.3"], (-0.25, 0.1, 0.72))
    p.dots("cream.3", "8-9,8 11-12,8 8-12,9 9-11,10")
    return p.outline()


def ball(width, height, bumps):
    """A tuft of soft bedding: small puffs that each catch the light."""
    p = Picture(width, height)
    middle = ((width - 1) / 2, (height - 1) / 2)
    tuft = numpy.zeros_like(p.solid)
    for x, y, radius in bumps:
        tuft |= p.ellipse(x, y, radius, radius * 0.94)
    p.round(tuft, middle, (width / 2, height / 2), ["#cfa684", "#e2bf98", "#f2dab2", "#f8e6c6"], (-0.3, 0.05, 0.7))
    for x, y, radius in bumps:
        puff = p.ellipse(x, y, radius, radius * 0.94) & tuft
        p.fill(puff & ~p.ellipse(x - 0.9, y - 1.1, radius, radius * 0.94), "#d9b38e")
        p.fill(p.ellipse(x - radius * 0.35, y - radius * 0.4, radius * 0.42, radius * 0.34) & tuft, "#fdf2dc")
    p.fill(p.rim(), "#ab7f68")
    return p


def sleeping():
    """Rolled up on its side, the nose to the right."""
    p = Picture(21, 13)
    p.fill(p.ellipse(12.2, 2.4, 1.8, 1.8) | p.ellipse(17.4, 3.0, 1.7, 1.7), "fur.2")
    p.fill(p.ellipse(12.4, 2.9, 0.9, 1.0) | p.ellipse(17.4, 3.4, 0.8, 0.9), "rose.3")
    body = p.ellipse(7.6, 7.0, 6.9, 4.9)
    p.round(body, (7.6, 7), (7.4, 5.4), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.25, 0.25, 0.9))
    head = p.ellipse(14.4, 7.2, 5.2, 4.3)
    p.fill(p.rim(head) & body, "fur.1")
    p.round(head, (14.4, 7), (5.6, 4.8), ["fur.2", "fur.3", "fur.3", "fur.4"], (-0.3, 0.4, 0.95))
    p.fill(head & p.ellipse(15.2, 9.2, 3.6, 2.3), "cream.3")
    p.fill(head & p.polygon((13.6, 3), (16, 3), (15.4, 8), (14.4, 8)), "cream.3")
    p.dots("ink", "12-13,7 16-17,7")
    p.dots("rose.2", "15,8")
    p.dots("rose.3", "11,8 18,8")
    p.fill(p.ellipse(5.4, 11.0, 1.8, 0.8), "rose.3")
    return p.outline()


def floating():
    """Weightless, all paws spread, the scarf adrift. Its white fur takes the colours of the sky."""
    p = Picture(29, 33)
    white = "cream.4"
    for x, y in ((7, 5.6), (21, 5.6)):
        p.fill(p.ellipse(x, y, 3.4, 3.4), "fur.2")
        p.fill(p.ellipse(x - 0.4, y - 0.4, 2.6, 2.6), "fur.3")
        p.fill(p.ellipse(x + 0.2, y + 0.7, 1.7, 1.8), "rose.3")
    p.fill(p.polygon((18, 19), (22, 22), (27.5, 22.5), (25, 25), (27, 28), (21, 26), (16, 22)), "red.2")
    p.fill(p.polygon((18, 21), (22, 24), (27, 28), (21, 26), (16, 22)), "red.1")
    for x0, y0, x1, y1 in ((9, 21, 3, 18.4), (19, 21, 25, 18.4), (11, 27, 8.4, 30.2), (17, 27, 19.6, 30.2)):
        p.fill(p.line(x0, y0, x1, y1, 4.2), "fur.2")
        p.fill(p.ellipse(x1, y1, 1.8, 1.6), "rose.3")
    body = p.ellipse(14, 23, 6.8, 6.2)
    p.fill(p.rim(body) & p.solid, "fur.0")
    p.round(body, (14, 22), (8, 8), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.3, 0.3, 0.9))
    p.fill(p.ellipse(14, 24.4, 4.6, 4.2), white)
    p.fill(body & (p.y > 18) & (p.y < 22), "red.2")
    p.fill(body & (p.y > 20) & (p.y < 22), "red.1")
    head = p.ellipse(14, 11.6, 11, 7.8)
    p.fill(p.rim(head) & p.solid, "fur.1")
    p.round(head, (14, 11.6), (11.4, 8.2), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.15, 0.45, 0.93))
    p.fill(head & (p.ellipse(14, 16, 8.6, 4.8) | p.polygon((12, 3), (16, 3), (15, 13), (13, 13))), white)
    for x in (7, 18):
        p.rows(EYES["open"], FACE_KEY, x, 8)
    p.dots("rose.3", "5-6,14 22-23,14").dots("rose.2", "13-15,13 14,14")
    p.rows(".iiiii.\nirrrrri\n.irtri.\n..iii..", FACE_KEY | {"i": "brown.0"}, 11, 15)
    return p.outline()


def homesick():
    """From behind: it looks up to the right, where the window shines."""
    p = Picture(25, 28)
    p.fill(p.ellipse(7, 26, 2.8, 1.3) | p.ellipse(16, 26, 2.8, 1.3), "rose.2")
    p.fill(p.ellipse(5.4, 4.8, 3.2, 3.2), "fur.2")
    p.fill(p.ellipse(5.0, 4.4, 2.5, 2.5), "fur.3")
    p.fill(p.ellipse(17, 3.6, 3.2, 3.0), "fur.2")
    p.fill(p.ellipse(17.6, 3.8, 2.0, 2.1), "rose.3")
    body = p.ellipse(11.5, 20, 8.6, 6.6)
    p.round(body, (11.5, 20), (10, 8), ["fur.0", "fur.1", "fur.2", "fur.3"], (-0.45, 0, 0.7))
    p.fill(p.ellipse(11.5, 24.4, 1.8, 1.5), "rose.3")
    p.fill(p.ellipse(20, 19, 1.9, 2.3), "fur.3")
    head = p.ellipse(12, 10.5, 10.4, 7.4)
    p.fill(p.rim(head) & p.solid, "fur.0")
    p.fill(body & (p.y > 16) & (p.y < 20), "red.2")
    p.fill(body & (p.y > 18) & (p.y < 20), "red.1")
    p.fill(p.polygon((7, 18), (10.5, 18), (9.5, 24), (6, 23.4)), "red.2")
    p.fill(p.polygon((9, 18), (10.5, 18), (9.5, 24), (8.2, 24)), "red.1")
    p.round(head, (12, 10.6), (10.8, 8.2), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.25, 0.35, 0.92))
    # Of its face one sees a cheek, an eye and the tip of the nose.
    p.fill(head & p.ellipse(21.5, 13, 4.6, 4.2), "cream.3")
    p.dots("ink", "18-19,8 18-19,9 18-19,10").dots("cream.4", "19,8").dots("rose.2", "22,10").dots("rose.3", "17-18,13")
    return p.outline()


def surprise():
    """What flies from a head that sees something wonderful."""
    p = Picture(9, 9)
    return p.fill(p.line(1, 4, 2, 1, 1.1) | p.line(4, 5, 7, 2, 1.1) | p.line(5, 8, 8, 7, 1.1), "gold.4")


def far_window():
    """The window of the room. Only its panes and the sill: the game fills them with light, and between them one sees the sky."""
    p = Picture(23, 28)
    for x in (2, 12):
        p.fill((p.x >= x) & (p.x < x + 9) & (((p.y >= 2) & (p.y < 17)) | ((p.y >= 18) & (p.y < 25))), "gold.3")
    p.fill((p.y == 0) & (p.x >= 1) & (p.x <= 21), "gold.1")
    return p.fill(p.y >= 26, "gold.1").clear((p.y == 27) & ((p.x < 2) | (p.x > 20)))


# The cutlery as it stands against the sky, tip down. Only the shapes count.

def fork():
    p = Picture(7, 28)
    p.fill(p.ellipse(3, 3, 1.7, 3.2) | p.line(3, 3, 3, 15, 1.1), "steel.3")
    p.fill((p.y >= 14) & (p.y < 18) & (abs(p.x - 3) < p.y - 12.5), "steel.3")
    return p.fill((p.y >= 18) & (p.x % 2 == 0) & ((p.y < 27) | (p.x == 2)), "steel.3")


def knife():
    p = Picture(7, 33)
    p.fill(p.polygon((1.5, 0.5), (3.5, -0.5), (5, 1), (4.4, 12), (2, 12)), "brown.2")
    return p.fill(p.polygon((0.6, 12), (5.4, 12), (6.6, 18), (5.4, 26), (0.6, 32.5)), "steel.3")


def kunai():
    p = Picture(9, 32)
    p.fill(p.ellipse(4, 3.5, 3.4, 3.4) & ~p.ellipse(4, 3.5, 1.6, 1.6), "steel.3")
    p.fill(p.line(4, 6, 4, 15, 1.9), "red.2")
    return p.fill(p.polygon((3, 14), (5.4, 14), (8.6, 19), (4, 31.8), (-0.6, 19)), "steel.3")


def machete():
    p = Picture(9, 35)
    p.fill(p.polygon((3.5, -0.5), (7.6, 0.5), (6.4, 4), (6.6, 11), (3.6, 11)), "brown.2")
    p.fill((p.y == 11) & (p.x >= 1), "steel.3")
    return p.fill(p.polygon((2.5, 12), (6.6, 12), (8.6, 24), (7.6, 34.5), (3, 30), (0.6, 21)), "steel.3")


def spatula():
    p = Picture(9, 31)
    p.fill(p.ellipse(4, 3, 1.7, 3.2) | p.line(4, 3, 4, 16, 1.1), "red.2")
    p.fill(p.polygon((3, 15), (5.4, 15), (8.6, 18), (8.6, 30.5), (-0.6, 30.5), (-0.6, 18)), "steel.3")
    return p.clear((p.y > 17) & (p.y < 28) & (p.x % 2 == 0) & (p.x > 1) & (p.x < 7)).clear((p.x == 4) & (p.y == 2))


def seed(width=15, height=9):
    """Of a sunflower, lying on its side."""
    p = Picture(width, height)
    right, low = width - 1, height - 1
    shell = p.polygon((0.5, low / 2), (right * 0.36, 0.5), (right * 0.79, 0.8), (right, low / 2), (right * 0.79, low - 0.6), (right * 0.36, low - 0.4))
    p.fill(shell, "steel.0")
    p.fill(shell & ((p.y == 2) | (p.y == 5) & (height > 7)) & (p.x > 2) & (p.x < width - 3), "cream.3")
    p.fill(shell & (p.y == 2) & (p.x > width * 0.27) & (p.x < width * 0.54), "cream.4")
    return p.outline()


def make():
    room(view()).save("Art/Story/illust_4_background")
    asleep(room(night_view())).stamp(night_view(), 11, 5).save("Art/Story/illust_1_background")
    night_view().save("Art/Story/illust_1_window")
    cage().save("Art/Story/illust_4_hamcage")
    night = cage(MOON_STRAW)
    found = numpy.isin(night.rgb @ (65536, 256, 1), [int(shade[1:], 16) for shade in MOON_STRAW])
    night.stamp(asleep(cage(MOON_STRAW), MOONLIT).clear(found), 0, 0).save("Art/Story/illust_1_hamcage")
    for time, paint in ((4, lambda p: p), (1, lambda p: asleep(p, MOONLIT))):
        paint(wheel()).save(f"Art/Story/illust_{time}_hamwheel")
        paint(bowl()).save(f"Art/Story/illust_{time}_hambowl")
    sleeping().save("Art/Story/illust_4_hammer")
    asleep(sleeping(), MOONLIT).save("Art/Story/illust_1_ham")
    seed().save("Art/Story/illust_4_seed_alt")
    seed(10, 6).save("Art/Story/illust_4_seed")
    floating().save("Art/Story/illust_2_hammer")
    homesick().save("Art/Story/illust_3_hammer")
    surprise().save("Art/Story/illust_3_effect")
    far_window().save("Art/Story/illust_3_window")
    for piece in (fork, knife, kunai, machete, spatula):
        piece().save(f"Art/Story/{piece.__name__}")
    ball(26, 22, ((8, 13.5, 6), (18, 13.5, 6), (13, 15.5, 5), (9.5, 8, 5.5), (16.5, 7.5, 5.5))).save("Art/Story/bedding-ball-round")
    ball(32, 21, ((7.5, 12.5, 6), (24, 12.5, 6), (16, 14, 5.5), (11, 7.5, 5.5), (20, 7.5, 6))).save("Art/Story/bedding-ball-wide")
    ball(29, 23, ((7, 14, 5.5), (21.5, 14.5, 5.5), (14.5, 16, 5.5), (9.5, 9, 5), (18.5, 9.5, 5), (14, 6, 4.6))).save("Art/Story/bedding-ball-lobed")
