"""Particle effects: content/particles/*.txt, one file for each.

One property a line, with its spread behind +-, and how it changes over a particle's
life behind "to". Lengths are design units, times real seconds. Angles count from
the right against the clock. What a line leaves out is 0, and so is a missing line.

    picture glow 64 amber       any picture, see images.py
    additive                    light that is added to what lies below
    particles 60                in the air at once
    lasts 1.5                   seconds of emission; without this line it never ends
    spread 30 10                half the size of the place where they start
    life 0.8 +- 0.2
    size 40 +- 10 to 8 +- 2     WIDTHxHEIGHT too
    turn 0 +- 180 to 360        of the picture, with the clock
    colour gold to blood
    alpha 100 to 0
    angle 90 +- 20              in which they fly
    speed 60 +- 20
    gravity 0 40                x, y; up is positive
"""

import io
import re
import struct

from images import draw, parse_picture, parse_shape
from paint import parse_colour, rgb
from source import Words, read_lines

PACE = 5  # the game runs effects this much faster than its clock
ENDLESS = -1


def pack_effect(path, icons, font):
    return Effect(path, icons).pack(font)


class Effect:
    def __init__(self, path, icons):
        self.values = {}
        self.colours = ["white", "white"]
        self.alphas = [100, 100]
        self.picture = None
        self.icons = icons
        self.is_additive = False
        for line, text in read_lines(path):
            words = Words(path, line, text)
            self.read(words)
            words.end()

    def read(self, words):
        name = words.next("a property")
        if name == "picture":
            self.picture = parse_picture(words, parse_shape(words), self.icons, lambda: False)
        elif name == "additive":
            self.is_additive = True
        elif name == "colour":
            self.colours = span(words, parse_colour)
        elif name == "alpha":
            self.alphas = span(words, lambda w: w.number("the alpha", 0, 100))
        elif name in ("spread", "gravity"):
            self.values[name] = words.decimal("x"), words.decimal("y")
        elif name in ("size", "turn"):
            read = size if name == "size" else number
            self.values[name], self.values[name + " end"] = span(words, lambda w: varied(w, read))
        elif name in ("particles", "lasts", "life", "angle", "speed"):
            self.values[name] = varied(words, number)
        else:
            raise words.error(f"there is no property '{name}'")

    def pack(self, font):
        value, spread = self.value, self.spread
        (width, height), size_spread = self.values.get("size", ((32, 32), 0))
        (end_width, end_height), end_spread = self.values.get("size end", ((width, height), 0))
        gravity, area = self.values.get("gravity", (0, 0)), self.values.get("spread", (0, 0))
        no_spread = no_pull = (0, 0, 0, 0)
        no_circling = (0, 0, 0, 0, 0, 0, 0)
        no_frames = (0, 0, 0, 0)  # of a picture that is a strip of them

        # "hundredths" hold fractions, "whole" do not. The order is the file's.
        hundredths, whole = lambda *v: [round(part * 100) for part in v], lambda *v: [round(part) for part in v]
        fields = (
            hundredths(value("speed") / PACE, spread("speed") / PACE)
            + hundredths(value("life") * PACE, spread("life") * PACE)
            + hundredths(size_spread, width, end_width, end_spread, height, end_height)
            + whole(*no_pull)
            + whole(value("turn end"), spread("turn end"), value("turn"), spread("turn"))
            + whole(*no_circling)
            + whole(value("angle"), spread("angle"))
            + hundredths(*(part / PACE**2 for part in gravity))
            + whole(value("particles") or 30)
            + hundredths(value("lasts") * PACE if "lasts" in self.values else ENDLESS)
            + hundredths(*self.colour(0), *no_spread, *self.colour(1), *no_spread)
            + hundredths(*area)
            + whole(self.is_additive, 0, 0, self.picture is not None)  # 0: they fly, and again and again
            + whole(*no_frames)
        )
        data = b"PDD6" + struct.pack(f">{len(fields)}i", *fields)
        if self.picture:
            encoded = io.BytesIO()
            draw([self.picture], self.icons, font)[0].save(encoded, "PNG")
            data += struct.pack(">i", len(encoded.getvalue())) + encoded.getvalue()
        return data

    def value(self, name):
        return self.values.get(name, (0, 0))[0]

    def spread(self, name):
        return self.values.get(name, (0, 0))[1]

    def colour(self, end):
        return [part / 255 for part in rgb(self.colours[end])] + [self.alphas[end] / 100]


def number(words):
    return words.decimal("the value")


def size(words):
    word = words.next("the size")
    found = re.fullmatch(r"(\d+)(?:x(\d+))?", word)
    if not found:
        raise words.error(f"'{word}' is no size, such as 40 or 40x60")
    return int(found[1]), int(found[2] or found[1])


def varied(words, read):
    value = read(words)
    return value, words.decimal("the spread") if words.accept("+-") else 0


def span(words, read):
    """The value at the start of a particle's life and at its end."""
    start = read(words)
    return [start, read(words) if words.accept("to") else start]
