/*
 * Reads and writes PNG pictures and halves images. Images in memory have colours premultiplied by
 * alpha, while PNG stores them straight, so ReadPng multiplies each pixel and WritePng divides it
 * again through StraightPixels. Both work on bytes in memory; only the finished PNG goes to a
 * file, and errors are returned as a Failure.
 */
#include "engine/graphics/Image.h"

#include "engine/Files.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <memory>
#include <string>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace warren {

namespace {

// Refuses larger pictures, because a small PNG file from an untrusted source can decode to a huge image.
constexpr int MostPixelsPerSide = 4096;

uint8_t Multiply(int value, int alpha) {
    // Adding 127, half the divisor, rounds to the nearest number: 200 with an alpha of 128 becomes
    // 100.
    return static_cast<uint8_t>((value * alpha + 127) / 255);
}

uint8_t Divide(int value, int alpha) {
    // Reverses Multiply, but not exactly: 100 with an alpha of 128 becomes 199 instead of 200. The
    // limit is needed for colours greater than their alpha, which would exceed a byte.
    return static_cast<uint8_t>(alpha == 0 ? 0 : std::min(255, (value * 255 + alpha / 2) / alpha));
}

// Receives the encoded bytes from stb, possibly in several pieces. `text` is the string that
// WritePng passes along.
void Append(void* text, void* bytes, int count) {
    static_cast<std::string*>(text)->append(static_cast<const char*>(bytes), static_cast<size_t>(count));
}

} // namespace

Image Halve(const ImageView& image) {
    // With an odd size, the last column or row is left out: a width of 5 becomes 2, and a width of
    // 1 becomes 0.
    Image half(image.width / 2, image.height / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            const Pixel corners[] = {image.At(2 * x, 2 * y), image.At(2 * x + 1, 2 * y), image.At(2 * x, 2 * y + 1),
                                     image.At(2 * x + 1, 2 * y + 1)};
            const auto average = [&corners](uint8_t Pixel::* part) {
                int sum = 0;
                for (const Pixel& corner : corners)
                    sum += corner.*part;
                // Every part is rounded down, so colours that didn't exceed their alpha still
                // don't.
                return static_cast<uint8_t>(sum / 4);
            };
            half.At(x, y) = {average(&Pixel::r), average(&Pixel::g), average(&Pixel::b), average(&Pixel::a)};
        }
    }
    return half;
}

std::vector<Pixel> StraightPixels(const ImageView& image) {
    // Copies the pixels as one block, so the rows must follow each other without gaps.
    std::vector<Pixel> pixels(image.pixels, image.pixels + size_t(image.width) * size_t(image.height));
    for (Pixel& pixel : pixels)
        pixel = {Divide(pixel.r, pixel.a), Divide(pixel.g, pixel.a), Divide(pixel.b, pixel.a), pixel.a};
    return pixels;
}

std::optional<Failure> WritePng(const std::string& file, const Image& image) {
    const std::vector<Pixel> straight = StraightPixels(image);
    std::string png;
    // The last argument is the distance between rows in bytes, with 4 bytes per pixel.
    if (!stbi_write_png_to_func(Append, &png, image.width, image.height, 4, straight.data(), image.width * 4))
        return Failure{file + ": the picture can't be encoded"};
    if (const std::error_code error = Files::Write(file, png))
        return Failure{file + ": " + error.message()};
    return std::nullopt;
}

Result<Image> ReadPng(std::string_view bytes) {
    // stb takes the size as an int.
    if (bytes.size() > INT_MAX)
        return Failure{"the picture is too large"};
    const auto* start = reinterpret_cast<const stbi_uc*>(bytes.data());
    const int size = static_cast<int>(bytes.size());
    int width = 0;
    int height = 0;
    int channels = 0;
    // Reads only the size from the header, so that too large a picture is refused before memory
    // for its pixels is allocated.
    if (!stbi_info_from_memory(start, size, &width, &height, &channels))
        return Failure{"not a PNG picture"};
    if (width > MostPixelsPerSide || height > MostPixelsPerSide)
        return Failure{"the picture is too large"};

    // The 4 requests red, green, blue and alpha, whatever channels the picture has. stb allocates
    // with malloc, so the result is released with free.
    const std::unique_ptr<stbi_uc, decltype(&std::free)> data(
        stbi_load_from_memory(start, size, &width, &height, &channels, 4), &std::free);
    if (!data)
        return Failure{"the picture is damaged"};
    Image image(width, height);
    for (size_t i = 0; i < image.pixels.size(); ++i) {
        const stbi_uc* pixel = data.get() + i * 4;
        image.pixels[i] = {Multiply(pixel[0], pixel[3]), Multiply(pixel[1], pixel[3]), Multiply(pixel[2], pixel[3]),
                           pixel[3]};
    }
    return image;
}

} // namespace warren
