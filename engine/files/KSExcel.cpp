/*
 * Loads a game table, decrypts it and answers lookups by row and column. load empties the object,
 * checks the file and lets read fill either a grid of numbers and texts or a plain list; a failure
 * on the way leaves the table empty. Cells lie row by row in flat vectors. findRow builds an index
 * on the first search of a column or set of columns, and release drops these together with the
 * cells.
 */
#include "engine/files/KSExcel.h"

#include <algorithm>
#include <utility>

#include "engine/files/KSFile.h"
#include "engine/text/KSUtil.h"
#include "net/transport/CCipher.h"

namespace {

constexpr size_t headerBytes = 8;  // of no meaning here
constexpr size_t shortestContent = headerBytes + sizeof(int32_t);

// A damaged file may name any count: no more is believed than its bytes can hold.
bool fits(int rows, int columns, const ByteReader& file) {
    const size_t cells = file.left() / sizeof(int32_t);  // a number each, or at least a text's length
    // With 100 bytes left there is room for 25 cells: 5 rows of 5 pass, 6 rows of 5 don't. The
    // product is taken in 64 bits, where two counts from 32-bit numbers can't overflow.
    return rows >= 0 && columns >= 0 && uint64_t{static_cast<uint32_t>(rows)} * columns <= cells;
}

// Returned by reference for queries outside the table, so it has to outlive the call.
const std::string noText;

}  // namespace

bool KSExcel::load(std::string_view name, bool checkCrc) {
    release();

    auto file = KSFile::Instance()->loadFileFromRes(std::string(name) + ".dat", "res/Data/");
    if (!file || file->size() < shortestContent) return false;
    // The checksum covers the encrypted bytes, so it must be tested before they are decrypted in
    // place.
    if (checkCrc && !KSFile::isIntact(*file)) return false;

    // The name alone tells the layout.
    isStringList = name.find("string") != name.npos || name.find("String") != name.npos;
    CCipher::Decrypt(file->data(), file->data(), static_cast<int>(file->size()), nullptr);
    if (read(ByteReader(*file))) return true;

    release();
    return false;
}

void KSExcel::release() { *this = KSExcel(); }

bool KSExcel::read(ByteReader file) {
    file.skip(headerBytes);
    rows = file.bigS32();
    // Tested against one cell a row first, because with zero columns any row count would fit.
    if (!fits(rows, 1, file)) return false;
    if (isStringList) return readStrings(file, 1);

    intColumns = file.bigS32();
    if (!fits(rows, intColumns, file)) return false;
    ints.resize(static_cast<size_t>(rows) * intColumns);
    for (int& cell : ints) cell = file.bigS32();

    stringColumns = file.bigS32();
    return readStrings(file, stringColumns);
}

bool KSExcel::readStrings(ByteReader& file, int columns) {
    if (!fits(rows, columns, file)) return false;
    strings.resize(static_cast<size_t>(rows) * columns);
    for (std::string& cell : strings) {
        // As unsigned, -1 becomes 4294967295, more than is left, so take returns nothing and marks
        // the reader as failed.
        const auto text = file.take(static_cast<uint32_t>(file.bigS32()));  // a negative length is too long
        cell.assign(text.begin(), std::ranges::find(text, 0));
    }
    // A cell cut short reads as empty, so only this test tells it from a cell that is really
    // empty.
    return !file.failed();
}

int KSExcel::getInt(int row, int column) const {
    if (row < 0 || row >= rows || column < 0 || column >= intColumns) return 0;
    // With 4 columns, row 2 and column 1 lead to index 9.
    return ints[static_cast<size_t>(row) * intColumns + column];
}

const std::string& KSExcel::getString(int index) const {
    if (index < 0 || index >= std::min<int64_t>(rows, strings.size())) return noText;
    return strings[index];
}

const std::string& KSExcel::getString(int row, int column) const {
    if (isStringList) return getString(row);
    if (row < 0 || row >= rows || column < 0 || column >= stringColumns) return noText;
    return strings[static_cast<size_t>(row) * stringColumns + column];
}

void KSExcel::setString(int row, int column, std::string text) {
    if (isStringList || row < 0 || row >= rows || column < 0 || column >= stringColumns) return;
    // The indexes of findRow cover numbers only, so a changed text doesn't make them stale.
    strings[static_cast<size_t>(row) * stringColumns + column] = std::move(text);
}

int KSExcel::getCountInString(int row, int column) const {
    return KSUtil::getDataCountInString(getString(row, column));
}

int KSExcel::getIntInString(int row, int column, int field) const {
    return getDataInString(getString(row, column), field);
}

int KSExcel::getDataInString(std::string_view text, int field) {
    return KSUtil::getDataInString(text, field);
}

int KSExcel::findRow(int column, int value) const {
    if (column < 0 || column >= intColumns) return -1;

    auto& rowsOfColumn = firstRows[column];
    if (rowsOfColumn.empty()) {
        // emplace keeps an entry that is already there, so of equal values the lowest row wins.
        for (int row = 0; row < rows; ++row) rowsOfColumn.emplace(getInt(row, column), row);
    }
    const auto found = rowsOfColumn.find(value);
    return found == rowsOfColumn.end() ? -1 : found->second;
}

int KSExcel::findRow(std::initializer_list<Cell> cells) const {
    // The columns choose the index and the values are the key in it: {{0, 5}, {2, 7}} gives
    // columns {0, 2} and values {5, 7}. The same columns in another order make an index of their
    // own.
    std::vector<int> columns, values;
    for (const Cell& cell : cells) {
        columns.push_back(cell.column);
        values.push_back(cell.value);
    }

    const auto [index, isNew] = firstRowsOfColumns.try_emplace(columns);
    auto& rowsOfValues = index->second;
    // Runs only when try_emplace has just made the index; later searches go straight to the
    // lookup.
    for (int row = 0; isNew && row < rows; ++row) {
        std::vector<int> found;
        for (const int column : columns) found.push_back(getInt(row, column));
        rowsOfValues.emplace(std::move(found), row);
    }
    const auto found = rowsOfValues.find(values);
    return found == rowsOfValues.end() ? -1 : found->second;
}
