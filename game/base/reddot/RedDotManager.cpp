/*
 * Keeps a tree of counts as a flat map from path to node, where a change on one path is also added
 * to the paths above it. SetInvoke brings all these counts up to date and then has Notify tell the
 * badges and callbacks. Since those may call the manager again, nodes are held by shared pointers
 * of their own while they are told.
 */
#include "game/base/reddot/RedDotManager.h"

#include "game/base/reddot/RedDotNodeUI.h"

namespace game {

void RedDotManager::SetRedDotNodeCallback(std::string_view path, OnPointNumChange callBack,
                                          std::shared_ptr<RedDotNodeUI> dotNodeUI) {
  // A copy, since the reference from At would dangle if the badge or callback reset the tree.
  const Node node = At(path);
  node->numChangeFunc = std::move(callBack);
  node->nodeUI = std::move(dotNodeUI);
  Notify(node);
}

void RedDotManager::RemoveRedDotNodeCallback(std::string_view path) {
  auto found = nodeDict_.find(path);
  if (found == nodeDict_.end()) return;
  // The counts stay, so a later binding shows them at once.
  found->second->numChangeFunc = nullptr;
  found->second->nodeUI = nullptr;
}

void RedDotManager::SetInvoke(std::string_view path, int rdNum, bool isAdd) {
  std::vector<Node> changed = {At(path)};
  int& count = changed[0]->selfDotNum;
  const int before = count;
  count = std::max(0, isAdd ? count + rdNum : rdNum);
  // Only what took effect is passed up: taking 5 from 2 is a change of -2, so each path above
  // loses 2. Without a change only the path itself is told.
  if (const int change = count - before; change != 0) {
    for (size_t dot; (dot = path.rfind('.')) != path.npos;) {
      path = path.substr(0, dot);
      changed.push_back(At(path));
      changed.back()->childDotNum += change;
    }
  }
  // Told last, so that a callback that changes the tree finds it in order.
  for (const Node& node : changed) Notify(node);
}

void RedDotManager::ResetData() {
  // Emptied first, so that whatever a badge does on its update meets a new tree. The callbacks are
  // dropped without a call.
  const auto nodes = std::exchange(nodeDict_, {});
  for (const auto& [path, node] : nodes) {
    const auto badge = std::exchange(node->nodeUI, nullptr);
    node->numChangeFunc = nullptr;
    if (badge) badge->UpdateUI(0);
  }
}

const RedDotManager::Node& RedDotManager::At(std::string_view path) {
  auto found = nodeDict_.find(path);
  // An unknown path starts with counts of 0 and nothing bound.
  if (found == nodeDict_.end()) found = nodeDict_.emplace(path, std::make_shared<RedDotNode>()).first;
  return found->second;
}

void RedDotManager::Notify(const Node& node) {
  // Held while they run: either may bind the path anew.
  if (const auto badge = node->nodeUI) badge->UpdateUI(node->DotNum());
  if (const auto callback = node->numChangeFunc) callback(*node);
}

}  // namespace game
