"""Reading the content sources line by line, with errors that name the place."""

import re

WORD = re.compile(r'"((?:[^"\\]|\\.)*)"|(\S+)')


class SourceError(Exception):
    def __init__(self, path, line, message):
        super().__init__(f"{path}:{line}: {message}")


class Text(str):
    """A word that stood in quotes."""


class Words:
    """The words of one line, taken from the left.

    Texts stand in quotes and may hold \\n for a line break and \\" for a quote.
    A word that starts with # begins a comment.
    """

    def __init__(self, path, line, text):
        self.path, self.line = path, line
        self.words = []
        for quoted, plain in WORD.findall(text):
            if plain.startswith("#"):
                break
            if plain.startswith('"'):
                raise self.error("a text has no closing quote")
            self.words.append(plain or Text(unescaped(quoted)))
        self.at = 0

    def __bool__(self):
        return self.at < len(self.words)

    def error(self, message):
        return SourceError(self.path, self.line, message)

    def peek(self):
        return self.words[self.at] if self else ""

    def next(self, what):
        if not self:
            raise self.error(f"{what} is missing at the end of the line")
        self.at += 1
        return self.words[self.at - 1]

    def accept(self, *wanted):
        """Takes the next word if it is one of these, else gives an empty text."""
        if self.peek() not in wanted or isinstance(self.peek(), Text):
            return ""
        return self.next("")

    def matches(self, pattern):
        return not isinstance(self.peek(), Text) and re.fullmatch(pattern, self.peek())

    def number(self, what, low=-32768, high=32767):
        word = self.next(what)
        if not re.fullmatch(r"-?\d+", word):
            raise self.error(f"{what} should be a whole number, not '{word}'")
        if not low <= int(word) <= high:
            raise self.error(f"{what} {word} lies outside {low} to {high}")
        return int(word)

    def decimal(self, what):
        word = self.next(what)
        if not re.fullmatch(r"-?\d+(\.\d+)?", word):
            raise self.error(f"{what} should be a number, not '{word}'")
        return float(word)

    def text(self, what):
        word = self.next(what)
        if not isinstance(word, Text):
            raise self.error(f"{what} should stand in quotes, not '{word}'")
        return str(word)

    def end(self):
        if self:
            raise self.error(f"'{self.peek()}' has no meaning here")


def unescaped(text):
    return text.replace("\\n", "\n").replace('\\"', '"')


def read_lines(path):
    """The lines of a source with their numbers, without empty lines and comments.
    A line that ends in a backslash goes on in the next one."""
    started, start = "", 0
    for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
        start = start or number
        if line.endswith("\\"):
            started += line[:-1] + " "
            continue
        whole = started + line
        if whole.strip() and not whole.lstrip().startswith("#"):
            yield start, whole
        started, start = "", 0
