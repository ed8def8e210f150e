#include "game/art/ModelLibrary.h"

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  game::ModelLibrary::KeepShapesBetweenRuns();
  return RUN_ALL_TESTS();
}
