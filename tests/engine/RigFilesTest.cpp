#include "engine/Resources.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/rig/RigData.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace warren {

// Rigs inherit from each other, so renaming a bone in one can break others.
TEST(RigFiles, AllRigsCanBeRead) {
    const SpriteCache noPictures;
    const std::vector<std::string> files = Resources::List("rigs", ".json");
    ASSERT_FALSE(files.empty());
    for (const std::string& file : files) {
        const std::string name = std::filesystem::path(file).stem().string();
        const Result<RigData> rig = RigData::Read(name, noPictures);
        EXPECT_TRUE(rig) << rig.Error();
    }
}

} // namespace warren
