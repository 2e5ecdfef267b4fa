#include "core/VectorExtensions.h"

namespace warren::VectorExtensions {

namespace {

std::string Component(float value) {
    return FloatExtensions::ToString(FloatExtensions::Round(value, 4));
}

} // namespace

Vector2 Rotate(Vector2 v, float degrees) {
    constexpr float RadiansPerDegree = 0.017453292f;
    const float angle = degrees * RadiansPerDegree;
    const auto sine = static_cast<float>(StableMath::Sin(angle));
    const auto cosine = static_cast<float>(StableMath::Cos(angle));
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

std::string Description(Vector2 v) {
    return "{" + Component(v.x) + ", " + Component(v.y) + "}";
}

std::string Description(Vector3 v) {
    return "{" + Component(v.x) + ", " + Component(v.y) + ", " + Component(v.z) + "}";
}

} // namespace warren::VectorExtensions
