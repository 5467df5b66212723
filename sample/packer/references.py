"""What tables name in each other and in text lists. The packer looks all of it up, so
that a wrong id shows with its file and line, and not first in the game.

The head of tables.py shows how a column says what its values name. A row goes by the
value in its table's first column.
"""

import re

from source import SourceError
from tables import read_table, read_texts

TABLES_WITH_IDS = """hero unit active_skill passive_skill armor_car etc_skill base_unit zombie upgrade_base
    extra_item content_open money gold_storage hero_gear""".split()
NOTHING = {0, -1}
MOST_STAGES = 20  # that the game keeps of a chapter
TABLES_OF_MODES = {2: "rescue_mission", 3: "guard_mission", 5: "escape_mission", 6: "chase_mission"}


def check_references(content, sets):
    """sets holds the names of all animation sets."""
    paths = {path.stem: path for path in content.glob("tables/*.csv")}
    tables = {name: read_table(path) for name, path in paths.items()}
    known = {name: NOTHING | {row[table.columns[0]] for row in table.rows} for name, table in tables.items()}
    known |= {path.stem: set(read_texts(path)) for path in content.glob("texts/*.txt")}
    known["sets"] = {"", *sets}
    known["id"] = set().union(*(known[name] for name in TABLES_WITH_IDS), stages(tables))

    for name, table in tables.items():
        for line, row in zip(table.lines, table.rows):
            for named, value in references(table, row):
                if named not in known:
                    raise SourceError(paths[name], line, f"there is no table or text list {named}")
                if value not in known[named]:
                    raise SourceError(paths[name], line, f"there is no {value} in {named}")
        if re.fullmatch(r"chapter\d(_elite)?", name):
            check_stages(paths[name], table, tables)


def references(table, row):
    """All that a row names: a table or text list, and what it should hold."""
    for column, lists in table.links.items():
        cell = row.get(column, 0)
        if lists == ["sets"]:
            yield "sets", cell or ""
            continue
        values = [cell] if isinstance(cell, int) else [int(value) for value in cell.split("|") if value]
        yield from ((named, value) for named in lists for value in values)


def stages(tables):
    """The ids of all stages: 17 or, for elite ones, 18, then the chapter and the stage, from 1 on."""
    for chapter in range(10):
        for prefix, name in (17, f"chapter{chapter}"), (18, f"chapter{chapter}_elite"):
            for stage in range(len(tables[name].rows)):
                yield prefix * 10000 + (chapter + 1) * 100 + stage + 1


def check_stages(path, chapter, tables):
    if len(chapter.rows) > MOST_STAGES:
        raise SourceError(path, chapter.lines[MOST_STAGES], f"a chapter has at most {MOST_STAGES} stages")
    for line, stage in zip(chapter.lines, chapter.rows):
        mode, row = stage[("number", 2)], stage[("number", 4)]
        table = TABLES_OF_MODES.get(mode)
        if table and not 1 <= row <= len(tables[table].rows):
            raise SourceError(path, line, f"{table} has no row {row}")
