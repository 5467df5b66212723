"""What the packer refuses, because the game would take it without a word and play on wrongly."""

import shutil
import sys
import tempfile
import unittest
from pathlib import Path

CONTENT = Path(__file__).parents[2] / "sample/content"
sys.path.append(str(CONTENT.parent / "packer"))

from figures import figure_sets
from references import check_references
from source import SourceError


class PackerTest(unittest.TestCase):
    def test_names_the_row_that_is_too_much(self) -> None:
        content = Path(self.enterContext(tempfile.TemporaryDirectory())) / "content"
        shutil.copytree(CONTENT, content)
        sets = [*figure_sets(content / "figures"), *(path.stem for path in content.glob("sets/*.ani"))]
        for table, message in {"zombie": r"id \d+ is there already", "chapter0": "a chapter has at most 20"}.items():
            path = content / f"tables/{table}.csv"
            before = path.read_text()
            path.write_text(before + before.splitlines()[-1])
            line = len(before.splitlines()) + 1
            with self.assertRaisesRegex(SourceError, f"{table}.csv:{line}: {message}"):
                check_references(content, sets)
            path.write_text(before)


if __name__ == "__main__":
    unittest.main()
