/*
 * Turns untrusted or outdated layout data into a profile whose numbers are finite, rounded and
 * within range. Normalizing starts from the device's classic layout, lays the usable stored fields
 * over it and passes each placement through the sanitizing functions. Those can also be called on
 * their own, for a single widget or control. Widgets always end up complete, whereas a control
 * without a usable position is left out.
 */
import { clamp } from '#core/kernel/geometry';
import { HUD_CONTROL_DEFS, type HudDevice, isHudControlId } from '#shared/hud/hud-controls';
import {
  createHudLayoutProfile,
  HUD_LAYOUT_PRESETS,
  type HudControlPlacement,
  type HudLayoutProfile,
  type HudWidgetLayout,
  mapHudWidgets,
} from '#shared/hud/hud-layout-profile';
import { fieldsOf } from '#shared/text/outside-values';

interface Range {
  min: number;
  max: number;
  /** Number of steps per unit. */
  steps: number;
}

/**
 * Controls stay at least 3 percent away from the edges; widgets may go right up to them.
 */
const CONTROL_PLACE: Range = { min: 3, max: 97, steps: 10 };
const WIDGET_PLACE: Range = { min: 0, max: 100, steps: 10 };
const SCALE: Range = { min: 0.5, max: 1.5, steps: 100 };
const OPACITY: Range = { min: 0.2, max: 1, steps: 100 };
const GRID: Range = { min: 0, max: 10, steps: 10 };
const CONTROL_OPACITY = 0.94;

/**
 * Converts stored or received data into a valid profile; invalid values are replaced by the classic
 * layout's.
 */
export function normalizeHudLayoutProfile(raw: unknown, device: HudDevice): HudLayoutProfile {
  const classic = createHudLayoutProfile(device);
  const stored = fieldsOf(raw);
  const storedWidgets = fieldsOf(stored.widgets);
  const profile: HudLayoutProfile = {
    device,
    preset: HUD_LAYOUT_PRESETS.find((name) => name === stored.preset) ?? 'classic',
    gridSnapPct: heldTo(GRID, finiteOr(stored.gridSnapPct, classic.gridSnapPct)),
    widgets: mapHudWidgets((id) => {
      const base = classic.widgets[id];
      // Reads just position, scale, opacity and visibility. Id, labels and size come from `base`,
      // so a stored `wPct` has no effect.
      return sanitizeHudWidgetLayout({ ...base, ...readPlacement(storedWidgets[id], base) });
    }),
  };
  // Controls have no default position here, so NaN marks a coordinate that was missing or
  // unusable.
  const unplaced = { xPct: Number.NaN, yPct: Number.NaN, scale: 1, opacity: CONTROL_OPACITY, visible: true };
  for (const [id, entry] of Object.entries(fieldsOf(stored.controls))) {
    if (!isHudControlId(id) || HUD_CONTROL_DEFS[id].device !== device) continue;
    const placement = readPlacement(entry, unplaced);
    // Must run before sanitizing, which would turn NaN into 50 and put the control in the middle
    // of the screen.
    if (Number.isNaN(placement.xPct) || Number.isNaN(placement.yPct)) continue;
    // `controls` is created with the first valid entry, so it stays absent if there is none.
    profile.controls = { ...profile.controls, [id]: sanitizeHudControlPlacement(placement, id) };
  }
  return profile;
}

export function sanitizeHudWidgetLayout(widget: HudWidgetLayout): HudWidgetLayout {
  return { ...widget, ...heldInRanges(widget, WIDGET_PLACE) };
}

export function sanitizeHudControlPlacement(entry: HudControlPlacement, id?: string): HudControlPlacement {
  // Without an id, a control that must stay visible can't be recognized, and its flag is kept as
  // given.
  const mustShow = isHudControlId(id) && !HUD_CONTROL_DEFS[id].allowHide;
  return { ...heldInRanges(entry, CONTROL_PLACE), visible: mustShow || Boolean(entry.visible) };
}

/** With a step of 0, values are only rounded to one decimal. */
export function snapPctToGrid(value: number, step: number): number {
  const snapped = step > 0 ? Math.round(value / step) * step : value;
  // Removes floating-point remainders: 3 steps of 0.1 give 0.30000000000000004, which becomes 0.3.
  return Math.round(snapped * 10) / 10;
}

function readPlacement(raw: unknown, fallback: HudControlPlacement): HudControlPlacement {
  const { xPct, yPct, scale, opacity, visible } = fieldsOf(raw);
  return {
    xPct: finiteOr(xPct, fallback.xPct),
    yPct: finiteOr(yPct, fallback.yPct),
    scale: finiteOr(scale, fallback.scale),
    opacity: finiteOr(opacity, fallback.opacity),
    visible: typeof visible === 'boolean' ? visible : fallback.visible,
  };
}

function heldInRanges({ xPct, yPct, scale, opacity }: HudControlPlacement, place: Range) {
  return {
    xPct: heldTo(place, finiteOr(xPct, 50)),
    yPct: heldTo(place, finiteOr(yPct, 50)),
    scale: heldTo(SCALE, finiteOr(scale, 1)),
    opacity: heldTo(OPACITY, finiteOr(opacity, 1)),
  };
}

function heldTo({ min, max, steps }: Range, value: number): number {
  // Rounds first, so the result can't leave the range: for the grid, 12.34 becomes 12.3 and then
  // 10.
  return clamp(Math.round(value * steps) / steps, min, max);
}

function finiteOr(value: unknown, fallback: number): number {
  // `Number.isFinite` doesn't convert, so the string "0.5" yields the fallback.
  return Number.isFinite(value) ? (value as number) : fallback;
}
