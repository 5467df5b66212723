"""Head and shoulders of the battle's figures, for the portraits that all screens show."""

import pathlib
from functools import cache

from figure_source import Cast
from images import Layer, parse_size

FOLDER = pathlib.Path(__file__).parent.parent / "content/figures"
VIEW = "-39 -63 82 82"  # round the head's joint
SHOULDERS = "translate(0 61) scale(1.25)"


@cache
def cast():
    return Cast(FOLDER)


def parse_portrait(words):
    """FIGURE SIZE [costume N]"""
    name = words.next("the figure's name")
    if name not in cast().blocks["figure"]:
        raise words.error(f"there is no figure '{name}'")
    figure = cast().figure(name)
    width, height = parse_size(words)
    costume = words.number("its number") if words.accept("costume") else 0
    colours = figure.colours | figure.costumes.get(costume, {})

    torso, head = (cast().drawings.painted(figure.wears.get(slot, ()), colours) for slot in ("torso", "head"))
    return Layer("cutout", (VIEW, f'<g transform="{SHOULDERS}">{torso}</g>{head}'), width, height, "white")
