/*
 * Chooses where a support in its lane phase stands or walks: beside its lane partner, in a nearby
 * bush, at a post near the middle, or along with the jungler. Each step takes the turn and returns
 * true if it has used it. The steps are tied together by the turn, which carries the place beside
 * the ally from standBesideCarry to stayBesideCarry, and by the bot's memory, where a running
 * errand keeps standBesideCarry from calling the support back.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { getObjectivePitCenter } from '#core/bots/awareness/places/map-queries';
import { hover } from '#core/bots/movement/idle-loops';
import { type BrainTurn, isWindingUp } from '#core/bots/turn/brain-turn';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { moveWithAntiFacecheck } from '#core/bots/vision/facecheck';
import { hasSmite } from '#core/content/items/shop';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { sin } from '#core/kernel/deterministic-math';
import { dist, distSq, normalize, pointTowards } from '#core/kernel/geometry';
import { enemyTeam, type Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';

/** Where a support is most useful. */

function isFreeSupport({ context, order, focusTarget }: BrainTurn): boolean {
  return context.role === 'support' && order === 'LANING' && !focusTarget;
}

// ---------------------------------------------------------------- next to the ally it supports

const DUO_FROM_SEC = 96;
const TRIM_SEC = 1.5;
const IN_PLACE = 180;
const BUSH_VISION_SKILL = 0.35;

/**
 * Walks to the place and returns true, or, once within 180 of it, stores the place in the turn and
 * returns false. Other actions thus stay possible, and stayBesideCarry can use the place if
 * nothing better turns up, so it has to run later in the same turn.
 */
export function standBesideCarry(turn: BrainTurn): boolean {
  const { seat, context, now, order, canMove } = turn;
  const { world, hero, team, role, tier, moveTo } = context;
  if (role !== 'support' || order !== 'LANING' || seat.currentIntent === 'FIGHT_ENGAGE') return false;
  if (!canMove || isWindingUp(turn) || now < DUO_FROM_SEC) return false;
  if (now < botMemory(hero)._supErrandUntil) return false;
  const carry = findLanePartner(turn);
  // supportCarry notes the time of its attacks on minions. For 1.5 seconds after one, no walk is
  // ordered here, since that would pull the support off its target.
  if (!carry || now - botMemory(hero)._lastWaveTrimAt < TRIM_SEC) return false;
  const beside = pickPlaceBeside(turn, carry);
  const bush = tier.visionControlSkill >= BUSH_VISION_SKILL ? findDuoBush(turn, carry, beside) : undefined;
  const { x, y } = bush?.center ?? world.navGrid.clampToWalkable(beside.x, beside.y, team);
  // findDuoBush has already rejected such bushes, so this matters for the walkable place used
  // without a bush.
  if (isPointUnderUnsafeEnemyTurret(world, team, x, y, hero.radius)) return false;
  if (dist(hero.x, hero.y, x, y) <= IN_PLACE) {
    turn.placeBesideCarry = { x, y };
    return false;
  }
  moveTo(x, y);
  return true;
}

const AT_PLACE = 120;

/** Without a better task, the support stays next to its ally and follows the slightly moving position. */
export function stayBesideCarry(turn: BrainTurn): boolean {
  const { context, placeBesideCarry: place } = turn;
  if (!place) return false;
  const { hero, moveTo } = context;
  // The limit is smaller than IN_PLACE: at a distance of 150, standBesideCarry is content, but the
  // hero still walks closer here. Below 120 it hovers.
  if (dist(hero.x, hero.y, place.x, place.y) > AT_PLACE) moveTo(place.x, place.y, true);
  else hover(turn, place);
  return true;
}

const CARRY_RADIUS = 1450;

function findLanePartner({ context }: BrainTurn): Unit | undefined {
  const { world, hero, lane, allies, tactical } = context;
  const { roleByUnitId } = world.ai;
  let nearest: Unit | undefined;
  let nearestSq = CARRY_RADIUS * CARRY_RADIUS;
  for (const ally of allies) {
    const distanceSq = distSq(hero.x, hero.y, ally.x, ally.y);
    if (ally === hero || !ally.alive || distanceSq >= nearestSq) continue;
    const role = roleByUnitId.get(ally.id);
    // Two supports of a lane, whatever their heroes, would only wait for each other.
    if (role === 'jungle' || role === 'support' || hasSmite(ally)) continue;
    // The hero's archetype rules out an ally even if its assigned role is another one, such as
    // 'bot'.
    if (getBotHeroProfile(ally.heroId ?? '').archetype === 'support') continue;
    // An ally with the role 'bot' is accepted wherever it stands within the radius; others must be
    // in the support's lane.
    if (role !== 'bot' && tactical.classifyLane(world, ally.x, ally.y) !== lane) continue;
    nearest = ally;
    nearestSq = distanceSq;
  }
  return nearest;
}

const THREAT_RADIUS = 1350;
const SIGHTING_SEC = 18;
/** Distance ahead of the ally, with and without an enemy nearby, and to the side. */
const MELEE_PLACE = { contact: 95, calm: 155, aside: 255 };
const RANGED_PLACE = { contact: 15, calm: 75, aside: 220 };

/**
 * A position slightly ahead of the ally, on the side from which help or danger comes, with small movements.
 */
function pickPlaceBeside({ context, now, focusTarget }: BrainTurn, carry: Unit): Vec2 {
  const { world, hero, team, tactical } = context;
  // A focused enemy gives the direction only if it is within 1350 of the ally; otherwise the place
  // lies towards the enemy nexus.
  const isMet = focusTarget && dist(focusTarget.x, focusTarget.y, carry.x, carry.y) <= THREAT_RADIUS;
  const threat = isMet ? focusTarget : world.map.nexus[enemyTeam(team)];
  const ahead = normalize(threat.x - carry.x, threat.y - carry.y);
  const isMelee = hero.stats.rangeType === 'melee';
  const sighting = tactical.blackboard.enemyJunglerSighting;
  const isJunglerOnTop = sighting?.side === 'top' && now - sighting.seenAt <= SIGHTING_SEC;
  // The sign makes up for the teams facing opposite ways. Blue facing (1, 0) is shifted by (0,
  // lateral); red facing (-1, 0) is shifted by (0, -lateral) with a negative lateral, so both end
  // up on the side of positive y.
  let side = team === 'blue' ? 1 : -1;
  if (!isMelee && isJunglerOnTop) side = -side;

  const place = isMelee ? MELEE_PLACE : RANGED_PLACE;
  // Swings between -45 and 45 about every 9.7 seconds, shifted by the hero's id so that heroes do
  // not move in step. A calm melee support thus stands 137 to 173 ahead and 210 to 300 to the
  // side.
  const sway = 45 * sin(now * 0.65 + hero.id * 1.3);
  const forward = (focusTarget ? place.contact : place.calm) + 0.4 * sway;
  const lateral = side * (place.aside + sway);
  return {
    x: carry.x + ahead.x * forward - ahead.y * lateral,
    y: carry.y + ahead.y * forward + ahead.x * lateral,
  };
}

const MELEE_PULL = 520;
const RANGED_PULL = 420;
const CARRY_BUSH_SQ = 660 * 660;
const MOST_DANGER = 1.25;

/** The nearest bush in which the support is hidden but still close enough to its ally. */
function findDuoBush({ context }: BrainTurn, carry: Unit, place: Vec2): MapBush | undefined {
  const { world, hero, team, tactical } = context;
  const pull = hero.stats.rangeType === 'melee' ? MELEE_PULL : RANGED_PULL;
  let nearest: MapBush | undefined;
  let nearestSq = pull * pull;
  for (const bush of world.map.bushes) {
    const { x, y } = bush.center;
    const distanceSq = distSq(place.x, place.y, x, y);
    // The bush must be near both the intended place and the ally, because the place itself already
    // lies off to one side.
    if (distanceSq >= nearestSq || distSq(carry.x, carry.y, x, y) > CARRY_BUSH_SQ) continue;
    if (isPointUnderUnsafeEnemyTurret(world, team, x, y, hero.radius)) continue;
    // The search through all units for wards comes last, so it runs just for bushes that passed
    // the cheaper tests.
    if (tactical.sampleDanger(x, y) >= MOST_DANGER || isWatched(context, bush)) continue;
    nearest = bush;
    nearestSq = distanceSq;
  }
  return nearest;
}

const WARD_REACH_SQ = 240 * 240;

/**
 * A bush counts as watched by an enemy ward inside it or within 240 of its centre, provided that
 * the support's team can see the ward. The bot does not react to wards it could not know about.
 */
function isWatched({ world, team }: BrainTurn['context'], { bushId, center }: MapBush): boolean {
  return world.units.some(
    (ward) =>
      ward.kind === 'ward' &&
      ward.alive &&
      ward.team !== team &&
      (ward.bushId === bushId || distSq(ward.x, ward.y, center.x, center.y) <= WARD_REACH_SQ) &&
      world.isUnitVisibleToTeam(team, ward),
  );
}

// ---------------------------------------------------------------- away from the lane

const ERRAND_SEC = 1;

/** While the support has a reason to walk elsewhere, it is not called back to its ally. */
export function noteShortTrip({ context, now }: BrainTurn): void {
  // Lasts one second, so a longer trip must renew it on its turns.
  botMemory(context.hero)._supErrandUntil = now + ERRAND_SEC;
}

const MID_RADIUS_SQ = 1050 * 1050;
const TRIM_TEMPO_SKILL = 0.55;
const POST_BACK = 550;
const POST_ASIDE = 520;
const AT_POST = 520;

/**
 * Runs until the time in _supMidRoamUntil. Reaching the post clears that time and ends the roam,
 * whereas a threatened tower in the 'bot' lane merely interrupts it, leaving the time as it was.
 */
export function roamToMid(turn: BrainTurn): boolean {
  const { context, now } = turn;
  const { world, hero, team, tactical, attackUnit } = context;
  const memory = botMemory(hero);
  if (!isFreeSupport(turn) || now >= memory._supMidRoamUntil) return false;
  if (tactical.getWave('bot').unattendedTowerThreat) return false;
  const centre = { x: world.map.width / 2, y: world.map.height / 2 };
  const minion = findMinionToTrim(turn, centre);
  if (minion) {
    attackUnit(minion.id);
    return true;
  }
  const back = pointTowards(centre, world.map.fountain[team], POST_BACK);
  const aside = tactical.blackboard.strongSide === 'top' ? POST_ASIDE : -POST_ASIDE;
  // The sideways shift is diagonal: 520 on both axes, with opposite signs, is about 735 in all.
  // Clamping follows because the shifted point may not be walkable.
  const post = world.navGrid.clampToWalkable(back.x - aside, back.y + aside, team);
  if (dist(hero.x, hero.y, post.x, post.y) <= AT_POST) {
    memory._supMidRoamUntil = 0;
    return false;
  }
  moveWithAntiFacecheck(context, post.x, post.y, false);
  return true;
}

/** Helps the mid laner by attacking healthy minions, but leaves the last hits to it. */
function findMinionToTrim({ context, visibleIds }: BrainTurn, centre: Vec2): Unit | undefined {
  const { world, hero, team, tier, allies, tactical } = context;
  if (tier.macroTempoSkill < TRIM_TEMPO_SKILL || tactical.getWave('mid').enemyMinions < 2) return undefined;
  if (distSq(hero.x, hero.y, centre.x, centre.y) > MID_RADIUS_SQ) return undefined;
  // Without another living ally near the centre, nobody would be there to take the last hits.
  const hasCompany = allies.some(
    (ally) => ally !== hero && ally.alive && distSq(ally.x, ally.y, centre.x, centre.y) <= MID_RADIUS_SQ,
  );
  if (!hasCompany) return undefined;
  // A hero with a range of 125 still looks 580 far, while one with 550 looks 710 far.
  const reach = Math.max(580, hero.stats.range + 160);
  // Takes the first match in unit order, not the nearest. Health must exceed two hits' worth of
  // attack damage: with 60, a minion needs more than 120.
  return world.units.find(
    (minion) =>
      minion.kind === 'minion' &&
      minion.alive &&
      minion.team !== team &&
      minion.hp > 2 * hero.stats.ad &&
      distSq(hero.x, hero.y, minion.x, minion.y) <= reach * reach &&
      visibleIds.has(minion.id),
  );
}

const FOLLOW_FROM_SEC = 240;
const FOLLOW_TEMPO_SKILL = 0.6;
const FOLLOW_HEALTH = 0.6;
const PUSHED = 0.14;
const MID_ACTION_SQ = 2600 * 2600;
const DRAGON_ACTION_SQ = 2200 * 2200;
const FOLLOW_FROM = 520;
const FOLLOW_TO = 3200;

/** Accompanies the jungler in the middle of the map and at the dragon. */
export function followJungler(turn: BrainTurn): boolean {
  const { context, now, health } = turn;
  const { world, hero, tier, allies, tactical } = context;
  if (!isFreeSupport(turn) || now < FOLLOW_FROM_SEC || health < FOLLOW_HEALTH) return false;
  if (tier.macroTempoSkill < FOLLOW_TEMPO_SKILL) return false;
  const { unattendedTowerThreat, pushDepth, enemyMinions } = tactical.getWave('bot');
  // With a push depth of 0.1, two enemy minions keep the support in its lane, but one does not.
  if (unattendedTowerThreat || (pushDepth < PUSHED && enemyMinions > 1)) return false;
  const jungler = allies.find(
    (ally) =>
      ally !== hero && ally.alive && (world.ai.roleByUnitId.get(ally.id) === 'jungle' || hasSmite(ally)),
  );
  if (!jungler) return false;
  const { x, y } = jungler;
  const pit = getObjectivePitCenter(world, 'dragon');
  const isWhereItMatters =
    distSq(x, y, world.map.width / 2, world.map.height / 2) <= MID_ACTION_SQ ||
    (pit !== undefined && distSq(x, y, pit.x, pit.y) <= DRAGON_ACTION_SQ);
  const distance = dist(hero.x, hero.y, x, y);
  const hasCome = distance <= FOLLOW_FROM;
  if (!isWhereItMatters || distance > FOLLOW_TO) return false;
  // Nearness alone does not start an escort; it continues one. A support that sets out from 600
  // away notes an errand on each turn, so it may go on hovering once it is within 520. If the
  // errand has run out by then, the step gives up the turn.
  if (hasCome && now >= botMemory(hero)._supErrandUntil) return false;
  noteShortTrip(turn);
  if (hasCome) hover(turn, hero);
  else moveWithAntiFacecheck(context, x, y, false);
  return true;
}
