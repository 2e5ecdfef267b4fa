#pragma once

#include "engine/Component.h"
#include "engine/Duration.h"

#include <chrono>
#include <string_view>
#include <vector>

namespace warren {

class Canvas;

// Lies over something that is busy, and keeps touches and keys from it.
//
//     {
//         const ActivityView::Guard busy = ActivityView::Display(page);
//         answer = co_await Send(request);
//     } // gone, whatever way led out
//
// Several may cover the same thing; it is free again when the last of them has gone. One that is forgotten goes by
// itself.
class ActivityView final : public Component {
public:
    static constexpr std::string_view DefaultName = "ActivityView";
    static constexpr RealSeconds Longest = 180; // nobody waits that long for an answer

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
    // Over everything. The selection and the layer of keys are as before when it has gone.
    static Guard DisplayOverAll(Canvas& canvas, RealSeconds longest = Longest);

    // Whether it, or something it is part of, is busy.
    static bool IsCovered(const Component& component);

    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override { FreeInputs(); }

private:
    // Requests are limited by the clock on the wall, whatever time the game thinks has passed.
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
