#pragma once

#include "backend/WebRequest.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What changes something carries an id, so that the backend does nothing twice. As long as the player doesn't know how
// it went, his next request of the same text is that one again: it takes up the id, and gets the answer that was lost.
class RequestIds {
public:
    static RequestIds& Instance();

    void Begin(WebRequest& request, std::string_view body);
    // Heard is a refusal, too. What came to nothing in the same area before is then over: the player has gone on.
    void End(const WebRequest& request, bool isHeard);

    // Deals of which he will know as soon as he sees his account anew. What is asked for after that is a new one.
    std::vector<std::string> BeginToSettle();
    // Whether one that seemed to have failed is among those that were done.
    bool Settle(const std::vector<std::string>& done);

    struct Open {
        std::string id;
        std::string area; // the first part of the path, apart for what is only fetched
        std::string text; // a digest
        int64_t beganAt = 0;
        WebRequest::Stake stake = WebRequest::Stake::Nothing; // with any, it outlives the program
        bool isUnderWay = false;
        bool isBeingSettled = false;
    };

private:
    bool IsBusy(const std::string& area) const;
    void LoadThoseOfPlayer();
    void Save() const;

    std::string _userId; // whose they are: nobody else takes them up
    std::vector<Open> _open;
};

template<> Record<RequestIds::Open> Describe();

} // namespace warren
