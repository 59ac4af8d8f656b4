/*
 * Cleans a player's whole set of layouts: one profile per device plus the custom slots. Default
 * values take the same path, as the cleaned form of no data at all.
 */
import { normalizeHudLayoutProfile } from '#shared/hud/hud-layout-cleaning';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { fieldsOf } from '#shared/text/outside-values';

/** All layouts of a player, as stored on the device and in the cloud. */
export interface HudLayoutStore {
  pc: HudLayoutProfile;
  mobile: HudLayoutProfile;
  /**
   * Null marks an empty slot. A stored list shorter than three stays short; a longer one is cut.
   */
  customSlots: (HudCustomSlot | null)[];
}

export interface HudCustomSlot {
  name: string;
  profile: HudLayoutProfile;
}

const CUSTOM_SLOTS = 3;

export function defaultHudLayoutStore(): HudLayoutStore {
  return normalizeHudLayoutStore(undefined);
}

/** Converts stored or received data into a valid record. */
export function normalizeHudLayoutStore(raw: unknown): HudLayoutStore {
  const { pc, mobile, customSlots } = fieldsOf(raw);
  return {
    pc: normalizeHudLayoutProfile(pc, 'pc'),
    mobile: normalizeHudLayoutProfile(mobile, 'mobile'),
    customSlots: Array.isArray(customSlots)
      ? customSlots.slice(0, CUSTOM_SLOTS).map(readCustomSlot)
      : new Array(CUSTOM_SLOTS).fill(null),
  };
}

function readCustomSlot(raw: unknown): HudCustomSlot | null {
  const { name, profile } = fieldsOf(raw);
  // Any truthy profile fills the slot, even the number 1, which then becomes a classic PC layout.
  if (!profile) return null;
  // A slot may hold either device's layout, so the device is read from the profile itself, with PC
  // as the default. Empty, missing or object names become "Custom", while a number is kept as
  // text.
  return {
    name: (typeof name === 'object' ? '' : String(name ?? '')) || 'Custom',
    profile: normalizeHudLayoutProfile(profile, fieldsOf(profile).device === 'mobile' ? 'mobile' : 'pc'),
  };
}
