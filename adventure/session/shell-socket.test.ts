/*
 * Runs a whole session against `ShellSocket`, with the test in the place of both the app and the
 * server. `enter` builds the session and answers its first requests; then `hear` hands in pushes,
 * `sent` runs a frame of no length and parses its packets, and `pass` lets time go by. Retries and
 * silence are measured in the session's own elapsed time, so frames alone reach them. A welcome
 * can be heard without an `open` before it, which the tests about later behaviour make use of.
 */
import { expect, test, vi } from 'vitest';
import { groundDistance } from '#adventure/common/ground-geometry';
import { AdventureSession } from '#adventure/session/adventure-session';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';

/** A session in the open world. The test plays the part of its server. */
async function enter() {
  const session = new AdventureSession({
    adventure: 'world',
    online: true,
    wsUrl: 'ws://world',
    token: 'key',
  });
  let request: { id: number; path: string } | undefined;
  // Keeps a request until `answer` takes it, because `sent` and `pass` run frames too and would
  // otherwise lose it.
  const frame = (dtSec = 0) => {
    const view = JSON.parse(session.frame(dtSec));
    request = view.adventure.request ?? request;
    return view;
  };
  /** Refuses all other requests that are made before. */
  const answer = async (path: string, reply: object) => {
    for (let isAsked = false; !isAsked; ) {
      const { id, ...asked } = await vi.waitUntil(() => frame() && request);
      // Cleared at once, so that the next turn of the loop waits for a new request instead of
      // answering this one twice.
      request = undefined;
      isAsked = asked.path === path;
      // `reply` is spread last, so its own `ok: false` refuses even the expected request.
      session.response(id, JSON.stringify({ ok: isAsked, ...reply }));
    }
    // One timer turn lets the promises waiting for the reply continue before the test goes on.
    await new Promise((resolve) => setTimeout(resolve));
  };
  await answer('world/character', { character: null });
  await answer('world/roster', { roster: {}, revision: 0 });
  const hear = (message: object) => session.incoming('message', JSON.stringify(message));
  const sent = () => frame().adventure.packets.map((packet: string) => JSON.parse(packet));
  const pass = (seconds: number) => {
    // Short steps matter: one step of the socket either disconnects or reconnects, so a single
    // long frame could not do both.
    for (let time = 0; time < seconds; time += 0.1) frame(0.1);
  };
  return { session, world: session.world as WorldPlayerState, answer, hear, sent, pass };
}

/**
 * The region must be the player's own, or the welcome is ignored. The channel differs from the
 * requested 1 to show that the server's choice is adopted.
 */
const HERE = { regionId: 'taoyuan', channelId: 2 };
const welcome = { t: 'world_welcome', player: { id: 'me', ...HERE }, nearbyPlayers: [] };

test("before the server's welcome only the entry is sent; if it does not come, the connection starts again", async () => {
  const { session, world, hear, sent, pass } = await enter();
  session.incoming('open', '');
  expect(sent()).toMatchObject([{ t: 'enter', token: 'key', regionId: 'taoyuan', channelId: 1 }]);
  // A welcome to another region leaves `serverId` empty, so nothing is sent and the world stays
  // offline.
  hear({ ...welcome, player: { id: 'me', regionId: 'yujing', channelId: 2 } });
  expect([sent(), world.onlineAuthoritative]).toEqual([[], false]);
  hear(welcome);
  expect(sent().map(({ t }: { t: string }) => t)).toEqual(['sync_build', 'ping', 'move']);

  const peer = { id: 'her', heroId: 'lyra', name: '莱拉', x: 1, z: 2, ...HERE };
  // Just the unchanged peer is admitted. The others fail on the player's own id, on channel 3
  // instead of 2, and on a hero outside the native roster.
  for (const change of [{}, { id: 'me' }, { id: 'far', channelId: 3 }, { id: 'odd', heroId: 'nobody' }])
    hear({ t: 'world_player_move', player: { ...peer, ...change } });
  expect([...session.socket.peers.keys()]).toEqual(['her']);

  // Long enough for the silence limit to close epoch 1, but short of the 4 seconds that must
  // follow before epoch 2 opens.
  pass(12.2);
  const { socketEpoch, closeSocketEpoch, connection } = JSON.parse(session.frame(0));
  expect({ socketEpoch, closeSocketEpoch, connection }).toEqual({
    socketEpoch: 1,
    closeSocketEpoch: 1,
    connection: 'reconnecting',
  });
  pass(4.1);
  expect(JSON.parse(session.frame(0))).toMatchObject({ socketEpoch: 2, closeSocketEpoch: 1 });
});

test('friends who fell in one fight rise side by side', async () => {
  const { world, hear, pass } = await enter();
  hear({ ...welcome, nearbyPlayers: [{ id: 'her', heroId: 'lyra', name: '莱拉', x: 40, z: 2, ...HERE }] });
  Object.assign(world.player, { hp: 0, alive: false, respawnTimer: 0.1 });
  pass(0.3);
  expect(world.player.alive).toBe(true);
  const { spawnPoint } = worldRegions.taoyuan;
  // The friend's place at x 40 has no influence: `stepAside` is given the turn derived from the
  // ids, not the positions.
  expect(groundDistance(world.player, spawnPoint)).toBeCloseTo(3.8);
});

test('a skill is sent with its time, because the line may hold up several', async () => {
  const { session, hear } = await enter();
  hear(welcome);
  session.action('learn');
  session.action('cast');
  const { packets } = JSON.parse(session.frame(0.1)).adventure;
  // The session's clock has stood at 0 until this frame of 0.1 seconds, hence `givenSec` 0.1.
  expect(packets.join()).toContain('"t":"cast_skill","slot":"Q","givenSec":0.1');
});

test('a device that was overtaken by another one leaves the world to it', async () => {
  const { session, hear, pass } = await enter();
  hear(welcome);
  hear({ t: 'error', code: 'KICKED_BY_OTHER_LOGIN' });
  session.incoming('close', '');
  // Five seconds exceed the retry delay of 4, so an epoch that is still 1 shows that the blocked
  // visit prevents the reconnection.
  pass(5);
  const { socketEpoch, adventure } = JSON.parse(session.frame(0));
  expect([socketEpoch, adventure.panel]).toEqual([1, 'leave']);
});

test.each([
  ['enters again', { revision: 2 }, ['enter'], null],
  [
    'leaves the world to another device that has saved since',
    { ok: false, errorName: 'VERSION_CONFLICT' },
    [],
    'leave',
  ],
])('a device whose line returns %s', async (_, reply, packets, panel) => {
  const { session, answer, hear, sent, pass } = await enter();
  hear(welcome);
  await answer('world/save', { revision: 1 });
  session.incoming('close', '');
  pass(4.1);
  session.incoming('open', '');
  // A returning device saves before it enters. `enter` is queued only after this reply, and
  // nothing can follow it without a new welcome.
  await answer('world/save', reply);
  expect(sent().map(({ t }: { t: string }) => t)).toEqual(packets);
  expect(session.panel).toBe(panel);
});

test('a claim that is refused without an error name does not keep the world from being saved', async () => {
  const { session, world, answer } = await enter();
  await answer('world/save', { revision: 1 });
  const quest = 'q_taoyuan_foxes';
  Object.assign(world.quests[quest]!, { kills: 3, completed: true });
  // Not awaited yet, because the claim can't finish until the test has answered the save and both
  // reward requests.
  const claim = session.visit!.claim('quest', quest);
  await answer('world/save', { revision: 2 });
  await answer('world/reward', { ok: false });
  await answer('world/reward', { ok: false });
  expect(await claim).toBe(false);
  const save = session.visit!.keeper.save();
  await answer('world/save', { revision: 3 });
  expect(await save).toBe(true);
});

test("the server says when and whom a boss hits; blows of players do not count, nor with the next beast's", async () => {
  const { session, world, hear } = await enter();
  hear(welcome);
  const cast = { castId: 'c1', sourceId: 'boss', ...HERE };
  const telegraph = { ...cast, shape: 'circle', x: 0, z: 0, radius: 5, duration: 2 };
  hear({ t: 'world_boss_telegraph', telegraph });
  expect(JSON.parse(session.frame(0)).effects).toHaveLength(1);
  const hits = [{ targetId: 'me', remainingHp: 100, maxHp: 700, damage: 50 }];
  // The cast id fits but the source does not, so the warning stays and no health is lost.
  hear({ t: 'world_boss_resolve', ...cast, sourceId: 'another', hits });
  expect(world.player.hp).toBeGreaterThan(100);
  hear({ t: 'world_boss_resolve', ...cast, hits });
  expect(world.player.hp).toBe(100);
  expect(session.socket.warnings.live.size).toBe(0);
  const bite = { kind: 'mob_hit', sourceId: 'wolf', targetId: 'me', x: 0, z: 0 };
  hear({ t: 'world_pvp_hit', targetId: 'me', damage: 60, remainingHp: 40, maxHp: 700, wounds: 60 });
  hear({ t: 'world_combat_vfx', event: { ...bite, targetHp: 30, wounds: 70 } });
  // The server has counted 40 after the blow and 30 after the bite. Wounds rise from 60 to 70, so
  // the bite costs 10 and the player keeps 100 - 10 = 90.
  expect(world.player.hp).toBe(90);
});
