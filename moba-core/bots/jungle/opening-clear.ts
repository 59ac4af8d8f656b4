/*
 * Tells from the clock, the jungler's level and the team's knowledge of its own camps whether the
 * first clear is still going on.
 */
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const UNTIL_SEC = 245;
const LAST_LEVEL = 3;
const LEAST_CAMPS = 2;

/** The first clear, which nothing but an easy kill interrupts. */
export function isInOpeningClear(world: World, { level }: Unit, team: PlayTeam): boolean {
  if (world.timeSec >= UNTIL_SEC || level > LAST_LEVEL) return false;
  const { camps } = world.map;
  let alive = 0;
  for (let i = 0; i < camps.length; i++) {
    const { id, team: side } = camps[i]!;
    if (side === team && isCampKnownAlive(world, team, id)) alive++;
  }
  // A camp that died unseen may still count here. With one known camp left, the clear is over.
  return alive >= LEAST_CAMPS;
}
