#pragma once

#include "ui/Graphic.h"

#include <string>

namespace warren {

struct Sprite;

// A picture of the art, or without one a plain shape in a colour.
//
//     "Picture": {"sprite": "ui/frames/card", "border": 22}   its corners keep their size, the rest is stretched
//     "Picture": {"sprite": "ui/things/gem", "isFitted": true}      as large as fits, undistorted
//     "Picture": {"color": "darkBackground", "radius": 8}     a rectangle with round corners
class Picture final : public Graphic {
public:
    // Two of an artist's units are one of the canvas.
    static constexpr float UnitsPerTile = 64;

    static const Record<Picture>& Settings();

    void SetSprite(const Sprite* sprite); // null shows nothing
    void SetSprite(std::string_view folderAndName);
    const Sprite* GetSprite() const;

    // As large as fits, undistorted, in the middle.
    static void DrawFitted(const Sprite& sprite, const Painter& painter, Color color);

    float WishWidth() override;
    float WishHeight(float width) override;
    void Draw(const Painter& painter) override;

private:
    static void DrawScaled(const Sprite& sprite, const Painter& painter, Vector2 scale, Color color);
    void DrawShape(const Painter& painter) const;

    mutable std::string _spriteName; // until somebody asks for the picture or gives it another
    float _border = 0;
    float _radius = 0;
    bool _isFitted = false;
    mutable bool _isShape = true; // until there is a picture
    mutable const Sprite* _sprite = nullptr;
};

} // namespace warren
