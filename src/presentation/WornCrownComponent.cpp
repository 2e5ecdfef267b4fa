#include "presentation/WornCrownComponent.h"

#include "engine/SceneObject.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/CrownComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

namespace warren {

namespace {

constexpr std::string_view UnseenCrown = "crown_normal";
constexpr float Size = 0.62f; // of the crown that lies in a level
constexpr float Sunk = 0.1f;  // into the head, in tiles

} // namespace

void WornCrownComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void WornCrownComponent::Draw(DrawList& list) {
    const ItemInventoryComponent* inventory = Entity().itemInventoryComponent;
    const CrownComponent* worn = inventory ? inventory->GetCurrentCrown() : nullptr;
    if (!worn || worn->entity->entityName == UnseenCrown || _figure->isHidden || !_figure->ActiveRig())
        return;
    const Sprite* crown = view->level->GetMedia().Sprites().Find("rigs/" + worn->entity->entityName, "crown");
    const Rig& rig = *_figure->ActiveRig();
    const int slot = rig.Data().FindSlot("head");
    const Sprite* head = slot < 0 ? nullptr : rig.FindSprite(slot, "head");
    if (!crown || !head)
        return;
    const Vector2 top = {head->bounds.x + head->bounds.width / 2, head->bounds.YMax() - Sunk};
    list.Add(*crown, _figure->GetBonePlace("head") * Transform2D::Of(top, 0, {Size, Size}), view->Order(), view->color);
}

} // namespace warren
