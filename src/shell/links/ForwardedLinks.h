#pragma once

#include "engine/Component.h"
#include "shell/links/SingleInstance.h"

#include <functional>
#include <string>
#include <utility>

namespace warren {

// Receives links from later starts of the game while this one runs.
class ForwardedLinks final : public Component {
public:
    void ListenTo(const SingleInstance& game, std::function<void(const std::string& link)> onLink) {
        _game = &game;
        _onLink = std::move(onLink);
    }

    void Update() override {
        while (const auto link = _game ? _game->TakeLink() : std::nullopt)
            _onLink(*link);
    }

private:
    const SingleInstance* _game = nullptr;
    std::function<void(const std::string& link)> _onLink;
};

} // namespace warren
