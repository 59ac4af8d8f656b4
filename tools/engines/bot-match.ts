import { MatchWorld } from '#core/world/match-world';
import { seatBots } from '../match-seats';
import { MatchDigest } from './match-digest';

export interface BotMatchRequest {
  modeId: string;
  seed: number;
  ticks: number;
  /** Ticks from one fingerprint to the next. */
  every: number;
}

/** Fingerprints of a match of bots on the real map. */
export function playBotMatch({ ticks, every, ...request }: BotMatchRequest): string[] {
  const match = new BotMatch(request);
  const fingerprints: string[] = [];
  for (let tick = 1; tick <= ticks; tick++) {
    match.step();
    if (tick % every === 0) fingerprints.push(match.read());
  }
  return fingerprints;
}

/** For whoever steps several matches in turn. */
export class BotMatch {
  private readonly world: MatchWorld;
  private readonly digest: MatchDigest;

  constructor({ modeId, seed }: Pick<BotMatchRequest, 'modeId' | 'seed'>) {
    this.world = new MatchWorld({ modeId, seed });
    seatBots(this.world, { tiers: { blue: 'hard', red: 'nightmare' } });
    this.digest = new MatchDigest(this.world);
  }

  step(): void {
    this.world.stepTick();
    this.digest.note(this.world.drainEvents());
  }

  read(): string {
    return this.digest.read();
  }
}
