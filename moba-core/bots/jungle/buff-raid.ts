/*
 * Sends a bot to the camp named in the team's raid note and makes it fight there. The note lies on
 * the blackboard, and this code clears it once the camp is known dead or is found empty, which
 * ends the raid for later callers too. A result of false means that no order was given, so the
 * caller can do something else.
 */
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { findNearestCampMonster } from '#core/bots/jungle/camp-queries';
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import { chaseScuttleCrab, findVisibleCrab } from '#core/bots/jungle/river-crab';
import { smiteIfDue } from '#core/bots/jungle/smite';
import { tryCombo } from '#core/bots/skills/combo';
import { alwaysHappens, type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { dist } from '#core/kernel/geometry';

const CRAB = { arrival: 2100, monsterRadius: 1850 };
const BUFF = { arrival: 640, monsterRadius: 720 };
const AT_CAMP = 240;

/** Takes part in the team's attack on an enemy buff or river crab. */
export function runBuffRaid(context: BotActionContext): boolean {
  const { world, hero, team, tactical, moveTo, attackUnit } = context;
  const { blackboard } = tactical;
  const raid = liveNote(blackboard.buffRaid, world.timeSec);
  if (!raid) return false;
  const { campId } = raid;
  if (!isCampKnownAlive(world, team, campId)) {
    blackboard.buffRaid = null;
    return false;
  }
  if (smiteIfDue(context)) return true;

  const visibleIds = world.vision.getTeamVisibleSet(team);
  const isCrab = campId.includes('crab');
  const { arrival, monsterRadius } = isCrab ? CRAB : BUFF;
  // A crab wanders, so a sighting replaces the noted position; for a buff the left side is false
  // and raid.pos is used.
  const { x, y } = (isCrab && findVisibleCrab(world, hero, campId)) || raid.pos;
  const distance = dist(hero.x, hero.y, x, y);
  if (distance <= arrival) {
    const monster = findNearestCampMonster(world, x, y, monsterRadius, false, visibleIds, campId);
    if (monster?.monsterData?.monsterType === 'crab') {
      chaseScuttleCrab(context, monster);
      return true;
    }
    if (monster) {
      tryCombo(combatContextOf(context, monster, alwaysHappens));
      attackUnit(monster.id);
      return true;
    }
    // Only a buff raid can end here: within 240 of the camp, with no wall between and still no
    // monster in sight, it counts as gone. A crab may simply have moved on.
    if (!isCrab && distance <= AT_CAMP && hasClearWay(context, x, y)) {
      blackboard.buffRaid = null;
      return false;
    }
  }
  moveTo(x, y, true);
  return true;
}

/** If a wall is in between, the camp may only appear to be empty. */
function hasClearWay({ world, hero, team }: BotActionContext, x: number, y: number): boolean {
  return !world.navGrid.raycastWall(hero.x, hero.y, x, y, team, 'none', hero.terrainRadius).hit;
}
