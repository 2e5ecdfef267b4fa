#pragma once

#include "engine/RecordJson.h"
#include "server/Call.h"
#include "server/HttpMessages.h"
#include "server/IdempotencyStore.h"
#include "server/WebPage.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

namespace warren {

enum class Access {
    Public, // no session needed
    Player, // guests, too
    Admin,
};

// Who keeps the answer.
enum class Keep {
    Never,
    WhileUnchanged, // the client, with an ETag; not for a call that spends, or that answers each player differently
    ForRetries,     // we, for a client that didn't get it: the call makes, spends or ends something
};

// Finds the function that answers a request. A call is a function from records to a record:
//
//     UserLevelData Rate(Call& call, const Rating& rating);
//     router.Add("PUT /levels/{id}/rating", Access::Player, Rate);
class Router {
public:
    // Runs a call inside its transaction.
    using Transaction = std::function<void(const std::function<void(Call&)>& work)>;

    struct Route {
        std::string verb;
        std::vector<std::string> path; // piece by piece
        Access access;
        Keep keep;
        bool isPage;                       // for a browser
        bool takesBody;                    // otherwise it isn't read
        size_t mostBytes = UsualMostBytes; // of a body as it is sent
        // From the text of the body to that of the answer.
        std::function<std::string(std::string body, const Transaction& transaction)> response;
    };

    static constexpr size_t UsualMostBytes = 512 << 10;

    struct Match {
        const Route* route = nullptr;
        std::vector<std::string> arguments;
    };

    // The path as in the example; a {name} stands for any one piece. `call` takes the record that is sent, if any;
    // one that may be missing is an optional.
    template<class Answer, class... Body>
        requires(sizeof...(Body) <= 1)
    Route& Add(std::string_view verbAndPath, Access access, Answer (*call)(Call&, const Body&...),
               Keep keep = Keep::Never) {
        Route& route = AddRoute(verbAndPath, access, keep);
        route.isPage = std::is_same_v<Answer, WebPage>;
        route.takesBody = sizeof...(Body) > 0;
        route.response = [call, keep](std::string body, const Transaction& transaction) {
            // Only what needs the data happens while others wait.
            const std::tuple<Body...> sent{ReadBody<Body>(body)...};
            body = {}; // a long one would take the room of what follows
            std::optional<Answer> response;
            std::string kept;
            transaction([&](Call& context) {
                const auto work = [&] {
                    std::apply([&](const Body&... record) { response.emplace(call(context, record...)); }, sent);
                };
                if (keep == Keep::ForRetries)
                    kept = IdempotencyStore::Once(context, [&] {
                        work();
                        return ToText(*response);
                    });
                else
                    work();
            });
            return keep == Keep::ForRetries ? std::move(kept) : ToText(*response);
        };
        return route;
    }

    // Of several routes that fit, the one that names most pieces: /levels/shared goes before /levels/{id}.
    Match Find(std::string_view verb, std::string_view path) const;

    const std::vector<Route>& Routes() const { return _routes; }

private:
    template<class Answer> static std::string ToText(const Answer& response) {
        if constexpr (std::is_same_v<Answer, WebPage>)
            return response.html;
        else
            return ToJson(response);
    }

    template<class Body> static Body ReadBody(std::string_view text) {
        if constexpr (std::is_same_v<Body, EnteredPassword>) {
            text = text.substr(0, text.find_last_not_of("\r\n") + 1);
            return {std::string(text.substr(text.find('=') + 1))};
        } else {
            Result<Body> body = FromJson<Body>(text.empty() ? "null" : text, UntrustedJsonLimits);
            if (!body)
                throw Refusal{400, "Errors/BAD_REQUEST"};
            return std::move(*body);
        }
    }

    Route& AddRoute(std::string_view verbAndPath, Access access, Keep keep);

    std::vector<Route> _routes;
};

} // namespace warren
