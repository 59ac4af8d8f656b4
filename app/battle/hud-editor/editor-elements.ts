/*
 * Converts a HUD layout profile into a flat list of elements that the editor can show and move,
 * and finds pairs that are in each other's way. For touch, the layout is computed in pixels from a
 * copy of the profile with its entries made visible, and the boxes are then converted to percent.
 * For PC, positions are taken from the profile and its placed controls, which are in percent
 * already. Both ways share the helpers that add names, visibility and the mark for customized
 * elements, and these read the real profile, so hidden elements are listed but still reported as
 * hidden.
 */
import { type HudRoom, movedPanelSize, placePcControls } from '#app/battle/hud/layout-fit';
import { isAt } from '#client/touch-hud/layout/hud-screen';
import {
  type Box,
  centerOf,
  squareAround,
  type TouchLayout,
  type TouchLayoutInput,
} from '#client/touch-hud/layout/layout-records';
import { isScoreboardHome, isShopDocked, shopBox, topToolsBox } from '#client/touch-hud/layout/panels';
import { computeTouchLayout } from '#client/touch-hud/layout/touch-layout';
import { defaultCapabilities } from '#client/touch-hud/touch-hud-options';
import {
  ACTION_PAD_CONTROL_IDS,
  HUD_CONTROL_DEFS,
  type HudControlDef,
  type HudControlId,
  PC_HUD_CONTROL_IDS,
} from '#shared/hud/hud-controls';
import { DEFAULT_HUD_DISPLAY_CONFIG } from '#shared/hud/hud-display-config';
import {
  createHudLayoutProfile,
  type HudControlPlacement,
  type HudLayoutProfile,
  type HudWidgetId,
  isOnRightSide,
  mapHudWidgets,
} from '#shared/hud/hud-layout-profile';
import { DEFAULT_LOCAL_SPELLS, REFERENCE_SCREEN, resolveHudConfig } from '#shared/hud/hud-scene-config';
import { PC_HUD_WIDGET_IDS } from '#shared/hud/pc-hud-controls';
import type { TextPair } from '#shared/text/text-pair';

/**
 * An element that can be moved in the editor. Its position is its centre. Position and size are given in
 * percent of the screen.
 */
export type HudEditorElement = HudControlPlacement &
  Omit<HudControlDef, 'id' | 'device'> & {
    wPct: number;
    hPct: number;
    customized: boolean;
    /** Where a panel really is, if the window decides about its size. */
    panel?: { yPct: number; wPct: number; hPct: number };
  } & ({ kind: 'widget'; id: HudWidgetId } | { kind: 'control'; id: HudControlId });

export interface EditorScreen {
  width?: number;
  height?: number;
  safeInsets?: TouchLayoutInput['safeInsets'];
  wheelEdgeMargin?: number;
  skillEdgeMargin?: number;
}

const SHORT_NAMES: Partial<Record<HudWidgetId, TextPair>> = {
  minimap: ['小地图', 'Map'],
  scoreboard: ['战绩栏', 'Score'],
  itembar: ['商店', 'Shop'],
  joystick: ['摇杆', 'Move'],
};
const JOYSTICK_DP = 104;
/**
 * Combat controls come first, then utility ones, each group in the order of the original list.
 */
const PAD_ORDER = ['combat', 'utility'].flatMap((category) =>
  ACTION_PAD_CONTROL_IDS.filter((id) => HUD_CONTROL_DEFS[id].category === category),
);
const SIGNAL_IDS = Object.values(HUD_CONTROL_DEFS)
  .filter(({ category }) => category === 'signal')
  .map(({ id }) => id);
/** These are only shown for short moments, so they may overlap with other elements. */
const NEVER_IN_THE_WAY: readonly string[] = ['cancel_zone', 'target_banner'];

/** The controls of the touch HUD as placed in a battle, including hidden ones. */
export function buildHudEditorElements(
  profile: HudLayoutProfile,
  screen: EditorScreen = {},
): HudEditorElement[] {
  const input = layoutInputOf(profile, screen);
  // Hidden elements need a box as well, so only the computation gets the copy. The input keeps the
  // real profile, from which visibility is read later.
  const layout = computeTouchLayout({ ...input, layoutProfile: withAllShown(profile) });
  return [
    ...touchWidgets(layout, input),
    ...roundControls(layout, profile),
    ...screenControls(layout, input),
  ];
}

export type PcEditorScreen = Pick<HudRoom, 'width' | 'height' | 'minimapSize'> & { remPx: number };

export function buildPcEditorElements(
  profile: HudLayoutProfile,
  { remPx, ...screen }: PcEditorScreen,
): HudEditorElement[] {
  // The default profile tells whether a widget is still at home, and it supplies the short names.
  const classic = createHudLayoutProfile('pc').widgets;
  const controls = placePcControls(profile);
  const widgets = PC_HUD_WIDGET_IDS.map((id) => {
    const { xPct, yPct, wPct, hPct, scale } = profile.widgets[id];
    // A panel with a size of its own is moved up if it would leave the screen at the bottom. At
    // yPct 80 and a height of 30, its top becomes 70 and its centre 85.
    const size = movedPanelSize(id, { ...screen, widgets: profile.widgets }, remPx);
    // The profile stores the top edge, but elements are placed by their centre. With yPct 10, hPct
    // 20 and scale 1.5, the height is 30 and the centre is at 25.
    const place = {
      ...{ xPct, yPct: yPct + (hPct * scale) / 2, wPct: wPct * scale, hPct: hPct * scale },
      panel: size && { ...size, yPct: Math.min(yPct, 100 - size.hPct) + size.hPct / 2 },
    };
    const isHome = isAt(xPct, classic[id].xPct) && isAt(yPct, classic[id].yPct);
    const { labelZh: shortZh, labelEn: shortEn } = classic[id];
    return { ...widgetElement(profile, id, isHome), shortZh, shortEn, ...place };
  });
  return [
    ...widgets,
    ...PC_HUD_CONTROL_IDS.map((id) => {
      // Later entries win below: the placement replaces values of the general element, and the
      // scaled size replaces the unscaled one.
      const { wPct, hPct, scale } = controls[id];
      return {
        ...controlElement(profile, id, controls[id]),
        ...controls[id],
        wPct: wPct * scale,
        hPct: hPct * scale,
      };
    }),
  ];
}

/**
 * Each pair is reported once, with the element that comes first in the list in front. Hidden
 * elements are ignored.
 */
export function findHudElementOverlaps(elements: readonly HudEditorElement[]): [string, string][] {
  const shown = elements.filter(({ id, visible }) => visible && !NEVER_IN_THE_WAY.includes(id));
  return shown.flatMap((first, index) =>
    shown
      .slice(index + 1)
      .filter((second) => overlap(first, second))
      .map(({ id }): [string, string] => [first.id, id]),
  );
}

function overlap(a: HudEditorElement, b: HudEditorElement): boolean {
  // Slight contact is tolerated. Two boxes 10 wide collide when their centres are less than 8.8
  // apart, two circles only below 7.8, because the corners around a circle are empty. Both axes
  // must be too close.
  const shrink = a.shape === 'circle' && b.shape === 'circle' ? 0.78 : 0.88;
  return (
    Math.abs(a.xPct - b.xPct) < ((a.wPct + b.wPct) * shrink) / 2 &&
    Math.abs(a.yPct - b.yPct) < ((a.hPct + b.hPct) * shrink) / 2
  );
}

function layoutInputOf(layoutProfile: HudLayoutProfile, screen: EditorScreen): TouchLayoutInput {
  const { safeInsets, displayConfig } = resolveHudConfig(screen);
  // A smaller window is treated as 320 by 200, and a missing size as the reference screen.
  return {
    width: Math.max(320, screen.width ?? REFERENCE_SCREEN.width),
    height: Math.max(200, screen.height ?? REFERENCE_SCREEN.height),
    safeInsets,
    layoutProfile,
    displayConfig: { ...DEFAULT_HUD_DISPLAY_CONFIG, ...displayConfig },
    sceneCapabilities: defaultCapabilities(false),
    localSpells: DEFAULT_LOCAL_SPELLS,
    minimapExpanded: false,
    signalsCollapsed: false,
  };
}

function withAllShown(profile: HudLayoutProfile): HudLayoutProfile {
  // Only controls with a placement of their own have an entry here. The others follow their usual
  // visibility.
  const placements = Object.entries(profile.controls ?? {}).map(([id, place]) => [
    id,
    { ...place, visible: true },
  ]);
  return {
    ...profile,
    widgets: mapHudWidgets((id) => ({ ...profile.widgets[id], visible: true })),
    controls: Object.fromEntries(placements),
  };
}

function touchWidgets(layout: TouchLayout, input: TouchLayoutInput): HudEditorElement[] {
  const { screen, minimapRect } = layout;
  const { layoutProfile: profile } = input;
  const { minimap, joystick } = profile.widgets;
  // The minimap has a home at the top of either side, so changing sides alone does not make it
  // customized.
  const isMinimapHome = isAt(minimap.xPct, isOnRightSide(minimap) ? 88 : 10) && isAt(minimap.yPct, 2);
  const rows: [HudWidgetId, Box, isHome: boolean][] = [
    ['minimap', minimapRect, isMinimapHome],
    ['scoreboard', layout.scoreboardRect, isScoreboardHome(profile)],
    ['itembar', shopBox(screen, input, minimapRect), isShopDocked(profile)],
    [
      'joystick',
      squareAround(layout.joystickDefaultCenter, screen.dp(JOYSTICK_DP * joystick.scale)),
      !layout.joystickCustomPos,
    ],
  ];
  return rows.map(([id, box, isHome]) => ({
    ...widgetElement(profile, id, isHome),
    ...inPercent(layout, box),
  }));
}

function roundControls(layout: TouchLayout, profile: HudLayoutProfile): HudEditorElement[] {
  const pad = profile.widgets.actionpad;
  const { cancelZone } = layout;
  const round = (id: HudControlId, usual: Shown) => {
    // A control without a circle in the layout takes the place of the cancel zone, whose radius
    // has another name.
    const { cx, cy, visualR } = layout.circles.find((one) => one.id === id) ?? {
      ...cancelZone,
      visualR: cancelZone.r,
    };
    return {
      ...controlElement(profile, id, usual),
      ...inPercent(layout, squareAround({ x: cx, y: cy }, 2 * visualR)),
    };
  };
  // Without a placement, pad controls follow the visibility and opacity of the whole pad. The
  // cancel zone takes only the visibility from it, and signals are visible.
  return [
    ...PAD_ORDER.map((id) => round(id, id === 'cancel_zone' ? { visible: pad.visible, opacity: 0.88 } : pad)),
    ...SIGNAL_IDS.map((id) => round(id, { visible: true, opacity: 0.92 })),
  ];
}

/**
 * Controls that are only visible at times or that are not drawn on the canvas. Each is represented by a box
 * of its usual size.
 */
function screenControls(layout: TouchLayout, input: TouchLayoutInput): HudEditorElement[] {
  const { screen, minimapRect: map } = layout;
  const { dp, width } = screen;
  const { layoutProfile: profile } = input;
  const isMirrored = isOnRightSide(profile.widgets.minimap);
  // The settings button sits on the side opposite the minimap.
  const settingsX = isMirrored ? screen.left + dp(22) : screen.right - dp(22);
  // Puts a box on the inner side of the map. If the map is on the right, the box's own width is
  // subtracted too: a gap of 4 and a width of 24 start 28 dp left of the map.
  const besideMap = (gapDp: number, top: number, [w, h]: [number, number]): Box => {
    const x = isMirrored ? map.x - dp(gapDp + w) : map.x + map.w + dp(gapDp);
    return { x: screen.fitX(x, dp(w), gapDp), y: top, w: dp(w), h: dp(h) };
  };
  // The opacity applies only without a placement. The voice rail goes up by 37 dp, half its
  // height, so its centre is at 68 percent of the map's height.
  const rows: [HudControlId, Box, opacity: number][] = [
    ['voice_rail', besideMap(4, map.y + 0.68 * map.h - dp(37), [24, 74]), 0.92],
    ['team_frames', besideMap(6, map.y + dp(2), [98, 24]), 0.96],
    // On a tablet it reaches under the tools, which must stay in reach.
    ['target_banner', { x: width / 2 - dp(76), y: screen.top + dp(7), w: dp(152), h: dp(34) }, 0.92],
    ['top_tools', topToolsBox(screen, layout.scoreboardRect), 0.96],
    ['settings_btn', squareAround({ x: settingsX, y: screen.top + dp(19) }, dp(30)), 0.96],
  ];
  return rows.map(([id, box, opacity]) => {
    // The streamer preset hides the team frames, unless a placement says otherwise.
    const visible = id !== 'team_frames' || profile.preset !== 'streamer';
    return {
      ...controlElement(profile, id, { visible, opacity }),
      ...inPercent(layout, placedBox(layout, box, profile.controls?.[id])),
    };
  });
}

function placedBox({ screen }: TouchLayout, box: Box, placement: HudControlPlacement | undefined): Box {
  if (!placement) return box;
  // The placement gives the centre, so half of the scaled size is subtracted. A box 30 wide at
  // scale 1.5 becomes 45 wide and starts 22.5 before its centre.
  const w = box.w * placement.scale;
  const h = box.h * placement.scale;
  const x = screen.fitX(screen.xAt(placement.xPct) - w / 2, w, 4);
  return { x, y: screen.fitY(screen.yAt(placement.yPct) - h / 2, h, 4), w, h };
}

/**
 * What applies to a control that has no placement of its own.
 */
type Shown = Pick<HudControlPlacement, 'visible' | 'opacity'>;

function controlElement(profile: HudLayoutProfile, id: HudControlId, usual: Shown) {
  const { device: _, ...def } = HUD_CONTROL_DEFS[id];
  const placement = profile.controls?.[id];
  // A placement replaces both values together. Controls that may not be hidden are reported as
  // visible below, whatever it says.
  const { visible, opacity } = placement ?? usual;
  const scale = placement?.scale ?? 1;
  return {
    ...def,
    kind: 'control',
    scale,
    opacity,
    visible: visible || !def.allowHide,
    customized: !!placement,
  } as const;
}

/**
 * The callers decide whether the position is the usual one, since each widget has its own rule. A
 * changed scale also counts as customized.
 */
function widgetElement(profile: HudLayoutProfile, id: HudWidgetId, isHome: boolean) {
  const widget = profile.widgets[id];
  const [shortZh, shortEn] = SHORT_NAMES[id] ?? [widget.labelZh, widget.labelEn];
  const form =
    id === 'joystick'
      ? ({ shape: 'circle', category: 'combat' } as const)
      : ({ shape: 'rect', category: 'hud' } as const);
  return {
    ...widget,
    ...form,
    kind: 'widget',
    shortZh,
    shortEn,
    // Without it, nobody could walk by touch.
    allowHide: id !== 'joystick',
    customized: !isHome || widget.scale !== 1,
  } as const;
}

function inPercent({ screen: { width, height } }: TouchLayout, box: Box) {
  // Rounds to one decimal: 100 of 844 pixels become 11.8.
  const percent = (part: number, whole: number) => Math.round((1000 * part) / whole) / 10;
  const { x, y } = centerOf(box);
  return {
    xPct: percent(x, width),
    yPct: percent(y, height),
    wPct: percent(box.w, width),
    hPct: percent(box.h, height),
  };
}
