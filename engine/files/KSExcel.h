#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/files/ByteReader.h"

// One game-design table in memory: a grid of numbers and texts, or a plain list
// of texts. Its owner loads it once; every query outside the table is answered
// with 0 or an empty text, since ids come from the server.
class KSExcel {
public:
    KSExcel() = default;
    explicit KSExcel(std::string_view name) { load(name, false); }

    // Replaces the content with the table of this name. False leaves it empty:
    // the file is missing, damaged, or fails its checksum when that is asked for.
    bool load(std::string_view name, bool checkCrc);
    void release();

    int rowCount() const { return rows; }
    int getInt(int row, int column) const;

    const std::string& getString(int index) const;
    const std::string& getString(int row, int column) const;
    void setString(int row, int column, std::string text);  // until the table is loaded anew

    // Cells may hold several values separated by "|"; past the last one the count
    // starts again with the first.
    int getCountInString(int row, int column) const;
    int getIntInString(int row, int column, int field) const;
    static int getDataInString(std::string_view text, int field);

    // The first row with this value in the column, -1 when there is none.
    int findRow(int column, int value) const;
    // The first row with all of these: findRow({{0, grade}, {2, level}}).
    struct Cell {
        int column;
        int value;
    };
    int findRow(std::initializer_list<Cell> cells) const;

private:
    bool read(ByteReader file);
    bool readStrings(ByteReader& file, int columns);

    int rows = 0;
    int intColumns = 0;
    int stringColumns = 0;
    bool isStringList = false;
    std::vector<int> ints;             // rows x intColumns, row by row
    std::vector<std::string> strings;  // rows x stringColumns, or one a row in a list

    // For each integer column the first row of each value, made by its first findRow.
    mutable std::map<int, std::unordered_map<int, int>> firstRows;
    // The same for several columns together.
    mutable std::map<std::vector<int>, std::map<std::vector<int>, int>> firstRowsOfColumns;
};
