import { useBattle } from '#app/battle/battle-model';

/** Longer than any wait for a match, for the others' picks or for a respawn. */
const PATIENCE_MS = 5 * 60_000;

let lock: Promise<WakeLockSentinel | undefined> | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Many phones lock after half a minute without a touch, but players also wait, and watch films. So the screen
 * stays on for some minutes after each touch, and for as long as a film or somebody else's match goes on.
 */
export function followWakeLock(): void {
  stayAwake();
  addEventListener('pointerdown', stayAwake, true);
  document.addEventListener('visibilitychange', () => {
    // Browsers take the lock from a page that they hide.
    lock = undefined;
    if (!document.hidden) stayAwake();
  });
}

function stayAwake(): void {
  clearTimeout(timer);
  timer = setTimeout(rest, PATIENCE_MS);
  // Only pages on localhost or over HTTPS can ask, and a phone that saves its battery may refuse.
  lock ??= navigator.wakeLock?.request('screen').catch(() => undefined);
}

function rest(): void {
  const { launch, playback, result, failure } = useBattle.getState();
  if (launch?.spectate && !playback.paused && !result && !failure) {
    stayAwake();
    return;
  }
  void lock?.then((held) => held?.release());
  lock = undefined;
}
