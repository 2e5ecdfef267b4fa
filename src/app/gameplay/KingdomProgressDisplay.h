#pragma once

#include "core/Easer.h"
#include "engine/Component.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Picture;
struct LevelPackProgress;

// A row of marks, one for each level of a pack. They show which levels are won, and which one is being played. The last
// mark is a gem.
class KingdomProgressDisplay final : public Component {
public:
    void Show(const LevelPackProgress& pack, std::string_view activeLevelId);
    // Marks the level as won, with an animation.
    void CelebrateLevel(const std::string& levelId);

    void Update() override;

private:
    std::vector<std::string> _levelIds;
    std::vector<Picture*> _progressImages;
    Picture* _celebrated = nullptr;
    FloatEaser _growth;
};

} // namespace warren
