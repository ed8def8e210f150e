// Finds things by the names that the views give them: "StashDialog/grid/0/cell".
#pragma once
#include <string_view>

namespace engine {

class Object;

// A path leads from a view or a part, wherever it is, to a part below; a number is an element of a list. Of
// two things with one name, the one that lies on top is meant. Null when it isn't on the screen.
Object* FindShown(std::string_view path);
// A finger would meet it in its middle: it is within the window, and nothing lies over it.
bool IsInReach(const Object& object);

}  // namespace engine
