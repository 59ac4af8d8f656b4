/*
 * Sums up the enemies of one hero as a set of counters and gold figures, on which the choice of
 * items can rest. A single pass over the heroes adds up the gold of both sides and hands each
 * enemy to a helper, which raises counters from the hero's profile and from a table of trait
 * rules. The counters overlap, so one enemy can appear under several of them. The check for an
 * enemy who is far ahead needs only the finished census, not the world.
 */
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The composition of the enemy team, used for choosing items. */
export interface EnemyCensus {
  ownTurrets: number;
  /** How much more gold the own team has earned. */
  goldLead: number;

  // Number of enemy heroes by damage type and abilities.
  ap: number;
  ad: number;
  tanks: number;
  assassins: number;
  hardCc: number;

  // Number of enemy heroes by purchased items.
  armored: number;
  magicResistant: number;
  healthy: number;
  critical: number;
  sustained: number;

  /** The enemy who has earned the most. */
  richest: Unit | undefined;
  averageGold: number;
}

/**
 * These names double as counter fields of the census, because `countEnemy` raises `census[trait]`.
 * A new trait therefore needs a number field of the same name.
 */
type Trait = 'armored' | 'magicResistant' | 'healthy' | 'critical' | 'sustained';

/** A trait is recognised by a stat, or by an item that will soon increase it. */
interface TraitRule {
  trait: Trait;
  showsIn: (stats: Unit['stats']) => boolean;
  items: ReadonlySet<string>;
}

/**
 * An item may stand in several sets: an enemy with only `i_spirit_armor` counts as magic
 * resistant, healthy and sustained.
 */
const TRAITS: readonly TraitRule[] = [
  {
    trait: 'armored',
    showsIn: ({ armor }) => armor >= 92,
    items: new Set([
      'i_boot_tabi',
      'i_chain',
      'i_warden',
      'i_sun',
      'i_thorn',
      'i_rand',
      'i_iceheart',
      'i_gargoyle',
      'i_ga',
    ]),
  },
  {
    trait: 'magicResistant',
    showsIn: ({ mr }) => mr >= 76,
    items: new Set([
      'i_boot_merc',
      'i_null',
      'i_neg',
      'i_hexdrinker',
      'i_maw',
      'i_banshee',
      'i_spirit_armor',
      'i_wits',
      'i_locket',
    ]),
  },
  {
    trait: 'healthy',
    showsIn: ({ maxHp }) => maxHp >= 2200,
    items: new Set(['i_belt', 'i_wm', 'i_sun', 'i_trinity', 'i_bc', 'i_spirit_armor']),
  },
  {
    trait: 'critical',
    showsIn: ({ crit }) => crit >= 0.2,
    items: new Set([
      'i_ie',
      'i_gale_fan',
      'i_hurricane',
      'i_shiv',
      'i_bow',
      'i_collector',
      'i_cloak',
      'i_zeal',
    ]),
  },
  {
    trait: 'sustained',
    showsIn: ({ omnivamp }) => omnivamp > 0.05,
    items: new Set(['i_bt', 'i_botrk', 'i_msci', 'i_vamp', 'i_hydra', 'i_spirit_armor']),
  },
];

export function takeEnemyCensus({ heroes, allStructures }: World, hero: Unit): EnemyCensus {
  const census: EnemyCensus = {
    ownTurrets: allStructures.filter(
      ({ kind, alive, team }) => kind === 'turret' && alive && team === hero.team,
    ).length,
    goldLead: 0,
    ap: 0,
    ad: 0,
    tanks: 0,
    assassins: 0,
    hardCc: 0,
    armored: 0,
    magicResistant: 0,
    healthy: 0,
    critical: 0,
    sustained: 0,
    richest: undefined,
    averageGold: 0,
  };
  let enemies = 0;
  let enemyGold = 0;
  for (const unit of heroes) {
    if (unit.team === hero.team) {
      census.goldLead += unit.totalGoldEarned;
      continue;
    }
    enemies++;
    enemyGold += unit.totalGoldEarned;
    // On a tie the earlier hero stays. While no enemy has earned gold, `richest` remains
    // undefined.
    if (unit.totalGoldEarned > (census.richest?.totalGoldEarned ?? 0)) census.richest = unit;
    countEnemy(census, unit);
  }
  // Until here `goldLead` held the own team's sum: 9000 against 10500 becomes -1500.
  census.goldLead -= enemyGold;
  census.averageGold = enemyGold / Math.max(1, enemies);
  return census;
}

function countEnemy(census: EnemyCensus, { heroId = '', stats, inventory }: Unit): void {
  const profile = BotHeroProfiles.get(heroId);
  if (profile?.damageProfile === 'ap') census.ap++;
  if (profile?.damageProfile === 'ad') census.ad++;
  if (profile?.archetype === 'tank') census.tanks++;
  if (profile?.archetype === 'assassin') census.assassins++;
  if (profile?.hasHardCc) census.hardCc++;
  for (const { trait, showsIn, items } of TRAITS) {
    // Two matching items, or an item and the stat together, still count the enemy once per trait.
    if (showsIn(stats) || inventory.some((held) => held && items.has(held.itemId))) census[trait]++;
  }
}

/**
 * The average includes the richest enemy too. With four enemies at 5000, a fifth at 6000 is not
 * fed (5200 + 950 = 6150), but one at 6200 is (5240 + 950 = 6190).
 */
const FED_LEAD = 950;
const FED_KILLS = 3;
const FED_RATIO = 1.5;

/** The enemy who is far stronger than the others. */
export function findFedEnemy({ richest, averageGold }: EnemyCensus): Unit | undefined {
  if (!richest) return undefined;
  const { totalGoldEarned, kills, deaths } = richest;
  // Kills can decide without the gold: 3 kills and 2 deaths suffice (3 >= 3), 4 kills and 3 deaths
  // do not (4 < 4.5).
  const isFed =
    totalGoldEarned >= averageGold + FED_LEAD ||
    (kills >= FED_KILLS && kills >= FED_RATIO * Math.max(1, deaths));
  return isFed ? richest : undefined;
}
