/*
 * Calls the launch functions and then reads the stores they write: the launch in useBattle, the
 * choices in useSelections, the screen in useShell and the offer in useLeftMatch. The stores are
 * shared between the tests, so a test that changes one beyond the battle itself has to put it back
 * or set what it needs first. Ids of launches are compared rather than their contents where it
 * matters whether a battle was started anew or left running. The native app, the browser storage
 * and the server's answers are replaced by stubs in the tests that need them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiClient } from '#app/account/api-client';
import { useBattle } from '#app/battle/battle-model';
import { battleSocketUrl } from '#app/battle/launch/battle-socket';
import { leaveBattle, playAgain } from '#app/battle/launch/launch-battle';
import { forgetLeftMatch, lookForLeftMatch, noteMatchEnd, useLeftMatch } from '#app/battle/launch/left-match';
import {
  commitLocalLaunch,
  type LocalDraftChoice,
  rejoinMatch,
  startLobbyMatch,
} from '#app/battle/launch/player-launches';
import {
  launchExhibition,
  playReplay,
  spectateLiveMatch,
  spectateRoom,
} from '#app/battle/launch/spectator-launches';
import { openVaultReplay } from '#app/battle/launch/vault-launches';
import { autostartLaunch } from '#app/boot/autostart';
import { keepReplay } from '#app/replays/vault/replay-actions';
import { useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { type AppScreen, showScreen, useShell } from '#app/shell/shell-model';
import { teamNamesOf } from '#app/shell/team-names';
import type { LaunchSeat } from '#battle/launch-config';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import type { CustomRoomView, PartyState } from '#shared/lobby/lobby-records';
import { setLocale } from '#ui/language/i18n';
import { toastStore } from '#ui/layers/toast-store';

const launch = () => useBattle.getState().launch;

beforeEach(() => void vi.stubGlobal('location', { protocol: 'https:', host: 'rift.test' }));
// Returning the promise of setLocale makes the runner wait until the language is back, because
// some expected texts are Chinese.
afterEach(() => {
  leaveBattle();
  vi.unstubAllGlobals();
  return setLocale('zh-CN');
});

test.each([
  ['/ws/battle', 'wss://rift.test/ws/battle'],
  ['ws://node.test/battle', 'ws://node.test/battle'],
  ['ws/battle', 'wss://rift.test/ws/battle'],
  ['.evil.test/', 'wss://rift.test/.evil.test/'],
])('the battle socket %s is %s', (path, url) => {
  expect(battleSocketUrl(path)).toBe(url);
});

test('a match of the lobby fills in what its roster lacks, and "again" leads back to the company', async () => {
  // The seat names no hero and only one spell. One spell is not completed to two: the whole pair
  // is replaced by s_flash and s_ignite. The tier 'x' is unknown as well and becomes 'normal'.
  const roster = [{ playerId: 'me', name: 'Me', team: 'red' as const, spells: ['s_heal'], isBot: false }];
  await startLobbyMatch({
    matchId: 'm',
    playerId: 'me',
    mapMode: 'aram',
    ruleset: 'urf',
    aiTier: 'x',
    wsPath: '/b',
    roster,
  });
  expect(launch()).toMatchObject({
    kind: 'online',
    modeId: 'urf',
    aiTier: 'normal',
    localHeroId: 'pk_jianxian',
    spells: ['s_flash', 's_ignite'],
    wsUrl: 'wss://rift.test/b',
  });
  expect(useSelections.getState()).toMatchObject({ modeId: 'urf', spells: ['s_flash', 's_ignite'] });
  // If the start is reported again after a reconnect, the battle continues.
  const { id } = launch()!;
  // The copy is a new object with the same matchId, as a repeated message would be, so this passes
  // only if matches are recognised by id and not by identity.
  await startLobbyMatch({ ...useLobby.getState().matchStart! });
  expect(launch()!.id).toBe(id);
  // Whoever didn't get in, because the battle couldn't be reached either, is let in now.
  useBattle.setState({ failure: { kind: 'load_failed' } });
  await startLobbyMatch({ ...useLobby.getState().matchStart! });
  expect(launch()!.id).toBe(id! + 1);
  // An empty object is enough here, since it only matters that there is a party to go back to.
  useLobby.setState({ party: {} as PartyState });
  playAgain();
  expect([useShell.getState().screen, launch(), useLobby.getState().matchStart]).toEqual([
    'party',
    null,
    null,
  ]);
  // While the connection is lost, the room is unknown.
  for (const lobby of [
    { customRoom: {} as CustomRoomView },
    { customRoom: null, line: 'reconnecting' },
    { customRoom: null, line: 'closed' },
  ] as const) {
    useLobby.setState({ party: null, ...lobby });
    await startLobbyMatch({
      matchId: 'n',
      playerId: 'me',
      mapMode: '',
      ruleset: '',
      aiTier: '',
      wsPath: '',
      roster,
    });
    playAgain();
    expect(useShell.getState()).toMatchObject({ screen: 'title', panel: 'rooms' });
  }
  // Later tests use the same lobby store, so the connection is restored for them.
  useLobby.setState({ line: 'connected' });
});

test('chosen spells are kept after a match in a mode that forbids them, or with those of another lane', async () => {
  useSelections.setState({ spells: ['s_smite', 's_flash'] });
  // The mapMode also serves as matchId. Each call is thus a new match, which startLobbyMatch does
  // not mistake for one that is already loading.
  const spellsAfter = async (mapMode: string, spells: string[]) => {
    const seat = { playerId: 'me', name: 'Me', team: 'red', lane: 'top', isBot: false } as const;
    const roster = [{ ...seat, spells }];
    const match = { playerId: 'me', ruleset: 'match', aiTier: 'normal', wsPath: '/b', roster };
    await startLobbyMatch({ ...match, matchId: mapMode, mapMode });
    expect(launch()?.spells).toEqual(spells);
    return useSelections.getState().spells;
  };
  // The battle gets the pair from the roster in all three cases, but only the last pair replaces
  // the stored one. As the first two leave s_smite and s_flash in place, each case starts from the
  // same choice.
  expect(await spellsAfter('aram', ['s_snowball', 's_flash'])).toEqual(['s_smite', 's_flash']);
  expect(await spellsAfter('3v3', ['s_tp', 's_flash'])).toEqual(['s_smite', 's_flash']);
  expect(await spellsAfter('5v5', ['s_heal', 's_flash'])).toEqual(['s_heal', 's_flash']);
});

test("a repeated exhibition keeps its bots and names, but not its seats, and the player's choices are left", () => {
  // Kept to compare by identity further down: writing even equal values to the store would create
  // a new state object and fail the test.
  const chosen = useSelections.getState();
  const seats = [{ heroId: 'lyra' } as LaunchSeat];
  // Both sides share one seat list, so the roster shows lyra twice although the red heroes are
  // ['vagner']. That proves that it is built from the seats and not from the hero lists.
  const teams = { blueHeroes: ['lyra', 'orik'], redHeroes: ['vagner'], blueSeats: seats, redSeats: seats };
  launchExhibition({ modeId: 'aram', aiTier: 'jindan', redTeamName: 'Foxes', ...teams });
  const first = launch();
  expect(first).toMatchObject({ modeId: 'aram', aiTier: 'jindan' });
  expect(useSelections.getState()).toBe(chosen);
  expect(first?.showcaseRoster?.map(({ heroName }) => heroName)).toEqual(['莱拉', '莱拉']);
  playAgain();
  // The first blue hero has become localHeroId and the rest allyHeroes, so ['lyra', 'orik'] comes
  // back as 'lyra' and ['orik'].
  expect(launch()).toMatchObject({
    localHeroId: 'lyra',
    allyHeroes: ['orik'],
    redTeamName: 'Foxes',
    spectate: true,
  });
  expect([launch()?.blueSeats, launch()?.showcaseRoster, launch()?.id]).toEqual([
    undefined,
    undefined,
    first!.id! + 1,
  ]);
});

test('a repeated match against bots keeps who goes to which lane', () => {
  const lanes: Partial<LocalDraftChoice> = { localLane: 'top', allyLanes: ['jungle'], enemyLanes: ['bot'] };
  const runePage = DEFAULT_RUNE_PAGE;
  commitLocalLaunch({
    ...{ modeId: 'classic_5v5', aiTier: 'normal', localHeroId: 'lyra', spells: [], runePage },
    ...{ allyHeroes: ['orik'], enemyHeroes: ['vagner'], ...lanes },
  });
  playAgain();
  expect(launch()).toMatchObject(lanes);
});

test('the teams of a replay are named in the language of whoever watches it', async () => {
  playReplay({ bytes: new Uint8Array(), modeId: 'aram', blueTeamName: '青云仙宗', redTeamName: '' });
  // The language changes only after the launch, so the names have to be translated when they are
  // read. An empty name gets the default of its side.
  await setLocale('en-US');
  expect(teamNamesOf(launch()!)).toEqual({ blueTeamName: 'Azure Cloud', redTeamName: 'DEMON' });
});

test('a stored replay plays when it is loaded, unless the player has gone elsewhere meanwhile', async () => {
  const recorded = { modeId: 'aram', durationSec: 60, winner: null, blueTeamName: '', redTeamName: '' };
  const { id } = await keepReplay({
    ...{ ...recorded, source: 'self', blueKills: 0, redKills: 0, highlights: [] },
    replayBytes: Uint8Array.of(1),
  });
  // Not awaited on purpose: the exhibition starts while the replay is still loading, and the
  // replay must not replace it when it arrives.
  const opening = openVaultReplay(id);
  launchExhibition({ modeId: 'classic_1v1', aiTier: 'normal', blueHeroes: [], redHeroes: [] });
  await opening;
  expect(launch()).toMatchObject({ kind: 'local' });
  leaveBattle();
  await openVaultReplay(id);
  expect(launch()).toMatchObject({ kind: 'replay', modeId: 'aram' });
});

test('signed out, a live match is refused and a room is played by bots', async () => {
  await spectateLiveMatch({ matchId: 'm' }, { startMode: 'live' });
  expect([launch(), toastStore.getState()?.text]).toEqual([null, '登录会话已失效，请重新登录']);
  // The id has neither the prefix demo nor local, so it is the missing login that leads to the
  // match between bots.
  await spectateRoom({ matchId: 'm' });
  expect(launch()).toMatchObject({ kind: 'local', spectate: true });
});

test.each([
  ['BOT_1v1', 'classic_1v1'],
  ['10v10', 'classic_10v10'],
  ['royale', 'royale'],
  ['yes', 'classic_5v5'],
])('autostart=%s plays %s', (autostart, modeId) => {
  const runePage = { keystone: 'r_k_comet' };
  const played = autostartLaunch(new URLSearchParams({ autostart, hero: 'vagner' }));
  expect(played).toMatchObject({ modeId, runePage, spectate: false });
  // The parameter has an empty value, so its mere presence has to count.
  const watched = autostartLaunch(new URLSearchParams({ autostart, spectate: '' }));
  expect(watched).toMatchObject({ modeId, spectate: true });
});

test('a match that goes on without its player is offered until it ends, also after a native app has shown it', async () => {
  const match = { matchId: 'm', mapMode: '5v5', ruleset: 'match', heroId: 'lyra', wsPath: '' };
  const startBattle = vi.fn(() => true);
  // The stub has to be in place before rejoinMatch, so that the battle goes to the native app
  // instead of the page.
  vi.stubGlobal('__QIONGSHA_ANDROID__', { startBattle });
  vi.spyOn(apiClient, 'loggedIn', 'get').mockReturnValue(true);
  vi.spyOn(apiClient, 'ensureFreshAccessToken').mockResolvedValue('t');
  const activeBattle = vi.spyOn(apiClient, 'activeBattle').mockResolvedValue({ match });
  await rejoinMatch(match);
  await vi.waitFor(() => expect(startBattle).toHaveBeenCalled());
  // While the native app shows the battle, the search returns before it asks the server.
  await lookForLeftMatch();
  expect(activeBattle).not.toHaveBeenCalled();
  // An aborted battle has ended only in the app. The page looks for a left match again, and the
  // server still reports this one.
  Reflect.get(globalThis, '__QIONGSHA_ON_BATTLE_END__')('{"aborted":true}');
  await vi.waitFor(() => expect(useLeftMatch.getState().match).toBe(match));
  noteMatchEnd('another');
  expect(useLeftMatch.getState().match).toBe(match);
  noteMatchEnd('m');
  expect(useLeftMatch.getState().match).toBeNull();
  // The match ends while the answer is under way. noteMatchEnd raises the question's number, so
  // the answer, which still names the match, is dropped as outdated.
  const lateAnswer = lookForLeftMatch();
  noteMatchEnd('m');
  await lateAnswer;
  expect(useLeftMatch.getState().match).toBeNull();
  forgetLeftMatch();
  // afterEach only removes stubbed globals, so the spies on apiClient have to be undone here.
  vi.restoreAllMocks();
});

const UNFINISHED_KEY = 'vantor_rift_unfinished_match_v1';

/**
 * Entries are kept as plain properties of the fake storage, so a test can check with
 * toHaveProperty whether one is gone. Without a release, JSON.stringify leaves that field out, and
 * the match can still be offered; with 'earlier.js' it counts as outdated.
 */
function storeUnfinishedMatch(release?: string) {
  const match = { release, visitId: 1, launch: { modeId: 'classic_5v5' } };
  const storage = {
    getItem: (name: string) => Reflect.get(storage, name) ?? null,
    setItem: (name: string, value: string) => Reflect.set(storage, name, value),
    removeItem: (name: string) => Reflect.deleteProperty(storage, name),
    [UNFINISHED_KEY]: JSON.stringify(match),
    [`${UNFINISHED_KEY}_0`]: JSON.stringify({ seed: 1, ticks: 900, orders: '' }),
  };
  vi.stubGlobal('localStorage', storage);
  return storage;
}

test('after an update, the lobby tells once that a match against bots is lost, where the message lasts', async () => {
  const storage = storeUnfinishedMatch('earlier.js');
  const toldAt = async (screen: AppScreen) => {
    showScreen(screen);
    await lookForLeftMatch();
    return toastStore.getState()?.text;
  };
  // The gate comes first: if the search there used up the stored match, nothing would be left to
  // tell on the title screen.
  expect([await toldAt('gate'), await toldAt('title')]).toEqual([
    undefined,
    expect.stringContaining('游戏已更新'),
  ]);
  expect(storage).not.toHaveProperty(UNFINISHED_KEY);
});

test('a match against bots that was given up is not offered again', async () => {
  storeUnfinishedMatch();
  showScreen('title');
  await lookForLeftMatch();
  // Ending the match also removes its stored record. Otherwise the next search would find it there
  // and offer it again.
  noteMatchEnd(useLeftMatch.getState().match!.matchId);
  await lookForLeftMatch();
  expect(useLeftMatch.getState().match).toBeNull();
});

test("a native app's battle starts once and ends once, even if the lobby or the app says so again", async () => {
  const startBattle = vi.fn(() => true);
  vi.stubGlobal('__QIONGSHA_ANDROID__', { startBattle });
  // Waiting for the dynamic imports makes the call counts below reliable, also where no second
  // call is expected.
  const start = async () => {
    const mode = { mapMode: '5v5', ruleset: 'match', aiTier: '', wsPath: '/b' };
    await startLobbyMatch({ matchId: 'm', playerId: 'me', roster: [], ...mode });
    await vi.dynamicImportSettled();
  };
  const reportEnd = () => Reflect.get(globalThis, '__QIONGSHA_ON_BATTLE_END__')('{}');
  await start();
  await start();
  expect(startBattle).toHaveBeenCalledTimes(1);
  reportEnd();
  // The player has moved on after the first report, and a second one must not pull him to another
  // screen.
  showScreen('party');
  reportEnd();
  expect(useShell.getState().screen).toBe('party');
  // Once its end has been reported, the same matchId may start again, so the guard lasts only as
  // long as the battle.
  await start();
  expect(startBattle).toHaveBeenCalledTimes(2);
  reportEnd();
});
