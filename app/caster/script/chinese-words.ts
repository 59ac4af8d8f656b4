/**
 * Words by which bots understand the player. Ready-made messages are sent in Chinese whatever the player reads,
 * so bots need them in every language. Whoever says not to attack does not call for an attack,
 * but whoever asks whether to (要不要) does. 马上, 上路, 上单 and 上半区 say when and where.
 */
export const CHINESE_WORDS = {
  rally: /(?<!别|(?<!要)不要)(?:集合|开团|越塔|集火|推高地|(?<!马)上(?![路单半]))/,
  retreat: /撤退|回城|守塔|别追|消失|小心/,
  dragon: /龙|先锋|排眼|灵眼|控河/,
  thanks: /多谢|谢谢|感谢/,
  sorry: /失误|我的|抱歉|对不起/,
  praise: /妙哉|漂亮|666|秀|点赞|稳住|必胜/,
};
