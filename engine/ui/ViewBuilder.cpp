/*
 * Turns the text of a view's template into a pattern, an object tree outside the scene, and copies
 * that pattern when a view is opened. Pattern returns a tree made earlier, or else Build parses
 * the text, joins in what like= names and lets a Builder walk the lines. The Builder keeps a stack
 * of the views around the current line, so that a name is sought among their fields first and only
 * then among the classes. Building one template may open other views, so Pattern can be entered
 * again before it has returned, and it stops cycles. A TemplateError ends in the log, and the
 * caller gets null.
 */
#include "engine/ui/ViewBuilder.h"

#include <charconv>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/core/AssetPatches.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Arrangement.h"
#include "engine/ui/Button.h"
#include "engine/ui/FieldText.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/TemplateWords.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateWords.h"

namespace engine {
namespace {

// Build makes a new one for each template, so a throw may leave scopes_ half unwound: nothing
// reads it afterwards.
class Builder {
 public:
  // Scopes are the views around a line, the innermost last.
  struct Scope {
    Component* view;
    // Null keeps Fill from opening a scope: a view copied from its own template has its parts
    // already.
    const Record* record;
    std::string_view className;
  };

  // Catches everything, since a half-made tree has no other owner yet: it is destroyed here and
  // the error goes on to the caller.
  Object* BuildRoot(const ViewClass& view, const TemplateLine& line) {
    Object* root = Object::CreatePattern(view.name);
    try {
      root->Add<Box>();
      Component* component = view.add(*root);
      Fill(*root, line, {component, view.record(), view.name});
      return root;
    } catch (...) {
      root->DestroyNow();
      throw;
    }
  }

 private:
  // Applies the line to a finished object and makes what stands below it. A scope with a record is opened for
  // it.
  void Fill(Object& object, const TemplateLine& line, const Scope& own) {
    // The line's own words come before its children, because a child's Dress asks whether this
    // object has a Layout, which a word of this line may have added.
    Dress(object, own, line);
    const bool opens = own.record && HasParts(*own.record);
    if (opens) scopes_.push_back(own);
    auto* list = object.Get<RecyclingList>();
    for (const TemplateLine& child : line.children) list ? MakeRow(*list, child) : Make(object, child);
    if (opens) {
      MakeMissing(object, line, own);
      scopes_.pop_back();
    }
  }

  // Searches from the innermost view outwards, so a line may fill a part of a view further out
  // while its object still stands below this parent. A part wins over a class of the same name.
  void Make(Object& parent, const TemplateLine& line) {
    for (size_t i = scopes_.size(); i-- > 0;) {
      const Field* field = scopes_[i].record->Find(line.name);
      if (!field || field->name != line.name) continue;
      const PartType* part = nullptr;
      // There are two ways to fail: without a part the field is a plain value; with a part but no
      // slot, the field or its whole array is filled.
      void* slot = FreeSlot(*field, scopes_[i].view, part);
      if (!part)
        throw TemplateError{line.number,
                            Quote(line.name) + " is a value of " + std::string(scopes_[i].className) +
                                ", not a part: write it as " + line.name + "=... in the view's line"};
      if (!slot) throw TemplateError{line.number, Quote(line.name) + " is there already"};
      MakePart(parent, line, *part, slot);
      return;
    }
    const ViewClass* widget = ViewClass::Find(line.name);
    if (!widget) throw TemplateError{line.number, Unknown(line.name)};
    bool ready;
    Object& object = NewObjectOf(widget, parent, line, ready);
    Component* component = widget->add(object);
    Fill(object, line, {component, ready ? nullptr : widget->record(), widget->name});
  }

  void MakePart(Object& parent, const TemplateLine& line, const PartType& part, void* slot) {
    bool ready;
    Object& object = NewObjectOf(ViewClass::Find(part.className), parent, line, ready);
    Component* component = part.add ? part.add(object) : nullptr;
    // A part that adds no component is the object itself, so the field then points at that.
    part.set(slot, component ? static_cast<Entity*>(component) : &object);
    if (auto* list = part.cell ? object.Get<ListView>() : nullptr) return FillList(*list, line, part);
    Fill(object, line, {component, ready || !part.record ? nullptr : part.record(), part.className});
  }

  // A view of its own with a template looks as that says, and is ready; lines below it here add to it.
  static Object& NewObjectOf(const ViewClass* view, Object& parent, const TemplateLine& line, bool& ready) {
    // Only a view that is no widget and has a template file is copied from its pattern, which
    // Views::Open may have to build first. The rest begin as an empty box.
    ready = view && !view->isWidget && Run::Get<Views>().HasTemplate(*view);
    Object* object = ready ? Run::Get<Views>().Open(view->name, &parent) : &NewObject(parent, line.name);
    if (!object)
      throw TemplateError{line.number, "the template of " + std::string(view->name) + " is broken"};
    object->name = line.name;
    return *object;
  }

  // Below a list stands its one cell, named by its class.
  void FillList(ListView& list, const TemplateLine& line, const PartType& part) {
    Dress(*list.object, {nullptr, nullptr, part.className}, line);
    const ViewClass* cell = ViewClass::Find(part.cell());
    if (!cell) throw TemplateError{line.number, Quote(part.cell()) + ", the cell of this list, is no view"};
    if (line.children.size() > 1 || (!line.children.empty() && line.children[0].name != cell->name)) {
      throw TemplateError{line.children.back().number,
                          "below this list stands its cell, " + std::string(cell->name) + ", alone"};
    }
    // Without a line here the cell looks as its own template or plain arrangement makes it.
    if (line.children.empty()) {
      Object* pattern = Run::Get<Views>().Open(cell->name, list.object);
      if (!pattern)
        throw TemplateError{line.number, "the template of " + std::string(cell->name) + " is broken"};
      return list.SetPattern(*pattern);
    }
    const TemplateLine& words = line.children[0];
    bool ready;
    Object& pattern = NewObjectOf(cell, *list.object, words, ready);
    std::vector<Scope> outer;
    outer.swap(scopes_);  // a cell is repeated: it can't hold parts of the view around it
    Fill(pattern, words, {cell->add(pattern), ready ? nullptr : cell->record(), cell->name});
    scopes_.swap(outer);
    list.SetPattern(pattern);
  }

  // Each line below such a list is a kind of row, but for its decorations.
  void MakeRow(RecyclingList& list, const TemplateLine& line) {
    // A line with the ConstraintInfo word is a decoration: it keeps the scopes, so it may fill a
    // part of a view around the list, and it isn't added as a kind.
    if (std::ranges::count(line.values, TypeName<ConstraintInfo>(), &TemplateValue::key))
      return Make(*list.object, line);
    std::vector<Scope> outer = std::exchange(scopes_, {});  // as with a cell
    Make(*list.object, line);
    scopes_ = std::move(outer);
    // Relies on Make having put the new object last among the children.
    list.AddKind(*list.object->Children().Last());
  }

  // Where the next part of that name goes: the field itself or the first free one of an array. Null when
  // taken.
  static void* FreeSlot(const Field& field, Component* view, const PartType*& part) {
    // `part` is set for a field that can hold parts even when the result is null, so callers can
    // tell "taken" from "not a part". In an array of three places with the first one filled, the
    // second is returned.
    void* place = field.In(dynamic_cast<void*>(view));
    if ((part = field.type->As<PartType>())) return part->get(place) ? nullptr : place;
    if (field.type->kind != FieldType::Kind::List) return nullptr;
    const auto& list = static_cast<const ListType&>(*field.type);
    if (!list.fixed || !(part = list.element->As<PartType>())) return nullptr;
    for (size_t i = 0; i < list.count(place); ++i) {
      if (void* at = list.at(place, i); !part->get(at)) return at;
    }
    return nullptr;
  }

  static bool HasParts(const Record& record) {
    for (const Field& field : record.Fields()) {
      if (field.type->As<PartType>()) return true;
      if (field.type->kind == FieldType::Kind::List &&
          static_cast<const ListType*>(field.type)->element->As<PartType>()) {
        return true;
      }
    }
    return false;
  }

  // Parts that no line named are never null all the same. Without any template they get a plain place, else
  // they are hidden.
  void MakeMissing(Object& object, const TemplateLine& line, const Scope& scope) {
    // A single part whose line has nothing below it counts as plain too, not just a view without a
    // template.
    const bool plain = line.children.empty();
    Arrangement arrangement(object);
    std::string hidden;
    for (const Field& field : scope.record->Fields()) {
      const PartType* part = nullptr;
      // Each round fills one slot through MakePart, which is what ends the loop: an array gets as
      // many objects as it has free places. Optional parts stay null.
      while (void* slot = FreeSlot(field, scope.view, part)) {
        if (part->optional) break;
        // Since this line has no children, a part that has parts of its own gets plain ones for
        // them in turn.
        const TemplateLine plainLine{line.number, std::string(field.name), {}, {}};
        MakePart(object, plainLine, *part, slot);
        Object* made = object.Children().Last();
        PutPlaceholder(*made, field.name);
        if (plain) {
          arrangement.Add(*made);
        } else {
          made->SetActive(false);
          hidden += " " + plainLine.name;
        }
      }
    }
    if (plain) arrangement.Finish();
    if (plain && !object.Parent()) arrangement.AddBack();
    if (!hidden.empty()) LogError("the template of {} has no line for:{}", scope.className, hidden);
  }

  // Something to read until the game says what belongs there.
  static void PutPlaceholder(Object& object, std::string_view name) {
    // Runs after Dress, so a text from the usual looks stays; only an empty one is replaced by a
    // title made from the part's name.
    const auto fill = [&](Phrase& text) {
      if (text.empty()) text = TitleOf(name);
    };
    if (Text* text = object.Get<Text>()) fill(text->text);
    if (Button* button = object.Get<Button>(); button && button->sprite.empty() && button->skin != "close")
      fill(button->text);
    if (Toggle* toggle = object.Get<Toggle>(); toggle && toggle->skin == "tab") fill(toggle->text);
    if (InputField* field = object.Get<InputField>()) fill(field->placeholder);
  }

  static Object& NewObject(Object& parent, std::string_view name) {
    return *Box::Create(name, &parent, {0, 0})->object;
  }

  // --- The words of a line ---

  // The usual looks of such a part, then what its line says.
  void Dress(Object& object, const Scope& own, const TemplateLine& line) {
    const auto has = [&](auto matches) {
      return std::any_of(line.values.begin(), line.values.end(), matches);
    };
    const bool anchored = has([](const TemplateValue& v) { return v.key == "anchors"; });
    // True when something other than the usual looks settles the place: anchors, stretch or a
    // corner word in the line, a parent with exactly a Layout, or a parent without a Box.
    const bool placed = anchored || Box::Of(object.Parent()) == nullptr ||
                        object.Parent()->GetExact<Layout>() || has([](const TemplateValue& v) {
                          Vec2 corner;
                          return v.key == "stretch" || ParseCorner(v.key, corner);
                        });
    for (const TemplateLine* look : Run::Get<Looks>().Find(own.className, line.name, placed)) {
      // The usual looks are chosen by a part's name. Words that its class doesn't know are left out.
      for (const TemplateValue& value : look->values) ApplyIfKnown(object, value, look->number);
    }
    // The size from the usual looks goes, but before the line's own words are applied, so a size=
    // there still counts.
    if (anchored) Box::Of(&object)->SetSizeDelta(Vec2(0));

    StateWords states(object, line, own.view, own.record);
    states.MakeRoots();
    for (const TemplateValue& value : line.values) {
      if (!states.IsStateWord(value)) Apply(object, value, line.number);
    }
    // Comes last, since an Element takes what its target shows when it is made as the value of all
    // states: the plain words must be in place by then.
    states.MakeElements([&](const TemplateValue& value) { Apply(object, value, line.number); });
  }

  std::string Unknown(std::string_view word) const {
    // Offers the names that Make would have accepted: the fields of the open views, then the
    // classes.
    std::vector<std::string_view> known;
    for (const Scope& scope : scopes_) {
      for (const Field& field : scope.record->Fields()) known.push_back(field.name);
    }
    for (const ViewClass& view : ViewClass::All()) known.push_back(view.name);
    const std::string owner = scopes_.empty() ? "a view" : std::string(scopes_.back().className);
    return Quote(word) + " is neither a part of " + owner + " nor a class" + Suggest(word, known);
  }

  std::vector<Scope> scopes_;
};

// Binary mode leaves line ends as they are; ParseTemplate drops the '\r'. A file that can't be
// opened gives an empty text, which is then reported as an empty template.
std::string ReadFile(const std::string& path) {
  std::ostringstream text;
  text << std::ifstream(path, std::ios::binary).rdbuf();
  return text.str();
}

// With like=OTHER in its first line, the words and lines of that template come before its own.
std::string Inherit(TemplateLine& root, const std::map<std::string, std::string, std::less<>>& files,
                    std::string_view file) {
  const auto like = std::ranges::find(root.values, "like", &TemplateValue::key);
  if (like == root.values.end()) return "";
  const auto other = files.find(like->value);
  if (other == files.end())
    return fmt::format("{}:{}: there is no template of '{}'", file, root.number, like->value);
  // Taken out, since Dress would otherwise apply it like a word of the view.
  root.values.erase(like);
  TemplateLine base;
  const std::string error = ParseTemplate(ReadFile(other->second), other->first + ".view", base);
  // Dress applies words in order, so with size=600x60 there and size=500x60 here, the one here is
  // applied last.
  root.values.insert(root.values.begin(), base.values.begin(), base.values.end());
  // Children are joined, not merged: a second line for a single part that the other template
  // already names finds its slot taken and fails in Make.
  root.children.insert(root.children.begin(), base.children.begin(), base.children.end());
  return error;
}

}  // namespace

Views::Views() : Views(Files::Project("assets/views")) {}

Views::Views(const std::string& folder) {
  Run::Get<World>();  // older than the patterns, so that they can end properly
  std::error_code none;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, none)) {
    if (entry.path().extension() != ".view") continue;
    // StashDialog.view is filed under StashDialog. The first file of a name stays, and as the
    // order of the walk is unspecified, which one that is may differ between machines.
    const auto [first, isNew] = files_.emplace(entry.path().stem().string(), entry.path().string());
    if (!isNew)
      LogError("two templates are called '{}': {} and {}", first->first, first->second,
               entry.path().string());
  }
}

Views::~Views() {
  for (const Ref<Object>& pattern : built_) {
    if (pattern) pattern->DestroyNow();
  }
}

bool Views::HasTemplate(const ViewClass& view) const { return files_.contains(view.name); }

Object* Views::Pattern(std::string_view name) {
  const ViewClass* view = ViewClass::Find(name);
  if (!view) {
    LogError("no view is called '{}'", name);
    return nullptr;
  }
  // A stored null counts as known: a broken template is not built again, and later calls get null
  // at once.
  if (const auto known = patterns_.find(view->name); known != patterns_.end()) return known->second;
  // The insert fails when this class is already being built further up the stack: a template of A
  // with a line A below comes back here through Open. The null then makes NewObjectOf throw.
  if (!underWay_.insert(view->name).second) {
    LogError("the template of {} contains itself", view->name);
    return nullptr;
  }
  Object* pattern = BuildPattern(*view);
  underWay_.erase(view->name);
  // What fails inside another template may be that one's fault.
  if (pattern || underWay_.empty()) patterns_[view->name] = pattern;
  return pattern;
}

Object* Views::BuildPattern(const ViewClass& view) {
  // A broken patch gives way to the built-in template.
  const std::string asset = fmt::format("views/{}.view", view.name);
  if (const std::string* patch = Run::Get<AssetPatches>().Find(asset)) {
    if (Object* patched = Build(view, ReadFile(*patch), asset)) return patched;
  }
  const auto file = files_.find(view.name);
  // The class name alone is a whole template without children, so MakeMissing gives the parts a
  // plain arrangement.
  if (file == files_.end()) return Build(view, view.name, "(no template)");
  return Build(view, ReadFile(file->second), std::filesystem::path(file->second).filename().string());
}

Object* Views::Build(const ViewClass& view, std::string_view text, std::string_view file) {
  TemplateLine root;
  std::string error = ParseTemplate(text, file, root);
  if (error.empty() && root.name != view.name) {
    error = fmt::format("{}:{}: this is the template of {}, not of '{}'", file, root.number, view.name,
                        root.name);
  }
  if (error.empty()) error = Inherit(root, files_, file);
  if (error.empty()) {
    try {
      // built_ keeps each pattern for the destructor, also those that were made from a text and
      // are not in patterns_.
      return built_.emplace_back(Builder().BuildRoot(view, root));
    } catch (const TemplateError& wrong) {
      error = fmt::format("{}:{}: {}", file, wrong.line, wrong.cause);
    }
  }
  LogError("{}", error);
  return nullptr;
}

Object* Views::Open(std::string_view name, Object* parent) {
  const Object* pattern = Pattern(name);
  return pattern ? Object::Instantiate(*pattern, parent) : nullptr;
}

}  // namespace engine
