/*
 * Keeps the player's favourite quick lines in storage, as a list of message ids with a fixed
 * length.
 */
import { readStored, writeStored } from '#app/settings/stored-record';
import { DEFAULT_QUICK_CHAT_WHEEL, getQuickChatMessage } from '#shared/chat/quick-chat';

const SLOTS_KEY = 'vantor_rift_quick_chat_slots_v1';
const SLOTS = DEFAULT_QUICK_CHAT_WHEEL.length;

/** Returns the ids of the player's favourite lines. */
export function loadQuickChatSlots(): string[] {
  const stored = readStored(SLOTS_KEY);
  // A list of another length, or with a single unknown id, is dropped as a whole in favour of the
  // defaults. These are copied, so callers can't change the shared list.
  const isWhole =
    Array.isArray(stored) && stored.length === SLOTS && stored.every((id) => getQuickChatMessage(id));
  return isWhole ? stored : [...DEFAULT_QUICK_CHAT_WHEEL];
}

export function saveQuickChatSlots(ids: readonly string[]): void {
  writeStored(SLOTS_KEY, ids.slice(0, SLOTS));
}
