import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchBattle } from '#app/battle/launch/launch-battle';
import { quickStartMode } from '#app/battle/launch/local-ready-check';
import { ensureLobbyClient } from '#app/lobby/ensure-lobby-client';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showScreen } from '#app/shell/shell-model';
import { enterLobby, type LobbyPlayer } from '#server/testing/lobby-player';
import { startTestServer, type TestServer } from '#server/testing/test-server';

let server: TestServer;
let friend: LobbyPlayer;

beforeAll(async () => {
  server = await startTestServer();
  friend = await enterLobby(server);
  await server.pagePlayer();
  showScreen('title');
  ensureLobbyClient();
});
afterAll(async () => {
  for (const lobby of [friend.lobby, lobbyClient]) lobby.disconnect();
  await server.close();
});

test('whoever begins something that the match of the room would end is no longer ready for it', async () => {
  await friend.lobby.createCustomRoom('1v1', 'match');
  await lobbyClient.joinCustomRoom((await friend.hears('onCustomRoom'))[0]!.roomCode);
  const isReadyAfter = async (begin: () => void) => {
    await lobbyClient.updateCustomMember({ ready: true });
    begin();
    // Requests are answered in order.
    await lobbyClient.updateCustomMember({});
    const { customRoom, roleId } = useLobby.getState();
    showScreen('title');
    return customRoom!.members.find(({ playerId }) => playerId === roleId)!.ready;
  };
  const begin = {
    trial: () => showScreen('stage_mode'),
    botMatch: () => launchBattle({ kind: 'local', modeId: 'classic_5v5' }),
    training: () => {
      quickStartMode('training');
      launchBattle({ kind: 'local', modeId: 'training' });
    },
    exhibition: () => launchBattle({ kind: 'local', modeId: 'classic_5v5', spectate: true }),
  };
  const stillReady: string[] = [];
  for (const [name, start] of Object.entries(begin)) if (await isReadyAfter(start)) stillReady.push(name);
  expect(stillReady).toEqual(['training', 'exhibition']);
});
