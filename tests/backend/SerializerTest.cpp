/*
 * Checks that a record survives being written as bytes and that broken bytes are refused. Burrow
 * and Fox list their fields through Describe, and MakeFox fills a Fox with values at the edges.
 * One test saves it and loads it back, the other cuts its bytes short or alters them one at a
 * time.
 */
#include "backend/FileManager.h"
#include "engine/RecordJson.h"
#include "engine/TemporaryFolder.h"
#include "level/Price.h"

#include <cstdint>
#include <gtest/gtest.h>
#include <limits>

namespace warren {

struct Burrow {
    int32_t depth = 0;
    std::optional<float> width;
};

struct Fox {
    std::string name;
    bool isAwake = false;
    uint8_t color = 0;
    int64_t age = 0;
    double weight = 0;
    Burrow home;
    std::vector<Burrow> burrows;
    OrderedMap<std::vector<std::string>> friendsByPlace;
    std::shared_ptr<Fox> cub;
    JsonText notes;
};

template<> Record<Burrow> Describe() {
    return {{"depth", &Burrow::depth, Field::Required}, {"width", &Burrow::width}};
}

template<> Record<Fox> Describe() {
    return {{"name", &Fox::name},       {"isAwake", &Fox::isAwake},
            {"color", &Fox::color},     {"age", &Fox::age},
            {"weight", &Fox::weight},   {"home", &Fox::home},
            {"burrows", &Fox::burrows}, {"friendsByPlace", &Fox::friendsByPlace},
            {"cub", &Fox::cub},         {"notes", &Fox::notes}};
}

namespace {

Fox MakeFox() {
    // The values are chosen to be hard to store: a letter outside ASCII, a color above 127, the
    // smallest int64_t, a weight that binary floating point can't hold exactly, and one Burrow
    // without a width beside one that has it.
    Fox fox{"Füchsin", true, 200, std::numeric_limits<int64_t>::min(), 0.1, {-1, 0.5f}, {{1, {}}, {2, 3.f}},
            {},        {},   {}};
    fox.friendsByPlace.Append("wood") = {"badger", ""};
    // Leaves an empty list under this key, which must not get lost in reading.
    fox.friendsByPlace.Append("field");
    fox.cub = std::make_shared<Fox>();
    // 300 characters are more than a length of one byte could express.
    fox.cub->name = std::string(300, 'x');
    fox.cub->burrows.emplace_back();
    fox.notes.text = R"({"a":[1]})";
    return fox;
}

TEST(SerializerTest, ARecordSurvivesWritingAndReading) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "fox";
    const Fox fox = MakeFox();
    ASSERT_TRUE(FileManager::SaveObjectToBytesFile(fox, file));
    const auto read = FileManager::LoadObjectFromBytesFile<Fox>(file);
    ASSERT_TRUE(read) << read.Error();
    EXPECT_TRUE(AreFieldsEqual(*read, fox));
    EXPECT_EQ(ToJson(*read), ToJson(fox));
    EXPECT_FALSE(FileManager::LoadObjectFromBytesFile<Price>(file)) << "the file holds a record of another class";
    EXPECT_FALSE(FileManager::LoadObjectFromBytesFile<Fox>(folder.Path() / "none"));
}

TEST(SerializerTest, DamagedBytesAreAnError) {
    const std::string bytes = Serializer::SerializeToBytes(MakeFox());
    // Stops before the full length, so even the bytes that lack only the last one must be refused.
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(Serializer::Deserialize<Fox>(bytes.substr(0, length))) << length;
    int errorCount = 0;
    for (size_t i = 0; i < bytes.size(); ++i) {
        for (const int change : {1, 2, 4, 8, 15, 128, 255}) {
            std::string damaged = bytes;
            // XOR with a number other than zero always changes the byte: 1, 2, 4, 8 and 128 flip
            // one bit, 15 flips four and 255 all eight.
            damaged[i] = static_cast<char>(damaged[i] ^ change);
            errorCount += !Serializer::Deserialize<Fox>(damaged); // a changed letter in a text gives no error
        }
    }
    // A lower bound instead of an exact count, because some changes still give a readable record.
    EXPECT_GT(errorCount, 1000);
}

} // namespace
} // namespace warren
