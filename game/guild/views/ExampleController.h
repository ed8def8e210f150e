// The social page with its own windows for clans and friends, which only developers open. Players have
// SocializePanel and CommunityHomeDialog.
#pragma once

namespace game {

// Pending: the page with its conversations, the clan's hall, members, roles, settings and search, the
// friends' lists, and the tabs, badge picker and cost button that these use.
class ExampleController {};

}  // namespace game
