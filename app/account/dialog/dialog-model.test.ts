/*
 * Drives the dialog's model without its React views against a test server, and disturbs the line
 * to see what a player is told when answers get lost or requests arrive twice. A test first opens
 * a page, then the dialog on it, and compares the model's store, the callbacks and the client's
 * session. One server serves all tests, so each of them uses usernames of its own.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { AccountDialogModel, type AccountDialogProps } from '#app/account/dialog/dialog-model';
import type { DialogMode, FieldName } from '#app/account/dialog/dialog-modes';
import { interfere } from '#server/testing/bad-line';
import { startTestServer } from '#server/testing/test-server';
import { toastStore } from '#ui/layers/toast-store';

const local = await startTestServer();
/**
 * Tests spread this and override one part where the two passwords have to differ.
 */
const SECRET = { password: 'cloud-gate-1', repeat: 'cloud-gate-1' };

afterAll(() => local.close());
// Takes back the clock that the transfer code test moves, even if that test fails.
afterEach(() => vi.useRealTimers());

/**
 * The page has to be signed in before this is called, because the account is read only once here.
 */
async function openDialog(props: Partial<AccountDialogProps> = {}) {
  const model = new AccountDialogModel({ onClose() {}, ...props });
  await model.readAccount();
  const submit = (mode: DialogMode, fields: Partial<Record<FieldName, string>> = {}) => {
    // Changing the mode blanks the fields, so they are filled in afterwards.
    model.goTo(mode);
    model.store.setState({ fields });
    return model.submit();
  };
  // `state` is the getter itself, so each call sees the store as it is at that moment.
  return { model, submit, state: model.store.getState };
}

it('validates before registering, and offers to continue if signing in fails afterwards', async () => {
  const client = local.openPage();
  // Stands for a game that can't be entered although signing in worked.
  const onEnter = vi.fn().mockRejectedValue(new Error('no role'));
  const { model, submit, state } = await openDialog({ onEnter });
  // Fails before any request, and what was typed stays for another try.
  await submit('register', { username: 'swordsman', ...SECRET, repeat: 'another-1' });
  expect(state()).toMatchObject({ error: '两次输入的密码不一致', fields: { username: 'swordsman' } });
  // The name check refuses the nickname before the registration is sent, so nobody is signed in
  // and the username is still free below.
  await submit('register', { username: 'swordsman', ...SECRET, nickname: '<剑>' });
  expect([state().error, client.loggedIn]).toEqual([expect.stringContaining('道号'), false]);
  await submit('register', { username: ' swordsman ', ...SECRET, nickname: '剑客' });
  expect(onEnter).toHaveBeenCalledExactlyOnceWith('剑客');
  expect(state()).toMatchObject({
    mode: 'login',
    error: 'no role',
    status: expect.stringContaining('登录成功'),
  });
  // The failed entry put the nickname back into the fields, so the second attempt passes the same
  // one.
  await model.continueAccount();
  expect(onEnter.mock.calls).toEqual([['剑客'], ['剑客']]);
});

it('enters with the new account if only the answer is lost, at once or when the line is back, instead of finding its name taken', async () => {
  const client = local.openPage();
  const onEnter = vi.fn();
  const { submit, state } = await openDialog({ onEnter });
  const register = async (username: string, password = SECRET.password) => {
    await submit('register', { username, password, repeat: password });
    return [state().error, onEnter.mock.calls.length];
  };
  // The account is made, but its answer doesn't arrive. Signing in with the same password then
  // shows that it exists.
  const restore = interfere(client, 'lose the answer', { to: '/register' });
  expect(await register('unanswered')).toEqual(['', 1]);
  // Now signing in gets no answer either, so the player sees an error and onEnter stays at one
  // call.
  interfere(client, 'lose the answer', { to: '/login' });
  expect(await register('cut_off')).toEqual([expect.stringContaining('服务'), 1]);
  restore();
  // The remembered name skips the name check, but another password can't sign in, so the refusal
  // of the registration is shown.
  expect(await register('cut_off', 'another-1')).toEqual([expect.stringContaining('已被注册'), 1]);
  expect(await register('cut_off')).toEqual(['', 2]);
  // Only one name is remembered, and 'cut_off' has replaced this one, so the name check reports it
  // as taken even with the right password.
  expect(await register('unanswered')).toEqual(['该账号名已被注册', 2]);
  interfere(client, 'send twice');
  expect(await register('sent_twice')).toEqual(['', 3]);
});

it('binds a guest, counts a transfer code down, and signs out with a new password', async () => {
  const { client } = await local.pagePlayer();
  const onSignedOut = vi.fn();
  const { model, submit, state } = await openDialog({ manage: true, onSignedOut });
  await submit('upgrade', { username: 'hermit', ...SECRET });
  // The dialog stays open on its home page, and the account in the store is amended.
  expect(state()).toMatchObject({ mode: 'manage', account: { username: 'hermit', isGuest: false } });
  await submit('send');
  expect(state().shown?.code).toMatch(/^\w{4}-\w{4}-\w{4}$/);
  // Moves the clock on by 300 seconds, which brings the code to its end, so the next countdown
  // reaches 0 and removes it.
  vi.setSystemTime(Date.now() + 300_000);
  model.countDown();
  expect(state()).toMatchObject({ shown: undefined, error: '换机码已过期，请重新生成' });
  await submit('password', { oldPassword: SECRET.password, password: 'second-22', repeat: 'second-22' });
  expect([onSignedOut.mock.calls.length, client.loggedIn]).toEqual([1, false]);
  expect(toastStore.getState()?.text).toBe('密码已修改，请重新登录');
});

/** A player with an account, and the dialog in which he manages it. */
async function manageAccount(username: string) {
  // The password is set through the client before the dialog opens, so the dialog reads an account
  // that already has a name.
  const { client } = await local.pagePlayer();
  await client.upgrade(username, SECRET.password);
  return { client, ...(await openDialog({ manage: true })) };
}

it('binds a guest also if the answers are lost', async () => {
  const { client } = await local.pagePlayer();
  const { submit, state } = await openDialog({ manage: true });
  // The recovery key test below gets through with one lost answer. Two are lost here, so that the
  // failure reaches the dialog.
  interfere(client, 'lose the answer', { times: 2 });
  await submit('upgrade', { username: 'tunneler', ...SECRET });
  expect(state()).toMatchObject({ mode: 'upgrade', status: expect.stringContaining('新密码可能已生效') });
  // The same name and password again confirm the first attempt, while a different password
  // afterwards is refused.
  await submit('upgrade', { username: 'tunneler', ...SECRET });
  expect(state()).toMatchObject({ mode: 'manage', account: { username: 'tunneler', isGuest: false } });
  await submit('upgrade', { username: 'tunneler', password: 'another-1', repeat: 'another-1' });
  expect(state().error).toBe('该账号已完成注册');
});

it('shows a recovery key that still works if the request for it arrives again later', async () => {
  const { client, submit, state } = await manageAccount('digger');
  // Taken before the spy is set and the line disturbed, so the repeated request below goes out
  // directly.
  const { fetch } = client.device;
  interfere(client, 'lose the answer', { times: 1 });
  const sending = vi.spyOn(client.device, 'fetch');
  await submit('key', { password: SECRET.password });
  const recoveryKey = state().shown!.code;
  const [url, init] = sending.mock.calls[0]!;
  // The old signal is left out, because it could abort this second sending.
  await fetch(url, { ...init, signal: undefined });
  interfere(client, 'lose the answer', { times: 1 });
  await submit('recover', { username: 'digger', recoveryKey, password: 'second-22', repeat: 'second-22' });
  expect(state()).toMatchObject({ mode: 'login', status: expect.stringContaining('密码已重置') });
  // Rejects, and so fails the test, if the new password doesn't hold.
  await client.login('digger', 'second-22');
});

it('changes the password, also when tried again after lost answers', async () => {
  const { client, submit, state } = await manageAccount('miner');
  const change = async (oldPassword: string) => {
    await submit('password', { oldPassword, password: 'third-333', repeat: 'third-333' });
    return [state().error, client.loggedIn];
  };
  expect(await change('mistyped-1')).toEqual(['账号或密码错误', true]);
  const restore = interfere(client, 'lose the answer');
  // The player stays signed in here, since no answer has confirmed the change.
  expect(await change(SECRET.password)).toEqual(['服务暂时不可用，请稍后再试', true]);
  restore();
  // Repeats the change with the old password, which may no longer hold, and still has to succeed.
  expect(await change(SECRET.password)).toEqual(['', false]);
  await client.login('miner', 'third-333');
});

it('recovers an account and changes its password although each request arrives twice', async () => {
  const { client, submit, state } = await manageAccount('mason');
  await submit('key', { password: SECRET.password });
  const key = state().shown!.code;
  const recover = (recoveryKey: string, password: string) =>
    submit('recover', { username: 'mason', recoveryKey, password, repeat: password });
  await recover('MISTYPED', 'third-333');
  expect(state()).toMatchObject({ mode: 'recover', error: '账号或恢复密钥错误' });
  // Stays in force to the end of the test, so recovery, sign-in and password change are all sent
  // twice.
  interfere(client, 'send twice');
  await recover(key, 'fourth-44');
  expect(state()).toMatchObject({ mode: 'login', status: expect.stringContaining('密码已重置') });
  await client.login('mason', 'fourth-44');
  await submit('password', { oldPassword: 'fourth-44', password: 'fifth-555', repeat: 'fifth-555' });
  expect([state().error, client.loggedIn]).toEqual(['', false]);
});

it('asks before leaving a guest whose key is not stored on this device', async () => {
  const { client, accountId } = await local.pagePlayer();
  // The session goes on without the guest's key, which is the case in which the model asks.
  client.forgetGuest();
  const { submit, state } = await openDialog();
  // Not awaited yet, because the action waits for the answer given in the next line. The question
  // is up by then, as nothing before it waits.
  const submitted = submit('register', { username: 'deserter', ...SECRET });
  state().answerSwitch?.(false);
  await submitted;
  expect([client.accountId, state().error, state().busy]).toEqual([accountId, '', false]);
});
