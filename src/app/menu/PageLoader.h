#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"
#include "ui/pullout/PulloutMenu.h"

#include <functional>

namespace warren {

class CellView;
class ScrollList;
struct RequestFailureInfo;

// Fetches what a page of the menu shows, and once more if the menu was closed before the answer came. Lists come page
// by page: the next one as soon as the list's last row is seen, which is taken from here. After a failure it is the
// player who asks again: by pressing that row, or in the message that says that there is no internet.
class PageLoader final : public Component {
public:
    // Fetches one page and shows it, or calls `Fail` before.
    std::function<Routine()> fetch;

    // What an earlier request still brings is dropped.
    void Begin();
    void Fail(const RequestFailureInfo& failure);
    // The same on a page without that row: whatever went wrong, a message offers another attempt.
    void OfferAnotherAttempt(const RequestFailureInfo& failure);
    bool HasFailed() const { return _hasFailed; }

    CellView& MoreCell(ScrollList& list);

    void OnEnable() override;
    void OnDisable() override;

private:
    void LoadMore(bool isAnimated);
    Routine Load(bool isAnimated);

    Ref<PulloutMenu> _menu;
    RoutineHandle _loading;
    bool _isLoading = false;
    bool _hasFailed = false;
};

} // namespace warren
