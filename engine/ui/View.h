// Views: components whose parts are laid out by a template.
//
//   class StashDialog : public UI::Dialog {                  // a View
//    public:
//     Part<Text> title;                                      // bound by the loader, never null afterwards
//     Part<Button> close;
//     std::array<Part<Image>, 3> tabIcon;
//     List<StashItem> grid;                                  // repeated cells
//     OptPart<Button> extra;                                 // may be missing
//     bool ifOpenMask = true;                                // a value that the template may set
//     FIELDS(title, close, tabIcon, grid, extra, ifOpenMask)
//   };
//   VIEW(StashDialog, UI::Dialog)                            // in the .cpp: class, base
//
// The template is the file NAME.view below the built-in resources' "views"; see ViewTemplate.h for its form.
// Without one the view gets a plain arrangement of its parts.
#pragma once
#include "engine/core/EventBus.h"
#include "engine/core/Fields.h"
#include "engine/scene/Object.h"

namespace engine {

// A part of a view: a component on an object below it, or the object itself.
template <class T>
struct Part : Ref<T> {
  using Ref<T>::Ref;
};
template <class T>
struct OptPart : Ref<T> {
  using Ref<T>::Ref;
};

// How the loader handles the parts of one type, whatever view they are in.
struct PartType : ForeignType<PartType> {
  std::string_view className;  // "Button"
  bool optional;
  Component* (*add)(Object&);  // puts the component on an object; null where the part is the object itself
  const Record* (*record)();   // the component's own fields, or null
  std::string_view (*cell)();  // of a list: the class of its cells; else null
  Entity* (*get)(const void* part);
  void (*set)(void* part, Entity* target);
};

template <class P, class T>
struct PartKind {
  static constexpr PartType type = [] {
    PartType t;
    t.className = TypeName<T>();
    t.optional = std::is_same_v<P, OptPart<T>>;
    t.add = nullptr;
    t.record = nullptr;
    t.cell = nullptr;
    if constexpr (!std::is_same_v<T, Object>) t.add = [](Object& o) -> Component* { return o.GetOrAdd<T>(); };
    if constexpr (requires(const T& view, Record& out) { view.ListFields(out); }) {
      t.record = []() -> const Record* { return &RecordOf<T>(); };
    }
    t.get = [](const void* part) -> Entity* { return static_cast<const P*>(part)->Get(); };
    t.set = [](void* part, Entity* target) { *static_cast<P*>(part) = P(static_cast<T*>(target)); };
    return t;
  }();
};
template <class T>
struct FieldKind<Part<T>> : PartKind<Part<T>, T> {};
template <class T>
struct FieldKind<OptPart<T>> : PartKind<OptPart<T>, T> {};

// What the loader knows of a class that templates may name.
struct ViewClass {
  std::string_view name;
  std::string_view otherName;  // by which it can be opened too; mostly empty
  bool isWidget = false;       // it has no template of its own
  const ComponentType* type;
  Component* (*add)(Object&);
  const Record* (*record)();

  // By either name. Null when there is none.
  static const ViewClass* Find(std::string_view name);
  static const ViewClass* Find(const ComponentType& type);
  static const std::vector<ViewClass>& All();

  // Before main, for the macros below. A second class of the same name ends the program.
  static bool Register(ViewClass view);
};

class View : public Component {
 public:
  void OnCopied(const Copies& copies) override;
  void OnDestroy() override { subscriptions_.End(); }

 protected:
  // Hears such events for as long as `subscriptions_` last. The function takes the event, or nothing.
  template <class Event, class Function>
  void Listen(Function function, std::source_location from = std::source_location::current()) {
    if constexpr (std::is_invocable_v<Function>)
      subscriptions_ += Subscribe<Event>([function](const Event&) { function(); }, from);
    else
      subscriptions_ += Subscribe<Event>(std::move(function), from);
  }

  // Subscriptions and holds. They end with the view; a dialog's end when it closes.
  Subscriptions subscriptions_;
};

template <class T>
constexpr ViewClass DescribeView(bool isWidget, std::string_view otherName = {}) {
  static_assert(std::is_copy_constructible_v<T>,
                "views are copies of a pattern: keep a Hold in Subscriptions");
  ViewClass view{.name = TypeName<T>(),
                 .otherName = otherName,
                 .isWidget = isWidget,
                 .type = &kComponentType<T>,
                 .add = [](Object& o) -> Component* { return o.GetOrAdd<T>(); },
                 .record = []() -> const Record* { return nullptr; }};
  if constexpr (requires(const T& v, Record& out) { v.ListFields(out); }) {
    view.record = []() -> const Record* { return &RecordOf<T>(); };
  }
  return view;
}

}  // namespace engine

// VIEW(Class, Base), or VIEW(Class, Base, "name") for a view that is opened by a second name too.
#define VIEW(Class, Base, ...)                                                               \
  static_assert(std::is_base_of_v<Base, Class> && std::is_base_of_v<::engine::View, Class>); \
  [[maybe_unused]] static const bool kViewOf##Class =                                        \
      ::engine::ViewClass::Register(::engine::DescribeView<Class>(false __VA_OPT__(, ) __VA_ARGS__));
// A component that templates may name and set up, but that has no template of its own.
#define WIDGET(Class)                                 \
  [[maybe_unused]] static const bool kWidget##Class = \
      ::engine::ViewClass::Register(::engine::DescribeView<Class>(true));
