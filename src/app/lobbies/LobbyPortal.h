#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

class LevelEntity;
class LobbyScene;

// A portal of a lobby. Shows the name of its destination, and takes the player there. It has its own scene object,
// which is destroyed when the lobby is set up again.
class LobbyPortal : public Component {
public:
    // Returns null if the portal leads nowhere.
    static LobbyPortal* Make(LobbyScene& lobby, LevelEntity& entity);

    // Shows the portal's name in the current language.
    void UpdateNameDisplay();
    // Whether this portal leads to what the player should play next. If so, its name is highlighted.
    virtual bool LeadsOn() const { return false; }
    LevelEntity& Entity() const { return *_entity; }

    void OnDisable() override { _entered.End(); }

protected:
    LobbyScene& Lobby() const { return *_lobby; }

    virtual void Dress() {}
    virtual void OnPlayerEntered() = 0;
    virtual bool RemovesOthers() const { return true; }

    // Sends the player back out of the portal.
    void Reject();

    // The second part of an id like "realm.forest"; empty when there is none.
    static std::string LinkOf(std::string_view tileObjectId);

private:
    void Watch(LobbyScene& lobby, LevelEntity& entity);

    LobbyScene* _lobby = nullptr;
    LevelEntity* _entity = nullptr;
    Subscription _entered;
};

} // namespace warren
