"""What the answers to requests work on."""

import time
from dataclasses import dataclass, field
from pathlib import Path

from account import Account
from connection import Connection

ZONE = 9 * 3600  # the game's time is Korea's
EPOCH = 116444736000000000  # 1970 in ticks of 100 ns since 1601


@dataclass
class World:
    """What all connections share."""

    fixed_time: int | None = None
    patch_folder: Path | None = None
    port: int = 0
    download_port: int = 0
    accounts: dict[str, Account] = field(default_factory=dict)

    def now(self) -> int:
        seconds = time.time() if self.fixed_time is None else self.fixed_time
        return (int(seconds) + ZONE) * 10_000_000 + EPOCH


@dataclass
class Session:
    """One connection, and who plays on it once that is known."""

    world: World
    connection: Connection
    account: Account | None = None
