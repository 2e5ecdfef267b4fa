#pragma once

#include "admin/managers/KingdomContainers.h"
#include "admin/managers/KingdomStates.h"
#include "admin/managers/PositionQuestion.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "shell/BuilderNavigator.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace warren {

// The common part of the pages for the kingdom, a realm and a level pack. Each page lists the items of its container,
// which can be created, moved and deleted. The container has a name, and is published as a whole.
class KingdomContainerScene : public AdminManagerScene {
protected:
    // Includes all realms, packs and levels. Empty until it is loaded.
    const std::optional<Kingdom>& TheKingdom() const { return _kingdom; }
    // These functions return null if the realm or pack has been deleted.
    const Realm* FindRealm(std::string_view id) const;
    const Realm* FindRealmOfPack(std::string_view packId) const;
    const LevelPack* FindPack(std::string_view id) const;

    // Fetches the kingdom again and updates the page.
    void Reload(const std::function<void()>& then = [] {});
    void ShowWhatIsNew() override { Reload(); }

    // `open` is called when the administrator presses an item.
    template<class Container>
    void ShowItems(const Container& container, const std::function<void(const ItemIn<Container>&)>& open) {
        // The rows share one copy of the container, because a realm is large.
        const auto shown = std::make_shared<const Container>(container);
        std::vector<AdminRow> rows;
        for (size_t place = 0; place < container.ContainedItems().size(); ++place)
            rows.push_back(RowOf(shown, place, open));
        SetList(container.name, std::move(rows));
        AddListAction("New", [this, shown, open] { CreateItem(*shown, open); });
        AddPublishAction("Publish", [this, shown] { Publish(*shown); });
    }

    // Shows the container's own settings while no item is open. `addLines` adds the lines that can be edited.
    template<class Container> void ShowSettings(const Container& container, const Form::Fill& addLines) {
        SetPageRecord(container.name, [this, container, addLines](Form& form) {
            addLines(form);
            form.AddNote(WhatPlayersHave(container, _kingdom->players));
            if constexpr (requires { container.level; }) {
                AddWay(form, "Build lobby", &BuilderNavigator::BuildLevel, container.level);
                AddWay(form, "Watch lobby", &BuilderNavigator::WatchLevel, container.level);
            }
            if (container.IsPublished() && !std::is_same_v<Container, Kingdom> && !IsFixed(container))
                form.AddButton("Withdraw", [this, container] {
                    AskBeforeLeaving(Leaving::Record, [this, container] { Withdraw(container); });
                });
        });
    }

    // Adds a button that opens a level. Asks about unsaved changes first.
    using Way = Task<bool> (BuilderNavigator::*)(std::string levelId);
    void AddWay(Form& form, std::string_view text, Way way, const std::string& levelId) {
        form.AddButton(text, [this, way, levelId] {
            AskBeforeLeaving(Leaving::Record, [this, way, levelId] { (void)(AppOf(*this).Builder()->*way)(levelId); });
        });
    }

    // Adds the item's name and its position, and a button that moves it to another container. After saving, `openAgain`
    // shows the item's record again. If that is empty, the page's own record is shown.
    template<class Container>
    void AddNameAndPlace(Form& form, const std::vector<Container>& containers, const ItemIn<Container>& item,
                         const std::function<void()>& openAgain = {}) {
        const size_t from = PlaceOfContainer(containers, item.id);
        if (from == containers.size())
            return;
        const auto count =
            std::ranges::count_if(containers[from].ContainedItems(), [](const auto& other) { return !IsFixed(other); });
        const size_t place = PlaceOf(containers[from].ContainedItems(), item.id);
        const auto wish = std::make_shared<Wish<ItemIn<Container>>>(Wish<ItemIn<Container>>{item, place + 1});
        form.AddText("Name", wish->item.name, Form::Needed);
        if (!IsFixed(item))
            form.AddNumber("Place", wish->number, 1, count);
        form.AddSubmit("Save", [this, container = containers[from], place, wish, openAgain] {
            const auto savePlace = [this, container, place, wish, openAgain] {
                SavePlace(container, place, *wish, openAgain);
            };
            const std::string& before = container.ContainedItems()[place].name;
            if (wish->item.name == before)
                savePlace();
            else
                SaveName(wish->item, before, savePlace);
        });
        if (containers.size() > 1)
            form.AddButton("Move", [this, containers, from, item] {
                AskBeforeLeaving(Leaving::Record,
                                 [this, containers, from, item] { AskWhereTo(containers, from, item); });
            });
    }

    // `before` is the name that the record had when it was opened.
    template<class Named>
    void SaveName(const Named& named, const std::string& before, const std::function<void()>& then) {
        using Answer = std::conditional_t<std::is_same_v<Named, Level>, UpdateLevelResponse, bool>;
        const auto lines = [](const std::string& name) -> Form::Fill {
            return [shown = std::make_shared<std::string>(name)](Form& form) { form.AddText("Name", *shown); };
        };
        Save<std::string, Answer>(
            {before, before, lines}, named.name,
            [this, named](const ContentHashes& replaced) { return SendName(named, replaced); },
            [then](const Answer&) { then(); });
    }

    RemoteKingdomManager& ClientOf(const Kingdom&) const { return AppOf(*this).Client<RemoteKingdomManager>(); }
    RemoteRealmManager& ClientOf(const Realm&) const { return AppOf(*this).Client<RemoteRealmManager>(); }
    RemoteLevelPackManager& ClientOf(const LevelPack&) const { return AppOf(*this).Client<RemoteLevelPackManager>(); }

private:
    template<class Container>
    Task<RequestResult<bool>> SendName(const Container& container, const ContentHashes& replaced) const {
        return ClientOf(container).UpdateProperty(container, "name", replaced);
    }
    Task<RequestResult<UpdateLevelResponse>> SendName(const Level& level, const ContentHashes& replaced) const {
        return AppOf(*this).Client<ZBPRemoteLevelManager>().UpdateLevelName(level, nullptr, {}, replaced);
    }

    const Kingdom* FindShown(const Kingdom&) const { return &*_kingdom; }
    const Realm* FindShown(const Realm& realm) const { return FindRealm(realm.id); }
    const LevelPack* FindShown(const LevelPack& pack) const { return FindPack(pack.id); }

    // The name and position that the administrator has entered.
    template<class Item> struct Wish {
        Item item;
        size_t number; // position in the container, starting at 1
    };

    template<class Container>
    AdminRow RowOf(const std::shared_ptr<const Container>& container, size_t place,
                   const std::function<void(const ItemIn<Container>&)>& open) {
        const ItemIn<Container>& item = container->ContainedItems()[place];
        const std::string title = std::to_string(place + 1) + ". " + item.name;
        AdminRow row{.title = title,
                     .detail = StateOf(item, _kingdom->players),
                     .isPublished = item.IsPublished(),
                     .open = [open, item] { open(item); }};
        if (IsFixed(item))
            return row;
        row.moveTo = [this, container, place](size_t to) { Reorder(*container, place, to, [this] { Reload(); }); };
        row.remove = [this, container, item, title] {
            const std::string whoHasIt = IsAmong(_kingdom->players.played, item.id)
                                             ? " Players keep it until " + container->name + " is published again."
                                             : " Players don't have it.";
            Ask("Delete \"" + title + "\"" + WithItsItems(item) + " for good?" + whoHasIt, "Delete",
                [this, container, item] {
                    Change<bool>(ClientOf(*container).DeleteItem(*container, item), [this](bool) { Reload(); });
                });
        };
        return row;
    }

    template<class Container>
    void CreateItem(const Container& container, const std::function<void(const ItemIn<Container>&)>& open) {
        using Item = ItemIn<Container>;
        Change<Item>(ClientOf(container).CreateItem(container, NewItemFor(container)), [this, open](const Item& item) {
            ScrollToEnd();
            Reload([open, item] { open(item); });
        });
    }

    // Sends a change to the list that the page shows. If another administrator has changed that list before, shows the
    // new state instead.
    template<class T> void Change(Task<RequestResult<T>>&& task, std::function<void(const T&)>&& then) {
        constexpr int ChangedMeanwhile = 412;
        Request<T>(std::move(task), std::move(then), [this](const RequestFailureInfo& failure) {
            const bool isOutdated = failure.Says(ChangedMeanwhile) || failure.IsGone();
            if (isOutdated) {
                Toast::DisplayFailure(failure);
                Reload();
            }
            return isOutdated;
        });
    }

    template<class Container>
    void Reorder(const Container& shown, size_t from, size_t to, const std::function<void()>& then) {
        auto& client = ClientOf(shown);
        Change<bool>(client.UpdateItemsOrder(WithItemMoved(shown, from, to), {ContentHash(client.ItemIds(shown))}),
                     [then](bool) { then(); });
    }

    template<class Container> void Publish(const Container& container) {
        Change<Container>(ClientOf(container).Publish(container), [this](const Container& published) {
            TakeOverPublished();
            Reload([this, published] {
                const std::string said = WhatWasPublished(published, _kingdom->players);
                if (WhatPlayersLack(published, _kingdom->players).empty())
                    Toast::DisplaySuccessText(said);
                else
                    Toast::DisplayInfoText(said); // not shown as a success, because players still lack something
            });
        });
    }

    template<class Container> void Withdraw(const Container& container) {
        const std::string whoLosesIt =
            IsAmong(_kingdom->players.played, container.id)
                ? " Whoever plays there is led away, and nobody gets in until you publish it again."
                : " Players don't have it.";
        Ask("Withdraw \"" + container.name + "\"" + WithItsItems(container) + "?" + whoLosesIt, "Withdraw",
            [this, container] {
                Change<Container>(ClientOf(container).Unpublish(container), [this](const Container&) {
                    Toast::DisplaySuccessText("Withdrawn");
                    Reload();
                });
            });
    }

    // Moves the item to the position entered in the form. Looks up its current position first, because another
    // administrator may have moved it.
    template<class Container>
    void SavePlace(const Container& opened, size_t place, const Wish<ItemIn<Container>>& wish,
                   const std::function<void()>& openAgain) {
        const size_t wantedPlace = wish.number - 1;
        const bool isRenamed = wish.item.name != opened.ContainedItems()[place].name;
        const auto finish = [this, place, wantedPlace, isRenamed, openAgain] {
            if (isRenamed)
                Toast::DisplaySuccess("LEVEL_PACK_NAME_SAVED");
            else
                Toast::DisplaySuccessText("Saved");
            if (!openAgain)
                CloseRecord();
            if (wantedPlace != place)
                ScrollTo(wantedPlace);
            Reload(openAgain ? openAgain : [] {});
        };
        const Container* shown = FindShown(opened);
        const size_t from = shown ? PlaceOf(shown->ContainedItems(), wish.item.id) : 0;
        if (wantedPlace != place && shown && from < shown->ContainedItems().size())
            Reorder(*shown, from, wantedPlace, finish);
        else
            finish();
    }

    // Asks into which container to move the item, and moves it as soon as one is chosen.
    template<class Container>
    void AskWhereTo(const std::vector<Container>& containers, size_t from, const ItemIn<Container>& item) {
        std::vector<std::string> names;
        for (const Container& container : containers)
            names.push_back(container.name);
        AskForPosition(GetCanvas(), "Where shall " + item.name + " go?", std::move(names), from,
                       [this, containers, from, item](size_t to) {
                           Change<bool>(ClientOf(containers[from]).MoveItem(containers[from], containers[to], item),
                                        [this](bool) {
                                            Toast::DisplaySuccessText("Moved");
                                            CloseRecord();
                                            Reload();
                                        });
                       });
    }

    std::optional<Kingdom> _kingdom;
};

} // namespace warren
