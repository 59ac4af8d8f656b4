import type { CasterQueuedLine } from '#app/caster/desk/caster-line';
import type { Moment } from '#app/caster/moment';
import type { Vec2 } from '#core/model/basics';

export interface HeadlineWriter {
  /** Answers whether it took the event on. Whenever it airs nothing, it releases the headline. */
  queueOrDispatchLocal4b(moment: Moment, options: CasterDispatchOptions): boolean;
}

/** An event, as the language model is asked to tell it. */
export interface CasterDispatchOptions
  extends Pick<CasterQueuedLine, 'priority' | 'headlineKey' | 'stillValid' | 'triggerCheer' | 'cameraCue'> {
  event: string;
  /** The fact, in a sentence that could go on air as it is. */
  detail: string;
  zone: string;
  eventTimeMs?: number;
  killerName?: string;
  victimName?: string;
  multiKill?: number;
  lethalSkillName?: string;
  focusAnchor?: Vec2;
  priorityHeroIds?: readonly number[];
  maxTurns?: number;
}
