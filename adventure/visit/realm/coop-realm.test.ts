import { afterAll, beforeAll, expect, test } from 'vitest';
import { AdventureSession } from '#adventure/session/adventure-session';
import { CoopRealmPanel, type CoopRealmPort } from '#adventure/visit/realm/coop-realm';
import { AdventureShell } from '#server/testing/adventure-shell';
import { startTestServer, type TestServer } from '#server/testing/test-server';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/** A player of the open world with the realm panel open. */
async function lookAtRealms(name: string) {
  const player = await server.player(name);
  const session = new AdventureSession({ adventure: 'world', online: true, name });
  const shell = new AdventureShell(session, player);
  await shell.play(() => session.world);
  shell.act('team');
  const cell = (id: string) => shell.view.adventure.cells?.find((one) => one.id === id);
  const shows = (id: string, text: string) =>
    shell.play(() => `${cell(id)?.title}${cell(id)?.detail}`.includes(text));
  /** Taps the cell as soon as it is available. */
  const tap = async (id: string) => {
    await shell.play(() => cell(id)?.tap && !cell(id)?.disabled);
    shell.tap(id);
  };
  return { session, shell, cell, shows, tap };
}

test('two players meet in a room, fight, and leave with a second tap, but not with a double one', async () => {
  const [leader, friend] = [await lookAtRealms('云鹤'), await lookAtRealms('青崖')];
  await leader.tap('dual_gate_cauldron');
  await leader.shows('title', '双门守炉 · 等待队友 · 1/4');
  expect(leader.cell('start')).toMatchObject({ disabled: true });
  await friend.tap('join_0');
  await friend.shows('start', '等待队长开启');
  friend.session.closePanel();
  await leader.tap('start');
  await leader.shows('op_0', '威胁');
  await friend.shell.play(() => friend.shell.view.adventure.message.startsWith('组队秘境已开启'));
  friend.shell.act('team');
  await leader.tap('op_0');
  await leader.shell.play(() => leader.cell('op_0')?.active && !leader.session.realm.submitting);
  expect(leader.session.realm.message).toBe('');

  // An action that is not possible here is refused, and the panel gives the reason.
  const { realm, visit } = leader.session;
  realm.act(visit!.coopPort, realm.state!.instance!, { type: 'interrupt_boss' });
  await leader.shell.play(() => realm.message !== '');
  expect(leader.shell.carried.at(-2)!.body).toMatchObject({ clientSeq: 2 });

  friend.shell.act('leave');
  await friend.shows('text', '离开超过半场便没有奖励');
  friend.shell.act('back');
  friend.shell.act('team');

  await leader.tap('leave');
  await leader.tap('leave');
  await leader.shows('status', '离队将退出本局挑战');
  await leader.shows('leave', '确认离队');
  await new Promise((resolve) => setTimeout(resolve, 600));
  await leader.tap('leave');
  await leader.shows('title', '组队秘境 · 2 至 4 人');
  await friend.shows('member_0', '托管');
});

test('with the panel closed, players read that they lead the party now, and that they have lost their place', async () => {
  const [leader, friend] = [await lookAtRealms('听雨'), await lookAtRealms('望舒')];
  await leader.tap('relay_array_break');
  await leader.shows('title', '1/4');
  await friend.shows('join_0', '听雨');
  await friend.tap('join_0');
  await friend.shows('start', '等待队长开启');
  friend.session.closePanel();
  const reads = (text: string) => friend.shell.play(() => friend.shell.view.adventure.message.includes(text));
  await leader.tap('leave');
  await leader.shows('title', '组队秘境 · 2 至 4 人');
  await reads('现在由你开启');

  // The page was hidden for a while, so it did not ask.
  server.server.clock.advance(61_000);
  await reads('失去秘境队伍中的位置');
});

test('whoever fell and closed the panel reads that the run is over, even if it was lost', async () => {
  const panel = new CoopRealmPanel();
  const readsAfter = async (instance: object) => {
    const read = async () => ({ playerId: 'me', instance: { instanceId: 'run', ...instance } });
    await panel.refresh({ read } as CoopRealmPort);
    return panel.follow({ read } as CoopRealmPort, false);
  };
  await readsAfter({ status: 'active' });
  expect(await readsAfter({ status: 'over', receipt: { victory: false } })).toBe('组队秘境已结束');
});

test('whoever closes the panel at once reads that his last order ended the run, but not that he has lost the party he left', async () => {
  const readsAfter = async (op: 'leave' | 'action', ...instances: unknown[]) => {
    const panel = new CoopRealmPanel();
    const read = async () => {
      const instance = instances.shift();
      return instance === 'cut off' ? undefined : { playerId: 'me', instance };
    };
    const port = { read, post: async () => ({ ok: true }) } as Partial<CoopRealmPort> as CoopRealmPort;
    await panel.refresh(port);
    panel.follow(port, true);
    await panel.send(port, op);
    await panel.refresh(port);
    return panel.follow(port, false);
  };
  const run = { instanceId: 'run', status: 'active' };
  const end = { ...run, status: 'over', receipt: { victory: false } };
  expect(await readsAfter('action', run, end, end)).toBe('组队秘境已结束');
  expect(await readsAfter('leave', run, 'cut off', undefined)).toBe('');
});

test('whoever has left a party and joined it again reads that he has lost his place', async () => {
  const panel = new CoopRealmPanel();
  const party = { instanceId: 'party', status: 'lobby' };
  const instances = [party, undefined, party, undefined];
  const read = async () => ({ playerId: 'me', instance: instances.shift() });
  const port = { read, post: async () => ({ ok: true }) } as Partial<CoopRealmPort> as CoopRealmPort;
  await panel.refresh(port);
  await panel.send(port, 'leave');
  await panel.send(port, 'join');
  await panel.refresh(port);
  expect(panel.follow(port, false)).toBe('你已失去秘境队伍中的位置');
});
