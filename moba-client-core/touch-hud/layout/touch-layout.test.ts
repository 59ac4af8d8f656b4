/*
 * Checks where a real TouchHud puts its controls, comparing pixel positions with numbers worked
 * out beforehand. The first group builds a HUD from options alone and looks at the fixed layout.
 * The second feeds it a snapshot, because portraits, target buttons, offers and the banner depend
 * on the units and items in a frame. Both go through one helper that gathers circles and
 * rectangles by id, so a changed constant in the layout shows up under the name of the control it
 * moved.
 */
import { describe, expect, it } from 'vitest';
import { stagedUnit } from '#client/testing/staged-units';
import { hitTestRects } from '#client/touch-hud/input/hit-tests';
import { TouchHud } from '#client/touch-hud/touch-hud';
import type { TouchHudOptions } from '#client/touch-hud/touch-hud-options';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { createHudLayoutProfile, type HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

/**
 * Replaces just the controls of the mobile profile, so its widgets keep their default places.
 */
const placing = (controls: HudLayoutProfile['controls']) => ({
  layoutProfile: { ...createHudLayoutProfile('mobile'), controls },
});
const at = (xPct: number, yPct: number, scale = 1) => ({ xPct, yPct, scale, opacity: 1, visible: true });

/** Circles are given by their centre and both radii, rectangles by their sides. */
function placesOf(hud: TouchHud): Record<string, number[]> {
  const { circles, rects, cancelZone, joystickDefaultCenter } = hud.layout;
  // Target buttons have no id that suits a table, so they are numbered by their order. The order
  // of the numbers matters, because expectations may stop after the first few.
  return Object.fromEntries([
    ...[...circles, ...hud.getAvatarLockOrbs().map((orb, index) => ({ ...orb, id: `orb_${index}` }))].map(
      ({ id, cx, cy, visualR, hitR }) => [id, [cx, cy, visualR, hitR]],
    ),
    ...[...rects, ...hud.buildDynamicRects()].map(({ id, x, y, w, h }) => [id, [x, y, w, h]]),
    ['cancel', Object.values(cancelZone)],
    ['joystick', Object.values(joystickDefaultCenter)],
  ]);
}

/**
 * Expected lists may be shorter than the real ones: [622] alone would check just x or cx. The
 * value undefined demands that the control is absent, while ids that are not listed go unchecked.
 */
function expectPlaces(hud: TouchHud, expected: Record<string, number[] | undefined>): void {
  const places = placesOf(hud);
  for (const [id, numbers] of Object.entries(expected)) {
    // One digit of precision means a tolerance of 0.05 pixels, which allows for rounded values in
    // the tables. The id is the message on failure.
    expect(places[id]?.slice(0, numbers?.length), id).toEqual(
      numbers?.map((value) => expect.closeTo(value, 1)),
    );
  }
}

describe('the controls stand', () => {
  // The reference case has a dp of one pixel on 844 by 390, so constants can be read off directly:
  // attack is at 844 - 96 = 748 and 390 - 112 = 278. Insets shift this to 704 and 257 in the notch
  // case. The tiny screen is laid out as 320 by 200 with a dp of 0.5, hence an attack radius of
  // 19. For the moved skill_3, 99 percent would be 835.56, but 16 dp must stay inside, which gives
  // 828; its level-up button follows it and changes to the lower side.
  it.each<[string, TouchHudOptions, Record<string, number[] | undefined>]>([
    [
      'on the reference phone',
      {},
      {
        minimap: [10, 8, 124, 124],
        voiceSpeaker: [138, 56.02, 23],
        voiceMic: [138, 85.78],
        minimapExpand: [138, 109],
        scoreboardBtn: [614, 7.8, 188, 26],
        shopBtn: [10, 143, 50, 45],
        joystick: [120, 306],
        attack: [748, 278, 38, 44.84],
        lasthit: [688, 312, 18, 23.04],
        tower: [786, 224],
        skill_0: [621.11, 308.32, 25.5, 28.56],
        skill_3: [752.61, 168.07, 27, 30.24],
        levelup_0: [590, 277.21, 12.5, 22],
        levelup_3: [720.43, 135.89],
        cancel: [576, 72, 22],
        spell_5: [562, 322, 17, 22],
        potion: [418, 322],
        bag_ward: [418, 322],
        item_7: [500, 270],
        ping_attack: [822, 56.55],
        signal_collapse: [822, 168.48],
        praise_handshake: [790, 141.96],
      },
    ],
    [
      'mirrored for the left hand',
      { layoutProfile: createHudLayoutProfile('mobile', 'left_handed') },
      {
        attack: [96, 278],
        skill_0: [222.89, 308.32],
        cancel: [268, 72],
        joystick: [724, 306],
        minimap: [680.72],
        voiceMic: [653.72],
        scoreboardBtn: [108.56],
        shopBtn: [680.72, 143],
        praise_handshake: [54, 141.96],
      },
    ],
    [
      'clear of a notch',
      { safeInsets: { top: 0, left: 44, right: 44, bottom: 21 } },
      { attack: [704, 257], joystick: [164, 285], minimap: [54], scoreboardBtn: [570], recall: [410, 301] },
    ],
    [
      'on the smallest screen',
      { width: 100, height: 100 },
      { scoreboardBtn: [186], attack: [272, 144, 19, 22.42] },
    ],
    [
      'at the margins',
      {
        layoutProfile: createHudLayoutProfile('mobile', 'compact'),
        displayConfig: { skillEdgeMargin: 12, wheelEdgeMargin: 12 },
      },
      { attack: [752.2], joystick: [132] },
    ],
    [
      'where the player put them',
      placing({ attack: at(50, 50, 1.2), skill_3: at(99, 3), recall: { ...at(9, 9), visible: false } }),
      {
        attack: [422, 195, 45.6, 53.81],
        skill_0: [621.11],
        skill_3: [828, 16],
        levelup_3: [795.83, 48.17],
        recall: undefined,
      },
    ],
    [
      'only where they fight',
      { sceneCapabilities: { combatControlsOnly: true } },
      { item_6: [544], lasthit: undefined, ward: undefined, minimap: undefined },
    ],
    ['where nobody recalls', { sceneCapabilities: { showRecall: false } }, { recall: undefined }],
    [
      'beside a practice menu',
      { practiceMenuLeft: 700 },
      { scoreboardBtn: [507], quick_chat: undefined, voiceMic: undefined },
    ],
  ])('%s', (_, options, expected) => expectPlaces(new TouchHud(options), expected));
});

describe('during a match', () => {
  const item = (itemId: string) => ({ itemId, descZh: '锋利' }) as RecommendedPurchase;
  // Six living allies are one more than a row of portraits holds. The locked unit has mana, which
  // makes its banner 40 dp high instead of 34.
  const snapshot: TouchHudSnapshot = {
    self: null,
    localHeroId: 1,
    viewerTeam: 'blue',
    lockedTargetId: 8,
    killFeed: [],
    recommendedItems: [item('a'), item('b')],
    units: [
      stagedUnit({ id: 1, alive: false }),
      ...[2, 3, 4, 5, 6, 7].map((id) => stagedUnit({ id })),
      stagedUnit({ id: 8, team: 'red', y: 3500, maxMp: 100 }),
      stagedUnit({ id: 9, team: 'red', y: 5000 }),
    ],
  };

  // The steps share one HUD and build on each other, so their order matters.
  it('portraits, target buttons, the banner and offers have their places, and make room for a large minimap', () => {
    const hud = new TouchHud();
    hud.takeFrame(snapshot);
    expectPlaces(hud, {
      ally_2: [140, 10, 17.5],
      ally_7: [140, 34.5],
      orb_0: [554, 226, 15, 22],
      orb_1: undefined,
      enemy_8: undefined,
      target_banner: [324, 5, 164, 40],
      rec_a: [66, 147.5, 114, 36],
      rec_b: [186, 149.5, 32],
    });
    expect(hitTestRects(hud, { x: 466, y: 25 })?.id).toBe('target_banner_close');
    // This point is on the minimap, which ends at x 134, but also in the speaker button's larger
    // touch area, which begins at 127.5. The button has to win.
    expect(hitTestRects(hud, { x: 130, y: 70 })?.id).toBe('voiceSpeaker');
    hud.setDisplayConfig({ showAvatarLock: false });
    expectPlaces(hud, { orb_0: undefined, enemy_9: [192, 43.5] });
    // Presses the button that enlarges the minimap. At y 120 the point is just below the
    // microphone's touch area, which ends at 119.28.
    hud.handlePointerDown(1, 150, 120);
    expectPlaces(hud, { minimap: [10, 8, 186], ally_2: undefined, shopBtn: undefined, rec_a: undefined });
  });

  // In the first case the banner shrinks to the 121.3 pixels left between portraits and tools. On
  // the short phone the gap is under 110 dp, so it moves below the top row with 132 dp, or 121.8
  // pixels. Four allies leave room beside the minimap; with six, the second row of portraits
  // pushes it to the centre, (640 - 121.8) / 2 = 259.1.
  it.each<[string, TouchHudOptions, number, number[]]>([
    [
      'in the top row of a phone with a cutout',
      { width: 852, height: 393, safeInsets: { top: 0, left: 59, right: 59, bottom: 21 } },
      6,
      [312.9, 5, 121.3],
    ],
    ['beside the minimap on a short phone', { width: 640, height: 360 }, 4, [158.8, 33.2, 121.8]],
    ['below two rows of portraits', { width: 640, height: 360 }, 6, [259.1, 33.2, 121.8]],
  ])('a target panel has its place %s', (_, options, allies, place) => {
    const hud = new TouchHud(options);
    // Unit 1 is the local hero, so the limit is one higher than the number of allies.
    hud.takeFrame({ ...snapshot, units: snapshot.units.filter(({ id }) => id === 8 || id <= allies + 1) });
    expectPlaces(hud, { target_banner: place });
  });

  // Both placements lie within the slack around the default positions. Centred, the banner would
  // start at 340 and its close button would be at 495.5, under the tools that begin at 492;
  // keeping clear of them moves it to 324.
  it('a target panel keeps clear of the tools, which would cover its close button, also if both were faded', () => {
    const hud = new TouchHud(placing({ target_banner: at(50, 6.2), top_tools: at(65.2, 4.4) }));
    hud.takeFrame(snapshot);
    expectPlaces(hud, { target_banner: [324, 5, 164, 40] });
  });
});
