"""The hamster of the jam pot: sitting, breathing, talking, held up, running.

Cells of 64 x 64. The face fills the middle 28 x 28, which is also its portrait; it stands on row 45. Where the hand holds it
stands in the game's scene.
"""

from pixels import Picture, sheet

CELL = 64
LEFT, TOP = 18, 17

MOUTHS = {
    "closed": "b.bb.b\n.b..b.",
    "small": "iiiiii\n.irri.\n..ii..",
    "wide": "iiiiii\nirrrri\nirttri\n.iiii.",
    "oh": ".iiii.\n.irri.\n.irri.\n..ii..",
}

EYES = {
    "open": ".ii.\niwii\niiii\niibi\n.ii.",
    "wide": ".ii.\niwwi\niwii\niiii\niibi\n.ii.",
    "shut": "....\n....\n.ii.\ni..i",
}

FACE_KEY = {"i": "ink", "w": "cream.4", "b": "brown.2", "r": "red.1", "t": "rose.3", "n": "rose.2", "m": "rose.1"}


def ear(p, x, y):
    p.fill(p.ellipse(x, y, 3.6, 3.6), "fur.2")
    p.fill(p.ellipse(x - 0.5, y - 0.5, 2.8, 2.8), "fur.3")
    p.fill(p.ellipse(x + 0.3, y + 0.8, 1.9, 2.1), "rose.3")


def face(p, x, y, mouth, eyes="open"):
    """Eyes, cheeks, nose and mouth; (x, y) is the left eye's upper left corner."""
    for left in (x, x + 10):
        p.rows(EYES[eyes], FACE_KEY, left, y)
    p.dots("rose.3", f"{x - 2}-{x},{y + 6} {x + 13}-{x + 15},{y + 6}")
    p.rows("nnnn\n.mm.", FACE_KEY, x + 5, y + 4)
    p.rows(MOUTHS[mouth], FACE_KEY, x + 4, y + 6)


def figure(breath=0, mouth="closed", ears=(0, 0), eyes="open"):
    """Seen from the front. Breathed out the head sinks by a texel; an ear may be folded by a few."""
    p = Picture(28, 29)
    head = p.ellipse(13.5, 13.5 + breath, 12.2, 8.6)
    ear(p, 5.5 - ears[0], 5.5 + breath + ears[0])
    ear(p, 21.5 + ears[1], 5.5 + breath + ears[1])
    p.fill(p.rim(head) & p.solid, "fur.1")
    p.fill(p.ellipse(8.5, 27, 3.4, 1.4) | p.ellipse(18.5, 27, 3.4, 1.4), "rose.3")
    body = p.ellipse(13.5, 20.5, 9.6, 6.6)
    p.round(body, (13.5, 19), (12, 10), ["fur.0", "fur.1", "fur.2", "fur.3"], (-0.5, -0.05, 0.6))
    p.fill(p.ellipse(13.5, 24, 5.8, 3.6), "cream.3")
    # The cook's neckerchief.
    p.fill(body & (p.y > 20 + breath) & (p.y < 24 + breath), "red.2")
    p.fill(body & (p.y > 22 + breath) & (p.y < 24 + breath), "red.1")
    p.fill(p.polygon((9, 22 + breath), (18, 22 + breath), (13.5, 27)), "red.2")
    for x in (7, 20):
        paw = p.ellipse(x, 23.5 + breath, 2.1, 1.8)
        p.fill(p.rim(paw) & body, "fur.0")
        p.fill(paw, "fur.3")
    p.round(head, (13.5, 13.5 + breath), (12.4, 8.8), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.12, 0.5, 0.93))
    p.fill(head & (p.ellipse(13.5, 18.5 + breath, 9.6, 5.2) | p.polygon((11, 4), (16, 4), (14.6, 15), (12.4, 15))), "cream.3")
    p.fill(head & p.ellipse(13.5, 22.4 + breath, 9, 2.2), "cream.2")
    face(p, 7, 10 + breath, mouth, eyes)
    return p.outline()


def held(swing, kick):
    """Held up by the scruff: the body hangs down and swings, the feet kick."""
    p = Picture(34, 36)
    middle = 17.5
    ear(p, middle - 8, 7)
    ear(p, middle + 8, 7)
    head = p.ellipse(middle, 14.5, 12.2, 8.4) | p.polygon((middle - 5, 8), (middle, 0.5), (middle + 5, 8))
    p.fill(p.rim(head) & p.solid, "fur.1")
    hip = middle + swing
    for side in (-1, 1):
        lift = kick * side
        p.fill(p.line(hip + side * 4, 27, hip + side * 5 + swing, 31.5 - lift, 4.4), "fur.1")
        p.fill(p.ellipse(hip + side * 5 + swing, 32 - lift, 2.6, 1.6), "rose.3")
    body = p.blob((middle - 7, 19), (middle + 7, 19), (hip + 8.6, 25), (hip + 5, 29.4), (hip - 5, 29.4), (hip - 8.6, 25))
    p.round(body, (middle, 24), (11, 9), ["fur.0", "fur.1", "fur.2", "fur.3"], (-0.5, -0.05, 0.6))
    p.fill(body & p.ellipse(hip, 26, 5.4, 4.4), "cream.3")
    p.fill(body & (p.y > 21) & (p.y < 25), "red.2")
    p.fill(body & (p.y > 23) & (p.y < 25), "red.1")
    p.fill(p.polygon((middle - 4.5, 23), (middle + 4.5, 23), (middle + swing * 0.5, 28.5)), "red.2")
    for side in (-1, 1):
        paw = p.line(middle + side * 8, 24, middle + side * 10 + swing * 0.5, 27 + kick * side * 0.5, 3.6)
        p.fill(p.rim(paw) & body, "fur.0")
        p.fill(paw, "fur.3")
    p.round(head, (middle, 14.5), (12.4, 8.8), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.12, 0.5, 0.93))
    p.fill(head & (p.ellipse(middle, 19.5, 9.6, 5.2) | p.polygon((15, 5), (20, 5), (18.6, 16), (16.4, 16))), "cream.3")
    p.fill(head & p.ellipse(middle, 23.2, 9, 2.2), "cream.2")
    face(p, 11, 10, "oh", "wide")
    return p.outline()


def running(step):
    """From the side, to the left: stretched, gathered, stretched, gathered."""
    p = Picture(34, 29)
    bob = step % 2
    reach = (4, 0, -3, 0)[step]
    for x, way, shade in ((25, -reach, "fur.0"), (14, reach, "fur.0"), (23, reach, "fur.1"), (12, -reach, "fur.1")):
        foot = 26.5 - (2 if way < 0 else 0)
        p.fill(p.line(x, 21, x + way, foot - 1, 4), shade)
        p.fill(p.ellipse(x + way - 1, foot, 2.4, 1.3), "rose.3" if shade == "fur.1" else "rose.1")
    p.fill(p.ellipse(31, 18 - bob, 1.6, 1.6), "rose.3")
    body = p.ellipse(19, 16.5 - bob, 12.2, 8)
    p.round(body, (19, 16.5 - bob), (12.4, 8.4), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.2, 0.4, 0.9))
    p.fill(body & p.ellipse(17, 24 - bob, 10, 3.6), "cream.3")
    head = p.ellipse(11, 13 - bob, 9.6, 8.2)
    p.fill(body & p.ellipse(13.5, 15 - bob, 9.6, 8.4), "red.1")
    p.fill(body & p.ellipse(12.6, 14.4 - bob, 9.6, 8.4), "red.2")
    ear(p, 16, 5.4 - bob)
    p.fill(p.rim(head) & p.ellipse(16, 5.4 - bob, 3.6, 3.6), "fur.1")
    p.round(head, (11, 13 - bob), (9.8, 8.4), ["fur.1", "fur.2", "fur.3", "fur.4"], (-0.2, 0.4, 0.92))
    p.fill(head & p.ellipse(6, 18 - bob, 8.4, 5), "cream.3")
    p.rows(EYES["open"], FACE_KEY, 7, 9 - bob)
    p.dots("rose.3", f"9-11,{15 - bob}")
    p.dots("rose.2", f"1-2,{13 - bob} 2,{14 - bob}")
    p.dots("brown.1", f"3,{16 - bob} 4-5,{17 - bob} 6,{16 - bob}")
    return p.outline()


def cell(picture, x=LEFT, y=TOP):
    return Picture(CELL, CELL).stamp(picture, x, y)


HEARTS = """
.pp.pp..pp.pp
plppppp.plppp
ppppppp.ppppp
.ppppq...ppq.
..ppq.....q..
...q.........
"""

SWINGS = ((0, 1), (1, -1), (2, 1), (1, -1), (0, 1), (-1, -1), (-2, 1))


def make():
    cell(figure()).save("Art/Hamster/hamster")
    # A twitching ear comes with a blink.
    sheet([cell(figure(1))] + [cell(figure(breath, ears=ears, eyes="shut")) for breath in (0, 1) for ears in ((2, 0), (0, 2))]).save("Hamster/hammer_idle-Sheet")
    sheet([cell(figure(0, mouth)) for mouth in ("closed", "small", "wide", "small")]).save("Art/Hamster/speak")
    sheet([cell(held(*swing), 15, 11) for swing in SWINGS]).save("Art/Hamster/hang")
    sheet([cell(running(step), 16) for step in range(4)]).save("Art/Hamster/run")
    Picture(13, 6).rows(HEARTS, {"p": "rose.2", "l": "rose.4", "q": "rose.1"}).save("Hamster/divir_heart")
