import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';
import {
  isScriptEntry,
  MANIFEST_PATH,
  type ReleaseFileEntry,
  type ReleaseManifest,
} from '../../moba-shared/release/release-manifest.ts';

const COMPRESSIBLE = /\.(js|css|html|json|glb|svg|webmanifest)$/;
/** Browsers accept Brotli only from the local machine or over HTTPS. */
const TWINS = { '.br': promisify(brotliCompress), '.gz': promisify(gzip) };
/**
 * Not in the manifest: compressed copies, fonts for browsers that cannot run the game, files that the browser
 * keeps itself, and files of the native shells.
 */
const UNLISTED = /\.(br|gz|woff)$|^(sw\.js|asset-manifest\.json)$|^native\//;

/**
 * Writes the manifest of a built game into its folder, and compressed copies of all files that become
 * smaller.
 */
export async function publishRelease(folder: string, appVersion: string): Promise<ReleaseManifest> {
  const compressed: Promise<void>[] = [];
  const entries: ReleaseFileEntry[] = [];
  const downloads: Record<string, number> = {};
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
    const path = name.replaceAll(sep, '/');
    const file = join(folder, name);
    if (UNLISTED.test(path) || !statSync(file).isFile()) continue;
    const content = readFileSync(file);
    if (path.startsWith('downloads/')) downloads[path] = content.length;
    else entries.push({ path, bytes: content.length, sha256: sha256Of(content) });
    if (COMPRESSIBLE.test(path)) compressed.push(writeTwins(file, content));
  }
  const manifest: ReleaseManifest = {
    version: `${appVersion}-${versionOf(entries)}`,
    minSupportedVersion: appVersion,
    appVersion,
    scriptVersion: versionOf(entries.filter(isScriptEntry)),
    resourceVersion: versionOf(entries.filter((entry) => !isScriptEntry(entry))),
    builtAt: new Date().toISOString(),
    totalBytes: entries.reduce((sum, { bytes }) => sum + bytes, 0),
    files: Object.fromEntries(entries.map((entry) => [entry.path, entry])),
    downloads,
  };
  await Promise.all(compressed);
  const text = Buffer.from(JSON.stringify(manifest));
  const file = join(folder, MANIFEST_PATH);
  writeFileSync(file, text);
  await writeTwins(file, text);
  return manifest;
}

async function writeTwins(file: string, content: Buffer): Promise<void> {
  const changedAt = statSync(file).mtimeMs;
  for (const [ending, compress] of Object.entries(TWINS)) {
    const twin = statSync(file + ending, { throwIfNoEntry: false });
    if (!twin || twin.mtimeMs < changedAt) writeFileSync(file + ending, await compress(content));
  }
}

const sha256Of = (content: Buffer | string) => createHash('sha256').update(content).digest('hex');
const versionOf = (entries: ReleaseFileEntry[]) => sha256Of(JSON.stringify(entries)).slice(0, 8);
