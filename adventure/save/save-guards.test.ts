/*
 * Exercises the writer and the gate without a server: the operations are plain async functions
 * that answer with a revision or reject. Gates made without a device share one record in the
 * module, so a new gate sees the keys that an earlier one has left, just as the next visit would.
 */
import { expect, test, vi } from 'vitest';
import { IdempotentRequestGate } from '#adventure/save/request-gate';
import { SaveRevisionWriter } from '#adventure/save/save-revision-writer';

const stored = async (expected: number) => ({ revision: expected + 1 });
const lost = () => Promise.reject(new Error('timeout'));

test('saves are sent one after the other, and a failed one does not stop the next', async () => {
  for (const revision of [-1, 1.5, 2 ** 53])
    expect(() => new SaveRevisionWriter(revision)).toThrow('无效的九州存档版本');
  const writer = new SaveRevisionWriter(0);
  const save = vi.fn(stored);
  const stale = async () => ({ revision: 1 });
  // All four are queued at once. The first moves the revision from 0 to 1, the stale reply of 1 is
  // refused because it must exceed 1, and the lost one changes nothing, so the last is called with
  // 1.
  const outcomes = await Promise.allSettled(
    [save, stale, lost, save].map((operation) => writer.write(operation)),
  );
  expect(outcomes.map((outcome) => outcome.status === 'rejected' && outcome.reason.message)).toEqual([
    false,
    '未收到有效的存档版本',
    'timeout',
    false,
  ]);
  expect(save.mock.calls).toEqual([[0], [1]]);
});

test.each([{ errorName: 'VERSION_CONFLICT' }, new Error('VERSION_CONFLICT')])(
  'a conflict ends all writing',
  async (conflict) => {
    const writer = new SaveRevisionWriter(3);
    const save = vi.fn(stored);
    await expect(writer.write(() => Promise.reject(conflict))).rejects.toBe(conflict);
    await expect(writer.write(save)).rejects.toBe(conflict);
    expect([writer.blocked, save.mock.calls]).toEqual([true, []]);
  },
);

test.each([
  ['arrived', 4, 4],
  ['did not arrive', undefined, 3],
])('after a lost response, the next save knows that the last one %s', async (_, found, expected) => {
  const writer = new SaveRevisionWriter(3);
  const save = vi.fn(stored);
  // `settle` is not asked here but at the start of the next write, where 4 replaces the expected
  // revision and undefined leaves it at 3.
  await expect(writer.write(lost, { settle: async () => found })).rejects.toThrow();
  await writer.write(save);
  expect(save.mock.calls).toEqual([[expected]]);
});

test('one request is sent at a time, and a request keeps its key until it succeeds, also for the next visit', async () => {
  const firstVisit = new IdempotentRequestGate();
  const echo = async (key: string) => key;
  const failed = firstVisit.request({ stage: 1 }, (key) => Promise.reject(key)).catch(echo);
  await expect(firstVisit.request({ stage: 2 }, echo)).rejects.toThrow('上一笔挑战操作正在确认中');
  const key = await failed;
  const gate = new IdempotentRequestGate();
  expect(await gate.request({ stage: 2 }, echo)).not.toBe(key);
  // JSON omits undefined fields, so this body has the text of the failed request and finds its
  // key. Success deletes the key.
  expect(await gate.request({ stage: 1, choice: undefined }, echo)).toBe(key);
  expect(await gate.request({ stage: 1 }, echo)).not.toBe(key);
});
