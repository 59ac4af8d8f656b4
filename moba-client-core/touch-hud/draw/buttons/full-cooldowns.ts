import { itemInSlot } from '#client/targeting/bag-lookups';
import { spellInSlot } from '#client/targeting/spell-control-specs';
import { getItemCooldownInMode } from '#core/content/items/slot-cooldown';
import { getSpellCooldownInMode } from '#core/content/spells/spell-cooldowns';
import { lerp } from '#core/kernel/geometry';
import type { ModeRules } from '#core/model/map-layout';
import { FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { OVER_SEC, type SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** Seconds at level 1 and at the maximum level. */
const TRINKET_COOLDOWNS = new Map<string | undefined, readonly [number, number]>([
  ['t_red', [90, 60]],
  ['t_blue', [99, 99]],
]);
const WARD_TRINKET_COOLDOWN = [120, 90] as const;

interface CooldownSource {
  localSpells: readonly string[];
  mode: ModeRules;
}

/**
 * Frames only contain the time that is left of a cooldown. To draw its progress, a button also needs the full
 * duration, which is worked out here.
 */
export class FullCooldowns {
  private readonly slotObservedMaxCd = new Map<number, number>();

  /**
   * Never shrinks while a cooldown runs, because its displayed progress would jump back. 0 for a slot that is
   * ready.
   */
  resolveSlotMaxCooldown(
    self: SelfHeroHudDetail,
    slot: number,
    { localSpells, mode }: CooldownSource,
  ): number {
    const remainSec = self.cooldownsSec[slot] ?? 0;
    const seenSec = this.slotObservedMaxCd.get(slot) ?? 0;
    const fullSec =
      remainSec > OVER_SEC
        ? Math.max(nominalCooldown(self, slot, { localSpells, mode }), seenSec, remainSec)
        : 0;
    this.slotObservedMaxCd.set(slot, fullSec);
    return fullSec;
  }
}

function nominalCooldown(
  self: SelfHeroHudDetail,
  slot: number,
  { localSpells, mode }: CooldownSource,
): number {
  if (slot < FIRST_SPELL_SLOT) return self.skillMaxCooldownsSec[slot] ?? 10;
  const spell = spellInSlot(localSpells, slot);
  if (spell) return getSpellCooldownInMode(spell.id, mode);
  const item = itemInSlot(self, slot);
  if (slot !== TRINKET_SLOT) return (item?.active && getItemCooldownInMode(item.active, mode)) || 60;
  const [first, last] = TRINKET_COOLDOWNS.get(item?.id) ?? WARD_TRINKET_COOLDOWN;
  return lerp(first, last, (self.level - 1) / 17);
}
