/*
 * Checks helpers that connect a camera view with the scene: edges and picking, parallax layers and
 * fading. The view tests compute from fixed numbers. The parallax and fade tests advance a real
 * main loop frame by frame, change or destroy objects between frames, and look at the positions or
 * colours that result.
 */
#include "core/CameraExtensions.h"
#include "core/Parallax.h"
#include "core/SpriteRendererExtensions.h"
#include "engine/MainLoop.h"
#include "engine/OverlapWorld.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

// Half the height is 5 and the width is twice the height, so the view spans 0 to 20 in x and 15 to
// 25 in y.
constexpr View Wide = {{10, 20}, 5, 2};

TEST(CameraExtensions, FindsTheEdgesOfAView) {
    EXPECT_EQ(CameraExtensions::ScreenEdgeLeft(Wide), 0);
    EXPECT_EQ(CameraExtensions::ScreenEdgeRight(Wide), 20);
    EXPECT_EQ(CameraExtensions::WorldEdgeBottom(Wide), 15);
    // The zone reaches a tenth of the view's size past each edge tested here: 9% outside still
    // counts, 11% does not.
    EXPECT_TRUE(CameraExtensions::IsWithinCullingZone(Wide, {1.09f * 20, 15 - 0.09f * 10}));
    EXPECT_FALSE(CameraExtensions::IsWithinCullingZone(Wide, {1.11f * 20, 20}));
    EXPECT_FALSE(CameraExtensions::IsWithinCullingZone(Wide, {10, 15 - 0.11f * 10}));
}

TEST(CameraExtensions, FindsObjectsAtAScreenPosition) {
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

    // The pixel (42, 80) is 42 / 200 * 20 = 4.2 in x and 15 + 80 / 100 * 10 = 23 in y. Measured
    // from the top, y would be 17 and hit "elsewhere".
    const auto found = CameraExtensions::SceneObjectsAtScreenPosition(Wide, screen, {42, 80}, world);
    // The lower rank comes first, although "behind" was added earlier and its centre is nearer to
    // the point.
    EXPECT_EQ(found, (std::vector<SceneObject*>{const_cast<SceneObject*>(&first), const_cast<SceneObject*>(&behind)}));
    EXPECT_EQ(CameraExtensions::SceneObjectAtScreenPosition(Wide, screen, {42, 80}, world), &first);
    EXPECT_EQ(CameraExtensions::SceneObjectAtScreenPosition(Wide, screen, {199, 1}, world), nullptr);
}

TEST(Parallax, LayersMoveByTheirFactor) {
    Scene scene;
    MainLoop loop(scene);
    SceneObject& camera = scene.Create("camera");
    camera.SetPosition({3, 0, 0});
    camera.AddComponent<ParallaxCamera>();
    SceneObject& background = scene.Create("background");
    background.AddComponent<ParallaxController>();
    scene.Create("still", &background);
    SceneObject& hills = scene.Create("hills", &background);
    hills.AddComponent<ParallaxLayer>().parallaxFactor = 0.5f;
    SceneObject& gone = scene.Create("gone", &background);
    gone.AddComponent<ParallaxLayer>().parallaxFactor = 1;

    loop.RunFrame(0.01f);
    // Hills is the second child, after "still", which has no layer; the number matches its index
    // counted from zero.
    EXPECT_EQ(hills.name, "Layer-1");
    // The camera's initial x of 3 must not shift the layers; only later movement does.
    EXPECT_EQ(hills.Position().x, 0);
    // The controller has already seen this layer, so the next frame has to cope with its
    // disappearance.
    scene.Destroy(gone);
    camera.SetPosition({5, 7, 0});
    loop.RunFrame(0.01f);
    loop.RunFrame(0.01f);
    // The camera moved by 2, times the factor 0.5 gives 1. Its y is ignored, and the second frame
    // without movement must not add to the shift.
    EXPECT_EQ(hills.Position(), (Vector3{1, 0, 0}));
}

// Supplies the colour member that the fade changes. Green differs from the other channels, so a
// fade that overwrites the whole colour would show.
struct Tinted : Component {
    Color color{1, 0.5f, 1, 1};
};

TEST(SpriteRendererExtensions, FadesOutThenCompletes) {
    Scene scene;
    MainLoop loop(scene);
    auto& remover = scene.Create("remover").AddComponent<Component>();
    auto& decal = scene.Create("decal").AddComponent<Tinted>();
    auto& gone = scene.Create("gone").AddComponent<Tinted>();
    int completeCount = 0;
    SpriteRendererExtensions::FadeOut(remover, std::vector<Ref<Tinted>>{&gone, &decal}, 1, [&] { ++completeCount; });
    // Destroyed before the first frame, so the fade has to skip it and still finish for the other.
    scene.Destroy(gone);
    std::vector<float> alphas = {decal.color.a};
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(completeCount, 0);
        loop.RunFrame(0.3f);
        alphas.push_back(decal.color.a);
    }
    EXPECT_EQ(completeCount, 1);
    // Three frames of 0.3 s take the alpha down to 0.1. The fourth passes the full second: it runs
    // the callback and leaves the alpha as it was.
    const float expected[] = {1, 0.7f, 0.4f, 0.1f, 0.1f};
    for (size_t i = 0; i < alphas.size(); ++i)
        EXPECT_NEAR(alphas[i], expected[i], 1e-5);
    EXPECT_EQ(decal.color.g, 0.5f);

    // Without a duration the alpha is zero at once, before another frame runs.
    SpriteRendererExtensions::FadeOut(remover, decal, 0);
    EXPECT_EQ(decal.color.a, 0);
}

} // namespace
} // namespace warren
