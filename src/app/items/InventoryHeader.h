#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "engine/Vector.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace warren {

class Label;
class Scene;

// One count of the header.
class InventoryHeaderBadge final : public Component {
public:
    void SetCount(int32_t count);

    // So many of them are still on their way: they are not counted yet.
    void Await(int32_t count);
    void OnArrived(int32_t count);
    void Burst() const;

    // Shows "+5" or "-5" in place of the count for a while.
    void DisplayChangeCount(int32_t change);

    void OnCreate() override;

private:
    void Show() const;
    Routine ShowChange(int32_t change);

    Label* _text = nullptr;
    int32_t _count = 0;
    int64_t _awaited = 0;
    RoutineHandle _showingChange;
};

// What the player has to spend: gold and gems, and where the template has a place for them, hints and slow time. Made
// from the template "inventory_header".
class InventoryHeader final : public Component {
public:
    // The one that is seen now; null when there is none.
    static InventoryHeader* Find(const Scene& scene);

    void UpdateCounts();

    // Null for what isn't counted here.
    InventoryHeaderBadge* GetBadge(std::string_view itemClass) const;

    // Lets what the player was given fly into its badge, which counts it as it arrives; a loss is only written there.
    // `from` is a place on the canvas. The completion runs in any case, once all have arrived.
    void DisplayChangeCount(std::string_view itemClass, int32_t change, Vector2 from,
                            std::function<void()> completion = {}) const;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    InventoryHeaderBadge* FindBadge(std::string_view name) const;

    InventoryHeaderBadge* _gold = nullptr;
    InventoryHeaderBadge* _gems = nullptr;
    InventoryHeaderBadge* _hints = nullptr;
    InventoryHeaderBadge* _slowTimes = nullptr;
    std::vector<Subscription> _subscriptions;
};

} // namespace warren
