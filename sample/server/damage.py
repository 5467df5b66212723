"""Spoils messages on their way out, to see what a client makes of them."""

import random
from collections import Counter

from fields import LONGEST_TEXT, Fields, success
from messages import Message, Notice

FIRST_OF_GAME = 0x100C  # the account; what comes before names a server to look up
TEXTS = [b"", b"%s%n%d", b"<cff0000>", b"</c><", b"\n\n", b"\xed\x95", b"\xff" * 40, b"W" * LONGEST_TEXT]


class Damage:
    """Its chance is its own: the game goes as it would without."""

    def __init__(self, seed: int) -> None:
        self.random = random.Random(seed)
        self.notices: dict[int, Fields] = {}  # the last of each kind

    def done_to(self, messages: list[Message]) -> list[Message]:
        """Most are spoiled, and now and then an earlier notice comes again."""
        self.notices.update(message for message in messages if message[0] in list(Notice))
        if messages and self.notices and self.random.random() < 0.3:
            messages = [*messages, self.random.choice(list(self.notices.items()))]
        return [(id, self._spoiled(fields) if id >= FIRST_OF_GAME else fields) for id, fields in messages]

    def _spoiled(self, message: Fields) -> Fields:
        fields = message.split()
        code = fields.pop(0) if fields[:1] == [success().data] else b""  # or nobody would read on
        if not fields:
            return message
        ways = [self._cut, self._flipped, self._extreme, self._all_wrong, b"".join]
        [way] = self.random.choices(ways, weights=[1, 1, 6, 2, 1])
        return Fields(bytearray(code + way(fields)))

    def _cut(self, fields: list[bytes]) -> bytes:
        data = b"".join(fields)
        return data[: self.random.randrange(len(data))]

    def _flipped(self, fields: list[bytes]) -> bytes:
        data = bytearray(b"".join(fields))
        for _ in range(self.random.randint(1, 4)):
            data[self.random.randrange(len(data))] ^= self.random.randint(1, 255)
        return data

    def _extreme(self, fields: list[bytes]) -> bytes:
        """Counts, indexes and kinds are short, and often at the start: those are chosen most. The
        entries of a list, known by the same sizes around them, share their chance."""
        sizes = [min(len(field), 5) for field in fields]
        shapes = [tuple(sizes[max(at - 1, 0) : at + 3]) for at in range(len(sizes))]
        alike = Counter(shapes)
        weights = [(3 if at < 10 else 1) / size / alike[shapes[at]] for at, size in enumerate(sizes)]
        count = self.random.randint(1, min(2 + len(fields) // 2, 20))
        for at in self.random.choices(range(len(fields)), weights, k=count):
            fields[at] = self._in_place_of(fields[at], fields)
        return b"".join(fields)

    def _all_wrong(self, fields: list[bytes]) -> bytes:
        """Codes, amounts, times and texts. Those are no counts, so all of it is read."""
        return b"".join(
            self._in_place_of(field, fields) if len(field) > 2 and self.random.random() < 0.3 else field
            for field in fields
        )

    def _in_place_of(self, field: bytes, fields: list[bytes]) -> bytes:
        size = len(field)
        if size > 2 and int.from_bytes(field[:2], "little") == size - 2 and all(field[2:]):
            text = self.random.choice(TEXTS)
            return len(text).to_bytes(2, "little") + text

        span = 1 << 8 * size
        value = int.from_bytes(field, "little")
        other = int.from_bytes(self.random.choice([each for each in fields if len(each) == size]), "little")
        values = [0, -1, span // 2 - 1, span // 2, value - 1, value + 1, other, self.random.randrange(40)]
        return (self.random.choice(values) % span).to_bytes(size, "little")
