/*
 * Sends a small picture through the PNG writer and reader and compares the pixels, then gives the
 * reader four damaged or foreign inputs, which it must refuse.
 */
#include "engine/graphics/Image.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(Image, ReadsWhatItWritesAndRefusesDamagedFiles) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "picture.png";
    Image image(40, 3);
    image.At(0, 0) = {255, 0, 51, 255};
    image.At(39, 2) = {51, 0, 102, 102};
    ASSERT_FALSE(WritePng(file, image));
    std::string png;
    ASSERT_FALSE(Files::Read(file, png));

    const Result<Image> read = ReadPng(png);
    ASSERT_TRUE(read) << read.Error();
    EXPECT_EQ(read->width, 40);
    EXPECT_EQ(read->pixels, image.pixels);

    // The width is a big-endian number after 16 bytes of signature and chunk header, so changing
    // its third byte turns 40 into 0x7f28 = 32552.
    constexpr size_t WidthInHeader = 16;
    std::string endless = png;
    endless[WidthInHeader + 2] = '\x7f';
    for (const std::string& refused : {std::string(), std::string("GIF89a"), png.substr(0, png.size() / 2), endless})
        EXPECT_FALSE(ReadPng(refused)) << refused.size() << " bytes";
}

} // namespace
} // namespace warren
