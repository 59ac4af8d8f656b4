import { afterAll, beforeAll, expect, test } from 'vitest';
import { keepUnsent } from '#adventure/save/unsent-save';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { apiClient } from '#app/account/api-client';
import { deviceRecords } from '#app/settings/stored-record';
import { showScreen } from '#app/shell/shell-model';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { sendUnsentWorld } from './unsent-world';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

test('what a visit to the open world could not send is sent from the lobby, unless the world may still be open', async () => {
  const { accountId } = await server.pagePlayer();
  const isSent = async (agoSec: number, screen: 'open_world' | 'title') => {
    showScreen(screen);
    const save = new WorldPlayerState({ now: () => Date.now() - 1000 * agoSec }).serialize();
    keepUnsent(deviceRecords, accountId, { revision: 0, save });
    await sendUnsentWorld();
    return (await apiClient.worldCharacter()).character !== null;
  };
  expect([await isSent(20, 'title'), await isSent(100, 'open_world')]).toEqual([false, false]);
  expect(await isSent(100, 'title')).toBe(true);
});
