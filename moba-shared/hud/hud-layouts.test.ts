/*
 * Checks the HUD layout code from outside: cleaning of stored profiles and slots, snapping, share
 * codes, and what each scene shows. Many cases feed in damaged data and compare the complete
 * result, so they also pin down which fields survive and which fall back. Expected values are
 * mostly built from `createHudLayoutProfile`, so a change to a preset doesn't break them, except
 * where numbers are written out.
 */
import { describe, expect, it } from 'vitest';
import { normalizeHudLayoutProfile, snapPctToGrid } from '#shared/hud/hud-layout-cleaning';
import { createHudLayoutProfile, HUD_LAYOUT_PRESETS } from '#shared/hud/hud-layout-profile';
import { defaultHudLayoutStore, normalizeHudLayoutStore } from '#shared/hud/hud-layout-store';
import { resolveHudConfig, resolveHudSceneCapabilities } from '#shared/hud/hud-scene-config';
import { decodeHudLayoutShareCode, encodeHudLayoutShareCode } from '#shared/hud/hud-share-code';

/**
 * Wraps any text or bytes as a share code, including bodies that the encoder would not produce.
 */
const codeOf = (body: string | Buffer) => `VRHUD1:${Buffer.from(body).toString('base64')}`;

describe('stored layouts', () => {
  it.each(HUD_LAYOUT_PRESETS)('the %s preset comes back unchanged from storage and from a code', (preset) => {
    for (const device of ['pc', 'mobile'] as const) {
      const profile = createHudLayoutProfile(device, preset);
      // The strict comparison also fails on keys set to undefined, so `controls` must really be
      // absent from a profile without any.
      expect(normalizeHudLayoutProfile(JSON.parse(JSON.stringify(profile)), device)).toStrictEqual(profile);
      // The space and the line break stand for what may be copied along with a code.
      expect(decodeHudLayoutShareCode(` ${encodeHudLayoutShareCode(profile)}\n`)).toStrictEqual({
        ...profile,
        preset: 'custom',
      });
    }
  });

  it('keeps what is usable of a damaged profile', () => {
    const { preset, gridSnapPct, widgets, controls } = normalizeHudLayoutProfile(
      {
        preset: 'ultra',
        gridSnapPct: 12.34,
        widgets: { minimap: { xPct: 40, yPct: 'top', scale: 9, wPct: 99 }, joystick: null },
        controls: {
          attack: { xPct: 1.04, yPct: 50.06, scale: 2, opacity: '0.5', visible: false },
          cancel_zone: { xPct: 98, yPct: 20, opacity: 0.1, visible: false },
          recall: { xPct: 10 },
          pc_chat: { xPct: 10, yPct: 10 },
          constructor: { xPct: 10, yPct: 10 },
        },
      },
      'mobile',
    );
    // The unknown preset falls back to "classic"; 12.34 is rounded and then held to the maximum of
    // 10.
    expect([preset, gridSnapPct]).toEqual(['classic', 10]);
    expect(widgets.minimap).toMatchObject({ xPct: 40, yPct: 2, scale: 1.5, wPct: 16 });
    // For `attack`, 1.04 is raised to 3 and the opacity given as a string is replaced by the
    // default. `cancel_zone` must stay visible. The others disappear: `recall` lacks `yPct`,
    // `pc_chat` belongs to the other device and `constructor` is no control.
    expect(controls).toEqual({
      attack: { xPct: 3, yPct: 50.1, scale: 1.5, opacity: 0.94, visible: false },
      cancel_zone: { xPct: 97, yPct: 20, scale: 1, opacity: 0.2, visible: true },
    });
  });

  it('keeps three custom slots, each cleaned for its own device', () => {
    const slots = [
      { name: '', profile: { device: 'mobile' } },
      { name: 'x' },
      { name: 'y', profile: 1 },
      {},
      {},
    ];
    // The second slot has no profile and becomes null. The third has an unusable but truthy one,
    // so it is kept with the PC defaults.
    expect(normalizeHudLayoutStore({ customSlots: slots }).customSlots).toEqual([
      { name: 'Custom', profile: createHudLayoutProfile('mobile') },
      null,
      { name: 'y', profile: createHudLayoutProfile('pc') },
    ]);
    expect(normalizeHudLayoutStore(null)).toEqual(defaultHudLayoutStore());
  });

  it('snaps to the grid', () => {
    // 37.3 / 2 = 18.65 rounds to 19 steps, giving 38; 12.26 / 0.5 = 24.52 rounds to 25 steps,
    // giving 12.5.
    expect([snapPctToGrid(37.3, 2), snapPctToGrid(37.34, 0), snapPctToGrid(12.26, 0.5)]).toEqual([
      38, 37.3, 12.5,
    ]);
  });
});

describe('share codes', () => {
  it('are base64 of compact rows', () => {
    const profile = createHudLayoutProfile('mobile');
    profile.controls = { attack: { xPct: 12.3, yPct: 50, scale: 1.2, opacity: 0.5, visible: false } };
    const code = encodeHudLayoutShareCode(profile);
    // The prefix "VRHUD1:" is 7 characters long.
    const json = Buffer.from(code.slice(7), 'base64').toString();
    expect(code).toBe(codeOf(json));
    // A row holds id, visibility as 1 or 0, x, y, scale and opacity. Codes already shared depend
    // on this order.
    expect(json).toMatch(/^{"d":"mobile","p":"classic","g":2,"w":\[\["scoreboard",1,76,2,1,0.96\],/);
    expect(json).toMatch(/,"c":\[\["attack",0,12.3,50,1.2,0.5\]\]}$/);
  });

  // In turn: a prefix in lower case, a character outside base64, a byte that UTF-8 never contains,
  // JSON that breaks off, and JSON that is valid but no object.
  it.each([
    codeOf('{}').toLowerCase(),
    'VRHUD1:e3*9',
    codeOf(Buffer.from([34, 255, 34])),
    codeOf('{"d":'),
    codeOf('null'),
  ])('refuses %s', (code) => expect(decodeHudLayoutShareCode(code)).toBeNull());

  it('drop the rows that make no sense', () => {
    // The `minimap` row is one value short and is dropped whole. In the `joystick` row, "20" is
    // read as a number, "x" leaves the classic position, `false` does not hide the widget and the
    // surplus 7 is ignored.
    const w = [
      ['minimap', 0, 30, 30, 1],
      ['__proto__', 1, 1, 1, 1, 1],
      ['joystick', false, '20', 'x', 1, 1, 7],
    ];
    // Unlike a widget, `ward` has no classic position to fall back on, so one bad coordinate
    // removes it.
    const c = [
      ['pc_chat', 1, 9, 9, 1, 1],
      ['ward', 1, 'x', 9, 1, 1],
      ['tower', 0, 120, 9, 0.2, 1],
    ];
    const classic = createHudLayoutProfile('mobile').widgets;
    expect(decodeHudLayoutShareCode(codeOf(JSON.stringify({ d: 'mobile', w, c })))).toEqual({
      ...createHudLayoutProfile('mobile', 'custom'),
      widgets: { ...classic, joystick: { ...classic.joystick, xPct: 20, opacity: 1 } },
      controls: { tower: { xPct: 97, yPct: 9, scale: 0.5, opacity: 1, visible: false } },
    });
  });
});

describe('scenes', () => {
  it.each([
    ['battle', 'Minimap LastHitTower Voice QuickChat Pings Scoreboard'],
    ['training_dummy', 'Minimap'],
    ['stage', 'Minimap Waves Guard'],
    ['world', 'Minimap Quest Channel Interact Flight Pings'],
    ['other', 'Minimap LastHitTower Pings Scoreboard'],
  ])('%s shows %s', (mode, shown) => {
    // Capabilities that are not exactly `true` are left out. The names are joined in key order, so
    // reordering the keys breaks these cases too.
    const flags = Object.entries(resolveHudSceneCapabilities(mode)).filter(([, value]) => value === true);
    expect(flags.map(([name]) => name.replace('show', '')).join(' ')).toBe(shown);
  });

  it("keep clear of a host's capsule, without touching the player's profile", () => {
    // This preset puts the minimap at the right, centred on 88 percent, where it meets the
    // capsule.
    const layoutProfile = createHudLayoutProfile('mobile', 'left_handed');
    const capsuleRect = { left: 700, bottom: 40 };
    const config = resolveHudConfig({
      width: 844,
      height: 390,
      capsuleRect,
      layoutProfile,
      platform: 'wechat_minigame',
    });
    // The capsule's left edge at 700 less a gap of 8.
    expect(config.topMenuClearanceLeft).toBe(692);
    // 12.3 percent of the height matches the capsule's bottom edge plus 8: 48 / 390. The second
    // value shows that the profile passed in still has its 2.
    expect([config.layoutProfile.widgets.minimap.yPct, layoutProfile.widgets.minimap.yPct]).toEqual([
      12.3, 2,
    ]);
    expect(config.capabilities.showVoice).toBe(false);
  });
});
