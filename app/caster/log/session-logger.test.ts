/*
 * Follows a whole session against a stubbed service and checks which kinds of entries reach it,
 * once with a service that accepts them and once with one that refuses.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { CasterSessionLogger } from '#app/caster/log/session-logger';

const drop = {
  pipeline: 'realtime',
  source: 'fallback',
  casterId: 'lingxi',
  text: '晚了',
  reason: 'stale_age',
  matchSec: 61,
} as const;

afterEach(() => vi.unstubAllGlobals());

test.each([
  [200, ['session_start', 'line_dropped', 'line_dropped', 'line_dropped', 'session_end']],
  [503, ['session_start', 'line_dropped', 'line_dropped']],
])('a service that answers %i is sent %j', async (status, kinds) => {
  const sent: { kind: string }[] = [];
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    sent.push(...JSON.parse(body).entries);
    return new Response(null, { status });
  });
  const logger = new CasterSessionLogger();
  // Logged before the session has started, so it is ignored and missing from both expected lists.
  logger.logLineDropped(drop);
  logger.ensureAutoStarted('天庭', '妖盟');
  // With 503, the opening batch and the first two drops are three failures in a row, so the third
  // drop and the end of the session are discarded unsent.
  for (let batch = 0; batch < 3; batch++) {
    logger.logLineDropped(drop);
    await logger.flush();
  }
  // Not awaited: the stub records the entries synchronously, before `end` returns.
  logger.end();
  expect(sent.map(({ kind }) => kind)).toEqual(kinds);
});
