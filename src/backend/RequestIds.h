#pragma once

#include "backend/WebRequest.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Gives each changing request an id, so that the backend never carries it out twice. If no response arrives, the
// player's next identical request reuses the id, and gets the response that was lost.
class RequestIds {
public:
    static RequestIds& Instance();

    void Begin(WebRequest& request, std::string_view body);
    // Ends the request. `isHeard` tells whether the backend has responded, even with a refusal. If so, also ends the
    // unanswered requests to the same area, such as "/purchases": the player has sent another one instead of repeating
    // them.
    void End(const WebRequest& request, bool isHeard);

    // Returns the ids of unanswered deals, so that the backend can tell which were carried out. An identical request
    // after this call counts as a new one.
    std::vector<std::string> BeginToSettle();
    // Ends the requests that BeginToSettle() has returned. `done` contains the ids of those that the backend has
    // carried out. Returns whether the player has paid or received something by any of them.
    bool Settle(const std::vector<std::string>& done);

    struct Open {
        std::string id;
        std::string area; // the first part of the path; with the prefix "GET " for GET requests
        std::string text; // a digest of the request's method, path and body
        int64_t beganAt = 0;
        // Requests with another stake than Nothing are remembered after a restart.
        WebRequest::Stake stake = WebRequest::Stake::Nothing;
        bool isUnderWay = false;
        bool isBeingSettled = false;
    };

private:
    bool IsBusy(const std::string& area) const;
    void LoadRequestsOfPlayer();
    void Save() const;

    std::string _userId; // the player to whom the requests belong
    std::vector<Open> _open;
};

template<> Record<RequestIds::Open> Describe();

} // namespace warren
