import type { Phrases } from '#shared/text/phrase-book';

/** The skills of play that a stage trains, and the report's comments on them. */
const LESSONS: Phrases = {
  有效走砍: 'Kiting',
  预判命中: 'Aim',
  有效规避: 'Dodging',
  打断与救援: 'Baiting',
  '{done}/{all} 次{metric}，{rest}': '{metric} {done}/{all} · {rest}',
  '{done}/{all} 次{metric}': '{metric} {done}/{all}',
  '{metric}：{advice}': '{metric}: {advice}',
  '补齐至少 {tries} 次{metric}有效练习': '{metric}: give it at least {tries} tries',
  本段关键动作全部达标: 'You made no mistakes',
  '仙鼎只剩 {health}%：先斩砸鼎的妖兽': 'Cauldron at {health}%: slay the beasts next to it first',
  本段有效练习样本不足: 'Too few tries to judge',
  已完成本段目标: 'Goal reached',
  本段记录不完整: 'Something went wrong here',

  '出手后原地站桩，建议普攻后立即侧移拉扯': 'you stood still after your attack. Step aside at once.',
  普攻出手后及时侧移: 'step aside right after you attack.',
  '技能未命中，尝试预判目标移动方向': 'your skill missed. Aim where they are going.',
  '技能弹道偏离目标，建议预判目标位移落点后再释放': 'your shot went wide. Aim where they are going.',
  '范围技能未覆盖目标，建议观察目标走位再落技能': 'your skill landed beside them. Watch how they move first.',
  范围技能施放时目标不在有效半径内: 'nobody was near enough for that skill.',
  突进落点未命中敌方目标: 'your dash hit nobody.',
  预警锁定后未向侧方撤出危险线: 'you stayed in the line. Leave it sideways.',
  未能及时撤出地面预警范围: 'you were still in the marked area when it struck.',
};

/** Hints shown over the arena during a run. */
const HINTS: Phrases = {
  '本关目标：{goal}': '{goal}',
  '等出手，再移动（侧移离开冲扑预警线）': 'Wait for your blow to land, then step out of the red line',
  '普攻出手后立即侧移，躲开妖狼冲扑再反击':
    'Attack, step aside at once, let the wolf lunge past, then strike again',
  '边打边撤，先解决后排弓妖': 'Fight on the retreat. Archers first.',
  '预警亮起就撤向侧面，把魔王的冲锋引向石柱':
    "Leave marked areas sideways, and lure the king's charge into a pillar",
  '围攻之中先保命：侧移躲扇斩，用位移或护盾化解重锤':
    'Stay alive: sidestep the sweeps, and dash or shield through the hammer',
  '背靠石柱引巨灵神冲锋，趁它撞柱破防全力输出':
    'Stand before a pillar. When the colossus crashes into it, give it all you have.',
  '边打边撤，每次普攻之后都换个位置': 'Fight on the retreat: move after every attack',
  '血少就绕着石柱走：妖兽追不上，箭也射不穿，趁隙出手':
    "When hurt, circle a pillar: beasts can't catch you, arrows can't pass. Strike in between",
  '把石柱留在身前：躲开预警，引首领撞柱，趁它破防出手':
    'Keep a pillar in front of you: dodge, lure the boss into it, and strike while it is stunned',
  '先斩砸鼎的妖兽：出手，侧移，再出手':
    'Slay the beasts at the cauldron first: strike, sidestep, strike again',
  '撞柱破防！易伤 +35%': 'Stunned! +35% damage',
};

/** The steps of the swordsman's combo. */
const COMBOS: Phrases = {
  '利用普攻接 Q 重置与 E 旋风剑轮建立有效连段': 'Attack, use Q to attack again at once, then spin with E',
  '移动靶换向后跟进贴身，保持 E 旋风剑轮连续命中':
    'Stay close when the target turns, and keep hitting it with E',
  '从多名目标中选对残血可终结目标，用 R 天穹断剑完成斩杀后撤离':
    'Find the one with little health left, finish it with R, and get away',
  第一段: 'Part 1',
  第二段: 'Part 2',
  毕业挑战: 'Final',
  破风旋轮: 'Windbreaker and Wheel',
  变向追击: 'The chase',
  断剑收割: 'The execution',
  '试炼连段通过 {passed}/{all}': 'Parts of the combo passed: {passed}/{all}',
  '缺少第 {step} 步操作（{slot}）': 'Step {step} is missing: {slot}',
  本段考核通过: 'Passed',
  起手普攻未命中目标: 'Your opening attack missed',
  'Q 破风重剑未命中目标，请贴身重置普攻': 'Q missed. Get close, and use it right after an attack.',
  'E 旋风剑轮未命中目标': 'E missed',
  '靶位换向后未及时开 Q 加速跟进命中': 'Use Q to keep up when the target turns',
  'E 旋风未能跟随换向目标持续命中': 'Stay on the target with E when it turns',
  'R 天穹断剑未命中正确的低血量终结目标': 'Use R on the one with little health left',
  '换向后跟紧目标，保持旋风至少两次命中': 'Stay close when the target turns: E must hit twice',
  '选择残血目标，用 R 完成斩杀': 'Pick the one with little health left, and finish it with R',
  '已完成终结，继续后撤两米': 'Finished. Now back off two meters.',
};

/** The trials: campaign, tower and daily stage, with their goals and results. */
export const TRIAL_PHRASES: Phrases = {
  渡劫闯关: 'Trials',
  '破关成功 {stars}': 'Cleared {stars}',
  挑战失败: 'Failed',
  '镇妖塔 · 第 {floor} 层': 'Demon Tower · Floor {floor}',
  每日秘境: 'Daily Stage',
  ...LESSONS,
  ...HINTS,
  ...COMBOS,

  上一笔挑战操作正在确认中: 'One moment: your last run is being confirmed',
  '关卡已结算，九州名册未同步。请重新进入读取云端进度。':
    "The stage counts, but your heroes aren't up to date. Open the World again.",
  账号已切换: 'You switched accounts',
  旧版关卡未启用商店: 'This stage has no shop',
};
