/*
 * Plays an hour of matches at full speed while players move between lobby, battle and open world:
 *
 *   npx tsx tools/bench/server-soak.ts [match minutes]
 *
 * After each match all players leave. Neither the heap that remains after a garbage collection nor the time
 * of an ordinary request should grow. The players run in the same process, so the figures include what they
 * leave behind.
 */
import { setImmediate as breathe, setTimeout as sleep } from 'node:timers/promises';
import { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import { WORLD_WS_PATH } from '#adventure/visit/world-messages';
import { LobbyClient } from '#app/online/link/lobby-client';
import { arenaOf } from '#server/battles/arena';
import type { Battle } from '#server/battles/battle';
import { dialBattle } from '#server/testing/online-match';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { usedHeapMb } from './used-heap.ts';

const PEOPLE = 4;
const REQUESTS = 300;
const STEP_SEC = 0.2;
const minutes = Number(process.argv[2] ?? 60);

const local = await startTestServer();
const { server, url } = local;
const arena = arenaOf(server);
const table: object[] = [];
let playedSec = 0;
await tellFigures();
while (playedSec < minutes * 60) {
  playedSec += await playRound();
  await tellFigures();
}
console.table(table);
await local.close();

/**
 * Four new players queue and play a match, four others explore the open world, and then all leave. Returns
 * the length of the match.
 */
async function playRound(): Promise<number> {
  const [fighters, wanderers] = [await arrive(), await arrive()];
  const lobbies = await queueTogether(fighters);
  const worlds = await Promise.all(wanderers.map(enterWorld));
  // Nobody picks a hero, so the draft continues when its timer runs out.
  for (; arena.running.length === 0; server.clock.advance(4000)) await sleep(50);
  const battle = arena.running[0]!;
  const { world, matchId } = battle;
  const sockets = await Promise.all(fighters.map((player) => fight(battle, player)));
  while (!battle.over && arena.battles.has(matchId)) {
    battle.step(STEP_SEC);
    const angle = world.timeSec / 10;
    const pose = { x: 9 * Math.cos(angle), y: 0, z: 9 * Math.sin(angle), facing: angle, flying: false };
    for (const each of worlds) each.sendPlayerMove(pose, performance.now());
    await breathe();
  }
  if (!battle.over) throw new Error('The match was broken off');
  for (const socket of sockets) socket.terminate();
  for (const lobby of lobbies) lobby.disconnect();
  for (const each of worlds) each.dispose();
  await sleep(300);
  // The server forgets disconnected players after a while.
  server.clock.advance(60_000);
  await sleep(600);
  return world.timeSec;
}

function arrive(): Promise<TestPlayer[]> {
  return Promise.all(Array.from({ length: PEOPLE }, () => local.player()));
}

/** They queue as one party, so that they get into the same match. */
async function queueTogether(players: readonly TestPlayer[]): Promise<LobbyClient[]> {
  let code = '';
  const lobbies = players.map(({ client, role }) => {
    const lobby = new LobbyClient(client, () => role.regionId);
    lobby.setCallbacks({
      onParty: (party) => {
        code = party?.code ?? code;
      },
      // The check is reported again when others accept, possibly after it has ended.
      onReady: (check) => void (check && !check.meAccepted && lobby.acceptReady().catch(() => {})),
    });
    return lobby;
  });
  await Promise.all(lobbies.map((lobby) => lobby.connect()));
  const [leader, ...mates] = lobbies;
  await leader!.createParty('match_5v5');
  for (const mate of mates) {
    await mate.joinPartyByCode(code);
    await mate.sendPartyChat('来了');
    await mate.setPartyReady(true);
  }
  await leader!.startQueue();
  return lobbies;
}

async function enterWorld({ client, role }: TestPlayer): Promise<WorldSocketClient> {
  const socket = new WorldSocketClient(
    {
      account: client,
      regionId: 'taoyuan',
      playerInfo: { name: role.name, heroId: 'pk_jianxian', level: 1 },
      url: url.replace('http', 'ws') + WORLD_WS_PATH,
    },
    {},
  );
  await socket.connectIfAuthenticated();
  return socket;
}

/** Bots control the players' heroes, so that there are fights to transmit. */
async function fight({ matchId, world, players }: Battle, player: TestPlayer) {
  const { socket, send } = await dialBattle(local, player, { matchId });
  send({ t: 'load', progress: 100 });
  const { playerId } = players.find(({ accountId }) => accountId === player.accountId)!;
  while (!players.every(({ isLoaded }) => isLoaded) && world.tick === 0) await sleep(10);
  world.ai.setExternalTakeover(playerId, true, world.timeSec, world);
  return socket;
}

async function tellFigures(): Promise<void> {
  const { client } = await local.player();
  const times: number[] = [];
  for (let count = 0; count < REQUESTS; count++) {
    const asked = performance.now();
    await client.roles();
    times.push(performance.now() - asked);
  }
  times.sort((a, b) => a - b);
  const timeAt = (share: number) => Number(times[Math.floor(share * times.length)]!.toFixed(1));
  const { rss } = process.memoryUsage();
  table.push({
    minutes: Math.round(playedSec / 60),
    heapMb: usedHeapMb(),
    residentMb: Math.round(rss / 1e6),
    requestMs: timeAt(0.5),
    slowestMs: timeAt(0.99),
  });
  console.log(JSON.stringify(table.at(-1)));
}
