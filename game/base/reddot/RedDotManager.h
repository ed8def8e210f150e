// Counts of news, shown as badges. They stand on dot-separated paths, and each adds up into all paths above
// it: 3 on "home.mail.system" show as 3 on "home.mail" and on "home".
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace game {

class RedDotNodeUI;

struct RedDotNode {
  int selfDotNum = 0;   // set on this path itself
  int childDotNum = 0;  // of all paths below it
  std::shared_ptr<RedDotNodeUI> nodeUI;
  std::function<void(const RedDotNode&)> numChangeFunc;

  int DotNum() const { return selfDotNum + childDotNum; }
};

class RedDotManager {
 public:
  using OnPointNumChange = std::function<void(const RedDotNode&)>;

  // Binds a badge and a callback, each of which may be empty, in place of those that the path had. Both learn
  // the present count at once, and from then on whenever it may have changed: the badge first.
  void SetRedDotNodeCallback(std::string_view path, OnPointNumChange callBack,
                             std::shared_ptr<RedDotNodeUI> dotNodeUI);
  void RemoveRedDotNodeCallback(std::string_view path);

  // Adds to the path's own count, or sets it; it never falls below 0.
  void SetInvoke(std::string_view path, int rdNum, bool isAdd = true);

  // Shows 0 on every badge and forgets all counts and bindings.
  void ResetData();

 private:
  // Shared, since a callback may reset the tree while its node is being told.
  using Node = std::shared_ptr<RedDotNode>;
  const Node& At(std::string_view path);
  static void Notify(const Node& node);

  std::map<std::string, Node, std::less<>> nodeDict_;
};

}  // namespace game
