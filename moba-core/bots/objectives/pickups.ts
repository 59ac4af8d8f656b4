/*
 * Gives a bot two optional steps for its turn: recovering at spirit fruit and collecting spirit
 * crystals. Each step returns true once it has given a move or attack order, and false without
 * having given one. Both scan the world's units for the best candidate, by distance for fruit and
 * by a score for crystals.
 */
import { manaRatio } from '#core/bots/awareness/unit-ratios';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { dist, distSq } from '#core/kernel/geometry';
import { SPIRIT_FRUIT_PLANT_TEMPLATE_ID } from '#core/lanes/pickups/spirit-fruit';
import type { Unit } from '#core/model/unit';
import { isSpiritCrystalUnit, SPIRIT_FRUIT_ORB_TEMPLATE_ID } from '#core/model/unit-kinds';

const FIGHTING_HEALTH = 0.55;
const HUNGRY_HEALTH = 0.72;
const HUNGRY_MANA = 0.38;
const ORB_RADIUS = 560;
const PLANT_RADIUS = 620;

/** Heals at a nearby spirit fruit. */
export function takeSpiritFruit({ context, health, canMove, focusTarget, visibleIds }: BrainTurn): boolean {
  const { world, hero, moveTo, attackUnit } = context;
  if (!canMove || (focusTarget && health >= FIGHTING_HEALTH)) return false;
  // Being low on either one is enough: at 0.9 health and 0.3 mana the bot still goes.
  if (health >= HUNGRY_HEALTH && manaRatio(hero) >= HUNGRY_MANA) return false;
  const orb = findNearestPickup(world.units, hero, SPIRIT_FRUIT_ORB_TEMPLATE_ID, ORB_RADIUS, visibleIds);
  if (orb) {
    moveTo(orb.x, orb.y);
    return true;
  }
  // A bot below 0.55 health may leave its target for an orb, but it does not switch its attack to
  // a plant.
  if (focusTarget) return false;
  const plant = findNearestPickup(
    world.units,
    hero,
    SPIRIT_FRUIT_PLANT_TEMPLATE_ID,
    PLANT_RADIUS,
    visibleIds,
  );
  if (!plant) return false;
  attackUnit(plant.id);
  return true;
}

/** Only pickups closer than the radius. */
function findNearestPickup(
  units: readonly Unit[],
  hero: Unit,
  templateId: string,
  radius: number,
  visibleIds: ReadonlySet<number>,
): Unit | undefined {
  let nearest: Unit | undefined;
  // Starting from the squared radius lets one comparison check both the range and the nearest so
  // far. On a tie, the earlier unit stays.
  let nearestSq = radius * radius;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'summon' || !unit.alive || unit.summonData?.templateId !== templateId) continue;
    const distanceSq = distSq(hero.x, hero.y, unit.x, unit.y);
    if (distanceSq >= nearestSq || !visibleIds.has(unit.id)) continue;
    nearest = unit;
    nearestSq = distanceSq;
  }
  return nearest;
}

const FIT = 0.48;
/**
 * A hero does not start walking if an enemy is near. If already on the way, it continues until one comes
 * closer.
 */
const WATCHED_SQ = 1400 * 1400;
const LEAST_TEMPO_SKILL = 0.25;
const FAR_TEMPO_SKILL = 0.55;
const CRYSTAL_RADIUS = 1650;
const FAR_CRYSTAL_RADIUS = 2400;
const CROWD_RADIUS_SQ = 720 * 720;
const RIVER_WIDTH = 1200;
const RIVER_BONUS = 350;
const ENEMY_PENALTY = 420;
const SAME_PLACE_SQ = 100 * 100;

/** The support that commands the team's minions collects essence for them; nobody else can. */
export function takeSpiritCrystal({
  seat,
  context,
  health,
  canMove,
  focusTarget,
  order,
}: BrainTurn): boolean {
  const { world, hero, role, tier, visibleEnemies, moveTo } = context;
  if (role !== 'support' || !canMove || focusTarget || health < FIT) return false;
  if (!world.minionDoctrine.canHeroCommand(hero, false)) return false;
  if (order !== 'LANING' && order !== 'PREPARE_DRAGON' && order !== 'PREPARE_BARON') return false;
  const { macroTempoSkill } = tier;
  if (macroTempoSkill < LEAST_TEMPO_SKILL) return false;
  const radius = macroTempoSkill >= FAR_TEMPO_SKILL ? FAR_CRYSTAL_RADIUS : CRYSTAL_RADIUS;
  let best: Unit | undefined;
  let leastScore = Number.POSITIVE_INFINITY;
  for (const unit of world.units) {
    if (unit.kind !== 'summon' || !unit.alive) continue;
    if (!isSpiritCrystalUnit(unit)) continue;
    const distance = dist(hero.x, hero.y, unit.x, unit.y);
    if (distance > radius) continue;
    let crowd = 0;
    for (const { x, y } of visibleEnemies) if (distSq(x, y, unit.x, unit.y) <= CROWD_RADIUS_SQ) crowd++;
    if (crowd >= 2) continue;
    // The river follows the diagonal where x + y equals the map size; the factor turns the
    // difference into perpendicular distance. A difference of 1600 gives about 1131, which is
    // inside.
    const isInRiver = Math.abs(unit.x + unit.y - world.map.size) * Math.SQRT1_2 < RIVER_WIDTH;
    // Lower is better: a river crystal 1500 away with one enemy beside it scores 1500 - 350 + 420
    // = 1570 and loses to an unguarded one 1560 away outside the river.
    const score = distance - (isInRiver ? RIVER_BONUS : 0) + ENEMY_PENALTY * crowd;
    if (score >= leastScore) continue;
    best = unit;
    leastScore = score;
  }
  if (!best) return false;
  const { lastMoveGoal } = seat;
  // The last move goal is what shows an earlier decision. While an enemy is within 1400, switching
  // to a different crystal therefore counts as a new start and is refused.
  const isOnWay = lastMoveGoal && distSq(lastMoveGoal.x, lastMoveGoal.y, best.x, best.y) <= SAME_PLACE_SQ;
  const isWatched = visibleEnemies.some(({ x, y }) => distSq(hero.x, hero.y, x, y) <= WATCHED_SQ);
  if (isWatched && !isOnWay) return false;
  moveTo(best.x, best.y);
  return true;
}
