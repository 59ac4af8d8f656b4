import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { directionTo, groundDistance } from '#adventure/ground-geometry';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { enterOpenWorld, type WorldTraveller } from '#server/testing/world-traveller';

let server: TestServer;
let travellers: WorldTraveller[] = [];
beforeAll(async () => {
  server = await startTestServer();
});
afterEach(() => {
  for (const { socket } of travellers) socket.dispose();
  travellers = [];
});
afterAll(() => server.close());

const STRONG = {
  level: 18,
  items: ['i_ie', null, null, null, null, null],
  skillRanks: { Q: 5, W: 5, E: 5, R: 3 },
};
const strongSave = { heroId: 'pk_jianxian', roster: { pk_jianxian: STRONG } };

async function enter(
  ...args: Parameters<typeof enterOpenWorld> extends [unknown, ...infer Rest] ? Rest : never
) {
  const traveller = await enterOpenWorld(server, ...args);
  travellers.push(traveller);
  return traveller;
}

test('two players see each other come, walk and go, each under its own id', async () => {
  const a = await enter();
  const b = await enter();
  await vi.waitFor(() => expect(a.socket.getVisiblePeers().map(({ name }) => name)).toEqual([b.role.name]));
  const [seen] = b.socket.getVisiblePeers();
  expect(seen).toMatchObject({ id: a.role.roleId, isRealPeer: true });
  a.socket.sendPlayerMove({ x: 12, y: 1, z: -7, facing: 1, flying: false }, 1e9);
  await vi.waitFor(() => expect(seen).toMatchObject({ targetX: 12, targetZ: -7 }));
  a.socket.dispose();
  await vi.waitFor(() => expect(b.socket.getStatus()).toMatchObject({ realPeerCount: 0, peerCount: 3 }));
});

test('two fight one boss: its health is the same for both, and its board names both', async () => {
  const pair = [await enter({ save: strongSave }), await enter({ save: strongSave })];
  const boss = pair[0]!.world.mobs.find(({ isWorldBoss }) => isWorldBoss)!;
  const board = () => pair.map(({ heard }) => heard('onBossUpdate').at(-1)?.[0]);
  for (const { world } of pair) world.teleportTo('taoyuan', boss.x + 3, boss.z + 2);
  const isDone = () => board().every((state) => state && state.leaderboard.length === 2);
  await Promise.all(
    pair.map(({ play, world }) =>
      play(isDone, () => {
        const { x, z } = directionTo(world.player, boss);
        const isFar = groundDistance(world.player, boss) > 5;
        return isFar ? { moveX: x, moveZ: z } : { attack: true, targetId: boss.id, castSkill: 'Q' };
      }),
    ),
  );
  await vi.waitFor(() => expect(board()[0]).toEqual(board()[1]));
  expect(board()[0]!.hp).toBeLessThan(boss.maxHp);
});
