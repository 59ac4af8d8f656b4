/*
 * Exercises the saved open world against a running test server: saving and restoring, rewards,
 * bounties and the market. A test usually enters the world, changes the state on the device, saves
 * it, and compares the device with what the server has stored. A save names the revision that it
 * builds on, and one that builds on an outdated revision is refused. The tests share one server,
 * so the clock and the listings have to be put back by whoever changes them for others.
 */
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { RewardClaimer } from '#adventure/save/reward-claimer';
import { markOf } from '#adventure/save/save-marks';
import { SaveRevisionWriter } from '#adventure/save/save-revision-writer';
import { type WorldQuest, worldQuests } from '#adventure/world/catalog/quests';
import { takeTrades } from '#adventure/world/state/progress/auction-trades';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ApiClient } from '#app/account/api-client';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { DAY_MS, economyDayStart } from '#shared/economy/economy-day';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  // Starts the server's clock exactly at the beginning of an economy day, so that a run shortly
  // before the real change of day doesn't cross it.
  server.server.clock.set(economyDayStart(Date.now()) + DAY_MS);
});
afterAll(() => server.close());

/** A player in the open world, whose progress is saved on the server. */
async function enterWorld(known?: ApiClient) {
  const client = known ?? (await server.player()).client;
  const { character: save } = await client.worldCharacter();
  const world = new WorldPlayerState({ save, now: Date.now });
  // Without a stored save, the count begins at 0. With one, the writer has to continue from its
  // revision, or the first save would be a conflict.
  const writer = new SaveRevisionWriter((await client.worldRoster()).revision ?? 0);
  const write = () => writer.write((revision) => client.worldSave(world.serialize(), revision));
  return { client, world, writer, save: () => write().then(() => true) };
}

test('a save is restored completely, a lost response can be requested again, and an older device overwrites nothing', async () => {
  const { client, world, save } = await enterWorld();
  world.player.spiritStones = 777;
  await save();
  const second = await enterWorld(client);
  expect(second.world.player.spiritStones).toBe(777);

  const data = world.serialize();
  const reply = await client.worldSave(data, 1);
  // The server is at revision 2 by now, yet the same data for revision 1 gets the same reply
  // instead of a conflict.
  expect(await client.worldSave(data, 1)).toEqual(reply);
  // This device read revision 1 when it entered. The server has moved on to 2 since then, so its
  // save must fail.
  second.world.player.spiritStones = 1;
  await expect(second.save()).rejects.toMatchObject({ errorName: 'VERSION_CONFLICT' });
  // The revision is the current one, so that only the content can be the reason for the refusal.
  await expect(client.worldSave({ ...data, materials: 'none' }, 2)).rejects.toThrow();
  expect((await client.worldCharacter()).character).toMatchObject({ revision: 2, spiritStones: 777 });
  // Where clocks are coarse, two saves in a row may be equal.
  expect(await client.worldSave(data, 2)).toMatchObject({ revision: 3 });
});

test('a save is stored as the game wrote it, without anything that the game cannot have written', async () => {
  const { client, world } = await enterWorld();
  for (const heroId of HERO_DATA_TABLE.keys()) world.switchHero(heroId);
  world.player.spiritStones = 500;
  world.craftRecipe('qi_elixir');
  // Takes the form that a request can carry. It is also a copy, which later changes to the world
  // cannot reach.
  const written = JSON.parse(JSON.stringify(world.serialize()));
  const { roster } = written;
  // Adds an unknown field to a known hero and an unknown hero. The request below also has an
  // unknown field at the top level.
  const invented = { ...roster, lyra: { ...roster.lyra, diary: 'x' }, nobody: roster.lyra };
  await client.worldSave({ ...written, roster: invented, notes: ['x'] }, 0);
  const { character } = await client.worldCharacter();
  expect(character).toEqual({ ...written, revision: 1, oneTimeClaims: [], mark: markOf(written) });
});

test('a reward is paid once, however often its response is lost', async () => {
  const { client, world, writer, save } = await enterWorld();
  const [quest, next, last] = worldQuests.values();
  const claimer = new RewardClaimer();
  const reward = { kind: 'quest', id: quest!.id } as const;
  const { fetch: real } = client.device;
  let lost = 0;
  client.device.fetch = async (...request) => {
    const response = await real(...request);
    // Only reward requests count down, and the server has already handled them here. With lost =
    // 2, the first response becomes a network error (lost is 1), the second is cut to 20
    // characters (lost is 0), and the third arrives whole. With lost = 1, the first one is cut.
    if (!String(request[0]).endsWith('/world/reward') || lost-- <= 0) return response;
    if (lost > 0) throw new TypeError('Failed to fetch');
    return new Response((await response.text()).slice(0, 20), response);
  };
  const claim = () => claimer.claim(world, reward, { writer, save, post: client.worldReward });
  const purse = async () => {
    const { character } = await client.worldCharacter();
    // The last entry tells whether the writer still knows the stored revision; otherwise the next
    // save would be refused.
    return [world.player.spiritStones, character!.spiritStones, character!.revision === writer.revision];
  };

  await expect(claim()).rejects.toMatchObject({ errorName: 'TASK_NOT_COMPLETE' });
  Object.assign(world.quests[quest!.id]!, { kills: quest!.targetKills, completed: true });
  lost = 2;
  await expect(claim()).rejects.toMatchObject({ errorName: 'INTERNAL', status: 200 });
  expect(await claim()).toBe(true);
  const stones = quest!.rewardSpiritStones;
  expect(await purse()).toEqual([stones, stones, true]);

  const claimLater = ({ id, targetKills }: WorldQuest) => {
    Object.assign(world.quests[id]!, { kills: targetKills, completed: true });
    return claimer.claim(world, { kind: 'quest', id }, { writer, save, post: client.worldReward });
  };
  lost = 1;
  expect(await claimLater(next!)).toBe(true);
  const both = stones + next!.rewardSpiritStones;
  expect(await purse()).toEqual([both, both, true]);

  // Two lost responses are more than one claim can bear, and nobody repeats this claim. The
  // ordinary save after it must still leave the reward in both purses, even though a drill is
  // running.
  lost = 2;
  await expect(claimLater(last!)).rejects.toThrow();
  world.startQuestReplayDrill(quest!.id);
  await save();
  world.stopQuestReplayDrill();
  const all = both + last!.rewardSpiritStones;
  expect(await purse()).toEqual([all, all, true]);

  // The device pretends that it has not received the reward yet.
  world.quests[quest!.id]!.claimed = false;
  // With this trace gone as well, the refusal has to come from what the server remembers.
  world.saveMetadata.oneTimeClaims = [];
  await expect(claim()).rejects.toMatchObject({ errorName: 'TASK_CLAIMED' });
});

test('after the clock was a day ahead, its bounties count as done today, and can be done again tomorrow', async () => {
  const { clock } = server.server;
  const now = clock.now();
  // Also runs when the test fails, so that later tests don't get a shifted clock.
  onTestFinished(() => clock.set(now));
  const claimIn = async ({ client, world, writer, save }: Awaited<ReturnType<typeof enterWorld>>) => {
    world.setRewardDay((await client.worldSave(world.serialize(), writer.revision)).character.dailyKey);
    // The save above bypassed the writer. Without this step, the claim would save with an outdated
    // revision.
    writer.revision++;
    const bounty = world.bounties[0]!;
    bounty.progress = 999;
    return new RewardClaimer().claim(
      world,
      { kind: 'bounty', id: bounty.id },
      { writer, save, post: client.worldReward },
    );
  };
  clock.set(now + DAY_MS);
  const ahead = await enterWorld();
  expect(await claimIn(ahead)).toBe(true);
  clock.set(now);
  const today = await enterWorld(ahead.client);
  expect(today.world.bounties[0]).toMatchObject({ claimed: true });
  await today.save();
  // This is the same moment as that of the first claim. It can succeed again only because the
  // claim was counted for the day to which the clock had returned.
  clock.set(now + DAY_MS);
  expect(await claimIn(await enterWorld(ahead.client))).toBe(true);
});

test('if two players buy at once, one gets the goods, and no stones are lost or duplicated', async () => {
  const [seller, ...buyers] = await Promise.all([enterWorld(), enterWorld(), enterWorld()]);
  const everybody = [seller, ...buyers];
  for (const { world, save } of everybody) {
    world.player.spiritStones = 100;
    world.player.materials.star_iron = 2;
    await save();
  }
  const listing = {
    sellerName: '',
    itemType: 'material',
    itemId: 'star_iron',
    quantity: 2,
    unitPrice: 40,
  } as const;
  const { listingId } = await seller.client.worldCreateAuction(listing);
  // The save still shows two pieces of star iron, but both are already tied up in the first
  // listing.
  await expect(seller.client.worldCreateAuction(listing)).rejects.toMatchObject({
    errorName: 'ITEM_NOT_OWNED',
  });
  const deals = await Promise.allSettled(buyers.map(({ client }) => client.worldBuyAuction(listingId)));
  expect(deals.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected']);
  const buyer = buyers[deals.findIndex(({ status }) => status === 'fulfilled')]!;
  // The buyer repeats the request, because the response was lost.
  expect(await buyer.client.worldBuyAuction(listingId)).toMatchObject({ grossPrice: 80 });

  for (const { client, world, save } of everybody) {
    const { trades, wallet } = await client.worldAuctions();
    takeTrades(world, trades);
    // Open trades are sent with each reading until a save includes them, so taking them twice must
    // change nothing.
    takeTrades(world, trades);
    const { spiritStones, materials } = world.player;
    expect({ stones: spiritStones, materials }).toEqual(wallet);
    await save();
    expect(await client.worldAuctions()).toMatchObject({ wallet, trades: [] });
  }
  const held = everybody.map(({ world: { player } }) => [player.spiritStones, player.materials.star_iron]);
  // The buyer pays 2 × 40 = 80 and keeps 20; the seller receives 76 of it. Without a comparison
  // function, the rows are sorted as text, which puts "20,4" after "176,0".
  expect(held.toSorted()).toEqual([
    [100, 2],
    [176, 0],
    [20, 4],
  ]);
});

test('a seller with many goods does not hide those of others', async () => {
  const { client, save } = await enterWorld();
  await save();
  const goods = { sellerName: '', itemType: 'material', itemId: 'spirit_herb', unitPrice: 20 } as const;
  const { listingId } = await client.worldCreateAuction({ ...goods, quantity: 1 });
  const hoarder = await server.player();
  const sql = `INSERT INTO world_listings (seller_id, seller_name, item_id, quantity, unit_price)
               VALUES (?, '', 'star_iron', 1, 40)`;
  // Written directly to the table, because the hoarder owns no such goods. The listing that must
  // stay visible is older than these 150.
  for (let count = 0; count < 150; count++) server.server.db.run(sql, hoarder.accountId);
  const { listings } = await (await server.player()).client.worldAuctions();
  expect(listings.map(({ id }) => id)).toContain(listingId);
  server.server.db.run('DELETE FROM world_listings WHERE seller_id = ?', hoarder.accountId);
});

test('goods withdrawn from the market are returned, even to a world that was not open', async () => {
  const { client, save } = await enterWorld();
  await save();
  const listing = {
    sellerName: '',
    itemType: 'material',
    itemId: 'spirit_herb',
    quantity: 3,
    unitPrice: 20,
  } as const;
  const { listingId } = await client.worldCreateAuction(listing);
  const later = await enterWorld(client);
  // Listing three herbs leaves none, so a new world begins with exactly three.
  expect(later.world.player.materials.spirit_herb).toBe(0);
  await client.worldCancelAuction(listingId);
  await client.worldCancelAuction(listingId);
  // This device loaded its world while the herbs were listed and saves a count of 0. That must not
  // erase the return, and cancelling twice must not make it six.
  await later.save();
  expect((await enterWorld(client)).world.player.materials.spirit_herb).toBe(3);
});
