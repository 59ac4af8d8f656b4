import { removeBuffsWhere } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import type { BuffEntry } from '#core/model/buffs';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';

const ELIXIR_DURATION_SEC = 180;

/** Buffs of the elixirs by active id. Their other effects check for the buff keys. */
const ELIXIRS: ReadonlyMap<string, { key: string; modifiers: StatModifiers }> = new Map([
  ['act_el_iron', { key: 'elixir_iron', modifiers: { hp: 300, tenacity: 0.25 } }],
  ['act_el_sorc', { key: 'elixir_sorc', modifiers: { ap: 50, mpRegen5: 15 } }],
  ['act_el_wrath', { key: 'elixir_wrath', modifiers: { ad: 30 } }],
]);

/** The modifiers of each elixir by the key of its buff. */
export const ELIXIR_MODIFIERS: ReadonlyMap<string, StatModifiers> = new Map(
  [...ELIXIRS.values()].map(({ key, modifiers }) => [key, modifiers]),
);

export function isElixirBuff({ key }: Pick<BuffEntry, 'key'>): boolean {
  return key.startsWith('elixir_');
}

export function isElixirActive(activeId: string | undefined): boolean {
  return activeId?.startsWith('act_el_') === true;
}

/** Drinks an elixir. It replaces the one that is already active. */
export function applyElixir(unit: Unit, activeId: string, timeSec: number): void {
  removeBuffsWhere(unit, isElixirBuff);
  const elixir = ELIXIRS.get(activeId);
  if (!elixir) return;
  applyBuff(unit, {
    key: elixir.key,
    sourceId: unit.id,
    now: timeSec,
    duration: ELIXIR_DURATION_SEC,
    modifiers: elixir.modifiers,
  });
}
