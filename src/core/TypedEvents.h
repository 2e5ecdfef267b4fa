#pragma once

#include "core/Direction.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Vector.h"

#include <cstdint>
#include <string_view>

namespace warren {

class ParticleSystem;
class SceneObject;

using BoolEvent = Event<bool>;
using IntEvent = Event<int32_t>;
using FloatEvent = Event<float>;
using StringEvent = Event<std::string_view>;
using StringEvent2 = Event<std::string_view, std::string_view>;
using DirectionEvent = Event<Direction>;
using Vector3Event = Event<Vector3>;
using RectEvent = Event<const Rect&>;
using SceneObjectEvent = Event<SceneObject*>;
using ParticleSystemEvent = Event<ParticleSystem*>;

} // namespace warren
