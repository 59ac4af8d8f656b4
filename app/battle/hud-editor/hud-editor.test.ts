/*
 * Checks the editor's logic without rendering it: how a profile becomes elements, how edits change
 * the profile, and how presets and share codes replace it. The first tests call plain functions on
 * profiles. The last three groups go through the editor and settings stores, which keep their
 * state from one test to the next, so each begins with editDevice and the order of the cases
 * matters there.
 */
import { expect, it } from 'vitest';
import { controlStyle } from '#app/battle/hud/layout-fit';
import {
  buildHudEditorElements,
  buildPcEditorElements,
  findHudElementOverlaps,
} from '#app/battle/hud-editor/editor-elements';
import {
  choosePreset,
  copyShareCode,
  editDevice,
  editProfile,
  importShareCode,
  useHudEditor,
} from '#app/battle/hud-editor/editor-model';
import { dragElement, editElement, shiftActionPad } from '#app/battle/hud-editor/layout-edits';
import { useSettings } from '#app/settings/settings-model';
import { createHudLayoutProfile, type HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { encodeHudLayoutShareCode } from '#shared/hud/hud-share-code';

/**
 * Shared by many tests, so they spread it into a new object instead of changing it.
 */
const classic = createHudLayoutProfile('mobile');
/**
 * A complete placement. Given to several controls, it puts them on top of each other.
 */
const MIDDLE = { xPct: 50, yPct: 50, scale: 1, opacity: 1, visible: true };
const HIDDEN = { ...MIDDLE, visible: false };
const DESKTOP = { width: 1280, height: 720, minimapSize: 'medium', remPx: 16 } as const;
/**
 * A larger root font as well as a larger screen, so that sizes in rem and sizes in percent do not
 * grow alike.
 */
const FULL_HD = { width: 1920, height: 1080, minimapSize: 'medium', remPx: 20 } as const;
const elementOf = (profile: HudLayoutProfile, id: string) =>
  buildHudEditorElements(profile).find((one) => one.id === id)!;

// Only the listed fields are compared. The left-handed attack is mirrored, 100 - 87.2 = 12.8.
// Moving the pad turns the streamer preset into a custom layout, yet the team frames must stay
// hidden. The cancel zone is shown even if its stored placement says hidden.
it.each<[string, HudLayoutProfile, object]>([
  ['attack', classic, { xPct: 87.2, yPct: 71.3, wPct: 9, hPct: 19.5, customized: false }],
  ['attack', createHudLayoutProfile('mobile', 'left_handed'), { xPct: 12.8 }],
  ['attack', { ...classic, controls: { attack: HIDDEN } }, { xPct: 50, visible: false, customized: true }],
  ['minimap', createHudLayoutProfile('mobile', 'compact'), { wPct: 12.5, customized: true }],
  ['team_frames', createHudLayoutProfile('mobile', 'streamer'), { visible: false }],
  ['team_frames', shiftActionPad(createHudLayoutProfile('mobile', 'streamer'), 20), { visible: false }],
  ['cancel_zone', { ...classic, controls: { cancel_zone: HIDDEN } }, { visible: true, allowHide: false }],
  ['joystick', classic, { visible: true, allowHide: false }],
])('%#: the stage shows %s', (id, profile, element) => {
  expect(elementOf(profile, id)).toMatchObject(element);
});

// With an inset of 44 on either side, attack moves inwards from 87.2 to 82.
it('the stage keeps clear of a notch, as the match does', () => {
  const safeInsets = { top: 0, left: 44, right: 44, bottom: 21 };
  const elements = buildHudEditorElements(classic, { safeInsets });
  const places = Object.fromEntries(elements.map(({ id, xPct }) => [id, xPct]));
  expect(places).toMatchObject({ attack: 82, settings_btn: 92.2 });
});

// All five controls share one place, but just one pair is reported: the ward is hidden, and the
// cancel zone and the target banner do not count as obstacles.
it('marks overlapping controls, unless one is hidden or only briefly visible', () => {
  const controls = {
    attack: MIDDLE,
    tower: MIDDLE,
    ward: HIDDEN,
    cancel_zone: MIDDLE,
    target_banner: MIDDLE,
  };
  expect(findHudElementOverlaps(buildHudEditorElements({ ...classic, controls }))).toEqual([
    ['attack', 'tower'],
  ]);
});

// A gridSnapPct of 0 falls back to a step of 2, so 41.3 and 51.2 become 42 and 52. Without the
// grid the step is 0.5, which gives 41.5 and 51. Minimap and joystick store their top edge, hence
// the smaller yPct for the same pointer.
it.each([
  ['recall', true, { xPct: 42, yPct: 52 }],
  ['recall', false, { xPct: 41.5, yPct: 51 }],
  ['minimap', true, { xPct: 42, yPct: 36 }],
  ['joystick', true, { xPct: 42, yPct: 40 }],
])('a drag stores %s (grid: %s)', (id, snaps, place) => {
  const profile = { ...classic, gridSnapPct: 0 };
  const { preset, widgets, controls } = dragElement(profile, elementOf(profile, id), {
    xPct: 41.3,
    yPct: 51.2,
    snaps,
  });
  // Widgets and controls are merged into one object, so a row need not say which of the two holds
  // its id.
  expect({ preset, ...widgets, ...controls }).toMatchObject({ preset: 'custom', [id]: place });
});

// Attack has no stored placement at first, so the edit must fill in the other four fields from the
// element.
it('a control that is only resized gets its previous position, and moves together with the pad', () => {
  const resized = editElement(
    { ...classic, controls: { quick_chat: MIDDLE } },
    elementOf(classic, 'attack'),
    { scale: 1.2 },
  );
  expect(resized.controls?.attack).toEqual({
    xPct: 87.2,
    yPct: 71.3,
    scale: 1.2,
    opacity: 0.94,
    visible: true,
  });
  // The pad moves by -5, which takes attack from 87.2 to 82.2. The chat button is placed too, but
  // does not belong to the pad and stays.
  expect(shiftActionPad(resized, 21).controls).toMatchObject({ attack: { xPct: 82.2 }, quick_chat: MIDDLE });
});

it.each(['classic', 'left_handed'] as const)(
  'a chat that is only faded stays in its corner (%s)',
  (preset) => {
    const profile = createHudLayoutProfile('pc', preset);
    const chat = buildPcEditorElements(profile, DESKTOP).find(({ id }) => id === 'pc_chat')!;
    const styleAfter = (change: object) => controlStyle(editElement(profile, chat, change), 'pc_chat');
    // An exact comparison: an inset here would mean that fading had fixed the chat to a place.
    // Only a change of place, as in the next line, may add one.
    expect(styleAfter({ opacity: 0.5 })).toEqual({ opacity: 0.5, scale: 1 });
    expect(styleAfter({ yPct: 60 })).toMatchObject({ inset: `60% auto auto ${chat.xPct}%` });
  },
);

// The last two numbers are the expected width and height in pixels.
it.each([
  ['skillbar', DESKTOP, 922, 164],
  ['itembar', DESKTOP, 210, 131],
  ['minimap', FULL_HD, 240, 240],
] as const)('%s, moved along the lower edge, is drawn as the battle shows it (%o)', (id, screen, w, h) => {
  const profile = createHudLayoutProfile('pc');
  // Changes the profile directly, which is possible because this one was created for the test
  // alone.
  profile.widgets[id].xPct = 50;
  const { panel } = buildPcEditorElements(profile, screen).find((one) => one.id === id)!;
  const { wPct, hPct, yPct } = panel!;
  // From percent back to pixels: on a width of 1280, a panel of about 72 percent is 922 wide.
  expect([wPct * screen.width, hPct * screen.height].map((px) => Math.round(px / 100))).toEqual([w, h]);
  // yPct is the centre, so half the height is added to find the lower edge, which must not leave
  // the screen.
  expect(yPct + hPct / 2).toBeLessThanOrEqual(100);
});

// The rows share the stored layout and depend on their order. The two rejected codes must leave
// the minimap at scale 1; the accepted one, which sets 0.85, comes last. The second code is valid
// but made for the other device, and the PC layout must not change either.
it.each([
  ['VRHUD1:spoiled', true, 1],
  [encodeHudLayoutShareCode(createHudLayoutProfile('pc', 'compact')), true, 1],
  [encodeHudLayoutShareCode(createHudLayoutProfile('mobile', 'compact')), false, 0.85],
])('%#: accepts only a valid code for the device that is being edited', (shareCode, isError, scale) => {
  editDevice('mobile');
  useHudEditor.setState({ shareCode });
  importShareCode();
  const { mobile, pc } = useSettings.getState().hudLayoutStore;
  expect([useHudEditor.getState().notice?.isError, mobile.widgets.minimap.scale, pc.preset]).toEqual([
    isError,
    scale,
    'classic',
  ]);
});

it('whoever imports the code of a preset sees the same controls', async () => {
  editDevice('mobile');
  choosePreset('streamer');
  // There is no clipboard here, but the code also stands in the box.
  await copyShareCode().catch(() => {});
  // Replacing a preset, unlike a custom layout, leaves the text field alone, so the import below
  // still reads the streamer code.
  choosePreset('classic');
  importShareCode();
  expect(elementOf(useSettings.getState().hudLayoutStore.mobile, 'team_frames').visible).toBe(false);
});

it('the own layout that a preset or a code has replaced can be imported again', () => {
  editDevice('mobile');
  editProfile((profile) => editElement(profile, elementOf(profile, 'attack'), MIDDLE));
  const own = useSettings.getState().hudLayoutStore.mobile;
  // This step puts the code of the own layout into the field. The next one replaces a mere preset
  // and must not overwrite it.
  choosePreset('compact');
  choosePreset('classic');
  importShareCode();
  expect(useSettings.getState().hudLayoutStore.mobile).toEqual(own);
  useHudEditor.setState({ shareCode: encodeHudLayoutShareCode(classic) });
  importShareCode();
  // The first import replaces the own layout and leaves its code in the field; the second reads
  // that code and brings the layout back.
  importShareCode();
  expect(useSettings.getState().hudLayoutStore.mobile).toEqual(own);
});
