/*
 * Pins down the list of status icons that units send and how the HUD reads it back. Most cases
 * build a unit in a shared scenario, convert it at a fixed time and compare exact numbers, since
 * order, rounding and ids are all part of the format. The last group feeds such lists to the
 * decoder.
 */
import { describe, expect, it } from 'vitest';
import { BUFF_ICON_CATALOG, buffKeyToIconId } from '#core/catalogs/status-icons';
import type { BuffEntry } from '#core/model/buffs';
import type { CcEntry } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { scenario } from '#core/testing/scenario';
import { decodeWireBuffs } from '#shared/projection/hud-buffs';
import { unitToWireBuffs } from '#shared/projection/unit-buffs';
import type { HudBuffData } from '#shared/view/hud-buffs';

/**
 * Every expiry is given relative to this moment, so the cases do not depend on the match clock.
 */
const NOW = 100;
const match = scenario();
const hero = (set: Partial<Unit> = {}) => match.hero('blue', { set: { trinket: null, ...set } });
const buff = (key: string, leftSec = 5, stacks = 1) =>
  ({ key, expireAt: NOW + leftSec, stacks }) as BuffEntry;
/**
 * Takes the time left and the whole length; the start is worked back from them. With 1.01 left of
 * 3, the effect began at 98.01 and ends at 101.01.
 */
const cc = (type: CcEntry['type'], leftSec: number, wholeSec = leftSec) =>
  ({ type, appliedAt: NOW + leftSec - wholeSec, expiresAt: NOW + leftSec }) as CcEntry;
/** Rows of icon, remaining time and stacks, without the experience that every hero shows. */
const shown = (unit: Unit) =>
  unitToWireBuffs(unit, NOW)
    .filter(({ iconId }) => iconId !== 100)
    .map(({ iconId, remDeci, stacks }) => [iconId, remDeci, stacks]);

describe('status icons', () => {
  // Covers the middle of a level, experience beyond the next threshold, which is capped at 100,
  // and the highest level, which counts as full.
  it.each([
    [1, 140, 50],
    [1, 9999, 100],
    [18, 0, 100],
  ])('show the way to the next level: level %d with %d experience', (level, xp, percent) => {
    expect(unitToWireBuffs(hero({ level, xp }), NOW)[0]).toEqual({
      iconId: 100,
      remDeci: 0,
      stacks: percent,
    });
  });

  it('show the strongest crowd control, of equal ones the longest', () => {
    // The slow lasts longest but ranks lower. Of the stuns, 1.01 s beats 0.5 s and is rounded up
    // to 1.2 s, sent as 12; the whole 3 s are sent as 30.
    expect(
      shown(hero({ ccs: [cc('slow', 9), cc('stun', 0.5), cc('stun', 1.01, 3), cc('stun', 0.04)] })),
    ).toEqual([[60005, 12, 30]]);
    expect(shown(hero({ ccs: [cc('invulnerable', 3)] }))).toEqual([]);
  });

  it('show recast windows against their whole length', () => {
    const caster = match.hero('blue', { heroId: 'pk_jianxian', set: { buffs: [] } });
    // The tiny excess over one second would round up to 12 without the deduction in appendWindow.
    // The unknown key on R falls back to a window of 3 s, sent as 15 fifths.
    Object.assign(caster.skills!.W, { recastKey: 'vezore_w_swap', recastExpireAt: NOW + 1.00001 });
    Object.assign(caster.skills!.R, { recastKey: 'unheard_of', recastExpireAt: NOW + 1 });
    const mark = { spellId: 's_snowball', markTargetId: 9, markExpireAt: NOW + 2 };
    Object.assign(caster.spells![1]!, mark);
    expect(shown(caster).filter(([icon]) => icon! >= 59000)).toEqual([
      [59001, 10, 25],
      [59003, 10, 15],
      [59005, 20, 15],
    ]);
  });

  it('show how long the stacks of a rune last', () => {
    const stacker = hero();
    // Two more than the rune's limit, so the expected 12 shows the cap.
    stacker.runeState!.stacks.set('r_k_conq', 14);
    stacker.runeState!.timers.set('r_k_conq', NOW + 1.5);
    expect(shown(stacker)).toEqual([[31, 15, 12]]);
  });

  it('list marks, then objectives, then the rest, ten in all and each once', () => {
    // Marks and objectives are removed here, so whatever is left belongs to the last group and
    // must come after them.
    const others = BUFF_ICON_CATALOG.filter(({ isMark, category }) => !isMark && category !== 'objective');
    const buffs = [
      ...others.slice(0, 9).map(({ key }) => buff(key)),
      buff('buff_elder', Infinity),
      buff('no_icon'),
      ...['s_ignite_7', 'red_burn_7', 's_ignite_8'].map((key) => buff(key)),
      buff('elder_burn_7', 0.04),
    ];
    const icons = shown(hero({ buffs, frostStacks: 9, frostExpireAt: NOW + 1 })).map(([icon]) => icon);
    const rest = others.slice(0, 6).map(({ iconId }) => iconId);
    // Frost, two marks and one objective leave room for six of the nine others. The second ignite
    // repeats an icon, the elder burn is too short and 'no_icon' has no picture.
    expect(icons).toEqual([98, 26, 54, buffKeyToIconId('buff_elder'), ...rest]);
  });

  it('show three marks at most on anything but heroes', () => {
    const minion = match.place('minion', 'red', { x: 100, y: 100 });
    // The elder buff is no mark and is skipped. Frost takes the first of three places, so the last
    // burn no longer fits.
    minion.buffs = [buff('buff_elder'), buff('s_ignite_7', 1.01), buff('red_burn_7'), buff('elder_burn_7')];
    Object.assign(minion, { frostStacks: 2, frostExpireAt: NOW + 0.5 });
    expect(shown(minion)).toEqual([
      [98, 6, 2],
      [26, 12, 1],
      [54, 50, 1],
    ]);
    minion.alive = false;
    expect(shown(minion)).toEqual([]);
  });

  it('keep the counters of items when the hero is dead', () => {
    const owner = hero({ alive: false, ccs: [cc('stun', 3)], gloryStacks: 7 });
    owner.inventory[3] = {
      itemId: 'i_dark_seal',
      enchantId: 'i_ench_dist',
      stacks: 1,
    } as Unit['inventory'][number];
    // The stun disappears with death. Here remDeci is not a time but packed bits, 11 in all, and
    // stacks carries the seven glory stacks.
    expect(unitToWireBuffs(owner, NOW)).toEqual([{ iconId: 58003, remDeci: 3 | (1 << 3), stacks: 7 }]);
  });
});

describe('the HUD', () => {
  it.each<[Partial<Unit>, number, keyof HudBuffData]>([
    [{ soldQuestItemLocked: true }, 58007, 'hasSoldQuestItem'],
    [{ gaCooldown: 9 }, 58008, 'hasSpentRevive'],
    [{ leftFountainSinceRespawn: true }, 58009, 'isShopLocked'],
  ])('learns %o by a number that replays hold', (set, iconId, fact) => {
    // The entry in question is the last one. Decoding the list again without it proves that the
    // fact comes from this entry and no other.
    const list = unitToWireBuffs(hero(set), NOW);
    expect([list.at(-1)?.iconId, decodeWireBuffs(list)[fact]]).toEqual([iconId, true]);
    expect(decodeWireBuffs(list.slice(0, -1))[fact]).toBeUndefined();
  });

  it('reads the icons back', () => {
    // The entries 58900 and 59900 must leave no trace in the badges or recast times, although they
    // carry the same values as 58003.
    const data = decodeWireBuffs([
      { iconId: 100, remDeci: 0, stacks: 50 },
      { iconId: 60005, remDeci: 12, stacks: 30 },
      { iconId: 59001, remDeci: 10, stacks: 25 },
      { iconId: 59005, remDeci: 20, stacks: 15 },
      { iconId: 99, remDeci: 0, stacks: 1 },
      { iconId: 26, remDeci: 12, stacks: 1 },
      { iconId: 58003, remDeci: 19, stacks: 90 },
      { iconId: 58900, remDeci: 19, stacks: 90 },
      { iconId: 59900, remDeci: 19, stacks: 90 },
    ]);
    // The units differ by entry: crowd control sends its whole length in tenths, so 30 means 3 s,
    // while recasts send it in fifths, so 25 means 5 s.
    expect(data).toMatchObject({
      xpRatio: 0.5,
      ccDurationSec: 1.2,
      ccMaxDurationSec: 3,
      isDapengCannon: true,
      recastRemainSec: [0, 1, 0, 0],
      recastMaxSec: [0, 5, 0, 0],
      spellRecastRemainSec: [0, 2],
      spellRecastMaxSec: [0, 3],
      itemSlotBadges: [null, null, null, { kind: 'tear', value: 180 }, null, null, null],
      itemSlotEnchants: [null, null, null, 'i_ench_dist', null, null, null],
    });
    expect(data.hudBuffs).toMatchObject([{ iconId: 26, remainingSec: 1.2, stacks: 1, isMark: true }]);
    expect(data.marks).toEqual(data.hudBuffs);
  });
});
