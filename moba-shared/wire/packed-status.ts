import type { TurretTier } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { ViewChannelKind } from '#shared/view/interpolated-unit';
import { ChannelKindCode } from '#shared/wire/wire-enums';

/** Several small values combined in one field of an entity, with functions for writing and reading. */

// ---------------------------------------------------------------- channels, in `castSkillId`

const CHANNEL_CODES: ReadonlyMap<string, number> = new Map(Object.entries(ChannelKindCode));
const CHANNEL_KINDS: readonly (ViewChannelKind | undefined)[] = [
  undefined,
  ...(Object.keys(ChannelKindCode) as ViewChannelKind[]),
];

/**
 * Type in the upper four bits, total duration in tenths of a second in the lower eight. Never equals the
 * value for a normal cast.
 */
export function channelCastSkillId(kind: string, durationSec: number): number {
  const tenths = Math.min(255, Math.max(1, Math.round(durationSec * 10) || 0));
  return ((CHANNEL_CODES.get(kind) ?? 0) << 12) | tenths;
}

export interface ChannelWord {
  kind: ViewChannelKind;
  maxDurationSec: number;
}

/** Undefined for normal casts and unknown values. */
export function decodeChannelCastSkillId(castSkillId: number): ChannelWord | undefined {
  const kind = CHANNEL_KINDS[castSkillId >> 12];
  const tenths = castSkillId & 0xfff;
  if (!kind || tenths < 1 || tenths > 255) return undefined;
  return { kind, maxDurationSec: tenths / 10 };
}

// ---------------------------------------------------------------- monsters, in `mp`

export const MonsterStatusFlags = {
  PATIENCE_MASK: 127,
  RESETTING: 128,
  HAS_TARGET: 256,
  /** The rift pioneer's weak spot is exposed. */
  EYE_OPEN: 512,
  SOFT_RESET: 1024,
} as const;

export function packMonsterStatus(
  patiencePct: number,
  resetting: boolean,
  hasTarget: boolean,
  eyeOpen = false,
  softReset = false,
): number {
  return (
    Math.min(100, Math.max(0, Math.round(patiencePct) || 0)) |
    (resetting ? MonsterStatusFlags.RESETTING : 0) |
    (hasTarget ? MonsterStatusFlags.HAS_TARGET : 0) |
    (eyeOpen ? MonsterStatusFlags.EYE_OPEN : 0) |
    (softReset ? MonsterStatusFlags.SOFT_RESET : 0)
  );
}

// ---------------------------------------------------------------- structures, in `mp`

/** `maxMp` of every structure; its `mp` contains status bits. */
export const STRUCTURE_MAX_MP = 1;
const TURRET_TIERS: readonly TurretTier[] = ['T1', 'T2', 'T3', 'nexus'];

export interface StructureStatus {
  /** Whether it cannot be attacked yet. */
  invulnerable: boolean;
  /** For turrets only; inhibitors and nexuses use "T1". */
  tier: TurretTier;
  plates: number;
  /** 0 to 3; rises with successive shots at heroes. */
  heat: number;
}

/** Bit 0 invulnerable, 1-2 tier, 3-5 plates, 6-9 heat. */
export function encodeStructureStatus(structure: Pick<Unit, 'selectable' | 'turretData'>): number {
  const turret = structure.turretData;
  const word = structure.selectable ? 0 : 1;
  if (!turret) return word;
  const tier = Math.max(0, TURRET_TIERS.indexOf(turret.tier));
  const plates = Math.min(7, Math.max(0, turret.platesRemaining || 0));
  const heat = Math.min(15, Math.max(0, turret.heatLevel || 0));
  return word | (tier << 1) | (plates << 3) | (heat << 6);
}

/** Undefined if the fields do not belong to a structure. */
export function decodeStructureStatus(mp: number, maxMp: number): StructureStatus | undefined {
  if (maxMp !== STRUCTURE_MAX_MP) return undefined;
  return {
    invulnerable: (mp & 1) !== 0,
    tier: TURRET_TIERS[(mp >> 1) & 3]!,
    plates: (mp >> 3) & 7,
    heat: (mp >> 6) & 15,
  };
}

// ---------------------------------------------------------------- minions, in `templateIdx`

/** How upgrades change a minion's appearance. */
export interface DoctrineLook {
  /** 1 to 5. */
  tier: number;
  /** Total number of upgrade points. */
  points: number;
  /** Number of the most upgraded stat, 1 to 6; 0 for none. */
  dominantStat: number;
}

/** Bits 0-2 tier - 1, 3-8 points, 9-11 most upgraded stat; 0 is a normal minion. */
export function doctrineTemplateIdx(tier = 1, points = 0, dominantStat = 0): number {
  const tierBits = Math.min(8, Math.max(1, Math.round(tier) || 1)) - 1;
  const pointBits = Math.min(63, Math.max(0, Math.round(points) || 0));
  return tierBits | (pointBits << 3) | ((dominantStat & 7) << 9);
}

export function decodeDoctrineTemplateIdx(templateIdx: number): DoctrineLook {
  return {
    tier: (templateIdx & 7) + 1,
    points: (templateIdx >> 3) & 63,
    dominantStat: (templateIdx >> 9) & 7,
  };
}
