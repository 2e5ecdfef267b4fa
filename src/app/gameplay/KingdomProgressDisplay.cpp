/*
 * Builds a row of marks for a pack and later makes the mark of a won level swell and settle.
 * Show() fills _levelIds and _progressImages in step, so a level's position in one is the position
 * of its mark in the other. CelebrateLevel() relies on this, and Show() appends marks, so call it
 * only once.
 */
#include "app/gameplay/KingdomProgressDisplay.h"

#include "backend/kingdom/KingdomContext.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ParticlePicture.h"
#include "ui/Picture.h"

#include <algorithm>

namespace warren {

namespace {

// The last level, being played and won, gives "ui/progress/gem_active_complete".
std::string AssetName(bool isLast, bool isActive, bool isWon) {
    return std::string(isLast ? "ui/progress/gem" : "ui/progress/level") + (isActive ? "_active" : "") +
           (isWon ? "_complete" : "");
}

} // namespace

void KingdomProgressDisplay::Show(const LevelPackProgress& pack, std::string_view activeLevelId) {
    const LevelPackIndex* index = KingdomContext::Instance().levelPackIndexById.Find(pack.id);
    if (!index)
        return;
    _levelIds = index->levels;
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (const std::string& levelId : _levelIds) {
        const LevelProgress* level = pack.levelProgressById.Find(levelId);
        // A level without a progress record counts as not won.
        const bool isWon = level && ProgressStateExtensions::IsComplete(level->progressState);
        Picture& image = canvas.Make<Picture>("pack_progress_mark", &Owner());
        image.SetSprite(AssetName(levelId == _levelIds.back(), levelId == activeLevelId, isWon));
        _progressImages.push_back(&image);
    }
}

void KingdomProgressDisplay::CelebrateLevel(const std::string& levelId) {
    constexpr float Seconds = 0.6f;
    constexpr float Growth = 1.1f;
    const auto place = std::ranges::find(_levelIds, levelId);
    // Also covers a pack that Show() didn't find, since the list of levels is then empty.
    if (place == _levelIds.end())
        return;
    _celebrated = _progressImages[static_cast<size_t>(place - _levelIds.begin())];
    _celebrated->SetSprite(AssetName(levelId == _levelIds.back(), true, true));
    Child<ParticlePicture>(*_celebrated, "sparks").Play();
    // The growth is added to 1 in Update(), so the mark jumps to 2.1 times its size and shrinks
    // back to 1 within 0.6 seconds.
    _growth = FloatEaser(Growth, 0, Seconds, EaseFunction::QuadraticOut);
}

void KingdomProgressDisplay::Update() {
    if (!_celebrated)
        return;
    _growth.Update(GetScene().clock.unscaledDelta);
    const float size = 1 + _growth.current;
    _celebrated->Owner().scale = {size, size, 1};
}

} // namespace warren
