#pragma once

#include "backend/records/Progress.h"
#include "ui/ScrollList.h"

#include <functional>
#include <vector>

namespace warren {

// The gold of a level: the three marks below the component, of which that many are golden.
void SetGoldFoundCount(const Component& row, int count);

// Those that the packs of a realm have given, in the three marks below the component.
void SetGems(const Component& row, const std::vector<ProgressState>& packs);

// A realm, with the gems that its packs have given.
class RealmProgressCell final : public CellView {
public:
    void Configure(const RealmProgress& progress, bool isOpen, std::function<void()> onClick);
};

// A level, with the gold that was found in it. One that is locked only says so: the keys must get past it.
class LevelProgressCell final : public CellView {
public:
    void Configure(const LevelProgress& progress, bool isLocked, bool hasPortalGem, std::function<void()> onClick);
};

// The present for all levels of a pack.
class LevelPackRewardCell final : public CellView {
public:
    void Configure(const LevelPackProgress& pack, std::function<void()> onClaimButtonPressed);
};

} // namespace warren
