#include "app/gameplay/NeedAHintNotificationPanel.h"

#include "app/gameplay/PlayAids.h"
#include "app/gameplay/ZBPGameplayScene.h"
#include "backend/accounts/UserPreferences.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"

namespace warren {

void NeedAHintNotificationPanel::Watch(ZBPGameplayScene& scene, PlayAids& aids, Button& hintButton) {
    _scene = &scene;
    _aids = &aids;
    _hintButton = &hintButton;
    Child<Button>(*this, "ask").onClick.AddForever([this] { OnTextPressed(); });
    Child<Button>(*this, "cancel").onClick.AddForever([this] { OnCancelPressed(); });
    _subscriptions.push_back(scene.Manager().onSetUpComplete.Add([this] { OnLevelBegins(); }));
    // The next round may have begun already, with an offer of its own.
    _subscriptions.push_back(scene.Manager().onRoundEnded.Add([this](const RoundResult&) {
        if (_scene->Manager().gameState->HasEnded())
            Dismiss();
    }));
}

bool NeedAHintNotificationPanel::ShouldDisplayHintNotification() const {
    constexpr int64_t DismissalsForGood = 3;
    const Level& level = *_scene->GetLevel();
    const GameplayManager& manager = _scene->Manager();
    const std::optional<UserLevelData>& data = _scene->LevelData().userLevelData;
    if (_isIgnored || !level.hasHint || manager.hintModule.IsActive() || !data || !data->hintUsedAt.empty() ||
        manager.gameState->goldIndexesFound.size() == ZBPGameState::GoldCount)
        return false;
    Preferences stored;
    return manager.gameState->roundResult.attempt >= level.hintNotificationAttempt &&
           UserPreferences(stored).NeedAHintDismissalCount() < DismissalsForGood;
}

void NeedAHintNotificationPanel::OnLevelBegins() {
    if (!ShouldDisplayHintNotification()) {
        Dismiss();
        return;
    }
    Display();
    // Where hints are found later, too. A second flash would take the gold for the button's own look.
    if (!_flashing.IsRunning())
        _flashing = StartRoutine(ButtonExtensions::FlashGold(Ref<Control>(_hintButton), false));
}

void NeedAHintNotificationPanel::OnTextPressed() {
    _isIgnored = true;
    Dismiss();
    _aids->HintButtonPressed();
}

void NeedAHintNotificationPanel::OnCancelPressed() {
    _isIgnored = true;
    Dismiss();
    Preferences stored;
    UserPreferences preferences(stored);
    preferences.SetNeedAHintDismissalCount(preferences.NeedAHintDismissalCount() + 1);
}

} // namespace warren
