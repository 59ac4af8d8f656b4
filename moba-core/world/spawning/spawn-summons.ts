/*
 * Creates units that belong to an owner, traps and flags among them, and passes requests for a
 * siege pioneer on to the jungle. A summon takes its owner's team and id, gets a plain body
 * without attack values and carries a record with its expiry and trap settings.
 */
import type { LaneId } from '#core/model/basics';
import type { SummonData, SummonSpawnOptions, Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { bodyStats, createUnitInternal } from '#core/world/spawning/create-unit';

const SUMMON_MASS = 1.5;
const TRAP_ARM_DELAY_SEC = 1;
export const TRAP_TRIGGER_RADIUS = 135;

export function spawnSummon(world: MatchWorld, options: SummonSpawnOptions): Unit {
  const { owner, kind } = options;
  // Flags and traps get infinite mass, so restoreStructureObstacle leaves them where they are.
  const isImmovable = kind === 'flag' || options.isTrap === true;
  const summon = createUnitInternal(world, {
    kind,
    team: owner.team,
    name: options.templateId,
    x: options.x,
    y: options.y,
    baseStats: bodyStats(Math.max(1, options.hp), options.radius ?? 30, 20, options.visionRadius ?? 0),
    mass: isImmovable ? Infinity : SUMMON_MASS,
    ownerId: owner.id,
    selectable: options.selectable ?? kind !== 'flag',
    jumpTarget: options.jumpTarget,
  });
  summon.summonData = createSummonData(options, world.timeSec);
  world.recalcUnitStats(summon);
  // Health is filled only after the stats are known. Mana needs no filling, as bodyStats sets it
  // to 0.
  summon.hp = summon.stats.maxHp;
  return summon;
}

/** Returns null if the hero is dead or has no pioneer eye. */
export function summonSiegePioneer(world: MatchWorld, hero: Unit, lane: LaneId = 'mid'): Unit | null {
  if (!hero.alive || hero.team === 'neutral') return null;
  return world.jungle.summonSiegePioneer(world, hero, lane, world.timeSec, world.ai.telemetry);
}

/** Summons the siege pioneer on the hero's lane if the hero has a pioneer eye. */
export function tryConsumePioneerEye(world: MatchWorld, hero: Unit): boolean {
  if (!hero.customState.hasPioneerEye) return false;
  // A neutral hero reads the blue map here, but summonSiegePioneer then turns it down.
  const tacticalMap = world.ai.tacticalMaps[hero.team === 'red' ? 'red' : 'blue'];
  return summonSiegePioneer(world, hero, tacticalMap.classifyLane(world, hero.x, hero.y)) !== null;
}

function createSummonData(options: SummonSpawnOptions, now: number): SummonData {
  const { durationSec = Infinity } = options;
  // Created at 50 s with a duration of 60 s, a summon expires at 110 s; without a duration it
  // never does.
  const data: SummonData = {
    templateId: options.templateId,
    expireAt: Number.isFinite(durationSec) ? now + durationSec : Infinity,
    isTrap: options.isTrap,
    trapTriggerRadius: options.trapTriggerRadius ?? TRAP_TRIGGER_RADIUS,
    onTrapTrigger: options.onTrapTrigger,
  };
  // With the default delay, a trap laid at 50 s is armed at 51 s. Other summons get no arming
  // time.
  if (options.isTrap) data.trapArmedAt = now + (options.trapArmDelaySec ?? TRAP_ARM_DELAY_SEC);
  return data;
}
