/*
 * Drives Core::HttpClient against pages of its own: the fixture puts a DirectNetwork over routes_,
 * whose one page keeps the request and answers with reply_. A test sets reply_ or settings_, sends
 * through a client, and then looks at the parsed reply, the kept request or the log. Settings are
 * changed before the client is built from them. The last test needs no network and checks the form
 * of a bare list.
 */
#include "game/net/core/HttpClient.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/net/core/JsonUtilityArrays.h"
#include "game/rules/HttpEncoder.h"
#include "server/DirectNetwork.h"
#include "tests/Await.h"

namespace game {
namespace {

struct Parrot {
  std::string said;
  int loud = 0;
  FIELDS(said, loud)
};

class HttpClientTest : public testing::Test {
 public:
  HttpClientTest() {
    routes_.pages["/say"] = [this](const server::Request& request) {
      request_ = request;
      return reply_;
    };
    Network::Use(std::make_unique<server::DirectNetwork>(routes_));
  }

 protected:
  engine::Run run_;
  LogCapture log_;
  server::Routes routes_;
  server::Request request_;
  server::Reply reply_{200, R"({"code":200,"msg":"ok","data":{"said":"hello"},"more":1})"};
  HttpSettings settings_{.baseUrl = "http://host", .headers = {{"appid", "7"}, {"lang", "en"}}};
};

TEST_F(HttpClientTest, PostSendsJsonAndHeadersAndReadsTheReply) {
  Core::HttpClient client(settings_);
  Core::Req req = client.Request("say");
  // A parameter given twice keeps its first place and its last value, so x=1, y=2, x=3 becomes
  // x=3&y=2. Header names match whatever their case: AppId 8 replaces the appid 7 of the settings,
  // while lang stays.
  req.AddParam("x", "1").AddParam("y", "2").AddParam("x", "3").AddHeader("AppId", "8");
  // For an object that is posted as JSON, the client's own content type wins over this one.
  req.AddHeader("content-type", "text/plain");
  EXPECT_EQ(req.Uri(), "http://host/say?x=3&y=2");
  const auto reply = Await(client.Post<Parrot>(req, Parrot{"hi", 2}));
  EXPECT_TRUE(reply.Successful());
  EXPECT_EQ(reply.data->said, "hello");
  EXPECT_EQ(request_.method, "POST");
  EXPECT_EQ(request_.body, R"({"said":"hi","loud":2})");
  EXPECT_EQ(request_.Header("appid"), "8");
  EXPECT_EQ(request_.Header("lang"), "en");
  EXPECT_EQ(request_.Header("content-type"), "application/json");
  EXPECT_TRUE(log_.Has(R"(vantor log -> [http]: {"said":"hi","loud":2})"));
}

TEST_F(HttpClientTest, TheEncoderCoversWhatIsPostedAndItsReplyOnly) {
  const auto encoder = std::make_shared<HttpEncoder>();
  settings_.encoder = encoder;
  Core::HttpClient client(settings_);
  // Encode reads the plain body before exchange overwrites it.
  const std::string plain = std::exchange(reply_.body, *encoder->Encode(reply_.body));
  EXPECT_NE(reply_.body, plain);
  EXPECT_EQ(Await(client.Post<Parrot>(client.Request("say"), "hi")).data->said, "hello");
  EXPECT_EQ(encoder->Decode(request_.body), "hi");
  // A Get without a type hands over the body as it came, still encoded.
  EXPECT_EQ(Await(client.Get(client.Request("say"))).data, reply_.body);
}

TEST_F(HttpClientTest, ARefusalIsAReplyAndAFailureIsThrown) {
  Core::HttpClient client(settings_);
  const auto ask = [&](int status, const char* body) {
    reply_ = {status, body};
    return Await(client.Get<Parrot>(client.Request("say")));
  };
  // With status 200, a missing or other code, or an empty body, gives a reply without success and
  // throws nothing.
  EXPECT_FALSE(ask(200, R"({"code":0})").Successful());
  EXPECT_FALSE(ask(200, R"({"data":{}})").Successful());
  EXPECT_FALSE(ask(200, "").Successful());
  EXPECT_EQ(ask(200, R"({"code":303,"data":null})").data, std::nullopt);
  EXPECT_THROW(ask(200, "<html>"), std::runtime_error);
  try {
    // The status decides before the body does: code 200 inside a 500 still throws.
    ask(500, R"({"code":200})");
    FAIL();
  } catch (const Core::WebRequestError& error) {
    EXPECT_EQ(error.status, 500);
    EXPECT_EQ(error.text, R"({"code":200})");
  }
}

TEST_F(HttpClientTest, CredentialsStayOutOfTheLog) {
  Core::HttpClient client(settings_);
  Await(
      client.Post<Parrot>(client.Request("say"),
                          R"({"email":"a@b","code":"secret","list":[{"userToken":"secret"}],"name":null})"));
  EXPECT_FALSE(log_.Has("secret"));
  // Masking goes by key and reaches into lists, while the email and the null stay readable.
  EXPECT_TRUE(log_.Has(R"({"email":"a@b","code":"***","list":[{"userToken":"***"}],"name":null})"));
}

TEST_F(HttpClientTest, AListIsADocumentOfItsOwn) {
  EXPECT_EQ(JsonUtilityArrays::ToJson(std::vector{1, 2}), R"({"Items":[1,2]})");
  EXPECT_EQ(JsonUtilityArrays::FromJson<int>(R"({"Items":[1,2]})"), (std::vector{1, 2}));
}

}  // namespace
}  // namespace game
