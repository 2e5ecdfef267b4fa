#include "core/Device.h"
#include "core/InputDeviceChangeListener.h"
#include "core/LanguageHelper.h"
#include "core/PlayerActionExtensions.h"
#include "engine/MainLoop.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <cmath>

namespace warren {
namespace {

TEST(DeviceTest, APhoneIsSmallOrLong) {
    struct Case {
        int width, height;
        float pixelsPerPoint;
        bool isPhone;
    };
    const Case cases[] = {{2400, 1080, 3, true},  {390, 844, 1, true},   {360, 640, 1, true},  {1080, 1920, 3, true},
                          {2048, 1536, 2, false}, {768, 1024, 1, false}, {1280, 800, 1, false}};
    for (const Case& each : cases) {
        const Screen screen{.width = each.width, .height = each.height, .pixelsPerPoint = each.pixelsPerPoint};
        EXPECT_FALSE(Device::IsPhone(screen));
        Device::MobileOverride = true;
        EXPECT_EQ(Device::IsPhone(screen), each.isPhone) << each.width << " by " << each.height;
        Device::MobileOverride = false;
    }
    EXPECT_NEAR(Device::ScreenSize({.width = 2400, .height = 1080, .dotsPerInch = 400}), 6.58f, 0.005f);
}

TEST(LanguageHelperTest, UnsupportedLanguagesBecomeEnglish) {
    EXPECT_EQ(LanguageHelper::SupportedLanguageCode("pt"), "pt");
    EXPECT_EQ(LanguageHelper::SupportedLanguageCode("pl"), "en");
    EXPECT_EQ(LanguageHelper::SupportedLanguageCode(""), "en");
    EXPECT_EQ(LanguageHelper::LanguageDisplayByCode("th"), "ภาษาไทย");
}

struct InputDeviceTest : testing::Test {
    InputDevices devices;
    Scene scene;
    MainLoop loop{scene};
    InputDeviceChangeListener& listener = scene.Create("Input").AddComponent<InputDeviceChangeListener>();

    void Frame() {
        devices.BeginFrame();
        SDL_Event event;
        while (SDL_PollEvent(&event))
            devices.Handle(event);
        loop.RunFrame(1.0f / 60);
    }
};

TEST_F(InputDeviceTest, RaisesOneEventPerDeviceChange) {
    std::string heard;
    const Subscription subscription = InputDeviceChangeListener::OnInputDeviceChanged().Add(
        [&heard](DeviceClass device, DeviceStyle) { heard += device == DeviceClass::Keyboard ? 'k' : 'c'; });
    listener.ListenTo(devices);
    EXPECT_EQ(InputDeviceChangeListener::Instance(), &listener);

    const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                SDL_CONTROLLER_BUTTON_MAX, 0);
    Frame();
    ASSERT_TRUE(devices.ActiveController());
    SDL_Joystick* joystick = SDL_JoystickFromInstanceID(devices.ActiveController()->id);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_RIGHTX, 30000);
    Frame();
    Frame();
    EXPECT_EQ(heard, "c");

    SDL_Event move;
    SDL_zero(move);
    move.type = SDL_MOUSEMOTION;
    move.motion.xrel = 3;
    SDL_PushEvent(&move);
    Frame();
    EXPECT_EQ(heard, "ck");
    Frame();
    EXPECT_EQ(heard, "ckc");

    scene.Destroy(listener);
    Frame();
    EXPECT_EQ(InputDeviceChangeListener::Instance(), nullptr);
    EXPECT_FALSE(devices.onControllerAttached.HasListeners());
    SDL_JoystickDetachVirtual(index);
    Frame();
}

TEST_F(InputDeviceTest, VibratesTheControllerIfEnabled) {
    int felt = 0;
    SDL_VirtualJoystickDesc gamepad{};
    gamepad.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    gamepad.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    gamepad.naxes = SDL_CONTROLLER_AXIS_MAX;
    gamepad.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    gamepad.userdata = &felt;
    gamepad.Rumble = [](void* count, Uint16, Uint16 high) {
        *static_cast<int*>(count) += high > 0;
        return 0;
    };
    const int index = SDL_JoystickAttachVirtualEx(&gamepad);
    Frame();
    devices.Play(Impact::Heavy); // must not vibrate, because the player hasn't used the controller yet
    EXPECT_EQ(felt, 0);
    SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(index)),
                                 SDL_CONTROLLER_BUTTON_A, 1);
    Frame();
    devices.Play(Impact::Heavy);
    EXPECT_EQ(felt, 1);
    devices.vibrationEnabled = false;
    devices.Play(Impact::Light);
    EXPECT_EQ(felt, 1);
    SDL_JoystickDetachVirtual(index);
    Frame();
}

TEST(PlayerActionTest, FindsTheHeldBinding) {
    InputDevices devices;
    PlayerAction page("Select Page", {Key::Digit1, Key::Digit2, Key::Digit3});
    PlayerActionExtensions::AddControllerStartBinding(page);
    EXPECT_EQ(PlayerActionExtensions::GetBindingIndexPressed(page, devices), -1);

    SDL_Event press;
    SDL_zero(press);
    press.type = SDL_KEYDOWN;
    press.key.keysym.scancode = SDL_SCANCODE_3;
    devices.Handle(press);
    page.ReadFrom(devices);
    page.Update();
    EXPECT_EQ(PlayerActionExtensions::GetBindingIndexPressed(page, devices), 2);
    EXPECT_TRUE(PlayerActionExtensions::WasKeyPressed(page, devices));
    EXPECT_EQ(PlayerActionExtensions::GetPrimaryKeyboardBinding(page), Key::Digit1);
    EXPECT_EQ(PlayerActionExtensions::GetPrimaryControllerBinding(page), ControllerControl::Start);
}

// Ctrl+Z works where the keyboard shows a Z. On keyboards without Latin letters, the position counts instead.
TEST(PlayerActionTest, ShortcutsFollowTheKeyboardLayout) {
    struct Case {
        SDL_Scancode place;
        SDL_Keycode letter;
        bool undoes, redoes;
    };
    constexpr SDL_Keycode Ya = 0x44F;
    const Case cases[] = {{SDL_SCANCODE_Z, SDLK_z, true, false},  {SDL_SCANCODE_Y, SDLK_z, true, false},
                          {SDL_SCANCODE_W, SDLK_z, true, false},  {SDL_SCANCODE_Z, SDLK_y, false, true},
                          {SDL_SCANCODE_Z, SDLK_w, false, false}, {SDL_SCANCODE_Z, SDLK_SEMICOLON, false, false},
                          {SDL_SCANCODE_Z, Ya, true, false}};
    for (const Case& each : cases) {
        InputDevices devices;
        const auto press = [&devices](SDL_Scancode place, SDL_Keycode letter, Uint16 held, Uint32 type) {
            SDL_Event event;
            SDL_zero(event);
            event.type = type;
            event.key.keysym = {place, letter, held, 0};
            devices.Handle(event);
        };
        press(SDL_SCANCODE_LCTRL, SDLK_LCTRL, KMOD_LCTRL, SDL_KEYDOWN);
        press(each.place, each.letter, KMOD_LCTRL, SDL_KEYDOWN);
        EXPECT_EQ(IsDown(KeyCombination{Key::LeftControl, Key::Z}, devices), each.undoes) << each.letter;
        EXPECT_EQ(IsDown(KeyCombination{Key::LeftControl, Key::Y}, devices), each.redoes) << each.letter;
        press(SDL_SCANCODE_LCTRL, SDLK_LCTRL, 0, SDL_KEYUP);
        press(each.place, each.letter, 0, SDL_KEYUP);
        devices.BeginFrame();
        EXPECT_FALSE(devices.Keys().IsAnyDown()) << each.letter;
        press(each.place, each.letter, 0, SDL_KEYDOWN);
        EXPECT_TRUE(devices.Keys().IsDown(static_cast<Key>(each.place)))
            << "a key without Ctrl must be identified by its position";
    }
}

TEST(DeviceIconTest, IconsAreSharedByControlsAndStyles) {
    SpriteCache sprites;
    sprites.Add({"glyphs", {{"action_1", {}, {}}, {"select", {}, {}}, {"start", {}, {}}}});
    sprites.Add({"glyphs/shapes", {{"action_1", {}, {}}, {"unrelated", {}, {}}}});
    DeviceIconManager icons;
    icons.LoadDefaultMappings(sprites);

    const auto glyph = [&](DeviceStyle style, ControllerControl control) { return icons.GetSprite(style, control); };
    EXPECT_EQ(glyph(DeviceStyle::Shapes, ControllerControl::Action1), sprites.Find("glyphs/shapes", "action_1"));
    EXPECT_EQ(glyph(DeviceStyle::Shapes, ControllerControl::Options), sprites.Find("glyphs", "start"));
    EXPECT_EQ(glyph(DeviceStyle::Letters, ControllerControl::Back), sprites.Find("glyphs", "select"));
    EXPECT_EQ(glyph(DeviceStyle::Letters, ControllerControl::LeftTrigger), nullptr);
}

} // namespace
} // namespace warren
