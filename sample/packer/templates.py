"""Lines that several frames or sets share.

    template wheel x turn               a name and its parameters, up to "end"
      picture wheel at $x -30 turn $turn
    end
    use wheel -80 120                   its lines, with these words for $x and $turn
    include vehicle                     the lines of sets/templates/vehicle.ani

A template may hold anything from one object to many rows, and may use others. Those
need only be there when it is used, so a layout can leave them to the set that uses it.
"""

import re

from source import SourceError, read_lines

DEEPEST = 10


def expanded_lines(path, folder):
    """The lines of a set, each with the number of the line in it that brought it.
    The folder holds what it may include."""
    return Templates(path, folder).expand(read_lines(path), 0)


class Templates:
    def __init__(self, path, folder):
        self.path, self.folder = path, folder
        self.known = {}  # parameters and lines, by name

    def expand(self, lines, depth):
        for line, text in lines:
            command, *words = re.findall(r'"[^"]*"|\S+', re.sub(r"\s#.*", "", text))
            if command not in ("template", "use", "include"):
                yield line, text
            elif not words:
                raise SourceError(self.path, line, f"'{command}' needs a name")
            elif depth > DEEPEST:
                raise SourceError(self.path, line, f"'{words[0]}' leads back to itself")
            elif command == "template":
                self.known[words[0]] = words[1:], self.body(line, lines)
            else:
                texts = self.filled(line, *words) if command == "use" else self.included(line, words[0])
                yield from self.expand(((line, text) for text in texts), depth + 1)

    def body(self, start, lines):
        texts = []
        for _, text in lines:
            if text.strip() == "end":
                return texts
            texts.append(text)
        raise SourceError(self.path, start, "a template has no end")

    def filled(self, line, name, *words):
        if name not in self.known:
            raise SourceError(self.path, line, f"there is no template '{name}'")
        parameters, texts = self.known[name]
        if len(words) != len(parameters):
            raise SourceError(self.path, line, f"'{name}' needs: {' '.join(parameters) or 'nothing'}")
        values = dict(zip(parameters, words))
        return [re.sub(r"\$(\w+)", lambda found: values.get(found[1], found[0]), text) for text in texts]

    def included(self, line, name):
        path = self.folder / f"{name}.ani"
        if not path.exists():
            raise SourceError(self.path, line, f"there is no {path}")
        return [text for _, text in read_lines(path)]
