// One run of the game owns every single instance there is: the clock, the log, the scenes, the managers.
// Nothing else in the program is a changeable static, so a test starts a fresh game as often as it likes.
#pragma once
#include <cstddef>
#include <memory>
#include <vector>

namespace engine {

class Run {
 public:
  // Becomes the current run. Only one exists at a time.
  Run();
  // Destroys its instances, the youngest first.
  ~Run();
  Run(const Run&) = delete;
  Run& operator=(const Run&) = delete;

  // The run's T, made with its default constructor on first use. Instances that T's constructor asks for
  // are older than T and outlive it. Main thread only, but for an instance that already exists.
  template <class T>
  static T& Get() {
    if (void* object = current->slots_[kIndex<T>]) [[likely]]
      return *static_cast<T*>(object);
    return Make<T>();
  }
  // The run's T when there is one, without making it.
  template <class T>
  static T* Find() {
    return current ? static_cast<T*>(current->slots_[kIndex<T>]) : nullptr;
  }
  // Destroys every instance whose class says `static constexpr bool kRenewed = true` and makes it again in
  // its place: references to it stay good, and all that it held is gone.
  static void Renew();
  static bool Exists() { return current != nullptr; }
  // Has the function called when the run ends, before any instance goes; the last one given comes first.
  static void BeforeEnd(void (*function)()) { current->endings_.push_back(function); }

 private:
  struct Instance {
    size_t index;
    void* object;
    void (*destroy)(void*);
    void (*renew)(void*) = nullptr;
  };
  static size_t NextIndex();
  template <class T>
  inline static const size_t kIndex = NextIndex();

  template <class T>
  static T& Make() {
    T* object = new T();
    Instance instance{kIndex<T>, object, [](void* p) { delete static_cast<T*>(p); }};
    if constexpr (requires { requires T::kRenewed; }) {
      instance.renew = [](void* p) {
        static_cast<T*>(p)->~T();
        new (p) T();
      };
    }
    current->Keep(instance);
    return *object;
  }
  void Keep(Instance instance);

  static Run* current;
  std::vector<void*>
      slots_;  // one for every type that is ever asked for; never grows, so any thread may read
  std::vector<Instance> instances_;
  std::vector<void (*)()> endings_;
};

}  // namespace engine
