/*
 * Works out the stat table of a hero at one level, with what the hero has alone kept apart from
 * what the page adds. previewHeroStats gathers a pair of own and added values per stat, and row
 * rounds the pair and turns it into text.
 */
import { levelGrowthFactor, statAtLevel } from '#core/combat/stat-growth';
import type { InscriptionStats } from '#core/model/inscriptions';
import type { UnitBaseStats } from '#core/model/unit-stats';
import type { TextPair } from '#shared/text/text-pair';

export interface PreviewRow {
  label: TextPair;
  total: string;
  /** Empty if the page does not change this stat. */
  bonus: string;
}

interface Preview {
  level: number;
  stats: InscriptionStats;
  shards: readonly string[];
}

/**
 * The stats of a hero without items, including inscriptions and shards. Adaptive force and cooldown reduction
 * are not included.
 */
export function previewHeroStats(base: UnitBaseStats, { level, stats, shards }: Preview): PreviewRow[] {
  const { hp = 0, ad = 0, ap = 0, as = 0, armor = 0, mr = 0, msPct = 0 } = stats;
  const grown = (value: number, growth?: number) => statAtLevel(value, growth, level, base.growthCurve);
  // The first shard is skipped because it matters for attack speed alone, further down. For
  // example, ['as', 'armor', 'armor'] counts two armor shards, which add 12.
  const shardsOf = (kind: string) => shards.slice(1).filter((shard) => shard === kind).length;
  // Grows evenly from 15 at level 1 to 140 at level 18: 15 + 125 × 17 / 17.
  const shardHp = shards[2] === 'hp' ? Math.round(15 + (125 * (level - 1)) / 17) : 0;
  const asShare = 1 + (base.asGrowth ?? 0) * levelGrowthFactor(level, base.growthCurve);
  const ownAs = round(base.as * asShare, 2);
  // Bonuses are shares of the base attack speed and add up with growth instead of multiplying it.
  // With base 0.65 at no growth, 0.1 from inscriptions and 0.1 from the shard, the total is 0.65 ×
  // 1.2 = 0.78, so the bonus is 0.13.
  const totalAs = round(base.as * (asShare + as + (shards[0] === 'as' ? 0.1 : 0)), 2);
  const ownMs = Math.round(base.ms);
  return [
    row(['生命', 'HP'], [grown(base.hp, base.hpGrowth), hp + shardHp], 0),
    row(['物攻', 'AD'], [grown(base.ad, base.adGrowth), ad], 1),
    row(['法强', 'AP'], [0, ap], 1),
    row(['攻速', 'AS'], [ownAs, totalAs - ownAs], 2),
    row(['护甲', 'ARM'], [grown(base.armor, base.armorGrowth), armor + 6 * shardsOf('armor')], 1),
    row(['魔抗', 'MR'], [grown(base.mr, base.mrGrowth), mr + 8 * shardsOf('mr')], 1),
    row(['移速', 'MS'], [ownMs, Math.round(base.ms * (1 + msPct)) - ownMs], 0),
  ];
}

function row(label: PreviewRow['label'], [own, added]: [number, number], decimals: number): PreviewRow {
  const write = (value: number) => (decimals === 2 ? value.toFixed(2) : String(round(value, decimals)));
  // Both parts are rounded before they are added, so the total matches the figures on screen. At
  // one decimal, 60.04 and 5.04 give 60 + 5 = 65, where rounding the sum would give 65.1.
  const bonus = round(added, decimals);
  return { label, total: write(round(own, decimals) + bonus), bonus: bonus > 0 ? `+${write(bonus)}` : '' };
}

function round(value: number, decimals: number): number {
  return Math.round(value * 10 ** decimals) / 10 ** decimals;
}
