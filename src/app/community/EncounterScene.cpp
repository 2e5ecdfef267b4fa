/*
 * Runs a market that stands between two levels, where up to two offers can be bought before the
 * player goes on. Begin stores the offers and the callback, then loads a themed copy of a market
 * level. Each time that level is set up, OnEnvironmentSetUpComplete puts skins, signs and touch
 * listeners on the new entities. Touching an item opens its offer modal, whose outcome is a
 * purchase, a refreshed offer or the items page. Winning the round, pressing skip or failing to
 * load the market all end in ContinueToLevel.
 */
#include "app/community/EncounterScene.h"

#include "app/gameplay/GameplaySceneNavBarKeyListener.h"
#include "app/items/InventoryHeader.h"
#include "app/items/ItemExtensions.h"
#include "app/items/RarityExtensions.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/modals/account/CreateAccountOffer.h"
#include "backend/items/RemoteEncounterManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/Logger.h"
#include "engine/ListenWhileAlive.h"
#include "level/LevelDefinition.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/messages/LevelMessages.h"
#include "presentation/wear/SkinComponent.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "shell/modals/SystemModals.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/CollisionComponent.h"

#include <utility>

namespace warren {

namespace {

// Picks a market by the position of `next` in the kingdom: a different one every six levels, but always the same for
// the same level.
const Level& MarketBefore(const Level& next, const RemoteReferenceDataManager& levels) {
    constexpr size_t LevelsBetween = 6;
    // With 13 levels before `next`, the turn is 13 / 6 = 2. If there are two other markets, the
    // choice is 2 % 3 = 2, which is otherEncounterLevels[1]. Choice 0 stands for the main
    // encounterLevel, hence the + 1 in the modulus and the - 1 in the index.
    const size_t turn = KingdomContext::Instance().CountLevelsBefore(next.id) / LevelsBetween;
    const size_t choice = turn % (levels.otherEncounterLevels.size() + 1);
    return choice == 0 ? *levels.encounterLevel : levels.otherEncounterLevels[choice - 1];
}

// Returns a copy, so that the theme of one visit is never written into the shared reference data.
// The market keeps its own theme if the next level is Universal or if the definition can't be
// loaded.
std::shared_ptr<const Level> MarketIn(Theme theme, const Level& market) {
    auto level = std::make_shared<Level>(market);
    const auto definition = market.LoadLevelDefinition();
    if (definition && theme != Theme::Universal) {
        (*definition)->theme = theme;
        level->StoreLevelDefinition(**definition);
    }
    return level;
}

} // namespace

void EncounterScene::OnCreate() {
    GameplayScene::OnCreate();
    SceneObject& hud = GetCanvas().Make("encounter_hud");
    hud.SetSiblingIndex(0);
    GetCanvas().Make<InventoryHeader>("market_purse", &hud);
    auto& navBar = hud.AddComponent<GameplaySceneNavBarKeyListener>();
    navBar.AllowSkip();
    // Skipping takes the same way out as winning the round, so the player can leave without
    // walking to the portal.
    navBar.skipButton->onClick.AddForever([this] { ContinueToLevel(); });
    // The player can equip another rabbit while the market is open, for example from the pullout
    // menu, and the rabbit in the level then changes its outfit too.
    _equipped = ListenWhileAlive(*this, UserData::OnEquippedRabbitUpdated(),
                                 [this](const Item& rabbit) { Play().SetOutfit(LevelPlay::OutfitOf(rabbit)); });
}

// Both arguments are stored before the level is loaded: the set-up of the market reads
// `_encounter`, and the failure branch below needs the callback.
void EncounterScene::Begin(const Encounter& encounter, const Level& next, std::function<void()> onContinueToLevel) {
    _encounter = encounter;
    _onContinueToLevel = std::move(onContinueToLevel);
    Play().SetOutfit(LevelPlay::OutfitOf(UserData::Current().equippedRabbit));
    const Level& market = MarketBefore(next, AppOf(*this).Client<ZBPRemoteReferenceDataManager>());
    // A market that can't be loaded mustn't block the player, so the failure is logged and the
    // next level follows at once.
    if (const auto failure = LoadLevel(MarketIn(next.theme, market), {})) {
        LogError(*this, "There is no market: " + failure->message);
        ContinueToLevel();
        return;
    }
    Play().Stage().OpenPortal();
}

void EncounterScene::OnEnvironmentSetUpComplete() {
    GameplayScene::OnEnvironmentSetUpComplete();
    // These subscriptions belong to the entities of the previous set-up. They are dropped before
    // the two calls below subscribe to the new ones.
    _touches.clear();
    UpdateForSaleEntities();
    AddSigns();
}

// Returns a reference into `_encounter`, so that OnItemPurchased can empty the offer in place. Any
// class other than Rabbit gets the ring offer.
std::optional<Encounter::Offer>& EncounterScene::OfferOf(std::string_view itemClass) {
    return itemClass == ItemClass::Rabbit ? _encounter.rabbitOffer : _encounter.ringOffer;
}

// Looks the entity up by name on each call, because a new round or a sale can replace or remove
// it. Callers have to handle null.
LevelEntity* EncounterScene::GetForSaleEntity(std::string_view itemClass) const {
    return Manager().Environment().EntityWithName(std::string(itemClass) + "_for_sale");
}

void EncounterScene::UpdateForSaleEntities() {
    UpdateForSaleEntity(ItemClass::Rabbit, _encounter.rabbitOffer);
    UpdateForSaleEntity(ItemClass::Ring, _encounter.ringOffer);
}

// Does nothing if the market has no entity for this class. An empty offer, whether never made or
// already bought, takes the item out of the level.
void EncounterScene::UpdateForSaleEntity(std::string_view itemClass, const std::optional<Encounter::Offer>& offer) {
    LevelEntity* entity = GetForSaleEntity(itemClass);
    if (!entity)
        return;
    if (!offer)
        return RemoveFromSale(itemClass);
    LevelView& view = Play().Stage().GetView();
    if (auto* skin = view.FindView(*entity)->Owner().GetComponent<SkinComponent>())
        skin->SetSkin(offer->skinName);
    const Color color = RarityExtensions::ToInk(offer->rarity);
    ItemInfo item;
    item.itemClass = offer->itemClass;
    item.skinName = offer->skinName;
    // The callback may run after this method has returned, so it captures a copy of the class name
    // and finds the entity again. If the item has been sold in the meantime, no sign is made.
    ItemExtensions::GetFormattedName(
        item, *this, true, [this, color, name = std::string(itemClass)](const std::string& richText) {
            const LevelEntity* shown = GetForSaleEntity(name);
            if (MessageDisplay* sign =
                    shown ? Messages().DisplayPermanentMessage(*shown, richText, true, color, false) : nullptr)
                sign->isRich = true;
        });
    WhenPlayerTouches(*entity, [this, name = std::string(itemClass)] { DisplayEncounterOfferModal(name); });
}

// Reads the tile object from the entity, so the definition is changed first and the entity is
// removed last.
void EncounterScene::RemoveFromSale(std::string_view itemClass) {
    LevelEntity* entity = GetForSaleEntity(itemClass);
    if (!entity)
        return;
    LevelEnvironment& environment = Manager().Environment();
    environment.Definition().Remove(*entity->tileObject); // otherwise the item would return in the next round
    environment.RemoveEntity(*entity);
}

void EncounterScene::AddSigns() {
    if (const LevelEntity* market = Manager().Environment().EntityWithName("building_rabbit_market")) {
        Messages().DisplayPermanentMessage(*market, "MARKET", true, LevelMessages::Gold);
        WhenPlayerTouches(*market, [this] { DisplayPulloutMenu(ZBPageData::ItemsPageData()); });
    }
    if (const LevelEntity* exit = Manager().Environment().EntityWithName("portal_ground"))
        Messages().DisplayPermanentMessage(*exit, "NEXT_LEVEL", true, LevelMessages::Gold);
}

// Keeps the subscription in `_touches`, which is cleared before the signs and offers are set up
// again. Without that, one touch would run the action twice.
void EncounterScene::WhenPlayerTouches(const LevelEntity& entity, std::function<void()> action) {
    _touches.push_back(
        entity.collisionComponent->onCollisionEnter.Add([this, action = std::move(action)](const LevelEntity& other) {
            // Other entities can bump into the item without effect. While a modal is open, further
            // touches are ignored, so that modals don't pile up.
            if (&other == Manager().Environment().localPlayer && !Modals().DisplayedModal())
                action();
        }));
}

void EncounterScene::DisplayEncounterOfferModal(const std::string& itemClass) {
    const bool isRabbit = itemClass == ItemClass::Rabbit;
    const std::optional<Encounter::Offer>& offer = OfferOf(itemClass);
    // The offer can be gone by the time of the touch, and there is nothing to show then.
    if (!offer)
        return;
    EncounterOfferModal& modal =
        isRabbit
            ? static_cast<EncounterOfferModal&>(Modals().Create<EncounterRabbitOfferModal>("EncounterRabbitOfferModal"))
            : Modals().Create<EncounterRingOfferModal>("EncounterRingOfferModal");
    // The purchase is handled only once the modal has been dismissed, so that the player's items
    // appear after it and not beneath it.
    modal.onPurchaseSuccess.AddForever([this, itemClass](const IStoreProduct&) {
        Modals().DismissModal([this, itemClass] { OnItemPurchased(itemClass); });
    });
    // Captures the id by value, because a refresh replaces `_encounter` and with it the offer that
    // this reference points to.
    modal.onProductRefreshRequired.AddForever(
        [this, id = offer->id] { _refreshing = StartRoutine(OnProductRefreshRequired(id)); });
    modal.onGemsMissing.AddForever(
        [this] { Modals().DismissModal([this] { DisplayPulloutMenu(ZBPageData::ItemsPageData()); }); });
    modal.Configure(*offer);
    Modals().DisplayModal(modal);
}

// The offer is emptied as well as the entity removed. If only the entity went, a later
// UpdateForSaleEntities would still treat the item as being for sale.
void EncounterScene::OnItemPurchased(const std::string& itemClass) {
    OfferOf(itemClass).reset();
    RemoveFromSale(itemClass);
    PulloutMenuExtensions::DisplayPlayerItems(*this, itemClass);
    if (!User::IsConfirmedUser())
        CreateAccountOffer::Display(Menu());
}

// Fetches a new offer, and shows it in the market. If the player cancels while waiting, the old offers stay.
Routine EncounterScene::OnProductRefreshRequired(std::string offerId) {
    Modals().DismissModal();
    // Cancelling stops this very routine through `_refreshing`, so the lines after the wait don't
    // run and the market stays as it was.
    co_await AppOf(*this).Modals().UntilItWorks([this, offerId] { return RefreshOffer(offerId); },
                                                [this] { _refreshing.Stop(); });
    // The level isn't set up again here, so the old touch listeners are still attached and have to
    // go before new ones are added.
    _touches.clear();
    UpdateForSaleEntities();
    AddSigns();
}

// Fetches a new offer. If the backend refuses, the player sees its message, and the old offers stay.
Task<std::optional<BlockingError>> EncounterScene::RefreshOffer(std::string offerId) {
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    auto result = co_await AppOf(*this).Client<RemoteEncounterManager>().RefreshLastEncounterItem(offerId, this);
    // Returning an error makes UntilItWorks treat the attempt as failed. A refusal would only be
    // repeated, so it ends the wait with nullopt and is shown as a toast instead.
    if (result.failure && !result.failure->IsRefusal())
        co_return BlockingError::Of(result.failure);
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (result.success)
        _encounter = std::move(result.success->responseObject);
    co_return std::nullopt;
}

// A loss, unlike a win, keeps the player in the market and starts it again after a short delay.
void EncounterScene::OnRoundEnded(const RoundResult& result) {
    if (result.endResult == EndResult::Win)
        ContinueToLevel();
    else if (result.endResult == EndResult::Lose)
        DelayedReset(1);
}

void EncounterScene::ContinueToLevel() {
    // The skip button is connected in OnCreate, before Begin has supplied a callback, so it can be
    // empty here.
    if (_onContinueToLevel)
        _onContinueToLevel();
}

} // namespace warren
