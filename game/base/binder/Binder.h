// Hands out instances by type and name, so that whoever asks needn't know which class answers:
//   auto& binder = Run::Get<Binder>();
//   binder.Bind<Oven>().To<GasOven>().ToSingle("gas");     // one GasOven, made when first asked for
//   binder.Bind<Oven>().To<ClayOven, int>().ToName("clay"); // a new ClayOven(int) each time
//   binder.GetInstance<Oven>("clay", 3);
#pragma once
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "engine/core/Names.h"

namespace game {

class InjectException : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// What is handed out for a T, by name. The empty name is the one of requests that give none; To fills it, and
// ToName and ToSingle move what stands there to a name of its own.
template <class T>
class Binding {
 public:
  // A new B for each request that brings exactly these arguments. Further calls add further constructors.
  template <class B, class... Args>
  Binding& To() {
    auto& target = targets_[""];
    if (!target.made || *target.made != typeid(B)) target = {.made = &typeid(B)};
    target.constructors.emplace_back(Constructor<Args...>(
        [](Args... args) -> std::shared_ptr<T> { return std::make_shared<B>(std::move(args)...); }));
    return *this;
  }
  // This very value.
  Binding& To(std::shared_ptr<T> value) {
    targets_[""] = {.value = std::move(value)};
    return *this;
  }
  // Without a To before it, T itself. Throws InjectException when the name is taken.
  Binding& ToName(const std::string& name) {
    if constexpr (std::is_default_constructible_v<T>) {
      if (!targets_.contains("")) To<T>();
    }
    if (name.empty()) return *this;
    if (targets_.contains(name)) throw InjectException("bound twice: " + name);
    if (auto staged = targets_.extract("")) {
      staged.key() = name;
      targets_.insert(std::move(staged));
    }
    return *this;
  }
  // As ToName, and the first instance made under that name is kept for all later requests. Does nothing after
  // ToSingleForAll.
  Binding& ToSingle(const std::string& name = "") {
    if (allSingle_) return *this;
    ToName(name);
    targets_[name].single = true;
    return *this;
  }
  // The same for every name, also those still to come.
  Binding& ToSingleForAll() {
    allSingle_ = true;
    return ToName("");
  }
  void UnBind(const std::string& name = "") { targets_.erase(name); }

  // Null when the name isn't bound. Throws InjectException when no constructor takes these arguments.
  template <class... Args>
  std::shared_ptr<T> GetInstance(const std::string& name, Args... args) {
    auto found = targets_.find(name);
    if (found == targets_.end()) return nullptr;
    if (found->second.value) return found->second.value;
    for (const std::any& any : found->second.constructors) {
      if (const auto* constructor = std::any_cast<Constructor<Args...>>(&any)) {
        // The constructor may ask the binder itself and change this table.
        std::shared_ptr<T> made = Constructor<Args...>(*constructor)(std::move(args)...);
        found = targets_.find(name);
        if (found != targets_.end() && (allSingle_ || found->second.single)) found->second.value = made;
        return made;
      }
    }
    throw InjectException("没有找到与参数匹配的构造函数 Type：" + std::string(engine::TypeName<T>()));
  }

 private:
  template <class... Args>
  using Constructor = std::function<std::shared_ptr<T>(Args...)>;
  struct Target {
    const std::type_info* made = nullptr;
    std::vector<std::any> constructors;
    std::shared_ptr<T> value;
    bool single = false;
  };
  std::map<std::string, Target> targets_;
  bool allSingle_ = false;
};

class Binder {
 public:
  template <class T>
  Binding<T>& Bind() {
    auto& binding = bindings_[typeid(T)];
    if (!binding) binding = std::make_shared<Binding<T>>();
    return *static_cast<Binding<T>*>(binding.get());
  }
  // Null for a type that isn't bound.
  template <class T>
  Binding<T>* GetBind() const {
    const auto found = bindings_.find(typeid(T));
    return found == bindings_.end() ? nullptr : static_cast<Binding<T>*>(found->second.get());
  }
  template <class T>
  void UnBind() {
    bindings_.erase(typeid(T));
  }

  // A type that isn't bound is bound to itself and made once. Throws InjectException when requests call each
  // other without end.
  template <class T, class... Args>
  std::shared_ptr<T> GetInstance(const std::string& name = "", Args... args) {
    if (depth_ == kMostNested) {
      throw InjectException("注入递归异常，递归出现循环。超出递归最大次数：" + std::to_string(kMostNested));
    }
    struct Level {
      int& depth;
      explicit Level(int& depth) : depth(++depth) {}
      ~Level() { --depth; }
    } level(depth_);
    if constexpr (std::is_constructible_v<T, Args...>) {
      if (!bindings_.contains(typeid(T))) Bind<T>().template To<T, Args...>().ToSingle();
    }
    const std::shared_ptr<void> binding = bindings_[typeid(T)];  // kept, should it be unbound meanwhile
    return binding ? static_cast<Binding<T>*>(binding.get())->GetInstance(name, std::move(args)...) : nullptr;
  }

  // Fills the fields that the object names in its Inject:
  //   void Inject(Binder& binder) { binder.Fill(oven, "gas"); }
  template <class Object>
  void InjectObj(Object& object) {
    object.Inject(*this);
  }
  template <class T>
  void Fill(std::shared_ptr<T>& field, const std::string& name = "") {
    field = GetInstance<T>(name);
  }

 private:
  static constexpr int kMostNested = 100;
  std::unordered_map<std::type_index, std::shared_ptr<void>> bindings_;
  int depth_ = 0;
};

}  // namespace game
