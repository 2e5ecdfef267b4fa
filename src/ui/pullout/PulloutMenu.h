#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"
#include "ui/panels/ActivityView.h"

#include <functional>

namespace warren {

class ModalDisplayer;
class PulloutNavBar;
class PulloutPage;
class PulloutPageContent;
struct PulloutPageData;

// The game's main menu, which slides in from the left: a nav bar, and below it one page. Who shows it slides it in and
// out, and listens for the player's wish to close it. A finger may pull it back out of sight.
class PulloutMenu final : public Component, public InputListener {
public:
    static constexpr float DragToDismissThreshold = 50;

    Event<PulloutPageContent&> onPageContentLoaded; // one frame after it was made
    Event<> onTouchDismiss;

    // Makes the content of a page in the given object, from its template and with its class. Without it a page only
    // shows what its template has.
    std::function<PulloutPageContent&(const PulloutPageData&, SceneObject& area)> makePageContent;

    // Shown instead of a page that may not be seen now. May be empty.
    std::function<const PulloutPageData*(const PulloutPageData&)> replacementPageData;
    const PulloutPageData* initialPageData = nullptr;
    const PulloutPageData* overrideInitialPageData = nullptr; // once, for the next opening
    Ref<ModalDisplayer> modalDisplayer;                       // the menu's own
    Ref<SceneObject> companion;                               // is pulled along with it

    PulloutNavBar& NavBar() const { return *_navBar; }
    PulloutPage& Page() const { return *_pulloutPage; }
    const PulloutPageData* CurrentPageData() const { return _currentPageData; }

    // Returns what is shown then, ready to be configured; null for no page.
    PulloutPageContent* LoadPageData(const PulloutPageData* pageData);

    // From wherever a finger has pulled it.
    void SnapBack();

    void SetIsLoading(bool isLoading, bool isAnimated);
    bool IsLoading() const { return _isLoading; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    bool Wants(Gesture gesture) const override { return gesture == Gesture::Drag; }
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

private:
    void KeepSelection() const;
    void MoveTo(float x);
    void ShowOffset() const;

    PulloutNavBar* _navBar = nullptr;
    PulloutPage* _pulloutPage = nullptr;
    const PulloutPageData* _currentPageData = nullptr;
    bool _isLoading = false;
    ActivityView::Guard _busy;
    bool _isDragged = false;
    FloatEaser _offset{0, 0, 0, EaseFunction::Linear}; // how far it is pulled to the left
};

} // namespace warren
