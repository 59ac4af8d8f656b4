/*
 * Tests the canvas HUD mostly by what reaches the context: hudThatWrites renders staged snapshots
 * and collects the texts passed to fillText, in drawing order. Scenes state just what differs from
 * the defaults in snapshotOf, and the clock is a plain variable, so passing time needs no waiting.
 * Other tests call the parts directly, such as kill banners, picture loading, last-hit states,
 * fog, map coordinates and objective markers.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { stagedUnit } from '#client/testing/staged-units';
import { attackTargetState } from '#client/touch-hud/draw/buttons/attack-buttons';
import { CanvasTouchHud } from '#client/touch-hud/draw/canvas-touch-hud';
import { type HudPictureSource, HudPictures } from '#client/touch-hud/draw/hud-pictures';
import { KillBanners } from '#client/touch-hud/draw/kill-banners';
import { blurFogBitmapToAlpha } from '#client/touch-hud/draw/minimap/minimap-fog';
import { MinimapView } from '#client/touch-hud/draw/minimap/minimap-view';
import { objectiveOf } from '#client/touch-hud/draw/minimap/objective-markers';
import { screenPointToMinimapCore } from '#client/touch-hud/input/minimap-point';
import { centerOf } from '#client/touch-hud/layout/layout-records';
import type { TouchHudOptions } from '#client/touch-hud/touch-hud-options';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { getModeRules } from '#core/map/mode-rules';
import type { MapLayout } from '#core/model/map-layout';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import { PING_COLORS } from '#shared/view/ping-colors';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { createFogGrid, FOG_GRID_CELLS, FOG_GRID_SIDE } from '#shared/wire/fog-codec';
import { PingType, WireCcFlags } from '#shared/wire/wire-enums';

// One test below switches to fake timers; this restores the real ones even if it fails.
afterEach(() => vi.useRealTimers());

/**
 * Partial reaches one level deep, so self is taken out and made partial separately.
 */
type Scene = Partial<Omit<TouchHudSnapshot, 'self'>> & { self?: Partial<SelfHeroHudDetail> };

const HERO = stagedUnit({ id: 1 });

/**
 * Self is split off from the scene, as its partial form would otherwise replace the completed
 * detail. The empty lists are there because the HUD indexes them by slot. Later spreads win, so a
 * scene can override any default.
 */
function snapshotOf({ self, ...scene }: Scene = {}): TouchHudSnapshot {
  const lists = { skillCosts: [], skillRanges: [], skillMaxCooldownsSec: [], cooldownsSec: [], items: [] };
  const detail = { heroId: 'lyra', gold: 0, level: 6, skillLevels: [1, 1, 1, 1], ...lists, ...self };
  const empty = { units: [HERO], killFeed: [], recommendedItems: [] };
  return { ...empty, localHeroId: 1, viewerTeam: 'blue', self: detail as SelfHeroHudDetail, ...scene };
}

/** Returns a function that draws a frame and returns all texts in it. */
function hudThatWrites(
  options: TouchHudOptions & HudPictureSource = {},
): (scene: Scene, atMs?: number) => string[] {
  let nowMs = 0;
  // By default no picture exists, which makes buttons write their texts. The clock comes last, so
  // options cannot replace it.
  const hud = new CanvasTouchHud({ hasPicture: () => false, ...options, now: () => nowMs });
  const context = new HeadlessPlatformAdapter()
    .createCanvas(844, 390)
    .getContext('2d') as CanvasRenderingContext2D;
  // Calls share one HUD, so a second call is a later frame of the same display and can show
  // animations in progress.
  return (scene, atMs = 0) => {
    const texts: string[] = [];
    nowMs = atMs;
    context.fillText = (text) => texts.push(text);
    hud.render(context, snapshotOf(scene));
    return texts;
  };
}

describe('a frame', () => {
  // Gives a scene whose single unit is the local hero with some changes.
  const hero = (changes: Partial<typeof HERO>) => ({ units: [{ ...HERO, ...changes }] });
  const ring = { centerX: 0, centerY: 0, currentRadius: 900, phaseIndex: 2, shrinking: true };
  const blow = (total: number) => ({
    sourceId: 2,
    sourceName: 'a',
    physical: total,
    magical: 0,
    trueDmg: 0,
    total,
  });
  const foe = stagedUnit({ id: 2, team: 'red', hp: 1520, shield: 300, maxHp: 2400 });
  const fall = { id: 1, killerName: '', killerTeam: 'neutral', victimName: '', victimTeam: 'red' } as const;

  // Notable cases: 3725 s is 62:05, as minutes do not turn into hours; phaseIndex 2 is written as
  // ring 3. The countdown runs to 25 s and rounds up, so 24.2 s still shows 1 s. Items index 6 is
  // the trinket. Of the blows, 500 counts as 50% because the share refers to the three largest,
  // 1000 in total, and not to all four, 1100.
  it.each<[Scene, string]>([
    [{ matchTimeSec: 75.4 }, '01:15'],
    [{ matchTimeSec: 3725, modeId: 'royale', royaleZone: ring }, '62:05 第3圈'],
    [{ modeId: 'royale', units: [] }, '存活 0/1'],
    [{ self: { gold: 12_345 } }, '12.3k'],
    [{ self: { gold: 100_000 } }, '100k'],
    [{ self: { items: [0, 0, 0, 0, 0, 0, getItemNumericId('t_red')] } }, '扫描'],
    [{ matchTimeSec: 10 }, '✦ 灵泉启阵倒计时 15s ✦'],
    [{ matchTimeSec: 24.2 }, '✦ 灵泉启阵倒计时 1s ✦'],
    [{ matchTimeSec: 4.2 }, '✦ 全 军 出 击 ✦'],
    [{ units: [HERO, foe], lockedTargetId: 2 }, '1520+300/2400'],
    [{ self: { ccFlags: WireCcFlags.SILENCE | WireCcFlags.FREEZE } }, '冰冻'],
    [hero({ channelKind: 'recall', castMaxSec: 4, castRemainSec: 3 }), '强化回城 3.0s'],
    [{ ...hero({ alive: false }), self: { respawnSec: 7.4 } }, '已阵亡 · 7.4s 后复活'],
    [
      { ...hero({ alive: false }), self: { hp: 0, respawnSec: 0 }, royaleZone: { ...ring, phaseIndex: 5 } },
      '已出局 · 末圈不再复活',
    ],
    [{ ...hero({ alive: false }), deathRecap: [500, 300, 200, 100].map(blow) }, '500 (50%)'],
    [{ killFeed: [{ ...fall, timeSec: 0, multiKill: 1, isExecuted: true }] }, '×'],
  ])('%#: writes what the snapshot tells', (scene, text) => {
    // The texts are a list, so one of them must equal the expected text; containing it is not
    // enough.
    expect(hudThatWrites()(scene)).toContain(text);
  });

  it('shows only the buttons in a scene without other controls', () => {
    const draw = hudThatWrites({ sceneCapabilities: { combatControlsOnly: true } });
    // A dead hero at 12 s would otherwise bring up the death notice, the countdown, the clock and
    // the gold. Joining the texts lets the pattern find them inside longer ones.
    expect(draw({ ...hero({ alive: false }), matchTimeSec: 12 }).join()).not.toMatch(/阵亡|倒计时|00:12|¥/);
  });

  it('shows a dead player who killed him over the plate of his target', () => {
    const killFeed = [{ ...fall, timeSec: 0, multiKill: 1 }];
    const texts = hudThatWrites()({ units: [{ ...HERO, alive: false }, foe], lockedTargetId: 2, killFeed });
    // What is written later is painted on top, so a greater index means being in front.
    expect(texts.indexOf('击败')).toBeGreaterThan(texts.indexOf('1520+300/2400'));
  });

  it('promises no revival once the match is decided', () => {
    // The same 7.4 s produce a revival text in the table above; here just the winner is added.
    const fallen = { ...hero({ alive: false }), self: { respawnSec: 7.4 }, winner: 'red' } as const;
    expect(hudThatWrites()(fallen).join()).not.toContain('复活');
  });

  it('counts gold smoothly, and continues a cooldown between snapshots but never to its end', () => {
    const draw = hudThatWrites();
    const cooldownsSec = [3, 0.2];
    // This first frame sets the starting point for both the gold and the dials.
    draw({ self: { gold: 1000, cooldownsSec } });
    // After 200 ms, gold has covered 280 of the 1000 it gained. The unchanged report of 3 s is
    // counted down to 2.8, while 0.2 s would reach 0 but is held at the smallest value and written
    // as 0.1.
    expect(draw({ self: { gold: 2000, cooldownsSec } }, 200)).toEqual(
      expect.arrayContaining(['1280', '2.8', '0.1']),
    );
  });
});

// Ids are the position plus 1. The multikill, 5, goes first, then first blood, 3, the towers, 2
// and 6, and one plain kill, 4. The older plain kill, 1, is dropped.
it('shows one kill banner at a time: the most important first, and drops the least important of many', () => {
  const deeds: Partial<KillFeedEntry>[] = [
    {},
    { kind: 'tower' },
    { isFirstBlood: true },
    {},
    { multiKill: 5 },
    { kind: 'tower' },
  ];
  const feed = deeds.map((deed, index) => ({ id: index + 1, multiKill: 1, ...deed }) as KillFeedEntry);
  const banners = new KillBanners();
  // Each banner stays for 2500 ms. The same feed is passed every time, so entries already seen
  // must not be queued again.
  const shown = [0, 2499, 2500, 5000, 7500, 10_000, 12_500].map((ms) => banners.step(feed, ms)?.item.id);
  expect(shown).toEqual([5, 5, 3, 2, 6, 4, undefined]);
});

it.each([
  [0, 'killable'],
  [0.1, 'ready'],
  [900, 'none'],
])('a weak minion %d outside attack range is %s', (beyond, state) => {
  // The hero's 60 attack damage matches the 60 health left. The fixed part of the distance is
  // exactly the limit: at 0 beyond it the minion is killable, at 0.1 it no longer is.
  const soldier = stagedUnit({
    kind: 'minion',
    team: 'red',
    hp: 60,
    maxHp: 400,
    radius: 40,
    x: HERO.x + 550 + 65 + 40 + 8 + beyond,
  });
  expect(attackTargetState(snapshotOf({ units: [HERO, soldier], self: { ad: 60 } }), 'lasthit')).toBe(state);
});

it('asks for a picture once, never for one that the build lacks, and takes a card for a failed portrait', async () => {
  const card = { width: 2, height: 3 };
  // Portraits fail and cards succeed, which forces the fallback.
  const loadImage = vi.fn((url: string) =>
    url.includes('cards') ? Promise.resolve(card) : Promise.reject(new Error()),
  );
  const pictures = new HudPictures({ loadImage, hasPicture: (url) => url.includes('lyra') });
  // Pictures arrive asynchronously, so the first requests return null and the check is repeated
  // until the card is there.
  await vi.waitFor(() =>
    expect([pictures.getPortraitImage('lyra'), pictures.getPortraitImage('orik')]).toEqual([card, null]),
  );
  // One call for the portrait of lyra and one for her card, however often the check ran. For orik
  // nothing is requested, since hasPicture denies it.
  expect(loadImage).toHaveBeenCalledTimes(2);
});

it('requests a portrait again after the network was interrupted', async () => {
  vi.useFakeTimers();
  const card = { width: 9, height: 9 };
  // The first request fails, later ones succeed.
  const loadImage = vi.fn(async () => card).mockRejectedValueOnce(new Error('offline'));
  const pictures = new HudPictures({ loadImage, hasPicture: (url) => url.includes('cards') });
  const drawLater = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return pictures.getPortraitImage('lyra');
  };
  // The request at 0 ms fails. At 5 s no new one has succeeded; at 10 s the call still returns
  // null but starts another, whose card is there once pending promises have run.
  expect([await drawLater(0), await drawLater(5000), await drawLater(5000), await drawLater(0)]).toEqual([
    null,
    null,
    null,
    card,
  ]);
});

it('writes a text on a button whose icon does not exist, but not while an icon is loading', () => {
  // The promise never settles, so the icon stays in the loading state.
  const loadImage = () => new Promise<never>(() => {});
  const labelsOf = (texts: string[]) => texts.filter((text) => /^([QWER]|普攻)$/.test(text));
  // Four skill letters and the attack button make five.
  expect(labelsOf(hudThatWrites()({}))).toHaveLength(5);
  expect(labelsOf(hudThatWrites({ hasPicture: () => true, loadImage })({}))).toEqual([]);
});

it('shows an enemy, on the minimap and beside the buttons, only while he lives and is in sight', () => {
  const initialsOf = (changes: Partial<typeof HERO>) => {
    const enemy = stagedUnit({ team: 'red', name: 'Zorana', ...changes });
    return hudThatWrites()({ units: [HERO, enemy] }).filter((text) => text.startsWith('Z'));
  };
  // The name is cut to two letters in one place and to four in the other, so both texts show that
  // the enemy appears twice.
  expect([{}, { visible: false }, { alive: false }].map(initialsOf)).toEqual([['Zo', 'Zora'], [], []]);
});

it('shows a ping on the minimap for some seconds', () => {
  let nowMs = 0;
  const hud = new CanvasTouchHud({ hasPicture: () => false, now: () => nowMs });
  const context = new HeadlessPlatformAdapter().createCanvas().getContext('2d') as CanvasRenderingContext2D;
  hud.pushMinimapPing(5000, 5000, PingType.Danger);
  const isShownAt = (ms: number) => {
    const colors = new Set<unknown>();
    // Records the stroke colour at each stroke, because a ping has no text to look for.
    context.stroke = () => colors.add(context.strokeStyle);
    nowMs = ms;
    hud.render(context, snapshotOf());
    return colors.has(PING_COLORS[PingType.Danger]);
  };
  expect([100, 10_000].map(isShownAt)).toEqual([true, false]);
});

describe('the minimap', () => {
  // 204 is full fog and 0 is clear. At the edge the blur reaches one cell to either side, with 167
  // and 37 adding up to 204. In the second case cell 0 appears in pixel row 148 while pixel 0
  // stays fogged: the grid counts rows from the bottom, the picture from the top.
  it.each<[string, (row: number, column: number) => boolean, number[], number[]]>([
    ['an edge', (_, column) => column >= 70, [68, 69, 70, 71], [204, 167, 37, 0]],
    [
      'the first cell, at the lower left',
      (row, column) => row + column === 0,
      [148 * FOG_GRID_SIDE, 0],
      [182, 204],
    ],
  ])('blurs the fog at %s', (_, isSeen, cells, alphas) => {
    const fog = createFogGrid();
    // The fog has one bit per cell, lowest bit first: cell 10 is bit 2 of byte 1.
    for (let cell = 0; cell < FOG_GRID_CELLS; cell++)
      if (isSeen(Math.floor(cell / FOG_GRID_SIDE), cell % FOG_GRID_SIDE)) fog[cell >> 3]! |= 1 << (cell & 7);
    const pixels = new Uint8ClampedArray(4 * FOG_GRID_CELLS);
    blurFogBitmapToAlpha(fog, pixels);
    // Pixels have four bytes each; the fourth is the alpha.
    expect(cells.map((cell) => pixels[4 * cell + 3])).toEqual(alphas);
  });

  // Covers a square and a flat map, and a camera turned by half a circle. Drawing and tapping must
  // invert each other, or taps would land elsewhere on the map.
  it.each([
    [10_400, 0],
    [10_400, Math.PI],
    [2800, Math.PI],
  ])('draws a place where a tap on it would be: height %d, yaw %d', (height, yaw) => {
    const hud = new CanvasTouchHud();
    hud.setMapGeometry({ width: 10_400, height } as MapLayout);
    hud.setCameraYaw(yaw);
    const { x, y } = centerOf(hud.layout.minimapRect);
    const view = new MinimapView(hud.mapGeometry, hud.layout.minimapRect.w, yaw > 0);
    const found = screenPointToMinimapCore(hud, x + view.x(2000), y + view.y(700));
    expect(found).toEqual({ x: expect.closeTo(2000), y: expect.closeTo(700) });
  });

  // The dragon's wait follows from the match time, 300 - 200 = 100, and 0.3 s left counts as 0.
  // Both 1180 s rows differ only in the respawn time, so the colour depends on when the baron
  // returns, at 1190 or 1200 s, and not on the present time.
  it.each([
    ['pit_dragon', 'classic_5v5', 200, undefined, 100, '#FBBF24'],
    ['pit_dragon', 'classic_5v5', 299.7, undefined, 0, '#FBBF24'],
    ['pit_baron', 'classic_5v5', 1180, 10, 10, '#A78BFA'],
    ['pit_baron', 'classic_5v5', 1180, 20, 20, '#C084FC'],
    ['pit_baron', 'classic_3v3', 730, 0, 0, '#C084FC'],
  ] as const)('%s in %s at %d s', (pit, modeId, matchTimeSec, baronRespawnSec, waitSec, color) => {
    const snapshot = snapshotOf({ matchTimeSec, baronRespawnSec });
    expect(objectiveOf(pit, { snapshot, rules: getModeRules(modeId) })).toEqual({ waitSec, color });
  });
});
