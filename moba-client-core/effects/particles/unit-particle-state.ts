import type { Team, UnitKind } from '#core/model/basics';
import type { DragonElement } from '#core/model/systems';

/** The state of one unit that its particles need. In scene metres and radians. */
export interface BuffParticleUnitState extends StatusFlags {
  unitId: number;
  kind: UnitKind;
  team: Team;
  x: number;
  groundY: number;
  z: number;
  liftY: number;
  /** Particles are placed at multiples of this radius. */
  radiusM: number;
  vxM: number;
  vzM: number;
  facingYaw: number;
  /** Differs between units, so that their particles do not move in step. */
  phase: number;
  dragonSoulElem: DragonElement | 'generic' | null;
  hasBaronMinionAura: boolean;
  hasBami: boolean;
  hasteColorHex: number;
  isTrueBurning: boolean;
  channelProgress: number;
  ccCrownKind: string;
  ccCrownColorHex: number;
}

interface StatusFlags {
  hasRedBuff: boolean;
  hasBlueBuff: boolean;
  hasBaronBuff: boolean;
  hasElderBuff: boolean;
  hasHaste: boolean;
  hasReviveBuff: boolean;
  hasUnstoppable: boolean;
  hasSunfire: boolean;
  isBurning: boolean;
  isPoisoned: boolean;
  isFrozen: boolean;
  isSlowed: boolean;
  isExhausted: boolean;
  isRooted: boolean;
  channelMode: string;
}

/** The part of a unit's `StatusVfxState` that particles use. */
export interface ParticleStatus extends StatusFlags {
  dragonSoul: DragonElement | 'none';
  overheadCcKind: string;
  hasteColorHex?: number;
  isTrueBurning?: boolean;
  channelProgress?: number | undefined;
  particleCcCrownKind?: string | undefined;
  particleCcCrownColorHex?: number;
}

type Known = 'unitId' | 'kind' | 'team' | 'x' | 'groundY' | 'z';
type Optional =
  'liftY' | 'radiusM' | 'vxM' | 'vzM' | 'facingYaw' | 'phase' | 'hasBaronMinionAura' | 'hasBami';

/** Values that only the code that owns the unit knows. */
export interface BuffParticleUnitInfo
  extends Pick<BuffParticleUnitState, Known>,
    Partial<Pick<BuffParticleUnitState, Optional>> {
  /** The unit has a dragon soul of unknown element. */
  genericDragonSoul?: boolean;
}

export const HERO_RADIUS_M = 0.72;
export const HASTE_COLOR = 0x22d3ee;

/** Writes every field of `state`, so that one record can be reused for all units. */
export function toBuffParticleUnitState(
  status: Readonly<ParticleStatus>,
  info: Readonly<BuffParticleUnitInfo>,
  state = {} as BuffParticleUnitState,
): BuffParticleUnitState {
  state.unitId = info.unitId;
  state.kind = info.kind;
  state.team = info.team;
  state.x = info.x;
  state.groundY = info.groundY;
  state.z = info.z;
  state.liftY = info.liftY ?? 0;
  state.radiusM = info.radiusM ?? HERO_RADIUS_M;
  state.vxM = info.vxM ?? 0;
  state.vzM = info.vzM ?? 0;
  state.facingYaw = info.facingYaw ?? 0;
  state.phase = info.phase ?? 0;
  state.hasBaronMinionAura = info.hasBaronMinionAura ?? false;
  state.hasBami = info.hasBami ?? false;

  state.hasRedBuff = status.hasRedBuff;
  state.hasBlueBuff = status.hasBlueBuff;
  state.hasBaronBuff = status.hasBaronBuff;
  state.hasElderBuff = status.hasElderBuff;
  state.hasHaste = status.hasHaste;
  state.hasReviveBuff = status.hasReviveBuff;
  state.hasUnstoppable = status.hasUnstoppable;
  state.hasSunfire = status.hasSunfire;
  state.isBurning = status.isBurning;
  state.isTrueBurning = status.isTrueBurning ?? false;
  state.isPoisoned = status.isPoisoned;
  state.isFrozen = status.isFrozen;
  state.isSlowed = status.isSlowed;
  state.isExhausted = status.isExhausted;
  state.isRooted = status.isRooted;
  state.channelMode = status.channelMode;

  if (status.dragonSoul !== 'none') state.dragonSoulElem = status.dragonSoul;
  else state.dragonSoulElem = info.genericDragonSoul ? 'generic' : null;
  state.hasteColorHex = status.hasteColorHex ?? HASTE_COLOR;
  state.channelProgress = status.channelProgress ?? 0;
  state.ccCrownKind = status.particleCcCrownKind ?? status.overheadCcKind;
  state.ccCrownColorHex = status.particleCcCrownColorHex ?? 0xffe04a;
  return state;
}
