#pragma once

#include "engine/SceneObject.h"

#include <string>
#include <string_view>

namespace warren {

class BuilderTutorial;
class ZBPBuilderScene;

// Tells the player what comes next, in a line over the level: also what he can do with what is in his hand.
class BuilderGuide {
public:
    explicit BuilderGuide(ZBPBuilderScene& scene) : _scene(scene) {}

    void TeachNewcomer(); // who has never built
    void ToggleHelp();

    // The standing line over the level.
    void UpdateMessagePanel();
    // Once a frame.
    void Update();

private:
    void Teach();
    struct Tip {
        std::string_view term;
        std::string thing = {}; // which is named, if there is no term

        friend bool operator==(const Tip&, const Tip&) = default;
    };

    Tip FindTip() const;
    std::string FindMissing() const; // without which nobody can play here; empty when there is all

    ZBPBuilderScene& _scene;
    Ref<BuilderTutorial> _tutorial; // until he knows
    Tip _tip;                       // empty when there is none
    bool _wasMoving = false;
    bool _isNewcomer = false;
};

} // namespace warren
