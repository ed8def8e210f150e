/*
 * Runs the network client against a real web server in the same process, over sockets and HTTP. A
 * test starts something, lets Settle carry the traffic between both sides, and then looks at the
 * events or the reply. Time passes only as the test steps the clock, so timeouts need no waiting.
 * The server's faults delay or limit its answers, and Cut breaks its connections, which brings
 * about failures at chosen moments. What the server has received is kept in the fixture's heard_
 * and request_.
 */
#include <filesystem>
#include <fstream>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "server/WebServer.h"
#include "tests/Certificate.h"

namespace {

using namespace engine;
using server::Peer;
using server::Reply;
using server::Request;
using server::Routes;
using server::Visit;
using server::WebServer;

// Sends back whatever comes; closes with the code that it is told ("close 3001").
class Echo : public Visit {
 public:
  // The list belongs to the fixture and is only referred to, so it must outlive the connection.
  explicit Echo(std::shared_ptr<Peer> peer, std::vector<std::string>& heard) : peer_(peer), heard_(heard) {}
  void Received(std::string_view bytes) override {
    heard_.emplace_back(bytes);
    // The code follows the six characters of "close ", so "close 3001" closes with 3001.
    if (bytes.starts_with("close "))
      peer_->Close(std::stoi(std::string(bytes.substr(6))));
    else
      peer_->Send(bytes);
  }

 private:
  const std::shared_ptr<Peer> peer_;
  std::vector<std::string>& heard_;
};

// Offers a door for sockets and pages for requests. The routes are filled in the constructor's
// body, when server_ has already been made from them, so it must see later changes to routes_.
class NetworkTest : public testing::Test {
 public:
  NetworkTest() {
    routes_.doors["/echo"] = [this](const Request& request, std::shared_ptr<Peer> peer) {
      request_ = request;
      // Returning null turns the visitor away, which the client sees as code 4401.
      return request.Query("token") == "wrong" ? nullptr : std::make_unique<Echo>(peer, heard_);
    };
    routes_.pages["/page"] = [this](const Request& request) {
      request_ = request;
      return Reply{201, "answer to " + request.body, "text/plain"};
    };
    // This route answers for all paths below /files/. The 404 has the same long body as a good
    // reply, so a download has to go by the status to reject it.
    routes_.pages["/files/"] = [](const Request& request) {
      return Reply{request.path == "/files/none" ? 404 : 200, std::string(100'000, 'x')};
    };
  }
  ~NetworkTest() override { std::filesystem::remove_all(folder_); }

  std::unique_ptr<WebSocket> Connect(std::string path = "/echo") {
    return network_.Connect({.url = server_.Url(path, "ws")});
  }
  HttpReply Send(HttpRequest request) {
    HttpReply result;
    // This text remains if the callback doesn't run, so a lost reply isn't mistaken for an empty
    // one.
    result.errorText = "never called";
    network_.Send(std::move(request), [&](HttpReply reply) { result = std::move(reply); });
    server_.Settle(network_);
    return result;
  }
  // The clock moves first, so that Settle already sees the new time.
  void Pass(double seconds) {
    clock_.Step(seconds);
    server_.Settle(network_);
  }
  // The events since the last call, each as one text.
  static std::vector<std::string> Events(WebSocket& socket) {
    // The kind of an event is the index here, so the names must stay in the order of the enum's
    // values.
    constexpr const char* names[] = {"opened", "binary", "text", "pong", "failed", "closed"};
    std::vector<std::string> events;
    while (auto event = socket.Next()) {
      events.emplace_back(names[event->kind]);
      if (event->kind == WebSocketEvent::Closed) events.back() += " " + std::to_string(event->code);
      if (event->kind == WebSocketEvent::Binary) events.back() += " " + event->data;
      // Tests put "secret" into their addresses as a token; no event may repeat it, since such
      // texts easily end up in a log.
      EXPECT_EQ(event->data.find("secret"), std::string::npos) << event->data;
    }
    return events;
  }
  // A missing file reads as an empty text.
  std::string ReadFile(const std::string& name) {
    std::ifstream file(folder_ / name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }

 protected:
  // The order of these members matters: clock_ and network_ come from run_, and server_ is made
  // from routes_. On the way out the server goes first, while the routes and lists that its visits
  // use still exist.
  engine::Run run_;
  Clock& clock_ = engine::Run::Get<Clock>();
  Network& network_ = Network::Get();
  Routes routes_;
  std::vector<std::string> heard_;
  Request request_;
  WebServer server_{routes_};
  // The process id keeps test processes that run side by side apart. The folder isn't created
  // here; removing it at the end is no error if it never existed.
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / fmt::format("net{}", getpid());
};

using testing::ElementsAre;

TEST_F(NetworkTest, SocketCarriesTenThousandMessagesAtOnce) {
  auto socket =
      network_.Connect({.url = server_.Url("/echo?lg=en&name=a%20b", "ws"), .headers = {{"Cookie", "a=b"}}});
  // A message before the opening is refused and not kept for later: the first one to come back
  // below is "0".
  EXPECT_FALSE(socket->Send("too early"));
  server_.Settle(network_);
  EXPECT_THAT(Events(*socket), ElementsAre("opened"));
  EXPECT_EQ(request_.Query("name"), "a b");
  // Header names are found in any case; it was sent as "Cookie".
  EXPECT_EQ(request_.Header("cookie"), "a=b");

  for (int i = 0; i < 10'000; ++i) socket->Send(std::to_string(i));
  socket->Send(std::string(300'000, 'y'));
  server_.Settle(network_);
  // The echoes must come back complete and in the order of sending.
  for (int i = 0; i < 10'000; ++i) ASSERT_EQ(socket->Next()->data, std::to_string(i));
  EXPECT_EQ(socket->Next()->data.size(), 300'000u);
}

TEST_F(NetworkTest, SocketTellsHowItEnded) {
  struct Case {
    const char* name;
    std::function<void(WebSocket&)> end;
    std::vector<std::string> events;
  };
  // Code 1005 stands for a closing without a code and 1006 for a connection that broke off. Only
  // the broken ones here report "failed" before "closed"; an orderly end, whichever side began it,
  // is a single event.
  const Case cases[] = {
      {"closed by us", [](WebSocket& s) { s.Close(); }, {"closed 1005"}},
      {"closed by us with a code", [](WebSocket& s) { s.Close(1000, "bye"); }, {"closed 1000"}},
      {"closed by the server", [](WebSocket& s) { s.Send("close 3001"); }, {"closed 3001"}},
      {"closed by the server without a code", [](WebSocket& s) { s.Send("close 0"); }, {"closed 1005"}},
      {"cut", [&](WebSocket&) { server_.Cut(); }, {"failed", "closed 1006"}},
      {"cut in the middle of a message",
       [&](WebSocket& s) {
         // The echo would take more than 100 bytes, so it stops midway, and the cut meets a
         // message that is half received.
         server_.faults.budget = 50;
         s.Send(std::string(100, 'z'));
         server_.Settle(network_);
         server_.Cut();
       },
       {"failed", "closed 1006"}},
      {"no answer to our closing",
       [&](WebSocket& s) {
         // The server's answer to the closing is held back. After at most four seconds on the
         // clock the socket must give up waiting and count as closed, without a failure.
         server_.faults.budget = 0;
         s.Close();
         for (int i = 0; i < 40; ++i) {
           clock_.Step(0.1);
           network_.Poll();
         }
       },
       {"closed 1005"}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    auto socket = Connect("/echo?token=secret");
    server_.Settle(network_);
    ASSERT_THAT(Events(*socket), ElementsAre("opened"));
    each.end(*socket);
    server_.Settle(network_);
    EXPECT_EQ(Events(*socket), each.events);
    EXPECT_EQ(socket->GetState(), WebSocket::State::Closed);
    EXPECT_FALSE(socket->Send("late"));
    // The next case needs a server without faults and without connections from this one.
    server_.faults = {};
    server_.Cut();
  }
}

TEST_F(NetworkTest, SocketThatNeverOpensSaysWhy) {
  // The three fail at different points: the door turns the first away, the second finds no door,
  // and the third has a scheme that isn't for sockets. Only the first gets a code of its own.
  auto refused = Connect("/echo?token=wrong&secret=secret");
  auto unknown = Connect("/nowhere?token=secret");
  auto address = network_.Connect({.url = "ftp://127.0.0.1/?token=secret"});
  server_.Settle(network_);
  EXPECT_THAT(Events(*refused), ElementsAre("failed", "closed 4401")) << "a sign-in that isn't known";
  for (auto* socket : {&unknown, &address})
    EXPECT_THAT(Events(**socket), ElementsAre("failed", "closed 1006"));

  // The answer would come after 20 seconds. Nothing has happened after 14 and the attempt has
  // failed after 16, so the limit for opening lies between.
  server_.faults.delay = 20;
  auto slow = Connect();
  Pass(14);
  EXPECT_THAT(Events(*slow), ElementsAre());
  Pass(2);
  EXPECT_THAT(Events(*slow), ElementsAre("failed", "closed 1006"));

  server_.Stop();
  auto gone = Connect("/echo?token=secret");
  server_.Settle(network_);
  EXPECT_THAT(Events(*gone), ElementsAre("failed", "closed 1006"));
}

TEST_F(NetworkTest, PingIsAnsweredByALivingServerOnly) {
  auto socket = Connect();
  server_.Settle(network_);
  socket->Ping();
  server_.Settle(network_);
  EXPECT_THAT(Events(*socket), ElementsAre("opened", "pong"));
  // The pong can't get through now. Silence alone makes no event, so whoever pings has to notice a
  // missing pong.
  server_.faults.budget = 0;
  socket->Ping();
  server_.Settle(network_);
  EXPECT_THAT(Events(*socket), ElementsAre());
}

TEST_F(NetworkTest, DroppedSocketStillDeliversWhatWasSent) {
  auto socket = Connect();
  server_.Settle(network_);
  // Leaves a message unread at the client, which must not keep the dropped socket from finishing
  // its sending.
  server_.SendAll("unread");
  socket->Send("last words");
  socket.reset();
  server_.Settle(network_);
  EXPECT_THAT(heard_, ElementsAre("last words"));
  // Nothing may be left in the network's count once the dropped socket is done.
  EXPECT_EQ(network_.GetTraffic(), Network::Traffic{});
}

TEST_F(NetworkTest, CertificateMustBeTrustedAndTheHosts) {
  const server::Identity ours = MakeCertificate("IP:127.0.0.1"), others = MakeCertificate("DNS:other.test");
  struct Case {
    const char* name;
    const server::Identity &shown, &trusted;
    bool good;
  };
  for (const Case& each : {Case{"good", ours, ours, true}, Case{"wrong host", others, others, false},
                           Case{"not trusted", ours, others, false}}) {
    SCOPED_TRACE(each.name);
    WebServer server(routes_, 0, each.shown);
    auto socket =
        network_.Connect({.url = server.Url("/echo", "ws"), .certificates = each.trusted.certificate});
    HttpReply reply;
    network_.Send({.url = server.Url("/page"), .certificates = each.trusted.certificate},
                  [&](HttpReply r) { reply = std::move(r); });
    server.Settle(network_);
    // A failure of the certificate has its own code, 1015, so it can be told from a broken
    // connection with 1006.
    EXPECT_EQ(Events(*socket), each.good ? std::vector<std::string>{"opened"}
                                         : (std::vector<std::string>{"failed", "closed 1015"}));
    EXPECT_EQ(reply.error, each.good ? HttpError::None : HttpError::Tls);
    EXPECT_EQ(reply.Ok(), each.good);
  }
}

TEST_F(NetworkTest, RequestCarriesMethodHeadersAndBody) {
  for (const char* method : {"GET", "POST", "PUT"}) {
    // The std::string makes this compare characters; two plain literals would be compared by their
    // addresses.
    const std::string body = method == std::string("GET") ? "" : "body";
    const HttpReply reply = Send({.url = server_.Url("/page?a=1"),
                                  .method = method,
                                  .headers = {{"Content-Type", "text/x"}, {"appid", "7"}},
                                  .body = body});
    EXPECT_EQ(reply.status, 201);
    EXPECT_EQ(reply.body, "answer to " + body);
    EXPECT_EQ(request_.method, method);
    EXPECT_EQ(request_.Query("a"), "1");
    EXPECT_EQ(request_.Header("content-type"), "text/x");
    EXPECT_EQ(request_.Header("appid"), "7");
  }
}

TEST_F(NetworkTest, DownloadReplacesTheFileOnlyWhenWhole) {
  std::filesystem::create_directories(folder_);
  std::ofstream(folder_ / "file") << "old";
  int64_t done = 0, total = 0;
  const HttpRequest request{.url = server_.Url("/files/a"),
                            .file = folder_ / "file",
                            .progress = [&](int64_t d, int64_t t) { done = d, total = t; }};
  // A 404 with a body must not overwrite the file that is already there.
  HttpRequest none = request;
  none.url = server_.Url("/files/none");
  EXPECT_EQ(Send(none).status, 404);
  EXPECT_EQ(ReadFile("file"), "old");

  HttpReply reply;
  server_.faults.budget = 50'000;
  network_.Send(request, [&](HttpReply r) { reply = std::move(r); });
  // Goes on until nearly half has come, so that the cut falls into the middle of the body. The
  // count of rounds ends the loop if nothing arrives.
  for (int i = 0; i < 1000 && done < 49'000; ++i) server_.Settle(network_);
  EXPECT_EQ(total, 100'000);
  server_.Cut();
  server_.Settle(network_);
  EXPECT_EQ(reply.error, HttpError::Broken);
  EXPECT_EQ(ReadFile("file"), "old");

  server_.faults = {};
  EXPECT_TRUE(Send(request).Ok());
  EXPECT_EQ(ReadFile("file").size(), 100'000u);
  EXPECT_EQ(done, 100'000);
  // Only the finished file may be left, and nothing of the attempt that broke.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder_), {}), 1);

  HttpRequest nowhere = request;
  // A file can't serve as a folder, so the target can't be created.
  nowhere.file = folder_ / "file" / "below a file";
  EXPECT_EQ(Send(nowhere).error, HttpError::File);
}

TEST_F(NetworkTest, ALongerReplyThanWantedIsBrokenOff) {
  // Each file has 100,000 bytes.
  const std::string file = folder_ / "file";
  // A reply of exactly the largest length is still accepted; one byte less of allowance breaks it
  // off. The folder doesn't exist yet, so the download has to make it.
  EXPECT_TRUE(Send({.url = server_.Url("/files/a"), .file = file, .largest = 100'000}).Ok());
  // A resumable download normally keeps its part for the next attempt, but one that is too long
  // must leave nothing either way.
  for (const bool resume : {false, true}) {
    const HttpReply toFile =
        Send({.url = server_.Url("/files/a"), .file = file + "2", .resume = resume, .largest = 99'999});
    EXPECT_EQ(toFile.error, HttpError::TooLong);
  }
  EXPECT_EQ(Send({.url = server_.Url("/files/a"), .largest = 99'999}).error, HttpError::TooLong);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder_), {}), 1) << "nothing is left of it";
}

TEST_F(NetworkTest, DownloadGoesOnWhereItBroke) {
  std::filesystem::create_directories(folder_);
  // Holds the first progress of an attempt, with -1 for none yet, and so shows where the attempt
  // began.
  int64_t first = -1, last = 0;
  const HttpRequest request{
      .url = server_.Url("/files/a"),
      .file = folder_ / "file",
      .resume = true,
      .progress = [&](int64_t done, int64_t) { first = first < 0 ? done : first, last = done; }};
  server_.faults.budget = 50'000;
  network_.Send(request, [](HttpReply) {});
  while (last < 49'000) server_.Settle(network_);
  server_.Cut();
  server_.Settle(network_);
  server_.faults = {};
  first = -1;
  // Status 206 means that only the missing part was sent; a full reply would have 200.
  EXPECT_EQ(Send(request).status, 206);
  // Progress counts the bytes from the earlier attempt too, so it doesn't start again at 0.
  EXPECT_GE(first, 49'000);
  EXPECT_EQ(last, 100'000);
  EXPECT_EQ(ReadFile("file").size(), 100'000u);
}

TEST_F(NetworkTest, RequestCanBeAwaited) {
  std::string result;
  // Everything is passed as a parameter, because a coroutine keeps copies of its parameters but
  // not of a lambda's captures. The result is a reference and must outlive the task.
  auto ask = [](Network& network, std::string url, std::string& result, std::stop_token stop) -> Task<> {
    result = "stopped";
    // If the request is stopped, this assignment never happens and "stopped" remains.
    result = (co_await network.Fetch({.url = url}, stop)).body;
  };
  Task<> task = ask(network_, server_.Url("/page"), result, {});
  server_.Settle(network_);
  EXPECT_EQ(result, "answer to ");
  std::stop_source stop;
  Task<> stopped = ask(network_, server_.Url("/page"), result, stop.get_token());
  stop.request_stop();
  // The task ends within request_stop, without another round of the network.
  EXPECT_TRUE(stopped.Done());
  EXPECT_EQ(result, "stopped");
  server_.Settle(network_);
}

TEST_F(NetworkTest, RequestEndsWhenItStallsOrIsCancelled) {
  server_.faults.delay = 1000;
  // An error of None is also what an unused reply has, so below it means that the callback hasn't
  // run yet.
  HttpReply stalled, limited, cancelled;
  std::stop_source stop;
  network_.Send({.url = server_.Url("/page")}, [&](HttpReply r) { stalled = r; });
  network_.Send({.url = server_.Url("/page"), .timeout = 15}, [&](HttpReply r) { limited = r; });
  network_.Send(
      {.url = server_.Url("/page")}, [&](HttpReply r) { cancelled = r; }, stop.get_token());
  // At 14 seconds the third request is cancelled and the others still wait. At 16 the one with a
  // limit of 15 has ended, and at 36 also the one that relies on the default.
  Pass(14);
  stop.request_stop();
  network_.Poll();
  EXPECT_EQ(cancelled.error, HttpError::Cancelled);
  EXPECT_EQ(limited.error, HttpError::None);
  clock_.Step(2);
  network_.Poll();
  EXPECT_EQ(limited.error, HttpError::TimedOut);
  EXPECT_EQ(stalled.error, HttpError::None);
  clock_.Step(20);
  network_.Poll();
  EXPECT_EQ(stalled.error, HttpError::TimedOut);

  server_.Stop();
  // A server that is gone is reported as such at once, and not as a timeout.
  EXPECT_EQ(Send({.url = server_.Url("/page")}).error, HttpError::NoConnection);
}

}  // namespace
