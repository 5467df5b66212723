"""The file that outlives the server: records in SQLite, each as JSON under its kind and key."""

import json
import sqlite3
from pathlib import Path
from typing import Any

from plain import from_plain, to_plain

SECONDS_FOR_LOCK = 3  # the server before this one may still be ending


class StorageError(Exception):
    """Its text is for the player."""


class Storage:
    """One server at a time has the file. Each save is written whole or not at all."""

    def __init__(self, path: Path) -> None:
        self.path = path
        try:
            self.database = sqlite3.connect(path, timeout=SECONDS_FOR_LOCK)
            self.database.executescript(
                """PRAGMA locking_mode = EXCLUSIVE;
                PRAGMA synchronous = FULL;
                BEGIN EXCLUSIVE;
                CREATE TABLE IF NOT EXISTS records (kind TEXT, key TEXT, value TEXT, PRIMARY KEY (kind, key));
                COMMIT;"""
            )
            (verdict,) = self.database.execute("PRAGMA integrity_check(1)").fetchone()
            if verdict != "ok":
                raise damaged(path, " ".join(verdict.split()))
            rows = self.database.execute("SELECT kind, key, CAST(value AS BLOB) FROM records ORDER BY rowid")
            self.stored: dict[tuple[str, str], bytes] = {(kind, key): value for kind, key, value in rows}
        except (sqlite3.Error, UnicodeError) as error:
            raise self._explained(error) from error

    def load(self, kind: str, key_type: type, value_type: type) -> dict:
        """The records of a kind, in the order in which they came."""
        try:
            texts = {key: text for (other, key), text in self.stored.items() if other == kind}
            return {key_type(key): from_plain(value_type, json.loads(text)) for key, text in texts.items()}
        except (ValueError, TypeError, LookupError, RecursionError) as error:
            raise damaged(self.path, f"{kind}: {error}") from error

    def save(self, **kinds: dict[Any, Any]) -> None:
        """Makes these the file's records. Only what differs is written, which is mostly one or none."""
        texts = {(kind, str(key)): text_of(value) for kind, each in kinds.items() for key, value in each.items()}
        if texts == self.stored:
            return
        gone = self.stored.keys() - texts.keys()
        changed = [(*name, text.decode()) for name, text in texts.items() if text != self.stored.get(name)]
        try:
            with self.database:
                self.database.executemany("DELETE FROM records WHERE kind = ? AND key = ?", gone)
                self.database.executemany(
                    "INSERT INTO records VALUES (?, ?, ?) ON CONFLICT (kind, key) DO UPDATE SET value = excluded.value",
                    changed,
                )
        except sqlite3.Error as error:
            raise self._explained(error) from error
        self.stored = texts

    def _explained(self, error: Exception) -> StorageError:
        match getattr(error, "sqlite_errorcode", sqlite3.SQLITE_CORRUPT) & 0xFF:  # without its details
            case sqlite3.SQLITE_BUSY:
                return StorageError(f"{self.path} is in use: is the game running already?")
            case sqlite3.SQLITE_CORRUPT | sqlite3.SQLITE_NOTADB | sqlite3.SQLITE_ERROR:
                return damaged(self.path, error)
        return StorageError(f"{self.path} can't be written: {error}")


def text_of(value: Any) -> bytes:
    return json.dumps(to_plain(value), separators=(",", ":"), check_circular=False).encode()


def damaged(path: Path, reason: Any) -> StorageError:
    return StorageError(f"{path} is damaged ({reason}). Put a copy in its place, or remove it to start anew.")
