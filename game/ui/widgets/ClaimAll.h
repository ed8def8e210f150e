// One press is enough for all rewards of a list that wait. Each comes out of its own row, if that is in view.
#pragma once
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"

namespace game {

// `button` claims a row's reward, and `pressed` is that of the row where the player did. `claim` is told each
// id, and where its reward comes from; it does nothing where none waits.
template <class Row, class Claim>
void ClaimAll(const List<Row>& rows, Part<Button> Row::*button, const std::vector<int>& ids,
              const Button& pressed, Claim claim) {
  for (const int id : ids) {
    const Row* row = rows[rows->Find(id)];
    claim(id, *(row ? (row->*button).Get() : &pressed)->object);
  }
}

}  // namespace game
