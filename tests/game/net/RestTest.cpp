/*
 * Sends callback requests to a page that counts its transfers, and checks which callbacks are
 * heard, in which order, and whether the page was reached at all. LevelRequest chooses between the
 * cache in memory and the one on disk; Send hooks up the callbacks, polls the network and returns
 * what they said as texts. The clock is the test's own, so entries expire when a test moves it.
 * The last test works on SimpleCache directly, across two instances that share the files.
 */
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/net/rest/HttpRequestBase.h"
#include "game/net/rest/SimpleCache.h"
#include "server/DirectNetwork.h"

namespace game {
namespace {

using testing::ElementsAre;

struct Level {
  int level = 0;
  FIELDS(level)
};

struct LevelRequest : HttpRequestBase<LevelRequest, Level> {
  LevelRequest(bool inMemory, bool onDisk, int expired, MemoryCacheType type = MemoryCacheType::WaitExpire) {
    isSaveMemoryCache_ = inMemory;
    isSaveCache_ = onDisk;
    expired_ = expired;
    memoryCacheType_ = type;
  }
  Level ParseResponse(const std::string& json) override {
    Level level;
    // FromJson returns an empty text on success, so anything else becomes an exception for the
    // base class to deal with.
    if (!FromJson(json, level).empty()) throw std::runtime_error("no level");
    return level;
  }
};

class RestTest : public testing::Test {
 public:
  RestTest() {
    routes_.pages["/x/y"] = [this](const server::Request& request) {
      // An answer from a cache doesn't come through here, so this number tells a cached reply from
      // a fetched one.
      ++transfers_;
      request_ = request;
      return reply_;
    };
    Network::Use(std::make_unique<server::DirectNetwork>(routes_));
    clock_.SetUtc(1'000'000);
  }
  static HttpClientBuilder Request(const char* vid = "7") {
    return HttpClientBuilder("http://host").Path("x").Path("y").Param("vid", vid).Param("p", "1");
  }
  // What the callbacks heard.
  template <class Api>
  std::vector<std::string> Send(std::shared_ptr<Api> api, const HttpClientBuilder& request = Request()) {
    // The callbacks refer to this local list, so they have to be done before Send returns.
    std::vector<std::string> heard;
    api->onSuccess = [&](const std::string&) { heard.emplace_back("success"); };
    api->onCacheRestore = [&](const std::string&) { heard.emplace_back("kept"); };
    api->onError = [&](const std::string& text, int code) {
      heard.push_back(fmt::format("{} {}", text, code));
    };
    // Typed callbacks are set only where the request type has them, so Send also takes types that
    // know nothing of a Level.
    if constexpr (requires { api->onRequestSuccess; }) {
      api->onRequestSuccess = [&](const Level& level) {
        heard.push_back(fmt::format("level {}", level.level));
      };
      api->onRequestFailure = [&](StatusCode code, const std::string& text) {
        heard.push_back(fmt::format("failure {} {}", text, static_cast<int>(code)));
      };
    }
    api->SendRequest(request);
    for (int frame = 0; frame < 2; ++frame) Network::Get().Poll();
    return heard;
  }

 protected:
  engine::Run run_;
  LogCapture log_;
  Clock& clock_ = engine::Run::Get<Clock>();
  server::Routes routes_;
  server::Request request_;
  server::Reply reply_{200, R"({"level":3})"};
  int transfers_ = 0;
};

TEST_F(RestTest, TheCacheSpeaksForSixHours) {
  auto api = [] { return std::make_shared<LevelRequest>(false, true, 0); };
  EXPECT_THAT(Send(api()), ElementsAre("level 3", "success"));
  EXPECT_EQ(request_.Query("vid"), "7");
  // The same request, but for the visitor's id.
  EXPECT_THAT(Send(api(), Request("8")), ElementsAre("level 3", "kept"));
  // 21,600 seconds are exactly six hours, and the entry still holds; one second more and the page
  // is asked again. The expiry of 0 given above doesn't shorten this.
  clock_.Sleep(21'600);
  EXPECT_THAT(Send(api()), ElementsAre("level 3", "kept"));
  clock_.Sleep(1);
  EXPECT_THAT(Send(api()), ElementsAre("level 3", "success"));
  // Only the first and the last request were transferred; visitor 8 was served from the entry of
  // visitor 7.
  EXPECT_EQ(transfers_, 2);
}

TEST_F(RestTest, AFailureIsToldWithItsTextAndCode) {
  auto api = [] { return std::make_shared<LevelRequest>(false, true, 0); };
  const auto answer = [&](int status, const char* body) {
    reply_ = {status, body};
    return Send(api());
  };
  // A refusal inside a good reply is told twice, first typed and then plain; the failures below
  // reach onError alone. None of them is kept on disk, or the next case would hear it instead of
  // its own.
  EXPECT_THAT(answer(200, R"({"code":1204,"msg":"who?"})"), ElementsAre("failure who? 1204", "who? 1204"));
  EXPECT_THAT(answer(500, R"({"level":3})"), ElementsAre("500_ -1"));
  EXPECT_THAT(answer(200, ""), ElementsAre("Data is empty! 0"));
  EXPECT_THAT(answer(200, "<html>"), ElementsAre("parse error -1"));
  Network::Get().isOnline = false;
  EXPECT_THAT(answer(200, R"({"level":3})"), ElementsAre("no network -1"));
  Network::Get().isOnline = true;
  // ParseResponse throws here, yet the transfer itself went well: there is no level and no error,
  // only the plain success.
  EXPECT_THAT(answer(200, R"({"code":200,"level":"many"})"), ElementsAre("success"));
}

TEST_F(RestTest, AResultInMemoryIsUsedUntilItExpires) {
  auto api = [](MemoryCacheType type) { return std::make_shared<LevelRequest>(true, false, 60, type); };
  EXPECT_THAT(Send(api(MemoryCacheType::WaitExpire)), ElementsAre("level 3", "success"));
  reply_.body = R"({"level":4})";
  clock_.Sleep(59);
  // A result from memory is told only as a level, without onSuccess or onCacheRestore.
  EXPECT_THAT(Send(api(MemoryCacheType::WaitExpire)), ElementsAre("level 3"));
  // KeepNewestCache gives the old level at once and fetches all the same, so both are heard.
  EXPECT_THAT(Send(api(MemoryCacheType::KeepNewestCache)), ElementsAre("level 3", "level 4", "success"));
  // In memory, unlike on disk, the visitor's id keeps entries apart, so this one is fetched.
  EXPECT_THAT(Send(api(MemoryCacheType::WaitExpire), Request("8")), ElementsAre("level 4", "success"));
  // At exactly 60 seconds the entry is over, while at 59 it still held.
  clock_.Sleep(60);
  EXPECT_THAT(Send(api(MemoryCacheType::WaitExpire), Request("8")), ElementsAre("level 4", "success"));
  EXPECT_EQ(transfers_, 4);
}

TEST_F(RestTest, PostsTextsBytesAndForms) {
  auto post = [&](HttpClientBuilder request) { Send(std::make_shared<BattleLogRequest>(), request); };
  const auto base = [] {
    return HttpClientBuilder("http://host").Path("x").Path("y").Method(HttpMethod::Post);
  };
  post(base().Param("n", "1").Body("text").ContentType("text/plain"));
  EXPECT_EQ(request_.body, "text");
  EXPECT_EQ(request_.Header("content-type"), "text/plain");
  post(base().Param("n", "2").MultiPartBody({"file", "bytes", "a.png", "image/png"}));
  EXPECT_TRUE(request_.Header("content-type").starts_with("multipart/form-data; boundary="));
  // An empty line parts the headers of the part from its bytes, and the boundary follows after
  // "--".
  EXPECT_NE(
      request_.body.find("name=\"file\"; filename=\"a.png\"\r\nContent-Type: image/png\r\n\r\nbytes\r\n--"),
      std::string::npos);
  // A header given twice is refused here instead of being replaced.
  EXPECT_THROW(base().Header("a", "1").Header("a", "2"), std::invalid_argument);
}

TEST_F(RestTest, TheIndexOutlivesTheRunAndForgetsTheFirstToExpire) {
  {
    // The block ends the first cache before the next one is made, so what the next one knows comes
    // from the device.
    SimpleCache cache;
    // Of these 1001 entries number 500 expires first, after 10 seconds instead of 100, so it is
    // the one to go although it is neither the oldest nor the newest.
    for (int i = 0; i < 1001; ++i) cache.SaveCache("key?" + std::to_string(i), "text", i == 500 ? 10 : 100);
    // A key far too long for a file name has to work as well. Without a given expiry it outlives
    // the 101 seconds below.
    cache.SaveCache(std::string(5000, 'k'), "long");
    EXPECT_EQ(cache.ReadCache("key?500"), std::nullopt);
    EXPECT_EQ(cache.ReadCache(std::string(5000, 'k')), "long");
  }
  clock_.Sleep(101);
  SimpleCache next;
  // Expired files are cleared away by scheduled work, which gets 100 steps of 0.1 seconds for it.
  for (int frame = 0; frame < 100; ++frame) {
    clock_.Step(0.1);
    engine::Run::Get<Scheduler>().Step();
  }
  EXPECT_FALSE(Files::Exists(SimpleCache::GetCacheFile("key?7")));
  EXPECT_EQ(next.ReadCache(std::string(5000, 'k')), "long");

  // An index that can't be read must not keep a cache from starting. The literal is split because
  // a hex escape takes in every hex digit after it, and the c of "caches" is one.
  Files::Write(SimpleCache::GetDicFile(),
               "\x02\xff\xff\xff\x7f\x06"
               "caches\x02\xff");
  EXPECT_EQ(SimpleCache().ReadCache("key?7"), std::nullopt);
}

}  // namespace
}  // namespace game
