"""Why requests are refused. The client explains each code to the player."""

import enum


class Result(enum.IntEnum):
    EXPLAINED = 1  # by a text
    NO_GUILD = 34
    GUILD_FULL = 35
    NO_RIGHTS = 36
    GUILD_NAME = 37
    IN_A_GUILD = 38
    LOCKED = 52
    THERE_ALREADY = 54
    NOT_READY = 55
    NOT_THERE = 56
    AT_MOST = 61
    NO_ROOM = 82
    FEW_ITEMS = 83
    NO_TRIES = 84
    FEW_SWEEP_TICKETS = 85
    FEW_GUILD_COINS = 86
    FEW_MATERIAL_1 = 87
    FEW_MATERIAL_2 = 88
    FEW_STARS = 89
    FEW_WORLD_BOSS_COINS = 91
    LITTLE_STAMINA = 92
    LITTLE_GOLD = 93
    FEW_JEWELS = 94
    FEW_BATTLE_COINS = 95
    TOO_LONG = 115
    FAILED = 120
    SUCCESS = 255


class Refused(Exception):
    """Nothing has changed, and the reply is this code, with a text where that explains it."""

    def __init__(self, result: Result, text: str = "") -> None:
        super().__init__(result.name)
        self.result, self.text = result, text
