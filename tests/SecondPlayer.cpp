/*
 * Talks to the server in its own frames without a socket: a line hands a serialized request to its
 * visit, and the answer comes in through Ear::Send while that call still runs. Ask depends on
 * this, as it looks for the reply right afterwards. SecondPlayer keeps two such lines for one
 * guest account.
 */
#include "tests/SecondPlayer.h"

#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/envelope.pb.h"
#include "server/neighbours/Growth.h"

namespace {

namespace ws = server::ws;  // the social server's frames have the same form

server::Accounts::Guest SignUp(server::Server& server, int level) {
  server::Accounts::Guest guest;
  server.realm.Do([&] {
    guest = server.accounts.MakeGuest();
    if (level > 1) server::GrowIsland(server.realm.GetPlayer(guest.player), level);
  });
  return guest;
}

}  // namespace

// Admit may give no visit, which leaves the line closed; the other constructor counts on getting
// one.
BareLine::BareLine(const server::Routes& routes, std::string_view target)
    : visit_(routes.Admit(server::ParseTarget(target), ear_)) {
  if (visit_) visit_->Opened();
}

BareLine::BareLine(server::Service& service, int player, std::string_view target)
    : visit_(service.Admit(player, server::ParseTarget(target), ear_)) {
  visit_->Opened();
}

Heard BareLine::Ask(std::string_view event, const google::protobuf::MessageLite& request) {
  return Ask(event, request.SerializeAsString());
}

Heard BareLine::Ask(std::string_view event, const std::string& data, std::string_view operation) {
  // Send compares frames with this operation, so the ear has to know it before the request goes
  // out.
  ws::Req request({.identifier = game::kRequestFrame, .operation = ear_->operation = operation});
  request.mutable_sendmsgreq()->set_event(std::string(event));
  request.mutable_sendmsgreq()->set_data(data);
  // Without this, a request that gets no answer would return the reply to the one before.
  ear_->reply.reset();
  if (IsOpen()) visit_->Received(request.SerializeAsString());
  if (!ear_->reply) throw std::runtime_error(fmt::format("no reply to \"{}\"", event));
  return *ear_->reply;
}

void BareLine::Ear::Send(std::string_view bytes) {
  ws::Resp frame;
  if (!frame.ParseFromString(std::string(bytes))) throw std::runtime_error("the server sent no frame");
  isSentAway |= frame.identifier() == game::kSignedInElsewhereFrame;
  if (!frame.has_pushdata()) return;
  const ws::GeneralMsgData& message = frame.pushdata();
  const Heard heard{message.event(), message.data(), message.errcode(), message.errmsg()};
  if (frame.operation() == operation)
    reply = heard;
  else
    pushes.push_back(heard);
}

SecondPlayer::SecondPlayer(server::Server& server, int level)
    : server_(server), account_(SignUp(server, level)) {
  Enter();
}

void SecondPlayer::Enter(std::string_view language) {
  // The assignments below drop an old line only once the new one is made, so without this the
  // visits would overlap.
  Leave();
  const std::string query = fmt::format("?sendID={}&token={}&lg={}", id, account_.token, language);
  game = BareLine(server_.routes, server::Server::kGamePath + query);
  social = BareLine(server_.routes, server::Server::kSocialPath + query);
}
