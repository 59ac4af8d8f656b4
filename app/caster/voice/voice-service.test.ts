/*
 * Checks how the voice service shares, pauses and cancels its requests. `serve` replaces fetch
 * with a counted stub and creates a new service for each test, so no cached line or pause carries
 * over.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { VoiceService } from '#app/caster/voice/voice-service';

const decoder = { decodeAudioData: async () => ({ duration: 1 }) as AudioBuffer };
const line = { text: '好球', caster: 'lingxi', emotion: 'calm' } as const;
const audio = (bytes: number) =>
  new Response(new Uint8Array(bytes), { headers: { 'Content-Type': 'audio/wav' } });

function serve(answer: () => Response) {
  const fetch = vi.fn(async () => answer());
  vi.stubGlobal('fetch', fetch);
  const service = new VoiceService();
  return { fetch, service, ask: async () => (await service.synthesizeCasterVoice(decoder, line)).reason };
}

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a line is fetched once, however often it is asked for', async () => {
  const { fetch, ask } = serve(() => audio(200));
  // Two simultaneous requests and a later one cover both a pending and a finished line.
  expect([...(await Promise.all([ask(), ask()])), await ask()]).toEqual(['ok', 'ok', 'ok']);
  expect(fetch).toHaveBeenCalledOnce();
});

test.each([
  ['is broken', () => new Response(null, { status: 503 }), 15],
  ['sends too little', () => audio(100), 30],
  ['sends a page', () => new Response('x'.repeat(500)), 30],
])('a service that %s is not used for a while', async (_, answer, seconds) => {
  // Only the date is faked, so real timers still run.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { fetch, ask } = serve(answer);
  // The waits add up. For 15 seconds, the line is requested at 0, 14 and 15 seconds, and only the
  // first and last may reach the server.
  for (const [waitSec, requests] of [
    [0, 1],
    [seconds - 1, 1],
    [1, 2],
  ] as const) {
    vi.setSystemTime(Date.now() + waitSec * 1000);
    expect(await ask()).toBe('tts_unavailable');
    expect(fetch).toHaveBeenCalledTimes(requests);
  }
});

test('a cancelled request is neither cached nor counted as a failure', async () => {
  const { fetch, service, ask } = serve(() => audio(200));
  const first = ask();
  // Cancels while the first request is pending. The next one must fetch again at once, which a
  // cached result or a pause would prevent.
  service.abortPending();
  expect([await first, await ask()]).toEqual(['aborted', 'ok']);
  expect(fetch).toHaveBeenCalledTimes(2);
});
