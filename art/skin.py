"""The wood, brass and paper that windows are made of; sliced, three canvas units a texel.

The names are those of the fields of the game's window skin.
"""

from hud import BRASS, coin, ticket
from pixels import Picture


def board(width, height, rows):
    """A plate from rings: one row of colours for each ring from the edge inward, the last one fills the rest.

    A ring has a colour for its top, left, right and bottom side.
    """
    p = Picture(width, height)
    for inset, (top, left, right, bottom) in enumerate(rows):
        x0, y0, x1, y1 = inset, inset, width - 1 - inset, height - 1 - inset
        inside = (p.x >= x0) & (p.x <= x1) & (p.y >= y0) & (p.y <= y1)
        p.fill(inside, right)
        p.fill(inside & (p.x == x0), left)
        p.fill(inside & (p.y == y1), bottom)
        p.fill(inside & (p.y == y0), top)
    return p


def corners(p, inset, name):
    for x in (inset, p.width - 1 - inset):
        for y in (inset, p.height - 1 - inset):
            p.dots(name, f"{x},{y}")
    return p


def cut(p, deep=1):
    """Takes the corners off."""
    for x in range(deep):
        for y in range(deep - x):
            for column in (x, p.width - 1 - x):
                for row in (y, p.height - 1 - y):
                    p.solid[row, column] = False
    return p


def same(name):
    return (name,) * 4


def panel():
    p = board(28, 28, [same("ink"), ("brown.4", "brown.3", "brown.2", "brown.1"), ("brown.3", "brown.3", "brown.2", "brown.2"),
                       ("brown.1", "brown.2", "brown.3", "brown.3"), same("ink"), ("cocoa.0", "cocoa.0", "cocoa.1", "cocoa.1"),
                       same("cocoa.1")])
    # Brass nails hold the frame together.
    for x in (2, 24):
        for y in (2, 24):
            p.rows("gh\nhd", {"g": "gold.4", "h": "gold.3", "d": "gold.1"}, x, y)
    cut(p, 2)
    return p.dots("ink", "1,1 26,1 1,26 26,26")


def panel_inset():
    p = board(12, 12, [("ink", "ink", "cocoa.2", "cocoa.3"), ("cocoa.0", "cocoa.0", "cocoa.0", "cocoa.0"), same("cocoa.0")])
    return cut(p)


def heading():
    p = board(14, 14, [same("ink"), ("brown.2", "brown.1", "brown.1", "brown.1"), ("brown.1", "brown.1", "brown.1", "brown.1"),
                       same("brown.1")])
    return cut(p)


def button(light, high, face, low, lip):
    """A thick key: its lower lip is three texels deep."""
    p = Picture(16, 18, "ink")
    p.fill((p.x >= 1) & (p.x <= 14) & (p.y >= 1) & (p.y <= 16), lip)
    p.fill((p.x >= 1) & (p.x <= 14) & (p.y >= 1) & (p.y <= 13), face)
    p.fill((p.x >= 1) & (p.x <= 14) & (p.y == 1), light)
    p.fill((p.x == 1) & (p.y >= 1) & (p.y <= 13), high)
    p.fill((p.x == 14) & (p.y >= 2) & (p.y <= 13), low)
    p.fill((p.x >= 2) & (p.x <= 13) & (p.y == 13), low)
    cut(p, 2)
    return p.dots("ink", "1,1 14,1 1,16 14,16")


MINE = """
.....oo.....
...oohwoo...
..ohhbbbbo..
.ohbbbbbrro.
.obbbbbrrro.
oddddddddddo
.oddddddddo.
..ooddddoo..
....oooo....
"""


def honey_jar():
    p = Picture(32, 32)
    pot = p.blob((7, 11), (16, 10), (25, 11), (28.4, 17), (27, 26), (22, 30), (10, 30), (5, 26), (3.6, 17))
    p.round(pot, (16, 20), (13.4, 12), ["orange.0", "orange.1", "orange.2", "orange.3", "orange.4"], (-0.35, 0.1, 0.66, 0.95))
    p.fill((p.x >= 7) & (p.x <= 24) & (p.y >= 6) & (p.y <= 10), "orange.2")
    p.fill((p.x >= 7) & (p.x <= 24) & (p.y == 6), "orange.4")
    p.fill((p.x >= 6) & (p.x <= 25) & (p.y == 10), "orange.0")
    cloth = p.blob((7, 5), (11, 2), (20, 2), (25, 5), (27, 9.4), (22, 7.6), (16, 9), (10, 7.6), (5, 9.4))
    p.fill(cloth, "cream.3")
    p.fill(cloth & ((p.x + p.y) % 6 < 2), "red.3")
    p.fill(cloth & (p.y > 6), "cream.2")
    p.fill(p.polygon((9, 9), (12, 9), (12, 15), (10.5, 17), (9, 15)) | p.polygon((15, 9), (20, 9), (20, 19), (17.5, 22), (15, 19)),
           "gold.3")
    p.dots("gold.4", "10,10 10,11 16,10 16,11 16,12 16,13")
    return p.outline()


def capsules():
    strip = Picture(32, 8)
    for i, shade in enumerate(("green", "rose", "water", "gold")):
        one = Picture(8, 8)
        shell = one.ellipse(3.5, 3.5, 3.2, 3.2)
        one.round(shell, (3.5, 3.5), (3.4, 3.4), [f"{shade}.1", f"{shade}.2", f"{shade}.3", f"{shade}.4"], (-0.2, 0.3, 0.9))
        one.fill(shell & (one.y >= 4), "cream.3")
        one.fill(shell & (one.y >= 5) & (one.x > 3), "cream.2")
        strip.stamp(one.outline(), i * 8, 0)
    return strip


def gacha_machine():
    """A glass dome over a red base; the handle is a sprite of its own around (24, 14) from below."""
    p = Picture(48, 48)
    dither = (p.x + p.y) % 2 == 0

    def rounded(shape, *edges):
        """Red that turns from the light at the left into the shade, with a dithered column at every edge."""
        p.fill(shape, "red.4")
        for edge, shade in zip(edges, ("red.3", "red.2", "red.1", "red.0")):
            p.fill(shape & ((p.x > edge) | (p.x == edge) & dither), shade)

    for left in (8, 33):
        foot = (p.x >= left) & (p.x <= left + 6) & (p.y >= 45) & (p.y <= 46)
        p.fill(foot, "steel.1").fill(foot & (p.x < left + 3), "steel.2").fill(foot & (p.y == 46), "steel.0")
    base = p.polygon((9, 26), (39, 26), (42, 43), (6, 43))
    rounded(base, 9, 13, 32, 38)
    p.fill(base & (p.y == 28), "red.1")
    ledge = (p.x >= 5) & (p.x <= 42) & (p.y >= 42) & (p.y <= 44)
    rounded(ledge, 7, 16, 30, 39)
    p.fill(ledge & (p.y == 42) & (p.x < 39), "red.3").fill(ledge & (p.y == 44), "red.0")
    belt = (p.x >= 6) & (p.x <= 41) & (p.y >= 25) & (p.y <= 27)
    p.fill(belt, "gold.2").fill(belt & (p.y == 25), "gold.4").fill(belt & (p.y == 27) | belt & (p.x > 38), "gold.1")
    p.dots("gold.0", "10,26 17,26 24,26 31,26 38,26").dots("cream.4", "9,25 16,25 23,25 30,25")
    plate = p.ellipse(23.5, 33.5, 7.4, 5.4)
    p.fill(p.ellipse(24, 34.4, 7.8, 5.6) & base, "red.1")
    p.fill(plate, "gold.1")
    p.fill(p.ellipse(23.2, 33.1, 6.6, 4.6), "gold.3")
    p.fill(p.ellipse(23.5, 33.6, 5.4, 3.6), "gold.2")
    # The tickets' slot, and a heart like the pot's.
    p.fill((p.x >= 10) & (p.x <= 15) & (p.y >= 31) & (p.y <= 34), "red.1")
    p.rows("""
444443
4iiii2
4iiii2
322221
""", {str(shade): f"gold.{shade}" for shade in range(5)} | {"i": "ink"}, 9, 30)
    p.rows("""
.ww.ww
wwwwwc
wwwwwc
.wwwc.
..wc..
""", {"w": "cream.4", "c": "cream.2"}, 34, 37)
    # The chute: dark above, where its flap hangs.
    chute = (p.x >= 17) & (p.x <= 30) & (p.y >= 39) & (p.y <= 43)
    p.fill(chute, "gold.1").fill(chute & (p.y == 39), "gold.3")
    p.fill(chute & (p.x > 17) & (p.x < 30) & (p.y > 39), "ink")
    p.fill(chute & (p.x > 18) & (p.x < 29) & (p.y > 41), "steel.0").fill(chute & (p.x > 19) & (p.x < 28) & (p.y == 43), "steel.1")
    cap = p.ellipse(23.5, 8, 13, 5) & (p.y <= 7)
    rounded(cap, 15, 19, 28, 33)
    p.fill(cap & (p.y == 7), "red.1")
    p.fill(p.ellipse(23.5, 2.4, 2.6, 1.8), "gold.3").dots("gold.4", "22-23,1").dots("gold.1", "24-26,3")
    # Only the frame of the dome: the capsules and the wall behind them are seen through it.
    dome = (abs(p.x - 23.5) / 18.6) ** 4 + (abs(p.y - 17.5) / 11.5) ** 4 <= 1
    dome &= (p.y >= 8) & (p.y <= 24)
    glass = dome & ((abs(p.x - 23.5) / 17.4) ** 4 + (abs(p.y - 17.5) / 11) ** 4 <= 1)
    p.fill(dome, "water.0").fill(dome & ~glass, "water.3").fill(dome & ~glass & (p.x > 35), "water.2")
    p.outline()
    p.clear(glass & (p.x >= 8) & (p.x <= 39) & (p.y >= 9))
    p.dots("water.4", "9,13 9,14 9,15 9,16 9,17 10,11 10,12 11,10 12,10 12,13 12,14 12,15")
    return p


HANDLE = """
..oooooooooooo..
.olllllllllllmo.
olhhhmmoommmmmdo
ohmmmmmoommmmddo
.omdddddddddddo.
..oooooooooooo..
"""


def pot_front():
    """The plain pot of a screen without the hamster: the jam rises behind its window."""
    p = Picture(47, 36)
    p.fill((p.x >= 1) & (p.x <= 45) & (p.y >= 10) & (p.y <= 18), "water.1")
    p.fill((p.x >= 3) & (p.x <= 43) & (p.y >= 12) & (p.y <= 16), "cocoa.1")
    body = p.blob((5, 2), (42, 2), (42, 20), (40, 30), (34, 34.4), (13, 34.4), (7, 30), (5, 20))
    p.round(body, (23, 16), (27, 24), ["water.0", "water.1", "water.2", "water.3"], (-0.1, 0.35, 0.9))
    p.fill((p.x >= 9) & (p.x <= 39) & (p.y >= 3) & (p.y <= 29), "cocoa.1")
    p.fill((p.x >= 9) & (p.x <= 39) & (p.y == 3), "cocoa.0")
    p.fill((p.x >= 4) & (p.x <= 43) & (p.y >= 1) & (p.y <= 2), "water.4")
    return p.outline()


def pot_fill():
    p = Picture(31, 27, "jam.1")
    p.fill(p.y < 2, "rose.3")
    for x, y in ((3, 6), (17, 9), (8, 14), (22, 17), (4, 22), (16, 24)):
        p.dots("jam.0", f"{x}-{x + 5},{y} {x + 2}-{x + 7},{y + 1}")
    return p


def pot_plate():
    """A folded cloth."""
    p = Picture(41, 40, "cream.3")
    stripes = ((p.x % 8 < 4).astype(int) + (p.y % 8 < 4))
    p.fill(stripes == 1, "red.3")
    p.fill(stripes == 2, "red.2")
    p.fill((p.x == 0) | (p.y == 0) | (p.x == 40) | (p.y == 39), "ink")
    return cut(p, 2).dots("ink", "1,1 39,1 1,38 39,38")


def garden_soil():
    """A crate of earth, 79 x 106; the earth begins 5 texels from the sides, 8 from top and bottom."""
    p = Picture(79, 106, "brown.2")
    p.fill((p.x < 4) & (p.x > 0) | (p.y < 3), "brown.3")
    for y in range(12, 106, 19):
        p.fill(((p.x < 5) | (p.x > 73)) & (p.y == y), "brown.0")
    p.fill((p.y < 8) & ((p.x == 26) | (p.x == 53)) | (p.y > 97) & ((p.x == 26) | (p.x == 53)), "brown.0")
    p.fill((p.x == 0) | (p.y == 0) | (p.x == 78) | (p.y == 105), "ink")
    earth = (p.x >= 5) & (p.x <= 73) & (p.y >= 8) & (p.y <= 97)
    p.fill(earth, "brown.1")
    for row in range(9, 98, 9):
        for x in range(5, 74):
            wave = (0, 0, 1, 1, 1, 0, 0, -1, -1, -1)[(x + row) // 3 % 10]
            if 8 <= row + wave < 97:
                p.dots("brown.0", f"{x},{row + wave}")
                if (x + row) % 7 > 2 and row + wave + 1 <= 97:
                    p.dots("brown.2", f"{x},{row + wave + 1}")
    p.fill(earth & ((p.x == 5) | (p.y == 8)), "ink")
    return p


def garden_plank():
    p = Picture(79, 4, "brown.3")
    p.fill(p.y == 0, "brown.4")
    p.fill((p.y == 3) | (p.x == 0) | (p.x == 78), "ink")
    p.fill((p.x % 27 == 26) & (p.y < 3), "brown.1")
    return p


IRON = {"o": "ink", "w": "steel.4", "h": "steel.2", "b": "steel.1", "r": "steel.0", "d": "red.1"}


def make():
    panel().save("Skin/panel", border=[7, 7, 7, 7])
    panel_inset().save("Skin/panelInset", border=[3, 3, 3, 3])
    heading().save("Skin/heading", border=[4, 4, 4, 4])
    button("gold.4", "gold.4", "gold.3", "gold.2", "gold.1").save("Skin/buttonOn", border=[4, 6, 4, 4])
    button("cream.4", "cream.3", "cream.2", "cream.1", "cream.0").save("Skin/buttonOff", border=[4, 6, 4, 4])
    coin().save("Skin/coin")
    pot_front().save("Skin/pot")
    pot_fill().save("Skin/potFill")
    pot_plate().save("Skin/potPlate")
    gacha_machine().save("Skin/gachaMachine")
    Picture(16, 6).rows(HANDLE, BRASS).save("Skin/gachaHandle")
    capsules().save("Skin/gachaCapsuleSheet")
    ticket().save("Skin/gachaTicket")
    honey_jar().save("Skin/honeyJar", ppu=36)
    Picture(12, 9).rows(MINE, IRON).save("Skin/mine", ppu=36, pivot=[0.5, 3.5 / 9])
    Picture(2, 1, "red.3").save("Skin/mineLight", ppu=36)
    garden_soil().save("Skin/gardenSoil")
    garden_plank().save("Skin/gardenPlankTop")
