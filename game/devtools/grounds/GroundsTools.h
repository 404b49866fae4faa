#pragma once

#include "world/Cell.h"

#include <string>

namespace engine {
class Object;
}

// What the panel of the scene does to the player's own grounds. A kind is the id of a template.
namespace devtools::GroundsTools {

// Removes all tiles and objects, and builds for nothing what the DatabaseComponents below `layout` describe.
void BuildSample(const engine::Object& layout);

void GrantStock(int amount); // of each tile and each object
int StockOf(const std::string& kind);

// Lays a tile from the stock on the square of this cell. Returns false when there is none or it does not fit.
bool LayTile(const std::string& kind, world::Cell cell);

// Starts the move mode with a new object at this cell. Its commit takes a unit from the stock.
void StartPlacing(const std::string& kind, world::Cell cell);

}
