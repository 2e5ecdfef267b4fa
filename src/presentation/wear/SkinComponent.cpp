#include "presentation/wear/SkinComponent.h"

#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

namespace {

// Gold that the player has found in an earlier round is only silver.
std::string_view DefaultSkinName(const LevelEntity& entity, const LevelEnvironment& environment) {
    return entity.entityName == "gold" && environment.gameState->HasFoundGoldId(entity.Id()) ? "silver" : "default";
}

} // namespace

const Record<SkinComponent>& SkinComponent::Settings() {
    static const Record<SkinComponent> Fields = {
        Component::Settings(),
        {"subSkinName", &SkinComponent::subSkinName},
    };
    return Fields;
}

void SkinComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void SkinComponent::OnShow() {
    const LevelEnvironment& environment = view->level->Environment();
    std::string_view name = DefaultSkinName(Entity(), environment);
    const std::string_view theme = ThemeExtensions::ToAssetName(environment.GetTheme());
    _figure->ForEachRig([&](const Rig& rig) {
        if (rig.Data().FindSkin(theme))
            name = theme;
    });
    SetSkin(name);
}

void SkinComponent::OnHide() {
    ++_request;
}

void SkinComponent::SetSkin(std::string_view skinName) {
    _currentSkinName = skinName;
    const uint32_t request = ++_request;
    Media& media = view->level->GetMedia();
    _figure->ForEachRig([&](Rig& rig) {
        media.skins.GetSkinAsync(*media.remoteArt, rig.Data(), skinName, subSkinName,
                                 [self = Ref(this), request, &rig](const RigSkin& skin) {
                                     if (self && self->_request == request)
                                         rig.SetSkin(skin);
                                 });
    });
}

} // namespace warren
