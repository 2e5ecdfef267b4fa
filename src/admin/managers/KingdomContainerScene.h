#pragma once

#include "admin/managers/KingdomContainers.h"
#include "admin/managers/KingdomStates.h"
#include "admin/managers/PlaceQuestion.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "shell/BuilderWays.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace warren {

// What is done in the same way with the kingdom, a realm and a pack: what they hold is listed, made, ordered, moved and
// deleted, and each has a name and is published as a whole.
class KingdomContainerScene : public AdminManagerScene {
protected:
    // With everything in it. None until it has come.
    const std::optional<Kingdom>& TheKingdom() const { return _kingdom; }
    // As the backend has it now, on the same page.
    void Reload(const std::function<void()>& then = [] {});

    // `open` leads to one of the items.
    template<class Container>
    void ShowItems(const Container& container, const std::function<void(const ItemIn<Container>&)>& open) {
        // A realm is large, and there is a row for each of its packs.
        const auto shown = std::make_shared<const Container>(container);
        std::vector<AdminRow> rows;
        for (size_t place = 0; place < container.ContainedItems().size(); ++place)
            rows.push_back(RowOf(shown, place, open));
        SetList(container.name, std::move(rows));
        AddListAction("New", [this, shown, open] { CreateItem(*shown, open); });
        AddPublishAction("Publish", [this, shown] { Publish(*shown); });
    }

    // The container itself: `addLines` says what of it can be changed.
    template<class Container> void ShowSettings(const Container& container, const Form::Fill& addLines) {
        SetPageRecord(container.name, [this, container, addLines](Form& form) {
            addLines(form);
            form.AddNote(WhatPlayersHave(container, _kingdom->players));
            if (container.IsPublished() && !std::is_same_v<Container, Kingdom>)
                form.AddButton("Withdraw", [this, container] {
                    AskBeforeLeaving(Leaving::Record, [this, container] { Withdraw(container); });
                });
            if constexpr (requires { container.level; }) {
                AddWay(form, "Build lobby", &BuilderWays::BuildLevel, container.level);
                AddWay(form, "Watch lobby", &BuilderWays::WatchLevel, container.level);
            }
        });
    }

    // To the level as it is once the record is saved.
    using Way = Task<bool> (BuilderWays::*)(std::string levelId);
    void AddWay(Form& form, std::string_view text, Way way, const std::string& levelId) {
        form.AddButton(text, [this, way, levelId] {
            AskBeforeLeaving(Leaving::Record, [this, way, levelId] { (void)(AppOf(*this).Builder()->*way)(levelId); });
        });
    }

    // The item's name and its place, which may also be in another of the containers. `openAgain` shows the record as it
    // was saved; without it that of the page is seen.
    template<class Container>
    void AddNameAndPlace(Form& form, const std::vector<Container>& containers, const ItemIn<Container>& item,
                         const std::function<void()>& openAgain = {}) {
        const size_t from = PlaceOfContainer(containers, item.id);
        if (from == containers.size())
            return;
        const size_t count = containers[from].ContainedItems().size();
        const size_t place = PlaceOf(containers[from].ContainedItems(), item.id);
        const auto wish = std::make_shared<Wish<ItemIn<Container>>>(Wish<ItemIn<Container>>{item, place + 1});
        form.AddText("Name", wish->item.name, Form::Needed);
        form.AddNumber("Place", wish->number, 1, static_cast<int64_t>(count));
        form.AddSubmit("Save", [this, container = containers[from], place, wish, openAgain] {
            Request<Container>(ClientOf(container).Get(container.id),
                               [this, container, place, wish, openAgain](const Container& stored) {
                                   const auto save = [this, container, place, wish, openAgain] {
                                       Save(container, place, *wish, openAgain);
                                   };
                                   if (HaveSameItems(stored, container))
                                       save();
                                   else
                                       AskToReplace(container.name, save);
                               });
        });
        if (containers.size() > 1)
            form.AddButton("Move", [this, containers, from, item] {
                AskBeforeLeaving(Leaving::Record,
                                 [this, containers, from, item] { AskWhereTo(containers, from, item); });
            });
    }

    template<class Container> Task<RequestResult<bool>> SendName(const Container& container) const {
        return ClientOf(container).UpdateProperty(container, "name");
    }
    Task<RequestResult<UpdateLevelResponse>> SendName(const Level& level) const {
        return AppOf(*this).Client<ZBPRemoteLevelManager>().UpdateLevelName(level, nullptr);
    }

    RemoteKingdomManager& ClientOf(const Kingdom&) const { return AppOf(*this).Client<RemoteKingdomManager>(); }
    RemoteRealmManager& ClientOf(const Realm&) const { return AppOf(*this).Client<RemoteRealmManager>(); }
    RemoteLevelPackManager& ClientOf(const LevelPack&) const { return AppOf(*this).Client<RemoteLevelPackManager>(); }

private:
    // As it is being edited.
    template<class Item> struct Wish {
        Item item;
        size_t number; // of its place, from 1
    };

    template<class Container>
    AdminRow RowOf(const std::shared_ptr<const Container>& container, size_t place,
                   const std::function<void(const ItemIn<Container>&)>& open) {
        const ItemIn<Container>& item = container->ContainedItems()[place];
        const std::string title = std::to_string(place + 1) + ". " + item.name;
        return {.title = title,
                .detail = StateOf(item, _kingdom->players),
                .isPublished = item.IsPublished(),
                .open = [open, item] { open(item); },
                .moveTo = [this, container, place](size_t to) { Reorder(WithItemMoved(*container, place, to)); },
                .remove =
                    [this, container, item, title] {
                        const std::string whoHasIt =
                            IsAmong(_kingdom->players.played, item.id)
                                ? " Players keep it until " + container->name + " is published again."
                                : " Players don't have it.";
                        Ask("Delete \"" + title + "\"" + WithItsItems(item) + "?" + whoHasIt, "Delete",
                            [this, container, item] {
                                Request<bool>(ClientOf(*container).DeleteItem(*container, item),
                                              [this](bool) { Reload(); });
                            });
                    }};
    }

    template<class Container>
    void CreateItem(const Container& container, const std::function<void(const ItemIn<Container>&)>& open) {
        using Item = ItemIn<Container>;
        Request<Item>(ClientOf(container).CreateItem(container, NewItemFor(container)), [this, open](const Item& item) {
            ScrollToEnd();
            Reload([open, item] { open(item); });
        });
    }

    template<class Container> void Reorder(const Container& changed) {
        Request<bool>(ClientOf(changed).UpdateItemsOrder(changed), [this](bool) { Reload(); });
    }

    template<class Container> void Publish(const Container& container) {
        Request<Container>(ClientOf(container).Publish(container), [this](const Container& published) {
            TakeOverPublished();
            Reload([this, published] { Toast::DisplaySuccessText(WhatWasPublished(published, _kingdom->players)); });
        });
    }

    template<class Container> void Withdraw(const Container& container) {
        Request<Container>(ClientOf(container).Unpublish(container), [this](const Container&) { Reload(); });
    }

    template<class Container>
    void Save(const Container& container, size_t place, const Wish<ItemIn<Container>>& wish,
              const std::function<void()>& openAgain) {
        const size_t wantedPlace = wish.number - 1;
        Steps steps;
        if (wish.item.name != container.ContainedItems()[place].name)
            steps.Add([this, item = wish.item] { return SendName(item); });
        if (wantedPlace != place)
            steps.Add([this, changed = WithItemMoved(container, place, wantedPlace)] {
                return ClientOf(changed).UpdateItemsOrder(changed);
            });
        Request(std::move(steps), [this, place, wantedPlace, openAgain] {
            Toast::DisplaySuccessText("Saved");
            if (!openAgain)
                CloseRecord();
            if (wantedPlace != place)
                ScrollTo(wantedPlace);
            Reload(openAgain ? openAgain : [] {});
        });
    }

    // It goes there as soon as that is said.
    template<class Container>
    void AskWhereTo(const std::vector<Container>& containers, size_t from, const ItemIn<Container>& item) {
        std::vector<std::string> names;
        for (const Container& container : containers)
            names.push_back(container.name);
        AskForPlace(GetCanvas(), "Where shall " + item.name + " go?", std::move(names), from,
                    [this, containers, from, item](size_t to) {
                        Request<bool>(ClientOf(containers[from]).MoveItem(containers[from], containers[to], item),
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
