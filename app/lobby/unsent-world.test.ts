/*
 * Checks, against a test server, when open-world progress left on the device is sent. Two cases
 * that must wait come first, because a character stored by an earlier step would make their check
 * fail.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { keepUnsent } from '#adventure/save/unsent-save';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { apiClient } from '#app/account/api-client';
import { LOBBY_ROUTING } from '#app/lobby/lobby-routing';
import { deviceRecords } from '#app/settings/stored-record';
import { showScreen } from '#app/shell/shell-model';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { sendUnsentWorld } from './unsent-world';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

test('what a visit to the open world could not send is sent once the lobby answers, unless the world may still be open', async () => {
  const { accountId } = await server.pagePlayer();
  const leaveUnsent = (agoSec: number, screen: 'open_world' | 'title') => {
    showScreen(screen);
    // Serializing with a clock set back makes the save look as old as the case needs, without
    // waiting.
    const save = new WorldPlayerState({ now: () => Date.now() - 1000 * agoSec }).serialize();
    keepUnsent(deviceRecords, accountId, { revision: 0, save });
  };
  const isSent = async () => (await apiClient.worldCharacter()).character !== null;
  // The first save is too recent, at 20 of the required 60 seconds; the second is old enough, but
  // the world's screen is showing.
  for (const [agoSec, screen] of [
    [20, 'title'],
    [100, 'open_world'],
  ] as const) {
    leaveUnsent(agoSec, screen);
    await sendUnsentWorld();
    expect(await isSent()).toBe(false);
  }
  leaveUnsent(100, 'title');
  LOBBY_ROUTING.onWelcome({ roleId: '1', accountId, name: '', serverTime: Date.now() });
  // Polls, as the welcome isn't awaited.
  await expect.poll(isSent).toBe(true);
});
