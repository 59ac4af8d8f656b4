/*
 * Builds the compact list of status icons that is sent with a unit. Living heroes get experience,
 * crowd control, recast windows, hero specials and then their buffs, followed by item badges,
 * which dead heroes keep; other units get a few marks while alive. The helpers append to one
 * shared list, so the order of the calls is the order on the wire. Limits and duplicate checks
 * look at what that list already holds, which is why the calls cannot be rearranged freely.
 */
import { type BuffIconEntry, buffKeyToIconId, getBuffIcon } from '#core/catalogs/status-icons';
import { holdsPioneerEye } from '#core/jungle/epic/siege-pioneer';
import { SKILL_KEYS } from '#core/model/basics';
import type { BuffEntry } from '#core/model/buffs';
import type { CcType } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import { appendItemSlotBadges } from '#shared/projection/item-badges';
import { isOwnLeap } from '#shared/projection/unit-status';
import type { WireBuff } from '#shared/wire/entity-record';
import {
  BUFF_ICON_CANNON_MODE,
  BUFF_ICON_CC_BASE,
  BUFF_ICON_FROST,
  BUFF_ICON_RECAST_BASE,
  BUFF_ICON_XP,
  CC_ICON_PRIORITY,
  RECAST_WINDOW_SEC,
  XP_LEVEL_THRESHOLDS,
} from '#shared/wire/id-tables';
import { quantizeBuffDuration, quantizeFifths, quantizeHalves } from '#shared/wire/quantizers';

/** States about to expire are not shown. */
const TOO_SHORT_SEC = 0.05;
/**
 * Includes the frost entry, which is added before the buffs.
 */
const MOST_OF_OTHERS = 3;
/**
 * Counted from where appendStates begins, so experience, crowd control and recasts do not use up
 * places.
 */
const MOST_OF_HEROES = 10;

const ICON_HEADSHOTS = 28;
const ICON_PIONEER_EYE = 145;
const ICON_SPELLBLADE = 33;
const ICON_ALLY_SPRING = 45;
const ICON_BARON_MINION = 77;
const ICON_SUPER_MINION = 78;

/**
 * The position in the list serves both as rank, lower being stronger, and as offset of the icon
 * id. Reordering CC_ICON_PRIORITY therefore changes the format.
 */
const CC_PRIORITY: ReadonlyMap<CcType, number> = new Map(
  CC_ICON_PRIORITY.map((type, index) => [type, index]),
);
/** Shields that no buff accompanies. */
const SHOWN_SHIELDS: ReadonlySet<string> = new Set(['lyra_w_ribbon', 'lyra_r_ward']);
const STACKING_RUNES = [
  { runeId: 'r_k_conq', iconId: 31, most: 12 },
  { runeId: 'r_k_tempo', iconId: 32, most: 6 },
];

/** A unit's status icons in display order, which is part of the format. */
export function unitToWireBuffs(unit: Unit, now: number): WireBuff[] {
  const list: WireBuff[] = [];
  if (unit.kind !== 'hero') {
    if (unit.alive) appendMarks(unit, now, list);
    return list;
  }
  if (unit.alive) {
    appendExperience(unit, list);
    appendCrowdControl(unit, now, list);
    appendRecasts(unit, now, list);
    appendHeroSpecials(unit, now, list);
    appendStates(unit, now, list);
  }
  appendItemSlotBadges(unit, list);
  return list;
}

// ---------------------------------------------------------------- other units

function appendMarks(unit: Unit, now: number, list: WireBuff[]): void {
  appendFrost(unit, now, list);
  const { buffs } = unit;
  for (let i = 0; i < buffs.length && list.length < MOST_OF_OTHERS; i++) {
    const buff = buffs[i]!;
    const iconId = buffKeyToIconId(buff.key);
    if (iconId === undefined || !isShownOn(unit, iconId)) continue;
    const left = buff.expireAt - now;
    if (left <= TOO_SHORT_SEC) continue;
    // A buff without end is sent as 0, since infinity has no quantized value.
    list.push({ iconId, remDeci: left === Infinity ? 0 : quantizeFifths(left), stacks: stackByte(buff) });
  }
}

/**
 * Marks are shown on any unit. The other icons listed here are exceptions for minions and, in one
 * case, summons.
 */
function isShownOn({ kind }: Unit, iconId: number): boolean {
  if (getBuffIcon(iconId)?.isMark) return true;
  if (iconId === ICON_ALLY_SPRING) return kind === 'minion' || kind === 'summon';
  return kind === 'minion' && (iconId === ICON_BARON_MINION || iconId === ICON_SUPER_MINION);
}

function appendFrost({ frostStacks, frostExpireAt }: Unit, now: number, list: WireBuff[]): void {
  // Written as a negation so that a missing value, which fails any comparison, also ends here.
  if (!(frostStacks > 0 && now < frostExpireAt)) return;
  const remDeci = quantizeFifths(frostExpireAt - now);
  list.push({ iconId: BUFF_ICON_FROST, remDeci, stacks: Math.min(4, frostStacks) });
}

// ---------------------------------------------------------------- heroes

function appendExperience({ level, xp }: Unit, list: WireBuff[]): void {
  let percent = 100;
  // Beyond the last threshold there is no next level, so the bar stays full. With thresholds of 0
  // and 280, 140 experience gives 50; the result is kept between 0 and 100.
  if (level < XP_LEVEL_THRESHOLDS.length) {
    const from = XP_LEVEL_THRESHOLDS[Math.max(0, level - 1)]!;
    const to = XP_LEVEL_THRESHOLDS[Math.max(1, level)]!;
    percent = Math.min(100, Math.max(0, Math.round(((xp - from) / Math.max(1, to - from)) * 100)));
  }
  list.push({ iconId: BUFF_ICON_XP, remDeci: 0, stacks: percent });
}

/** The strongest crowd control; the longest one in a tie. */
function appendCrowdControl(unit: Unit, now: number, list: WireBuff[]): void {
  const { ccs } = unit;
  // One past the weakest rank, so the first effect that qualifies wins.
  let best = CC_ICON_PRIORITY.length;
  let left = 0;
  let whole = 0;
  for (let i = 0; i < ccs.length; i++) {
    const cc = ccs[i]!;
    const remaining = cc.expiresAt - now;
    const priority = CC_PRIORITY.get(cc.type);
    // Types outside the priority list have no icon, and a hero's own leap is not shown as crowd
    // control.
    if (priority === undefined || remaining <= TOO_SHORT_SEC || isOwnLeap(cc, unit)) continue;
    // A weaker effect loses however long it lasts. At equal rank and equal time the earlier entry
    // stays.
    if (priority > best || (priority === best && remaining <= left)) continue;
    best = priority;
    left = remaining;
    // Never less than the time left, or the bar would start more than full.
    whole = Math.max(remaining, cc.expiresAt - cc.appliedAt);
  }
  // Qualifying effects last longer than TOO_SHORT_SEC, so 0 means that none was found.
  if (left === 0) return;
  list.push({
    iconId: BUFF_ICON_CC_BASE + best,
    remDeci: quantizeFifths(left),
    stacks: Math.min(255, Math.max(2, Math.round(whole * 10))),
  });
}

function appendRecasts({ skills, spells }: Unit, now: number, list: WireBuff[]): void {
  for (let slot = 0; skills && slot < SKILL_KEYS.length; slot++) {
    const { recastKey, recastExpireAt } = skills[SKILL_KEYS[slot]!];
    if (!recastKey || !recastExpireAt) continue;
    const left = recastExpireAt - now;
    if (left > TOO_SHORT_SEC) {
      // For a key without a known window, 3 s are assumed, or the time left if that is longer.
      appendWindow(slot, left, RECAST_WINDOW_SEC.get(recastKey) ?? Math.max(3, left), list);
    }
  }
  for (let slot = 0; spells && slot < 2; slot++) {
    const spell = spells[slot];
    if (spell?.spellId !== 's_snowball' || !spell.markTargetId || !spell.markExpireAt) continue;
    const left = spell.markExpireAt - now;
    if (left > TOO_SHORT_SEC) appendWindow(FIRST_SPELL_SLOT + slot, left, 3, list);
  }
}

/**
 * Unlike crowd control, the whole window is sent in fifths of a second, between 5 (1 s) and 255
 * (51 s).
 */
function appendWindow(index: number, left: number, windowSec: number, list: WireBuff[]): void {
  list.push({
    iconId: BUFF_ICON_RECAST_BASE + index,
    // Limited so that rounding to fifths of a second does not show more than the full duration.
    remDeci: Math.max(1, quantizeFifths(left - 0.0001)),
    stacks: Math.min(255, Math.max(5, Math.round(windowSec * 5))),
  });
}

function appendHeroSpecials(unit: Unit, now: number, list: WireBuff[]): void {
  const { heroId, customState } = unit;
  const { chilingCannonMode, shenqiuHeadshotCount = 0, pioneerEyeExpireAt = 0 } = customState;
  if (heroId === 'chiling' && chilingCannonMode) {
    list.push({ iconId: BUFF_ICON_CANNON_MODE, remDeci: 0, stacks: 1 });
  }
  if (heroId === 'shenqiu' && shenqiuHeadshotCount > 0) {
    list.push({ iconId: ICON_HEADSHOTS, remDeci: 0, stacks: Math.min(6, shenqiuHeadshotCount) });
  }
  // The helper decides whether the eye is held; the expiry read above just supplies the remaining
  // time.
  if (holdsPioneerEye(unit, now)) {
    const remDeci = quantizeBuffDuration(pioneerEyeExpireAt - now, getBuffIcon(ICON_PIONEER_EYE)!);
    list.push({ iconId: ICON_PIONEER_EYE, remDeci, stacks: 1 });
  }
}

/** At most ten of the hero's buffs and debuffs: first marks, then objectives, then others. */
function appendStates(unit: Unit, now: number, list: WireBuff[]): void {
  // Marks where this section begins. Both the limit of ten and the search for duplicates start
  // here, not at the head of the list.
  const start = list.length;
  const end = start + MOST_OF_HEROES;
  appendFrost(unit, now, list);
  // Shields come before the buffs, so a buff with the same icon is later skipped as a duplicate.
  appendShownShields(unit, now, list, start);
  appendBuffsOf('marks', unit, now, list, start);
  appendBuffsOf('objectives', unit, now, list, start);
  appendBuffsOf('rest', unit, now, list, start);

  const { runeState, spellbladeReadyUntil } = unit;
  if (list.length < end && spellbladeReadyUntil > now) {
    list.push({ iconId: ICON_SPELLBLADE, remDeci: quantizeHalves(spellbladeReadyUntil - now), stacks: 1 });
  }
  for (const { runeId, iconId, most } of STACKING_RUNES) {
    const stacks = runeState?.stacks.get(runeId) ?? 0;
    if (list.length >= end || stacks <= 0) continue;
    // Stacks without a timer are sent with no time left instead of being dropped.
    const remDeci = quantizeHalves((runeState?.timers.get(runeId) ?? now) - now);
    list.push({ iconId, remDeci, stacks: Math.min(most, stacks) });
  }
}

function appendShownShields({ shields }: Unit, now: number, list: WireBuff[], start: number): void {
  for (let i = 0; i < shields.length && list.length < start + MOST_OF_HEROES; i++) {
    const { key, amount, expireAt } = shields[i]!;
    // Used-up shields are skipped even before they expire.
    if (!key || !SHOWN_SHIELDS.has(key) || !(amount > 0) || !(expireAt > now)) continue;
    const icon = getBuffIcon(buffKeyToIconId(key) ?? 0);
    if (!icon || isListed(list, start, icon.iconId)) continue;
    list.push({ iconId: icon.iconId, remDeci: quantizeBuffDuration(expireAt - now, icon), stacks: 1 });
  }
}

type BuffGroup = 'marks' | 'objectives' | 'rest';

function appendBuffsOf(
  group: BuffGroup,
  { buffs }: Unit,
  now: number,
  list: WireBuff[],
  start: number,
): void {
  // Goes through all buffs once per group, which sorts the groups without copying the array and
  // keeps the unit's own order inside each. Of several buffs with the same icon, the first that is
  // not too short is shown, even if a later one lasts longer.
  for (let i = 0; i < buffs.length && list.length < start + MOST_OF_HEROES; i++) {
    const buff = buffs[i]!;
    const icon = getBuffIcon(buffKeyToIconId(buff.key) ?? 0);
    if (!icon || groupOf(icon) !== group || isListed(list, start, icon.iconId)) continue;
    const left = buff.expireAt - now;
    if (left <= TOO_SHORT_SEC) continue;
    list.push({ iconId: icon.iconId, remDeci: quantizeBuffDuration(left, icon), stacks: stackByte(buff) });
  }
}

function groupOf({ isMark, category }: BuffIconEntry): BuffGroup {
  // Being a mark outranks the category, so a mark from an objective is listed with the marks.
  if (isMark) return 'marks';
  return category === 'objective' ? 'objectives' : 'rest';
}

function isListed(list: readonly WireBuff[], start: number, iconId: number): boolean {
  for (let i = start; i < list.length; i++) if (list[i]!.iconId === iconId) return true;
  return false;
}

/**
 * Fits the count into one byte; a buff with 0 stacks is shown as 1.
 */
function stackByte({ stacks }: BuffEntry): number {
  return Math.min(255, Math.max(1, stacks));
}
