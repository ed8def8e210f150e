#include "game/net/Underway.h"

#include <algorithm>
#include <ranges>

#include "engine/core/EventBus.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"

namespace game {
namespace {

// Nobody else's luck depends on how often the game asks.
struct RequestDice : Random {};

}  // namespace

bool Underway::IsQuestion(std::string_view event) {
  return Run::Get<ServerEventManager>().KindOf(event).isQuestion;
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
  for (const Request& request : requests_)
    if (NumberOf(request.operation) > LineOf(Socket::Game).heardThen) sum += ValueOr(request.counts, itemId);
  return sum;
}

// --- For the connection ---

// Both servers read the same form.
std::string Underway::Request::Frame() const {
  // A question is about the time at which it arrives.
  const double waited = IsQuestion(event) ? 0 : Run::Get<Clock>().RealTime() - sentAt;
  ws::Req frame({.identifier = kRequestFrame, .operation = operation, .waited = std::llround(waited * 1000)});
  *frame.mutable_sendmsgreq() = ws::SendMsgReq({.event = event, .data = data});
  return frame.SerializeAsString();
}

std::string Underway::FileOf(std::string_view userId) {
  return Files::Inside(Files::DataFolder(), fmt::format("waiting-{}", userId)).value();
}

void Underway::Begin(std::string_view userId) {
  *this = {};
  userId_ = userId;
  if (!Files::Exists(FileOf(userId))) return;
  written_ = {1, 0};  // so that the file goes once nothing waits any more
  ws::WaitingRequests waiting;
  if (!waiting.ParseFromString(Files::Read(FileOf(userId)).value_or(""))) return;
  const Clock& clock = Run::Get<Clock>();
  const double closed = std::max(0., clock.Utc() - double(waiting.written()) / 1000);
  const auto read = [&](const Repeated<ws::Req>& requests, Socket socket) {
    for (const ws::Req& request : requests) {
      // From a damaged file. A server ends the connection of whoever sends that, each time anew.
      if (!request.operation().starts_with(userId_ + "|") || !IsEventName(request.sendmsgreq().event()))
        continue;
      Add({.event = request.sendmsgreq().event(),
           .operation = request.operation(),
           .data = request.sendmsgreq().data(),
           .socket = socket,
           .sentAt = clock.RealTime() - closed - double(request.waited()) / 1000,
           .hasLeft = false,
           .isDropped = true});
      last_ = std::max(last_, NumberOf(request.operation()));
    }
  };
  read(waiting.game(), Socket::Game), read(waiting.social(), Socket::Social);
  sent_ = {waiting.sent().begin(), waiting.sent().end()};
  LineOf(Socket::Game).heard = waiting.heard();
}

void Underway::Update() {
  constexpr double kPatience = 1;  // a line that is silent for longer may be dead
  const auto waits = [](const Request& request) { return !request.hasArrived && !IsQuestion(request.event); };
  const auto first = std::ranges::find_if(requests_, waits);
  // What was written down stays so until it is done: only the next connection brings the promise again.
  const bool isKept = written_.first > 0 || IsDoneOnce();
  const bool isStuck = first != requests_.end() && isKept &&
                       (!first->hasLeft || first->sentAt + kPatience < Run::Get<Clock>().RealTime());
  const std::pair<size_t, int64_t> now =
      isStuck ? std::pair(requests_.size(), last_) : std::pair(size_t(0), int64_t(0));
  if (std::exchange(written_, now) == now) return;
  if (!isStuck) return void(Files::Delete(FileOf(userId_)));
  ws::WaitingRequests waiting(
      {.written = std::llround(Run::Get<Clock>().Utc() * 1000), .heard = LineOf(Socket::Game).heard});
  waiting.mutable_sent()->Add(sent_.begin(), sent_.end());
  for (const Request& request : requests_ | std::views::filter(waits))
    (request.socket == Socket::Game ? waiting.add_game() : waiting.add_social())
        ->ParseFromString(request.Frame());
  Files::Write(FileOf(userId_), waiting.SerializeAsString());
}

void Underway::OnGreeted(int64_t heard) {
  const int64_t known = LineOf(Socket::Game).heard;
  if (known == 0 || heard <= known || sent_.contains(heard)) return;
  const size_t deeds =
      std::erase_if(requests_, [](const Request& request) { return !IsQuestion(request.event); });
  counted_.clear();
  if (deeds > 0) Publish(PlayedElsewhere());
}

void Underway::Add(Request request) {
  if (request.socket == Socket::Game) sent_.insert(NumberOf(request.operation));
  if (!IsQuestion(request.event)) {
    LineOf(request.socket).deed = NumberOf(request.operation);
    // Without the promise nobody would tell which balance has them.
    if (request.socket == Socket::Game) {
      request.counts = std::exchange(counted_, {});
      if (!IsDoneOnce()) request.counts.clear();
    }
  }
  requests_.push_back(std::move(request));
}

std::string Underway::NewOperation(std::string_view userId) {
  const int64_t millis = std::llround(Run::Get<Clock>().Utc() * 1000);
  // Two devices don't use the same ones, even after a clock that was ahead.
  last_ = std::max(last_, millis * 1'000'000) + 1 + Run::Get<RequestDice>().Range(0, 1'000'000);
  return fmt::format("{}|{}", userId, last_);
}

std::vector<const Underway::Request*> Underway::OnConnected(Socket socket) {
  const bool isDoneOnce = IsDoneOnce();
  const auto waits = [&](const Request& request) { return request.socket == socket && !request.hasArrived; };
  std::erase_if(requests_, [&](const Request& request) {
    // The game server tells the player's state by itself.
    return waits(request) &&
           (request.event == kState || (request.hasLeft && !isDoneOnce && !IsQuestion(request.event)));
  });
  // A question is about the present, and nothing can be done as of an earlier time after it.
  std::ranges::stable_partition(requests_, [](const Request& request) { return !IsQuestion(request.event); });
  std::vector<const Request*> again;
  for (Request& request : requests_) {
    if (!waits(request)) continue;
    request.isRepeated = std::exchange(request.hasLeft, true);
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
    return request.socket == Socket::Game && (request.hasArrived || IsQuestion(request.event));
  });
  for (Request& request : requests_) {
    request.isDropped |= request.socket == Socket::Game;
    request.counts.clear();
  }
  counted_.clear();
}

// --- For what the servers say ---

std::optional<Underway::Request> Underway::Take(std::string_view event, std::string_view operation) {
  const auto found = std::ranges::find_if(requests_, [&](const Request& request) {
    return request.event == event && request.operation == operation;
  });
  if (found == requests_.end()) return std::nullopt;
  std::optional<Request> request = std::move(*found);
  requests_.erase(found);
  return request;
}

// What was done before the line was lost is answered as it was then. A state that is told on the new line
// knows more, and such an answer would take its place: so only a state that comes after all of them counts.
bool Underway::IsCurrent(Socket socket) const {
  const Line& line = LineOf(socket);
  return line.heardThen >= line.deed && std::ranges::none_of(requests_, [&](const Request& request) {
           return request.socket == socket && request.isRepeated && !request.isDropped &&
                  !IsQuestion(request.event);
         });
}

bool Underway::OnMessage(Socket socket, const std::string& event, std::string_view operation,
                         std::string_view cause, int64_t heard) {
  Line& line = LineOf(socket);
  // A server that doesn't say what it has heard has heard at least of what it answers.
  const int64_t known = std::max(NumberOf(operation), NumberOf(cause));
  line.heardThen = heard != 0 ? heard : known != 0 ? known : line.heard;
  line.heard = std::max(line.heard, line.heardThen);
  last_ = std::max(last_, line.heard);
  if (socket == Socket::Game) sent_.erase(sent_.begin(), sent_.upper_bound(line.heard));

  const std::optional<Request> asked = Take(event, operation);
  answered_ = asked ? asked->data : "";
  if (asked && asked->isDropped) return false;
  const MessageKind& kind = Run::Get<ServerEventManager>().KindOf(event);
  if (kind.state.empty()) return true;
  if (IsCurrent(socket)) return true;
  if (kind.isQuestion)
    line.questions.push_back({event, answered_});
  else if (heard != 0)  // others can't be asked to tell something again
    line.states.insert(kind.state);
  else
    return true;
  return kind.isAlwaysHeard;
}

// The player's state brings all others of the game server with it.
std::vector<Underway::Question> Underway::TakeQuestions(Socket socket) {
  Line& line = LineOf(socket);
  std::vector<Question> questions = std::exchange(line.questions, {});
  std::set<std::string> states = std::exchange(line.states, {});
  std::erase_if(states, [&](const std::string& state) {
    if (IsQuestion(state)) questions.push_back({state, ""});
    return IsQuestion(state);
  });
  const bool bringsAll =
      socket == Socket::Game && (Has(kState) || std::ranges::count(questions, kState, &Question::event) > 0);
  if (!states.empty() && !bringsAll) {
    ws::TellAgainReq again;
    for (const std::string& state : states) again.add_events(state);
    questions.push_back({std::string(kTellAgain), again.SerializeAsString()});
  }
  std::erase_if(questions, [&](const Question& question) {
    return std::ranges::any_of(requests_, [&](const Request& request) {
      return !request.isDropped && request.event == question.event && request.data == question.data;
    });
  });
  return questions;
}

}  // namespace game
