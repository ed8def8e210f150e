// What parts look like before their template says more: by their class and by the words in their names. The
// table is the file views/Usual.looks.
#pragma once
#include "engine/ui/ViewTemplate.h"

namespace engine {

class Looks {
 public:
  Looks();

  // The lines that hold for a part, the weightier ones last.
  std::vector<const TemplateLine*> Find(std::string_view className, std::string_view name, bool placed) const;

 private:
  TemplateLine root_;
};

// "closeBtn" is made of "close" and "btn".
std::vector<std::string> WordsOf(std::string_view name);
// What a person would call that part: "Friend name" for "friendNameText".
std::string TitleOf(std::string_view name);

}  // namespace engine
