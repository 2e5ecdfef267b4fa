/*
 * Fills the cells for realms, levels and pack rewards from progress records, and provides the rows
 * of three marks that show gold and gems. Each Configure() sets every part of its cell, including
 * those to hide, and replaces the click listener, so a cell can be configured repeatedly with
 * different data.
 */
#include "app/menu/play/ProgressCells.h"

#include "backend/kingdom/KingdomContext.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <array>
#include <utility>

namespace warren {

namespace {

// Names of the child pictures, in the order in which they are filled. Gold and gems both use them.
constexpr std::array Marks = {"first", "second", "third"};

const char* GemSprite(ProgressState state) {
    switch (state) {
    case ProgressState::Completed:
        return "ui/progress/gem_complete";
    case ProgressState::GoldCompleted:
        return "ui/progress/gem_gold";
    default:
        return "ui/progress/gem";
    }
}

// Clears first, because listeners add up: a cell configured twice would otherwise run both
// callbacks on one click. The cell must have a Button on its own object.
void ListenToClick(const Component& cell, std::function<void()> onClick) {
    Button& button = *cell.GetComponent<Button>();
    button.onClick.Clear();
    button.onClick.AddForever(std::move(onClick));
}

} // namespace

void SetGoldFoundCount(const Component& row, int count) {
    // With a count of 2, the first two marks are coins and the third is missing. A count above
    // three fills all of them.
    for (size_t i = 0; i < Marks.size(); ++i)
        Child<Picture>(row, Marks[i])
            .SetSprite(static_cast<int>(i) < count ? "rigs/gold/coin" : "ui/things/gold_missing");
}

void SetGems(const Component& row, const std::vector<ProgressState>& packs) {
    // With two packs the third mark is hidden. Packs after the third aren't shown.
    for (size_t i = 0; i < Marks.size(); ++i) {
        auto& gem = Child<Picture>(row, Marks[i]);
        gem.Owner().SetActive(i < packs.size());
        if (i < packs.size())
            gem.SetSprite(GemSprite(packs[i]));
    }
}

void RealmProgressCell::Configure(const RealmProgress& progress, bool isOpen, std::function<void()> onClick) {
    Child<Label>(*this, "Text").SetText([id = progress.id] {
        return KingdomContext::Instance().GetDisplayNameForRealmId(id, true);
    });
    Child<Picture>(*this, "arrow").SetSprite(isOpen ? "ui/icons/up" : "ui/icons/down");
    const RealmIndex* realm = KingdomContext::Instance().realmIndexById.Find(progress.id);
    auto& count = Child<Label>(*this, "count");
    // Hidden until a level is complete, and for a realm that isn't in the index, whose total is
    // unknown. Otherwise it reads like "3/12".
    count.Owner().SetActive(realm && progress.completedLevelsCount > 0);
    if (realm)
        count.SetText(std::to_string(progress.completedLevelsCount) + "/" + std::to_string(realm->levels.size()));
    SetGems(*this, progress.levelPacksProgress);
    ListenToClick(*this, std::move(onClick));
}

void LevelProgressCell::Configure(const LevelProgress& progress, bool isLocked, bool hasPortalGem,
                                  std::function<void()> onClick) {
    const KingdomContext& context = KingdomContext::Instance();
    const bool isCurrent = context.levelProgress && context.levelProgress->id == progress.id;
    auto& name = Child<Label>(*this, "Text");
    // Copies the id and name, because the function may run after the progress record is gone.
    name.SetText(
        [&context, id = progress.id, name = progress.name] { return context.GetDisplayNameForLevel(id, name); });
    // The current level's color takes precedence over the locked one.
    name.SetColor(MediaOf(*this).palette.Get(isCurrent ? "chosenText" : isLocked ? "altText" : "darkText"));
    Child<Picture>(*this, "lock").Owner().SetActive(isLocked);
    Child<Element>(*this, "marks").Owner().SetActive(!isLocked);
    Child<Picture>(*this, "gem").Owner().SetActive(hasPortalGem);
    SetGoldFoundCount(*this, progress.goldFoundCount);
    GetComponent<Button>()->SetInteractable(!isLocked);
    ListenToClick(*this, std::move(onClick));
}

void LevelPackRewardCell::Configure(const LevelPackProgress& pack, std::function<void()> onClaimButtonPressed) {
    // There are three states: without a reward the lock shows, with a claimable one the button,
    // and with a claimed one the check mark and a different text.
    const bool isClaimable = pack.HasClaimableReward();
    const bool isClaimed = pack.HasReward() && !isClaimable;
    Child<Label>(*this, "Text").SetTerm(isClaimed ? "Pullout/Play/GIFT_CLAIMED" : "Pullout/Play/COMPLETION_GIFT");
    Child<Picture>(*this, "check").Owner().SetActive(isClaimed);
    Child<Picture>(*this, "lock").Owner().SetActive(!pack.HasReward());
    auto& claim = Child<Button>(*this, "claim");
    claim.Owner().SetActive(isClaimable);
    claim.onClick.Clear();
    claim.onClick.AddForever(std::move(onClaimButtonPressed));
}

} // namespace warren
