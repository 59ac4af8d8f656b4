import type { CasterQueuedLine } from '#app/caster/desk/caster-line';
import type { Vec2 } from '#core/model/basics';

type LineTerms =
  'priority' | 'headlineKey' | 'stillValid' | 'triggerCheer' | 'cameraCue' | 'requiresOnCamera';

/** An event that the language model is asked to comment on. */
export interface CasterDispatchOptions
  extends Pick<CasterQueuedLine, LineTerms | 'eventId' | 'occurredTick' | 'clauseOffsets'> {
  event: string;
  /** The event in one sentence. For a headline, this sentence is said if the model fails. */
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
  viewerQuestion?: string;
}
