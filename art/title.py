"""The name of the game, its icon, the jars, and the hamster that surfs on the title's waves."""

import numpy

import fruit
from cutlery import METAL, outlined
from hamster import CELL, cell, figure
from pixels import Picture, sheet

LETTERS = {
    "M": "##.....## ###...### ####.#### ######### ##.###.## ##..#..## ##.....## ##.....## ##.....## ##.....##",
    "A": "..####.. .######. ###..### ##....## ##....## ######## ######## ##....## ##....## ##....##",
    "R": "######.. #######. ##...### ##....## ##...### #######. ######.. ##.###.. ##..###. ##...###",
    "W": "##.....## ##.....## ##.....## ##.....## ##..#..## ##.###.## ######### ####.#### ###...### ##.....##",
    "V": "##....## ##....## ##....## ###..### .##..##. .##..##. .######. ..####.. ..####.. ...##...",
    "N": "##....## ###...## ####..## #####.## ##.##### ##..#### ##...### ##....## ##....## ##....##",
    "E": "####### ####### ##..... ##..... ######. ######. ##..... ##..... ####### #######",
}

# How far the jam has run down, column by column.
DRIPS = (8, 9, 9, 8, 8, 10, 13, 15, 16, 15, 11, 9, 8, 7, 7, 8, 11, 12, 11, 9, 8, 8, 9, 12, 17, 20, 21, 20, 16, 10, 8, 8, 9, 10, 9, 8)


def tripled(rows):
    """A letter at three times its size, with its stairs smoothed."""
    small = numpy.pad(numpy.array([[spot == "#" for spot in row] for row in rows]), 1)
    large = small.repeat(3, 0).repeat(3, 1)
    for y in range(1, small.shape[0] - 1):
        for x in range(1, small.shape[1] - 1):
            (a, b, c), (d, e, f), (g, h, i) = small[y - 1:y + 2, x - 1:x + 2]
            if b == h or d == f:
                continue
            cell = large[3 * y:3 * y + 3, 3 * x:3 * x + 3]
            cell[0] = [d if d == b else e, b if (d == b and e != c) or (b == f and e != a) else e, f if b == f else e]
            cell[1, 0] = d if (d == b and e != g) or (d == h and e != a) else e
            cell[1, 2] = f if (b == f and e != i) or (h == f and e != c) else e
            cell[2] = [d if d == h else e, h if (d == h and e != i) or (h == f and e != g) else e, f if h == f else e]
    return large[3:-3, 3:-3]


def letter(sign, start):
    """A piece of sponge cake under jam."""
    depth = 5
    shape = tripled(LETTERS[sign].split())
    tall, wide = shape.shape
    p = Picture(wide + 4, tall + depth + 4)
    face = numpy.zeros_like(p.solid)
    face[2:2 + tall, 2:2 + wide] = shape

    def moved(where, down, right=0):
        there = numpy.zeros_like(where)
        height, width = where.shape
        there[max(down, 0):height + min(down, 0), max(right, 0):width + min(right, 0)] = \
            where[max(-down, 0):height + min(-down, 0), max(-right, 0):width + min(-right, 0)]
        return there

    side = face.copy()
    for step in range(1, depth + 1):
        side |= moved(face, step)
    p.fill(side, "brown.2")
    p.fill(side & ~moved(side, -2), "brown.1")
    p.fill(side & ~face & ~moved(side, -2) & ((p.x + start) % 6 < 2), "brown.0")
    p.fill(face, "cream.3")
    p.fill(face & ~moved(face, -2), "cream.1")
    p.fill(face & ~moved(face, 0, -1), "cream.2")
    # Crumbs.
    p.fill(face & ((p.x * 7 + p.y * 13 + start) % 37 < 1), "cream.2")

    drips = numpy.array([DRIPS[(start + x) % len(DRIPS)] for x in range(p.width)])
    jam = face & (p.y < drips[None, :] + 2)
    # A drop below a hole in the letter is none.
    drop = jam & ~moved(jam, 1) & ~moved(jam, -2)
    jam &= ~(drop | moved(drop, 1))
    p.fill(face & (p.y == drips[None, :] + 2) & moved(jam, 1), "cream.1")
    p.fill(jam, "red.2")
    p.fill(jam & ~moved(jam, -1), "red.1")
    p.fill(jam & ~moved(jam, 0, -1), "red.1")
    p.fill(jam & ~moved(jam, 1), "red.3")
    shine = jam & moved(jam, 2) & ~moved(jam, 4) & moved(jam, 0, 2) & moved(jam, 0, -2)
    p.fill(shine & ((p.x + start) % 11 < 5), "red.4")
    p.fill(jam & moved(jam, 0, 1) & ~moved(jam, 0, 2) & (p.y > 8) & (p.y < drips[None, :] - 1), "red.3")
    return p.outline()


def large_orange():
    """The fruit in the name, with a fork in it."""
    p = Picture(40, 52)
    centre, radius = (17.5, 34.0), (15.8, 15.0)
    p.round(p.ellipse(*centre, *radius), centre, radius, [f"orange.{shade}" for shade in range(5)], (-0.32, 0.16, 0.74, 0.955))
    p.dots("orange.1", "13,41 20,44 24,36 11,34 18,35 26,41 16,46 8,39 19,28 25,30 13,29 9,33")
    p.dots("orange.0", "25,44 29,36 22,47")
    p.dots("orange.4", "10,27 11,26 12,26 9,29")
    green = p.blob((16, 20), (9, 13), (1, 13), (4, 19), (10, 22))
    p.fill(green, "green.3")
    p.fill(green & (p.y - p.x * 0.5 > 13), "green.2")
    p.fill(p.line(5, 15, 15, 20, 1), "green.1")
    p.dots("green.0", "15-17,20 16,19 16,18")
    p.outline()
    # A fork whose tips are in the fruit.
    fork = outlined(LARGE_FORK, METAL).part(0, 0, 10, 22)
    p.stamp(fork, 18, 0)
    p.dots("orange.0", "18-27,22")
    p.dots("orange.1", "19-26,23")
    return p


LARGE_FORK = """
..4433..
..4432..
..4432..
...43...
...43...
...43...
...43...
..4432..
.444332.
44433322
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
43.43.32
"""


def lettering(shown=("MARROW", "O", "VANE")):
    """Two lines that lean on each other, with the fruit for the O. Parts can be left out."""
    p = Picture(240, 130)
    for word, left, top, sway in (("MARROW", 12, 22, (2, 1, 0, 0, 0, 2)), ("VANE", 52, 56, (0, 1, 1, 0))):
        x = left
        for sign, down in zip(word, sway):
            if sign == "O":
                if "O" in shown:
                    p.stamp(large_orange(), x - 1, top + down - 17)
                x += 34
            else:
                one = letter(sign, x)
                if word in shown:
                    p.stamp(one, x, top + down)
                x += one.width - 2
    return p


def name():
    return lettering().trimmed()


# How far the glaze has run over the edge of a biscuit, column by column.
RUNS = (0, 0, 1, 1, 0, 0, 0, 1, 2, 2, 1, 0, 0, 0, 0, 1, 1, 1, 0, 0, 0, 2, 3, 2, 0, 0, 0, 0, 1, 1)


def biscuit(glaze, width=60, height=22):
    """A glazed biscuit to write on: a button of the title."""
    p = Picture(width, height)

    def slab(top, bottom, inset=0):
        left, right = 1 + inset, width - 2 - inset
        whole = (p.x >= left) & (p.x <= right) & (p.y >= top) & (p.y <= bottom)
        for x, y in ((0, 0), (1, 0), (0, 1)):
            for column in (left + x, right - x):
                whole[top + y, column] = whole[bottom - y, column] = False
        return whole

    body = slab(1, height - 2)
    p.fill(body, "cream.2")
    p.fill(body & (p.y >= height - 4), "cream.1")
    p.fill(body & (p.y == height - 2), "cream.0")
    p.fill(body & (p.y == height - 4) & (p.x % 5 < 2), "cream.0")
    runs = numpy.array([RUNS[x % len(RUNS)] for x in range(width)])
    edge = height - 7 + runs[None, :]
    top = slab(1, height - 3) & (p.y <= edge)
    dark, middle, light, shine = (f"{glaze}.{shade}" for shade in range(4)) if glaze == "cocoa" else (f"{glaze}.{shade}" for shade in range(1, 5))
    p.fill(top, middle)
    p.fill(top & (p.y == edge), dark)
    p.fill(top & (p.y == 1), light)
    p.fill(top & (p.x == 1), light)
    p.fill(top & (p.y == 2) & ((p.x > 3) & (p.x < 12) | (p.x > 13) & (p.x < 16)), shine)
    return p.outline()


def icon():
    """The hamster on strawberry red."""
    p = Picture(32, 32, "red.2")
    for y in range(3, 32, 8):
        for x in range(3 + y // 8 % 2 * 4, 32, 8):
            p.dots("gold.3", f"{x},{y} {x},{y + 1}").dots("red.1", f"{x},{y + 2}")
    p.stamp(figure(), 2, 3)
    for x, y in ((0, 0), (1, 0), (0, 1)):
        p.solid[[y, y, 31 - y, 31 - y], [x, 31 - x, x, 31 - x]] = False
    return p


BERRY = """
.gg.
srrd
.rd.
"""


def jar(width, height, lid):
    """A jam jar with a cloth over its lid, as small as an icon."""
    p = Picture(width, height)
    right, bottom = width - 2, height - 2
    middle = (width - 1) / 2
    glass = (p.x >= 1) & (p.x <= right) & (p.y >= lid + 1) & (p.y <= bottom)
    for x, y in ((1, lid + 1), (right, lid + 1), (1, bottom), (right, bottom)):
        glass[y, x] = False
    p.fill(glass, "red.2")
    p.fill(glass & (p.x >= right - width // 9), "red.1")
    p.fill(glass & (p.y >= bottom - height // 12), "red.1")
    p.fill(glass & (p.y == lid + 1), "rose.4")
    p.fill(glass & (p.x >= 2) & (p.x < 2 + max(width // 12, 1)) & (p.y > lid + 2) & (p.y < bottom - 2), "red.4")
    label = p.ellipse(middle, (lid + bottom) / 2 + 1, width * 0.3, (bottom - lid) * 0.3)
    p.fill(label, "cream.3")
    p.rows(BERRY, {"g": "green.2", "r": "red.2", "s": "red.3", "d": "red.1"}, int(middle) - 1, int((lid + bottom) / 2))
    cloth = (p.x >= 2) & (p.x <= right - 1) & (p.y >= 1) & (p.y <= lid - 1) | (p.x >= 1) & (p.x <= right) & (p.y == lid - 1)
    p.fill(cloth, "cream.4")
    p.fill(cloth & (p.x // 2 % 2 == p.y // 2 % 2), "red.3")
    p.outline()
    return p.fill(p.solid & (p.y == lid) & (p.x > 0) & (p.x <= right), "ink")


def large_jar():
    """One jar of the rain of jars that fills the screen: seen close, on the field's own grid."""
    p = Picture(96, 116)
    p.fill(p.blob((9, 38), (48, 34), (87, 38), (92, 50), (92, 100), (86, 112), (48, 114), (10, 112), (4, 100), (4, 50)), "rose.3")
    jam = p.blob((11, 46), (48, 44), (85, 46), (89, 54), (89, 99), (84, 109), (48, 111), (12, 109), (7, 99), (7, 54))
    p.fill(jam, "red.2")
    dither = (p.x + p.y) % 2 == 0
    for edge, shade in ((76, "red.1"), (85, "red.0")):
        p.fill(jam & ((p.x > edge + 2) | (p.x > edge) & dither), shade)
    p.fill(jam & ((p.y > 103) | (p.y > 101) & dither) & (p.x <= 86), "red.1")
    p.fill(jam & ((p.x < 15) | (p.x < 17) & dither) & (p.y < 100), "red.3")
    # Seeds, and bubbles with a glint.
    for x, y in ((21, 54), (37, 50), (63, 51), (76, 58), (15, 70), (80, 74), (14, 90), (78, 92), (24, 104), (47, 106), (66, 103)):
        p.dots("gold.3", f"{x}-{x + 1},{y} {x}-{x + 1},{y + 1} {x},{y + 2}").dots("red.0", f"{x + 1},{y + 2} {x},{y + 3}")
    for x, y, r in ((29, 57, 2.4), (72, 66, 2.4), (52, 48, 1.5), (18, 82, 1.5), (80, 84, 2.4), (35, 107, 1.5), (74, 102, 1.5)):
        p.fill(p.ellipse(x, y, r, r), "red.3")
        p.dots("rose.4", f"{int(x - r / 2)},{int(y - r / 2)}")
    # The glint of the glass.
    p.fill(p.line(11, 54, 11, 84, 3), "rose.4").fill(p.line(11, 90, 11, 94, 3), "rose.4")
    p.fill(p.line(84, 52, 84, 66, 1), "red.3")

    label = p.ellipse(47.5, 78, 27, 22)
    p.fill(p.ellipse(49, 80, 27, 22) & jam, "red.0")
    p.fill(label, "brown.3")
    p.fill(p.ellipse(47.5, 78, 25.5, 20.5), "cream.3")
    p.fill(p.ellipse(47.5, 78, 23, 18) & ~p.ellipse(47.5, 78, 22, 17), "red.3")
    p.fill(p.ellipse(47.5, 78, 25.5, 20.5) & ~p.ellipse(46, 76, 25.5, 20.5), "cream.2")
    p.stamp(fruit.strawberry(), 36, 66)

    # The cloth: checked, with folds that run to the string and fan out below it.
    top = p.blob((8, 28), (12, 10), (30, 3), (48, 2), (66, 3), (84, 10), (88, 28), (48, 32))
    hem = 41 + numpy.round(2.4 * numpy.sin(p.x / 4.2))
    skirt = (p.y >= 28) & (p.y <= hem) & (abs(p.x - 47.5) < 40 + (p.y - 28) * 0.45)
    fold = (p.x - 47.5) / (1 + abs(p.y - 28) * 0.014)
    cloth = top | skirt
    p.fill(cloth, "cream.4")
    checks = (numpy.floor(fold / 7) % 2 == 0).astype(int) + (p.y // 7 % 2 == 0)
    p.fill(cloth & (checks == 1), "red.4")
    p.fill(cloth & (checks == 2), "red.3")
    crease = cloth & (numpy.round(fold) % 13 == 5) & (p.y > 17) & (p.y < 39)
    p.fill(crease, "cream.1").fill(crease & (checks > 0), "red.1")
    shade = cloth & ((p.x > 80) | (p.x > 77) & dither | (p.y >= hem - 1))
    p.fill(shade, "cream.2").fill(shade & (checks == 1), "red.3").fill(shade & (checks == 2), "red.2")
    p.fill(p.rim(skirt) & (p.y > hem) & jam, "red.0")
    string = (p.y >= 27) & (p.y <= 30) & (abs(p.x - 47.5) < 41)
    p.fill(string, "gold.2").fill(string & (p.y == 27), "gold.4").fill(string & (p.y == 30), "gold.0").fill(string & ((p.x + p.y) % 5 == 0), "gold.1")
    for side in (-1, 1):
        bow = p.ellipse(70 + side * 6, 28 - side * 0.5, 5.5, 3.6)
        end = p.line(70, 29, 70 + side * 5, 40, 2)
        p.fill(p.rim(bow | end), "ink").fill(bow | end, "gold.3").fill(p.ellipse(70 + side * 6, 28 - side * 0.5, 2.6, 1.2), "gold.0")
    p.fill(p.ellipse(70, 28.5, 2.6, 2.6), "gold.4")
    return p.outline()


def stretch(p, x0, y0, x1, y1):
    """An arm held out."""
    arm = p.line(x0, y0, x1, y1, 3.8)
    p.fill(p.rim(arm), "ink")
    p.fill(arm, "fur.3")
    p.fill(p.ellipse(x1, y1, 1.2, 1.2), "fur.4")


def surfing(step):
    """Knees bent, arms out for balance."""
    sway = (0, 1, 1, 0, 0, -1, -1, 0)[step]
    low = (0, 0, 1, 1, 1, 1, 0, 0)[step]
    p = cell(figure(low, "small" if step in (2, 3, 4) else "closed"), 18, 18)
    for side in (-1, 1):
        x, y = 32 + side * 10, 41 + low
        stretch(p, x, y, x + side * 4, y - 3 - side * sway)
    return p


def tumbling(turn):
    """A ball of fur around (32, 32), a third of a turn further each time."""
    p = Picture(CELL, CELL)
    angle = turn * 2 * numpy.pi / 3 - 0.5
    c, s = numpy.cos(angle), numpy.sin(angle)

    def at(x, y):
        return 31.5 + c * x - s * y, 31.5 + s * x + c * y

    for side in (-1, 1):
        p.fill(p.ellipse(*at(side * 7, -11), 3.6, 3.6), "fur.2")
        p.fill(p.ellipse(*at(side * 7, -11), 1.8, 1.8), "rose.3")
        p.fill(p.ellipse(*at(side * 5, 12.4), 2.6, 2.6), "rose.3")
    ball = p.ellipse(31.5, 31.5, 11.8, 11.8)
    p.fill(p.rim(ball) & p.solid, "fur.0")
    p.round(ball, (31.5, 31.5), (12, 12), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.2, 0.4, 0.9))
    p.fill(ball & p.ellipse(*at(0, 5), 8, 7), "cream.3")
    p.fill(ball & p.ellipse(*at(0, 8.6), 7, 2.2), "red.2")
    for side in (-1, 1):
        p.fill(p.ellipse(*at(side * 4.6, -1.6), 1.5, 1.9), "ink")
    p.fill(p.ellipse(*at(0, 1.6), 1.2, 1.0), "rose.2")
    return p.outline()


def falling():
    p = cell(figure(0, "wide", eyes="shut"), 18, 18)
    for side in (-1, 1):
        stretch(p, 32 + side * 10, 40, 32 + side * 13, 35)
    return p


def hit(apart):
    """Two poses as bright as each other: they alternate fast, and it shall tremble, not flash."""
    if not apart:
        return cell(figure(0, "oh", eyes="wide"), 18, 18)
    p = cell(figure(0, "oh", eyes="shut"), 18, 18)
    for side in (-1, 1):
        stretch(p, 32 + side * 10, 40, 32 + side * 13, 37)
    return p


SIGNS = {
    "Q": ".####. ##..## ##..## ##..## ##.### .#####", "U": "##..## ##..## ##..## ##..## ##..## .####.",
    "I": "## ## ## ## ## ##", "L": "##... ##... ##... ##... ##... #####", "O": ".####. ##..## ##..## ##..## ##..## .####.",
    "R": "#####. ##..## ##..## #####. ##.##. ##..##", "Y": "##..## ##..## .####. ..##.. ..##.. ..##..",
}


def studio():
    """A quill over the studio's name; shown on black."""
    p = Picture(128, 72)
    vane = p.blob((60, 42), (56, 30), (62, 16), (76, 8), (80, 7), (79, 14), (74, 26), (66, 36))
    p.fill(vane, "cream.3")
    p.fill(vane & (p.x + p.y * 0.55 > 85), "cream.2")
    p.fill(p.line(78, 9, 57, 47, 1.6), "cream.1")
    for x, y in ((57, 28), (75, 24), (69, 33)):
        p.clear(p.line(x, y, x + (4 if x < 60 else -3), y + 2, 1.2))
    p.dots("gold.3", "56,48 57,47 56,49 55,50")
    x = 36
    for sign in "QUILLORY":
        rows = SIGNS[sign].split()
        p.rows("\n".join(rows), {"#": "cream.3"}, x, 55)
        x += len(rows[0]) + 2
    return p


def surfboard():
    """Its deck lies on row 47."""
    p = Picture(CELL, CELL)
    board = p.ellipse(31.5, 48.6, 22, 3.4)
    p.fill(board, "water.2")
    p.fill(board & (p.y < 48), "water.3")
    p.fill(board & (p.y > 50), "water.1")
    p.fill(board & (abs(p.x - 31.5) < 1.2), "cream.4")
    p.fill(board & (abs(abs(p.x - 31.5) - 14) < 1.6), "red.2")
    p.fill(p.polygon((44, 51), (50, 51), (49, 55)), "red.2")
    return p.outline()


def make():
    name().save("Art/Title/logo", ppu=21.6)
    icon().enlarged(8).save("Art/icon")
    biscuit("red").save("Art/Title/start", ppu=20, border=[40, 0, 6, 0])
    biscuit("brown").save("Art/Title/button", ppu=20, border=[40, 0, 6, 0])
    large_jar().save("UI/title_jam")
    jar(14, 16, 4).save("UI/jamjar_mid")
    studio().save("UI/quillory_logo")
    sheet([surfing(step) for step in range(8)]).save("Art/Title/surf")
    sheet([tumbling(turn) for turn in range(3)]).save("Art/Title/spin")
    falling().save("Art/Title/fall")
    sheet([hit(False), hit(True)]).save("Art/Title/hit")
    surfboard().save("Art/Title/surfboard")
