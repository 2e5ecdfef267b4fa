/*
 * Presents a level's builder and lets the player follow them or open their profile. OnCreate wires
 * the child buttons to events that the owner handles, and Configure fills the banner for one
 * builder. Following runs in a circle: a button starts ChangeFollowing, the manager reports the
 * change through its event, and the handler of that event switches the buttons. PeekInto is best
 * called before Configure, which gives the peeking rabbit its looks only if it exists.
 */
#include "app/community/BuilderBanner.h"

#include "app/items/ItemExtensions.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/UserExtensions.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/records/Login.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void BuilderBanner::OnCreate() {
    displayDirection = Direction::East;
    DisplayPanel::OnCreate();
    _follow = &Child<Button>(*this, "follow");
    _unfollow = &Child<Button>(*this, "unfollow");
    _follow->onClick.AddForever([this] { StartRoutine(ChangeFollowing(true)); });
    _unfollow->onClick.AddForever([this] { StartRoutine(ChangeFollowing(false)); });
    Child<Button>(*this, "rabbit").onClick.AddForever([this] { onRabbitPressed.Raise(); });
    Child<GraphicButton>(*this, "username").onClick.AddForever([this] { onUsernamePressed.Raise(); });
    // This handler is what swaps the two buttons after a change, including a change made
    // elsewhere. Changes that concern other users are ignored. OnDestroy ends the subscription.
    _followingChanged = ListenWhileAlive(*this, AppOf(*this).Client<RemoteUserFollowManager>().onFollowingChanged,
                                         [this](const std::string& userId, bool isFollowing) {
                                             if (userId == _builder.id)
                                                 SetPlayerIsFollowing(isFollowing);
                                         });
}

// The peeking rabbit belongs to the HUD, so it can be seen while the banner is hidden. It starts
// inactive and first appears when the banner has been dismissed.
void BuilderBanner::PeekInto(SceneObject& hud) {
    _peeking = &GetComponent<Element>()->GetCanvas()->Make<Button>("peeking_builder", &hud);
    _peeking->Owner().SetActive(false);
    _peeking->onClick.AddForever([this] { onRabbitPressed.Raise(); });
    onDisplay.AddForever([this] { _peeking->Owner().SetActive(false); });
    onDidDismiss.AddForever([this] { _peeking->Owner().SetActive(true); });
}

void BuilderBanner::Configure(const ZiduzezoUser& builder) {
    _builder = builder;
    UserExtensions::ShowUsername(Child<Label>(*this, "username"), builder);
    const Item rabbit = builder.equippedRabbit.value_or(DefaultItem(ItemClass::Rabbit));
    ItemSkeletonGraphic::In(*this, "rabbit").Configure(rabbit);
    if (_peeking)
        ItemSkeletonGraphic::In(*_peeking, "rabbit").Configure(rabbit);
    auto& number = Child<Label>(*this, "number");
    // Stays hidden until the item's kind has arrived, so that the number of the previous builder's
    // rabbit isn't shown beside the new one. An empty text keeps it hidden.
    number.Owner().SetActive(false);
    RemoteItemManager::GetItem(rabbit.itemClass, rabbit.skinName, &number, [&number, rabbit](const Item& kind) {
        ItemExtensions::ConfigureNumberText(rabbit, kind, number);
        number.Owner().SetActive(!number.Shown().empty());
    });
    SetPlayerIsFollowing(builder.isFollowing);
}

void BuilderBanner::DisplayProfile() {
    auto& scene = *GetScene().Find<PulloutMenuScene>();
    scene.DisplayPulloutMenu();
    // The press is recorded in the callback because the event needs the name from the fetched
    // profile. `place` is copied, as the answer comes later.
    PulloutMenuExtensions::FetchAndDisplayProfile(
        scene.Menu().Page(), _builder.id, [place = Owner().name](const GetProfileResponse& profile) {
            UserAppSession::AddButtonPressEvent(
                "USERNAME", {{"location", place}, {"usernameDisplay", profile.user.usernameDisplay}});
        });
}

// Shows the button to follow, or the one to unfollow. Hides both if the player has built the level.
void BuilderBanner::SetPlayerIsFollowing(bool isFollowing) {
    const bool isOther = _builder.id != User::Current().id;
    _follow->Owner().SetActive(isOther && !isFollowing);
    _unfollow->Owner().SetActive(isOther && isFollowing);
}

// The pressed button is disabled until the answer is there, so that one request can't overlap
// another from the same button. `pressed` depends only on the argument, so the same button is
// enabled again even if it has been swapped out meanwhile. After a failure this routine leaves the
// buttons as they are and shows a toast.
Routine BuilderBanner::ChangeFollowing(bool isFollowing) {
    RemoteUserFollowManager& follows = AppOf(*this).Client<RemoteUserFollowManager>();
    Button& pressed = isFollowing ? *_follow : *_unfollow;
    pressed.SetEnabled(false);
    const auto result = co_await (isFollowing ? follows.Follow(_builder.id) : follows.Unfollow(_builder.id));
    pressed.SetEnabled(true);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

} // namespace warren
