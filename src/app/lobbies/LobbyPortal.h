#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

class LevelEntity;
class LobbyScene;

// Where a portal of a lobby leads: its name floats over it, and who enters is taken there. Stands on an object of its
// own from one set-up of the lobby to the next.
class LobbyPortal : public Component {
public:
    // Null for a portal that leads nowhere.
    static LobbyPortal* Make(LobbyScene& lobby, LevelEntity& entity);

    // In the language that is spoken now.
    void UpdateNameDisplay();
    // Whether the journey goes on there.
    virtual bool LeadsOn() const { return false; }
    LevelEntity& Entity() const { return *_entity; }

    void OnDisable() override { _entered.End(); }

protected:
    LobbyScene& Lobby() const { return *_lobby; }

    virtual void Dress() {}
    virtual void OnPlayerEntered() = 0;
    virtual bool RemovesOthers() const { return true; }

    // The player steps back out.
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
