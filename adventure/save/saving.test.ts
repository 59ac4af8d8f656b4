/*
 * Plays whole visits against a running test server: a visit pays waiting wins, loads through
 * CloudSaves, plays on a WorldPlayerState and saves through SaveKeeper, and a further visit then
 * shows what was really stored. In between, the line is broken with `interfere` or a replaced
 * `fetch`. Handing the same device to the next visit makes it a reload, while leaving it out makes
 * it another device that knows only the server's record. An interference has to be taken back
 * before the steps that are meant to get through, so the order of `restore` calls matters as much
 * as that of the saves.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { CloudSaves } from '#adventure/save/cloud-saves';
import { type DeviceRecords, readLocalSave, writeLocalSave } from '#adventure/save/local-world-save';
import { RewardClaimer } from '#adventure/save/reward-claimer';
import { SaveKeeper } from '#adventure/save/save-keeper';
import { markOf } from '#adventure/save/save-marks';
import { keepWin, payWaitingWins, payWinOnDevice } from '#adventure/save/stage-wins';
import { type WorldQuest, worldQuests } from '#adventure/world/catalog/quests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { payHeroes } from '#adventure/world-scene/stored-world';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestPlayer, type TestServer } from '#server/testing/test-server';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const NEWCOMER = { heroId: 'pk_jianxian', playerName: '天命者' };

/**
 * Values pass through JSON, so a reader gets a copy that later play cannot change, NaN comes back
 * as null, and undefined fields vanish. Copying `records` gives a second device with the state of
 * that moment.
 */
function openDevice(records = new Map<string, string>()): DeviceRecords & { records: Map<string, string> } {
  return {
    records,
    read: (key) => JSON.parse(records.get(key) ?? 'null'),
    write: (key, value) => void records.set(key, JSON.stringify(value)),
  };
}

/** A visit to the open world, with everything that the page does from the loading screen on. */
async function visit({ client, accountId }: TestPlayer, device = openDevice()) {
  const cloud = new CloudSaves(client, accountId);
  // A failed payment must not keep the visit from starting. `load` sends the unsent save itself,
  // so it doesn't depend on this call having done so.
  await payHeroes(device, cloud).catch(() => {});
  const save = await cloud.load(device, NEWCOMER);
  const world = new WorldPlayerState({ ...NEWCOMER, save, now: Date.now });
  const [onFailure, loadAgain] = [vi.fn(), vi.fn()];
  // The keeper has to come after `load`, because its constructor takes over the revision that was
  // read. It also registers the visit on the device, from which moment the keepers of earlier
  // visits there give way.
  const keeper = new SaveKeeper({ world, device, cloud, isClaiming: () => false, onFailure, loadAgain });
  return { world, keeper, device, cloud, onFailure, loadAgain };
}

/** Wins a trial on another device, which pays the hero. */
async function winElsewhere({ client, accountId }: TestPlayer, heroId: string, index = 0): Promise<void> {
  // The run is written into the database as already finished, then paid from an empty device. The
  // index keeps the run ids of one account apart, so a test with several wins has to pass
  // different ones. The 250 stones and the bonus of 50 make up the 300 that are kept below.
  const runId = `${accountId}-${index}`;
  server.server.db.run(
    `INSERT INTO stage_runs (id, account_id, request_key, kind, mode, day, floor, ticket, stars, stones, first_clear_bonus, finished_at)
     VALUES (?1, ?2, ?1, 'tower', 'standard', '', 1, ?3, 3, 250, 50, ?4)`,
    ...[runId, accountId, JSON.stringify({ heroId }), index],
  );
  const elsewhere = openDevice();
  keepWin(elsewhere, accountId, runId, { heroId, floor: 1, stars: 3, stones: 300 });
  await payWaitingWins(elsewhere, new CloudSaves(client, accountId));
}

test('progress comes back on the next visit, saves made in a row are one write, and more follow by themselves', async () => {
  const player = await server.player();
  const { world, keeper } = await visit(player);
  world.player.spiritStones = 50;
  // The write starts only after the synchronous code that follows, and serializes the world then,
  // so it stores 77 although it was requested at 50. The two later calls find it still queued and
  // share its promise, which is why the revision is 1 and not 3.
  const first = keeper.save(true);
  world.player.spiritStones = 77;
  expect(await Promise.all([first, keeper.save(true), keeper.save(true)])).toEqual([true, true, true]);
  expect(keeper.writer.revision).toBe(1);
  expect((await visit(player)).world.player.spiritStones).toBe(77);
  // Queueing a save sets the waiting time to 0. After 19 seconds nothing is due, and one more
  // reaches the 20 of the autosave, so exactly one write follows.
  for (const seconds of [19, 1]) keeper.step(seconds);
  await keeper.lastSave;
  expect(keeper.writer.revision).toBe(2);
});

test('an account that has only won trials has yet to begin its journey', async () => {
  const player = await server.player();
  const device = openDevice();
  keepWin(device, player.accountId, 'run', { heroId: NEWCOMER.heroId, floor: 1, stars: 3, stones: 300 });
  const first = await visit(player, device);
  // The payment has created a hero but no world. `load` therefore builds a fresh world, lays the
  // paid roster over it and sets `isFirstVisit`. The first save then creates the record that ends
  // this state.
  expect([first.world.player.gold > 0, first.cloud.isFirstVisit]).toEqual([true, true]);
  await first.keeper.save(true);
  expect((await visit(player)).cloud.isFirstVisit).toBe(false);
});

test('whoever has won trials with one hero begins the journey of another with the usual gold', async () => {
  const player = await server.player();
  const device = openDevice();
  keepWin(device, player.accountId, 'run', { heroId: 'lyra', floor: 1, stars: 3, stones: 300 });
  const { player: hero, heroRoster } = (await visit(player, device)).world;
  // The paid roster is laid over the fresh one hero by hero, so the win shows up with lyra alone
  // and the played hero keeps the 500 gold of a new one.
  expect([hero.heroId, hero.gold, heroRoster.lyra!.stageStars]).toEqual([NEWCOMER.heroId, 500, 3]);
});

test('a hero is paid once for each won trial, whatever happens to him while the payment is open', async () => {
  const { client, accountId } = await server.player();
  const pay = (device: DeviceRecords) => payWaitingWins(device, new CloudSaves(client, accountId));
  const [here, elsewhere] = [openDevice(), openDevice()];
  const win = (device: DeviceRecords, runId: string) =>
    keepWin(device, accountId, runId, { heroId: 'lyra', floor: 1, stars: 3, stones: 300 });
  // Errors are swallowed because the win stays on the device after a failed payment, and a later
  // call tries again.
  const payWhile = async (happens: Parameters<typeof interfere>[1]) => {
    const restore = interfere(client, happens, { method: 'POST' });
    await pay(here).catch(() => {});
    restore();
  };

  win(here, 'first');
  await payWhile('lose the request');
  win(elsewhere, 'second');
  await pay(elsewhere);
  // The third win is kept while a payment is already under way, so it must not be cleared away
  // together with what that payment has settled.
  await payWhile((send) => {
    win(here, 'third');
    return send();
  });
  await payWhile('lose the answer');
  const { roster, revision = 0 } = await client.worldRoster();
  // Without `paidRuns`, the hero's own record no longer tells which wins it contains. The last
  // payment must not count the third win again all the same.
  const asSavedByAnOlderVersion = { ...Object(roster.lyra), paidRuns: undefined };
  await client.worldSaveRoster({ lyra: asSavedByAnOlderVersion }, 'lyra', revision);
  await pay(here);
  // Three wins of 3 stars and 300 stones give 9 stars and 500 + 900 = 1400 gold. A win that was
  // lost or paid twice would shift both by one share.
  expect((await client.worldRoster()).roster.lyra).toMatchObject({
    stageStars: 9,
    gold: 500 + 3 * 300,
    exp: 3 * 475,
  });
});

test('a payment that hangs holds up the next one for some seconds only', async () => {
  const device = openDevice();
  keepWin(device, 'me', 'run', { heroId: 'lyra', floor: 1, stars: 3, stones: 300 });
  // This object has no `use` method. A payment that gets its turn and passes `sendUnsent`
  // therefore fails with an error that names `use`, which is how the test sees that the second one
  // was not held up for good.
  const pay = (answer: Promise<void>) =>
    payHeroes(device, { accountId: 'me', sendUnsent: () => answer } as unknown as CloudSaves);
  vi.useFakeTimers();
  void pay(new Promise(() => {}));
  const next = pay(Promise.resolve());
  // The rejection occurs while the fake clock advances, before the expectation below is attached.
  // Without this handler it would be reported as unhandled.
  next.catch(() => {});
  await vi.advanceTimersByTimeAsync(40_000);
  vi.useRealTimers();
  await expect(next).rejects.toThrow('use');
});

test('on another day, the bounties start again with the first frame', async () => {
  const player = await server.player();
  const { world, keeper } = await visit(player);
  world.saveMetadata.dailyKey = '2020-01-01';
  world.bounties[0]!.claimed = true;
  // The save is serialized before the reply's day reaches this world, so the server's record still
  // holds the claimed bounty for the next visit to find.
  await keeper.save(true);
  const next = await visit(player);
  expect(next.world.bounties[0]!.claimed).toBe(true);
  // No time has to pass: the waiting time starts at its full 20 seconds, so even a frame of 0
  // seconds saves. The day in the reply then starts the bounties anew.
  next.keeper.step(0);
  await vi.waitFor(() => expect(next.world.bounties[0]!.claimed).toBe(false));
});

test('what a closed page could not send stays on the device, unless another device has saved since', async () => {
  const player = await server.player();
  const first = await visit(player);
  await first.keeper.save(true);
  let restore = interfere(player.client, 'lose the request');
  first.world.player.spiritStones = 500;
  void first.keeper.save(true);
  await vi.waitFor(() => expect(first.onFailure).toHaveBeenCalledWith(false));
  restore();

  // The copy matters. On the original device this visit would send and remove the kept save, and
  // `first` would no longer be the latest visit there, so it could not keep the 600 below.
  const again = await visit(player, openDevice(new Map(first.device.records)));
  expect(again.world.player.spiritStones).toBe(500);

  restore = interfere(player.client, 'lose the request');
  first.world.player.spiritStones = 600;
  await first.keeper.save(true);
  restore();
  const elsewhere = await visit(player);
  elsewhere.world.player.spiritStones = 9;
  await elsewhere.keeper.save(true);
  keepWin(first.device, player.accountId, 'run', {
    heroId: NEWCOMER.heroId,
    floor: 1,
    stars: 3,
    stones: 300,
  });
  // This CloudSaves and the next one are thrown away, so nobody is told that the 600 are outdated.
  // After a conflict `sendUnsent` leaves the record on the device, and so the full visit below can
  // still report it.
  await payWaitingWins(first.device, new CloudSaves(player.client, player.accountId));
  // The player lost patience before this one was read.
  await new CloudSaves(player.client, player.accountId).load(first.device, NEWCOMER);
  const overtaken = await visit(player, first.device);
  expect([overtaken.world.player.spiritStones, overtaken.cloud.isOvertaken]).toEqual([9, true]);
  // The keeper of the previous visit has begun a visit on this device, which ends the report. The
  // player hears of the loss once.
  expect((await visit(player, first.device)).cloud.isOvertaken).toBe(false);
});

test('a new player whose first visit never reached the server continues from the device', async () => {
  const player = await server.player();
  const first = await visit(player);
  const restore = interfere(player.client, 'lose the request');
  first.world.player.spiritStones = 321;
  await first.keeper.save(true);
  restore();
  // This visit on another device only reads, so the account still has no world when the first
  // device sends its save, which expects revision 0.
  expect((await visit(player)).world.player.spiritStones).not.toBe(321);
  expect((await visit(player, first.device)).world.player.spiritStones).toBe(321);
});

test('what a closed page could not send is repaired if the server refuses it as damaged', async () => {
  const player = await server.player();
  const { world, keeper, device } = await visit(player);
  const restore = interfere(player.client, 'lose the request');
  world.player.spiritStones = 500;
  // On its way through JSON this becomes null, which the server refuses as invalid. `sendUnsent`
  // then loads the save into a WorldPlayerState and sends what that serializes, so one bad number
  // doesn't cost the 500 stones.
  world.player.materials.spirit_herb = Number.NaN;
  await keeper.save(true);
  restore();
  expect((await visit(player, device)).world.player.spiritStones).toBe(500);
});

test.each([
  ['lose the request', 'none'],
  ['lose the answer', 'none'],
  ['lose the answer', 'lyra'],
] as const)(
  'a page that was closed over an unanswered claim has lost neither the reward nor what came after (%s, trials won elsewhere: %s)',
  async (how, winner) => {
    const player = await server.player();
    const { client } = player;
    const { world, keeper, device } = await visit(player);
    const [{ id, targetKills, rewardSpiritStones }] = [...worldQuests.values()] as [WorldQuest];
    // The quest is earned but not claimed. `applyWorldReward` needs the kill count to reach the
    // target, on the device as well as when the claim is settled later.
    Object.assign(world.quests[id]!, { kills: targetKills, completed: true });
    let restore = () => {};
    const claim = new RewardClaimer().claim(
      world,
      { kind: 'quest', id },
      {
        writer: keeper.writer,
        save: () => keeper.save(true),
        post: (body) => {
          // The line breaks only from the first claim on, because the save that `claim` makes
          // beforehand has to arrive. As a doubtful claim is posted again, the former interference
          // is taken back first so that they don't pile up.
          restore();
          restore = interfere(player.client, how);
          return client.worldReward(body);
        },
      },
    );
    await expect(claim).rejects.toThrow();
    world.player.spiritStones += 41;
    // The writer has to settle the claim first, and that goes through `post` and fails again. So
    // this save is not sent, but stays on the device with the claim beside it and without the
    // reward.
    await keeper.save(true);
    restore();
    if (winner !== 'none') await winElsewhere(player, winner);

    const again = await visit(player, device);
    // `load` posts the kept claim once more and adds the reward to the kept save before sending
    // it. If the server had granted it already, the same claim gets the same reply, so the reward
    // counts once in each case.
    expect(again.world.player.spiritStones).toBe(41 + rewardSpiritStones);
    expect(await again.keeper.save(true)).toBe(true);
    expect((await visit(player)).world.player.spiritStones).toBe(41 + rewardSpiritStones);
  },
);

test('an unsent save brings back the heroes as played here, whatever the clocks say, but no old copies of others', async () => {
  const player = await server.player();
  const { client, accountId } = player;
  const rival = 'lyra';
  const first = await visit(player);
  // Switching there and back puts the rival into the roster while the first hero remains the one
  // who is played.
  first.world.switchHero(rival);
  first.world.switchHero(NEWCOMER.heroId);
  await first.keeper.save(true);
  const changeRoster = async (heroId: string, changes: object) => {
    const { roster, revision = 0 } = await client.worldRoster();
    await client.worldSaveRoster({ [heroId]: { ...Object(roster[heroId]), ...changes } }, heroId, revision);
  };
  // The server's copy of the played hero now seems to be about 28 hours newer than anything made
  // here. If the clocks decided, it would win over the 7777 gold kept on the device.
  await changeRoster(NEWCOMER.heroId, { updatedAt: Date.now() + 1e8 });

  const again = await visit(player, first.device);
  let restore = interfere(player.client, 'lose the request');
  again.world.player.gold = 7777;
  void again.keeper.save(true);
  await vi.waitFor(() => expect(again.onFailure).toHaveBeenCalled());
  restore();
  const next = await visit(player, again.device);
  expect(next.world.player.gold).toBe(7777);

  restore = interfere(player.client, 'lose the answer');
  await next.keeper.save(true);
  next.world.player.gold = 8888;
  void next.keeper.save(true);
  await vi.waitFor(() => expect(next.onFailure).toHaveBeenCalledTimes(2));
  restore();
  await winElsewhere(player, rival);
  // The kept save still has the rival as of before the win. The played hero has to come from it
  // with 8888 gold, while the old copy of the rival must not erase the 3 stars.
  await new CloudSaves(client, accountId).sendUnsent(next.device);
  const { roster } = await client.worldRoster();
  expect([roster[NEWCOMER.heroId], roster[rival]]).toMatchObject([{ gold: 8888 }, { stageStars: 3 }]);
});

test.each([
  ['no save arrived any more', 'lose the request', false],
  ['the answer to the last save was lost', 'lose the answer', false],
  ['the answer to the last save was lost and the page goes on', 'lose the answer', true],
] as const)(
  'what was played without a line is joined with trials won on another device meanwhile, when %s',
  async (_, how, goesOn) => {
    const player = await server.player();
    const { client, accountId } = player;
    const { world, keeper, device } = await visit(player);
    await keeper.save(true);
    let restore = interfere(player.client, how);
    world.player.gold = 1000;
    await keeper.save(true);
    restore();
    restore = interfere(player.client, 'lose the request');
    world.player.gold = 7777;
    world.player.spiritStones = 41;
    await keeper.save(true);
    restore();

    // More than a hero remembers.
    const wins = ['lyra', ...Array(22).fill(NEWCOMER.heroId)];
    // Each win gets its own index and thus its own run id. The payments also move the revision far
    // beyond the one that the kept save names.
    for (const [index, heroId] of wins.entries()) await winElsewhere(player, heroId, index);
    if (goesOn) {
      restore = interfere(client, 'lose the request', { method: 'POST' });
      await keeper.save(true);
      restore();
      // The line works again, but the save is refused because of the wins paid elsewhere. It must
      // stay on the device, since the next visit is to join it with them.
      expect(await keeper.save(true)).toBe(false);
    }

    // The device doesn't learn that its save has arrived now, and sends it again.
    restore = interfere(client, 'lose the answer', { method: 'POST' });
    // A missing answer is neither a conflict nor a refusal, so `sendUnsent` rejects and keeps the
    // record. The visit below sends the same save a second time although the server has it.
    await expect(new CloudSaves(client, accountId).sendUnsent(device)).rejects.toThrow();
    restore();
    const again = await visit(player, device);
    expect(again.cloud.isOvertaken).toBe(false);
    // 22 wins of 300 on top of the 7777 make 14377 gold, and 22 times 3 stars make 66. Lyra has
    // one win on top of her first 500 gold, hence 800. Joining the save twice would show in these
    // sums.
    expect(again.world.player).toMatchObject({ gold: 7777 + 22 * 300, spiritStones: 41 });
    expect(again.world.heroRoster).toMatchObject({
      [NEWCOMER.heroId]: { stageStars: 66 },
      lyra: { stageStars: 3, gold: 800 },
    });
    expect(await again.keeper.save(true)).toBe(true);
  },
);

test('a hero played without a line keeps that progress if only he wins a trial on another device meanwhile', async () => {
  const player = await server.player();
  const { world, keeper, device } = await visit(player);
  let restore = interfere(player.client, 'lose the answer');
  await keeper.save(true);
  restore();
  restore = interfere(player.client, 'lose the request');
  world.switchHero('lyra');
  world.player.gold = 5000;
  await keeper.save(true);
  restore();
  await winElsewhere(player, 'lyra');
  // The 5000 gold from the device and the 300 paid elsewhere add up. Taking either copy of the
  // hero as a whole would lose the other part.
  expect((await visit(player, device)).world.player).toMatchObject({ heroId: 'lyra', gold: 5300 });
});

test.each(['arrived', 'was lost'])(
  'what was played since the last save %s is joined with a trial won on another device before the line came back',
  async (fate) => {
    const player = await server.player();
    const { world, keeper, device } = await visit(player);
    await keeper.save(true);
    // For a save that arrived, `restore` does nothing, so both cases run through the same steps.
    const restore = fate === 'arrived' ? () => {} : interfere(player.client, 'lose the request');
    await keeper.save(true);
    restore();
    world.player.spiritStones = 41;
    await winElsewhere(player, NEWCOMER.heroId);
    // The payment has moved the revision since this keeper's last save, so the server refuses this
    // one. The 41 stones remain on the device, and the next visit joins them with the win: 500 +
    // 300 = 800 gold.
    expect(await keeper.save(true)).toBe(false);
    expect((await visit(player, device)).world.player).toMatchObject({ gold: 800, spiritStones: 41 });
  },
);

test('a trial won on another device is not mistaken for a save that had arrived before the visit', async () => {
  const player = await server.player();
  const { world, keeper, device } = await visit(player);
  world.switchHero('lyra');
  world.switchHero(NEWCOMER.heroId);
  const restore = interfere(player.client, 'lose the answer');
  await keeper.save(true);
  await keeper.save(true);
  restore();
  const again = await visit(player, device);
  // The win moves the revision after `again` has loaded. To its keeper this looks just like a late
  // save of the same device, but treating it as one would write the old copy of lyra over the 3
  // stars.
  await winElsewhere(player, 'lyra');
  await again.keeper.save(true);
  expect((await visit(player, device)).world.heroRoster.lyra).toMatchObject({ stageStars: 3 });
});

test('a trial won on another device is not mistaken for the last save that arrived before one was lost', async () => {
  const player = await server.player();
  const { world, keeper, device } = await visit(player);
  world.switchHero('lyra');
  world.switchHero(NEWCOMER.heroId);
  const restore = interfere(player.client, async (send) => {
    const answer = await send();
    // Asked for while the first one still has no answer.
    void keeper.save(true);
    // A write is sent only after the one before it has ended, so this hits the second save and not
    // the one whose answer is being returned.
    interfere(player.client, 'lose the request');
    return answer;
  });
  await keeper.save(true);
  // By now this is the second save, because queueing it replaced the promise. It resolves to false
  // instead of rejecting, so it can be awaited without a handler.
  await keeper.lastSave;
  restore();
  await winElsewhere(player, 'lyra');
  expect((await visit(player, device)).world.heroRoster.lyra).toMatchObject({ stageStars: 3 });
});

test('a visit that was left on a dead line does not replace what the next one could not send', async () => {
  const player = await server.player();
  const left = await visit(player);
  let giveUp: ((error: Error) => void) | undefined;
  interfere(player.client, () => new Promise((_, reject) => (giveUp = reject)), { times: 1 });
  void left.keeper.save(true);
  // The first save has not begun to write yet, so this call shares its promise. `returning`
  // therefore ends only when the hanging request is given up.
  const returning = left.keeper.save(true);
  await vi.waitUntil(() => giveUp);
  // With `setTimeout` alone faked, waits with a time limit run out at once, while `Date` and thus
  // the times in the saves stay real.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const entering = visit(player, left.device);
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  const { world, keeper, device } = await entering;
  const restore = interfere(player.client, 'lose the request');
  world.player.spiritStones = 600;
  await keeper.save(true);
  // The old visit hears of its failure only after the new one has kept 600 on the same device. It
  // must neither replace nor remove that record.
  giveUp!(new TypeError('Failed to fetch'));
  await returning;
  restore();
  expect((await visit(player, device)).world.player.spiritStones).toBe(600);
});

/*
 * Short courses of visits on a bad line that have cost progress, or could. `wake` is the save of the first tab, `lobby`
 * sends what was kept on the device, `win` is a trial won on another device, and `elsewhere` a visit with it.
 */
test.each([
  'open, save unanswered, earn, save lost',
  'open, earn, save late, earn, save lost, arrive, earn, save',
  'open, earn, save late, earn, save, arrive',
  'open, save late, open, earn, arrive, save',
  'open, save, open, earn, save unanswered, save unanswered, wake',
  'open, save, open, earn, save lost, wake',
  'open, open, earn, win pk_jianxian, save, wake',
  'open, earn, save lost, win pk_jianxian, lobby, earn, save',
  'open, save, win lyra, earn, save, play lyra, save',
  'open, earn, save, save, elsewhere, save',
  'open, earn, save unanswered, elsewhere, elsewhere',
])('no progress is lost, nor another device blamed: %s', async (course) => {
  const player = await server.player();
  const { client, accountId } = player;
  // Taken once before the loop, so that the function set in each step calls the real one and not
  // that of the step before.
  const { fetch: real } = client.device;
  const device = openDevice();
  const tabs: Awaited<ReturnType<typeof visit>>[] = [];
  const late: (() => Promise<unknown>)[] = [];
  // `push` returns the new length, which serves as the index of the win and so gives each one a
  // different run id.
  const wins: string[] = [];
  // Grows with each earning, here or elsewhere, so the final number of stones tells exactly which
  // state has survived.
  let earned = 0;
  for (const step of course.split(', ')) {
    const [word, how = ''] = step.split(' ');
    const { world, keeper } = tabs.at(-1) ?? {};
    // Reading works in each step, and without a second word writing does too. Otherwise the page
    // sees a failure each time, but the server may have the request: `unanswered` delivers it now,
    // `late` holds it for `arrive`, and `lost` drops it.
    client.device.fetch = async (url, init) => {
      if (!how || init.method === 'GET') return real(url, init);
      // The page may have aborted its request by the time this is sent, so the signal is removed.
      if (how === 'late') late.push(() => real(url, { ...init, signal: null }));
      if (how === 'unanswered') await real(url, init);
      throw new TypeError('Failed to fetch');
    };
    if (word === 'open') tabs.push(await visit(player, device));
    else if (word === 'earn') {
      // Moves the world's time on. A keeper whose first save is refused drops the kept save of a
      // world whose time is still 0, as nothing has been played in it.
      world!.step({ moveX: 0, moveZ: 0 }, 0.1);
      world!.player.spiritStones = ++earned;
    } else if (word === 'save') await keeper!.save(true);
    else if (word === 'wake') await tabs[0]!.keeper.save(true);
    else if (word === 'play') world!.switchHero(how);
    else {
      // For `win` the second word is a hero and not a fate of the request. Without the real
      // `fetch`, the payment would fail.
      client.device.fetch = real;
      if (word === 'arrive') for (const send of late.splice(0)) await send();
      else if (word === 'lobby') await new CloudSaves(client, accountId).sendUnsent(device);
      else if (word === 'elsewhere') {
        // No device is passed, so this visit knows only what the server has, and its save replaces
        // the stones of the tabs.
        const other = await visit(player);
        other.world.player.spiritStones = ++earned;
        await other.keeper.save(true);
      } else await winElsewhere(player, how, wins.push(how));
    }
  }
  client.device.fetch = real;
  const { world, cloud } = await visit(player, device);
  const stars = (heroId: string) => world.heroRoster[heroId]?.stageStars ?? 0;
  // The stars of both heroes are added up because each win brings 3, whoever won it. Two wins, for
  // example, must give 6.
  expect([world.player.spiritStones, stars(NEWCOMER.heroId) + stars('lyra'), cloud.isOvertaken]).toEqual([
    earned,
    3 * wins.length,
    false,
  ]);
});

test('what an older version could not send is still sent, also if a save before it had no answer', async () => {
  const player = await server.player();
  const { client, accountId } = player;
  const { world, device } = await visit(player);
  const saveOf = (stones: number) => {
    world.player.spiritStones = stones;
    return world.serialize();
  };
  const unanswered = saveOf(1);
  await client.worldSave(unanswered, 0);
  const afterMark = markOf(unanswered);
  // The record has no mark of a visit and expects revision 0, though the server is already past
  // it. `afterMark`, made of the hero and the time of the unanswered save, is what links the
  // stored record to this device.
  device.write(`vantor_rift_open_world_unsent_v1:${accountId}`, { revision: 0, afterMark, save: saveOf(2) });
  expect((await visit(player, device)).world.player.spiritStones).toBe(2);
});

test('a last save without an answer is known again after an update of the server that changes its digests', async () => {
  const player = await server.player();
  const { keeper, device } = await visit(player);
  const restore = interfere(player.client, 'lose the answer');
  await keeper.save(true);
  restore();
  // The stored digest no longer matches the save that the device sends again, so it has to be
  // recognised by something else.
  server.server.db.run("UPDATE world_saves SET digests = 'former' WHERE account_id = ?", player.accountId);
  expect((await visit(player, device)).cloud.isOvertaken).toBe(false);
});

test('goods whose sale was never confirmed leave the bag with the next save, and their price arrives with another', async () => {
  const [seller, buyer] = [await server.player(), await server.player()];
  const { world, keeper } = await visit(seller);
  const other = await visit(buyer);
  other.world.player.spiritStones = 100;
  await Promise.all([keeper.save(true), other.keeper.save(true)]);
  const belongings = () => [world.player.materials.spirit_herb, world.player.spiritStones];
  const [herbs, stones] = belongings() as [number, number];
  const goods = { itemType: 'material', itemId: 'spirit_herb', quantity: 1, unitPrice: 20 } as const;
  // The listing is made through the client alone, so the seller's world still has the herb, as it
  // would if the answer had been lost. The next save's reply names the open trade, and only then
  // does the herb leave the bag.
  const { listingId } = await seller.client.worldCreateAuction({ ...goods, sellerName: '' });
  await keeper.save(true);
  expect(belongings()).toEqual([herbs - 1, stones]);
  await buyer.client.worldBuyAuction(listingId);
  await keeper.save(true);
  // Trades are taken from a reply after the save was serialized, so their effect reaches the
  // server with the following save. This one must not bring the price a second time: the seller
  // ends with 19 stones more, not 38.
  await keeper.save(true);
  expect(belongings()).toEqual([herbs - 1, stones + 19]);
});

test('a save whose response was lost is not mistaken for another device, but a save from another device ends all saving', async () => {
  const player = await server.player();
  const { world, keeper, onFailure } = await visit(player);
  await keeper.save(true);
  const restore = interfere(player.client, 'lose the answer');
  expect(await keeper.save(true)).toBe(false);
  restore();
  world.player.spiritStones = 30;
  // The server has the unanswered save, so its revision is one ahead of the keeper's. It accepts
  // this one because it can tell that the save before came from the same visit.
  expect(await keeper.save(true)).toBe(true);

  // Both visits load the same revision before either saves, so whichever saves second is refused.
  const justLoaded = await visit(player);
  const elsewhere = await visit(player);
  elsewhere.world.player.spiritStones = 31;
  await elsewhere.keeper.save(true);
  await justLoaded.keeper.save(true);
  expect([justLoaded.loadAgain, justLoaded.onFailure].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // Nothing was played in that world, so its keeper has dropped the kept save after the refusal,
  // and the next visit has no loss to report.
  expect((await visit(player, justLoaded.device)).cloud.isOvertaken).toBe(false);
  world.player.spiritStones = 32;
  expect(await keeper.save(true)).toBe(false);
  expect(onFailure).toHaveBeenLastCalledWith(true);
  // The writer is blocked for good, so nothing is sent any more. With `strict` the caller gets a
  // rejection where it would otherwise get false.
  await expect(keeper.save(true, true)).rejects.toThrow();
  expect((await visit(player)).world.player.spiritStones).toBe(31);
});

test.each(['before', 'while'])(
  'a save that arrives late, %s the next visit saves for the first time, is not mistaken for that of another device',
  async (moment) => {
    const player = await server.player();
    const first = await visit(player);
    await first.keeper.save(true);
    let arrive: (() => void) | undefined;
    // The request is held back before it is sent, not after, so the server knows nothing of this
    // save until `arrive` is called.
    const hold = (send: () => Promise<Response>) => new Promise<void>((go) => (arrive = go)).then(send);
    interfere(player.client, hold, { times: 1 });
    const late = first.keeper.save(true);
    await vi.waitUntil(() => arrive);
    first.world.player.spiritStones = 62;
    // This save waits behind the held one but is kept on the device at once. The next visit thus
    // finds 62 there, while an older state is still on its way.
    void first.keeper.save(true);

    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const entering = visit(player, first.device);
    await vi.advanceTimersByTimeAsync(5000);
    vi.useRealTimers();
    const { world, keeper, loadAgain } = await entering;
    expect(world.player.spiritStones).toBe(62);
    world.player.spiritStones = 63;
    const arriveNow = () => {
      arrive!();
      return late;
    };
    // The old save arrives either before the new visit's first write or between its start and its
    // arrival. In both cases the new keeper must not be told to load again.
    if (moment === 'before') await arriveNow();
    else interfere(player.client, (send) => arriveNow().then(send), { method: 'POST' });
    await keeper.save(true);
    expect(loadAgain).not.toHaveBeenCalled();
    const next = await visit(player, first.device);
    expect([next.world.player.spiritStones, next.cloud.isOvertaken]).toEqual([63, false]);
  },
);

test('without an account, an old tab gives way to a later one, but neither a full device nor a clock that is set back ends saving', () => {
  const device = openDevice();
  const openTab = (records: DeviceRecords = device) => {
    const world = new WorldPlayerState({ ...NEWCOMER, save: readLocalSave(records), now: Date.now });
    const [onFailure, loadAgain] = [vi.fn(), vi.fn()];
    const keeper = new SaveKeeper({ world, device: records, isClaiming: () => false, onFailure, loadAgain });
    return { world, keeper, onFailure };
  };
  const old = openTab();
  // The first save is due at once. Without an account it is finished before `save` returns its
  // promise, so the calls in this test need no await.
  old.keeper.step(0);
  // The mark of a local save consists of the hero and the time. The jump of 10,000 seconds makes
  // sure that the two tabs write different marks.
  vi.useFakeTimers({ now: Date.now() + 1e7 });
  const later = openTab();
  later.world.player.spiritStones = 900;
  later.keeper.step(0);
  // Pays lyra in the stored save and leaves the mark of the played hero alone. The later tab thus
  // still knows the save as its own and takes lyra's stars over from it.
  payWinOnDevice(device, { heroId: 'lyra', floor: 1, stars: 3, stones: 300 });
  void later.keeper.save(true);
  void old.keeper.save(true);
  expect(old.onFailure.mock.calls).toEqual([[true]]);
  expect(readLocalSave(device)).toMatchObject({ spiritStones: 900, roster: { lyra: { stageStars: 3 } } });

  let isFull = true;
  // While `isFull` is set, writes are dropped silently. The keeper reads the mark again after
  // writing, so it still knows the former save and doesn't take it for another tab's.
  const full = openTab({ read: device.read, write: (...record) => isFull || device.write(...record) });
  full.world.player.spiritStones = 901;
  void full.keeper.save(true);
  isFull = false;
  void full.keeper.save(true);
  expect(readLocalSave(device)).toMatchObject({ spiritStones: 901 });

  // The clock is now behind the stored save. The played hero is taken from the running world
  // regardless of the times, so the 77 gold are stored.
  vi.useRealTimers();
  const setBack = openTab();
  setBack.world.player.gold = 77;
  void setBack.keeper.save(true);
  expect(readLocalSave(device)).toMatchObject({ roster: { [NEWCOMER.heroId]: { gold: 77 } } });
});

test('a damaged record on the device is replaced by the previous one', () => {
  const device = openDevice();
  expect(readLocalSave(device)).toBeNull();
  writeLocalSave(device, { cultivationLevel: 4 });
  // This read is also what copies the save to the former key. Without it, the damaged save below
  // would leave nothing to return.
  expect(readLocalSave(device)).toEqual({ cultivationLevel: 4 });
  writeLocalSave(device, { cultivationLevel: 'four' });
  expect(readLocalSave(device)).toEqual({ cultivationLevel: 4 });
});

describe.each(['before the request', 'before the answer', 'within the answer'])(
  'a link that is cut %s',
  (place) => {
    test.each([1, 2, 3, 4, 5])(
      'at step %i of a payment costs no progress and pays no win twice',
      async (step) => {
        const player = await server.player();
        const { accountId, client } = player;
        const first = await visit(player);
        await first.keeper.save(true);
        const restore = interfere(player.client, 'lose the request');
        // Leaves an unsent save on the device, so that the payment meets a device whose own
        // progress is still open.
        first.world.player.spiritStones = 871;
        await first.keeper.save(true);
        restore();

        const { device } = first;
        const before = Object(first.world.serialize().roster[NEWCOMER.heroId]);
        keepWin(device, accountId, 'run', { heroId: NEWCOMER.heroId, floor: 1, stars: 3, stones: 300 });
        const { fetch: real } = client.device;
        let steps = 0;
        // Counts the requests of the payment and cuts only the one with the number `step`. If the
        // payment makes fewer, it simply succeeds, and the same expectations hold.
        client.device.fetch = async (...request) => {
          const isCut = ++steps === step;
          if (isCut && place === 'before the request') throw new TypeError('Failed to fetch');
          const response = await real(...request);
          if (isCut && place === 'before the answer') throw new TypeError('Failed to fetch');
          // The cut answer keeps its status and headers but only the first 9 characters of its
          // text, so it looks successful and can't be read.
          return isCut ? new Response((await response.text()).slice(0, 9), response) : response;
        };
        const pay = () => payWaitingWins(device, new CloudSaves(client, accountId));
        await pay().catch(() => {});
        client.device.fetch = real;

        const again = await visit(player, device);
        await again.keeper.save(true);
        // The visit has tried to pay already, so this may find nothing left to do. The sums below
        // allow exactly one payment, whichever attempt made it.
        await pay();
        expect(again.world.player.spiritStones).toBe(871);
        const { roster } = await client.worldRoster();
        expect(roster[NEWCOMER.heroId]).toMatchObject({
          gold: before.gold + 300,
          stageStars: before.stageStars + 3,
        });
      },
    );
  },
);
