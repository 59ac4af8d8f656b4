/*
 * Turns a seed into the mode, bot tiers and heroes of a match. The mode follows from the remainder
 * of the seed, and the rest is drawn from one generator started with that seed, so equal seeds
 * give equal plans.
 */
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { Mulberry32Random } from '#core/kernel/random-streams';
import { getModeRules, MODE_IDS } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import { BOT_TIERS } from '../matches/match-seats';

/** A match to be checked. Everything about it depends on its seed. */
export interface MatchPlan {
  seed: number;
  modeId: string;
  tiers: Record<PlayTeam, string>;
  heroIds: Record<PlayTeam, string[]>;
}

/** Ten consecutive seeds cover all modes. */
export function planMatch(seed: number): MatchPlan {
  const random = new Mulberry32Random(seed);
  const modeId = MODE_IDS[seed % MODE_IDS.length]!;
  const pick = (from: readonly string[]) => from[random.int(0, from.length)]!;
  const { teamSize } = getModeRules(modeId);
  const team = () => Array.from({ length: teamSize }, () => pick(DEFAULT_HERO_ROSTER_IDS));
  // The draws run in the order of these fields, so reordering them gives known seeds other
  // matches.
  return {
    seed,
    modeId,
    tiers: { blue: pick(BOT_TIERS), red: pick(BOT_TIERS) },
    heroIds: { blue: team(), red: team() },
  };
}
