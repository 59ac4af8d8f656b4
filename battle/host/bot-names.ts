/** Of a match that the player plays, seat by seat after the player's own. */
export const ALLY_BOT_NAMES = [
  '穹沙剑仙',
  '太乙真人',
  '赤脚大仙',
  '东华帝君',
  '紫微星君',
  '青莲居士',
  '南极仙翁',
  '清源真君',
  '瑶池使者',
];
export const ENEMY_BOT_NAMES = [
  '九头虫',
  '金角妖王',
  '青狮精',
  '白象怪',
  '黑熊精',
  '六耳猕猴',
  '蜘蛛妖后',
  '蜈蚣精',
  '混世魔王',
  '铁背苍狼',
];
