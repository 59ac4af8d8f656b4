/*
 * Applies the effects of items that are used up, hold charges or go on cooldown, looked up by
 * active id. The effect comes first and the price second: a stack, a charge or a cooldown is taken
 * only once the use has succeeded. A ward that can't be placed therefore costs nothing and leaves
 * a recall running.
 */
import { POTION } from '#core/catalogs/item-actives';
import { levelScaledValue } from '#core/combat/stat-growth';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { applyElixir } from '#core/content/items/elixirs';
import { aimedPoint, type ItemEffect, type ItemUse } from '#core/content/items/item-use';
import { DOUBLE_PRESS_SEC } from '#core/model/balance-rules';
import type { Unit, WardKind } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';

/** Potions, elixirs, wards and trinkets, by active id. Each one consumes its own charge or item. */
export const UTILITY_ACTIVES: ReadonlyMap<string, ItemEffect> = new Map<string, ItemEffect>([
  ['act_hp_pot', (use) => drinkPotion(use, { key: 'consumable_hp_pot', health: POTION.health, mana: 0 })],
  ['act_mp_pot', drinkManaPotion],
  ['act_el_iron', drinkElixir],
  ['act_el_sorc', drinkElixir],
  ['act_el_wrath', drinkElixir],
  ['act_ward_stealth', (use) => placeWardItem(use, 'stealth', 180)],
  ['act_ward_control', (use) => placeWardItem(use, 'control', Number.POSITIVE_INFINITY)],
  ['act_sup_ward', (use) => placeChargedWard(use, use.held.itemId === 'i_sup2' ? 210 : 180)],
  ['act_trinket_yellow', (use) => placeChargedWard(use, levelScaledValue(90, 120, use.hero.level))],
  ['act_trinket_red', startScanner],
  ['act_trinket_blue', placeFarsightWard],
]);

/**
 * Spreads the totals over the duration in ticks of one second, the first of them a second after
 * drinking. A total of 150 over 15 s would give 10 per tick.
 */
function drinkPotion(use: ItemUse, potion: { key: string; health: number; mana: number }): CommandCode {
  const { hero, ctx } = use;
  applyBuff(hero, {
    key: potion.key,
    sourceId: hero.id,
    now: ctx.timeSec,
    duration: POTION.durationSec,
    hot: {
      interval: 1,
      nextTickAt: ctx.timeSec + 1,
      healPerTick: potion.health / POTION.durationSec,
      manaPerTick: potion.mana / POTION.durationSec,
    },
  });
  spendConsumable(use);
  return 'OK';
}

function drinkManaPotion(use: ItemUse): CommandCode {
  // Refused before the potion is spent.
  if (use.hero.resourceType !== 'mana') return 'E_BAD_ARG';
  return drinkPotion(use, { key: 'consumable_mp_pot', health: 0, mana: POTION.mana });
}

function drinkElixir(use: ItemUse): CommandCode {
  applyElixir(use.hero, use.active.id, use.ctx.timeSec);
  spendConsumable(use);
  return 'OK';
}

function placeWardItem(use: ItemUse, kind: WardKind, lifetimeSec: number): CommandCode {
  if (!placeWard(use, { kind, lifetimeSec, range: 600, ahead: 300 })) return 'E_OUT_OF_RANGE';
  spendConsumable(use);
  return 'OK';
}

function placeChargedWard(use: ItemUse, lifetimeSec: number): CommandCode {
  const { held } = use;
  // Covers both a count of 0 and an item that has no charges set.
  if (!held.charges) return 'E_COOLDOWN';
  if (!placeWard(use, { kind: 'stealth', lifetimeSec, range: 600, ahead: 300 })) return 'E_OUT_OF_RANGE';
  held.charges--;
  // A brief lock, so that pressing the key twice in a row doesn't spend a second charge.
  held.cooldownRemaining = DOUBLE_PRESS_SEC;
  return 'OK';
}

function placeFarsightWard(use: ItemUse): CommandCode {
  // The const assertion keeps the kind a literal type, which the ward plan requires.
  const ward = { kind: 'farsight', lifetimeSec: Number.POSITIVE_INFINITY, range: 4000, ahead: 1000 } as const;
  if (!placeWard(use, ward)) return 'E_OUT_OF_RANGE';
  use.held.cooldownRemaining = 99;
  return 'OK';
}

function startScanner({ hero, held, ctx }: ItemUse): CommandCode {
  ctx.activateScanner?.(hero, 6, 800);
  held.cooldownRemaining = levelScaledValue(90, 60, hero.level);
  return 'OK';
}

interface WardPlan {
  kind: WardKind;
  lifetimeSec: number;
  range: number;
  /** How far ahead of the hero an unaimed ward stands. */
  ahead: number;
}

/** Returns false when the world allows no ward there. Placing one cancels a recall. */
function placeWard(use: ItemUse, { kind, lifetimeSec, range, ahead }: WardPlan): boolean {
  const { hero, ctx } = use;
  const { x, y } = aimedPoint(use, ahead);
  // A world without ward support returns undefined here and so counts as a refusal.
  if (!ctx.placeWard?.(hero, kind, x, y, lifetimeSec, range)) return false;
  const channel = hero.channelState;
  if (channel?.kind === 'recall') {
    // Cleared before the callback runs, so the callback finds no channel on the hero.
    hero.channelState = null;
    channel.onInterrupt?.('cancel');
  }
  return true;
}

function spendConsumable({ hero, held }: ItemUse): void {
  // If the item is no longer in the inventory, the index is -1, no slot is found there and nothing
  // is consumed.
  consumeItemStack(hero, hero.inventory.indexOf(held));
}

/** Uses up one item of the stack and clears the slot after the last one. */
export function consumeItemStack(hero: Unit, slotIndex: number): void {
  const held = hero.inventory[slotIndex];
  if (!held) return;
  held.stacks--;
  if (held.stacks <= 0) hero.inventory[slotIndex] = null;
}
