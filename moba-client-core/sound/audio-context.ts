import { attempt } from '#client/platform/attempt';

/** Browsers only allow sound after one of these events. */
export const GESTURES = ['pointerdown', 'touchstart', 'touchend', 'click', 'keydown', 'mousedown'] as const;

/** Undefined if the platform has no audio. */
export function createAudioContext(): AudioContext | undefined {
  const scope: { AudioContext?: typeof AudioContext; webkitAudioContext?: typeof AudioContext } = globalThis;
  const Context = scope.AudioContext ?? scope.webkitAudioContext;
  return Context && attempt(() => new Context());
}

/**
 * Returns whether the context has reached the state. Before the player's first action, this may take until
 * then.
 */
export async function switchContext(
  ctx: AudioContext,
  wish: 'resume' | 'suspend' | 'close',
): Promise<boolean> {
  try {
    await ctx[wish]();
    return wish !== 'resume' || ctx.state === 'running';
  } catch {
    return false;
  }
}

export function createGain(destination: AudioNode, gain: number): GainNode {
  const node = destination.context.createGain();
  node.gain.value = gain;
  node.connect(destination);
  return node;
}

/** Cancels planned changes of a level, so that new ones start from its current value. */
export function holdLevel(level: AudioParam, now: number): AudioParam {
  const { value } = level;
  level.cancelScheduledValues(now);
  level.setValueAtTime(value, now);
  return level;
}

/** Disconnects the nodes of a sound when its source has ended. */
export function releaseAtEnd(source: AudioScheduledSourceNode, nodes: readonly AudioNode[]): void {
  source.addEventListener('ended', () => {
    source.disconnect();
    for (const node of nodes) node.disconnect();
  });
}

/** A random factor around 1. */
export function jitter(amount = 0.045): number {
  return 1 + (2 * Math.random() - 1) * amount;
}
