import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { countWithin } from '#core/bots/command/team-distances';
import { isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const FIGHT_RANGE = 1400;
const FIGHT_SEC = 3;
const FIGHTERS = 2;
/** Maximum distance from which members join. */
const HELP_RANGE = 2750;
const CAMP_RANGE = 1300;
/** A fight that pauses for up to this long still counts as the same one, even if it moves. */
const PAUSE_SEC = 2.5;
const SAME_FIGHT_RANGE = 2200;

/**
 * Tracks a fight that nearby members should join: two heroes of each team who recently hurt each other, or
 * an ally attacked in its own jungle. Hopeless fights are ignored.
 */
export function watchSkirmishes(turn: CommanderTurn): void {
  const { now, situation: s, tactical } = turn;
  const { blackboard } = tactical!;
  let fighter: Unit | undefined;
  let most = 0;
  let isJungleInvade = false;
  for (const ally of s.aliveAllies) {
    if (now - Math.max(ally.lastHeroDamageTakenAt, ally.lastHeroDamageDealtAt) > FIGHT_SEC) continue;
    const enemies = countWithin(s.visibleEnemies, ally, FIGHT_RANGE);
    if (enemies === 0 || enemies > countWithin(s.aliveAllies, ally, HELP_RANGE)) continue;
    const allies = countWithin(s.aliveAllies, ally, FIGHT_RANGE);
    const isInvade = isCaughtInJungle(turn, ally, enemies);
    if (!isInvade && (enemies < FIGHTERS || allies < FIGHTERS)) continue;
    if (enemies + allies <= most) continue;
    fighter = ally;
    most = enemies + allies;
    isJungleInvade = isInvade;
  }

  const known = blackboard.activeSkirmish;
  if (!fighter) {
    if (known && now - tactical!.lastSkirmishConfirmedAt > PAUSE_SEC) blackboard.activeSkirmish = null;
    return;
  }
  tactical!.lastSkirmishConfirmedAt = now;
  const { x, y } = fighter;
  const isSame = known !== null && isWithin(fighter, known, SAME_FIGHT_RANGE);
  blackboard.activeSkirmish = { x, y, isJungleInvade, startedAt: isSame ? known.startedAt : now };
}

/** Whether it is the jungler near its own camps, or anyone attacked there by several enemies. */
function isCaughtInJungle(
  { world, team, roleByUnitId }: CommanderTurn,
  ally: Unit,
  enemies: number,
): boolean {
  if (enemies < FIGHTERS && roleByUnitId.get(ally.id) !== 'jungle') return false;
  for (const camp of world.map.camps) {
    if (camp.team === team && isWithin(ally, camp.pos, CAMP_RANGE)) return true;
  }
  return false;
}
