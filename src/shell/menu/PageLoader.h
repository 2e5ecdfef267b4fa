#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "ui/ScrollList.h"
#include "ui/pullout/PulloutMenu.h"

#include <functional>

namespace warren {

class Modal;

// Loads the content of a page. Reloads it when the player returns to the page, or when the account has changed
// elsewhere.
//
// A list may be loaded in parts: the next part is fetched when the row below the last entry becomes visible. After a
// failure, the player must press that row to try again.
//
//     _loader = &Owner().AddComponent<PageLoader>();
//     _loader->fetch = [this] { return FetchPlayers(); };
//     _loader->ShowIn(list, *this, [this] { return _hasMore; });
//     _loader->Begin();
class PageLoader final : public Component, public ScrollListDelegate {
public:
    // Fetches the page, or the next part of its list, and shows it. Calls `Fail` after an error.
    std::function<Routine()> fetch;
    // Reloads what has been loaded before. If empty, `fetch` is called again.
    std::function<void()> renew;

    // Whether the data being fetched replaces what the player is looking at, so that the scroll position must be kept.
    bool KeepsPlace() const { return _keepsPlace; }

    // Shows `entries` in the list, and adds the row below them that loads more.
    void ShowIn(ScrollList& list, ScrollListDelegate& entries, std::function<bool()> hasMore = {});

    // Starts loading, and ignores responses to earlier requests. If the menu is closed, waits until it opens.
    void Begin();
    void Fail(const RequestFailureInfo& failure);
    // Shows the error with a button to try again, and keeps trying until the message closes. `giveUp` runs if the
    // player closes the message.
    void OfferAnotherAttempt(const RequestFailureInfo& failure, std::function<void()> giveUp = {});

    void OnEnable() override;
    void OnDisable() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    void Renew();
    Routine RenewAfterTyping();
    bool IsTextFieldSelected() const;
    void LoadMore(bool isAnimated);
    Routine OfferAttemptAfterSuccessMessage(RequestFailureInfo failure);
    Routine Load(bool isAnimated);
    bool IsMessageDisplayed() const;
    Routine TryWhileMessageIsDisplayed();
    CellView& MoreCell(ScrollList& list);

    Ref<PulloutMenu> _menu; // null if the page isn't in a menu
    ScrollListDelegate* _entries = nullptr;
    std::function<bool()> _hasMore;
    RoutineHandle _loading;
    RoutineHandle _telling;
    Ref<Modal> _message; // the message that offers another attempt
    RoutineHandle _waiting;
    Subscription _news;
    RoutineHandle _renewing;
    bool _hasBegun = false;
    bool _isRenewing = false;
    bool _keepsPlace = false;
    bool _isLoading = false;
    bool _hasToTryAgain = false;
    bool _hasFailed = false;
};

} // namespace warren
