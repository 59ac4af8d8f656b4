/*
 * Checks against a running test server which role names, chat texts and sect names are accepted,
 * and that a late duplicate of a request does not undo a newer choice. The tests share one server,
 * which is closed after the last, so the roles and sects created by one test still exist in the
 * next.
 */
import { afterAll, expect, it } from 'vitest';
import { fillInLooks } from '#server/roles/roles';
import { startTestServer } from '#server/testing/test-server';

const local = await startTestServer();
afterAll(() => local.close());

it("allows no invisible names, and none that look like another player's", async () => {
  const { client, role } = await local.player('Paola 力士l');
  // Like a role that was created before the server stored appearances.
  local.server.db.run('UPDATE roles SET look = NULL');
  // With the looks cleared, the Cyrillic and katakana twins below can be recognised only after
  // this call has computed them again.
  fillInLooks(local.server);
  const verdicts = await Promise.all(
    [
      ...[
        '\u3164\u3164',
        'Paola\u115f',
        '\uffa0力士',
        'paola 力士L',
        'Раola 力士l',
        'Paola カ士I',
        'Paola  力士1',
      ],
      ...['Paolo 力士l', 'Ольга', 'José', '月影_2·a'],
    ].map(async (name) => (await client.checkName('role', name)).valid),
  );
  expect(verdicts).toEqual([...Array(7).fill(false), ...Array(4).fill(true)]);
  const taken = { errorName: 'ROLE_NAME_TAKEN' };
  await expect(local.player('Раola 力士l')).rejects.toMatchObject(taken);
  const rival = await local.player();
  const renamed = rival.client.renameRole({ regionId: role.regionId, name: 'Раola 力士l' });
  await expect(renamed).rejects.toMatchObject(taken);
  // Giving up the old name frees its look as well, so the twin that was refused twice can now be
  // created.
  await client.renameRole({ regionId: role.regionId, name: 'Paolo' });
  await local.player('Раola 力士l');
});

it('removes characters from chat that are invisible, turned upside down or taller than a line', async () => {
  const { client, role } = await local.player();
  const say = async (text: string) =>
    (await client.sendSocialChat(role.regionId, { channel: 'world', text })).line!.text;
  for (const nothing of ['\u3164 \u200b', '\u2800', '\u202e'])
    await expect(say(nothing)).rejects.toMatchObject({ errorName: 'VALIDATION_FAILED' });
  // The direction override disappears, and three of the 50 stacked accents remain.
  expect(await say(`\u202egnp.exe a${'\u0301'.repeat(50)}`)).toBe('gnp.exe a\u0301\u0301\u0301');
  // Joiners inside emoji and combining vowel signs must survive the same filter.
  const plain = '一起来！👨‍👩‍👧 ❤️ สวัสดี नमस्ते שלום';
  expect(await say(plain)).toBe(plain);

  const sect = { mottoZh: '', regionTag: '', crestId: 1, autoApprove: true, minLevel: 1 };
  const found = (nameZh: string) => client.createSocialSect(role.regionId, { ...sect, nameZh });
  await expect(found('青\u3164云')).rejects.toMatchObject({ errorName: 'VALIDATION_FAILED' });
  await found('青云一派');
  const rival = await local.player();
  await expect(
    rival.client.createSocialSect(role.regionId, { ...sect, nameZh: '青云ー派' }),
  ).rejects.toMatchObject({ errorName: 'SECT_EXISTS' });
});

it('keeps the last choice, although an earlier one arrives after it was sent again', async () => {
  const { client } = await local.player();
  const { fetch: real } = client.device;
  let arrive: () => Promise<unknown> = () => Promise.reject();
  // Fails the first request and restores the real function at once, so that the client's next
  // attempt gets through.
  client.device.fetch = (url, init) => {
    client.device.fetch = real;
    // Without the old signal, an abort of the failed attempt cannot stop the late delivery.
    arrive = () => real(url, { ...init, signal: undefined });
    return Promise.reject(new TypeError('Failed to fetch'));
  };
  const choose = (playTime: string) =>
    client.updateLoadout({ callingCard: { playTime, tags: [], lanes: [] } });
  await choose('morning');
  await choose('evening');
  await arrive();
  expect((await client.getLoadout()).loadout.callingCard?.playTime).toBe('evening');
});
