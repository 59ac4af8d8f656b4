/*
 * Checks how release manifests are validated and compared, using manifests assembled in memory.
 * Each case overrides a few properties of default entries, and the comparison gets its manifests
 * straight from the builder, not through validation.
 */
import { expect, test } from 'vitest';
import { diffResourceManifest } from '#shared/release/release-diff';
import {
  BASELINE_MANIFEST,
  type ReleaseFileEntry,
  validateReleaseManifest,
} from '#shared/release/release-manifest';

const file = (path: string, digit = 'a', more = {}): ReleaseFileEntry => ({
  path,
  bytes: 10,
  sha256: digit.repeat(64),
  ...more,
});
/**
 * The total assumes 10 bytes per entry, so three files give 30. An entry with 1.5 bytes leaves it
 * at 10, yet the entry itself must be reported, not the sum.
 */
const release = (files: ReleaseFileEntry[], more = {}) => ({
  ...BASELINE_MANIFEST,
  version: '1.9',
  totalBytes: 10 * files.length,
  files: Object.fromEntries(files.map((entry) => [entry.path, entry])),
  ...more,
});

test.each([
  ...['/a', 'a//b', 'a/', '../a', 'a/./b', 'a%2e', 'c:a', 'a\\b', 'a\n'].map((path) => file(path)),
  file('a', 'a', { bytes: 1.5 }),
  file('a', 'g'),
])('the entry %j is refused', (entry) => {
  expect(() => validateReleaseManifest(release([entry]))).toThrow(`Invalid manifest entry: ${entry.path}`);
});

test('the numbers of a manifest must match', () => {
  expect(() => validateReleaseManifest(null)).toThrow('Invalid asset-manifest.json');
  expect(() => validateReleaseManifest(release([file('图/a')], { totalBytes: 11 }))).toThrow(
    'Invalid manifest byte count',
  );
});

test('a diff lists what changed, whatever the case of its digests', () => {
  const local = release([file('same.js'), file('changed.js'), file('gone.png')]);
  const diff = diffResourceManifest(
    local,
    release([file('same.js', 'A'), file('changed.js', 'b'), file('constructor')]),
  );
  // The 20 bytes are the added and the modified file. `constructor` is also an inherited property
  // of plain objects, so a lookup that accepts those would miss the addition.
  expect(diff).toMatchObject({
    added: [{ path: 'constructor' }],
    modified: [{ path: 'changed.js' }],
    removed: ['gone.png'],
    downloadBytes: 20,
    scriptChangedCount: 1,
  });
});

test.each([
  ['0.0.0', '2', false],
  ['1.2', '1.2.0', false],
  ['1.2.3-beta', '1.2.3', false],
  ['1.9', '1.10', true],
])('%s against a least version of %s must upgrade: %s', (installed, minSupportedVersion, must) => {
  // Parts compare as numbers: as text, 1.10 would sort before 1.9.
  expect(
    diffResourceManifest(undefined, release([], { minSupportedVersion }), installed).forceUpgradeRequired,
  ).toBe(must);
});
