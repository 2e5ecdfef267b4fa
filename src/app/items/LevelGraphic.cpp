/*
 * Shows a level as a still picture or as a card that is updated in every frame. Configure() only
 * stores the level; the first LateUpdate() in which the element has a size makes the picture, and
 * Draw() paints whatever there is by then.
 */
#include "app/items/LevelGraphic.h"

#include "core/Logger.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Picture.h"

#include <cmath>
#include <utility>

namespace warren {

LevelGraphic& LevelGraphic::In(const Component& screen, std::string_view path) {
    SceneObject& place = Child<Element>(screen, path).Owner();
    auto* graphic = place.GetComponent<LevelGraphic>();
    return graphic ? *graphic : place.AddComponent<LevelGraphic>();
}

void LevelGraphic::Configure(std::shared_ptr<Level> level, Motion motion) {
    _level = std::move(level);
    _motion = motion;
    // Drops the old card and picture at once, so the place is empty until the new level is drawn.
    _card.reset();
    _picture.reset();
}

// Once the layout has decided how many pixels there are.
void LevelGraphic::LateUpdate() {
    if (_level && GetComponent<Element>()->Size() != Vector2())
        DrawPicture();
    if (_card)
        _card->Update(AppOf(*this).GetProgram().GetRenderer());
}

void LevelGraphic::DrawPicture() {
    Program& program = AppOf(*this).GetProgram();
    const Element& element = *GetComponent<Element>();
    const Vector2 size = element.Size() * element.GetCanvas()->PixelsPerUnit();
    const int width = static_cast<int>(std::ceil(size.x));
    // Rounds up to whole pixels: 33.4 units at 1.5 pixels per unit are 50.1, which gives 51.
    const int height = static_cast<int>(std::ceil(size.y));
    // Takes the level out of the member, so that it is tried just once. A level that fails would
    // otherwise be tried and reported again in every frame.
    const std::shared_ptr<Level> level = std::exchange(_level, nullptr);
    if (_motion == Motion::Still) {
        Result<Sprite> picture = LevelCard::DrawStill(program.GetRenderer(), program.GetMedia(), level, width, height);
        if (picture)
            _picture = std::move(*picture);
        else
            LogError(*this, picture.Error());
        return;
    }
    auto card = LevelCard::Open(program.GetScene(), program.GetMedia(), level, {.width = width, .height = height});
    if (!card) {
        LogError(*this, card.Error());
        return;
    }
    _card = std::move(*card);
    _picture = _card->Picture();
}

void LevelGraphic::Draw(const Painter& painter) {
    if (_picture)
        Picture::DrawFitted(*_picture, painter, GetColor());
}

} // namespace warren
