/*
 * Checks on real files, in a temporary folder, what remains served when one release takes the
 * place of another. A helper builds a tiny release, publishes it and moves it into the served
 * folder. The test calls it several times, and the order matters, because each call finds the
 * folder as the call before left it.
 */
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { publishRelease } from './publish-release.ts';
import { replaceRelease } from './replace-release.ts';

const root = mkdtempSync(join(tmpdir(), 'releases-'));
const served = join(root, 'served');
afterAll(() => rmSync(root, { recursive: true }));

/** Builds a release with one script and one picture, and returns the files that it lists. */
async function release(name: string): Promise<string[]> {
  const build = join(root, 'build');
  // `replaceRelease` removes the build folder, so each release has to create it again.
  mkdirSync(join(build, 'assets'), { recursive: true });
  writeFileSync(join(build, 'index.html'), `<script src="/assets/moba-main-${name}.js">`);
  // The name is in the script's path and text, so another name gives another `scriptVersion`.
  writeFileSync(join(build, `assets/moba-main-${name}.js`), `play(${JSON.stringify(name.repeat(50))})`);
  writeFileSync(join(build, `assets/${name}.webp`), name);
  const { files } = await publishRelease(build, '1.0.0');
  replaceRelease(served, build);
  return Object.keys(files);
}

test('the scripts of the release before, and only those, stay for pages that are still open', async () => {
  const isServed = (path: string) => existsSync(join(served, 'assets', path));
  await release('11111111');
  // The same release is built again by tests.
  for (const _ of ['start', 'test']) {
    const listed = await release('22222222');
    expect(listed).toEqual(['assets/22222222.webp', 'assets/moba-main-22222222.js', 'index.html']);
    expect(isServed('moba-main-22222222.js')).toBe(true);
    // In the second round the manifest being replaced no longer lists this script. It stays
    // because both script versions are equal.
    expect(isServed('moba-main-11111111.js')).toBe(true);
    expect(isServed('moba-main-11111111.js.gz')).toBe(true);
    expect(isServed('11111111.webp')).toBe(false);
  }
  await release('33333333');
  expect(isServed('moba-main-22222222.js')).toBe(true);
  expect(isServed('moba-main-11111111.js')).toBe(false);
});
