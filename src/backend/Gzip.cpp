#include "backend/Gzip.h"

#include <algorithm>
#include <new>
#include <zlib.h>

namespace warren::Gzip {

namespace {

constexpr int GzipFormat = 16; // added to the window size, it selects the gzip format
constexpr int MemoryLevel = 8;

void SetInput(z_stream& stream, std::string_view bytes) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())); // zlib only reads the input
    stream.avail_in = static_cast<uInt>(bytes.size());
}

} // namespace

std::string Compress(std::string_view bytes) {
    z_stream stream{};
    const int format = MAX_WBITS + GzipFormat;
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, format, MemoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();

    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    SetInput(stream, bytes);
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH); // the buffer is large enough for a single call
    packed.resize(stream.total_out);
    packed.shrink_to_fit(); // frees the rest of the buffer, because a slow transfer may keep the result for long
    deflateEnd(&stream);
    return packed;
}

size_t ClaimedSize(std::string_view bytes) {
    constexpr size_t Length = 4; // the last four bytes hold the size, in little-endian order
    size_t size = 0;
    for (size_t i = 0; i < Length && bytes.size() >= Length; ++i)
        size = size << 8 | static_cast<unsigned char>(bytes[bytes.size() - 1 - i]);
    return size;
}

Result<std::string> Decompress(std::string_view bytes, size_t mostBytes) {
    if (bytes.empty())
        return std::string();
    z_stream stream{};
    if (inflateInit2(&stream, MAX_WBITS + GzipFormat) != Z_OK)
        throw std::bad_alloc();

    std::string plain;
    plain.reserve(std::min(ClaimedSize(bytes), mostBytes));
    SetInput(stream, bytes);
    int state = Z_OK;
    while (state == Z_OK && plain.size() <= mostBytes) {
        char part[1 << 14];
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        state = inflate(&stream, Z_NO_FLUSH);
        plain.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);

    if (plain.size() > mostBytes)
        return Failure{"the gzip stream unfolds to more than " + std::to_string(mostBytes) + " bytes"};
    if (state != Z_STREAM_END)
        return Failure{"the gzip stream is damaged or cut off"};
    return plain;
}

} // namespace warren::Gzip
