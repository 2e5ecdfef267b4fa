#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "presentation/ViewComponent.h"
#include "presentation/weather/Bug.h"

#include <vector>

namespace warren {

class AudioSystem;
class LevelView;

// The bugs in a level, if the theme has a rig for them, such as "bug_forest". Entities that walk over a bug squash it.
class BugPopulation final : public Component, public LevelDrawable {
public:
    float bugsPerGround = 0.04f;

    // Call this before the first level is built. `audioSystem` may be null.
    void Watch(LevelView& levelView, AudioSystem* audioSystem);

    const std::vector<Bug>& Bugs() const { return _bugs; }

    void LateUpdate() override;
    void OnDestroy() override { _setUps.End(); }
    void Draw(DrawList& list) override;

private:
    void Populate();
    bool IsTouched(Vector2 position);

    LevelView* _levelView = nullptr;
    Subscription _setUps;
    AudioSystem* _audioSystem = nullptr;
    std::vector<Bug> _bugs;
    std::vector<LevelEntity*> _touching;
};

} // namespace warren
