// Reads the words of a template's line that are about states; StateRoot.h lists them.
#pragma once
#include "engine/ui/View.h"
#include "engine/ui/ViewTemplate.h"
#include "engine/ui/state/StateRoot.h"

namespace engine {

class StateWords {
 public:
  // Does to the object what a word without a state says.
  using Apply = std::function<void(const TemplateValue&)>;

  // `view` and `record` may be null: the line's own view, whose parts may be given states.
  StateWords(Object& object, const TemplateLine& line, Component* view, const Record* record)
      : object_(object), line_(line), view_(view), record_(record) {}

  bool IsStateWord(const TemplateValue& word) const;
  // The two steps, before and after the line's other words. They throw TemplateError.
  void MakeRoots();
  void MakeElements(const Apply& apply);

 private:
  struct Property {
    Element::Type type;
    Entity* target;
    const Field* field = nullptr;
  };

  const Field* RootPart(std::string_view name) const;
  // The nearest root that has the first of these states, and the indices of all of them.
  StateRoot& FindRoot(std::string_view names, std::vector<size_t>& states) const;
  StateRoot& OwnRoot(std::string_view state) const;
  std::vector<Property> PropertiesOf(const TemplateValue& word) const;
  void AddOnly(std::string_view names);
  void AddWord(std::string_view names, const TemplateValue& word, const Apply& apply);
  ElementStateData::Value ValueOf(const TemplateValue& word, const Element& element) const;
  float Number(const TemplateValue& word) const;

  Object& object_;
  const TemplateLine& line_;
  Component* view_;
  const Record* record_;
  std::optional<float> smooth_;
  std::vector<std::pair<StateRoot*, Property>> driven_;
};

}  // namespace engine
