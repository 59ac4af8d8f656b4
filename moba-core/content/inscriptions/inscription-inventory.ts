import {
  INSCRIPTION_CATALOG,
  INSCRIPTION_COLORS,
  INSCRIPTION_SLOTS_PER_COLOR,
} from '#core/catalogs/inscription-catalog';
import { isInscriptionLevel, toPlainNumber } from '#core/catalogs/inscription-page';
import type {
  InscriptionColor,
  InscriptionInventory,
  InscriptionPage,
  InscriptionSlot,
} from '#core/model/inscriptions';

// A player owns ten copies of every inscription and upgrades them with dust. The functions here never
// change their arguments; results contain new records.

export const INSCRIPTION_START_DUST = 32000;

const COPIES = 10;
const MAX_LEVEL = 5;

/** Dust needed to raise a copy from this level to the next. */
export const INSCRIPTION_DUST_STEP_COST: Readonly<Record<number, number>> = {
  1: 40,
  2: 160,
  3: 400,
  4: 1000,
};

/** Dust spent on a copy of this level; a reset refunds all of it. */
export const INSCRIPTION_DUST_VALUE: Readonly<Record<number, number>> = {
  1: 0,
  2: 40,
  3: 200,
  4: 600,
  5: 1600,
};

/** Inscriptions that a new player owns at level 5. */
export const STARTER_INSCRIPTION_IDS: readonly string[] = [
  'ins_r_posha',
  'ins_b_taying',
  'ins_g_ruisun',
  'ins_r_chiyue',
  'ins_r_wuji',
  'ins_b_zhuifeng',
  'ins_b_shixue',
  'ins_r_xuanyan',
  'ins_b_lunzhuan',
  'ins_g_lingmou',
  'ins_r_zhenming',
  'ins_b_runyuan',
  'ins_g_xuankong',
  'ins_g_chengming',
];

const PARTLY_UPGRADED_IDS: readonly string[] = ['ins_r_yanhuo', 'ins_b_jiling', 'ins_g_lingwen'];

export function createDefaultInscriptionInventory(): InscriptionInventory {
  return Object.fromEntries(INSCRIPTION_CATALOG.map(({ id }) => [id, defaultLevels(id)]));
}

function defaultLevels(id: string): number[] {
  if (STARTER_INSCRIPTION_IDS.includes(id)) return allAt(MAX_LEVEL);
  return PARTLY_UPGRADED_IDS.includes(id) ? [5, 5, 5, 3, 3, 3, 1, 1, 1, 1] : allAt(1);
}

/** Rebuilds an inventory from untrusted stored data; missing or malformed parts get defaults. */
export function sanitizeInscriptionInventory(stored: unknown): InscriptionInventory {
  const record = typeof stored === 'object' && stored !== null ? (stored as Record<string, unknown>) : {};
  const inventory: Record<string, readonly number[]> = {};
  for (const { id } of INSCRIPTION_CATALOG) {
    const levels = Object.hasOwn(record, id) ? record[id] : undefined;
    inventory[id] = Array.isArray(levels) ? sanitizeLevels(levels) : defaultLevels(id);
  }
  return inventory;
}

function sanitizeLevels(levels: readonly unknown[]): number[] {
  const kept = Array.from({ length: COPIES }, (_, index) => {
    const level = toPlainNumber(levels[index]);
    return isInscriptionLevel(level) ? level : 1;
  });
  return bestFirst(kept);
}

/** Level of the player's n-th best copy. Beyond the last copy, the level of the worst one. */
export function getOwnedInscriptionLevel(inventory: InscriptionInventory, id: string, n: number): number {
  const levels = ownLevels(inventory, id);
  return levels[Math.min(n, levels.length - 1)] ?? 1;
}

/** Sets the page to the levels the player owns: the first use of an inscription gets the best copy. */
export function applyInscriptionInventoryToPage(
  page: InscriptionPage,
  inventory: InscriptionInventory,
): InscriptionPage {
  const used = new Map<string, number>();
  const fitColor = (color: InscriptionColor): (InscriptionSlot | null)[] =>
    Array.from({ length: INSCRIPTION_SLOTS_PER_COLOR }, (_, index) => {
      const slot = page[color]?.[index];
      if (!slot) return null;
      const n = used.get(slot.id) ?? 0;
      used.set(slot.id, n + 1);
      return { id: slot.id, level: getOwnedInscriptionLevel(inventory, slot.id, n) };
    });
  return { red: fitColor('red'), blue: fitColor('blue'), green: fitColor('green') };
}

export interface InscriptionMaxCost {
  totalCost: number;
  /** Copies to raise. */
  count: number;
  byInscription: { id: string; neededCopies: number; cost: number }[];
}

/** What it takes to have every slot of the page at level 5. */
export function computeInscriptionMaxCost(
  page: InscriptionPage,
  inventory: InscriptionInventory,
): InscriptionMaxCost {
  const result: InscriptionMaxCost = { totalCost: 0, count: 0, byInscription: [] };
  for (const [id, neededCopies] of inscriptionCopiesInUse([page])) {
    const levels = ownLevels(inventory, id);
    let cost = 0;
    for (let n = 0; n < Math.min(neededCopies, COPIES); n++) {
      const level = levels[n] ?? 1;
      if (level >= MAX_LEVEL) continue;
      cost += costToMax(level);
      result.count++;
    }
    if (cost === 0) continue;
    result.totalCost += cost;
    result.byInscription.push({ id, neededCopies, cost });
  }
  return result;
}

/** For each inscription, the highest number of slots that a single page fills with it. */
export function inscriptionCopiesInUse(pages: readonly InscriptionPage[]): Map<string, number> {
  const inUse = new Map<string, number>();
  for (const page of pages) {
    const ids = INSCRIPTION_COLORS.flatMap((color) => page[color] ?? []).flatMap((slot) => slot?.id ?? []);
    for (const id of new Set(ids)) {
      inUse.set(id, Math.max(inUse.get(id) ?? 0, ids.filter((other) => other === id).length));
    }
  }
  return inUse;
}

export interface InscriptionUpgrade {
  ok: true;
  inventory: InscriptionInventory;
  dust: number;
  spent: number;
  upgradedCount: number;
}

export interface InscriptionUpgradeRefusal {
  ok: false;
  reason: 'already_max' | 'insufficient_dust';
  /** Dust that the whole request takes. */
  needed: number;
}

export type InscriptionUpgradeMode = 'step' | 'max_one' | 'max_all';

/** Upgrades the best unfinished copy by one level or to the maximum, or all copies to the maximum. */
export function upgradeInscriptionCopies(
  inventory: InscriptionInventory,
  dust: number,
  id: string,
  mode: InscriptionUpgradeMode,
): InscriptionUpgrade | InscriptionUpgradeRefusal {
  const levels = ownLevels(inventory, id);
  const unfinished = levels.filter((level) => level < MAX_LEVEL);
  const best = unfinished[0];
  if (best === undefined) return { ok: false, reason: 'already_max', needed: 0 };

  const isSingle = mode === 'step' || mode === 'max_one';
  const cost = isSingle ? costOfOne(best, mode) : sumOf(unfinished, costToMax);
  if (dust < cost) return { ok: false, reason: 'insufficient_dust', needed: cost };
  const raised = isSingle
    ? replaceLevel(levels, best, mode === 'step' ? best + 1 : MAX_LEVEL)
    : allAt(MAX_LEVEL);
  return {
    ok: true,
    inventory: { ...inventory, [id]: raised },
    dust: dust - cost,
    spent: cost,
    upgradedCount: isSingle ? 1 : unfinished.length,
  };
}

function costOfOne(level: number, mode: InscriptionUpgradeMode): number {
  return mode === 'step' ? (INSCRIPTION_DUST_STEP_COST[level] ?? 0) : costToMax(level);
}

export interface InscriptionReset {
  ok: true;
  inventory: InscriptionInventory;
  dust: number;
  refunded: number;
  resetCount: number;
}

export interface InscriptionResetRefusal {
  ok: false;
  reason: 'already_lv1';
}

/** Resets the best copy, or all copies, to level 1 and refunds the dust. */
export function resetInscriptionCopies(
  inventory: InscriptionInventory,
  dust: number,
  id: string,
  mode: 'one' | 'all',
): InscriptionReset | InscriptionResetRefusal {
  const levels = ownLevels(inventory, id);
  const raised = levels.filter((level) => level > 1);
  const best = raised[0];
  if (best === undefined) return { ok: false, reason: 'already_lv1' };
  const reset = mode === 'one' ? [best] : raised;
  const refunded = sumOf(reset, dustValue);
  return {
    ok: true,
    inventory: { ...inventory, [id]: mode === 'one' ? replaceLevel(levels, best, 1) : allAt(1) },
    dust: dust + refunded,
    refunded,
    resetCount: reset.length,
  };
}

/** Resets every copy that no page needs. The best copies are kept, so no page loses a level. */
export function recycleInscriptionCopies(
  inventory: InscriptionInventory,
  dust: number,
  pages: readonly InscriptionPage[],
): InscriptionReset {
  const inUse = inscriptionCopiesInUse(pages);
  const kept: Record<string, readonly number[]> = {};
  const spare: number[] = [];
  for (const { id } of INSCRIPTION_CATALOG) {
    const levels = ownLevels(inventory, id);
    const needed = inUse.get(id) ?? 0;
    spare.push(...levels.slice(needed).filter((level) => level > 1));
    kept[id] = levels.fill(1, needed);
  }
  const refunded = sumOf(spare, dustValue);
  return { ok: true, inventory: kept, dust: dust + refunded, refunded, resetCount: spare.length };
}

export interface InscriptionPageUpgrade extends InscriptionUpgrade {
  /** The page with its new levels. */
  matrix: InscriptionPage;
}

/** Upgrades every copy that the page uses to level 5, or none when there is not enough dust. */
export function upgradeInscriptionsForPage(
  page: InscriptionPage,
  inventory: InscriptionInventory,
  dust: number,
): InscriptionPageUpgrade | InscriptionUpgradeRefusal {
  const { totalCost, count, byInscription } = computeInscriptionMaxCost(page, inventory);
  if (count === 0) return { ok: false, reason: 'already_max', needed: 0 };
  if (dust < totalCost) return { ok: false, reason: 'insufficient_dust', needed: totalCost };
  const raised: Record<string, readonly number[]> = { ...inventory };
  for (const { id, neededCopies } of byInscription) {
    raised[id] = bestFirst(
      ownLevels(inventory, id).map((level, index) => (index < neededCopies ? MAX_LEVEL : level)),
    );
  }
  return {
    ok: true,
    inventory: raised,
    matrix: applyInscriptionInventoryToPage(page, raised),
    dust: dust - totalCost,
    spent: totalCost,
    upgradedCount: count,
  };
}

/** The player's copies, best first; a missing inscription counts as ten copies of level 1. */
function ownLevels(inventory: InscriptionInventory, id: string): number[] {
  const levels = Object.hasOwn(inventory, id) ? inventory[id] : undefined;
  return levels?.length ? bestFirst(levels) : allAt(1);
}

function allAt(level: number): number[] {
  return new Array<number>(COPIES).fill(level);
}

function bestFirst(levels: readonly number[]): number[] {
  return [...levels].sort((a, b) => b - a);
}

function replaceLevel(levels: readonly number[], from: number, to: number): number[] {
  const next = [...levels];
  next[next.indexOf(from)] = to;
  return bestFirst(next);
}

function dustValue(level: number): number {
  return INSCRIPTION_DUST_VALUE[level] ?? 0;
}

function costToMax(level: number): number {
  return dustValue(MAX_LEVEL) - dustValue(level);
}

function sumOf(levels: readonly number[], value: (level: number) => number): number {
  return levels.reduce((sum, level) => sum + value(level), 0);
}
