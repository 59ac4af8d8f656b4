/*
 * Tests trades with the server's auction house against a running test server whose replies get
 * lost or delayed. `visit` loads a player's save from the account and builds just the parts of an
 * open world that the tested actions use. Both tests share the server, so its market carries over
 * from one to the other, while each test creates players of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createStore } from 'zustand';
import { buyAuctionListing, listMaterial } from '#adventure/open-world/actions/auction';
import { contributeToSect } from '#adventure/open-world/actions/pavilion';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { CloudSaves } from '#adventure/save/cloud-saves';
import { SaveKeeper } from '#adventure/save/save-keeper';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

async function visit({ client, accountId }: TestPlayer) {
  const cloud = new CloudSaves(client, accountId);
  // This device remembers nothing, so a later visit sees only what the account has stored.
  const device = { read: () => null, write: () => {} };
  const save = await cloud.load(device, { heroId: 'pk_jianxian', playerName: '' });
  const world = new WorldPlayerState({ save, now: Date.now });
  const keeper = new SaveKeeper({
    ...{ world, device, cloud },
    isClaiming: () => false,
    onFailure: () => {},
    loadAgain: () => {},
  });
  // Collects both notices and toasts, since a refused trade may be shown as either.
  const notices: string[] = [];
  const open = {
    ...{ world, keeper },
    setup: { cloud, onToast: (message: string) => void notices.push(message) },
    store: createStore(() => ({ auction: null })),
    isDealing: false,
    notice: (_zh: string, en: string) => void notices.push(en),
    publish: () => {},
    save: () => void keeper.save(true),
  } as unknown as OpenWorld;
  return { open, notices, list: () => listMaterial(open, 'spirit_herb', { quantity: 1, unitPrice: 20 }) };
}

test('goods are on the market once and leave the bag once, however often the reply is lost', async () => {
  const player = await server.player();
  const first = await visit(player);
  // One lost answer per request must go unnoticed: the player sees a single message of success.
  interfere(player.client, 'lose the answer', { to: '/create', times: 1 });
  interfere(player.client, 'lose the answer', { to: '/auction', times: 1 });
  const herbs = first.open.world.player.materials.spirit_herb;
  await first.list();
  expect(first.notices).toEqual(['Listed on Server Auction House']);

  interfere(player.client, 'lose the answer', { to: '/create', times: 3 });
  await first.list();
  expect(first.notices).toHaveLength(2);
  // The second save confirms that the goods have left the bag, after which nothing in the world tells so.
  await first.open.keeper.save(true);
  await first.open.keeper.save(true);
  // A fresh visit starts from the stored save, as after reloading the page.
  const again = await visit(player);
  await again.list();
  await again.open.keeper.save(true);
  const { listings, wallet } = await player.client.worldAuctions();
  // `list` was called three times, but the attempt after the lost answers must not bring a third
  // listing. Bag and wallet agree on two herbs less.
  expect(listings).toHaveLength(2);
  expect([again.open.world.player.materials.spirit_herb, wallet.materials.spirit_herb]).toEqual([
    herbs - 2,
    herbs - 2,
  ]);
});

test('stones that pay at the market cannot be given to the sect meanwhile', async () => {
  await (await visit(await server.player())).list();
  const player = await server.player();
  const { open } = await visit(player);
  const { world, keeper } = open;
  // Exactly the price of one listing here, so the stones suffice for the purchase or the gift, but
  // not for both.
  world.player.spiritStones = 20;
  await keeper.save(true);
  let giving: Promise<void> | undefined;
  const delay = async (send: () => Promise<Response>) => {
    // The gift starts once, during the first save that the purchase makes. The interference is set
    // up after the save above, which would otherwise trigger it too early.
    giving ??= contributeToSect(open, 20);
    // Saves are long, so shorter requests overtake them.
    await new Promise((resolve) => setTimeout(resolve, 50));
    return send();
  };
  interfere(player.client, delay, { to: '/save' });
  const [listing] = (await player.client.worldAuctions()).listings;
  const herbs = world.player.materials.spirit_herb;
  await buyAuctionListing(open, listing!.id);
  // The gift must have been decided before the checks, or a late contribution would be missed.
  await giving;
  expect(world.player).toMatchObject({ spiritStones: 0, materials: { spirit_herb: herbs + 1 } });
  expect(world.sect.contribution).toBe(0);
});
