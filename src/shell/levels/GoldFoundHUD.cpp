#include "shell/levels/GoldFoundHUD.h"

#include "core/EaseFunction.h"
#include "engine/graphics/NineSlice.h"
#include "engine/graphics/SpriteCache.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// Lengths are in canvas units.
constexpr float Size = 54; // size of a tile's sprite; a coin fills two thirds of it
constexpr float Spacing = 38;
constexpr float Left = 33;
constexpr float Top = 32;
// On an upright screen, the buttons and the progress of the level pack are above the row.
constexpr float TopUpright = 113;

constexpr float HeldSeconds = 0.42f; // how long the rabbit holds up a coin before the coin flies to the row
constexpr float FlightSeconds = 0.55f;
constexpr float SizeInFlight = 1.5f;
constexpr float LandingSeconds = 0.3f;

constexpr float CoinsOnTray = 3; // the sprite of the tray has space for so many coins

constexpr DrawOrder Below{0, -1};
constexpr DrawOrder Behind{0, 0};
constexpr DrawOrder InFront{0, 1};

// Moves a coin up first and then sideways, so that it never leaves the screen.
Transform2D InFlight(Vector2 from, Vector2 to, float finalSize, float progress) {
    const float eased = progress * progress * (3 - 2 * progress);
    const float rest = 1 - eased;
    const Vector2 place = {from.x + (to.x - from.x) * eased * eased, to.y + (from.y - to.y) * rest * rest};
    const float size = finalSize * (SizeInFlight + (1 - SizeInFlight) * eased);
    const float turn = std::cos(4 * std::numbers::pi_v<float> * progress);
    return Transform2D::Of(place, 0, {size * std::abs(turn), size});
}

} // namespace

GoldFoundHUD::GoldFoundHUD(const SpriteCache& sprites)
    : _coin(sprites.Find("rigs/gold", "coin")), _slot(sprites.Find("rigs/gold", "slot")),
      _tray(sprites.Find("rigs/gold", "tray")) {}

float GoldFoundHUD::TopIn(Rect room) const {
    return room.width < room.height
               ? std::lerp(TopUpright, Top, Easing::ApplyEaseToProgress(_risen, EaseFunction::QuadraticInOut))
               : Top;
}

void GoldFoundHUD::Reset(size_t count, size_t foundCount) {
    _count = count;
    _rises = false;
    _risen = 0;
    _filled.assign(foundCount, {.from = {}, .seconds = FlightSeconds + LandingSeconds});
}

void GoldFoundHUD::Fill() {
    _filled.push_back({.from = {}, .seconds = -HeldSeconds});
}

void GoldFoundHUD::HoldAt(Vector2 place) {
    for (Coin& coin : _filled) {
        if (coin.seconds < 0)
            coin.from = place;
    }
}

void GoldFoundHUD::LetGo() {
    for (Coin& coin : _filled)
        coin.seconds = std::max(coin.seconds, 0.f);
}

void GoldFoundHUD::Advance(float seconds) {
    constexpr float SecondsToRise = 0.4f;
    if (_rises)
        _risen = std::min(_risen + seconds / SecondsToRise, 1.f);
    for (Coin& coin : _filled)
        coin.seconds += seconds;
}

void GoldFoundHUD::Draw(DrawList& list, Rect room, float unit) const {
    if (!_coin || !_slot || !_tray || _count == 0)
        return;
    const float coinSize = Size * unit;
    const auto placeOf = [&](float index) {
        return Vector2{room.x + unit * (Left + Spacing * index), room.YMax() - unit * TopIn(room)};
    };
    const auto count = static_cast<float>(_count);
    const Vector2 tray = {_tray->bounds.width + (count - CoinsOnTray) * Spacing / Size, _tray->bounds.height};
    AddNineSlice(list, *_tray, tray.y / 2, {-tray.x / 2, -tray.y / 2, tray.x, tray.y},
                 Transform2D::Of(placeOf((count - 1) / 2), 0, {coinSize, coinSize}), Below);
    for (size_t i = 0; i < _count; ++i) {
        const Vector2 place = placeOf(static_cast<float>(i));
        const float flown = i < _filled.size() ? _filled[i].seconds / FlightSeconds : 0;
        if (flown < 1)
            list.Add(*_slot, Transform2D::Of(place, 0, {coinSize, coinSize}), Behind);
        if (i >= _filled.size() || flown < 0)
            continue;
        if (flown < 1) {
            list.Add(*_coin, InFlight(_filled[i].from, place, coinSize, flown), InFront);
            continue;
        }
        const float landed = std::min((_filled[i].seconds - FlightSeconds) / LandingSeconds, 1.f);
        const float size = coinSize * (1 + 0.5f * std::sin(std::numbers::pi_v<float> * landed) * (1 - landed));
        list.Add(*_coin, Transform2D::Of(place, 0, {size, size}), InFront);
    }
}

} // namespace warren
