import '#app/page.css';
import { readyTerrainWorkers } from '#client/map/procedural/run-terrain-job';

/* Kept tiny: while the game itself is fetched and parsed, the terrain's workers wake up. */

void import('#app/show-page.tsx');
readyTerrainWorkers();
