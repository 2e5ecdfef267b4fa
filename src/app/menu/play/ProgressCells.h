#pragma once

#include "backend/records/Progress.h"
#include "ui/ScrollList.h"

#include <functional>
#include <vector>

namespace warren {

// Shows the gold that was found in a level: `count` of the three marks below `row` are golden.
void SetGoldFoundCount(const Component& row, int count);

// Shows the gems for a realm's level packs in the three marks below `row`.
void SetGems(const Component& row, const std::vector<ProgressState>& packs);

// A realm, with the gems for its level packs.
class RealmProgressCell final : public CellView {
public:
    void Configure(const RealmProgress& progress, bool isOpen, std::function<void()> onClick);
};

// A level, with the gold that was found in it. The button of a locked level is disabled, so that the arrow keys skip
// it.
class LevelProgressCell final : public CellView {
public:
    void Configure(const LevelProgress& progress, bool isLocked, bool hasPortalGem, std::function<void()> onClick);
};

// The present for completing a level pack.
class LevelPackRewardCell final : public CellView {
public:
    void Configure(const LevelPackProgress& pack, std::function<void()> onClaimButtonPressed);
};

} // namespace warren
