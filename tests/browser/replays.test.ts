/*
 * Tests the replay vault and the check for black films inside a real page, since both need browser
 * features such as IndexedDB and MediaRecorder. `inPage` wraps the steps of a test in an async
 * function with helpers for saving and listing. The vault tests share one page and one database,
 * so they depend on their order: the first creates the old database, and the third counts on the
 * replays the second has left.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type GamePage, openGame } from '../../tools/scene/game-page.ts';

let kit: GamePage;

beforeAll(async () => {
  kit = await openGame({ path: 'tools/kit/', fromSource: true, width: 320, height: 240 });
});
afterAll(() => kit.close());

/**
 * The steps are source text that runs in the page, so they can't use variables of the test. What
 * they `return` must survive the transfer back. A replay saved at 5 gets the id `r5` and nine
 * bytes.
 */
const inPage = (steps: string) =>
  kit.page.evaluate(`(async () => {
    const vault = await import('/app/replays/vault/replay-vault.ts');
    const save = (at) => vault.saveReplayToVault({ id: 'r' + at, createdAt: at, pinned: false, replayBytes: new Uint8Array(9) });
    const ids = async (window) => (await vault.listVaultReplays(window)).map(({ id }) => id).join();
    ${steps}
  })()`);

test('a database in the earlier format is adopted, and deleted replays do not return', async () => {
  const answers = await inPage(`
    const request = indexedDB.open('vantor_rift_replay_vault', 1);
    request.onupgradeneeded = () => {
      const store = request.result.createObjectStore('replays', { keyPath: 'id' });
      store.put({ id: 'old', createdAt: 0, replayBytes: new ArrayBuffer(7) });
      store.put({ id: 'hollow', createdAt: 0 });
    };
    await new Promise((resolve) => (request.onsuccess = resolve));
    request.result.close();
    const before = [await ids(), (await vault.loadVaultReplay('old')).replayBytes.length];
    await vault.deleteVaultReplay('old');
    return [...before, await vault.loadVaultReplay('old')];`);
  // The record without bytes, "hollow", is not listed, while "old" keeps its seven bytes. Once
  // deleted, it is not adopted again from the earlier format.
  expect(answers).toEqual(['old', 7, undefined]);
});

test('the newest twenty are kept, behind the pinned ones', async () => {
  const answers = await inPage(`
    await save(1);
    const pins = [await vault.toggleVaultReplayPin('r1'), await vault.toggleVaultReplayPin('none')];
    for (let at = 2; at <= 23; at++) await save(at);
    return [pins, await ids({ offset: -1, limit: 3 }), await ids({ offset: 19 })];`);
  // Of r2 to r23, the newest twenty are r4 to r23; with the pinned r1 in front the list has 21
  // entries. Index 19 is thus r5 and index 20 is r4. A negative offset counts as the start, and
  // pinning an unknown id yields false.
  expect(answers).toEqual([[true, false], 'r1,r23,r22', 'r5,r4']);
});

test('old replays are deleted from a full storage only if that helps; otherwise the new one stays in memory', async () => {
  const answers = await inPage(`
    const { put } = IDBObjectStore.prototype;
    let refusals = 2;
    IDBObjectStore.prototype.put = function (record) {
      if (record.replayBytes && refusals-- > 0) throw new DOMException('', 'QuotaExceededError');
      return put.call(this, record);
    };
    await save(24);
    const afterRoomWasMade = await ids({ offset: 18 });
    refusals = Infinity;
    await save(25);
    const held = [vault.isKeptOnlyInMemory('r25'), (await vault.loadVaultReplay('r25')).sizeBytes, await ids({ offset: 19 })];
    refusals = 0;
    await save(25);
    return [afterRoomWasMade, held, vault.isKeptOnlyInMemory('r25')];`);
  // After two refusals, r24 is stored and the list ends with r7 at index 18, so r4, r5 and r6 are
  // gone. With endless refusals, r25 is held in memory and r7 moves to index 19: nothing was
  // sacrificed in vain. Saving r25 again once there is room stores it properly.
  expect(answers).toEqual(['r7', [true, 9, 'r7'], false]);
});

test('a film is black if no picture was recorded after its beginning', async () => {
  // Each attempt records both colours anew. The very dark blue counts as black, the teal does not.
  const judge = () =>
    inPage(`
    const { isBlackAt } = await import('/app/replays/export/film-check.ts');
    const { createFilmSurface } = await import('/app/replays/view-frame.ts');
    const isBlackIn = async (colour) => {
      const surface = createFilmSurface(640, 360);
      surface.fillStyle = colour;
      surface.fillRect(0, 0, 640, 360);
      const recorder = new MediaRecorder(surface.canvas.captureStream(30));
      const film = new Promise((resolve) => (recorder.ondataavailable = ({ data }) => resolve(data)));
      recorder.start();
      await new Promise((resolve) => setTimeout(resolve, 1000));
      recorder.stop();
      return isBlackAt(await film, 0.5);
    };
    return [await isBlackIn('#040810'), await isBlackIn('#1e7270')];`);
  // On a busy machine, nothing at all may be recorded within the second.
  await expect.poll(judge).toEqual([true, false]);
});
