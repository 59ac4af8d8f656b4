/*
 * Runs the app's account, lobby and battle models against a test server, to see what the player is
 * shown when logins end, answers get lost or data change elsewhere. Most tests sign in a new
 * player on a page, then either act on the server behind the app's back or call LOBBY_ROUTING
 * directly, as if the lobby connection had reported something. The server and the models are
 * shared by all tests, so what one leaves behind is there for the next. Where the app reloads in
 * the background, the tests poll its models.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { refreshAccountData } from '#app/account/account-refresh';
import { ApiError } from '#app/account/api-error';
import { enterOffline, enterRegion } from '#app/account/entry';
import { enterAtOnce, enterSignedIn, startOver, useGate } from '#app/account/gate/gate-model';
import { saveSelectedRegionId } from '#app/account/region-choice';
import { useBattle } from '#app/battle/battle-model';
import { launchBattle, leaveBattle, playAgain } from '#app/battle/launch/launch-battle';
import type { BattleSession } from '#app/battle/session/battle-session';
import { followAccountSession } from '#app/boot/account-session';
import { runePageFor } from '#app/collection/inscriptions/inscription-model';
import { getOnlineGiftTiers } from '#app/economy/device-gifts';
import { LOBBY_ROUTING } from '#app/lobby/lobby-routing';
import { enterRoom, inviteFriend, joinPartyByCode, wishForLanes } from '#app/lobby/party-actions';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useSettings } from '#app/settings/settings-model';
import { useLobby } from '#app/shell/lobby-model';
import { selectHero } from '#app/shell/selections-model';
import { showScreen, useShell } from '#app/shell/shell-model';
import { createSect } from '#app/social/sects/sect-actions';
import { useSects } from '#app/social/sects/sect-model';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { interfere } from '#server/testing/bad-line';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import { gold } from '#shared/economy/reward-grants';
import type { CustomRoomView } from '#shared/lobby/lobby-records';
import { errorMessage } from '#ui/language/error-message';
import { i18n } from '#ui/language/i18n';
import { toastStore } from '#ui/layers/toast-store';

let server: TestServer;

beforeAll(async () => {
  // Online gifts start anew with each day, so no day may end during the tests.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'], now: Date.UTC(2026, 11, 28, 4) });
  // Only intervals and the date are faked, so promises and timeouts go on in real time while the
  // server answers.
  server = await startTestServer();
  followAccountSession();
});
afterAll(() => server.close());

test.each([
  ['other_device_login', errorMessage(11013)],
  ['password_changed', '密码已修改，请重新登录'],
  // The player has signed out in another tab, for example.
  ['logout_all', '已退出登录'],
])(
  'if the login ends during an online battle by %s, the player returns to the gate and sees why',
  async (reason, words) => {
    const { role } = await server.pagePlayer();
    await enterRegion(role.regionId);
    expect(useAccount.getState()).toMatchObject({ online: true, profile: { summonerName: role.name } });
    launchBattle({ kind: 'online', modeId: 'aram' });

    // Plays the part of the server's message that ends the login, without a real second device.
    LOBBY_ROUTING.onKicked(reason);
    // An online battle cannot outlast the login, so its launch is gone as well.
    expect([useShell.getState().screen, useBattle.getState().launch]).toEqual(['gate', null]);
    expect(toastStore.getState()?.text).toBe(words);
    expect(useAccount.getState()).toMatchObject({ online: false, profile: { accountId: 'local_guest' } });
  },
);

test('a sect that was founded without an answer is shown, and so is what is left in the wallet', async () => {
  const { client, role } = await server.pagePlayer();
  await enterRegion(role.regionId);
  // The request still reaches the server. The sect is founded there, while the app sees a failure.
  interfere(client, 'lose the answer', { to: '/sects', method: 'POST' });
  const terms = { regionTag: '', mottoZh: '', crestId: 4, autoApprove: true, minLevel: 1 };
  await createSect({ ...terms, nameZh: '青云' });
  // The player is first told of a failure, since the app cannot know better yet.
  expect(toastStore.getState()?.tone).toBe('cinnabar');
  await expect.poll(() => useSects.getState().status?.mySect?.nameZh).toBe('青云');
  // The price must show too: 10800 are left of 12800.
  await expect.poll(() => useAccount.getState().profile.blueEssence).toBe(12800 - 2000);
});

test("a rune page that was assigned on another device counts in the player's next match", async () => {
  const { client, role } = await server.pagePlayer();
  await enterRegion(role.regionId);
  const [first, ...others] = (await client.runePages()).pages;
  // Saved through the client and not through the app's rune model, as another device would do it.
  // The page bound to the hero is the fifth one, so a fallback to the first would be noticed.
  await client.saveRunePages([first!, { ...others[3]!, boundHeroIds: ['lyra'] }], 0);
  // Opening the draft is what has to bring in the changed pages.
  showScreen('draft');
  await expect.poll(() => runePageFor('lyra').keystone).toBe(others[3]!.keystone);
});

test('whoever connects again plays with the settings that he has changed on another device meanwhile', async () => {
  const { client, role } = await server.pagePlayer();
  // Goes straight to the server, so the settings model of the app still holds the old value.
  await client.saveSettings({ clientSettings: { fpsCap: 144 } }, 0);
  LOBBY_ROUTING.onDisconnected();
  // A welcome after a lost line is the sign to load the settings again.
  LOBBY_ROUTING.onWelcome({ ...role, accountId: '', serverTime: Date.now() });
  await expect.poll(() => useSettings.getState().settings.fpsCap).toBe(144);
});

test('what others say while the line is lost stands in the chat afterwards, once', async () => {
  const { role } = await server.pagePlayer();
  await enterRegion(role.regionId);
  const { client } = await server.player();
  // A second player speaks. What he sends reaches this page only if the test passes it on through
  // onChat.
  const say = (text: string) => client.sendSocialChat(role.regionId, { channel: 'world', text });
  const welcome = () => LOBBY_ROUTING.onWelcome({ ...role, accountId: '', serverTime: Date.now() });
  welcome();
  LOBBY_ROUTING.onChat((await say('heard')).line!);
  LOBBY_ROUTING.onDisconnected();
  // Stored by the server but not passed on, like a line said during the gap.
  await say('missed');
  welcome();
  const texts = () => useLobby.getState().worldChat.map(({ text }) => text);
  // The history loaded after the second welcome holds both lines, so the first one must not be
  // added again.
  await expect.poll(texts).toEqual(['heard', 'missed']);
});

// Each row gives the mode, the screen expected at the end, words for the test's name, and what the
// player does.
test.each([
  ['aram', 'gate', 'leaves', () => leaveBattle('party')],
  ['aram', 'gate', 'wants another', playAgain],
  ['training', 'battle', 'begins anew', playAgain],
])(
  '"%s" goes on when the login ends, and leads to the %s when its player %s',
  async (modeId, screen, _, end) => {
    const { role, accountId } = await server.pagePlayer();
    await enterRegion(role.regionId);
    launchBattle({ kind: 'local', modeId });
    useBattle.setState({ session: { accountId, dispose() {} } as BattleSession });
    LOBBY_ROUTING.onKicked('logout_all');
    // A local battle needs no login, so it stays on screen.
    expect([useShell.getState().screen, useBattle.getState().launch?.kind]).toEqual(['battle', 'local']);
    end();
    // Training can begin anew without an account, while the other mode leads to the gate even if
    // the player wants another match.
    expect(useShell.getState().screen).toBe(screen);
    if (screen === 'gate') expect(toastStore.getState()?.text).toBe('已退出登录');
  },
);

test('a trial goes on when the login ends, and leads to the gate when its player leaves', async () => {
  await enterRegion((await server.pagePlayer()).role.regionId);
  showScreen('stage_mode');
  LOBBY_ROUTING.onKicked('logout_all');
  expect(useShell.getState().screen).toBe('stage_mode');
  // The title screen is asked for, but without a login the gate is shown instead.
  showScreen('title');
  expect(useShell.getState().screen).toBe('gate');
});

test('a refresh that ends after its account has signed out changes nothing, and fails only for strict callers', async () => {
  const { client } = await server.pagePlayer();
  // Both refreshes are started and not awaited, so that the sign-out on the next line overtakes
  // them.
  const refreshes = Promise.allSettled([refreshAccountData(), refreshAccountData(undefined, true)]);
  client.setSession(undefined);
  // The second call passes true for strict and must reject. The first one swallows the same end
  // quietly.
  expect((await refreshes).map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(useAccount.getState().online).toBe(false);
});

test('the lobby shows what was won although the first answers about the wallet were lost', async () => {
  const { client, accountId, role } = await server.pagePlayer();
  await enterRegion(role.regionId);
  // Read before the grant, as the base for the sum expected below.
  const { blueEssence } = useAccount.getState().profile;
  // Booked directly on the server, so the app learns of it only by asking.
  applyLedger(server.server, { accountId, reason: 'test', grant: [gold(160)] });
  // Two requests in a row fail, so the refresh below cannot bring the sum at its first try. The
  // poll waits for a later one.
  interfere(client, 'lose the request', { to: '/assets', times: 2 });
  await refreshAccountData();
  await expect.poll(() => useAccount.getState().profile.blueEssence).toBe(blueEssence + 160);
});

test('whoever plays offline after a change of language has a name in that language', async () => {
  const { client } = await server.pagePlayer();
  i18n.setLocale('en-US');
  // Ending the session makes the player a guest, whose name is taken from the current language.
  client.setSession(undefined);
  expect(useAccount.getState().profile.summonerName).toBe('Riftblade');
  // The name follows a later change too. Chinese also has to be back for the tests below, which
  // compare Chinese texts.
  i18n.setLocale('zh-CN');
  expect(useAccount.getState().profile.summonerName).toBe('穹沙剑尊');
});

test('without an account, the time for online gifts runs from the lobby', () => {
  server.openPage();
  enterOffline();
  // Asks for the state ten minutes ahead instead of waiting for it.
  expect(getOnlineGiftTiers(Date.now() + 10 * 60_000).elapsedMinutes).toBe(15);
});

test('a hero on trial is not taken for owned', async () => {
  const { role, accountId } = await server.pagePlayer();
  // One hero is lent for a minute, the other has no time limit and is owned for good.
  const grant = ['kazar', 'orik'].map((id) => ({
    type: 'hero' as const,
    id,
    forMs: id === 'kazar' ? 60_000 : undefined,
  }));
  // Granted before entering, so the first load of the account already contains both.
  applyLedger(server.server, { accountId, reason: 'test', grant });
  await enterRegion(role.regionId);
  const { ownedHeroes } = useAccount.getState().profile;
  expect(['kazar', 'orik'].filter((id) => ownedHeroes.includes(id))).toEqual(['orik']);
});

test("the browser is asked to keep a guest's data, unless it would ask the player", async () => {
  // The stubbed navigator is global and would otherwise stay for the tests that follow.
  onTestFinished(() => void vi.unstubAllGlobals());
  const { role } = await server.pagePlayer();
  const persist = vi.fn(async () => true);
  // The order matters. Firefox asks its user about persistent storage, so it comes first, and the
  // check at the start of the second round proves that it was left alone. The single call at the
  // end then belongs to Chrome.
  for (const userAgent of ['Gecko/20100101 Firefox/146.0', 'Chrome/143.0.0.0 Safari/537.36']) {
    expect(persist).not.toHaveBeenCalled();
    vi.stubGlobal('navigator', { userAgent, storage: { persist } });
    await enterRegion(role.regionId);
  }
  expect(persist).toHaveBeenCalledOnce();
});

test('an invitation creates a party first, whether or not the lanes are taken', async () => {
  await enterRegion((await server.pagePlayer()).role.regionId);
  // The lanes are refused on purpose: the invitation has to go out all the same.
  const requests = {
    createParty: vi.spyOn(lobbyClient, 'createParty').mockResolvedValue(),
    setPartyLanes: vi.spyOn(lobbyClient, 'setPartyLanes').mockRejectedValue('no'),
    inviteToParty: vi.spyOn(lobbyClient, 'inviteToParty').mockResolvedValue(),
  };
  await inviteFriend('7', '阿青');
  // The party is created once for the mode, and the friend is invited once by his id.
  expect([requests.createParty.mock.calls, requests.inviteToParty.mock.calls]).toEqual([
    [['match_5v5']],
    [['7']],
  ]);
  expect([useShell.getState().screen, toastStore.getState()?.text]).toEqual([
    'party',
    '已向 阿青 发送 5V5 仙阵开黑邀请',
  ]);
});

test('a party that the player joins learns which lanes they prefer', async () => {
  vi.spyOn(lobbyClient, 'joinPartyByCode').mockResolvedValue();
  const setPartyLanes = vi.spyOn(lobbyClient, 'setPartyLanes').mockResolvedValue();
  // The wish is made before there is a party, so joining has to pass it on.
  wishForLanes(['bot']);
  await joinPartyByCode('123456');
  expect(setPartyLanes.mock.lastCall).toEqual([['bot']]);
  // Taken off again, so that the real method is there for the room test below.
  setPartyLanes.mockRestore();
});

test("a room seats the hero chosen in the lobby, if it admits him, and learns the player's lanes", async () => {
  await server.pagePlayer();
  // This test uses a real lobby connection, whose messages have to reach the app's models.
  lobbyClient.setCallbacks(LOBBY_ROUTING);
  onTestFinished(() => lobbyClient.disconnect());
  const seatFor = async (heroId: string) => {
    selectHero(heroId);
    await enterRoom(lobbyClient.createCustomRoom('1v1', 'match'));
    // Read before leaving, because the room is no longer the player's afterwards.
    const { customRoom } = useLobby.getState();
    await lobbyClient.leaveCustomRoom();
    return customRoom!;
  };
  wishForLanes(['jungle']);
  const { members, lanes, heroPool = [] } = await seatFor('lyra');
  expect([members[0]!.heroId, lanes]).toEqual(['lyra', ['jungle']]);
  // Any hero outside the room's pool will do.
  const closed = UI_HEROES.find(({ id }) => !heroPool.includes(id))!;
  // A hero whom the room does not admit is replaced by one that it does.
  expect((await seatFor(closed.id)).members[0]!.heroId).toBe('pk_jianxian');
});

test('neither an invitation nor a code takes players away from those in their room unasked', async () => {
  // Earlier tests spied on the same methods, so their recorded calls are cleared before the final
  // check for none.
  const createParty = vi.spyOn(lobbyClient, 'createParty').mockClear();
  const joinParty = vi.spyOn(lobbyClient, 'joinPartyByCode').mockClear();
  // Whoever connects hears first that he is in no room.
  await lobbyClient.call({ t: 'ping', at: 0 });
  // The answer to the ping has come after that first message, so the room set here is not
  // overwritten by it. With a second member, the player would leave somebody behind.
  const members = [{ playerId: '1' }, { playerId: '2' }];
  useLobby.setState({ party: null, customRoom: { roomCode: '4711', members } as CustomRoomView });
  // An older server has no invitations to rooms, so the player reads the code to tell his friend.
  vi.spyOn(lobbyClient, 'inviteToParty').mockRejectedValueOnce(ApiError.named('PARTY_NOT_FOUND', 0));
  await inviteFriend('7', '阿青');
  expect([useShell.getState().panel, toastStore.getState()?.text]).toEqual([
    'rooms',
    expect.stringContaining('4711'),
  ]);
  // The code is kept as a wish and not acted on, since joining would take the player out of his
  // room.
  await joinPartyByCode('123456');
  expect(useLobby.getState().wantedPartyCode).toBe('123456');
  expect([createParty.mock.calls, joinParty.mock.calls]).toEqual([[], []]);
});

test('a player whose roles do not load at the first sign-in on a device gets no second character', async () => {
  const { role, client: old } = await server.player();
  // Moves the role to another region, so that the right region can be learnt only from the list of
  // roles.
  server.server.db.run("UPDATE roles SET region_id = 'kunlun_1' WHERE id = ?", role.roleId);
  const { transferCode } = await old.createTransfer(false);
  const client = server.openPage();
  // Signs the same account in on a page that has no region saved yet.
  await client.loginTransfer(transferCode);
  // Fails once only, so the second attempt gets the true list.
  const roles = vi.spyOn(client, 'roles').mockRejectedValueOnce(new Error('lost'));
  onTestFinished(() => roles.mockRestore());
  // A failed list must not be read as an empty one, which would lead to the making of a new
  // character.
  await expect(enterSignedIn()).rejects.toThrow('lost');
  await enterAtOnce();
  expect((await client.roles()).roles).toHaveLength(1);
  expect(useAccount.getState().regionId).toBe('kunlun_1');

  // With roles in two regions, the region saved on the device decides.
  await old.createRole('qingqiu_3', '另区道友', 'lyra');
  saveSelectedRegionId('qingqiu_3');
  await enterAtOnce();
  expect(useAccount.getState().regionId).toBe('qingqiu_3');
});

test('a guest whom this server does not know is told so, and can begin anew', async () => {
  const device = server.openPage().device.storage();
  // The device remembers a guest, but this test server has no such account.
  device.setItem('qiongsha_guest_v1', 'a'.repeat(64));
  device.setItem('qiongsha_guest_owner_v1', '42');
  await enterAtOnce();
  // The gate shows an error and a flag, and does not replace the guest by itself.
  expect(useGate.getState()).toMatchObject({
    guestIsUnknown: true,
    error: expect.stringContaining('不认识'),
  });
  // Only this step, taken by the player, begins anew. It clears the error and leads on to the
  // title screen.
  await startOver();
  expect(useGate.getState()).toMatchObject({ guestIsUnknown: false, error: '' });
  expect(useShell.getState().screen).toBe('title');
});
