import type { Phrases } from '#shared/text/phrase-book';

/** Store, rewards, events and mails. */
export const ECONOMY_PHRASES: Phrases = {
  今日已领取: 'Claimed today',
  '还需在线 {minutes} 分钟': '{minutes, plural, one {# more minute} other {# more minutes}} online',
  '{goods}×{amount}': '{amount} × {goods}',
  改名卡: 'Rename Card',
  修改一次大区角色名称: "Changes your character's name in this region once",
};
