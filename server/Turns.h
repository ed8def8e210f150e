// Whose turn it is when more is asked than can be answered at once. What a request takes is charged to
// whoever asked, and those who have taken little lately go first: who wants more than a share waits for it,
// and nobody else does.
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
    // Seconds of the server's time, of which half are forgiven every few seconds.
    double Taken(double now) const;

   private:
    friend class Turns;
    double taken_ = kOfStrangers, at_ = 0;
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
