/*
 * Shows how many items the player has and animates changes. The header finds its badges by name
 * when it is created, and copies the inventory into them at the start and after each inventory
 * update. A badge displays its count minus the items still in flight, so the full count can be set
 * at once while the number climbs as pieces land. Gains go through a CurrencyFlight, which calls
 * Await() and OnArrived() on the badge; losses go straight to the number.
 */
#include "app/items/InventoryHeader.h"

#include "app/items/CurrencyFlight.h"
#include "backend/records/UserData.h"
#include "core/IntExtensions.h"
#include "core/TransformExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/Scene.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/GraphicExtensions.h"
#include "ui/Label.h"
#include "ui/ParticlePicture.h"
#include "ui/Squash.h"

#include <algorithm>

namespace warren {

void InventoryHeaderBadge::OnCreate() {
    _text = &Child<Label>(*this, "count");
}

void InventoryHeaderBadge::SetCount(int32_t count) {
    _count = count;
    Show();
}

void InventoryHeaderBadge::Await(int32_t count) {
    _awaited += count;
    Show();
}

// The amounts passed here must add up to what Await() was given, or the badge stays off by the
// difference.
void InventoryHeaderBadge::OnArrived(int32_t count) {
    _awaited -= count;
    Show();
    if (auto* squash = GetComponent<Squash>())
        squash->Pop();
}

void InventoryHeaderBadge::Burst() const {
    Child<ParticlePicture>(*this, "burst").Play();
}

void InventoryHeaderBadge::DisplayChangeCount(int32_t change) {
    // Only one routine may fade the label at a time. The new one starts from full alpha, wherever
    // the old one stopped.
    _showingChange.Stop();
    _showingChange = StartRoutine(ShowChange(change));
}

Routine InventoryHeaderBadge::ShowChange(int32_t change) {
    constexpr float AlphaTickDuration = 9;
    constexpr RealSeconds Shown = 2.5f;
    const auto fade = [this](float from, float to) {
        return GraphicExtensions::AnimateAlpha(*_text, AlphaTickDuration, from, to,
                                               to > from ? EaseFunction::QuadraticOut : EaseFunction::QuadraticIn);
    };
    co_await fade(1, 0);
    _text->SetText((change > 0 ? "+" : "") + std::to_string(change));
    co_await fade(0, 1);
    co_await Shown;
    co_await fade(1, 0);
    // Works out the number afresh, since the count may have changed while the label showed the
    // difference.
    Show();
    co_await fade(0, 1);
}

void InventoryHeaderBadge::Show() const {
    // With a count of 140, of which 40 are in flight, this gives 100. If more is awaited than the
    // count holds, the badge shows 0 and not a negative number.
    const int32_t here = IntExtensions::ToInt32(std::max<int64_t>(_count - _awaited, 0));
    _text->SetText(IntExtensions::NumericAbbreviation(here, MediaOf(*this).terms.language, true, true));
}

InventoryHeader* InventoryHeader::Find(const Scene& scene) {
    const std::vector<InventoryHeader*> headers = scene.FindAll<InventoryHeader>();
    return headers.empty() ? nullptr : headers.back();
}

InventoryHeaderBadge* InventoryHeader::FindBadge(std::string_view name) const {
    SceneObject* badge = TransformExtensions::FindRecursive(Owner(), name);
    return badge ? &badge->AddComponent<InventoryHeaderBadge>() : nullptr;
}

void InventoryHeader::OnCreate() {
    _gold = FindBadge("gold");
    _gems = FindBadge("gems");
    _hints = FindBadge("hints");
    _slowTimes = FindBadge("slow_times");
}

void InventoryHeader::OnStart() {
    _subscriptions.push_back(
        ListenWhileAlive(*this, UserData::OnInventoryUpdated(), [this](const UserData&) { UpdateCounts(); }));
    UpdateCounts();
}

void InventoryHeader::UpdateCounts() {
    const Inventory& inventory = UserData::Current().inventory;
    const auto show = [](InventoryHeaderBadge* badge, int32_t count) {
        if (badge)
            badge->SetCount(count);
    };
    show(_gold, inventory.gold);
    show(_gems, inventory.gem);
    show(_hints, inventory.hint);
    show(_slowTimes, inventory.slowtime);
}

InventoryHeaderBadge* InventoryHeader::GetBadge(std::string_view itemClass) const {
    const std::pair<std::string_view, InventoryHeaderBadge*> badges[] = {{ItemClass::Gold, _gold},
                                                                         {ItemClass::Gem, _gems},
                                                                         {ItemClass::Hint, _hints},
                                                                         {ItemClass::SlowTime, _slowTimes}};
    const auto found = std::ranges::find(badges, itemClass, [](const auto& badge) { return badge.first; });
    // Null covers both an unknown class and a known one for which the header found no badge.
    return found != std::end(badges) ? found->second : nullptr;
}

void InventoryHeader::DisplayChangeCount(std::string_view itemClass, int32_t change, Vector2 from,
                                         std::function<void()> completion) const {
    InventoryHeaderBadge* badge = GetBadge(itemClass);
    // Nothing flies for a loss, for zero or without a badge, so the completion runs here at once.
    // Past this point the change is positive, so the flight has at least one piece, and it takes
    // over the completion.
    if (!badge || change <= 0) {
        if (badge)
            badge->DisplayChangeCount(change);
        if (completion)
            completion();
        return;
    }
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    canvas.Make<CurrencyFlight>("currency_flight").Begin(itemClass, change, from, *badge, std::move(completion));
}

} // namespace warren
