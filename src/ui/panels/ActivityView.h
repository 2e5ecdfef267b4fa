#pragma once

#include "engine/Component.h"
#include "engine/Duration.h"

#include <chrono>
#include <string_view>
#include <vector>

namespace warren {

class Canvas;

// Covers something that is busy, and blocks touches and keys.
//
//     {
//         const ActivityView::Guard busy = ActivityView::Display(page);
//         response = co_await Send(request);
//     } // ends here, even after an exception or return
//
// Several guards may cover the same object, until the last one ends. A forgotten guard ends by itself after a time
// limit.
class ActivityView final : public Component {
public:
    static constexpr std::string_view DefaultName = "ActivityView";
    static constexpr RealSeconds Longest = 180; // longer than any request takes

    class [[nodiscard]] Guard {
    public:
        Guard() = default;
        Guard(Guard&& other) noexcept;
        Guard& operator=(Guard&& other) noexcept;
        ~Guard() { End(); }
        void End();

    private:
        friend class ActivityView;
        Guard(ActivityView& view, unsigned id) : _view(&view), _id(id) {}

        Ref<ActivityView> _view;
        unsigned _id = 0;
    };

    static Guard Display(SceneObject& covered, RealSeconds longest = Longest);
    // Covers the whole canvas. Afterwards, restores the selection and the active key layer.
    static Guard DisplayOverAll(Canvas& canvas, RealSeconds longest = Longest);

    // Whether the component's object or one of its ancestors is busy.
    static bool IsCovered(const Component& component);

    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override { FreeInputs(); }

private:
    // Time limits use the system's clock, because the game's clock may pause.
    using Clock = std::chrono::steady_clock;
    struct Hold {
        unsigned id;
        Clock::time_point end;
    };

    static ActivityView* Find(const SceneObject& covered);
    Guard Add(RealSeconds longest);
    void TakeInputs();
    void FreeInputs();

    std::vector<Hold> _holds;
    unsigned _lastId = 0;
    float _alpha = 0;
    float _age = 0;
    bool _hasInputs = false;
    Ref<SceneObject> _selectedBefore;
};

} // namespace warren
