#include "engine/core/Run.h"

using namespace engine;

namespace {
std::string* ended = nullptr;
struct Base {
  ~Base() { *ended += "base "; }
};
struct User {
  User() { Run::Get<Base>(); }
  ~User() {
    EXPECT_TRUE(Run::Find<Base>());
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
  EXPECT_EQ(order, "user base user base ");
  EXPECT_FALSE(Run::Exists());
}
