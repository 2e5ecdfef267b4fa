/*
 * Checks the list and dictionary helpers one by one on small inputs, with most attention to the
 * edges: empty lists, missing elements and the ends of a list.
 */
#include "core/DictionaryExtensions.h"
#include "core/ListExtensions.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace warren {
namespace {

using namespace ListExtensions;

TEST(List, Neighbours) {
    const std::vector<std::string> list = {"a", "b", "c"};
    EXPECT_EQ(IndexAfter(list, 2, true), 0);
    EXPECT_EQ(IndexAfter(list, 2, false), 3);
    // -1 stands for "not found", so the index after it is 0. That is why the element after a
    // missing one is "a" below.
    EXPECT_EQ(IndexAfter(list, -1, false), 0);
    EXPECT_EQ(IndexBefore(list, 0, true), 2);
    EXPECT_EQ(IndexBefore(list, 0, false), -1);
    EXPECT_EQ(ElementAfter(list, "b", false), "c");
    EXPECT_EQ(ElementAfter(list, "c", false), "");
    EXPECT_EQ(ElementAfter(list, "missing", false), "a");
    EXPECT_EQ(Last(list), "c");
    EXPECT_EQ(First(std::vector<int*>()), nullptr);
}

TEST(List, MovesAnElement) {
    std::string list = "abcd";
    // The second index is the position after the move: a ends at index 2, behind b and c.
    MoveItem(list, 0, 2);
    EXPECT_EQ(list, "bcad");
    MoveItem(list, 3, 1);
    EXPECT_EQ(list, "bdca");
    MoveItem(list, 1, 1);
    EXPECT_EQ(list, "bdca");
}

TEST(List, Chunks) {
    const std::vector<int> list = {1, 2, 3, 4, 5};
    std::vector<std::vector<int>> chunks;
    for (const auto chunk : IterateChunks(list, 2))
        chunks.emplace_back(chunk.begin(), chunk.end());
    EXPECT_EQ(chunks, (std::vector<std::vector<int>>{{1, 2}, {3, 4}, {5}}));
    ASSERT_EQ(IterateChunks(list, 0).size(), 1u);
    // A chunk size of 0 gives the whole list as one chunk. The equal pointers show that chunks are
    // views, so the list must outlive them.
    EXPECT_EQ(IterateChunks(list, 0)[0].data(), list.data());
}

TEST(List, RandomChoices) {
    Random random(7);
    // The same seed gives the same sequence, so this copy shows whether the other generator has
    // been used.
    Random untouched(7);
    EXPECT_EQ(RandomObject(std::vector<int>(), random), 0);
    EXPECT_EQ(RandomObject(std::vector{5}, random), 5);
    EXPECT_EQ(random.Next(), untouched.Next()) << "a choice from fewer than two objects must not use a random number";

    int counts[4] = {};
    const std::vector weights = {0, 1, 3, 0};
    for (int i = 0; i < 4000; ++i)
        ++counts[SelectWeightIndex(weights, random)];
    EXPECT_EQ(counts[0] + counts[3], 0);
    // Index 2 has 3 of the 4 parts of the weight, so about 3000 of 4000 draws. The standard
    // deviation is about 27, which leaves 150 as a wide margin.
    EXPECT_NEAR(counts[2], 3000, 150);
    EXPECT_EQ(SelectWeightIndex({}, random), 0);
}

TEST(List, MasksAndHashes) {
    // Indexes 0 and 3 give 1 + 8 = 9, and 35 must not change that.
    EXPECT_EQ(ToIndexBitMask(std::vector{0, 3, 35}), 9);
    EXPECT_EQ(GetSequenceHashCode(std::vector<int>()), 0);
    EXPECT_NE(GetSequenceHashCode(std::vector{1, 2}), GetSequenceHashCode(std::vector{2, 1}));
}

TEST(Dictionary, SafeGetValue) {
    const std::map<std::string, int> counts = {{"gem", 3}};
    EXPECT_EQ(DictionaryExtensions::SafeGetValue(counts, "gem"), 3);
    EXPECT_EQ(DictionaryExtensions::SafeGetValue(counts, "gold"), 0);
}

} // namespace
} // namespace warren
