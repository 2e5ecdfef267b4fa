#include "app/menu/PageLoader.h"

#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ListCells.h"
#include "ui/pullout/PulloutPageNav.h"

#include <utility>

namespace warren {

// The menu was closed before the answer came.
void PageLoader::OnEnable() {
    if (std::exchange(_isLoading, false))
        LoadMore(true);
}

void PageLoader::OnDisable() {
    if (_isLoading && _menu) // which may be destroyed with all that is in it
        _menu->SetIsLoading(false, false);
}

void PageLoader::Begin() {
    _loading.Stop();
    _loading = StartRoutine(Load(true));
}

void PageLoader::LoadMore(bool isAnimated) {
    if (!_loading.IsRunning())
        _loading = StartRoutine(Load(isAnimated));
}

Routine PageLoader::Load(bool isAnimated) {
    _isLoading = true;
    _hasFailed = false;
    _menu = PulloutPageNav::FindPulloutMenu(*this);
    _menu->SetIsLoading(true, isAnimated);
    co_await fetch();
    _isLoading = false;
    _menu->SetIsLoading(false, true);
}

void PageLoader::Fail(const RequestFailureInfo& failure) {
    _hasFailed = true;
    Toast::DisplayFailure(failure);
}

CellView& PageLoader::MoreCell(ScrollList& list) {
    auto& row = list.TakeCell<IconTextButtonCell>("more_row");
    Child<Label>(*row.button, "text").SetTerm(_hasFailed ? "Modal/RETRY" : "LOAD_MORE");
    row.onButtonClick.Clear();
    row.onButtonClick.AddForever([this] { LoadMore(true); });
    if (!_hasFailed) // once the layout that asked for the row is done
        BehaviourExtensions::OnUpdate(*this, [this] { LoadMore(false); });
    return row;
}

} // namespace warren
