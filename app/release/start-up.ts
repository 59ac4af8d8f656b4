import { create } from 'zustand';
import { ensureTrustedBoot, warmScreenResources } from '#app/release/resource-service';
import { canKeepReleases, checkForReleaseUpdate, completeUpdate } from '#app/release/updater';
import { hasAutostart } from '#app/shell/page-address';
import { useShell } from '#app/shell/shell-model';

/** While `isDone` is false, only the update screen is shown. */
export const useStartUp = create(() => ({ isDone: true }));

export function beginStartUp(): void {
  ensureTrustedBoot();
  // Only pages served by the service worker can be outdated. Autostart goes straight to its match.
  if (!hasAutostart && canKeepReleases() && navigator.serviceWorker?.controller)
    useStartUp.setState({ isDone: false });
  else warmEachScreen();
}

/**
 * On the first visit, the game appears immediately and the release is stored in the background. Pages opened
 * with autostart store nothing on a first visit. Later they are served from the stored release, which is updated
 * during the match.
 */
export async function keepFirstRelease(moreUrgent?: Promise<void>): Promise<void> {
  if (!canKeepReleases() || !useStartUp.getState().isDone) return;
  if (hasAutostart && !navigator.serviceWorker?.controller) return;
  await moreUrgent;
  await checkForReleaseUpdate({ isInBackground: true });
}

export function finishStartUp(): void {
  if (useStartUp.getState().isDone) return;
  useStartUp.setState({ isDone: true });
  warmEachScreen();
  // After a failure, the next start continues it.
  completeUpdate().catch(() => {});
}

function warmEachScreen(): void {
  let callOff = warmScreenResources(useShell.getState().screen);
  useShell.subscribe(({ screen }, before) => {
    if (screen === before.screen) return;
    callOff?.();
    callOff = warmScreenResources(screen);
  });
}
