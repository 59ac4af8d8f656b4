/*
 * Players kill mobs online, over a bad connection, until enough have died:
 *
 *   npx tsx tools/world-hunt.ts [kills]
 *
 * One player hunts alone, two hunt together in another channel. Fails if anybody is not rewarded exactly once for
 * each death the player has a share in.
 */
import type { WorldMob } from '#adventure/world/state/world-records';
import { openSlowLine } from '#server/testing/slow-line';
import { startTestServer } from '#server/testing/test-server';
import { enterOpenWorld, type WorldTraveller } from '#server/testing/world-traveller';
import { areasOf } from '#server/world/areas';
import { print } from './terminal/report-text';
import { Traveller } from './world-journey/traveller';

const LINE = { pingMs: 100, loss: 0.02, lifeMs: 60_000 };
const STEP_MS = 1000 / 30;
const RECONNECT_STEPS = 60;
const SETTLE_STEPS = 300;
const HUNTER = { level: 12, skillRanks: { Q: 5, W: 2, E: 3, R: 2 } };

const wanted = Number(process.argv[2] ?? 200);
const server = await startTestServer();
const line = await openSlowLine(server.url, LINE);
const save = { heroId: 'pk_jianxian', roster: { pk_jianxian: HUNTER } };
interface Hunter {
  player: WorldTraveller;
  mind: Traveller;
  paid: string[];
  /** Killed while the connection was lost. */
  alone: string[];
  owed: string[];
  /** Since when each mob should be dead by this player's own hits. */
  felledAt: Map<string, number>;
  waits: number[];
}

const hunters: Hunter[] = [];
for (const channelId of [1, 2, 2]) {
  const player = await enterOpenWorld(server, { channelId, save, lineUrl: line.url });
  hunters.push({
    player,
    mind: new Traveller(player.world),
    paid: [],
    alone: [],
    owed: [],
    felledAt: new Map(),
    waits: [],
  });
}

const areas = [1, 2].map((channelId) => areasOf(server.server).open({ regionId: 'taoyuan', channelId }));
const dead = new Set<WorldMob>();
let deaths = 0;
let breaks = 0;

/** Keeps the server's own account of who must be rewarded. */
function watch(): void {
  for (const area of areas) {
    for (const mob of area.mobs) {
      if (mob.alive) dead.delete(mob);
      if (mob.alive || dead.has(mob)) continue;
      dead.add(mob);
      deaths++;
      for (const { player, owed } of hunters) if (area.hasShare(player.role, mob)) owed.push(mob.id);
    }
  }
}

/** The third player helps the second one. */
function isPrey({ id, isWorldBoss }: WorldMob, player: WorldTraveller): boolean {
  const [, leader, helper] = hunters;
  const { world } = leader!.player;
  const shared = world.mobs.find((mob) => mob.alive && mob.id === world.player.activeTargetId);
  return player === helper!.player && shared ? id === shared.id : !isWorldBoss;
}

function hunt({ player, mind, paid, alone, felledAt, waits }: Hunter, step: number, isOver: boolean): void {
  const { world, socket } = player;
  const isOnline = world.onlineAuthoritative;
  if (!isOnline && step % RECONNECT_STEPS === 0) {
    breaks++;
    void socket.connectIfAuthenticated();
  }
  // A hero who is left alone would finish the last order. Walking ends it.
  const input = isOnline && !isOver ? mind.hunt((mob) => isPrey(mob, player)) : { moveX: 0.1 };
  for (const { kind, targetId = '' } of player.step(input)) {
    if (kind !== 'kill') continue;
    if (isOnline) paid.push(targetId);
    else alone.push(targetId);
    if (felledAt.has(targetId)) waits.push(step - felledAt.get(targetId)!);
    felledAt.delete(targetId);
  }
  for (const { id, hp } of world.mobs) {
    if (hp > 1) felledAt.delete(id);
    else if (!felledAt.has(id)) felledAt.set(id, step);
  }
}

for (let step = 0, left = SETTLE_STEPS; left > 0; step++) {
  watch();
  const isOver = deaths >= wanted;
  if (isOver) left--;
  for (const hunter of hunters) hunt(hunter, step, isOver);
  if (step % 900 === 0) print(`${Math.round(step / 30)} s: ${deaths} deaths`);
  await new Promise((resolve) => setTimeout(resolve, STEP_MS));
}

const count = (ids: string[], id: string) => ids.filter((other) => other === id).length;
const sorted = (ids: string[]) => ids.toSorted().join();
let isRight = true;
for (const [index, { owed, paid, alone, waits }] of hunters.entries()) {
  // What died on a lost connection is only owed if the server saw it die, too.
  const known = alone.filter((id) => count(owed, id) > count(paid, id));
  isRight &&= sorted(owed) === sorted([...paid, ...known]);
  const wait = waits.toSorted((a, b) => a - b).map((steps) => (steps / 30).toFixed(1));
  const at = (share: number) => wait[Math.floor(share * (wait.length - 1))];
  const delay = `${at(0.5)} s after the last hit (90 %: ${at(0.9)} s)`;
  print(
    `player ${index + 1}: a share in ${owed.length} deaths, rewarded for ${paid.length} + ${alone.length} without a connection, ${delay}`,
  );
}
print(`${deaths} deaths, ${breaks} attempts to reconnect: ${isRight ? 'everyone got theirs' : 'WRONG'}`);
line.close();
await server.close();
process.exit(isRight ? 0 : 1);
