import { doctrineVisualScale } from '#core/lanes/commander/doctrine-model';
import type { UnitKind } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { decodeDoctrineTemplateIdx } from '#shared/wire/packed-status';
import { MONSTER_TEMPLATE_VISUALS, SUMMON_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';
import { MinionSubtype, WireCcFlags } from '#shared/wire/wire-enums';

type SizedUnit = Pick<InterpolatedUnit, 'kind' | 'templateIdx'>;

/** On phones, fighting units are drawn somewhat larger. */
const MOBILE_SCALES: Partial<Record<UnitKind, number>> = { hero: 1.14, minion: 1.12, monster: 1.06 };

export function mobileReadabilityScale(kind: UnitKind): number {
  return MOBILE_SCALES[kind] ?? 1;
}

/** Size of an upgraded minion relative to a normal one. */
export function doctrineScale({ templateIdx }: SizedUnit): number {
  if (templateIdx === 0) return 1;
  const { tier, points } = decodeDoctrineTemplateIdx(templateIdx);
  return doctrineVisualScale(tier, points);
}

/** Size of a unit's model relative to its original size. */
export function unitScale(unit: SizedUnit, isMobileReadable: boolean): number {
  const readable = isMobileReadable ? mobileReadabilityScale(unit.kind) : 1;
  switch (unit.kind) {
    case 'minion':
      return doctrineScale(unit) * readable;
    case 'monster':
      return (MONSTER_TEMPLATE_VISUALS[unit.templateIdx]?.scale ?? 1) * readable;
    case 'summon':
      return SUMMON_TEMPLATE_VISUALS[unit.templateIdx]?.scale ?? 1;
    default:
      return readable;
  }
}

const KNOCK_UP_M = 1.1;

/** Height at which a knocked-up unit is drawn. In the match it stays on the ground. */
export function knockUpLiftM({ alive, ccFlags, z }: InterpolatedUnit): number {
  return alive && (ccFlags & WireCcFlags.AIRBORNE) !== 0 && z <= 1 ? KNOCK_UP_M : 0;
}

/** Normal minions cast no shadows, because large groups would cost too much. */
export function castsShadow(unit: InterpolatedUnit): boolean {
  return unit.kind !== 'minion' || isSuperMinion(unit);
}

export function isSuperMinion({ kind, subType }: InterpolatedUnit): boolean {
  return kind === 'minion' && (subType === MinionSubtype.SuperMelee || subType === MinionSubtype.SuperRanged);
}
