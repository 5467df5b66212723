"""The game's time: ticks of 100 ns since 1601 in Korea. Days start there at multiples of DAY."""

import datetime
import time

SECOND = 10_000_000
MINUTE = 60 * SECOND
HOUR = 60 * MINUTE
DAY = 24 * HOUR
ZONE = 9 * HOUR
EPOCH = 116444736000000000  # 1970


def game_time(seconds: float | None = None) -> int:
    """Of a Unix time, or of now."""
    return int(time.time() if seconds is None else seconds) * SECOND + ZONE + EPOCH


def date_of(time: int) -> datetime.datetime:
    return datetime.datetime(1601, 1, 1) + datetime.timedelta(seconds=time // SECOND)


def month_of(time: int) -> int:
    return date_of(time).month
