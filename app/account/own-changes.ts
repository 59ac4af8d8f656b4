import type { SettingsData } from '#shared/account-api/settings';
import { fieldsOf, isRecord } from '#shared/text/outside-values';

/** These only make sense as a whole: two keys may have been swapped, or a layout rearranged. */
const WHOLES = ['keybinds', 'pc', 'mobile', 'customSlots'];

/** The account's settings with everything that was changed on this device since both last agreed. */
export function withOwnChanges(own: object, agreed: unknown, account: SettingsData): SettingsData {
  // In the order of this device, so that `isSame` recognises what it already has.
  const merged: Record<string, unknown> = { ...own, ...account };
  for (const [field, value] of Object.entries(own)) {
    const before = fieldsOf(agreed)[field];
    const other = account[field];
    if (hasParts(field, value, other)) merged[field] = withOwnChanges(value, before, fieldsOf(other));
    else if (other === undefined || !isSame(value, before)) merged[field] = value;
  }
  return merged;
}

/** What the device still has of the earlier settings. */
export function unchangedParts(earlier: unknown, own: object): SettingsData {
  const unchanged: Record<string, unknown> = {};
  for (const [field, value] of Object.entries(own)) {
    const before = fieldsOf(earlier)[field];
    if (hasParts(field, value, before)) unchanged[field] = unchangedParts(before, value);
    else if (isSame(value, before)) unchanged[field] = value;
  }
  return unchanged;
}

function hasParts(field: string, ...values: unknown[]): boolean {
  return values.every(isRecord) && !WHOLES.includes(field);
}

export function isSame(one: unknown, other: unknown): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}
