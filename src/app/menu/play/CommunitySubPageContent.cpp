/*
 * Fills the community tab with a list of buttons and handles the field for shared level links.
 * OnCreate() builds the rows through AddRow() and connects each button to its handler, and
 * OnStart() then sets the page's title. The handlers mostly pass the request on to the app's
 * navigator, link handler or pullout menu, and record a button event. The only state kept here is
 * the pointer to the link field, which OnCreate() sets and OnPlayLinkPressed() reads.
 */
#include "app/menu/play/CommunitySubPageContent.h"

#include "app/menu/play/LevelLink.h"
#include "backend/AppConfig.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/TextField.h"
#include "ui/pullout/PulloutPage.h"

#include <array>
#include <utility>

namespace warren {

namespace {

// The name goes to the navigator and into the recorded event, while the other three only decide
// how the row looks.
struct Filter {
    const char* name;
    const char* term;
    const char* icon;
    const char* color;
};
constexpr std::array Filters = {Filter{"recommended", "Filters/RECOMMENDED", "ui/icons/heart", "charmed"},
                                Filter{"newest", "Filters/NEWEST", "ui/icons/news", "gems"},
                                Filter{"hardest", "Filters/HARDEST", "ui/icons/flag", "burned"}};

} // namespace

void CommunitySubPageContent::OnCreate() {
    SubPageContent::OnCreate();
    // The lambda keeps a pointer to the name. This is enough, because the names are string
    // literals and outlive the rows.
    for (const Filter& filter : Filters)
        AddRow("play_row", filter.term, filter.icon, filter.color,
               [this, name = filter.name] { StartRoutine(OnPlayFilterPressed(name)); });
    AddRow("play_row", "SPECTATE", "ui/icons/eye", "success", [this] { OnSpectateButtonPressed(); });
    AddRow("button_row", "Pullout/Play/RECENTLY_PLAYED", "ui/icons/clock", "gold",
           [this] { OnRecentlyPlayedPressed(); });
    auto& chat = Child<Button>(*this, "chat");
    // Without a configured address the button is hidden, so a press never opens an empty one.
    chat.Owner().SetActive(!AppConfig::Instance().url.discordServer.empty());
    chat.onClick.AddForever([this] {
        UserAppSession::AddButtonPressEvent("DISCORD");
        MediaOf(*this).openAddress(AppConfig::Instance().url.discordServer);
    });
    _levelLinkField = &Child<TextField>(*this, "link");
    // Confirming the text in the field and pressing the button beside it take the same path.
    _levelLinkField->onConfirm.AddForever([this] { OnPlayLinkPressed(); });
    Child<Button>(*this, "play_link").onClick.AddForever([this] { OnPlayLinkPressed(); });
    Child<Button>(*this, "enter").onClick.AddForever([this] { OnEnterKingdomPressed(); });
}

// Sets the full title of the page, because the tab only has space for "Players".
void CommunitySubPageContent::OnStart() {
    SubPageContent::OnStart();
    GetPulloutPage()->TitleText().SetTerm("COMMUNITY_LEVELS");
}

void CommunitySubPageContent::AddRow(const char* rowTemplate, const std::string& term, const char* icon,
                                     const char* color, std::function<void()> onClick) const {
    // The template must have a button at its root, a label "Text" and a picture "Icon", since all
    // rows are filled in the same way.
    const auto& area = Child<Element>(*this, "rows");
    Button& row = area.GetCanvas()->Make<Button>(rowTemplate, &area.Owner());
    Child<Label>(row, "Text").SetTerm(term);
    Child<Picture>(row, "Icon").SetSprite(icon);
    Child<Picture>(row, "Icon").SetColor(MediaOf(*this).palette.Get(color));
    row.onClick.AddForever(std::move(onClick));
}

// Takes the filter by value, because the routine still needs it after the wait, when the caller's
// temporary string is gone.
Routine CommunitySubPageContent::OnPlayFilterPressed(std::string filter) {
    const auto result = co_await AppOf(*this).Navigator().PlayCommunityLevel(filter);
    // Counts only levels that have really started, unlike the other buttons here, which record the
    // press at once.
    if (result.success)
        UserAppSession::AddButtonPressEvent("PLAY_COMMUNITY_FILTER", {{"filter", filter}});
}

void CommunitySubPageContent::OnSpectateButtonPressed() {
    UserAppSession::AddButtonPressEvent("SPECTATE");
    (void)AppOf(*this).Navigator().Spectate();
}

void CommunitySubPageContent::OnRecentlyPlayedPressed() {
    UserAppSession::AddButtonPressEvent("RECENTLY_PLAYED");
    GetPulloutMenu()->LoadPageData(ZBPageData::RecentlyPlayedPageData());
}

void CommunitySubPageContent::OnPlayLinkPressed() {
    const std::string& text = _levelLinkField->Text();
    // An empty field is ignored silently. Text without a token, such as "abc", displays an error
    // instead.
    if (text.empty())
        return;
    if (const auto token = LevelLink::ReadSharingToken(text))
        (void)AppOf(*this).Links().PlaySharedLevel(*token);
    else
        Toast::DisplayError("Pullout/Play/INVALID_LINK");
}

void CommunitySubPageContent::OnEnterKingdomPressed() {
    UserAppSession::AddButtonPressEvent("ENTER_KINGDOM", {{"location", PageEventId()}});
    // Other realms can have a lobby too, so the scene alone doesn't tell whether the player is
    // already there. Both must match before closing the menu is enough.
    const bool isThere = AppOf(*this).Transitioner().SceneName() == SceneName::RealmLobby &&
                         KingdomContext::Instance().RealmId() == CommunityRealmId;
    if (isThere)
        GetScene().Find<PulloutMenuScene>()->DismissPulloutMenu();
    else
        (void)AppOf(*this).Navigator().PlayRealmLobby(CommunityRealmId);
}

} // namespace warren
