#pragma once

#include "engine/SceneObject.h"

#include <string>
#include <string_view>

namespace warren {

class BuilderTutorial;
class ZBPBuilderScene;

// Tells the player what comes next: in a line over the level, which also says what he can do with what is in his hand,
// and with a hop of what he needs when he has done nothing for a while.
class BuilderGuide {
public:
    explicit BuilderGuide(ZBPBuilderScene& scene) : _scene(scene) {}

    void TeachNewcomer(); // who has never built
    void ToggleHelp();

    // The standing line over the level.
    void UpdateNextStep();
    // Once a frame.
    void Update(float seconds);

private:
    void Teach();
    struct Tip {
        std::string_view term;
        std::string thing = {}; // which is explained, if there is no term

        friend bool operator==(const Tip&, const Tip&) = default;
    };

    Tip FindTip() const;
    void ShowThing(std::string_view entityName) const;
    std::string FindMissing() const; // without which nobody can play here; empty when there is all
    void PointToNextStep(float seconds);

    ZBPBuilderScene& _scene;
    Ref<BuilderTutorial> _tutorial; // until he knows
    Tip _tip;                       // empty when there is none
    float _secondsIdle = 0;
    bool _wasMoving = false;
    bool _isNewcomer = false;
};

} // namespace warren
