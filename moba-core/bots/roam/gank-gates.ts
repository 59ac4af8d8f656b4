import { botMemory } from '#core/bots/awareness/bot-memory';
import type { LaneWaveState } from '#core/bots/awareness/lanes/lane-waves';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { isReadyToLeaveJungle } from '#core/bots/jungle/jungle-camps';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Who may leave its lane for a gank, and who can be its target. Runs for every bot on every turn, so
 * nothing is allocated.
 */

const LEAST_SKILL = 0.2;
const LEAST_HEALTH = 0.42;

export function isFitToGank(hero: Unit, { gankSkill }: BotDifficultyProfile): boolean {
  return gankSkill >= LEAST_SKILL && healthRatio(hero) >= LEAST_HEALTH;
}

const RADIUS = { jungle: 4300, mid: 4200, others: 3900 };

/** Maximum distance of a target. */
export function gankRadius(role: SeatRole): number {
  return role === 'jungle' || role === 'mid' ? RADIUS[role] : RADIUS.others;
}

const SURE_KILL = { health: 0.65, targetHealth: 0.14 };

/** Whether the kill is certain enough to accept turret shots, even without a planned dive. */
function isSureKill(hero: Unit, target: Unit): boolean {
  return healthRatio(target) <= SURE_KILL.targetHealth && healthRatio(hero) >= SURE_KILL.health;
}

const DIVE_SEC = 0.6;

/** Whether the hero follows its target under the turret; it then ignores the shots for a moment. */
export function commitsToDive(
  { world, hero, team }: BotActionContext,
  target: Unit,
  isCalled: boolean,
): boolean {
  if (world.ai.isDiveSuppressedByHumanRetreat(team, world.timeSec)) return false;
  if (!isCalled && !isSureKill(hero, target)) return false;
  botMemory(hero)._diveCommitUntil = world.timeSec + DIVE_SEC;
  return true;
}

export function mayLeaveLane(
  world: World,
  hero: Unit,
  role: SeatRole,
  lane: LaneId,
  tactical: TacticalMap,
  { gankSkill, macroTempoSkill }: BotDifficultyProfile,
  allies: readonly Unit[],
): boolean {
  const wave = tactical.getWave(lane);
  const { enemyMinions, pushDepth, waveState } = wave;
  switch (role) {
    case 'jungle':
      return true;
    case 'mid':
      return (
        gankSkill >= 0.28 && (enemyMinions <= 2 || pushDepth >= 0.1 || waveState === 'crashing_enemy_tower')
      );
    case 'top':
      if (macroTempoSkill < 0.6 || gankSkill < 0.55) return false;
      return waveState === 'crashing_enemy_tower' || (pushDepth >= 0.24 && enemyMinions <= 1);
    case 'support':
      return macroTempoSkill >= 0.28 && mayLeaveCarry(world, hero, wave, allies);
    default:
      return false;
  }
}

const CARRY_RADIUS_SQ = 1350 * 1350;

/** A support may leave if the lane is safe, or if there is no marksman to protect. */
function mayLeaveCarry(world: World, hero: Unit, wave: LaneWaveState, allies: readonly Unit[]): boolean {
  const isRoaming = world.timeSec < botMemory(hero)._supMidRoamUntil && !wave.unattendedTowerThreat;
  if (isRoaming || wave.waveState === 'crashing_enemy_tower' || wave.pushDepth >= 0.12) return true;
  for (const ally of allies) {
    if (ally === hero || !ally.alive || distSq(ally.x, ally.y, hero.x, hero.y) > CARRY_RADIUS_SQ) continue;
    if (getBotHeroProfile(ally.heroId ?? '').archetype === 'marksman') return false;
  }
  return true;
}

/** Whether a large own wave is under the enemy's turret, where a weakened laner cannot escape. */
export function isCrashing({ waveState, allyMinions }: LaneWaveState): boolean {
  return waveState === 'crashing_enemy_tower' && allyMinions >= 4;
}

/** Reused by every call. */
const found: Unit[] = [];

/** Enemies in one lane that the hero may attack now. The list is reused by the next call. */
export function listGankTargets(
  world: World,
  hero: Unit,
  role: SeatRole,
  ownLane: LaneId,
  tactical: TacticalMap,
  lane: LaneId,
  radius: number,
): readonly Unit[] {
  found.length = 0;
  if (role !== 'jungle' && (lane === ownLane || (role === 'top' && lane !== 'mid'))) return found;
  const visibleIds = world.vision.getTeamVisibleSet(tactical.team);
  const { enemyLanerIds } = tactical.getWave(lane);
  for (let i = 0; i < enemyLanerIds.length; i++) {
    const enemy = world.getUnit(enemyLanerIds[i]!);
    if (!enemy?.alive || !visibleIds.has(enemy.id)) continue;
    const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
    if (distance > radius) continue;
    if (role === 'jungle') {
      const progress = tactical.computeLaneProgress(world, lane, enemy.x, enemy.y);
      if (!isReadyToLeaveJungle(world, hero, healthRatio(enemy), progress, distance)) continue;
    }
    found.push(enemy);
  }
  return found;
}
