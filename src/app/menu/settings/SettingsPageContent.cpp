/*
 * Fills the main settings list when the page is created: two volume sliders, buttons that load
 * other pages, and entries that depend on the device and on the login. AddPage records the list
 * index of each button it adds. BeginAt looks that index up again to scroll to the row and select
 * it, when the player returns from the page behind it.
 */
#include "app/menu/settings/SettingsPageContent.h"

#include "app/menu/settings/PrivacyPageContent.h"
#include "app/modals/ReportBugModal.h"
#include "app/modals/account/CreateAccountOffer.h"
#include "backend/records/User.h"
#include "core/BehaviourExtensions.h"
#include "core/Device.h"
#include "core/FloatExtensions.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/links/Invitation.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/ScrollList.h"
#include "ui/SelectionExtensions.h"
#include "ui/pullout/PulloutMenu.h"

namespace warren {

void SettingsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    AddVolume("Settings/MUSIC", "ui/icons/music", &UserDeviceSettings::musicVolume);
    AddVolume("Settings/SOUND_EFFECTS", "ui/icons/sound", &UserDeviceSettings::fxVolume);
    AddPage("Settings/LANGUAGE", "ui/icons/globe", ZBPageData::LanguagePageData());
    if (Device::IsDesktop()) {
        AddPage("Settings/GRAPHICS", "ui/icons/graphics", ZBPageData::GraphicsPageData());
        AddPage("Settings/KEYS", "ui/icons/keyboard", ZBPageData::KeysPageData());
    }
    AddPage("Settings/PERFORMANCE", "ui/icons/controller", ZBPageData::PerformancePageData());
    AddPage("Settings/ACCOUNT", "ui/icons/profile", ZBPageData::AccountPageData());
    AddPage("Settings/NOTIFICATIONS", "ui/icons/bell", ZBPageData::NotificationSettingsPageData());
    if (PrivacyPageContent::IsNeeded())
        AddPage(PrivacyPageContent::HasDocuments() ? "Settings/PRIVACY_LEGAL" : "Settings/PRIVACY", "ui/icons/lock",
                ZBPageData::PrivacyPageData());
    // The entries below are left out while nobody is logged in.
    if (!User::IsLoggedIn())
        return;
    if (!Invitation::IsAlone()) { // without other players, nobody would read the report
        rows.AddButton("Settings/REPORT_BUG", "ui/icons/bug", [this] {
            // Checked at the press and not when the row is built, because the player may have
            // confirmed an account in the meantime.
            if (User::IsConfirmedUser())
                ReportBugModal::Display(*GetPulloutMenu()->modalDisplayer);
            else
                CreateAccountOffer::DisplayForBugReport(*GetPulloutMenu());
        });
    }
    if (Device::IsDesktop())
        rows.AddGiftCode();
}

void SettingsPageContent::AddVolume(const char* term, const char* icon, float UserDeviceSettings::* volume) {
    auto& row = rows.AddSlider(
        term, icon, [this, volume] { return AppOf(*this).Device().Settings().*volume; },
        [this, volume](float value) {
            // Rounds to two decimals, so 0.4567 is kept as 0.46, and applies it at once so that
            // the change can be heard.
            AppOf(*this).Device().Settings().*volume = FloatExtensions::Round(value, 2);
            AppOf(*this).Device().ApplyDeviceSettings();
        });
    // Saves on release and not in the setter above, so that a drag through many values doesn't ask
    // for a save at each of them.
    row.onReleased = [this, volume] {
        UserDevice::Save();
        // Both sliders share this code, so the member pointer tells which one was released.
        if (volume == &UserDeviceSettings::fxVolume)
            MediaOf(*this).playSound("ui_click"); // lets the player hear the new volume
    };
}

void SettingsPageContent::AddPage(const char* term, const char* icon, const PulloutPageData* page) {
    // A page that has a replacement gets no row. The null check must come first, because the page
    // is dereferenced after it.
    if (!page || ZBPageData::ReplacementFor(*page) != page)
        return;
    // Must run before the button is added: the number of rows so far is the index of the next one.
    // After the two sliders, the language button gets 2.
    _rowOf[page] = rows.GetNumberOfCells(Child<ScrollList>(*this, "list"));
    rows.AddButton(term, icon, [this, page] { GetPulloutMenu()->LoadPageData(page); });
}

void SettingsPageContent::BeginAt(const PulloutPageData* page) {
    const auto row = _rowOf.find(page);
    // Pages without a row have no index, and a player who doesn't use the keys needs no selected
    // row.
    if (row == _rowOf.end() || !AppOf(*this).GetInterface().Keys().AreKeysInUse())
        return;
    BehaviourExtensions::OnUpdate(*this, [this, index = row->second] {
        constexpr float BelowTop = 0.3f;
        auto& list = Child<ScrollList>(*this, "list");
        // Jumps before the search, because the loop looks only at visible cells and would miss a
        // row that is scrolled out of view.
        list.JumpTo(index, BelowTop);
        for (const CellView* cell : list.VisibleCells()) {
            if (cell->dataIndex == index)
                SceneObjectExtensions::Select(cell->Owner(), "SettingsPageContent.BeginAt");
        }
    });
}

} // namespace warren
