/*
 * Plays the built game in a real browser against a local server, to test how releases are stored,
 * updated, rolled back and run offline. `openSite` gives the test that calls it a private copy of
 * the build, with its own server and browser, and removes them when the test ends. A test changes
 * files in that copy, publishes them as a release and visits the page again. It then compares the
 * release named on the `html` element with the paths requested since the visit began. A changed
 * file counts as part of a release if the change precedes `publish`; a change made afterwards
 * contradicts what was published.
 */
import { randomBytes } from 'node:crypto';
import {
  appendFileSync,
  cpSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { startLocalServer } from '#server/local-server';
import { isBundledFile, MANIFEST_PATH } from '#shared/release/release-manifest';
import { publishRelease } from '../../tools/release/publish-release.ts';
import { launchBrowser, PATIENCE_MS } from '../../tools/scene/launch-browser.ts';

const MODEL = 'assets/web/hero_kazim.glb';

/** A copy of the built game, for which the test publishes releases, and a player who visits it. */
async function openSite() {
  // The copied page lies inside the server's data folder, so a single removal at the end clears
  // both.
  const dataDir = mkdtempSync(join(tmpdir(), 'release-'));
  const pageDir = join(dataDir, 'page');
  cpSync('dist', pageDir, { recursive: true, preserveTimestamps: true });
  removeOutdatedScripts(pageDir);
  const server = await startLocalServer({ port: 0, dataDir, pageDir });
  const browser = await launchBrowser();
  const context = await browser.newContext({ viewport: { width: 640, height: 360 } });
  const page = await context.newPage();
  page.setDefaultTimeout(PATIENCE_MS);
  const inspector = await context.newCDPSession(page);
  let stopped: Promise<void> | undefined;
  // The promise is kept, so a test that stops the server itself and the cleanup after it share one
  // call of `close`.
  const stopServer = () => (stopped ??= server.close());
  // The folder goes last, after the browser and the server that use it have been closed.
  onTestFinished(async () => {
    await browser.close();
    await stopServer();
    rmSync(dataDir, { recursive: true });
  });

  let downloads: string[] = [];
  context.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url());
    // Requests without this parameter are not counted. The path is noted without its query, so
    // that tests can compare plain names.
    if (searchParams.has('__qs_sha')) downloads.push(pathname);
  });
  const entryPage = join(pageDir, 'index.html');
  return {
    page,
    url: server.url,
    stopServer,
    /** Returns the downloaded files and the name of the running release. */
    async visit(path = '/') {
      // A new array is assigned instead of emptying the old one, so the result of an earlier visit
      // stays as it was. Requests that start after `visit` has returned still enter the array it
      // returned, until the next visit.
      downloads = [];
      await page.goto(server.url + path);
      await page.getByRole('button', { name: '离线进入' }).waitFor();
      // The service worker is installed after the release has been stored.
      await page.evaluate('navigator.serviceWorker.ready');
      await page.waitForLoadState('networkidle');
      return { downloads, release: await page.locator('html').getAttribute('data-release') };
    },
    async publish(release: string) {
      const html = readFileSync(entryPage, 'utf8');
      // The optional group also matches a name set by an earlier call, so `data-release="second"`
      // is replaced by `data-release="third"` and not added beside it. The entry page therefore
      // differs from release to release, even if nothing else was changed.
      writeFileSync(
        entryPage,
        html.replace(/<html( data-release="\w+")?/, `<html data-release="${release}"`),
      );
      await publishRelease(pageDir, '0.1.0');
    },
    /**
     * Limits the site's storage to this many bytes more than it uses; without a number, to the browser's own
     * limit.
     */
    async leaveRoom(bytes?: number) {
      // With 3 MB in use and `bytes` at 1,000,000, the quota becomes about 4 MB. An undefined
      // `quotaSize` lifts the override.
      const used = await page.evaluate<number>('navigator.storage.estimate().then(({ usage }) => usage)');
      const quotaSize = bytes === undefined ? undefined : used + bytes;
      await inspector.send('Storage.overrideQuotaForOrigin', { origin: server.url, quotaSize });
    },
    changeModel(content = 'changed') {
      writeFileSync(join(pageDir, MODEL), content);
      // The compressed copies still hold the former content and would contradict the new file.
      // `force` tolerates a model that has none.
      for (const ending of ['.br', '.gz']) rmSync(join(pageDir, MODEL + ending), { force: true });
    },
    loadModel: () => page.evaluate(`fetch('/${MODEL}').then((response) => response.text())`),
    // Random bytes hardly compress, so a script takes up about as much room as its size says.
    addScript: (name: string, bytes: number) =>
      writeFileSync(join(pageDir, 'assets', name), randomBytes(bytes)),
    // Meant to be called after `publish`: the entry page then no longer has the content that was
    // published. If a browser ran it all the same, the release would call itself "spoiled" and the
    // test would notice.
    spoil() {
      for (const ending of ['.br', '.gz']) rmSync(entryPage + ending);
      appendFileSync(entryPage, '<script>document.documentElement.dataset.release = "spoiled"</script>');
    },
    // The answer comes back through the transferred port. The promise resolves to the error, thus
    // to undefined on success. A service worker must already control the page.
    ask: (action: string) =>
      page.evaluate(`new Promise((resolve) => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = ({ data }) => resolve(data.error);
        navigator.serviceWorker.controller.postMessage({ action: '${action}', phases: [] }, [port2]);
      })`),
  };
}

/** Those of an earlier build, which lie beside the release. */
function removeOutdatedScripts(pageDir: string): void {
  const { files } = JSON.parse(readFileSync(join(pageDir, MANIFEST_PATH), 'utf8'));
  for (const name of readdirSync(join(pageDir, 'assets'))) {
    const path = `assets/${name}`;
    // Files that `isBundledFile` does not recognise stay, even if the manifest does not list them.
    if (isBundledFile(path) && !files[path]) rmSync(join(pageDir, path));
  }
}

test('an update loads only changed files, a damaged one is refused, and a rollback is permanent', async () => {
  const site = await openSite();
  await site.visit();
  await site.visit();
  // By the third visit everything is stored, so nothing is requested with a checksum parameter.
  expect((await site.visit()).downloads).toEqual([]);

  await site.publish('second');
  // Publishing without another change alters the entry page alone, hence a single download.
  expect(await site.visit()).toEqual({ downloads: ['/index.html'], release: 'second' });
  site.changeModel();
  await site.publish('third');
  site.spoil();
  // The third release was spoiled after its publication, so the player stays on the second.
  expect((await site.visit()).release).toBe('second');
  // The older release shows the server's models.
  expect(await site.loadModel()).toBe('changed');

  await site.publish('fourth');
  // The script appended by `spoil` is still in the entry page and was published with it this time.
  // It overwrites the name "fourth", which is why the test merely rules out "second".
  expect((await site.visit('/play')).release).not.toBe('second');
  expect(await site.page.locator('meta[name=qs-packs]').count()).toBe(1);
  expect(await site.ask('rollback')).toBeUndefined();
  // The server still offers the fourth release, yet neither address returns to it after the
  // rollback.
  expect((await site.visit()).release).toBe('second');
  expect((await site.visit('/play')).release).toBe('second');
});

test('a game that was downloaded completely starts without a server, and stays complete after updates', async () => {
  const site = await openSite();
  const { page } = site;
  // The first visit's own download fails.
  await page.route(`**/${MANIFEST_PATH}`, (route) => route.abort(), { times: 1 });
  // The wait is set up together with the navigation, as the request might otherwise be over before
  // anyone looks for it. The route aborts one request, so the later download by hand gets its
  // manifest.
  await Promise.all([page.waitForRequest(`**/${MANIFEST_PATH}`), page.goto(site.url)]);
  await page.getByRole('button', { name: '离线进入' }).click();
  await page.getByRole('button', { name: '更多' }).click();
  await page.getByRole('button', { name: '设置' }).click();
  await page.getByRole('button', { name: '检查版本与数据对比' }).click();
  await page.getByRole('button', { name: '差量同步' }).click();
  await page.getByText('同步完成').waitFor();
  await page.evaluate('navigator.serviceWorker.ready');
  // An update is completed in the background, at times only after the page has come to rest.
  const visitUntilCompleted = async () => {
    // Listening starts before the visit, because the model may arrive while the visit is still
    // going on.
    const lastDownload = page.waitForEvent('requestfinished', (request) =>
      request.url().includes(`${MODEL}?`),
    );
    const { downloads } = await site.visit();
    await lastDownload;
    return downloads;
  };

  // The second release is published with "first change" as its model, but the server holds
  // "changed" by the time the player comes.
  site.changeModel('first change');
  await site.publish('second');
  // The server already has the next model, so this release can't be completed any more.
  site.changeModel();
  await visitUntilCompleted();
  await site.publish('third');
  // The model is still outstanding from the second release, so it is fetched now along with the
  // new entry page. Nothing else is loaded again.
  expect(await visitUntilCompleted()).toEqual(['/index.html', `/${MODEL}`]);
  await site.stopServer();
  // With the server gone, the answer can come from the browser's storage alone.
  await expect.poll(site.loadModel).toBe('changed');
});

test('an update that does not fit into the storage leaves the old release intact, and later continues where it stopped', async () => {
  const site = await openSite();
  const { release } = await site.visit();
  site.addScript('moba-fits.js', 1000);
  site.addScript('moba-too-large.js', 4_000_000);
  await site.publish('second');
  // There is room for the script of 1,000 bytes but not for the one of 4,000,000.
  await site.leaveRoom(1_000_000);
  // The message goes after a while, so the page itself looks for it.
  const reason = site.page.waitForFunction("document.body?.textContent.includes('存储空间不足')");
  expect((await site.visit()).release).toBe(release);
  await reason;
  // With the quota lifted, the next visit fetches the large script but not the small one, which
  // was kept from the failed attempt.
  await site.leaveRoom();
  const second = await site.visit();
  expect(second.release).toBe('second');
  // The entry page is loaded at the same time as the large script, so it may or may not have been stored.
  expect(second.downloads.filter((path) => path.endsWith('.js'))).toEqual(['/assets/moba-too-large.js']);
});

test('a match against bots starts from the stored release, updates it, and needs no server', async () => {
  const site = await openSite();
  const openMatch = () => site.page.goto(`${site.url}/?autostart=1v1&quality=low`);
  await site.visit();
  await site.publish('second');
  await openMatch();
  const readRecord = "caches.match('/__qs_release/record').then((record) => record.json())";
  // The update goes on while the match runs. The server may stop only after the stored record
  // mentions a previous release, or the update could be cut off.
  await expect.poll(() => site.page.evaluate(readRecord)).toHaveProperty('previous');
  await site.stopServer();
  await openMatch();
  expect(await site.page.locator('html').getAttribute('data-release')).toBe('second');
  await site.page.waitForFunction('window.battle?.session.getMatchTimeSec() > 0');
});
