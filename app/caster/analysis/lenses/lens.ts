import type { CasterStyle } from '#app/caster/desk/caster-styles';
import type { Turn } from '#app/caster/desk/exchange';
import { describeTeams } from '#app/caster/facts/wording';
import type { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import type { NarrativeCallout, NarrativeMemory } from '#app/caster/memory/narrative-memory';
import type { Hero, Moment } from '#app/caster/moment';
import type { Draw } from '#app/caster/script/bank';
import type { CasterScript } from '#app/caster/script/script';
import type { PlaybookContext } from '#app/caster/script/zh/debates';

/**
 * Looks for a certain pattern in a snapshot, and returns text about it if it is there and has not been
 * mentioned.
 */
export type Lens = (view: LensView) => LensExchange | undefined;

export interface LensView {
  moment: Moment;
  /** The heroes in sight who are not in a fountain. */
  inPlay: readonly Hero[];
  style: CasterStyle;
  discourse: DiscourseMemory;
  narrative: NarrativeMemory;
  draw: Draw<CasterScript['lensLines']>;
  /** Returns a key once per name within each period of this many seconds. */
  newKey(name: string, stretchSec: number): string | undefined;
  /** Ends a name with the time. */
  keyNow(name: string): string;
}

export interface LensExchange {
  /** Begins the keys of the lines. */
  key: string;
  turns: Turn[];
  /** The observation as one sentence, for the finals style, which says no more about it. */
  fact?(): string;
  /** A warning about a hero. If the hero is then killed, the casters refer back to it. */
  callout?: Pick<NarrativeCallout, 'topic' | 'casterId' | 'zone'> & { hero: Hero };
}

export function debate(
  { moment, discourse }: LensView,
  topic: keyof CasterScript['debates'],
  facts: Partial<PlaybookContext>,
): Turn[] {
  const context = { ...describeTeams(moment), ...facts };
  const debates = moment.script.debates[topic].map((template) => template(context));
  const { turns } = discourse.pick(`pb_${topic}`, debates, moment.nowSec);
  return turns.map(({ casterId, emotion, text }) => [casterId, emotion, text]);
}

/** Returns the second turn of a debate as the answer to a first line that the lens wrote itself. */
export function answerOf(turns: readonly Turn[]): Turn {
  const [casterId, , text] = turns[1] ?? turns[0]!;
  return [casterId, 'calm', text];
}
