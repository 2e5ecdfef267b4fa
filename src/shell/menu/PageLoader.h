#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "ui/ScrollList.h"
#include "ui/pullout/PulloutMenu.h"

#include <functional>

namespace warren {

class Modal;

// Fetches what a page shows, and once more whenever the player comes back to it, or something has changed elsewhere.
//
// A list may come page by page. Below its entries the player then sees a row that says so, and the next page is fetched
// as soon as that is seen. After a failure it is he who asks again, by pressing the row.
//
//     _loader = &Owner().AddComponent<PageLoader>();
//     _loader->fetch = [this] { return FetchPlayers(); };
//     _loader->ShowIn(list, *this, [this] { return _hasMore; });
//     _loader->Begin();
class PageLoader final : public Component, public ScrollListDelegate {
public:
    // Fetches one page and shows it, or calls `Fail` before.
    std::function<Routine()> fetch;
    // How to begin anew with what is there already. Without it, by another `fetch`.
    std::function<void()> renew;

    // Whether what is being fetched takes the place of what the player is looking at: he stays where he is in it.
    bool KeepsPlace() const { return _keepsPlace; }

    // The entries know nothing of that row.
    void ShowIn(ScrollList& list, ScrollListDelegate& entries, std::function<bool()> hasMore = {});

    // What an earlier request still brings is dropped. While the menu is closed it waits until that opens.
    void Begin();
    void Fail(const RequestFailureInfo& failure);
    // The same on a page without that row: whatever went wrong, a message offers another attempt, and the page goes on
    // trying by itself until it leaves. Who closes it gives up.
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
    Routine OfferAfterGoodNews(RequestFailureInfo failure);
    Routine Load(bool isAnimated);
    bool IsMessageDisplayed() const;
    Routine TryWhileMessageIsDisplayed();
    CellView& MoreCell(ScrollList& list);

    Ref<PulloutMenu> _menu; // null in a scene of its own
    ScrollListDelegate* _entries = nullptr;
    std::function<bool()> _hasMore;
    RoutineHandle _loading;
    RoutineHandle _telling;
    Ref<Modal> _message; // that offers another attempt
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
