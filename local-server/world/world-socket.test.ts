/*
 * Simulated players enter a running test server through sockets, and the tests compare what each
 * of them hears with what the server holds. A traveller's `world` is the device's own simulation,
 * while `areasOf(server.server)` reaches the server's areas and its copies of the heroes. Both
 * sides run on their own and messages take time, so most checks poll with `vi.waitFor` or keep the
 * game going with `play` until a condition holds. The tests share one server, which some of them
 * replace by a restarted one, so `server` has to be read again at each use.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { directionTo, groundDistance } from '#adventure/common/ground-geometry';
import type { WorldMob } from '#adventure/world/state/world-records';
import { interfere } from '#server/testing/bad-line';
import { openSlowLine } from '#server/testing/slow-line';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { enterOpenWorld, type WorldTraveller } from '#server/testing/world-traveller';
import { areasOf } from './areas';

let server: TestServer;
let travellers: WorldTraveller[] = [];
beforeAll(async () => {
  server = await startTestServer();
});
// A hero left behind would be counted among the peers of the next test, which expects exact names
// and numbers.
afterEach(() => {
  for (const { socket } of travellers) socket.dispose();
  travellers = [];
});
// The arrow function reads `server` only when it runs, so it closes the server of the last restart
// and not the first one.
afterAll(() => server.close());

const STRONG = {
  level: 18,
  items: ['i_ie', null, null, null, null, null],
  skillRanks: { Q: 5, W: 5, E: 5, R: 3 },
};
/**
 * The key in the roster has to equal `heroId`, because the hero in play is looked up there.
 */
const strongSave = { heroId: 'pk_jianxian', roster: { pk_jianxian: STRONG } };

/**
 * The conditional type drops the first parameter of `enterOpenWorld`, so callers pass only what
 * follows the server. The server is read at the time of the call, and whoever enters after a
 * restart meets the new one.
 */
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
  // The same object is checked again after the moves below, so the socket has to update a peer in
  // place instead of replacing it.
  const [seen] = b.socket.getVisiblePeers();
  expect(seen).toMatchObject({ id: a.role.roleId, isRealPeer: true });
  a.socket.sendPlayerMove({ x: 12, y: 1, z: -7, facing: 1, flying: false }, 1e9);
  await vi.waitFor(() => expect(seen).toMatchObject({ targetX: 12, targetZ: -7 }));
  // Counted before the loop, so that only reports caused by the 30 moves are compared.
  const heard = b.heard('onStatusChange').length;
  // The moves claim to be 100 ms apart but are sent at once. For n = 1 to 29 the hero stays at x =
  // 12, and only the last goes to 13. Once b sees 13, the moves before it have been dealt with and
  // the count can be judged.
  for (let n = 1; n <= 30; n++)
    a.socket.sendPlayerMove({ x: n < 30 ? 12 : 13, y: 1, z: -7, facing: 1, flying: false }, 1e9 + 100 * n);
  await vi.waitFor(() => expect(seen).toMatchObject({ targetX: 13 }));
  // A hero who stands still is only reported now and then.
  expect(b.heard('onStatusChange').length - heard).toBeLessThan(15);
  a.socket.dispose();
  // Three peers are left although none is real, so the socket fills an empty region with peers
  // that are not players.
  await vi.waitFor(() => expect(b.socket.getStatus()).toMatchObject({ realPeerCount: 0, peerCount: 3 }));
});

test('time also passes in a region that nobody is in', async () => {
  // No other test here uses channel 3, so the area is really empty once this test's travellers
  // have gone.
  const place = { regionId: 'taoyuan', channelId: 3 } as const;
  const a = await enter(place);
  const area = areasOf(server.server).open(place);
  const [[plant], [mob], { events }] = [area.gatherNodes, area.mobs, area];
  a.socket.sendEventStart('sky_chest');
  await vi.waitFor(() => expect(events.current).toBeDefined());
  // Both wait 300 seconds, which the two absences below make up as 200 + 100. The first must not
  // be enough, and the second just is.
  Object.assign(plant!, { available: false, respawnTimer: 300 });
  Object.assign(mob!, { alive: false, respawnTimer: 300 });
  const comeAgainAfter = async (seconds: number) => {
    for (const { socket } of travellers) socket.dispose();
    // The clock may only jump after the last visitor has gone, or the time would pass in an area
    // that is still in use.
    await vi.waitFor(() => expect(area.visitors.size).toBe(0));
    server.server.clock.advance(seconds * 1000);
    await enter(place);
  };
  await comeAgainAfter(200);
  // After 200 of 300 seconds, plant and mob are still away, but the event has run out in the
  // meantime.
  expect([plant!.available, mob!.alive, events.current]).toEqual([false, false, undefined]);
  await comeAgainAfter(100);
  expect(plant!.available).toBe(true);
  // The plant has to be back at once, while the mob is given a moment after the entry.
  await vi.waitFor(() => expect(mob!.alive).toBe(true));
});

test('two fight one boss: its health is the same for both, and its board names both', async () => {
  const pair = [await enter({ save: strongSave }), await enter({ save: strongSave })];
  const boss = pair[0]!.world.mobs.find(({ isWorldBoss }) => isWorldBoss)!;
  // Each entry of `heard` is the list of arguments of one call, hence the `[0]`. Before the first
  // update the result is undefined, which `isDone` has to allow for.
  const board = () => pair.map(({ heard }) => heard('onBossUpdate').at(-1)?.[0]);
  // An offset of 3 and 2 puts them about 3.6 from the boss, within the 5 from which they strike
  // below, so they need to walk only if it moves away.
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
  // Each player gets his own update, so the two boards may differ for a moment after the fight.
  await vi.waitFor(() => expect(board()[0]).toEqual(board()[1]));
  expect(board()[0]!.hp).toBeLessThan(boss.maxHp);
});

test('over a bad line, both who killed a mob are rewarded once, even if they leave and return', async () => {
  const line = await openSlowLine(server.url, { pingMs: 100, loss: 0.05 });
  const save = {
    heroId: 'pk_jianxian',
    roster: { pk_jianxian: { level: 9, skillRanks: STRONG.skillRanks } },
  };
  // Only the second player uses the bad line. The first shows that the partner's losses cost him
  // nothing.
  const pair = [await enter({ save }), await enter({ save, lineUrl: line.url })];
  const prey = pair[0]!.world.mobs.find(({ isElite }) => isElite)!;
  const kills = () => pair.map(({ world }) => world.quests.q_taoyuan_foxes!.kills);
  for (const { world } of pair) world.teleportTo('taoyuan', prey.x + 2, prey.z);
  // The smaller of the two counts decides: at [1, 0] it is 0 and both fight on, so neither stops
  // before his own reward has come.
  await Promise.all(
    pair.map(({ play }) =>
      play(
        () => Math.min(...kills()) > 0,
        () => ({ attack: true, targetId: prey.id, castSkill: 'Q' }),
      ),
    ),
  );
  // Each leaves and returns, which would bring a reward again if the server still thought it was
  // owed. The device's world changes region before its socket follows.
  for (const { world, socket, role } of pair)
    for (const regionId of ['yujing', 'taoyuan'] as const) {
      world.enterRegion(regionId);
      await socket.switchRegionOrChannel(regionId);
      await vi.waitFor(() => expect(socket.isSelf(role.roleId)).toBe(true));
    }
  // A 2 would mean that a kill was paid again on the return.
  expect(kills()).toEqual([1, 1]);
  line.close();
});

test("the server's hero has all bonuses of the player's, and an answer does not heal wounds from elsewhere", async () => {
  const hero = { ...STRONG, gold: 5000, items: ['i_ie', 'c_el_wrath', 'i_boot_swift'] };
  const { world, play, step, role, heard, socket } = await enter({
    save: { ...strongSave, roster: { pk_jianxian: hero } },
  });
  // Looked up anew at each call, because `Visitor` replaces its `state` when it applies a build. A
  // kept reference would go on showing the former hero.
  const copyState = () => areasOf(server.server).visitors.find(({ roleId }) => roleId === role.roleId)!.state;
  const copy = () => copyState().player;
  world.player.craftedItems = { golden_pill: 1, taiji_charm: 1 };
  world.equipArtifact('taiji_charm');
  world.useElixir('golden_pill');
  // The server only notes a new build and applies it in a later step, more than half a second
  // after the last one, so the test has to play on until the bonus shows.
  await play(() => copy().bonusAttack === 18);
  const followed = () => copy().attackPower === world.player.attackPower;
  const { attackPower: before } = world.player;
  // Slot 1 is the second item, `c_el_wrath`. The device feels it in the same step, and the
  // server's copy follows later.
  step({ useItemSlot: 1 });
  expect(world.player.attackPower).toBeGreaterThan(before);
  await play(followed);
  // The journey is passed as a function so that the arrivals are counted before it begins.
  // Otherwise an arrival during the journey would already be in the count, and `play` would wait
  // for another one.
  const arrive = async (road: () => Promise<void>) => {
    const arrivals = heard('onCharacterLoaded').length;
    await road();
    await play(() => heard('onCharacterLoaded').length > arrivals);
    await play(followed);
  };
  // A `Visitor` belongs to one area for good, so another channel means a new copy, which has to
  // get the artifact and the elixirs again.
  await arrive(() => socket.switchRegionOrChannel('taoyuan', 2));
  await arrive(() => socket.connectIfAuthenticated());
  world.buyMobaEquipment('i_ench_home');
  // Index 2 is the third item, the boots. The enchantment has to reach the server's combat state
  // and not only the player record.
  await play(() => copyState().combat?.hero.inventory[2]?.enchantId === 'i_ench_home');
  const { maxHp, attackPower } = world.player;
  expect(copy()).toMatchObject({ maxHp, attackPower, equippedArtifactId: 'taiji_charm' });
  world.damagePlayer(maxHp - 300, { type: 'true' });
  // Counted after the wound, so that an earlier answer cannot pass for the one that is tested.
  const formerAnswers = heard('onCombatEffect').length;
  const hasAnswered = () => heard('onCombatEffect').length > formerAnswers;
  // An answer follows an order that was carried out, and it carries the health of the server's
  // copy, which may not know of the wound yet.
  await play(hasAnswered, () => ({ castSkill: 'Q', aimX: 0, aimZ: 0 }));
  expect(world.player.hp).toBeLessThan(maxHp / 2);
  // The opposite direction: the copy takes over the loss that the device reports.
  await play(() => copy().hp < maxHp / 2);
});

test('a page can claim that its hero has drunk an elixir, but not what the elixir gives', async () => {
  const { world, play, role, socket } = await enter({ save: strongSave });
  // A function for the same reason as above: the claimed build makes the server replace the state.
  const copy = () =>
    areasOf(server.server).visitors.find(({ roleId }) => roleId === role.roleId)!.state.player;
  const { heroId, level, items, keystone, skillRanks, spells, attackPower } = world.player;
  const claimed = { key: 'elixir_wrath', stacks: 1000, maxStacks: 1000, modifiers: { ad: 1000 } };
  const gains = { buffs: [claimed] };
  // Both sides have to agree first, or the wait for a change below could end on a difference that
  // has nothing to do with the claim.
  await play(() => copy().attackPower === attackPower);
  // Everything but `gains` is what the hero really has, so a change of attack can only come from
  // the claim.
  socket.sendBuildSync({ heroId, level, items, keystone, skillRanks, spells, gains });
  await play(() => copy().attackPower !== attackPower);
  // The 1000 stacks of 1000 would give far more. The server takes only the key from the claim and
  // adds its own 30.
  expect(copy().attackPower).toBe(attackPower + 30);
});

test('an item that revives its holder also does so when a mob of the server strikes, over a slow line', async () => {
  // No loss, only delay, so the device and the server learn of the blow at clearly different
  // times.
  const line = await openSlowLine(server.url, { pingMs: 200, loss: 0 });
  const save = { heroId: 'pk_jianxian', roster: { pk_jianxian: { ...STRONG, items: ['i_ga'] } } };
  const { world, play, role } = await enter({ save, lineUrl: line.url, channelId: 2 });
  const { player } = world;
  const copy = () =>
    areasOf(server.server).visitors.find(({ roleId }) => roleId === role.roleId)!.state.player;
  const foe = world.mobs.find(({ isElite }) => isElite)!;
  world.teleportTo('taoyuan', foe.x + 1.5, foe.z);
  // True damage leaves the hero 10 health, so the next blow of the beast is deadly and has to set
  // off the item.
  world.damagePlayer(player.hp - 10, { type: 'true' });
  // Death also ends the wait, so that a failure shows in the deaths below and not as a timeout.
  await play(() => player.gaCooldown > 0 || !player.alive);
  await play(() => player.stasisTimer === 0);
  // A tolerance of 50 instead of equality, because reports lag behind while health goes on
  // changing. During a stasis the server ignores reported health, so this can only settle
  // afterwards.
  await play(() => Math.abs(copy().hp - player.hp) < 50);
  // Neither side may count a death, and more than 500 health shows that the hero was really
  // revived and did not just keep its last 10.
  expect([player.deaths, copy().deaths, player.hp > 500]).toEqual([0, 0, true]);
  // Otherwise the beast would be seen standing still.
  await play(() => foe.attackCooldown > 0);
  line.close();
});

test('what one player has gathered is gone for all, and players meet after travelling; a second device takes over', async () => {
  const a = await enter();
  const b = await enter();
  const node = a.world.gatherNodes[0]!;
  // Each device has its own records, so b's plant has to be found by its id and does not change
  // with a's object.
  const seenByB = () => b.world.gatherNodes.find(({ id }) => id === node.id)!.available;
  a.world.teleportTo('taoyuan', node.x, node.z);
  await a.play(
    () => !seenByB(),
    () => ({ gather: node.available }),
  );

  a.world.enterRegion('yujing');
  await a.socket.switchRegionOrChannel('yujing', 2);
  await vi.waitFor(() => expect(b.socket.getStatus().realPeerCount).toBe(0));
  await vi.waitFor(() =>
    expect(a.socket.getStatus()).toMatchObject({ mode: 'online', regionId: 'yujing', channelId: 2 }),
  );

  // The same account enters from a second device while the first is still connected.
  await enter({ known: a });
  await vi.waitFor(() => expect(a.socket.getStatus().mode).toBe('local'));
  expect(a.heard('onOvertaken')).toHaveLength(1);
  // A device that was overtaken stays offline even when it is told to connect. Otherwise two
  // devices could keep pushing each other out.
  await a.socket.connectIfAuthenticated();
  expect(a.socket.getStatus().mode).toBe('local');
  await vi.waitFor(() => expect(b.socket.getStatus().realPeerCount).toBe(1));
});

test('players can attack each other only where and when it is allowed, and the server decides who dies', async () => {
  const hunter = await enter({ regionId: 'yaoyu', save: strongSave });
  const prey = await enter({ regionId: 'yaoyu' });
  const at = { y: 0, facing: 0, flying: false };
  let moves = 0;
  const stand = () => {
    hunter.socket.sendPlayerMove({ x: 0, z: 18, ...at }, Date.now());
    // Once it is hit, the prey claims to fly, to have died and to be well again, and to be another hero.
    const isHurt = prey.heard('onPvpHit').length > 0;
    // `++moves` runs only once the prey is hurt, and it makes the claimed health alternate between
    // 0 and a million. During a fight between players, `followHealth` lets a report of 0 lower the
    // health to 1 at the least, and a million cannot raise it, so the device can neither die nor
    // heal by its word.
    const claim = isHurt && { flying: true, hp: ++moves % 2 ? 0 : 1e6 };
    prey.socket.sendPlayerMove({ x: 1, z: 18, ...at, ...claim }, Date.now());
    const { spells, keystone, skillRanks } = prey.world.player;
    // Ten claims for one hero, then ten for the other, so that the server changes the hero several
    // times in the fight. `take` carries over the share of health that was left.
    const heroId = moves % 20 < 10 ? 'lyra' : 'pk_jianxian';
    if (isHurt) prey.socket.sendBuildSync({ heroId, level: 1, items: [], spells, keystone, skillRanks });
    hunter.socket.sendAttack(prey.role.roleId);
  };
  // Repeats the reports and the blow every 100 ms until the condition holds or the time is up.
  // With a condition that is never true, it shows that nothing happens for the whole time.
  const attack = async (isDone: () => boolean, ms: number) => {
    for (const end = Date.now() + ms; Date.now() < end && !isDone(); ) {
      stand();
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
  };
  await attack(() => false, 1200);
  expect(prey.heard('onPvpHit')).toEqual([]);
  hunter.socket.sendPkMode('free');
  hunter.socket.sendDuelChallenge(prey.role.roleId);
  const { duelId } = await vi.waitUntil(() => prey.heard('onDuelUpdate')[0]?.[0]);
  prey.socket.sendDuelRespond(duelId, true);
  // The hunter may now attack anyone, but the two are in a duel, and ordinary attacks do not count
  // between its opponents.
  await attack(() => false, 1200);
  expect(prey.heard('onPvpHit')).toEqual([]);
  // The choice is kept on a journey.
  for (const channel of [2, 1]) await hunter.socket.switchRegionOrChannel('yaoyu', channel);
  await attack(() => prey.heard('onPvpKill').length > 0, 60_000);
  expect(prey.heard('onPvpHit').length).toBeGreaterThan(0);
  const fall = { killerId: hunter.role.roleId, victimId: prey.role.roleId, bountyGold: 300 };
  // Exactly one fall, although the prey goes on claiming to be dead or well and the hunter goes on
  // striking.
  expect(prey.heard('onPvpKill')).toEqual([[expect.objectContaining(fall)]]);

  // It has revived elsewhere, although its device goes on for a moment as if nothing had happened.
  const { wounds = 0 } = prey.heard('onPvpHit').at(-1)![0];
  const report = async (x: number, vitals: { hp: number; wounds: number }) => {
    await new Promise((resolve) => setTimeout(resolve, 100));
    prey.socket.sendPlayerMove({ z: 18, ...at, x, mp: 0, ...vitals }, Date.now());
  };
  // A report with 0 wounds is older than the fall, so `move` drops it, and the hero is not taken
  // back to its killer.
  await report(1, { hp: 5, wounds: 0 });
  // This one knows of all wounds, so nothing is subtracted and the 400 is taken over as reported.
  await report(9, { hp: 400, wounds });
  const seen = () => hunter.socket.getVisiblePeers().find(({ id }) => id === prey.role.roleId);
  await vi.waitFor(() => expect(seen()).toMatchObject({ hp: 400 }));
});

test('a duel is only between the two players who agreed to it, and its winner is reported by id', async () => {
  const [a, b, stranger] = [await enter(), await enter(), await enter()];
  // Looks only at the latest update and waits until it has the wanted status, so an earlier duel
  // with the same status can't be mistaken for a later one once a newer update has come.
  const duelOf = (player: WorldTraveller, status: string) =>
    vi.waitFor(() => {
      const duel = player.heard('onDuelUpdate').at(-1)?.[0];
      expect(duel).toMatchObject({ status });
      return duel!;
    });
  a.socket.sendDuelChallenge(b.role.roleId);
  b.socket.sendDuelRespond((await duelOf(b, 'pending')).duelId, false);
  expect((await duelOf(a, 'ended')).winnerId).toBeUndefined();
  a.socket.sendDuelChallenge(b.role.roleId);
  const { duelId } = await duelOf(b, 'pending');
  // Sent before b agrees. The stranger's answer must not start the duel.
  stranger.socket.sendDuelRespond(duelId, true);
  b.socket.sendDuelRespond(duelId, true);
  await duelOf(a, 'active');
  stranger.socket.sendDuelStrike(duelId, 9999);
  b.socket.sendPlayerMove({ x: 0, y: 0, z: 17, facing: 0, flying: false }, 1e8);
  // The move and the blow come over different connections, so a first waits until b's new place is
  // known.
  await vi.waitFor(() => expect(a.socket.getVisiblePeers().some(({ targetZ }) => targetZ === 17)).toBe(true));
  a.socket.sendDuelStrike(duelId, 9999, 3);
  // The claimed 9999 costs only 260 of 1000. The stranger's blow would show here as a further
  // loss.
  await vi.waitFor(() =>
    expect(b.heard('onDuelUpdate').at(-1)![0].hpByPlayer).toEqual({
      [a.role.roleId]: 1000,
      [b.role.roleId]: 740,
    }),
  );
  // A stun of 3 was asked for, and 1.8 is what reaches the device of the one struck.
  await vi.waitFor(() => expect(b.world.player.stunTimer).toBeCloseTo(1.8));
  // Nobody is struck while a beast has brought him down.
  b.socket.sendPlayerMove({ x: 0, y: 0, z: 18, facing: 0, flying: false, hp: 0 }, 1e9);
  await vi.waitFor(() => expect(a.socket.getVisiblePeers().some(({ hp }) => hp === 0)).toBe(true));
  a.socket.sendDuelStrike(duelId, 9999);
  // A blow that is ignored sends nothing to wait for, so a short pause has to do. The 740 below
  // proves that it took nothing.
  await new Promise((resolve) => setTimeout(resolve, 100));
  // A lost connection or a new sect decides nothing. Who travels on has lost, and is told so on arrival.
  await b.socket.connectIfAuthenticated();
  await vi.waitFor(() => expect(b.ring.duel).toMatchObject({ duelId, myHp: 740 }));
  const told = b.heard('onDuelUpdate').length;
  // The same region and channel with another sect: the duel has to be reported again and still be
  // active.
  await b.socket.switchRegionOrChannel('taoyuan', 1, 1, 'penglai');
  await vi.waitFor(() => expect(b.heard('onDuelUpdate').length).toBeGreaterThan(told));
  await duelOf(b, 'active');
  // Another channel is a real departure, and it decides the duel for the one who stayed.
  await b.socket.switchRegionOrChannel('taoyuan', 2);
  expect(await duelOf(b, 'ended')).toMatchObject({ winnerId: a.role.roleId });
  const results = () => [a, b].map(({ notices }) => notices.filter((notice) => notice.startsWith('Duel')));
  await vi.waitFor(() => expect(results()).toEqual([['Duel Victory!'], ['Duel Defeat!']]));
  expect(stranger.heard('onDuelUpdate')).toEqual([]);
});

test('a challenge to a duel is replaced by the next, and none comes from players who are blocked', async () => {
  const [a, b, c] = [await enter({ save: strongSave }), await enter(), await enter({ save: strongSave })];
  const asked = (player: WorldTraveller) => player.heard('onDuelUpdate').map(([{ status }]) => status);
  a.socket.sendDuelChallenge(b.role.roleId);
  a.socket.sendDuelChallenge(c.role.roleId);
  // The second challenge ends the first, which b is told, while c has only just been asked.
  await vi.waitFor(() => expect([asked(b), asked(c)]).toEqual([['pending', 'ended'], ['pending']]));

  await a.client.setBlock(a.role.regionId, b.role.roleId, true);
  b.socket.sendDuelChallenge(a.role.roleId);
  // The third entry is the refusal: b's own challenge ends without ever having been pending.
  await vi.waitFor(() => expect(asked(b)).toEqual(['pending', 'ended', 'ended']));
  // Whoever replaces his challenge himself isn't told that it has ended.
  expect(asked(a)).toEqual(['pending', 'pending']);
});

test('a sect is heard only by its members, and whoever writes too fast learns that the last message was not sent', async () => {
  const [a, b, stranger] = [
    await enter(),
    await enter(),
    await enter({ save: { sect: { sectId: 'penglai' } } }),
  ];
  const linesTo = (player: WorldTraveller) => player.heard('onChat').map(([{ text }]) => text);
  a.socket.sendChat('sect', '密令');
  for (let line = 2; line <= 11; line++) a.socket.sendChat('world', `${line}`);
  await vi.waitFor(() => expect(a.heard('onChatRefused')).toHaveLength(1));
  await vi.waitFor(() => expect(linesTo(b)).toHaveLength(10));
  await vi.waitFor(() => expect(linesTo(stranger)).toContain('10'));
  expect(linesTo(stranger)).not.toContain('密令');
  expect(b.heard('onChatRefused')).toEqual([]);
});

test('a player whose connection was lost returns, and one who signs out leaves', async () => {
  const { socket, role, client } = await enter();
  server = await server.restart();
  await vi.waitFor(() => expect(socket.getStatus()).toMatchObject({ mode: 'local', pingMs: null }));
  // While offline, `sendChat` returns false, so the caller can tell that nothing was sent.
  expect(socket.sendChat('world', '有人吗')).toBe(false);
  await socket.connectIfAuthenticated();
  await vi.waitFor(() => expect(socket.isSelf(role.roleId)).toBe(true));
  await client.logout();
  await vi.waitFor(() => expect(socket.getStatus().mode).toBe('local'));
});

test('a phone whose line returns enters again, unless its player has gone on with another device', async () => {
  const phone = await enter({ known: await server.player('晚归人') });
  const modeOf = ({ socket }: WorldTraveller) => socket.getStatus().mode;
  const loseLine = async () => {
    server = await server.restart();
    await vi.waitFor(() => expect(modeOf(phone)).toBe('local'));
  };
  // The save counts as failed on the phone, so it has to come back with progress of which it does
  // not know whether it was stored.
  const restore = interfere(phone.client, 'lose the answer');
  expect(await phone.keeper.save(true)).toBe(false);
  restore();
  await loseLine();
  // The first request may still use a connection to the former server.
  const tryFor = (isDone: () => boolean) =>
    vi.waitUntil(() => isDone() || phone.link.step(5, 0), { interval: 300, timeout: 30_000 });
  // Nothing calls for a connection here: the repeated `link.step` has to bring the phone back by
  // itself.
  await tryFor(() => modeOf(phone) === 'online');

  await loseLine();
  const pc = await vi.waitUntil(() => enter({ known: phone }).catch(() => null));
  await pc.keeper.save(true);
  // The save from the other device blocks the phone's writer. Only then is it certain that the
  // phone knows it has been replaced.
  await tryFor(() => phone.keeper.writer.blocked);
  phone.link.step(5, 0);
  // The phone stays offline after a further step, and the other device is neither pushed out nor
  // kept from saving.
  expect([modeOf(phone), modeOf(pc), await pc.keeper.save(true)]).toEqual(['local', 'online', true]);
});

test('what a player is owed arrives in his world once, although he was away and the server has started anew', async () => {
  const player = await server.player('远行客');
  const { roleId, name } = player.role;
  const { accountId } = player;
  const prey = { id: 'ty_wolf_1', life: 7 } as WorldMob;
  const event = { eventId: 'e', status: 'completed', starterName: '' };
  const payouts = [{ playerId: roleId, name, stones: 5000 }];
  const areas = areasOf(server.server);
  // The kill is owed to an account and the event's payout to a role id, while nobody of that
  // account is in the world.
  areas.rewardKill(prey, [accountId]);
  areas.report(accountId, { t: 'world_event_end', event, payouts });
  // The debts must survive the restart. `areas` belongs to the former server and is not used after
  // this.
  server = await server.restart();
  const visit = async ({ client } = player) => {
    // The first request may still use a connection to the former server.
    const { world, keeper } = await vi.waitUntil(() =>
      enter({ known: { ...player, client } }).catch(() => null),
    );
    // More than 5000, as the hero may own stones besides the payout. The exact sum is compared
    // between the visits.
    await vi.waitFor(() => expect(world.player.spiritStones).toBeGreaterThan(5000));
    await keeper.save(true);
    return [world.player.spiritStones, world.player.materials.spirit_herb];
  };
  // The first browser dies before it has saved anything.
  const worldSave = () => Promise.reject(new Error('dead'));
  // `Object.create` leaves the client's other methods in place and replaces only `worldSave`, so
  // the visit works normally until it wants to save.
  const first = await visit({
    ...player,
    client: Object.create(player.client, { worldSave: { value: worldSave } }),
  });
  const second = await visit();
  const third = await visit();
  // The second visit equals the first because nothing had been saved and the reward was still
  // owed. The third equals it because the second did save, and a repeated payout would have raised
  // the sum.
  expect([second, third]).toEqual([first, first]);
});
