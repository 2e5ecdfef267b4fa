/*
 * Turns a click on a label into an opened address or a call of the listener. The link's id is
 * looked up in the list first, then goes to the listener, and serves as the address itself only if
 * there is neither. Whatever is to be opened passes one check of its beginning and its characters.
 */
#include "ui/TextLinkClickHandler.h"

#include "core/Logger.h"
#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Label.h"

#include <algorithm>
#include <array>

namespace warren {

template<> Record<TextLinkClickHandler::LinkUrl> Describe() {
    return {{"id", &TextLinkClickHandler::LinkUrl::id}, {"url", &TextLinkClickHandler::LinkUrl::url}};
}

const Record<TextLinkClickHandler>& TextLinkClickHandler::Settings() {
    static const Record<TextLinkClickHandler> Fields = {Component::Settings(),
                                                        {"linkUrls", &TextLinkClickHandler::linkUrls}};
    return Fields;
}

namespace {

bool MayBeOpened(std::string_view address) {
    constexpr std::array<std::string_view, 3> Starts = {"https://", "http://", "warren://"};
    const bool isPlain =
        std::ranges::all_of(address, [](char c) { return static_cast<unsigned char>(c) > ' ' && c != '\x7f'; });
    return isPlain && std::ranges::any_of(Starts, [&](std::string_view start) { return address.starts_with(start); });
}

} // namespace

void TextLinkClickHandler::Open(const std::string& address) const {
    if (MayBeOpened(address))
        MediaOf(*this).openAddress(address);
    else
        LogWarning(*this, "this is no address that is opened: " + address);
}

void TextLinkClickHandler::OnPointerClick(const PointerEvent& event) {
    const Label* label = GetComponent<Label>();
    const std::string id = label ? label->LinkAt(event.position) : std::string();
    // Also covers an object without a label.
    if (id.empty())
        return;
    const auto listed = std::ranges::find(linkUrls, id, &LinkUrl::id);
    if (listed != linkUrls.end())
        Open(listed->url);
    else if (_onLinkPressed)
        _onLinkPressed(id);
    else
        Open(id);
}

} // namespace warren
