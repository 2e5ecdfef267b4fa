#include "shell/menu/PageLoader.h"

#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/modals/SystemModals.h"
#include "shell/session/AccountWatch.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ListCells.h"
#include "ui/SelectionExtensions.h"
#include "ui/pullout/PulloutPageNav.h"

#include <utility>

namespace warren {

// Called when the menu opens again. Starts a load that was requested or interrupted while the menu was closed; if there
// is none, reloads the page.
void PageLoader::OnEnable() {
    _news = ListenWhileAlive(*this, AppOf(*this).Client<AccountWatch>().onNews, [this] {
        if (!_renewing.IsRunning())
            _renewing = StartRoutine(RenewAfterTyping());
    });
    if (std::exchange(_isLoading, false))
        LoadMore(true);
    else if (_hasBegun)
        BehaviourExtensions::OnUpdate(*this, [this] { Renew(); });
}

bool PageLoader::IsTextFieldSelected() const {
    return SceneObjectExtensions::IsInputField(GetComponent<Element>()->GetCanvas()->Selected());
}

// Reloads the page after the account has changed. Waits until no text field is selected, because the field would be
// destroyed with its row. Also waits for a running request, whose response may be older than the change.
Routine PageLoader::RenewAfterTyping() {
    while (_isLoading || IsTextFieldSelected())
        co_await NextFrame();
    _keepsPlace = true;
    Renew();
}

// Reloads the page. Does nothing after a failure, because the player has been offered another attempt then.
void PageLoader::Renew() {
    if (!_hasBegun || _isLoading || _hasFailed || _hasToTryAgain)
        return;
    _isRenewing = true;
    if (renew)
        renew();
    else
        Begin();
    _isRenewing = false;
}

void PageLoader::OnDisable() {
    _news.End();
    if (_isLoading && _menu) // the menu may have been destroyed together with this page
        _menu->SetIsLoading(false, false);
}

void PageLoader::Begin() {
    _loading.Stop();
    _hasBegun = true;
    _keepsPlace &= _isRenewing;
    _isLoading = !IsActiveAndEnabled();
    if (!_isLoading)
        _loading = StartRoutine(Load(!_isRenewing));
}

void PageLoader::LoadMore(bool isAnimated) {
    if (!_loading.IsRunning())
        _loading = StartRoutine(Load(isAnimated));
}

Routine PageLoader::Load(bool isAnimated) {
    _isLoading = true;
    _hasFailed = false;
    _telling.Stop();
    _menu = PulloutPageNav::FindPulloutMenu(*this);
    if (_menu)
        _menu->SetIsLoading(true, isAnimated);
    _hasToTryAgain = false;
    co_await fetch();
    _isLoading = false;
    if (_menu)
        _menu->SetIsLoading(false, true);
    if (!_hasToTryAgain && IsMessageDisplayed())
        _menu->modalDisplayer->DismissModal();
}

void PageLoader::Fail(const RequestFailureInfo& failure) {
    using enum Networking::FailureReason;
    const bool isAway = failure.failureReason == NoInternet || failure.failureReason == UnderMaintenance;
    const bool hasGoodNews = Toast::IsSuccessDisplayed();
    _hasFailed = true;
    if (_menu && isAway && hasGoodNews)
        _telling = StartRoutine(OfferAttemptAfterSuccessMessage(failure));
    else if (_menu && isAway) // an outage ends by itself, so the game keeps trying
        OfferAnotherAttempt(failure);
    else if (!hasGoodNews)
        Toast::DisplayFailure(failure);
}

// Waits until the success message has gone before it shows the error. Otherwise a player who has just bought something
// might think that it failed, and buy it again.
Routine PageLoader::OfferAttemptAfterSuccessMessage(RequestFailureInfo failure) {
    while (Toast::IsSuccessDisplayed())
        co_await NextFrame();
    OfferAnotherAttempt(failure);
}

bool PageLoader::IsMessageDisplayed() const {
    return _message && _menu && _menu->modalDisplayer->DisplayedModal() == _message.Get();
}

void PageLoader::OfferAnotherAttempt(const RequestFailureInfo& failure, std::function<void()> giveUp) {
    if (failure.IsForbidden())
        return; // after a forbidden request the game restarts, and shows a message about that
    _hasToTryAgain = true;
    const BlockingError error = BlockingError::Of(failure);
    if (IsMessageDisplayed() && _message->Owner().name == error.modal)
        return;
    ModalDisplayer& displayer = *_menu->modalDisplayer;
    Modal& modal = SystemModals::MakeMessage(displayer, error);
    _message = &modal;
    modal.SetCloseButtonEnabled(true);
    modal.onActionButtonPressed.AddForever([&displayer, self = Ref(this)] {
        displayer.DismissModal();
        if (self)
            self->LoadMore(true);
    });
    if (giveUp)
        modal.onCloseButtonPressed.AddForever(std::move(giveUp));
    displayer.DisplayModal(modal);
    _waiting.Stop();
    _waiting = StartRoutine(TryWhileMessageIsDisplayed());
}

// Tries again automatically, so that the player needn't press anything once the server responds.
Routine PageLoader::TryWhileMessageIsDisplayed() {
    while (IsMessageDisplayed()) {
        co_await SystemModals::BetweenAttempts;
        if (!IsMessageDisplayed())
            co_return;
        LoadMore(false);
        co_await _loading;
    }
}

void PageLoader::ShowIn(ScrollList& list, ScrollListDelegate& entries, std::function<bool()> hasMore) {
    _entries = &entries;
    _hasMore = std::move(hasMore);
    list.SetDelegate(this);
}

int PageLoader::GetNumberOfCells(ScrollList& list) {
    const bool hasMore = _hasFailed || (_hasMore && _hasMore());
    return _entries->GetNumberOfCells(list) + (hasMore ? 1 : 0);
}

float PageLoader::GetCellViewSize(ScrollList& list, int dataIndex) {
    return dataIndex < _entries->GetNumberOfCells(list) ? _entries->GetCellViewSize(list, dataIndex)
                                                        : list.HeightOf("more_row");
}

CellView& PageLoader::GetCellView(ScrollList& list, int dataIndex) {
    return dataIndex < _entries->GetNumberOfCells(list) ? _entries->GetCellView(list, dataIndex) : MoreCell(list);
}

CellView& PageLoader::MoreCell(ScrollList& list) {
    auto& row = list.TakeCell<IconTextButtonCell>("more_row");
    Child<Label>(*row.button, "text").SetTerm(_hasFailed ? "Modal/RETRY" : "LOAD_MORE");
    row.onButtonClick.Clear();
    row.onButtonClick.AddForever([this] { LoadMore(true); });
    if (!_hasFailed) // loads more entries in the next frame, because the list is being laid out now
        BehaviourExtensions::OnUpdate(*this, [this] { LoadMore(false); });
    return row;
}

} // namespace warren
