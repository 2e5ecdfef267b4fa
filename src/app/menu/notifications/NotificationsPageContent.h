/*
 * Declares the page that is both the content of a pullout page and the delegate of its own list.
 * The list reads _rows by index through the delegate functions, so each change to the rows or to
 * the two maps is followed by a reload of the list.
 */
#pragma once

#include "app/menu/notifications/NotificationRows.h"
#include "engine/Routine.h"
#include "ui/ScrollList.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string>
#include <vector>

namespace warren {

class NotificationActions;
class NotificationCell;
class PageLoader;

// News for the player, and rewards to claim.
class NotificationsPageContent final : public PulloutPageContent, public ScrollListDelegate {
public:
    void OnCreate() override;
    void OnStart() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    Routine FetchData();
    void TakeOver(const GetNotificationsPageContentResponse& response);
    void MarkFollowed(const std::string& userId);
    void OnItemClaimed(const InventoryItem& item);

    // The overloads are chosen by the type held in the row's variant. Each must call Begin()
    // before it sets anything else, because cells are used again.
    void Fill(NotificationCell& cell, const NotificationRow::News& news);
    void Fill(NotificationCell& cell, const NotificationRow::UnpassableLevels& levels);
    void Fill(NotificationCell& cell, const SalesItem& item);
    void Fill(NotificationCell& cell, const BuilderTipItem& tips);
    void Fill(NotificationCell& cell, const LevelUpInfo& levelUp);
    void Fill(NotificationCell& cell, const InventoryRewards& packPresent);
    void Fill(NotificationCell& cell, const MiscellaneousInfo& info);
    void Fill(NotificationCell& cell, const NotificationRow::VerifyAccount& account);
    void Fill(NotificationCell& cell, const NotificationRow::GemsForAd& gems);
    void Fill(NotificationCell& cell, const Raffle& raffle);
    void Fill(NotificationCell& cell, const Notification& notification);
    void FillNewLevel(NotificationCell& cell, const Notification& notification);
    // Adds only the button, so the caller must have called Begin() on the cell.
    void ShowFollowButton(const NotificationCell& cell, const std::string& userId);
    void ShowClaimButton(const NotificationCell& cell, const InventoryItem& item);

    // These three are set in OnCreate() and are not checked for null afterwards.
    ScrollList* _list = nullptr;
    PageLoader* _loader = nullptr;
    NotificationActions* _actions = nullptr;
    // One entry for each cell, with the position in the vector as the list's data index.
    std::vector<NotificationRow::Any> _rows;
    // Both maps grow with each response and are not cleared between loads.
    OrderedMap<ZiduzezoUser> _userById;
    OrderedMap<int32_t> _goldFoundByLevelId;
};

} // namespace warren
