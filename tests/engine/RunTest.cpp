/*
 * Checks that a run makes one instance of a type at its first Get, and that an instance may still
 * use, in its destructor, what its constructor fetched.
 */
#include "engine/core/Run.h"

using namespace engine;

namespace {
std::string* ended = nullptr;
struct Used {
  ~Used() { *ended += "used "; }
};
struct User {
  // Used is finished inside this constructor, before User is, so the reverse order ends User
  // first.
  User() { Run::Get<Used>(); }
  ~User() {
    EXPECT_TRUE(Run::Find<Used>());
    *ended += "user ";
  }
};
}  // namespace

TEST(Run, OwnsOneOfEachAndEndsInReverse) {
  std::string order;
  ended = &order;
  for (int i = 0; i < 2; ++i) {
    engine::Run run;  // qualified: a test has a member Run of its own
    EXPECT_FALSE(Run::Find<User>());
    EXPECT_EQ(&Run::Get<User>(), &Run::Get<User>());
  }
  EXPECT_EQ(order, "user used user used ");
  EXPECT_FALSE(Run::Exists());
}
