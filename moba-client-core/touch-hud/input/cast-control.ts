import { resolveWardControlSpec, type WardControlSpec } from '#client/touch-hud/targeting/bag-lookups';
import { type SkillControlSpec, skillInSlot } from '#client/touch-hud/targeting/skill-control-specs';
import { type SpellControlSpec, spellInSlot } from '#client/touch-hud/targeting/spell-control-specs';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';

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
