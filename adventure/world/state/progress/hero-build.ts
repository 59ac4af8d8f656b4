/*
 * Changes the active hero's build: item presets, summoner spells and skill ranks. The build lives
 * in several places, the player, the roster character and the fight, so each change has to reach
 * those that hold it. Presets exist only in the roster, spells are written to all three, and skill
 * ranks are raised in the action core and copied back.
 */
import { PRESET_LIMITS } from '#adventure/world/characters/build-defaults';
import { actionCore, copyCombatState, pushCooldowns } from '#adventure/world/state/fight/live-sandbox';
import { syncActiveHeroToRoster } from '#adventure/world/state/roster';
import type { WorldState } from '#adventure/world/state/world-state';
import { getItemDef } from '#core/catalogs/item-catalog';
import type { SkillKey } from '#core/model/basics';
import { areRegularSpells } from '#core/sessions/pve-combat-session';

/** Saves the hero's items as a preset. Without a new name, the preset keeps its name. */
export function saveCustomPreset(state: WorldState, index: number, name = ''): boolean {
  const items = state.player.items.filter((id) => id !== null);
  if (!Number.isInteger(index) || index < 0 || index >= PRESET_LIMITS.count || items.length === 0)
    return false;
  const { presets } = syncActiveHeroToRoster(state);
  const plainName = (position: number) => `方案 ${position + 1}`;
  // Fills the gap with empty presets, so saving at index 2 in an empty list first creates three
  // and then replaces the last. This also guarantees that presets[index] exists below.
  while (presets.length <= index) presets.push({ name: plainName(presets.length), items: [] });
  presets[index] = {
    name: (name.trim() || presets[index]!.name || plainName(index)).slice(0, PRESET_LIMITS.nameLength),
    items,
  };
  return true;
}

/** A spell that changes slots keeps its cooldown; a new one takes over that of the one it replaces. */
export function setSummonerSpells(state: WorldState, first: string, second: string): boolean {
  const { player } = state;
  const spells: [string, string] = [first, second];
  // Items may depend on the smite spell in both directions: with it, items that forbid it block
  // the choice; without it, those that require it do.
  const obstacle = spells.includes('s_smite') ? 'forbidsSmite' : 'requiresSmite';
  if (!areRegularSpells(spells) || player.items.some((id) => id && getItemDef(id)?.[obstacle])) return false;
  // Must run before player.spells changes. From [A, B] with cooldowns [30, 0], choosing [C, A]
  // reverses them to [0, 30]: A keeps its 30 and C takes the 0 of B.
  if (first === player.spells[1] || second === player.spells[0]) player.spellCooldowns.reverse();
  player.spells = spells;
  state.getActiveHeroChar().spells = [...spells];
  state.combat?.syncBuild({ spells });
  // Follows syncBuild, so that the reordered cooldowns meet the new spells in their slots.
  pushCooldowns(state);
  return true;
}

export function levelUpSkill(state: WorldState, slot: SkillKey): boolean {
  const sandbox = actionCore(state);
  const { ok } = sandbox.levelUp(slot);
  // The core holds the new rank first; without this copy the player record would still show the
  // old one. A refused level-up copies nothing.
  if (ok) copyCombatState(state, sandbox);
  return ok;
}
