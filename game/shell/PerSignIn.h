// State that lasts for one sign-in, with nothing to reset by hand.
//
//   struct SeenOffers : PerSignIn { std::set<int> ids; };
//   Run::Get<SeenOffers>().ids.insert(id);
//
// When a sign-in begins, the run's instance is made anew at its address. Its tasks end with its StopScope and
// the listeners of its signals are forgotten, so they subscribe in their module's Init or when their view
// opens. A silent reconnect is no sign-in. Every module is such state: see BaseModule.h.
#pragma once

namespace game {

struct PerSignIn {
  static constexpr bool kRenewed = true;
};

}  // namespace game
