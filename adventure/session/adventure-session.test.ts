/*
 * Plays whole sessions through a shell that stands in for the native app, most of them against one
 * real test server. A test opens a visit, waits with `play` until a condition holds, and gives
 * orders by `act` and `tap`. Lost responses are arranged in `shell.losses`, and results are
 * checked in the last frame, in the session and in what the server has stored. Opening a panel
 * empties its cells until a frame is built, which is why many taps follow a call of `frame`.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { AdventureSession } from '#adventure/session/adventure-session';
import { stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { changeProfile } from '#server/adventure/stage-profiles';
import { AdventureShell } from '#server/testing/adventure-shell';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';

/**
 * Shared by the whole file, so tests that need an account create their own player instead of
 * relying on what another test has left.
 */
let server: TestServer;
let shells: AdventureShell[] = [];
beforeAll(async () => {
  server = await startTestServer();
});
// Closing here rather than in the tests also covers those that fail halfway.
afterEach(() => {
  for (const shell of shells) shell.close();
  shells = [];
});
afterAll(() => server.close());

/**
 * Passing a player is what makes a session online. `config` is spread last, so a test can replace
 * the defaults.
 */
function open(config: object, player?: TestPlayer) {
  const { accessToken: token } = player?.client ?? {};
  const online = player !== undefined;
  const session = new AdventureSession({ name: '云游客', online, token, ...config });
  const shell = new AdventureShell(session, player);
  shells.push(shell);
  return { session, shell };
}

type Visit = ReturnType<typeof open>;

/** Attacks the nearest enemy and casts all available skills. */
function fight({ session, shell }: Visit) {
  // Lives in the closure, so each call of `fight` begins a new rhythm at 0.
  let step = 0;
  return () => {
    // Needs a stage or a world that is already in play.
    const { player } = (session.stage ?? session.world)!;
    shell.act('learn', player, step % 4);
    if (step % 15 === 0) shell.act('attack', player);
    // The counter has already gone up when the slot is computed, but `& 3` drops the fraction:
    // steps 0, 20, 40 and 60 give 0.05, 1.05, 2.05 and 3.05, thus slots 0 to 3, and step 80 is
    // back at 0.
    if (step++ % 20 === 0) shell.act('cast', player, (step / 20) & 3);
  };
}

const HURRIED = { hurried: true };

test('a stage is started, won and paid only once, although both responses were lost', async () => {
  const player = await server.player();
  const { spirit_stone: before } = (await player.client.assets()).balances;
  const visit = open({ adventure: 'stage' }, player);
  const { session, shell } = visit;
  const panel = () => shell.view.adventure.panel;
  await shell.play(() => panel() === 'select');
  // One response is lost for each of the two requests, so the first try of each looks like a
  // failure to the session.
  shell.losses.set('stage/start', 1).set('stage/complete', 1);

  shell.tap('c1_s1');
  await shell.play(() => shell.view.adventure.message.startsWith('开启失败'));
  // The same stage is tapped again after the failed start. `enterStage` sets the panel to null,
  // which the frame shows as undefined.
  shell.tap('c1_s1');
  await shell.play(() => panel() === undefined);
  await shell.play(() => panel() === 'result', fight(visit), { ...HURRIED, clock: server.server.clock });
  await shell.play(() => shell.view.adventure.message.startsWith('结算未确认'));
  shell.tap('retry');
  await shell.play(() => session.receipt);

  const { profile } = await player.client.stageProfile();
  expect(profile.starsByStage.c1_s1).toBeGreaterThan(0);
  expect(profile.stamina).toBe(114);
  const { rewardSpiritStones, firstClearBonus } = session.receipt!;
  const { spirit_stone: after } = (await player.client.assets()).balances;
  // An exact sum: a second payment for the same run would make it too high.
  expect(after).toBe(before + rewardSpiritStones + firstClearBonus);
  shell.frame();
  shell.tap('close');
  // With a receipt, `closePanel` returns to the choice of stages. Without one, an online player
  // would be asked by "quitStage" first.
  expect(shell.frame().adventure).toMatchObject({ panel: 'select', objective: '' });
});

test('a chest whose response was lost is paid once and shown as claimed', async () => {
  const player = await server.player();
  const { spirit_stone: before } = (await player.client.assets()).balances;
  // Three stars on each of two stages make the 6 that the chest's title shows below.
  changeProfile({ ...server, ...player }, { starsByStage: { c1_s1: 3, c1_s2: 3 } });
  const { shell } = open({ adventure: 'stage' }, player);
  await shell.play(() => shell.view.adventure.panel === 'select');
  shell.losses.set('stage/chest', 1);
  shell.tap('chest_1');
  // The test taps just once, so the session itself has to get over the lost response.
  await shell.play(() => shell.view.adventure.message === '已获得 160 灵石');
  expect(shell.view.adventure.cells!.find(({ id }) => id === 'chest_1')!.title).toBe('已领取 ★ 6/6');
  expect((await player.client.assets()).balances.spirit_stone).toBe(before + 160);
});

test('without a server a won floor of the tower opens the next one, also for the session after', async () => {
  const visit = open({
    adventure: 'stage',
    hero: 'lyra',
    save: '{"bestTowerFloor":2,"starsByStage":{"c1_s1":9}}',
  });
  const { session, shell } = visit;
  await shell.play(() => session.panel === 'select');
  // The session starts on the highest open floor, 3 for a best of 2. This goes down to floor 2,
  // which was won before.
  shell.tap('floor_down');
  // Winning floor 2 again changes neither the best floor nor the chosen one. Winning floor 3, the
  // highest open one, raises the best to 3 and moves the player up to 4.
  for (const [best, next] of [
    [2, 2],
    [3, 4],
  ]) {
    shell.frame();
    shell.tap('tower');
    await shell.play(() => session.stage);
    await shell.play(() => session.panel === 'result', fight(visit), HURRIED);
    expect(session.stage!.result).toMatchObject({ victory: true });
    // The 9 stars of the opening save have become 3, the most a stage can have. There is no
    // `climb`, as JSON leaves out undefined.
    expect(JSON.parse(shell.save!)).toEqual({ bestTowerFloor: best, starsByStage: { c1_s1: 3 } });
    shell.tap('close');
    expect(session.floor).toBe(next);
    // Puts the second round on the highest open floor, where `showProgress` lets the player go up.
    session.floor = 3;
  }
  const next = open({ adventure: 'stage', save: shell.save });
  await next.shell.play(() => next.session.panel === 'select');
  expect(next.session.floor).toBe(4);
  // The first tap turns to the enhanced tower, which begins at floor 1 without a climb. The second
  // goes back to the normal one at floor 4.
  for (const floor of [1, 4]) {
    next.shell.frame();
    next.shell.tap('enhanced');
    expect(next.session.floor).toBe(floor);
  }
});

test('with a server, the tower asks before its blessings are lost with the session', async () => {
  const { session, shell } = open({ adventure: 'stage' }, await server.player());
  await shell.play(() => session.panel === 'select');
  // Blessings that are merely on offer count as well: 0 collected and 3 offered are more than 0,
  // so `losesBlessings` holds.
  session.climb = { floor: 2, blessings: [], offer: stageBlessings.slice(0, 3) };
  // Staying must leave the session in a state where the same question can be asked again, which
  // the second round then confirms.
  for (const [answer, exits] of [
    ['stay', false],
    ['confirm', true],
  ] as const) {
    shell.act('back');
    expect(shell.frame().adventure).toMatchObject({ panel: 'quitStage', exit: false });
    shell.tap(answer);
    expect(shell.frame().adventure).toMatchObject({ exit: exits });
  }
});

test("a stage waits while the player shops, except for the player's orders", async () => {
  const { session, shell } = open({ adventure: 'stage' });
  await shell.play(() => session.panel === 'select');
  shell.tap('tower');
  await shell.play(() => session.stage);
  const run = session.stage!;
  shell.act('shop');
  // Taken after the shop has opened, so both checks below measure from the moment the stage stands
  // still.
  const { tickCount } = run;
  for (let frame = 0; frame < 20; frame++) shell.frame();
  expect(run.tickCount).toBe(tickCount);
  shell.tap('buy');
  for (let frame = 0; frame < 20; frame++) shell.frame();
  // The purchase takes exactly one tick. After it the stage waits again, although 20 frames have
  // passed.
  expect([run.tickCount, run.player.items.filter(Boolean).length]).toEqual([tickCount + 1, 1]);
});

/**
 * A `wsUrl` that isn't empty makes `hasSocket` true. Worlds opened without it play without a
 * socket.
 */
const WORLD = { adventure: 'world', wsUrl: 'ws://world' };

test('the open world can be entered, fought in, saved and entered again, although a response was lost', async () => {
  const player = await server.player();
  const visit = open(WORLD, player);
  const { session, shell } = visit;
  // The channel stays 0 until the socket has a server id, so this waits for the world server's
  // welcome.
  await shell.play(() => shell.view.adventure.channel > 0);
  const world = session.world!;
  const quest = 'q_taoyuan_foxes';
  // Elites and world bosses are left out to keep the fight short. One kill that counts for the
  // quest is enough here.
  const wolf = world.mobs.find(({ isElite, isWorldBoss }) => !isElite && !isWorldBoss)!;
  world.teleportTo('taoyuan', wolf.x + 3, wolf.z);
  await shell.play(() => world.quests[quest]!.kills > 0, fight(visit));

  // Counts the remaining kills as done.
  Object.assign(world.quests[quest]!, { kills: 3, completed: true });
  // Both the save and the reward lose one response, so the first tap on the quest ends unconfirmed
  // and the second has to finish the same claim.
  shell.losses.set('world/save', 1).set('world/reward', 1);
  shell.act('menu');
  shell.frame();
  shell.tap('quests');
  shell.frame();
  shell.tap(quest);
  await shell.play(() => shell.view.adventure.message === '奖励未确认，请重试');
  shell.tap(quest);
  await shell.play(() => shell.view.adventure.message === '奖励已到账');
  const { spiritStones } = world.player;
  expect(spiritStones).toBeGreaterThanOrEqual(90);

  shell.act('back');
  shell.act('back');
  shell.frame();
  shell.tap('confirm');
  await shell.play(() => shell.view.adventure.exit);
  // No save is passed in, so whatever this visit knows has come from the server.
  const second = open(WORLD, player);
  await second.shell.play(() => second.session.world);
  expect(second.session.world!.player).toMatchObject({ spiritStones, kills: world.player.kills });
  expect(second.session.world!.quests[quest]).toMatchObject({ claimed: true });
});

test('a player who waits for a realm with the panel closed keeps the place, also after a restart', async () => {
  const player = await server.player();
  const { session, shell } = open(WORLD, player);
  const tapIn = async (cell: string) => {
    // A cell may appear later than its panel or without a tap, so both are awaited before tapping.
    await shell.play(() => shell.view.adventure.cells?.some(({ id, tap }) => id === cell && tap));
    shell.tap(cell);
  };
  await shell.play(() => shell.view.adventure.channel > 0);
  shell.act('menu');
  await tapIn('team');
  await tapIn('relay_array_break');
  await shell.play(() => session.realm.state?.instance);
  const { instanceId } = session.realm.state!.instance!;
  // In a world this sets the panel to null without ending the visit. The place in the realm must
  // survive that.
  session.closePanel();
  const polls = () => shell.carried.filter(({ path }) => path === 'world/coop/state').length;
  const before = polls();
  // One request may already have been under way when the panel closed. Two more show that polling
  // goes on.
  await shell.play(() => polls() > before + 1);

  const again = open(WORLD, player);
  // The new session has joined nothing itself, so the instance it finds must be the one kept by
  // the server.
  await again.shell.play(() => again.session.realm.state);
  expect(again.session.realm.state?.instance?.instanceId).toBe(instanceId);
});

test('whoever keeps pressing "gather" gets his herb', async () => {
  const { session, shell } = open({ adventure: 'world' });
  await shell.play(() => session.world);
  const { player, gatherNodes } = session.world!;
  const { x, z } = gatherNodes[0]!;
  session.world!.teleportTo(player.region, x, z);
  // The order is repeated while the herb is being gathered, so a further press must not start the
  // work over.
  await shell.play(
    () => !gatherNodes[0]!.available,
    () => shell.act('interact'),
    HURRIED,
  );
});

test('without a server the shell keeps the world: a quest is finished on foot and practised, and its reward arrives', async () => {
  const visit = open({ adventure: 'world' });
  const { session, shell } = visit;
  const notice = () => shell.view.adventure.message;
  await shell.play(() => session.world);
  const world = session.world!;
  const quest = 'q_taoyuan_foxes';
  // Each step needs a frame: the first shows the cells to tap, the second what the tap has led to.
  const turnTo = (cellId: string) => {
    shell.act('interact');
    shell.frame();
    shell.tap(cellId);
    shell.frame();
  };
  turnTo(quest);
  const strike = fight(visit);
  // Strikes are held back while the hero has a destination, so that they don't interrupt the walk.
  const decide = () => {
    if (!session.destination) strike();
  };
  await shell.play(() => world.quests[quest]!.completed, decide, HURRIED);
  expect(shell.view.adventure.objective).toContain('完成');
  shell.act('recall');
  await shell.play(() => !session.destination, undefined, HURRIED);
  turnTo(quest);
  await shell.play(() => notice() === '奖励已到账');
  const { spiritStones } = world.player;

  shell.frame();
  shell.tap(quest);
  // The quest has been claimed, so tapping it once more starts practice instead of paying again.
  expect(shell.frame().adventure.objective).toContain('复练');
  shell.act('leave');
  shell.frame();
  shell.tap('confirm');
  await shell.play(() => shell.view.adventure.exit);
  // `pendingSave` is cleared after each frame, so this holds only if the frame that reports the
  // exit also carries the last save.
  expect(shell.view.adventure.save).toBe(shell.save);

  const next = open({ adventure: 'world', save: shell.save });
  await next.shell.play(() => next.session.world);
  expect(next.session.world!.player.spiritStones).toBe(spiritStones);
  expect(next.session.world!.quests[quest]).toMatchObject({ claimed: true });
  // The text is no valid JSON, so loading fails and opens the "failed" panel. Leaving from there
  // must not hand out a save, which would replace the player's stored text.
  const spoiled = open({ adventure: 'world', save: '{' });
  await spoiled.shell.play(() => spoiled.shell.view.adventure.panel === 'failed');
  spoiled.shell.act('back');
  expect(spoiled.shell.frame().adventure).toMatchObject({ exit: true });
  expect(spoiled.shell.save).toBeUndefined();
});

test('after another device has saved, nothing is overwritten, and the player can leave', async () => {
  const player = await server.player();
  const enter = async () => {
    const visit = open({ adventure: 'world' }, player);
    await visit.shell.play(() => visit.session.world);
    return visit;
  };
  const leave = ({ shell }: Visit) => {
    shell.act('leave');
    shell.frame();
    shell.tap('confirm');
  };
  // Both visits begin before either one saves, so they start from the same stored state.
  const [old, other] = [await enter(), await enter()];
  // A recognisable amount, by which the last check tells whose save the server has kept.
  other.session.world!.player.spiritStones = 55;
  leave(other);
  await other.shell.play(() => other.shell.view.adventure.exit);

  leave(old);
  await old.shell.play(() => old.shell.view.adventure.message === '其他设备已更新进度，请重新进入');
  // The refused save keeps the player in the panel. Leaving takes a further decision, to abandon
  // this visit's progress.
  expect(old.shell.view.adventure).toMatchObject({ panel: 'leave', exit: false });
  old.shell.tap('abandon');
  expect(old.shell.frame().adventure.exit).toBe(true);
  expect((await player.client.worldCharacter()).character).toMatchObject({ spiritStones: 55 });
});

test("a bounty that is claimed after the day's end is said to have expired", async () => {
  const { session, shell } = open(WORLD, await server.player());
  // The daily key is awaited first, because replacing it earlier could be undone when the real one
  // arrives.
  await shell.play(() => session.world?.dailyKey);
  const { bounties, saveMetadata } = session.world!;
  // Set high so that missing progress isn't what stops the claim. The outdated day is then the
  // reason left.
  bounties[0]!.progress = 99;
  saveMetadata.dailyKey = '2020-01-01';
  session.open('quests');
  shell.frame();
  shell.tap(bounties[0]!.id);
  await shell.play(() => shell.view.adventure.message === '新的一天已开始，昨日悬赏已过期');
});
