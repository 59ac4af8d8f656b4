import { useBattle } from '#app/battle/battle-model';
import { GESTURES } from '#client/sound/audio-context';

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
  // Like sound, some browsers only allow it after a gesture.
  for (const gesture of GESTURES) addEventListener(gesture, stayAwake, { capture: true, passive: true });
  document.addEventListener('visibilitychange', () => document.hidden || stayAwake());
}

function stayAwake(): void {
  clearTimeout(timer);
  timer = setTimeout(rest, PATIENCE_MS);
  lock = renew(lock);
}

/** Asks again if the lock was refused, or taken back: from a hidden page, or to save the battery. */
async function renew(earlier: typeof lock): Promise<WakeLockSentinel | undefined> {
  const held = await earlier;
  if (held && !held.released) return held;
  // Only pages on localhost or over HTTPS can ask.
  return navigator.wakeLock?.request('screen').catch(() => undefined);
}

function rest(): void {
  const { launch, playback, result, failure } = useBattle.getState();
  if (launch?.spectate && !playback.paused && !result && !failure) stayAwake();
  else void lock?.then((held) => held?.release());
}
