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

    def grain(self, x, y, length, lean, name):
        """A falling grain, two texels thick in its middle; it leans by one texel every `lean` rows."""
        for step in range(length):
            shift = int(step / lean) if lean else 0
            self.dot(x + shift, y + step, name)
            if 0 < step < length - 1:
                self.dot(x + shift + 1, y + step, name)


def places(across, down, stray=0, seed=1):
    """Staggered places over the tile, each led astray a little."""
    chance = random.Random(seed)
    for row in range(SIZE // down):
        for column in range(SIZE // across):
            yield (column * across + row % 2 * across // 2 + chance.randint(-stray, stray),
                   row * down + chance.randint(-stray, stray))


def balls(gap, shades, across, down, radius, steps):
    """Round bodies side by side, each over the dark gap around it."""
    tile = Tile(gap)
    for x, y in places(across, down):
        for dy in range(-int(radius) - 2, int(radius) + 3):
            for dx in range(-int(radius) - 2, int(radius) + 3):
                u, v = (dx + 0.5) / radius, (dy + 0.5) / radius
                far = u * u + v * v
                if far <= 1:
                    light = -0.5 * u - 0.6 * v + 0.62 * (1 - far) ** 0.5
                    tile.dot(x + dx, y + dy, shades[int(numpy.digitize(light, steps))])
                elif far <= (1 + 0.9 / radius) ** 2:
                    tile.dot(x + dx, y + dy, gap)
    return tile


def marks(base, text, key, across, down, stray=0, seed=1):
    tile = Tile(base)
    for x, y in places(across, down, stray, seed):
        tile.motif(text, key, x, y)
    return tile


def fibres(base, light, dark, across, down, shortest, longest, lean, seed=1):
    """Grains of light, every one with a shorter grain of shade at its side."""
    tile = Tile(base)
    chance = random.Random(seed)
    for x, y in places(across, down, down // 4, seed):
        length = chance.randint(shortest, longest)
        tile.grain(x + 3, y + 2, max(length - 3, 2), lean, dark)
        tile.grain(x, y, length, lean, light)
    return tile


def sown(tile, texts, key, across, down, stray, seed):
    """Strews small motifs over a tile, each kind in turn."""
    for i, (x, y) in enumerate(places(across, down, stray, seed)):
        tile.motif(texts[i % len(texts)], key, x, y)
    return tile


def freckles(base, light, dark, glint, seed):
    """A smooth skin with light spots of one to four texels, some with a little shade."""
    tile = Tile(base)
    chance = random.Random(seed)
    spots = ("l", "ll", "l\nl", "ll\nld", "gl\nll\n.d", "l", ".l\nld")
    taken = []
    while len(taken) < 20:
        x, y = chance.randrange(SIZE), chance.randrange(SIZE)
        if all(min(abs(x - u), SIZE - abs(x - u)) + min(abs(y - v), SIZE - abs(y - v)) > 8 for u, v in taken):
            tile.motif(spots[len(taken) % len(spots)], {"l": light, "d": dark, "g": glint}, x, y)
            taken.append((x, y))
    return tile


def strawberry_rind():
    """Golden drops in dimples."""
    return marks("red.2", """
..ddd..
.dsssl.
.dsssl.
.dsssl.
.dsssl.
..dsl..
...l...
""", {"d": "red.1", "s": "gold.3", "l": "red.3"}, 24, 12)


def strawberry_flesh():
    tile = fibres("rose.3", "rose.4", "red.3", 12, 12, 6, 9, 3, 3)
    return sown(tile, ("cc\ncc",), {"c": "cream.3"}, 24, 24, 2, 5)


def grape_rind():
    return balls("grape.0", ["grape.1", "grape.2", "grape.3"], 16, 12, 7.2, (0.0, 0.82))


def grape_flesh():
    tile = fibres("grape.3", "grape.4", "grape.2", 16, 12, 5, 8, 4, 7)
    return sown(tile, (".b.\nbbb\nbbb\nbbb\n.b.",), {"b": "grape.0"}, 24, 16, 2, 4)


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
    tile = fibres("brown.3", "brown.4", "brown.2", 8, 8, 4, 5, 2, 2)
    return sown(tile, ("d.\n.d", "d\nd"), {"d": "brown.1"}, 12, 12, 3, 5)


def kiwi_flesh():
    tile = fibres("green.3", "green.4", "green.2", 12, 16, 8, 12, 0, 4)
    return sown(tile, (".i\nii\nii\ni.", "i.\nii\nii\n.i"), {"i": "ink"}, 12, 12, 1, 3)


def pomegranate_rind():
    return freckles("red.1", "red.2", "red.0", "red.3", 6)


def pomegranate_flesh():
    return balls("red.0", ["rose.1", "rose.2", "rose.4"], 12, 8, 5.0, (0.0, 0.9))


def apple_rind():
    return freckles("green.3", "green.4", "green.2", "cream.4", 5)


def apple_flesh():
    tile = fibres("cream.3", "cream.4", "cream.2", 12, 12, 4, 7, 3, 8)
    return sown(tile, ("gg\n.g",), {"g": "green.4"}, 24, 16, 3, 1)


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
    tile = fibres("red.2", "red.3", "red.1", 12, 12, 4, 6, 3, 9)
    return sown(tile, (".i.\niii\niii\n.i.",), {"i": "ink"}, 16, 12, 2, 6)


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
    tile = fibres("gold.3", "gold.4", "gold.2", 8, 16, 8, 12, 0, 3)
    return sown(tile, ("c\nc\nc",), {"c": "cream.4"}, 16, 16, 3, 9)


def banana_rind():
    tile = Tile("gold.3")
    for x, name in ((0, "gold.2"), (1, "gold.2"), (3, "gold.4"), (4, "gold.4"), (24, "gold.2"), (26, "gold.4"), (27, "gold.4")):
        for y in range(SIZE):
            tile.dot(x + (y // 12 % 2), y, name)
    for i, (x, y) in enumerate(places(16, 12, 3, 12)):
        tile.motif(("b\nb", "bb\n.b", "b")[i % 3], {"b": "brown.3"}, x + 8, y)
    return tile


def banana_flesh():
    tile = fibres("cream.3", "cream.4", "cream.2", 12, 16, 6, 10, 0, 5)
    return sown(tile, ("b.b\n...\n.b.", ".b.\n...\nb.b"), {"b": "brown.3"}, 16, 16, 2, 2)


def coconut_rind():
    tile = fibres("brown.2", "brown.3", "brown.1", 8, 12, 7, 11, 7, 11)
    return sown(tile, ("d\nd\nd\nd", "d\nd\nd"), {"d": "brown.0"}, 12, 12, 3, 4)


def coconut_flesh():
    tile = fibres("cream.4", "cream.3", "cream.2", 12, 12, 4, 7, 5, 12)
    return sown(tile, ("d\nd",), {"d": "cream.1"}, 24, 24, 3, 4)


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
    tile = fibres("cream.4", "cream.2", "rose.4", 16, 12, 3, 5, 3, 13)
    return sown(tile, ("i\ni", "ii", "i\ni", "i"), {"i": "ink"}, 8, 8, 2, 14)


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
    tile = fibres("gold.4", "cream.4", "gold.3", 12, 16, 8, 12, 4, 15)
    return sown(tile, ("d.\nd.\ndd\n.d",), {"d": "gold.2"}, 24, 24, 3, 4)


FRUIT = ("strawberry grape orange kiwi pomegranate apple watermelon pineapple banana coconut dragonfruit durian").split()

def make():
    for fruit in FRUIT:
        for side in ("rind", "flesh"):
            tile = globals()[f"{fruit}_{side}"]()
            if len({tuple(pixel) for pixel in tile.rgb.reshape(-1, 3)}) != 4:
                print(f"{fruit}_{side} doesn't have four colours")
            tile.save(f"Art/Fruit/{fruit}_{side}")
