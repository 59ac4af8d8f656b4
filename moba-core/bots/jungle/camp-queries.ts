/*
 * Finds jungle monsters and camps by distance, visibility and who is fighting them. Several
 * searches let the spatial hash fill one scratch array shared through world.ai and then read its
 * first entries, so each query overwrites the results of the one before. Do not start another such
 * search, directly or through a helper, while looping over that array.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import { hasSmite } from '#core/content/items/shop';
import { dist, distSq } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Queries about camps and monsters. Sets of ids contain units visible to the team. */

/** A camp that a laner may take without disturbing its jungler. */
export interface CarrySideCamp extends Vec2 {
  campId: string;
}

const CARRY_RADIUS = 1350;
const JUNGLER_RADIUS = 2600;

/**
 * Buff camps are left out, and so are camps near the jungler or being cleared by a player. Returns
 * undefined if nothing suitable lies within 1350.
 */
export function findSafeCarrySideCamp(
  world: BotWorld,
  team: PlayTeam,
  hero: Unit,
  allies: readonly Unit[],
): CarrySideCamp | undefined {
  const { roleByUnitId } = world.ai;
  // Either the role or Smite marks the jungler. If no ally matches, the distance rule of 2600 is
  // skipped.
  const jungler = allies.find(
    (ally) => ally !== hero && (roleByUnitId.get(ally.id) === 'jungle' || hasSmite(ally)),
  );
  let nearest: CarrySideCamp | undefined;
  let nearestSq = CARRY_RADIUS * CARRY_RADIUS;
  for (const { id, team: side, campType, pos } of world.map.camps) {
    if (side !== team || campType === 'red' || campType === 'blue') continue;
    const distanceSq = distSq(hero.x, hero.y, pos.x, pos.y);
    // nearestSq starts at the maximum range and shrinks with each find, so one comparison covers
    // both limits.
    if (distanceSq > nearestSq || !isCampKnownAlive(world, team, id)) continue;
    if (jungler && distSq(jungler.x, jungler.y, pos.x, pos.y) <= JUNGLER_RADIUS * JUNGLER_RADIUS) continue;
    // Comes last because it searches around the team's human players; camps that failed a cheaper
    // test never get here.
    if (isPlayersCamp(world, team, id)) continue;
    nearest = { campId: id, x: pos.x, y: pos.y };
    nearestSq = distanceSq;
  }
  return nearest;
}

const FOUGHT_HEALTH = 0.96;
const FOUGHT_SEC = 6.5;

/** The nearest river crab that the hero is fighting. */
export function findEngagedVisibleCrab(
  world: BotWorld,
  hero: Unit,
  visibleIds: ReadonlySet<number>,
  radius: number,
): Unit | undefined {
  const around = world.ai.spatialScratch;
  const count = world.spatialHash.queryRadius(hero.x, hero.y, radius, around);
  let nearest: Unit | undefined;
  let nearestSq = radius * radius;
  for (let i = 0; i < count; i++) {
    const crab = around[i]!;
    if (crab.monsterData?.monsterType !== 'crab' || !crab.alive || !visibleIds.has(crab.id)) continue;
    const distanceSq = distSq(hero.x, hero.y, crab.x, crab.y);
    if (distanceSq >= nearestSq) continue;
    // The last test does not ask who did the damage, so a crab that another hero is hitting also
    // counts.
    const isEngaged =
      crab.monsterData.lastAttackerId === hero.id ||
      hero.autoAttack.targetId === crab.id ||
      isCrabFought(world, crab);
    if (!isEngaged) continue;
    nearest = crab;
    nearestSq = distanceSq;
  }
  return nearest;
}

/**
 * With 1000 maximum health, a crab at 950 that was damaged 3 s ago counts; at 970 it does not, nor
 * once 6.5 s have passed without damage.
 */
function isCrabFought({ timeSec }: World, { hp, stats, monsterData }: Unit): boolean {
  return hp < FOUGHT_HEALTH * stats.maxHp && timeSec - monsterData!.lastDamagedByHeroAt < FOUGHT_SEC;
}

const CRAB_RADIUS = 1250;

/** Whether a camp near a point is being fought. */
export function hasDamagedCampMonsterNear(
  world: BotWorld,
  x: number,
  y: number,
  radius: number,
  healthFraction: number,
  visibleIds: ReadonlySet<number>,
): boolean {
  const around = world.ai.spatialScratch;
  // Queries the larger radius so that crabs are not missed, then checks each monster against its
  // own reach. With a radius of 700, a crab at 900 can count but another monster at 900 cannot.
  const count = world.spatialHash.queryRadius(x, y, Math.max(radius, CRAB_RADIUS), around);
  for (let i = 0; i < count; i++) {
    const monster = around[i]!;
    const data = monster.monsterData;
    if (!data || !monster.alive || data.isEpic || data.resetting || !visibleIds.has(monster.id)) continue;
    const isCrab = data.monsterType === 'crab';
    const reach = isCrab ? CRAB_RADIUS : radius;
    if (distSq(monster.x, monster.y, x, y) > reach * reach) continue;
    if (isCrab ? isCrabFought(world, monster) : monster.hp < healthFraction * monster.stats.maxHp) {
      return true;
    }
  }
  return false;
}

/**
 * Unlike findNearestCampMonster, this can return a monster that is resetting. Without visibleIds
 * it also includes ones the team cannot see.
 */
export function findNearestMonster(
  world: BotWorld,
  x: number,
  y: number,
  radius: number,
  epicOnly = false,
  visibleIds?: ReadonlySet<number>,
): Unit | undefined {
  const around = world.ai.spatialScratch;
  const count = world.spatialHash.queryRadius(x, y, radius, around);
  let nearest: Unit | undefined;
  let nearestSq = radius * radius;
  for (let i = 0; i < count; i++) {
    const monster = around[i]!;
    if (!monster.monsterData || !monster.alive || (epicOnly && !monster.monsterData.isEpic)) continue;
    const distanceSq = distSq(monster.x, monster.y, x, y);
    if (distanceSq >= nearestSq || (visibleIds && !visibleIds.has(monster.id))) continue;
    nearest = monster;
    nearestSq = distanceSq;
  }
  return nearest;
}

/**
 * Makes small monsters look closer: one at 600 scores 150 and beats a large one at 200.
 */
const SMALL_BONUS = 450;

/**
 * The nearest monster within the radius; can be limited to one camp or to certain ids, and small ones can
 * be preferred.
 */
export function findNearestCampMonster(
  { units }: World,
  x: number,
  y: number,
  radius: number,
  preferSmall = false,
  visibleSet?: ReadonlySet<number>,
  campId?: string,
): Unit | undefined {
  let nearest: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const unit of units) {
    const data = unit.monsterData;
    if (!data || !unit.alive || data.resetting) continue;
    if (campId !== undefined && data.campId !== campId) continue;
    if (visibleSet && !visibleSet.has(unit.id)) continue;
    const distance = dist(unit.x, unit.y, x, y);
    // The radius applies to the true distance, so the bonus cannot bring in a small monster from
    // outside.
    if (distance >= radius) continue;
    const score = preferSmall && !data.isLarge && !data.isEpic ? distance - SMALL_BONUS : distance;
    if (score >= least) continue;
    nearest = unit;
    least = score;
  }
  return nearest;
}

const FIGHT_RADIUS = 750;

/** The nearest camp monster fighting the hero, even while the hero moves between attacks. */
export function findFoughtMonster({ spatialHash, ai }: BotWorld, hero: Unit): Unit | undefined {
  const around = ai.spatialScratch;
  const count = spatialHash.queryRadius(hero.x, hero.y, FIGHT_RADIUS, around);
  let nearest: Unit | undefined;
  let leastSq = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    const monster = around[i]!;
    const data = monster.monsterData;
    // The monster must be targeting this hero; hitting it while it targets someone else is not
    // enough.
    if (!data || !monster.alive || data.isEpic || data.resetting || data.aggroTargetId !== hero.id) continue;
    const distanceSq = distSq(hero.x, hero.y, monster.x, monster.y);
    if (distanceSq >= leastSq) continue;
    nearest = monster;
    leastSq = distanceSq;
  }
  return nearest;
}

/** Whether a player of the team is clearing the camp. Bots leave it to them, with its gold and experience. */
export function isPlayersCamp(world: BotWorld, team: PlayTeam, campId: string): boolean {
  for (const id of world.ai.getHumanAllyUnitIds(team)) {
    const player = world.getUnit(id);
    // Just the nearest monster targeting the player is considered, so a player claims at most one
    // camp at a time. Dead players and missing units are skipped.
    if (player?.alive && findFoughtMonster(world, player)?.monsterData?.campId === campId) return true;
  }
  return false;
}
