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

// One kind of item in the header, with its count.
class InventoryHeaderBadge final : public Component {
public:
    void SetCount(int32_t count);

    // Shows `count` fewer items, because they are still flying towards the badge. Call OnArrived() when they arrive.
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

// Shows the player's gold and gems, and hints and slow time if the template has badges for them. Made from the template
// "inventory_header".
class InventoryHeader final : public Component {
public:
    // The header that lies over all others. Null if there is none.
    static InventoryHeader* Find(const Scene& scene);

    void UpdateCounts();

    // Null if this header doesn't show the item class.
    InventoryHeaderBadge* GetBadge(std::string_view itemClass) const;

    // Lets new items fly from `from`, a position on the canvas, to their badge, which counts them as they arrive. A
    // loss is only shown as a number. The completion always runs, once all items have arrived.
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
