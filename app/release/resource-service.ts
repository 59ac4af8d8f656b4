/* Lets the page talk to the service worker in pack mode, in which the worker installs the game's files. */
import type { AppScreen } from '#app/shell/shell-model';
import type { ReleaseManifest, ResourcePhase } from '#shared/release/release-manifest';

/** The answer of the service worker to each action. */
export interface ResourceAnswers {
  boot: ReleaseManifest;
  all: ReleaseManifest;
  warm: unknown;
  rollback: unknown;
  stats: { manifest: ReleaseManifest; prev?: ReleaseManifest; count: number };
}

const START_PAGE = '/play';
const isPackMode = Boolean(globalThis.document?.querySelector('meta[name="qs-packs"]'));

export function isResourcePackMode(): boolean {
  return isPackMode;
}

export function requestResourceService<Action extends keyof ResourceAnswers>(
  action: Action,
  phases: ResourcePhase[] = [],
): Promise<ResourceAnswers[Action]> {
  const worker = navigator.serviceWorker?.controller;
  if (!worker) return Promise.reject(new Error('未连接到游戏资源服务'));
  const { port1, port2 } = new MessageChannel();
  let timer: ReturnType<typeof setTimeout>;
  return new Promise<ResourceAnswers[Action]>((resolve, reject) => {
    timer = setTimeout(() => reject(new Error('资源服务超时')), action === 'all' ? 900_000 : 120_000);
    port1.onmessage = ({ data }) => (data.error ? reject(new Error(data.error)) : resolve(data.value));
    worker.postMessage({ action, phases }, [port2]);
  }).finally(() => {
    clearTimeout(timer);
    port1.close();
  });
}

export function ensureTrustedBoot(): void {
  if (!isPackMode) return;
  if (!navigator.serviceWorker?.controller) {
    location.replace(START_PAGE);
    throw new Error('需要受信启动页');
  }
  navigator.serviceWorker.addEventListener('message', ({ data }) => {
    if (data?.action === 'integrity-failed') location.replace(START_PAGE);
  });
}

/** Reloads the game. In pack mode, this opens the start page, which installs new releases. */
export function reloadGame(): void {
  if (isPackMode) location.replace(START_PAGE);
  else location.reload();
}

const SCREEN_RESOURCE_PHASES: Readonly<Record<AppScreen, ResourcePhase>> = {
  gate: 'lobby',
  title: 'lobby',
  ranked_hall: 'battle',
  party: 'battle',
  online_draft: 'battle',
  draft: 'battle',
  battle: 'battle',
  open_world: 'world',
  stage_mode: 'stage',
};

/** Lets the service worker load the files for a screen. Returns a function that cancels this. */
export function warmScreenResources(screen: AppScreen): (() => void) | undefined {
  if (!isPackMode) return undefined;
  const phase = SCREEN_RESOURCE_PHASES[screen];
  const timer = setTimeout(
    () => requestResourceService('warm', [phase]).catch(() => {}),
    phase === 'lobby' ? 350 : 0,
  );
  return () => clearTimeout(timer);
}
