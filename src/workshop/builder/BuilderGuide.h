#pragma once

#include "engine/SceneObject.h"

#include <string>
#include <string_view>

namespace warren {

class BuilderTutorial;
class ZBPBuilderScene;

// Shows a line of text over the level: what to do next, or what the player can do with the held object.
class BuilderGuide {
public:
    explicit BuilderGuide(ZBPBuilderScene& scene) : _scene(scene) {}

    void TeachNewcomer(); // starts the tutorial if the player has never built
    void ToggleHelp();

    // Chooses the message to show.
    void UpdateMessagePanel();
    // Call once a frame.
    void Update();

private:
    void Teach();
    struct Tip {
        std::string_view term;
        std::string thing = {}; // kind whose name is shown if there is no term

        friend bool operator==(const Tip&, const Tip&) = default;
    };

    Tip FindTip() const;
    std::string FindMissing() const; // a kind that the level still needs; empty if the level is complete

    ZBPBuilderScene& _scene;
    Ref<BuilderTutorial> _tutorial; // null when the tutorial is over
    Tip _tip;                       // empty when there is none
    bool _wasMoving = false;
    bool _isNewcomer = false;
};

} // namespace warren
