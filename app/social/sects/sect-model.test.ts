/*
 * Runs the sect actions and both sect stores against one test server that serves the whole file.
 * Spies on a player's client hold back, fail or count single requests, to show what overlapping
 * presses and lost replies do to the stores. Stores and server outlast a single test, so what one
 * test leaves behind matters to the next. The last test needs no server and checks the merging of
 * chat lines alone.
 */
import { setTimeout } from 'node:timers/promises';
import { afterAll, expect, test, vi } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { startTestServer } from '#server/testing/test-server';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { setLocale } from '#ui/language/i18n';
import { toastStore } from '#ui/layers/toast-store';
import { DEFAULT_SECTS } from './default-sects';
import { checkInToSect, claimSectWeeklyQuest, createSect, donateToSect, leaveSect } from './sect-actions';
import { filterSects, mergeSectChat, reloadSectData, useSects } from './sect-model';
import { loadWorldSects, useWorldSects } from './world-sects';

const running = await startTestServer();
afterAll(() => running.close());

test('founding opens the own sect, a double press donates once, other presses count beside it, and leaving opens the list of sects', async () => {
  const { client } = await running.pagePlayer();
  const form = { regionTag: ' ', mottoZh: '', crestId: 4, autoApprove: true, minLevel: 1 };
  // Without the spaces around it this name has one character, so the expected refusal shows that
  // they do not count toward the minimum of two.
  await createSect({ ...form, nameZh: ' 一 ' });
  expect(toastStore.getState()).toMatchObject({ text: '宗门名号至少需要 2 个字符', tone: 'cinnabar' });
  await createSect({ ...form, nameZh: '青云' });
  const { socialSectDonate } = client;
  // Only the first gift is held back, and only after the server has answered, so the other two
  // presses fall into the time while it is still running.
  vi.spyOn(client, 'socialSectDonate').mockImplementationOnce(async (...gift) => {
    const reply = await socialSectDonate(...gift);
    await setTimeout(100);
    return reply;
  });
  // The repeated 500 is dropped while the same gift is under way; 100 is a different gift and
  // counts, which gives 500 + 100 = 600.
  await Promise.all([donateToSect(500), donateToSect(500), donateToSect(100)]);
  expect(useSects.getState()).toMatchObject({
    tab: 'my_sect',
    status: { mySect: { regionTag: '昆仑仙域', contribution: 600 } },
  });
  expect(useAccount.getState().profile.blueEssence).toBe(12800 - 2000 - 600);
  await Promise.all([claimSectWeeklyQuest('sq_donate'), checkInToSect()]);
  expect(useAccount.getState().profile).toMatchObject({
    blueEssence: 12800 - 2000 - 600 + 200,
    jade: 480 + 30 + 15,
  });
  await setLocale('en-US');
  // The sect carries a Chinese region tag, so this match depends on the search seeing the tag's
  // English text under the current locale.
  expect(filterSects(useSects.getState().directory!, 'kunlun', false)).toHaveLength(1);
  await setLocale('zh-CN');
  await leaveSect();
  expect(useSects.getState()).toMatchObject({ tab: 'directory', directory: [], status: { mySect: null } });
});

test('without an account the sects of the server are listed, or samples while it has none', async () => {
  const listSects = async () => {
    running.openPage();
    await loadWorldSects();
    return useWorldSects.getState().sectDirectory;
  };
  // Identity is checked: an empty answer from the server must leave the very sample list in place.
  // This needs the earlier test to have left no sect on the server.
  expect(await listSects()).toBe(DEFAULT_SECTS);
  await running.pagePlayer();
  await createSect({
    regionTag: '',
    nameZh: '青云',
    mottoZh: '',
    crestId: 4,
    autoApprove: true,
    minLevel: 1,
  });
  expect(await listSects()).toMatchObject([{ nameZh: '青云' }]);
});

test('whoever cannot be told of his sect is told so, not that he has none', async () => {
  const { client } = await running.pagePlayer();
  // A failed load keeps the old status, so the store has to start from null for the next
  // expectation to mean anything.
  useSects.setState(useSects.getInitialState());
  vi.spyOn(client, 'mySectStatus').mockRejectedValueOnce(new Error('无应答'));
  await reloadSectData();
  // A null status means that the answer is unknown, while a status whose mySect is null means that
  // the player has no sect.
  expect(useSects.getState()).toMatchObject({ status: null, error: '无应答' });
  await reloadSectData();
  expect(useSects.getState()).toMatchObject({ status: { mySect: null }, error: null });
});

test('after a failure, a second try does not wait until the lists are loaded', async () => {
  const { client } = await running.pagePlayer();
  // This reply never arrives. If leaving waited for the reload, the second request could not be
  // sent and the count below would not reach 2.
  vi.spyOn(client, 'mySectStatus').mockReturnValueOnce(new Promise(() => {}));
  const request = vi.spyOn(client, 'leaveSocialSect');
  await leaveSect();
  await leaveSect();
  expect(request).toHaveBeenCalledTimes(2);
});

test("the chat shows each of this sect's lines once, in order", () => {
  const line = (at: number, more = {}): LobbyChatLine => ({
    channel: 'sect',
    sectName: '青云',
    fromRoleId: '1',
    fromName: '',
    text: '',
    at,
    ...more,
  });
  // Besides the two lines already in the history, this holds one without a sect name, which counts
  // as ours, one of another sect and one of another channel. Only 1, 2 and 3 may remain.
  const live = [
    line(3, { id: 'a' }),
    line(1),
    line(2, { sectName: undefined }),
    line(4, { sectName: '旧宗' }),
    line(5, { channel: 'world' }),
  ];
  expect(mergeSectChat([line(1), line(3, { id: 'a' })], live, '青云').map(({ at }) => at)).toEqual([1, 2, 3]);
});
