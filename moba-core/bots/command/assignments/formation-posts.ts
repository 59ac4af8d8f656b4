/*
 * Turns a member's role and hero into a spot on the map, either around an epic monster or within a
 * grouped team. Both calculations work alike: unit vectors built from the enemy nexus and the own
 * fountain serve as axes, and fixed distances along them give a raw point. That point is then
 * swapped for an ambush bush or clamped to walkable ground. No state is kept here between calls.
 */
import { findNearestAmbushBush } from '#core/bots/awareness/places/bushes';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { BotHeroProfile } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq, isWithin, normalize } from '#core/kernel/geometry';
import { turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

// ---------------------------------------------------------------- at an epic monster

export interface ObjectiveSlotAnchor {
  anchor: Vec2;
  /** 0 if there is none. */
  holdBushId: number;
}

/** Input for choosing a position at an epic monster. */
export interface ObjectivePostQuestion {
  role: SeatRole;
  hero: Unit;
  /** Position of the pit. */
  point: Vec2;
  /** Whether the member keeps enemies away from the pit. */
  isZoner: boolean;
  /**
   * Only the two PREPARE orders let tanks, top and mid wait in a bush.
   */
  order: MacroOrder;
  enemyTeam: PlayTeam;
  /**
   * Read for zoners only, to find the side the enemies come from.
   */
  visibleEnemies: readonly Unit[];
  /**
   * Without it, a bush is accepted with no look at its danger.
   */
  tacticalMap: TacticalMap | undefined;
}

const ZONE_DISTANCE = 780;
const MET_ZONE_DISTANCE = 760;
const APPROACH_RANGE = 3400;
const ZONE_BUSH_RANGE = 1300;
/**
 * Danger at or above this value rules a bush out, so 1.5 itself is already too much.
 */
const SAFE_DANGER = 1.5;

/** Where a member should stand near an epic monster. */
export function computeObjectiveSlotAnchor(
  world: World,
  question: ObjectivePostQuestion,
): ObjectiveSlotAnchor {
  const { role, hero, point, isZoner, enemyTeam } = question;
  const { map } = world;
  const team: PlayTeam = enemyTeam === 'blue' ? 'red' : 'blue';
  const enemyNexus = map.nexus[enemyTeam];
  const home = map.fountain[team];
  // Points from the pit to the enemy nexus, while `back` points to the own fountain. The two need
  // not be opposite, because the pit may lie off the line between the bases.
  const out = normalize(enemyNexus.x - point.x, enemyNexus.y - point.y);
  const back = normalize(home.x - point.x, home.y - point.y);
  const toCentre = { x: map.width / 2 - point.x, y: map.height / 2 - point.y };

  // Tested before the roles, so a zoner of any role goes out to meet the enemy. Its bush is taken
  // under every order.
  if (isZoner) {
    const zone = zonePoint(question, out);
    const bush = findNearestAmbushBush(world, team, zone.x, zone.y, ZONE_BUSH_RANGE);
    return bush
      ? { anchor: { x: bush.x, y: bush.y }, holdBushId: bush.bushId }
      : post(world, team, zone.x, zone.y);
  }
  // Comes before the tank test: a jungler with a tank hero still stands 110 from the pit, on the
  // home side.
  if (role === 'jungle') return post(world, team, point.x + back.x * 110, point.y + back.y * 110);
  if (role === 'top' || getBotHeroProfile(hero.heroId ?? '').archetype === 'tank') {
    // The side facing away from the middle of the map.
    const side = toCentre.x * -out.y + toCentre.y * out.x >= 0 ? -420 : 420;
    // `side` runs along (-out.y, out.x), the perpendicular of `out`. With out = (1, 0) and the map
    // centre at greater y, side is -420 and the post lies at (+460, -420) from the pit.
    const x = point.x + out.x * 460 - out.y * side;
    const y = point.y + out.y * 460 + out.x * side;
    return hiddenPost(world, team, question, x, y, 850);
  }
  if (role === 'mid') {
    const inward = normalize(toCentre.x, toCentre.y);
    const x = point.x + inward.x * 480 + back.x * 140;
    const y = point.y + inward.y * 480 + back.y * 140;
    return hiddenPost(world, team, question, x, y, 780);
  }
  // The remaining roles stay behind the pit. If the fountain lies exactly opposite the enemy
  // nexus, both terms add up to 500 units.
  return post(world, team, point.x + back.x * 380 - out.x * 120, point.y + back.y * 380 - out.y * 120);
}

/** A point between the pit and approaching enemies, or the enemy nexus if none are visible. */
function zonePoint({ point, visibleEnemies }: ObjectivePostQuestion, out: Vec2): Vec2 {
  let count = 0;
  let x = 0;
  let y = 0;
  for (const enemy of visibleEnemies) {
    // Dead or distant enemies must not pull the average away from those who can reach the pit.
    if (!enemy.alive || !isWithin(enemy, point, APPROACH_RANGE)) continue;
    count++;
    x += enemy.x;
    y += enemy.y;
  }
  // Also keeps the average below from dividing by zero.
  if (count === 0) return { x: point.x + out.x * ZONE_DISTANCE, y: point.y + out.y * ZONE_DISTANCE };
  const towards = normalize(x / count - point.x, y / count - point.y);
  return { x: point.x + towards.x * MET_ZONE_DISTANCE, y: point.y + towards.y * MET_ZONE_DISTANCE };
}

/** Moves a waiting position into a nearby bush. */
function hiddenPost(
  world: World,
  team: PlayTeam,
  { order, tacticalMap }: ObjectivePostQuestion,
  x: number,
  y: number,
  bushRange: number,
): ObjectiveSlotAnchor {
  // Under other orders the member takes the open post, even with a bush close by.
  if (order === 'PREPARE_DRAGON' || order === 'PREPARE_BARON') {
    const bush = findNearestAmbushBush(world, team, x, y, bushRange);
    if (bush && !(tacticalMap && tacticalMap.sampleDanger(bush.x, bush.y) >= SAFE_DANGER)) {
      return { anchor: { x: bush.x, y: bush.y }, holdBushId: bush.bushId };
    }
  }
  return post(world, team, x, y);
}

/**
 * Bush id 0 tells the caller that there is no bush to hold.
 */
function post(world: World, team: PlayTeam, x: number, y: number): ObjectiveSlotAnchor {
  return { anchor: world.navGrid.clampToWalkable(x, y, team), holdBushId: 0 };
}

// ---------------------------------------------------------------- in a group

export interface GroupPostQuestion {
  role: SeatRole;
  hero: Unit;
  groupAnchor: Vec2;
  enemyTeam: PlayTeam;
  /**
   * Only a turret changes the formation; other targets are ignored here.
   */
  siegeTarget: Unit | undefined;
  singleLaneMap: boolean;
}

const FLANK_BUSH_RANGE = 620;

/** Where a member stands when the team groups: tanks in front of damage dealers, assassins at the sides. */
export function computeGroupFormationAnchor(world: World, question: GroupPostQuestion): Vec2 {
  const { role, hero, groupAnchor, enemyTeam, siegeTarget, singleLaneMap } = question;
  const team: PlayTeam = enemyTeam === 'blue' ? 'red' : 'blue';
  const home = world.map.fountain[team];
  const enemyNexus = world.map.nexus[enemyTeam];
  const ahead = normalize(enemyNexus.x - home.x, enemyNexus.y - home.y);
  const profile = getBotHeroProfile(hero.heroId ?? '');
  const turret = siegeTarget?.kind === 'turret' ? siegeTarget : undefined;
  const isFlanker = flanks(role, profile);

  let { forward, lateral } = isFlanker ? FLANK : placeInRank(role, profile);
  if (isFlanker) {
    // The parity of seed plus id picks the side, so flankers with consecutive ids go to opposite
    // sides: with an even seed, id 4 gets 390 and id 5 gets -390.
    const isEven = (world.rng.seed + hero.id) % 2 === 0;
    lateral = (singleLaneMap ? 180 : 390) * (isEven ? 1 : -1);
  }
  // `forward` runs along `ahead`, `lateral` along its perpendicular. For ahead = (1, 0), a
  // marksman's -210 and -175 give (-210, -175) from the group anchor.
  const x = groupAnchor.x + ahead.x * forward - ahead.y * lateral;
  const y = groupAnchor.y + ahead.y * forward + ahead.x * lateral;
  if (isFlanker && !singleLaneMap) {
    const bush = findNearestAmbushBush(world, team, x, y, FLANK_BUSH_RANGE);
    if (bush && !(turret && isExposed(turret, hero, bush))) return { x: bush.x, y: bush.y };
  }
  const point = world.navGrid.clampToWalkable(x, y, team);
  // The way out below keeps the member's side but draws it in to 65 percent: a flanker at 390 ends
  // up 120 behind the anchor and 253.5 to the side.
  if (!turret || !isExposed(turret, hero, point)) return point;
  // An exposed position is replaced by one behind the group.
  return world.navGrid.clampToWalkable(
    groupAnchor.x - ahead.x * 120 - ahead.y * lateral * 0.65,
    groupAnchor.y - ahead.y * 120 + ahead.x * lateral * 0.65,
    team,
  );
}

/**
 * The lateral value is only a placeholder, which the caller replaces for each flanker.
 */
const FLANK = { forward: 40, lateral: 0 };

/**
 * An engaging support is ruled out first, whatever its archetype, so that it gets a place in the
 * front rank. A fighter played as bot stays with the damage dealers.
 */
function flanks(role: SeatRole, { archetype, isEngage }: BotHeroProfile): boolean {
  if (role === 'support' && isEngage) return false;
  return archetype === 'assassin' || (archetype === 'fighter' && role !== 'bot');
}

/**
 * The first match wins, so the archetype can outweigh the role: a tank played as bot stands in
 * front, and a support with a mage hero stands with the mages at -190. Tank and engaging support
 * get opposite sides, 130 and -130, and do not share a spot.
 */
function placeInRank(role: SeatRole, { archetype, isEngage }: BotHeroProfile): typeof FLANK {
  if (archetype === 'tank' || (role === 'support' && isEngage)) {
    return { forward: 90, lateral: role === 'support' ? -130 : 130 };
  }
  if (role === 'bot' || archetype === 'marksman') return { forward: -210, lateral: -175 };
  if (role === 'mid' || archetype === 'mage') return { forward: -190, lateral: 175 };
  return role === 'support' ? { forward: -150, lateral: -95 } : { forward: 0, lateral: 0 };
}

const TURRET_MARGIN = 35;

/**
 * Compares squares to spare the root. A point exactly at the reach counts as outside.
 */
function isExposed(turret: Unit, hero: Unit, point: Vec2): boolean {
  const reach = turretReachWithMargin(turret, hero.radius, TURRET_MARGIN);
  return distSq(turret.x, turret.y, point.x, point.y) < reach * reach;
}
