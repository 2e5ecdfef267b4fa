#include "engine/Resources.h"

#include "engine/Files.h"

#include <algorithm>
#include <utility>

namespace warren::Resources {

namespace {

std::filesystem::path overriding;

// What the build makes of the art. Installed, it lies among the rest of the content.
std::filesystem::path BakedFolder() {
    return WARREN_BAKED_CONTENT;
}

// Beside a program that was built but not installed lies only what is baked.
std::filesystem::path FindFolder() {
    std::error_code error;
    const auto beside = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "content";
    const bool isInstalled = std::filesystem::is_directory(beside, error) && beside != BakedFolder();
    return isInstalled ? beside : WARREN_SOURCE_CONTENT;
}

} // namespace

std::filesystem::path Folder() {
    static const std::filesystem::path Own = FindFolder();
    return overriding.empty() ? Own : overriding;
}

void Override(std::filesystem::path folder) {
    overriding = std::move(folder);
}

std::optional<std::filesystem::path> PathOf(std::string_view name) {
    auto path = Files::Below(Folder(), name);
    std::error_code error;
    if (!path || std::filesystem::exists(*path, error))
        return path;
    auto baked = Files::Below(BakedFolder(), name);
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
