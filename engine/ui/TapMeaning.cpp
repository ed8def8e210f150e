/*
 * Describes what a tap on a button means as text that can be compared and, in a list, notes where
 * the active rows stand on the screen. Of takes this snapshot, and HasMoved later holds the
 * button's present row against it. Both describe a row by SeenOn, so their texts can be compared
 * directly.
 */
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

// Climbs to the direct child of the content that holds the part; null if the part isn't below the
// content.
const Object* RowOf(const Object& part, const Object& content) {
  const Object* row = &part;
  while (row && row->Parent() != &content) row = row->Parent();
  return row;
}

std::string WithoutNumbers(std::string words) {
  std::erase_if(words, [](char sign) { return sign >= '0' && sign <= '9'; });
  return words;
}

// "Buy 5" and "Buy 6" both give "Buy ", but a button's topic keeps its digits. The line breaks
// keep the texts of neighbouring parts from running together.
std::string SeenOn(const Object& row) {
  std::string seen;
  row.ForEach<Visual>([&](const Visual* part) {
    if (const auto* text = dynamic_cast<const Text*>(part))
      seen += WithoutNumbers(text->text) + '\n';
    else if (const auto* image = dynamic_cast<const Image*>(part))
      seen += image->sprite + '\n';
    else if (const auto* button = dynamic_cast<const Button*>(part))
      seen += WithoutNumbers(button->text) + button->sprite + std::to_string(button->about) + '\n';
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
    meaning.list = list->object;
    meaning.length = rows.Size();
    if (const Object* row = RowOf(*touched, *rows.object)) meaning.seen += SeenOn(*row);
    for (const Object* row : rows.object->Children())
      if (row->ActiveSelf()) meaning.rows.push_back({Box::Of(row)->OnScreen(), SeenOn(*row)});
  }
  return meaning;
}

bool TapMeaning::HasMoved(const Object* button) const {
  ScrollView* now = button && button->Get<Button>() ? ListOf(*button) : nullptr;
  const Object* row = now && list.Get() == now->object ? RowOf(*button, *now->Content().object) : nullptr;
  if (!row) return false;
  const std::string shown = SeenOn(*row);
  const Vec2 middle = Box::Of(row)->OnScreen().Center();
  const auto isSame = [&](const Row& before) { return before.seen == shown; };
  // A row that wasn't in the snapshot is new, not moved. If it stood at 100 to 200 and its middle
  // is now at 50, it has moved; at 120 it hasn't. A twin that stood at the new place also makes
  // this false.
  return std::ranges::any_of(rows, isSame) && std::ranges::none_of(rows, [&](const Row& before) {
           return isSame(before) && before.place.Contains(middle);
         });
}

}  // namespace engine
