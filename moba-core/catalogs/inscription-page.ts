/*
 * Builds, checks, repairs, sums and describes inscription pages, which hold a row of slots for
 * each of three colours, with null for an empty slot. Stored data can be rebuilt slot by slot into
 * a full page, or a page can be checked as it stands and refused with a reason. The functions that
 * sum, count, group or describe treat a missing page as an empty one. Stat sums share one walk
 * over the filled slots, one scaling by level and one rounding at the end, and no state is kept
 * between calls.
 */
import {
  getInscription,
  getInscriptionStatInfo,
  INSCRIPTION_COLORS,
  INSCRIPTION_LEVEL_FACTORS,
  INSCRIPTION_SLOTS_PER_COLOR,
  INSCRIPTION_STAT_KEYS,
} from '#core/catalogs/inscription-catalog';
import type {
  InscriptionColor,
  InscriptionDefinition,
  InscriptionPage,
  InscriptionSlot,
  InscriptionStatKey,
  InscriptionStats,
  InscriptionSummaryLine,
} from '#core/model/inscriptions';
import type { PageValidation } from '#core/model/runes';

/** What the whole page gives: a block of stat modifiers. The totals are rounded, not the parts. */
export function computeInscriptionPageStats(page: InscriptionPage | null | undefined): InscriptionStats {
  const totals: InscriptionStats = {};
  forEachFilledSlot(page, (slot, inscription) => addStats(totals, inscription, slot.level));
  return roundStats(totals);
}

/** One line for each kind of inscription on the page, in order of first appearance. */
export function summarizeInscriptionPage(page: InscriptionPage | null | undefined): InscriptionSummaryLine[] {
  const groups = new Map<
    string,
    { name: string; count: number; min: number; max: number; stats: InscriptionStats }
  >();
  forEachFilledSlot(page, (slot, inscription) => {
    let group = groups.get(slot.id);
    if (!group) {
      group = { name: inscription.nameZh, count: 0, min: slot.level, max: slot.level, stats: {} };
      groups.set(slot.id, group);
    }
    group.count++;
    group.min = Math.min(group.min, slot.level);
    group.max = Math.max(group.max, slot.level);
    addStats(group.stats, inscription, slot.level);
  });
  // A Map yields its values in the order they were added, which is what keeps the lines in order
  // of first appearance. Levels 3 and 5 in one group are shown as "3-5", a single level as just
  // "5".
  return [...groups.values()].map(({ name, count, min, max, stats }) => ({
    label: `铭文·${name}×${count}(Lv.${min === max ? min : `${min}-${max}`})`,
    stats: roundStats(stats),
  }));
}

/**
 * Stops at the first problem, going colour by colour and slot by slot, and names it in the reason.
 * A row may be shorter than the limit and may contain gaps. Levels are not converted, so a level
 * stored as text is refused here although `sanitizeInscriptionPage` accepts it.
 */
export function validateInscriptionPage(page: InscriptionPage): PageValidation {
  for (const color of INSCRIPTION_COLORS) {
    const slots: unknown = page[color];
    if (!Array.isArray(slots) || slots.length > INSCRIPTION_SLOTS_PER_COLOR) {
      return { valid: false, reason: `inscription_${color}_length_invalid` };
    }
    for (const slot of slots as (InscriptionSlot | null | undefined)[]) {
      if (slot === null || slot === undefined) continue;
      const inscription = getInscription(slot.id);
      if (!inscription) return { valid: false, reason: `inscription_unknown_${slot.id}` };
      if (inscription.color !== color) {
        return { valid: false, reason: `inscription_color_mismatch_${slot.id}` };
      }
      if (!isInscriptionLevel(slot.level)) {
        return { valid: false, reason: `inscription_level_invalid_${slot.level}` };
      }
    }
  }
  return { valid: true };
}

/** Rebuilds a page from untrusted stored data and drops every slot that is not valid. */
export function sanitizeInscriptionPage(stored: unknown): InscriptionPage {
  return {
    red: sanitizeColor(stored, 'red'),
    blue: sanitizeColor(stored, 'blue'),
    green: sanitizeColor(stored, 'green'),
  };
}

/**
 * Returns a full row whatever was stored: a short or missing list is padded with null, and surplus
 * entries are dropped. An invalid slot becomes null in its own place, so the slots after it keep
 * their positions.
 */
function sanitizeColor(stored: unknown, color: InscriptionColor): (InscriptionSlot | null)[] {
  const slots = readMember(stored, color);
  return Array.from({ length: INSCRIPTION_SLOTS_PER_COLOR }, (_, index) => {
    const slot: unknown = Array.isArray(slots) ? slots[index] : null;
    const id = readMember(slot, 'id');
    const level = toPlainNumber(readMember(slot, 'level'));
    if (typeof id !== 'string' || getInscription(id)?.color !== color) return null;
    // A fresh object with only these two members, so stray stored members are left behind and the
    // page shares no slot with its source.
    return isInscriptionLevel(level) ? { id, level } : null;
  });
}

export function createEmptyInscriptionPage(): InscriptionPage {
  return { red: emptySlots(), blue: emptySlots(), green: emptySlots() };
}

/** An inscription, how many of it, and their level (5 when absent). */
export type InscriptionEntry = readonly [id: string, count: number, level?: number];

export function buildInscriptionPage(
  red: readonly InscriptionEntry[],
  blue: readonly InscriptionEntry[],
  green: readonly InscriptionEntry[],
): InscriptionPage {
  return {
    red: buildInscriptionColorSlots('red', red),
    blue: buildInscriptionColorSlots('blue', blue),
    green: buildInscriptionColorSlots('green', green),
  };
}

/** Fills ten slots with the entries in order; entries of other colours are skipped. */
export function buildInscriptionColorSlots(
  color: InscriptionColor,
  entries: readonly InscriptionEntry[],
): (InscriptionSlot | null)[] {
  const slots = emptySlots();
  let next = 0;
  for (const [id, count, level = 5] of entries) {
    if (getInscription(id)?.color !== color) continue;
    // Stops when the row is full, so entries of 6 and 9 fill six slots and then four. The level is
    // taken over as given, without a check.
    for (let n = 0; n < count && next < slots.length; n++) slots[next++] = { id, level };
  }
  return slots;
}

export const DEFAULT_INSCRIPTION_PAGE: InscriptionPage = buildInscriptionPage(
  [['ins_r_posha', 10]],
  [['ins_b_taying', 10]],
  [['ins_g_ruisun', 10]],
);

/** Stats of one inscription at a level; nothing for an unknown id. */
export function getInscriptionStatsAtLevel(id: string, level: number): InscriptionStats {
  const inscription = getInscription(id);
  if (!inscription) return {};
  const stats: InscriptionStats = {};
  addStats(stats, inscription, level);
  return roundStats(stats);
}

/**
 * Percentages are held as fractions and keep four decimals, while flat values keep two. For a
 * percentage, 0.13444 becomes 1344 / 10000 = 0.1344; a flat 2.678 becomes 268 / 100 = 2.68. A key
 * without stat info is treated as flat.
 */
export function roundInscriptionStat(key: InscriptionStatKey, value: number): number {
  const scale = getInscriptionStatInfo(key)?.isPct ? 10000 : 100;
  return Math.round(value * scale) / scale;
}

/** A stat for display: "+1.6%", "+12". */
export function formatInscriptionStatValue(key: InscriptionStatKey, value: number): string {
  // Multiplying by 1000 and dividing by 10 leaves one decimal of a percent: 0.096 becomes 96 and
  // then 9.6.
  if (getInscriptionStatInfo(key)?.isPct) return `+${Math.round(value * 1000) / 10}%`;
  return `+${Math.round(value * 10) / 10}`;
}

/**
 * Adds the levels without looking up the ids, so a slot with an unknown id counts here although it
 * adds nothing to the stats. The default page gives 30 × 5 = 150.
 */
export function sumInscriptionLevels(page: InscriptionPage | null | undefined): number {
  let total = 0;
  for (const color of INSCRIPTION_COLORS) {
    for (const slot of page?.[color] ?? []) total += slot?.level ?? 0;
  }
  return total;
}

export interface InscriptionSlotCounts {
  red: number;
  blue: number;
  green: number;
  total: number;
}

/**
 * Counts filled slots by the row they lie in, also without looking up the ids. The default page
 * gives 10 for each colour and a total of 30.
 */
export function countInscriptionSlots(page: InscriptionPage | null | undefined): InscriptionSlotCounts {
  const counts = { red: 0, blue: 0, green: 0, total: 0 };
  for (const color of INSCRIPTION_COLORS) {
    for (const slot of page?.[color] ?? []) {
      if (!slot) continue;
      counts[color]++;
      counts.total++;
    }
  }
  return counts;
}

export interface InscriptionGroup {
  id: string;
  color: InscriptionColor;
  count: number;
  minLevel: number;
  maxLevel: number;
}

/** The kinds of each colour, the most frequent first. */
export function groupInscriptionPage(
  page: InscriptionPage | null | undefined,
): Record<InscriptionColor, InscriptionGroup[]> {
  return { red: groupColor(page, 'red'), blue: groupColor(page, 'blue'), green: groupColor(page, 'green') };
}

/**
 * Groups by id alone, so one inscription at several levels forms one group: six at level 5 and
 * four at level 3 give a count of 10 with levels 3 to 5.
 */
function groupColor(page: InscriptionPage | null | undefined, color: InscriptionColor): InscriptionGroup[] {
  const groups = new Map<string, InscriptionGroup>();
  for (const slot of page?.[color] ?? []) {
    if (!slot) continue;
    const group = groups.get(slot.id);
    if (!group) {
      groups.set(slot.id, { id: slot.id, color, count: 1, minLevel: slot.level, maxLevel: slot.level });
      continue;
    }
    group.count++;
    group.minLevel = Math.min(group.minLevel, slot.level);
    group.maxLevel = Math.max(group.maxLevel, slot.level);
  }
  // The sort is stable, so kinds with equal counts stay in order of first appearance.
  return [...groups.values()].sort((a, b) => b.count - a.count);
}

/** The page in one line, such as "10破煞 · 10踏影 · 10锐隼". */
export function describeInscriptionPage(page: InscriptionPage | null | undefined, chinese = true): string {
  const groups = groupInscriptionPage(page);
  const parts: string[] = [];
  for (const color of INSCRIPTION_COLORS) {
    for (const group of groups[color]) {
      const inscription = getInscription(group.id);
      // Unknown ids are left out of the text. If nothing else is on the page, it reads like an
      // empty one.
      if (inscription) parts.push(group.count + (chinese ? inscription.nameZh : inscription.nameEn));
    }
  }
  if (parts.length > 0) return parts.join(' · ');
  return chinese ? '未装配铭文' : 'Empty Matrix';
}

/**
 * `Number.isInteger` refuses NaN and infinity as well as fractions, so the result of
 * `toPlainNumber` can be tested directly.
 */
export function isInscriptionLevel(level: unknown): level is number {
  return typeof level === 'number' && Number.isInteger(level) && level >= 1 && level <= 5;
}

/** Accepts a number or its text form; everything else becomes NaN. */
export function toPlainNumber(value: unknown): number {
  // The type test comes first because `Number` alone would turn null into 0 and true into 1, and
  // the latter would pass as a level.
  return typeof value === 'number' || typeof value === 'string' ? Number(value) : Number.NaN;
}

/**
 * Gives undefined for null and for anything that is not an object, so broken stored data reads as
 * absent instead of raising an error.
 */
function readMember(record: unknown, key: string): unknown {
  return typeof record === 'object' && record !== null ? (record as Record<string, unknown>)[key] : undefined;
}

/**
 * Creates a new array on each call, so that no two colours or pages share a row and filling one
 * cannot change another.
 */
function emptySlots(): (InscriptionSlot | null)[] {
  return new Array<InscriptionSlot | null>(INSCRIPTION_SLOTS_PER_COLOR).fill(null);
}

function forEachFilledSlot(
  page: InscriptionPage | null | undefined,
  visit: (slot: InscriptionSlot, inscription: InscriptionDefinition) => void,
): void {
  for (const color of INSCRIPTION_COLORS) {
    for (const slot of page?.[color] ?? []) {
      // Slots whose id is not in the catalog are passed over like empty ones, so callers always
      // receive a known inscription.
      const inscription = slot ? getInscription(slot.id) : undefined;
      if (slot && inscription) visit(slot, inscription);
    }
  }
}

function addStats(totals: InscriptionStats, inscription: InscriptionDefinition, level: number): void {
  // The catalog lists the values for level 5, and the factor scales them: with a factor of 0.6, a
  // value of 10 adds 6. A level without a factor counts in full.
  const factor = INSCRIPTION_LEVEL_FACTORS.get(level) ?? 1;
  for (const { key } of INSCRIPTION_STAT_KEYS) {
    const value = inscription.lv5Stats[key];
    // Zero and absent values add no key, so an empty page yields an empty object and not a list of
    // zeros.
    if (value) totals[key] = (totals[key] ?? 0) + value * factor;
  }
}

/**
 * Rounds in place and returns the same object, which is fine because the callers pass totals they
 * have just built. It belongs after the last addition, since rounding between additions would let
 * small errors pile up.
 */
function roundStats(stats: InscriptionStats): InscriptionStats {
  for (const { key } of INSCRIPTION_STAT_KEYS) {
    const value = stats[key];
    if (value !== undefined) stats[key] = roundInscriptionStat(key, value);
  }
  return stats;
}
