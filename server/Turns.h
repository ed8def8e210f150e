// Whose turn it is when more is asked than can be answered at once. What a request takes is charged to
// whoever asked: who wants more than a share waits for it, and nobody else does. Of those who have had less
// than others lately, whoever asks for the least goes first: else one would wait until all of a crowd that
// asks for much, and has had as little, is served.
//
//   const auto anna = turns.Of("player 100002");
//   turns.Add(anna, [] {…});
//   while (turns.Next()) …
#pragma once
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>

#include "server/Allowance.h"

namespace server {

class Turns {
 public:
  // A player or, before there is an account, the address of a machine.
  class Asker {
   public:
    // Seconds of the server's time, of which half are forgiven every few seconds: all, and for the last
    // request.
    double Taken(double now) const { return taken_ * Left(now); }
    double TakenAtOnce(double now) const { return last_ * Left(now); }

   private:
    friend class Turns;
    double Left(double now) const;

    double taken_ = kOfStrangers, last_ = kOfStrangers, at_ = 0;
    Used lines_;  // of the log
  };

  std::shared_ptr<Asker> Of(const std::string& name);
  void Add(std::shared_ptr<Asker> asker, std::function<void()> request);
  // Answers one request. False when there is none.
  bool Next();
  bool IsEmpty() const { return waiting_.empty(); }

 private:
  // Whoever is new here comes after those who are known: else many new names would be many shares.
  static constexpr double kOfStrangers = 0.1;

  struct Waiting {
    std::shared_ptr<Asker> asker;
    std::function<void()> request;
  };
  std::map<std::string, std::shared_ptr<Asker>> askers_;
  std::list<Waiting> waiting_;
};

}  // namespace server
