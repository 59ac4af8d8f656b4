/** Definitions that all units share, and orders as they were given: an odd flag in one counts as set or not. */
const FOREIGN: ReadonlySet<string> = new Set(['heroDef', 'def', 'recastBaseDef', 'cmd']);
const DEEPEST = 5;

/**
 * Where a record holds something that is no number where a number is meant: "stats.armor NaN". Infinity is fine where
 * a time or a mass is meant, but nowhere near places, health and gold.
 */
export function findBadNumber(record: object, depth = 0): string | undefined {
  const entries = record instanceof Map || record instanceof Set ? record.entries() : Object.entries(record);
  for (const [key, value] of entries) {
    if (typeof value === 'number') {
      if (Number.isNaN(value) || (!Number.isFinite(value) && FINITE.has(key))) return `${key} ${value}`;
    } else if (typeof value === 'object' && value !== null && depth < DEEPEST && !FOREIGN.has(key)) {
      const place = findBadNumber(value, depth + 1);
      if (place) return `${String(key)}.${place}`;
    }
  }
  return undefined;
}

const FINITE: ReadonlySet<string> = new Set([
  'x',
  'y',
  'z',
  'vx',
  'vy',
  'facing',
  'hp',
  'mp',
  'gold',
  'xp',
  'amount',
]);
