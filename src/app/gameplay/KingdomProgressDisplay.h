#pragma once

#include "core/Easer.h"
#include "engine/Component.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

class Picture;

// A row of marks, one for each level of the pack that is played: which are won, and which one this is. The last is a
// gem.
class KingdomProgressDisplay final : public Component {
public:
    // The current level has been won.
    void CelebrateLevel(const std::string& levelId);

    void OnStart() override;
    void Update() override;

private:
    std::string AssetName(size_t index, bool isActive) const;

    std::vector<std::string> _levelIds;
    std::vector<Picture*> _progressImages;
    Picture* _celebrated = nullptr;
    FloatEaser _growth;
};

} // namespace warren
