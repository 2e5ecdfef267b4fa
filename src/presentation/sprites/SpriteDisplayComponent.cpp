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
        {"isRotatable", &SpriteDisplayComponent::isRotatable},
    };
    return Fields;
}

void SpriteDisplayComponent::OnShow() {
    std::string name = TileAssetName(Entity().entityName, isThemable, view->level->Environment().GetTheme());
    if (isRotatable)
        name.append("_").append(DirectionExtensions::ToChar(Entity().StartDirection()));
    _sprite = view->level->GetMedia().Sprites().Find(spriteAtlas, name);
    if (!_sprite)
        LogError(*this, "spriteAtlas is missing sprite: " + name);
}

void SpriteDisplayComponent::Draw(DrawList& list) {
    if (_sprite)
        list.Add(*_sprite, Transform2D::Of(view->Center(), -view->lean), view->Order(), view->color);
}

} // namespace warren
