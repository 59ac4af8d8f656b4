import type { SkillPrimitives } from '#core/combat/skill-primitives';
import type { EventBus } from '#core/kernel/event-bus';
import { stepPlating } from '#core/lanes/structures/turret-plates';
import { coolDown, fireTurretShot } from '#core/lanes/structures/turret-shots';
import {
  computeTurretDefenses,
  TURRET_TIER_STATS,
  type TurretDefenses,
} from '#core/lanes/structures/turret-stats';
import { selectTurretTarget } from '#core/lanes/structures/turret-targeting';
import { type PlayTeam, TIME_SLACK } from '#core/model/basics';
import type { ModeRules } from '#core/model/map-layout';
import type { TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { TurretData, Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';

/** The match state that structures use in one tick; one record per match, refilled every tick. */
export interface StructureFrame {
  timeSec: number;
  dt: number;
  tick: number;
  mode: ModeRules;
  units: readonly Unit[];
  /**
   * Living minions and siege pioneers; while they are near, the turret loses its protection against attacks
   * without minions.
   */
  besiegers: Record<PlayTeam, Unit[]>;
  primitives: SkillPrimitives;
  primCtx: PrimCtx;
  damageCtx: DamageCtx;
  events: EventBus;
  isVisible: TeamVisibilityTest;
  getUnit: UnitLookup;
  telemetry: TelemetrySink | undefined;
}

/** A turret takes this long to aim at a new target. */
export const LOCK_ON_SEC = 0.16;
const BACKDOOR_RANGE = 1200;
const UNDISTURBED_SEC = 8;
const LONG_AGO = -99;

const defenses: TurretDefenses = { armor: 0, mr: 0, ad: 0, fortified: false };

/** One tick of a living turret. Allocates only when it shoots or plates break. */
export function stepTurret(frame: StructureFrame, turret: Unit, data: TurretData): void {
  const { timeSec, mode, units } = frame;
  const tier = TURRET_TIER_STATS[data.tier];
  computeTurretDefenses(data, timeSec, mode.turretFortifyDurationSec, defenses);
  data.fortified = defenses.fortified;
  const plates = stepPlating(turret, data, mode, units, timeSec, frame.tick, frame.events);
  const { stats, baseStats } = turret;
  const armor = defenses.armor + plates;
  if (stats.armor !== armor || stats.ad !== defenses.ad) turret.statRevision++;
  // Both are set, so that a recomputation of the stats keeps the increased values.
  stats.armor = baseStats.armor = armor;
  stats.mr = baseStats.mr = defenses.mr + plates;
  stats.ad = baseStats.ad = defenses.ad;
  if (tier.regenPerSec > 0 && turret.hp < stats.maxHp && timeSec - turret.lastDamagedAt >= UNDISTURBED_SEC) {
    turret.hp = Math.min(stats.maxHp, turret.hp + tier.regenPerSec * frame.dt);
  }
  data.backdoorActive = !hasBesieger(turret, frame.besiegers[turret.team === 'blue' ? 'red' : 'blue']);
  coolDown(data, timeSec);

  const { isVisible, getUnit, telemetry, primCtx } = frame;
  const target = selectTurretTarget(
    turret,
    units,
    timeSec,
    isVisible,
    getUnit,
    telemetry,
    primCtx.spatialHash,
  );
  if (!target || timeSec - (data.targetLockedAt ?? LONG_AGO) < LOCK_ON_SEC - TIME_SLACK) return;
  if (timeSec - data.lastAttackTime < tier.attackInterval - TIME_SLACK) return;
  fireTurretShot(turret, data, target, frame.primitives, primCtx, frame.damageCtx, telemetry);
}

function hasBesieger(turret: Unit, besiegers: readonly Unit[]): boolean {
  const { x, y } = turret;
  for (let i = 0; i < besiegers.length; i++) {
    const dx = besiegers[i]!.x - x;
    const dy = besiegers[i]!.y - y;
    if (dx * dx + dy * dy <= BACKDOOR_RANGE * BACKDOOR_RANGE) return true;
  }
  return false;
}
