/*
 * Drives the real lobby client against a scripted socket under fake time, covering the handshake,
 * heartbeat, lost replies, reconnecting and kicks. The tests play the server: they push messages,
 * close sockets and move the clock, then compare the frames sent, the callbacks and the outcomes
 * of promises. The sockets, account and region are shared variables that are set anew before each
 * test. One last test covers the conversion of a custom room.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AccountClient } from '#app/account/client/account-client';
import { mapCustomRoom } from '#app/online/link/custom-room';
import { LobbyClient } from '#app/online/link/lobby-client';
import { errorMessage } from '#ui/language/error-message';

/**
 * Imitates servers that do not answer, answer late or accept the wrong account, which the real server never
 * does.
 */
class ScriptedSocket {
  /**
   * The numbers are those of the browser's WebSocket: 1 is open, 2 closing and 3 closed. A socket
   * starts as open here, but onopen runs only when a test calls it.
   */
  readonly OPEN = 1;
  readyState = 1;
  sent: { t: string; rid: number }[] = [];
  onopen?: () => void;
  onclose?: () => void;
  onmessage?: (event: { data: string }) => void;

  constructor() {
    // The client creates its sockets itself, so this list is how a test gets hold of them.
    sockets.push(this);
  }

  send(frame: string): void {
    this.sent.push(JSON.parse(frame));
  }

  close(): void {
    this.readyState = 3;
    // Runs at once and not in a later task as in a browser, so the client has handled the loss
    // when close returns.
    this.onclose?.();
  }

  push(message: object): void {
    this.onmessage?.({ data: JSON.stringify(message) });
  }
}

const callbacks = { onError: vi.fn(), onRtt: vi.fn(), onReconnecting: vi.fn(), onDisconnected: vi.fn() };
let sockets: ScriptedSocket[];
let account: { loggedIn: boolean; accountId: string; token?: string };
let regionId: string;
let lobby: LobbyClient;

beforeEach(() => {
  // Fake timers replace Date as well, which makes the round trip times exact.
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.stubGlobal('WebSocket', ScriptedSocket);
  sockets = [];
  regionId = 'east';
  account = { loggedIn: true, accountId: '1', token: 'token' };
  const session = { device: { origin: 'http://here' }, ensureFreshAccessToken: async () => account.token };
  // Object.assign returns the account object itself. A test that later changes its accountId or
  // token therefore changes what the client sees, and the region is likewise read anew through its
  // function.
  lobby = new LobbyClient(Object.assign(account, session) as object as AccountClient, () => regionId);
  lobby.setCallbacks(callbacks);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Even 0 milliseconds are useful: the wait lets pending promises run, such as the one for the
 * token that comes before a socket is made.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
/**
 * Handles the rejection from the start, so a promise that fails before the test awaits it doesn't
 * count as unhandled.
 */
const outcome = (promise: Promise<void>) =>
  promise.then(
    () => 'ok',
    (error: Error) => error.message,
  );

/**
 * Completes a handshake and returns the newest socket. Two callers connect at the same time, to
 * show that one welcome serves both. The socket exists only after the first wait, so the messages
 * can't be pushed earlier.
 */
async function welcomed(): Promise<ScriptedSocket> {
  const attempts = Promise.all([lobby.connect(), lobby.connect()]);
  await pass();
  const socket = sockets.at(-1)!;
  socket.onopen?.();
  socket.push({ t: 'welcome', roleId: '7', accountId: Number(account.accountId) });
  socket.push({ t: 'pong', at: Date.now() });
  await attempts;
  return socket;
}

test('one socket serves all callers and keeps a heartbeat; another account or region gets a new one', async () => {
  const first = await welcomed();
  // This reply is 1500 ms old, yet 999 is expected below, as the shown time is capped there.
  first.push({ t: 'pong', at: Date.now() - 1500 });
  await pass(20_000);
  expect([first.sent.map(({ t }) => t), lobby.rttMs]).toEqual([['hello', 'ping', 'ping'], 999]);
  account.accountId = '2';
  await welcomed();
  regionId = 'west';
  // Request numbers run on across sockets: the first used 1 to 3 for its hello and two pings, the
  // second 4 and 5, so the third begins with 6.
  expect((await welcomed()).sent[0]).toMatchObject({ t: 'hello', regionId: 'west', rid: 6 });
  expect(sockets.map(({ readyState }) => readyState)).toEqual([3, 3, 1]);
  expect(callbacks.onDisconnected).not.toHaveBeenCalled();
});

// The number is how often reconnecting is announced. Silence and a closed socket lead to another
// attempt; a deliberate disconnect and a welcome for account 2 instead of 1 do not.
test.each([
  ['连接大厅服务超时', 1, () => pass(6000)],
  ['大厅连接已取消', 1, () => sockets[0]!.close()],
  ['大厅连接已取消', 0, () => lobby.disconnect()],
  ['大厅账号已切换，请重新进入', 0, () => sockets[0]!.push({ t: 'welcome', roleId: '7', accountId: '2' })],
])('a handshake fails with %s, and is followed by %i more attempts', async (text, tries, happen) => {
  const attempt = outcome(lobby.connect());
  await pass();
  await happen();
  expect([await attempt, callbacks.onReconnecting.mock.calls.length]).toEqual([text, tries]);
});

test('a request or a chat line fails when its reply is late or its socket is lost, and a late refusal is still told', async () => {
  const socket = await welcomed();
  const late = outcome(lobby.startQueue());
  await pass(6000);
  // The hello and the ping took numbers 1 and 2, so 3 is the request for the queue. It has timed
  // out by now, and its refusal can reach the player only through onError.
  socket.push({ t: 'reply', rid: 3, ok: false, code: 14001 });
  const lost = outcome(lobby.sendPartyChat('在吗'));
  await pass();
  // A closing socket refuses the next line at once as not ready. The party line before it was
  // already written, so it fails later, when the socket is lost.
  socket.readyState = 2;
  const unwritten = await outcome(lobby.sendWorldChat('你好'));
  socket.close();
  expect([await late, unwritten, await lost]).toEqual([
    '大厅请求响应超时',
    '大厅连接尚未就绪',
    '大厅实时连接已断开',
  ]);
  expect(callbacks.onError.mock.calls).toEqual([[errorMessage(14001)]]);
});

test.each(['draftReady', 'draftSwap', 'draftOrderSwap'] as const)(
  'while the line is lost, %s waits for the new one, unless the same may have been done already',
  async (press) => {
    // Presses the same button twice while there is no connection. One press is kept for the next
    // socket, the other is refused.
    const pressTwice = () => [outcome(lobby[press]('2')), outcome(lobby[press]('2'))];
    (await welcomed()).close();
    const presses = pressTwice();
    let socket = await welcomed();
    // Hello, ping and the one press that had waited.
    expect(socket.sent).toHaveLength(3);
    socket.close();
    // The first press was written before its socket was lost, so the server may have acted on it.
    // The third one, made after the loss, is therefore refused and not kept.
    expect(await Promise.all([...presses, outcome(lobby[press]('2'))])).toEqual([
      '大厅实时连接已断开',
      '大厅连接尚未就绪',
      '大厅连接尚未就绪',
    ]);

    // A refusal is an answer, too.
    socket = await welcomed();
    const refused = outcome(lobby[press]('2'));
    await pass();
    socket.push({ t: 'reply', rid: socket.sent.at(-1)!.rid, ok: false, code: 14001 });
    expect(await refused).toBe(errorMessage(14001));
    socket.close();
    pressTwice();
    // The refusal settled the earlier press, so a new one may wait again and is the third frame
    // here.
    expect((await welcomed()).sent).toHaveLength(3);
  },
);

test('a connection on which the server is no longer heard is replaced within seconds', async () => {
  const socket = await welcomed();
  await pass(2000);
  socket.push({ t: 'pulse' });
  await pass(1000);
  socket.push({ t: 'friend.changed' });
  // At this point 5900 ms have passed since the pulse but 4900 since the last message. The line
  // still counts as ready, so any message restarts the limit of 5000 ms, which the next 100 ms
  // reach.
  await pass(4900);
  expect([lobby.isReady, callbacks.onDisconnected.mock.calls.length]).toEqual([true, 0]);
  await pass(100);
  expect([lobby.isReady, callbacks.onDisconnected.mock.calls.length]).toEqual([false, 1]);
  await pass(920);
  expect(sockets.length).toBe(2);
});

test('a page that has stood still for too long still takes the reply that came meanwhile', async () => {
  const socket = await welcomed();
  const found = outcome(lobby.createParty('ranked_5v5'));
  await pass();
  // After being suspended, a page runs its timers before it handles messages that arrived in the meantime.
  vi.advanceTimersToNextTimer();
  // There is no await after the timer, so the reply arrives before promise callbacks can run.
  socket.push({ t: 'reply', rid: 3, ok: true });
  expect(await found).toBe('ok');
});

test('reconnecting continues although a token cannot be renewed, and stops after fifteen attempts', async () => {
  (await welcomed()).close();
  account.token = undefined;
  // Ten minutes are more than the fifteen attempts take, so a client that didn't stop would count
  // further.
  await pass(600_000);
  expect(callbacks.onReconnecting.mock.lastCall).toEqual([15]);
  // Once for the loss, and once for giving up.
  expect(callbacks.onDisconnected).toHaveBeenCalledTimes(2);
});

test('a player who was kicked is not connected again', async () => {
  const socket = await welcomed();
  // Without this message, the close that follows would lead to a new socket, as in the tests
  // above.
  socket.push({ t: 'kicked', reason: 'replaced' });
  socket.close();
  await pass(60_000);
  expect([sockets.length, callbacks.onError.mock.calls]).toEqual([1, [['replaced']]]);
});

test('a room shows its players only, each with a hero and a skin that exist', () => {
  // The hero is unknown and the skin belongs to another hero, so both must be replaced. Name and
  // readiness are absent and get their defaults.
  const stranger = { kind: 'player', roleId: '7', heroId: 'nobody', skinId: 'lyra_classic' };
  const room = {
    roomId: 'r',
    code: '1',
    ownerRoleId: '7',
    mapMode: '',
    ruleset: '',
    blue: [{ kind: 'bot', roleId: '8' }],
    red: [stranger],
  };
  // The bot is left out although it has a role id. toEqual ignores fields that are undefined,
  // which is why away, status and wantsSwap needn't be listed.
  expect(mapCustomRoom(room).members).toEqual([
    {
      playerId: '7',
      name: '天命者',
      heroId: 'pk_jianxian',
      skinId: 'pk_jianxian_classic',
      team: 'red',
      ready: true,
    },
  ]);
});
