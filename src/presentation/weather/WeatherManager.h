#pragma once

#include "engine/Component.h"
#include "engine/graphics/ParticleSystem.h"
#include "level/Theme.h"
#include "presentation/ViewComponent.h"

#include <optional>

namespace warren {

class LevelView;
class ZBCamera;

// What drifts through the air of a level: leaves, embers, snow. It keeps the level's time and follows the camera.
class WeatherManager final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& levelView, const ZBCamera& camera);

    // One of those that belong to the theme, chosen anew each time; it is in full swing already.
    void DisplayWeatherForLevel(Theme theme);
    void RemoveCurrentWeatherSystem() { _currentWeatherSystem.reset(); }

    // Null when there is no weather.
    const ParticleSystem* CurrentWeatherSystem() const {
        return _currentWeatherSystem ? &*_currentWeatherSystem : nullptr;
    }

    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    void Cover();

    LevelView* _levelView = nullptr;
    const ZBCamera* _camera = nullptr;
    std::optional<ParticleSystem> _currentWeatherSystem;
};

} // namespace warren
