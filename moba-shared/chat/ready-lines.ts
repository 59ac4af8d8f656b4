import { PING_ANSWERS } from '#core/bots/people/ping-answers';
import { isPraise, QUICK_CHAT_MESSAGES } from '#shared/chat/quick-chat';
import { LANE_QUICK_CHAT_LINES } from '#shared/lanes/lane-roles';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { translate } from '#shared/text/translate';

const READY_LINES = new Set<string>([
  ...QUICK_CHAT_MESSAGES.map(({ text }) => text),
  ...LANE_QUICK_CHAT_LINES,
  ...Object.values(PING_ANSWERS),
]);

/** A line of the lobby chat; texts written by the server are translated. */
export function lobbyLineText({ channel, kind, text }: LobbyChatLine): string {
  const isWrittenByServer = channel === 'system' || kind === 'system';
  return isWrittenByServer ? translate(text) : readyLineText(text);
}

/** Prepared messages are shown in each reader's language; typed text is not changed. */
export function readyLineText(text: string): string {
  return READY_LINES.has(text) || isPraise(text) ? translate(text) : text;
}
