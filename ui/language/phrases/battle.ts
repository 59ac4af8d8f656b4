import type { Phrases } from '#shared/text/phrase-book';

/** What a running match says: hosts, the HUD and its touch controls, bots, the support's waves. */
export const BATTLE_PHRASES: Phrases = {
  对局已结束或已被中止: 'This match is over or was stopped.',
  该对局连接已被新设备接管: 'You joined this match from another device.',
  不能观战自己所在的对局: "You can't spectate your own match.",
  观战席已满: 'No spectator seats left.',
  '客户端版本不符，请刷新后重试': 'Your game is out of date. Reload the page.',

  取消施法: 'Cancel',
  引导中: 'Channeling',
  '已阵亡 · {seconds}s 后复活': 'Dead · back in {seconds}s',
  '已阵亡 · 等待复活': 'Dead · waiting to respawn',
  '{amount} 金': '{amount}g',

  '收到，立即后撤': 'Got it, backing off',
  '收到，会小心': "Got it, I'll be careful",
  '收到，正在赶来支援': 'On my way to help',
  '太远了，来不及': "Too far, I won't make it",
  先守基地: 'Defend the base first',
  '打不过，我先撤': "Can't win this, backing off",
};
