/*
 * Gives the template reader its vocabulary and its data. AddInterfaceTypes ties names to component
 * classes, and ReadInterfaceTemplates feeds the JSON files of the interface to ObjectTemplates,
 * with the styles going to a reader of their own. The first file that can't be read or parsed ends
 * the loading, and its name leads the message.
 */
#include "ui/InterfaceTemplates.h"

#include "engine/Resources.h"
#include "ui/BooleanToggleGroup.h"
#include "ui/Button.h"
#include "ui/ContentShifter.h"
#include "ui/Dropdown.h"
#include "ui/EventToggleGroup.h"
#include "ui/FPSDisplay.h"
#include "ui/GIFImage.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/LocalizedStatusText.h"
#include "ui/ParticlePicture.h"
#include "ui/Picture.h"
#include "ui/ProgressBar.h"
#include "ui/RigPicture.h"
#include "ui/SafeArea.h"
#include "ui/Scroll.h"
#include "ui/ScrollList.h"
#include "ui/Slider.h"
#include "ui/SoundButton.h"
#include "ui/SparedWhenLow.h"
#include "ui/Squash.h"
#include "ui/StateGraphics.h"
#include "ui/Tabs.h"
#include "ui/TextField.h"
#include "ui/TextLinkClickHandler.h"
#include "ui/TextSelection.h"
#include "ui/Toggle.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/ScrollerFormNavigation.h"
#include "ui/keys/SelectableUI.h"
#include "ui/panels/BubbleDisplay.h"
#include "ui/panels/DropdownPanel.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/NotificationBadge.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/panels/PCQuitNavBar.h"
#include "ui/panels/PageableModalContent.h"
#include "ui/panels/PulloutActionSheet.h"
#include "ui/panels/SkeletonActivityIndicator.h"
#include "ui/panels/TouchCatcher.h"
#include "ui/pullout/PageNavButton.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

// The strings equal the class names except where Component itself is registered. They are what
// templates refer to, so a class that is renamed should keep its string, or the templates that use
// it must change too. Several classes, such as ToggleGroup and FoldingColumn, come from headers
// with other names, so an include that seems unused here may still be needed.
void AddInterfaceTypes(ComponentTypes& types) {
    // Must match the name that the caller passes when it creates the ObjectTemplates.
    types.Add<Element>("Element");
    types.Add<Row>("Row");
    types.Add<Column>("Column");
    types.Add<FoldingColumn>("FoldingColumn");
    types.Add<Grid>("Grid");
    types.Add<Scroll>("Scroll");
    types.Add<ScrollList>("ScrollList");
    types.Add<SafeArea>("SafeArea");
    types.Add<NavBarSafeArea>("NavBarSafeArea");
    types.Add<BottomOptionsSafeArea>("BottomOptionsSafeArea");
    types.Add<LeftSafeArea>("LeftSafeArea");
    types.Add<SparedWhenLow>("SparedWhenLow");

    types.Add<Picture>("Picture");
    types.Add<ParticlePicture>("ParticlePicture");
    types.Add<GIFImage>("GIFImage");
    types.Add<Label>("Label");
    types.Add<LocalizedStatusText>("LocalizedStatusText");
    types.Add<TextSelection>("TextSelection");
    types.Add<TextLinkClickHandler>("TextLinkClickHandler");
    types.Add<ProgressBar>("ProgressBar");

    types.Add<Button>("Button");
    // Shows its state through a graphic on the same object, such as a Label.
    types.Add<GraphicButton>("GraphicButton");
    types.Add<Toggle>("Toggle");
    types.Add<ToggleKnob>("ToggleKnob");
    types.Add<ToggleGroup>("ToggleGroup");
    // Adds a ToggleGroup to its object when enabled if there is none, so a template needn't name
    // both.
    types.Add<EventToggleGroup>("EventToggleGroup");
    types.Add<BooleanToggleGroup>("BooleanToggleGroup");
    types.Add<Slider>("Slider");
    types.Add<Dropdown>("Dropdown");
    types.Add<TextField>("TextField");
    types.Add<Tabs>("Tabs");

    types.Add<SoundButton>("SoundButton");
    types.Add<Squash>("Squash");
    types.Add<ContentShifter>("ContentShifter");
    types.Add<LabelShifter>("LabelShifter");
    types.Add<SelectableGraphicColor>("SelectableGraphicColor");
    types.Add<ToggleGraphicColor>("ToggleGraphicColor");
    types.Add<ToggleSprite>("ToggleSprite");
    types.Add<ToggleTextColor>("ToggleTextColor");
    types.Add<OnSelectColor>("OnSelectColor");
    types.Add<OnSelectImage>("OnSelectImage");
    types.Add<OnInteractableColor>("OnInteractableColor");
    types.Add<FormNavigation>("FormNavigation");
    types.Add<ScrollerFormNavigation>("ScrollerFormNavigation");
    types.Add<SelectableUI>("SelectableUI");
    types.Add<SelectableUIManager>("SelectableUIManager");
    types.Add<KeyBadge>("KeyBadge");
    types.Add<RigPicture>("RigPicture");
    types.Add<Component>("OwnRabbit"); // a placeholder, which the game replaces by a class of its own
    // Like the line before, this ties the name to the plain base class.
    types.Add<Component>("OwnCoat");
    types.Add<SkeletonActivityIndicator>("SkeletonActivityIndicator");
    // Needs a Label on the same object, which FPSDisplay::OnCreate looks up and Update writes to.
    types.Add<FPSDisplay>("FPSDisplay");
    types.Add<TouchCatcher>("TouchCatcher");
    types.Add<DisplayPanel>("DisplayPanel");
    types.Add<NotificationPanel>("NotificationPanel");
    types.Add<NotificationBadge>("NotificationBadge");
    types.Add<DropdownPanel>("DropdownPanel");
    types.Add<PageableModalContent>("PageableModalContent");
    types.Add<BubbleDisplay>("BubbleDisplay");
    types.Add<ModalDisplayer>("ModalDisplayer");
    types.Add<PulloutActionSheet>("PulloutActionSheet");
    types.Add<PCQuitNavBar>("PCQuitNavBar");
    types.Add<PulloutMenu>("PulloutMenu");
    types.Add<PulloutNavBar>("PulloutNavBar");
    types.Add<PageNavButton>("PageNavButton");
    types.Add<PulloutPage>("PulloutPage");
}

std::optional<Failure> ReadInterfaceTemplates(ObjectTemplates& templates) {
    // The names include the folder, which is why the comparisons below spell out "ui/". Files are
    // handled in the order of the list, and the styles get no special place in it.
    for (const std::string& name : Resources::List("ui", ".json")) {
        // The palette holds no templates, so it must not reach Read.
        if (name == "ui/palette.json")
            continue;
        // A new string for each file, so that no text is carried over from the one before.
        std::string json;
        if (const auto error = Resources::Read(name, json))
            return Failure{name + ": " + error.message()};
        const auto failure = name == "ui/styles.json" ? templates.ReadStyles(json) : templates.Read(json);
        // What earlier files have added stays in `templates`. A failure "bad value" in
        // ui/menu.json would be returned as "ui/menu.json: bad value".
        if (failure)
            return Failure{name + ": " + failure->message};
    }
    return {};
}

} // namespace warren
