/*
 * Runs the tab's model without any interface, against a test server shared by all tests. openTab
 * gives each test a player, a host with mocked callbacks and a model. The tests then compare what
 * the store shows, what the client sent and what the server has kept.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { loadAccountProfile } from '#app/account/account-profile';
import { startTestServer } from '#server/testing/test-server';
import { AccountTabModel } from './account-tab-model';

const server = await startTestServer();
afterAll(() => server.close());

async function openTab() {
  const { client } = await server.pagePlayer();
  const host = { profile: await loadAccountProfile(), onToast: vi.fn(), onClose: vi.fn() };
  return { client, host, model: new AccountTabModel(host) };
}

test('only the last typed name is checked, and a taken one is not sent', async () => {
  await server.player('先到');
  const { client, host, model } = await openTab();
  const [check, rename] = [vi.spyOn(client, 'checkName'), vi.spyOn(client, 'renameRole')];
  // Both names are typed within the 300 ms delay, so the second call cancels the timer of the
  // first and one request remains.
  for (const name of ['先', '先到']) model.typeName(name);
  await vi.waitUntil(() => model.store.getState().nameCheck);
  await model.submitRename();
  expect([check.mock.calls, rename.mock.calls]).toEqual([[['role', '先到']], []]);
  // Typing discards the verdict on the old name, and submitting at once doesn't wait for a new
  // check. The name is trimmed before it is sent.
  model.typeName(' 后来 ');
  await model.submitRename();
  expect(host.onToast).toHaveBeenLastCalledWith('道号已更新为【后来】（首次免费改名）');
});

test('choices made in quick succession all reach the server, and survive an earlier request for the old ones', async () => {
  const { client, model } = await openTab();
  const looks = { avatarFrame: 'epic', avatarHeroId: 'lyra' };
  // The refresh starts first, but both saves change the looks before its reply arrives.
  // refreshAccount notices the new object and leaves the looks alone.
  await Promise.all([
    model.refreshAccount(),
    model.saveRoleProfile({ avatarFrame: 'epic' }),
    model.saveRoleProfile({ avatarHeroId: 'lyra' }),
  ]);
  expect([model.store.getState().looks, (await client.roleMe()).role]).toMatchObject([looks, looks]);
});

test('a choice saves what was typed before, but undoes nothing that another device has changed', async () => {
  const { client, host, model } = await openTab();
  await model.refreshAccount();
  // The model isn't told of this change and still shows the old hero. It survives because a save
  // sends only the edited fields, here the signature and the frame.
  await client.updateProfile({ regionId: host.profile.regionId, avatarHeroId: 'lyra' });
  model.editLooks({ signature: '一剑霜寒' });
  await model.saveRoleProfile({ avatarFrame: 'epic' });
  const { role } = await client.roleMe();
  expect(role).toMatchObject({ avatarHeroId: 'lyra', avatarFrame: 'epic', signature: '一剑霜寒' });
});

test('signing out is over at once, so that it closes no window of the next login', async () => {
  const { host, model } = await openTab();
  // Deliberately not awaited: the window must be closed and the message shown before logout is
  // answered.
  model.signOut();
  expect([host.onClose.mock.calls.length, host.onToast.mock.lastCall]).toEqual([1, ['已安全退出登录']]);
});
