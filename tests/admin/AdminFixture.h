#pragma once

#include "app/LobbyFixture.h"
#include "app/WithAdministrator.h"
#include "backend/records/User.h"
#include "shell/loading/SceneTransitioner.h"

#include "admin/Admin.h"
#include "admin/managers/KingdomManagerContext.h"
#include "admin/toolkit/AdminManagerScene.h"
#include "core/TransformExtensions.h"
#include "level/LocalBuilderItemManager.h"
#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"
#include "workshop/Workshop.h"

#include <string>
#include <string_view>

namespace warren {

// Plays as an administrator, who reads the texts on the screen, clicks and types.
struct AdminTest : WithAdministrator<LobbyTest> {
    TemporaryFolder otherDevice;

    AdminTest() {
        width = 422; // the layout of a phone held sideways, with few pixels, because drawing takes most of the time
        height = 195;
        EXPECT_FALSE(LocalBuilderItemManager::LoadShipped());
    }

    void AddModules(App& game) override {
        LobbyTest::AddModules(game);
        AddWorkshop(game);
        AddAdmin(game);
    }

    void PlayAsAdmin() {
        Close();
        DataFolder::Override(folder.Path());
        ASSERT_NO_FATAL_FAILURE(Play());
        BecomeAdmin();
    }

    // Starts the game of another player, on another device but with the same backend.
    void PlayAsAnother() {
        Close();
        DataFolder::Override(otherDevice.Path());
        ASSERT_NO_FATAL_FAILURE(Play());
        ASSERT_FALSE(User::Current().isAdmin);
    }

    AdminManagerScene* Screen() const {
        return app->Transitioner().IsTransitioning() ? nullptr : program->GetScene().Find<AdminManagerScene>();
    }
    void Open(const std::string& sceneName) {
        app->Transitioner().TransitionToScene(sceneName);
        ASSERT_TRUE(WaitUntil([&] { return Screen() && app->Transitioner().SceneName() == sceneName; })) << sceneName;
        Settle();
    }

    void GoBack() {
        Click(Child<Button>(Screen()->GetCanvas().Root(), "back"));
        Settle();
    }

    // Waits until all responses have arrived and all animations are over.
    void Settle() {
        _lastToast.clear();
        RunTicks(3);
        EXPECT_TRUE(WaitUntil([this] {
            if (std::string text = LobbyTest::ToastText(); !text.empty())
                _lastToast = std::move(text);
            return !ActivityView::IsCovered(interface->FrontCanvas());
        }));
        RunTicks(15);
    }
    // The text of the toast. Includes a message that has disappeared during Settle().
    std::string ToastText() {
        const std::string text = LobbyTest::ToastText();
        return text.empty() ? _lastToast : text;
    }

    // The last label with this text, which lies over the others.
    Label* Find(std::string_view words) const {
        Label* found = nullptr;
        for (Label* label : program->GetScene().FindAll<Label>()) {
            if (label->Shown() == words)
                found = label;
        }
        return found;
    }
    bool Shows(std::string_view words) const { return Find(words) != nullptr; }

    template<class T> static T* Around(SceneObject* object) {
        for (; object; object = object->Parent()) {
            if (T* found = object->GetComponent<T>())
                return found;
        }
        return nullptr;
    }

    void TurnWheel(const Scroll& scroll, int way) {
        const Element& view = *scroll.GetComponent<Element>();
        const Vector2 middle = view.MiddleOnCanvas() * view.GetCanvas()->PixelsPerUnit();
        PushMouse(SDL_MOUSEMOTION, {middle.x, static_cast<float>(height) - middle.y});
        SDL_Event wheel = EventOf(SDL_MOUSEWHEEL);
        wheel.wheel.y = way;
        wheel.wheel.preciseY = static_cast<float>(way);
        SDL_PushEvent(&wheel);
        RunTicks(12); // waits for the scrolling animation
    }
    // Scrolls until the control can be clicked.
    void ScrollTo(const Component& control) {
        const Scroll* scroll = Around<Scroll>(control.Owner().Parent());
        for (int turns = 0; scroll && turns < 100; ++turns) {
            const Rect part = control.GetComponent<Element>()->RectOnCanvas();
            const Rect seen = scroll->GetComponent<Element>()->RectOnCanvas();
            const bool isBelow = part.y < seen.y;
            if (!isBelow && part.y + part.height <= seen.y + seen.height)
                return;
            TurnWheel(*scroll, isBelow ? -1 : 1);
        }
    }
    // Scrolls down the list until the text appears.
    bool ScrollDownTo(std::string_view words, std::string_view list = "list") {
        for (int turns = 0; turns < 100 && !Shows(words); ++turns)
            TurnWheel(Child<ScrollList>(program->GetScene().Find<PulloutMenuScene>()->GetCanvas().Root(), list), -1);
        return Shows(words);
    }

    // The button or list row that contains this text.
    Button* FindButton(std::string_view words) const {
        Button* found = nullptr;
        for (Button* button : program->GetScene().FindAll<Button>()) {
            for (const Label* label : button->Owner().GetComponentsInChildren<Label>()) {
                if (label->Shown() == words)
                    found = button;
            }
        }
        return found;
    }
    using LobbyTest::Press;
    void Press(std::string_view words) {
        const Button* button = FindButton(words);
        ASSERT_TRUE(button) << words << " isn't there";
        ScrollTo(*button);
        Click(*button);
        Settle();
    }
    // Presses one of the small buttons in the row.
    void PressIn(std::string_view row, std::string_view button) {
        const Button* control = FindButton(row);
        ASSERT_TRUE(control) << row << " isn't there";
        ScrollTo(*control);
        Click(Child<Button>(*control, button));
        Settle();
    }

    // The control beside the label with this text.
    template<class T> T* Beside(std::string_view words) const {
        Label* label = Find(words);
        const auto parts = label ? label->Owner().Parent()->GetComponentsInChildren<T>() : std::vector<T*>();
        return parts.empty() ? nullptr : parts.front();
    }

    // Replaces the text of the field.
    void Write(const TextField& field, const std::string& text) {
        ScrollTo(field);
        Click(field);
        SDL_Event all = EventOf(SDL_KEYDOWN);
        all.key.keysym.sym = SDLK_a;
        all.key.keysym.mod = KMOD_CTRL;
        SDL_PushEvent(&all);
        RunTicks(2);
        SDL_Event event = EventOf(SDL_TEXTINPUT);
        ASSERT_LT(text.size(), sizeof(event.text.text));
        text.copy(event.text.text, text.size());
        SDL_PushEvent(&event);
        RunTicks(2);
    }
    void Write(std::string_view field, const std::string& text) {
        const TextField* control = Beside<TextField>(field);
        ASSERT_TRUE(control) << field << " isn't there";
        Write(*control, text);
        PressKey(SDL_SCANCODE_RETURN);
    }

    void Choose(std::string_view field, std::string_view option) {
        Dropdown* control = Beside<Dropdown>(field);
        ASSERT_TRUE(control) << field << " isn't there";
        ScrollTo(*control);
        Click(*control);
        RunTicks(5);
        Press(option);
    }

    void Switch(std::string_view field) {
        Toggle* control = Beside<Toggle>(field);
        ASSERT_TRUE(control) << field << " isn't there";
        ScrollTo(*control);
        Click(*control);
        RunTicks(5);
    }

private:
    std::string _lastToast;
};

} // namespace warren
