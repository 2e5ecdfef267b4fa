#pragma once

#include "engine/Component.h"

#include <vector>

namespace warren {

class Picture;

// Shows how difficult a level is: one picture for each degree, of which only the current one is opaque. Uses the
// template "difficulty_display".
class DifficultyDisplay final : public Component {
public:
    void Configure(int difficulty) const; // 1 selects the first picture

    void OnCreate() override;

private:
    std::vector<Picture*> _difficultyImages;
};

} // namespace warren
