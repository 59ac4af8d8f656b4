import { create } from 'zustand';
import { hasAutostart } from '#app/boot/page-address';
import { ensureTrustedBoot, warmScreenResources } from '#app/release/resource-service';
import { canKeepReleases, checkForReleaseUpdate } from '#app/release/updater';
import { useShell } from '#app/shell/shell-model';

/** Until it is done, the boot update screen stands in place of every other. */
export const useStartUp = create(() => ({ isDone: true }));

export function beginStartUp(): void {
  ensureTrustedBoot();
  // Only a page that the worker has served may be yesterday's.
  if (canKeepReleases() && navigator.serviceWorker?.controller) useStartUp.setState({ isDone: false });
}

/**
 * A first visit shows the gate at once, and keeps the release behind it. The worker comes last: where there is one, a
 * whole release is kept. An autostart keeps nothing.
 */
export async function keepFirstRelease(): Promise<void> {
  if (!canKeepReleases() || !useStartUp.getState().isDone || hasAutostart) return;
  await checkForReleaseUpdate({ isInBackground: true });
  // Without a worker the game only lacks its offline start.
  await navigator.serviceWorker?.register('/sw.js').catch(() => {});
}

export function finishStartUp(): void {
  if (useStartUp.getState().isDone) return;
  useStartUp.setState({ isDone: true });
  let callOff = warmScreenResources(useShell.getState().screen);
  useShell.subscribe(({ screen }, before) => {
    if (screen === before.screen) return;
    callOff?.();
    callOff = warmScreenResources(screen);
  });
}
