/*
 * Settles the difficulty a bot seat plays at and blends a team's bots into one average profile.
 * The resolved difficulty is stored on the seat, so asking for summaries or averages may write to
 * the seats passed in. Averages are cached and reused while the same profile objects come back in
 * the same order.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { TeamAverageProfile } from '#core/bots/command/commander-turn';
import { type BotDifficultyProfile, profileSkillScalar } from '#core/bots/difficulty/difficulty-profile';
import { type ResolvedBotDifficulty, resolveBotDifficulty } from '#core/bots/difficulty/seat-difficulty';
import { BotTierProfiles } from '#core/bots/difficulty/tier-profiles';
import type { PlayTeam } from '#core/model/basics';
import type { SeatController, SeatRole } from '#core/model/systems';

export interface SeatDifficultySummary {
  playerId: string;
  team: PlayTeam;
  controller: SeatController;
  role: SeatRole;
  resolved: ResolvedBotDifficulty;
}

/**
 * Determined on first use. A bot that replaces an absent player always uses the difficulty for
 * replacements.
 */
export function ensureSeatResolvedDifficulty(seat: BotSeat): ResolvedBotDifficulty {
  const { controller, resolvedDifficulty: known, difficultySource: source } = seat;
  // A difficulty resolved before the takeover carries another source, so it is not reused for the
  // replacement bot.
  if (known && (controller !== 'AI_TAKEOVER' || known.source === 'takeover')) return known;
  seat.resolvedDifficulty =
    controller === 'AI_TAKEOVER'
      ? takeoverDifficulty(seat)
      : resolveBotDifficulty({ ...seat, source, controller });
  return seat.resolvedDifficulty;
}

export function takeoverDifficulty({ displayMmr }: BotSeat): ResolvedBotDifficulty {
  return resolveBotDifficulty({ source: 'takeover', tier: 'normal', displayMmr, controller: 'AI_TAKEOVER' });
}

export function getAllSeatDifficultySummaries(seats: readonly BotSeat[]): SeatDifficultySummary[] {
  return seats
    .filter(({ controller }) => controller !== 'HUMAN')
    .map((seat) => {
      const { playerId, team, controller, role } = seat;
      return { playerId, team, controller, role, resolved: ensureSeatResolvedDifficulty(seat) };
    });
}

/** The average of the team's bots. Fields that cannot be averaged are taken from the bot closest to it. */
export function computeTeamAverageTier(seats: readonly BotSeat[], team: PlayTeam): TeamAverageProfile {
  const bots = seats.filter((seat) => seat.team === team && seat.controller !== 'HUMAN');
  // Sorting by playerId keeps the first bot, which is the cache key, and the order of profiles
  // independent of the seat order. The filter above made a new array, so the caller's list stays
  // as it was.
  const profiles = bots
    .sort((a, b) => (a.playerId < b.playerId ? -1 : 1))
    .map((seat) => ensureSeatResolvedDifficulty(seat).params);
  if (!bots[0]) return BotTierProfiles.normal;
  const known = lastAverages.get(bots[0]);
  // Profiles are compared by identity: a replaced object triggers a new average, a field changed
  // in place does not.
  const isCurrent =
    known?.profiles.length === profiles.length &&
    known.profiles.every((profile, i) => profile === profiles[i]);
  if (isCurrent) return known.average;
  const average = averageProfile(profiles);
  lastAverages.set(bots[0], { profiles, average });
  return average;
}

/**
 * Cached by a team's first bot: commanders ask twice a second, but the result only changes when a bot joins
 * or leaves.
 */
const lastAverages = new WeakMap<
  BotSeat,
  { profiles: BotDifficultyProfile[]; average: TeamAverageProfile }
>();

function averageProfile(profiles: readonly BotDifficultyProfile[]): TeamAverageProfile {
  if (profiles.length === 1) return profiles[0]!;
  const teamSkillElo = mean(profiles.map(profileSkillScalar));
  const distance = (profile: BotDifficultyProfile) => Math.abs(profileSkillScalar(profile) - teamSkillElo);
  // With scalars 10, 20 and 60 the mean is 30, so the second profile supplies the non-numeric
  // fields. On a tie the earlier one stays.
  const nearest = profiles.reduce((best, profile) => (distance(profile) < distance(best) ? profile : best));
  const average: Record<string, unknown> = { ...nearest };
  for (const [field, value] of Object.entries(nearest)) {
    if (typeof value !== 'number') continue;
    // A numeric field must exist in every profile, since one undefined value would make the mean
    // NaN.
    average[field] = mean(profiles.map((profile) => profile[field as keyof BotDifficultyProfile] as number));
  }
  return { ...(average as unknown as BotDifficultyProfile), teamSkillElo };
}

function mean(values: readonly number[]): number {
  // An empty list would give NaN; averageProfile is only reached with at least one bot.
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}
