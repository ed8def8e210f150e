#include "game/net/Underway.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

// One that is missing here only costs a needless fetch of the state.
struct Question {
  std::string_view event;
  // About the player, who may change the answer before it comes. It is asked by an empty request.
  bool isOwn = false;
};
constexpr Question kQuestions[] = {{Underway::kState},
                                   {"user.server.time"},
                                   {"user.report.progress"},
                                   {"user.report.resource"},
                                   {"user.info.get"},
                                   {"rpc.user.info.get"},
                                   {"rpc.npc.tips"},
                                   {"achv.medal.info", true},
                                   {"achv.medal.info.new", true},
                                   {"activity.get.info", true},
                                   {"activity.island.info"},
                                   {"activity.league.info"},
                                   {"activity.league.rank"},
                                   {"friend.asset.get"},
                                   {"friend.gift.claim", true},
                                   {"friend.help.gift.info", true},
                                   {"friend.recommend.list"},
                                   {"friend.visit.user"},
                                   {"gameplay.data.find"},
                                   {"guild.league.history"},
                                   {"guild.league.info"},
                                   {"help.query.content"},
                                   {"social.follow.info"},
                                   {"social.list"},
                                   {"social.message.info"},
                                   {"task.record.get", true},
                                   {"trade.buy"}};

const Question* FindQuestion(std::string_view event) {
  const auto found = std::ranges::find(kQuestions, event, &Question::event);
  return found == std::end(kQuestions) ? nullptr : found;
}

}  // namespace

bool Underway::IsQuestion(std::string_view event) { return FindQuestion(event) != nullptr; }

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

void Underway::Count(int itemId, int change) {
  if (workFrame_ != Run::Get<Clock>().Frame()) {
    counted_[itemId] += change;
  } else if (const auto last = std::ranges::find(requests_, lastWork_, &Request::place);
             last != requests_.end() && IsDoneOnce()) {
    last->counts[itemId] += change;
  }
}

int Underway::Ahead(int itemId) const {
  int sum = ValueOr(counted_, itemId);
  for (const Request& request : requests_) sum += ValueOr(request.counts, itemId);
  return sum;
}

// --- For the connection ---

void Underway::Place(Request& request) {
  request.place = ++places_;
  if (!IsQuestion(request.event)) lastWork_ = request.place;
}

void Underway::Add(Request request) {
  Place(request);
  if (!IsQuestion(request.event)) {
    workFrame_ = Run::Get<Clock>().Frame();
    const auto counts = std::exchange(counted_, {});
    // Without the promise nobody would tell which balance has them.
    if (IsDoneOnce()) request.counts = counts;
  }
  requests_.push_back(std::move(request));
}

std::vector<const Underway::Request*> Underway::OnConnected() {
  const bool isDoneOnce = IsDoneOnce();
  std::erase_if(requests_, [&](const Request& request) {
    return !request.hasArrived && (!isDoneOnce || request.event == kState);
  });
  // The server sends a state by itself before it hears of anything.
  Request state{.event = std::string(kState)};
  Place(state);
  std::vector<const Request*> again;
  for (Request& request : requests_) {
    if (request.hasArrived) continue;
    Place(request);
    again.push_back(&request);
  }
  requests_.push_front(std::move(state));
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
  std::erase_if(requests_,
                [](const Request& request) { return request.hasArrived || IsQuestion(request.event); });
  for (Request& request : requests_) {
    request.isDropped = true;
    request.counts.clear();
  }
  counted_.clear();
}

// --- For what the server says ---

Underway::Verdict Underway::OnMessage(const ws::Resp& message) {
  const std::string &event = message.pushdata().event(), &operation = message.operation();
  if (Request* cause = FindOperation(message.msgid())) cause->counts.clear();
  const auto asked = std::ranges::find_if(requests_, [&](const Request& request) {
    return request.event == event && request.operation == operation;
  });
  if (asked == requests_.end()) {
    if (event == kState) state_ = ++places_;
    return Verdict::Fine;
  }
  const Request request = std::move(*asked);
  requests_.erase(asked);
  if (event == kState) state_ = request.place;
  if (request.isDropped) return Verdict::Dropped;
  const Question* question = FindQuestion(event);
  return question && question->isOwn && request.place < lastWork_ ? Verdict::Outdated : Verdict::Fine;
}

}  // namespace game
