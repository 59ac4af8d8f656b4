/*
 * Tests the way of a stage run from its start to its payment, with a test server and on the device
 * alone. A typical test opens a hub, starts a run, lets the scripted player finish it and settles
 * the outcome, then looks at the hub's state, its toasts and the server's balances. Lost or late
 * answers come from objects that inherit from the client and replace single methods. The tests
 * share one server and its clock, so they use players of their own and compare balances before and
 * after.
 */
import { once } from 'node:events';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import type { StageInputTrace } from '#adventure/stage/run/input-trace';
import { STAGE_RULES, type StageTicket } from '#adventure/stage/run/run-from-ticket';
import { towerPreview } from '#adventure/stage-mode/hub/hub-choices';
import type { StageAccount } from '#adventure/stage-mode/hub/hub-services';
import { abandonStageRun, settleStageRun } from '#adventure/stage-mode/hub/run-settlement';
import { climbTower, startStageRun } from '#adventure/stage-mode/hub/run-start';
import { type RunOutcome, StageHub } from '#adventure/stage-mode/hub/stage-hub';
import { claimChapterChest, sweepStage } from '#adventure/stage-mode/hub/sweeps-and-chests';
import type { ApiSession } from '#app/account/client/stored-session';
import { changeProfile } from '#server/adventure/stage-profiles';
import { startTsWorker } from '#server/checks/ts-worker';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { readBalances } from '#server/wallet/holdings';
import type { StageCompleteRequest, StageStartRequest } from '#shared/account-api/stages';
import { playTicket, ticketFor } from './played-run';

const HERO = 'pk_jianxian';
const { stages, chests } = stageChapters[0]!;
const FIRST = stages[0]!;
/**
 * For tests that ask the server without a hub. The key is fixed, so the same account that sends
 * this twice gets the same run; whoever needs a second run must change the key.
 */
const START: StageStartRequest = {
  kind: 'campaign',
  stageId: FIRST.id,
  floor: 1,
  heroId: HERO,
  blessingIds: [],
  rules: STAGE_RULES,
  idempotencyKey: 'k',
};

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  // Each day has another tower.
  server.server.clock.set(Date.parse('2027-01-01T12:00Z'));
});
afterAll(() => server.close());

/**
 * Opens a hub as a page would. Each call without records gets a new, empty device; passing the
 * records of an earlier hub stands for a reload or a second tab on the same device.
 */
async function openHub(account: StageAccount, records = new Map<string, unknown>(), canDraw = true) {
  const toasts: string[] = [];
  const device = {
    read: (key: string) => records.get(key),
    // The copy through JSON keeps later changes to the hub's objects out of the records, as real
    // storage would. It also means that a value must survive JSON: undefined would throw here,
    // null does not.
    write: (key: string, value: unknown) => void records.set(key, JSON.parse(JSON.stringify(value))),
  };
  const onToast = (text: string) => toasts.push(text);
  const onAssetsUpdated = vi.fn();
  const hub = new StageHub({ account, device, onToast, onAssetsUpdated, canDraw: () => canDraw }, HERO);
  await hub.open();
  return { hub, toasts, records, onAssetsUpdated };
}

/** The server's clock advances by the length of the run. */
function play(hub: StageHub): RunOutcome {
  const outcome = playAtOnce(hub);
  // The server compares the claimed length of a run with its own clock, so a claim sent without
  // this step is refused as too early. The clock counts milliseconds, hence the factor.
  server.server.clock.advance(outcome.result.elapsedSec * 1000);
  return outcome;
}

/**
 * For tests in which the server's clock must stand still. A run must have been started, because
 * the hub's launch serves as the ticket.
 */
function playAtOnce(hub: StageHub): RunOutcome {
  const { run, result, claim } = playTicket(hub.state.launch!);
  return { result, trace: claim.trace as StageInputTrace, report: run.getDiagnosticReport() };
}

const stonesOf = (accountId: string) => readBalances(server.server, accountId).spirit_stone;

describe('with a server', () => {
  test('a victory whose confirmation was lost survives closing the page, and pays once', async () => {
    const { client, accountId } = await server.player();
    const before = stonesOf(accountId);
    // The claim reaches the server and is paid there; what fails is the answer. All other calls go
    // to the real client through the prototype.
    const deaf = Object.assign(Object.create(client), {
      stageComplete: (claim: StageCompleteRequest) =>
        client.stageComplete(claim).then(() => Promise.reject(new Error('lost'))),
    });
    const closed = await openHub(deaf);
    await startStageRun(closed.hub, 'campaign', FIRST);
    await settleStageRun(closed.hub, play(closed.hub));
    expect(closed.toasts).toEqual(['lost']);

    // The same records carry the unpaid result over to two new pages, which both send it.
    const { hub, records, onAssetsUpdated } = await openHub(client, closed.records);
    const otherPage = await openHub(client, records);
    await settleStageRun(otherPage.hub, otherPage.hub.state.pending!);
    await settleStageRun(hub, hub.state.pending!);
    expect(hub.state).toMatchObject({
      pending: null,
      launch: null,
      settlement: { firstClearBonus: 120 },
      progress: { stamina: 114 },
    });
    // 60 stones for the victory and 120 for the first clear, although the claim was sent three
    // times.
    expect(stonesOf(accountId) - before).toBe(180);
    expect(onAssetsUpdated).toHaveBeenCalledOnce();
    expect((await client.worldRoster()).roster[HERO]).toMatchObject({
      stageStars: hub.state.settlement?.result.stars,
    });
    expect((await openHub(client, records)).hub.state.pending).toBeNull();
  });

  test('a trial that outlasts its login is paid when the player has signed in again', async () => {
    const { client, accountId } = await server.player();
    // Kept so that the same login can be put back after the run.
    const { session } = client as unknown as { session: ApiSession };
    const before = stonesOf(accountId);
    const { hub, records } = await openHub(client);
    await startStageRun(hub, 'campaign', FIRST);
    client.setSession(undefined);
    await settleStageRun(hub, play(hub));
    // Without a login the result cannot be paid, so it must stay pending and reach the next page
    // through the records.
    expect(hub.state.pending).not.toBeNull();

    client.setSession(session);
    const next = await openHub(client, records);
    await settleStageRun(next.hub, next.hub.state.pending!);
    expect(stonesOf(accountId) - before).toBe(180);
  });

  test('a run whose page was closed starts again for nothing, also after another, pays once, and costs stamina the next time', async () => {
    const { client } = await server.player();
    // Once with an account and once on the device alone, because both must charge alike.
    for (const account of [client, server.client()]) {
      const closed = await openHub(account);
      await startStageRun(closed.hub, 'campaign', FIRST);
      const { hub } = await openHub(account, closed.records);
      // A tower run in between must not make the hub forget that the first stage is already paid
      // for. It costs no stamina itself, so 114 below is 120 less one start of 6.
      await climbTower(hub);
      abandonStageRun(hub);
      await startStageRun(hub, 'campaign', FIRST);
      await settleStageRun(hub, play(hub));
      expect(hub.state).toMatchObject({
        settlement: { firstClearBonus: 120 },
        progress: { stamina: 114 },
      });
      // The paid run has been settled, so this start is a new one and costs another 6.
      await startStageRun(hub, 'campaign', FIRST);
      expect(hub.state.progress.stamina).toBe(108);
    }
  });

  test('of one run played in two tabs, the first result counts, and the other tab lets go of it', async () => {
    const { client } = await server.player();
    const { hub, records } = await openHub(client);
    await startStageRun(hub, 'campaign', FIRST);
    const otherTab = await openHub(client, records);
    // The second tab finds the run of the first in the shared records and plays the same one.
    await startStageRun(otherTab.hub, 'campaign', FIRST);
    await settleStageRun(hub, play(hub));
    const { result, report, trace } = play(otherTab.hub);
    // The same ticket and the same scripted player would give the same result, and repeating that
    // is allowed. Another hash turns it into a second, different result.
    const later = { ...result, verificationHash: '00000000' };
    await settleStageRun(otherTab.hub, { result: later, report, trace });
    // The toast says that this run has been settled elsewhere and that this result no longer
    // counts.
    expect(otherTab.toasts).toEqual(['本局已在别处结算，这次的成绩不再计入']);
    expect((await openHub(client, records)).hub.state).toMatchObject({
      launch: null,
      pending: null,
      progress: { stamina: 114, starsByStage: { [FIRST.id]: hub.state.settlement!.result.stars } },
    });
  });

  test('a start that the player has left begins nothing later, and costs nothing again', async () => {
    const { client } = await server.player();
    let answer = () => {};
    // The executor runs at once, so answer already releases the reply when the slow client is
    // used.
    const answered = new Promise<void>((resolve) => {
      answer = resolve;
    });
    // The server begins and charges the run, but the page does not hear of it until answer is
    // called.
    const slow = Object.assign(Object.create(client), {
      stageStart: (wish: StageStartRequest) =>
        client.stageStart(wish).then((reply) => answered.then(() => reply)),
    });
    const left = await openHub(slow);
    const start = startStageRun(left.hub, 'campaign', FIRST);
    left.hub.dropStart();
    // Must end although the reply is still held back; otherwise the test would hang here.
    await start;

    const { hub } = await openHub(client, left.records);
    await startStageRun(hub, 'campaign', FIRST);
    // The new page takes over the run that the server has already charged, so 6 is paid once.
    expect(hub.state).toMatchObject({ launch: { stageId: FIRST.id }, progress: { stamina: 114 } });
    answer();
    await answered;
    // The late reply must neither launch the run on the page that was left nor show a message
    // there.
    expect([left.hub.state.launch, left.toasts]).toEqual([null, []]);
    // Giving up a run ends the claim to a free start, so the next one costs 6 again.
    abandonStageRun(hub);
    await startStageRun(hub, 'campaign', FIRST);
    expect(hub.state.progress.stamina).toBe(108);
  });

  test('the result is shown although the payment of the hero hangs, and a receipt that never comes is asked for again', async () => {
    const { client } = await server.player();
    let fail = (_: Error) => {};
    // Each call replaces fail, so it rejects the latest request that hangs.
    const hang = () =>
      new Promise<never>((_, reject) => {
        fail = reject;
      });
    const stuck = Object.assign(Object.create(client), { stageComplete: hang, worldRoster: hang });
    const { hub } = await openHub(stuck);
    await startStageRun(hub, 'campaign', FIRST);
    const outcome = play(hub);
    // Just setTimeout is faked, so that a minute passes at once while promises go on as usual. The
    // fake must be in place before settling sets its timers.
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const settling = settleStageRun(hub, outcome);
    vi.advanceTimersByTime(60_000);
    vi.useRealTimers();
    await settling;
    // The hub has stopped waiting by itself and kept the outcome, so the player can ask again.
    expect(hub.state).toMatchObject({ pending: outcome, isSettling: false });

    // Removes the replacement, so the client's own method shows through the prototype again. The
    // roster still hangs, which is why the settlement has to appear before payment ends.
    delete stuck.stageComplete;
    const payment = settleStageRun(hub, outcome);
    await vi.waitFor(() => expect(hub.state.settlement?.firstClearBonus).toBe(120));
    // The race has an already rejected promise in second place, so it succeeds as soon as payment
    // is done and fails at once otherwise. Each new attempt rejects the request that hangs by
    // then.
    await vi.waitFor(() => {
      fail(new Error('lost'));
      return Promise.race([payment, Promise.reject(new Error('still hangs'))]);
    });
  });

  test('a receipt whose answer is lost comes a little later, without a press', async () => {
    const { client } = await server.player();
    const { hub } = await openHub(client);
    await startStageRun(hub, 'campaign', FIRST);
    const outcome = play(hub);
    // Resolves when the server has answered the claim, while the hub goes on waiting for that
    // answer.
    const payment = new Promise<void>((notePayment) => {
      const hold = async (send: () => Promise<Response>) => {
        await send();
        notePayment();
        return new Promise<never>(() => {});
      };
      interfere(client, hold, { times: 1 });
    });
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const settling = settleStageRun(hub, outcome);
    // Without this wait, the run might be given up before its result has reached the server.
    await payment;
    // A run whose result is on its way can't be given up.
    abandonStageRun(hub);
    expect(hub.state.launch).not.toBeNull();
    // Long enough for the hub to stop waiting and ask again by itself. The second request is not
    // held, so the receipt arrives without another call of settleStageRun.
    vi.advanceTimersByTime(12_000);
    vi.useRealTimers();
    await settling;
    expect(hub.state.settlement?.firstClearBonus).toBe(120);
  });

  test('a run that cannot be verified yet is not treated as cheating, and counts later', async () => {
    const { hub, toasts } = await openHub((await server.player()).client);
    await startStageRun(hub, 'campaign', FIRST);
    // The server's clock has not moved since the start, so the run seems to have taken no time.
    const outcome = playAtOnce(hub);
    await settleStageRun(hub, outcome);
    // The toast asks the player to try again in a minute, so the result has to stay pending.
    expect(toasts).toEqual(['服务端未能确认本次成绩，请一分钟后重试']);
    server.server.clock.advance(outcome.result.elapsedSec * 1000);
    await settleStageRun(hub, hub.state.pending!);
    expect(hub.state.settlement?.firstClearBonus).toBe(120);
  });

  test('a run that a page of an earlier release has played is dropped, and its stamina is returned', async () => {
    const { client } = await server.player();
    // A start without rules is how the server recognises a page of an earlier release. The rest of
    // the wish is passed on unchanged.
    const earlier = Object.assign(Object.create(client), {
      stageStart: ({ rules: _, ...wish }: StageStartRequest) => client.stageStart(wish),
    });
    const { hub, toasts } = await openHub(earlier);
    await startStageRun(hub, 'campaign', FIRST);
    const { runId } = hub.state.launch!;
    const { result, report, trace } = play(hub);
    // The missing last input makes the replay differ from the result. For a run that was started
    // with current rules, a shortened trace counts as tampering instead.
    await settleStageRun(hub, { result, report, trace: trace.slice(0, -1) });
    // The toast says that the stages were updated, that the result cannot count and that the
    // stamina has been returned.
    expect(toasts).toEqual(['闯关已更新，本次成绩无法计入，仙露已退还']);
    expect(hub.state).toMatchObject({ launch: null, pending: null, progress: { stamina: 120 } });
    // The run is gone after the refund, so a second claim finds nothing that could be returned
    // again.
    const again = client.stageComplete({ ...START, ...result, trace: [], runId: runId!, playerName: '' });
    await expect(again, 'it is returned once').rejects.toMatchObject({ errorName: 'NOT_FOUND' });
  });

  test('a server of the last release, which runs on while its sources are updated, can read the new verdicts', async () => {
    const thread = startTsWorker(new URL('../../local-server/checks/check-thread.ts', import.meta.url));
    const ticket = ticketFor(FIRST.id, HERO);
    const { result, claim } = playTicket(ticket);
    // The message is written out because its form is what the running server sends: id, kind and
    // evidence must keep their names and order, and so must the fields of the reply.
    thread.postMessage({ id: 1, kind: 'stage', evidence: [ticket, claim] });
    const [reply] = await once(thread, 'message');
    // Comes before the check, so that a failing check leaves no thread behind.
    await thread.terminate();
    expect(reply).toMatchObject({ id: 1, verdict: { ok: true, result: { stars: result.stars } } });
  });

  test('where the server has other rules, no run begins and no stamina is spent', async () => {
    const { client } = await server.player();
    const older = Object.assign(Object.create(client), {
      stageStart: (wish: StageStartRequest) => client.stageStart({ ...wish, rules: wish.rules! - 1 }),
    });
    const { hub, toasts } = await openHub(older);
    await startStageRun(hub, 'campaign', FIRST);
    expect([hub.state.launch, toasts]).toEqual([null, ['闯关已更新，请重新加载页面']]);
    // Asks the server itself, because the hub's own number would not show a charge that it had
    // missed.
    expect((await client.stageProfile()).profile.stamina).toBe(120);
  });

  test('a changed trace, hash, star count or ticket is refused, and the true result still counts', async () => {
    const [{ client }, stranger] = [await server.player(), await server.player()];
    const { hub } = await openHub(client);
    await startStageRun(hub, 'campaign', FIRST);
    const { result, trace } = play(hub);
    const claim = { ...START, ...result, trace, runId: hub.state.launch!.runId!, playerName: '' };
    // A second run of the same account, whose ticket the last forgery borrows for a result that
    // was played with another hero.
    const other = await client.stageStart({ ...START, heroId: 'lyra' });
    // Each entry replaces a few fields of a claim that is otherwise true, so the refusal is due to
    // that change. The star count stays between 1 and 3 but always differs: 3 becomes 1, and 1
    // becomes 2.
    const forgeries: Partial<StageCompleteRequest>[] = [
      { trace: trace.slice(0, -5) },
      { trace: [[40, 1000, 0, 0, null, null], ...trace] },
      { trace: 'won' },
      { verificationHash: '00000000' },
      { stars: (result.stars % 3) + 1 },
      { elapsedSec: 1 },
      { stageId: 'c6_s6' },
      { runId: other.run.runId, heroId: 'lyra' },
    ];
    for (const forgery of forgeries)
      await expect(client.stageComplete({ ...claim, ...forgery })).rejects.toMatchObject({
        errorName: 'DATA_TAMPERING_DETECTED',
      });
    // A true claim from another account is not called tampering: for that account, the run does
    // not exist.
    await expect(stranger.client.stageComplete(claim)).rejects.toMatchObject({ errorName: 'NOT_FOUND' });
    // No refused claim has left stars behind or used up the run, so the true one still gets its
    // first bonus.
    expect((await client.stageProfile()).profile.starsByStage).toEqual({});
    expect((await client.stageComplete(claim)).firstClearBonus).toBe(120);
  });

  test('a ticket is valid for one run that lasted as long as it claims', async () => {
    const { client } = await server.player();
    const tickets = [
      await client.stageStart(START),
      await client.stageStart({ ...START, idempotencyKey: 'l' }),
    ];
    const claims = tickets.map(({ run }) => {
      const { result, claim } = playTicket({ ...run, ...START } as StageTicket);
      return { ...START, ...result, trace: claim.trace, runId: run.runId, playerName: '' };
    });
    const { elapsedSec } = claims[0]!;
    const tooSoon = { errorName: 'DATA_TAMPERING_DETECTED' };
    // Both runs have been played, but the server's clock still shows the time of their start.
    await expect(client.stageComplete(claims[0]!)).rejects.toMatchObject(tooSoon);
    server.server.clock.advance(elapsedSec * 1000);
    await client.stageComplete(claims[0]!);
    // Both tickets were issued at the same time, and yet the time that passed for the first run
    // does not pay for the second. The clock must advance by the second run's own length too.
    await expect(client.stageComplete(claims[1]!)).rejects.toMatchObject(tooSoon);
    server.server.clock.advance(claims[1]!.elapsedSec * 1000);
    await client.stageComplete(claims[1]!);
  });

  test('the cost of a start is charged once, and rewards that were not earned cannot be sold', async () => {
    const { client } = await server.player();
    expect(await client.stageStart(START)).toEqual(await client.stageStart(START));
    const tower = { ...START, kind: 'tower', stageId: 'tower_f1', idempotencyKey: 't' } as const;
    // The calls are wrapped in functions, so that each starts when the loop reaches it and its
    // rejection is expected by then. Several rows pair an id with a floor or a kind that does not
    // belong to it.
    const refusals = [
      [() => client.stageStart({ ...tower, stageId: 'tower_f2', floor: 2 }), 'FORBIDDEN'],
      [() => client.stageStart({ ...tower, stageId: 'tower_f15' }), 'NOT_FOUND'],
      [() => client.stageStart({ ...tower, kind: 'daily' }), 'NOT_FOUND'],
      [() => client.stageStart({ ...tower, kind: 'campaign', stageId: `trial_${HERO}` }), 'NOT_FOUND'],
      [() => client.stageStart({ ...tower, mode: 'enhanced', blessingIds: ['thunder_seal'] }), 'FORBIDDEN'],
      [() => client.stageSweep(FIRST.id, 1, 's'), 'TASK_NOT_COMPLETE'],
      [() => client.stageClaimChest(1, 1), 'TASK_NOT_COMPLETE'],
      [() => client.worldSaveRoster({}, HERO, 3), 'VERSION_CONFLICT'],
    ] as const;
    for (const [ask, errorName] of refusals) await expect(ask()).rejects.toMatchObject({ errorName });
  });

  test('a won floor opens the next, earns a blessing and stands on the board', async () => {
    const { client } = await server.player('登塔客');
    const { hub, toasts, records } = await openHub(client);
    await hub.browse({ tab: 'tower', towerMode: 'enhanced' });
    await climbTower(hub);
    await settleStageRun(hub, play(hub));
    const entry = { rank: 1, playerName: '登塔客', floor: 1, heroId: HERO };
    // The board may arrive after the settlement, so the test waits for it.
    await vi.waitFor(() => expect(hub.state.board).toMatchObject([entry]));
    await startStageRun(hub, 'tower', towerPreview(hub.state, hub.todayKey).stage, { practiceReplay: true });
    abandonStageRun(hub);
    // With a blessing still to be chosen, climbing leads back to the offer instead of starting a
    // floor. The practice run before it must not have used up that choice.
    await climbTower(hub);
    expect(hub.state).toMatchObject({ launch: null, isResultShown: true, settlement: null });
    // Starting with a blessing from the offer is what settles the choice. After that, the climb
    // goes on with it even though this run is given up.
    await startStageRun(hub, 'tower', towerPreview(hub.state, hub.todayKey).stage, {
      blessings: hub.state.climb!.offer.slice(0, 1),
    });
    abandonStageRun(hub);
    await climbTower(hub);
    expect(hub.state.launch).toMatchObject({
      floor: 2,
      blessings: { length: 1 },
      stage: { recommendedPower: Math.round(1200 * 1.13) },
    });
    await settleStageRun(hub, play(hub));
    const { report, replayFrames } = hub.state.settlement!;
    // Frames are kept exactly when the report names a first failure, so a run without one has
    // nothing to replay.
    expect(replayFrames.length > 0, 'the first mistake can be watched').toBe(report.firstFailure !== null);

    // Neither other runs nor leaving the screen cost the blessings.
    await hub.browse({ towerMode: 'standard' });
    await climbTower(hub);
    abandonStageRun(hub);
    // This hub has empty records, so floor 3 comes from the account. The blessings below need the
    // records of the device.
    expect((await openHub(client)).hub.state.towerFloor).toBe(3);
    const { hub: later } = await openHub(client, records);
    await later.browse({ tab: 'tower', towerMode: 'enhanced' });
    expect(later.state).toMatchObject({
      towerFloor: 3,
      climb: { blessings: { length: 1 }, offer: { length: 3 } },
    });
    expect(toasts).toEqual([]);
  });

  test('what costs no stamina pays its hero each time, and the account in full once; wins repeated or high in the tower have a daily limit, which the result tells', async () => {
    const { client, accountId } = await server.player();
    const before = stonesOf(accountId);
    // Sends each claim twice and gives the hub the second answer, so a repeated claim must return
    // the same receipt without paying again.
    const stageComplete = (claim: StageCompleteRequest) =>
      client.stageComplete(claim).then(() => client.stageComplete(claim));
    const { hub } = await openHub(Object.assign(Object.create(client), { stageComplete }));
    // The best floor, the floor played and the stones expected for it. The second row repeats a
    // floor far below the best and gets no stones; the third wins the highest open floor.
    for (const [bestTowerFloor, towerFloor, paid] of [
      [75, 75, 3000],
      [75, 2, 0],
      [2, 2, 110],
    ] as const) {
      // The order matters: the profile is changed on the server, then read by the hub, and then
      // the floor is chosen.
      changeProfile({ ...server, accountId }, { bestTowerFloor });
      await hub.open();
      hub.set({ towerFloor });
      await climbTower(hub);
      await settleStageRun(hub, play(hub));
      expect(hub.state.settlement).toMatchObject({ result: { victory: true }, rewardSpiritStones: paid });
    }
    // 3000 + 0 + 110. The hero's gold below, in contrast, also counts the repeated win: floor 2
    // adds 240 both times.
    expect(stonesOf(accountId) - before).toBe(3110);
    expect((await client.worldRoster()).roster[HERO]).toMatchObject({ gold: 500 + 3140 + 2 * 240 });
  });

  test('progress is shown as soon as the line lets it through, and leaves the floor that was chosen meanwhile', async () => {
    const { client } = await server.player();
    const lose = () => Promise.reject(new Error('lost'));
    // The first two reads fail and later ones reach the server, so the hub has to ask a third
    // time.
    const stageProfile = vi.fn(client.stageProfile).mockImplementationOnce(lose).mockImplementationOnce(lose);
    const { hub } = await openHub(Object.assign(Object.create(client), { stageProfile }));
    expect(hub.state.isCloudSynced).toBe(false);
    await hub.browse({ tab: 'campaign' });
    // Chosen before the profile has arrived, which must not set the floor back.
    hub.set({ towerFloor: 3 });
    await vi.waitFor(() => expect(hub.state.isCloudSynced).toBe(true));
    expect(hub.state.towerFloor).toBe(3);
  });

  test('stars open sweeps and chests, which pay once', async () => {
    const { client, accountId } = await server.player();
    const { hub } = await openHub(client);
    // Starts from a complete progress and changes the stars alone, so the row has all fields that
    // a profile needs.
    const stars = JSON.stringify({ ...hub.state.progress, starsByStage: { c1_s1: 3, c1_s2: 3 } });
    server.server.db.run(
      'INSERT INTO stage_profiles VALUES (?, ?, ?)',
      accountId,
      stars,
      server.server.clock.now(),
    );
    const before = stonesOf(accountId);
    const { hub: otherDevice } = await openHub(client);
    // Five sweeps cost 5 * 6 = 30. Both calls have the same key, so 90 remain rather than 60.
    await client.stageSweep(FIRST.id, 5, 'again');
    expect((await client.stageSweep(FIRST.id, 5, 'again')).profile.stamina).toBe(90);
    // The reply to the first claim is lost on its way.
    interfere(client, 'lose the answer', { times: 1 });
    await claimChapterChest(hub, 1, 1, chests[0]!);
    expect(hub.state.progress.claimedChests).toEqual(['ch1_1']);
    // This page does not know that the chest is taken. It must end up with the same list of
    // chests, without a second payment of 160.
    await claimChapterChest(otherDevice, 1, 1, chests[0]!);
    await expect.poll(() => otherDevice.state.progress.claimedChests).toEqual(['ch1_1']);
    expect(stonesOf(accountId) - before).toBe(5 * 60 + 160);

    // Too little for five sweeps, but for an account the server's number counts: 90 - 30 = 60.
    hub.changeProgress({ stamina: 5 });
    await sweepStage(hub, FIRST, 5);
    expect(hub.state.progress.stamina).toBe(60);

    // The profile from before a sweep arrives after it.
    const outdated = client.stageProfile();
    // The old profile must have been read before the sweep, otherwise it would already contain it.
    await outdated;
    const { stageProfile } = client;
    let arrive = () => {};
    // Serves one call and puts the real method back at once, so that later reads are not delayed.
    client.stageProfile = () => {
      client.stageProfile = stageProfile;
      return new Promise((resolve) => {
        arrive = () => resolve(outdated);
      });
    };
    const reading = hub.open();
    await sweepStage(hub, FIRST, 1);
    arrive();
    await reading;
    // One sweep makes 60 into 54. The late profile still says 60 and must not replace the newer
    // number.
    expect(hub.state.progress.stamina).toBe(54);
  });
});

describe('on the device alone', () => {
  // The keys under which the hub keeps its records. They must match the hub's own, or the prepared
  // progress would not be found.
  const PROGRESS = 'vantor_rift_stage_progress_v5';
  const WORLD = 'vantor_rift_open_world_save_v5';

  test('a first clear pays its bonus and its hero, and leaves the rest of the world alone; practice pays nothing', async () => {
    const world = { heroId: 'lyra', cultivationLevel: 3, roster: { lost_hero: { level: 9 } } };
    const { hub, records } = await openHub(server.client(), new Map([[WORLD, world]]));
    for (const practiceReplay of [false, false, true]) {
      await startStageRun(hub, 'campaign', FIRST, { practiceReplay });
      await settleStageRun(hub, play(hub));
    }
    // Two paid starts take 2 * 6 from 120. The first win brings 60 + 120 stones and the second 60;
    // the practice run changes neither number.
    expect(hub.state.progress).toMatchObject({ stamina: 108, totalStonesEarned: 60 + 120 + 60 });
    expect(records.get(WORLD)).toMatchObject({
      ...world,
      roster: { ...world.roster, [HERO]: { heroId: HERO } },
    });
  });

  test('signing in leaves the progress of the device alone', async () => {
    const records = new Map<string, unknown>([[PROGRESS, { starsByStage: { [FIRST.id]: 3 } }]]);
    // The hub of a fresh account has no stars. Opening it must not write that over the progress
    // the device has on its own.
    await openHub((await server.player()).client, records);
    const { hub } = await openHub(server.client(), records);
    expect(hub.state.progress.starsByStage).toEqual({ [FIRST.id]: 3 });
  });

  test('sweeps and chests count what they say, and that only accounts are paid', async () => {
    const { hub, toasts } = await openHub(server.client());
    await sweepStage(hub, FIRST, 5);
    await claimChapterChest(hub, 1, 1, chests[0]!);
    // Five sweeps of 60 and the chest with 160. The toasts name these amounts and add that the
    // player is not signed in.
    expect(hub.state.progress.totalStonesEarned).toBe(300 + 160);
    expect(toasts.join()).toMatch(/300 灵石 · 未登录.*160 灵石 \+20 仙玉 · 未登录/);
  });

  test('a won floor leads on to the next, but a lower one that was chosen stays', async () => {
    const { hub } = await openHub(server.client(), new Map([[PROGRESS, { bestTowerFloor: 7 }]]));
    // Winning floor 7, the highest open one, moves on to 8. The second win repeats floor 7, which
    // is no longer the highest, so the choice stays.
    for (const shown of [8, 7]) {
      await climbTower(hub);
      await settleStageRun(hub, play(hub));
      expect(hub.state.towerFloor).toBe(shown);
      hub.set({ towerFloor: 7 });
    }
  });

  test('without blessings, the enhanced tower begins at its foot, and the standard one goes on at the top', async () => {
    // A saved climb at floor 51 that has neither blessings nor an offer, so there is nothing to go
    // on with.
    const lost = { floor: 51, blessings: [], offer: [] };
    const records = new Map<string, unknown>([
      [PROGRESS, { bestTowerFloor: 51 }],
      ['vantor_rift_tower_climb_v1', lost],
    ]);
    const { hub } = await openHub(server.client(), records);
    await hub.browse({ tab: 'tower', towerMode: 'enhanced' });
    expect(hub.state.towerFloor).toBe(1);
    await hub.browse({ towerMode: 'standard' });
    expect(hub.state.towerFloor).toBe(51);
    // Choosing the mode that is already shown must not jump back to the top floor.
    hub.set({ towerFloor: 7 });
    await hub.browse({ towerMode: 'standard' });
    expect(hub.state.towerFloor).toBe(7);
  });

  test('where nothing can be drawn, no run starts or costs stamina', async () => {
    const { hub, toasts } = await openHub(server.client(), undefined, false);
    await startStageRun(hub, 'campaign', FIRST);
    expect(hub.state).toMatchObject({ launch: null, progress: { stamina: 120 } });
    expect(toasts).toHaveLength(1);
  });

  test('stamina bars stages and sweeps until a new day brings it back', async () => {
    // 5 is one less than a start costs and far from the 30 of five sweeps. The 7 in place of a
    // list of chests must be read as an empty list.
    const { hub, toasts } = await openHub(
      server.client(),
      new Map([[PROGRESS, { stamina: 5, claimedChests: 7 }]]),
    );
    await startStageRun(hub, 'campaign', FIRST);
    await sweepStage(hub, FIRST, 5);
    expect(toasts).toEqual(['仙露体力不足，请稍候恢复！', '仙露体力不足（需 30 点）']);
    expect(hub.state).toMatchObject({ launch: null, progress: { claimedChests: [] } });
    // The same low stamina, but saved with an earlier day, so opening the hub fills it up to 120.
    const later = await openHub(
      server.client(),
      new Map([[PROGRESS, { stamina: 5, staminaDay: '2020-01-01' }]]),
    );
    expect(later.hub.state.progress.stamina).toBe(120);
  });
});
