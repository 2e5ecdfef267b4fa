#include "app/gameplay/KingdomProgressDisplay.h"

#include "backend/kingdom/KingdomContext.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ParticlePicture.h"
#include "ui/Picture.h"

#include <algorithm>

namespace warren {

void KingdomProgressDisplay::OnStart() {
    const KingdomContext& context = KingdomContext::Instance();
    const LevelPackIndex* pack =
        context.levelPackProgress ? context.levelPackIndexById.Find(context.levelPackProgress->id) : nullptr;
    if (!pack)
        return;
    _levelIds = pack->levels;
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (size_t i = 0; i < _levelIds.size(); ++i) {
        const bool isActive = context.levelProgress && context.levelProgress->id == _levelIds[i];
        Picture& image = canvas.Make<Picture>("pack_progress_mark", &Owner());
        image.SetSprite(AssetName(i, isActive));
        _progressImages.push_back(&image);
    }
}

std::string KingdomProgressDisplay::AssetName(size_t index, bool isActive) const {
    const std::string name = index + 1 == _levelIds.size() ? "ui/progress/gem" : "ui/progress/level";
    if (isActive)
        return name + "_active";
    const KingdomContext& context = KingdomContext::Instance();
    const auto progress = context.GetLevelProgress(context.levelPackProgress, _levelIds[index]);
    return ProgressStateExtensions::IsComplete(progress->progressState) ? name + "_complete" : name;
}

void KingdomProgressDisplay::CelebrateLevel(const std::string& levelId) {
    constexpr float Seconds = 0.6f;
    constexpr float Growth = 1.1f;
    const auto place = std::ranges::find(_levelIds, levelId);
    if (place == _levelIds.end() || _progressImages.empty())
        return;
    const auto index = static_cast<size_t>(place - _levelIds.begin());
    _celebrated = _progressImages[index];
    _celebrated->SetSprite(AssetName(index, false));
    Child<ParticlePicture>(*_celebrated, "sparks").Play();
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
