/*
 * Checks which texts a viewer gets to see, how hits merge, which slot is reused and when texts
 * expire. `hit` builds a blow by unit 6 on unit 5, and the tests override the fields they need.
 * Time passes only through `age`, so nothing here waits on a clock.
 */
import { describe, expect, it } from 'vitest';
import { formatTextLabel } from '#client/overlay/floating-text-kinds';
import { fontSizeOf } from '#client/overlay/floating-text-painter';
import { type FloatingTextSpec, FloatingTexts, type TextViewer } from '#client/overlay/floating-texts';

const SPECTATOR: TextViewer = { damageNumberMode: 'mine', spectateMode: true, localHeroId: 0, locale: 'zh' };
const PLAYER: TextViewer = { ...SPECTATOR, spectateMode: false, localHeroId: 1 };

function hit(changes: Partial<FloatingTextSpec> = {}): FloatingTextSpec {
  return { unitId: 5, sourceId: 6, kind: 'physical', value: 40, coreX: 0, coreY: 0, ...changes };
}

function active(texts: FloatingTexts): string[] {
  return texts.slots.filter((slot) => slot.active).map(({ label }) => label);
}

describe('floating texts', () => {
  it('shows players their own numbers, and messages about others', () => {
    const texts = new FloatingTexts();
    for (const kind of ['physical', 'burn', 'miss', 'shield'] as const) texts.spawn(hit({ kind }), PLAYER);
    // Hero 1 neither dealt nor took these hits, so in 'mine' mode none of them gets a slot.
    expect(texts.countActive()).toBe(0);
    for (const kind of ['heal', 'gold', 'levelup', 'cc', 'unstoppable', 'execute'] as const) {
      texts.spawn(hit({ kind }), PLAYER);
    }
    // Six messages about others plus this hit of the player's own make seven.
    texts.spawn(hit({ sourceId: 1 }), PLAYER);
    expect(texts.countActive()).toBe(7);
    // 'off' is decided first and hides even the player's own crit.
    texts.spawn(hit({ sourceId: 1, kind: 'crit' }), { ...PLAYER, damageNumberMode: 'off' });
    expect(texts.countActive()).toBe(7);
  });

  it('adds up hits in quick succession, but not two kinds of burning', () => {
    const texts = new FloatingTexts();
    for (let k = 0; k < 3; k += 1) {
      texts.spawn(hit(), SPECTATOR);
      texts.age(0.1);
    }
    expect(active(texts)).toEqual(['120']);
    // The number is now 0.3 s old. The window of 0.25 s runs from its first hit, so this hit
    // starts a new one.
    texts.spawn(hit(), SPECTATOR);
    expect(active(texts)).toEqual(['120', '40']);
    texts.spawn(hit({ kind: 'burn' }), SPECTATOR);
    texts.spawn(hit({ kind: 'burn', isTrueBurn: true }), SPECTATOR);
    expect(texts.countActive()).toBe(4);
  });

  it('replaces the oldest passing text of a crowded unit', () => {
    const texts = new FloatingTexts();
    texts.spawn(hit({ kind: 'crit', value: 1 }), SPECTATOR);
    for (let value = 2; value <= 9; value += 1) {
      texts.age(0.01);
      // A different source for each hit prevents merging. Value 9 finds eight texts on the unit,
      // and 2 gives way although the crit is older.
      texts.spawn(hit({ sourceId: value, value }), SPECTATOR);
    }
    expect(active(texts).sort()).toEqual(['1', '3', '4', '5', '6', '7', '8', '9']);
  });

  it('disappears after a time that depends on its kind', () => {
    const texts = new FloatingTexts();
    texts.spawn(hit({ kind: 'execute' }), SPECTATOR);
    texts.spawn(hit({ kind: 'miss' }), SPECTATOR);
    texts.age(0.8);
    expect(active(texts)).toEqual(['斩杀']);
    texts.age(0.4);
    expect(texts.countActive()).toBe(0);
  });

  it('writes amounts briefly, and heavy hits larger', () => {
    expect(formatTextLabel('gold', 12_345)).toBe('+12.3k');
    expect(formatTextLabel('physical', 0.2)).toBe('1');
    expect(formatTextLabel('miss', 1, 'en')).toBe('Miss');
    const texts = new FloatingTexts();
    texts.spawn(hit({ value: 2500 }), SPECTATOR);
    // The expected size is 26.04 rounded to 26.
    expect(fontSizeOf(texts.slots[0]!, 1)).toBe(Math.round(21 * 1.24));
  });
});
