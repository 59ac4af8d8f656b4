/*
 * Computes new profiles from edits without saving them or changing their input. Edits of one
 * element end in withPlacement, which cleans the values and stores them under the widgets or the
 * controls. Elements are handled by their centre but widgets are stored by their top edge, so a
 * vertical place passes through topToCenter first. The preset is spelt out before the profile
 * becomes custom, because what the preset implied would otherwise be lost with its name.
 */
import type { HudEditorElement } from '#app/battle/hud-editor/editor-elements';
import { ACTION_PAD_CONTROL_IDS } from '#shared/hud/hud-controls';
import {
  sanitizeHudControlPlacement,
  sanitizeHudWidgetLayout,
  snapPctToGrid,
} from '#shared/hud/hud-layout-cleaning';
import {
  type HudControlPlacement,
  type HudLayoutProfile,
  isPadOnLeft,
  withPresetSpeltOut,
} from '#shared/hud/hud-layout-profile';

/* Each function returns a changed copy of the profile, which then counts as customised. */

const FREE_STEP_PCT = 0.5;
/**
 * Smaller shifts leave the placed buttons untouched.
 */
const LEAST_PAD_SHIFT_PCT = 0.05;

/** `change` contains the centre of the element, even for widgets, which are stored by their top edge. */
export function editElement(
  profile: HudLayoutProfile,
  element: HudEditorElement,
  change: Partial<HudControlPlacement>,
): HudLayoutProfile {
  // Compared with undefined, because 0 is a valid place. A new scale in the same change counts
  // towards the half height.
  const yPct =
    change.yPct === undefined ? undefined : change.yPct - topToCenter(profile, element, change.scale);
  // Without a new yPct the key must stay absent: spreading an undefined one would overwrite the
  // stored place.
  return withPlacement(profile, element, yPct === undefined ? change : { ...change, yPct });
}

export function dragElement(
  profile: HudLayoutProfile,
  element: HudEditorElement,
  { xPct, yPct, snaps }: { xPct: number; yPct: number; snaps: boolean },
): HudLayoutProfile {
  const snap = (value: number) => snapPctToGrid(value, snaps ? gridStepOf(profile) : FREE_STEP_PCT);
  // The centre is snapped first, then the top edge that follows from it: with a step of 2 and a
  // half height of 15.6, 51.2 becomes 52, then 36.4, then 36.
  return withPlacement(profile, element, {
    xPct: snap(xPct),
    yPct: snap(snap(yPct) - topToCenter(profile, element)),
  });
}

export function gridStepOf({ gridSnapPct }: HudLayoutProfile): number {
  // A step of 0 or none at all counts as 2, and 0.5 is raised to 1.
  return Math.max(1, gridSnapPct || 2);
}

/** Distance from the nearest vertical edge of the screen, in percent. */
export function padDistanceOf({ widgets: { actionpad } }: HudLayoutProfile): number {
  return isPadOnLeft(actionpad) ? actionpad.xPct : 100 - actionpad.xPct;
}

/** Moves the action pad together with buttons that the player has placed. */
export function shiftActionPad(profile: HudLayoutProfile, distancePct: number): HudLayoutProfile {
  const { actionpad } = profile.widgets;
  // The pad keeps its side: a distance of 21 means 21 on the left and 79 on the right.
  const xPct = isPadOnLeft(actionpad) ? distancePct : 100 - distancePct;
  const shift = xPct - actionpad.xPct;
  const widgets = { ...profile.widgets, actionpad: sanitizeHudWidgetLayout({ ...actionpad, xPct }) };
  const shifted: HudLayoutProfile = { ...withPresetSpeltOut(profile), preset: 'custom', widgets };
  for (const id of Math.abs(shift) > LEAST_PAD_SHIFT_PCT ? ACTION_PAD_CONTROL_IDS : []) {
    // Buttons without a stored placement need no shift of their own and get no entry here.
    const place = profile.controls?.[id];
    if (place)
      shifted.controls = {
        ...shifted.controls,
        [id]: sanitizeHudControlPlacement({ ...place, xPct: place.xPct + shift }, id),
      };
  }
  return shifted;
}

/**
 * Half the height in percent, at the given scale; zero for controls, which are stored by their
 * centre.
 */
function topToCenter(profile: HudLayoutProfile, element: HudEditorElement, scale = element.scale): number {
  if (element.kind === 'control') return 0;
  if (element.id === 'joystick') return (profile.widgets.joystick.hPct * scale) / 2;
  // The element's hPct already includes its scale, which is divided out first: 24 at scale 1.2
  // becomes 30 at 1.5, and half of that is 15. The limit of 0.1 prevents a division by zero.
  return (element.hPct * scale) / Math.max(0.1, element.scale) / 2;
}

function withPlacement(
  profile: HudLayoutProfile,
  element: HudEditorElement,
  change: Partial<HudControlPlacement>,
): HudLayoutProfile {
  const edited: HudLayoutProfile = { ...withPresetSpeltOut(profile), preset: 'custom' };
  if (element.kind === 'widget') {
    const widget = sanitizeHudWidgetLayout({ ...profile.widgets[element.id], ...change });
    return { ...edited, widgets: { ...profile.widgets, [element.id]: widget } };
  }
  // A control edited for the first time has no placement, so the values shown on the stage serve
  // as the base; otherwise changing its size would lose its place.
  const placement = sanitizeHudControlPlacement(
    { ...(profile.controls?.[element.id] ?? element), ...change },
    element.id,
  );
  return { ...edited, controls: { ...edited.controls, [element.id]: placement } };
}
