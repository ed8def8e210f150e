/*
 * Reads the tutorials' files into templates and finds them by name. The constructor goes through
 * the folder: the static Read parses a file and turns each child line into a template by way of
 * Set, which puts one word into one field. Whatever doesn't fit throws, and the constructor's
 * Guard logs it for that file alone, so the others still load.
 */
#include "game/tasks/tutorial/GuideTemplates.h"

#include <filesystem>

#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/ui/FieldText.h"
#include "engine/ui/ViewTemplate.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

template <class E>
bool ReadEnum(std::string_view word, E& value) {
  // Only the numbers 0 to 15 are tried: an enumerator of 16 or more would not be found.
  for (int number = 0; number < 16; ++number) {
    if (EnumName(E(number)) == word) {
      value = E(number);
      return true;
    }
  }
  return false;
}

// False when the value doesn't fit.
bool Set(GuideTemplate& into, const TemplateValue& word, const Field& field) {
  if (word.key == "pos") return ReadEnum(word.value, into.pos);
  if (word.key == "arrowDirection") return ReadEnum(word.value, into.arrowDirection);
  if (word.key == "guideFlyAnimType") return ReadEnum(word.value, into.guideFlyAnimType);
  if (word.key == "guideTypes") {
    const std::optional<GuideType> type = FindGuideType(word.value);
    if (type) into.guideTypes.push_back(*type);
    return type.has_value();
  }
  // For a list, place and type move on to a newly added element, so dialogNext given twice makes
  // two entries, in the order of the line. A bare word such as isVeiled counts as true.
  void* place = field.In(&into);
  const FieldType* type = field.type;
  if (type->kind == FieldType::Kind::List) {
    const auto& list = static_cast<const ListType&>(*type);
    place = list.add(place);
    type = list.element;
  }
  return ParseField(*type, word.bare ? "true" : word.value, place);
}

GuideTemplate Read(const TemplateLine& line, std::string_view file) {
  GuideTemplate made;
  made.name = line.name;
  for (const TemplateValue& word : line.values) {
    const Field* field = RecordOf<GuideTemplate>().Find(word.key);
    // The key must be spelled exactly as the field is. name and guideNext aren't in FIELDS, so a
    // file can't set them.
    if (!field || field->name != word.key || !Set(made, word, *field))
      throw std::runtime_error(
          fmt::format("{}:{}: '{}={}' is no value of a template", file, line.number, word.key, word.value));
  }
  return made;
}

}  // namespace

std::vector<GuideTemplate> GuideTemplates::Read(std::string_view text, std::string_view file) {
  TemplateLine root;
  if (const std::string error = ParseTemplate(text, file, root); !error.empty())
    throw std::runtime_error(error);
  // The constructor files the tutorial under the file's stem, so both names have to agree.
  if (root.name != std::filesystem::path(file).stem())
    throw std::runtime_error(fmt::format("{}: its first line is called {}", file, root.name));
  std::vector<GuideTemplate> made;
  for (const TemplateLine& line : root.children) {
    // Each line completes the one before: Harbor_1 gets guideNext Harbor_2, and the last keeps "".
    if (!made.empty()) made.back().guideNext = line.name;
    made.push_back(game::Read(line, file));
  }
  return made;
}

GuideTemplates::GuideTemplates() {
  const std::string folder = Files::Project("assets/guides");
  for (const std::string& file : Files::Names(folder)) {
    Guard(
        [&] {
          const auto steps = Read(Files::Read(folder + "/" + file).value_or(""), file);
          for (const GuideTemplate& step : steps)
            if (!templates_.emplace(step.name, step).second)
              throw std::runtime_error(fmt::format("{}: a second template is called {}", file, step.name));
          // Comes after all steps have gone in, so a tutorial's name leads only to a file without
          // duplicates.
          if (!steps.empty()) first_[std::filesystem::path(file).stem()] = steps.front().name;
        },
        [](const Failure& failure) { LogError("{}", failure); });
  }
}

const GuideTemplate* GuideTemplates::Find(std::string_view name) const {
  // A tutorial's name goes before a template's: HarborGuide gives Harbor_1, while Harbor_2 gives
  // itself.
  const auto tutorial = first_.find(name);
  return FindValue(templates_, tutorial == first_.end() ? name : tutorial->second);
}

}  // namespace game
