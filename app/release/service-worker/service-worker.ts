/*
 * Serves the installed release, so that the game starts without a network. In pack mode, it also installs
 * releases.
 */
import { countKeptFiles, install, readInstalls, rollBack, wasRolledBack } from '#app/release/installs';
import type { ResourceAnswers } from '#app/release/resource-service';
import {
  DigestMismatchError,
  downloadVerifiedAsset,
  fetchReleaseManifest,
  fileKey,
  syncAssetFiles,
} from '#app/release/verified-download';
import {
  BASELINE_MANIFEST,
  ENTRY_PAGE,
  entryAt,
  isCoreBootFile,
  MANIFEST_PATH,
  phaseOf,
  type ResourcePhase,
} from '#shared/release/release-manifest';

/** The parts of the service worker's scope used here. The types of the app only cover pages. */
declare const self: {
  skipWaiting(): void;
  clients: { claim(): Promise<void>; matchAll(): Promise<{ postMessage(message: unknown): void }[]> };
  oninstall(): void;
  onactivate(event: Lasting): void;
  onfetch(event: { request: Request; respondWith(response: Promise<Response>): void }): void;
  onmessage(event: MessageEvent<{ action: keyof ResourceAnswers; phases: ResourcePhase[] }> & Lasting): void;
};
type Lasting = { waitUntil(work: Promise<unknown>): void };

self.oninstall = () => self.skipWaiting();
self.onactivate = (event) => event.waitUntil(self.clients.claim());

self.onfetch = (event) => {
  const url = new URL(event.request.url);
  const isForServer =
    url.pathname.startsWith('/api/') ||
    url.pathname === `/${MANIFEST_PATH}` ||
    url.searchParams.has('__qs_sha');
  if (event.request.method === 'GET' && url.origin === location.origin && !isForServer)
    event.respondWith(answer(event.request, url));
};

const PAGES: ReadonlyMap<string, string> = new Map([
  ['/', ENTRY_PAGE],
  ['/play', 'play.html'],
]);

async function answer(request: Request, { pathname, searchParams }: URL): Promise<Response> {
  const path = PAGES.get(pathname) ?? decodeURIComponent(pathname.slice(1));
  const file = (await keptFile(path)) ?? (await fetch(request));
  if (path !== ENTRY_PAGE || !searchParams.has('packs')) return file;
  const page = (await file.text()).replace('<head>', '<head><meta name="qs-packs" />');
  return new Response(page, { headers: { 'Content-Type': 'text/html; charset=utf-8' } });
}

/**
 * Returns a file of the release. If it is not stored yet, it is downloaded, verified and stored. An open page
 * may still use the previous release.
 */
async function keptFile(path: string): Promise<Response | undefined> {
  const installs = await readInstalls().catch(() => undefined);
  if (!installs?.current) return undefined;
  const { store, current, previous } = installs;
  const entry = entryAt(current.manifest, path) ?? (previous && entryAt(previous.manifest, path));
  if (!entry) return undefined;
  const download = () => downloadVerifiedAsset(store, entry, { strict: false, wasShown: true });
  const downloadAgain = (error: unknown) => {
    if (error instanceof DigestMismatchError) throw error;
    return download();
  };
  try {
    const kept = await store.match(fileKey(entry));
    // The page does not repeat all failed requests, so a failed download is repeated here.
    return kept ?? (await download().catch(downloadAgain));
  } catch (error) {
    if (error instanceof DigestMismatchError) {
      // The server has a newer release than this device. Its models and pictures suit the older scripts, too.
      if (!isCoreBootFile(path)) return new Response(error.file);
      for (const page of await self.clients.matchAll()) page.postMessage({ action: 'integrity-failed' });
    }
    return Response.error();
  }
}

const ACTIONS: {
  [Action in keyof ResourceAnswers]: (phases: ResourcePhase[]) => Promise<ResourceAnswers[Action]>;
} = {
  boot: () => installPublished(true),
  all: () => installPublished(false),
  rollback: () => rollBack(),
  async warm(phases) {
    const { store, current } = await readInstalls();
    return syncAssetFiles(
      store,
      Object.values(current?.manifest.files ?? {}).filter(({ path }) => phases.includes(phaseOf(path))),
    );
  },
  async stats() {
    const { store, current, previous } = await readInstalls();
    return {
      manifest: current?.manifest ?? BASELINE_MANIFEST,
      prev: previous?.manifest,
      count: await countKeptFiles(store),
    };
  },
};

async function installPublished(coreOnly: boolean) {
  const manifest = await fetchReleaseManifest();
  const installs = await readInstalls();
  if (coreOnly && wasRolledBack(installs, manifest)) return installs.current!.manifest;
  await install(manifest, { coreOnly });
  return manifest;
}

self.onmessage = (event) => {
  const {
    data,
    ports: [port],
  } = event;
  if (!port || !Object.hasOwn(ACTIONS, data?.action)) return;
  const work: Promise<unknown> = ACTIONS[data.action](data.phases);
  event.waitUntil(
    work.then(
      (value) => port.postMessage({ value }),
      (error: Error) => port.postMessage({ error: error.message }),
    ),
  );
};
