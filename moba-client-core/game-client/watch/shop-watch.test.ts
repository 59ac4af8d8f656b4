/*
 * Runs shop orders through a staged battle and checks what the player is told about them. Orders
 * go out through the client, `play` lets the match run on, and spies on the HUD collect the
 * feedback that the client derives from the changed inventory. The last test instead blocks the
 * way to the host, to check how long an unanswered order holds back further taps.
 */
import { expect, test, vi } from 'vitest';
import { buyRecommended } from '#client/game-client/touch/touch-items';
import { StagedBattle } from '#client/testing/staged-battle';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { WireOrder } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

const buy = (id: string): WireOrder => ({ type: WireCommandType.Buy, itemId: getItemNumericId(id) });

test('every purchase and sale is reported once, with its slot and its gold', async () => {
  const battle = await new StagedBattle({ hero: { level: 12, gold: 9000 } }).connect();
  const told = vi.spyOn(battle.client.hud, 'pushShopFeedback');
  // Twelve orders lead to eleven reports, because using an item is not a trade.
  const visit: WireOrder[] = [
    buy('i_boots'),
    buy('i_boot_swift'),
    buy('i_ench_alac'),
    buy('c_vward'),
    buy('c_vward'),
    { type: WireCommandType.Sell, invSlot: 1 },
    buy('c_el_iron'),
    { type: WireCommandType.UseItem, slot: 8 },
    { type: WireCommandType.SwapItem, slotA: 0, slotB: 3 },
    buy('t_red'),
    { type: WireCommandType.Sell, invSlot: 3 },
    { type: WireCommandType.Undo },
  ];
  for (const order of visit) {
    battle.client.sendCommand(order);
    // Each order gets its own stretch of play, since one comparison of inventories yields at most
    // one deal.
    battle.play(0.4);
  }
  // The sale at the end returns 945, which is 70% of the 300 + 600 + 450 spent on boots, upgrade
  // and enchantment. The swap is reported with `slotB`, hence slot 3.
  expect(told.mock.calls.map(([deal]) => `${deal.kind} ${deal.slotIndex}: ${deal.messageEn}`)).toEqual([
    'buy 0: Bought Cloudwalk Sandals (-300g)',
    'upgrade 0: Upgraded to Windtreader Boots (-600g)',
    'enchant 0: Enchanted Alacrity (-450g)',
    'buy 1: Bought Control Ward (-75g)',
    'buy 1: Bought Control Ward ×2 (-75g)',
    'sell 1: Sold Control Ward (+52g)',
    'buy 2: Bought Elixir of Iron (-500g)',
    'swap 3: Swapped item slots',
    'trinket 6: Equipped Sweeping Compass',
    'sell 3: Sold Windtreader Boots (+945g)',
    'undo 3: Undid last shop action (-945g)',
  ]);
  // A recognised deal takes its order off the list. One left behind could be matched with a later
  // change.
  expect(battle.client.commands.pendingShop.list).toEqual([]);
});

test.each([
  ["the bridge's fountain", 'aram'],
  ['a fountain that burns in the ring', 'royale'],
])('a player who has left %s is told when shopping is possible again', async (_, modeId) => {
  const battle = await new StagedBattle({ modeId, hero: { gold: 9000 } }).connect();
  const { client, host, hero } = battle;
  if (client.royaleZone) client.royaleZone.phaseIndex = 2;
  const told = vi.spyOn(client.hud, 'pushShopFeedback');
  // The hero is moved in the host's world, so it is the match that refuses the order.
  host.world.setUnitPosition(hero.id, hero.x + 2000, hero.y);
  battle.play(0.5);
  client.sendCommand(buy('i_boots'));
  battle.play(0.5);
  expect(told).toHaveBeenCalledWith(
    expect.objectContaining({ messageEn: 'In this mode you shop again when you die' }),
  );
});

test('an item bought together with another one is reported with its own price', async () => {
  const battle = await new StagedBattle({ hero: { gold: 900 } }).connect();
  const told = vi.spyOn(battle.client.hud, 'pushShopFeedback');
  for (const id of ['i_boots', 'c_vward']) battle.client.sendCommand(buy(id));
  // Both orders arrive within one stretch of play. The gold falls by 375, but the report names the
  // item ordered last, with its own 75.
  battle.play(0.4);
  expect(told.mock.calls.map(([{ messageEn }]) => messageEn)).toEqual(['Bought Control Ward (-75g)']);
});

test('boots that a rune gives are not called bought', async () => {
  const battle = await new StagedBattle().connect();
  const { client, hero } = battle;
  const told = vi.spyOn(client.hud, 'pushShopFeedback');
  hero.runePage = { ...hero.runePage!, secondaryMinors: ['r_m_boots'] };
  // No order is pending and no gold is spent when the boots appear, which is what marks them as a
  // gift.
  hero.runeState!.bootsUnlockAt = 0;
  battle.play(2);
  expect(told.mock.calls.map(([{ messageEn }]) => messageEn)).toEqual(['Cloudwalk Sandals for free']);
});

test('an elixir is used at once if there is no room for it', async () => {
  const battle = await new StagedBattle({ hero: { level: 12, gold: 9000 } }).connect();
  const toast = vi.spyOn(battle.client.mobileHud, 'showToast');
  // Six daggers fill the bag, so the elixir finds no free slot.
  for (const id of [...Array<string>(6).fill('i_dag'), 'c_el_iron']) {
    battle.client.sendCommand(buy(id));
    battle.play(0.4);
  }
  expect(toast).toHaveBeenLastCalledWith('已立即服用【钢铁合剂】 (-500 金)', 'success', 2000);
});

test('an offer tapped again and again during a stall of the line is bought once, and is open again if the order was lost', async () => {
  const battle = await new StagedBattle({ hero: { gold: 9000 } }).connect();
  const { client, host, platform } = battle;
  // The mocked call passes nothing on, so the host never receives the order.
  const send = vi.spyOn(host, 'sendCmdBatch').mockReturnValue();
  const itemNumId = getItemNumericId('i_long');
  const offer = { itemId: 'i_long', itemNumId, name: '', cost: 350, affordable: true, owned: false };
  const tap = () => buyRecommended(client, offer);
  // Ten taps, 500 ms apart, cover 5000 ms. That is longer than the 3500 ms after which an order
  // expires, yet it must not expire while no new tick arrives.
  for (let tapped = 0; tapped < 10; tapped++) {
    tap();
    platform.advanceTime(500);
    client.stepFrame(0);
  }
  expect(send).toHaveBeenCalledTimes(1);
  // New ticks arrive again, the old order is dropped, and the next tap may send.
  battle.play(4);
  tap();
  expect(send).toHaveBeenCalledTimes(2);
});
