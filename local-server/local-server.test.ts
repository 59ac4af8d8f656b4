/*
 * Tests the server from outside, over HTTP and sockets, and a few of its parts directly. Most
 * tests share one server, whose page lies in a temporary folder, so a test must not leave behind
 * what another one relies on. The last test starts main.ts as a separate process instead, because
 * it has to kill it. Its data lies in the same temporary folder, which is deleted at the end.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, get } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { askForWork } from '#server/frame/allowance';
import { linkRole, pushToRole } from '#server/roles/presence';
import { admitSocket, attachSockets } from '#server/routes/sockets';
import { migrate } from '#server/storage/migrations';
import { startTestServer } from '#server/testing/test-server';

const folder = mkdtempSync(join(tmpdir(), 'vantor-rift-'));
mkdirSync(join(folder, 'page'));
writeFileSync(join(folder, 'page', 'index.html'), 'the game');
// Lies next to the page folder, so a path that climbs one level out of that folder would find it.
writeFileSync(join(folder, 'secret.txt'), 'the secret');
const local = await startTestServer(join(folder, 'page'));
const { client } = await local.player();

afterAll(async () => {
  // The server is closed first, because it still uses files until then.
  await local.close();
  rmSync(folder, { recursive: true });
});

// Each case replaces parts of a request that would otherwise succeed. The second one has two
// faults and expects 401 instead of 413: who is asking is settled before the size of the body
// matters.
it.each([
  ['no token', { token: '' }, 401, 'AUTH_REQUIRED'],
  ['no token and too much', { token: '', body: 'a'.repeat(3e6) }, 401, 'AUTH_REQUIRED'],
  ['a forged token', { token: client.accessToken!.replace(/[^.]+$/, '') }, 401, 'TOKEN_INVALID'],
  ['broken JSON', { body: '{"data":' }, 400, 'BAD_REQUEST'],
  ['plain text', { type: 'text/plain' }, 400, 'BAD_REQUEST'],
  ['a field of the wrong kind', { body: '{"data":{},"version":"0"}' }, 400, 'VALIDATION_FAILED'],
  [
    'too much',
    { body: JSON.stringify({ data: { a: 'a'.repeat(3e6) }, version: 0 }) },
    413,
    'PAYLOAD_TOO_LARGE',
  ],
  ['a stale version', { body: '{"data":{},"version":4}' }, 409, 'VERSION_CONFLICT'],
  ['an unknown path', { path: '/nowhere' }, 404, 'NOT_FOUND'],
  ['a service that is not here', { path: '/caster-tts' }, 503, 'SERVICE_UNAVAILABLE'],
])('answers %s with the error record, and changes nothing', async (_, fault, status, error) => {
  const sound = {
    path: '/settings',
    token: client.accessToken,
    type: 'application/json',
    body: '{"data":{},"version":0}',
  };
  const { path, token, type, body } = { ...sound, ...fault };
  const headers = { authorization: `Bearer ${token}`, 'content-type': type };
  const response = await fetch(`${local.url}/api/v1${path}`, { method: 'POST', headers, body });
  expect(response.status).toBe(status);
  expect(await response.json()).toEqual({
    ok: false,
    error,
    code: expect.any(Number),
    params: expect.any(Object),
  });
  // Still the version of an account that has never saved. No other test may save settings with
  // this client.
  expect((await client.getSettings()).version).toBe(0);
});

it('lets an account that asks for too much work wait, and never four players at one address', async () => {
  // All accounts share one address, so that a limit per address would also show.
  const player = (accountId: string) => ({ server: local.server, accountId, address: 'router' });
  const enter = (accountId: string) => () => askForWork(player(accountId), 'worlds');
  const greedy = Array.from({ length: 100 }, () => enter('greedy'));
  expect(() => greedy.forEach((ask) => void ask())).toThrow('RATE_LIMITED');
  // These 40 requests come from the address of the greedy account, directly after its refusal. A
  // single refusal among them would throw and fail the test.
  for (const accountId of ['one', 'two', 'three', 'four'])
    for (let count = 0; count < 10; count++) enter(accountId)();
  // The work of the others has not freed anything for the greedy account. Only time does, here one
  // second.
  expect(enter('greedy')).toThrow('RATE_LIMITED');
  local.server.clock.advance(1000);
  enter('greedy')();
});

it('serves the page, and no files outside its folder', async () => {
  const page = await fetch(local.url);
  expect([await page.text(), page.headers.get('cache-control')]).toEqual(['the game', 'no-cache']);
  // The same step out of the folder, plain and encoded: %2e is a dot, %2f a slash and %5c a
  // backslash. The last two are a null character and an escape that can't be decoded.
  for (const path of [
    '/../secret.txt',
    '/%2e%2e/secret.txt',
    '/..%2fsecret.txt',
    '/..%5csecret.txt',
    '/%00',
    '/%',
  ]) {
    // fetch would resolve the dots before sending. Here the path is sent as it stands.
    const [response] = await once(get(local.url, { path }), 'response');
    expect(response.resume().statusCode, path).toBeOneOf([400, 404]);
  }
});

it('does not send files again that the browser has, and does not let it store a "not found"', async () => {
  const ask = (path: string, since: string) =>
    fetch(local.url + path, { headers: { 'if-modified-since': since } });
  // Every file is newer than 1970, so this one is sent in full. Its own date then gives 304 with
  // an empty body.
  const changed = await ask('/', new Date(0).toUTCString());
  const kept = await ask('/', changed.headers.get('last-modified')!);
  expect([changed.status, kept.status, await kept.text()]).toEqual([200, 304, '']);
  expect((await ask('/assets/moba-gone-12345678.js', '')).headers.get('cache-control')).toBeNull();
});

it('runs each migration once, and a failed one not at all', () => {
  const { db } = local.server;
  const steps = ['CREATE TABLE lanterns (id)', 'INSERT INTO lanterns VALUES (1)'];
  migrate(db, 'lanterns', steps.slice(0, 1));
  // The INSERT succeeds before the last step fails, so it must be undone as well. Otherwise the
  // next call would add a second row, or skip a step that was never completed.
  expect(() => migrate(db, 'lanterns', [...steps, 'NONSENSE'])).toThrow();
  migrate(db, 'lanterns', steps);
  migrate(db, 'lanterns', steps);
  expect(db.all('SELECT id FROM lanterns')).toEqual([{ id: 1 }]);
});

it('sends committed changes to a socket until its session ends', async () => {
  const { client, role } = await local.player();
  const { server } = local;
  const http = createServer().listen(0, '127.0.0.1');
  // The first message of a socket is its token. The welcome is sent last, so whoever receives it
  // is already linked to the role.
  const greet = (socket: WebSocket, token: string) => {
    const send = (message: object) => socket.send(JSON.stringify(message));
    admitSocket(server, socket, { token, sayWhy: (reason) => send({ t: reason }) });
    socket.on('close', linkRole(server, { ...role, send }));
    send({ t: 'welcome' });
  };
  const dropSockets = attachSockets(http, server, [
    {
      name: 'hall',
      sockets: { '/ws/hall': (_, socket) => socket.once('message', (token) => greet(socket, String(token))) },
    },
  ]);
  // Nothing has been awaited since listen, so the event can't have been missed. The port is known
  // only from here on.
  await once(http, 'listening');
  const socket = new WebSocket(`ws://127.0.0.1:${(http.address() as AddressInfo).port}/ws/hall`);
  const heard: string[] = [];
  socket.on('open', () => socket.send(client.accessToken!));
  socket.on('message', (data) => heard.push(JSON.parse(String(data)).t));
  await once(socket, 'message');

  expect((await client.regions()).regions.at(-1)?.onlinePlayers).toBe(1);
  // The message is pushed before the transaction fails, so it must be held back until the commit
  // and dropped here.
  const undone = () => {
    pushToRole(server, role.roleId, { t: 'undone' });
    throw new Error('refused');
  };
  expect(() => server.db.transaction(undone)).toThrow();
  server.db.transaction(() => pushToRole(server, role.roleId, { t: 'mail' }));
  // Waiting for the close begins before the logout, so that it can't be missed.
  await Promise.all([once(socket, 'close'), client.logout()]);
  // The exact list also proves that "undone" never arrived.
  expect(heard).toEqual(['welcome', 'mail', 'logout_all']);
  await dropSockets();
  http.close();
});

it('keeps its sessions and all confirmed changes after being killed', async () => {
  const launch = async () => {
    // With port 0 the system chooses a free one, so the address has to be read from the greeting.
    // Both launches use the same data folder.
    const env = { ...process.env, PORT: '0', DATA_DIR: join(folder, 'data') };
    const child = spawn(process.execPath, ['--import', 'tsx', 'local-server/main.ts'], { env });
    const greeting = String((await once(child.stdout, 'data'))[0]);
    expect(greeting).toContain(env.DATA_DIR);
    return { child, origin: greeting.match(/http:\S+\d/)![0] };
  };
  const first = await launch();
  const player = local.client({ origin: first.origin });
  await player.guestLogin();
  let confirmed = (await player.saveSettings({ count: 1 }, 0)).version;
  // SIGKILL can't be handled, so the orderly stop in main.ts doesn't run.
  setTimeout(() => first.child.kill('SIGKILL'), 300);
  // Ends only when a request fails. The count saved is the version expected next: after version 7,
  // it saves a count of 8.
  const saveForever = async () => {
    for (;;) confirmed = (await player.saveSettings({ count: confirmed + 1 }, confirmed)).version;
  };
  await expect(saveForever()).rejects.toMatchObject({ errorName: 'SERVICE_UNAVAILABLE' });

  const second = await launch();
  // The same client goes on with the session it has. Only the port has changed.
  player.device.origin = second.origin;
  const { version, data } = await player.getSettings().finally(() => second.child.kill());
  await once(second.child, 'exit');
  // The last save may have been stored without its answer arriving, so one version more than
  // confirmed is fine, but never one less.
  expect([confirmed, confirmed + 1]).toContain(version);
  // The data must belong to exactly that version.
  expect(data).toEqual({ count: version });
});
