#pragma once

#include "engine/Vector.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/IntRect.h"

#include <optional>

namespace warren {

// How many rows and columns to cut from each side of a picture.
struct TrimPixels {
    int top = 0;
    int bottom = 0;
    int left = 0;
    int right = 0;

    // Cuts the transparent border, except for `padding` pixels and one more on the left and at the bottom. Cuts an even
    // number of pixels from each side, so that the picture's centre stays between the same pixels.
    TrimPixels(const Image& texture, int padding);

    bool HasPixelsToTrim() const { return top > 0 || bottom > 0 || left > 0 || right > 0; }
};

struct TrimmedTexture {
    Image texture;

    // From the centre of the original picture to that of the trimmed one, in pixels. y grows upwards.
    Vector2 centerOffset;
};

namespace TextureExtensions {

// The smallest rectangle that contains all visible pixels. Its width and height are 0 if there are none.
IntRect VisiblePart(const Image& texture);

inline bool IsEmpty(const Image& texture) {
    return VisiblePart(texture).width == 0;
}

void ClearTexture(Image& texture);

// Empty if no pixel is visible.
std::optional<TrimmedTexture> TrimTransparentPixelsFromEdges(const Image& texture, int padding, bool bleedEdges);

// Copies opaque pixels into transparent neighbours, first vertically, then horizontally, so that no gaps show between
// adjacent pictures. The lowest row isn't copied vertically, nor the left column horizontally.
void BleedEdges(Image& texture);

} // namespace TextureExtensions

} // namespace warren
