import type { DamageCredit, HelpCredit } from '#core/model/damage';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { Unit } from '#core/model/unit';

/**
 * Match time advances in steps of 1/30 s, so a little slack keeps credits that are exactly as old as the
 * window.
 */
const WINDOW_SEC = ECONOMY_CONFIG.assist.windowSec + 0.000001;

/** Whether a credit is recent enough to count for a kill or an assist. */
export function isCreditLive(credit: { timestamp: number }, now: number): boolean {
  return now - credit.timestamp <= WINDOW_SEC;
}

/**
 * Records that the source harmed the target; crowd control counts with an amount of 0. The list holds one
 * credit per attacker, newest last, and reuses expired records, so that long fights allocate nothing.
 */
export function recordDamageCredit(target: Unit, source: Unit, _amount: number, now: number): void {
  const credits = target.recentDamageCredits;
  let index = credits.length - 1;
  while (index >= 0 && credits[index]!.attackerId !== source.id) index--;
  const credit = takeNewestPlace(credits, index, now);
  if (credit === null) {
    credits.push({
      attackerId: source.id,
      timestamp: now,
      isHero: source.kind === 'hero',
      team: source.team,
    });
    return;
  }
  credit.attackerId = source.id;
  credit.timestamp = now;
  credit.isHero = source.kind === 'hero';
  credit.team = source.team;
}

/** Records that a hero helped an ally, in the same way as damage credits. */
export function recordHelpCredit(target: Unit, helperId: number, now: number): void {
  const credits = target.recentHelpCredits;
  let index = credits.length - 1;
  while (index >= 0 && credits[index]!.helperId !== helperId) index--;
  const credit = takeNewestPlace(credits, index, now);
  if (credit === null) {
    credits.push({ helperId, timestamp: now });
    return;
  }
  credit.helperId = helperId;
  credit.timestamp = now;
}

/** Records support that is neither a heal nor a shield; it counts for assists in the same way. */
export function noteAllySupport(supporter: Unit, ally: Unit, now: number): void {
  if (isHelpingAlly(supporter, ally)) recordHelpCredit(ally, supporter.id, now);
}

export function isHelpingAlly(helper: Unit, ally: Unit): boolean {
  return helper !== ally && helper.kind === 'hero' && ally.kind === 'hero' && helper.team === ally.team;
}

/**
 * Moves the credit at `index` (or, without one, an expired record) to the end of the list for reuse.
 * Returns null when the caller must add a new record.
 */
function takeNewestPlace<Credit extends DamageCredit | HelpCredit>(
  credits: Credit[],
  index: number,
  now: number,
): Credit | null {
  let from = index;
  if (from < 0) {
    if (credits.length === 0 || isCreditLive(credits[0]!, now)) return null;
    from = 0;
  }
  const credit = credits[from]!;
  const last = credits.length - 1;
  for (let i = from; i < last; i++) credits[i] = credits[i + 1]!;
  credits[last] = credit;
  return credit;
}
