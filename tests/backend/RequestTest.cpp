/*
 * Sends real HTTP requests to small servers on this machine and checks what the client makes of
 * the answers, from signing and failures to redirects and caching. A test registers its handlers,
 * starts the server, which also stores its address in ServerContext, then sends and waits on the
 * main loop. Handlers run on server threads, so what they capture by reference must outlive the
 * requests. The fixture resets ServerContext, but HttpCache is shared as well and its entries must
 * be removed by the tests that depend on them. The tests of Url and ServerContext need no server.
 */
#include "ScriptedBackend.h"

#include "backend/HttpCache.h"
#include "backend/Signature.h"
#include "backend/WebTransport.h"
#include "engine/Console.h"
#include "level/Price.h"

#include <atomic>

namespace warren {
namespace {

using Networking::FailureReason;

struct RequestTest : ScriptedBackendTest {
    // Starts a server that sends this response.
    void Answer(int status, const std::string& body) {
        // Captures by value, because the handler runs after Answer has returned and its parameters
        // are gone.
        server.handlers.Get("/price", [=](const httplib::Request&, httplib::Response& response) {
            response.status = status;
            response.set_content(body, "application/json");
        });
        StartServer();
    }
    template<class M = Price> RequestResult<M> Get(int timeout = 5) {
        // The client is also passed as the requester. It must stay enabled, since a request whose
        // requester is switched off ends with neither success nor failure.
        return Await(client.SendRequestAsync<M>(client.GETRequest("/price", timeout), &client));
    }
};

TEST_F(RequestTest, SendsASignedAndPackedBody) {
    httplib::Request seen;
    server.handlers.Post("/buy", [&seen](const httplib::Request& request, httplib::Response& response) {
        seen = request;
        // The record has no use for the field "unknown"; such extra fields must not make the
        // response unreadable.
        response.set_content(R"({"amount":7,"unknown":1})", "application/json");
    });
    StartServer();
    ServerContext::Instance().deviceToken = std::string(32, 'T');
    ServerContext::Instance().cookie = "session=1; Path=/";

    // The signature expected below is a fixed text that belongs to this exact body, so a change
    // here requires a new one there.
    const std::string body = R"({"email":"a@b.c"})";
    const auto result = Await(client.SendRequestAsync<Price>(client.POSTRequest("/buy"), body, &client));
    ASSERT_TRUE(result.success);
    EXPECT_EQ(result.success->statusCode, 200);
    EXPECT_EQ(result.success->responseObject.amount, 7);
    EXPECT_EQ(seen.get_header_value("Signature"), "u655TchDHjcaFetflUMknqz16b8287HwSiRTmEY+ExM=");
    EXPECT_EQ(seen.get_header_value("Cookie"), "session=1; Path=/");
    EXPECT_EQ(seen.get_header_value("Device-Token"), std::string(32, 'T'));
    EXPECT_EQ(seen.get_header_value("App-Id"), "warren");
    EXPECT_EQ(seen.body, body) << "the server must be able to decompress the body";
}

TEST_F(RequestTest, AnEmptyBodyIsNotSigned) {
    httplib::Request seen;
    server.handlers.Put("/touch", [&seen](const httplib::Request& request, httplib::Response& response) {
        seen = request;
        response.set_content("true", "application/json");
    });
    StartServer();
    EXPECT_TRUE(Await(client.SendRequestAsync<bool>(client.PUTRequest("/touch"), nullptr)).success->responseObject);
    // Even an empty body is marked as compressed. The cookie and the token are missing because the
    // fixture has just reset the context.
    EXPECT_EQ(seen.get_header_value("Content-Encoding"), "gzip");
    EXPECT_FALSE(seen.has_header("Signature") || seen.has_header("Cookie") || seen.has_header("Device-Token"));
}

TEST_F(RequestTest, EachErrorResponseHasItsFailure) {
    struct Case {
        int status;
        std::string body;
        FailureReason reason;
        std::string message; // "-" if there is no message for the player
        int code = 0;
    };
    // The outcome depends on the body as well as on the status. A 404 with an error record is the
    // backend's own answer, while a 404 with "{}" counts as having no connection and has no
    // message. The 5xx cases get the key of a general message, unless the body brings its own as
    // in the last case.
    const Case cases[] = {
        {400, R"({"error":{"message":"too dear","code":-5},"info":{"price":{"amount":3}}})", FailureReason::Unknown,
         "too dear", -5},
        {404, R"({"error":{"message":"gone","code":-77}})", FailureReason::Unknown, "gone", -77},
        {404, "{}", FailureReason::NoInternet, "-"},
        {500, "", FailureReason::NoInternet, "Errors/NO_INTERNET"},
        {502, "<html>secret</html>", FailureReason::NoInternet, "Errors/NO_INTERNET"},
        {503, "<html></html>", FailureReason::UnderMaintenance, "Errors/UNDER_MAINTENANCE"},
        {503, R"({"error":{"message":"back at nine"}})", FailureReason::UnderMaintenance, "back at nine"},
    };
    // The handler reads this index by reference, so one handler serves all cases. The loop
    // advances it only after the response has been awaited.
    size_t current = 0;
    server.handlers.Get("/price", [&](const httplib::Request&, httplib::Response& response) {
        response.status = cases[current].status;
        response.set_content(cases[current].body, "application/json");
    });
    StartServer();

    std::string log;
    // Collects the console output of all cases. The 502 page contains the word that is searched
    // for at the end.
    const auto subscription = Console::OnLine().Add([&log](auto, std::string_view line) { log += line; });
    for (; current < std::size(cases); ++current) {
        const Case& each = cases[current];
        SCOPED_TRACE(each.body);
        const auto result = Get();
        ASSERT_TRUE(result.failure && !result.success);
        EXPECT_EQ(result.failure->statusCode, each.status);
        EXPECT_EQ(result.failure->failureReason, each.reason);
        EXPECT_EQ(result.failure->error ? result.failure->error->message : "-", each.message);
        // Cases without a code in their body are compared with 0, the default of the field.
        EXPECT_TRUE(!result.failure->error || result.failure->Is(static_cast<RequestError::Code>(each.code)));
        // Only the body of the first case has an info object.
        EXPECT_EQ(result.failure->info.Find("price") != nullptr, current == 0);
        EXPECT_EQ(result.failure->IsRefusal(), current < 2)
            << "only the backend's own error response must count as a refusal";
    }
    EXPECT_EQ(log.find("secret"), log.npos) << "responses must not be logged";
}

// The refusal of a request that was sent before the latest login must not cause another login.
TEST_F(RequestTest, IgnoresRefusalsOfAnEarlierSession) {
    Answer(401, R"({"error":{}})");
    int refusals = 0;
    const auto subscription = RemoteObjectManagerAsync::OnRequestFailure().Add([&](const auto&) { ++refusals; });
    // In the first round the cookie is the same before and after, so the refusal is reported and
    // the count becomes 1. In the second round it changes from "guest" to "member" while the
    // request is running, and the count must stay 1.
    for (const char* later : {"guest", "member"}) {
        ServerContext::Instance().cookie = "guest";
        const auto task = client.SendRequestAsync<Price>(client.GETRequest("/price"), &client);
        // Must come after sending and before waiting. The test relies on the client noting the
        // session at the moment of the call.
        ServerContext::Instance().cookie = later;
        EXPECT_TRUE(Await(task).failure);
        EXPECT_EQ(refusals, 1) << later;
    }
}

TEST_F(RequestTest, AnUnreadableRecordIsAFailure) {
    Answer(200, R"({"amount":"secret"})");
    const auto result = Get();
    ASSERT_TRUE(result.failure);
    EXPECT_EQ(result.failure->error->message, "Errors/CORRUPT_RESPONSE_DATA");
    // The server did respond with 200, but the failure carries 0, as it does for a request without
    // any response.
    EXPECT_EQ(result.failure->statusCode, 0);
    EXPECT_TRUE(Get<bool>().success->responseObject) << "a request for a bool must accept any valid JSON";
}

// Proxies and the login pages of public networks may respond with status 200 although nothing was saved.
TEST_F(RequestTest, OnlyTheBackendCanConfirmASave) {
    std::string text;
    server.handlers.Put("/save", [&text](const httplib::Request&, httplib::Response& response) {
        response.set_content(text, "application/json");
    });
    StartServer();
    const auto save = [this] { return Await(client.SendRequestAsync<bool>(client.PUTRequest("/save"), nullptr)); };
    // Neither answer is valid JSON, which is the least that a request for a bool demands.
    for (const char* answer : {"", "<html>Your room number?</html>"}) {
        text = answer;
        const auto result = save();
        EXPECT_TRUE(result.failure && !result.failure->IsRefusal()) << answer;
    }
    int status = 204;
    // Runs after the handler for /save and replaces its status, so the test can change the status
    // from here on without another handler.
    server.handlers.set_post_routing_handler([&status](const auto&, auto& response) { response.status = status; });
    text.clear();
    EXPECT_TRUE(save().failure) << "login pages of public networks may also respond with status 204";
    status = 200;
    text = "true";
    EXPECT_TRUE(save().success);
}

TEST_F(RequestTest, LargeTextsArriveWhole) {
    server.handlers.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
        response.set_content(request.body, "application/json"); // sends the text back; the server compresses it
    });
    StartServer();
    // As JSON this is at least 400,001 characters: 200,000 digits, 199,999 commas and two
    // brackets. It is so uniform that its compressed size says little about the size after
    // unpacking.
    const std::vector<int> numbers(200'000, 7);
    const auto result =
        Await(client.SendRequestAsync<std::vector<int>>(client.POSTRequest("/echo"), ToJson(numbers), nullptr));
    ASSERT_TRUE(result.success);
    EXPECT_EQ(result.success->responseObject, numbers);
}

TEST_F(RequestTest, UnreachableServer) {
    // No server is started: nothing is expected to listen on port 1, so the connection fails
    // before there is any HTTP status.
    ServerContext::Instance().url = "http://127.0.0.1:1";
    const auto result = Get();
    ASSERT_TRUE(result.failure);
    EXPECT_EQ(result.failure->failureReason, FailureReason::NoInternet);
    EXPECT_EQ(result.failure->error->message, "Errors/NO_INTERNET");
    EXPECT_EQ(result.failure->statusCode, 0);
    EXPECT_EQ(result.failure->uri, "http://127.0.0.1:1/price");
}

// Responds to the first request of each connection. Reads the second, but closes the connection without a response.
class ForgetfulServer {
public:
    ForgetfulServer() {
        // Port 0 lets the system choose a free port. getsockname then writes the chosen one back
        // into this variable for the url.
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        ::bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
        ::listen(_listener, 8);
        ::getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        // Started last, when the socket is already listening, so a client may connect as soon as
        // the constructor returns.
        _thread = std::thread([this] { Serve(); });
    }
    // On Linux, shutdown makes the waiting accept fail, which ends the loop in Serve. Without it,
    // join would wait forever. The listener is closed only after the thread has stopped using it.
    ~ForgetfulServer() {
        ::shutdown(_listener, SHUT_RDWR);
        _thread.join();
        ::close(_listener);
    }

    std::string url;
    // Atomic because the server thread counts while the test reads.
    std::atomic<int> received = 0;

private:
    void Serve() {
        constexpr std::string_view Answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}";
        // Handles one connection at a time. The step of the loop closes the client, and runs after
        // a break from the inner loop too.
        for (int client = 0; (client = ::accept(_listener, nullptr, nullptr)) >= 0; ::close(client)) {
            std::array<char, 4096> request{};
            // The first round answers. The second only counts the request, and leaving the loop
            // then closes the connection.
            for (const bool answers : {true, false}) {
                if (::recv(client, request.data(), request.size(), 0) <= 0)
                    break;
                ++received;
                if (answers)
                    (void)::send(client, Answer.data(), Answer.size(), 0);
            }
        }
    }

    int _listener = ::socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};

TEST_F(RequestTest, OnlyGetRequestsAreRepeatedAutomatically) {
    ForgetfulServer forgetful;
    ServerContext::Instance().url = forgetful.url;
    // The first GET is answered. The second goes over the same connection, gets no answer and is
    // sent again over a new one, which makes 3 received requests. The POST is then the unanswered
    // second request of that new connection, and adds just 1.
    EXPECT_TRUE(Await(client.SendRequestAsync<bool>(OpenClient::GETRequest("/"), nullptr)).success);
    EXPECT_TRUE(Await(client.SendRequestAsync<bool>(OpenClient::GETRequest("/"), nullptr)).success);
    EXPECT_EQ(forgetful.received, 3);
    // The server may have carried out a POST before the connection broke, so sending it again
    // could do the same thing twice.
    EXPECT_TRUE(Await(client.SendRequestAsync<bool>(OpenClient::POSTRequest("/"), nullptr)).failure);
    EXPECT_EQ(forgetful.received, 4);
}

TEST_F(RequestTest, TheTimeoutCoversTheWholeResponse) {
    // Shared with the server, which may still read the flag after the test.
    const auto isOver = std::make_shared<std::atomic<bool>>(false);
    server.handlers.Get("/price", [isOver](const httplib::Request&, httplib::Response& response) {
        // Sends one byte about every 20 milliseconds. A timeout that started anew with each
        // received byte would never run out, so only a limit for the whole response can end this
        // request.
        response.set_chunked_content_provider("application/json", [isOver](size_t, httplib::DataSink& sink) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            // Returning false ends the response, so the server thread can finish once the test has
            // set the flag.
            return !*isOver && sink.write(" ", 1); // keeps sending a single byte
        });
    });
    StartServer();
    const auto start = std::chrono::steady_clock::now();
    const auto result = Get(1);
    *isOver = true;
    // The bound is far above the timeout of 1 passed to Get, to leave room for a slow machine.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
    ASSERT_TRUE(result.failure);
    EXPECT_EQ(result.failure->statusCode, 0);
    EXPECT_EQ(result.failure->failureReason, FailureReason::NoInternet);
}

TEST_F(RequestTest, SecretsDoNotFollowARedirect) {
    // Declared before the other server, so it is destroyed after that server's thread has been
    // joined.
    bool wasFollowed = false;
    ScriptedBackend other;
    other.handlers.Get("/price", [&wasFollowed](const httplib::Request&, httplib::Response&) { wasFollowed = true; });
    const std::string elsewhere = other.Start();
    server.handlers.Get("/price", [&elsewhere](const httplib::Request&, httplib::Response& response) {
        response.set_redirect(elsewhere + "/price");
    });
    StartServer();
    const auto result = Get<bool>();
    ASSERT_TRUE(result.failure) << "a redirect must not count as success";
    // Only the server's address is reported, without the path /price that the redirect contained.
    EXPECT_EQ(result.failure->movedTo, elsewhere);
    EXPECT_FALSE(wasFollowed);
}

// Starts from an http address and tries each kind of target. Another host and an empty address are
// refused, the same address with https is accepted, and after that neither the same address again
// nor a return to http is. A refused move leaves the url as it was.
TEST(ServerContextTest, MovesOnlyToAnHttpsAddressOfTheSameServer) {
    ServerContext context;
    context.Join("http://example.com/warren");
    EXPECT_FALSE(context.MoveTo("https://elsewhere.com/warren"));
    EXPECT_FALSE(context.MoveTo(""));
    EXPECT_TRUE(context.MoveTo("https://example.com/warren"));
    EXPECT_FALSE(context.MoveTo("https://example.com/warren"))
        << "moving to the current address would repeat the request forever";
    EXPECT_FALSE(context.MoveTo("http://example.com/warren"));
    EXPECT_EQ(context.url, "https://example.com/warren");
}

TEST_F(RequestTest, AnUnchangedResponseComesFromTheCache) {
    // Counts the full responses; a 304 doesn't count.
    int fresh = 0;
    server.handlers.Get("/price", [&fresh](const httplib::Request& request, httplib::Response& response) {
        response.set_header("ETag", "\"1\"");
        if (request.get_header_value("If-None-Match") == "\"1\"") {
            response.status = 304;
            // The count is 2 only in the second half of the test, so the first 304 finds its cache
            // entry intact.
            if (fresh == 2)
                HttpCache::Instance().RemoveEntry("/price"); // the entry is removed while the request is running
            return;
        }
        ++fresh;
        response.set_content(R"({"amount":7})", "application/json");
    });
    StartServer();
    // Entries are addressed by path without the server, so one left by another test for /price
    // would be used here.
    HttpCache::Instance().RemoveEntry("/price");

    EXPECT_EQ(Get().success->statusCode, 200);
    // Sends the stored ETag and gets a 304 without a body, so the amount can only come from the
    // cache. The status stays visible as 304.
    const auto cached = Get();
    ASSERT_TRUE(cached.success);
    EXPECT_EQ(cached.success->statusCode, 304);
    EXPECT_EQ(cached.success->responseObject.amount, 7);
    EXPECT_EQ(fresh, 1);

    HttpCache::Instance().RemoveEntry("/price");
    // With the entry gone, this is a full response again, the second. The next request sends the
    // ETag and gets a 304, but the handler removes the entry meanwhile, so the client asks once
    // more without the ETag and receives the third.
    EXPECT_EQ(Get().success->statusCode, 200);
    EXPECT_EQ(Get().success->responseObject.amount, 7) << "the request must be repeated if its cached response is gone";
    EXPECT_EQ(fresh, 3);
}

// The cached response may come from an earlier version of the game, and have another format.
TEST_F(RequestTest, AnUnreadableCachedResponseIsFetchedAgain) {
    server.handlers.Get("/price", [](const httplib::Request& request, httplib::Response& response) {
        response.set_header("ETag", "\"1\"");
        if (request.has_header("If-None-Match"))
            response.status = 304;
        else
            response.set_content(R"({"amount":7})", "application/json");
    });
    StartServer();
    // The text can't be read as a Price, but its ETag is the server's current one. As long as the
    // entry stayed, the server would answer 304 and the same text would be read again.
    HttpCache::Instance().OverwriteEntry({"/price", R"({"amount":"seven"})", "", "\"1\"", 0});
    // This request fails, but must also drop the entry. The next one then sends no ETag and gets
    // the full response.
    EXPECT_FALSE(Get().success);
    const auto anew = Get();
    ASSERT_TRUE(anew.success);
    EXPECT_EQ(anew.success->responseObject.amount, 7);
}

// A long ETag must not be stored: sent back with later requests, it would exceed the servers' limit for headers.
TEST_F(RequestTest, IgnoresAnETagThatIsTooLong) {
    server.handlers.Get("/price", [](const httplib::Request&, httplib::Response& response) {
        response.set_header("ETag", '"' + std::string(10'000, 'x') + '"');
        response.set_content(R"({"amount":7})", "application/json");
    });
    StartServer();
    HttpCache::Instance().RemoveEntry("/price");
    EXPECT_TRUE(Get().success);
    // The second request is the real check: if the ETag had been stored, it would now be sent back
    // as a header of more than 10,000 characters.
    EXPECT_TRUE(Get().success);
}

TEST_F(RequestTest, TheCompletionRunsFirstAndOnlyForEnabledRequesters) {
    Answer(200, R"({"amount":7})");
    struct Page : Component {};
    // What happens to the requester while its request is running. Nobody stands for a request that
    // has no requester at all.
    enum Fate { Stays, SwitchedOff, Destroyed, Nobody };
    for (const Fate fate : {Stays, SwitchedOff, Destroyed, Nobody}) {
        SCOPED_TRACE(fate);
        Page* page = fate == Nobody ? nullptr : &scene.Create("page").AddComponent<Page>();
        int told = 0;
        const auto task = client.SendRequestAsync<Price>(
            client.GETRequest("/price"), page,
            [&told](const RequestSuccessInfo<Price>* success, const RequestFailureInfo* failure) {
                EXPECT_TRUE(success && !failure);
                told = static_cast<int>(success->responseObject.amount);
            });
        // The requester changes after sending but before Await runs the main loop, so the response
        // arrives when it is already off or gone. After Destroy, page must not be used again.
        if (fate == SwitchedOff)
            page->SetEnabled(false);
        if (fate == Destroyed)
            scene.Destroy(*page);
        // A request without a requester is heard like one whose requester stays. For the other two
        // the task still ends, but with neither success nor failure, and the completion isn't
        // called.
        const bool isHeard = fate == Stays || fate == Nobody;
        const auto result = Await(task);
        // Read as soon as Await returns, so the completion must have run before the task counts as
        // finished.
        EXPECT_EQ(told, isHeard ? 7 : 0);
        EXPECT_EQ(result.success.has_value(), isHeard);
        EXPECT_FALSE(result.failure);
    }
}

TEST(UrlTest, Pieces) {
    // Escaping works on the bytes of UTF-8, so the single letter é becomes %C3%A9. The dot and the
    // tilde stay as they are.
    EXPECT_EQ(Url::Escape("a/b?c=1&d é.~"), "a%2Fb%3Fc%3D1%26d%20%C3%A9.~");
    EXPECT_EQ(Url::PathAndQuery("https://host:1/a/b?c=1#d"), "/a/b?c=1");
    // A missing path becomes "/", also in front of a query, and the part after # is dropped.
    EXPECT_EQ(Url::PathAndQuery("https://host"), "/");
    EXPECT_EQ(Url::PathAndQuery("https://host?x"), "/?x");
}

TEST(UrlTest, ExtractsTheServerFromCopiedText) {
    // A missing scheme becomes http, scheme and host are put in lower case, and white space around
    // the text is removed. The paths /join and /l/abc are cut off, but /Warren stays, in its own
    // case and without the last slash. The hosts "join.example.com" and "l" check that the same
    // words are left alone outside the path. Text without a host gives an empty address.
    constexpr std::pair<const char*, const char*> Cases[] = {
        {"192.168.0.5:8080", "http://192.168.0.5:8080"},
        {" HTTP://Kitchen:8080/join\n", "http://kitchen:8080"},
        {"https://example.com/l/abc?x", "https://example.com"},
        {"http://join.example.com:8080", "http://join.example.com:8080"},
        {"https://l/l/abc", "https://l"},
        {"https://example.com/Warren/", "https://example.com/Warren"},
        {"http://", ""},
        {"", ""},
    };
    for (const auto& [copied, address] : Cases)
        EXPECT_EQ(Url::ServerAddress(copied), address);
}

} // namespace
} // namespace warren
