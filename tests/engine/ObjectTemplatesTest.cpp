/*
 * Reads object templates from JSON, makes objects from them in a scene and checks which settings
 * arrive. The fixture registers small component types, which the templates refer to by name. The
 * tests follow a value through base templates, nested children and styles, where the more specific
 * place must win. The last test collects faults that reading accepts and that the later check has
 * to report.
 */
#include "engine/ObjectTemplates.h"
#include "engine/Scene.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

class Door : public Component {
public:
    int locks = 1;
    bool isOpen = false;

    static const Record<Door>& Settings() {
        static const Record<Door> Fields = {Component::Settings(), {"locks", &Door::locks}, {"isOpen", &Door::isOpen}};
        return Fields;
    }
};

// Has no settings of its own and uses the inherited ones, so "locks" and "isOpen" work here too. A
// search for a Door must also find it.
class Gate : public Door {};

class Paint : public Component {};

struct ObjectTemplatesTest : testing::Test {
    // Must stay above the templates, which are constructed with it. Members are initialized in the
    // order of their declaration.
    ComponentTypes types;
    ObjectTemplates templates{types};

    ObjectTemplatesTest() {
        types.Add<Door>("Door");
        types.Add<Gate>("Gate");
        types.Add<Paint>("Paint");
    }
};

TEST_F(ObjectTemplatesTest, InheritsFromItsBaseTemplate) {
    // The derived template comes before its base, so the order in the JSON must not matter. It
    // changes locks from 2 to 3, keeps isOpen and drops the inherited Paint with null.
    ASSERT_FALSE(templates.Read(R"({
        "iron_gate": {"is": "gate", "components": {"Gate": {"locks": 3}, "Paint": null}},
        "gate": {"layer": 2,
                 "components": {"Gate": {"locks": 2, "isOpen": true}, "Paint": {}},
                 "children": {"handle": {"position": [0.5, 1], "components": {"Paint": {"isEnabled": false}}}}}
    })"));

    Scene scene;
    SceneObject& gate = scene.Add(templates.Make("iron_gate"));
    EXPECT_EQ(gate.name, "iron_gate");
    EXPECT_EQ(gate.layer, 2);
    EXPECT_EQ(gate.GetComponent<Door>()->locks, 3);
    EXPECT_TRUE(gate.GetComponent<Door>()->isOpen);
    EXPECT_FALSE(gate.GetComponent<Paint>());
    ASSERT_EQ(gate.Children().size(), 1u);
    EXPECT_EQ(gate.Children()[0]->Position(), (Vector3{0.5f, 1, 0}));
    EXPECT_FALSE(gate.Children()[0]->GetComponent<Paint>()->IsActiveAndEnabled());
}

TEST_F(ObjectTemplatesTest, NestsTemplates) {
    // Components may also stand directly in a template, without "components". The castle changes a
    // handle two levels down, which must affect the back gate but not the front one.
    ASSERT_FALSE(templates.Read(R"({
        "house": {"children": {"front": {"is": "gate", "Gate": {"locks": 5}}, "back": {"is": "gate"}}},
        "castle": {"is": "house", "children": {"back": {"children": {"handle": {"layer": 7}}}}},
        "gate": {"Gate": {"isOpen": true}, "children": {"handle": {"Paint": {}}}}
    })"));
    Scene scene;
    const SceneObject& castle = scene.Add(templates.Make("castle"));
    ASSERT_EQ(castle.Children().size(), 2u);
    const SceneObject& front = *castle.Children()[0];
    const SceneObject& back = *castle.Children()[1];
    EXPECT_EQ(front.GetComponent<Door>()->locks, 5);
    EXPECT_TRUE(front.GetComponent<Door>()->isOpen);
    EXPECT_EQ(front.Children()[0]->layer, 0);
    ASSERT_EQ(back.Children().size(), 1u);
    EXPECT_EQ(back.Children()[0]->layer, 7);
    EXPECT_TRUE(back.Children()[0]->GetComponent<Paint>());
}

TEST_F(ObjectTemplatesTest, TemplatesOverrideTheirStyle) {
    ObjectTemplates styled(types, "Paint");
    ASSERT_FALSE(styled.ReadStyles(R"({
        "safe": {"Door": {"locks": 4}}, "wide": {"is": "safe", "Door": {"isOpen": true}}})"));
    // Styles and templates have separate names, so "wide" can be both. Its style brings locks = 4
    // from "safe" and adds isOpen, while "plain" overrides the 4 with its own 1. The template
    // "wrong" has a style for a Door but no Door, which must not make Read() fail.
    ASSERT_FALSE(styled.Read(R"({
        "door": {"style": "safe", "Door": {}}, "wide": {"is": "door", "style": "wide"},
        "plain": {"is": "wide", "Door": {"locks": 1}}, "wrong": {"style": "safe"}})"));
    Scene scene;
    const auto make = [&](const char* name) { return scene.Add(styled.Make(name)).GetComponent<Door>(); };
    EXPECT_EQ(make("door")->locks, 4);
    EXPECT_FALSE(make("door")->isOpen);
    EXPECT_EQ(make("wide")->locks, 4);
    EXPECT_TRUE(make("wide")->isOpen);
    EXPECT_EQ(make("plain")->locks, 1);
    EXPECT_TRUE(make("plain")->GetComponent<Paint>()) << "every object must have the common component";
    EXPECT_NE(styled.Check()->message.find("for a Door"), std::string::npos);
}

TEST_F(ObjectTemplatesTest, ErrorsNameTheFault) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"a": {"components": {"Window": {}}}})", "a: there is no component named Window"},
        {R"({"a": {"components": {"Door": {"lock": 1}}}})", "a.Door: lock: "},
        {R"({"a": {"is": "b"}, "b": {"is": "a"}})", "inherits from itself"},
        {R"({"a": {"is": "c"}})", "There is no template named c"},
        {R"({"a": {"children": {"b": {"is": "a"}}}})", "holds itself"},
    };
    for (const auto& [json, message] : cases) {
        ObjectTemplates faulty(types);
        ASSERT_FALSE(faulty.Read(json));
        const auto failure = faulty.Check();
        ASSERT_TRUE(failure) << json;
        EXPECT_NE(failure->message.find(message), std::string::npos) << failure->message;
    }
}

} // namespace
} // namespace warren
