"""Writes an animation set in the game's format."""

import struct

from animations import EFFECT, FIXED_IMAGE, HOLD, IMAGE, PLAY, SHOW, Frame, Row
from source import SourceError

VERSION = 78
MOST_GROUPS, MOST_LINKS, MOST_EFFECTS = 20, 30, 30  # of a set
MOST_EMITTERS, MOST_PLAYS = 10, 50  # of a row


def pack_set(animation, sets, effects):
    """sets holds all sets by name, effects the names of all particle effects. The
    pictures that the set draws itself are added to its images."""
    return Packer(animation, sets, effects).pack()


class Numbers(dict):
    """Gives each new key the next number."""

    def __missing__(self, key):
        self[key] = len(self)
        return self[key]


class Packer:
    def __init__(self, animation, sets, effects):
        self.animation, self.sets, self.effects = animation, sets, effects
        self.groups, self.links, self.emitters, self.elements = Numbers(), Numbers(), Numbers(), Numbers()
        self.groups[animation.name]

    def error(self, message, line=1):
        return SourceError(self.animation.path, line, message)

    def pack(self):
        rows = [self.animation.rows.get(i, Row()) for i in range(count_of(self.animation.rows))]
        body = b"".join(map(self.pack_row, rows))
        for names, most, what in (
            (self.groups, MOST_GROUPS, "image groups"),
            (self.links, MOST_LINKS, "other sets"),
            (self.emitters, MOST_EFFECTS, "effects"),
        ):
            if len(names) > most:
                raise self.error(f"a set can use {most} {what}, not {len(names)}")

        box, hundred_percent, sizes = (0, 0, 0, 0), (100, 100), (0, 0)
        p0, p1, p2, p3 = self.animation.points  # the file has them in another order
        data = struct.pack("<3s3B", b"GAP", VERSION, len(rows), 0)
        data += struct.pack("<16i", *box, *p0, *p1, *p3, *p2, *hundred_percent, *sizes)
        data += struct.pack("<B", len(self.groups)) + b"".join(map(pack_text, self.groups))
        data += struct.pack("<i", len(self.links)) + b"".join(map(pack_text, self.links))
        data += struct.pack("<i", len(self.emitters)) + b"".join(map(pack_text, self.emitters))
        extra_names = shapes = 0
        data += struct.pack("<B", extra_names) + body + struct.pack("<H", len(self.elements))
        data += b"".join(struct.pack("<hhIhhB", *element) for element in self.elements)
        return data + struct.pack("<H", shapes)

    def pack_row(self, row):
        frames = [row.frames.get(i, Frame()) for i in range(count_of(row.frames))]
        things = [(place, thing) for frame in frames for place, thing in enumerate(frame.objects)]
        emitters = [thing for _, thing in things if thing.kind == EFFECT]
        if len(emitters) > MOST_EMITTERS:
            raise self.error(f"the frames of a row can hold {MOST_EMITTERS} effects together", emitters[-1].line)
        plays = {(place, thing.source, thing.index): thing for place, thing in things if thing.kind == PLAY}
        if len(plays) > MOST_PLAYS:
            raise self.error(f"the frames of a row can play {MOST_PLAYS} others", list(plays.values())[-1].line)

        skip, unused, loops = 0, 0, 1
        head = struct.pack("<4B", row.timeline, skip, unused, row.upper)
        head += struct.pack("<iiBB", row.parallax, row.delay, loops, len(frames))
        return head + b"".join(self.pack_frame(frame, row.timeline) for frame in frames)

    def pack_frame(self, frame, timeline):
        count = len(frame.objects)
        data = bytes([count])
        for number, thing in enumerate(frame.objects):
            if thing.parent >= count:
                raise self.error(f"the frame has no object {thing.parent} to move with", thing.line)
            children = [i for i, other in enumerate(frame.objects) if other.parent == number]
            data += self.pack_object(thing, children)
        order = [i for i in frame.order if i < count]
        data += bytes(order + [i for i in range(count) if i not in order])

        # In a timeline the hold is the frame's whole time, else what comes on top of the first delay.
        values = {HOLD: frame.lasts if timeline else frame.lasts - 1} | frame.values
        data += struct.pack("<20i", *(values.get(i, 0) for i in range(20)))

        data += bytes([len(frame.areas)])
        for area in frame.areas:
            left, top = area.x - area.width // 2, area.y - area.height // 2
            data += struct.pack("<4hB", left, top, left + area.width, top + area.height, area.type)
        return data

    def pack_object(self, thing, children):
        group, index = self.find_source(thing)
        data = struct.pack("<hhHH", thing.x, thing.y, group, index)
        data += struct.pack("<BH", (thing.kind + 1) % 256, self.elements[thing.element])
        data += bytes(round(part * 100 / 255) for part in thing.tint)
        data += struct.pack("<4h", thing.turn, *thing.scale, thing.alpha)
        data += struct.pack("<3Bbb", thing.mirrored, thing.upside_down, thing.visible, thing.parent, len(children))
        return data + bytes(children) + pack_text(thing.text) + struct.pack("<hhb", 0, 0, thing.big)  # 0: no tilt

    def find_source(self, thing):
        """Where the object comes from: a number among the set's names, and one there."""
        if thing.kind in (IMAGE, FIXED_IMAGE):
            return self.find_image(thing)
        if thing.kind == EFFECT:
            if thing.source not in self.effects:
                raise self.error(f"there is no effect '{thing.source}'", thing.line)
            return 0, self.emitters[thing.source]
        if thing.kind not in (SHOW, PLAY):
            return 0, 0

        row, frame = thing.index if thing.kind == SHOW else (thing.index, None)
        target = self.animation if thing.source == "self" else self.sets.get(thing.source)
        if not target or row not in target.rows or frame not in (None, *target.rows[row].frames):
            wanted = f"row {row}" if frame is None else f"frame {frame} in row {row}"
            raise self.error(f"there is no set '{thing.source}' with a {wanted}", thing.line)
        link = self.links["SELF" if thing.source == "self" else thing.source]
        return link, row if frame is None else row * 100 + frame

    def find_image(self, thing):
        if not isinstance(thing.source, str):
            images = self.animation.atlases[thing.atlas]
            return self.groups[images.name], images.add(thing.source)
        name, _, picture = thing.source.rpartition("/")
        owner = self.sets.get(name or self.animation.name)
        if not owner or picture not in owner.images.names:
            raise self.error(f"there is no picture '{thing.source}'", thing.line)
        return self.groups[owner.name], owner.images.names[picture]


def count_of(numbered):
    return max(numbered, default=-1) + 1


def pack_text(text):
    data = text.encode()
    return struct.pack(">I", len(data)) + data
