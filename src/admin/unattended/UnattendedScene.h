#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Component.h"
#include "engine/Task.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// Work for the backend that needs no player and no window. It has an account of its own, which administers the backend.
class UnattendedScene : public Component {
public:
    std::string testUserEmail;
    std::string testUserPassword;

    // Once there is nothing more to do.
    std::optional<int> exitCode;

    void OnCreate() override;

    // A whole program: lets the scene that `make` adds to the object work until it has an exit code. The account stands
    // in WARREN_TEST_EMAIL and WARREN_TEST_PASSWORD; without it this throws a std::invalid_argument.
    static int Run(const std::string& serverUrl, const std::function<UnattendedScene&(SceneObject& object)>& make);

protected:
    // None for a success.
    Task<std::optional<RequestFailureInfo>> Login();

    // What the backend says, if it says anything.
    static std::string MessageOf(const RequestFailureInfo& failure);
};

} // namespace warren
