"""The relics of the collection: small kitchen treasures, each 32 x 32, drawn within the middle 27."""

import numpy

from pixels import Picture, ramp

SIZE = 32
MIDDLE = 15.5


def picture():
    return Picture(SIZE, SIZE)


def flat(p, where, shades):
    """Lights a flat thing in even bands across it, from the upper left to the lower right."""
    slope = p.x + p.y
    first, last = slope[where].min(), slope[where].max() + 1
    for shade, name in enumerate(reversed(shades)):
        begin = first + (last - first) * shade / len(shades)
        p.fill(where & (slope >= begin), name)
    return p


def ball(p, where, cx, cy, rx, ry, name, steps=(-0.25, 0.2, 0.7, 0.92)):
    return p.round(where, (cx, cy), (rx, ry), ramp(name), steps)


def stick(p, x0, y0, x1, y1, thickness, name):
    """A round rod: dark below, light above."""
    rod = p.line(x0, y0, x1, y1, thickness)
    length = numpy.hypot(x1 - x0, y1 - y0)
    side = ((p.x - x0) * (y1 - y0) - (p.y - y0) * (x1 - x0)) / length
    if x1 < x0:
        side = -side
    p.fill(rod, f"{name}.2")
    p.fill(rod & (side > thickness * 0.17), f"{name}.3")
    p.fill(rod & (side < -thickness * 0.17), f"{name}.1")
    return rod


def twinkle(p, x, y, name="gold.4", size=2):
    places = [f"{x},{y}"]
    for step in range(1, size + 1):
        places += [f"{x - step},{y}", f"{x + step},{y}", f"{x},{y - step}", f"{x},{y + step}"]
    return p.dots(name, " ".join(places))


def cube(p, cx, cy, half, shades):
    """A cube seen from a corner, its top the lightest; answers its three faces."""
    w, h = half, half * 0.5
    top = p.polygon((cx, cy - 2 * h), (cx + w, cy - h), (cx, cy), (cx - w, cy - h))
    left = p.polygon((cx - w, cy - h), (cx, cy), (cx, cy + 1.15 * w), (cx - w, cy - h + 1.15 * w))
    right = p.polygon((cx, cy), (cx + w, cy - h), (cx + w, cy - h + 1.15 * w), (cx, cy + 1.15 * w))
    for face, shade in ((top, 2), (left, 1), (right, 0)):
        p.fill(face, shades[shade])
    return top, left, right


# --- Common ---

def foil_wrapper():
    p = picture()
    body = p.polygon((8, 7), (13, 4), (18, 5.6), (23, 5), (25, 9.6), (28, 13), (26.4, 18), (27, 22.4), (22, 24.4), (18, 27.6), (13, 26), (8, 26.4),
                     (6.4, 21.6), (3.4, 18), (5.4, 12.4))
    p.fill(body, "steel.2")
    for points, shade in ((((8, 7), (13, 4), (15, 11), (9, 14)), 4), (((13, 4), (18, 5.6), (20, 12), (15, 11)), 3), (((18, 5.6), (23, 5), (25, 10), (20, 12)), 4),
                          (((5, 12), (9, 14), (8, 20), (3, 18)), 3), (((9, 14), (15, 11), (17, 18), (12, 21)), 3), (((20, 12), (28, 13), (26.4, 18), (22, 19)), 2),
                          (((15, 11), (20, 12), (22, 19), (17, 18)), 2), (((12, 21), (17, 18), (18, 27.6), (13, 26)), 2), (((17, 18), (22, 19), (22, 24.4), (18, 27.6)), 1),
                          (((22, 19), (26.4, 18), (27, 22.4), (22, 24.4)), 1), (((8, 20), (12, 21), (13, 26), (8, 26.4)), 1)):
        p.fill(p.polygon(*points) & body, f"steel.{shade}")
    for fold in ((8, 14, 14, 11), (14, 11, 16, 18), (16, 18, 11, 21), (20, 12, 21, 19)):
        p.fill(p.line(*fold, 0.9), "steel.4")
    return p.outline()


def stone(shades, wood):
    p = picture()
    base = p.polygon((3.5, 18.5), (19.5, 10.5), (28, 14.5), (28, 18), (12, 26), (3.5, 22))
    flat(p, base, wood)
    p.fill(p.polygon((5.5, 16), (19.5, 9), (26, 12.2), (12, 19.2)), shades[3])
    p.fill(p.polygon((5.5, 11.5), (12, 14.7), (12, 19.5), (5.5, 16.3)), shades[1])
    p.fill(p.polygon((12, 14.7), (26, 7.7), (26, 12.5), (12, 19.5)), shades[0])
    p.fill(p.polygon((5.5, 11.5), (19.5, 4.5), (26, 7.7), (12, 14.7)), shades[2])
    p.fill(p.polygon((5.5, 11.5), (19.5, 4.5), (20.6, 5.1), (6.6, 12.1)), shades[3])
    return p


def dull_whetstone():
    p = stone(["steel.1", "steel.2", "steel.3", "steel.4"], ["brown.1", "brown.2", "brown.3"])
    p.fill(p.line(11, 11.3, 20, 6.8, 2.6), "steel.2")
    p.dots("steel.1", "14,11 15,10 18,9 8,14 17,14 22,11")
    return p.outline()


def dice(shades, shine, pip):
    p = picture()
    cube(p, MIDDLE, 15, 11.5, shades)
    p.fill(p.line(4.5, 9.5, 15, 15, 1) | p.line(15.5, 15, 26.5, 9.5, 1), shine)
    for x, y, rx, ry in ((15.5, 9.3, 2.3, 1.4), (8.4, 15.2, 1.5, 2), (11.8, 22, 1.5, 2), (19, 17.4, 1.5, 2), (22.8, 15.6, 1.5, 2),
                         (19, 23, 1.5, 2), (22.8, 21.1, 1.5, 2)):
        p.fill(p.ellipse(x, y, rx, ry), pip)
    return p.outline()


def wooden_dice():
    return dice(["brown.2", "brown.3", "brown.4"], "cream.3", "brown.0")


def bamboo_skewer():
    p = picture()
    stick(p, 7, 24, 24, 7, 3.4, "olive")
    p.fill(p.polygon((3.6, 27.6), (5.6, 22.8), (8.4, 25.6)), "olive.4")
    p.fill(p.polygon((27.6, 3.6), (22.8, 5.6), (25.6, 8.4)), "olive.3")
    for x, y in ((11, 20), (18, 13)):
        p.fill(p.line(x - 2, y - 2, x + 2, y + 2, 1.2), "olive.1")
        p.fill(p.line(x - 2.6, y - 1.2, x + 1.2, y + 2.6, 0.9) & p.solid, "olive.4")
    p.dots("green.3", "20,8 19,7 18,7 17,6 18,8")
    p.dots("green.2", "19,8 18,6")
    return p.outline()


def rubber_band():
    p = picture()
    angle = 0.5
    u = (p.x - MIDDLE) * numpy.cos(angle) + (p.y - MIDDLE) * numpy.sin(angle)
    v = (p.y - MIDDLE) * numpy.cos(angle) - (p.x - MIDDLE) * numpy.sin(angle)
    radius = numpy.hypot(u / 12.4, v / 8.4)
    ring = (radius <= 1) & (numpy.hypot(u / 9, v / 5) > 1)
    flat(p, ring, ["gold.1", "gold.2", "gold.3", "gold.3", "gold.4"])
    p.fill(ring & (radius > 0.9) & (u + v > 3), "gold.1")
    p.outline()
    p.fill(p.line(10, 22.5, 14, 19.5, 3), "gold.3")
    p.dots("ink", "8,21 12,24 13,18 16,21")
    return p


def can(name, trim):
    """A watering can that pours to the left."""
    p = picture()
    handle = p.ellipse(21.5, 13, 7, 8.5) & ~p.ellipse(21.5, 13.5, 4.6, 6)
    p.fill(handle & (p.x > 17), f"{trim}.2")
    p.fill(handle & (p.x > 17) & (p.y < 9), f"{trim}.3")
    spout = p.polygon((13, 24), (13, 18), (7.5, 9.5), (5, 11))
    p.fill(spout, f"{name}.2")
    p.fill(p.polygon((13, 19), (7.5, 9.5), (6.5, 10.2), (11, 19)), f"{name}.3")
    p.fill(p.polygon((3, 11.5), (9.5, 7), (10.5, 8.8), (4, 13.3)), f"{trim}.3")
    body = p.polygon((11.5, 12), (23.5, 12), (25, 27), (10, 27))
    p.fill(body, f"{name}.2")
    p.fill(body & (p.x < 14), f"{name}.3")
    p.fill(body & (p.x > 21), f"{name}.1")
    p.fill(p.ellipse(17.5, 12, 6.2, 1.8), f"{name}.4")
    p.fill(p.ellipse(17.5, 12.2, 4.6, 1), f"{name}.0")
    p.fill(body & (p.y == 23), f"{trim}.2")
    return p


def old_watering_can():
    p = can("green", "brown").outline()
    p.fill(p.ellipse(18, 18, 2, 1.6), "brown.2")
    p.dots("brown.3", "17,17 18,17 13,25 22,16")
    return p.dots("water.3", "4,16 6,18 3,20 5,22").dots("water.2", "4,17 6,19 3,21 5,23")


def seed_pouch():
    p = picture()
    body = p.blob((11, 12), (20, 12), (26, 20), (24, 26.4), (15.5, 27.4), (7, 26.4), (5, 20))
    ball(p, body, 15, 19, 11, 9.5, "brown", (-0.35, 0.15, 0.75, 0.97))
    p.fill(p.polygon((9.5, 4.5), (13, 6.5), (15.5, 4), (18.5, 6.5), (22, 4.5), (20, 11.5), (11, 11.5)), "brown.3")
    p.fill(p.polygon((15.5, 4), (18.5, 6.5), (22, 4.5), (20, 11.5), (16, 11.5)), "brown.2")
    p.fill((abs(p.y - 11.5) < 1.1) & (abs(p.x - 15.5) < 5.6), "red.2")
    p.dots("red.3", "10-13,11")
    p.dots("red.1", "20,13 21,14 20,15 18,13 18,14")
    p.fill(p.ellipse(15.3, 20, 3.4, 4.2), "cream.3")
    p.fill(p.ellipse(15.3, 20.4, 1.7, 2.6), "green.2")
    p.dots("green.3", "14,19 15,18")
    return p.outline()


def spoon(name, deep):
    """Lies across, its bowl at the lower left; a deep one is a ladle."""
    p = picture()
    stick(p, 13, 18.5, 26, 5.5, 2.6, name)
    p.fill(p.ellipse(26, 5.6, 2.2, 2.2), f"{name}.3")
    along, across = (p.x - p.y + 11.6) / 1.414, (p.x + p.y - 31.2) / 1.414
    def bowl(smaller):
        return (along / ((7 if deep else 7.8) - smaller)) ** 2 + (across / ((7 if deep else 5.4) - smaller)) ** 2 <= 1
    p.fill(bowl(0), f"{name}.4")
    p.fill(bowl(0) & (across > 1), f"{name}.3")
    flat(p, bowl(1.5), [f"{name}.3", f"{name}.2", f"{name}.1"])
    return p


def copper_ladle():
    p = spoon("orange", True)
    p.fill(p.ellipse(10.2, 21.6, 4.6, 3.6), "red.1")
    p.fill(p.ellipse(10, 21.2, 3.6, 2.4), "red.2")
    p.dots("red.4", "8,20 9,20")
    return p.outline()


def clover():
    p = picture()
    p.fill(p.line(16, 17, 20, 27, 2), "green.1")
    for dx, dy, shade in ((-1, -1, 3), (1, -1, 3), (-1, 1, 2), (1, 1, 2)):
        cx, cy = MIDDLE + dx * 5.4, 13.6 + dy * 5.2
        leaf = (p.ellipse(cx + dx * 1.6, cy - dy * 1.6, 4, 4) | p.ellipse(cx - dx * 1.6, cy + dy * 1.6, 4, 4)
                | p.polygon((MIDDLE, 13.6), (cx + dx * 4.4, cy - dy * 4), (cx + dx * 2, cy + dy * 2), (cx - dx * 4, cy + dy * 4.4)))
        p.fill(p.rim(leaf) & p.solid, "green.0")
        p.fill(leaf, f"green.{shade}")
        p.fill(leaf & (p.x + p.y < cx + cy - 3), f"green.{shade + 1}")
        p.fill(p.line(MIDDLE, 13.6, cx + dx * 2, cy + dy * 2, 1) & leaf, "green.4")
    return p.outline()


def cork():
    p = picture()
    body = p.polygon((7, 9), (24, 9), (22, 26), (9, 26)) | p.ellipse(15.5, 25.6, 6.6, 2)
    p.fill(body, "brown.3")
    p.fill(body & (p.x < 11), "brown.4")
    p.fill(body & (p.x > 19), "brown.2")
    p.dots("brown.1", "10,14 13,17 18,13 20,19 12,22 16,21 14,24 19,24 9,18")
    p.dots("brown.2", "11,14 14,17 13,22 17,21 15,13")
    p.fill(p.ellipse(15.5, 8.6, 8.8, 3.4), "brown.4")
    p.fill(p.ellipse(15.5, 8.6, 8.8, 3.4) & (p.y > 10), "cream.1")
    p.dots("brown.2", "12,8 18,9 15,7 20,8")
    return p.outline()


def bottle_cap():
    p = picture()
    angle = numpy.arctan2(p.y - MIDDLE, p.x - MIDDLE)
    radius = numpy.hypot(p.x - MIDDLE, p.y - MIDDLE)
    edge = radius <= 11.6 + 0.9 * numpy.cos(angle * 14)
    flat(p, edge, ["red.0", "red.1", "red.2", "red.3"])
    p.fill(edge & (numpy.cos(angle * 14) < -0.4) & (radius > 9.6), "red.1")
    p.fill(radius <= 9, "red.2")
    p.fill((radius <= 9) & (radius > 8) & (p.x + p.y < 28), "red.4")
    p.fill(radius <= 6.6, "cream.3")
    star = p.polygon(*[(MIDDLE + (5.6 if k % 2 == 0 else 2.3) * numpy.sin(k * numpy.pi / 5),
                        MIDDLE + 0.4 - (5.6 if k % 2 == 0 else 2.3) * numpy.cos(k * numpy.pi / 5)) for k in range(10)])
    p.fill(star, "red.2")
    return p.outline()


def chipped_cup():
    p = picture()
    p.fill(p.ellipse(15, 25.4, 12, 2.4), "water.3")
    p.fill(p.ellipse(15, 24.8, 9, 1.4), "water.4")
    handle = p.ellipse(23, 15.5, 4.8, 4.6) & ~p.ellipse(22.6, 15.5, 2.6, 2.4)
    p.fill(handle, "cream.3")
    body = p.blob((5.5, 10), (14.5, 11), (23.5, 10), (22.4, 18), (18, 23.8), (11, 23.8), (6.6, 18)) & (p.y >= 10)
    p.round(body, (13.5, 15), (11, 11), ["cream.1", "cream.2", "cream.3", "cream.4"], (-0.3, 0.1, 0.55))
    p.fill(body & (abs(p.y - 17) < 0.6), "water.2")
    p.fill(p.ellipse(14.5, 10, 9, 2.6), "cream.4")
    p.fill(p.ellipse(14.5, 10.2, 7.4, 1.6), "orange.1")
    p.clear(p.polygon((17, 6), (22, 6), (20.6, 10.5), (19, 12.6), (17.8, 10)))
    p.outline()
    return p.dots("cream.4", "11,6 12,5 11,4 12,3 15,6 16,5 15,4")


def ticket(p, x, y, w, h, name, star="gold.4"):
    """A printed slip with punched sides and a star."""
    paper = (p.x >= x) & (p.x < x + w) & (p.y >= y) & (p.y < y + h)
    paper &= ~p.ellipse(x - 0.5, y + h / 2 - 0.5, 1.8, 1.8) & ~p.ellipse(x + w - 0.5, y + h / 2 - 0.5, 1.8, 1.8)
    inner = (p.x >= x + 2) & (p.x < x + w - 2) & (p.y >= y + 2) & (p.y < y + h - 2)
    p.fill(paper, f"{name}.3")
    p.fill(paper & ((p.y >= y + h - 1) | (p.x >= x + w - 1)), f"{name}.1")
    p.fill(inner & ((p.y < y + 3) | (p.y >= y + h - 3) | (p.x < x + 3) | (p.x >= x + w - 3)), f"{name}.2")
    cx, cy, r = x + w / 2 - 0.5, y + h / 2 - 0.2, h * 0.3
    p.fill(p.polygon(*[(cx + r * (1 if k % 2 == 0 else 0.45) * numpy.sin(k * numpy.pi / 5),
                        cy - r * (1 if k % 2 == 0 else 0.45) * numpy.cos(k * numpy.pi / 5)) for k in range(10)]), star)
    return paper


def lucky_stub():
    p = picture()
    ticket(p, 5, 7, 24, 18, "gold", "gold.3")
    p.rows("""
..gg.gg..
.ghgghgg.
.gggggff.
..ggggf..
.ghgggff.
.gggfgff.
..gf.ff..
....f....
....ff...
""", {"g": "green.2", "h": "green.3", "f": "green.1"}, 9, 11)
    p.clear(p.polygon((25, 5), (21, 8), (23.5, 11), (20, 14), (23, 17), (20, 20), (23, 23), (21, 27), (32, 27), (32, 5)))
    return p.outline()


def apple_corer():
    p = picture()
    stick(p, 19, 12, 25.5, 5.5, 5, "red")
    p.fill(p.line(16.6, 14.4, 18, 13, 5), "gold.2")
    stick(p, 7.5, 23.5, 16, 15, 4.4, "steel")
    p.fill(p.ellipse(7, 24, 2.6, 2.6), "steel.0")
    p.fill((p.ellipse(7, 24, 3.2, 3.2) & ~p.ellipse(7, 24, 2, 2)), "steel.4")
    p.outline()
    for x, y in ((12, 26), (18, 24), (22, 21)):
        p.fill(p.ellipse(x, y, 1.6, 1.2), "brown.1")
        p.dots("brown.3", f"{x},{y}")
    return p


def twin_stem():
    p = picture()
    p.fill(p.line(15.5, 4, 10, 16, 1.8) | p.line(15.5, 4, 21.5, 17, 1.8), "green.1")
    for cx, cy in ((9.6, 20.6), (21.6, 21.6)):
        ball(p, p.ellipse(cx, cy, 5.6, 5.6), cx, cy, 5.7, 5.7, "green", (-0.35, 0.05, 0.6, 0.9))
    for side, shade in ((-1, 3), (1, 2)):
        leaf = p.blob((15.5, 5), (15.5 + side * 4, 2.8), (15.5 + side * 10.4, 6.4), (15.5 + side * 5, 8))
        p.fill(leaf, f"green.{shade}")
        p.fill(p.line(15.5, 5, 15.5 + side * 8, 6, 0.8) & leaf, "green.4")
    return p.outline()


def honeycomb():
    p = picture()
    for cx, cy in ((10, 10.5), (20, 10.5), (5, 18.5), (15, 18.5), (25, 18.5), (10, 26.5), (20, 26.5)):
        if abs(cx - 15) > 9 and cx > 15 or cy > 26 and cx > 15:
            continue
        hexagon = p.polygon(*[(cx + 0.5 + 5.6 * numpy.sin(k * numpy.pi / 3), cy - 1.5 - 5.4 * numpy.cos(k * numpy.pi / 3)) for k in range(6)])
        hole = p.polygon(*[(cx + 0.5 + 3.9 * numpy.sin(k * numpy.pi / 3), cy - 1.5 - 3.7 * numpy.cos(k * numpy.pi / 3)) for k in range(6)])
        p.fill(hexagon, "gold.3")
        p.fill(hole, "orange.1" if (cx + cy) % 3 else "gold.2")
        p.fill(hole & (p.y > cy), "orange.2")
        p.fill(hole & (p.x + p.y < cx + cy - 4), "gold.4")
    drip = p.line(21, 20, 21, 25, 3) | p.ellipse(21, 25.2, 2.4, 2.6)
    p.fill(drip, "orange.2")
    p.dots("gold.4", "20,22 20,24 20,25")
    return p.outline()


# --- Rare ---

def silver_spoon():
    p = spoon("steel", False).outline()
    return twinkle(p, 8, 19, "cream.4", 1)


def iron_whetstone():
    p = stone(["water.0", "water.1", "water.2", "water.3"], ["cocoa.1", "cocoa.2", "cocoa.3"]).outline()
    for x, y, size in ((24, 22, 2), (19, 26, 1), (28, 26, 1)):
        twinkle(p, x, y, "gold.3", size)
        p.dots("gold.4", f"{x},{y}")
    return p


def surgeon_grip():
    p = picture()
    for side in (-1, 1):
        ring = (p.ellipse(MIDDLE + side * 6, 23.6, 4, 3.8) & ~p.ellipse(MIDDLE + side * 6, 23.6, 2, 1.8))
        p.fill(ring, "water.2" if side < 0 else "water.1")
        stick(p, MIDDLE + side * 4.4, 20.6, MIDDLE - side * 1.6, 12, 2.4, "steel")
    for side in (-1, 1):
        p.fill(p.line(MIDDLE - side * 1.6, 12, MIDDLE - side * 1.2, 4.6, 2), "steel.3" if side > 0 else "steel.2")
    p.fill(p.ellipse(MIDDLE, 14, 1.8, 1.8), "steel.4")
    p.dots("steel.1", "15,6 15,8 15,10 16,14")
    return p.outline()


def silk_glove():
    p = picture()
    for x, top, bottom in ((9.4, 9, 17), (13.4, 5.8, 16), (17.4, 5.4, 16), (21.2, 8, 17)):
        p.fill(p.line(x, top, x, bottom, 3.6), "rose.4")
        p.fill(p.line(x + 1.3, top + 1, x + 1.3, bottom, 1.2), "rose.3")
    palm = p.polygon((7.6, 14), (23, 14), (22, 23), (9, 23))
    p.fill(palm, "rose.4")
    p.fill(palm & (p.x > 20), "rose.3")
    p.fill(p.line(22, 20, 26, 15, 3.6), "rose.4")
    p.fill(p.polygon((8, 23), (23, 23), (24.4, 27), (6.6, 27)), "rose.3")
    p.fill((p.y >= 22) & (p.y < 24) & (p.x > 8) & (p.x < 23), "gold.3")
    p.dots("rose.2", "11,15 11,14 15,15 15,14 15,13 19,15 19,14 10,26 14,26 18,26 22,26")
    return p.outline()


def egg_carton():
    p = picture()
    for x in (7, 15.5, 24):
        p.fill(p.line(x, 13, x, 9, 1.4), "green.1")
        p.fill(p.ellipse(x - 2.1, 8, 2.2, 1.5), "green.3")
        p.fill(p.ellipse(x + 2.1, 7, 2.2, 1.5), "green.2")
    p.fill(p.polygon((3, 13), (28, 13), (26.5, 17), (4.5, 17)), "cream.0")
    for x in (7.4, 15.5, 23.6):
        p.fill(p.ellipse(x, 13.6, 3.4, 1.7), "brown.1")
        cup = p.blob((x - 4.2, 15), (x, 16), (x + 4.2, 15), (x + 3, 24), (x, 25.4), (x - 3, 24))
        p.fill(cup, "cream.1")
        p.fill(cup & (p.x < x - 1.6), "cream.2")
        p.fill(cup & (p.x > x + 1.8), "cream.0")
    p.fill((p.y >= 14.6) & (p.y <= 16.4) & (p.x >= 3) & (p.x <= 28), "cream.2")
    return p.outline()


def crystal_jar():
    p = picture()
    body = p.blob((9, 12), (15.5, 11), (22, 12), (26, 18), (24, 25), (15.5, 27.2), (7, 25), (5, 18))
    ball(p, body, 15, 18, 11, 9.5, "water", (-0.9, -0.45, 0.1, 0.8))
    for points, shade in ((((9, 12), (15.5, 11), (13, 18), (6, 17)), 4), (((13, 18), (19, 18), (16, 27)), 4),
                          (((19, 18), (25, 17), (22, 25)), 2), (((6, 18), (13, 18), (11, 25)), 3)):
        p.fill(p.polygon(*points) & body, f"water.{shade}")
    p.fill(p.ellipse(15.5, 11, 7.4, 2.2), "water.3")
    p.fill(p.polygon((9.5, 10), (21.5, 10), (18.5, 6.4), (12.5, 6.4)), "water.4")
    p.fill(p.ellipse(15.5, 5.4, 2.4, 2.2), "rose.3")
    p.outline()
    return twinkle(twinkle(p, 9, 20, "cream.4", 1), 24, 9, "cream.4", 2)


def duck_timer():
    p = picture()
    body = p.blob((4.4, 18), (9, 15.5), (16, 17), (25, 14.5), (27.2, 18), (24, 25.6), (14, 27.4), (7, 25))
    ball(p, body, 15, 18, 12, 9, "gold", (-0.75, -0.25, 0.5, 0.92))
    ball(p, p.ellipse(11, 10.6, 6.4, 6.2), 11, 10.6, 6.5, 6.3, "gold", (-0.75, -0.2, 0.5, 0.9))
    p.fill(p.polygon((1.6, 12.4), (6, 10), (7, 14), (3, 14.4)), "orange.2")
    p.dots("orange.1", "3-6,13")
    p.dots("ink", "8,9 8,10 9,9 9,10")
    p.dots("cream.4", "8,9")
    p.fill(p.ellipse(17, 20.8, 5, 4.6), "cream.4")
    p.fill(p.ellipse(17, 20.8, 5, 4.6) & ~p.ellipse(17, 20.8, 4, 3.6), "steel.2")
    p.fill(p.line(17, 21, 19, 18.6, 1) | p.line(17, 21, 15, 21, 1), "red.2")
    return p.outline()


def frost_lens():
    p = picture()
    stick(p, 19.5, 19.5, 26, 26, 4, "brown")
    rim = p.ellipse(13, 13, 9.6, 9.6)
    flat(p, rim, ["steel.1", "steel.2", "steel.3", "steel.4"])
    glass = p.ellipse(13, 13, 7.6, 7.6)
    flat(p, glass, ["water.2", "water.3", "water.3", "water.4"])
    for k in range(3):
        dx, dy = 5.6 * numpy.cos(k * numpy.pi / 3), 5.6 * numpy.sin(k * numpy.pi / 3)
        p.fill(p.line(13 - dx, 13 - dy, 13 + dx, 13 + dy, 1), "cream.4")
    p.dots("cream.4", "11,8 15,8 11,18 15,18 8,11 8,15 18,11 18,15")
    return p.outline()


def torn_jackpot():
    p = picture()
    ticket(p, 4, 8, 24, 15, "red", "gold.3")
    tear = p.polygon((14, 6), (18, 6), (16, 10), (18.5, 13), (15.5, 16), (18, 19), (15, 25), (12, 25), (14, 19), (11.5, 16), (14.5, 13), (12, 10))
    p.clear(tear)
    half = p.part(16, 0, 16, 32)
    p.clear(p.x >= 16)
    p.stamp(half, 17, 3)
    return p.outline()


# --- Epic ---

def gold_tooth():
    p = picture()
    tooth = p.blob((8, 5.5), (12, 5), (15.5, 7), (19, 5), (23, 5.5), (25.6, 10), (24, 16), (22.6, 22), (20.6, 27), (18, 25), (15.5, 19),
                   (13, 25), (10.4, 27), (8.4, 22), (7, 16), (5.4, 10))
    ball(p, tooth, 14, 13, 11, 14, "gold", (-0.5, 0, 0.45, 0.85))
    p.dots("gold.1", "15,8 16,8 14,7 17,7 15,18 16,18")
    p.outline()
    return twinkle(p, 10, 10, "cream.4", 2)


def steel_cleaver():
    p = picture()
    stick(p, 20, 11, 26, 5, 4, "cocoa")
    p.dots("gold.3", "22,9 25,6")
    blade = p.polygon((3.6, 18), (14.6, 7), (22, 14.4), (11, 25.4))
    flat(p, blade, ["steel.1", "steel.2", "steel.3", "steel.3", "steel.4"])
    p.fill(p.line(4.6, 19, 11, 25.4, 2.2) & blade, "cream.4")
    p.fill(p.ellipse(15, 11, 1.5, 1.5), "ink")
    return p.outline()


def golden_dice():
    return twinkle(dice(["gold.1", "gold.2", "gold.3"], "gold.4", "red.1"), 9, 11, "cream.4", 1)


def chef_sharpener():
    p = picture()
    stick(p, 4.6, 26.4, 17, 14, 2.8, "steel")
    for step in range(6, 26, 2):
        p.fill(p.line(4.6, 26.4, 17, 14, 2.8) & (numpy.abs(p.x - p.y + 22 - step * 0.98) < 0.5), "steel.4")
    p.fill(p.line(14.5, 11.5, 19.5, 16.5, 2.4), "gold.3")
    stick(p, 18.4, 12.6, 24, 7, 4.6, "red")
    ring = p.ellipse(26, 5, 2.8, 2.8) & ~p.ellipse(26, 5, 1.3, 1.3)
    p.fill(ring, "gold.2")
    return p.outline()


def greenhouse_glass():
    p = picture()
    house = p.polygon((4, 14), (15.5, 4.5), (27, 14), (27, 26), (4, 26))
    flat(p, house, ["water.2", "water.3", "water.3", "water.4"])
    p.fill((p.y >= 24) & house, "brown.2")
    for x, height in ((10, 8), (21, 6), (15.5, 12)):
        p.fill(p.line(x, 24, x, 24 - height, 1.4), "green.1")
        for side in (-1, 1):
            p.fill(p.ellipse(x + side * 2.2, 24 - height + (side > 0), 2.3, 1.5), "green.3" if side < 0 else "green.2")
    p.fill(p.ellipse(15.5, 10.4, 2, 2), "red.2")
    frame = p.rim(~house) | (house & ((abs(p.x - 15.5) < 0.6) & (p.y > 14) | (abs(p.y - 14) < 0.6)))
    p.fill(frame & house & (p.x != 15), "cream.4")
    return p.outline()


def fairy_can():
    p = can("rose", "gold").outline()
    twinkle(p, 4, 18, "gold.4", 2)
    twinkle(p, 8, 24, "water.3", 1)
    return twinkle(p, 27, 23, "gold.4", 1).dots("cream.4", "17,17 16,18 17,18 18,18 17,19")


def double_yolk():
    p = picture()
    def white(dx, dy):
        return p.blob((6 + dx, 10 + dy), (11 + dx, 5 + dy), (18 + dx, 7 + dy), (24 + dx, 6.4 + dy), (27 + dx, 12 + dy), (24.6 + dx, 17 + dy),
                      (27 + dx, 22 + dy), (21 + dx, 26 + dy), (14 + dx, 23.6 + dy), (8 + dx, 25.6 + dy), (4 + dx, 20 + dy), (6 + dx, 15 + dy))
    p.fill(white(0, 0), "water.3")
    p.fill(white(0, 0) & white(-1, -1.6), "steel.4")
    for cx, cy in ((11, 14.4), (20, 15.6)):
        p.fill(p.ellipse(cx + 0.6, cy + 1, 4.9, 4.6), "water.3")
        ball(p, p.ellipse(cx, cy, 4.7, 4.4), cx, cy, 4.8, 4.5, "orange", (-1.2, -0.3, 0.5, 0.86))
        p.dots("cream.4", f"{int(cx) - 2},{int(cy) - 2} {int(cx) - 1},{int(cy) - 2}")
    return p.outline()


def sugar_tower():
    p = picture()
    for cx, cy in ((9.6, 21), (21.4, 21), (15.5, 11.2)):
        top, left, right = cube(p, cx, cy, 6, ["rose.3", "cream.3", "cream.4"])
        p.fill(p.rim(top | left | right) & p.solid, "rose.2")
        p.dots("rose.3", f"{int(cx) - 3},{int(cy) + 2} {int(cx) - 2},{int(cy) + 4}")
        p.dots("rose.4", f"{int(cx)},{int(cy) - 4} {int(cx) + 3},{int(cy) + 2}")
    p.outline()
    return twinkle(p, 25, 8, "cream.4", 1)


def double_print():
    p = picture()
    ticket(p, 9, 5, 19, 14, "water", "water.4")
    back = p.solid.copy()
    front = Picture(SIZE, SIZE)
    ticket(front, 4, 12, 19, 14, "rose", "gold.4")
    p.fill(front.rim() & back, "ink")
    p.stamp(front, 0, 0)
    return p.outline()


# --- Legendary ---

def piggy_bank():
    p = picture()
    for x in (9, 21):
        p.fill(p.line(x, 23, x, 26, 3.6), "rose.2")
    body = p.ellipse(15.5, 17, 11, 8.4)
    ball(p, body, 15, 17, 11.2, 8.6, "rose", (-0.6, -0.1, 0.5, 0.93))
    p.fill(p.polygon((7, 8), (12, 10), (8.6, 13.4)), "rose.2")
    p.fill(p.ellipse(4.8, 18, 2.6, 3), "rose.4")
    p.dots("rose.1", "4,17 4,18 6,17 6,18")
    p.dots("ink", "9,15 9,16")
    p.fill(p.line(13, 9.6, 19, 9.6, 1.4), "rose.0")
    p.fill(p.ellipse(16, 6, 3.4, 3.4) & (p.y < 9), "gold.3")
    p.dots("gold.4", "14,4 15,4 14,5")
    p.dots("gold.1", "16,5 16,6 16,7 18,7")
    p.dots("rose.2", "27,14 28,13 28,12 27,12")
    return p.outline()


def master_blade():
    p = picture()
    blade = p.polygon((3.4, 28), (5, 21.6), (18, 8.4), (21.6, 12), (10, 24))
    flat(p, blade, ["steel.2", "steel.3", "steel.3", "steel.4"])
    p.fill(p.line(4, 27.6, 21, 11.8, 1.2) & blade, "cream.4")
    p.fill(p.line(8, 20.6, 17, 11.4, 0.9) & blade, "gold.2")
    p.fill(p.line(16.4, 7, 23, 13.6, 2.6), "gold.3")
    stick(p, 21.4, 8.6, 26, 4, 4, "grape")
    p.dots("gold.3", "23,7 25,5")
    p.outline()
    return twinkle(p, 9, 13, "cream.4", 2)


def smith_axe():
    p = picture()
    stick(p, 7, 27, 18.4, 6, 3, "brown")
    head = p.blob((13.4, 8.4), (16.6, 3.6), (21, 6), (26, 4.4), (28, 11), (26, 18.4), (21.6, 20.4), (20.4, 14), (16, 12))
    edge = ~p.blob((11, 8.4), (14, 3.6), (19, 5.4), (24, 3), (25.4, 10.4), (23.4, 17), (19, 19), (18, 13.4), (13.4, 12))
    flat(p, head, ["gold.1", "gold.2", "gold.3", "gold.4"])
    p.fill(head & edge & (p.x > 19), "cream.4")
    p.dots("gold.1", "17,8 18,8 17,9")
    p.outline()
    return p.dots("water.3", "8,10 8,11 7,12 8,12 11,15 21,23 21,24").dots("water.4", "7,11 20,24")


def queen_comb():
    p = picture()
    back = p.blob((4, 14), (7, 9), (15.5, 7), (24, 9), (27, 14), (27, 17), (4, 17))
    flat(p, back, ["gold.1", "gold.2", "gold.3", "gold.4"])
    for x in range(5, 27, 3):
        p.fill(p.line(x + 0.5, 17, x + 0.5, 24.4 - abs(x - 15) * 0.18, 1.6), "gold.2")
        p.fill((p.x == x) & (p.y >= 17) & (p.y < 24 - abs(x - 15) * 0.18), "gold.3")
    p.fill(p.polygon((9.6, 8.4), (9, 2.8), (12.4, 5.4), (15.5, 1.8), (18.6, 5.4), (22, 2.8), (21.4, 8.4)), "gold.3")
    p.fill(p.ellipse(15.5, 12.4, 2.4, 2.4), "red.2")
    p.dots("red.4", "14,11 15,11")
    p.dots("water.3", "9,13 10,13 21,13 22,13")
    p.fill(p.line(20.5, 20, 20.5, 26, 2.4), "orange.2")
    p.dots("gold.4", "20,23 20,25")
    return p.outline()


def rainbow_seed():
    p = picture()
    seed = p.blob((15.5, 8), (21.6, 13), (23, 20), (19.6, 26.4), (15.5, 27.6), (11.4, 26.4), (8, 20), (9.4, 13))
    band = (p.y - 8 + numpy.abs(p.x - 15.5) * 0.35) / 3.4
    for step, name in enumerate(("red.2", "orange.2", "gold.3", "green.3", "water.2", "grape.2", "grape.3")):
        p.fill(seed & (numpy.floor(band) == step), name)
    p.fill(p.line(12, 14, 11, 20, 1.8) & seed, "cream.4")
    p.fill(seed & (p.x > 20 - numpy.abs(p.y - 19) * 0.2) & (p.x + p.y > 38), "grape.1")
    p.fill(p.line(15.5, 8, 15.5, 5, 1.4), "green.1")
    p.fill(p.ellipse(12.6, 4.4, 3, 1.8), "green.3")
    p.fill(p.ellipse(18.6, 5.2, 3, 1.8), "green.2")
    p.outline()
    return twinkle(twinkle(p, 26, 12, "cream.4", 1), 5, 22, "cream.4", 1)


def side_plate():
    p = picture()
    for radius, shade in ((12.6, "steel.3"), (11.6, "cream.4"), (10, "water.2"), (9, "cream.4"), (7.4, "cream.2"), (6.6, "cream.3")):
        p.fill(p.ellipse(MIDDLE, MIDDLE + 0.4, radius, radius), shade)
    p.fill(p.ellipse(MIDDLE, 15.9, 11.6, 11.6) & ~p.ellipse(14.6, 15, 11.6, 11.6), "cream.2")
    p.fill(p.ellipse(14.6, 15, 5.4, 5.4), "cream.4")
    for k in range(8):
        x, y = MIDDLE + 9.6 * numpy.cos(k * numpy.pi / 4), 15.9 + 9.6 * numpy.sin(k * numpy.pi / 4)
        p.fill(p.ellipse(x, y, 1.1, 1.1), "red.2")
    return p.outline()


def grandma_jar():
    p = picture()
    body = (p.x >= 6) & (p.x <= 25) & (p.y >= 11) & (p.y <= 27) & ~((p.y >= 26) & ((p.x <= 6) | (p.x >= 25)))
    flat(p, body, ["red.0", "red.1", "red.1", "red.2", "red.2"])
    p.fill((p.x == 8) & (p.y >= 13) & (p.y <= 24), "red.4")
    label = (p.x >= 10) & (p.x <= 22) & (p.y >= 16) & (p.y <= 24)
    p.fill(label, "cream.4")
    p.fill(label & ((p.y == 24) | (p.x == 22)), "cream.2")
    p.rows("""
.rr.rr.
rrrrrrr
rrrrrrr
.rrrrr.
..rrr..
...r...
""", {"r": "red.2"}, 13, 17)
    lid = p.polygon((5, 5), (26, 5), (28.4, 12.6), (24, 11.4), (20, 13), (15.5, 11.4), (11, 13), (7, 11.4), (2.8, 12.6))
    p.fill(lid, "cream.4")
    p.fill(lid & (((p.x // 2) + (p.y // 2)) % 2 == 0), "red.3")
    p.fill((p.y == 9) & (p.x >= 5) & (p.x <= 26), "gold.2")
    return p.outline()


def golden_ticket():
    p = picture()
    ticket(p, 3, 8, 26, 17, "gold", "red.2")
    p.fill(p.solid & (abs(p.x + p.y - 24) < 1.6), "cream.4")
    p.outline()
    return twinkle(twinkle(p, 26, 6, "cream.4", 2), 5, 26, "gold.4", 1)


# --- Mythic ---

def eternal_pot():
    p = picture()
    for x in (8.5, 15.5, 22.5):
        p.fill(p.polygon((x - 2.6, 26), (x - 1.8, 23), (x + 0.4, 20), (x + 2, 23.4), (x + 2.6, 26), (x + 1, 28.4), (x - 1, 28.4)), "orange.2")
        p.fill(p.ellipse(x, 26.4, 1.1, 1.6), "gold.4")
    for x in (4.4, 26.6):
        p.fill(p.ellipse(x, 12.6, 2.6, 2), "gold.2")
    body = p.blob((6, 9), (15.5, 9), (25, 9), (25.4, 15), (22, 21), (15.5, 22), (9, 21), (5.6, 15)) & (p.y >= 9)
    p.fill(p.rim(body) & p.solid, "ink")
    ball(p, body, 15, 13, 11, 10.4, "grape", (-0.55, -0.05, 0.5, 0.93))
    p.fill(p.ellipse(15.5, 9, 10.4, 2.8), "grape.3")
    p.fill(p.ellipse(15.5, 9, 8.6, 1.8), "rose.2")
    p.dots("rose.4", "10-13,9 18,8 19,8")
    p.fill(p.polygon((15.5, 12), (17, 14.6), (20, 15.2), (17.8, 17.4), (18.4, 20.4), (15.5, 19), (12.6, 20.4), (13.2, 17.4), (11, 15.2), (14, 14.6)), "gold.3")
    p.outline()
    return twinkle(twinkle(p, 11, 4, "rose.4", 1), 20, 3, "gold.4", 1)


def star_crumb():
    p = picture()
    points = [(MIDDLE + (13 if k % 2 == 0 else 6.6) * numpy.sin(k * numpy.pi / 5), 16.6 - (13 if k % 2 == 0 else 6.6) * numpy.cos(k * numpy.pi / 5))
              for k in range(10)]
    star = p.polygon(*points)
    ball(p, star, 14, 15, 12, 12, "gold", (-0.6, -0.1, 0.45, 0.85))
    for cx, cy in ((25, 8.6), (22, 6), (27, 12.4)):
        p.clear(p.ellipse(cx, cy, 3.4, 3.4))
    p.outline()
    p.dots("ink", "12,15 12,16 18,15 18,16").dots("red.3", "10,18 20,18").dots("ink", "14,18 15,19 16,18")
    for x, y in ((24, 7), (27, 10), (27, 4)):
        p.fill(p.ellipse(x + 0.5, y + 0.5, 1, 1), "gold.3")
    return p


def last_cherry():
    p = picture()
    p.fill(p.line(16, 13, 22, 4, 1.8), "green.1")
    p.fill(p.blob((21, 5), (15, 2.6), (9.6, 6), (15, 8.6)), "green.3")
    p.fill(p.line(20, 5.4, 12, 6, 0.9), "green.1")
    body = p.blob((9, 12), (15.5, 13.4), (22, 12), (25.4, 18), (22, 25), (15.5, 27), (9, 25), (5.6, 18))
    ball(p, body, 15, 19.4, 10.4, 8.4, "red", (-0.35, 0.15, 0.7, 0.92))
    p.dots("red.0", "14-17,14")
    p.outline()
    p.fill(p.ellipse(10.6, 17, 1.8, 2.2), "cream.4")
    return twinkle(p, 26, 11, "gold.4", 2)


RELICS = (foil_wrapper, dull_whetstone, wooden_dice, bamboo_skewer, rubber_band, old_watering_can, seed_pouch, copper_ladle, clover, cork,
          bottle_cap, chipped_cup, lucky_stub, apple_corer, twin_stem, honeycomb, silver_spoon, iron_whetstone, surgeon_grip, silk_glove,
          egg_carton, crystal_jar, duck_timer, frost_lens, torn_jackpot, gold_tooth, steel_cleaver, golden_dice, chef_sharpener,
          greenhouse_glass, fairy_can, double_yolk, sugar_tower, double_print, piggy_bank, master_blade, smith_axe, queen_comb,
          rainbow_seed, side_plate, grandma_jar, golden_ticket, eternal_pot, star_crumb, last_cherry)


def make():
    for relic in RELICS:
        relic().save("Relics/Icons/" + relic.__name__)
