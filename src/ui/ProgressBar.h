#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Duration.h"

namespace warren {

class Element;

// How much of something is done. Its child "fill" grows with it, and "runner", if there is one, stands at its end.
class ProgressBar final : public Component {
public:
    static const Record<ProgressBar>& Settings();

    float Progress() const { return _progress.current; } // from 0 to 1, as it is seen

    void SetProgress(float progress);
    // From where it is now.
    void SetProgressAnimated(float progress, RealSeconds duration);

    void OnCreate() override;
    void Update() override;

private:
    void Show() const;

    float _firstProgress = 0;
    FloatEaser _progress;
    Element* _fill = nullptr;
    Element* _runner = nullptr;
};

} // namespace warren
