/*
 * Plays a match of bots from a mode and a seed and returns its fingerprints. Callers can also step
 * a BotMatch themselves, in turn with others, as each holds its own world and digest.
 */
import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../matches/match-seats';
import { MatchDigest, playInTurn, type SteppedMatch } from './match-digest';

export interface BotMatchRequest {
  modeId: string;
  seed: number;
  ticks: number;
  /** Number of ticks between two fingerprints. */
  every: number;
}

/** Fingerprints of a match of bots on the real map. */
export function playBotMatch({ ticks, every, ...request }: BotMatchRequest): string[] {
  return playInTurn([new BotMatch(request)], ticks, every)[0]!;
}

export class BotMatch implements SteppedMatch {
  private readonly world: MatchWorld;
  private readonly digest: MatchDigest;

  constructor({ modeId, seed }: Pick<BotMatchRequest, 'modeId' | 'seed'>) {
    this.world = new MatchWorld({ modeId, seed });
    seatBots(this.world, { tiers: { blue: 'hard', red: 'nightmare' } });
    this.digest = new MatchDigest(this.world);
  }

  step(): void {
    this.world.stepTick();
    // The digest accumulates events tick by tick, so each step has to note its own before the next
    // read.
    this.digest.note(this.world.drainEvents());
  }

  read(): string {
    return this.digest.read();
  }
}
