/*
 * Keeps a row of pictures in step with the items the local player carries. LateUpdate() first
 * follows the current player's inventory, then counts its items by entity name, and rebuilds the
 * row only if the counts differ from _shown. Using an item raises an event, and Fly() finds the
 * picture by the name that Show() gave it. Nothing happens before Watch() has set the manager.
 */
#include "app/gameplay/InventoryHUDCanvas.h"

#include "core/TransformExtensions.h"
#include "engine/MainLoop.h"
#include "engine/Scene.h"
#include "shell/levels/LevelPlay.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/items/ItemComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

// Moves its object by an eased offset that starts at zero, and destroys it on arrival.
class InventoryHUDCanvas::Flight final : public Component {
public:
    void Begin(Vector2 way) {
        constexpr float Duration = 10 * MainLoop::FixedDelta;
        _way = VectorEaser({}, {way.x, way.y, 0}, Duration, EaseFunction::QuadraticOut);
    }

    void Update() override {
        Owner().SetLocalPosition(_way.Update(GetScene().clock.delta));
        if (_way.IsComplete())
            GetScene().Destroy(Owner());
    }

private:
    VectorEaser _way;
};

void InventoryHUDCanvas::Watch(LevelPlay& play) {
    _play = &play;
    _manager = &play.Game().Manager();
}

void InventoryHUDCanvas::LateUpdate() {
    if (!_manager)
        return;
    const LevelEntity* player = _manager->Environment().localPlayer;
    // Without a player the inventory is null, so the counts are empty and the row is cleared.
    Follow(player ? player->itemInventoryComponent : nullptr);
    OrderedMap<int> carried = CarriedItems();
    if (carried == _shown)
        return;
    Show(carried);
    _shown = std::move(carried);
}

void InventoryHUDCanvas::Follow(ItemInventoryComponent* inventory) {
    if (_inventory == inventory)
        return;
    _inventory = inventory;
    // Ends the old subscription even if no inventory follows, so that items used elsewhere start
    // no flight.
    _itemUsed.End();
    if (!inventory)
        return;
    _itemUsed = inventory->onItemUsed.Add([this](const ItemComponent& item, Vector2 place) {
        if (item.displayInHUD)
            Fly(item.entity->entityName, place);
    });
}

OrderedMap<int> InventoryHUDCanvas::CarriedItems() const {
    OrderedMap<int> countByEntityName;
    if (!_inventory)
        return countByEntityName;
    for (const ItemComponent* item : _inventory->Items()) {
        if (item->displayInHUD)
            countByEntityName[item->entity->entityName]++;
    }
    return countByEntityName;
}

void InventoryHUDCanvas::Show(const OrderedMap<int>& countByEntityName) {
    TransformExtensions::DestroyChildren(Owner());
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (const auto& [name, count] : countByEntityName) {
        const SceneObject& item = canvas.Make("carried_" + name, &Owner());
        Label& number = Child<Label>(*item.GetComponent<Element>(), "count");
        number.SetText("x" + std::to_string(count));
        // A single item shows no number; two show "x2".
        number.Owner().SetActive(count > 1);
    }
}

// Lets the item's picture fly from the row to `place` in the level. In the same frame, the count in the row goes down
// by one.
void InventoryHUDCanvas::Fly(const std::string& entityName, Vector2 place) {
    const SceneObject* item = TransformExtensions::FindRecursive(Owner(), "carried_" + entityName);
    // An item that is picked up and used before LateUpdate() has drawn it has no picture to fly.
    if (!item)
        return;
    Element& figure = Child<Element>(*item->GetComponent<Element>(), "figure");
    const Rect from = figure.RectOnCanvas();
    const Vector2 half = figure.GetCanvas()->Root().Size() * 0.5f;
    // Both axes are scaled by half the height. On a canvas of 1600 by 900, OnScreen() giving (1,
    // 0) leads to (1250, 450).
    const Vector2 to = half + _play->OnScreen(place) * half.y;

    // Moved out of the row after its place was measured, because the next Show() destroys all
    // children of the row.
    figure.Owner().SetParent(Owner().Parent());
    Place& start = figure.EditPlace();
    start.x = AlignX::Left;
    start.y = AlignY::Bottom;
    start.margin = {.left = from.x, .bottom = from.y};
    figure.Owner().AddComponent<Flight>().Begin(to - Vector2{from.x + from.width / 2, from.y + from.height / 2});
}

} // namespace warren
