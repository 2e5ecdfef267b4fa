#pragma once

#include "engine/Result.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The colours are premultiplied by alpha, so they never exceed `a`.
struct Pixel {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 0;

    friend bool operator==(const Pixel&, const Pixel&) = default;
};

// Pixels in rows, from top to bottom.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<Pixel> pixels;

    Image() = default;
    Image(int imageWidth, int imageHeight)
        : width(imageWidth), height(imageHeight), pixels(size_t(imageWidth) * size_t(imageHeight)) {}

    Pixel& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
    const Pixel& At(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
};

// Refers to pixels that are owned elsewhere.
struct ImageView {
    int width = 0;
    int height = 0;
    const Pixel* pixels = nullptr;

    ImageView() = default;
    ImageView(int viewWidth, int viewHeight, const Pixel* viewPixels)
        : width(viewWidth), height(viewHeight), pixels(viewPixels) {}
    ImageView(const Image& image) : ImageView(image.width, image.height, image.pixels.data()) {}

    const Pixel& At(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
};

// The pixels with colours that aren't premultiplied by alpha.
std::vector<Pixel> StraightPixels(const ImageView& image);

// Halves the width and height. Each pixel is the average of four.
Image Halve(const ImageView& image);

[[nodiscard]] std::optional<Failure> WritePng(const std::string& file, const Image& image);
Result<Image> ReadPng(std::string_view bytes);

} // namespace warren
