/*
 * Collects the pictures once on creation, then makes the one at the given degree opaque and the
 * others faint; 0 or a degree beyond the last picture leaves them all faint.
 */
#include "ui/DifficultyDisplay.h"

#include "engine/SceneObject.h"
#include "ui/Picture.h"

namespace warren {

void DifficultyDisplay::OnCreate() {
    _difficultyImages = Owner().GetComponentsInChildren<Picture>();
}

void DifficultyDisplay::Configure(int difficulty) const {
    constexpr Color Faint = {1, 1, 1, 0.3f};
    for (size_t i = 0; i < _difficultyImages.size(); ++i)
        _difficultyImages[i]->SetColor(static_cast<int>(i) == difficulty - 1 ? White : Faint);
}

} // namespace warren
