/*
 * Finds one sprite by name when the entity is shown and adds it to the draw list from then on. The
 * name comes from the virtual SpriteName(), and Draw() uses only the pointer that OnShow() stored,
 * so a changed name or theme takes effect with the next OnShow().
 */
#include "presentation/sprites/SpriteDisplayComponent.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/tilesets/WallTilesetComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

const Record<SpriteDisplayComponent>& SpriteDisplayComponent::Settings() {
    static const Record<SpriteDisplayComponent> Fields = {
        Component::Settings(),
        {"spriteAtlas", &SpriteDisplayComponent::spriteAtlas},
        {"isThemable", &SpriteDisplayComponent::isThemable},
    };
    return Fields;
}

std::string SpriteDisplayComponent::SpriteName() const {
    return TileAssetName(Entity().entityName, isThemable, view->level->Environment().GetTheme());
}

// This override doesn't read isThemable, so that setting has no effect on rotatable sprites.
std::string RotatableSpriteComponent::SpriteName() const {
    std::string name = Entity().entityName + "_";
    return name += DirectionExtensions::ToChar(Entity().StartDirection());
}

void SpriteDisplayComponent::OnShow() {
    const std::string name = SpriteName();
    _sprite = view->level->GetMedia().Sprites().Find(spriteAtlas, name);
    // An empty atlas gives only this message, even if the sprite is missing too.
    if (spriteAtlas.empty())
        LogError(*this, "spriteAtlas is not set on " + Entity().entityName);
    else if (!_sprite)
        LogError(*this, "spriteAtlas is missing sprite: " + name);
}

void SpriteDisplayComponent::Draw(DrawList& list) {
    // Without a sprite nothing is drawn. OnShow() has already logged the reason.
    if (_sprite)
        list.Add(*_sprite, Transform2D::Of(view->Center(), -view->lean), view->Order(), view->color);
}

} // namespace warren
