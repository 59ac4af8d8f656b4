import { create } from 'zustand';
import { hasAutostart } from '#app/boot/page-address';
import { ensureTrustedBoot, warmScreenResources } from '#app/release/resource-service';
import { canKeepReleases } from '#app/release/updater';
import { useShell } from '#app/shell/shell-model';

/** Until it is done, the boot update screen stands in place of every other. */
export const useStartUp = create(() => ({ isDone: true }));

export function beginStartUp(): void {
  ensureTrustedBoot();
  // A page that the worker has served may be yesterday's, so even an autostart checks first.
  const needsCheck = canKeepReleases() && (!hasAutostart || Boolean(navigator.serviceWorker?.controller));
  if (!needsCheck) return;
  useStartUp.setState({ isDone: false });
  // Without a worker the game only lacks its offline start.
  navigator.serviceWorker?.register('/sw.js').catch(() => {});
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
