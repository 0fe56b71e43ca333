"""Saves of players who know everything, so that nobody explains anything in the picture."""

TOOLS = "fork spatula knife kunai machete chainsaw trident".split()
TAUGHT = ("v1 intro tut.throw tut.ascend tut.tree tip.jam tip.shop tip.honey tip.flip tip.upgrade tip.open_upgrades tip.auto tip.boss tip.click "
          "spot.retrace tip.feat.honey_unlock tip.feat.cutlery_merge tip.feat.garden_unlock tip.feat.flip_unlock tip.feat.crepe_unlock").split()


def save(level=0, cutlery=(), tree=(), **more):
    """`cutlery` counts the tools, the smallest first; `level` counts from 0."""
    return {"version": 27, "gold": 1000, "upgradesUnlocked": True, "totalAscensions": 3, "bestLevelIndex": 75, "highestLevelIndex": 75,
            "levelIndex": level, "seenTips": ["divir." + tip for tip in TAUGHT],
            "cutleryCounts": [{"id": tool, "level": count} for tool, count in zip(TOOLS, cutlery)],
            "treeLevels": [{"id": node, "level": count} for node, count in tree]} | more
