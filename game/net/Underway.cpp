#include "game/net/Underway.h"

#include <algorithm>
#include <random>

#include "engine/core/Lookup.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

// Requests that change nothing on the server. A question that is missing here only costs a needless fetch of
// the state.
constexpr std::string_view kQuestions[] = {
    Underway::kState,       "user.server.time",     "user.report.progress", "user.report.resource",
    "user.info.get",        "rpc.user.info.get",    "rpc.npc.tips",         "activity.island.info",
    "activity.league.info", "activity.league.rank", "friend.asset.get",     "friend.recommend.list",
    "friend.visit.user",    "gameplay.data.find",   "guild.league.history", "guild.league.info",
    "help.query.content",   "social.follow.info",   "social.list",          "social.message.info"};
// The same about the player, who may change the answer before it comes. They are asked by empty requests.
constexpr std::string_view kOwnQuestions[] = {"achv.medal.info",       "achv.medal.info.new",
                                              "activity.get.info",     "friend.gift.claim",
                                              "friend.help.gift.info", "task.record.get"};

bool IsOwnQuestion(std::string_view event) { return std::ranges::count(kOwnQuestions, event) > 0; }

}  // namespace

bool Underway::IsQuestion(std::string_view event) {
  return IsOwnQuestion(event) || std::ranges::count(kQuestions, event) > 0;
}

bool Underway::IsDoneOnce() { return Run::Get<GameManager>().ClientExCfg(kDoneOnceSetting) == "1"; }

// --- For every feature ---

std::vector<const Underway::Request*> Underway::Find(std::string_view event) {
  // Another server may leave a request without an answer for ever.
  constexpr double kPatience = 10;
  const double oldest = IsDoneOnce() ? 0 : Run::Get<Clock>().RealTime() - kPatience;
  std::vector<const Request*> found;
  for (const Request& request : Run::Get<Underway>().requests_)
    if (request.event == event && !request.isDropped && request.sentAt >= oldest) found.push_back(&request);
  return found;
}

bool Underway::Has(std::string_view event) { return !Find(event).empty(); }

void Underway::Drop(std::string_view event) {
  for (Request& request : Run::Get<Underway>().requests_) request.isDropped |= request.event == event;
}

// --- For the player's counts ---

int Underway::Ahead(int itemId) const {
  int sum = ValueOr(counted_, itemId);
  for (const Request& request : requests_) sum += ValueOr(request.counts, itemId);
  return sum;
}

// --- For the connection ---

// Both servers read the same form.
std::string Underway::Request::Frame() const {
  ws::Req frame({.identifier = kRequestFrame, .operation = operation});
  *frame.mutable_sendmsgreq() = ws::SendMsgReq({.event = event, .data = data});
  return frame.SerializeAsString();
}

void Underway::Add(Request request) {
  if (IsWork(request)) {
    isStateCurrent_ = false;
    const auto counts = std::exchange(counted_, {});
    // Without the promise nobody would tell which balance has them.
    if (IsDoneOnce()) request.counts = counts;
  }
  requests_.push_back(std::move(request));
}

std::string Underway::NewOperation(std::string_view userId) const {
  for (;;) {
    const int64_t millis = std::llround(Run::Get<Clock>().Utc() * 1000);
    const int random = static_cast<int>(std::random_device()());
    std::string operation = fmt::format("{}|{}", userId, millis * 1'000'000 + random % 1'000'000);
    if (std::ranges::find(requests_, operation, &Request::operation) == requests_.end()) return operation;
  }
}

std::vector<const Underway::Request*> Underway::OnConnected(Socket socket) {
  const bool isDoneOnce = IsDoneOnce();
  const auto waits = [&](const Request& request) { return request.socket == socket && !request.hasArrived; };
  std::erase_if(requests_, [&](const Request& request) {
    return waits(request) &&
           (request.event == kState || (request.hasLeft && !isDoneOnce && !IsQuestion(request.event)));
  });
  // The game server sends a state by itself before it hears of anything.
  if (socket == Socket::Game)
    requests_.insert(std::ranges::find_if(requests_, waits), {.event = std::string(kState)});
  std::vector<const Request*> again;
  for (Request& request : requests_) {
    if (!waits(request) || request.event == kState) continue;
    request.hasLeft = true;
    again.push_back(&request);
  }
  return again;
}

Underway::Request* Underway::FindOperation(std::string_view operation) {
  const auto request = std::ranges::find(requests_, operation, &Request::operation);
  return request == requests_.end() || operation.empty() ? nullptr : &*request;
}

Underway::Request* Underway::OnArrival(std::string_view operation) {
  Request* request = FindOperation(operation);
  if (request) request->hasArrived = true;
  return request;
}

void Underway::OnSignIn() {
  std::erase_if(requests_, [](const Request& request) {
    return request.socket == Socket::Game && (request.hasArrived || !IsWork(request));
  });
  for (Request& request : requests_) {
    request.isDropped |= request.socket == Socket::Game;
    request.counts.clear();
  }
  counted_.clear();
}

// --- For what the server says ---

std::optional<Underway::Request> Underway::Take(std::string_view event, std::string_view operation) {
  const auto found = std::ranges::find_if(requests_, [&](const Request& request) {
    return request.event == event && request.operation == operation;
  });
  if (found == requests_.end()) return std::nullopt;
  std::optional<Request> request = std::move(*found);
  request->isOutdated = std::any_of(requests_.erase(found), requests_.end(), IsWork);
  return request;
}

Underway::Verdict Underway::OnMessage(const ws::Resp& message) {
  const std::string& event = message.pushdata().event();
  if (Request* cause = FindOperation(message.msgid())) cause->counts.clear();
  const std::optional<Request> asked = Take(event, message.operation());
  answered_ = asked ? asked->data : "";
  if (event == kState) isStateCurrent_ = !asked || !asked->isOutdated;
  if (!asked) return Verdict::Fine;
  if (asked->isDropped) return Verdict::Dropped;
  return IsOwnQuestion(event) && asked->isOutdated ? Verdict::Outdated : Verdict::Fine;
}

}  // namespace game
