import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { travelTheWorld } from './world-journey/journey';
import { Traveller } from './world-journey/traveller';

/*
 * Plays the whole open world without a screen, and reports the results and the cost of a step:
 *
 *   npx tsx tools/world-journey.ts [hero ...]
 */

const heroIds = process.argv.length > 2 ? process.argv.slice(2) : ['pk_jianxian'];

for (const heroId of heroIds) {
  const traveller = new Traveller(new WorldPlayerState({ heroId, now: () => 0 }));
  console.table(travelTheWorld(traveller));
  const times = traveller.stepMs.toSorted((a, b) => a - b);
  const at = (share: number) => times[Math.floor(share * (times.length - 1))]!.toFixed(3);
  console.log(
    `${heroId}: ${times.length} steps; median ${at(0.5)} ms, 99 % ${at(0.99)} ms, worst ${at(1)} ms`,
  );
}
