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

// A source of particles that are alike. An effect is made of several, drawn one over the other.
struct ParticleEmitter {
    enum class Shape { Ellipse, Rim, Box };

    struct ColorKey {
        float time = 0; // a share of the lifetime
        Color color;
    };
    struct SizeKey {
        float time = 0;
        float size = 1;
    };

    std::vector<const Sprite*> sprites; // each particle takes one of them, and one of the tints
    std::vector<Color> tints;

    float delay = 0;
    float duration = 0; // how long `rate` lasts
    int burst = 0;      // all at once, after the delay
    float rate = 0;     // a second
    float trail = 0;    // a tile that the effect moves
    bool isLooping = false;

    Shape shape = Shape::Ellipse;
    Vector2 extent; // half the width and height
    Vector2 offset;

    ParticleRange lifetime{1, 1};
    ParticleRange speed;
    bool isRadial = true; // away from the middle; otherwise towards `direction`
    ParticleRange direction;
    ParticleRange size{1, 1};
    ParticleRange rotation;
    ParticleRange spin; // degrees a second
    Vector2 force;
    float drag = 0;

    // Particles bounce at a height drawn from here, counted from where the effect stands.
    bool hasFloor = false;
    ParticleRange floor;

    std::vector<ColorKey> colors;
    std::vector<SizeKey> sizes;
    bool isAdditive = false;
    bool isLocal = false;   // moves along with the effect
    bool isAligned = false; // its picture points where it flies
};

struct ParticleTemplate {
    std::string name;
    int maximum = 256;
    std::vector<ParticleEmitter> emitters; // from back to front
};

// The particle effects, one JSON file each in the folder "particles" of the resources. Lengths are in tiles, y grows
// upwards, times are in seconds, angles in degrees, counter-clockwise from the east. A range is a number or two.
//
//     {"maximum": 64, "emitters": [
//         {"sprites": ["smoke"], "tints": ["#ffffff"], "delay": 0, "duration": 1, "burst": 8, "rate": 20, "trail": 5,
//         "loop": true,
//          "ellipse": [0.5, 0.3],              or "rim" for only its edge, or "box"; half the width and height
//          "offset": [0, 0.2], "life": [0.4, 0.8], "speed": [1, 2],
//          "direction": [80, 100],             away from the middle when absent
//          "size": 1, "rotation": [0, 360], "spin": [-90, 90], "force": [0, -4], "drag": 2, "floor": [-0.4, 0],
//          "colors": [[0, "#ffffff"], [1, "#ffffff00"]], "sizes": [[0, 0.5], [1, 1]],
//          "additive": true, "local": true, "aligned": true}]}
class ParticleTemplates {
public:
    static Result<ParticleTemplates> Load(const SpriteCache& sprites);

    // For one that comes from outside; an effect of that name stays as it is.
    [[nodiscard]] std::optional<Failure> Add(const std::string& name, std::string_view json,
                                             const SpriteCache& sprites);

    // Null when there is none. What it gives stays where it is.
    const ParticleTemplate* Find(std::string_view name) const;

private:
    std::map<std::string, ParticleTemplate, std::less<>> _templates;
};

} // namespace warren
