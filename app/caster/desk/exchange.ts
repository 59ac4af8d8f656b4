import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import type { CasterEmotion, CasterId } from '#app/caster/desk/personas';

export type Turn = readonly [
  casterId: CasterId,
  emotion: CasterEmotion,
  text: string,
  whenSaid?: CasterLineDraft['whenSaid'],
];

interface Terms extends Pick<CasterLineDraft, 'cameraCue' | 'requiresOnCamera' | 'stillValid'> {
  /** Made from the number of the line, starting with 1. */
  keyOf(turn: number): string;
  priority: number;
  maxAgeMs: number;
  /** How much longer each line may wait than the one before it. */
  stepMs?: number;
}

/** Adds a conversation to the queue. */
export function talk({ queue }: CasterDirector, turns: readonly Turn[], terms: Terms): boolean {
  const { keyOf, maxAgeMs, stepMs = 0, ...rest } = terms;
  if (turns.length === 0) return false;
  queue.enqueueSequence(
    turns.map(([casterId, emotion, text, whenSaid], turn) => ({
      ...rest,
      casterId,
      emotion,
      text,
      whenSaid,
      key: keyOf(turn + 1),
      maxAgeMs: maxAgeMs + turn * stepMs,
    })),
  );
  return true;
}
