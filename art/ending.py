"""The credits: the hamster catches fruit in a basket, and a sign shows the way out. And its cheek with the seed in it."""

import numpy

from hamster import cell, figure, running
from pixels import Picture, sheet
from title import lettering


def basket(width=40, height=17):
    """Wickerwork, a little wider at its rim."""
    p = Picture(width, height)
    side = 1 + (p.y - 4) * 0.28
    body = (p.x >= side) & (p.x <= width - 1 - side) & (p.y >= 4) & (p.y <= height - 2)
    p.fill(body, "brown.3")
    # Canes go over one stake and under the next.
    over = (p.x // 3 + p.y // 2) % 2 == 0
    p.fill(body & over, "brown.4")
    p.fill(body & ~over & (p.y % 2 == 1), "brown.2")
    p.fill(body & (p.x > width * 0.72) & over, "brown.3")
    p.fill(body & (p.x > width * 0.72) & ~over, "brown.2")
    p.fill(body & (p.y == height - 2), "brown.1")
    rim = (p.x >= 1) & (p.x <= width - 2) & (p.y >= 1) & (p.y <= 4)
    rim[1, [1, width - 2]] = rim[4, [1, width - 2]] = False
    p.fill(rim, "brown.4")
    p.fill(rim & ((p.x + p.y) % 5 == 0), "brown.2")
    p.fill(rim & (p.y == 4), "brown.2")
    p.fill(rim & (p.y == 1) & (p.x % 5 > 1), "cream.2")
    return p.outline()


ARROW = """
.....a....
.....aa...
aaaaaaaa..
aaaaaaaaa.
aaaaaaaa..
.....aa...
.....a....
"""


def sign():
    """A board on a post, with an arrow to whatever comes next."""
    p = Picture(38, 44)
    post = (p.x >= 16) & (p.x <= 20) & (p.y >= 3) & (p.y <= 42)
    p.fill(post, "brown.2")
    p.fill(post & (p.x == 16), "brown.3")
    p.fill(post & (p.x >= 19), "brown.1")
    board = (p.x >= 2) & (p.x <= 35) & (p.y >= 6) & (p.y <= 22)
    for x, y in ((0, 0), (1, 0), (0, 1)):
        board[[6 + y, 6 + y, 22 - y, 22 - y], [2 + x, 35 - x, 2 + x, 35 - x]] = False
    p.fill(board, "brown.3")
    p.fill(board & (p.y <= 7), "brown.4")
    p.fill(board & (p.y >= 21), "brown.2")
    p.dots("brown.2", "5-11,10 22-29,11 4-7,18 27-33,18 14-18,19")
    p.dots("brown.1", "4,9 33,9 4,19 33,19")
    p.rows(ARROW, {"a": "brown.0"}, 15, 12)
    p.rows(ARROW, {"a": "cream.4"}, 14, 11)
    p.rows("hh.hh\nhhhhh\nhhhhh\n.hhh.\n..h..", {"h": "red.2"}, 6, 12)
    p.dots("red.4", "7,13")
    return p.outline()


def exclaim():
    p = Picture(9, 18)
    stroke = p.polygon((1, 1), (8, 1), (6.6, 11), (2.4, 11)) | p.ellipse(4, 14.5, 1.9, 1.9)
    p.fill(stroke, "gold.3")
    p.fill(stroke & (p.x < 3), "gold.4")
    p.fill(stroke & (p.x > 5), "gold.2")
    return p.outline()


SWEAT = """
...o...
..owo..
..obo..
.owbbo.
.obbco.
.obbco.
..oco..
"""


def parts_of_the_name():
    """Its lines and its fruit, each on a picture as large as the whole."""
    whole = lettering()
    rows, columns = numpy.where(whole.solid.any(1))[0], numpy.where(whole.solid.any(0))[0]
    frame = columns[0], rows[0], columns[-1] - columns[0] + 1, rows[-1] - rows[0] + 1
    return [lettering((part,)).part(*frame) for part in ("MARROW", "O", "VANE")]


def cheek():
    """Full to bursting; it lies over the hamster's own."""
    p = Picture(10, 10)
    bulge = p.ellipse(4.5, 4.5, 3.6, 3.6)
    p.round(bulge, (4.5, 4.5), (4, 4), ["cream.1", "cream.2", "cream.3", "cream.3"], (-0.3, 0.15, 0.9))
    p.dots("rose.3", "5-6,5 4-6,6")
    rim = p.rim(bulge)
    p.fill(rim, "fur.1")
    p.fill(rim & ((p.x > 6) | (p.y > 7)), "fur.0")
    return p


def make():
    basket().save("Art/Ending/basket")
    sign().save("Art/Ending/sign")
    exclaim().save("Art/Ending/exclaim")
    Picture(7, 7).rows(SWEAT, {"o": "water.0", "w": "water.4", "b": "water.3", "c": "water.2"}).save("Art/Ending/sweat")
    # It stands before it runs.
    sheet([cell(figure())] + [cell(running(step), 16) for step in range(4)]).save("Art/Ending/run")
    for part, name in zip(parts_of_the_name(), ("title_1", "title_fruit", "title_2")):
        part.save("Art/Ending/" + name, ppu=21.6)
    cheek().save("Art/Ending/cheek")
