import { pickBestTarget } from '#client/targeting/attack-targets';
import {
  firstBy,
  isFoundWithin,
  isTargetable,
  preferHaving,
  preferLower,
  preferWeaker,
  type UnitOrder,
} from '#client/targeting/unit-order';
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { distanceBetween } from '#core/kernel/geometry';
import type { UnitKind, Vec2 } from '#core/model/basics';
import type { TargetPriority } from '#shared/hud/hud-display-config';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/**
 * The possible targets of a skill, spell or item. "allyTp" includes everything that a hero can teleport to.
 */
export type TargetFilter = 'enemy' | 'enemyHero' | 'monster' | 'ally' | 'allyOther' | 'allyTp' | 'any';

interface FilteredSearch {
  filter: TargetFilter;
  range: number;
  lockedId?: number | null;
  priority?: TargetPriority;
}

interface AimedSearch {
  aim: Vec2;
  filter: TargetFilter;
  range: number;
  /** The current target of the aim. It is kept a little beyond the distance at which it was found. */
  stickyId?: number | null;
}

type Filters = Record<TargetFilter, (unit: InterpolatedUnit, caster: InterpolatedUnit) => boolean>;

const PASSES: Filters = {
  enemy: (unit, caster) => unit.team !== caster.team,
  enemyHero: (unit, caster) => unit.kind === 'hero' && unit.team !== caster.team && unit.team !== 'neutral',
  monster: (unit) => unit.kind === 'monster',
  ally: (unit, caster) => unit.kind === 'hero' && unit.team === caster.team,
  allyOther: (unit, caster) => unit.kind === 'hero' && unit.team === caster.team && unit.id !== caster.id,
  allyTp: ({ kind, team }, caster) =>
    team === caster.team && (kind === 'turret' || kind === 'minion' || kind === 'ward'),
  any: ({ kind }) => kind === 'hero' || kind === 'monster' || kind === 'minion',
};
/** Whoever aims at anybody may mean a unit of any kind. */
const PASSES_AIM: Filters = { ...PASSES, any: () => true };

/** Chooses the target of a cast without aiming. */
export function pickBestUnitByFilter(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  search: FilteredSearch,
): InterpolatedUnit | null {
  const { filter, range, lockedId } = search;
  if (filter === 'enemy') return pickBestTarget(caster, units, { ...search, mode: 'skill' });
  const pool = units.filter(
    (unit) => isFoundWithin(caster, unit, range) && isTargetable(unit) && PASSES[filter](unit, caster),
  );
  return pool.find(({ id }) => id === lockedId) ?? firstBy(pool, orderFor(caster, search));
}

function orderFor(caster: InterpolatedUnit, { filter, priority = 'smart' }: FilteredSearch): UnitOrder {
  const distance = (unit: InterpolatedUnit) => distanceBetween(caster, unit);
  switch (filter) {
    case 'monster':
      return (a, b) =>
        preferHaving(a.isEpic, b.isEpic) || preferHaving(a.isLarge, b.isLarge) || preferLower(a.hp, b.hp);
    case 'ally':
    case 'allyOther':
      return (a, b) =>
        preferLower(hpShare(a), hpShare(b), 0.02) || preferHaving(a.id !== caster.id, b.id !== caster.id);
    case 'allyTp':
      return (a, b) => distance(b) - distance(a);
    default:
      return (a, b) =>
        preferHaving(a.team !== caster.team, b.team !== caster.team) ||
        preferHaving(a.kind === 'hero', b.kind === 'hero') ||
        preferWeaker(priority, a, b) ||
        distance(a) - distance(b);
  }
}

/** Whether a dash or flash that is still to be seen may take the caster to an ally who needs help more than himself. */
export function leapsToAlly(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  range: number,
): boolean {
  const search = { filter: 'ally', range: range + SPELL_PARAMS.s_flash.range } as const;
  return pickBestUnitByFilter(caster, units, search)?.id !== caster.id;
}

/** Chooses the target closest to a place, however far away that is. */
export function pickNearestUnit(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  { filter, place }: { filter: TargetFilter; place: Vec2 },
): InterpolatedUnit | null {
  const pool = units.filter((unit) => isFoundWithin(caster, unit, Infinity) && PASSES[filter](unit, caster));
  return firstBy(pool, (a, b) => distanceBetween(a, place) - distanceBetween(b, place));
}

const { STUN, ROOT, CHARM, FEAR, POLYMORPH, SLEEP, TAUNT, FREEZE, SILENCE } = WireCcFlags;
const NEEDS_FREEING = STUN | ROOT | CHARM | FEAR | POLYMORPH | SLEEP | TAUNT | FREEZE | SILENCE;

/** For items that free a hero: an ally under crowd control comes before any injured one. */
export function pickAllyInNeed(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  reach: number,
): InterpolatedUnit {
  const need = (ally: InterpolatedUnit) =>
    (ally.ccFlags & NEEDS_FREEING ? 10 : 0) + 1 - hpShare(ally) - (ally.id === caster.id ? 0.05 : 0);
  return firstBy(alliesWithin(caster, units, reach), (a, b) => need(b) - need(a)) ?? caster;
}

/** Allied heroes who can be helped, the caster included. */
export function alliesWithin(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  range: number,
): InterpolatedUnit[] {
  return units.filter(
    (unit) =>
      PASSES.ally(unit, caster) &&
      unit.alive &&
      (unit.id === caster.id || isTargetable(unit)) &&
      distanceBetween(caster, unit) <= range,
  );
}

const KIND_BIAS: Partial<Record<UnitKind, number>> = { hero: 0, monster: 120, minion: 220 };
const FREE = { capture: 0, coneRad: 0.62, bias: 0 };
const STICKY = { capture: 55, coneRad: 0.8, bias: -95 };
/** A shorter aim has no meaningful direction. */
const LEAST_AIM = 30;
/** Whoever helps an ally a little farther off walks to him. Those in range come first. */
const HELP = { beyond: 100, farBias: 5000 };
/** The caster stands in no direction, so an aim means him only if it meets nobody else. */
const CASTER_BIAS = 10_000;

/** How far out of a cast's range an aim still finds its target. */
export const AIM_LEEWAY = 160;

/** Chooses the unit that an aim snaps to: one close to the aimed point, or within the cone toward it. */
export function pickUnitNearAimPoint(
  caster: InterpolatedUnit,
  units: readonly InterpolatedUnit[],
  search: AimedSearch,
): InterpolatedUnit | null {
  const score = (unit: InterpolatedUnit) => aimScore(caster, unit, search);
  const range = search.range + (search.filter === 'ally' ? HELP.beyond : 0);
  const pool = units.filter(
    (unit) =>
      isFoundWithin(caster, unit, range) && PASSES_AIM[search.filter](unit, caster) && score(unit) < Infinity,
  );
  return firstBy(pool, (a, b) => preferLower(score(a), score(b), 0.001));
}

/** Lower is better. Infinite for units that are too far from the aim. */
function aimScore(
  caster: InterpolatedUnit,
  unit: InterpolatedUnit,
  { aim, filter, range, stickyId }: AimedSearch,
): number {
  const hold = unit.id === stickyId ? STICKY : FREE;
  const aimLength = distanceBetween(caster, aim);
  const heading = aimLength > 0.001 ? Math.atan2(aim.y - caster.y, aim.x - caster.x) : caster.facing;
  const dx = unit.x - caster.x;
  const dy = unit.y - caster.y;
  const along = dx * Math.cos(heading) + dy * Math.sin(heading);
  const across = Math.abs(dy * Math.cos(heading) - dx * Math.sin(heading));
  const offAngle = Math.hypot(dx, dy) > 1 ? Math.atan2(across, Math.max(1, along)) : 0;
  const miss = distanceBetween(unit, aim);
  const isNear = miss <= Math.max(220, unit.radius + 170) + hold.capture;
  const isInCone =
    aimLength >= LEAST_AIM && along >= -35 && (offAngle <= hold.coneRad || across <= unit.radius + 140);
  if (unit.id === caster.id) return CASTER_BIAS;
  if (!isNear && !isInCone) return Infinity;
  const kindBias = filter === 'monster' ? monsterBias(unit) : (KIND_BIAS[unit.kind] ?? 300);
  const farBias = isFoundWithin(caster, unit, range) ? 0 : HELP.farBias;
  return Math.min(miss, offAngle * 340 + across * 0.45 + miss * 0.22) + kindBias + hold.bias + farBias;
}

function monsterBias({ isEpic, isLarge }: InterpolatedUnit): number {
  if (isEpic) return -120;
  return isLarge ? -40 : 0;
}
