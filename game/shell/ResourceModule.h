// The patterns that objects of the scenes are copied from, by the path of their asset.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/scene/Object.h"
#include "game/shell/BaseModule.h"

namespace game {

class ResourceModule : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // what is defined holds for the run

  ResourceModule() : BaseModule(ModuleType::Common) {}

  // How the asset of that name is made, below an object that is out of sight. A path stands for its file name
  // without the ending.
  using Make = std::function<Object*(Object* parent)>;
  void Define(std::string name, Make make);

  // The pattern, made once: copy it with Object::Instantiate. Null, and a line in the
  // log, when there is none.
  static Object* LoadNewAsset(std::string_view path);
  static bool GetResourceIsEx(std::string_view path);
  // Makes the pattern ahead; and lets go of it, until it is asked for again. Copies stay.
  static void PreLoadNewAsset(std::string_view path) { LoadNewAsset(path); }
  static void UnLoadAsset(std::string_view path);
  // Takes an object that was made elsewhere as the pattern. False, and it stays the caller's, when there is
  // one already.
  static bool AddCache(std::string_view path, Object& pattern);

 private:
  struct Asset {
    Make make;
    Ref<Object> pattern;
  };
  Asset* Find(std::string_view path);
  Object* Patterns();

  Ref<Object> patterns_;  // the inactive parent of them all
  std::map<std::string, Asset, std::less<>> assets_;
};

}  // namespace game
