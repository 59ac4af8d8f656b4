import type { DotKind } from '#core/model/damage';

/**
 * How damage over time is displayed when its source does not say so: keys that name a fire count as
 * burning, the shrinking ring as poison, everything else (bleeding, drains) as neither.
 */
export function dotKindFromSourceKey(sourceKey: string | undefined): DotKind | undefined {
  if (sourceKey === undefined) return undefined;
  if (sourceKey.includes('poison')) return 'poison';
  for (const mark of BURN_MARKS) if (sourceKey.includes(mark)) return 'burn';
  return undefined;
}

/** "red_burn_12", "elder_burn_3", "vagner_q_burn_7", "i_torment_burn", "s_ignite_5" and their like. */
const BURN_MARKS: readonly string[] = ['burn', 's_ignite', 'i_sun', 'i_bami', 'i_torment'];
