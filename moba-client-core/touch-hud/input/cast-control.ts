import { resolveWardControlSpec, type WardControlSpec } from '#client/targeting/bag-lookups';
import { type SkillControlSpec, skillInSlot } from '#client/targeting/skill-control-specs';
import { isSecondSpellCast, type SpellControlSpec, spellInSlot } from '#client/targeting/spell-control-specs';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { mayCastSkill, mayCastSpell, mayUseItemActive } from '#core/model/cast-permission';
import { CC_MASK_BLOCKS_DASH } from '#core/model/crowd-control';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/** What a button that can be aimed casts. */
export type CastControl =
  | { kind: 'skill'; skill: SkillControlSpec }
  | { kind: 'spell'; spell: SpellControlSpec }
  | { kind: 'ward'; ward: WardControlSpec };

/** Wards are the only items that are aimed. */
export function castControlOf({ lastHudState, localSpells }: TouchHud, slot: number): CastControl {
  const self = lastHudState?.self;
  if (slot >= FIRST_ITEM_SLOT) return { kind: 'ward', ward: resolveWardControlSpec(self, slot) };
  const spell = spellInSlot(localSpells, slot);
  return spell
    ? { kind: 'spell', spell }
    : { kind: 'skill', skill: skillInSlot(localHeroOf(lastHudState), self, slot) };
}

/**
 * Whether a cast now begins a teleport. Its target is usually out of sight, so it can be chosen on the
 * minimap.
 */
export function beginsTeleport({ localSpells, lastHudState }: TouchHud, slot: number): boolean {
  const spell = spellInSlot(localSpells, slot);
  return spell?.targetType === 'allyTp' && !isSecondSpellCast(lastHudState?.self, slot, spell.id);
}

/**
 * Whether crowd control forbids the cast. A root stops only casts that move the hero, and an order may wait for
 * its end, so that answer is left to the match.
 */
export function isHeldByCc({ ccFlags }: SelfHeroHudDetail, control: CastControl): boolean {
  const state = { alive: true, ccMask: ccFlags & ~CC_MASK_BLOCKS_DASH };
  switch (control.kind) {
    case 'skill':
      return !mayCastSkill(state, control.skill);
    case 'spell':
      return !mayCastSpell(state, control.spell.id);
    case 'ward':
      return !mayUseItemActive(state, control.ward.activeId);
  }
}
