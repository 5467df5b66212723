"""Texts and design tables: content/texts/*.txt and content/tables/*.csv.

A text list gives each text its number. Only the texts that are known need a line;
the others show their number in the game. A number alone makes the list that long.
\\n breaks a line.

    5 예
    46 골드가 부족합니다.\\n상점으로 이동하시겠습니까?
    999

The texts of STEM.txt become the table STEM, so the name has to hold "string".

A table names in its first line the columns that it fills: whole numbers by their
column, texts by "text" and theirs. Columns that it leaves out hold 0 or nothing.
A text with a comma stands in quotes.

    0 id, 1 kind, 7 health, text 0 name, text 2 skills -> id
    1001, 1,      400,      좀비,        2011|2012

A column can say what its values name, and references.py looks them up: "-> zombie" is a
row of that table, "-> string_skill_name_kr" a text. "-> id" is any row with this id:
heroes, skills, items, stages and many more have ids that differ from all others. 0 and
-1 name no row. "-> sets" is the name of an animation set or a figure. A first column
called "id" holds each value once.
"""

import csv
import re
import struct
import zlib
from dataclasses import dataclass

from cipher import encipher
from source import SourceError, read_lines, unescaped

HEADER = bytes(8)  # not read by the game


@dataclass
class Table:
    """A column is such as ("number", 7) or ("text", 2), a row has a value for each."""

    columns: list
    links: dict  # columns with what their values name
    rows: list
    lines: list  # where the rows stand


def pack_texts(path):
    texts = read_texts(path)
    count = max(texts, default=-1) + 1
    content = HEADER + struct.pack(">i", count)
    return enciphered(content + b"".join(packed(texts.get(i, str(i))) for i in range(count)))


def read_texts(path):
    """The texts by their numbers."""
    if "string" not in path.stem:
        raise SourceError(path, 1, 'the name of a text list has to hold "string"')
    texts = {}
    for line, words in read_lines(path):
        number, _, text = words.strip().partition(" ")
        if not number.isdecimal():
            raise SourceError(path, line, f"a text starts with its number, not with '{number}'")
        if int(number) in texts:
            raise SourceError(path, line, f"text {number} is there already")
        texts[int(number)] = unescaped(text.strip()) or number
    return texts


def pack_table(path):
    table = read_table(path)
    rows = table.rows
    width = {kind: max((i + 1 for k, i in table.columns if k == kind), default=0) for kind in ("number", "text")}
    numbers = b"".join(struct.pack(">i", row.get(("number", i), 0)) for row in rows for i in range(width["number"]))
    texts = b"".join(packed(row.get(("text", i), "")) for row in rows for i in range(width["text"]))
    return enciphered(
        HEADER + struct.pack(">ii", len(rows), width["number"]) + numbers + struct.pack(">i", width["text"]) + texts
    )


def read_table(path):
    if "string" in path.stem.lower():
        raise SourceError(path, 1, 'the game reads a table with "string" in its name as a text list')
    lines = list(read_lines(path))
    if not lines:
        raise SourceError(path, 1, "the line that names the columns is missing")
    cells = list(csv.reader((text for _, text in lines), skipinitialspace=True))
    columns = [column_of(path, lines[0][0], name.strip()) for name in cells[0]]
    links = {column: name.split("-> ")[1].split(" and ") for column, name in zip(columns, cells[0]) if "-> " in name}
    if len(set(columns)) < len(columns):
        raise SourceError(path, lines[0][0], "a column is named twice")

    has_ids = re.match(r"\d+ id\b", cells[0][0])
    rows, ids = [], set()
    for (line, _), values in zip(lines[1:], cells[1:]):
        if len(values) > len(columns):
            raise SourceError(path, line, f"{len(values)} values, but only {len(columns)} columns are named")
        rows.append({column: value_of(path, line, column, text) for column, text in zip(columns, values)})
        id = rows[-1][columns[0]]
        if has_ids and id in ids:
            raise SourceError(path, line, f"id {id} is there already")
        ids.add(id)
    return Table(columns, links, rows, [line for line, _ in lines[1:]])


def column_of(path, line, name):
    found = re.match(r"(text )?(\d+)\b", name)
    if not found:
        raise SourceError(path, line, f"a column starts with its number, such as '3 health', not '{name}'")
    return ("text" if found[1] else "number"), int(found[2])


def value_of(path, line, column, text):
    text = text.strip()
    if column[0] == "text":
        return unescaped(text)
    if not re.fullmatch(r"(-?\d+)?", text):
        raise SourceError(path, line, f"'{text}' is no whole number")
    return int(text or 0)


def packed(text):
    data = text.encode()
    return struct.pack(">I", len(data)) + data


def enciphered(content):
    data = encipher(content)
    return data + struct.pack("<I", zlib.crc32(data))
