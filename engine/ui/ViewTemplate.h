// The text form of a view's template: one part a line, indented below what holds it.
//
//   StashDialog size=1500x900
//     title top=0,-20 size=600x60 font=44 text="My goods"
//     cropTab top-left=40,-20 size=220x90
//       tabIcon size=60x60 sprite=Stash/Icon_Crop
//
// Two spaces a level; '#' begins a comment line. What the words mean is ViewBuilder's business.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TemplateValue {
  std::string key;
  std::string value;
  bool bare = false;  // stands without a value
};

struct TemplateLine {
  int number = 0;
  std::string name;
  std::vector<TemplateValue> values;
  std::vector<TemplateLine> children;
};

// Thrown while a template is read, and logged with the file's name.
struct TemplateError {
  int line;
  std::string cause;
};

// Empty when all is well, else "file:line: cause". Then `root` is not to be used.
std::string ParseTemplate(std::string_view text, std::string_view file, TemplateLine& root);

// The candidate that `word` was probably meant to be, or empty when none is near.
std::string_view Nearest(std::string_view word, const std::vector<std::string_view>& candidates);

}  // namespace engine
