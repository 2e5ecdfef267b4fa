#pragma once

#include "ui/Graphic.h"

#include <string>

namespace warren {

struct Sprite;

// A picture of the art, or without one a plain shape in a colour.
//
//     "Picture": {"sprite": "ui/card", "border": 12}          its corners keep their size, the rest is stretched
//     "Picture": {"sprite": "ui/coin", "isFitted": true}      as large as fits, undistorted
//     "Picture": {"color": "darkBackground", "radius": 8}     a rectangle with round corners
class Picture final : public Graphic {
public:
    // An artist's unit is one of the canvas.
    static constexpr float UnitsPerTile = 128;

    static const Record<Picture>& Settings();

    // Null shows nothing, though a colour without a picture is shown.
    void SetSprite(const Sprite* sprite);
    void SetSprite(std::string_view folderAndName);
    const Sprite* GetSprite() const { return _sprite; }

    void OnCreate() override;
    float WishWidth() override;
    float WishHeight(float width) override;
    void Draw(const Painter& painter) override;

private:
    void DrawShape(const Painter& painter) const;

    std::string _spriteName;
    std::string _colorName;
    float _border = 0;
    float _radius = 0;
    bool _isFitted = false;
    bool _isShape = false;
    const Sprite* _sprite = nullptr;
};

} // namespace warren
