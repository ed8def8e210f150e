/*
 * Checks that a binder hands out objects by type and name: made anew by the constructor that fits
 * the arguments, shared for a single, or a given value. Types that nobody bound are made as well
 * and kept until UnBind. Arguments that fit no constructor, a name bound twice and requests that
 * run in a circle end in an InjectException.
 */
#include "game/base/binder/Binder.h"

using namespace game;

namespace {
struct Oven {
  virtual ~Oven() = default;
  int heat = 0;
};
struct GasOven : Oven {
  GasOven() = default;
  explicit GasOven(int heat) { this->heat = heat; }
};
struct Kitchen {
  std::shared_ptr<Oven> oven, spare;
  void Inject(Binder& binder) {
    binder.Fill(oven, "gas");
    binder.Fill(spare, "none");
  }
};
// The constructors of Hen and Egg take no arguments, so they reach the binder through this. It has
// to be set before either is requested.
Binder* current;
struct Hen {
  Hen();
};
struct Egg {
  Egg() { current->GetInstance<Hen>(); }
};
Hen::Hen() { current->GetInstance<Egg>(); }
}  // namespace

TEST(Binder, HandsOutWhatIsBound) {
  Binder binder;
  binder.Bind<Oven>().To<GasOven>().To<GasOven, int>().ToName("gas");
  auto first = binder.GetInstance<Oven>("gas", 180);
  EXPECT_EQ(first->heat, 180);
  EXPECT_NE(binder.GetInstance<Oven>("gas"), first);
  EXPECT_THROW(binder.GetInstance<Oven>("gas", std::string("hot")), InjectException);
  EXPECT_THROW(binder.Bind<Oven>().To<GasOven>().ToName("gas"), InjectException);

  binder.Bind<Oven>().To<GasOven>().ToSingle("single");
  EXPECT_EQ(binder.GetInstance<Oven>("single"), binder.GetInstance<Oven>("single"));

  auto value = std::make_shared<GasOven>();
  binder.Bind<Oven>().To(value);
  EXPECT_EQ(binder.GetInstance<Oven>(), value);

  Kitchen kitchen;
  binder.InjectObj(kitchen);
  EXPECT_TRUE(dynamic_cast<GasOven*>(kitchen.oven.get()));
  EXPECT_FALSE(kitchen.spare);
}

TEST(Binder, AnUnboundTypeIsMadeOnce) {
  Binder binder;
  auto kitchen = binder.GetInstance<Kitchen>();
  EXPECT_TRUE(kitchen);
  EXPECT_EQ(binder.GetInstance<Kitchen>(), kitchen);
  EXPECT_FALSE(binder.GetInstance<Kitchen>("other"));
  binder.UnBind<Kitchen>();
  EXPECT_NE(binder.GetInstance<Kitchen>(), kitchen);
}

TEST(Binder, EndlessRequestsFail) {
  Binder binder;
  current = &binder;
  EXPECT_THROW(binder.GetInstance<Hen>(), InjectException);
  // The failed request must leave nothing behind that blocks the next one.
  EXPECT_TRUE(binder.GetInstance<Kitchen>());
}
