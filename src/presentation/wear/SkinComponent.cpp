/*
 * Picks a skin name for an entity and puts that skin on its rigs or its sprite animation. OnShow
 * chooses the default, which passes through SetSkin to UpdateSkin; there a sprite animation takes
 * the bare name, while a figure asks the skin cache for a skin per rig and waits for the
 * callbacks. Animate watches the entity's state and calls UpdateSkin again when it changes, so
 * that PutOn can blend the state's skin in. The methods share the counter _request, which lets a
 * callback notice that a newer request or OnHide has overtaken it.
 */
#include "presentation/wear/SkinComponent.h"

#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/sprites/SpriteAnimationDisplay.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/items/CrownComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

#include <utility>

namespace warren {

namespace {

// Pairs with higher numbers start again at the first colour: pair 7 gets "pair_1", like pair 1.
constexpr int HoleColors = 6;

std::string DefaultSkinName(const LevelEntity& entity, const LevelView& level) {
    const LevelEnvironment& environment = level.Environment();
    // A coin is silver if the player has found it in an earlier round.
    if (entity.entityName == "gold" && environment.gameState->HasFoundGoldId(entity.Id()))
        return "silver";
    // Checked apart from the coins, because this depends on the level as a whole and not on the
    // entity's id.
    if (entity.entityName == "gem_portal" && level.isGemSilver)
        return "silver";
    // Both holes of a pair have the same colour.
    if (entity.holeComponent) {
        // A negative index means that the hole has no pair, so it keeps the default skin.
        const int pair = environment.Definition().GetHolePairIndex(entity.Id());
        return pair < 0 ? "default" : "pair_" + std::to_string(pair % HoleColors);
    }
    // The skin of an arrow is named after the material of its turret.
    if (const LevelEntity* shooter = entity.projectileComponent ? entity.projectileComponent->shooter.Get() : nullptr)
        return MaterialTypeExtensions::ToAssetName(shooter->kind.materialType);
    // Also reached by a projectile whose shooter can no longer be found, since Get() then gives
    // null.
    return "default";
}

// The skin of an enemy is named after its speed.
std::string SpeedSkinName(const LevelEntity& entity) {
    constexpr int UsualSpeed = 2;
    return std::to_string(entity.tileObject->speed.value_or(UsualSpeed));
}

// The skin for a state: "charmed", or the element of the crown that the entity wears, such as "fire" for "crown_fire".
std::string_view StateSkinName(const LevelEntity& entity) {
    // The prefix is cut off by length without a comparison, so the name of a crown entity must
    // have at least these six characters; substr throws on a shorter one.
    constexpr std::string_view Crown = "crown_";
    const EffectComponent* charm = entity.charmableComponent;
    // Tested before the crown, so a charmed entity that wears "crown_fire" gives "charmed" and not
    // "fire".
    if (charm && charm->isAffected && charm->isHurtByEffect)
        return "charmed";
    const ItemInventoryComponent* inventory = entity.itemInventoryComponent;
    const CrownComponent* crown = inventory ? inventory->GetCurrentCrown() : nullptr;
    // The result points into the crown entity's name, so a caller that keeps it must copy it, as
    // Animate does. Without a crown it is empty.
    return crown ? std::string_view(crown->entity->entityName).substr(Crown.size()) : std::string_view();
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
    _flipBook = GetComponent<SpriteAnimationDisplay>();
}

void SkinComponent::OnShow() {
    // Must come before SetDefaultSkin, or an entity that is shown again could briefly wear the
    // state skin from its last use. The next Animate finds the present state.
    _stateSkinName.clear();
    if (Entity().kind.materialType == MaterialType::Enemy)
        subSkinName = SpeedSkinName(Entity());
    SetDefaultSkin();
}

// Later choices override earlier ones: first the kind of entity, then the local player's outfit,
// and finally a skin that the rig has for the level's theme. Without a figure, the theme's name is
// used directly, because there is no rig in which to look for skins.
void SkinComponent::SetDefaultSkin() {
    const LevelEnvironment& environment = view->level->Environment();
    const std::string_view theme = ThemeExtensions::ToAssetName(environment.GetTheme());
    if (!_figure) {
        SetSkin(theme);
        return;
    }
    std::string name = DefaultSkinName(Entity(), *view->level);
    if (name != "default" && !HasOwnSkin(name))
        name = "default";
    // Unlike the name above, the outfit isn't looked up in the rig first, because the skin cache
    // is also given remoteArt to get skins from.
    if (&Entity() == environment.localPlayer && !view->level->outfit.rabbit.empty())
        name = view->level->outfit.rabbit;
    if (HasOwnSkin(theme))
        name = theme;
    SetSkin(name);
}

// One rig of the figure with this skin is enough. Needs a figure, so SetDefaultSkin handles the
// case without one before calling this.
bool SkinComponent::HasOwnSkin(std::string_view skinName) const {
    bool hasSkin = false;
    _figure->ForEachRig([&](const Rig& rig) { hasSkin = hasSkin || rig.Data().FindSkin(skinName); });
    return hasSkin;
}

// Compares names in each frame and requests skins only on a change, so a crown that is worn for a
// long time costs one request and not one per frame.
void SkinComponent::Animate(float) {
    const std::string_view name = StateSkinName(Entity());
    if (name == _stateSkinName)
        return;
    _stateSkinName = name;
    UpdateSkin();
}

void SkinComponent::OnHide() {
    // Makes the callbacks that are still pending outdated, so they don't dress a rig after the
    // entity was hidden.
    ++_request;
}

void SkinComponent::SetSkin(std::string_view skinName) {
    _skinName = skinName;
    UpdateSkin();
}

// Bypasses the skin cache and PutOn, so no state skin is blended in. _skinName stays as it was, so
// a later UpdateSkin goes back to the skin of that name.
void SkinComponent::SetGeneratedSkin(std::string_view skinName, const SpriteAtlas& pictures) {
    // Otherwise a skin requested earlier could arrive later and replace the generated one.
    ++_request;
    std::vector<std::unique_ptr<RigSkin>> skins;
    _figure->ForEachRig([&](Rig& rig) {
        skins.push_back(AtlasSkinGenerator::LoadSkin(rig.Data(), skinName, subSkinName, pictures));
        rig.SetSkin(*skins.back());
    });
    // The previous skins are freed only here, when the rigs have already switched to the new ones.
    // Moving the vector doesn't move the skins themselves, so references to them stay valid.
    _generatedSkins = std::move(skins);
}

void SkinComponent::UpdateSkin() {
    // The callbacks below keep this number. If requests 4 and 5 overlap, a callback of request 4
    // finds _request at 5 and does nothing, whichever finishes first.
    const uint32_t request = ++_request;
    if (_flipBook) {
        _flipBook->SetSkin(_skinName);
        return;
    }
    Media& media = view->level->GetMedia();
    _figure->ForEachRig([&](Rig& rig) {
        media.skins.GetSkinAsync(*media.remoteArt, rig.Data(), _skinName, subSkinName,
                                 [self = Ref(this), request, &rig](const RigSkin& skin) {
                                     // Both checks must precede any use of `rig`, which is held by
                                     // reference only: the component may be gone, or the figure
                                     // may have been replaced and UpdateSkin called since.
                                     if (self && self->_request == request)
                                         self->PutOn(rig, skin);
                                 });
    });
}

void SkinComponent::PutOn(Rig& rig, const RigSkin& skin) const {
    // Looked up on arrival and not at the request, and for each rig by itself: a rig that lacks
    // the state's skin wears the requested one unchanged.
    const RigSkin* state = rig.Data().FindSkin(_stateSkinName);
    rig.SetSkin(state ? view->level->GetMedia().skins.Transform(rig.Data(), skin, *state) : skin);
}

} // namespace warren
