"""Rind and flesh of each fruit: 48 x 48, without a seam, four colours each.

The field shows them texel by texel under many surfaces, so a texture is one dominant colour
with clear marks of a darker and a lighter one; the fourth is for seeds, tips and glints.
"""

import random

import numpy

from pixels import Picture, colour

SIZE = 48


class Tile(Picture):
    def __init__(self, base):
        super().__init__(SIZE, SIZE, base)

    def dot(self, x, y, name):
        self.rgb[int(y) % SIZE, int(x) % SIZE] = colour(name)

    def motif(self, text, key, x, y):
        """Rows of letters that go on at the opposite edge."""
        for row, letters in enumerate(text.strip("\n").split("\n")):
            for column, letter in enumerate(letters):
                if letter not in " .":
                    self.dot(x + column, y + row, key[letter])

    def stroke(self, x, y, length, lean, name):
        """A falling stroke that leans to the side by one texel every `lean` rows."""
        for step in range(length):
            self.dot(x + (step // lean if lean > 0 else -(step // -lean) if lean else 0), y + step, name)


def places(across, down, stray=0, seed=1):
    """Staggered places over the tile, each led astray a little."""
    chance = random.Random(seed)
    for row in range(SIZE // down):
        for column in range(SIZE // across):
            yield (column * across + row % 2 * across // 2 + chance.randint(-stray, stray),
                   row * down + chance.randint(-stray, stray))


def balls(base, shades, across, down, radius, steps):
    """Round bodies packed side by side over a dark ground."""
    tile = Tile(base)
    tall = radius * 1.06
    for x, y in places(across, down):
        for dy in range(-int(tall) - 1, int(tall) + 2):
            for dx in range(-int(radius) - 1, int(radius) + 2):
                u, v = (dx + 0.5) / radius, (dy + 0.5) / tall
                if u * u + v * v <= 1:
                    light = -0.5 * u - 0.6 * v + 0.62 * (1 - u * u - v * v) ** 0.5
                    tile.dot(x + dx, y + dy, shades[int(numpy.digitize(light, steps))])
    return tile


def marks(base, text, key, across, down, stray=0, seed=1):
    tile = Tile(base)
    for x, y in places(across, down, stray, seed):
        tile.motif(text, key, x, y)
    return tile


def fibres(base, strokes, seed=1):
    """Strokes of (colour, how many, shortest, longest, lean)."""
    tile = Tile(base)
    chance = random.Random(seed)
    for name, count, shortest, longest, lean in strokes:
        for i in range(count):
            # A golden step spreads the strokes evenly without a visible grid.
            x = int(i * 0.618034 * SIZE) + chance.randint(-1, 1)
            tile.stroke(x, int(i * SIZE / count) + chance.randint(-2, 2), chance.randint(shortest, longest), lean, name)
    return tile


def strawberry_rind():
    return marks("red.2", """
.ddd.
dsssl
dsssl
dsssl
.dsl.
..l..
""", {"d": "red.1", "s": "gold.3", "l": "red.3"}, 16, 12, 1)


def strawberry_flesh():
    tile = fibres("rose.3", [("red.3", 20, 4, 8, 3), ("rose.4", 26, 4, 9, 3)], 3)
    for x, y in places(24, 16, 2, 5):
        tile.motif("c.\nc.\ncc\n.c\n.c", {"c": "cream.3"}, x, y)
    return tile


def grape_rind():
    return balls("grape.0", ["grape.1", "grape.2", "grape.3"], 16, 12, 7.4, (0.12, 0.85))


def grape_flesh():
    tile = fibres("grape.3", [("grape.2", 12, 4, 8, 4), ("grape.4", 24, 3, 8, 4)], 7)
    for x, y in places(24, 24, 2, 4):
        tile.motif(".b.\nbbb\nbbb\n.b.", {"b": "brown.1"}, x, y)
    return tile


def orange_rind():
    tile = marks("orange.2", "dd.\nddl\n.l.", {"d": "orange.1", "l": "orange.3"}, 8, 6, 1, 2)
    for x, y in places(24, 16, 3, 8):
        tile.dot(x + 4, y + 3, "orange.4")
        tile.dot(x + 5, y + 3, "orange.4")
    return tile


def orange_flesh():
    return marks("orange.2", """
..ll..
.lgll.
llglll
llgllo
.lllo.
.lllo.
..lo..
..l...
""", {"l": "orange.3", "g": "orange.4", "o": "orange.1"}, 8, 8, 0)


def kiwi_rind():
    return fibres("brown.3", [("brown.2", 60, 3, 5, 2), ("brown.1", 16, 2, 4, 2), ("brown.4", 44, 2, 4, 2)], 2)


def kiwi_flesh():
    tile = fibres("green.3", [("green.2", 18, 5, 10, 0), ("green.4", 26, 5, 12, 0)], 4)
    for x, y in places(12, 12, 1, 3):
        tile.motif(".i\nii\nii\ni.", {"i": "ink"}, x, y)
    return tile


def pomegranate_rind():
    tile = fibres("red.1", [("red.0", 22, 3, 7, 5), ("red.2", 34, 5, 12, 5)], 6)
    for x, y in places(16, 16, 3, 2):
        tile.dot(x, y, "red.3")
        tile.dot(x, y + 1, "red.3")
    return tile


def pomegranate_flesh():
    return balls("red.0", ["rose.1", "rose.2", "rose.4"], 12, 8, 5.6, (0.1, 0.93))


def apple_rind():
    tile = fibres("green.3", [("green.2", 16, 5, 12, 6), ("green.4", 22, 6, 14, 6)], 5)
    for x, y in places(16, 12, 2, 7):
        tile.dot(x, y, "cream.4")
    return tile


def apple_flesh():
    tile = fibres("cream.3", [("cream.2", 22, 2, 5, 3), ("cream.4", 30, 3, 6, 3)], 8)
    for x, y in places(24, 16, 3, 1):
        tile.motif("g.\n.g", {"g": "green.4"}, x, y)
    return tile


def watermelon_rind():
    """Dark stripes with torn edges."""
    tile = Tile("green.2")
    wave = [0, 1, 1, 2, 1, 2, 3, 2, 2, 1, 0, 1, 0, -1, -1, -2, -1, -2, -3, -2, -2, -1, -1, 0]
    for y in range(SIZE):
        for stripe in (0, 24):
            shift = stripe + wave[(y + stripe // 3) % 24]
            left, right = 5 + (y * 5 % 3 > 0), 14 - (y * 7 % 4 == 0)
            for x in range(left, right):
                tile.dot(shift + x, y, "green.1")
            if y % 6 < 3:
                tile.dot(shift + 9, y, "green.0")
                tile.dot(shift + 10, y, "green.0")
            if y % 8 < 5:
                tile.dot(shift + 20, y, "green.3")
                tile.dot(shift + 21, y, "green.3")
    return tile


def watermelon_flesh():
    tile = fibres("red.2", [("red.1", 14, 2, 5, 3), ("red.3", 36, 2, 6, 3)], 9)
    for x, y in places(16, 12, 2, 6):
        tile.motif(".i.\niii\niii\n.i.", {"i": "ink"}, x, y)
    return tile


def pineapple_rind():
    """Diamond scales, each with its thorn."""
    tile = Tile("gold.2")
    for y in range(SIZE):
        for x in range(SIZE):
            falling, rising = (x + y) % 16, (x - y) % 16
            if falling in (0, 1) or rising in (0, 15):
                tile.dot(x, y, "gold.1")
            elif falling in (2, 3) or rising in (1, 2) and falling < 12:
                tile.dot(x, y, "gold.3")
    for x, y in [(x, y) for y in range(0, SIZE, 8) for x in range(y % 16, SIZE, 16)]:
        tile.motif("b.\nbb\nbb", {"b": "gold.0"}, x + 8, y)
    return tile


def pineapple_flesh():
    tile = fibres("gold.3", [("gold.2", 26, 4, 9, 0), ("gold.4", 40, 5, 12, 0)], 3)
    for x, y in places(24, 12, 3, 9):
        tile.motif("c\nc\nc", {"c": "cream.4"}, x, y)
    return tile


def banana_rind():
    tile = Tile("gold.3")
    for x, name in ((0, "gold.2"), (1, "gold.2"), (3, "gold.4"), (4, "gold.4"), (24, "gold.2"), (26, "gold.4"), (27, "gold.4")):
        for y in range(SIZE):
            tile.dot(x + (y // 12 % 2), y, name)
    for i, (x, y) in enumerate(places(16, 12, 3, 12)):
        tile.motif(("b\nb", "bb\n.b", "b")[i % 3], {"b": "brown.3"}, x + 8, y)
    return tile


def banana_flesh():
    tile = fibres("cream.3", [("cream.2", 24, 4, 9, 0), ("cream.4", 30, 4, 10, 0)], 5)
    for x, y in places(16, 16, 2, 2):
        tile.motif("b.b\n...\n.b.", {"b": "brown.3"}, x, y)
    return tile


def coconut_rind():
    return fibres("brown.2", [("brown.1", 54, 6, 14, 7), ("brown.3", 40, 5, 12, 7), ("brown.0", 20, 4, 9, 7)], 11)


def coconut_flesh():
    return fibres("cream.4", [("cream.3", 40, 3, 9, 5), ("cream.2", 14, 2, 6, 5), ("cream.1", 5, 2, 3, 5)], 12)


def dragonfruit_rind():
    """Scales that overlap downward, with green tips."""
    tile = Tile("rose.2")
    for x, y in places(24, 16):
        tile.motif("""
d.......................d
dl.....................ld
.dl...................ld.
.dl...................ld.
..dl.................ld..
..dl.................ld..
...dl...............ld...
....dl.............ld....
.....dl...........ld.....
......ddl.......ldd......
........dgl...lgd........
.........dgg.ggd.........
..........dgggd..........
..........dgggd..........
...........dgd...........
...........dgd...........
............d............
""", {"d": "rose.1", "l": "rose.3", "g": "green.3"}, x, y)
    return tile


def dragonfruit_flesh():
    tile = fibres("cream.4", [("cream.2", 16, 2, 5, 3), ("rose.4", 14, 2, 5, 3)], 13)
    for i, (x, y) in enumerate(places(8, 8, 2, 14)):
        tile.motif(("i\ni", "ii", "i\ni")[i % 3], {"i": "ink"}, x, y)
    return tile


def durian_rind():
    """Thorns seen from above: four sides, lit from the upper left."""
    tile = Tile("olive.2")
    for x, y in places(12, 8):
        tile.motif("""
.....l.....
....lld....
...lllod...
..lllwood..
.lllwwoodd.
.ollooooddd
..oooooddd.
...ooodddk.
....odddk..
.....dkk...
""", {"l": "olive.3", "o": "olive.2", "d": "olive.1", "w": "olive.4", "k": "olive.1"}, x, y)
    return tile


def durian_flesh():
    tile = fibres("gold.4", [("gold.3", 24, 5, 12, 4), ("cream.4", 24, 4, 10, 4), ("gold.2", 8, 3, 6, 4)], 15)
    return tile


FRUIT = ("strawberry grape orange kiwi pomegranate apple watermelon pineapple banana coconut dragonfruit durian").split()

def make():
    for fruit in FRUIT:
        for side in ("rind", "flesh"):
            tile = globals()[f"{fruit}_{side}"]()
            if len({tuple(pixel) for pixel in tile.rgb.reshape(-1, 3)}) != 4:
                print(f"{fruit}_{side} doesn't have four colours")
            tile.save(f"Art/Fruit/{fruit}_{side}")
