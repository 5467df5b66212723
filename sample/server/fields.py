"""The fields of messages, all little-endian."""

import struct
from dataclasses import dataclass, field
from itertools import accumulate

SUCCESS = 255  # the result code of a request that worked
LONGEST_TEXT = 1023  # the client misreads what follows a longer one


class MessageError(Exception):
    """A request that isn't made as it should be."""


@dataclass
class Fields:
    """A message being written. Each call adds all values that it is given."""

    data: bytearray = field(default_factory=bytearray)
    sizes: list[int] = field(default_factory=list)  # of each value in it

    def u8(self, *values: int) -> "Fields":
        return self._add("B", values)

    def u16(self, *values: int) -> "Fields":
        return self._add("H", values)

    def u32(self, *values: int) -> "Fields":
        return self._add("I", values)

    def u64(self, *values: int) -> "Fields":
        return self._add("Q", values)

    def i8(self, *values: int) -> "Fields":
        return self._add("b", values)

    def i16(self, *values: int) -> "Fields":
        return self._add("h", values)

    def flag(self, *values: bool) -> "Fields":
        return self._add("?", values)

    def text(self, *values: str) -> "Fields":
        for value in values:
            data = value.encode()
            if len(data) > LONGEST_TEXT:
                raise ValueError(f"a text of {len(data)} bytes is too long for a message")
            self.u16(len(data)).data += data
            self.sizes[-1] += len(data)
        return self

    def split(self) -> list[bytes]:
        """The bytes of each value."""
        return [bytes(self.data[end - size : end]) for size, end in zip(self.sizes, accumulate(self.sizes))]

    def _add(self, kind: str, values: tuple[int, ...]) -> "Fields":
        self.data += struct.pack(f"<{len(values)}{kind}", *values)
        self.sizes += [struct.calcsize(f"<{kind}")] * len(values)
        return self


def success() -> Fields:
    """A reply that worked, up to its fields."""
    return Fields().u16(SUCCESS)


class Request:
    """A message from the client, read field by field."""

    def __init__(self, body: bytes) -> None:
        self.body = body
        self.at = self.id = 0
        self.id = self.u16()

    def u8(self) -> int:
        return self._take(1)[0]

    def u16(self) -> int:
        return int.from_bytes(self._take(2), "little")

    def u32(self) -> int:
        return int.from_bytes(self._take(4), "little")

    def u64(self) -> int:
        return int.from_bytes(self._take(8), "little")

    def flag(self) -> bool:
        return self.u8() != 0

    def text(self) -> str:
        return self._take(self.u16()).decode(errors="replace")

    def _take(self, size: int) -> bytes:
        data = self.body[self.at : self.at + size]
        if len(data) < size:
            raise MessageError(f"request {self.id} ends early")
        self.at += size
        return data
