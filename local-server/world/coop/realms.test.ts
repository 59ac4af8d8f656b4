/*
 * Tests the realms on two levels. Some tests step a fight directly, at 30 ticks per second of the
 * fight, and check its rules and orders. The others go through one test server, shared by the
 * whole file, with players who have saved a world, and check rooms, repeated orders, presence and
 * payment. Two of these replace `RealmFight.prototype.step` to control the pace and must restore
 * it, as the replacement affects every fight.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { RewardClaimer } from '#adventure/save/reward-claimer';
import { SaveRevisionWriter } from '#adventure/save/save-revision-writer';
import { sanitizeWorldCharacter } from '#adventure/world/characters/character-repair';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { hasCc } from '#core/model/crowd-control';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';
import type { CoopRealmAction, RealmType } from '#shared/account-api/world-coop';
import { forgoRealmShare, keepRealmShares, payRealmShares } from '../../adventure/world-rewards';
import { type Fighter, RealmFight } from './realm-fight';
import { realmsOf } from './realms';

/**
 * The rank in R matters: without it the boss would never prepare his powerful attack.
 */
const BUILD = { level: 9, items: ['i_ie'], skillRanks: { Q: 4, W: 2, E: 2, R: 1 } };

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * The ids follow the order of the heroes, so the second one is `p1`.
 */
function partyOf(...heroIds: string[]) {
  return heroIds.map((heroId, index) => ({
    playerId: `p${index}`,
    character: sanitizeWorldCharacter(BUILD, heroId),
  }));
}

/** The decisions of two reasonable players. */
function decide(
  fight: RealmFight,
  { playerId, sandbox }: Fighter,
  index: number,
): CoopRealmAction | undefined {
  const { mediumCarrierId, arraySealHp, shackledPlayerId, bossChanneling } = fight.objectives;
  // The seal has strength only in the array realm, so the other realms skip this part. The first
  // player carries, while the second goes on to the guards.
  if (arraySealHp > 0) {
    if (mediumCarrierId === playerId) return { type: 'break_medium' };
    if (!mediumCarrierId && index === 0) return { type: 'pickup_medium' };
  }
  if (bossChanneling && sandbox.state().cooldowns.R === 0) return { type: 'interrupt_boss' };
  if (shackledPlayerId && shackledPlayerId !== playerId) return { type: 'break_shackle' };
  if (fight.foe('boss')) return { type: 'attack_boss' };
  const own = index === 0 ? 'north' : 'south';
  const other = index === 0 ? 'south' : 'north';
  // Whoever finds his own gate empty helps at the other. If both are empty, the order is refused,
  // which does no harm here.
  return { type: 'attack_lane', gate: fight.foe(own) ? own : other };
}

// At the gates, both enemies together take 8t + t²/3 from the cauldron, which reaches 1000 after
// about 44 seconds. The idle heroes are more than 8 away from the gates, out of reach, so both
// live. In the array nobody carries the stone, so nobody is struck until the time limit of 300
// seconds. The chains and the powerful attack of the boss, however, reach heroes wherever they
// stand.
test.each<[RealmType, number, number]>([
  ['dual_gate_cauldron', 44, 2],
  ['relay_array_break', 300, 2],
  ['boss_rescue', 300, 1],
])(
  'two who play %s together win it, and two who stand about have lost it after %i s, when %i of them still live',
  (realmType, seconds, survivors) => {
    const party = partyOf('pk_jianxian', 'lyra');
    const played = new RealmFight(realmType, party);
    for (let tick = 0; !played.outcome; tick++) {
      for (const [index, fighter] of played.fighters.entries()) {
        // Orders come about three times per second of the fight, not in each tick.
        const action = tick % 10 === 0 && decide(played, fighter, index);
        if (action) played.act(fighter, action);
      }
      played.step(1 / 30);
    }
    const idle = new RealmFight(realmType, party);
    // Ends at the latest through the time limit of the rules.
    while (!idle.outcome) idle.step(1 / 30);
    expect([played.outcome, idle.outcome]).toEqual(['won', 'lost']);
    expect([Math.round(idle.elapsedSec), idle.living.length]).toEqual([seconds, survivors]);
  },
);

/**
 * Steps on even if the fight has a result.
 */
function play(fight: RealmFight, seconds: number): void {
  for (let tick = 0; tick < 30 * seconds; tick++) fight.step(1 / 30);
}

test.each([
  ['frees him', true],
  ['leaves him in chains', false],
])('whom the boss has chained cannot move, and is hurt unless his friend %s', (_, helps) => {
  const fight = new RealmFight('boss_rescue', partyOf('pk_jianxian', 'lyra'));
  // The boss begins with the first living hero, so the captive is known in advance.
  const [captive, friend] = fight.fighters as [Fighter, Fighter];
  const { hero } = captive.sandbox;
  // The first chain comes at 14 seconds, so this stops just after it.
  play(fight, 14.1);
  expect(fight.objectives.shackledPlayerId).toBe(captive.playerId);
  expect(hasCc(hero, 'stun')).toBe(true);
  // Taken while he is already chained, so that earlier damage does not count.
  const { hp } = hero;
  if (helps) fight.act(friend, { type: 'break_shackle' });
  // Ends at 21.9 seconds, just before the chain would run out at 22; the next 0.3 seconds go past
  // that moment.
  play(fight, 7.8);
  expect([fight.objectives.shackledPlayerId === null, hasCc(hero, 'stun')]).toEqual([helps, !helps]);
  play(fight, 0.3);
  expect([hasCc(hero, 'stun'), hero.hp < hp]).toEqual([false, !helps]);
});

test('the guards of the array come back, and strike only whoever carries the stone', () => {
  const fight = new RealmFight('relay_array_break', partyOf('pk_jianxian', 'lyra'));
  const [carrier, friend] = fight.fighters as [Fighter, Fighter];
  fight.act(carrier, { type: 'move', x: 0, z: 10 });
  play(fight, 5);
  fight.act(carrier, { type: 'pickup_medium' });
  // To the rules, a removed guard is the same as a dead one, so his 14 seconds begin here.
  fight.remove('north');
  // The south guard still stands and strikes the carrier, while the north one has been gone for
  // only 5 seconds.
  play(fight, 5);
  const isHurt = ({ sandbox: { hero } }: Fighter) => hero.hp < hero.stats.maxHp;
  expect([isHurt(carrier), isHurt(friend), fight.foe('north')]).toEqual([true, false, undefined]);
  // Now 15 seconds have passed, one more than the guard needs to come back.
  play(fight, 10);
  expect(fight.foe('north')).toBeDefined();
});

test.each([
  ['goes to a friend out of range to shield him', false],
  ['stays, if ordered to attack again', true],
])('whoever fights %s', (_what, attacksAgain) => {
  const fight = new RealmFight('dual_gate_cauldron', partyOf('lyra', 'libai'));
  const [healer, friend] = fight.fighters as [Fighter, Fighter];
  fight.act(healer, { type: 'attack_lane', gate: 'north' });
  // Takes the friend so far away that the healer has to walk before she can cast.
  fight.act(friend, { type: 'move', x: 10, z: 10 });
  play(fight, 3);
  fight.act(healer, { type: 'cast', slot: 1, targetPlayerId: 'p1' });
  // The waiting cast is meant for the friend and not for the enemy now attacked, so this order
  // drops it.
  if (attacksAgain) fight.act(healer, { type: 'attack_lane', gate: 'north' });
  play(fight, 2);
  expect(friend.sandbox.state().shield > 0).toBe(!attacksAgain);
});

test('a skill that waits until its foe is in range outlasts a second order to attack him', () => {
  const fight = new RealmFight('dual_gate_cauldron', partyOf('lyra', 'libai'));
  const [hero] = fight.fighters as [Fighter];
  fight.act(hero, { type: 'cast', slot: 0, target: 'north' });
  fight.step(1 / 30);
  // The order was accepted, but the skill has not been used yet, as the hero is still on his way.
  expect(hero.sandbox.state().cooldowns.Q).toBe(0);
  fight.act(hero, { type: 'attack_lane', gate: 'north' });
  play(fight, 3);
  // A running cooldown shows that the waiting skill was cast after all.
  expect(hero.sandbox.state().cooldowns.Q).toBeGreaterThan(0);
});

test('a party enters, wins and is paid once, though an order and the reward are sent twice and the disk was full', async () => {
  // Taken before the spy replaces it, so that the replacement can still run the real step.
  const { step } = RealmFight.prototype;
  // The fight is fast, but waits for the next orders, however slow the machine is.
  let stepsLeft = 0;
  // Each call by the server uses up all steps released so far; without any, the fight stands
  // still.
  const hurried = vi.spyOn(RealmFight.prototype, 'step').mockImplementation(function (this: RealmFight, dt) {
    for (; stepsLeft > 0 && !this.outcome; stepsLeft--) step.call(this, dt);
  });
  const party = await Promise.all([enterWorld(), enterWorld()]);
  const [leader, friend] = party as [Comrade, Comrade];
  const entry = { heroId: 'pk_jianxian', name: '' };
  const post = ({ client }: TestPlayer, op: string, body?: object) => client.worldCoop(op, body);
  const look = ({ client }: TestPlayer) => client.worldCoopState();
  // The world saved in `enterWorld` has only `pk_jianxian` in its roster, so this hero is refused.
  expect(await post(leader, 'create', { ...entry, heroId: 'lyra', realmType: 'dual_gate_cauldron' })).toEqual(
    {
      ok: false,
      reason: 'COOP_INVALID_HERO',
    },
  );
  await post(leader, 'create', { ...entry, realmType: 'dual_gate_cauldron' });
  const { instanceId } = (await look(friend)).rooms[0]!;
  const { regionId, roleId } = friend.role;
  // A block by the leader hides the room from the friend and also stops him from joining with an
  // id he already knows.
  await leader.client.setBlock(regionId, roleId, true);
  expect((await look(friend)).rooms).toEqual([]);
  expect(await post(friend, 'join', { ...entry, instanceId })).toMatchObject({ ok: false });
  await leader.client.setBlock(regionId, roleId, false);
  expect(await post(leader, 'start', { instanceId })).toMatchObject({
    reason: 'COOP_REQUIRES_2_TO_4_PLAYERS',
  });
  await post(friend, 'join', { ...entry, instanceId });
  expect(await post(friend, 'start', { instanceId })).toMatchObject({ reason: 'COOP_LEADER_ONLY' });
  await post(leader, 'start', { instanceId });

  const { db } = server.server;
  // SQLite now refuses to write, as it would on a full disk. The first reported error allows
  // writing again, so exactly one attempt fails and a later one has to succeed.
  db.script('PRAGMA query_only = 1');
  const noted = vi.spyOn(console, 'error').mockImplementation(() => db.script('PRAGMA query_only = 0'));
  let clientSeq = 0;
  // Each round that throws is repeated. A round reads the state, sends the orders of both players
  // and then releases more of the fight.
  const receipt = await vi.waitFor(
    async () => {
      clientSeq++;
      for (const [index, player] of party.entries()) {
        const { instance } = await look(player);
        if (instance?.receipt) return instance.receipt;
        // The first player looks after the north gate and the second after the south.
        const isOwnQuiet = instance![index === 0 ? 'northGateThreat' : 'southGateThreat'] === 0;
        // For the first player, a quiet north gate gives true === true, so he goes south; for the
        // second, a quiet south gate gives true === false, so he goes north.
        const gate = isOwnQuiet === (index === 0) ? 'south' : 'north';
        const order = { instanceId, clientSeq, type: 'attack_lane', gate };
        await post(player, 'action', order);
        // The same order again, because the response was lost. It has already been carried out.
        expect(await post(player, 'action', order)).toEqual({ ok: true });
      }
      // Released only after both players have given their orders, so a slow machine cannot let the
      // fight run ahead of them.
      stepsLeft = 60;
      throw new Error('still fighting');
    },
    { timeout: 90_000, interval: 130 },
  );
  hurried.mockRestore();
  // More than one call would mean that something else failed besides the single refused write.
  expect(noted).toHaveBeenCalledOnce();
  noted.mockRestore();
  expect(receipt).toMatchObject({ victory: true, assistedRun: false });
  // It was under way when the fight ended. A refusal would tell the winner that the party is gone.
  const lateOrder = { instanceId, clientSeq: clientSeq + 1, type: 'attack_boss' };
  expect(await post(leader, 'action', lateOrder)).toEqual({ ok: true });

  for (const { client, role, world, road } of party) {
    const before = world.player.spiritStones;
    const reward = { kind: 'coop', id: receipt.receiptId } as const;
    const claimer = new RewardClaimer();
    expect(await claimer.claim(world, reward, road)).toBe(true);
    // The second claim must be turned down, and the balance below shows that the stones were added
    // only once.
    expect(await claimer.claim(world, reward, road)).toBe(false);
    const own = receipt.members.find(({ playerId }) => playerId === role.roleId)!;
    expect(own.rewardSpiritStones).toBeGreaterThan(100);
    expect(world.player.spiritStones).toBe(before + own.rewardSpiritStones);
    expect((await client.worldCoopState()).claimed).toBe(true);
  }
});

test('whoever was away for less than half of the fight is paid, whether or not he saw its end', async () => {
  const party = [await enterWorld(), await enterWorld(), await enterWorld()];
  const [steady, lostAtTheEnd, backForTheEnd] = party as [Comrade, Comrade, Comrade];
  const { clock } = server.server;
  // Seven seconds pass, and only the players named here ask for the state afterwards; the others
  // count as away.
  const onlySee = (...present: Comrade[]) => {
    clock.advance(7000);
    for (const { accountId } of present)
      realmsOf(server.server).stateOf({ server: server.server, accountId });
  };
  let steps = 0;
  // Nothing is simulated: the fight only counts its steps and is won at the 30th.
  const fight = vi.spyOn(RealmFight.prototype, 'step').mockImplementation(function (this: RealmFight, dt) {
    this.elapsedSec += dt;
    steps++;
    // The third player is away from step 1 to step 20, about two thirds of the fight. The second
    // is away from step 20 to the end, about one third.
    if (steps === 1) onlySee(steady, lostAtTheEnd);
    if (steps === 20) onlySee(steady, backForTheEnd);
    if (steps === 30) this.outcome = 'won';
  });
  const entry = { heroId: 'pk_jianxian', name: '' };
  await steady.client.worldCoop('create', { ...entry, realmType: 'boss_rescue' });
  const { instanceId } = (await lostAtTheEnd.client.worldCoopState()).rooms[0]!;
  for (const { client } of [lostAtTheEnd, backForTheEnd])
    await client.worldCoop('join', { ...entry, instanceId });
  await steady.client.worldCoop('start', { instanceId });
  const receipt = await vi.waitFor(
    async () => (await steady.client.worldCoopState()).instance!.receipt!.members,
    { timeout: 30_000 },
  );
  // In the order of joining: the second missed the end and is still paid, while the third saw it
  // but was away too long.
  expect(receipt.map(({ rewardEligible }) => rewardEligible)).toEqual([true, true, false]);
  fight.mockRestore();

  // The others have closed the panel, and go on in the world.
  clock.advance(7000);
  const { members } = (await steady.client.worldCoopState()).instance!;
  // After the end, silence no longer counts as absence.
  expect(members.every(({ connected }) => connected)).toBe(true);
});

test('rewards not claimed before the server stopped arrive with the next save, except for a run that was given up', async () => {
  const [{ accountId, client, world }, friend] = [await enterWorld(), await enterWorld()];
  const shares = [accountId, friend.accountId].map((id) => ({ accountId: id, heroId: 'lyra', stones: 77 }));
  // Both shares are stored first, then the friend's is given up, and only then is the rest paid.
  // In another order the friend would still have a share to be paid.
  keepRealmShares(server.server, 'won', shares);
  forgoRealmShare({ server: server.server, accountId: friend.accountId }, 'won');
  payRealmShares(server.server);
  expect((await client.worldSave(world.serialize(), 1)).trades).toMatchObject([{ stones: 77 }]);
  expect((await friend.client.worldSave(friend.world.serialize(), 1)).trades).toEqual([]);
});

type Comrade = Awaited<ReturnType<typeof enterWorld>>;

async function enterWorld() {
  const player = await server.player();
  const { client } = player;
  // A world with a single hero, whose build is the same as in the direct fights.
  const world = new WorldPlayerState({ save: { roster: { pk_jianxian: BUILD } }, now: Date.now });
  const writer = new SaveRevisionWriter(0);
  const save = () =>
    writer.write((revision) => client.worldSave(world.serialize(), revision)).then(() => true);
  // The server must know the world before the player can enter a realm, as it checks the hero
  // against it.
  await save();
  // `road` holds what `RewardClaimer` needs to claim a reward and save the world with it.
  return { ...player, world, road: { writer, save, post: client.worldReward } };
}
