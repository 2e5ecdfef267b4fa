/*
 * Checks the helpers for components, hierarchy and positions on a small tree of scene objects, and
 * the timing of a camera shake. The fixture builds a new scene for each hierarchy test, which then
 * changes it step by step, so later expectations depend on the moves and removals before them.
 * Removal has a deferred form, finished by EndFrame, and an immediate one.
 */
#include "core/CameraShake.h"
#include "core/SceneObjectExtensions.h"
#include "core/TransformExtensions.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

class Bell : public Component {};

// A has the children B and C, and B has the child D.
struct SceneObjectTest : testing::Test {
    // The scene has to come first: members are initialised in order, and the references below
    // point to objects it creates.
    Scene scene;
    SceneObject& a = scene.Create("A");
    SceneObject& b = scene.Create("B", &a);
    SceneObject& c = scene.Create("C", &a);
    SceneObject& d = scene.Create("D", &b);
};

TEST_F(SceneObjectTest, AddsAndRemovesComponents) {
    Bell& bell = SceneObjectExtensions::AddComponentIfMissing<Bell>(a);
    EXPECT_EQ(&SceneObjectExtensions::AddComponentIfMissing<Bell>(a), &bell);
    SceneObjectExtensions::RemoveComponentIfAttached<Bell>(a);
    EXPECT_NE(&SceneObjectExtensions::AddComponentIfMissing<Bell>(a), &bell)
        << "a removed component must not be returned again";
    SceneObjectExtensions::RemoveComponentImmediateIfAttached<Bell>(a);
    SceneObjectExtensions::RemoveComponentImmediateIfAttached<Bell>(a);
    EXPECT_EQ(a.GetComponent<Bell>(), nullptr);
}

TEST_F(SceneObjectTest, SearchesTheHierarchy) {
    // The order is depth first: D, the child of B, comes ahead of B's sibling C.
    EXPECT_EQ(TransformExtensions::Descendants(a), (std::vector<SceneObject*>{&b, &d, &c}));
    EXPECT_EQ(TransformExtensions::FindRecursive(a, "D"), &d);
    EXPECT_EQ(TransformExtensions::FindRecursive(a, "B/D"), &d);
    EXPECT_EQ(TransformExtensions::FindRecursive(a, "C/D"), nullptr);
    SceneObject& near = scene.Create("D", &a);
    // Both D objects match now. The direct child of A wins, although B with the deeper D comes
    // earlier among the children.
    EXPECT_EQ(TransformExtensions::FindRecursive(a, "D"), &near);

    b.SetActive(false);
    // B is inactive here, yet the layer must still reach its child D.
    SceneObjectExtensions::SetLayerRecursively(a, 3);
    EXPECT_EQ(d.layer, 3);

    TransformExtensions::SetSiblingUnder(near, b);
    EXPECT_EQ(TransformExtensions::Descendants(a), (std::vector<SceneObject*>{&near, &b, &d, &c}));
    TransformExtensions::SetSiblingUnder(near, d);
    EXPECT_EQ(a.Children().front().get(), &near) << "objects with different parents must not be reordered";
}

TEST_F(SceneObjectTest, DestroysChildrenWithExceptions) {
    const SceneObject* const kept[] = {&c};
    TransformExtensions::DestroyChildren(a, kept);
    EXPECT_EQ(TransformExtensions::Descendants(a), std::vector<SceneObject*>{&c});
    EXPECT_EQ(TransformExtensions::FindRecursive(a, "D"), nullptr);
    TransformExtensions::DestroyChildrenImmediate(a, kept);
    // The deferred call only marked B, so it still counts beside the kept C.
    EXPECT_EQ(a.Children().size(), 2) << "an object that is already destroyed must remain until the end of the frame";
    scene.EndFrame();
    EXPECT_EQ(a.Children().size(), 1);
    TransformExtensions::DestroyChildrenImmediate(a);
    EXPECT_TRUE(a.Children().empty());
}

TEST_F(SceneObjectTest, MovesWithoutItsChildren) {
    a.SetPosition({1, 1, 0});
    b.SetPosition({2, 3, 0});
    TransformExtensions::SetPositionWithoutMovingChildren(a, {5, 5, 0});
    EXPECT_EQ(a.Position(), (Vector3{5, 5, 0}));
    EXPECT_EQ(b.Position(), (Vector3{2, 3, 0}));
    EXPECT_EQ(c.Position(), (Vector3{1, 1, 0}));
}

TEST(CameraShake, ChangesAtRegularIntervalsAndFades) {
    CameraShake shake(1, 2, true, 4);
    Vector2 last;
    std::vector<int> jumps;
    for (int step = 1; step < 16; ++step) {
        // 1/16 has an exact binary form, so the time adds up without rounding and the step numbers
        // below are exact.
        const Vector2 offset = shake.Update(1 / 16.0f);
        if (offset != last)
            jumps.push_back(step);
        last = offset;
        EXPECT_LE(offset.x * offset.x + offset.y * offset.y, shake.Amplitude() * shake.Amplitude() * 1.0001f);
    }
    // A change every quarter of a second is one every 4 steps; the first update also leaves zero,
    // hence the 1.
    EXPECT_EQ(jumps, (std::vector<int>{1, 4, 8, 12}));
    // The amplitude is still that of the last change, at step 12: 2 * (1 - 12/16) = 0.5.
    EXPECT_EQ(shake.Amplitude(), 0.5f);
    EXPECT_FALSE(shake.IsComplete());
    EXPECT_EQ(shake.Update(1 / 16.0f), Vector2());
    EXPECT_TRUE(shake.IsComplete());
}

} // namespace
} // namespace warren
