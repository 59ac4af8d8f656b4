/*
 * Checks that sendChat rejects with the sign-in message when nobody is logged in.
 */
import { expect, test } from 'vitest';
import { sendChat } from './send-chat';

test('a line that cannot be sent fails, so that its text stays in the field', async () => {
  await expect(sendChat({ channel: 'world', text: '道友' })).rejects.toThrow('请先登录');
});
