// Whether one processor core can run 15 online matches with ten clients each in real time:
// `npx tsx tools/bench/online-matches.ts [match second]`. Bots control the players' heroes, so that there are
// fights to transmit. The clients share the process and only count bytes, so the load includes their work.
import { setTimeout as sleep } from 'node:timers/promises';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { dialBattle, openBattle } from '#server/testing/online-match';
import { startTestServer } from '#server/testing/test-server';

const MATCHES = 15;
const SECONDS = 8;
const BUDGET_BYTES = 20_000;
const fromSec = Number(process.argv[2] ?? 150);

const local = await startTestServer();
const team = () => Promise.all(Array.from({ length: 5 }, () => local.player()));
const matches = [];
for (let count = 0; count < MATCHES; count++) {
  const people = { blue: await team(), red: await team() };
  const battle = openBattle(local, 'match_5v5', people);
  const { world } = battle;
  while (world.timeSec < fromSec) {
    world.stepTick();
    world.drainEvents();
  }
  matches.push({ battle, people: [...people.blue, ...people.red] });
}

let bytes = 0;
for (const { battle, people } of matches) {
  for (const player of people) {
    const { socket, send } = await dialBattle(local, player, { matchId: battle.matchId });
    socket.on('message', (data: Buffer) => (bytes += data.length));
    send({ t: 'load', progress: 100 });
  }
}
await sleep(2000);

const worlds = matches.map(({ battle }) => battle.world);
for (const { battle } of matches) {
  const { world, players } = battle;
  for (const { playerId } of players) world.ai.setExternalTakeover(playerId, true, world.timeSec, world);
}
const ticks = () => worlds.reduce((sum, { tick }) => sum + tick, 0);
const before = { bytes, ticks: ticks(), cpu: process.cpuUsage(), at: performance.now() };
await sleep(SECONDS * 1000);
const seconds = (performance.now() - before.at) / 1000;
const { user, system } = process.cpuUsage(before.cpu);
const pace = (ticks() - before.ticks) / MATCHES / TICKS_PER_SECOND / seconds;
const perPlayer = (bytes - before.bytes) / MATCHES / 10 / seconds / pace;
console.log(`${pace.toFixed(2)} of real time on ${((user + system) / 1e6 / seconds).toFixed(2)} of a core`);
console.log(
  `${(perPlayer / 1000).toFixed(1)} kB/s a player, ${(perPlayer / BUDGET_BYTES).toFixed(2)} of the budget`,
);
await local.close();
