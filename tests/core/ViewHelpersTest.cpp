#include "core/CameraExtensions.h"
#include "engine/MainLoop.h"
#include "engine/OverlapWorld.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

constexpr View Wide = {{10, 20}, 5, 2};

TEST(CameraExtensions, KnowsTheEdgesOfAView) {
    EXPECT_EQ(CameraExtensions::ScreenEdgeLeft(Wide), 0);
    EXPECT_EQ(CameraExtensions::ScreenEdgeRight(Wide), 20);
    EXPECT_EQ(CameraExtensions::WorldEdgeBottom(Wide), 15);
    EXPECT_TRUE(CameraExtensions::IsWithinCullingZone(Wide, {1.09f * 20, 15 - 0.09f * 10}));
    EXPECT_FALSE(CameraExtensions::IsWithinCullingZone(Wide, {1.11f * 20, 20}));
    EXPECT_FALSE(CameraExtensions::IsWithinCullingZone(Wide, {10, 15 - 0.11f * 10}));
}

TEST(CameraExtensions, FindsWhatLiesUnderAPixel) {
    Scene scene;
    const Screen screen = {.width = 200, .height = 100};
    OverlapWorld world;
    const auto add = [&](const char* name, Vector2 position, uint32_t rank) -> SceneObject& {
        auto& component = scene.Create(name).AddComponent<Component>();
        world.Add({.shape = Shape::Circle({}, 1), .position = position, .rank = rank, .owner = &component});
        return component.Owner();
    };
    const SceneObject& behind = add("behind", {4, 23}, 2);
    const SceneObject& first = add("first", {4.5f, 23}, 1);
    add("elsewhere", {4, 17}, 0);
    world.Step();

    const auto found = CameraExtensions::SceneObjectsAtScreenPosition(Wide, screen, {42, 80}, world);
    EXPECT_EQ(found, (std::vector<SceneObject*>{const_cast<SceneObject*>(&first), const_cast<SceneObject*>(&behind)}));
    EXPECT_EQ(CameraExtensions::SceneObjectAtScreenPosition(Wide, screen, {42, 80}, world), &first);
    EXPECT_EQ(CameraExtensions::SceneObjectAtScreenPosition(Wide, screen, {199, 1}, world), nullptr);
}

} // namespace
} // namespace warren
