/*
 * Decides which floating text an event shows and above which unit. textTargetOf gives the id of
 * that unit, and textOfEvent builds the text once the unit is known; 0 and null mean that there is
 * nothing to show. Damage and heals have their own functions, in which flags are weighed before
 * the damage type. Every text is assembled by textOver, which adds the place, the class of target
 * and, for heroes, a height.
 */
import { type FloatingTextKind, TEXT_KINDS } from '#client/overlay/floating-text-kinds';
import type { FloatingTextSpec } from '#client/overlay/floating-texts';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireEvent, WireEventOf } from '#shared/wire/event-record';
import { DamageFlags, HealFlags, WireDamageType, WireEventType } from '#shared/wire/wire-enums';

/** The unit above which an event's text appears, or 0 for events without one. */
export function textTargetOf(event: WireEvent): number {
  // Must cover the same event types as textOfEvent: a type handled only there would get 0 here and
  // have no unit to appear above.
  switch (event.type) {
    case WireEventType.Damage:
    case WireEventType.Crit:
    case WireEventType.Heal:
      return event.targetId;
    case WireEventType.Gold:
    case WireEventType.LevelUp:
      return event.entityId;
    default:
      return 0;
  }
}

/** The number or word that is shown above a unit for an event, or null. */
export function textOfEvent(event: WireEvent, unit: InterpolatedUnit): FloatingTextSpec | null {
  switch (event.type) {
    case WireEventType.Damage:
      return textOfHit(event, unit);
    case WireEventType.Crit: {
      const kind = event.damageType === WireDamageType.Magic ? 'magic_crit' : 'crit';
      return textOver(unit, kind, { value: event.amount, sourceId: event.sourceId });
    }
    case WireEventType.Heal:
      return textOfHeal(event, unit);
    case WireEventType.Gold:
      return textOver(unit, 'gold', { value: event.amount, sourceId: event.entityId });
    case WireEventType.LevelUp:
      return unit.kind === 'hero' ? textOver(unit, 'levelup', { value: 1, sourceId: event.entityId }) : null;
    default:
      return null;
  }
}

const DEFLECTIONS: ReadonlyMap<number, FloatingTextKind> = new Map([
  [DamageFlags.MISS, 'miss'],
  [DamageFlags.SPELL_BLOCK, 'spell_block'],
  [DamageFlags.INVULNERABLE, 'invulnerable'],
]);
const HIT_KINDS: ReadonlyMap<number, FloatingTextKind> = new Map([
  [DamageFlags.BURN, 'burn'],
  [DamageFlags.POISON, 'poison'],
  [DamageFlags.EXECUTE, 'execute'],
]);
const DAMAGE_KINDS: ReadonlyMap<number, FloatingTextKind> = new Map([
  [WireDamageType.Magic, 'magical'],
  [WireDamageType.True, 'true'],
]);

function textOfHit(
  { amount, damageType, flags, sourceId }: WireEventOf<typeof WireEventType.Damage>,
  unit: InterpolatedUnit,
): FloatingTextSpec | null {
  // Looked up before the amount is checked, because a miss or block may come with an amount of 0
  // and would otherwise show nothing. The value is a fixed 1, as the word matters and not the
  // number.
  const deflection = DEFLECTIONS.get(flags & DamageFlags.SPECIAL_MASK);
  if (deflection) return textOver(unit, deflection, { value: 1, sourceId: sourceId });
  if (amount <= 0) return null;
  if (flags & DamageFlags.SHIELD_ABSORB) {
    return {
      ...textOver(unit, 'shield_absorb', { value: amount, sourceId: sourceId }),
      shieldType: unit.shieldType,
    };
  }
  // The kind of hit wins over the damage type: a burn of true damage is shown as a burn and only
  // marked with isTrueBurn. Physical is what remains when neither table has an entry.
  const kind = HIT_KINDS.get(flags & DamageFlags.KIND_MASK) ?? DAMAGE_KINDS.get(damageType) ?? 'physical';
  const text = textOver(unit, kind, { value: amount, sourceId: sourceId });
  return kind === 'burn' ? { ...text, isTrueBurn: damageType === WireDamageType.True } : text;
}

function textOfHeal(
  { amount, flags, sourceId }: WireEventOf<typeof WireEventType.Heal>,
  unit: InterpolatedUnit,
): FloatingTextSpec | null {
  if (amount <= 0) return null;
  if (flags & HealFlags.SHIELD_GAIN) {
    // New shields of heroes are detected from the frames and shown together with their effect.
    if (unit.kind === 'hero') return null;
    const shieldType =
      flags & HealFlags.SHIELD_MAGIC ? 'magic' : flags & HealFlags.SHIELD_PHYSICAL ? 'physical' : '';
    return { ...textOver(unit, 'shield', { value: amount, sourceId: sourceId }), shieldType };
  }
  // Vampirism is tested first, so a heal that carries both flags is shown as vampirism.
  const kind = flags & HealFlags.VAMP ? 'vamp' : flags & HealFlags.MANA ? 'mana' : 'heal';
  return textOver(unit, kind, { value: amount, sourceId: sourceId });
}

/**
 * Plain and deflected hits are shown on a hero's body, and all else rises from above his health bar, so that his
 * health and the numbers don't hide each other.
 */
const HERO_TEXT_M = { hit: 0.9, other: 3 };

/**
 * Builds the part that all texts share. The place is copied from the unit at the time of the call.
 */
export function textOver(
  { id, kind: unitKind, x, y }: InterpolatedUnit,
  kind: FloatingTextKind,
  cause: { value: number; sourceId: number },
): FloatingTextSpec {
  const isStructure = unitKind === 'turret' || unitKind === 'inhibitor' || unitKind === 'nexus';
  // Whatever is neither structure nor minion counts as a hero here, monsters included. The height
  // below is stricter and is set for real heroes only.
  const targetKind = isStructure ? 'structure' : unitKind === 'minion' ? 'minion' : 'hero';
  const text = { unitId: id, kind, ...cause, coreX: x, coreY: y, targetKind } as const;
  if (unitKind !== 'hero') return text;
  const { family } = TEXT_KINDS[kind];
  const isHit = family === 'plain' || family === 'deflect';
  return { ...text, heightM: isHit ? HERO_TEXT_M.hit : HERO_TEXT_M.other };
}
