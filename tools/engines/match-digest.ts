import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import { hashWorldState } from '#core/world/state-hash';

/** Calculates fingerprints of a match from its current state and from all numbers in its events so far. */
export class MatchDigest {
  private events = 0x811c9dc5;

  constructor(private readonly world: MatchWorld) {}

  note(events: readonly MatchEvent[]): void {
    for (const event of events) {
      const text = JSON.stringify(event);
      for (let i = 0; i < text.length; i++) {
        this.events = Math.imul(this.events ^ text.charCodeAt(i), 0x01000193);
      }
    }
  }

  read(): string {
    return `${hashWorldState(this.world)}-${(this.events >>> 0).toString(16).padStart(8, '0')}`;
  }
}

/** A match that its caller steps and reads. */
export interface SteppedMatch {
  step(): void;
  /** Returns the current fingerprint. */
  read(): string;
}

/** Steps the matches alternately. Returns a list of fingerprints for each, one every `every` ticks. */
export function playInTurn(matches: readonly SteppedMatch[], ticks: number, every: number): string[][] {
  const fingerprints: string[][] = matches.map(() => []);
  for (let tick = 1; tick <= ticks; tick++) {
    for (const match of matches) match.step();
    if (tick % every === 0)
      for (const [index, match] of matches.entries()) fingerprints[index]!.push(match.read());
  }
  return fingerprints;
}
