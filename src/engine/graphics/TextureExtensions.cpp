/*
 * Cuts transparent borders off pictures and spreads opaque pixels into transparent neighbours.
 * VisiblePart finds the bounds, TrimPixels turns them into even cuts, and
 * TrimTransparentPixelsFromEdges copies what remains, lets Bleeding work on that copy if asked to,
 * and works out how far the centre has moved.
 */
#include "engine/graphics/TextureExtensions.h"

#include <algorithm>

namespace warren {

namespace {

// With 7 empty pixels and a padding of 2, 5 could go, so 4 are cut. If there are fewer than the
// padding, none are.
int EvenCut(int emptyPixels, int padding) {
    const int cut = std::max(0, emptyPixels - padding);
    return cut - cut % 2;
}

// Copies opaque pixels to both neighbours along one axis. Copied pixels aren't copied again.
class Bleeding {
public:
    explicit Bleeding(Image& texture) : _texture(texture), _isTouched(texture.pixels.size()) {}

    void SpreadUpAndDown() {
        for (int y = _texture.height - 2; y >= 0; --y) {
            for (int x = 0; x < _texture.width; ++x) {
                if (!IsSource(x, y))
                    continue;
                Copy(x, y, x, y + 1);
                if (y > 0)
                    Copy(x, y, x, y - 1);
            }
        }
    }

    void SpreadToTheSides() {
        for (int y = _texture.height - 1; y >= 0; --y) {
            for (int x = 1; x < _texture.width; ++x) {
                if (!IsSource(x, y))
                    continue;
                Copy(x, y, x - 1, y);
                if (x + 1 < _texture.width)
                    Copy(x, y, x + 1, y);
            }
        }
    }

private:
    size_t IndexOf(int x, int y) const { return size_t(y) * size_t(_texture.width) + size_t(x); }
    // Leaves out copied pixels: the loops go on to pixels that they have just filled, and one
    // colour would otherwise run on through the transparent ones. The marks last for both passes,
    // so a single opaque pixel spreads to a cross, not to its diagonal neighbours.
    bool IsSource(int x, int y) const { return !_isTouched[IndexOf(x, y)] && _texture.At(x, y).a == 255; }

    void Copy(int fromX, int fromY, int toX, int toY) {
        Pixel& pixel = _texture.At(toX, toY);
        // Keeps half-transparent pixels, and the first copy where two sources meet.
        if (pixel.a != 0)
            return;
        pixel = _texture.At(fromX, fromY);
        _isTouched[IndexOf(toX, toY)] = true;
    }

    Image& _texture;
    std::vector<bool> _isTouched;
};

} // namespace

TrimPixels::TrimPixels(const Image& texture, int padding) {
    const IntRect visible = TextureExtensions::VisiblePart(texture);
    top = EvenCut(visible.y, padding);
    bottom = EvenCut(texture.height - visible.Bottom() - 1, padding);
    left = EvenCut(visible.x - 1, padding);
    right = EvenCut(texture.width - visible.Right(), padding);
}

namespace TextureExtensions {

IntRect VisiblePart(const Image& texture) {
    int left = texture.width;
    int top = texture.height;
    int right = 0;
    int bottom = 0;
    for (int y = 0; y < texture.height; ++y) {
        for (int x = 0; x < texture.width; ++x) {
            if (texture.At(x, y).a == 0)
                continue;
            left = std::min(left, x);
            top = std::min(top, y);
            right = std::max(right, x + 1);
            // Rows come in rising order, so the last visible one wins. Like `right`, this is one
            // past the last visible pixel.
            bottom = y + 1;
        }
    }
    return right == 0 ? IntRect{} : IntRect{left, top, right - left, bottom - top, {}};
}

void ClearTexture(Image& texture) {
    std::ranges::fill(texture.pixels, Pixel{});
}

std::optional<TrimmedTexture> TrimTransparentPixelsFromEdges(const Image& texture, int padding, bool bleedEdges) {
    if (IsEmpty(texture))
        return std::nullopt;
    const TrimPixels trim(texture, padding);
    if (!trim.HasPixelsToTrim())
        return TrimmedTexture{texture, {}};

    TrimmedTexture trimmed;
    trimmed.texture = Image(texture.width - trim.left - trim.right, texture.height - trim.top - trim.bottom);
    for (int y = 0; y < trimmed.texture.height; ++y)
        std::copy_n(&texture.At(trim.left, trim.top + y), trimmed.texture.width, &trimmed.texture.At(0, y));
    if (bleedEdges)
        BleedEdges(trimmed.texture);
    // The cuts are even, so the offset is whole: with 10 columns cut on the left and 4 on the
    // right, the centre moves 3 to the right.
    trimmed.centerOffset =
        Vector2{static_cast<float>(trim.left - trim.right), static_cast<float>(trim.bottom - trim.top)} * 0.5f;
    return trimmed;
}

void BleedEdges(Image& texture) {
    Bleeding bleeding(texture);
    bleeding.SpreadUpAndDown();
    bleeding.SpreadToTheSides();
}

} // namespace TextureExtensions

} // namespace warren
