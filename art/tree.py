"""The pictures of the skill tree: 16 x 16 for its nodes, 24 x 24 for the big ones, 8 x 8 for the badges in their corners."""

import cutlery
import fruit
import hud
import minion
from pixels import Picture

KEY = {"O": "ink", "W": "steel.4", "w": "steel.3", "S": "steel.2", "s": "steel.1", "D": "steel.0",
       "Y": "gold.4", "y": "gold.3", "g": "gold.2", "G": "gold.1",
       "R": "red.3", "r": "red.2", "q": "red.1", "Q": "red.0", "P": "rose.4", "p": "rose.3", "j": "rose.2", "J": "rose.1",
       "L": "green.4", "N": "green.3", "n": "green.2", "m": "green.1",
       "B": "water.3", "b": "water.2", "v": "water.1", "V": "water.0",
       "z": "brown.4", "K": "brown.3", "k": "brown.2", "x": "brown.1", "C": "cream.4", "c": "cream.3", "t": "cream.2", "T": "cream.1",
       "E": "grape.4", "U": "grape.3", "u": "grape.2", "e": "grape.1", "H": "orange.4", "A": "orange.3", "a": "orange.2", "h": "orange.1"}

NODES = {
    "tree_gold": """
...OOOOO........
..OYYyygO.......
..OygggGO.......
..OYYyygOOOOOO..
..OygggGOYYyygO.
..OYYyygOygggGO.
..OygggGOYYyygO.
..OYYyygOygggGO.
..OygggGOYYyygO.
..OYYyygOygggGO.
..OygggGOYYyygO.
..OYYyygOygggGO.
..OygggGOYYyygO.
..OGGGGGOGGGGGO.
...OOOOO.OOOOO..
""",
    "tree_weight": """
.....OOOOOO.....
....OwwwwSsO....
....OwOOOOsO....
....OSO..OsO....
....OSOOOOsO....
...OOSwwSSsOO...
..OSwwSSSSSssO..
..OwwSSSSSSssO..
.OSwSSSSSSSSssO.
.OSSSSSSSSSSssO.
.OSSSSSSSSSsssO.
.OSSSSSSSSssssO.
..OsSSSSssssDO..
...OOOOOOOOOO...
""",
    "tree_crit": """
.....OOOOOO.....
...OOrrrrrrOO...
..OrrCCCCCCrqO..
..OrCCrrrrCCqO..
.OrCCrrrrrrCCqO.
.OrCrrCCCCrrCqO.
.OrCrrCyyCrrCqO.
.OrCrrCygCrrCqO.
.OrCrrCCCCrrCqO.
.OrCCrrrrrrCCqO.
..OrCCrrrrCCqO..
..OrrCCCCCCqqO..
...OOqqqqqqOO...
.....OOOOOO.....
""",
    "tree_supercrit": """
.....OOOOOO.....
...OOAAAAAAOO...
..OAHHHHHHHHaO..
.OAHHHHHHHHHHaO.
.OAHHHkkkkHHHaO.
OAHHHkKKkkxHHHaO
OAHHkKKkKkkxHHaO
OAHHkKkkkkkxHHaO
OaHHkkkKkkxxHHhO
OaHHHkkkkxxHHHhO
.OaHHHxxxxHHHhO.
.OaHHHHHHHHHHhO.
..OhaHHHHHHahO..
...OOhhhhhhOO...
.....OOOOOO.....
""",
    "tree_cursor": """
....OOOOOO......
..OOBBbbbbOO....
.OBBOOOOOObvO...
.ObO......OvO...
OBO...OO...ObO..
ObO..OWwO..ObO..
ObO..OWwO..OvO..
ObO..OWwOOOOvO..
ObO..OWwWwWwOO..
.ObOOOWwWwWwwO..
.OvbOWWWWWWWwO..
..OOOwWWWWWwwO..
....OOwWWWwwO...
......OOOOOO....
""",
    "tree_autotrigger": """
.......OO.......
......OLNO......
.....OLNNnO.....
....OLNNNNnO....
....OOOLnOOO....
......OLnO......
......OOOO......
....OO.OO.OO....
...OwsOwsOwsO...
...OwsOwsOwsO...
...OwSwwSSSsO...
...OwwwSSSssO...
....OOwSssOO....
......OSsO......
......OSsO......
......OOOO......
""",
    "tree_honey": """
....OOOOOOOO....
...OrCCrrCCqO...
..OrrCCrrCCrqO..
..OOOOOOOOOOOO..
...OyAAAAAAaO...
..OyHAAyAAAAaO..
.OyHAAAyyAAAAaO.
.OyHAAAyAAAAAaO.
.OyAAAAAAAAAahO.
.OAAAAAAAAAAahO.
.OaAAAAAAAAahhO.
..OaaAAAAaahhO..
...OhaaaahhhO...
....OOOOOOOO....
""",
    "tree_shard": """
.OO.........OO..
.OWOO.....OOBO..
..OWWO...OBBbO..
..OWwwO.OBBbO...
...OwwO.ObbO....
...OwsO..OO.....
....OO..........
........OOO.....
..OO...OWwwO....
.OBBO..OWWwwO...
.ObBBO..OWWwwO..
..ObbO...OWwwsO.
...OO.....OwwsO.
...........OOOO.
""",
    "tree_minicut": """
.........OOOO...
........OWWwwO..
.......OWWwwsO..
.......OWwwwsO..
.......OwwwssO..
.......OwwssO...
......OwsOOO....
.....OwsO.......
....OwsO........
...OwsO.........
..OwsO..........
.OwwsO..........
.OwsO...........
..OO............
""",
    "tree_crepe": """
...OOO...OOO....
..OrrqOOOrrqO...
.OOrqCCCCCrqOO..
OCCCCCCCCCCCCtO.
OzCCCCCCCCCCtKO.
OzzzzzzzzzzzzKO.
.OzTzzzTzzzTKO..
.OzzzTzzzTzzKO..
..OzzzzTzzzKO...
..OzTzzzzTzKO...
...OzzzTzzKO....
...OzzzzzzKO....
....OzzTzKO.....
.....OzzKO......
......OKO.......
.......O........
""",
    "tree_flip": """
............OOO.
...........OWwO.
..........OWWsO.
.........OWWsO..
........OWWsO...
.......OWWsO....
......OWWsO.....
.OO..OWWsO......
.OyOOWWsO.......
.OyyOwsO........
..OgyOO.........
..OkOggyO.......
.OkxO.OggO......
OkxO...OO.......
OxO.............
.O..............
""",
    "tree_seed": """
..........OOO...
........OOzzzO..
.......OzzKKKO..
......OzzKxKKO..
.....OzzKKxKKO..
....OzzKKxKKkO..
...OzzKKxKKKkO..
...OzKKKxKKkO...
..OzzKKxKKKkO...
..OzKKxKKKkO....
..OzKKxKKkO.....
..OKKKKkkO......
..OkkkkOO.......
...OOOO.........
""",
    "tree_garden": """
..OOO.....OOO...
.OLNNO...ONNNO..
.ONNnNO.OLNNnO..
..OnnNNOONnnO...
...OOOnmnOOO....
......OmO.......
......OmO.......
..OOOOOOOOOOO...
..OARaaaaaahO...
..OOOOOOOOOOO...
...OAaaaaahO....
...OAaaaaahO....
...OaaaaahhO....
....OOOOOOO.....
""",
    "tree_golden_fruit": """
.......OO.OOO...
.......OxOLNNO..
.......OxNNnO...
...OOOOOxOOOO...
..OYYyyOOyyygO..
.OYWWyyyyyyygGO.
.OYWyyyyyyyygGO.
.OYyyyyyyyyyyGO.
.OyyyyyyyyyygGO.
.OyyyyyyyyyggGO.
..OyyyyyyyygGO..
..OyyyyyygggGO..
...OgyyygggGO...
....OOOOOOOO....
""",
    "tree_kill": """
.......OO.......
.......OxO......
...OOOOOxOOOO...
..ORrrrrrrrrqO..
...ORrrrrrrqO...
....OtCCCCtO....
.....OCCxCO.....
.....OCxCCO.....
.....OCCCtO.....
....OtCCCCtO....
...ORrrrrrrqO...
..ORrrrrrrqqO...
...OOqqqqqOO....
.....OOOOO......
""",
    "tree_zone": """
......O.........
.....OYO....O...
......O....OYO..
..O.........O...
.OYO.OOO........
..OOOpppOOO.OO..
.OpPPppppppOpjO.
OpPPppppppppOOO.
OppppppppppppjO.
.OOppppppppppjjO
.OppppppppjjjjO.
..OOjjpjjjOOOO..
....OOjjOO......
......OO........
""",
    "tree_charm": """
.....OOOOOO.....
....OGO..OGO....
....OgO..OgO....
.....OgOOGO.....
......OgGO......
.....OOyyOO.....
...OOYyyyygOO...
..OYyyOOOOyygO..
..OyyOEUuuOygO..
..OyyOUUueOygO..
..OyyOuueeOggO..
..OgyyOOOOggGO..
...OOgggggGOO...
.....OOOOOO.....
""",
    "tree_final": """
.......OO.......
......OYgO......
......OygO......
....OOOOOOOO....
...OYYyyyyggO...
..OYYyyyyyyggO..
.OYYyyyyyyyyggO.
.OYyyyyyyyyyggO.
OYyyyyyyyyyyyggO
OyyyyyyyyyyygggO
OOOOOOOOOOOOOOOO
OWwwwwwwwwwwSSsO
.OOOOOOOOOOOOOO.
""",
    "tree_thump": """
.......OO.......
..O...OyyO...O..
.OyO..OyyO..OyO.
.OyyO.OyyO.OyyO.
..OyyOOggOOyyO..
...OggO..OggO...
....OO....OO....
OOOOOOOOOOOOOOOO
OzKKKKKKKKKKKKkO
OkkkkkkkkkkkkkxO
OOOOOOOOOOOOOOOO
..OkO......OkO..
..OkO......OkO..
..OkO......OkO..
..OOO......OOO..
""",
    "tree_splash": """
......OOO.......
.....OYygO......
.OO..OygGO..OO..
OYgO..OOO..OYgO.
OygO.......OygO.
.OO..OOOOO..OO..
....OYYyyyO.....
...OYyyyyygO....
...OYygGyygO....
...OYygGyygO....
...OyygGyggO....
...OyyyygggO....
....OgggGGO.....
.....OOOOO......
""",
    "tree_mine": """
............OO..
...........OYYO.
..........OOyO..
.........OnOO...
.......OOnmO....
......ONnnmO....
.....ORrnnqO....
....ORRrrrqO....
...ORRrrrrqO....
..ORRrrrrqO.....
.ORRrrrrqO......
.ORrrrrqO.......
ORrrrqqO........
OrrqqOO.........
.OOOO...........
""",
    "tree_zap": """
........OOOOOO..
.......OYYyygO..
......OYYyygO...
.....OYYyygO....
....OYYyygO.....
...OYYyyyOOOO...
..OYYyyyyyyygO..
..OOOOOyyyygO...
.....OyyyygO....
....OyyygO......
....OyygO.......
...OyygO........
...OygO.........
..OygO..........
..OgO...........
...O............
""",
    "tree_lamp": """
.....OOOOOO.....
....OYYyyygO....
...OYYyyyyygO...
...OYyyyyyygO...
..OYYyyyyyyygO..
..OYyyyyyyyggO..
..OOOOOOOOOOOO..
...Y..OKkO..Y...
..Y...OKkO...Y..
.Y....OKkO....Y.
......OKkO......
.....OOKkOO.....
....OzKKKkkO....
....OOOOOOOO....
""",
    "tree_pot": """
....OOOOOOOO....
..OORRrrrRrrOO..
.OBOrrRrrrrqObO.
.OBBOOOOOOOObvO.
OOBBbbbbbbbbvvOO
ObOBbbCbbCbbvOvO
ObOBbCCCCCCbvOvO
OOOBbCCCCCCbvOOO
..ObbbCCCCbbvO..
..ObbbbCCbbvvO..
..ObbbbbbbvvvO..
...OvbbbvvvvO...
....OOOOOOOO....
""",
    "tree_feather": """
............OOO.
..........OOWWO.
........OOWWWwO.
.......OWWWWwO..
......OWWWWwSO..
.....OWWWwWSO...
....OWWWwWwSO...
....OWWwWwSO....
...OWWwWwSOO....
...OWwWwSO......
...OwWwOO.......
..OsOOO.........
.OsO............
OsO.............
OO..............
""",
    "tree_minion": """
......OO.OO.....
...OOONnONnOO...
..ONNnNNnNnnmO..
..OORnNnrnmrOO..
.ORRrrnrrrnrqqO.
.ORyrrrrrrryrqO.
ORrrOrrrrrOrrqqO
ORrrOrryrrOrrqqO
ORrrOrrrrrOrrqqO
.OrpprOOOrpprqO.
.OryrrrrrrrrqqO.
..OrrrryrrrqqO..
...OrrrrrrqqO...
....OOqqqqOO....
...OQqOOOOQqO...
....OO....OO....
""",
    "tree_shelf": """
..OO........OO..
.OLNO..OO..OLNO.
.ONnOOOLNOOONnO.
..OmO.ONnO.OmO..
OOOOOOOOmOOOOOOO
OzKKKKKKKKKKKKkO
OkkkkkkkkkkkkkxO
OOOOOOOOOOOOOOOO
.OaaO.OaaO.OaaO.
..OO...OO...OO..
""",
}

# One fruit in many coats: skin from light to dark, and what lies on it.
COAT = """
.......OO.OOO...
.......OxONNNO..
.......OxNNnO...
...OOOOOxOOOO...
..O1122OO2223O..
.O11222222223 O.
.O1122222222 3O.
.O12222222222 O.
.O2222222222 3O.
.O222222222333O.
..O2222222233O..
..O2222223333O..
...O33333333O...
....OOOOOOOO....
""".replace(" ", "3")
COATS = {
    "tree_sugar": (("rose.4", "rose.3", "rose.2"), {"W": "3,6 5,8 8,6 10,9 7,11 4,11 11,7"}),
    "tree_frost": (("steel.4", "water.3", "water.2"), {"W": "2-4,5 9-12,5 4,8 3-5,9 4,10 9,9 8-10,10 9,11"}),
    "tree_honeyfruit": (("gold.4", "orange.3", "orange.2"), {"H": "2-6,5 3,6 3,7 5,6 9-12,5 10,6 10,7 10,8", "h": "4,9 11,10"}),
    "tree_fizzy": (("green.4", "green.3", "green.2"), {"C": "4,6 7,8 10,6 5,10 9,11 8,5 11,9 3,8"}),
    "tree_bumper": (("grape.4", "grape.3", "grape.2"), {"Y": "7,6 7,7 6-8,8 4-10,9 6-8,10 7,11 7,12"}),
}
BASKET = """
......OO........
.....OOxOOO.OO..
..OOOxOrRrOOYyO.
.OppjONnrqOUOygO
OppjjONNnOUUuOgO
OOOOOOOOOOOOOOOO
OzKzKzKzKzKzKzkO
.OkzkzkzkzkzkxO.
.OzkzkzkzkzkzxO.
..OkzkzkzkzkxO..
..OOOOOOOOOOOO..
"""

BADGES = {
    "mult": "OOO..OOO\nOCCOOCCO\nOOCCCCOO\n..OCCO..\n..OCCO..\nOOCCCCOO\nOCCOOCCO\nOOO..OOO",
    "range": "OOO..OOO\nOBBOOBBO\nOBOOOOBO\n.OO..OO.\n.OO..OO.\nOBOOOOBO\nOBBOOBBO\nOOO..OOO",
    "speed": "OO.OO...\nOLOOLO..\nOLLOLLO.\n.OLLOLLO\n.OnnOnnO\nOnnOnnO.\nOnOOnO..\nOO.OO...",
    "pct": "OOO..OOO\nOCCOOCCO\nOCCOCCO.\nOOOCCOO.\n.OOCCOOO\n.OCCOCCO\nOCCOOCCO\nOOO..OOO",
    "clock": ".OOOOOO.\nOCCOCCCO\nOCCOCCCO\nOCCOCCCO\nOCCOOOCO\nOCCCCCCO\nOtCCCCtO\n.OOOOOO.",
    "plus": "..OOOO..\n..OLNO..\nOOOLNOOO\nOLLNNNNO\nOnnNNnnO\nOOONnOOO\n..OnnO..\n..OOOO..",
    "split": "OO....OO\nOAOOOOAO\nOAAOOAAO\n.OAAAAO.\n..OAAO..\n..OAaO..\n..OaaO..\n..OOOO..",
    "burst": "O..OO..O\nOO.OYOOO\n.OYWWAO.\nOAWWWrrO\nOAWWrrrO\n.OArrqO.\nOOOrqOOO\nO..OO..O",
    "burst_x": "OO....OO\nOROOOOrO\n.ORRRrO.\n.ORWWrO.\n.ORWWrO.\n.OrrrqO.\nOrOOOOqO\nOO....OO",
    "coin": "..OOOO..\n.OYyyyO.\nOYyyyygO\nOYyGgygO\nOYyGgygO\nOyyyyggO\n.OggggO.\n..OOOO..",
    "ticket": "........\nOOOOOOOO\nOpppppjO\n.OpyypO.\n.OpyypO.\nOpjjjjJO\nOOOOOOOO\n........",
    "gear": "..OOOO..\nOOOwwOOO\nOwwwwSSO\nOOwOOSOO\nOOwOOSOO\nOwSSSSsO\nOOOSsOOO\n..OOOO..",
    "tag": "...OOOOO\n..OCCCCO\n.OCCOOCO\nOCCCOOCO\nOCCCCCCO\nOtCCCCO.\n.OtCCO..\n..OOO...",
    "key": ".OOO....\nOYyyO...\nOyOyOOOO\nOyyyyyyO\n.OOOOgOO\n.....OgO\n.....OOO",
    "eye": ".OOOOOO.\nOrCCCCrO\nOCrrrrCO\nOCrCCrCO\nOCrCCrCO\nOCrrrrCO\nOrCCCCqO\n.OOOOOO.",
    "shard": "....OOO.\n..OOBBO.\n.OBBbO..\n.OBbOOOO\nOOOOOWwO\nOWwOOwwO\nOwwO.OO.\n.OO.....",
    "pit": "..OOOO..\n.OHHHHO.\nOHHkkHaO\nOHkKkkaO\nOHkkkxaO\nOHHkxaaO\n.OaaaaO.\n..OOOO..",
    "seed": "....OOO.\n..OOzzKO\n.OzzKxkO\n.OzKxKkO\nOzKxKkO.\nOKxKkO..\nOkkOO...\n.OO.....",
    "leaf": "....OOOO\n..OOLNNO\n.OLNNnNO\n.ONNnNNO\nONNnNNO.\nONnNNnO.\nOnOnnO..\n.O.OO...",
}

# The first four goods of the last shelf, all of gold.
CABINET = """
.OOOOOOOOOOOOOOOOOOOOOO.
OYYyyyyyyyyyyyyyyyyygggO
OOOOOOOOOOOOOOOOOOOOOOOO
.OYyyyyyyyyOOyyyyyyyygO.
.OyOOOOOOOOOOOOOOOOOOgO.
.OyOxxxxxxOOOOxxxxxxOgO.
.OyOxWxWxxOOOOxxWWxxOgO.
.OyOxWxWxxOOOOxWWwwxOgO.
.OyOxwwwxxOOOOxWwwsxOgO.
.OyOxxwxxxOOOOxxwsxxOgO.
.OyOxxwxxxOOOOxxwsxxOgO.
.OyOxxwxxxOOOOxxwsxxOgO.
.OyOxxsxxxOOOOxxssxxOgO.
.OyOOOOOOOOOOOOOOOOOOgO.
.OyyyyyygOgyYOgOgyyyygO.
.OyOOOOOOOOOOOOOOOOOOgO.
.OyyyyyyyyyyyyyyyyyyygO.
.OyyyyyyyOOOOOOyyyyyggO.
.OyyyyyyyyyyyyyyyyyyggO.
.OggggggggggggggggggGGO.
..OOOOOOOOOOOOOOOOOOOO..
..OGO..............OGO..
..OOO..............OOO..
"""
CROWN = """
...........OO...........
..........OWrO..........
..........OrqO..........
.OO........OO........OO.
OBbO......OYgO......OBbO
ObvO......OygO......ObvO
.OOO.....OYyygO.....OOO.
.OyO.....OYyygO.....OyO.
.OYyO...OYyyyygO...OygO.
.OYyyO..OYyyyygO..OyygO.
.OYyyyOOYyyyyyygOOyyygO.
.OYyyyyYyyyyyyyyyyyyygO.
.OYyyyyyyyyyyyyyyyyyygO.
.OYyyyyyyyyyyyyyyyyyggO.
.OyyyyyyyyyyyyyyyyyyggO.
.OOOOOOOOOOOOOOOOOOOOOO.
.OYyNNyyyOWrOyyyyNNyygO.
.OyyNmyyyOrqOyyyyNmyggO.
.OggggggggggggggggggGGO.
..OOOOOOOOOOOOOOOOOOOO..
"""


def small(rows):
    lines = rows.strip("\n").split("\n")
    height, width = len(lines), max(len(line) for line in lines)
    size = 8 if width <= 8 else 16
    return Picture(size, size).rows(rows, KEY, (size - width) // 2, (size - height) // 2)


def coat(shades, marks):
    picture = Picture(16, 16).rows(COAT, KEY | dict(zip("123", shades)), 0, 1)
    for letter, places in marks.items():
        inside = Picture(16, 16).dots(KEY[letter], places)
        picture.fill(inside.solid & picture.solid, KEY[letter])
    return picture


def forks(*pieces, size=16):
    """Pieces of cutlery side by side, tips down."""
    picture = Picture(size, size)
    gap = 1
    width = sum(piece.width for piece in pieces) - gap * (len(pieces) - 1)
    x = (size - width) // 2
    for piece in pieces:
        picture.stamp(piece, x, (size - piece.height) // 2)
        x += piece.width - gap
    return picture


# Two of these find room side by side.

SLIM_FORK = """
.443.
.432.
.432.
.432.
.432.
..3..
..3..
..3..
..3..
..3..
.432.
44332
4.3.2
4.3.2
4.3.2
4.3.2
4.3.2
4.3.2
4.3.2
4.3.2
3.2.1
"""

SLIM_KNIFE = """
.hhi.
hhii.
hrij.
.hij.
44322
44332
44332
44332
.4332
.4332
.4332
..432
...32
....2
"""


def fork(metal=cutlery.METAL):
    return cutlery.outlined(cutlery.without(SLIM_FORK, 2, 3, 4, 7, 8, 13, 14), metal)


def tall_fork(metal=cutlery.METAL):
    return cutlery.outlined(SLIM_FORK, metal)


def knife():
    return cutlery.outlined(SLIM_KNIFE, cutlery.METAL | cutlery.WOOD)


# The big ones.

def bitten_strawberry():
    p = fruit.strawberry()
    bite = p.ellipse(21, 9, 4.6, 4.6) | p.ellipse(20, 15.5, 3.6, 3.6)
    flesh = (p.ellipse(21, 9, 6.2, 6.2) | p.ellipse(20, 15.5, 5.2, 5.2)) & p.solid
    p.fill(flesh & (p.y > 5), "rose.4")
    p.fill(flesh & (p.y > 5) & (p.x + p.y > 27), "rose.3")
    p.clear(bite)
    return p.fill(p.rim() & bite, "ink")


def ring(p, radius, width, shades):
    band = p.ellipse(11.5, 11.5, radius, radius) & ~p.ellipse(11.5, 11.5, radius - width, radius - width)
    p.fill(band, shades[1])
    p.fill(band & (p.x + p.y < 18), shades[0])
    return p.fill(band & (p.x + p.y > 28), shades[2])


def touch():
    p = ring(Picture(24, 24), 10.6, 2, ("water.3", "water.2", "water.1")).outline()
    return p.stamp(Picture(16, 16).rows(hud.HAND, hud.GLOVE), 5, 4)


def golden_touch():
    p = Picture(24, 24)
    for x0, y0, x1, y1 in ((2, 4, 5, 6.5), (21, 4, 18, 6.5), (1, 11.5, 4, 11.5), (22, 11.5, 19, 11.5), (3, 19, 5, 17.5), (20, 19, 18, 17.5)):
        p.fill(p.line(x0, y0, x1, y1, 1.6), "gold.4")
    p.outline()
    return p.stamp(Picture(16, 16).rows(hud.HAND, hud.GLOVE | {"w": "gold.3", "s": "gold.2", "r": "gold.1", "l": "gold.1", "d": "gold.0"}), 5, 4)


def target():
    p = Picture(24, 24)
    for radius, name in ((10.6, "red"), (8.2, "cream"), (5.8, "red"), (3.4, "cream")):
        disc = p.ellipse(11.5, 11.5, radius, radius)
        p.fill(disc, name + (".2" if name == "red" else ".4"))
        p.fill(disc & (p.x + p.y > 28), name + (".1" if name == "red" else ".2"))
    p.fill(p.ellipse(11.5, 11.5, 1.6, 1.6), "gold.2")
    return p.outline()


def peach():
    p = Picture(24, 24)
    p.round(p.ellipse(11.5, 12, 10.6, 10.2), (11.5, 12), (10.6, 10.2), ("orange.0", "orange.1", "orange.2", "orange.3"), (-0.3, 0.1, 0.6))
    p.fill(p.ellipse(11.5, 12, 8.6, 8.2), "orange.4")
    p.fill(p.ellipse(11.5, 12.4, 5.8, 6), "orange.3")
    p.round(p.ellipse(11.5, 12.6, 4.4, 5), (11.5, 12.6), (4.6, 5.2), ("brown.0", "brown.1", "brown.2", "brown.3"), (-0.1, 0.35, 0.85))
    p.dots("gold.4", "11,8 12,9 11,10 10,11 11,12 12,13 11,14 12,15 11,16 11,17")
    return p.outline()


def friend():
    p = Picture(24, 24)
    foot = Picture(6, 4).rows(".oooo.\norsrdo\norrrdo\n.oooo.", {"o": "ink", "r": "red.1", "s": "red.2", "d": "red.0"})
    for x in (5, 13):
        p.stamp(foot, x, 19)
    body = Picture(19, 18).rows(minion.BODY, minion.KEY, 1, 1).outline()
    return p.stamp(body, 2, 3).stamp(Picture(10, 4).rows(minion.EYES, {"i": "ink", "w": "cream.4"}), 6, 9)


def splinters():
    p = Picture(24, 24)
    for points, light, shade in ((((2, 1), (10, 8), (6, 13)), "steel.4", "water.3"), (((21, 1), (22, 8), (13, 11)), "water.3", "water.2"),
                                 (((12, 12), (22, 17), (18, 23)), "steel.4", "steel.2"), (((1, 16), (10, 15), (5, 23)), "water.3", "water.1")):
        shape = p.polygon(*points)
        p.fill(shape, shade)
        middle = tuple(sum(point[axis] for point in points) / 3 for axis in (0, 1))
        p.fill(shape & p.polygon(points[0], points[1], middle), light)
    return p.outline()


def jar():
    p = Picture(24, 24)
    p.round(p.ellipse(11.5, 14.5, 9.6, 8.6), (11.5, 14), (9.8, 9), ("orange.1", "orange.2", "orange.3", "orange.4"), (-0.15, 0.3, 0.86))
    p.fill(p.polygon((7, 7), (9, 7), (9, 13), (7, 12)) | p.polygon((12, 7), (15, 7), (15, 17), (12, 15)), "gold.3")
    p.dots("gold.4", "7,8 7,9 12,8 12,9 12,10 12,11")
    lid = p.polygon((3.5, 7.5), (6, 1.5), (17, 1.5), (19.5, 7.5))
    p.fill(lid, "cream.4")
    p.fill(lid & ((p.x - (p.y - 4) * (p.x - 11.5) * 0.06) // 2 % 2 == 0), "red.2")
    p.fill((p.y == 6) & (p.x > 4) & (p.x < 19), "red.1")
    return p.outline()


def blade():
    p = Picture(24, 24)
    edge = p.polygon((9, 12), (19, 1), (22.5, 0.5), (22, 4), (11.5, 14.5))
    p.fill(edge, "steel.3")
    p.fill(edge & (p.x + p.y < 22.5), "steel.4")
    p.fill(edge & (p.x + p.y > 24), "steel.2")
    p.fill(p.line(5.5, 9.5, 14, 18, 2.6), "gold.3")
    p.fill(p.line(11, 15.5, 14, 18.5, 2), "gold.2")
    p.fill(p.line(8, 15.5, 4, 19.5, 2.8), "red.2")
    p.fill(p.ellipse(2.8, 20.8, 2, 2), "gold.3")
    p.dots("water.2", "13,10 14,9 15,8 16,7 17,6 18,5")
    return p.outline()


def crepe():
    p = Picture(24, 24)
    fold = p.polygon((1, 9), (22, 9), (12, 23.5), (10.5, 23.5))
    p.fill(fold, "brown.4")
    p.fill(fold & (p.x - 11.5 > (23 - p.y) * 0.45), "brown.3")
    p.dots("brown.3", "5,12 9,13 13,11 8,17 12,16 15,14 10,20 6,10")
    for x in (3.5, 8, 13, 18, 20):
        p.round(p.ellipse(x, 7.5, 3.2, 2.8), (x, 7.5), (3.2, 2.8), ("cream.2", "cream.4"), (0,))
    for x, y in ((6.5, 3.8), (15.5, 3.8)):
        p.round(p.ellipse(x, y, 3, 3), (x, y), (3, 3), ("red.1", "red.2", "red.3"), (0, 0.75))
    p.dots("green.2", "6,1 7,1 15,1 16,1").dots("gold.4", "5,4 7,5 14,4 16,5")
    return p.outline()


def sprout():
    p = Picture(24, 24)
    p.fill(p.line(11.5, 6, 11.5, 14, 1.8), "green.1")
    fruit.leaf(p, 11.5, 9, 2, 2.5, 7)
    fruit.leaf(p, 11.5, 8, 21.5, 1.5, 7)
    p.fill(p.polygon((5, 16), (18.5, 16), (16.5, 23), (7, 23)), "orange.2")
    p.fill(p.polygon((5, 16), (9, 16), (9.5, 23), (7, 23)), "orange.3")
    p.fill(p.polygon((15, 16), (18.5, 16), (16.5, 23), (14.5, 23)), "orange.1")
    p.fill((p.x >= 4) & (p.x <= 19) & (p.y >= 13) & (p.y <= 15), "orange.2")
    p.dots("orange.3", "4-8,13 4,14").dots("orange.1", "17-19,15 19,14").dots("brown.0", "6-17,16")
    return p.outline()


def cloche():
    p = Picture(24, 24)
    dome = p.ellipse(11.5, 17.5, 10.2, 12) & (p.y < 18)
    p.round(dome, (11.5, 15), (10.4, 12), ("gold.1", "gold.2", "gold.3", "gold.4"), (-0.15, 0.25, 0.86))
    p.fill(p.ellipse(11.5, 3.8, 2.2, 2), "gold.3")
    p.fill((p.y >= 19) & (p.y <= 20) & (p.x >= 1) & (p.x <= 22), "steel.3")
    p.dots("steel.4", "1-12,19").dots("steel.1", "16-22,20")
    p.outline()
    return p.dots("ink", "1-22,18")


def beyond():
    """A way out of the kitchen: night in a ring, and one star."""
    p = Picture(24, 24)
    p.fill(p.ellipse(11.5, 11.5, 10.6, 10.6), "grape.2")
    p.fill(p.ellipse(10.5, 10.5, 9.4, 9.4), "grape.3")
    p.fill(p.ellipse(11.5, 11.5, 8.6, 8.6), "grape.0")
    p.fill(p.ellipse(13, 13, 6.6, 6.6), "grape.1")
    for reach, width, name in ((7.5, 1.1, "gold.3"), (5, 2, "gold.4")):
        star = (abs(p.x - 11.5) / reach) ** 0.6 + (abs(p.y - 11.5) / reach) ** 0.6 < 1
        p.fill(star, name)
    p.dots("cream.4", "11-12,11 11-12,12").dots("grape.4", "6,7 17,6 16,17 6,16 8,19")
    return p.outline()


BIG = {"tree_bite": bitten_strawberry, "tree_touch": touch, "tree_target": target, "tree_peach": peach, "tree_friend": friend,
       "tree_splinters": splinters, "tree_jar": jar, "tree_blade": blade, "tree_crepe_big": crepe, "tree_sprout": sprout,
       "tree_cloche": cloche, "tree_beyond": beyond,
       "tree_stack": lambda: forks(tall_fork(), tall_fork(cutlery.GOLD), tall_fork(), size=24),
       "tree_cabinet": lambda: Picture(24, 24).rows(CABINET, KEY), "tree_crown": lambda: Picture(24, 24).rows(CROWN, KEY, 0, 2),
       "tree_golden_touch": golden_touch}

SMALL = {"tree_cut_fork": lambda: forks(fork()), "tree_forks": lambda: forks(fork(), fork()),
         "tree_places": lambda: forks(fork(), knife()), "tree_merge": lambda: forks(fork(), fork(cutlery.GOLD)),
         "tree_gilding": lambda: forks(fork(cutlery.GOLD)), "tree_ticket": lambda: Picture(16, 16).stamp(hud.ticket(), 0, 2),
         "tree_golden_jam": lambda: Picture(16, 16).rows(hud.JAM, hud.GLASS | {"w": "gold.4", "j": "gold.3", "J": "gold.2"}, 1, 0),
         "tree_basket": lambda: small(BASKET)}


def make():
    for name, rows in (NODES | BADGES).items():
        small(rows).save("Art/Tree/" + name)
    for name, (shades, marks) in COATS.items():
        coat(shades, marks).save("Art/Tree/" + name)
    for name, draw in (SMALL | BIG).items():
        draw().save("Art/Tree/" + name)
