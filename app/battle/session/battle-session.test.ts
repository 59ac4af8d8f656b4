/*
 * Plays real matches in this thread and checks what the session, the stores, the device wallet and
 * the replay vault hold afterwards. Most tests call open, which launches a config, connects a
 * BattleSession and returns play; a match moves on as play advances the clock, the frames and the
 * fake timers together. Without a config, open uses the launch that an earlier call such as
 * watchReplay or launchExhibition has put in the store. The stores are shared by all tests, so the
 * hooks below reset the settings and leave the battle, and tests that touch other stores clean up
 * themselves.
 */
import { setMaxListeners } from 'node:events';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { NO_BATTLE, useBattle } from '#app/battle/battle-model';
import {
  closeTopPanel,
  holdScoreboard,
  pauseInAbsence,
  setBattlePanel,
  toggleScoreboardPin,
} from '#app/battle/battle-panels';
import type { DvrClip } from '#app/battle/clips/clip-shelf';
import { heroesOf } from '#app/battle/hud/hero-estimates';
import { toggleMute } from '#app/battle/hud/scoreboard/player-marks';
import { launchBattle, leaveBattle, retryBattle, watchReplay } from '#app/battle/launch/launch-battle';
import { lookForLeftMatch, useLeftMatch } from '#app/battle/launch/left-match';
import { rejoinMatch } from '#app/battle/launch/player-launches';
import { launchExhibition } from '#app/battle/launch/spectator-launches';
import { findUnfinishedMatch } from '#app/battle/launch/unfinished-match';
import { lastSecondsOf, NEXT_FOG_VIEW } from '#app/battle/observer/playback';
import { castSurrenderVote } from '#app/battle/screen/surrender-vote.tsx';
import { toggleBattleSound } from '#app/battle/session/apply-settings';
import { addBattleChat, sendPlayerChat, sendQuickChat } from '#app/battle/session/battle-chat';
import { handleBattleNotice } from '#app/battle/session/battle-notices';
import { BattleSession } from '#app/battle/session/battle-session';
import { joinTeammateChat } from '#app/battle/session/join-teammate-chat';
import { keepReplayOnLeaving } from '#app/battle/session/match-ending';
import { SnapshotFeed } from '#app/battle/session/snapshot-feed';
import { TimelineMarkers } from '#app/battle/session/timeline-markers';
import { handleTrainingAction } from '#app/battle/session/training-actions';
import { Studio } from '#app/battle/studio/studio-model';
import { CasterDirector } from '#app/caster/caster-director';
import { ViewerBarrage } from '#app/caster/chat/viewer-barrage';
import { CASTER_SCRIPT } from '#app/caster/script/zh/caster-script';
import { CHAT_SCRIPT } from '#app/caster/script/zh/chat-script';
import { loadDeviceWallet } from '#app/economy/device-wallet';
import { exhibitionOf, exhibitionOfCasting, startCasting } from '#app/lobby/watch-centre/exhibitions';
import { teamVoice } from '#app/online/voice/team-voice';
import type { HighlightExportResult } from '#app/replays/export/export-records';
import { listVaultReplays } from '#app/replays/vault/replay-vault';
import { changeSettings, setKeybinds, useSettings } from '#app/settings/settings-model';
import { useLobby } from '#app/shell/lobby-model';
import { openPanel, showScreen, useShell } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import { LOCAL_QUALITY } from '#battle/client/connection-quality';
import { replayMatch } from '#battle/host/replay-match';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { LOCAL_MATCH_FAILED } from '#battle/worker/protocol';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { buildSpectatorMatchRoster } from '#core/bots/exhibitions/spectator-roster';
import type { Unit } from '#core/model/unit';
import { getQuickChatMessage } from '#shared/chat/quick-chat';
import type { PartyState, ReadyCheck } from '#shared/lobby/lobby-records';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { HighlightMoment } from '#shared/view/spectate-records';
import { SurrenderVote } from '#shared/wire/command-record';
import { WireCcFlags, WireCommandType } from '#shared/wire/wire-enums';
import { i18n } from '#ui/language/i18n';
import { clearToast, toastStore } from '#ui/layers/toast-store';

/**
 * Shared by all sessions here. Its clock moves through advanceTime and not by itself, so minutes
 * of a match take as long as computing them does.
 */
const platform = new HeadlessPlatformAdapter({ useRealClock: false });
// Vitest hoists this call above the imports. That works because the constant is read when the
// adapter is chosen, not when the mock is set up.
vi.mock('#client/platform/platform-adapter', () => ({ choosePlatformAdapter: () => platform }));
vi.mock('#app/shell/picture-quality', () => ({ affordableQuality: () => 'low' }));
// Replaces the only parts of the page that a session uses: the listeners for input.
vi.mock('#app/battle/input/page-listeners', () => ({ listenToPage() {}, async lockSkillKeys() {} }));
// Without targets, this sets the default for emitters and event targets created from now on: Node
// prints its warning about a possible leak above 20 listeners of a kind instead of above 10.
setMaxListeners(20);

/**
 * One step of play, which is also the length of a frame: play(0.5) makes 5 frames.
 */
const STEP_SEC = 0.1;
const toast = () => toastStore.getState()?.text;
/**
 * Holds the getter and not a state, so each battle() reads what the store contains at that moment.
 */
const battle = useBattle.getState;

// Keys and settings that a test changes would otherwise carry over to the next one.
beforeEach(() => useSettings.setState(useSettings.getInitialState()));
afterEach(() => {
  // Comes first, while the fake timers and stubs that the battle has worked with are still in
  // place.
  leaveBattle();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Takes the launch from the store, so something must have launched a battle before. The canvas is
 * a bare object whose getContext gives null, which is enough as long as nothing has to be drawn.
 */
function newSession(): BattleSession {
  const scene = { style: {}, dataset: {}, getContext: () => null } as unknown as HTMLCanvasElement;
  return new BattleSession(battle().launch!, { scene });
}

/** A real session with a real match in this thread, but without terrain. */
async function open(config?: Partial<BattleLaunchConfig>) {
  // The fixed seed makes a match repeatable. A config with its own hostWishes replaces that whole
  // object, seed included.
  if (config) launchBattle({ kind: 'local', modeId: 'classic_1v1', hostWishes: { seed: 3 }, ...config });
  // Timers outside this list stay real. One test below relies on that for setImmediate.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout'] });
  const session = newSession();
  // These steps take the place of session.run(), so that no terrain is loaded and play decides
  // when a frame is made.
  await session.client.session.connect();
  session.client.adoptSession();
  session.transport.sendLoadProgress(100);
  useBattle.setState({ ready: true });
  // Rounds to whole steps: 0.3 / 0.1 falls just short of 3 in floating point, yet makes 3 steps.
  // In each, the clock moves first, the frame is computed with the new time, and then the timers
  // that have come due fire.
  const play = (seconds: number) => {
    for (let step = 0; step < Math.round(seconds / STEP_SEC); step++) {
      platform.advanceTime(1000 * STEP_SEC);
      session.client.stepFrame(STEP_SEC);
      vi.advanceTimersByTime(1000 * STEP_SEC);
    }
  };
  // After these three frames the tests can count on a picture in battle().hud.
  play(0.3);
  return { session, play };
}

test('a finished match keeps its result and recording, and the recording plays', async () => {
  const { session, play } = await open({ blueTeamName: 'Cranes' });
  play(2);
  // Frames tell the time in tenths of a second, but most matches end between two of them.
  session.client.stepFrame(1 / 30);
  // In a match of one against one, this single vote is the whole team's, so it decides.
  session.client.sendCommand({ type: WireCommandType.Surrender, vote: 1 });
  // The result appears with a delay: tests below still find none 0.2 seconds after the vote.
  play(1.5);
  expect(battle().result).toMatchObject({ winner: 'red', reason: 'surrender', hud: { winner: 'red' } });
  expect(battle().result?.localMatchPayout).toMatchObject({ gold: 80, firstWinTriggered: false });
  // The results, the replay and the server's record tell the same length.
  expect(battle().result?.hud.matchTimeSec).toBe(battle().recordedReplay?.durationSec);

  const scores = battle().result?.scores;
  expect(scores).toHaveLength(2);

  const best = { score: 60, startSec: 1.5 } as HighlightMoment;
  // The better moment stands second, so a replay that starts at 1.5 seconds shows that the score
  // decides and not the order.
  battle().recordedReplay!.highlights = [{ ...best, score: 50, startSec: 0 }, best];
  watchReplay(true);
  expect(session.disposed).toBe(true);
  expect(battle()).toMatchObject({
    result: null,
    launch: { kind: 'replay', spectate: true, blueTeamName: 'Cranes' },
  });
  // No config, because watchReplay has already put the launch of the replay in the store.
  const replay = await open();
  expect(battle().hud?.units.length).toBeGreaterThan(0);
  expect([...battle().panels]).toEqual(['exporter']);
  // With 0 digits, a difference below half a second passes, which leaves room for the three frames
  // of open.
  expect(replay.session.client.session.getMatchTimeSec()).toBeCloseTo(best.startSec, 0);
  // A film may go on after the last frame.
  const { client } = replay.session;
  client.startInstantHighlightReplay(lastSecondsOf(battle().hud!, 'mob'), {
    holdAtEnd: true,
    extendEndSec: 60,
  });
  // Nine seconds go well past the end of this short recording. As the film is held there, the
  // replay behind it must not bring up its result yet.
  replay.play(9);
  expect([battle().result, client.session.pace]).toEqual([null, 0.65]);
  client.stopInstantHighlightReplay();
  // To its end, whose figures are those of the match.
  replay.play(6);
  // The end of a replay has its own reason and no match id, so it does not pass for a second
  // match, but it repeats the scores taken above.
  expect(battle().result).toMatchObject({ reason: 'replay_end', matchId: undefined, scores });
});

test('a player who wants less motion finds the own hero in the fountain, and no meteors', async () => {
  // Answers a query by its wording, so that the one for reduced motion matches and others do not.
  vi.stubGlobal('matchMedia', (query: string) => ({ matches: query.includes('reduced-motion') }));
  const { client } = (await open({})).session;
  expect(client.units.records.get(client.session.getLocalHeroId())?.root.visible).toBe(true);
});

test('a player without an account keeps in a battle the name that the lobby shows', async () => {
  await open({});
  expect(heroesOf(battle().hud!)[0]?.name).toBe(useAccount.getState().profile.summonerName);
});

test('whoever was muted in a match is still unheard after a reload, but is heard in the next match', async () => {
  const { session } = await open({ matchId: 'm1' });
  // The own hero comes first in the list, so in a match of one against one the last is the
  // opponent.
  const { id, name } = heroesOf(battle().hud!).at(-1)!;
  // Checks two separate records: chat lines are held back by the sender's name, while the client
  // mutes by the unit's id. Both have to change together.
  const hears = () => {
    addBattleChat([{ sender: name, text: '?', channel: 'all' }], 1);
    return [battle().chatLines.length > 0, !battle().session!.client.mutedUnitIds.has(id)];
  };
  toggleMute(id, name);
  expect(hears()).toEqual([false, false]);
  // Disposes of the session without leaving the match, as a reload would. The same match id is
  // then launched again.
  session.dispose();
  await open({ matchId: 'm1' });
  expect(hears()).toEqual([false, false]);
  // Takes the mute back. The fresh start of 'm1' then shows that this is remembered as well.
  toggleMute(id, name);
  await open({ matchId: 'm1' });
  expect(hears()).toEqual([true, true]);
  // Muted once more, so that 'm2' begins with something that must not be carried over.
  toggleMute(id, name);
  await open({ matchId: 'm2' });
  expect(hears()).toEqual([true, true]);
});

test('a match is paid when it ends, though the player leaves before the result shows', async () => {
  const { session, play } = await open({});
  play(2);
  const before = loadDeviceWallet().spirit_stone;
  session.client.sendCommand({ type: WireCommandType.Surrender, vote: 1 });
  // One step ends the match but does not show the result yet, as the next line confirms.
  play(STEP_SEC);
  expect(battle().result).toBeNull();
  leaveBattle();
  // The 80 are what the first test finds as the payout for the same kind of defeat.
  expect(loadDeviceWallet().spirit_stone).toBe(before + 80);
});

test('the page asks before closing, from the end of a match until its replay is saved', async () => {
  const { session, play } = await open({});
  const page = new EventTarget();
  // Bound, because the code calls addEventListener as a plain function, without the page as its
  // `this`.
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  // dispatchEvent returns false when a listener has prevented the default of a cancelable event,
  // which is how a page has the browser ask before closing.
  const asks = () => !page.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  play(2);
  session.client.sendCommand({ type: WireCommandType.Surrender, vote: 1 });
  // Stops at whichever comes first. That the result is still null afterwards shows that the page
  // asks before it appears.
  while (!asks() && !battle().result) play(STEP_SEC);
  expect(battle().result).toBeNull();
  play(1.5);
  expect(asks()).toBe(true);
  // Saving is asynchronous, so the check is repeated until the page no longer asks.
  await vi.waitFor(() => expect(asks()).toBe(false));
  expect((await listVaultReplays())[0]).toMatchObject({ source: 'self', localKda: '0/0/0', winner: 'red' });
});

test.each([
  ['drawn', exhibitionOf(buildSpectatorMatchRoster('dacheng', 999))],
  ['cast', exhibitionOfCasting(startCasting('classic_3v3', 'dacheng'))],
])('an exhibition that was %s is played by its line-ups', async (_, exhibition) => {
  launchExhibition(exhibition);
  const { session } = await open();
  const heroes = session.client.getLatestUnits().filter(({ kind }) => kind === 'hero');
  const lineUp = (side: string) => heroes.filter(({ team }) => team === side).map(({ heroId }) => heroId);
  // Compared as sorted lists, since the order within a team does not matter here. The exhibition's
  // own list is left as it is by toSorted.
  expect(lineUp('blue').sort()).toEqual(exhibition.blueHeroes.toSorted());
  expect(lineUp('red').sort()).toEqual(exhibition.redHeroes.toSorted());
});

test('the menu pauses a local match, and Escape closes one thing at a time', async () => {
  const { session, play } = await open({});
  for (const panel of ['pause', 'shop'] as const) setBattlePanel(panel, true);
  toggleScoreboardPin();
  // Letting go of the key must not close a scoreboard that is pinned, and the steps below still
  // find it open.
  holdScoreboard(false);
  openPanel('store');
  // The server's tick tells whether the match moves: it stays the same while the match is halted.
  const haltedAt = session.client.session.getLastServerTick();
  play(1);
  expect(session.client.session.getLastServerTick()).toBe(haltedAt);

  // Names the shell's panel first, then those of the battle in the order of opening. An empty
  // shell panel is filtered out.
  const remaining = () => [useShell.getState().panel, ...battle().panels].filter(Boolean).join();
  // Five presses for four open things. The store goes first, then the shop, although the
  // scoreboard was opened after it, then the scoreboard and the menu. The fifth press finds
  // nothing and returns false.
  const steps = Array.from({ length: 5 }, () => [closeTopPanel(), remaining()]);
  expect(steps).toEqual([
    [true, 'pause,shop,scoreboard'],
    [true, 'pause,scoreboard'],
    [true, 'pause'],
    [true, ''],
    [false, ''],
  ]);
  // The opening flight, which blocks the input as well, is over by then.
  play(10);
  const goneOnTo = session.client.session.getLastServerTick();
  expect(goneOnTo).toBeGreaterThan(haltedAt);
  expect(session.input.isUiBlockingWorld()).toBe(false);
  // The HUD also has a button for the settings alone, which hide the battle as well.
  setBattlePanel('settings', true);
  play(1);
  expect(session.client.session.getLastServerTick()).toBe(goneOnTo);
});

test('a match against bots waits while a ready check covers it, but no film that is being made does', async () => {
  const { session, play } = await open({});
  const isGoingOn = () => {
    const before = session.client.session.getLastServerTick();
    play(1);
    return session.client.session.getLastServerTick() > before;
  };
  // An empty object is enough here, since its presence alone has to halt the match.
  useLobby.setState({ readyCheck: {} as ReadyCheck });
  expect(isGoingOn()).toBe(false);
  // The open studio outweighs the ready check, which is still there and halts the match again as
  // soon as the studio closes.
  setBattlePanel('exporter', true);
  expect(isGoingOn()).toBe(true);
  setBattlePanel('exporter', false);
  expect(isGoingOn()).toBe(false);
  useLobby.setState({ readyCheck: null });
  expect(isGoingOn()).toBe(true);
});

test('a match against bots waits for a player who has left the page, but no other match does', async () => {
  const { session, play } = await open({});
  pauseInAbsence();
  const haltedAt = session.client.session.getLastServerTick();
  play(1);
  expect(session.client.session.getLastServerTick()).toBe(haltedAt);

  await open({ spectate: true });
  pauseInAbsence();
  // For a spectator, the call must not even open a panel, whereas it halted the match of a player
  // above.
  expect(battle().panels.size).toBe(0);
});

test('a match against bots goes on after its page was closed, even twice, and the server can still check it', async () => {
  // Keeps entries as its own properties beside the methods, so a test can look for a key with
  // toHaveProperty. As in a browser, getItem gives null for a missing key.
  const storage = {
    getItem: (key: string) => Reflect.get(storage, key) ?? null,
    setItem: (key: string, value: string) => Reflect.set(storage, key, value),
    removeItem: (key: string) => Reflect.deleteProperty(storage, key),
    vantor_rift_unfinished_match_v1_99: '{}',
  };
  vi.stubGlobal('localStorage', storage);
  // A small lock manager: each request waits until the task before it has settled, whatever the
  // name of the lock. A task that does not settle thus holds up those after it.
  let lastLock = Promise.resolve();
  const request = (_: string, task: () => Promise<void>) => (lastLock = lastLock.then(task));
  vi.stubGlobal('navigator', { locks: { request } });
  // Gives orders for 27 seconds, so that there is something to repeat later: for each of three
  // slots a level-up and a walk, to x 3000, 3500 and 4000.
  const fight = ({ session, play }: Awaited<ReturnType<typeof open>>) => {
    for (const slot of [0, 1, 2]) {
      session.client.sendCommand({ type: WireCommandType.LevelUp, slot });
      session.client.sendCommand({ type: WireCommandType.Move, x: 3000 + 500 * slot, y: 4000, flags: 0 });
      play(9);
    }
  };
  const rejoin = async () => {
    await lookForLeftMatch();
    const offer = useLeftMatch.getState().match!;
    await rejoinMatch(offer);
    const { launch } = battle();
    // Another tab may still show the offer.
    await rejoinMatch(offer);
    // toBe compares identity, so a second launch would be noticed even if its contents were equal.
    expect(battle().launch).toBe(launch);
  };
  const begun = await open({ localHeroId: 'lyra' });
  fight(begun);
  // Put in by hand, to see below that highlights come back together with the match.
  const highlights = [{ id: 'first_blood', timeSec: 20 }] as HighlightMoment[];
  begun.session.client.chronicle.recallHighlights(highlights);
  expect(storage, 'orders of the match before').not.toHaveProperty('vantor_rift_unfinished_match_v1_99');
  // Meanwhile, other tabs must not offer it.
  const soon = new Promise((resolve) => setImmediate(resolve, 'waits'));
  expect(await Promise.race([findUnfinishedMatch(), soon])).toBe('waits');
  for (const _ of ['once', 'twice']) {
    pauseInAbsence();
    // Read after the pause, so that the match does not move between this picture and the end of
    // the session.
    const { self } = battle().hud!;
    // Disposing and emptying the store by hand imitates a closed page, which does not leave the
    // battle in an orderly way.
    battle().session!.dispose();
    useBattle.setState(NO_BATTLE);
    showScreen('title');
    await rejoin();
    // It could not be loaded.
    leaveBattle();
    // The offer has to outlast a return that came to nothing.
    await rejoin();
    const back = await open();
    expect(battle().hud?.self).toEqual(self);
    // A start at 0 means that the recording also covers what was played before the page closed.
    expect(back.session.client.session.recording.recorder.getStartMs()).toBe(0);
    expect(back.session.client.chronicle.highlights).toEqual(highlights);
    // Adds new orders, so that the second round has to repeat those given before and after the
    // first return.
    fight(back);
  }

  const { client } = battle().session!;
  let over: MatchOverInfo | undefined;
  client.session.onGameOver((info) => {
    over = info;
  });
  client.sendCommand({ type: WireCommandType.Surrender, vote: 1 });
  client.stepFrame(STEP_SEC);
  // Runs the kept orders through again, as a check by the server would. The generator yields
  // intermediate steps, which the loop discards; the value that comes with `done` can describe the
  // end, and that has to contain the same orders.
  const replay = replayMatch(over!.played!);
  let last = replay.next();
  while (!last.done) last = replay.next();
  expect(last.value.describeEnd().played).toEqual(over!.played);
  leaveBattle();
  await lookForLeftMatch();
  // The match has ended, so leaving it must not turn it into an offer to return.
  expect(useLeftMatch.getState().match).toBeNull();
});

test('a match that is over is paid once, also if it fails before its results are shown', async () => {
  const { session, play } = await open({});
  session.client.sendCommand({ type: WireCommandType.Surrender, vote: 1 });
  play(0.2);
  expect(battle().result).toBeNull();
  // Strikes in the gap between the end of the match and its result.
  session.fail('match_stopped');
  await retryBattle();
  // Trying again has to keep the finished session and let its result appear. A new match in its
  // place could be paid as well.
  expect(session.disposed).toBe(false);
  play(1);
  expect(battle().result).not.toBeNull();
});

test('a message or a vote to surrender that a lost line would swallow does not count as sent', async () => {
  const { session, play } = await open({});
  // Only the reported quality changes, not the transport, so the test sees whether anything is
  // sent at all.
  vi.spyOn(session.client.session, 'getNetworkQuality').mockReturnValue({
    ...LOCAL_QUALITY,
    state: 'reconnecting',
  });
  // Gives the frames time to carry the new quality into the store, where isCutOff looks for it.
  play(0.5);
  const sendVote = vi.spyOn(session.transport, 'sendVote');
  castSurrenderVote(session, SurrenderVote.For);
  // Nothing was sent and the flag is still false, so the buttons stay for another try.
  expect([sendVote.mock.calls, battle().hasVotedOnSurrender]).toEqual([[], false]);
  expect(toast()).toMatch(/未能发出/);
  expect(sendPlayerChat(session, 'team', '我来了')).toBe(false);
  expect(sendQuickChat(session, getQuickChatMessage('def_retreat')!)).toBe(false);
});

test('whoever has voted to surrender can vote again after a minute, and after a lost line', async () => {
  const { session } = await open({});
  const hasVoted = () => battle().hasVotedOnSurrender;
  const vote = () => castSurrenderVote(session, SurrenderVote.For);
  vote();
  // Stops one second short of the minute and then completes it, to pin down the moment. No frames
  // are needed, since a timeout takes the flag back.
  vi.advanceTimersByTime(59_000);
  expect(hasVoted()).toBe(true);
  vi.advanceTimersByTime(1000);
  expect(hasVoted()).toBe(false);
  vote();
  // Takes the flag back at once, although the timer of the second vote still has a minute to run.
  handleBattleNotice(session, 'reconnected');
  expect(hasVoted()).toBe(false);
});

test('an idle player is warned ten seconds before a bot takes over, and any input prevents it', async () => {
  const { session, play } = await open({});
  // Ends at the first warning; the 90 merely bounds the loop. Because it moves in whole seconds,
  // up to one of the ten may be over when the warning is seen, hence the 9 below.
  for (let second = 0; second < 90 && !battle().afkWarning; second++) play(1);
  expect(battle().afkWarning?.remainSec).toBeGreaterThanOrEqual(9);
  play(4);
  // Four seconds later, at most 10 - 4 = 6 are left.
  expect(battle().afkWarning?.remainSec).toBeLessThanOrEqual(6);
  session.idleWatch?.noteActivity();
  expect(battle().afkWarning).toBeNull();
});

test('the touch controls offer voice only to players who have somebody to talk to', async () => {
  const { session, play } = await open({ modeId: 'classic_5v5' });
  const offersVoice = () => session.client.mobileHud.sceneCapabilities.showVoice;
  expect(offersVoice()).toBe(false);
  // Two empty members are enough for a party in which there is somebody to talk to.
  useLobby.setState({ party: { members: [{}, {}] } as PartyState });
  // The lobby's store outlives the battle, so the party has to go even if an expectation fails.
  onTestFinished(() => useLobby.setState({ party: null }));
  play(0.5);
  expect(offersVoice()).toBe(true);
});

test.each<[string, string]>([
  ['def_retreat', '收到，立即后撤'],
  ['obj_dragon', '来不及，换上塔'],
  ['atk_mid_group', '收到，正在赶来支援'],
  ['obj_buff', '收到，正在赶来支援'],
  ['def_wait_ult', '收到，立即后撤'],
  ['obj_baron_check', '收到，正在赶来支援'],
])('bots take the prepared message %s as an order, and answer it once', async (id, answer) => {
  const { session, play } = await open({ modeId: 'classic_5v5' });
  // Awaited before the message is sent, so that the bots' chat is there to answer it.
  await joinTeammateChat(session);
  sendQuickChat(session, getQuickChatMessage(id)!);
  play(0.5);
  // Exactly two lines, the message and one answer. A bot that answered the text and its ping
  // separately would add a third.
  expect(battle().chatLines.map(({ text }) => text)).toEqual([getQuickChatMessage(id)!.text, answer]);
});

test('the panel of the waves, left open, does not call an absent player back when the bot walks home', async () => {
  const { session } = await open({});
  const hud = battle().hud!;
  const self = { ...hud.self!, inBaseDoctrineZone: true };
  const minionDoctrine = { ...hud.minionDoctrine, supportHeroId: self.entityId } as typeof hud.minionDoctrine;
  // Copies the own hero with the given flags and leaves the other units as they are.
  const units = (ccFlags: number) =>
    hud.units.map((unit) => (unit.id === hud.localHeroId ? { ...unit, ccFlags } : unit));
  const told = vi.spyOn(session.client.session, 'sendMinionDoctrine');
  setBattlePanel('doctrine', true);
  // Opening the panel may have sent something already, which must not count below.
  told.mockClear();
  // First the bot is in control and nothing may be sent, so there is no last call. Then the flag
  // is gone and the panel reports that it is open.
  for (const flags of [WireCcFlags.AI_TAKEOVER, 0]) {
    useBattle.setState({ hud: { ...hud, self, minionDoctrine, units: units(flags) } });
    expect(told.mock.lastCall?.[0]).toEqual(flags ? undefined : { kind: 'config_session', open: true });
  }
});

test('whoever switches to touch controls hears the battle again, which has no button for it there', async () => {
  const { session } = await open({});
  toggleBattleSound(session);
  expect(session.client.audio.getVolumes().muted).toBe(true);
  useViewport.setState({ controlMode: 'mobile' });
  expect(session.client.audio.getVolumes().muted).toBe(false);
  // The hooks above do not reset the viewport's store, so later tests would otherwise run with
  // touch controls.
  useViewport.setState({ controlMode: 'pc' });
});

test('settings reach the running battle at once, but free no phone camera and leave the free one free', async () => {
  const { camera } = (await open({})).session.client;
  changeSettings({ cameraLocked: false });
  expect([camera.isLocked(), battle().cameraLocked]).toEqual([false, false]);
  // The setting is still false here, so it is the camera's mobile mode that locks it.
  useViewport.setState({ controlMode: 'mobile' });
  expect(camera.isLocked()).toBe(true);
  useViewport.setState({ controlMode: 'pc' });
  expect(camera.isLocked()).toBe(false);
  // Locks the camera as the key does, while the setting stays false. A change of sensitivity must
  // not apply the setting again and undo this.
  camera.toggleLock();
  changeSettings({ cameraSensitivity: 7 });
  expect(camera.isLocked()).toBe(true);
  // The lock by key lasts for one battle; the next one starts from the setting, which is still
  // false.
  expect((await open({})).session.client.camera.isLocked(), 'in the next battle').toBe(false);

  const { client } = (await open({ spectate: true })).session;
  const wasLocked = client.camera.isLocked();
  // Changes two settings in one call: the lock must pass a free camera by, while the turret range
  // has to arrive.
  changeSettings({ cameraLocked: !wasLocked, turretRangeDisplay: 'always' });
  expect([client.camera.isLocked(), client.turretRangeMode]).toEqual([wasLocked, 'always']);
});

test('whoever comes back after the end reads that the match is over, instead of an empty result', () => {
  launchBattle({ kind: 'online', modeId: 'classic_1v1', matchId: 'm1' });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const { client } = newSession();
  const over = { winner: 'red', invalid: false, reason: '', durationSec: 900, mvpPlayerId: null } as const;
  // Calls the listeners directly. This session has not received a single picture of the match, so
  // there would be nothing to fill a result with.
  for (const listener of client.session.overListeners.all) listener(over);
  // Lets any delay between the end and its message pass at once.
  vi.runAllTimers();
  expect(battle()).toMatchObject({
    failure: { detail: expect.stringContaining('结果见个人战绩') },
    result: null,
  });
});

test.each([
  ['not_in_match', 'connection_ended'],
  [LOCAL_MATCH_FAILED, 'match_stopped'],
])('after the notice "%s" the player does not wait before a battle that stands still', (code, kind) => {
  launchBattle({ kind: 'online', modeId: 'classic_1v1', matchId: 'm1' });
  // The session is not connected, so the notice alone has to bring up the failure.
  handleBattleNotice(newSession(), code);
  expect(battle().failure?.kind).toBe(kind);
});

test('a battle that could not be reached is not joined later behind the message that says so', async () => {
  const createWebSocket = vi.spyOn(platform, 'createWebSocket').mockImplementation(() => {
    throw new Error('offline');
  });
  launchBattle({ kind: 'online', modeId: 'classic_1v1', wsUrl: 'wss://rift.test' });
  const session = newSession();
  // Goes through the real start of a session, unlike open, because the failure has to come from
  // there.
  await session.run();
  expect(battle().failure).toEqual({ kind: 'load_failed', detail: 'offline' });
  // Called when the network or the page wakes up.
  session.client.session.reconnectNow();
  // The timers are real in this test. Waiting for one gives a late attempt to connect the chance
  // to happen before the calls are counted.
  await new Promise((resolve) => setTimeout(resolve));
  expect(createWebSocket).toHaveBeenCalledTimes(1);
  // The adapter is shared, so later tests need its own method back.
  createWebSocket.mockRestore();
});

test('a player is told that the connection is lost, until it is back', async () => {
  const { session, play } = await open({});
  const quality = vi.spyOn(session.client.session, 'getNetworkQuality');
  const told = (['closed', 'connected'] as const).map((state) => {
    quality.mockReturnValue({ ...LOCAL_QUALITY, state });
    play(0.3);
    return battle().failure?.kind;
  });
  // The second value shows that the message is withdrawn by itself once the connection is back.
  expect(told).toEqual(['connection_lost', undefined]);
});

test('notices are shown as texts and change the state', async () => {
  const { session } = await open({ spectate: true });
  // Clears the toast first, so undefined means that this very notice has shown none.
  const told = (code: string, detail?: string) => {
    clearToast();
    handleBattleNotice(session, code, detail);
    return toast();
  };
  expect(told('player_disconnected')).toBeUndefined();
  // Plain objects inherit names such as 'constructor' and 'toString'. A lookup that took inherited
  // properties for texts would find a function here.
  expect(told('constructor')).toBeUndefined();
  expect(told('minion_doctrine_rejected', 'toString')).toBe('【仙兵调度】操作未通过校验');
  expect(told('spectate_delay', '{oops')).toBeUndefined();
  expect(battle().spectateDelay).toBeNull();
  expect(told('spectate_delay', '{"bufferingSec":12.4}')).toMatch(/约 12 秒.* 30 秒/);
  // The same report again is not told a second time.
  expect(told('spectate_delay', '{"bufferingSec":12.4}')).toBeUndefined();
  // 4510.7 seconds are 75 minutes, which make 4500, and 10 seconds; the fraction is dropped.
  expect(told('spectate_delay', '{"paused":true,"playheadSec":4510.7,"playbackRate":2}')).toBe(
    '观战已暂停在 75:10',
  );
  expect(battle().playback).toEqual({ paused: true, rate: 2 });
  told('spectate_delay', '{"mode":"live","paused":false}');
  expect(battle().playback.paused, 'a jump to the live match ends the pause').toBe(false);

  told('tribunal_sanction', 'why');
  expect(battle().failure).toEqual({ kind: 'connection_ended', detail: 'why' });
  expect(told('replaced')).toBe('该对局连接已被新设备接管');
  // The battle has been left, yet the toast above has outlasted it.
  expect([useShell.getState().screen, battle().launch]).toEqual(['title', null]);
  // Arrives after the battle was left, when handleBattleNotice drops what a disposed session
  // receives.
  expect(told('net_degraded')).toBeUndefined();
});

test('reports and pictures that are under way do not take back what the viewer has chosen since', async () => {
  const { session } = await open({ spectate: true });
  // Changed on the session alone, to get the treatment of an online match, whose answers arrive
  // late, without a server.
  session.launch = { ...session.launch, kind: 'online' };
  const { spectating, transport } = session;
  // Hands in a report as it would arrive and returns what the store then holds, as [paused, rate].
  const after = (paused: boolean, playbackRate: number) => {
    handleBattleNotice(session, 'spectate_delay', JSON.stringify({ paused, playbackRate }));
    return Object.values(battle().playback);
  };
  spectating.togglePause();
  spectating.setPlayback({ rate: 2 });
  // The viewer has chosen a pause and rate 2. The first two reports differ from that in at least
  // one value and are passed over as outdated. The third matches and settles the choice, so the
  // fourth counts as news and is taken.
  expect([after(false, 1), after(true, 1), after(true, 2), after(false, 1)]).toEqual([
    [true, 2],
    [true, 2],
    [true, 2],
    [false, 1],
  ]);
  // A report that follows a new beginning is believed in any case.
  spectating.togglePause();
  spectating.switchMode('live');
  expect(after(false, 1)).toEqual([false, 1]);

  // The old line may have lost the choice.
  const setPaused = vi.spyOn(transport, 'setPaused');
  spectating.togglePause();
  handleBattleNotice(session, 'reconnected');
  // Sent once for the press and once more after the reconnection.
  expect(setPaused.mock.calls).toEqual([[true], [true]]);
  // After sending again, the wait begins anew: the first report is outdated, the second confirms
  // the pause, and the third is believed.
  expect([after(false, 1), after(true, 1), after(false, 1)]).toEqual([
    [true, 1],
    [true, 1],
    [false, 1],
  ]);
  const ask = vi.fn();
  transport.setFogViewMode = ask;
  // No answer comes between the presses, so the second has to go on from the view that was asked
  // for. Going on from the one still shown would ask for 'blue' twice.
  for (let press = 0; press < 2; press++) spectating.changeFogView(NEXT_FOG_VIEW[spectating.fogView]);
  expect(ask.mock.calls.flat()).toEqual(['blue', 'red']);
});

test.each(['replay_timeline_reset', 'reconnected'])(
  'after the notice "%s" the camera still follows the hero whom the viewer has chosen',
  async (code) => {
    const { session } = await open({ spectate: true });
    const { client, companions } = session;
    // Both notices reset the commentary if there is one. Without a caster here, the reset would be
    // skipped and the test would prove nothing.
    companions.commentary = new CasterDirector(client, () => {}, CASTER_SCRIPT);
    client.focusSpectateHero(client.getLatestUnits()[0]!.id, true);
    const { preferredHeroId } = client.director.state;
    handleBattleNotice(session, code);
    expect(client.director.state.preferredHeroId).toBe(preferredHeroId);
  },
);

test('after a jump back in time, the crowd no longer cheers for what is yet to happen', async () => {
  const { session } = await open({ spectate: true });
  const { client, companions } = session;
  companions.commentary = new CasterDirector(client, () => {}, CASTER_SCRIPT);
  companions.viewerChat = new ViewerBarrage(client.placeNameMap, CHAT_SCRIPT);
  const feed = new SnapshotFeed(session);
  // Feeds a picture of the given match time and returns how many messages of viewers are left
  // after it.
  const linesAt = (matchTimeSec: number) => {
    feed.take({ ...battle().hud!, matchTimeSec });
    return battle().viewerMessages.length;
  };
  linesAt(60);
  companions.viewerChat.addViewerMessage('观众', '五杀！', 60);
  // 61 follows on 60 and keeps the message. 20 lies before the moment at which it was written, so
  // it has to go.
  expect([linesAt(61), linesAt(20)]).toEqual([1, 0]);
});

test('if two instant replays are requested at once only the second starts, and none before the server has responded', async () => {
  const { session } = await open({ spectate: true });
  // Stands in for the recorder and answers each request with an empty clip.
  session.companions.recorder = {
    pinHighlightSoon() {},
    requestClipForWindow: async () => ({ clip: {} as DvrClip, offsetRealSec: 0 }),
  };
  const ask = (id: string) => session.instantReplays.trigger({ id } as HighlightMoment);
  const shown: unknown[] = [];
  session.untilDisposed(
    useBattle.subscribe(({ pictureInPicture }) => shown.push(pictureInPicture?.highlight.id)),
  );
  // Both requests are made before either clip has arrived, so the first answer comes for a request
  // that is already outdated.
  await Promise.all([ask('first'), ask('second')]);
  session.spectating.confirmQueue.request('timeline');
  await ask('third');
  // Each change of the store adds an entry. A single one means that the first replay did not
  // appear even for a moment, and that the third was held back by the open request.
  expect(shown).toEqual(['second']);
});

test('a second press on the replay of the last seconds uses the clip that the first one has just ended', async () => {
  const { session, play } = await open({ spectate: true });
  play(9);
  const clip = { endMatchSec: 9 } as DvrClip;
  // Has one clip, which ends at 9 seconds. A request gets it if its moment lies no later than
  // that; if no moment is given, 2 seconds before the wanted end are taken.
  session.companions.recorder = {
    pinHighlightSoon() {},
    requestClipForWindow: async (_start, end, _id, moment = end - 2) =>
      moment <= clip.endMatchSec ? { clip, offsetRealSec: 0 } : undefined,
  };
  // Brings the playing time to about 9.8 seconds with the 0.3 of open, and so beyond the end of
  // the clip.
  play(0.5);
  await session.instantReplays.trigger(lastSecondsOf(session.client.getHudSnapshot()!, 'pip'));
  // The clip appears as a picture in the picture, and no replay has taken over the main view
  // instead.
  expect([battle().pictureInPicture?.clip, battle().activeInstantReplay]).toEqual([clip, null]);
});

test('steps through the time add up while the server has not answered', async () => {
  const { session } = await open({ spectate: true });
  const { spectating, transport } = session;
  const seek = vi.fn();
  transport.seek = seek;
  spectating.seek(25_000);
  // Leaves a request open, so each step counts from the time last asked for and not from the one
  // shown.
  spectating.confirmQueue.request('timeline');
  // From 25,000 the first step leads to 10,000. The second would lead to -5000 and is held at 0,
  // and the third leads from there to 15,000.
  for (const step of [-15_000, -15_000, 15_000]) spectating.seekBy(step);
  expect(seek.mock.calls.flat()).toEqual([25_000, 10_000, 0, 15_000]);
  useBattle.setState({
    markers: [8000, 14_000].map((timeMs) => ({ timeMs, kind: 'kill', label: () => '' })),
  });
  spectating.seek(20_000);
  // A jump lands 3 seconds before its marker: back from 20,000 to 11,000 for the one at 14,000,
  // then to 5000 for the one at 8000. Forward from there, the marker at 8000 counts as reached, so
  // the next goal is 11,000 again.
  for (const step of [-1, -1, 1] as const) spectating.jumpToMarker(step);
  expect(seek.mock.calls.flat().slice(-3), 'from one marker to the next').toEqual([11_000, 5000, 11_000]);
  spectating.confirmQueue.confirm('timeline');
  spectating.seekBy(5000);
  // With the request confirmed, the step counts from the match itself, which has played for less
  // than a second. From the last request it would have led to 11,000 + 5000 = 16,000.
  expect(seek.mock.lastCall?.[0]).toBeLessThan(15_000);
});

test('during an instant replay, a pause holds the replay and not the match behind it', async () => {
  const { session, play } = await open({ spectate: true });
  play(3);
  const highlight = lastSecondsOf(session.client.getHudSnapshot()!, 'mob');
  // A moment before the start of the match is not in the recording, so the replay is refused.
  expect(session.client.startInstantHighlightReplay({ ...highlight, timeSec: -1 })).toBe(false);
  expect(session.client.startInstantHighlightReplay(highlight)).toBe(true);
  // The replay has a transport of its own, apart from session.transport, which belongs to the
  // match.
  const replay = session.client.session.instantReplay.transport!;
  session.spectating.togglePause();
  // The pause reaches the replay alone. The store's playback describes the match behind it and
  // stays as it was.
  expect([replay.isPaused(), battle().playback.paused]).toEqual([true, false]);
  session.spectating.togglePause();
  expect(replay.isPaused()).toBe(false);
  session.client.stopInstantHighlightReplay();
  expect(session.transport.isPaused?.()).toBe(false);
});

test('an instant replay tells a viewer who has paused nothing about the match behind it', async () => {
  const { session, play } = await open({ spectate: true });
  play(3);
  const report = () => handleBattleNotice(session, 'spectate_delay', '{"paused":true}');
  report();
  session.client.startInstantHighlightReplay(lastSecondsOf(session.client.getHudSnapshot()!, 'mob'));
  // Removes what the start and the first report have shown, so a toast found below could come from
  // the second report alone.
  clearToast();
  report();
  expect(toast()).toBeUndefined();
});

test('the microphone beside the touch minimap looks open only while the team hears it', async () => {
  const track = { stop() {} };
  const getUserMedia = async () => ({ getAudioTracks: () => [track] });
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  const { mobileHud } = (await open({})).session.client;
  // In this mode the team hears the microphone while the key is held, so joining by itself must
  // not make it look open.
  await teamVoice.setMode('ptt', 'match');
  const looksOpen = [false, true].map((isHeld) => {
    teamVoice.setPttActive(isHeld);
    return !mobileHud.voiceMicMuted;
  });
  // The voice is shared by the tests. Leaving before the expectation ends the call even if that
  // fails.
  teamVoice.leave();
  expect(looksOpen).toEqual([false, true]);
});

test('the music pauses with the picture, but is heard while its volume is set', async () => {
  const { session, play } = await open({ spectate: true });
  const { client, spectating } = session;
  // Each call to pause or resume adds an entry, so the last one tells whether the music is heard.
  // It starts with true for a match whose music is playing.
  const heard = [true];
  vi.spyOn(client.audio, 'pauseBgm').mockImplementation(() => void heard.push(false));
  vi.spyOn(client.audio, 'resumeBgm').mockImplementation(() => void heard.push(true));
  play(3);
  const isHeardAfter = (act: () => void) => {
    act();
    play(0.1);
    return heard.at(-1);
  };
  const highlight = lastSecondsOf(battle().hud!, 'mob');
  // The acts build on one another: the match is paused, a replay runs over it, and the menu halts
  // and releases that replay. When the replay stops, the match behind it is still paused and
  // silent. The settings are the exception: the picture stands still, but the music has to be
  // heard while its volume is set.
  expect([
    isHeardAfter(() => spectating.togglePause()),
    isHeardAfter(() => client.startInstantHighlightReplay(highlight)),
    isHeardAfter(() => setBattlePanel('pause', true)),
    isHeardAfter(() => setBattlePanel('pause', false)),
    isHeardAfter(() => client.stopInstantHighlightReplay()),
    isHeardAfter(() => setBattlePanel('settings', true)),
  ]).toEqual([false, true, false, true, false, true]);
});

test('a highlight within a replay file can be paused and left like one of a running match', async () => {
  const match = await open({ spectate: true });
  match.play(12);
  // Puts the recording of the match just watched in its place, for open to load.
  watchReplay();
  const { session, play } = await open();
  play(8);
  const { client, spectating, transport } = session;
  const replayHighlight = () => session.instantReplays.trigger(lastSecondsOf(battle().hud!, 'mob'));
  await replayHighlight();
  expect(toast(), 'the button there is called so').toMatch(/点上方继续播放/);
  spectating.togglePause();
  // The pause shows on the session's own transport here, whereas in a running match it goes to the
  // separate one of the instant replay.
  expect(transport.isPaused?.()).toBe(true);
  session.instantReplays.exit();
  // The pause was meant for the highlight, so leaving it also lets the replay behind it go on.
  expect([transport.isPaused?.(), battle().playback.paused]).toEqual([false, false]);
  await replayHighlight();
  // A jump to another time must end the highlight instead of moving within it.
  spectating.seek(9000);
  expect(client.getActiveInstantReplay()).toBeNull();
});

test('only highlights that the recording still shows are kept with it and offered for films', async () => {
  const { session, play } = await open({ spectate: true });
  const { client, spectating } = session;
  // Enters the last seconds into the chronicle, as if a highlight had just happened.
  const note = () => {
    const { titleZh, titleEn, summaryZh, summaryEn, ...now } = lastSecondsOf(client.getHudSnapshot()!, 'mob');
    client.chronicle.recordHighlightMoment({ ...now, x: 0, y: 0, titleZh, titleEn, summaryZh, summaryEn });
  };
  play(3);
  note();
  play(1);
  // A new view starts the recording anew. The highlight noted before is no longer covered by it,
  // while the one noted four seconds later is.
  spectating.changeFogView('blue');
  play(4);
  note();
  const [lost, kept] = client.chronicle.highlights;
  const yetToCome = { timeSec: 60 };
  // The third moment lies far after the end of the recording, so being later than its start is not
  // enough.
  expect([lost!, kept!, yetToCome].map((moment) => client.hasRecorded(moment))).toEqual([false, true, false]);
  // The studio leaves out the lost highlight and adds 'manual_now' to the one that is kept.
  expect(new Studio(session).highlights.map(({ id }) => id)).toEqual([kept!.id, 'manual_now']);
  await session.instantReplays.trigger(lost!);
  expect(toast()).toMatch(/切换视野或时间之前/);
  // A highlight that comes from the picture in the picture is not in the studio's list. It is
  // taken as 'manual_now' but keeps its own time of 5 seconds.
  useBattle.setState({ studioHighlight: { ...kept!, id: 'pip_now', kind: 'teamfight', timeSec: 5 } });
  expect(new Studio(session).store.getState().highlight).toMatchObject({ id: 'manual_now', timeSec: 5 });
});

test('a view that is chosen during an instant replay ends the replay and stays', async () => {
  const { session, play } = await open({ spectate: true });
  play(3);
  const { client, spectating } = session;
  client.startInstantHighlightReplay(lastSecondsOf(client.getHudSnapshot()!, 'mob'));
  play(0.3);
  spectating.seekBy(-15_000);
  expect(client.isInInstantReplay(), 'a local match has no earlier time to show').toBe(true);
  spectating.changeFogView('blue');
  play(0.3);
  // Ending the replay must not bring back the view from before it, since the viewer has chosen
  // another one meanwhile.
  expect([client.isInInstantReplay(), client.camera.getFogViewMode()]).toEqual([false, 'blue']);
});

test('a match ends with its last figures, though its viewer watches a highlight again at that moment', async () => {
  const { session, play } = await open({ spectate: true });
  const { client } = session;
  play(10);
  // Reaches the simulated world through the transport, to end the match at a chosen moment.
  Reflect.get(session.transport, 'host').world.declareWinner('blue', 'nexus_destroyed');
  play(0.3);
  // Noted before the replay starts, because its pictures carry earlier ticks. A result made from
  // one of them would fail the last check.
  const tick = client.session.getLastServerTick();
  expect(client.startInstantHighlightReplay(lastSecondsOf(client.getHudSnapshot()!, 'mob'))).toBe(true);
  play(3);
  expect(battle().result?.hud.tick).toBe(tick);
});

test('what an instant replay shows again is no new event on the timeline', async () => {
  const { session, play } = await open({ spectate: true });
  const { client } = session;
  play(6);
  const { world } = Reflect.get(session.transport, 'host');
  const turret = world.allStructures.find((unit: Unit) => unit.kind === 'turret' && unit.team === 'red');
  // A single blow of a million brings the turret down at once, which gives the timeline an event
  // at about 6 seconds.
  world.dealDamage({ source: world.heroes[0], target: turret, amount: 1e6, damageType: 'true' });
  play(2);
  const { markers } = battle();
  expect(markers.length).toBeGreaterThan(0);
  // Starts at 3 seconds, so the fall of the turret lies ahead in the replay and is shown a second
  // time.
  client.startInstantHighlightReplay({ ...lastSecondsOf(client.getHudSnapshot()!, 'mob'), startSec: 3 });
  play(1);
  client.stopInstantHighlightReplay();
  play(1);
  // Checked after another second of the match, in case the return to it were taken for a change of
  // the figures.
  expect(battle().markers).toEqual(markers);
});

test('a watched match that is left is kept, unless its recording has only just started anew', async () => {
  const watch = async (act: (session: BattleSession) => void) => {
    const { session, play } = await open({ spectate: true });
    // Changes the next reading alone. That clock is real, and the 14 seconds of play take far less
    // than that to compute, so the start has to be moved back by hand.
    vi.spyOn(performance, 'now').mockReturnValueOnce(-14_000);
    keepReplayOnLeaving(session);
    play(14);
    // Happens half a second before the end, so a change of view leaves a recording of just that
    // length.
    act(session);
    play(0.5);
    leaveBattle();
  };
  // Other tests have filled the vault as well, so new replays are told apart by their ids.
  const earlier = new Set((await listVaultReplays()).map(({ id }) => id));
  // This one starts the recording anew and must not be kept; the next one leaves it whole. Hence
  // exactly one new replay is expected.
  await watch(({ spectating }) => spectating.changeFogView('blue'));
  await watch(() => {});
  vi.useRealTimers();
  // The vault keeps only a few replays here, so a new one can push out an old one.
  const kept = await vi.waitFor(async () => {
    const replays = (await listVaultReplays()).filter(({ id }) => !earlier.has(id));
    expect(replays).not.toHaveLength(0);
    return replays;
  });
  expect(kept).toHaveLength(1);
});

test('a watched match cannot end while its viewer makes a film', async () => {
  const { session, play } = await open({ spectate: true });
  play(1);
  // Opening the studio pauses the match and returns the function that closes it again.
  const closeStudio = new Studio(session).open();
  expect(session.transport.isPaused?.()).toBe(true);
  closeStudio();
  expect(session.transport.isPaused?.()).toBe(false);
});

test('a film that is not saved yet is downloaded when a match closes the studio', async () => {
  const { session } = await open({ spectate: true });
  const click = vi.fn();
  // A download is a click on an element made for it, which this stub counts.
  vi.stubGlobal('document', { createElement: () => ({ click }) });
  const studio = new Studio(session);
  const close = studio.open();
  studio.store.setState({ result: { blob: new Blob(), url: 'blob:film' } as HighlightExportResult });
  // Closes with a finished film that has not been saved, which would otherwise be lost.
  close();
  expect(click).toHaveBeenCalledOnce();
});

test('what its viewer has paused stays paused when the menu closes', async () => {
  const { session } = await open({ spectate: true });
  // The menu may lift only its own pause. In the first round the match was running and runs again;
  // in the second it was paused before the menu opened and has to stay so.
  const closeMenu = () => {
    setBattlePanel('pause', true);
    setBattlePanel('pause', false);
    return session.transport.isPaused?.();
  };
  expect(closeMenu()).toBe(false);
  session.spectating.togglePause();
  expect(closeMenu()).toBe(true);
});

test.each([true, false])('the menu pauses an online match if one only watches it: %s', (spectate) => {
  launchBattle({ kind: 'online', modeId: 'classic_1v1', matchId: 'm1', spectate });
  newSession();
  setBattlePanel('pause', true);
  // A match that one plays online goes on for the others, so the menu leaves it running. Somebody
  // who only watches holds up nobody.
  expect(battle().playback.paused).toBe(spectate);
});

test('swapped training spells reach the match, get the right keys, and are announced with the keys that the player has chosen', async () => {
  const { session, play } = await open({ modeId: 'training' });
  // Changes the key of the first spell alone, so the second has to be announced with the key it
  // had.
  setKeybinds({ spell_d: 'KeyZ' });
  handleTrainingAction(session, { kind: 'set_spells', spells: ['s_heal', 's_flash'] });
  play(0.3);
  expect(heroesOf(battle().hud!)[0]?.spells).toEqual(['s_heal', 's_flash']);
  // The order counts in the match as well as in the input, because the first spell belongs to the
  // first key.
  expect(session.input.localSpells).toEqual(['s_heal', 's_flash']);
  // Z is the changed key and F the unchanged one. The patterns between them leave room for the
  // names of the spells.
  expect(toast()).toMatch(/^已切换仙术：Z \S+ \/ F \S+$/);
});

test('the camera goes on following a hero whom the training panel has carried to the middle', async () => {
  const { session, play } = await open({ modeId: 'training' });
  const { client } = session;
  // Carries the hero there and back, so that the camera has to keep up with two sudden moves.
  for (const kind of ['teleport_mid', 'teleport_start'] as const) {
    handleTrainingAction(session, { kind });
    play(0.5);
  }
  const { x, y } = client.getLocalHeroRenderState()!;
  // Compares exactly: a camera still on its way after the half second would fail.
  expect(client.camera.getFocusCore()).toEqual({ x, y });
});

test('every event has one marker on the timeline, in the language of the viewer', () => {
  const timeline = new TimelineMarkers();
  // Builds a picture with the time, the kills and the counts. Another firstKillId gives the same
  // two kills new ids, as they may have after a jump in time.
  const at = (matchTimeSec: number, blueTowers: number, firstKillId = 1) => {
    const killFeed = [
      { id: firstKillId, timeSec: 2, killerName: 'A', victimName: 'B' },
      { id: firstKillId + 1, timeSec: 3, killerName: '', killerTeam: 'blue', victimName: 'C' },
    ];
    const counts = { blueTowers, redTowers: 1, blueDragons: 0, redDragons: 0 };
    return { matchTimeSec, killFeed, ...counts } as unknown as HudSnapshot;
  };
  const live = at(600, 4);
  const rewound = [at(4.8, 0, 3), at(5.2, 1, 3)];
  // The second picture at 5 seconds has one more tower, which makes a marker. The leap to 600
  // seconds with 4 towers adds none, since nothing tells when the other three fell. Back at 5.2
  // seconds, the tower falls again and the kills have the ids 3 and 4, yet neither gets a second
  // marker.
  const markers = [at(5, 0), at(5, 1), live, ...rewound].reduce(
    (marked, hud) => timeline.extend(marked, hud),
    battle().markers,
  );
  expect(markers).toMatchObject([
    { timeMs: 2000, kind: 'kill' },
    { timeMs: 3000, kind: 'kill' },
    { timeMs: 5000, kind: 'tower' },
  ]);
  // A label is a function, so its text is made when it is asked for. The second kill has no name
  // for the killer and falls back on the team.
  expect(markers.map(({ label }) => label())).toEqual(['A → B', '青霄方 → C', '蓝方推塔']);

  // Registered before the language changes, so that it is restored even if an expectation fails.
  onTestFinished(() => i18n.setLocale('zh-CN'));
  i18n.setLocale('en-US');
  // These are the same markers as above, not new ones, so they follow the language after the fact.
  expect(markers.map(({ label }) => label())).toEqual(['A → B', 'Blue team → C', 'Blue Tower']);
});
