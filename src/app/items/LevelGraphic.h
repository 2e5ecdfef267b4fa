#pragma once

#include "engine/graphics/Sprite.h"
#include "presentation/LevelCard.h"
#include "ui/Graphic.h"

#include <memory>
#include <optional>
#include <string_view>

namespace warren {

// A level in the interface, as large as its element allows.
class LevelGraphic final : public Graphic {
public:
    enum class Motion { Still, Alive }; // what moves costs time in every frame

    // The one that the screen's template has a place for.
    static LevelGraphic& In(const Component& screen, std::string_view path);

    // Null shows nothing. What can't be played leaves the place empty, and is reported.
    void Configure(std::shared_ptr<Level> level, Motion motion = Motion::Still);

    void LateUpdate() override;
    void Draw(const Painter& painter) override;

private:
    void DrawPicture();

    std::shared_ptr<Level> _level; // until it has a picture
    Motion _motion = Motion::Still;
    std::unique_ptr<LevelCard> _card;
    std::optional<Sprite> _picture;
};

} // namespace warren
