#pragma once

#include <bit>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/ByteBuffer.h"

// The game's files, but for the downloads themselves: resources from the app package
// or, when it lacks them, from the download folder; the game's own small files in
// that folder; and a cursor that reads and writes numbers and texts in buffers.
//
// All readers share one cursor and all writers another. Each load puts the read
// cursor to 0; whoever writes puts the write cursor to 0 first.
class KSFile {
public:
    static KSFile* Instance();

    std::string getFullPath(std::string_view name) const { return downloadFolder + std::string(name); }
    bool isFileExistInDownloadFolder(std::string_view name) const;
    bool deleteFileInDownloadFolder(const std::string& path);

    // Package first: a download never replaces a file of the package.
    std::optional<ByteBuffer> loadFileFromRes(std::string_view name, std::string_view folder);
    std::optional<ByteBuffer> loadFileFromDownloadFolder(std::string_view name);
    // For large files of which little is looked at.
    std::optional<SharedBytes> mapFileFromRes(std::string_view name, std::string_view folder);

    // A list of texts in a format of its own, from the package folder "res/Data".
    std::vector<std::string> loadStringData(std::string_view name);

    // The first writeCursor bytes of the buffer.
    bool writeApplicationData(const ByteBuffer& buffer, std::string_view name);
    // At most the first 99,999 bytes.
    std::optional<ByteBuffer> readApplicationData(std::string_view name);
    bool removeApplicationData(std::string_view name);
    bool findApplicationData(std::string_view name) const;

    // Little-endian, but for the names that end in J. Past the end all give 0: the
    // calls of the first group leave the cursor there, those of the second move it on.
    int8_t fsReadSint8(const ByteBuffer& source);
    uint8_t fsReadUint8(const ByteBuffer& source);
    int16_t fsReadSint16(const ByteBuffer& source);
    uint16_t fsReadUint16(const ByteBuffer& source);
    uint16_t fsReadUint16J(const ByteBuffer& source);
    int32_t fsReadSint32(const ByteBuffer& source);

    uint32_t fsReadUint32(const ByteBuffer& source);
    int32_t fsReadSint32J(const ByteBuffer& source);
    uint32_t fsReadUint32J(const ByteBuffer& source);
    uint64_t fsReadUint64(const ByteBuffer& source);

    // These three leave the destination alone when the bytes are not all there, and
    // move on past them all the same.
    int fsReadBuff(const ByteBuffer& source, uint8_t* destination, int length);
    // Cut to the capacity, with a zero at its end.
    void fsReadStringJ(const ByteBuffer& source, char* destination, int capacity);
    // Appends the text up to its first zero byte.
    void fsReadSTDStringJ(const ByteBuffer& source, std::string& destination);

    // The buffer grows as needed.
    void fsWriteUint8(ByteBuffer& destination, uint8_t value);
    void fsWriteUint16(ByteBuffer& destination, uint16_t value);
    void fsWriteUint16J(ByteBuffer& destination, uint16_t value);
    void fsWriteSint32(ByteBuffer& destination, int32_t value);
    void fsWriteUint32(ByteBuffer& destination, uint32_t value);
    void fsWriteUint32J(ByteBuffer& destination, uint32_t value);
    void fsWriteUint64(ByteBuffer& destination, uint64_t value);
    void fsWriteBuff(ByteBuffer& destination, const uint8_t* source, int length);
    void fsWriteStringJ(ByteBuffer& destination, const char* text);
    void fsWriteSTDStringJ(ByteBuffer& destination, const std::string& text);

    static uint32_t crc32(const uint8_t* bytes, size_t length);
    // Whether the last four bytes are the checksum of those before them, as in all tables.
    static bool isIntact(const ByteBuffer& file);

    int readCursor = 0;
    int writeCursor = 0;

private:
    enum class PastEnd { Stay, MoveOn };

    KSFile();
    int64_t bytesLeft(const ByteBuffer& source) const;
    void moveReadCursor(int bytes);
    uint64_t readNumber(const ByteBuffer& source, int width, std::endian order, PastEnd pastEnd);
    void writeNumber(ByteBuffer& destination, uint64_t value, int width, std::endian order);

    std::string downloadFolder;
};
