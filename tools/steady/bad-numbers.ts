/**
 * Not checked: definitions shared by all units, and orders as players sent them, which may contain anything.
 */
const FOREIGN: ReadonlySet<string> = new Set(['heroDef', 'def', 'recastBaseDef', 'cmd']);
const DEEPEST = 5;

/**
 * Finds a field that should be a number but is not, such as "stats.armor NaN". Infinity is allowed for times
 * and masses, but not for positions, health and gold.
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
