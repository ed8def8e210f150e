// What game and server both say of an order.
#pragma once
#include <cstdint>
#include <string>

namespace game {

enum class OrderType { Train = 1, Plane };  // of the harbor and of the trading post

// Of a plane's order as a whole, and of each crate of a ship. The ship itself is Idle while it is loaded, and
// Product at sea.
enum class OrderCommonState {
  Idle,
  Product,  // loaded; if it names a helper, they have been thanked
  Finish,
  RequestedHelp,
  ReapHelp,  // a friend has filled it
  Thankful,  // and has been thanked
};

// The same, as far as help goes.
enum class OrderHelpState { NoRequestHelp, RequestedHelp, ReapHelp, Thankful };

// The `diff` of a plane's order; those below are the ordinary ones.
enum class OrderDifficultyType { HomeOrder1 = 6, HomeOrder2, HomeOrder3, HomeOrder4, Activity1, Activity2 };

constexpr bool IsHomeOrder(int diff) {
  return diff >= int(OrderDifficultyType::HomeOrder1) && diff <= int(OrderDifficultyType::HomeOrder4);
}
constexpr bool IsActivityOrder(int diff) {
  return diff == int(OrderDifficultyType::Activity1) || diff == int(OrderDifficultyType::Activity2);
}

// An order for so many kinds of goods takes several workshops and a plan, and pays half as much again for all
// of them: who keeps for it what a small one asks for as well gets further.
constexpr int kKindsOfADearOrder = 3, kMoreForADearOrder = 50;  // percent

// The id of the message by which one friend promises the other the goods for an order. Its words are for
// people alone: the two may speak different languages. After an order that was discarded the next one has the
// same number, but another start. What goods are missing changes while the host works.
inline std::string PromiseId(const std::string& helper, const std::string& host, int64_t order,
                             int64_t start) {
  return helper + "-promise-" + host + "-" + std::to_string(order) + "-" + std::to_string(start);
}
constexpr int64_t kPromiseHolds = 86'400;  // seconds: so long nobody else brings the goods

constexpr bool IsHelped(OrderCommonState state) {
  return state == OrderCommonState::ReapHelp || state == OrderCommonState::Thankful;
}
constexpr bool IsFilled(OrderCommonState state) {
  return state == OrderCommonState::Product || IsHelped(state);
}

}  // namespace game
