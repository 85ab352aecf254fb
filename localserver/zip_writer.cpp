/*
 * Builds a zip file in memory. Each entry adds a header and its data to one string and a directory
 * record to another; the file is the first, then the second, then the closing record with the
 * count, the directory's size and its offset.
 */
#include "localserver/zip_writer.h"

#include <sys/stat.h>
#include <zlib.h>

namespace localserver {
namespace {

constexpr size_t kZipVersion = 20;
constexpr size_t kMadeOnUnix = 3 << 8;
constexpr size_t kFirstDay = 0x21;  // of 1980, so that the same entries give the same bytes

std::string Number(size_t value, int byteCount) {
    std::string bytes;
    // The lowest byte comes first, so 0x0314 in two bytes is 0x14, 0x03. Higher bytes are cut off,
    // so sizes must fit in four bytes, and name lengths and the count of entries in two.
    for (int i = 0; i < byteCount; ++i) bytes += static_cast<char>(value >> (8 * i));
    return bytes;
}

const Bytef* BytesOf(const std::string& text) {
    return reinterpret_cast<const Bytef*>(text.data());
}

std::string Deflate(const std::string& content) {
    uLongf size = compressBound(content.size());
    std::string packed(size, '\0');
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, BytesOf(content), content.size());
    // The head takes 2 bytes and the checksum 4: of 100 bytes, the 94 from offset 2 remain.
    return packed.substr(2, size - 6);  // without zlib's own head and checksum
}

}  // namespace

std::string MakeZip(const std::vector<ZipEntry>& entries) {
    std::string files;
    std::string directory;
    for (const ZipEntry& entry : entries) {
        const std::string data = entry.deflated ? Deflate(entry.content) : entry.content;
        // These 26 bytes are the same in both headers. The checksum is that of the unpacked
        // content.
        const std::string facts =
            Number(kZipVersion, 2) + Number(0, 2) + Number(entry.deflated ? Z_DEFLATED : 0, 2) + Number(0, 2) +
            Number(kFirstDay, 2) + Number(crc32_z(0, BytesOf(entry.content), entry.content.size()), 4) +
            Number(data.size(), 4) + Number(entry.content.size(), 4) + Number(entry.name.size(), 2) + Number(0, 2);
        const size_t mode = entry.isLink ? S_IFLNK | 0777 : 0755;
        // The offset is the length of what precedes this entry, so the record must be made before
        // the entry joins files.
        directory += "PK\1\2" + Number(kMadeOnUnix | kZipVersion, 2) + facts + Number(0, 6) + Number(mode << 16, 4) +
                     Number(files.size(), 4) + entry.name;
        files += "PK\3\4" + facts + entry.name + data;
    }
    const std::string count = Number(entries.size(), 2);
    return files + directory + "PK\5\6" + Number(0, 4) + count + count + Number(directory.size(), 4) +
           Number(files.size(), 4) + Number(0, 2);
}

}  // namespace localserver
