"""The names under which the client asks for movements, and which of the 24 clips answers to each."""

FPS = 30
ACTS = ("BREATH_A", "ATTACK_A0", "ATTACK_A1", "BREATH_B", "ATTACK_B0", "ATTACK_B1")
WEAPONS = {  # standing ready, first and second blow
    "SWORD": (32, 33, 34), "DAGGER": (32, 39, 34), "DUAL": (32, 34, 33), "SWORD2H": (32, 51, 34), "BLUNT": (32, 33, 34),
    "BLUNT2H": (32, 51, 34), "AXE": (32, 33, 34), "SPEAR": (32, 75, 34), "POLEARM": (32, 75, 51), "NAKED": (7, 87, 88),
    "SHIELD": (7, 87, 34)}
SKILLS = {"AXE": (34, 33, 51, 34), "DAGGER": (39, 34), "DUAL": (34, 33), "BLUNT": (33, 34, 51, 33), "POLEARM": (75, 51),
          "SPEAR": (75, 34),
          "SWORD": (33, 34, 75, 51), "AXE2H": (51, 34), "SWORD2H": (51, 34)}
OTHERS = {
    0: ("BREATH",), 1: ("WALK",), 2: ("RUN",), 3: ("WALK_BACKWARD",), 4: ("STRUCK0", "STRUCK1", "STRUCK2"), 7: ("GUARD",),
    8: ("DEAD_NEATLY", "DEAD_KNOCKDOWN", "DEAD_ROLL"), 11: ("SITDOWN",), 12: ("SITDOWN_BREATH",), 13: ("STANDUP",),
    34: ("ATTACK_WITH_WEAPON_WHEN_MOVE",), 87: ("ATTACK_WITH_NAKED_WHEN_MOVE",),
    16: [f"SPELLMAGIC{number}_A" for number in range(5)], 17: [f"SPELLMAGIC{number}_B" for number in range(5)],
    26: ("SHOOT_ARROW_A", "SHOOT_QUARREL_A", "SHOOT_JAVELIN_A", "BOW_ATTACK_B0"),
    27: ("SHOOT_ARROW_B", "SHOOT_QUARREL_B", "SHOOT_JAVELIN_B", "BOW_ATTACK_B1"),
    32: ("BOW_BREATH", "CROSS_BOW_BREATH", "LAUNCHER_BREATH", "BOW_BREATH_B"),
    104: [f"GREETING{number}" for number in range(3)], 107: [f"WAR_CRY{number}" for number in range(5)]}


def _all():
    """(state, number of its clip)"""
    for number, states in OTHERS.items():
        yield from ((state, number) for state in states)
    for weapon, numbers in WEAPONS.items():
        yield from ((f"{weapon}_{act}", numbers[place % 3]) for place, act in enumerate(ACTS))
    for weapon, numbers in SKILLS.items():
        yield from ((f"SKILL_{weapon}{place}", number) for place, number in enumerate(numbers))


def manifest(race, clips):
    """What the client knows of each state: its clip, how long it lasts and when it strikes, in frames."""
    known = {int(clip.name.split("_")[0]): (clip.seconds * FPS, clip.loops, clip.strike) for clip in clips}
    rows = []
    for state, number in _all():
        frames, loops, strike = known[number]
        rows.append({"name": "ANI_" + state, "index": number, "start": 0, "end": round(frames), "fps": FPS,
                     "blend": 0.15 if strike else 0.25,
                     "strike0": round(frames * strike), "strike1": 0, "loop": loops})
    return {"id": race, "clipCount": len(rows), "clips": rows}
