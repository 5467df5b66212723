"""One client's connection: the hello, the frames and the keys that change with each."""

import asyncio
import contextlib
import random
import struct
from dataclasses import dataclass, field

from cipher import decipher, encipher, key_of
from damage import Damage
from fields import Fields, MessageError, Request
from shared_keys import CLIENT_FRAME_MARKER

SERVER_FRAME_MARKER = CLIENT_FRAME_MARKER ^ 0xFFFF
LONGEST_BODY = 61436  # that the client takes
MOST_UNREAD = 1 << 20  # bytes that wait for a client before it counts as gone


@dataclass
class Faults:
    """What is ordered to go wrong."""

    silence: bool = False
    next: set[str] = field(default_factory=set)  # at the next chance, once
    closing: set[int] = field(default_factory=set)  # requests, closed on in place of a reply
    results: dict[int, Fields] = field(default_factory=dict)  # in place of a request's next reply
    damage: Damage | None = None

    def end(self) -> None:
        self.silence = False
        self.damage = None
        self.next.clear()
        self.closing.clear()
        self.results.clear()

    def happens(self, name: str) -> bool:
        """Whether this was ordered. It happens once."""
        ordered = name in self.next
        self.next.discard(name)
        return ordered


class Connection:
    def __init__(self, reader: asyncio.StreamReader, writer: asyncio.StreamWriter, faults: Faults) -> None:
        self.reader, self.writer, self.faults = reader, writer, faults
        self.client_key, self.server_key = random.getrandbits(32), random.getrandbits(32)

    def greet(self) -> None:
        """The first thing on a connection tells both keys, after the number of bytes to come."""
        if self.faults.silence:
            return
        length = 129 if self.faults.happens("bad-hello") else 10
        hello = struct.pack("<HHII", length, 0, self.client_key, self.server_key)
        self.writer.write(hello + bytes(length - 10))

    async def receive(self) -> Request | None:
        """The next request, or None when the client has gone."""
        try:
            first, second = struct.unpack("<HH", await self.reader.readexactly(4))
            if first ^ (self.client_key >> 16) != CLIENT_FRAME_MARKER:
                raise MessageError("a frame has a wrong marker")
            body = await self.reader.readexactly(first ^ second)
        except (asyncio.IncompleteReadError, ConnectionError):
            return None
        body = decipher(body, self.client_key)
        self.client_key = key_after(self.client_key)
        return Request(body)

    def send(self, messages: list[tuple[int, Fields]]) -> None:
        """In one write, or a game without a display would be frames ahead of a reply's notices. It waits
        for no client, since others may have caused them."""
        if self.faults.silence or self.is_closing() or not messages:
            return
        if self.writer.transport.get_write_buffer_size() > MOST_UNREAD:
            return self.writer.transport.abort()
        self.writer.write(b"".join(self._frame(*message) for message in messages))

    async def flush(self) -> None:
        """Who asks for much has to read it, too."""
        with contextlib.suppress(ConnectionError):  # the next receive tells that the client has gone
            await self.writer.drain()

    def is_closing(self) -> bool:
        return self.writer.is_closing()

    async def close(self) -> None:
        self.writer.close()
        with contextlib.suppress(ConnectionError):
            await self.writer.wait_closed()

    def _frame(self, id: int, fields: Fields) -> bytes:
        body = id.to_bytes(2, "little") + fields.data
        if len(body) > LONGEST_BODY:
            raise ValueError(f"message {id:#x} has {len(body)} bytes, too many for the client")
        marker = CLIENT_FRAME_MARKER if self.faults.happens("bad-marker") else SERVER_FRAME_MARKER
        first = marker ^ (self.server_key >> 16)
        frame = struct.pack("<HH", first, first ^ len(body)) + encipher(body, self.server_key)
        self.server_key = key_after(self.server_key)
        return frame


def key_after(key: int) -> int:
    """Each frame has a key of its own, which follows from the last one's."""
    return key_of(key.to_bytes(4, "little"))
