/*
 * Puts a bar of buttons on the canvas after a scene change and lets an administrator step through
 * the levels of a pack. AddTo subscribes once and decides at each transition whether to make a new
 * bar. Clicks and controller actions both end in Step, which asks the shared KingdomManagerContext
 * for the neighbour of the visited level and starts Open. Open then updates the context, so that
 * it follows the level on screen.
 */
#include "admin/managers/AdminLevelBar.h"

#include "admin/managers/KingdomManagerContext.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "app/lobbies/LobbyScene.h"
#include "backend/records/User.h"
#include "core/Device.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/Program.h"
#include "shell/levels/GameplayScene.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

#include <algorithm>

namespace warren {

void AdminLevelBar::AddTo(App& app) {
    app.Transitioner().onSceneDidTransition.AddForever([&app](const std::string&, const std::string& to) {
        const bool isBuilt = app.Builder() && !app.Builder()->VisitedLevelId().empty();
        const bool isWatched = to == SceneName::Spectate && !AdminManagerScene::LastOpened().empty();
        const bool isLobby = app.GetProgram().GetScene().Find<LobbyScene>() != nullptr;
        const auto* scene = app.GetProgram().GetScene().Find<PulloutMenuScene>();
        if (scene && User::Current().isAdmin && (isBuilt || isWatched || isLobby))
            scene->GetCanvas().Make<AdminLevelBar>("admin_ways").Owner().SetSiblingIndex(1);
    });
}

void AdminLevelBar::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    _managers = &Child<Button>(*this, "managers");
    _managers->onClick.AddForever([this] {
        const std::string& last = AdminManagerScene::LastOpened();
        AppOf(*this).Transitioner().TransitionToScene(last.empty() ? "KingdomManagerScene" : last);
    });
    _previous = &Child<Button>(*this, "previous");
    _next = &Child<Button>(*this, "next");
    _previous->onClick.AddForever([this] { Step(false); });
    _next->onClick.AddForever([this] { Step(true); });
    const std::vector<std::string>& levels = KingdomManagerContext::Instance().levelIds;
    // For a visited level outside the pack, both step buttons are hidden. UpdateActions reads that
    // state from the next button, which turns off the controller's steps as well.
    const bool isInPack = std::ranges::find(levels, AppOf(*this).Builder()->VisitedLevelId()) != levels.end();
    _previous->Owner().SetActive(isInPack);
    _next->Owner().SetActive(isInPack);
    _screenChanged =
        ListenWhileAlive(*this, GetComponent<Element>()->GetCanvas()->onScreenChanged, [this] { Arrange(); });
    // The subscription reports only later changes, so the first placement is made here.
    Arrange();
}

// On an upright screen, the buttons of the builder take the space below the menu button. The bar goes below them.
void AdminLevelBar::Arrange() const {
    constexpr float UnderMenuButton = 74;
    constexpr float UnderNextStep = 200;
    Element& element = *GetComponent<Element>();
    const Screen& screen = element.GetCanvas()->GetScreen();
    // An upright screen gives a margin of 200, unless it shows a lobby. A lobby or a wide screen
    // gives 74.
    const bool hasNextStep = Device::IsPortrait(screen) && !GetScene().Find<LobbyScene>();
    element.EditPlace().margin.top = hasNextStep ? UnderNextStep : UnderMenuButton;
}

void AdminLevelBar::OnActionSetCreated() {
    if (KeyBadge* badge = _managers ? KeyBadge::Of(*_managers) : nullptr)
        badge->BindToPlayerAction(actionSet->managers);
}

void AdminLevelBar::UpdateActions(AdminLevelBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (TakePress(actions.managers))
        return _managers->Click();
    // Steps to another level only while a level is being tried. In the builder, the same buttons of a controller undo
    // and erase.
    if (!_next->Owner().IsActive() || !IsTried())
        return;
    // A step needs the trigger held while its bumper is let go: right trigger and right bumper go
    // to the next level. With the trigger up, the bumper's release isn't taken.
    if (actions.holdForNext.IsHeld() && TakeRelease(actions.next))
        Step(true);
    else if (actions.holdForPrevious.IsHeld() && TakeRelease(actions.previous))
        Step(false);
    else // takes the release of a held trigger, so that nothing else reacts to it
        (void)(TakeRelease(actions.holdForNext) || TakeRelease(actions.holdForPrevious));
}

bool AdminLevelBar::IsTried() const {
    return GetScene().Find<GameplayScene>() != nullptr;
}

void AdminLevelBar::Step(bool isForward) {
    const std::string here = AppOf(*this).Builder()->VisitedLevelId();
    StartRoutine(Open(KingdomManagerContext::Instance().LevelBeside(here, isForward)));
}

// Opens the level in the builder if the current level is being built, and for playing otherwise.
Routine AdminLevelBar::Open(std::string levelId) {
    BuilderNavigator& builder = *AppOf(*this).Builder();
    // IsTried is asked before the navigation starts, while the old scene still tells the mode. The
    // context takes the new id only if the navigation reports success, so otherwise it still names
    // the level it had before.
    if (co_await (IsTried() ? builder.TryLevel(levelId) : builder.BuildLevel(levelId)))
        KingdomManagerContext::Instance().levelId = levelId;
}

} // namespace warren
