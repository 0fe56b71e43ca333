"""What the game plays for each picture below docs/, and which part of the screen is kept."""

from saves import TOOLS

# Sweeps over the cutlery until it stands all over the field. Screens of 3200 × 1800 show it large: the field alone fills the picture.
FIELD = 3200, 1800


def spread(scale, times=6):
    ways = (1300, 700, 1900, 1100), (1900, 700, 1300, 1100), (1300, 900, 1900, 900), (1500, 600, 1700, 1300), (1200, 800, 2000, 1000), (2000, 700, 1100, 1200)
    return "wait 0.5\n" + "".join(f"sweep {' '.join(str(int(place * scale)) for place in way)} 0.3\nwait 0.7\n" for way in ways[:times])


SHOTS = {
    # The first boss falls: a strawberry tears through the pineapple, and forks fly.
    "store/boss": {
        "save": {"level": 9, "cutlery": (20, 11, 7)}, "screen": FIELD, "cut": (670, 356), "seed": 15,
        "script": spread(1) + "bring fruit\nwait 0.97" + "".join(f"\nsweep {x} 600 {x + 100} 1600 0.08" for x in (1900, 1700, 1500, 1300)),
    },
    # The whole table is sucked into the pot, cutlery first.
    "store/pot": {
        "save": {"level": 37, "cutlery": (20, 18, 16, 14, 12, 10, 8), "jam": 500}, "screen": (3200, 1800), "cut": (610, 640), "seed": 12,
        "script": spread(1, 2) + "move 20 1700\nbring ascension\nwait 3.4",
    },
    # Late play: all seven tools on worn gold, and a great sword in the air.
    "store/gold": {
        "save": {"level": 53, "cutlery": (6, 5, 5, 4, 4, 3, 3), "tree": (("first_bite", 1), ("flip", 1), ("minions", 1), ("minion_more", 2))},
        "screen": FIELD, "cut": (520, 225), "seed": 8,
        "script": spread(1) + "move 100 1700\nwait 5\nbring flip\nwait 1\nbring flip\nwait 0.5" + "\nbring flip\nwait 0.13" * 7,
    },
    # The hamster on the hill of fruit, and the golden window that it looks at.
    "store/planets": {"screen": (2880, 1620), "cut": (570, 275), "name": (520, 70, 5), "script": "wait 0.5\nbring planets\nwait 3"},
    # For the README: an apple tears through a strawberry.
    "game": {
        "save": {"level": 18, "cutlery": (14, 9, 7, 4), "jam": 139}, "screen": (1600, 900), "seed": 4,
        "script": spread(0.5) + "bring fruit" + "".join(f"\nsweep {x} 300 {x + 50} 800 0.08" for x in (950, 890, 830, 770)),
    },
}
