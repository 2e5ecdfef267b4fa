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

    // What is empty around the picture, but for `padding` pixels and one more to the left and below. Even numbers, so
    // that the middle of the picture stays between the same pixels.
    TrimPixels(const Image& texture, int padding);

    bool HasPixelsToTrim() const { return top > 0 || bottom > 0 || left > 0 || right > 0; }
};

struct TrimmedTexture {
    Image texture;
    Vector2 centerOffset; // of its middle from that of the whole picture, in pixels, y growing upwards
};

namespace TextureExtensions {

// The smallest part with all pixels that aren't transparent. Without any its width and height are 0.
IntRect VisiblePart(const Image& texture);

inline bool IsEmpty(const Image& texture) {
    return VisiblePart(texture).width == 0;
}

void ClearTexture(Image& texture);

// None when nothing is visible.
std::optional<TrimmedTexture> TrimTransparentPixelsFromEdges(const Image& texture, int padding, bool bleedEdges);

// Repeats opaque pixels in their transparent neighbours, first above and below, then to the sides, so that no gap shows
// where two pictures meet. The lowest row and the left column don't spread across themselves.
void BleedEdges(Image& texture);

} // namespace TextureExtensions

} // namespace warren
