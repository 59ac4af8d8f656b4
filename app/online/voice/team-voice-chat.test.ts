/*
 * Tests how team voice follows the player's choices, the microphone and the lobby connection.
 * Before a test, a server is started, a player enters its lobby, and a `TeamVoiceChat` is built on
 * that connection. The microphone is a mock shared by the whole file, so a test that wants to talk
 * first sets what it answers. The last test drives a `VoiceConnection` alone, on a stubbed peer
 * connection.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TeamVoiceChat } from '#app/online/voice/team-voice-chat';
import { VoiceConnection } from '#app/online/voice/voice-connection';
import { enterLobby, type LobbyPlayer } from '#server/testing/lobby-player';
import { startTestServer, type TestServer } from '#server/testing/test-server';
import { toastStore } from '#ui/layers/toast-store';

/*
 * These tests cover only the connection. The tour's route "voice" tests in a browser whether sound arrives.
 */

let server: TestServer;
let player: LobbyPlayer;
let voice: TeamVoiceChat;
const getUserMedia = vi.fn();

beforeEach(async () => {
  server = await startTestServer();
  player = await enterLobby(server);
  voice = new TeamVoiceChat(player.lobby);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
});
afterEach(async () => {
  vi.unstubAllGlobals();
  // Disconnecting first keeps the client from taking the server's shutdown for a lost connection
  // and scheduling a reconnect.
  player.lobby.disconnect();
  await server.close();
});

/**
 * Returns the very track that the next capture will get, so a test can read `enabled`, count stops
 * and fire `onended`. Another call replaces the answer with a new track.
 */
function grantMicrophone() {
  const track = { enabled: true, stop: vi.fn(), onended: undefined as (() => void) | undefined };
  getUserMedia.mockResolvedValue({ getAudioTracks: () => [track] });
  return track;
}

test('without a microphone the player listens, and is told so', async () => {
  getUserMedia.mockRejectedValue(new Error('refused'));
  await voice.setMode('open', 'match');
  expect(voice.getSnapshot()).toMatchObject({
    mode: 'listen',
    micAvailable: false,
    statusNote: '未检测到可用麦克风，已切换为仅收听模式',
  });
});

test('a microphone that is granted after switching voice off is closed at once, and nothing is joined', async () => {
  const track = grantMicrophone();
  const join = vi.spyOn(player.lobby, 'voiceJoin');
  // Both calls start before the microphone is granted. Switching off raises `choice` from 1 to 2,
  // so the first call finds its 1 outdated, releases the track and never joins.
  await Promise.all([voice.setMode('open', 'match'), voice.setMode('off', 'match')]);
  expect([voice.getSnapshot().mode, track.stop.mock.calls.length, join.mock.calls]).toEqual(['off', 1, []]);
});

test('push to talk is live only while it is held, and listening closes the microphone', async () => {
  const track = grantMicrophone();
  await voice.setMode('ptt', 'match');
  // The track starts enabled, so the first false shows that entering the mode has silenced it.
  const isLive = [false, true, false].map((isHeld) => {
    voice.setPttActive(isHeld);
    return track.enabled;
  });
  await voice.setMode('listen', 'match');
  expect([isLive, track.stop.mock.calls.length]).toEqual([[false, true, false], 1]);
});

test('when the headset is switched off, the player talks through another microphone, or is told that there is none', async () => {
  const headset = grantMicrophone();
  await voice.setMode('open', 'match');
  // The new answer must be set before `onended` fires, because the replacement asks for a
  // microphone at once.
  const builtIn = grantMicrophone();
  headset.onended?.();
  await vi.waitFor(() => expect(builtIn.onended).toBeTypeOf('function'));
  expect([voice.getSnapshot().muted, headset.stop.mock.calls.length]).toEqual([false, 1]);
  getUserMedia.mockRejectedValue(new Error('none'));
  builtIn.onended?.();
  // The toast comes after the mode has changed, so the snapshot is settled by then.
  await vi.waitFor(() => expect(toastStore.getState()?.text).toContain('仅收听'));
  expect(voice.getSnapshot()).toMatchObject({ mode: 'listen', micAvailable: false });
});

test('voice that was switched on without a connection joins with the next welcome', async () => {
  player.lobby.disconnect();
  // Without a connection nothing is joined, but the scope is kept for the welcome listener to join
  // with.
  await voice.setMode('listen', 'match');
  expect(player.lobby.isReady).toBe(false);
  await player.lobby.connect();
  await vi.waitFor(() =>
    expect(voice.getSnapshot().peers).toMatchObject([{ roleId: player.roleId, muted: true }]),
  );
});

test('a microphone that is granted only in the draft speaks to the team there', async () => {
  grantMicrophone();
  const choice = voice.setMode('open', 'party');
  // The mode is still off here, so this only changes `nextScope`, which `setMode` reads after the
  // capture instead of its own argument.
  voice.moveTo('match');
  await choice;
  expect(voice.getSnapshot()).toMatchObject({ mode: 'open', scope: 'match' });
});

test('whoever talks in the party talks to the team once the match begins', async () => {
  const join = vi.spyOn(player.lobby, 'voiceJoin');
  voice.moveTo('party');
  await voice.setMode('listen', 'party');
  voice.moveTo('match');
  // The repeated move finds the scope unchanged and must not join again.
  voice.moveTo('match');
  expect([join.mock.calls.map(([scope]) => scope), voice.getSnapshot().mode]).toEqual([
    ['party', 'match'],
    'listen',
  ]);
});

test('a mate counts as out of reach only if there never was a connection, not if his page sleeps', () => {
  const link = {} as { connectionState: string; onconnectionstatechange: (() => void) | null };
  vi.stubGlobal('Audio', class {});
  // An arrow function could not be called with `new`. As this one returns an object, `new` yields
  // `link`, whose state the test controls.
  vi.stubGlobal('RTCPeerConnection', function open() {
    return link;
  });
  const onFailure = vi.fn();
  new VoiceConnection(() => {}, onFailure);
  // Collects the running count of failures: the first 'failed' raises it to 1, and after
  // 'connected' a second one adds nothing.
  const failures = ['connecting', 'failed', 'connected', 'disconnected', 'failed'].map((connectionState) => {
    link.connectionState = connectionState;
    link.onconnectionstatechange?.();
    return onFailure.mock.calls.length;
  });
  expect(failures).toEqual([0, 1, 1, 1, 1]);
});
