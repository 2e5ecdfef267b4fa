#include "ClientFixture.h"

#include "backend/Gzip.h"
#include "backend/Signature.h"
#include "level/Price.h"

namespace warren {
namespace {

struct RequestTest : ClientTest {};

TEST_F(RequestTest, SendsASignedAndPackedBody) {
    httplib::Request seen;
    server.handlers.Post("/buy", [&seen](const httplib::Request& request, httplib::Response& response) {
        seen = request;
        response.set_content(R"({"amount":7,"unknown":1})", "application/json");
    });
    StartServer();
    ServerContext::Instance().deviceToken = std::string(32, 'T');
    ServerContext::Instance().cookie = "session=1; Path=/";

    const std::string body = R"({"email":"a@b.c"})";
    const auto result = Await(client.SendRequestAsync<Price>(client.POSTRequest("/buy"), body, &client));
    ASSERT_TRUE(result.success);
    EXPECT_EQ(result.success->statusCode, 200);
    EXPECT_EQ(result.success->responseObject.amount, 7);
    EXPECT_EQ(seen.get_header_value("Signature"), "u655TchDHjcaFetflUMknqz16b8287HwSiRTmEY+ExM=");
    EXPECT_EQ(seen.get_header_value("Cookie"), "session=1; Path=/");
    EXPECT_EQ(seen.get_header_value("Device-Token"), std::string(32, 'T'));
    EXPECT_EQ(seen.get_header_value("App-Id"), "warren");
    EXPECT_EQ(seen.body, body) << "the server unpacks it";
}

} // namespace
} // namespace warren
