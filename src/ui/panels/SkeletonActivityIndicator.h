#pragma once

#include "engine/Component.h"

#include <string>

namespace warren {

// An animated character that is shown while something is busy. Belongs on the object of its RigPicture.
class SkeletonActivityIndicator final : public Component {
public:
    std::string animationName;

    static const Record<SkeletonActivityIndicator>& Settings();

    void StartActivity();
    void StopActivity();
};

} // namespace warren
