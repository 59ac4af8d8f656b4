/** The events after which a browser lets sound start. */
export const GESTURES = ['pointerdown', 'touchstart', 'touchend', 'click', 'keydown', 'mousedown'] as const;

/** Nothing where the platform has no sound. */
export function createAudioContext(): AudioContext | undefined {
  const scope: { AudioContext?: typeof AudioContext; webkitAudioContext?: typeof AudioContext } = globalThis;
  const Context = scope.AudioContext ?? scope.webkitAudioContext;
  return Context && attempt(() => new Context());
}

/** Sound is never worth an error: whatever the platform refuses is just not heard. */
export function attempt<T>(operation: () => T): T | undefined {
  try {
    return operation();
  } catch {
    return undefined;
  }
}

/** Returns whether the context has come to that state; before the first gesture the answer may wait for one. */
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

/** Drops what was planned for a level, and lets new ramps start from where it is. */
export function holdLevel(level: AudioParam, now: number): AudioParam {
  const { value } = level;
  level.cancelScheduledValues(now);
  level.setValueAtTime(value, now);
  return level;
}

/** Takes a sound's nodes out of the graph when its source has ended. */
export function releaseAtEnd(source: AudioScheduledSourceNode, nodes: readonly AudioNode[]): void {
  source.addEventListener('ended', () => {
    source.disconnect();
    for (const node of nodes) node.disconnect();
  });
}

/** A factor around 1. */
export function jitter(amount = 0.045): number {
  return 1 + (2 * Math.random() - 1) * amount;
}
