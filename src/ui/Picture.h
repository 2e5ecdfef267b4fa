#pragma once

#include "ui/Graphic.h"

#include <string>

namespace warren {

struct Sprite;

// Draws a sprite, or a plain shape if it has none.
//
//     "Picture": {"sprite": "ui/frames/card", "border": 22}   its corners keep their size, the rest is stretched
//     "Picture": {"sprite": "ui/things/gem", "isFitted": true}      as large as fits, undistorted
//     "Picture": {"color": "darkBackground", "radius": 8}     a rectangle with round corners
class Picture final : public Graphic {
public:
    // Canvas units per tile. Artists draw at twice that size.
    static constexpr float UnitsPerTile = 64;

    static const Record<Picture>& Settings();

    void SetSprite(const Sprite* sprite); // null: draws nothing
    void SetSprite(std::string_view folderAndName);
    const Sprite* GetSprite() const;

    // Draws the sprite as large as fits, undistorted and centred.
    static void DrawFitted(const Sprite& sprite, const Painter& painter, Color color);

    float WishWidth() override;
    float WishHeight(float width) override;
    void Draw(const Painter& painter) override;

private:
    static void DrawScaled(const Sprite& sprite, const Painter& painter, Vector2 scale, Color color);
    void DrawShape(const Painter& painter) const;

    mutable std::string _spriteName; // from the template; empty once the sprite has been read or set
    float _border = 0;
    float _radius = 0;
    bool _isFitted = false;
    mutable bool _isShape = true; // draws a plain shape; false once a sprite has been set
    mutable const Sprite* _sprite = nullptr;
};

} // namespace warren
