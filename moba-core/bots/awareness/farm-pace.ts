import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { countLegendaries } from '#core/combat/unit-loadout';
import { clamp, clamp01 } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Until then a laner lives on its lane. */
export const LANING_UNTIL_SEC = 600;

/** What the waves of one lane bring, and how long the first one takes to come. */
const CREEPS_PER_SEC = 0.21;
const MARCH_SEC = 40;
/** The share of them that a laner expects of itself. */
const AMBITION = { least: 0.25, bySkill: 0.65 };
/** The first waves tell nothing. */
const LEAST_EXPECTED = 10;

/**
 * The creeps of a laner as a share of what it expects of itself by now. Who is ahead can afford to leave the lane or to
 * risk its health there; who is behind had better farm. With `awaySec`: after so long without a creep.
 */
export function farmPace(world: World, hero: Unit, tier: BotDifficultyProfile, awaySec = 0): number {
  if (world.timeSec >= LANING_UNTIL_SEC) return firstItemPace(world, hero, tier);
  const expected = expectedCreeps(world, tier, awaySec);
  return expected < LEAST_EXPECTED ? 1 : hero.cs / expected;
}

function expectedCreeps({ timeSec, mode }: World, { lastHitRate }: BotDifficultyProfile, inSec = 0): number {
  const creeps = CREEPS_PER_SEC * (timeSec + inSec - mode.firstWaveSec - MARCH_SEC);
  return (AMBITION.least + AMBITION.bySkill * lastHitRate) * creeps;
}

/** Creeps beyond those expected. Less than a trip home costs is no lead yet, and the earlier, the more trips may come. */
const LEAD = { slight: 4.5, safe: 9.5, perSecLeft: 0.012 };
const LEAST_FOCUS = -0.6;

/** How much of its mind a laner has on the minions: 1 is all of it, and below 0 its lead has made it careless. */
export function farmFocus(world: World, hero: Unit, tier: BotDifficultyProfile): number {
  const secLeft = LANING_UNTIL_SEC - world.timeSec;
  const lead = secLeft > 0 ? hero.cs - expectedCreeps(world, tier) - LEAD.perSecLeft * secLeft : 0;
  return clamp((LEAD.safe - lead) / (LEAD.safe - LEAD.slight), LEAST_FOCUS, 1);
}

const RECKLESS_FOCUS = 0.8;

/** A laner with creeps to spare looks for a kill, and stays for it longer than is good for it. */
export function isReckless(world: World, hero: Unit, tier: BotDifficultyProfile): boolean {
  return farmFocus(world, hero, tier) < RECKLESS_FOCUS;
}

const TIMID = 0.88;
const BOLD = 1.08;

/** How keen a laner is on its opponent, from 0 to 1: it can afford that as long as its farm goes as it should. */
export function laneBoldness(world: World, hero: Unit, tier: BotDifficultyProfile): number {
  return clamp01((farmPace(world, hero, tier) - TIMID) / (BOLD - TIMID));
}

/** What a jungler that keeps to its route has of its camps, from their first appearance on. */
const CAMP_PACE = { creepsPerSec: 0.084, fromSec: 90 };

/** Such a jungler leaves its camps for nothing that is not sure. With `awaySec`: would it be, after so long without them? */
export function isBehindInCamps({ timeSec }: World, { cs }: Unit, awaySec = 0): boolean {
  const atSec = Math.min(timeSec + awaySec, LANING_UNTIL_SEC);
  return timeSec < LANING_UNTIL_SEC && cs < CAMP_PACE.creepsPerSec * (atSec - CAMP_PACE.fromSec);
}

/** The first clear tells little: it is the order of its camps that decides the count. */
const FAR_BEHIND = { creeps: 3, fromSec: 240 };

/** A whole camp behind: by now even a sure gank costs too much. */
export function isFarBehindInCamps(world: World, hero: Unit): boolean {
  const { creeps, fromSec } = FAR_BEHIND;
  return world.timeSec >= fromSec && isBehindInCamps(world, hero, -creeps / CAMP_PACE.creepsPerSec);
}

/** What a laner expects to have earned for every second of the match. */
const GOLD_PER_SEC = { least: 3.5, bySkill: 2 };

/** After laning a hero measures itself by its gold, until that has bought it a big item. */
function firstItemPace({ timeSec, mode }: World, hero: Unit, { lastHitRate }: BotDifficultyProfile): number {
  if (timeSec >= mode.baronFirstSpawnSec || countLegendaries(hero) > 0) return 1;
  const expected = (GOLD_PER_SEC.least + GOLD_PER_SEC.bySkill * lastHitRate) * timeSec;
  return Math.min(1, hero.totalGoldEarned / expected);
}
