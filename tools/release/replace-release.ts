import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { dirname, join, relative, sep } from 'node:path';
import {
  entryAt,
  isBundledFile,
  MANIFEST_PATH,
  type ReleaseManifest,
} from '../../moba-shared/release/release-manifest.ts';

/**
 * Moves a complete build to where the game is served. Pages that stay open still load parts of the release that
 * they came with, so its scripts remain until the release after this one, outside the new manifest.
 */
export function replaceRelease(folder: string, build: string): void {
  const before = readManifest(folder);
  // Building the same scripts again, as tests do, is no new release.
  const isSame = before?.scriptVersion === readManifest(build)?.scriptVersion;
  const isStillUsed = (path: string) => {
    const script = path.replace(/\.(br|gz)$/, '');
    return before !== undefined && isBundledFile(script) && (isSame || entryAt(before, script) !== undefined);
  };
  const files = new Set(filesOf(build));
  const outdated = filesOf(folder).filter((path) => !files.has(path) && !isStillUsed(path));
  // The manifest says that a release is complete, so it comes last.
  files.delete(MANIFEST_PATH);
  for (const path of files.add(MANIFEST_PATH)) {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    // Containers can't rename a folder that came with their image, only files.
    renameSync(join(build, path), join(folder, path));
  }
  for (const path of outdated) rmSync(join(folder, path), { force: true });
  rmSync(build, { recursive: true });
}

/** None if the folder has never held a complete release. */
function readManifest(folder: string): ReleaseManifest | undefined {
  try {
    return JSON.parse(readFileSync(join(folder, MANIFEST_PATH), 'utf8'));
  } catch {
    return undefined;
  }
}

function filesOf(folder: string): string[] {
  if (!existsSync(folder)) return [];
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => relative(folder, join(parentPath, name)).replaceAll(sep, '/'));
}
