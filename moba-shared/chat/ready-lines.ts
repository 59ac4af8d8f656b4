import { QUICK_CHAT_MESSAGES } from '#shared/chat/quick-chat';
import { LANE_QUICK_CHAT_LINES } from '#shared/lanes/lane-roles';
import { translate } from '#shared/text/translate';

const READY_LINES = new Set([...QUICK_CHAT_MESSAGES.map(({ text }) => text), ...LANE_QUICK_CHAT_LINES]);

/** A line that was said with one tap reads in each player's language. Typed words stay as they are. */
export function readyLineText(text: string): string {
  return READY_LINES.has(text) ? translate(text) : text;
}
