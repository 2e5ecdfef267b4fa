/*
 * Simulates and draws one particle effect. Play copies the emitters' settings, so the setters
 * change only this instance, and it has to come first because it provides the random generator and
 * the progress of each emitter. Advance removes and moves the existing particles, then lets the
 * active emitters add new ones. Draw works out size, colour and rotation from each particle's age
 * and changes nothing.
 */
#include "engine/graphics/ParticleSystem.h"

#include "engine/Reproducible.h"
#include "engine/Scene.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// Share of speed and spin that is left after a bounce.
constexpr float BounceSpeed = 0.45f;

Vector2 Towards(float degrees) {
    const float angle = degrees * (std::numbers::pi_v<float> / 180);
    return {std::cos(angle), std::sin(angle)};
}

// Returns mix(from, to, share) for the keys before and after `time`. `share` is the progress between them, from 0 to 1.
template<class Key, class Mix> auto ValueAt(const std::vector<Key>& keys, float time, Mix mix) {
    // Needs at least one key, and keys in ascending order of time. With keys at 0, 0.5 and 1, a
    // time of 0.75 finds the key at 1, and the share is 0.25 / 0.5 = 0.5.
    const auto next = std::ranges::find_if(keys, [time](const Key& key) { return key.time > time; });
    // Outside the range of the keys, the value of the nearest one holds.
    if (next == keys.begin())
        return mix(keys.front(), keys.front(), 0.f);
    if (next == keys.end())
        return mix(keys.back(), keys.back(), 0.f);
    const Key& from = *(next - 1);
    // The divisor is above zero, because from.time <= time < next->time.
    return mix(from, *next, (time - from.time) / (next->time - from.time));
}

Color ColorAt(const ParticleEmitter& emitter, float time) {
    if (emitter.colors.empty())
        return White;
    return ValueAt(emitter.colors, time,
                   [](const auto& from, const auto& to, float share) { return Mix(from.color, to.color, share); });
}

float SizeAt(const ParticleEmitter& emitter, float time) {
    if (emitter.sizes.empty())
        return 1;
    return ValueAt(emitter.sizes, time,
                   [](const auto& from, const auto& to, float share) { return std::lerp(from.size, to.size, share); });
}

// StartIn gets the same `turn`, so radial particles of an ellipse or rim with a positive width fly
// straight away from the centre. An extent of 0.5 by 0.3 gives a flatness of 0.6.
Vector2 HeadingOf(const ParticleEmitter& emitter, float turn) {
    if (!emitter.isRadial)
        return Towards(std::lerp(emitter.direction.min, emitter.direction.max, turn));
    // A flat ellipse stands for a circle on the ground that is seen at an angle. So the flatter it is, the less the
    // particles move vertically.
    const float flatness = emitter.extent.x > 0 ? emitter.extent.y / emitter.extent.x : 1;
    const Vector2 way = Towards(turn * 360);
    return {way.x, way.y * flatness};
}

} // namespace

void ParticleSystem::Play(const ParticleTemplate& effect, Random& random) {
    _emitters = effect.emitters;
    // Runs parallel to _emitters: the same index belongs to the same emitter.
    _progress.assign(_emitters.size(), {});
    _maximum = static_cast<size_t>(effect.maximum);
    _particles.clear();
    // AddParticles stays within this maximum, so the vector doesn't have to grow during the
    // effect.
    _particles.reserve(_maximum);
    // Without this, a reused instance would measure a way from the place of its previous effect
    // and could leave a trail there.
    _lastPosition.reset();
    _random = &random;
    _nextNumber = 0;
    _simulationSpeed = 1;
    _color = White;
    _isStopped = false;
    isPaused = false;
}

bool ParticleSystem::IsEmitting(size_t emitter) const {
    const ParticleEmitter& source = _emitters[emitter];
    const Progress& progress = _progress[emitter];
    if (_isStopped)
        return false;
    // A burst that is still to come counts even during the delay, so IsAlive doesn't report the
    // effect as finished before it has begun. A looping emitter ends only when stopped.
    return source.isLooping || (source.burst > 0 && !progress.hasBurst) ||
           (source.rate > 0 && progress.elapsed < source.delay + source.duration);
}

bool ParticleSystem::IsAlive() const {
    if (!_particles.empty())
        return true;
    for (size_t i = 0; i < _emitters.size(); ++i) {
        if (IsEmitting(i))
            return true;
    }
    return false;
}

void ParticleSystem::Update() {
    const Vector3 place = Owner().Position();
    position = {place.x, place.y};
    Advance(GetScene().clock.delta);
}

void ParticleSystem::Advance(float seconds) {
    seconds *= _simulationSpeed;
    if (isPaused || seconds <= 0)
        return;
    // Removing expired particles before moving the others keeps every remaining lifetime above
    // zero, so the age in Draw stays below 1.
    std::erase_if(_particles, [seconds](const Particle& particle) { return particle.remainingLifetime <= seconds; });
    for (Particle& particle : _particles)
        Move(particle, seconds);
    // The first step after Play has no last position and yields a way of zero.
    const Vector2 way = position - _lastPosition.value_or(position);
    _lastPosition = position;
    for (size_t i = 0; i < _emitters.size(); ++i) {
        if (IsEmitting(i))
            Emit(i, seconds, std::hypot(way.x, way.y));
    }
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
    const ParticleEmitter& emitter = _emitters[particle.emitter];
    particle.remainingLifetime -= seconds;
    // The exponential makes the loss by drag independent of the frame rate: two half steps slow a
    // particle as much as a whole one. A drag of 2 leaves about 37% of the speed after half a
    // second.
    particle.velocity = (particle.velocity + emitter.force * seconds) * std::exp(-emitter.drag * seconds);
    particle.position = particle.position + particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
    // Only falling particles bounce. One that is below its floor but already rising is left alone,
    // or it would be turned back down.
    if (emitter.hasFloor && particle.position.y < particle.floor && particle.velocity.y < 0) {
        particle.position.y = particle.floor;
        particle.velocity = {particle.velocity.x * BounceSpeed, particle.velocity.y * -BounceSpeed};
        particle.spin *= BounceSpeed;
    }
}

void ParticleSystem::Emit(size_t emitter, float seconds, float way) {
    const ParticleEmitter& source = _emitters[emitter];
    Progress& progress = _progress[emitter];
    const float before = progress.elapsed;
    progress.elapsed += seconds;
    if (progress.elapsed < source.delay)
        return;
    // Marked as done even if the burst is 0. Particles that don't fit into the maximum are lost,
    // not made up for later.
    if (!progress.hasBurst) {
        progress.hasBurst = true;
        AddParticles(emitter, source.burst);
    }
    const float end = source.isLooping ? progress.elapsed : std::min(progress.elapsed, source.delay + source.duration);
    // Counts only the part of this step that lies within the emission time. With a delay of 0.5
    // and a rate of 20, a step from 0.4 to 0.6 seconds adds 0.1 * 20 = 2 particles.
    progress.remainder += source.rate * std::max(0.f, end - std::max(before, source.delay));
    constexpr float LongestWay = 0.5f; // in tiles per frame; a longer distance is a jump, which leaves no trail
    progress.remainder += way < LongestWay ? source.trail * way : 0;
    // The fraction is carried over, or low rates would never emit anything. At a rate of 20 and 60
    // frames per second, each frame adds a third of a particle.
    const float whole = std::floor(progress.remainder);
    progress.remainder -= whole;
    AddParticles(emitter, static_cast<int>(whole));
    // Goes back by the duration only, so the delay isn't repeated: with a delay of 0.5 and a
    // duration of 1, 1.6 becomes 0.6. The next burst follows in the next step. With a duration of
    // 0, there is just one burst.
    if (source.isLooping && source.duration > 0 && progress.elapsed >= source.delay + source.duration) {
        progress.elapsed -= source.duration;
        progress.hasBurst = false;
    }
}

void ParticleSystem::AddParticles(size_t emitter, int count) {
    // The inner minimum keeps the unsigned subtraction from wrapping around.
    const size_t room = _maximum - std::min(_maximum, _particles.size());
    for (size_t i = 0; i < std::min(room, static_cast<size_t>(count)); ++i) {
        // Spreads the particles of one frame evenly around the circle, since purely random angles leave gaps.
        const float turn = (static_cast<float>(i) + Chance()) / static_cast<float>(count);
        Particle& particle = _particles.emplace_back(MakeParticle(_emitters[emitter], turn));
        particle.emitter = static_cast<uint16_t>(emitter);
        particle.number = _nextNumber++;
    }
}

Particle ParticleSystem::MakeParticle(const ParticleEmitter& source, float turn) {
    const Vector2 start = StartIn(source.shape, turn);
    Particle particle;
    particle.position = source.offset + Vector2{start.x * source.extent.x, start.y * source.extent.y};
    particle.velocity = HeadingOf(source, turn) * Pick(source.speed);
    particle.floor = Pick(source.floor);
    // Local particles stay relative to the effect, and Draw adds the position. The others are
    // fixed in the world from here on, and so is their floor.
    if (!source.isLocal) {
        particle.position = particle.position + position;
        particle.floor += position.y;
    }
    // Draw divides by the lifetime, so it must not be zero.
    particle.lifetime = particle.remainingLifetime = std::max(Pick(source.lifetime), 0.001f);
    particle.size = Pick(source.size);
    particle.rotation = Pick(source.rotation);
    particle.spin = Pick(source.spin);
    // Sprites and tints need at least one entry each, which ReadEmitter ensures.
    particle.sprite = source.sprites[static_cast<size_t>(_random->Next(int32_t(source.sprites.size())))];
    particle.color = source.tints[static_cast<size_t>(_random->Next(int32_t(source.tints.size())))];
    return particle;
}

Vector2 ParticleSystem::StartIn(ParticleEmitter::Shape shape, float turn) {
    // A box ignores `turn`, so here the start says nothing about the direction of flight.
    if (shape == ParticleEmitter::Shape::Box)
        return {Chance() * 2 - 1, Chance() * 2 - 1};
    // The square root spreads the particles evenly over the area.
    return Towards(turn * 360) * (shape == ParticleEmitter::Shape::Rim ? 1 : std::sqrt(Chance()));
}

void ParticleSystem::Draw(DrawList& list, DrawOrder order, const Transform2D& place) const {
    // Going through the emitters on the outside puts the particles of later emitters in front,
    // whatever their age.
    for (size_t i = 0; i < _emitters.size(); ++i) {
        const ParticleEmitter& emitter = _emitters[i];
        for (const Particle& particle : _particles) {
            if (particle.emitter != i)
                continue;
            const float age = 1 - particle.remainingLifetime / particle.lifetime;
            const float size = particle.size * SizeAt(emitter, age);
            // Aligned particles follow their current velocity; their own rotation and spin have no
            // effect.
            const float rotation = emitter.isAligned ? std::atan2(particle.velocity.y, particle.velocity.x) * 180 /
                                                           std::numbers::pi_v<float>
                                                     : particle.rotation;
            list.Add(*particle.sprite,
                     place * Transform2D::Of(emitter.isLocal ? position + particle.position : particle.position,
                                             rotation, {size, size}),
                     order, particle.color * ColorAt(emitter, age) * _color,
                     emitter.isAdditive ? Blend::Additive : Blend::Normal);
        }
    }
}

void ParticleSystem::SetStartColor(Color color) {
    // Replaces all tints, so the random choice between them ends.
    for (ParticleEmitter& emitter : _emitters)
        emitter.tints.assign(1, color);
}

void ParticleSystem::SetStartLifetime(float min, float max) {
    for (ParticleEmitter& emitter : _emitters)
        emitter.lifetime = {min, max};
}

void ParticleSystem::SetStartSpeed(float speed) {
    for (ParticleEmitter& emitter : _emitters)
        emitter.speed = {speed, speed};
}

void ParticleSystem::Turn(float degrees) {
    for (ParticleEmitter& emitter : _emitters)
        emitter.direction = {emitter.direction.min + degrees, emitter.direction.max + degrees};
}

void ParticleSystem::SetForceOverLifetime(float x, float y) {
    // Move reads the force from the emitter, so this also affects particles already in flight.
    for (ParticleEmitter& emitter : _emitters)
        emitter.force = {x, y};
}

void ParticleSystem::SetEmissionRateOverTime(int rate) {
    for (ParticleEmitter& emitter : _emitters)
        emitter.rate = static_cast<float>(rate);
}

void ParticleSystem::SetShapeSize(Vector2 size) {
    // The extent is half the size.
    for (ParticleEmitter& emitter : _emitters)
        emitter.extent = size * 0.5f;
}

float ParticleSystem::Chance() {
    // Of a 32-bit number, 24 bits remain, which a float holds exactly. So the result can't be
    // rounded up to 1.
    return static_cast<float>(_random->Next() >> 8) * 0x1p-24f;
}

float ParticleSystem::Pick(ParticleRange range) {
    return std::lerp(range.min, range.max, Chance());
}

} // namespace warren
