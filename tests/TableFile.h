#pragma once

#include <string>
#include <vector>

#include "net/CCipher.h"
#include "platform/ByteBuffer.h"

// Writes small tables in the game's own format, as files of the package folder
// "res/Data" hold them.
class TableFile {
public:
    static ByteBuffer texts(const std::vector<std::string>& entries) {
        TableFile file;
        file.add(static_cast<int>(entries.size()));
        for (const std::string& entry : entries) file.add(entry);
        return file.enciphered();
    }

    // All rows of numbers, then all rows of texts; the first row of each tells its length.
    static ByteBuffer grid(const std::vector<std::vector<int>>& numbers,
                           const std::vector<std::vector<std::string>>& texts = {}) {
        TableFile file;
        file.add(static_cast<int>(numbers.size()));
        file.add(static_cast<int>(numbers.at(0).size()));
        for (const auto& row : numbers) {
            for (const int cell : row) file.add(cell);
        }
        file.add(texts.empty() ? 0 : static_cast<int>(texts[0].size()));
        for (const auto& row : texts) {
            for (const std::string& cell : row) file.add(cell);
        }
        return file.enciphered();
    }

private:
    void add(int number) {
        for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(number >> shift));
    }
    void add(const std::string& text) {
        add(static_cast<int>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
    }
    ByteBuffer enciphered() {
        CCipher::Encrypt(bytes.data(), bytes.data(), static_cast<int>(bytes.size()), nullptr);
        return bytes;
    }

    ByteBuffer bytes = ByteBuffer(8);
};
