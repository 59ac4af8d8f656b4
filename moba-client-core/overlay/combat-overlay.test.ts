/*
 * Runs the whole overlay without a browser and judges it by what it draws. A helper builds an
 * overlay on a headless canvas, swaps the calls that fill text and boxes for recorders, and aims a
 * fixed camera at the staged units. The tests then set options or viewer state, render a frame and
 * compare the recorded strings, colours and positions. State inside the overlay, such as its
 * options and the player's attack, lasts from one draw to the next within a test, so the order of
 * the steps matters.
 */
import { PerspectiveCamera } from 'three';
import { describe, expect, it } from 'vitest';
import { CombatOverlay } from '#client/overlay/combat-overlay';
import type { CombatOverlayOptions } from '#client/overlay/overlay-viewer';
import { createStub2dContext, HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { stagedUnit } from '#client/testing/staged-units';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { MinionSubtype, WireCcFlags } from '#shared/wire/wire-enums';

/**
 * Full health on purpose: the tests of the 'onDamage' mode need a soldier that has lost nothing
 * until they lower `hp`.
 */
const SOLDIER = { kind: 'minion', heroId: undefined, hp: 400, maxHp: 400 } as const;
const BEAST = { kind: 'monster', team: 'neutral', heroId: undefined } as const;

/** An overlay on a canvas that records all texts and the colours and positions of boxes. */
function openOverlay(options: Partial<CombatOverlayOptions> = {}) {
  const overlay = new CombatOverlay(options);
  // Both arrays are emptied and filled again by every `draw`, so a result must be read before the
  // next call.
  const texts: string[] = [];
  const boxes: { color: string; x: number; y: number; width: number }[] = [];
  const canvas = new HeadlessPlatformAdapter().createCanvas(1920, 1080);
  const ctx = createStub2dContext(canvas) as unknown as CanvasRenderingContext2D;
  // Only filled text and filled boxes are recorded. Outlines drawn with `strokeText` leave no
  // entry, but a shadow drawn with `fillText` counts as a text of its own.
  Object.assign(ctx, {
    fillText: (text: string) => texts.push(text),
    // The colour is read at the moment of the call, since `fillStyle` changes between boxes.
    fillRect: (x: number, y: number, width: number) =>
      boxes.push({ color: String(ctx.fillStyle), x, y, width }),
  });
  const camera = new PerspectiveCamera(40, 16 / 9, 0.5, 500);
  camera.position.set(30, 16, -20);
  camera.lookAt(30, 0, -30);
  const draw = (...units: InterpolatedUnit[]) => {
    texts.length = 0;
    boxes.length = 0;
    overlay.render(ctx, 1920, 1080, camera, units, 1 / 60);
    return { texts, boxes };
  };
  return { overlay, draw, camera };
}

describe('health bars', () => {
  it('are shown over minions as the player prefers, and always over those who attack the player', () => {
    const { overlay, draw } = openOverlay();
    const me = stagedUnit({ x: 3000, y: 1500 });
    overlay.setViewerContext('blue', me.id);
    // The player's own unit is not passed to `draw`, so a recorded box can only come from the
    // soldier or monster under test.
    const hasBar = (changes: Partial<InterpolatedUnit>) =>
      draw(stagedUnit({ ...SOLDIER, team: 'red', ...changes })).boxes.length > 0;
    expect(hasBar({})).toBe(true);
    // An unknown subtype still gets a bar.
    expect(hasBar({ subType: 99 })).toBe(true);
    expect([hasBar({ visible: false }), hasBar({ alive: false })]).toEqual([false, false]);
    overlay.setOptions({ showMinionBarsMode: 'onDamage' });
    // In this mode 400 of 400 health shows nothing and 399 shows a bar. Subtype 3 and a minion
    // that targets the player are exceptions even at full health.
    expect(hasBar({})).toBe(false);
    expect(hasBar({ hp: 399 })).toBe(true);
    expect(hasBar({ subType: 3 })).toBe(true);
    expect(hasBar({ minionAggroTargetId: me.id })).toBe(true);
    overlay.setOptions({ showMinionBarsMode: 'off' });
    expect(hasBar({ hp: 10 })).toBe(false);
    expect(hasBar({ minionAggroTargetId: me.id })).toBe(true);
    // Monsters do not follow the minion setting: with it still 'off', the large one has a bar and
    // the ordinary one has none.
    expect(hasBar({ ...BEAST })).toBe(false);
    expect(hasBar({ ...BEAST, isLarge: true })).toBe(true);
  });

  it('turn gold over an enemy soldier that the next hit kills', () => {
    const { overlay, draw } = openOverlay();
    // The third argument is the attack value, 90, against which the health of soldiers is compared
    // below.
    overlay.setViewerContext('blue', 77, 90);
    const colorsAt = (hp: number, more?: Partial<InterpolatedUnit>) =>
      draw(stagedUnit({ ...SOLDIER, team: 'red', hp, ...more })).boxes.map(({ color }) => color);
    // The limit is inclusive: 90 health against 90 attack turns gold, 91 does not.
    expect(colorsAt(90)).toContain('#FFD23F');
    expect(colorsAt(91)).not.toContain('#FFD23F');
    const armored = { subType: MinionSubtype.SuperMelee, maxHp: 1600 };
    // Against this subtype only half of the attack counts, so the limit falls from 90 to 45.
    expect(colorsAt(45, armored)).toContain('#FFD23F');
    expect(colorsAt(46, armored)).not.toContain('#FFD23F');
    // The omitted attack value defaults to 0, which `setViewerContext` ignores, so 90 is still
    // stored. The gold is gone because hero id 0 stands for no player.
    overlay.setViewerContext('blue', 0);
    expect(colorsAt(1)).not.toContain('#FFD23F');
  });

  it('are drawn last for the player, and higher for units in the air', () => {
    const { overlay, draw } = openOverlay();
    const me = stagedUnit({ name: 'me' });
    const other = stagedUnit({ name: 'other', team: 'red' });
    overlay.setViewerContext('blue', me.id);
    // The player is passed first and must still be drawn last. The pattern keeps only names, which
    // start with a small letter here.
    expect(draw(me, other).texts.filter((text) => /^[a-z]/.test(text))).toEqual(['other', 'me']);
    // Screen y grows downward, so the smallest y is the highest edge.
    const topOf = (unit: InterpolatedUnit) => Math.min(...draw(unit).boxes.map(({ y }) => y));
    const standing = topOf(other);
    // With `z` at 0 the lift has to come from the flag. An untimed icon reaches only 26 pixels
    // above its bar at scale 1, so 40 asks for more than the icon.
    expect(topOf({ ...other, ccFlags: WireCcFlags.AIRBORNE, z: 0 })).toBeLessThan(standing - 40);
  });

  it.each([
    ['a structure', { kind: 'turret', heroId: undefined }, false, 62],
    ['a dragon', { ...BEAST, isEpic: true }, false, 62],
    ['a hero on a phone', {}, true, 148],
  ] as const)('stay below the panels while the feet of %s do', (_, unit, isMobile, lowest) => {
    const { draw } = openOverlay({ isMobile });
    // Without any box the result is -1, which the last check accepts just like a bar beyond the
    // upper edge.
    const topAt = (y: number) => draw(stagedUnit({ ...unit, y })).boxes[0]?.y ?? -1;
    // A precision of -1 allows a difference of less than 5 pixels.
    expect(topAt(3500)).toBeCloseTo(lowest, -1);
    // Farther away the bar leaves its lowest place and moves up with the feet, until it is off the
    // screen at 4200.
    const leaving = topAt(3900);
    expect(leaving).toBeGreaterThan(0);
    expect(leaving).toBeLessThan(lowest);
    expect(topAt(4200)).toBeLessThan(0);
  });

  it('lie under numbers and words, except those of the player and the enemy next to him', () => {
    const { overlay, draw } = openOverlay();
    const me = stagedUnit({ level: 7 });
    // The levels tell the bars apart: 8 is the enemy at 500, 9 the one at 300, and 7 the player.
    const [far, near] = [500, 300].map((away, k) =>
      stagedUnit({ team: 'red', x: me.x + away, level: 8 + k }),
    );
    overlay.setViewerContext('blue', me.id);
    overlay.spawnFloatingText({ unitId: me.id, kind: 'heal', value: 20, coreX: me.x, coreY: me.y });
    const drawn = () => draw(me, near!, far!).texts.filter((text) => /^[+]?\d+$/.test(text));
    // The heal appears twice because its shadow and its face are both filled. Level 8 lies under
    // it, while 9 and 7 are drawn over it.
    expect(drawn()).toEqual(['8', '+20', '+20', '9', '7']);
    // A lead of only 10 units does not change which enemy counts as the nearest, so the order does
    // not flicker. A lead of 100, below, does.
    far!.x = me.x + 290;
    expect(drawn().at(-2)).toBe('9');
    far!.x = me.x + 200;
    expect(drawn().at(-2)).toBe('8');
  });

  it('are small or hidden for a spectator who is far away', () => {
    const { draw, camera } = openOverlay({ spectateMode: true });
    // The second box is the one whose width is compared. It is undefined if no bar was drawn.
    const widthOf = (unit: InterpolatedUnit) => draw(unit).boxes[1]?.width;
    const tower = stagedUnit({ kind: 'turret', heroId: undefined });
    const widths = [60, 300].map((height) => {
      camera.position.set(30, height, -29);
      camera.lookAt(30, 0, -30);
      return [widthOf(tower), widthOf(stagedUnit(SOLDIER))];
    });
    // The rows are 82 and 37 pixels from a height of 60, then 40 pixels and no soldier's bar at
    // all from 300.
    expect(widths).toEqual([
      [Math.round(96 * 0.85), Math.round(44 * 0.85)],
      [Math.round(96 * 0.42), undefined],
    ]);
  });

  it('names the effect that hinders a hero, in the language of the view', () => {
    const { overlay, draw } = openOverlay();
    const { STUN, SLOW, SPELLSHIELD, INVULNERABLE } = WireCcFlags;
    const timed = { ccDurationSec: 1.5, ccMaxDurationSec: 2 };
    // The stun is named although the slow is listed first here, because the order of the indicator
    // table decides, not that of the flags.
    const stunned = stagedUnit({ ccFlags: SLOW | STUN | SPELLSHIELD, ...timed });
    expect(draw(stunned).texts).toEqual(expect.arrayContaining(['眩晕 1.5s', '晕', '缓', '盾']));
    // A protection is named only when nothing impairs the hero.
    expect(draw(stagedUnit({ ccFlags: INVULNERABLE, ...timed })).texts).toContain('无敌 1.5s');
    overlay.setOptions({ locale: 'en' });
    // English has words in place of icons, and the named effect is not repeated among them.
    expect(draw(stunned).texts).toEqual(expect.arrayContaining(['Stunned 1.5s', 'Slowed', 'Spell shield']));
  });
});

describe('distant shots', () => {
  it('count the heroes in reach and warn when time runs out', () => {
    const { overlay, draw } = openOverlay();
    const me = stagedUnit();
    overlay.setViewerContext('blue', me.id);
    const aim = {
      active: true,
      remainSec: 1,
      durationSec: 4,
      rangeCore: 2000,
      snappedUnitId: null,
      mode: 'unit',
    } as const;
    overlay.setTacticalSniperAimState(aim);
    // With the player alone there is no target, so the hint says so and ends with the second that
    // remains.
    expect(draw(me).texts).toContain('千里锁魂狙 · 范围内暂无视野目标  1.0s');
    const seen = draw(me, stagedUnit({ team: 'red', y: 3400 }));
    expect(seen.texts).toContain('千里锁魂狙 · 点击视野内敌方英雄  1.0s');
    expect(seen.boxes.map(({ color }) => color)).toContain('#FACC15');
    // An inactive state counts as none, so the sight disappears.
    overlay.setTacticalSniperAimState({ ...aim, active: false });
    expect(draw(me).texts).not.toContain('千里锁魂狙 · 范围内暂无视野目标  1.0s');
  });
});
