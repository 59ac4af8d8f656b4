import { diesToHit } from '#client/targeting/last-hit';
import {
  firstBy,
  isFoundWithin,
  isTargetable,
  preferHaving,
  preferLower,
  preferWeaker,
} from '#client/targeting/unit-order';
import { distanceBetween } from '#core/kernel/geometry';
import type { UnitKind } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import type { TargetPriority } from '#shared/hud/hud-display-config';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';

export type AttackButtonMode = 'normal' | 'lasthit' | 'tower';

export interface TargetSearch {
  /** "skill" is for skills that are cast without aiming. */
  mode: AttackButtonMode | 'skill';
  range: number;
  /** The enemy that the player has locked. The last-hit and tower buttons ignore it. */
  lockedId?: number | null;
  /** The current attack target. It is kept until there is a clearly better one. */
  preferredId?: number | null;
  priority?: TargetPriority;
  attackDamage?: number;
  /** Without it, every distance counts as within range. */
  attackRange?: number;
}

/** A search with everything that ranking the targets needs. */
interface Choice extends TargetSearch {
  pool: InterpolatedUnit[];
  distance(unit: InterpolatedUnit): number;
  /** How far the caster would have to walk before it can hit the unit. */
  gap(unit: InterpolatedUnit): number;
  inReach(unit: InterpolatedUnit): boolean;
}

export const DEFAULT_ATTACK_RANGE = 550;

const KIND_RANK: Partial<Record<UnitKind, number>> = { hero: 0, monster: 1, minion: 2 };
const STRUCTURE_RANK: Partial<Record<UnitKind, number>> = { nexus: 0, inhibitor: 1, turret: 2 };
/** Units of these kinds are preferred even if they are this much further away. */
const EXTRA_DISTANCE: Partial<Record<UnitKind, number>> = { hero: 65, monster: 15 };
const REACH_SLACK = 4;
const LOW_HP_SHARE = 0.35;

const kindRank = ({ kind }: InterpolatedUnit) => KIND_RANK[kind] ?? 3;
const structureRank = ({ kind }: InterpolatedUnit) => STRUCTURE_RANK[kind] ?? 3;

const MODES: Record<
  TargetSearch['mode'],
  { takes(unit: InterpolatedUnit): boolean; pick(choice: Choice): InterpolatedUnit | null }
> = {
  normal: { takes: () => true, pick: pickForAttack },
  lasthit: { takes: (unit) => unit.kind !== 'hero' && !isStructure(unit), pick: pickLastHit },
  tower: { takes: isStructure, pick: pickStructure },
  skill: { takes: (unit) => unit.kind !== 'ward' && !isStructure(unit), pick: pickForSkill },
};

/**
 * How far an attack button searches. With `exact`, which is used while the player steers, only as far as the
 * hero can hit.
 */
export function attackSearchRange(
  mode: AttackButtonMode,
  attackRange: number,
  heroRadius: number,
  exact: boolean,
): number {
  const reach = attackRange + heroRadius;
  if (exact) return reach + 10;
  if (mode === 'tower') return Math.max(reach + 550, 1250);
  return mode === 'lasthit' ? Math.max(reach + 350, 950) : reach + 180;
}

/** Chooses the target for an attack button, or for a skill that is cast without aiming. */
export function pickBestTarget(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  search: TargetSearch,
): InterpolatedUnit | null {
  const { takes, pick } = MODES[search.mode];
  const { range, attackRange = 0 } = search;
  // Runs in every frame, so the distance is only calculated for units that match otherwise.
  const pool = units.filter(
    (unit) => takes(unit) && isAttackable(caster, unit) && isFoundWithin(caster, unit, range),
  );
  const distance = (unit: InterpolatedUnit) => distanceBetween(caster, unit);
  const gap = (unit: InterpolatedUnit) =>
    Math.max(0, distance(unit) - caster.radius - unit.radius - attackRange);
  return pick({
    ...search,
    pool,
    distance,
    gap,
    inReach: (unit) => attackRange <= 0 || gap(unit) <= REACH_SLACK,
  });
}

export function isAttackable(caster: InterpolatedUnit, unit: InterpolatedUnit): boolean {
  return unit.team !== caster.team && !unit.turretInvulnerable && isTargetable(unit);
}

function pickLastHit(choice: Choice): InterpolatedUnit | null {
  const { pool, distance, inReach, attackDamage = 0 } = choice;
  const isKillable = (unit: InterpolatedUnit) => attackDamage > 0 && diesToHit(unit, attackDamage);
  return (
    keepPreferred(
      choice,
      (rival, kept) => (isKillable(rival) && !isKillable(kept)) || rival.hp < 0.75 * kept.hp,
    ) ??
    firstBy(
      pool,
      (a, b) =>
        preferHaving(inReach(a), inReach(b)) ||
        (inReach(a) ? 0 : preferLower(distance(a), distance(b), 140)) ||
        preferHaving(isKillable(a), isKillable(b)) ||
        preferLower(a.hp, b.hp, 1) ||
        preferLower(distance(a), distance(b), 1),
    )
  );
}

function pickStructure(choice: Choice): InterpolatedUnit | null {
  const { pool, distance, inReach } = choice;
  return (
    keepPreferred(choice, (rival, kept) => structureRank(rival) < structureRank(kept)) ??
    firstBy(
      pool,
      (a, b) =>
        preferHaving(inReach(a), inReach(b)) ||
        preferLower(structureRank(a), structureRank(b)) ||
        preferLower(distance(a), distance(b), 120) ||
        preferLower(a.hp, b.hp, 1) ||
        preferLower(distance(a), distance(b)),
    )
  );
}

function pickForAttack(choice: Choice): InterpolatedUnit | null {
  const { pool, lockedId, distance, gap, priority = 'smart' } = choice;
  const locked = pool.find(({ id }) => id === lockedId);
  if (locked) return locked;
  const near = pool.filter(choice.inReach);
  if (near.length === 0) {
    const walk = (unit: InterpolatedUnit) => gap(unit) - (EXTRA_DISTANCE[unit.kind] ?? 0);
    return firstBy(pool, (a, b) => preferLower(walk(a), walk(b), 1) || preferLower(kindRank(a), kindRank(b)));
  }
  const health = priority === 'lowest_hp' ? ({ hp }: InterpolatedUnit) => hp : hpShare;
  const seeksWeakest = priority === 'lowest_hp' || priority === 'lowest_hp_pct';
  const outranks = (rival: InterpolatedUnit, kept: InterpolatedUnit) =>
    kindRank(rival) < kindRank(kept) ||
    (seeksWeakest && rival.kind === kept.kind && health(rival) < 0.8 * health(kept));
  return (
    keepPreferred(choice, outranks) ??
    firstBy(
      near,
      (a, b) =>
        preferLower(kindRank(a), kindRank(b)) ||
        (priority === 'smart' ? preferLowHealth(a, b) : preferWeaker(priority, a, b)) ||
        preferLower(distance(a), distance(b), 0.5),
    )
  );
}

function pickForSkill({ pool, lockedId, distance, priority = 'smart' }: Choice): InterpolatedUnit | null {
  return (
    pool.find(({ id }) => id === lockedId) ??
    firstBy(
      pool,
      (a, b) =>
        preferLower(kindRank(a), kindRank(b)) ||
        preferWeaker(priority, a, b) ||
        preferLower(distance(a), distance(b), 0.5),
    )
  );
}

/** Keeps the preferred unit while it is in range and no other unit in range ranks higher. */
function keepPreferred(
  { pool, preferredId, inReach }: Choice,
  outranks: (rival: InterpolatedUnit, kept: InterpolatedUnit) => boolean,
): InterpolatedUnit | undefined {
  const kept = pool.find(({ id }) => id === preferredId);
  return kept && inReach(kept) && !pool.some((rival) => inReach(rival) && outranks(rival, kept))
    ? kept
    : undefined;
}

/** Compares health only between units that are low. */
function preferLowHealth(a: InterpolatedUnit, b: InterpolatedUnit): number {
  const isLow = hpShare(a) <= LOW_HP_SHARE;
  return preferHaving(isLow, hpShare(b) <= LOW_HP_SHARE) || (isLow ? preferLower(a.hp, b.hp, 1) : 0);
}
