/*
 * Runs as a script from top to bottom, awaiting each step before the next: ground textures, then
 * one model for each prop, then the arenas, and the catalog once everything else is published.
 */
import { propModelFile } from '#adventure/world-scene/map/map-meta';
import { ARENAS } from './adventure/arena-designs';
import { publishArena } from './adventure/arena-map';
import { publishGroundTextures } from './adventure/ground-textures';
import { writePropGlb } from './adventure/prop-parts';
import { PROPS, SPIRIT_CAULDRON } from './adventure/props';
import { publishFile } from './adventure/rigid-models';
import { publishCatalog, publishModel } from './files/catalog-writer';

/* Makes the arenas of the stages, with their grounds and props:  npx tsx tools/art/arenas.ts */

await publishGroundTextures();
for (const [type, prop] of Object.entries(PROPS))
  publishFile(propModelFile(type), await writePropGlb(type, prop));
// Published under a fixed name, which does not pass through propModelFile.
publishModel('fountain_shrine', await writePropGlb('fountain_shrine', SPIRIT_CAULDRON));
for (const [mapId, design] of Object.entries(ARENAS)) await publishArena(mapId, design);
publishCatalog();
