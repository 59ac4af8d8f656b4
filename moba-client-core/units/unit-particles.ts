import {
  type BuffParticleUnitInfo,
  type BuffParticleUnitState,
  HERO_RADIUS_M,
  toBuffParticleUnitState,
} from '#client/effects/particles/unit-particle-state';
import type { UnitStage } from '#client/units/unit-stage';
import type { BattleStatus } from '#client/units/unit-status';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { clamp } from '#core/kernel/geometry';

/** A body of this height has a hero's radius. For other heights the radius is scaled in proportion. */
const HERO_HEIGHT_M = 1.95;
const RADIUS_M = { least: 0.35, most: 1.8 };

/** Reused for all units: every field is written before it is read. */
const INFO = {} as Required<BuffParticleUnitInfo>;
const STATE = {} as BuffParticleUnitState;

/** Particles stop following a unit as soon as it leaves sight, although its figure is still fading. */
export function anchorParticles(stage: UnitStage, { id, root, targetVisible }: UnitVisualRecord): void {
  if (targetVisible) stage.buffParticles.setUnitAnchor(id, root.position.x, root.position.y, root.position.z);
}

/** Called in every frame for each visible unit that may have a status effect. */
export function emitParticles(
  stage: UnitStage,
  record: UnitVisualRecord,
  status: Readonly<BattleStatus>,
  dtSec: number,
): void {
  const { position } = record.root;
  INFO.unitId = record.id;
  INFO.kind = record.kind;
  INFO.team = record.team;
  INFO.x = position.x;
  INFO.z = position.z;
  INFO.groundY = record.groundY;
  INFO.liftY = position.y - record.groundY;
  INFO.radiusM = clamp((HERO_RADIUS_M * record.heightM) / HERO_HEIGHT_M, RADIUS_M.least, RADIUS_M.most);
  INFO.vxM = record.lastState.vx / 100;
  INFO.vzM = -record.lastState.vy / 100;
  INFO.facingYaw = record.currentYaw;
  INFO.phase = record.procPhase;
  INFO.genericDragonSoul = status.genericDragonSoul;
  INFO.hasBaronMinionAura = status.hasBaronMinionAura;
  INFO.hasBami = status.hasBami;
  stage.buffParticles.emitUnitParticles(toBuffParticleUnitState(status, INFO, STATE), dtSec);
}
