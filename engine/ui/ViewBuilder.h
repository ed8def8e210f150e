// Makes the pattern of a view from its template, and the views that are shown from the pattern.
//
// A template's first line names the view's class; the lines below it name parts of the view (or of the
// nearest view around them that has such a part), or widgets that only decorate. The words of a line are, in
// this order of search:
//   top-left=10,-20   hangs on that point of the parent: top, left, center, bottom-right, ...
//   size=600x60       stretch=10,0,10,0 (left, bottom, right, top)   anchors=0,0,1,1   pivot=0.5,1
//   scale=0.8         turn=15 (degrees)   hidden   name=...
//   row  column  grid adds a Layout; its values (spacing=10,10 padding=4,4,4,4 fitWidth ...) follow
//   Mask              any widget class: adds that component to the same object
//   key=value         a field of one of the object's components: text="..." color=#FFF5E0
//   Locked:grey       any such word, in one named state alone: see state/StateRoot.h
//   like=OtherView    in the first line: begins with all of that template, for a class that extends it
// A line needs few words, since parts have their usual looks before it is read: see Looks.h.
#pragma once
#include <map>
#include <set>

#include "engine/ui/View.h"
#include "engine/ui/ViewTemplate.h"

namespace engine {

class Views {
 public:
  Views();
  // With the templates below that folder. Two of one name are an error in the log.
  explicit Views(const std::string& folder);
  ~Views();

  // The unattached view of that name, with its template's values applied: read it, don't change it. Null,
  // with the cause in the log, when there is no such view or its template is broken.
  Object* Pattern(std::string_view name);
  // A new view below the parent. Null as above.
  Object* Open(std::string_view name, Object* parent);
  template <class T>
  T* Open(Object* parent) {
    Object* object = Open(TypeName<T>(), parent);
    return object ? object->Get<T>() : nullptr;
  }

  // The pattern of a template given as text instead of a file. It goes with the run at the latest.
  Object* Build(const ViewClass& view, std::string_view text, std::string_view file);
  bool HasTemplate(const ViewClass& view) const;

 private:
  Object* BuildPattern(const ViewClass& view);

  std::map<std::string_view, Object*> patterns_;           // by class
  std::set<std::string_view> underWay_;                    // the classes whose patterns are being built
  std::vector<Ref<Object>> built_;                         // all that there are
  std::map<std::string, std::string, std::less<>> files_;  // template files by class
};

}  // namespace engine
