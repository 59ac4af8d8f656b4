import type { CasterQueuedLine } from '#app/caster/desk/caster-line';
import type { Vec2 } from '#core/model/basics';

type LineTerms =
  'priority' | 'headlineKey' | 'stillValid' | 'triggerCheer' | 'cameraCue' | 'requiresOnCamera';

/** An event, as the language model is asked to tell it. */
export interface CasterDispatchOptions
  extends Pick<CasterQueuedLine, LineTerms | 'eventId' | 'occurredTick' | 'clauseOffsets'> {
  event: string;
  /** The fact. Of a headline it goes on air as it is, should the model fail. */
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
