/*
 * Arranges pictures of atlases, texts, rigs, items and particle effects in grids, and turns such a
 * sheet into an image. The functions that return a sheet work out its size in tiles, then add
 * pictures from the top left; as y grows upwards, rows are counted down from the height. Only
 * DrawSheet uses the renderer, so one sheet can be drawn at different resolutions. Animations and
 * effects appear as a row of moments. A name that can't be found usually ends the sheet with a
 * failure.
 */
#include "Sheet.h"

#include "core/LanguageHelper.h"
#include "core/SharedRandom.h"
#include "engine/Reproducible.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/rig/Rig.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"
#include "engine/text/Text.h"
#include "presentation/SkeletonInfo.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace warren {

namespace {

// The side of a square cell, in tiles. Texts and particles use cells of their own size.
constexpr float CellSize = 1.7f;

} // namespace

Image DrawSheet(Renderer& renderer, Sheet& sheet, int pixelsPerTile, Color ground) {
    const float scale = static_cast<float>(pixelsPerTile);
    const RenderTexture target(static_cast<int>(sheet.size.x * scale), static_cast<int>(sheet.size.y * scale));
    renderer.SetTarget(&target);
    renderer.Clear(ground);
    // The view is given by its middle, half its height and its proportions, and so covers exactly
    // the sheet. One of 20 x 12 at 96 pixels per tile fills a target of 1920 x 1152.
    renderer.Draw(sheet.pictures, {sheet.size * 0.5f, sheet.size.y / 2, sheet.size.x / sheet.size.y});
    return target.Read();
}

Result<Sheet> AtlasSheet(const SpriteCache& sprites, std::string_view folder) {
    // Points into the atlases of the cache, which therefore must not change while the sheet is put
    // together.
    std::vector<const Sprite*> pictures;
    for (const SpriteAtlas* atlas : sprites.GetSpriteAtlasesBelow(folder)) {
        for (const Sprite& sprite : atlas->sprites)
            pictures.push_back(&sprite);
    }
    if (pictures.empty())
        return Failure{"there are no pictures in " + std::string(folder)};

    // Makes the grid wider than high, by about 1.6 to 1. For 50 pictures, sqrt(80) = 8.9 gives 9
    // columns and 6 rows.
    const size_t columns = static_cast<size_t>(std::ceil(std::sqrt(double(pictures.size()) * 1.6)));
    const size_t rows = (pictures.size() + columns - 1) / columns;
    Sheet sheet;
    sheet.size = {static_cast<float>(columns) * CellSize, static_cast<float>(rows) * CellSize};
    for (size_t i = 0; i < pictures.size(); ++i) {
        const Rect& bounds = pictures[i]->bounds;
        const size_t row = i / columns;
        const Vector2 cell = {(static_cast<float>(i % columns) + 0.5f) * CellSize,
                              sheet.size.y - (static_cast<float>(row) + 0.5f) * CellSize};
        // The factor by which a picture is too large for nine tenths of a cell, and at least 1, so
        // small ones keep their size. A picture 3.06 tiles long gives 2 and is drawn at half size.
        const float size = std::max({bounds.width, bounds.height, CellSize * 0.9f}) / (CellSize * 0.9f);
        const Vector2 middle = {bounds.x + bounds.width / 2, bounds.y + bounds.height / 2};
        // The origin of a sprite needn't be its middle. Subtracting the scaled middle of its
        // bounds centres it in the cell.
        sheet.pictures.Add(*pictures[i], Transform2D::Of(cell - middle * (1 / size), 0, {1 / size, 1 / size}), {});
    }
    return sheet;
}

// One row for each term and one column for each language. The sheet is measured in tiles;
// `pixelsPerTile` goes only to the drawing of the text.
Result<Sheet> TextSheet(SpriteCache& sprites, std::string_view language, int pixelsPerTile) {
    const Result<Terms> terms = Terms::Load();
    if (!terms)
        return Failure{terms.Error()};
    constexpr Vector2 Cell = {2.1f, 0.95f};
    const std::vector<std::string_view> names = terms->All();
    std::vector<std::string_view> languages = {language};
    // The word "all" replaces itself with the full list of languages.
    if (language == "all")
        languages.assign(LanguageCode::All.begin(), LanguageCode::All.end());
    Sheet sheet;
    sheet.size = {static_cast<float>(languages.size()) * Cell.x, static_cast<float>(names.size()) * Cell.y};
    Fonts fonts(sprites);
    Text text(fonts);
    Vector2 place = {Cell.x / 2, sheet.size.y - Cell.y / 2};
    for (const std::string_view name : names) {
        for (const std::string_view each : languages) {
            text.Set(terms->Get(name, each), {.size = 0.26f,
                                              .width = Cell.x - 0.2f,
                                              .isBold = true,
                                              .outline = Color{0.2f, 0.15f, 0.3f, 1},
                                              .language = std::string(each)});
            text.Draw(sheet.pictures, Transform2D::Of(place), {}, static_cast<float>(pixelsPerTile));
            place.x += Cell.x;
        }
        // Returns to the first column, one row further down.
        place = {Cell.x / 2, place.y - Cell.y};
    }
    return sheet;
}

Result<Sheet> RigSheet(const SpriteCache& sprites, std::string_view name, const std::vector<std::string>& animations) {
    const Result<RigData> data = RigData::Read(name, sprites);
    if (!data)
        return Failure{data.Error()};
    std::vector<const RigAnimation*> shown;
    for (const std::string& animation : animations) {
        // The pointer is stored before it is tested. That does no harm, as an unknown animation
        // ends the function and the list with it.
        if (!shown.emplace_back(data->FindAnimation(animation)))
            return Failure{std::string(name) + " has no animation " + animation};
    }
    if (animations.empty()) {
        for (const RigAnimation& animation : data->animations)
            shown.push_back(&animation);
    }

    constexpr int Moments = 8;
    // A rig without animations still gets one row, which shows it in its set-up pose.
    const int rows = std::max(1, static_cast<int>(shown.size()));
    Sheet sheet;
    sheet.size = {Moments * CellSize, static_cast<float>(rows) * CellSize};
    Rig rig(*data);
    for (int row = 0; row < rows; ++row) {
        for (int moment = 0; moment < Moments; ++moment) {
            // Clears what the previous moment left behind, as an animation need not set every
            // bone.
            rig.SetToSetUpPose();
            if (!shown.empty()) {
                const RigAnimation& animation = *shown[static_cast<size_t>(row)];
                // Samples from the start up to seven eighths. An animation of 2 seconds is shown
                // at 0, 0.25 and so on to 1.75, without its end, which in a loop would look like
                // the start.
                rig.Apply(animation, animation.duration * static_cast<float>(moment) / Moments);
            }
            // The origin of the rig sits a quarter of a cell above the lower edge, which leaves
            // most of the cell for the figure above it.
            const Vector2 cell = {(static_cast<float>(moment) + 0.5f) * CellSize,
                                  sheet.size.y - (static_cast<float>(row) + 0.75f) * CellSize};
            rig.Draw(sheet.pictures, Transform2D::Of(cell), {});
        }
    }
    return sheet;
}

// Draws four rows for each character, one for each direction, and four moments of each animation
// side by side. With six characters this makes 24 rows of 16 cells. A figure without a rig for one
// of its sides fails the whole sheet.
Result<Sheet> CharacterSheet(Media& media) {
    constexpr std::string_view Characters[] = {"rabbit", "goat", "goat_charm", "snowman", "skeleton", "bramblewick"};
    constexpr std::string_view Animations[] = {"idle", "run", "spawn", "death"};
    constexpr std::pair<Direction, std::string_view> Sides[] = {{Direction::South, "_front"},
                                                                {Direction::North, "_back"},
                                                                {Direction::East, "_side"},
                                                                {Direction::West, "_side"}};
    constexpr int Moments = 4;
    Sheet sheet;
    sheet.size = Vector2(Moments * std::size(Animations), std::size(Characters) * std::size(Sides)) * CellSize;
    float y = sheet.size.y - 0.75f * CellSize;
    for (const std::string_view character : Characters) {
        for (const auto& [direction, side] : Sides) {
            const RigData* data = media.GetRig(std::string(character) + std::string(side));
            if (!data)
                return Failure{"there is no figure of " + std::string(character)};
            Rig rig(*data);
            float x = 0.5f * CellSize;
            for (const std::string_view name : Animations) {
                // Chosen once before the moments, so that the four pictures belong to the same
                // variation. The shared generator picks it, so the choice depends on how far that
                // has advanced.
                const RigAnimation* animation =
                    SkeletonInfo::RandomAnimationVariation(*data, name, direction, SharedRandom::Generator());
                for (int moment = 0; moment < Moments; ++moment, x += CellSize) {
                    // The loop still moves x on, so an animation a figure lacks leaves a gap and
                    // the later columns stay aligned.
                    if (!animation)
                        continue;
                    rig.SetToSetUpPose();
                    // Takes the middle of each quarter: 1/8, 3/8, 5/8 and 7/8 of the duration.
                    rig.Apply(*animation, animation->duration * (static_cast<float>(moment) + 0.5f) / Moments);
                    // West has the same rig as east and is mirrored by a negative scale.
                    rig.Draw(sheet.pictures, Transform2D::Of({x, y}, 0, {direction == Direction::West ? -1.f : 1.f, 1}),
                             {});
                }
            }
            y -= CellSize;
        }
    }
    return sheet;
}

// Shows a skin from the front, the side and the back, and in a dance. Rings have only one side.
Result<Sheet> ItemSheet(Media& media, std::string_view itemClass) {
    // `moment` is a share of the animation's duration, not a time in seconds.
    struct Pose {
        const char* rig;
        const char* animation;
        float moment;
    };
    constexpr Pose RabbitPoses[] = {{"rabbit_front", "idle_south", 0},
                                    {"rabbit_side", "idle_east", 0},
                                    {"rabbit_back", "idle_north", 0},
                                    {"rabbit_front", "celebrate_south", 0.4f}};
    constexpr Pose RingPoses[] = {{"ring", "idle", 0.4f}};
    const std::span<const Pose> poses = itemClass == "ring" ? std::span<const Pose>(RingPoses) : RabbitPoses;
    const std::string prefix = "bundles/" + std::string(itemClass) + "_";
    // The default skin comes first and is there even if no bundle matches the class.
    std::vector<std::string> skins = {"default"};
    for (const SpriteAtlas* atlas : media.Sprites().GetSpriteAtlasesBelow("bundles")) {
        if (atlas->path.starts_with(prefix))
            skins.push_back(atlas->path.substr(prefix.size(), atlas->path.rfind('_') - prefix.size()));
    }
    // A ring takes one pose and the others take four, so rings fit four to a row and the others
    // two.
    const size_t columns = itemClass == "ring" ? 4 : 2;
    const Vector2 cell = Vector2(static_cast<float>(poses.size()), 1) * (0.8f * CellSize);
    const size_t rows = (skins.size() + columns - 1) / columns;
    Sheet sheet;
    sheet.size = {static_cast<float>(columns) * cell.x, static_cast<float>(rows) * cell.y};
    for (size_t i = 0; i < skins.size(); ++i) {
        const size_t row = i / columns;
        // Half the width of a pose, which is 0.8 cells, so the first figure stands in the middle
        // of its share.
        Vector2 place = {static_cast<float>(i % columns) * cell.x + 0.4f * CellSize,
                         sheet.size.y - (static_cast<float>(row) + 0.68f) * cell.y};
        for (const Pose& pose : poses) {
            const RigData* data = media.GetRig(pose.rig);
            const RigAnimation* animation = data ? data->FindAnimation(pose.animation) : nullptr;
            if (!animation)
                return Failure{std::string(pose.rig) + " lacks " + pose.animation};
            // A new rig for each pose, so neither a skin nor a pose carries over and no reset is
            // needed.
            Rig rig(*data);
            media.skins.GetSkinAsync(*media.remoteArt, *data, skins[i], "",
                                     [&](const RigSkin& skin) { rig.SetSkin(skin); });
            rig.Apply(*animation, pose.moment * animation->duration);
            rig.Draw(sheet.pictures, Transform2D::Of(place), {});
            place.x += 0.8f * CellSize;
        }
    }
    return sheet;
}

// Plays each effect twice with the same seed: first to count its steps, then to draw it at eight
// moments. Different seeds could make the measured length wrong for the effect that is drawn.
Result<Sheet> ParticleSheet(const SpriteCache& sprites, const std::vector<std::string>& names) {
    constexpr int Moments = 8;
    constexpr float EffectSize = 2.6f;
    constexpr float Step = 1.f / 60;
    constexpr int MostSteps = 120; // limit for effects that never end

    const Result<ParticleTemplates> templates = ParticleTemplates::Load(sprites);
    if (!templates)
        return Failure{templates.Error()};
    Sheet sheet;
    sheet.size = {Moments * EffectSize, static_cast<float>(names.size()) * EffectSize};
    ParticleSystem effect;
    for (size_t row = 0; row < names.size(); ++row) {
        const ParticleTemplate* data = templates->Find(names[row]);
        if (!data)
            return Failure{"there is no effect " + names[row]};
        Random measured(1);
        effect.Play(*data, measured);
        int length = 0;
        // The limit of 120 steps equals two seconds of the effect.
        while (effect.IsAlive() && length < MostSteps) {
            effect.Advance(Step);
            ++length;
        }
        Random random(1);
        effect.Play(*data, random);
        int step = 0;
        for (int moment = 0; moment < Moments; ++moment) {
            // Most of the moments are near the beginning, where the effect changes more.
            const float share = static_cast<float>(moment + 1) / (Moments + 1);
            // The power pulls the moments towards the start. With 120 steps, the first is at step
            // 4, the fourth at 35 and the last at 100. The lower bound makes even a very short
            // effect advance before its first picture.
            const int until = std::max(moment + 1, static_cast<int>(std::pow(share, 1.5f) * float(length)));
            const Vector2 place = {(static_cast<float>(moment) + 0.5f) * EffectSize,
                                   sheet.size.y - (static_cast<float>(row) + 0.6f) * EffectSize};
            // `step` goes on counting across the moments, so the effect continues from the last
            // picture instead of starting again.
            for (; step < until; ++step)
                effect.Advance(Step);
            // Moves the particles to their cell just for the drawing, and back afterwards, so that
            // the effect goes on around its own origin. Without the way back, the offsets would
            // add up from moment to moment.
            for (Particle& particle : effect.Particles())
                particle.position = particle.position + place;
            effect.Draw(sheet.pictures, {});
            for (Particle& particle : effect.Particles())
                particle.position = particle.position - place;
        }
    }
    return sheet;
}

} // namespace warren
