#pragma once

#include "engine/Component.h"

#include <string>

namespace warren {

// A figure that moves for as long as something is busy. Stands beside its RigPicture.
class SkeletonActivityIndicator final : public Component {
public:
    std::string animationName;

    static const Record<SkeletonActivityIndicator>& Settings();

    void StartActivity();
    void StopActivity();
};

} // namespace warren
