#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Duration.h"

namespace warren {

class Element;

// Shows how much of something is done. The child "fill" grows with the progress, and the optional child "runner" stands
// at its end.
class ProgressBar final : public Component {
public:
    static const Record<ProgressBar>& Settings();

    float Progress() const { return _progress.current; } // from 0 to 1, as currently displayed

    void SetProgress(float progress);
    // Animates from the progress that is currently displayed.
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
