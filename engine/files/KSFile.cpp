/*
 * Loads files from the package or the download folder, and reads and writes binary values in byte
 * buffers. The object keeps one read cursor and one write cursor for all buffers, so values must
 * be taken in file order and two buffers can't be read in turns. Loading a file puts the read
 * cursor back to the start. The number functions go through readNumber and writeNumber, which
 * handle width and byte order; names ending in J mean big-endian numbers or lengths.
 */
#include "engine/files/KSFile.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <limits>
#include <span>

#include "platform/services/Files.h"

namespace Files = platform::Files;

namespace {

constexpr size_t longestApplicationData = 99'999;

}  // namespace

KSFile* KSFile::Instance() {
    static KSFile* const instance = new KSFile;
    return instance;
}

KSFile::KSFile() : downloadFolder(Files::writablePath() + "asset/") { Files::createFolder(downloadFolder); }

bool KSFile::isFileExistInDownloadFolder(std::string_view name) const {
    return Files::fileExists(getFullPath(name));
}

// Takes a complete path as it stands, while removeApplicationData takes a name and looks it up in
// the download folder.
bool KSFile::deleteFileInDownloadFolder(const std::string& path) { return Files::removeFile(path); }

std::optional<ByteBuffer> KSFile::loadFileFromRes(std::string_view name, std::string_view folder) {
    readCursor = 0;
    // The package comes first, so a download of the same name is used only when the package has no
    // such file.
    if (auto content = Files::readPackageFile(std::string(folder).append(name))) return content;
    return loadFileFromDownloadFolder(name);
}

std::optional<SharedBytes> KSFile::mapFileFromRes(std::string_view name, std::string_view folder) {
    if (auto content = Files::mapPackageFile(std::string(folder).append(name))) return content;

    // An empty file can't be mapped, and a download may be written to while the game runs.
    auto content = loadFileFromRes(name, folder);
    if (!content) return std::nullopt;
    const auto owner = std::make_shared<const ByteBuffer>(std::move(*content));
    // The view points into the buffer that owner holds, so the two are handed on together.
    return SharedBytes{*owner, owner};
}

std::optional<ByteBuffer> KSFile::loadFileFromDownloadFolder(std::string_view name) {
    readCursor = 0;
    return Files::readFile(getFullPath(name));
}

std::vector<std::string> KSFile::loadStringData(std::string_view name) {
    const auto file = loadFileFromRes(name, "res/Data/");
    if (!file) return {};

    const int count = fsReadSint32J(*file);
    // Read only to move past it; the entries begin behind this second number.
    fsReadSint32J(*file);

    std::vector<std::string> texts;
    // The count comes from the file, so the end of the bytes stops the loop as well. Each entry
    // has a byte, a number and another byte before its text, and these are passed over.
    while (static_cast<int>(texts.size()) < count && bytesLeft(*file) > 0) {
        fsReadSint8(*file);
        fsReadSint32J(*file);
        fsReadSint8(*file);
        fsReadSTDStringJ(*file, texts.emplace_back());
    }
    return texts;
}

bool KSFile::writeApplicationData(const ByteBuffer& buffer, std::string_view name) {
    // Only bytes up to the write cursor are saved: after 120 written bytes, a buffer of 1000 gives
    // a file of 120.
    const size_t length = std::min(buffer.size(), static_cast<size_t>(writeCursor));
    return Files::replaceFile(getFullPath(name), std::span(buffer).first(length));
}

std::optional<ByteBuffer> KSFile::readApplicationData(std::string_view name) {
    auto content = loadFileFromDownloadFolder(name);
    // A longer file is cut to the limit, not refused.
    if (content && content->size() > longestApplicationData) content->resize(longestApplicationData);
    return content;
}

bool KSFile::removeApplicationData(std::string_view name) { return Files::removeFile(getFullPath(name)); }

bool KSFile::findApplicationData(std::string_view name) const { return isFileExistInDownloadFolder(name); }

int64_t KSFile::bytesLeft(const ByteBuffer& source) const {
    // Signed, because the cursor can stand past the end; the result is then negative and the reads
    // find nothing.
    return static_cast<int64_t>(source.size()) - readCursor;
}

// Lengths come from files: the cursor never turns back, and stops at the largest int.
void KSFile::moveReadCursor(int bytes) {
    readCursor += std::clamp(bytes, 0, std::numeric_limits<int>::max() - readCursor);
}

uint64_t KSFile::readNumber(const ByteBuffer& source, int width, std::endian order, PastEnd pastEnd) {
    const bool complete = bytesLeft(source) >= width;
    uint64_t value = 0;
    for (int i = 0; complete && i < width; ++i) {
        // Both orders take the highest byte first. The bytes 01 02 give 258 as big-endian; as
        // little-endian the offsets run 1, 0 and give 513.
        const int offset = order == std::endian::big ? i : width - 1 - i;
        value = value << 8 | source[readCursor + offset];
    }
    // A number that isn't there whole reads as 0. With 2 bytes left, a 4-byte read that moves on
    // puts the cursor 2 past the end, so later reads fail too; one that stays leaves those 2 bytes
    // for a narrower read.
    if (complete || pastEnd == PastEnd::MoveOn) moveReadCursor(width);
    return value;
}

int8_t KSFile::fsReadSint8(const ByteBuffer& source) { return static_cast<int8_t>(fsReadUint8(source)); }

uint8_t KSFile::fsReadUint8(const ByteBuffer& source) {
    return static_cast<uint8_t>(readNumber(source, 1, std::endian::little, PastEnd::Stay));
}

int16_t KSFile::fsReadSint16(const ByteBuffer& source) { return static_cast<int16_t>(fsReadUint16(source)); }

uint16_t KSFile::fsReadUint16(const ByteBuffer& source) {
    return static_cast<uint16_t>(readNumber(source, 2, std::endian::little, PastEnd::Stay));
}

uint16_t KSFile::fsReadUint16J(const ByteBuffer& source) {
    return static_cast<uint16_t>(readNumber(source, 2, std::endian::big, PastEnd::Stay));
}

// Stays at a cut end while fsReadUint32 moves on, so this can't simply cast that function's result
// as the big-endian pair does.
int32_t KSFile::fsReadSint32(const ByteBuffer& source) {
    return static_cast<int32_t>(readNumber(source, 4, std::endian::little, PastEnd::Stay));
}

uint32_t KSFile::fsReadUint32(const ByteBuffer& source) {
    return static_cast<uint32_t>(readNumber(source, 4, std::endian::little, PastEnd::MoveOn));
}

int32_t KSFile::fsReadSint32J(const ByteBuffer& source) {
    return static_cast<int32_t>(fsReadUint32J(source));
}

uint32_t KSFile::fsReadUint32J(const ByteBuffer& source) {
    return static_cast<uint32_t>(readNumber(source, 4, std::endian::big, PastEnd::MoveOn));
}

uint64_t KSFile::fsReadUint64(const ByteBuffer& source) {
    return readNumber(source, 8, std::endian::little, PastEnd::MoveOn);
}

int KSFile::fsReadBuff(const ByteBuffer& source, uint8_t* destination, int length) {
    // Copies everything or nothing. The result is the length asked for in either case, and a
    // negative length leaves the cursor where it is.
    if (length > 0 && length <= bytesLeft(source)) std::copy_n(&source[readCursor], length, destination);
    moveReadCursor(length);
    return length;
}

void KSFile::fsReadStringJ(const ByteBuffer& source, char* destination, int capacity) {
    const int length = fsReadSint32J(source);
    if (capacity > 0 && length >= 0 && length <= bytesLeft(source)) {
        // One byte is kept for the closing zero: a text of 15 bytes with a capacity of 10 gives 9
        // characters. The cursor still passes all 15, so the next value is read from its right
        // place.
        const int copied = std::min(length, capacity - 1);
        std::copy_n(source.begin() + readCursor, copied, destination);
        std::fill(destination + copied, destination + capacity, '\0');
    }
    moveReadCursor(length);
}

void KSFile::fsReadSTDStringJ(const ByteBuffer& source, std::string& destination) {
    const int length = fsReadSint32J(source);
    if (length > 0 && length <= bytesLeft(source)) {
        const auto text = source.begin() + readCursor;
        // Appends to what the string already holds and ends at a zero byte. A length of 5 over
        // "ab", a zero and two more bytes adds "ab", yet the cursor moves by 5.
        destination.append(text, std::find(text, text + length, 0));
    }
    moveReadCursor(length);
}

void KSFile::writeNumber(ByteBuffer& destination, uint64_t value, int width, std::endian order) {
    std::array<uint8_t, 8> bytes{};
    for (int i = 0; i < width; ++i) {
        // The shift takes byte i counted from the lowest. For 0x0102 in two bytes, little-endian
        // stores 02 01 and big-endian 01 02. The width may be 8 at most, the size of the array.
        bytes[order == std::endian::little ? i : width - 1 - i] = static_cast<uint8_t>(value >> 8 * i);
    }
    fsWriteBuff(destination, bytes.data(), width);
}

void KSFile::fsWriteUint8(ByteBuffer& destination, uint8_t value) { fsWriteBuff(destination, &value, 1); }

void KSFile::fsWriteUint16(ByteBuffer& destination, uint16_t value) {
    writeNumber(destination, value, 2, std::endian::little);
}

void KSFile::fsWriteUint16J(ByteBuffer& destination, uint16_t value) {
    writeNumber(destination, value, 2, std::endian::big);
}

void KSFile::fsWriteSint32(ByteBuffer& destination, int32_t value) {
    fsWriteUint32(destination, static_cast<uint32_t>(value));
}

void KSFile::fsWriteUint32(ByteBuffer& destination, uint32_t value) {
    writeNumber(destination, value, 4, std::endian::little);
}

void KSFile::fsWriteUint32J(ByteBuffer& destination, uint32_t value) {
    writeNumber(destination, value, 4, std::endian::big);
}

void KSFile::fsWriteUint64(ByteBuffer& destination, uint64_t value) {
    writeNumber(destination, value, 8, std::endian::little);
}

void KSFile::fsWriteBuff(ByteBuffer& destination, const uint8_t* source, int length) {
    const size_t end = static_cast<size_t>(writeCursor) + length;
    // The buffer grows when needed but never shrinks: with the cursor at 6 and 4 bytes to write,
    // one of 8 bytes grows to 10, and one of 16 keeps its size and has bytes 6 to 9 overwritten.
    if (destination.size() < end) destination.resize(end);
    std::copy_n(source, length, destination.begin() + writeCursor);
    writeCursor += length;
}

void KSFile::fsWriteStringJ(ByteBuffer& destination, const char* text) {
    // The conversion to std::string needs a pointer that isn't null, and ends at the first zero
    // byte.
    fsWriteSTDStringJ(destination, text);
}

void KSFile::fsWriteSTDStringJ(ByteBuffer& destination, const std::string& text) {
    // The length counts every byte of the string, zero bytes included, though the text readers
    // above may end sooner.
    fsWriteUint32J(destination, static_cast<uint32_t>(text.size()));
    fsWriteBuff(destination, reinterpret_cast<const uint8_t*>(text.data()), static_cast<int>(text.size()));
}

uint32_t KSFile::crc32(const uint8_t* bytes, size_t length) {
    // crc32_z takes a size_t, so a long buffer needs no cutting into pieces; 0 is the value a new
    // checksum starts from.
    return static_cast<uint32_t>(crc32_z(0, bytes, length));
}

bool KSFile::isIntact(const ByteBuffer& file) {
    constexpr size_t trailerBytes = 4;
    if (file.size() < trailerBytes) return false;

    const size_t guarded = file.size() - trailerBytes;
    uint32_t checksum = crc32(file.data(), guarded);
    // The last four bytes hold the checksum of all before them, lowest byte first: 0x12345678 must
    // stand there as 78 56 34 12. Each step compares the low byte and shifts the next one down.
    return std::all_of(file.begin() + guarded, file.end(), [&](uint8_t byte) {
        const bool matches = byte == (checksum & 0xFF);
        checksum >>= 8;
        return matches;
    });
}
