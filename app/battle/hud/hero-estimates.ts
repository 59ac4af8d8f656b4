/*
 * Turns what the HUD knows about heroes and turrets into stat numbers for display. Exact figures
 * are only rounded, while those of other heroes are rebuilt from base values, level growth and the
 * summed bonuses of their items, and some are then capped. Turrets go through core functions for
 * defenses and broken plates, fed with tier, remaining plates and match time. Nothing is stored
 * here between calls.
 */
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { levelGrowthFactor } from '#core/combat/stat-growth';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { clamp } from '#core/kernel/geometry';
import { brokenPlateArmor } from '#core/lanes/structures/turret-plates';
import {
  computeTurretDefenses,
  TURRET_TIER_STATS,
  type TurretDefenses,
} from '#core/lanes/structures/turret-stats';
import { getModeRules } from '#core/map/mode-rules';
import type { ItemDefinition } from '#core/model/items';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { bagOf } from '#shared/view/net-worth';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/*
 * A match sends exact stats only for the player's own hero. Those of other heroes are estimated from level
 * and items.
 */

export type HeroStats = Record<'ad' | 'ap' | 'armor' | 'mr' | 'as' | 'critPct' | 'ms' | 'cdrPct', number>;
type SeenHero = Pick<InterpolatedUnit, 'heroId' | 'level' | 'items'>;
type SeenTurret = Pick<InterpolatedUnit, 'turretTier' | 'turretPlates'>;

/**
 * Used when the hero id is missing or not in the registry. Only attack speed has a growth here, so
 * ad, armor and mr of such a hero don't rise with the level.
 */
const UNKNOWN_HERO = { ad: 60, armor: 35, mr: 32, as: 0.66, asGrowth: 0.025, ms: 340 };
/**
 * These caps apply to estimates only; exactStats passes its numbers on uncapped.
 */
const MOST = { as: 2.5, critPct: 100, cdrPct: 45 };

/**
 * Attack speed is the one value left unrounded, since a figure such as 0.66 would become 1.
 */
export function exactStats(detail: SelfHeroHudDetail): HeroStats {
  const { round } = Math;
  return {
    ad: round(detail.ad),
    ap: round(detail.ap),
    armor: round(detail.armor),
    mr: round(detail.mr),
    as: detail.attackSpeed,
    critPct: round(detail.critPct),
    ms: round(detail.moveSpeed),
    cdrPct: round(detail.cdrPct),
  };
}

export function estimateScoreboardStats({ heroId, level, items }: SeenHero): HeroStats {
  const { round, min } = Math;
  const known = sharedHeroRegistry.get(heroId ?? '')?.baseStats;
  const base = known ?? UNKNOWN_HERO;
  const steps = levelGrowthFactor(level, undefined);
  const bag = bagOf(items);
  const worn = (stat: keyof ItemDefinition['stats']) =>
    bag.reduce((sum, { stats }) => sum + (stats[stat] ?? 0), 0);
  // Growth is read from the registry entry and not from the fallback, so an unknown hero without
  // items has 60 ad at every level.
  const grown = (stat: 'ad' | 'armor' | 'mr') =>
    round(base[stat] + (known?.[`${stat}Growth`] ?? 0) * steps + worn(stat));
  // Level growth and item attack speed are added before they multiply the base: 0.66 with no
  // growth and 0.5 from items gives 0.99. Flat move speed comes before the percentage, so 340 + 45
  // with 5% more gives 404.
  return {
    ad: grown('ad'),
    ap: round(worn('ap')),
    armor: grown('armor'),
    mr: grown('mr'),
    as: min(MOST.as, base.as * (1 + (base.asGrowth ?? UNKNOWN_HERO.asGrowth) * steps + worn('as'))),
    critPct: min(MOST.critPct, round(worn('crit') * 100)),
    ms: round((base.ms + worn('ms')) * (1 + worn('msPct'))),
    cdrPct: min(MOST.cdrPct, round(worn('cdr') * 100)),
  };
}

/**
 * The stats of a turret, which follow from what a match tells about it. Only the short bonus after several heroes have
 * broken a plate together is missing.
 */
export function turretStats(
  { turretTier: tier = 'T1', turretPlates: platesRemaining = 0 }: SeenTurret,
  { modeId, matchTimeSec }: Pick<HudSnapshot, 'modeId' | 'matchTimeSec'>,
): Pick<HeroStats, 'ad' | 'ap' | 'armor' | 'mr' | 'ms'> {
  const mode = getModeRules(modeId);
  const { ad: baseAd, armor: baseArmor, mr: baseMr } = TURRET_TIER_STATS[tier];
  // Filled in place by computeTurretDefenses, which therefore has to run before these fields are
  // read below.
  const now: TurretDefenses = { armor: 0, mr: 0, ad: 0, fortified: false };
  const base = { baseAd, baseArmor, baseMr, tier };
  computeTurretDefenses(base, matchTimeSec, mode.turretFortifyDurationSec, now);
  const plates = brokenPlateArmor({ tier, platesRemaining }, mode, matchTimeSec);
  const { round } = Math;
  return { ad: round(now.ad), ap: 0, armor: round(now.armor + plates), mr: round(now.mr + plates), ms: 0 };
}

export function estimateTotalExperience(
  { level, cs, kills, assists }: Pick<InterpolatedUnit, 'level' | 'cs' | 'kills' | 'assists'>,
  matchTimeSec: number,
): number {
  const reached = clamp(level, 1, HERO_LEVEL_CAP);
  // The levels cost 280, 380, 480 and so on, so a hero at level 3 has 2 × (280 + 50) = 660 behind
  // it.
  const completed = (reached - 1) * (280 + 50 * (reached - 2));
  const earned = Math.round(14 * cs + 75 * kills + 35 * assists + 2 * (matchTimeSec % 60));
  // The part earned since the last level is capped: at level 18, 999 cs would give 13,986, but
  // only 260 + 80 × 18 = 1700 counts.
  return completed + Math.min(260 + 80 * reached, earned);
}

/** All heroes of the match, including those out of sight, in the order of their lanes. */
export function heroesOf({
  rosterHeroes,
  units,
}: Pick<HudSnapshot, 'rosterHeroes' | 'units'>): InterpolatedUnit[] {
  return rosterHeroes?.length ? rosterHeroes : units.filter(({ kind }) => kind === 'hero');
}
