/*
 * Applies what a skill does to a unit besides damage, driven by the optional fields of its data.
 * Crowd control comes first, then the armor reduction, then the push or pull. Each part is skipped
 * when its fields are missing or 0, so one call serves every skill. The skill's key, extended by a
 * suffix, keeps the separate effects of one skill apart.
 */
import { applyCc } from '#core/combat/crowd-control-effects';
import { addBuffEntry } from '#core/combat/unit-loadout';
import type { SkillData } from '#core/heroes/data/hero-data';
import { dist } from '#core/kernel/geometry';
import type { CcType } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A pulled unit stops this far from the caster's centre. */
const PULL_STOP_DIST = 90;
/**
 * Displacements of this length or less are dropped altogether.
 */
const MIN_DISPLACE_DIST = 10;
const DISPLACE_SEC = 0.25;
const SHRED_BUFF_ID = 612000;

type DurationField = Extract<keyof SkillData, `${string}Duration`>;

/** The crowd control for each duration field, with the suffix of its key. */
const CC_FIELDS: readonly (readonly [DurationField, CcType, string])[] = [
  ['stunDuration', 'stun', '_stun'],
  ['knockupDuration', 'airborne', '_ku'],
  ['rootDuration', 'root', '_root'],
  ['silenceDuration', 'silence', '_sil'],
  ['blindDuration', 'blind', '_bld'],
  ['fearDuration', 'fear', '_fear'],
  ['charmDuration', 'charm', '_chm'],
  ['tauntDuration', 'taunt', '_taunt'],
  ['polymorphDuration', 'polymorph', '_poly'],
];

/** Applies a data-driven skill's crowd control, armor reduction, push or pull to a unit it hit. */
export function applySkillDataCc(
  skill: { world: World; key: string; data: SkillData },
  casterId: number,
  target: Unit,
): void {
  const { world, key, data } = skill;
  const now = world.timeSec;
  // One skill can apply several kinds at once, since each non-zero duration is handled separately.
  for (const [field, type, suffix] of CC_FIELDS) {
    const duration = data[field];
    if (duration) applyCc(target, { type, duration, sourceId: casterId, key: key + suffix }, now);
  }
  const { slowDuration, slowAmount } = data;
  // A slow needs a strength as well as a duration, so it cannot be a row of the table above.
  if (slowDuration && slowAmount) {
    const slow = { duration: slowDuration, magnitude: slowAmount, sourceId: casterId, key: `${key}_slow` };
    applyCc(target, { type: 'slow', ...slow }, now);
  }
  shredArmor(skill, casterId, target);
  displace(skill, casterId, target);
}

/** Every hit adds a new armor reduction; several add up. */
function shredArmor(
  { world, key, data }: { world: World; key: string; data: SkillData },
  casterId: number,
  target: Unit,
): void {
  const { armorShredDuration, armorShredAmount } = data;
  if (!armorShredDuration || !armorShredAmount || !target.alive) return;
  const now = world.timeSec;
  // The id contains the time in milliseconds, so that later hits get entries of their own: at 12.5
  // s, unit 7 gets 12500 + 7 + 612000 = 624507.
  addBuffEntry(target, {
    id: Math.floor(now * 1000) + target.id + SHRED_BUFF_ID,
    key: `${key}_shred`,
    sourceId: casterId,
    appliedAt: now,
    expireAt: now + armorShredDuration,
    stacks: 1,
    maxStacks: 1,
    modifiers: { armorPct: -armorShredAmount },
  });
  // The reduction is only a buff entry so far; the flag marks the unit's stats as outdated.
  target.dirtyStats = true;
}

function displace({ world, data }: { world: World; data: SkillData }, casterId: number, target: Unit): void {
  const { pullDist, knockbackDist } = data;
  const caster = world.getUnit(casterId);
  if (!caster || (!pullDist && !knockbackDist)) return;
  const length = dist(caster.x, caster.y, target.x, target.y);
  // Pull wins if both are set. A pull of 300 on a unit 250 away moves it min(300, 250 - 90) = 160;
  // at 95 away only 5 would remain, which is too little to act on. A knockback uses its full
  // distance.
  const distance = pullDist ? Math.min(pullDist, Math.max(0, length - PULL_STOP_DIST)) : (knockbackDist ?? 0);
  if (distance <= MIN_DISPLACE_DIST) return;
  // The direction runs from caster to target and is reversed for a pull. If both stand on the same
  // spot, dividing by 1 gives a zero direction instead of NaN.
  const sign = pullDist ? -1 : 1;
  world.primitives.applyDisplace(world.getPrimCtx(), target, {
    mode: pullDist ? 'pull' : 'knockback',
    dirX: (sign * (target.x - caster.x)) / (length || 1),
    dirY: (sign * (target.y - caster.y)) / (length || 1),
    distance,
    durationSec: DISPLACE_SEC,
    sourceId: casterId,
  });
}
