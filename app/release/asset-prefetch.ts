/* Downloads files for the battle while the player is still choosing, a few at a time. */
import { loadAssetCatalog } from '#app/release/asset-catalog';
import { closeLodOf, findManifestEntry, modelPathOf } from '#client/assets/asset-catalog';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import type { QualityName } from '#client/render/quality-presets';

const AT_ONCE = 2;
const PAUSE_MS = 30;
const MOST_FAILURES = 2;

let queue: string[] = [];
const loading = new Set<string>();
const finished = new Set<string>();
const failures = new Map<string, number>();
let warmUp = 0;

/** Removes files from the queue that were added for earlier selected heroes. */
export function resetHeroAssetWarmup(): void {
  warmUp++;
  queue = [];
}

/** Skins only tint the model of their hero, so they have no file of their own. */
export async function warmHeroAssets(heroIds: readonly string[], quality: QualityName): Promise<void> {
  const begunIn = warmUp;
  const catalog = await loadAssetCatalog();
  if (!catalog || begunIn !== warmUp) return;
  // The address must be the same as in the battle, or the file would be downloaded twice.
  const token = catalog.manifestHash ? `?v=${encodeURIComponent(catalog.manifestHash)}` : '';
  for (const heroId of heroIds) {
    const path = modelPathOf(findManifestEntry(catalog, `hero_${heroId}`), closeLodOf(quality));
    if (path) queue.push(`/assets/${path}${token}`);
  }
  pumpAssetPrefetchQueue();
}

function pumpAssetPrefetchQueue(): void {
  while (loading.size < AT_ONCE && queue.length > 0) {
    const url = queue.shift()!;
    if (!loading.has(url) && !finished.has(url) && (failures.get(url) ?? 0) < MOST_FAILURES)
      void prefetch(url);
  }
}

async function prefetch(url: string): Promise<void> {
  loading.add(url);
  try {
    await choosePlatformAdapter().fetchBuffer(url);
    finished.add(url);
  } catch {
    failures.set(url, (failures.get(url) ?? 0) + 1);
  }
  loading.delete(url);
  if (queue.length > 0) setTimeout(pumpAssetPrefetchQueue, PAUSE_MS);
}
