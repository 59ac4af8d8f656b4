/*
 * Turns the screen size, the player's layout profile and the display settings into the positions
 * of the fixed controls. The joystick comes first because the action pad is laid out from its
 * center, and the signal column then takes its direction from the pad. A scene with combat
 * controls alone gets the same positions, filtered at the end.
 */
import { layOutActionPad } from '#client/touch-hud/layout/action-pad';
import { between, HudScreen, isAt } from '#client/touch-hud/layout/hud-screen';
import type {
  HudControlCircle,
  TouchLayout,
  TouchLayoutInput,
} from '#client/touch-hud/layout/layout-records';
import { layOutPanels } from '#client/touch-hud/layout/panels';
import { layOutSignalColumn } from '#client/touch-hud/layout/signal-column';
import { clampEdgeMargin } from '#shared/hud/hud-display-config';

const COMBAT_KINDS: ReadonlySet<HudControlCircle['kind']> = new Set([
  'attack',
  'skill',
  'levelup',
  'spell',
  'item',
  'potion',
]);

/**
 * Places all controls that stay in place during a match. The same profile gives the same arrangement on every
 * screen.
 */
export function computeTouchLayout(input: TouchLayoutInput): TouchLayout {
  const screen = new HudScreen(input.width, input.height, input.safeInsets);
  const joystick = layOutJoystick(screen, input);
  const pad = layOutActionPad(screen, input, joystick.joystickDefaultCenter);
  const layout: TouchLayout = {
    screen,
    ...layOutPanels(screen, input),
    ...joystick,
    ...pad,
    circles: [...pad.circles, ...layOutSignalColumn(screen, input, pad.actionPadAnchor.dirSign)],
  };
  if (!input.sceneCapabilities.combatControlsOnly) return layout;
  return { ...layout, circles: layout.circles.filter(({ kind }) => COMBAT_KINDS.has(kind)), rects: [] };
}

/**
 * In either default position the joystick keeps its distance from the corner, whatever the shape of the
 * screen.
 */
function layOutJoystick(screen: HudScreen, { layoutProfile, displayConfig }: TouchLayoutInput) {
  const { dp, left, right, top, bottom } = screen;
  const { xPct, yPct, hPct, scale } = layoutProfile.widgets.joystick;
  // Home is 14 or 84 percent across and 68 percent down. Other values count as a position chosen
  // by the player.
  const isHome = isAt(yPct, 68) && (isAt(xPct, 14) || isAt(xPct, 84));
  const fromEdge = dp(120 + clampEdgeMargin(displayConfig.wheelEdgeMargin));
  const homeX = xPct < 50 ? left + fromEdge : right - fromEdge;
  const x = isHome ? homeX : screen.xAt(xPct);
  // For a moved joystick yPct marks the top edge, so half of the scaled height is added to reach
  // the center, while xPct already is the center.
  const y = isHome ? bottom - dp(84) : screen.yAt(yPct + (hPct * scale) / 2);
  // The center is clamped by this radius, so a large joystick moved to a border still lies fully
  // on the screen.
  const r = dp(50 * scale);
  return {
    joystickDefaultCenter: { x: between(x, left + r, right - r), y: between(y, top + r, bottom - r) },
    joystickCustomPos: !isHome,
  };
}
