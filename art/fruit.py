"""The twelve fruit as they are known everywhere: on the field, in the garden, in the story."""

import numpy

from pixels import Picture, ramp

SIZE = 24


def leaf(p, x0, y0, x1, y1, width):
    """A pointed leaf from its stalk to its tip, lit on the upper half."""
    mx, my = (x0 + x1) / 2, (y0 + y1) / 2
    nx, ny = (y1 - y0), -(x1 - x0)
    length = (nx * nx + ny * ny) ** 0.5
    nx, ny = nx / length * width / 2, ny / length * width / 2
    if ny > 0:
        nx, ny = -nx, -ny
    shape = p.blob((x0, y0), (mx + nx, my + ny), (x1, y1), (mx - nx, my - ny))
    p.fill(shape, "green.2")
    p.fill(shape & p.polygon((x0, y0), (mx + nx * 2, my + ny * 2), (x1, y1)), "green.3")


def strawberry():
    p = Picture(SIZE, SIZE)
    body = p.blob((5, 6), (11.5, 4.5), (18, 6), (20.4, 10), (18, 16), (11.5, 22), (5, 16), (2.6, 10))
    p.round(body, (11.5, 11.5), (11, 12.5), ramp("red"), (-0.18, 0.22, 0.74, 0.95))
    seeds = "6,11 11,11 16,11 8,14 14,14 4,14 11,17 18,14 8,18 15,17 11,20"
    p.dots("red.1", seeds)
    p.dots("gold.4", "6,10 11,10 16,10 8,13 14,13 4,13 11,16 8,17")
    p.dots("gold.2", "18,13 15,16 11,19")
    p.rows("""
.......gg.gg......
...hg..hg.hg..gg..
..hhgg.hhhgg.ggg..
...hhhhhhhggggg...
....hghhghggfgg...
...hf..hf.gg..gf..
.......f...f......
""", {"h": "green.3", "g": "green.2", "f": "green.1"}, 3, 1)
    return p.outline()


def grape():
    p = Picture(SIZE, SIZE)
    for cx, cy in ((11.5, 8.5), (4.8, 9.5), (18.2, 9.5), (11.5, 19), (8, 14.6), (15, 14.6)):
        p.fill(p.ellipse(cx, cy, 4.2, 4.2) & p.solid, "grape.0")
        p.round(p.ellipse(cx, cy, 3.6, 3.6), (cx, cy), (3.7, 3.7), ramp("grape"), (-0.35, 0.1, 0.7, 0.9))
    leaf(p, 12, 6, 20.5, 3, 6)
    leaf(p, 11, 6, 3.5, 3.4, 5)
    p.dots("brown.3", "11,5 11,4 12,3 12,2 13,1")
    return p.outline()


def orange():
    p = Picture(SIZE, SIZE)
    p.round(p.ellipse(11.5, 13, 9.9, 9.4), (11.5, 13), (9.8, 9.4), ramp("orange"), (-0.3, 0.2, 0.8, 0.965))
    p.dots("orange.1", "9,16 13,18 15,13 8,12 12,14 17,16 11,20 6,15 12,10")
    p.dots("orange.0", "16,19 19,14")
    p.dots("green.0", "10,5 11,5 12,5 11,4")
    leaf(p, 12, 4, 19.5, 2.2, 5)
    return p.outline()


def kiwi():
    p = Picture(SIZE, SIZE)
    p.round(p.ellipse(11.5, 11.5, 10.9, 10.2), (11.5, 11.5), (11, 10), ramp("brown")[1:], (0.0, 0.6, 2))
    for radius, shade in ((9.1, "green.4"), (8.3, "green.3"), (5.9, "green.2")):
        p.fill(p.ellipse(11.5, 11.5, radius, radius - 0.6), shade)
    angle = numpy.arctan2(p.y - 11.5, p.x - 11.5)
    rays = p.ellipse(11.5, 11.5, 6.9, 6.3) & (numpy.cos(angle * 10) > 0.55)
    p.fill(rays, "green.3")
    p.fill(p.ellipse(11.5, 11.5, 3.3, 2.7), "green.4")
    p.fill(p.ellipse(11.5, 11.5, 2.3, 1.7), "cream.3")
    p.dots("ink", "11,7 14,8 16,10 16,13 14,15 11,16 8,15 6,13 6,10 8,8")
    return p.outline()


def pomegranate():
    p = Picture(SIZE, SIZE)
    p.round(p.ellipse(11.5, 13.4, 9.9, 8.9), (11.5, 13.5), (9.8, 9), ramp("red"), (-0.1, 0.45, 0.9, 0.985))
    p.rows("""
s.s.r.r
srsrrqr
.srrrq.
..qqq..
""", {"r": "red.2", "s": "red.3", "q": "red.1"}, 8, 1)
    p.rows("""
....cccc....
..cccssccc..
.ccrsqrsqcc.
.crrqrrqrrc.
cccqrsqrsqcc
csrqrrqrrqrc
crrqqqrsqcrc
.cqrsqrrqcc.
.ccrrqqqcc..
..ccccccc...
""", {"c": "cream.2", "s": "rose.4", "r": "rose.2", "q": "red.0"}, 7, 10)
    return p.outline()


def apple():
    p = Picture(SIZE, SIZE)
    body = p.blob((11.5, 7.4), (16, 5.2), (20.6, 8), (21, 13), (18, 19.5), (14.5, 22), (11.5, 20.6), (8.5, 22),
                  (5, 19.5), (2, 13), (2.4, 8), (7, 5.2))
    p.round(body, (11.5, 13), (10.5, 10), ramp("green")[1:] + ["cream.4"], (-0.3, 0.25, 0.8, 0.97))
    p.dots("green.1", "10-13,7 11-12,8")
    p.dots("brown.3", "11,7 11,6 12,5 12,4 12,3")
    leaf(p, 13, 4, 19.5, 1.4, 5)
    return p.outline()


def watermelon():
    """A slice that leans on its rind."""
    p = Picture(SIZE, SIZE)
    down, across = 0.94, 0.34
    u = (p.x - 12) * down + (p.y - 7.4) * across
    v = (p.y - 7.4) * down - (p.x - 12) * across
    radius = numpy.hypot(u, v * 0.86)
    for edge, shade in ((11.2, "green.1"), (10.2, "green.2"), (9.1, "green.4"), (8.2, "red.2")):
        p.fill((radius <= edge) & (v >= -0.5), shade)
    p.fill((radius <= 7.8) & (v >= -0.5) & (v < 1.0), "red.3")
    p.fill((radius <= 8.3) & (radius > 7.0) & (v >= 1) & (u > 1), "red.1")
    p.dots("ink", "8,8 12,9 16,11 9,12 13,13 7,11 16,14 11,15")
    p.dots("red.3", "7,8 11,9 15,11 8,12 12,13 15,14 10,15")
    return p.outline()


def pineapple():
    p = Picture(SIZE, SIZE)
    body = p.ellipse(11.5, 15.2, 7.4, 7.4)
    p.round(body, (11.5, 15.2), (7.6, 7.6), ramp("gold"), (-0.3, 0.15, 0.75, 2))
    falling, rising = (p.x + p.y) % 5, (p.x - p.y) % 5
    p.fill(body & ((falling == 1) | (rising == 1)), "gold.1")
    p.fill(body & ((falling == 1) | (rising == 1)) & (p.x + p.y > 31), "gold.0")
    p.fill(body & (falling == 3) & (rising == 3) & (p.x + p.y < 27), "gold.4")
    p.rows("""
.......h..h......
...h...hg.hg...g.
...hg..hg.hg..gg.
....hg.hhghg.gg..
.hh..hghhggfgf.gg
..hhg.hhhggfg.gg.
....hhhghggfggf..
.....hhghgffgf...
......hfhgfgf....
""", {"h": "green.3", "g": "green.2", "f": "green.1"}, 3, 1)
    return p.outline()


def banana():
    p = Picture(SIZE, SIZE)
    outer = p.blob((17.5, 2.5), (20.5, 7), (20.5, 13), (16.5, 19), (9, 21.4), (3, 19.6), (2, 17.4), (8, 16), (12.6, 12.5),
                   (14.8, 8), (15, 3.5))
    p.fill(outer, "gold.3")
    inner = p.blob((16.5, 3), (17.6, 7.5), (16.4, 12.5), (12.6, 16.6), (7, 18.6), (2, 18.4), (2, 15), (9, 13), (13, 8),
                   (14, 3))
    p.fill(outer & inner, "gold.4")
    low = p.blob((18.6, 6), (19, 12), (15.4, 17.2), (9, 19.8), (3, 19), (3, 23), (14, 23), (22, 16), (23, 6))
    p.fill(outer & low, "gold.2")
    p.fill(outer & p.blob((20.4, 9), (19.6, 13.5), (16, 18.4), (9, 21), (9, 24), (20, 22), (24, 10)), "gold.1")
    p.rows("""
bb.
bbc
abc
""", {"a": "olive.2", "b": "brown.2", "c": "brown.1"}, 15, 1)
    p.dots("brown.1", "2,18 2,17 3,19 3,18")
    p.dots("gold.1", "13,17 8,19 17,9")
    return p.outline()


def coconut():
    p = Picture(SIZE, SIZE)
    shell = p.ellipse(11.5, 12.5, 10, 9.4)
    p.round(shell, (11.5, 12.5), (10.2, 9.6), ramp("brown"), (-0.25, 0.2, 0.8, 2))
    p.dots("brown.3", "4,16 5,17 8,19 9,19 12,18 13,18 6,19")
    p.dots("brown.0", "16,19 17,18 11,20 12,20 19,16 7,17")
    p.fill(p.ellipse(11.5, 8.8, 9.4, 6.2), "brown.1")
    p.fill(p.ellipse(11.5, 8.6, 8.7, 5.5), "cream.4")
    p.fill(p.ellipse(11.5, 9.2, 6.2, 3.6), "cream.1")
    p.fill(p.ellipse(11.7, 9.9, 5.8, 3.0), "cream.2")
    p.fill(p.ellipse(12, 10.6, 4.4, 1.8), "cream.3")
    return p.outline()


def dragonfruit():
    p = Picture(SIZE, SIZE)
    flames = (((4, 8), (1, 3.5), (8, 5)), ((7, 6), (7.5, 0.6), (12, 4)), ((11, 5), (14, 0.4), (16, 5)),
              ((15, 6), (20.5, 2.4), (19.4, 9)), ((18, 9), (23, 9), (19.6, 14)), ((19, 13), (22.4, 17), (16, 18)),
              ((4, 17), (0.6, 18), (3.4, 12)), ((3.6, 13), (-0.4, 10), (4.4, 8)))
    for points in flames:
        p.fill(p.polygon(*points), "rose.2")
    tips = ~p.ellipse(11.5, 12, 10, 10)
    p.fill(p.solid & tips, "green.3")
    p.round(p.ellipse(11.5, 12.8, 8.9, 9.1), (11.5, 12.8), (9, 9.2), ramp("rose"), (-0.4, 0.05, 0.75, 2))
    p.fill(p.ellipse(11.5, 13, 6.9, 7.2), "rose.4")
    p.fill(p.ellipse(11.5, 13, 6.2, 6.5), "cream.4")
    p.dots("ink", "11,8 8,10 13,10 10,12 15,12 7,13 12,14 9,15 14,16 11,17 16,14 8,17")
    return p.outline()


def durian():
    p = Picture(SIZE, SIZE)
    dx, dy = p.x - 11.5, p.y - 13
    angle = numpy.arctan2(dy, dx)
    spikes = numpy.abs((angle * 15 / (2 * numpy.pi)) % 1 - 0.5) * 2
    body = numpy.hypot(dx, dy * 1.08) <= 8.2 + 2.6 * spikes
    p.round(body, (11.5, 13), (10.5, 10), ramp("olive"), (-0.35, 0.15, 0.8, 2))
    for row in range(5, 23, 3):
        for column in range(2 + (row // 3 % 2) * 2, 22, 4):
            if p.solid[row, column] and (column - 11.5) ** 2 + (row - 13) ** 2 < 72:
                p.dots("olive.4" if column + row < 24 else "olive.3", f"{column},{row}")
                p.dots("olive.1" if column + row < 28 else "olive.0", f"{column},{row + 1} {column + 1},{row + 1}")
    p.rows("""
.bb.
.bc.
abcc
""", {"a": "brown.3", "b": "brown.3", "c": "brown.2"}, 10, 1)
    return p.outline()


FRUIT = [strawberry, grape, orange, kiwi, pomegranate, apple, watermelon, pineapple, banana, coconut, dragonfruit, durian]

def make():
    for draw in FRUIT:
        draw().save(f"Art/Fruit/{draw.__name__}", ppu=36)
