/*
 * Builds the content paths of an entity's animation file and sprite sheets, and loads the
 * animation file. Load() gets the bytes from Resources and hands them to Read(), which converts
 * them. Both kinds of path start with the same folder, named after the entity.
 */
#include "engine/sprites/SpriteAnimationFile.h"

#include "engine/Resources.h"

namespace warren::SpriteAnimationFile {

namespace {

std::string BaseEntityResourceDir(std::string_view entityName) {
    return "Sprites/BakedAnimations/" + std::string(entityName) + "/";
}

} // namespace

std::string AnimationConfigResourcePath(std::string_view entityName) {
    return BaseEntityResourceDir(entityName) + std::string(entityName) + ".spanim";
}

std::string SpriteSheetResourcePath(std::string_view entityName, std::string_view skin, int layer, int sheetIndex) {
    return BaseEntityResourceDir(entityName) + std::string(entityName) + "_" + std::string(skin) + "_" +
           std::to_string(layer) + "_" + std::to_string(sheetIndex);
}

Result<SpriteAnimationConfig> Load(std::string_view entityName) {
    const std::string path = AnimationConfigResourcePath(entityName);
    std::string bytes;
    if (const std::error_code error = Resources::Read(path, bytes))
        return Failure{path + ": " + error.message()};
    auto config = Read(bytes);
    // Read() knows only the bytes, so the path is added to its error here.
    return config ? std::move(config) : Failure{path + ": " + config.Error()};
}

} // namespace warren::SpriteAnimationFile
