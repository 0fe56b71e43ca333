"""The seven pieces of cutlery, upright and tip down, each larger than the one before.

On the field their lowest fifth stands in the fruit: what tells one from the others has to be above that.

An icon is the same piece without some rows of its handle and blade, so that it fits 18 x 18.
"""

from pixels import Picture

METAL = {str(shade): f"steel.{shade}" for shade in range(5)}
GOLD = {str(shade): f"gold.{shade}" for shade in range(5)}
WOOD = {"h": "brown.3", "i": "brown.2", "j": "brown.1", "r": "gold.3"}
CORD = {"g": "green.3", "h": "green.2", "i": "green.1"}
GRIP = {"r": "red.3", "s": "red.2", "t": "red.1"}

FORK = """
..443..
..432..
..432..
...3...
...3...
...3...
...3...
...3...
.44332.
4443322
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
4.3.3.2
3.3.2.1
"""

SPATULA = """
...rrs...
...r.s...
...rss...
...rss...
...rst...
...sst...
....3....
....3....
.4443332.
444433322
44.3.3.22
44.3.3.22
44.3.3.22
44.3.3.22
44.3.3.22
444433322
444433322
444333222
.4333222.
"""

KNIFE = """
....hhi.
....hhii
....hhij
....hrij
....hhij
.....hij
.....hrj
.....hij
....2221
43333332
43333332
.4333332
.4333332
.4333332
..433332
..433332
..433332
...43332
...43332
....4332
....4332
.....432
.....432
......42
......42
.......2
"""

KUNAI = """
....443....
...4...2...
...4...2...
...3...1...
....321....
....rst....
....str....
....rst....
....str....
....rst....
..2224111..
22222411111
22222411111
.222241111.
.222241111.
.222241111.
..2224111..
..2224111..
..2224111..
..2224111..
...22411...
...22411...
...22411...
...22411...
....241....
....241....
....241....
....241....
.....4.....
.....4.....
.....4.....
"""

MACHETE = """
.....ghhi
.....hhii
.....ghhi
.....hhii
.....ghhi
.....hhii
.....ghhi
.....hhii
.....2221
....44321
....44321
...443321
...443321
...443321
..4433321
..4433321
..4433321
.44333321
.44333321
.44333321
443333321
443333321
443333321
443333321
.44333321
.44333321
..4433321
...443321
....44321
.....4421
......421
........1
"""

CHAINSAW = """
...ddddddd...
..dd.....dd..
..d.......d..
.aaaaaaaaabb.
aabbbbbbbbbcc
abbbbbbbbbbcc
abwwwwbbbbbcc
abwkkwbbddbcc
abwwwwbbbbbcc
abbbbbbbddbcc
abbbbbbbbbbcc
bbbbbbbbddccc
.ccccccccccc.
...k43322k...
..tk43322k...
...k43322kt..
...k43322k...
..tk43322k...
...k43322kt..
...k43322k...
..tk43322k...
...k43322kt..
...k43322k...
..tk43322k...
...k43322kt..
...k43322k...
..tk43322k...
...k43322kt..
...kk332kk...
..t.kkkkk....
......t......
"""

TRIDENT = """
.......443.......
......44g32......
......4gff2......
......33f21......
.......321.......
.......432.......
.......rst.......
.......str.......
.......rst.......
.......str.......
.......rst.......
.......432.......
.......432.......
.......432.......
.......432.......
.......432.......
......44322......
.....444g322.....
..44444gff32222..
.444433gff333221.
.4433.33f32..321.
.432...432...321.
.432...432...321.
.432...432...321.
.432...432...321.
.432...432...321.
.432...432...321.
44332..432..33221
43332..432..43221
43321..432..43211
.432..44332..321.
.432..43332..321.
..3...43321...2..
..3....432....2..
.......432.......
........3........
........3........
"""


# Four pieces are too long to be cut short: their icons are drawn anew.

KNIFE_ICON = """
...hhi.
...hrij
...hhij
....hij
....hrj
....hij
4333332
4333332
.433332
.433332
..43332
..43332
...4332
....432
....432
.....42
"""

KUNAI_ICON = """
...443...
..4...2..
..3...1..
...321...
...rst...
...str...
..22411..
222241111
222241111
.2224111.
.2224111.
..22411..
..22411..
...241...
....4....
....4....
"""

MACHETE_ICON = """
...ghhi
...hhii
...ghhi
...hhii
...2221
...4321
..43321
..43321
.433321
.433321
4333321
4333321
4333321
.433321
..43321
....421
"""

TRIDENT_ICON = """
......4g2......
.....4gff2.....
...4444ff2221..
..443.432.321..
.443..432..321.
.43...432...21.
.43...432...21.
.43...432...21.
4432..432..4321
4332.44332.3321
.43..43332..21.
.4....432....1.
......432......
.......3.......
"""


def outlined(text, key):
    rows = text.strip("\n").split("\n")
    width = max(len(row) for row in rows)
    return Picture(width + 2, len(rows) + 2).rows(text, key, 1, 1).outline()


def without(text, *dropped):
    return "\n".join(line for row, line in enumerate(text.strip("\n").split("\n")) if row not in dropped)


MOTOR = {"a": "orange.3", "b": "orange.2", "c": "orange.1", "d": "steel.1", "w": "cream.3", "k": "steel.0", "t": "steel.4"}

# name, rows, colours, the icon's rows
PIECES = [
    ("fork", FORK, METAL, without(FORK, 2, 6, 7, 18, 19)),
    ("spatula", SPATULA, METAL | GRIP, without(SPATULA, 3, 7, 17)),
    ("knife", KNIFE, METAL | WOOD, KNIFE_ICON),
    ("kunai", KUNAI, METAL | GRIP, KUNAI_ICON),
    ("machete", MACHETE, METAL | CORD, MACHETE_ICON),
    ("chainsaw", CHAINSAW, METAL | MOTOR, without(CHAINSAW, 1, 5, 9, 10, 11, *range(18, 28))),
    ("trident", TRIDENT, GOLD | GRIP | {"g": "water.3", "f": "water.1"}, TRIDENT_ICON),
]

def flip_sword():
    """The great blade that turns the whole fruit over; tip down like the others."""
    p = Picture(27, 76)
    blade = p.polygon((8, 22), (19, 22), (19.6, 60), (13.5, 75), (7.4, 60))
    p.fill(blade, "steel.3")
    p.fill(blade & (p.x < 11), "steel.4")
    p.fill(blade & (p.x > 15), "steel.2")
    p.fill(blade & (p.x > 17.5), "steel.1")
    p.fill(blade & (p.y > 60) & (p.x > 13), "steel.2")
    p.fill((abs(p.x - 13) < 1.2) & (p.y > 26) & (p.y < 58), "water.2")
    p.fill((p.x == 13) & (p.y > 27) & (p.y < 57), "water.3")
    p.fill((abs(p.x - 13) <= 2) & (p.y >= 5) & (p.y <= 17), "red.2")
    for y in range(5, 18, 3):
        p.dots("red.3", f"11-12,{y}").dots("red.1", f"13-15,{y + 1}")
    guard = p.blob((1, 15), (6, 18), (13, 17), (20, 18), (25, 15), (24, 21), (18, 23), (13, 25), (8, 23), (2, 21))
    p.fill(guard, "gold.2")
    p.fill(guard & (p.y < 20), "gold.3")
    p.fill(guard & (p.y < 18.5) & (p.x < 12), "gold.4")
    p.fill(guard & (p.y > 21.5), "gold.1")
    p.round(p.ellipse(13, 3.6, 3, 2.8), (13, 3.6), (3.2, 3), ["gold.1", "gold.2", "gold.3", "gold.4"], (-0.2, 0.3, 0.8))
    p.fill(p.ellipse(13, 20, 2.6, 2.6), "ink")
    p.round(p.ellipse(13, 20, 1.9, 1.9), (13, 20), (2.2, 2.2), ["rose.1", "rose.2", "rose.4"], (0, 0.75))
    return p.outline().trimmed()


def make():
    flip_sword().save("Art/Cutlery/flip_sword", ppu=36)
    for name, text, key, icon in PIECES:
        outlined(text, key).save(f"Art/Cutlery/{name}", ppu=36)
        outlined(icon, key).save(f"Art/Cutlery/{name}_icon", ppu=36)
