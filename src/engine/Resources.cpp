#include "engine/Resources.h"

#include "engine/Files.h"

#include <algorithm>
#include <utility>

namespace warren::Resources {

namespace {

std::filesystem::path overriding;

// Searches the program's folder and those above it for a folder "content" that contains `file`. So the program finds
// its content even after the project or its installation was moved.
std::filesystem::path FindContent(std::string_view file, std::filesystem::path fallback) {
    std::error_code error;
    for (auto folder = std::filesystem::read_symlink("/proc/self/exe", error); folder.has_relative_path();) {
        folder = folder.parent_path();
        if (std::filesystem::exists(folder / "content" / file, error))
            return folder / "content";
    }
    return fallback;
}

// The folder of the files that the build generates from the art. In an installation it also holds all other content.
const std::filesystem::path& BakedFolder() {
    static const std::filesystem::path Baked = FindContent("sprites.bin", WARREN_BAKED_CONTENT);
    return Baked;
}

} // namespace

std::filesystem::path Folder() {
    static const std::filesystem::path Own = FindContent("catalogue.json", WARREN_SOURCE_CONTENT);
    return overriding.empty() ? Own : overriding;
}

void Override(std::filesystem::path folder) {
    overriding = std::move(folder);
}

std::optional<std::filesystem::path> PathOf(std::string_view name) {
    auto path = Files::PathInside(Folder(), name);
    std::error_code error;
    if (!path || std::filesystem::exists(*path, error))
        return path;
    auto baked = Files::PathInside(BakedFolder(), name);
    return std::filesystem::exists(*baked, error) ? baked : path;
}

std::vector<std::string> List(std::string_view folder, std::string_view ending) {
    std::vector<std::string> names;
    const auto path = PathOf(folder);
    std::error_code error;
    if (path) {
        for (const auto& entry : std::filesystem::directory_iterator(*path, error)) {
            const std::string file = entry.path().filename().string();
            if (file.ends_with(ending))
                names.push_back(std::string(folder) + "/" + file);
        }
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::error_code Read(std::string_view name, std::string& content) {
    const auto path = PathOf(name);
    return path ? Files::Read(*path, content) : std::make_error_code(std::errc::invalid_argument);
}

} // namespace warren::Resources
