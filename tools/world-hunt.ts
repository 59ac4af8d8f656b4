/*
 * Players kill mobs online, over a bad connection, until enough have died:
 *
 *   npx tsx tools/world-hunt.ts [kills]
 *
 * One player hunts alone, two hunt together in another channel. Right after some kills, something goes wrong: the page
 * is reloaded, the browser dies, the connection is cut, or the player travels or continues on another device. Fails if
 * anybody's stored world does not contain the reward for each death the player has a share in, once.
 */
import type { WorldMob } from '#adventure/world/state/world-records';
import { openSlowLine, type SlowLine } from '#server/testing/slow-line';
import { startTestServer, type TestPlayer } from '#server/testing/test-server';
import { enterOpenWorld, type WorldTraveller } from '#server/testing/world-traveller';
import { areasOf } from '#server/world/areas';
import { print } from './terminal/report-text';
import { Traveller } from './world-journey/traveller';

const LINE = { pingMs: 100, loss: 0.02, lifeMs: 60_000 };
const STEP_MS = 1000 / 30;
const SETTLE_STEPS = 300;
const HUNTER = { level: 12, skillRanks: { Q: 5, W: 2, E: 3, R: 2 } };
const MISHAP_CHANCE = 0.3;
const CUTS_SEC = [3, 20, 90];
const PAGE_LOAD_MS = 1000;

interface Hunter {
  index: number;
  channelId: number;
  line: SlowLine;
  known: TestPlayer;
  isEntering: boolean;
  /** Absent when the page is closed. */
  visit?: { player: WorldTraveller; mind: Traveller };
  /** Killed while the connection was lost. */
  alone: number;
  mishaps: string[];
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const wanted = Number(process.argv[2] ?? 100);
const server = await startTestServer();
const owed = new Map<string, number>();
let deaths = 0;
let hasEnough = false;

// The server's own account of who must be rewarded.
const areas = areasOf(server.server);
const { rewardKill } = areas;
areas.rewardKill = (mob, accountIds) => {
  const sharers = [...accountIds];
  deaths++;
  for (const id of sharers) owed.set(id, (owed.get(id) ?? 0) + 1);
  rewardKill.call(areas, mob, sharers);
};

const hunters = await Promise.all(
  [1, 2, 2].map(async (channelId, index): Promise<Hunter> => {
    const line = await openSlowLine(server.url, LINE);
    const hunter = {
      index,
      channelId,
      line,
      known: await server.player(),
      isEntering: false,
      alone: 0,
      mishaps: [],
    };
    await enter(hunter, { save: { heroId: 'pk_jianxian', roster: { pk_jianxian: HUNTER } } });
    return hunter;
  }),
);

async function enter(hunter: Hunter, options: Partial<Parameters<typeof enterOpenWorld>[1]> = {}) {
  const { channelId, known, line } = hunter;
  hunter.isEntering = true;
  for (let player: WorldTraveller | undefined; !player; ) {
    // The page has to load first.
    await pause(PAGE_LOAD_MS);
    player = await enterOpenWorld(server, { channelId, known, lineUrl: line.url, ...options }).catch(
      () => undefined,
    );
    if (player) hunter.visit = { player, mind: new Traveller(player.world) };
  }
  hunter.isEntering = false;
}

const MISHAPS: Record<string, (hunter: Hunter, player: WorldTraveller) => Promise<unknown>> = {
  reload(hunter, { keeper, socket, device }) {
    hunter.visit = undefined;
    void keeper.save(true);
    socket.dispose();
    return enter(hunter, { device });
  },
  'dead browser'(hunter, { socket, device }) {
    hunter.visit = undefined;
    socket.dispose();
    return enter(hunter, { device });
  },
  'other device': (hunter) => enter(hunter),
  async journey(hunter, { world, link }) {
    for (const regionId of ['yujing', 'taoyuan'] as const) {
      world.enterRegion(regionId);
      link.follow(hunter.channelId);
      await pause(1500);
    }
  },
  cut: async ({ line }) => line.cut(1000 * CUTS_SEC[Math.floor(CUTS_SEC.length * Math.random())]!),
};

/** The third player helps the second one. */
function isPrey({ id, isWorldBoss }: WorldMob, { index }: Hunter): boolean {
  const leader = index === 2 ? hunters[1]!.visit?.player.world : undefined;
  const shared = leader?.mobs.find((mob) => mob.alive && mob.id === leader.player.activeTargetId);
  return shared ? id === shared.id : !isWorldBoss;
}

function hunt(hunter: Hunter): void {
  const { visit } = hunter;
  if (!visit) return;
  const { player, mind } = visit;
  if (player.keeper.writer.blocked) {
    if (hunter.isEntering) return;
    // Another visit has saved since this one was loaded, so the player is asked to enter again.
    hunter.mishaps.push('entered again');
    void MISHAPS['dead browser']!(hunter, player);
    return;
  }
  const { onlineAuthoritative: isOnline, player: hero } = player.world;
  const canHunt = isOnline && !hasEnough && hero.region === 'taoyuan';
  // A hero who is left alone would finish the last order. Walking ends it.
  const input = canHunt ? mind.hunt((mob) => isPrey(mob, hunter)) : { moveX: 0.1 };
  const kills = player.step(input).filter(({ kind }) => kind === 'kill').length;
  if (!isOnline) hunter.alone += kills;
  if (kills === 0 || !canHunt || Math.random() > MISHAP_CHANCE) return;
  const names = Object.keys(MISHAPS);
  const name = names[Math.floor(names.length * Math.random())]!;
  hunter.mishaps.push(name);
  void MISHAPS[name]!(hunter, player);
}

for (let step = 0, left = SETTLE_STEPS; left > 0; step++) {
  hasEnough ||= deaths >= wanted;
  if (hasEnough && hunters.every(({ visit }) => visit?.player.world.onlineAuthoritative)) left--;
  for (const hunter of hunters) hunt(hunter);
  if (step % 900 === 0) print(`${Math.round(step / 30)} s: ${deaths} deaths`);
  await pause(STEP_MS);
}

/** Every mob of the region leaves one piece. */
const goodsOf = (materials: object) => Object.values(materials).reduce((sum, count) => sum + count, 0);
const AT_FIRST = 6;
let isRight = true;
for (const { index, known, visit, alone, mishaps } of hunters) {
  await visit!.player.keeper.save(true);
  const { character } = await known.client.worldCharacter();
  const paid = goodsOf(Object(character!.materials)) - AT_FIRST;
  const due = owed.get(known.accountId) ?? 0;
  isRight &&= paid >= due && paid <= due + alone;
  print(
    `player ${index + 1}: a share in ${due} deaths, rewarded for ${paid}, ${alone} killed without a connection; ${mishaps.join(', ')}`,
  );
}
print(isRight ? 'Everyone got theirs' : 'WRONG');
for (const { line } of hunters) line.close();
await server.close();
process.exit(isRight ? 0 : 1);
