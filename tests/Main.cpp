#include "engine/core/Database.h"
#include "game/art/ModelLibrary.h"

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  game::ModelLibrary::KeepShapesBetweenRuns();
  // For the whole program: nobody tries to guess the passphrases of tests, so a key may be made in no time.
  engine::Database("").Execute("PRAGMA cipher_default_kdf_iter = 1");
  return RUN_ALL_TESTS();
}
