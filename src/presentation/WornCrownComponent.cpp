#include "presentation/WornCrownComponent.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/CrownComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float Size = 0.62f; // relative to a crown that lies on the ground
constexpr float Sunk = 0.1f;  // how far the crown covers the head, in tiles

const Sprite* FindOn(const Rig& rig, std::string_view part) {
    const int slot = rig.Data().FindSlot(part);
    return slot < 0 ? nullptr : rig.FindSprite(slot, part);
}

} // namespace

void WornCrownComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void WornCrownComponent::Draw(DrawList& list) {
    const ItemInventoryComponent* inventory = Entity().itemInventoryComponent;
    const CrownComponent* worn = inventory ? inventory->GetCurrentCrown() : nullptr;
    if (!worn || _figure->isHidden || !_figure->ActiveRig())
        return;
    const Sprite* crown = view->level->GetMedia().Sprites().Find("rigs/" + worn->entity->entityName, "crown");
    const Rig& rig = *_figure->ActiveRig();
    const Sprite* head = FindOn(rig, "head");
    if (!crown || !head)
        return;
    // Puts the crown on top of a hat, if the hat is wide enough to carry it.
    const Sprite* hat = FindOn(rig, "hat");
    const bool isOnHat = hat && hat->bounds.width > Size * crown->bounds.width;
    const float height = isOnHat ? std::max(hat->bounds.YMax(), head->bounds.YMax()) : head->bounds.YMax();
    const Vector2 top = {head->bounds.x + head->bounds.width / 2, height - Sunk};
    list.Add(*crown, _figure->GetBonePlace("head") * Transform2D::Of(top, 0, {Size, Size}), view->Order(), view->color);
}

} // namespace warren
