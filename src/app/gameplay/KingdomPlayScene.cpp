#include "app/gameplay/KingdomPlayScene.h"

#include "app/gameplay/PackCard.h"
#include "app/gameplay/PlayAids.h"
#include "app/gameplay/SkipForAd.h"
#include "app/gameplay/WinGains.h"
#include "app/gameplay/WinRewards.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/menu/items/BuyButton.h"
#include "app/modals/OutOfPlays.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/modals/win/WinnersStage.h"
#include "app/ways/WayOn.h"
#include "app/ways/ZBPSceneTransitioner.h"
#include "backend/InTime.h"
#include "backend/accounts/UserPreferences.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "core/IntExtensions.h"
#include "core/TransformExtensions.h"
#include "core/VectorExtensions.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "presentation/background/Daylight.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/App.h"
#include "shell/BuilderWays.h"
#include "shell/LevelWays.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/ads/AdProviders.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/keys/KeyBadge.h"
#include "ui/panels/BubbleDisplay.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

std::optional<size_t> PlaceIn(const LevelPackIndex& pack, std::string_view levelId) {
    const auto level = std::ranges::find(pack.levels, levelId);
    return level == pack.levels.end() ? std::nullopt : std::optional<size_t>(level - pack.levels.begin());
}

bool IsInFirstPack(std::string_view levelId) {
    const KingdomContext& context = KingdomContext::Instance();
    const LevelPackIndex* pack = context.levelPackIndexById.Find(context.GetFirstKingdomLevelPackId());
    return pack && PlaceIn(*pack, levelId);
}

// He learns to hop in the first pack: trees that sparkle for a quest would send him looking for more of them.
bool IsBeginnerIn(std::string_view levelId) {
    return IsInFirstPack(levelId) &&
           !KingdomContext::Instance().IsLevelPackWon(KingdomContext::Instance().GetFirstKingdomLevelPackId());
}

// Whoever walks through a pack walks through a day: its last levels lie in the light of the next morning.
const Daylight* DaylightOf(std::string_view levelId) {
    const KingdomContext& context = KingdomContext::Instance();
    const LevelPackIndex* pack = context.levelPackIndexById.Find(context.GetLevelPackIdForLevelId(levelId));
    const std::optional<size_t> place = pack ? PlaceIn(*pack, levelId) : std::nullopt;
    return place ? &Daylights[*place * Daylights.size() / pack->levels.size()] : nullptr;
}

} // namespace

void KingdomPlayScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    Menu().initialPageData = ZBPageData::PlayPageData();
    _drops = &Owner().AddComponent<LevelDropClaims>();
    _rewards = &Owner().AddComponent<WinRewards>();
}

bool KingdomPlayScene::LoadLevel(const PlayLevelResponse& response) {
    KingdomContext& context = KingdomContext::Instance();
    context.UpdateLevelProgress(response.level.id);
    Play().Stage().GetView().isGemSilver = ProgressStateExtensions::IsComplete(context.levelProgress->progressState);
    Play().Stage().GetView().daylight = DaylightOf(response.level.id);
    const bool isPlayable = ZBPGameplayScene::LoadLevel(response);
    _market = response.encounter;
    if (context.lastRealmIdUnlockedThisSession == context.RealmId())
        context.lastRealmIdUnlockedThisSession.clear();
    _packProgress = &TransformExtensions::FindRecursive(Hud(), "pack_progress")->AddComponent<KingdomProgressDisplay>();
    _packProgress->Owner().SetSiblingIndex(0); // the names of the buttons lie over it
    if (context.levelPackProgress)
        _packProgress->Show(*context.levelPackProgress, response.level.id, "pack_progress_mark");
    Teach();
    CountForQuests(!IsBeginnerIn(LevelId()));
    PlayAids& aids = OfferAids();
    aids.onHintOffered.AddForever([this](Modal& offer) { SkipForAd::Offer(offer, *this); });
    NavBar()->skipButton->onClick.AddForever(
        [this, &aids] { _isNewToPlayer ? aids.SkipButtonPressed() : Play().EndRound(EndResult::Skip); });
    const std::optional<UserLevelData>& data = LevelData().userLevelData;
    _isNewToPlayer = data && !data->IsDone();
    const bool isShipped = data && data->id == response.level.id; // as it came with the game
    if (isShipped && !context.isPlayedWithoutBackend)
        Toast::DisplayError("Errors/NO_INTERNET");
    context.isPlayedWithoutBackend = isShipped;
    if (data && (!_isNewToPlayer || AppOf(*this).Ads().kingdomLevelSkip.HasAdReady()))
        NavBar()->AllowSkip();
    // In the first level the journey begins: the rabbit is there already.
    if (isPlayable && response.level.id != context.GetFirstKingdomLevelId())
        Play().Stage().OpenPortal();
    if (!isPlayable) {
        // Both are made for a level.
        Hud().SetActive(false);
        Play().Stage().GetView().Owner().SetActive(false);
        GoOn(LeaveLevel(0));
    }
    return isPlayable;
}

void KingdomPlayScene::Update() {
    ZBPGameplayScene::Update();
    if (_packProgress)
        KeepSignsClearOf(_packProgress->GetComponent<Element>(), *NavBar()->GetComponent<Element>());
    if (_packCard)
        KeepWinnerAboveCard();
}

// It grows with what he has won, and he may wear that.
void KingdomPlayScene::KeepWinnerAboveCard() const {
    constexpr float ToHisFeet = 64;
    constexpr float SharePerSecond = 6; // of what is left of the way
    const Vector2 half = GetCanvas().Root().Size() * 0.5f;
    const Rect card = _packCard->GetComponent<Element>()->RectOnCanvas();
    const float lift = card.YMax() + ToHisFeet - half.y;
    if (lift <= 0 || card.x > half.x || card.XMax() < half.x)
        return;
    ZBCamera& camera = Play().Stage().Camera();
    const View view = camera.GetView();
    const Vector2 end = camera.PlaceOfRabbit() - Vector2(0, lift / half.y * view.halfHeight);
    const float share = std::min(1.f, GetScene().clock.delta * SharePerSecond);
    camera.MoveCameraTo(view.center + (end - view.center) * share, 0);
}

// A won pack leads straight into the next, past its gate.
std::string KingdomPlayScene::Title() const {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string packId = context.GetLevelPackIdForLevelId(LevelId());
    const LevelPackIndex* pack = context.levelPackIndexById.Find(packId);
    const bool isFirst = pack && pack->levels.front() == LevelId();
    return (isFirst ? context.GetDisplayNameForLevelPackId(packId) + " · " : "") + ZBPGameplayScene::Title();
}

void KingdomPlayScene::OnEnvironmentSpawnComplete() {
    ZBPGameplayScene::OnEnvironmentSpawnComplete();
    const std::optional<UserLevelData>& data = LevelData().userLevelData;
    if (IsInFirstPack(LevelId()) && data && data->slowTimeUsedAt.empty() &&
        NavBar()->slowTimeButton->IsActiveAndEnabled())
        FlashSlowTimeButton();
    const LevelEntity* exit = Manager().Environment().EntityWithName("portal_ground");
    if (exit && LevelId() == KingdomContext::Instance().GetFirstKingdomLevelId())
        Messages().DisplayPermanentMessage(*exit, "NEXT_LEVEL", true, LevelMessages::Gold);
}

// One flash at a time: each gives the button the look back that it found. At the first an hourglass alone doesn't say
// what it does.
void KingdomPlayScene::FlashSlowTimeButton() {
    if (!_flashing.IsRunning())
        _flashing = StartRoutine(ButtonExtensions::FlashGold(Ref<Control>(NavBar()->slowTimeButton.Get()), false));
    Preferences stored;
    UserPreferences preferences(stored);
    if (preferences.HasSeen(UserPreferences::Seen::SlowTimeName))
        return;
    preferences.SetSeen(UserPreferences::Seen::SlowTimeName);
    Child<BubbleDisplay>(*NavBar()->slowTimeButton, "about").DisplayBriefly();
}

void KingdomPlayScene::OnRoundWon() {
    ZBPGameplayScene::OnRoundWon();
    ShowNavBar(false);
    _packProgress->GetComponent<Element>()->tint.a = 0; // the card has it, too
    Manager().slowTimeModule.EndSlowTime();
    if (const LevelEntity* exit = Manager().Environment().EntityWithName("portal_ground"))
        Messages().RemovePermanentMessageDisplay(*exit); // the winner stands there
    const size_t goldFound = Manager().gameState->goldIndexesFound.size();
    _isGoldLeft = goldFound < ZBPGameState::GoldCount;
    const ProgressState before = KingdomContext::Instance().levelProgress->progressState;
    _hasFoundLastGold = !_isGoldLeft && before == ProgressState::Completed;
    _packCard = &GetCanvas().Make<PackCard>("win_card", &Hud());
    _packCard->DisplayWin(LevelId()); // which marks the win itself, for all to see
    MarkLevel(_isGoldLeft ? ProgressState::Completed : ProgressState::GoldCompleted);
    if (_isGoldLeft)
        _packCard->OfferOnceMore(LevelId(), static_cast<int>(goldFound), [this] { RestartButtonPressed(); });
    GoOn(LeaveLevel(LevelPlay::SecondsToEnjoyAWin));
}

void KingdomPlayScene::RestartButtonPressed() {
    if (_packCard && _isGoldLeft)
        _wantsToBeginAgain = true;
    else
        ZBPGameplayScene::RestartButtonPressed();
}

namespace {

bool IsSwiping(const InputDevices& devices) {
    constexpr float Inches = 0.25f;
    return std::ranges::any_of(devices.Touches(), [&](const Touch& finger) {
        return VectorExtensions::DistanceTo(finger.begin, finger.position) > Inches * devices.screen.dotsPerInch;
    });
}

} // namespace

Routine KingdomPlayScene::Celebrate(Seconds duration) {
    for (float left = duration.seconds; left > 0 && !_wantsToBeginAgain; left -= GetScene().clock.delta)
        co_await NextFrame();
}

// A hop, also one that begins on the card, or a touch beside it leads on at once; a touch on it gives him all the time
// he wants.
Routine KingdomPlayScene::WaitForPlayer(std::optional<Seconds> duration) {
    const GameplayControls& controls = Play().Game().Controls();
    const InputDevices& devices = AppOf(*this).GetProgram().Devices();
    float left = 1; // of the whole time
    const auto hasChosen = [&] {
        return _wantsToBeginAgain || _wantsToSeeKingdom || _wantsToSeeMarket || _wantsToGoOn ||
               controls.WantsToGoOn() ||
               controls.actionSet.moveInDirection.WasPressed(); // also while it has no direction
    };
    while (left > 0 && !hasChosen()) {
        co_await NextFrame();
        const bool isLooking = IsPulloutMenuDisplayed() || (_packCard && _packCard->IsHeld());
        if (duration && !isLooking)
            left -= GetScene().clock.delta / duration->seconds;
        if (duration && _packCard)
            _packCard->ShowTimeLeft(left);
        if (!IsPulloutMenuDisplayed() && IsSwiping(devices))
            co_return;
    }
}

// A new realm is something to look forward to.
void KingdomPlayScene::OfferNext() {
    const KingdomContext& context = KingdomContext::Instance();
    Label& name = _packCard->OfferNext([this] { _wantsToGoOn = true; });
    if (!_next)
        return name.SetTerm("Modal/CONTINUE");
    const std::string realm = context.GetRealmIdForLevelId(_next->level.id);
    if (realm == context.GetRealmIdForLevelId(LevelId()))
        return name.SetTerm("NEXT_LEVEL");
    name.SetTerm("Modal/NEXT_REALM");
    name.SetParam("REALM", [&context, realm] { return context.GetDisplayNameForRealmId(realm, false); });
}

const EncounterOffer* KingdomPlayScene::FindAffordable() const {
    if (!_market)
        return nullptr;
    for (const std::optional<EncounterOffer>* offer : {&_market->rabbitOffer, &_market->ringOffer}) {
        if (*offer && (*offer)->storeProduct && BuyButton::IsWithinReach((*offer)->storeProduct->AskingPrice()))
            return &**offer;
    }
    return nullptr;
}

// What is for sale there looks out of the button, unless it is still on its way.
void KingdomPlayScene::OfferMarket() {
    Button& market = _packCard->OfferWay("pack_card_market");
    market.onClick.AddForever([this] { _wantsToSeeMarket = true; });
    if (const EncounterOffer* offer = FindAffordable()) {
        ItemInfo item;
        item.itemClass = offer->itemClass;
        item.skinName = offer->skinName;
        ItemSkeletonGraphic::In(market, "seller").Configure(item, "front");
        Child<Element>(market, "icon").Owner().SetActive(false);
    }
}

// Once nothing lies over the card any more.
Routine KingdomPlayScene::ChooseWayOn(bool offersKingdom) {
    if (!_packCard)
        co_return;
    OfferNext();
    const bool offersMarket = _next && !offersKingdom && (FindAffordable() || _rewards->HasVisitor());
    if (offersMarket)
        OfferMarket();
    Subscription key;
    if (offersKingdom) {
        const auto seeKingdom = [this] { _wantsToSeeKingdom = true; };
        Button& kingdom = _packCard->OfferWay("pack_card_kingdom");
        kingdom.onClick.AddForever(seeKingdom);
        key = NavBar()->realmButton->onClick.Add(seeKingdom);
        if (const auto& keys = NavBar()->actionSet) // it hears none while the menu is open
            KeyBadge::Of(kingdom)->BindToPlayerAction(keys->enterRealm);
    }
    std::optional<Seconds>
        duration; // a pack ends only once, and he may look at what it brought for as long as he likes
    if (!offersKingdom)
        duration = _packCard->TimeToRead(_isGoldLeft || offersMarket);
    co_await StartRoutine(WaitForPlayer(duration));
}

// The next level, which is here already, may lie in another realm.
bool KingdomPlayScene::BeginsAgain() {
    if (!_wantsToBeginAgain)
        return false;
    KingdomContext& context = KingdomContext::Instance();
    if (context.HasLevel(LevelId()))
        context.EnterLevelPack(context.GetLevelPackIdForLevelId(LevelId()));
    Stay();
    return true;
}

void KingdomPlayScene::OnRoundSkipped() {
    ZBPGameplayScene::OnRoundSkipped();
    if (KingdomContext::Instance().levelProgress->progressState == ProgressState::None)
        MarkLevel(ProgressState::Completed);
    GoOn(LeaveLevel(0));
}

void KingdomPlayScene::MarkLevel(ProgressState state) {
    KingdomContext& context = KingdomContext::Instance();
    context.levelProgress->progressState = state;
    context.GetLevelProgress(LevelId())->progressState = state; // another record, if the menu has asked since he came
    _packProgress->CelebrateLevel(LevelId());
}

namespace {

// Not everybody comes to its last level by way of all others.
Task<bool> HasWonKingdom(Component& player) {
    auto& kingdom = AppOf(player).Client<RemoteKingdomManager>();
    const auto answer = co_await InTimeOrNot(kingdom, kingdom.GetKingdomProgress(&player));
    if (!answer.success)
        co_return false;
    co_return ProgressStateExtensions::IsComplete(answer.success->responseObject.kingdomProgress.progressState);
}

} // namespace

Routine KingdomPlayScene::TakePresents(std::string packId) {
    const int32_t goldBefore = UserData::Current().inventory.gold;
    const auto trouble = co_await SubmitVisit();
    if (_packCard)
        _packCard->goldEarned = IntExtensions::ToInt32(int64_t{UserData::Current().inventory.gold} - goldBefore);
    if (trouble) // what was found still lies in the level, and the present waits on the player's island
        co_return;
    if (_packCard)
        co_await _rewards->Take(&_packCard->Gains());
    co_await _drops->Claim(*this);
    if (!_drops->rewards.empty()) {
        co_await UntilWinIsSeen();
        co_await OfferRewards(_drops->rewards, "Items/Pickup/REWARD");
    }
    const bool isStepOn = _isNewToPlayer || _hasFoundLastGold;
    if (isStepOn && _packCard && KingdomContext::Instance().IsLevelPackWon(packId))
        co_await BidFarewell(packId);
    if (KingdomContext::Instance().GetLastLevelIdInPack(packId) == LevelId() && !co_await FetchPackProgress(packId))
        co_await OfferPackReward(packId);
}

// What grows in a land, or falls or glows there, rains on whoever has won all of it, and once more with its last gold.
Routine KingdomPlayScene::BidFarewell(std::string packId) {
    constexpr Seconds ToBeSeen = 2;
    auto& kingdom = AppOf(*this).Client<RemoteKingdomManager>();
    (void)co_await InTimeOrNot(kingdom, kingdom.GetKingdomProgress(this));
    const KingdomContext& context = KingdomContext::Instance();
    const auto realm = context.GetRealmProgress(context.GetRealmIdForLevelPackId(packId));
    if (realm->progressState < (_hasFoundLastGold ? ProgressState::GoldCompleted : ProgressState::Completed))
        co_return;
    while (!_packCard->Gains().HasCelebrated())
        co_await NextFrame();
    _packCard->ShowEndOf(*realm);
    const ZBCamera& camera = Play().Stage().Camera();
    Play().Stage().GetView().GetComponent<LevelParticles>()->Play("FarewellParticles", camera.GetView().center,
                                                                  OrderIn(SortingLayer::Weather, 0));
    co_await StartRoutine(WaitForPlayer(ToBeSeen));
}

Routine KingdomPlayScene::LeaveLevel(Seconds celebration) {
    const KingdomContext& context = KingdomContext::Instance();
    const RoutineHandle celebrated = StartRoutine(Celebrate(celebration));
    const std::string pack = context.GetLevelPackIdForLevelId(LevelId());
    co_await TakePresents(pack);

    const std::string next = co_await WayOn::NewLevelAfter(*this, LevelId());
    // Whoever goes his own way ends a realm, or all of them, anywhere.
    const bool mayBeLast = _isNewToPlayer && context.IsLevelPackWon(pack);
    const bool hasWonKingdom = (next.empty() || mayBeLast) && co_await HasWonKingdom(*this);
    if (!hasWonKingdom && !next.empty())
        co_await UntilItWorks([this, next] { return FetchLevel(next); });

    co_await celebrated;
    co_await ChooseWayOn(_next && mayBeLast);
    if (BeginsAgain())
        co_return;
    const bool endsHere = next.empty() && context.HasLevel(LevelId());
    if (_wantsToSeeKingdom) {
        co_await UntilItWorks([this] { return SeeKingdom(); });
    } else if (_next) {
        co_await EnterNextLevel();
    } else if (hasWonKingdom || endsHere) {
        DisplayKingdomCompleteModal(hasWonKingdom);
    } else { // what comes next was withdrawn while he was in here
        Toast::DisplayError("Errors/WITHDRAWN");
        (void)AppOf(*this).Ways().PlayRealmLobby(LobbyRealmId());
    }
}

Routine KingdomPlayScene::EnterNextLevel() {
    App& app = AppOf(*this);
    Play().CloseCurtain();
    std::optional<Encounter> market;
    if (_wantsToSeeMarket)
        market = FindAffordable() ? _market : co_await _rewards->ReceiveVisitor();
    while (!Play().IsCurtainClosed() || app.Transitioner().IsTransitioning())
        co_await NextFrame();
    app.Transitioner().GetTransitionScreen().SetAlpha(1); // it looks the same
    if (!_wantsToSeeMarket && !_next->encounter)          // it waits until he has coins for it, and has looked
        _next->encounter = _market;
    const auto goOn = [&app, next = *std::exchange(_next, std::nullopt)] {
        ZBPSceneTransitioner::TransitionToKingdomPlayScene(app, next);
    };
    if (market)
        ZBPSceneTransitioner::TransitionToEncounterScene(app, *market, *GetLevel(), goOn);
    else
        goOn();
}

// In the lobby of the kingdom, from where the player goes on himself.
Task<std::optional<Trouble>> KingdomPlayScene::SeeKingdom() {
    KingdomContext& context = KingdomContext::Instance();
    context.lastRealmIdUnlockedThisSession = context.GetRealmIdOpenedBy(context.GetRealmIdForLevelId(LevelId()));
    const auto result = co_await AppOf(*this).Ways().PlayKingdomLobby();
    co_return result.failure ? std::optional(Trouble::Of(result.failure)) : std::nullopt;
}

// There is more to play than one kingdom.
void KingdomPlayScene::DisplayKingdomCompleteModal(bool hasWonKingdom) {
    auto& modal = Modals().Create("KingdomCompleteModal");
    if (!hasWonKingdom) {
        modal.HeaderText().SetTerm("Modal/KINGDOM_END");
        modal.DescriptionText().SetTerm("Modal/KINGDOM_END_DESC");
        Child<Element>(modal, "gems").Owner().SetActive(false);
    }
    WinnersStage::ShowRabbit(modal);
    modal.onCloseButtonPressed.AddForever([this, hasWonKingdom] {
        if (hasWonKingdom)
            Stay();
        else
            StartRoutine(SeeOtherPortals());
    });
    modal.onActionButtonPressed.AddForever([this] {
        UserAppSession::AddButtonPressEvent("PLAY_COMMUNITY", {{"location", "KingdomCompleteModal"}});
        Modals().DismissModal([this] { StartRoutine(PlayCommunityLevel()); });
    });
    auto& create = Child<Button>(modal, "create");
    create.Owner().SetActive(AppOf(*this).Builder() != nullptr);
    create.onClick.AddForever([this] {
        UserAppSession::AddButtonPressEvent("CREATE_LEVEL", {{"location", "KingdomCompleteModal"}});
        Modals().DismissModal([this] { StartRoutine(CreateLevel()); });
    });
    Modals().DisplayModal(modal);
}

// Where those are that still wait for him.
Routine KingdomPlayScene::SeeOtherPortals() {
    if (!(co_await AppOf(*this).Ways().PlayKingdomLobby()).success)
        Stay();
}

Routine KingdomPlayScene::CreateLevel() {
    if (!co_await AppOf(*this).Builder()->CreateLevel())
        Stay();
}

Routine KingdomPlayScene::PlayCommunityLevel() {
    const auto level = co_await AppOf(*this).Ways().PlayCommunityLevel("recommended");
    if (!level.success)
        Stay();
}

// Not in a level that can't be played.
void KingdomPlayScene::Stay() {
    _wantsToBeginAgain = _wantsToSeeKingdom = _wantsToSeeMarket = _wantsToGoOn = false;
    _next.reset();
    _packProgress->GetComponent<Element>()->tint.a = 1;
    if (_packCard)
        GetScene().Destroy(_packCard->Owner());
    if (Manager().gameState)
        BeginAgain();
    else
        (void)AppOf(*this).Ways().PlayKingdomLobby();
}

// The menu has it, too.
Routine KingdomPlayScene::OfferPackReward(std::string packId) {
    const KingdomContext& context = KingdomContext::Instance();
    if (!context.GetLevelPackProgress(packId)->HasClaimableReward())
        co_return;
    co_await UntilWinIsSeen();
    const auto pack = context.GetLevelPackProgress(packId);
    if (pack->HasClaimableReward())
        co_await OfferRewards(pack->rewards, "Modal/LEVEL_PACK_COMPLETED");
}

Routine KingdomPlayScene::UntilWinIsSeen() {
    constexpr Seconds TimeToSeeTheWin = 2.5f; // and the winner dance
    co_await TimeToSeeTheWin;
    while (IsPulloutMenuDisplayed())
        co_await NextFrame();
}

// Until they are taken.
Routine KingdomPlayScene::OfferRewards(std::vector<InventoryRewards::Reward> rewards, std::string_view headerTerm) {
    const auto isTaken = std::make_shared<bool>(false);
    auto& modal = Modals().Create<RewardModal>("RewardModal");
    modal.Configure(rewards, [isTaken] { *isTaken = true; });
    const KingdomContext& context = KingdomContext::Instance();
    modal.HeaderText().SetTerm(headerTerm);
    modal.HeaderText().SetParam("PACK", [&context, pack = context.GetLevelPackIdForLevelId(LevelId())] {
        return context.GetDisplayNameForLevelPackId(pack);
    });
    Modals().DisplayModal(modal);
    if (_packCard)
        _packCard->Dismiss(); // nothing lies half below something else
    const Ref<Modal> shown = &modal;
    while ((shown && !*isTaken) || IsPulloutMenuDisplayed())
        co_await NextFrame();
    if (_packCard)
        _packCard->Return();
}

// With that of all others in its realm: he may have passed over some.
Task<std::optional<Trouble>> KingdomPlayScene::FetchPackProgress(std::string packId) {
    KingdomContext& context = KingdomContext::Instance();
    auto& realms = AppOf(*this).Client<RemoteRealmManager>();
    const auto result =
        co_await InTimeOrNot(realms, realms.GetRealmProgress(context.GetRealmIdForLevelPackId(packId), this));
    if (result.success)
        context.levelPackProgress = context.GetLevelPackProgress(packId);
    co_return result.success ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

Task<std::optional<Trouble>> KingdomPlayScene::FetchLevel(std::string levelId) {
    const Ref<KingdomPlayScene> self = this;
    ZBPRemoteLevelManager& levels = AppOf(*this).Client<ZBPRemoteLevelManager>();
    auto result = co_await OutOfPlays::Ask<PlayLevelResponse>(
        AppOf(*this), [self, &levels, levelId] { return levels.PlayKingdomLevel(levelId, self.Get()); });
    if (self && result.success)
        _next = std::move(result.success->responseObject);
    const bool isSettled = result.success || (result.failure && result.failure->IsGone());
    co_return isSettled ? std::nullopt : std::optional(Trouble::Of(result.failure));
}

} // namespace warren
