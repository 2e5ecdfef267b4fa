#include "app/gameplay/NeedAHintNotificationPanel.h"

#include "app/gameplay/PlayAids.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/accounts/UserPreferences.h"
#include "core/TransformExtensions.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/Element.h"

#include <algorithm>

namespace warren {

void NeedAHintNotificationPanel::Watch(ZBPGameplayScene& scene, PlayAids& aids, Button& hintButton) {
    _scene = &scene;
    _aids = &aids;
    _hintButton = &hintButton;
    Child<Button>(*this, "ask").onClick.AddForever([this] { OnHintNotificationTextPressed(); });
    Child<Button>(*this, "cancel").onClick.AddForever([this] { OnHintNotificationCancelPressed(); });
    _subscriptions.push_back(scene.Manager().onSetUpComplete.Add([this] { OnLevelBegins(); }));
    // Closes this panel after the round. If the next round has already started, the panel stays, because that round has
    // opened it again.
    _subscriptions.push_back(scene.Manager().onRoundEnded.Add([this](const RoundResult&) {
        if (_scene->Manager().gameState->HasEnded())
            Dismiss();
    }));
}

bool NeedAHintNotificationPanel::ShouldDisplayHintNotification() const {
    constexpr int64_t NeedAHintDismissalCountForPermanentRemoval = 3;
    const Level& level = *_scene->GetLevel();
    const GameplayManager& manager = _scene->Manager();
    const std::optional<UserLevelData>& data = _scene->LevelData().userLevelData;
    if (_isIgnored || !level.hasHint || manager.hintModule.IsActive() || !data || !data->hintUsedAt.empty() ||
        manager.gameState->goldIndexesFound.size() == ZBPGameState::GoldCount)
        return false;
    Preferences stored;
    return manager.gameState->roundResult.attempt >= level.hintNotificationAttempt &&
           UserPreferences(stored).NeedAHintDismissalCount() < NeedAHintDismissalCountForPermanentRemoval;
}

void NeedAHintNotificationPanel::OnLevelBegins() {
    if (!ShouldDisplayHintNotification()) {
        Dismiss();
        return;
    }
    Display();
    // Makes the hint button flash, to show where to find hints later. Starts only one flash, because two at the same
    // time would restore the wrong colours.
    if (!_flashing.IsRunning())
        _flashing = StartRoutine(ButtonExtensions::FlashGold(Ref<Control>(_hintButton), false));
}

void NeedAHintNotificationPanel::LateUpdate() {
    if (IsDisplayedOrDisplaying())
        StandBelowButtons();
    DisplayPanel::LateUpdate();
}

void NeedAHintNotificationPanel::StandBelowButtons() {
    constexpr float Gap = 8;
    const Rect hud = Owner().Parent()->GetComponent<Element>()->RectOnCanvas();
    const float top = hud.y + hud.height - LowestAbove() + Gap;
    if (Element& own = *GetComponent<Element>(); own.GetPlace().margin.top != top)
        own.EditPlace().margin.top = top;
}

// The lower edge of what lies above this panel: the buttons, which take two rows on a narrow screen, or the marks for
// the levels of the pack.
float NeedAHintNotificationPanel::LowestAbove() const {
    const float buttons = _hintButton->Owner().Parent()->GetComponent<Element>()->RectOnCanvas().y;
    const SceneObject* pack = TransformExtensions::FindRecursive(*Owner().Parent(), "pack_progress");
    if (!pack)
        return buttons;
    const Rect marks = pack->GetComponent<Element>()->RectOnCanvas();
    const bool reachesHere = marks.x + marks.width > GetComponent<Element>()->RectOnCanvas().x;
    return reachesHere ? std::min(buttons, marks.y) : buttons;
}

void NeedAHintNotificationPanel::OnHintNotificationTextPressed() {
    _isIgnored = true;
    Dismiss();
    _aids->HintButtonPressed();
}

void NeedAHintNotificationPanel::OnHintNotificationCancelPressed() {
    _isIgnored = true;
    Dismiss();
    Preferences stored;
    UserPreferences preferences(stored);
    preferences.SetNeedAHintDismissalCount(preferences.NeedAHintDismissalCount() + 1);
}

} // namespace warren
