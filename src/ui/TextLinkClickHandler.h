#pragma once

#include "ui/InputListener.h"

#include "engine/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

// Opens the links in the label on the same object: <link=terms>our terms</link>. If `linkUrls` has no address for the
// id, calls the function that was set by Configure(). Without one, the id itself must be an address.
//
// Opens only addresses of the web and of this game, because the text of a link may come from outside.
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
