/*
 * Checks the ticker's text for a newest line on either layout, for an empty chat online, and for
 * the offline samples on phones.
 */
import { expect, test } from 'vitest';
import type { LobbyChatLine } from '#shared/lobby/lobby-records';
import { chatTickerText } from './chat-ticker';

const whisper = (fromName: string) => ({ channel: 'private', fromName, text: '来' }) as LobbyChatLine;

test.each([
  ['pc', [whisper('甲')], true, '【密语】甲：来'],
  ['mobile', [whisper('甲'), whisper('')], true, '【私聊】来'],
  ['pc', [], true, '3 位真人在线'],
  ['mobile', [], false, '【宗门】每日'],
] as const)('the ticker on %s', (layout, latestChatTickers, serverOnline, words) => {
  // The real count of 3 wins over 9. Turn 5 over four samples picks index 1, the sect sample. A
  // whisper without a name must lose its colon too.
  const serverStats = { onlinePlayers: 9, realOnlinePlayers: 3 };
  expect(chatTickerText({ latestChatTickers, serverOnline, serverStats }, layout, 5)).toContain(words);
});
