// Makes what the game loads from what its artists draw: bake ART OUTPUT

#include "Packing.h"
#include "SpriteAnimations.h"
#include "SvgFolder.h"
#include "Terrain.h"

#include <cstdio>
#include <iterator>

using namespace warren;

namespace {

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

} // namespace

int main(int count, char** words) {
    if (count != 3)
        return Fail("usage: bake ART OUTPUT");
    const std::filesystem::path art = words[1];
    const std::filesystem::path output = words[2];

    Result<BakedPictures> pictures = DrawSvgFolder(art);
    if (!pictures)
        return Fail(pictures.Error());
    Terrain terrain = PaintTerrain();
    pictures->insert(pictures->end(), std::move_iterator(terrain.pictures.begin()),
                     std::move_iterator(terrain.pictures.end()));
    const Result<SpriteSheetFile> sheets = Pack(*pictures);
    if (!sheets)
        return Fail(sheets.Error());
    if (const auto failure = WriteSpriteAnimations(terrain.entities, output))
        return Fail(failure->message);
    if (const auto failure = sheets->Write(output / "sprites.bin"))
        return Fail(failure->message);
    return 0;
}
