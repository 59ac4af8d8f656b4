/*
 * Decides whether a bot should use its teleport now, and on which allied unit it should land.
 * Level, match time, a ready slot and nearby enemies are checked first. The macro order then
 * selects one kind of journey, whose goal and limit go to a search over the world's units. That
 * search scores living allied turrets, minions and wards by their distance to the goal minus a
 * bonus, and the lowest score wins. Nothing is remembered between calls.
 */
import type { LaneWaveState } from '#core/bots/awareness/lanes/lane-waves';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { readySpellSlot } from '#core/bots/spells/loadout-slots';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq } from '#core/kernel/geometry';
import { enemyTeam, type LaneId, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const LEAST_LEVEL = 6;
const FROM_SEC = 180;
const ENEMY_RADIUS_SQ = 900 * 900;

/** The destination of a teleport, and the maximum distance from it. */
interface Journey {
  readonly reason: 'defend' | 'fight' | 'lane';
  readonly goal: Vec2;
  readonly searchLimit: number;
}

/** Teleports to a distant defence, fight or lane; returns whether the channel has started. */
export function tryStrategicTeleport(
  world: World,
  hero: Unit,
  team: PlayTeam,
  order: MacroOrder,
  assignment: MemberAssignment,
  lane: LaneId,
  tier: BotDifficultyProfile,
  tactical: TacticalMap,
  visibleEnemies: readonly Unit[],
  takeover = false,
): boolean {
  if (hero.level < LEAST_LEVEL || world.timeSec < FROM_SEC) return false;
  const slot = readySpellSlot(hero, 's_tp');
  if (slot < 0) return false;
  if (visibleEnemies.some(({ x, y }) => distSq(hero.x, hero.y, x, y) <= ENEMY_RADIUS_SQ)) return false;

  const { anchor } = assignment;
  const distance = dist(hero.x, hero.y, anchor.x, anchor.y);
  let journey: Journey | undefined;
  // The branches exclude each other: a defence at 3200 or nearer leaves the journey undefined and
  // is not tried as a lane journey instead.
  if (order === 'DEFEND_BASE') {
    if (distance > 3200) journey = { reason: 'defend', goal: anchor, searchLimit: 1800 };
  } else if (isFightWorthIt(hero, order, tier)) {
    // A bot in takeover does not follow a fight by teleport, but it may still defend or go to a
    // lane.
    if (!takeover && distance > 3400) journey = { reason: 'fight', goal: anchor, searchLimit: 2200 };
  } else {
    const goal = findLaneInNeed(world, hero, team, order, tier, tactical.getWave(lane));
    if (goal) journey = { reason: 'lane', goal, searchLimit: 4200 };
  }
  const arrival = journey && pickArrival(world, hero, team, lane, tier, journey);
  if (!arrival) return false;
  return world.applyUnitCommand(hero, { type: 'Cast', slot, targetKind: 'unit', targetId: arrival.id }).ok;
}

// ---------------------------------------------------------------- reasons to teleport

/** Skill required to follow each of the team's orders by Teleport; higher for risky ones. */
const CALLS: Readonly<Partial<Record<MacroOrder, number>>> = {
  GROUP_FIGHT: 0.15,
  CONTEST_DRAGON: 0.15,
  CONTEST_BARON: 0.15,
  CONTEST_HERALD: 0.45,
  JOIN_SKIRMISH: 0.45,
};

function isFightWorthIt(hero: Unit, order: MacroOrder, { tpMacroSkill }: BotDifficultyProfile): boolean {
  const leastSkill = CALLS[order];
  // Orders without an entry in the table do not qualify. With skill 0.3, GROUP_FIGHT (0.15) passes
  // and JOIN_SKIRMISH (0.45) fails; health must be at least 0.68 in either case.
  return leastSkill !== undefined && tpMacroSkill >= leastSkill && healthRatio(hero) >= 0.68;
}

const LANE_ORDERS: ReadonlySet<MacroOrder> = new Set<MacroOrder>(['CATCH_WAVE', 'LANING', 'SPLIT_PUSH']);
const HOME_RADIUS_SQ = 2500 * 2500;
const LEAST_WAY_SQ = 2800 * 2800;

/** A lane with an unattended enemy wave, for a hero that is healthy and at its base. */
function findLaneInNeed(
  world: World,
  hero: Unit,
  team: PlayTeam,
  order: MacroOrder,
  { tpMacroSkill }: BotDifficultyProfile,
  wave: LaneWaveState,
): Vec2 | undefined {
  if (tpMacroSkill < 0.15 || healthRatio(hero) < 0.82 || !LANE_ORDERS.has(order)) return undefined;
  const { waveState, enemyMinions, enemyLanerId, hasAllyLanerNear } = wave;
  const isCrashing = waveState === 'crashing_ally_tower';
  const isThreatening =
    isCrashing || waveState === 'pushing_to_us' || enemyMinions >= 2 || enemyLanerId !== null;
  // An allied laner nearby can handle a small wave, but not a crash or four minions. With an ally
  // near and no crash, 3 enemy minions give false and 4 give true.
  const isUncovered = !hasAllyLanerNear || isCrashing || enemyMinions >= 4;
  if (!isThreatening || !isUncovered) return undefined;
  const home = world.map.fountain[team];
  // The hero may be up to 2500 from its fountain, so the way to the goal is measured separately
  // below, from the hero itself.
  if (distSq(hero.x, hero.y, home.x, home.y) > HOME_RADIUS_SQ) return undefined;
  const point = wave.threatenedTowerPos ?? { x: wave.frontlineX, y: wave.frontlineY };
  return distSq(hero.x, hero.y, point.x, point.y) > LEAST_WAY_SQ ? point : undefined;
}

// ---------------------------------------------------------------- choosing a target

const LEAST_JOURNEY_SQ = 2600 * 2600;
const FORWARD_SKILL = 0.7;

/** The allied turret, minion or ward nearest to the destination. */
function pickArrival(
  world: World,
  hero: Unit,
  team: PlayTeam,
  lane: LaneId,
  { tpMacroSkill }: BotDifficultyProfile,
  { reason, goal, searchLimit }: Journey,
): Unit | undefined {
  const { isEngage, archetype } = getBotHeroProfile(hero.heroId ?? '');
  const isFighter = isEngage || archetype === 'fighter' || archetype === 'assassin' || archetype === 'tank';
  const mayGoBehind = reason === 'fight' && tpMacroSkill >= FORWARD_SKILL && isFighter;
  let best: Unit | undefined;
  // The limit applies to the score, not to the bare distance, so a bonus extends the reach: for a
  // defence with limit 1800, a turret 1900 from the goal scores 1720 and is accepted.
  let leastScore = searchLimit;
  for (const unit of world.units) {
    if (!unit.alive || unit.team !== team || !isTeleportTarget(unit)) continue;
    if (distSq(unit.x, unit.y, hero.x, hero.y) < LEAST_JOURNEY_SQ) continue;
    if (reason === 'lane' && isOfOtherLane(unit, lane)) continue;
    // The 450 replaces the ordinary bonus; the two are not added.
    const bonus =
      mayGoBehind && isBehindEnemies(world, team, unit, goal) ? 450 : arrivalBonus(unit, reason === 'fight');
    const score = dist(unit.x, unit.y, goal.x, goal.y) - bonus;
    if (score >= leastScore) continue;
    best = unit;
    leastScore = score;
  }
  return best;
}

function isTeleportTarget({ kind, wardData }: Unit): boolean {
  return kind === 'turret' || kind === 'minion' || (kind === 'ward' && wardData?.kind !== 'farsight');
}

function isOfOtherLane({ turretData, minionData }: Unit, lane: LaneId): boolean {
  // A unit with neither kind of data has no lane and therefore stays eligible.
  const own = turretData?.lane ?? minionData?.lane;
  return own !== undefined && own !== lane;
}

function arrivalBonus({ kind }: Unit, isFight: boolean): number {
  // In a fight, a ward can beat a slightly nearer turret: at 1000 it scores 750, while a turret at
  // 950 scores 770.
  if (kind === 'turret') return 180;
  return kind === 'ward' && isFight ? 250 : 0;
}

const FORWARD = 120;
const ENEMY_TURRET_RADIUS_SQ = 900 * 900;

/** Whether the enemies would be between the hero and its allies. */
function isBehindEnemies(
  { map, allStructures }: World,
  team: PlayTeam,
  { kind, x, y }: Unit,
  goal: Vec2,
): boolean {
  if (kind === 'turret') return false;
  const enemyHome = map.fountain[enemyTeam(team)];
  // Positive when the unit is nearer to the enemy fountain than the goal is. With the goal 6000
  // away from it and a ward 5850 away, the lead is 150, which exceeds 120.
  const lead = dist(goal.x, goal.y, enemyHome.x, enemyHome.y) - dist(x, y, enemyHome.x, enemyHome.y);
  if (lead <= FORWARD) return false;
  // A living enemy turret within 900 of the landing place rules out the larger bonus; the unit
  // remains a candidate with its ordinary one.
  return !allStructures.some(
    (turret) =>
      turret.kind === 'turret' &&
      turret.alive &&
      turret.team !== team &&
      distSq(turret.x, turret.y, x, y) <= ENEMY_TURRET_RADIUS_SQ,
  );
}
