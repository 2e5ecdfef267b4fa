#pragma once

#include "engine/Color.h"
#include "engine/Result.h"
#include "engine/Vector.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class SpriteCache;
struct Sprite;

struct ParticleRange {
    float min = 0;
    float max = 0;
};

// Settings for particles of one kind. An effect has several emitters, drawn one over the other.
struct ParticleEmitter {
    enum class Shape { Ellipse, Rim, Box };

    struct ColorKey {
        float time = 0; // as a share of the particle's lifetime, from 0 to 1
        Color color;
    };
    struct SizeKey {
        float time = 0;
        float size = 1;
    };

    std::vector<const Sprite*> sprites; // each particle gets a random sprite and a random tint
    std::vector<Color> tints;

    float delay = 0;
    float duration = 0; // how long particles are emitted at `rate`, in seconds
    int burst = 0;      // number of particles emitted together, right after the delay
    float rate = 0;     // particles per second
    float trail = 0;    // particles emitted per tile that the effect moves
    bool isLooping = false;

    Shape shape = Shape::Ellipse;
    Vector2 extent; // half the width and height of the area in which particles start
    Vector2 offset;

    ParticleRange lifetime{1, 1};
    ParticleRange speed;
    bool isRadial = true; // particles move away from the centre instead of in `direction`
    ParticleRange direction;
    ParticleRange size{1, 1};
    ParticleRange rotation;
    ParticleRange spin; // in degrees per second
    Vector2 force;
    float drag = 0;

    // Particles bounce off the floor. Its height, relative to the effect, is random within this range.
    bool hasFloor = false;
    ParticleRange floor;

    std::vector<ColorKey> colors;
    std::vector<SizeKey> sizes;
    bool isAdditive = false;
    bool isLocal = false;   // particles move along with the effect
    bool isAligned = false; // rotates the sprite to the direction of flight
};

struct ParticleTemplate {
    std::string name;
    int maximum = 256;
    std::vector<ParticleEmitter> emitters; // drawn in this order, the last one in front
};

// The particle effects, one JSON file each in the content folder "particles". Lengths are in tiles, y grows upwards,
// times are in seconds, angles in degrees, counter-clockwise from the east. A range is one number or two.
//
//     {"maximum": 64, "emitters": [
//         {"sprites": ["smoke"], "tints": ["#ffffff"], "delay": 0, "duration": 1, "burst": 8, "rate": 20, "trail": 5,
//          "loop": true,
//          "ellipse": [0.5, 0.3],              half the width and height; "rim" uses only the edge, "box" a rectangle
//          "offset": [0, 0.2], "life": [0.4, 0.8], "speed": [1, 2],
//          "direction": [80, 100],             without it, particles move away from the centre
//          "size": 1, "rotation": [0, 360], "spin": [-90, 90], "force": [0, -4], "drag": 2, "floor": [-0.4, 0],
//          "colors": [[0, "#ffffff"], [1, "#ffffff00"]], "sizes": [[0, 0.5], [1, 1]],
//          "additive": true, "local": true, "aligned": true}]}
class ParticleTemplates {
public:
    static Result<ParticleTemplates> Load(const SpriteCache& sprites);

    // Adds an effect that isn't part of the content. Does nothing if there already is an effect of this name.
    [[nodiscard]] std::optional<Failure> Add(const std::string& name, std::string_view json,
                                             const SpriteCache& sprites);

    // Null if there is none. The pointer stays valid.
    const ParticleTemplate* Find(std::string_view name) const;

private:
    std::map<std::string, ParticleTemplate, std::less<>> _templates;
};

} // namespace warren
