import { isRecord } from '#shared/text/outside-values';

/** The list of files in a release, created by the build and published with them. */
export interface ReleaseManifest {
  version: string;
  /** Older installed apps must be upgraded. */
  minSupportedVersion: string;
  appVersion?: string;
  scriptVersion?: string;
  resourceVersion?: string;
  builtAt: string;
  totalBytes: number;
  files: Record<string, ReleaseFileEntry>;
  /**
   * Sizes of the native clients in "downloads/", by path. They are offered for download, not installed
   * automatically.
   */
  downloads?: Record<string, number>;
}

export interface ReleaseFileEntry {
  /** Relative to the site's root, without a leading slash. */
  path: string;
  bytes: number;
  sha256: string;
  category?: 'script' | 'resource';
}

export const MANIFEST_PATH = 'asset-manifest.json';
export const ENTRY_PAGE = 'index.html';
/** The version of a client that has not verified any files yet. */
export const NO_VERSION = '0.0.0';

export const BASELINE_MANIFEST: ReleaseManifest = {
  version: NO_VERSION,
  minSupportedVersion: NO_VERSION,
  builtAt: '',
  totalBytes: 0,
  files: {},
};

export function validateReleaseManifest(manifest: unknown): ReleaseManifest {
  const { version, minSupportedVersion, files, totalBytes } = isRecord(manifest)
    ? manifest
    : ({} as Record<string, unknown>);
  if (
    typeof version !== 'string' ||
    !version ||
    typeof minSupportedVersion !== 'string' ||
    !isRecord(files)
  ) {
    throw new Error('Invalid asset-manifest.json');
  }
  let sum = 0;
  for (const [path, entry] of Object.entries(files)) {
    if (!isSoundEntry(entry, path)) throw new Error(`Invalid manifest entry: ${path}`);
    sum += entry.bytes;
  }
  if (sum !== totalBytes) throw new Error('Invalid manifest byte count');
  return manifest as ReleaseManifest;
}

function isSoundEntry(entry: unknown, path: string): entry is ReleaseFileEntry {
  const isPlainPath =
    !/[\\?#%:]|[^ -\uffff]/.test(path) && path.split('/').every((segment) => !/^\.{0,2}$/.test(segment));
  if (!isPlainPath || !isRecord(entry) || entry.path !== path) return false;
  const { bytes, sha256 } = entry;
  return (
    Number.isSafeInteger(bytes) &&
    Number(bytes) >= 0 &&
    typeof sha256 === 'string' &&
    /^[0-9a-f]{64}$/i.test(sha256)
  );
}

export function entryAt({ files }: ReleaseManifest, path: string): ReleaseFileEntry | undefined {
  return Object.hasOwn(files, path) ? files[path] : undefined;
}

export function isScriptEntry({ path, category }: ReleaseFileEntry): boolean {
  return category ? category === 'script' : isCode(path) || path.endsWith('.webmanifest');
}

/** Whether a changed file requires the page to be reloaded. */
export function isCode(path: string): boolean {
  return path === ENTRY_PAGE || /\.(js|css)$/.test(path);
}

/** The names of these files contain a hash, so their content never changes. */
export function isBundledFile(path: string): boolean {
  return /^assets\/[^/]+-[\w-]{8}\.\w+$/.test(path);
}

const CORE_FILES: ReadonlySet<string> = new Set([
  ENTRY_PAGE,
  'assets/manifest.json',
  'assets/audio/vo-manifest.json',
  'assets/map/rift_props.json',
  'assets/ui/login_gate_xianxia.jpg',
]);
const CORE_STYLE = /^assets\/[^/]+\.css$/;
const CORE_SCRIPT =
  /^assets\/(index|App|v4Catalog|browser|src|i18n|api|TrainingSandboxDrawer|DevCombatInspectorPanel|Hero3DStage|(vendor|moba)-[\w-]+)(-[\w-]+)?\.js$/;

/** Files updated at every start. All scripts are included by their names. */
export function isCoreBootFile(path: string): boolean {
  return CORE_FILES.has(path) || CORE_STYLE.test(path) || CORE_SCRIPT.test(path);
}

export type ResourcePhase = 'lobby' | 'battle' | 'world' | 'stage';

/** The phase in which a file is first needed. */
export function phaseOf(path: string): ResourcePhase {
  if (path.startsWith('assets/world/')) return path.includes('arena') ? 'stage' : 'world';
  return /^assets\/(ui|icons)\//.test(path) || path.endsWith('.woff2') ? 'lobby' : 'battle';
}
