// Somebody else on the server: a bare peer on both sockets, without a game. Every request is answered at
// once.
//
//   SecondPlayer anna(test.server);
//   EXPECT_EQ(anna.game.Ask("trade.buy", request).code, 0);
//   const auto said = anna.social.Pushes<social_sdk_ws::MsgData>("im.msg.receive");
//
// It ends before its server.
#pragma once
#include <google/protobuf/message_lite.h>

#include "server/Server.h"

// A reply or a push.
struct Heard {
  std::string event, data;
  int code = 0;
  std::string error;

  template <class Message>
  Message As() const {
    Message message;
    if (!message.ParseFromString(data)) throw std::runtime_error(event + " is no " + message.GetTypeName());
    return message;
  }
};

// One websocket to the server, without a game.
class BareLine {
 public:
  BareLine() = default;
  // Connects by an address such as "/game?token=…". The server may refuse: see IsOpen.
  BareLine(const server::Routes& routes, std::string_view target);
  // Connects straight to one service as that player, who is added to the realm.
  BareLine(server::Service& service, int player, std::string_view target = "/");

  // Sends a request and returns the reply. Throws when there is none. A request with an operation, "7|1",
  // isn't done twice.
  Heard Ask(std::string_view event, const google::protobuf::MessageLite& request);
  Heard Ask(std::string_view event, const std::string& data = "", std::string_view operation = "asked");

  // All messages that came without a request, the oldest first. A test may clear them.
  std::vector<Heard>& Pushes() { return ear_->pushes; }
  template <class Message>
  std::vector<Message> Pushes(std::string_view event) {
    std::vector<Message> found;
    for (const Heard& push : Pushes())
      if (push.event == event) found.push_back(push.As<Message>());
    return found;
  }

  bool IsOpen() const { return visit_ && !ear_->isClosed; }
  // The server has said that the player signed in somewhere else.
  bool IsSentAway() const { return ear_->isSentAway; }
  void HangUp() { visit_.reset(); }

 private:
  struct Ear : server::Peer {
    void Send(std::string_view bytes) override;
    void Close(int) override { isClosed = true; }

    std::string operation = "none";  // of the last request
    std::vector<Heard> pushes;
    std::optional<Heard> reply;
    bool isClosed = false, isSentAway = false;
  };
  std::shared_ptr<Ear> ear_ = std::make_shared<Ear>();
  std::unique_ptr<server::Visit> visit_;
};

class SecondPlayer {
  server::Server& server_;
  const server::Accounts::Guest account_;

 public:
  // Signs up as a guest and enters. From level 2 on the island has grown accordingly; see GrowIsland.
  explicit SecondPlayer(server::Server& server, int level = 1);

  // Entering again forgets what was heard before.
  void Enter(std::string_view language = "en");
  void Leave() { game.HangUp(), social.HangUp(); }

  const int id = account_.player;
  server::Player& player = server_.realm.GetPlayer(id);  // what the server keeps of them
  BareLine game, social;
};
