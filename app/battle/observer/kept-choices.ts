import type { ObserverChoices } from '#app/battle/battle-model';
import { readStored, writeStored } from '#app/settings/stored-record';
import { fieldsOf } from '#shared/text/outside-values';

const KEY = 'vantor_rift_observer_v1';

/** Choices for all matches. What is hidden or opened at the moment only counts for the current one. */
const KEPT = ['showsMinimap', 'liveCommentary', 'commentaryVoice', 'commentaryStyle'] as const;

export function keepObserverChoices(choices: ObserverChoices): void {
  writeStored(KEY, Object.fromEntries(KEPT.map((name) => [name, choices[name]])));
}

export function withKeptChoices(usual: ObserverChoices): ObserverChoices {
  const stored = fieldsOf(readStored(KEY));
  const known = KEPT.filter((name) => typeof stored[name] === typeof usual[name]);
  return { ...usual, ...Object.fromEntries(known.map((name) => [name, stored[name]])) };
}
