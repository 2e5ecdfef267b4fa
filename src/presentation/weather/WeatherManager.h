#pragma once

#include "engine/Component.h"
#include "engine/graphics/ParticleSystem.h"
#include "level/Theme.h"
#include "presentation/ViewComponent.h"

#include <optional>

namespace warren {

class LevelView;
class ZBCamera;

// Particles in the air of a level, such as leaves, embers or snow. They use the level's time, and follow the camera.
class WeatherManager final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& levelView, const ZBCamera& camera);

    // Starts a random effect for the theme. It begins at full strength.
    void DisplayWeatherForLevel(Theme theme);
    void RemoveCurrentWeatherSystem() { _currentWeatherSystem.reset(); }

    // Null if there is no weather.
    const ParticleSystem* CurrentWeatherSystem() const {
        return _currentWeatherSystem ? &*_currentWeatherSystem : nullptr;
    }

    void LateUpdate() override;
    void Draw(DrawList& list) override;

private:
    void CoverScreen();

    LevelView* _levelView = nullptr;
    const ZBCamera* _camera = nullptr;
    std::optional<ParticleSystem> _currentWeatherSystem;
};

} // namespace warren
