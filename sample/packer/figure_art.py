"""What the battle's figures are drawn from: content/figures/*.svg.

Each group at the top of these files is one drawing, known by its id, with the joint that
carries it at 0 0 and no more than 160 from there. Limbs hang down, weapons point right.

Shapes have a dark outline. A fill or stroke without # is a colour of the figure, such as
"coat", or one as paint.py names them; such a fill is shaded, unless "-flat", "-dark" or
"-light" follows it. Classes say the rest:

    flat    no outline                  line    a thin line, no fill
    shade   darkens what lies below     edge    the outline alone
    shine   brightens it                glow    a light that fades from the middle
"""

import math
import re
from functools import cached_property
from xml.etree import ElementTree

import paint
from images import Layer, Picture
from source import SourceError

REACH = 160  # of a drawing, from its joint
INK = "#0d1012"
OUTLINED = f'stroke="{INK}" stroke-width="2.2" stroke-linejoin="round" stroke-linecap="round"'
CLASSES = {
    "flat": 'stroke="none"',
    "edge": 'fill="none"',
    "line": 'fill="none" stroke-width="1.3"',
    "shade": 'stroke="none" fill="#0a0814" opacity="0.26"',
    "shine": 'stroke="none" fill="#fff" opacity="0.3"',
}
PAINT = re.compile(r'(class="glow" )?(fill|stroke)="(?!none|#)(\w+)(?:-(flat|dark|light))?"')


class Drawings:
    def __init__(self, folder):
        self.shapes = {}
        for path in sorted(folder.glob("*.svg")):
            text = path.read_text(encoding="utf-8").replace(' xmlns="http://www.w3.org/2000/svg"', "")
            try:
                groups = ElementTree.fromstring(text)
            except ElementTree.ParseError as error:
                raise SourceError(path, error.position[0], error.msg) from None
            for group in groups:
                name = group.attrib.pop("id")
                self.shapes[name] = ElementTree.tostring(group, "unicode").strip()

    def __contains__(self, name):
        return name in self.shapes

    def colours_of(self, name):
        """Those that a figure has to give."""
        return {found[3] for found in PAINT.finditer(self.shapes[name]) if not paint.is_colour(found[3])}

    @cached_property
    def boxes(self):
        """Left, top, right and bottom of each drawing with its joint, found by drawing them all small."""
        coarse = 4
        side = 2 * REACH // coarse
        view = f"{-REACH} {-REACH} {2 * REACH} {2 * REACH}"
        white = [self.painted([name], dict.fromkeys(self.colours_of(name), "white")) for name in self.shapes]
        boxes = {}
        for name, drawn in zip(self.shapes, paint.draw_cutouts([(view, body, side, side) for body in white])):
            left, top, right, bottom = (edge * coarse - REACH for edge in drawn.getbbox() or [side // 2] * 4)
            boxes[name] = min(left, 0) - 2, min(top, 0) - 2, max(right, 0) + 2, max(bottom, 0) + 2
        return boxes

    def picture(self, names, colours, across, down):
        """The drawings over each other, with so many pixels for a unit, and the pivot at their joint."""
        lefts, tops, rights, bottoms = zip(*(self.boxes[name] for name in names))
        left, top = math.floor(min(lefts) * across), math.floor(min(tops) * down)
        width, height = paint.even(max(rights) * across - left), paint.even(max(bottoms) * down - top)
        view = f"{left / across:.3f} {top / down:.3f} {width / across:.3f} {height / down:.3f}"
        layer = Layer("cutout", (view, self.painted(names, colours)), width, height, "white")
        return Picture((layer,), pivot=(-left - width // 2, -top - height // 2))

    def painted(self, names, colours):
        gradients = {}

        def repaint(found):
            glows, attribute, name, tone = found.groups()
            colour = paint.rgb(colours.get(name, name))
            if tone or attribute == "stroke":
                toned = {"dark": paint.darker(colour, 0.42), "light": paint.lighter(colour, 0.45)}.get(tone, colour)
                return f'{attribute}="{code(toned)}"'
            key = ("glow" if glows else "lit") + bytes(colour).hex()
            gradients[key] = (glow if glows else lit)(key, colour)
            return f'{CLASSES["flat"] if glows else ""} fill="url(#{key})"'

        shapes = PAINT.sub(repaint, "".join(self.shapes[name] for name in names))
        shapes = re.sub(r'class="(\w+)"', lambda found: CLASSES[found[1]], shapes)
        return f"<defs>{''.join(gradients.values())}</defs><g {OUTLINED}>{shapes}</g>"


def code(colour):
    return "#" + bytes(colour).hex()


def lit(key, colour):
    """Lit from the front and above."""
    shadow = paint.mixed(colour, (16, 12, 36), 0.4)
    tones = (0, paint.lighter(colour, 0.22)), (0.45, colour), (1, shadow)
    stops = "".join(f'<stop offset="{offset}" stop-color="{code(tone)}"/>' for offset, tone in tones)
    return f'<linearGradient id="{key}" x1="0.9" y1="0.15" x2="0.05" y2="0.75">{stops}</linearGradient>'


def glow(key, colour):
    stops = "".join(
        f'<stop offset="{offset}" stop-color="{code(colour)}" stop-opacity="{opacity}"/>'
        for offset, opacity in ((0, 1), (0.5, 0.55), (1, 0))
    )
    return f'<radialGradient id="{key}">{stops}</radialGradient>'
