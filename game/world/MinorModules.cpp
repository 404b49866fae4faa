/*
 * Answers the border queries from a cache that is keyed on the spatial module's revision.
 */
#include "world/MinorModules.h"

#include "world/GameEntity.h"

namespace world {

// The cached revision starts at -1 and AnchoredModule counts up from 0, so the first call builds
// the sets.
const BorderModule::Border& BorderModule::Validated()
{
    const ISpatialModule& spatial = *Owner()->Spatial;
    if (_border.spatialRevision != spatial.StateRevision()) {
        const TileChunk chunk = TileChunk::buildFromSet(spatial.OccupiedCells());
        _border = {spatial.StateRevision(), chunk, chunk.getRimCells(), chunk.getInnerCells(),
            chunk.getSpotCells(false)};
    }
    return _border;
}

}
