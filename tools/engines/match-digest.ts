import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import { hashWorldState } from '#core/world/state-hash';

/** Fingerprints of a match: its state now, and everything that happened until now, number by number. */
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
