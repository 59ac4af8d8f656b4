/*
 * Runs the account client against a test server in the same process and checks how it treats lost,
 * late or refused replies, expiring tokens, several tabs and guest credentials. One server serves
 * the whole run, so accounts made by one test still exist in the next, and each test signs in
 * players of its own. Most tests put a wrapper around `fetch` that counts, delays or replaces
 * replies. Two clocks are moved separately: the page's `Date` and the server's clock, which
 * decides when the server finds a token expired.
 */
import { afterAll, afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { startTestServer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import { RENAME_PRICE } from '#shared/account-api/roles';
import { item } from '#shared/economy/reward-grants';

const local = await startTestServer();
const TOKEN_LIFE_MS = 15 * 60_000;

afterAll(() => local.close());
// Real time must return before the server's clock is set. The other way round, `Date.now()` would
// still give the shifted time of the finished test, and the server would keep it for the next one.
afterEach(() => {
  vi.useRealTimers();
  local.server.clock.set(Date.now());
});

/** A guest whose requests are recorded. The test can replace the server's responses. */
async function watchedGuest() {
  const wire = { refreshes: 0, answer: undefined as ((url: string) => Response | undefined) | undefined };
  const client = local.client({
    async fetch(url, init) {
      if (url.endsWith('/auth/refresh')) wire.refreshes++;
      // The request reaches the server before `answer` is asked. An `answer` that throws therefore
      // plays a lost reply: the server has done the work, and only the client doesn't know. If
      // `answer` returns undefined, the real response passes.
      const response = await fetch(url, init);
      return wire.answer?.(url) ?? response;
    },
  });
  await client.guestLogin();
  // A tab is a second client on the same device. It shares the storage, and its requests are
  // counted in the same `wire`.
  return { client, wire, otherTab: () => local.client(client.device) };
}

/**
 * Shifts `Date` only. Unless a test has turned on fake timers, timeouts keep running in real time.
 */
function letPass(milliseconds: number) {
  vi.setSystemTime(Date.now() + milliseconds);
}

it('refreshes once for many requests, shortly before the token expires, and for all tabs', async () => {
  const { client, wire, otherTab } = await watchedGuest();
  const tab = otherTab();
  // 13 s before the end of its life, the token is still used as it is. 4 s later only 9 s remain,
  // which must cause a refresh. The five simultaneous calls share it, and the other tab then finds
  // the new tokens in the storage.
  letPass(TOKEN_LIFE_MS - 13_000);
  await client.me();
  expect(wire.refreshes).toBe(0);
  letPass(4000);
  await Promise.all(Array.from({ length: 5 }, () => client.me()));
  await tab.me();
  expect(wire.refreshes).toBe(1);
  expect(tab.accessToken).toBe(client.accessToken);
});

it('pays once for a purchase whose reply is lost, however long the line is away, and again for the next one', async () => {
  const { client, wire } = await watchedGuest();
  await client.createRole('kunlun_1', '断线道友', 'lyra');
  const ordersAfterBuying = async () => {
    await client.createOrder('rename_card');
    return (await client.shopOrders()).orders.length;
  };
  // Leaves an order on the server that the client believes to have failed.
  const loseReply = async () => {
    wire.answer = () => {
      throw new TypeError('Failed to fetch');
    };
    await expect(client.createOrder('rename_card')).rejects.toMatchObject({
      errorName: 'SERVICE_UNAVAILABLE',
    });
    wire.answer = undefined;
  };
  await loseReply();
  // The first purchase settles the lost one, so there is still 1 order. The second is a new
  // purchase and makes 2.
  expect([await ordersAfterBuying(), await ordersAfterBuying()]).toEqual([1, 2]);
  await loseReply();
  // The lost attempt has made order 3. No answer arrives during these five minutes, so the next
  // purchase still counts as its repetition, and the number stays 3.
  letPass(300_000);
  expect(await ordersAfterBuying()).toBe(3);
  await loseReply();
  // Order 4 exists, its reply lost. This call is answered, which shows that the line works again.
  // A purchase 61 s after that is a new one, hence 5 orders.
  await client.me();
  letPass(61_000);
  expect(await ordersAfterBuying()).toBe(5);
});

it('gives up waiting for an answer that a dead line has swallowed', async () => {
  // Fetched before the spy replaces it, or the mock would call itself without end. Each timeout
  // now lasts 1 ms, whatever the client asks for.
  const { timeout } = AbortSignal;
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => timeout.call(AbortSignal, 1));
  onTestFinished(() => void vi.restoreAllMocks());
  // Settles only when the signal is aborted. A client that passed no signal would wait here until
  // the test times out.
  const swallow: typeof fetch = (_, init) =>
    new Promise((_, fail) => init?.signal?.addEventListener('abort', fail));
  await expect(local.client({ fetch: swallow }).storeCatalog()).rejects.toMatchObject({
    errorName: 'SERVICE_UNAVAILABLE',
  });
});

it('asks again when answers are lost or late, but only for what the server may receive twice', async () => {
  vi.useFakeTimers();
  const lost = () => Promise.reject(new TypeError('Failed to fetch'));
  const late = () => new Promise<never>(() => {});
  const tokens = { accountId: '1', accessToken: 'access', refreshToken: 'refresh' };
  for (const [operation, missing] of [
    ['storeCatalog', lost],
    ['storeCatalog', late],
    ['dailyCheckIn', late],
    ['refresh', late],
    ['guestLogin', late],
  ] as const) {
    // One reply suits all operations of the table: sign-ins find their tokens in it, and a new
    // guest also needs `guestToken`.
    const reply = { ok: true, ...tokens, guestToken: 'a'.repeat(64) };
    // Two attempts fail and the third is answered, so a client that asked only twice would not
    // pass.
    const answers = [missing, missing, async () => Response.json(reply)];
    const connections: (AbortSignal | null | undefined)[] = [];
    const client = local.client({
      fetch(_, init) {
        connections.push(init?.signal);
        return answers.shift()!();
      },
    });
    await client.startSession(tokens);
    const answer = client[operation]();
    // The answer may not be awaited before this line. Under fake timers nothing triggers the next
    // attempt until the time is moved by hand.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await answer).toBeTruthy();
    // Otherwise a few that hang would take up all connections of a browser.
    expect(connections[0]?.aborted).toBe(true);
  }
  const sending = vi.fn(late);
  const client = local.client({ fetch: sending });
  await client.startSession(tokens);
  // 4 × 25 × 1024 makes 102,400 characters. Unlike the operations above, which got their third
  // attempt within 10 s, this one is still at its first after 14 s. The promise stays pending, so
  // nobody awaits it.
  void client.redeemGiftCode('long'.repeat(25 * 1024));
  await vi.advanceTimersByTimeAsync(14_000);
  expect(sending).toHaveBeenCalledTimes(1);
  const fetch = vi.fn(lost);
  // A registration is sent once, and the caller learns of the failure.
  await expect(local.client({ fetch }).register('only_once', 'cloud-gate-1')).rejects.toThrow();
  expect(fetch).toHaveBeenCalledTimes(1);
});

it('asks again at once when the network comes back, whose former connection may be dead', async () => {
  vi.useFakeTimers();
  const page = new EventTarget();
  // Must be in place before the call, so that the client listens to `page`. Without `bind`, the
  // method would lose its target.
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  onTestFinished(() => void vi.unstubAllGlobals());
  const fetch = vi.fn(async () => Response.json({ ok: true }));
  // Only the first request hangs; later ones are answered at once.
  fetch.mockReturnValueOnce(new Promise(() => {}));
  const answer = local.client({ fetch }).storeCatalog();
  // Just 100 ms pass, and the fake timers stand still afterwards. The second request can thus only
  // come from the `online` event.
  await vi.advanceTimersByTimeAsync(100);
  page.dispatchEvent(new Event('online'));
  expect(await answer).toBeTruthy();
});

it('takes the answer of a slow line that it has asked again meanwhile, and leaves no connection open', async () => {
  vi.useFakeTimers();
  const connections: AbortSignal[] = [];
  const client = local.client({
    fetch(_, init) {
      connections.push(init.signal!);
      // Every attempt takes 7 s. The client asks again before that, yet the first attempt finishes
      // first and its answer is taken. The second connection is then aborted, hence `[false,
      // true]`. Each attempt gets its own response, because a body can be read only once.
      return new Promise((resolve) => setTimeout(resolve, 7000, Response.json({ ok: true })));
    },
  });
  const answer = client.storeCatalog();
  await vi.advanceTimersByTimeAsync(7000);
  expect(await answer).toBeTruthy();
  expect(connections.map(({ aborted }) => aborted)).toEqual([false, true]);
});

it('takes neither gold for a new name nor a horn a second time if the reply is lost', async () => {
  const { client, wire } = await watchedGuest();
  const { accountId = '' } = client;
  const regionId = 'kunlun_1';
  await client.createRole(regionId, '失信道友', 'lyra');
  // Renames once before the balance is read, so that the comparison at the end covers only the
  // second new name.
  await client.renameRole({ regionId, name: '免费改名' });
  applyLedger(local.server, { accountId, reason: 'test', grant: [item('speaker_horn', 2)] });
  const { balances } = await client.assets();
  const blow = () => client.sendSocialChat(regionId, { channel: 'world', text: '缺中单', kind: 'horn' });
  wire.answer = () => {
    throw new TypeError('Failed to fetch');
  };
  await expect(client.renameRole({ regionId, name: '付费改名' })).rejects.toThrow();
  await expect(blow()).rejects.toThrow();
  wire.answer = undefined;
  // An ordinary message between the lost horn and its repetition. It must neither pass for the
  // horn nor make the client forget it.
  await client.sendSocialChat(regionId, { channel: 'world', text: '有人吗', kind: undefined });
  expect((await client.renameRole({ regionId, name: '付费改名' })).role.name).toBe('付费改名');
  await blow();
  const after = await client.assets();
  // Two requests for the paid name reached the server, but the price is missing once. Likewise,
  // two horns were granted and blown twice with one reply lost, and one is left.
  expect(after.balances.spirit_stone).toBe(balances.spirit_stone! - RENAME_PRICE);
  expect(after.items).toEqual([{ itemId: 'speaker_horn', quantity: 1 }]);
});

it.each([-1, 1])(
  'keeps its tokens fresh with a clock that is %i days off, and after its correction',
  async (days) => {
    // The page's clock is shifted by whole days and the server's by as much in the other
    // direction. With `days` = 1, the page is ahead.
    letPass(days * 86_400_000);
    local.server.clock.advance(-days * 86_400_000);
    const { client, wire } = await watchedGuest();
    await client.me();
    expect(wire.refreshes).toBe(0);
    letPass(TOKEN_LIFE_MS);
    await client.ensureFreshAccessToken();
    expect(wire.refreshes).toBe(1);
    // The page's clock is corrected while a token's life passes. With `days` = 1 it jumps by
    // 900,000 − 86,400,000 = −85,500,000 ms, so the token looks younger than when it was received,
    // and must be renewed all the same.
    letPass(TOKEN_LIFE_MS - days * 86_400_000);
    local.server.clock.advance(days * 86_400_000);
    await client.ensureFreshAccessToken();
    expect(wire.refreshes).toBe(2);
  },
);

it('renews a token that expires while one of several answers is late, instead of signing out', async () => {
  const { client } = await local.player();
  const { fetch: real } = client.device;
  let arrive = () => {};
  const late = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  client.device.fetch = async (...request) => {
    // Holds the request back before it is sent. It leaves with a token that was valid when the
    // call began and has expired when the server sees it.
    if (String(request[0]).endsWith('/assets')) await late;
    return real(...request);
  };
  const assets = client.assets();
  await client.me();
  // Only the server's clock moves. The client still takes its token for fresh and learns of the
  // expiry from the refusal.
  local.server.clock.advance(TOKEN_LIFE_MS);
  arrive();
  await expect(assets).resolves.toMatchObject({ ok: true });
  expect(client.loggedIn).toBe(true);
});

it('sends again when the server finds the token expired, and survives a lost refresh', async () => {
  const { client, wire } = await watchedGuest();
  local.server.clock.advance(TOKEN_LIFE_MS);
  // The server has already carried out this refresh when its reply is replaced by a network error
  // with status 0. The next call must therefore succeed with the old refresh token, which makes
  // two refreshes.
  wire.answer = (url) => (url.endsWith('/auth/refresh') ? Response.error() : undefined);
  await expect(client.me()).rejects.toMatchObject({ errorName: 'SERVICE_UNAVAILABLE', status: 0 });
  wire.answer = undefined;
  await client.me();
  expect(wire.refreshes).toBe(2);
});

const failure = (code: number) => Response.json({ ok: false, code }, { status: 401 });

it('keeps its new tokens if an answer to an earlier request arrives before them', async () => {
  const { client } = await local.player();
  const { fetch: real } = client.device;
  let [noteAnswer, arrive] = [() => {}, () => {}];
  const isAnswered = new Promise<void>((resolve) => (noteAnswer = resolve));
  const isLate = new Promise<void>((resolve) => (arrive = resolve));
  // Forces an order: the answer to `me` is held until the refresh has its reply, and that reply is
  // held until `me` has finished. The old answer is thus processed just before the new tokens.
  // `account` is declared further down, which works because the refresh starts only after that
  // line.
  client.device.fetch = async (...request) => {
    const response = await real(...request);
    if (String(request[0]).endsWith('/account')) {
      noteAnswer();
      await isLate;
    } else if (String(request[0]).endsWith('/refresh')) {
      arrive();
      await account;
    }
    return response;
  };
  const account = client.me();
  await isAnswered;
  local.server.clock.advance(TOKEN_LIFE_MS);
  expect(await client.assets()).toHaveProperty('balances');
});

// Each row holds the response, the fields its error must have, and the reason for which the
// session was cleared. Undefined means that the player stays signed in.
it.each([
  [() => new Response('<html>', { status: 503 }), { code: 10005, status: 503 }, undefined],
  [
    () => new Response('<html>', { status: 500, headers: { 'x-request-id': 'r7' } }),
    { params: { requestId: 'r7' } },
    undefined,
  ],
  // The sign-in page of a public network.
  [() => new Response('<html>'), { message: '服务器开小差了，请稍后再试' }, undefined],
  [() => failure(11003), { message: '登录已过期，请重新登录' }, 'expired'],
  [() => failure(11013), { code: 11013 }, 'kicked_by_other_login'],
])('converts failure %# into its error', async (answer, error, clearReason) => {
  const { client, wire } = await watchedGuest();
  wire.answer = (url) => (url.endsWith('/roles') ? answer() : undefined);
  await expect(client.roles()).rejects.toMatchObject(error);
  expect(client.lastClearReason).toBe(clearReason);
});

it('returns a refusal that has only a reason, and drops a reply for an earlier account', async () => {
  const { client, wire } = await watchedGuest();
  wire.answer = () => Response.json({ ok: false, reason: 'no' });
  expect(await client.roles()).toEqual({ ok: false, reason: 'no' });
  // Returns undefined, so the genuine reply passes. By then the session it was requested for is
  // gone, and the client must not hand it over.
  wire.answer = () => void client.setSession(undefined);
  await expect(client.roles()).rejects.toMatchObject({ errorName: 'AUTH_REQUIRED' });
});

it("ends its session when another tab signs in as somebody else, and leaves that tab's alone", async () => {
  const { client, otherTab } = await watchedGuest();
  const { accountId } = await otherTab().register('newcomer', 'cloud-gate-1');
  expect(await client.refresh()).toBe(false);
  expect(client.loggedIn).toBe(false);
  // Not a stranger's device.
  expect(client.lastClearDetail).toBe('other_account');
  // A fresh tab reads the stored session. It still belongs to the newcomer, so the first client
  // ended its own session without erasing this one.
  expect(otherTab().accountId).toBe(accountId);
});

it('leads back to an account that was bound in another tab, not to a new guest', async () => {
  const { client, otherTab } = await watchedGuest();
  const tab = otherTab();
  await client.upgrade('two_tabs', 'cloud-gate-1');
  // The refresh makes this tab take over the stored session, which the upgrade has marked as an
  // account's. Before it, the tab would still regard itself as a guest.
  await tab.refresh();
  await tab.logout();
  expect(tab.awaitsAccount).toBe(true);
});

it('signs every tab out, also from one whose tokens are old', async () => {
  const { client, otherTab } = await watchedGuest();
  const tab = otherTab();
  // After two refreshes, the tokens in the memory of `client` are two generations old. `logout`
  // first adopts the stored session, so the server is told to end the current one.
  await tab.refresh();
  await tab.refresh();
  await client.logout();
  expect(otherTab().loggedIn).toBe(false);
  await expect(tab.me()).rejects.toMatchObject({ errorName: 'TOKEN_INVALID' });
});

it('keeps an account signed in where the browser may store nothing, and tells guests so', async () => {
  const refuse = () => {
    throw new DOMException('The request was denied.', 'SecurityError');
  };
  // The lock is refused by a rejected promise, which `withWebLock` swallows before running the
  // task without a lock.
  vi.stubGlobal('navigator', { locks: { request: async () => refuse() } });
  onTestFinished(() => void vi.unstubAllGlobals());
  const client = local.client({ storage: refuse });
  await expect(client.guestLogin()).rejects.toThrow('无法保存游客进度');
  await client.register('stores_nothing', 'cloud-gate-1');
  // The token has to be renewed from memory alone, since the storage throws on each access.
  letPass(TOKEN_LIFE_MS);
  expect((await client.me()).account.username).toBe('stores_nothing');
});

it("finds a guest again after an evening with the wrong server's data", async () => {
  const wrong = await startTestServer();
  onTestFinished(() => wrong.close());
  const { client } = await watchedGuest();
  const { accountId } = client;
  // Works on one storage with either server. The stored guest is unknown there and is refused
  // instead of being replaced silently. Once it is forgotten, the next login tries the former
  // guests and creates a new one only if the server knows none of them.
  const startOverAt = async ({ client: open }: typeof local) => {
    const visitor = open({ storage: client.device.storage });
    await expect(visitor.guestLogin()).rejects.toMatchObject({ errorName: 'LOGIN_FAILED' });
    visitor.forgetGuest();
    return (await visitor.guestLogin()).accountId;
  };
  const stranger = await startOverAt(wrong);
  // The storage now holds the stranger as its guest and the first guest among the former ones,
  // which this server recognises.
  expect(await startOverAt(local)).toBe(accountId);
  expect(await startOverAt(wrong)).toBe(stranger);
  client.forgetAllGuests();
  expect((await client.guestLogin()).accountId).not.toBe(accountId);
});

it('lets players in again whose password is younger than the restored backup', async () => {
  const { client } = await watchedGuest();
  const { accountId } = client;
  const { db } = local.server;
  // Read before the upgrade, as this is the state that the update below restores.
  const backup = db.get<{ guest_digest: string }>(
    'SELECT guest_digest FROM accounts WHERE id = ?',
    accountId!,
  )!;
  await client.upgrade('restored', 'cloud-gate-1');
  await client.logout();
  const forgetPassword =
    'UPDATE accounts SET username = NULL, password_hash = NULL, guest_digest = ? WHERE id = ?';
  // Puts the account back to the time before its password. The upgrade made this device forget the
  // guest, so the login succeeds through the former guests.
  db.run(forgetPassword, backup.guest_digest, accountId!);
  expect((await client.guestLogin()).accountId).toBe(accountId);
});

// The first value is as long as the guest token in the test of repeated requests, but still counts
// as damaged. The second row names an owner without any token.
it.each([
  ['qiongsha_guest_v1', 'A'.repeat(64), '本机游客凭据损坏'],
  ['qiongsha_guest_owner_v1', '42', '本机游客凭据缺失'],
])('does not create a new guest if the stored %s is damaged', async (key, value, message) => {
  const client = local.client();
  client.device.storage().setItem(key, value);
  await expect(client.guestLogin()).rejects.toThrow(message);
});
