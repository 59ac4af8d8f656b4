/*
 * Tests how a role is found or created and how the selected region follows it, mostly against one
 * server that is started for the whole file. Those tests log in as a guest on a newly opened page
 * before they call ensureRole. The last one needs no login, because it replaces the browser's
 * storage instead.
 */
import { afterAll, expect, it, vi } from 'vitest';
import { loadAccountProfile } from '#app/account/account-profile';
import { apiClient } from '#app/account/api-client';
import { getSelectedRegionId, saveSelectedRegionId } from '#app/account/region-choice';
import { ensureRole } from '#app/account/role-creation';
import { interfere } from '#server/testing/bad-line';
import { startTestServer } from '#server/testing/test-server';

const local = await startTestServer();
afterAll(() => local.close());

// The rows depend on their order, because they share the server. The first is trimmed and cut from
// 14 characters to 12, with 𠀀 counted as one although it takes two UTF-16 units. The second asks
// for that same name, now taken, and gets its first 8 characters plus 3 digits. The third has only
// digits, so a preset name of 4 characters replaces it.
it.each([
  [' 𠀀一二三四五六七八九十百千万 ', /^𠀀一二三四五六七八九十百$/u],
  ['𠀀一二三四五六七八九十百', /^𠀀一二三四五六七\d{3}$/u],
  ['12345', /^\D{4}\d{3}$/],
])('finds a free name for "%s"', async (typed, name) => {
  await local.openPage().guestLogin();
  expect((await ensureRole(typed)).name).toMatch(name);
});

it('makes one role for two pages, and lets the choice of region follow a preferred role', async () => {
  await local.openPage().guestLogin();
  saveSelectedRegionId('kunlun_1');
  const [role, same] = await Promise.all([ensureRole(), ensureRole()]);
  expect(same).toEqual(role);
  saveSelectedRegionId('gone_9');
  expect(await loadAccountProfile()).toMatchObject({
    regionId: 'youming_5',
    summonerCreated: false,
    avatarHeroId: 'pk_jianxian',
  });
  // The account has no role in youming_5, so its role from kunlun_1 is used, and saving that
  // region is what changes the profile.
  await ensureRole('', undefined, true);
  expect(await loadAccountProfile()).toMatchObject({
    regionId: 'kunlun_1',
    summonerName: role.name,
    blueEssence: 12800,
  });
});

it('takes the role of the first request if only its answer is lost', async () => {
  await local.openPage().guestLogin();
  // The server has made the role although the page never hears of it. Comparing with the full list
  // also proves that no second role was made.
  interfere(apiClient, 'lose the answer', { method: 'POST', times: 1 });
  expect([await ensureRole()]).toEqual((await apiClient.roles()).roles);
});

it('stays in its region when another tab chooses one for the same account', async () => {
  const { accountId } = await local.openPage().guestLogin();
  const { regionId } = await ensureRole();
  localStorage.setItem(`vantor_rift_region:${accountId}`, 'kunlun_1');
  expect(getSelectedRegionId()).toBe(regionId);
});

it('enters the chosen region even if the browser refuses to store the choice', () => {
  // Nothing can be written or read back here, so the id expected below can't come from storage.
  vi.stubGlobal('localStorage', {
    getItem: () => null,
    setItem() {
      throw new Error('refused');
    },
  });
  saveSelectedRegionId('qingqiu_3');
  expect(getSelectedRegionId()).toBe('qingqiu_3');
  vi.unstubAllGlobals();
});
