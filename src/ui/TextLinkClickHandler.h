#pragma once

#include "ui/InputListener.h"

#include "engine/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

// Opens the links in the label on the same object: <link=terms>our terms</link>. A link leads to the address that is
// listed for its id, to whoever was configured, or to the id itself where that is an address.
//
// An address opens only when it is one of the web or of this game: what a link says may come from outside.
class TextLinkClickHandler final : public Component, public InputListener {
public:
    struct LinkUrl {
        std::string id;
        std::string url;
    };
    std::vector<LinkUrl> linkUrls;

    static const Record<TextLinkClickHandler>& Settings();

    void Configure(std::function<void(const std::string& id)> onLinkPressed) {
        _onLinkPressed = std::move(onLinkPressed);
    }

    void OnPointerClick(const PointerEvent& event) override;

private:
    void Open(const std::string& address) const;

    std::function<void(const std::string&)> _onLinkPressed;
};

template<> Record<TextLinkClickHandler::LinkUrl> Describe();

} // namespace warren
