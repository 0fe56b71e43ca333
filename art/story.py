"""What the story's pictures are put together from: the hamster's room, its bedding, the hamster asleep.

The room is 192 x 108. Its window panes fill 35 x 41 from (11, 5); the game finds the sun and the city behind them by their
exact colours and lets them move, so those stand here as they are.
"""

import numpy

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


def room():
    p = Picture(192, 108, "#866474")
    # Wallpaper: broad stripes with small berries.
    p.fill((p.x // 8 % 2 == 0) & (p.y < 84), "#8e6b79")
    for y in range(4, 80, 12):
        for x in range(4 + y // 12 % 2 * 8, 192, 16):
            p.fill((p.x == x) & (p.y == y) | (p.x == x) & (p.y == y + 1) | (p.x == x + 1) & (p.y == y), "#a0707c")
            p.fill((p.x == x) & (p.y == y - 1), "#7e7a70")
    # Skirting board and floor.
    p.fill((p.y >= 80) & (p.y < 84), "#b08a78")
    p.fill(p.y == 80, "#c8a28a")
    p.fill(p.y == 84, "#4a3038")
    p.fill(p.y > 84, "#7a4c40")
    for row, shift in ((85, 0), (91, 22), (98, 9)):
        p.fill((p.y == row + 5) & (p.y < 108), "#5e3836")
        p.fill((p.y >= row) & (p.y < row + 6) & ((p.x + shift) % 46 == 0), "#5e3836")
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
    window(p)
    return p


def window(p):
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
    p.stamp(view(), 11, 5)
    p.fill((p.x == 28) & (p.y >= 5) & (p.y <= 45) | (p.y == 32) & (p.x >= 11) & (p.x <= 45), wood)


def cage():
    """A low pen full of bedding. Its rail repeats every five columns and is also drawn much larger."""
    width, height = 98, 48
    p = Picture(width, height)
    p.fill((p.y >= 6) & (p.y < height), "#8e7749")
    straw = numpy.random.RandomState(4).randint(0, 14, (height, width // 2 + 1)).repeat(2, 1)[:, :width]
    for i, shade in enumerate(("#83653a", "#7a5b2f", "#a68a53", "#866f40")):
        p.fill((p.y > 6) & (straw == i), shade)
    p.fill((p.y >= 1) & (p.y <= 2), "steel.3")
    p.fill(p.y == 0, "steel.4")
    p.fill(p.y == 3, "steel.1")
    bars = (p.y >= 4) & (p.y <= 5) & (p.x % 5 == 2)
    p.fill(bars, "steel.3")
    p.fill((p.y >= 4) & (p.y <= 5) & (p.x % 5 == 3), "steel.1")
    p.fill(p.y == 6, "steel.1")
    # The tray.
    p.fill(p.y >= height - 5, "water.1")
    p.fill(p.y == height - 5, "water.3")
    p.fill((p.x == 0) | (p.x == width - 1) | (p.y == height - 1), "ink")
    return p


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


def seed():
    """Of a sunflower, lying on its side."""
    p = Picture(15, 9)
    shell = p.polygon((0.5, 4), (5, 0.5), (11, 0.8), (14, 4), (11, 7.4), (5, 7.6))
    p.fill(shell, "steel.0")
    p.fill(shell & ((p.y == 2) | (p.y == 5)) & (p.x > 2) & (p.x < 12), "cream.3")
    p.fill(shell & (p.y == 2) & (p.x > 4) & (p.x < 8), "cream.4")
    return p.outline()


def make():
    room().save("Art/Story/illust_4_background")
    cage().save("Art/Story/illust_4_hamcage")
    sleeping().save("Art/Story/illust_4_hammer")
    seed().save("Art/Story/illust_4_seed_alt")
    ball(26, 22, ((8, 13.5, 6), (18, 13.5, 6), (13, 15.5, 5), (9.5, 8, 5.5), (16.5, 7.5, 5.5))).save("Art/Story/bedding-ball-round")
    ball(32, 21, ((7.5, 12.5, 6), (24, 12.5, 6), (16, 14, 5.5), (11, 7.5, 5.5), (20, 7.5, 6))).save("Art/Story/bedding-ball-wide")
    ball(29, 23, ((7, 14, 5.5), (21.5, 14.5, 5.5), (14.5, 16, 5.5), (9.5, 9, 5), (18.5, 9.5, 5), (14, 6, 4.6))).save("Art/Story/bedding-ball-lobed")
