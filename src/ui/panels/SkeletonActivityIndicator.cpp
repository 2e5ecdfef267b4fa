/*
 * Starts and stops the animation named in the settings; the object must have a RigPicture, because
 * both methods use it without checking for null.
 */
#include "ui/panels/SkeletonActivityIndicator.h"

#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "ui/RigPicture.h"

namespace warren {

const Record<SkeletonActivityIndicator>& SkeletonActivityIndicator::Settings() {
    static const Record<SkeletonActivityIndicator> Fields = {
        Component::Settings(),
        {"animationName", &SkeletonActivityIndicator::animationName},
    };
    return Fields;
}

void SkeletonActivityIndicator::StartActivity() {
    GetComponent<RigPicture>()->Play(animationName);
}

void SkeletonActivityIndicator::StopActivity() {
    GetComponent<RigPicture>()->Stop();
}

} // namespace warren
