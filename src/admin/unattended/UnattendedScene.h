#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Component.h"
#include "engine/Task.h"

#include <functional>
#include <optional>
#include <string>

namespace warren {

// The base of programs that work on the backend's data without a player or a window. Logs in as an administrator.
class UnattendedScene : public Component {
public:
    std::string testUserEmail;
    std::string testUserPassword;

    // Set this when the work is done.
    std::optional<int> exitCode;

    void OnCreate() override;

    // Runs a whole program: `make` adds the component to the object, and frames run until it has an exit code. The
    // account is in WARREN_TEST_EMAIL and WARREN_TEST_PASSWORD; throws std::invalid_argument if they aren't set.
    static int Run(const std::string& serverUrl, const std::function<UnattendedScene&(SceneObject& object)>& make);

protected:
    // Empty if it succeeds.
    Task<std::optional<RequestFailureInfo>> Login();

    // The backend's message, or the HTTP status if there is none.
    static std::string MessageOf(const RequestFailureInfo& failure);
};

} // namespace warren
