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

// The game's main menu, which slides in from the left. It has a navigation bar, and one page below that. The scene
// opens the menu, and closes it when the player wishes. The player can also drag the menu out of sight.
class PulloutMenu final : public Component, public InputListener {
public:
    static constexpr float DragToDismissThreshold = 50;

    Event<PulloutPageContent&> onPageContentLoaded; // raised one frame after the content was created
    Event<> onTouchDismiss;

    // Creates the content of a page in the given object, from the page's template and with its class. If empty, a page
    // shows only what its template contains.
    std::function<PulloutPageContent&(const PulloutPageData&, SceneObject& area)> makePageContent;

    // Returns the page to show instead of one that the player may not see now. May be empty.
    std::function<const PulloutPageData*(const PulloutPageData&)> replacementPageData;
    const PulloutPageData* initialPageData = nullptr;
    const PulloutPageData* overrideInitialPageData = nullptr; // replaces `initialPageData` the next time the menu opens
    Ref<ModalDisplayer> modalDisplayer;                       // displays modals in front of the menu
    Ref<SceneObject> companion;                               // moves along when the player drags the menu

    PulloutNavBar& NavBar() const { return *_navBar; }
    PulloutPage& Page() const { return *_pulloutPage; }
    const PulloutPageData* CurrentPageData() const { return _currentPageData; }

    // Opens a page, and returns its content, which can be configured now. Returns null if there is no page to open.
    PulloutPageContent* LoadPageData(const PulloutPageData* pageData);

    // Slides back from the position to which the player has dragged the menu.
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
    FloatEaser _offset{0, 0, 0, EaseFunction::Linear}; // how far the menu has been dragged to the left
};

} // namespace warren
