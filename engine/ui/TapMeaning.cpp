#include "engine/ui/TapMeaning.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

// The list that it is a part of, or null.
ScrollView* ListOf(const Object& part) {
  auto* list = part.GetInParent<ScrollView>();
  return dynamic_cast<ListView*>(list) || dynamic_cast<RecyclingList*>(list) ? list : nullptr;
}

const Object* RowOf(const Object& part, const Object& content) {
  const Object* row = &part;
  while (row && row->Parent() != &content) row = row->Parent();
  return row;
}

std::string WithoutNumbers(std::string words) {
  std::erase_if(words, [](char sign) { return sign >= '0' && sign <= '9'; });
  return words;
}

std::string SeenOn(const Object& row) {
  std::string seen;
  row.ForEach<Visual>([&](const Visual* part) {
    if (const auto* text = dynamic_cast<const Text*>(part))
      seen += WithoutNumbers(text->text) + '\n';
    else if (const auto* image = dynamic_cast<const Image*>(part))
      seen += image->sprite + '\n';
    else if (const auto* button = dynamic_cast<const Button*>(part))
      seen += WithoutNumbers(button->text) + button->sprite + '\n';
    return true;
  });
  return seen;
}

}  // namespace

TapMeaning TapMeaning::Of(const Object* touched) {
  const Button* button = touched ? touched->Get<Button>() : nullptr;
  if (!button) return {};
  TapMeaning meaning{std::to_string(button->about) + '\n'};
  if (ScrollView* list = ListOf(*touched)) {
    const Box& rows = list->Content();
    meaning.list = rows.Size();
    if (const Object* row = RowOf(*touched, *rows.object)) meaning.seen += SeenOn(*row);
  }
  return meaning;
}

}  // namespace engine
