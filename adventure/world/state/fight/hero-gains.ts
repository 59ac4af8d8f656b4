import type { WorldState } from '#adventure/world/state/world-state';
import { addBuffEntry, findBuffByKey } from '#core/combat/unit-loadout';
import { ELIXIR_MODIFIERS, isElixirBuff } from '#core/content/items/elixirs';
import { createRuneState, lastingRuneState } from '#core/content/runes/rune-state';
import { killResistModifiers } from '#core/heroes/kits/jianxian';
import type { BuffEntry } from '#core/model/buffs';
import type { RuneState } from '#core/model/runes';
import type { StatModifiers } from '#core/model/unit-stats';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';

/** What a hero has gathered beyond his build, as plain JSON: his next sandbox, here or on a server, takes it over. */
export interface HeroGains {
  /** Among them an elixir from the item shop. */
  buffs: LastingBuff[];
  runes?: RuneGains;
  counts?: Record<string, number>;
}

/** What heroes' own skills count for good, in the hero's `customState`. */
const LASTING_COUNTS = ['_pkJxWPassiveResist'] as const;

/** How much it strengthens the hero follows from the rules, because a device could claim anything. */
interface LastingBuff extends Pick<BuffEntry, 'key'> {
  persistThroughDeath?: boolean;
  /** Absent for buffs that do not end. */
  leftSec?: number;
}

interface RuneGains
  extends Pick<
    RuneState,
    'nearbyDeaths' | 'bootsDelivered' | 'biscuitsDelivered' | 'permanentBonusHp' | 'permanentBonusMp'
  > {
  stacks: Record<string, number>;
  uniqueVictims: number[];
}

/** A living hero keeps his elixir; other buffs are kept if they outlast his death. */
export function gainsOf({ player, gains, combat }: WorldState): HeroGains | undefined {
  if (!combat) return gains.get(player.heroId);
  const { hero, world } = combat;
  const buffs = hero.buffs
    .filter((buff) => buff.persistThroughDeath || (player.alive && isElixirBuff(buff)))
    .map(({ key, persistThroughDeath, expireAt }) => {
      const leftSec = Number.isFinite(expireAt) ? expireAt - world.timeSec : undefined;
      return { key, persistThroughDeath, leftSec };
    });
  const counts = Object.fromEntries(LASTING_COUNTS.map((key) => [key, Number(hero.customState[key] ?? 0)]));
  return { buffs, counts, runes: hero.runeState ? runeGainsOf(hero.runeState) : undefined };
}

export function restoreGains({ player, gains }: WorldState, { hero, world }: CombatSandbox): void {
  const kept = gains.get(player.heroId);
  if (!kept) return;
  if (kept.runes) {
    const { stacks, uniqueVictims, ...counts } = kept.runes;
    const lists = { stacks: new Map(Object.entries(stacks)), uniqueVictims: new Set(uniqueVictims) };
    hero.runeState = Object.assign(createRuneState(), counts, lists);
  }
  for (const key of LASTING_COUNTS) hero.customState[key] = kept.counts?.[key] ?? 0;
  for (const { leftSec = Infinity, ...buff } of kept.buffs) {
    const modifiers = modifiersOf(buff.key, kept);
    // A new hero already has the bonuses that he is born with.
    if (!modifiers || findBuffByKey(hero, buff.key)) continue;
    const times = { appliedAt: world.timeSec, expireAt: world.timeSec + leftSec };
    addBuffEntry(hero, { id: 0, sourceId: hero.id, stacks: 1, maxStacks: 1, ...buff, ...times, modifiers });
  }
}

function modifiersOf(buffKey: string, { counts }: HeroGains): StatModifiers | undefined {
  if (buffKey !== 'pk_jianxian_w_passive') return ELIXIR_MODIFIERS.get(buffKey);
  return killResistModifiers(counts ?? {});
}

function runeGainsOf(state: RuneState): RuneGains {
  const { stacks, uniqueVictims, nearbyDeaths, bootsDelivered, biscuitsDelivered, ...rest } =
    lastingRuneState(state);
  const { permanentBonusHp, permanentBonusMp } = rest;
  const counts = { nearbyDeaths, bootsDelivered, biscuitsDelivered, permanentBonusHp, permanentBonusMp };
  return { ...counts, stacks: Object.fromEntries(stacks), uniqueVictims: [...uniqueVictims] };
}
