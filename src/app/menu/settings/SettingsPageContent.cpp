#include "app/menu/settings/SettingsPageContent.h"

#include "app/App.h"
#include "core/FloatExtensions.h"
#include "core/LanguageHelper.h"
#include "ui/Child.h"

#include <algorithm>

namespace warren {

void SettingsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    AddVolume("Settings/MUSIC", "ui/icons/music", &UserDeviceSettings::musicVolume);
    AddVolume("Settings/SOUND_EFFECTS", "ui/icons/sound", &UserDeviceSettings::fxVolume);
    AddFullScreen();
    AddLanguage();
    Child<ScrollList>(*this, "list").SetDelegate(&_rows);
}

void SettingsPageContent::AddVolume(const char* term, const char* icon, float UserDeviceSettings::* volume) {
    auto& row = _rows.Add<SettingsSliderCellData>(term, icon);
    row.getValue = [volume] { return App::Instance()->DeviceSettings().*volume; };
    row.onValueChanged = [volume](float value) {
        App::Instance()->DeviceSettings().*volume = FloatExtensions::Round(value, 2);
        App::Instance()->ApplyDeviceSettings();
    };
    row.onReleased = [this] {
        UserDevice::Save();
        MediaOf(*this).playSound("ui_click"); // as loud as it is now
    };
}

void SettingsPageContent::AddFullScreen() {
    auto& row = _rows.Add<SettingsToggleCellData>("Settings/FULL_SCREEN", "ui/icons/graphics");
    row.getValue = [] { return App::Instance()->GetProgram().GetWindow().IsFullScreen(); };
    row.onToggle = [](bool isOn) {
        App::Instance()->GetProgram().GetWindow().SetFullScreen(isOn);
        App::Instance()->DeviceSettings().windowed = !isOn;
        UserDevice::Save();
    };
}

void SettingsPageContent::AddLanguage() {
    auto& row = _rows.Add<SettingsDropdownCellData>("Settings/LANGUAGE", "ui/icons/globe");
    for (const std::string_view code : LanguageCode::All)
        row.options.emplace_back(LanguageHelper::LanguageDisplayByCode(code));
    row.getValue = [] {
        const auto current = std::ranges::find(LanguageCode::All, App::Instance()->LanguageCode());
        return static_cast<int>(current - LanguageCode::All.begin());
    };
    row.onValueChanged = [](int index) {
        App::Instance()->SetLanguageCode(LanguageCode::All[static_cast<size_t>(index)]);
    };
}

} // namespace warren
