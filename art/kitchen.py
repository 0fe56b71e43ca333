"""The jam pot on its stove, and the spoon that stirs it.

The game finds the jam and the stove's lights by their own colours in the palette.
The pot is filled to the brim and has no far rim, so that whoever is drawn behind it sits in the jam.
"""

from pixels import Picture


def pot():
    p = Picture(37, 30)
    rim = p.ellipse(18, 9, 17.4, 6.6) & (p.y >= 6)
    body = p.blob((2.5, 7), (18, 10), (33.5, 7), (33.6, 18), (33, 24), (29.4, 28.4), (18, 28.9), (6.6, 28.4), (3, 24),
                  (2.4, 18)) & (p.y >= 9)
    for x in (2.6, 33.4):
        p.fill(p.ellipse(x, 17, 1.7, 3.2), "water.1")
        p.fill(p.ellipse(x - 0.4, 16.4, 1.2, 2.2), "water.3")
    p.round(body, (18, 17), (19, 15), ["water.0", "water.1", "water.2", "water.3"], (-0.1, 0.42, 0.83))
    p.fill(p.rim(rim) & body, "water.0")
    p.fill(rim, "water.3")
    p.fill(rim & (p.x < 17), "water.4")
    p.fill(rim & (p.x > 31), "water.2")
    jam = (p.ellipse(18, 9, 15.7, 5.4) | ((p.y >= 4) & (p.y < 9) & (abs(p.x - 18) <= 15.2 - (9 - p.y) ** 2 * 0.32)))
    jam &= (p.y >= 4) & (p.y <= 13)
    p.fill(jam, "jam.1")
    p.dots("jam.0", "9-12,7 11-16,8 20-24,6 22-27,7 8-10,10 14-19,11 22-24,10 25-29,9 5-7,8")
    p.rows("""
.cc.cc.
ccccccc
ccccccb
.ccccb.
..ccb..
...b...
""", {"c": "cream.4", "b": "water.4"}, 15, 18)
    edge = p.solid & ~jam
    ink = p.rim(edge) & ~jam & ((p.y > 6) | (p.x < 4) | (p.x > 32))
    return p.fill(ink, "ink")


def stove():
    p = Picture(47, 34)
    # The grate that carries the pot.
    for x in (8, 15, 31, 38):
        p.fill((abs(p.x - x) <= 0.6) & (p.y >= 10) & (p.y <= 14), "steel.0")
    top = p.polygon((3, 12.5), (43, 12.5), (45.6, 18), (0.6, 18))
    p.fill(top, "cream.2")
    p.fill(top & (p.y < 14), "cream.3")
    p.fill(p.ellipse(23, 15, 14, 2.4), "steel.0")
    p.fill(p.ellipse(23, 14.6, 11, 1.4), "steel.1")
    front = (p.x >= 1) & (p.x <= 45) & (p.y >= 18) & (p.y <= 31)
    p.fill(front, "cream.3")
    p.fill(front & (p.y == 18), "cream.4")
    p.fill(front & ((p.x >= 43) | (p.y >= 30)), "cream.2")
    p.fill(front & (p.y == 31), "cream.1")
    p.fill((p.x >= 2) & (p.x <= 44) & (p.y == 20), "cream.1")
    for x in (4, 8, 12):
        p.fill((p.x >= x - 1) & (p.x <= x + 3) & (p.y >= 25) & (p.y <= 29), "brown.1")
        p.fill((p.x >= x) & (p.x <= x + 2) & (p.y >= 26) & (p.y <= 28), "lamp.0")
        p.fill((p.x >= x) & (p.x <= x + 1) & (p.y >= 26) & (p.y <= 27), "lamp.1")
    for x in (25, 36):
        p.fill(p.ellipse(x, 25.5, 4.4, 4.4), "cream.1")
        p.fill(p.ellipse(x, 25.2, 3.7, 3.7), "red.1")
        p.fill(p.ellipse(x - 0.3, 24.8, 3.2, 3.2), "red.2")
        p.fill((abs(p.x - x) < 1) & (p.y >= 22) & (p.y <= 25), "cream.4")
    p.fill((p.y == 32) & (((p.x >= 4) & (p.x <= 9)) | ((p.x >= 37) & (p.x <= 42))), "steel.0")
    return p.outline()


def spoon():
    """Only what stands out of the jam: there it has no outline."""
    return Picture(10, 18).rows("""
.ooo......
olmmo.....
olmmo.....
olmmno....
.olmno....
.olmno....
.olmmo....
..olmno...
..olmno...
..olmmo...
...olmno..
...olmno..
...olmmo..
....olmno.
....olmno.
....olmmo.
.....olmno
.....jlmjj
""", {"o": "ink", "l": "brown.4", "m": "brown.3", "n": "brown.2", "j": "jam.0"})


def table():
    """Four planks of the table, 96 x 48, without a seam."""
    p = Picture(96, 48, "brown.2")
    for plank in range(4):
        top, end = plank * 12, (plank * 41 + 20) % 96
        p.fill(p.y == top, "brown.3")
        p.fill(p.y == top + 11, "brown.0")
        p.fill((p.y > top) & (p.y < top + 11) & (p.x == end), "brown.0")
        p.fill((p.y > top) & (p.y < top + 11) & (p.x == (end + 1) % 96), "brown.3")
        # The grain runs along the plank and parts around a knot.
        for line, start, length in ((3, 9, 30), (5, 44, 26), (8, 22, 34), (6, 78, 20), (9, 70, 18)):
            for step in range(length):
                x = (start + plank * 29 + step) % 96
                if x not in (end, (end + 1) % 96):
                    p.dots("brown.1", f"{x},{top + line + (1 if step > length // 2 else 0)}")
        knot = (end + 48) % 88 + 4
        p.dots("brown.1", f"{knot - 1}-{knot + 1},{top + 5} {knot - 1}-{knot + 1},{top + 7}").dots("brown.0", f"{knot - 1}-{knot + 1},{top + 6}")
    return p


def make():
    table().save("Art/Kitchen/table")
    pot().save("Art/Kitchen/pot")
    stove().save("Art/Kitchen/stove")
    spoon().save("Art/Kitchen/spoon")
