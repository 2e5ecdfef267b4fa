#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct WebRequest;

// What changes something carries an id, so that the backend does nothing twice. Where the player never heard how it
// went, his next request of the same text is that one again: it takes up the id, and gets the answer that was lost.
class RequestIds {
public:
    static RequestIds& Instance();

    void Begin(WebRequest& request, std::string_view body);
    // Heard is a refusal, too. What came to nothing in the same area before is then over: the player has gone on.
    void End(const WebRequest& request, bool isHeard);

    struct Open {
        std::string id;
        std::string area; // the first part of the path, apart for what is only fetched
        std::string text; // a digest
        int64_t beganAt = 0;
        bool isAtStake = false; // then it outlives the program
        bool isUnderWay = false;
    };

private:
    void LoadThoseOfPlayer();
    void Save() const;

    std::string _userId; // whose they are: nobody else takes them up
    std::vector<Open> _open;
};

template<> Record<RequestIds::Open> Describe();

} // namespace warren
