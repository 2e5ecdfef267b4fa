#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "presentation/ViewComponent.h"
#include "presentation/weather/Bug.h"

#include <vector>

namespace warren {

class AudioSystem;
class LevelView;

// The few bugs of a level, in themes that have a figure of one ("bug_forest"). Whoever walks over one squashes it.
class BugPopulation final : public Component, public LevelDrawable {
public:
    float bugsPerGround = 0.04f;

    // Before the first level is built; it may be silent.
    void Watch(LevelView& levelView, AudioSystem* audioSystem);

    const std::vector<Bug>& Bugs() const { return _bugs; }

    void LateUpdate() override;
    void OnDestroy() override { _setUps.End(); }
    void Draw(DrawList& list) override;

private:
    void Settle();
    bool IsTouched(Vector2 position);

    LevelView* _levelView = nullptr;
    Subscription _setUps;
    AudioSystem* _audioSystem = nullptr;
    std::vector<Bug> _bugs;
    std::vector<LevelEntity*> _touching;
};

} // namespace warren
