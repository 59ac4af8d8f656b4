/*
 * Lets a bot take camps from the enemy jungle when the enemy jungler is in no position to answer.
 * After checks of skill, time, health and nearby camps, it looks for an open side of the map,
 * picks the best camp there, requests a ward near it, then walks in and fights. Side and camp are
 * chosen afresh on each call; what lasts is the ward request on the blackboard. False means that
 * no order was given.
 */
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import { laneSideOfPoint } from '#core/bots/awareness/places/map-queries';
import { hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { findNearestCampMonster, isPlayersCamp } from '#core/bots/jungle/camp-queries';
import { hasVisibleCampNear, isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import { tryCombo } from '#core/bots/skills/combo';
import { alwaysHappens, type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { hasSmite } from '#core/content/items/shop';
import { dist } from '#core/kernel/geometry';
import type { CampType, MapCampSite } from '#core/model/map-layout';

const LEAST_SKILL = 0.28;
const FROM_SEC = 165;
const LEAST_HEALTH = 0.54;
const OWN_CAMP_RADIUS = 950;
const STRIKE_RANGE = 560;
const MONSTER_RADIUS = 640;

/** Attacks an enemy camp while the enemy jungler is dead or on the other side of the map. */
export function counterJungle(context: BotActionContext): boolean {
  const { world, hero, team, tier, moveTo, attackUnit } = context;
  if (tier.gankSkill < LEAST_SKILL || world.timeSec < FROM_SEC || healthRatio(hero) <= LEAST_HEALTH)
    return false;
  if (hasVisibleCampNear(world, team, hero.x, hero.y, OWN_CAMP_RADIUS)) return false;
  const side = findOpenSide(context);
  const camp = side && pickCamp(context, side);
  if (!camp) return false;
  askForDeepWard(context, camp);
  const { id, pos } = camp;
  if (dist(hero.x, hero.y, pos.x, pos.y) <= STRIKE_RANGE) {
    const visibleIds = world.vision.getTeamVisibleSet(team);
    const monster = findNearestCampMonster(world, pos.x, pos.y, MONSTER_RADIUS, false, visibleIds, id);
    if (monster) {
      tryCombo(combatContextOf(context, monster, alwaysHappens));
      attackUnit(monster.id);
      return true;
    }
  }
  // Also reached when the hero is in range but sees no monster of this camp: it then walks on to
  // the centre.
  moveTo(pos.x, pos.y);
  return true;
}

type InvadeSide = 'top' | 'bot' | 'any';

const FRESH_SEC = 18;
const LEAST_PUSH = -0.15;
const BOLD_SKILL = 0.65;

/** The side of the map without the enemy jungler, if the hero is there. */
function findOpenSide({ world, hero, team, tier, tactical }: BotActionContext): InvadeSide | undefined {
  const jungler = world.heroes.find((enemy) => enemy.team !== team && hasSmite(enemy));
  // A dead jungler opens the whole map, and the sighting, hero side and lane checks are skipped.
  if (jungler && !jungler.alive) return 'any';
  const sighting = tactical.blackboard.enemyJunglerSighting;
  // A sighting in mid rules out neither side, and after 18 s the jungler may have crossed over.
  if (!sighting || sighting.side === 'mid' || world.timeSec - sighting.seenAt > FRESH_SEC) return undefined;
  // Seen top at 300 s, the jungler leaves bot open until 318 s, provided the hero is on that side
  // or in mid.
  const side = sighting.side === 'top' ? 'bot' : 'top';
  const heroSide = laneSideOfPoint(hero.x, hero.y, 0);
  if (heroSide !== side && heroSide !== 'mid') return undefined;
  // The lane on the open side must not be pushed back below -0.15, unless gankSkill is at least
  // 0.65.
  const isLanePushed = tactical.getWave(side).pushDepth >= LEAST_PUSH;
  return isLanePushed || tier.gankSkill >= BOLD_SKILL ? side : undefined;
}

const RANGE = 3150;
const MOST_DANGER = 1.3;
/** How much farther a jungler walks for this type of camp. */
const WORTH: Readonly<Record<CampType, number>> = {
  red: 1250,
  blue: 1250,
  bird: 520,
  gromp: 520,
  wolf: 150,
  golem: 150,
};

function pickCamp(
  { world, hero, team, tactical }: BotActionContext,
  side: InvadeSide,
): MapCampSite | undefined {
  let best: MapCampSite | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const camp of world.map.camps) {
    const { x, y } = camp.pos;
    if (camp.team === team || (side !== 'any' && laneSideOfPoint(x, y, 0) !== side)) continue;
    const distance = dist(hero.x, hero.y, x, y);
    // A red camp at 2000 scores 750 and beats a wolf camp at 1000, which scores 850. The range
    // limit of 3150 still uses the true distance.
    const score = distance - WORTH[camp.campType];
    if (distance > RANGE || score >= least || !isCampKnownAlive(world, team, camp.id)) continue;
    if (tactical.sampleDanger(x, y) >= MOST_DANGER || isPlayersCamp(world, team, camp.id)) continue;
    best = camp;
    least = score;
  }
  return best;
}

const WARD_SKILL = 0.55;
const BUSH_RADIUS = 1100;

/** Requests a ward on the enemy's way back to its jungle. */
function askForDeepWard({ world, team, tier, tactical }: BotActionContext, { pos }: MapCampSite): void {
  if (tier.visionControlSkill < WARD_SKILL) return;
  const bush = findNearestAmbushBush(world, team, pos.x, pos.y, BUSH_RADIUS);
  if (!bush) return;
  const { x, y, bushId } = bush;
  const { wardRequests } = tactical.blackboard;
  // The request is made again on each call that picks a camp, so without this test the list would
  // fill with copies for the same bush.
  if (wardRequests.some((request) => request.bushId === bushId)) return;
  if (hasOwnWardNear(world.units, team, x, y, bushId)) return;
  wardRequests.push({ x, y, bushId, priority: 4, reason: 'vertical_invade_deep_ward' });
}
