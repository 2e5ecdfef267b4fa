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
    Public, // no login needed
    Player, // accounts and guests
    Admin,
};

// Where the response is kept.
enum class Keep {
    Never,
    WhileUnchanged, // kept by the client, with an ETag; only for calls that change nothing and answer all players alike
    ForRetries,     // kept by the server, for retries of calls that create, spend or delete something
};

// Finds the call that handles a request. A call is a function that takes a record and returns another one:
//
//     UserLevelData Rate(Call& call, const Rating& rating);
//     router.Add("PUT /levels/{id}/rating", Access::Player, Rate);
class Router {
public:
    // Runs a call inside its transaction.
    using Transaction = std::function<void(const std::function<void(Call&)>& work)>;

    struct Route {
        std::string verb;
        std::vector<std::string> path; // the parts between the slashes
        Access access;
        Keep keep;
        bool isPage;                       // the response is a web page
        bool takesBody;                    // if false, the server doesn't receive a body
        size_t mostBytes = UsualMostBytes; // maximum size of the body, before decompression
        // Runs the call. Takes the body as text, and returns the text of the response.
        std::function<std::string(std::string body, const Transaction& transaction)> run;
    };

    static constexpr size_t UsualMostBytes = 512 << 10;

    struct Match {
        const Route* route = nullptr;
        std::vector<std::string> arguments;
    };

    // A {name} in the path stands for any one part. `call` takes the record in the body, if there is one. A record that
    // may be missing is a std::optional.
    template<class Answer, class... Body>
        requires(sizeof...(Body) <= 1)
    Route& Add(std::string_view verbAndPath, Access access, Answer (*call)(Call&, const Body&...),
               Keep keep = Keep::Never) {
        Route& route = AddRoute(verbAndPath, access, keep);
        route.isPage = std::is_same_v<Answer, WebPage>;
        route.takesBody = sizeof...(Body) > 0;
        route.run = [call, keep](std::string body, const Transaction& transaction) {
            // Parses the body before the transaction, so that other requests don't wait for that.
            const std::tuple<Body...> sent{ReadBody<Body>(body)...};
            body = {}; // frees the memory of a long body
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

    // If several routes match, returns the one with the fewest {names}: /levels/shared before /levels/{id}. `route` is
    // null if none matches.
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
