// Converts the files of the artists to those that the game loads:
//
//     bake pictures ART OUTPUT
//     bake sounds ART OUTPUT
//     bake icon FILE.svg FILE.png

#include "Packing.h"
#include "SoundFolder.h"
#include "SpriteAnimations.h"
#include "SvgFolder.h"
#include "Terrain.h"

#include <cstdio>
#include <filesystem>
#include <iterator>
#include <string_view>

using namespace warren;

namespace {

// Returns the exit code, so a caller can print the message and leave in one statement. The value
// passes through the Bake functions and `main` unchanged.
int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

// Makes the baked files readable for all users. By default, files are written for their owner only, because most
// contain a player's data.
void MakeReadableForAll(const std::filesystem::path& baked) {
    using std::filesystem::perms;
    // Adds the listed permissions to the existing ones, so the owner keeps the right to write.
    constexpr auto Add = std::filesystem::perm_options::add;
    // Permissions are a last step on files that are already written, so errors reported through
    // this code don't fail the bake. A missing path ends in the branch below without effect.
    std::error_code ignored;
    if (!std::filesystem::is_directory(baked, ignored)) {
        std::filesystem::permissions(baked, perms::group_read | perms::others_read, Add, ignored);
        return;
    }
    // Folders also get the execute permission, because without it other users could list the names
    // but not open the files inside.
    std::filesystem::permissions(baked, perms::group_read | perms::group_exec | perms::others_read | perms::others_exec,
                                 Add, ignored);
    for (const auto& entry : std::filesystem::directory_iterator(baked, ignored))
        MakeReadableForAll(entry.path());
}

int BakePictures(const std::filesystem::path& art, const std::filesystem::path& output) {
    Result<BakedPictures> pictures = DrawSvgFolder(art);
    if (!pictures)
        return Fail(pictures.Error());
    Terrain terrain = PaintTerrain();
    // The painted terrain joins the drawings before packing, so both end up in the same
    // `sprites.bin`. Only `terrain.pictures` is moved from; `terrain.entities` is still needed
    // below.
    pictures->insert(pictures->end(), std::move_iterator(terrain.pictures.begin()),
                     std::move_iterator(terrain.pictures.end()));
    const Result<SpriteSheetFile> sheets = Pack(*pictures);
    if (!sheets)
        return Fail(sheets.Error());
    if (const auto failure = WriteSpriteAnimations(terrain.entities, output))
        return Fail(failure->message);
    if (const auto failure = sheets->Write(output / "sprites.bin"))
        return Fail(failure->message);
    // Has to follow both writes, since permissions can only be added to files that exist.
    MakeReadableForAll(output / "Sprites");
    MakeReadableForAll(output / "sprites.bin");
    return 0;
}

int BakeSounds(const std::filesystem::path& art, const std::filesystem::path& output) {
    const auto failure = RenderSoundFolder(art / "sounds", output / "sounds");
    return failure ? Fail(failure->message) : 0;
}

int BakeIcon(const std::filesystem::path& drawing, const std::string& output) {
    const Result<Image> icon = DrawSvg(drawing);
    if (!icon)
        return Fail(icon.Error());
    if (const auto failure = WritePng(output, *icon))
        return Fail(failure->message);
    MakeReadableForAll(output);
    return 0;
}

} // namespace

int main(int count, char** words) {
    // The program's own name counts as a word, so 4 means a command and two paths. `words[2]` and
    // `words[3]` are read only after a command has matched.
    const std::string_view what = count == 4 ? words[1] : "";
    if (what == "pictures")
        return BakePictures(words[2], words[3]);
    if (what == "sounds")
        return BakeSounds(words[2], words[3]);
    if (what == "icon")
        return BakeIcon(words[2], words[3]);
    return Fail("usage: bake pictures|sounds ART OUTPUT, or bake icon FILE.svg FILE.png");
}
