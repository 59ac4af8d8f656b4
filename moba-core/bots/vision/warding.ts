/*
 * Runs one round of vision work for a bot and reports the new ward time, whether the hero is busy
 * and where it could walk. A single round object is built from the arguments and handed to the
 * steps in a fixed order: clearing enemy vision, sweeping, following the patrol, throwing a
 * farsight ward, placing a due ward and finally walking to one. The first step with a result ends
 * the round, except that a fresh sweep goes straight on to its first waypoint.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { WARD_PRIORITY } from '#core/bots/awareness/team/team-notes';
import { hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { placeInBush } from '#core/bots/vision/ward-bushes';
import { clearEnemyVision } from '#core/bots/vision/ward-clearing';
import { hasReadyTrinket, placeWard } from '#core/bots/vision/ward-items';
import { findDueWards, findWardToWalkTo, placeAtRequest } from '#core/bots/vision/ward-placing';
import type { WardRound } from '#core/bots/vision/ward-round';
import { followSweepPatrol, startSweep } from '#core/bots/vision/ward-sweep';
import { dist, distSq } from '#core/kernel/geometry';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { TRINKET_SLOT } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

export interface WardingResult {
  /** New value of the seat's `lastWardAt`. */
  newLastWardAt: number;
  /** Whether the hero is busy with an enemy ward or trap; placing a ward does not end its turn. */
  actionTaken: boolean;
  /** A position worth walking to. */
  moveToWardPos?: Vec2;
  /**
   * Set together with `moveToWardPos`: the pressing priority for a patrol, otherwise the priority
   * of the request.
   */
  wardPriority?: number;
  isSweepPatrol?: boolean;
}

const CONTESTS: ReadonlySet<MacroOrder> = new Set<MacroOrder>([
  'CONTEST_DRAGON',
  'CONTEST_BARON',
  'CONTEST_HERALD',
]);

/** Removes enemy wards, sweeps, and places wards where the team needs them. */
export function runWarding(
  world: World,
  hero: Unit,
  role: SeatRole,
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
  lastWardAt: number,
  telemetry?: AiTelemetry,
  allowMove = true,
  order: MacroOrder = 'LANING',
): WardingResult {
  const idle: WardingResult = { newLastWardAt: lastWardAt, actionTaken: false };
  const { team } = hero;
  if (!hero.alive || team === 'neutral') return idle;
  const visibleIds = world.vision.getTeamVisibleSet(team);
  const isContest = CONTESTS.has(order);
  const round: WardRound = {
    world,
    hero,
    team,
    role,
    profile,
    tactical,
    telemetry,
    visibleIds,
    lastWardAt,
    isContest,
    isForObjective: isContest || order === 'PREPARE_DRAGON' || order === 'PREPARE_BARON',
  };
  // Combat only holds back clearing and walking. The trinkets and the placing of due wards are
  // still tried during a fight.
  const mayWalk = allowMove && !isInCombat(world, hero, visibleIds);
  if (mayWalk && clearEnemyVision(round)) return { newLastWardAt: lastWardAt, actionTaken: true };
  startSweep(round);
  const waypoint = mayWalk ? followSweepPatrol(round) : undefined;
  if (waypoint)
    return { ...idle, moveToWardPos: waypoint, wardPriority: WARD_PRIORITY.pressing, isSweepPatrol: true };
  if (placeFarsight(round)) return { newLastWardAt: world.timeSec, actionTaken: false };

  const due = findDueWards(round);
  if (!due) return idle;
  const placed = placeAtRequest(round, due) ?? placeInBush(round, due);
  // A control ward keeps the old ward time, so it does not delay the next ordinary ward. Any other
  // ward stamps the current time.
  if (placed) return placed === 'control' ? idle : { newLastWardAt: world.timeSec, actionTaken: false };
  const request = mayWalk ? findWardToWalkTo(round, due) : undefined;
  if (!request) return idle;
  const { x, y, priority } = request;
  return { ...idle, moveToWardPos: { x, y }, wardPriority: priority };
}

const JUST_HIT_SEC = 1.5;
const FIGHT_RADIUS_SQ = 680 * 680;
const ENEMY_RADIUS_SQ = 920 * 920;
const ALLY_RADIUS_SQ = 950 * 950;

/**
 * Recent damage from a hero is enough for combat, and so is one visible enemy within 680 with no
 * wall between. Otherwise numbers decide: visible enemies within 920 against living allies within
 * 950. The loop does not skip the hero, who counts as an ally at distance 0, so a lone hero with
 * one enemy at 800 gets 0 and is not in combat, while two enemies give 1 and are.
 */
function isInCombat(
  { heroes, navGrid, timeSec }: World,
  hero: Unit,
  visibleIds: ReadonlySet<number>,
): boolean {
  if (timeSec - hero.lastHeroDamageTakenAt < JUST_HIT_SEC) return true;
  const { x, y, team, terrainRadius } = hero;
  let majority = 0;
  for (let i = 0; i < heroes.length; i++) {
    const other = heroes[i]!;
    if (!other.alive) continue;
    const distanceSq = distSq(x, y, other.x, other.y);
    if (other.team === team) {
      if (distanceSq <= ALLY_RADIUS_SQ) majority--;
      continue;
    }
    if (distanceSq > ENEMY_RADIUS_SQ || !visibleIds.has(other.id)) continue;
    majority++;
    if (distanceSq > FIGHT_RADIUS_SQ) continue;
    if (!navGrid.raycastWall(x, y, other.x, other.y, team, 'none', terrainRadius).hit) return true;
  }
  return majority > 0;
}

const FARSIGHT = { skill: 0.65, from: 850, to: 3850 };

function placeFarsight({ world, hero, team, profile, tactical, telemetry }: WardRound): boolean {
  if (profile.antiFacecheckSkill < FARSIGHT.skill || !hasReadyTrinket(world, hero, 't_blue')) return false;
  const { wardRequests, missingEnemyCount } = tactical.blackboard;
  // Takes the first fitting request in list order, not the nearest. One missing enemy makes a
  // request of any priority good enough.
  const request = wardRequests.find(({ x, y, bushId, priority }) => {
    const distance = dist(hero.x, hero.y, x, y);
    const isWanted = priority >= WARD_PRIORITY.pressing || missingEnemyCount >= 1;
    if (!isWanted || distance < FARSIGHT.from || distance > FARSIGHT.to) return false;
    // Comes last because it needs the world's units, while the tests before it only compare
    // numbers.
    return !hasOwnWardNear(world.units, team, x, y, bushId);
  });
  if (!request || !placeWard(world, hero, TRINKET_SLOT, request.x, request.y)) return false;
  telemetry?.incHero(hero.id, 'wardsPlaced');
  telemetry?.incHero(hero.id, 'bushProbes');
  return true;
}
