/*
 * Grants the item rewards that follow a kill: a speed buff, mana, glory stacks and a longer wrath
 * elixir. The killer is handled first and may profit from any victim, but glory and the elixir
 * need a dead hero. Living heroes who assisted then get half the killer's glory and the same
 * extension.
 */
import { findBuffByKey } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { countItemPassive, resolveActiveUniquePassives } from '#core/content/items/unique-passives';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';

const SOUL_CHASE: StatModifiers = { ms: 60 };
const RING_MANA = 15;
const WRATH_EXTENSION_SEC = 30;

/** Item rewards for the killer and, when a hero died, for those who assisted. */
export function applyItemTakedownPassives(
  killer: Unit | null | undefined,
  victim: Unit,
  assisters: readonly Unit[],
  now: number,
): void {
  if (killer?.kind === 'hero' && killer.alive) rewardKiller(killer, victim, now);
  if (victim.kind !== 'hero') return;
  for (const assister of assisters) {
    if (assister.kind !== 'hero' || !assister.alive) continue;
    gainGlory(assister, resolveActiveUniquePassives(assister), { mejai: 2, seal: 1 });
    extendWrath(assister, now);
  }
}

function rewardKiller(killer: Unit, victim: Unit, now: number): void {
  const passives = resolveActiveUniquePassives(killer);
  if (passives.has('p_phage')) {
    applyBuff(killer, {
      key: 'i_phage_ms',
      sourceId: killer.id,
      now,
      duration: 2,
      modifiers: SOUL_CHASE,
    });
  }
  if (victim.kind === 'minion' && killer.resourceType === 'mana') {
    const mana = RING_MANA * countItemPassive(killer, 'p_doran_ring');
    // The outer maximum keeps mana that already exceeds the limit. Two rings at 90 of 100 mana
    // give min(100, 90 + 30) = 100.
    killer.mp = Math.max(killer.mp, Math.min(killer.stats.maxMp, killer.mp + mana));
  }
  if (victim.kind !== 'hero') return;
  gainGlory(killer, passives, { mejai: 4, seal: 2 });
  extendWrath(killer, now);
}

function gainGlory(hero: Unit, passives: ReadonlySet<string>, gain: { mejai: number; seal: number }): void {
  // With both passives only this branch counts; 23 stacks plus 4 stop at 25.
  if (passives.has('p_glory_mejai')) hero.gloryStacks = Math.min(25, hero.gloryStacks + gain.mejai);
  else if (passives.has('p_glory_seal')) hero.gloryStacks = Math.min(10, hero.gloryStacks + gain.seal);
  else return;
  hero.dirtyStats = true;
}

function extendWrath(hero: Unit, now: number): void {
  const wrath = findBuffByKey(hero, 'elixir_wrath');
  // A buff that has run out may still be listed and must not be revived.
  if (wrath && wrath.expireAt > now) wrath.expireAt += WRATH_EXTENSION_SEC;
}
