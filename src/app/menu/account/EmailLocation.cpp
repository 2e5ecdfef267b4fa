/*
 * Fills in the part of a page that says where to find an e-mail. With an own backend the text
 * names the mail folder; otherwise it uses a term without a place.
 */
#include "app/menu/account/EmailLocation.h"

#include "core/Device.h"
#include "shell/App.h"
#include "shell/OwnBackend.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void EmailLocation::Show(const Component& page) {
    const OwnBackend* own = AppOf(page).GetOwnBackend();
    Label& text = Child<Label>(page, "letter_place/text");
    text.SetTerm(own ? "Account/LETTER_PLACE" : "Account/LETTER_AT_SERVER");
    Button& open = Child<Button>(page, "letter_place/open");
    open.Owner().SetActive(own && Device::IsDesktop());
    // Show can run again on the same page, and without this each call would add another handler.
    open.onClick.Clear();
    if (own) {
        const std::string folder = own->MailFolder().string();
        text.SetParam("PLACE", folder);
        open.onClick.AddForever([&open, folder] { MediaOf(open).openAddress("file://" + folder); });
    }
    Child<Element>(page, "letter_place").Owner().SetActive(true);
}

} // namespace warren
