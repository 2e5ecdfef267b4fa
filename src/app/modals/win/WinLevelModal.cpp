/*
 * Shows the result of a won level and collects the player's vote and tip. OnCreate finds the
 * toggles and adds a component to each coin and tip, Configure fills in the level and earlier
 * choices, and OnStart plays as many coins as Configure counted, so Configure has to run before
 * the modal starts. The choices live in the toggles themselves, from which the Current methods
 * read them and to which the Set methods write.
 */
#include "app/modals/win/WinLevelModal.h"

#include "app/menu/UserExtensions.h"
#include "app/modals/win/GoldFoundGraphic.h"
#include "app/modals/win/TipToggle.h"
#include "app/modals/win/WinLevelModalKeyListener.h"
#include "app/modals/win/WinnersStage.h"
#include "backend/records/User.h"
#include "engine/RecordJson.h"
#include "level/Level.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ParticlePicture.h"
#include "ui/Toggle.h"
#include "ui/keys/FormNavigation.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace warren {

namespace {

constexpr RealSeconds BeforeFirstGold = 0.5f;
constexpr RealSeconds BetweenGolds = 0.2f;
constexpr float AlphaOfDisabled = 0.4f;
constexpr int64_t Tips[] = {5, 10, 25}; // amounts of gold

// Makes two toggles exclude each other. Both can be off.
void Pair(Toggle& one, Toggle& other) {
    auto& group = one.Owner().Parent()->AddComponent<ToggleGroup>();
    group.canSwitchOff = true;
    one.SetGroup(&group);
    other.SetGroup(&group);
}

} // namespace

void WinLevelModal::OnCreate() {
    Modal::OnCreate();
    WinnersStage::ShowRabbit(*this);
    _link = &Child<Button>(*this, "link");
    _upVote = &Child<Toggle>(*this, "up_vote");
    _downVote = &Child<Toggle>(*this, "down_vote");
    Pair(*_upVote, *_downVote);
    Owner().AddComponent<WinLevelModalKeyListener>();

    SceneObject& golds = Child<Element>(*this, "golds").Owner();
    for (const auto& gold : golds.Children())
        _golds.push_back(&gold->AddComponent<GoldFoundGraphic>());

    golds.SetSiblingIndex(1); // directly below the header, because a template can only append children
    _tips = &Child<ToggleGroup>(*this, "tips");
    for (Toggle* toggle : _tips->Owner().GetComponentsInChildren<Toggle>(true)) {
        toggle->SetGroup(_tips);
        auto& tip = toggle->Owner().AddComponent<TipToggle>();
        // The size before push_back is the index of this toggle: the first three get 5, 10 and 25,
        // and a fourth would start again at 5.
        tip.Configure({Tips[_tipToggles.size() % std::size(Tips)], CurrencyType::Gold});
        _tipToggles.push_back(&tip);
    }
    for (Toggle* toggle : Owner().GetComponentsInChildren<Toggle>(true))
        toggle->onValueChanged.AddForever([this](bool) { onChoice.Raise(); });
}

void WinLevelModal::SetTippingEnabled(bool isEnabled) {
    Child<Element>(*this, "tipping").Owner().SetActive(isEnabled);
}

// Hides the button if there is no action. Handlers add up, so Configure is meant for one call per
// modal.
void WinLevelModal::SetAction(std::string_view button, std::function<void()> action) {
    auto& control = Child<Button>(*this, button);
    control.Owner().SetActive(static_cast<bool>(action));
    if (action)
        control.onClick.AddForever(std::move(action));
}

void WinLevelModal::Configure(const Level& level, const std::optional<UserLevelData>& userLevelData, Actions actions) {
    onActionButtonPressed.AddForever(std::move(actions.restart));
    Child<Label>(*this, "ways/action/about/text").SetParam("LEVEL_NAME", level.name);
    SetAction("kingdom", std::move(actions.kingdom));
    SetAction("upgrades", std::move(actions.upgrades));
    SetAction("market", std::move(actions.market));
    SetAction("link", std::move(actions.copyLink));
    // Has to come before the last SetAction, because the content of actions.next is unspecified
    // once it has been moved.
    if (actions.next) {
        auto& next = Child<Button>(*this, "next");
        Form().defaultSelection = &next;
        Form().onFormSubmit.Clear();
        Form().onFormSubmit.AddForever([&next] { next.Click(); });
    }
    SetAction("next", std::move(actions.next));

    const auto owner = FromJson<ZiduzezoUser>(level.owner.text);
    // A tip needs a known builder other than the player, and kingdom levels take none.
    SetTippingEnabled(!level.isKingdom && owner && owner->id != User::Current().id);
    UserExtensions::SetUsernameParam(Child<Label>(*this, "tip_header"), owner ? *owner : ZiduzezoUser());
    if (!userLevelData)
        return;
    SetRating(userLevelData->rating);
    SetHasTipped(userLevelData->builderTip.has_value());
    // Counts the set bits: a mask of 5, binary 101, gives 2. The first two coins then appear,
    // whichever bits were set.
    _goldCount = std::popcount(static_cast<uint32_t>(userLevelData->goldFoundMask));
}

int WinLevelModal::CurrentRating() const {
    if (_downVote->IsOn())
        return -1;
    return _upVote->IsOn() ? 1 : 0;
}

void WinLevelModal::SetChoices(const Choices& choices) {
    SetRating(choices.rating);
    // A missing tip, or one that isn't offered, matches no toggle.
    for (const TipToggle* tip : _tipToggles)
        tip->GetComponent<Toggle>()->SetIsOn(tip->price == choices.builderTip);
}

void WinLevelModal::SetRating(int rating) {
    // A rating of 0 switches both votes off.
    _downVote->SetIsOn(rating == -1);
    _upVote->SetIsOn(rating == 1);
}

std::optional<Price> WinLevelModal::CurrentBuilderTip() const {
    const Toggle* chosen = _tips->Active();
    return chosen ? std::optional(chosen->GetComponent<TipToggle>()->price) : std::nullopt;
}

void WinLevelModal::SetHasTipped(bool hasTipped) {
    for (const TipToggle* tip : _tipToggles) {
        auto& toggle = *tip->GetComponent<Toggle>();
        // Clears the choice, so CurrentBuilderTip doesn't return a tip that was given before.
        toggle.SetIsOn(false);
        toggle.SetInteractable(!hasTipped);
        toggle.GetComponent<Element>()->tint.a = hasTipped ? AlphaOfDisabled : 1;
    }
    if (hasTipped)
        Child<Label>(*this, "tip_header").SetTerm("ALREADY_TIPPED");
}

void WinLevelModal::OnStart() {
    Modal::OnStart();
    Form().SetBackKey(Key::Escape);
    StartRoutine(PlayGoldFoundAnimations(_goldCount));
}

Routine WinLevelModal::PlayGoldFoundAnimations(int count) {
    co_await BeforeFirstGold;
    const auto shown = std::min(static_cast<size_t>(count), _golds.size());
    for (size_t i = 0; i < shown; ++i) {
        _golds[i]->Get(static_cast<int>(i));
        // Shorter than the spin of 0.45 seconds, so the coins overlap: they start about 0.5, 0.7
        // and 0.9 seconds after the routine.
        co_await BetweenGolds;
    }
    // Stops unless all coins were shown. The check for 0 matters if the template has none, as 0 <
    // 0 is false.
    if (shown == 0 || shown < _golds.size())
        co_return;
    // Lets the last coin land first. It started 0.2 seconds earlier, so it lands about 0.2 seconds
    // before the confetti.
    co_await GoldFoundGraphic::Duration;
    Child<ParticlePicture>(*this, "confetti").Play();
    if (const auto& play = MediaOf(*this).playSound)
        play("all_gold");
}

} // namespace warren
