#include "presentation/weather/WeatherManager.h"

#include "core/ListExtensions.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/camera/ZBCamera.h"

#include <cmath>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

namespace {

struct ThemeTemplate {
    Theme theme;
    std::string_view name;
};

constexpr ThemeTemplate WeatherParticleTemplates[] = {
    {Theme::Forest, "LeavesWeatherParticles"}, {Theme::Forest, "PollenWeatherParticles"},
    {Theme::Hell, "EmbersWeatherParticles"},   {Theme::Hell, "AshWeatherParticles"},
    {Theme::Snow, "SnowfallWeatherParticles"}, {Theme::Snow, "FlurryWeatherParticles"},
};

} // namespace

void WeatherManager::Watch(LevelView& levelView, const ZBCamera& camera) {
    _levelView = &levelView;
    _camera = &camera;
}

void WeatherManager::DisplayWeatherForLevel(Theme theme) {
    RemoveCurrentWeatherSystem();
    std::vector<const ParticleTemplate*> choices;
    for (const ThemeTemplate& each : WeatherParticleTemplates) {
        const ParticleTemplate* effect = _levelView->GetMedia().Particles().Find(each.name);
        if (each.theme == theme && effect)
            choices.push_back(effect);
    }
    if (choices.empty())
        return;
    _currentWeatherSystem.emplace();
    _currentWeatherSystem->Play(*ListExtensions::RandomObject(choices), SharedRandom::Generator());
    CoverScreen();
    constexpr float Step = 0.2f;
    constexpr int StepsUntilFull = 40;
    for (int i = 0; i < StepsUntilFull; ++i)
        _currentWeatherSystem->Advance(Step);
}

// Makes the particles cover as much as the camera shows when it is zoomed out. If the camera jumps to another
// place, moves them along.
void WeatherManager::CoverScreen() {
    constexpr float ShareOfScreen = 1.5f;
    constexpr float FarthestGlide = 3; // in tiles per frame; if the camera moves farther, it has jumped
    const View view = _camera->GetView();
    const Vector2 way = view.center - std::exchange(_currentWeatherSystem->position, view.center);
    if (std::hypot(way.x, way.y) > FarthestGlide) {
        for (Particle& particle : _currentWeatherSystem->Particles())
            particle.position = particle.position + way;
    }
    const float height = _camera->tilesHeight * ShareOfScreen;
    _currentWeatherSystem->SetShapeSize({height * view.aspect, height});
}

void WeatherManager::LateUpdate() {
    if (!_currentWeatherSystem)
        return;
    CoverScreen();
    _currentWeatherSystem->Advance(_levelView->FrameSeconds());
}

void WeatherManager::Draw(DrawList& list) {
    if (_currentWeatherSystem)
        _currentWeatherSystem->Draw(list, OrderIn(SortingLayer::Weather, 0));
}

} // namespace warren
