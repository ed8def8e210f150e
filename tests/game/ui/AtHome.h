// A signed-in player on the home island, with a canvas of the test's own over it.
#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/ui/UIModule.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

class AtHome : public testing::Test {
 protected:
  void SetUp() override {
    test.SignUp();
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    game::GameManager::UIModule().CloseAllDialogs();
    canvas = engine::Canvas::Create("test");
    canvas->order = 100;
  }
  template <class T>
  T* Open() {
    return engine::Run::Get<engine::Views>().Open<T>(canvas->object);
  }
  static engine::Rect PlaceOf(const engine::Object* object) { return engine::Box::Of(object)->OnScreen(); }

  TestGame test;
  Album album;
  Person person{[this](double) { test.Frame(); }};
  engine::Canvas* canvas = nullptr;
};
