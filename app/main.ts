import '#app/page.css';
import { drawsInSoftware } from '#app/battle/picture-quality';
import { readyTerrainWorkers } from '#client/map/procedural/run-terrain-job';

/* Kept tiny: while the game itself is fetched and parsed, it wakes what takes long to wake. */

void import('#app/show-page.tsx');
readyTerrainWorkers();
// A browser's first drawing context takes far longer than the next. The workers get their turn before it.
setTimeout(drawsInSoftware);
