/*
 * Supplies two-line exchanges in which one caster opens and another replies, grouped by hero, by
 * phase of the match and as general banter. Each entry is a function made by pair(), which fixes
 * the two speakers at load time and fills in the names and numbers when it is called with a
 * context. Hero pairs need a different context from the other two groups, so the lists can't be
 * mixed. Picking an entry that suits the moment is left to the caller.
 */
import type { CasterId } from '#app/caster/desk/personas';

export interface DeskPair {
  leadCaster: CasterId;
  leadText: string;
  replyCaster: CasterId;
  replyText: string;
}

/**
 * Every word is required, even though a single pair uses only a few, so a caller can fill one
 * context and try any phase or banter pair with it. goldText is a bare amount here too: the lines
 * put 领先 or 差 before it.
 */
export type DeskContext = Record<
  | 'blueTeam'
  | 'redTeam'
  | 'leadTeam'
  | 'trailTeam'
  | 'goldText'
  | 'spotlightHero'
  | 'spotlightFlavor'
  | 'struggleHero'
  | 'clock',
  string
>;

/**
 * Two pairs use counterplay alone as the whole reply, so it must be a complete sentence with its
 * own punctuation. The epithet is a noun phrase that has to fit after 号称 and 这才叫. HeroTalk has
 * fields of the same names except for the hero's name, which is `name` there and `hero` here.
 */
type HeroContext = Record<'hero' | 'epithet' | 'combo' | 'ultimate' | 'passive' | 'counterplay', string>;

/** One caster names a hero's strength, another one answers. */
export const HERO_DESK_PAIRS = [
  pair<HeroContext>('xuanxiao', 'moyuan', (c) => [
    `${c.hero}这个英雄，我就爱看那一手${c.combo}。`,
    c.counterplay,
  ]),
  pair<HeroContext>('lingxi', 'xuanxiao', (c) => [
    `${c.hero}号称${c.epithet}，凭的是什么呀？`,
    `就凭【${c.ultimate}】！放对了地方，一波团就定了。`,
  ]),
  pair<HeroContext>('moyuan', 'lingxi', (c) => [
    `会不会玩${c.hero}，看被动【${c.passive}】用得怎么样。`,
    `记下了。我一般只会盯着${c.ultimate}亮没亮。`,
  ]),
  pair<HeroContext>('lingxi', 'moyuan', (c) => [`墨渊，排位里碰上${c.hero}该怎么办？`, c.counterplay]),
  pair<HeroContext>('xuanxiao', 'lingxi', (c) => [
    `我昨晚练了一宿${c.hero}的${c.combo}。`,
    `看了，${c.ultimate}放得很好，下次记得对着人放。`,
  ]),
  pair<HeroContext>('moyuan', 'xuanxiao', (c) => [
    `${c.hero}的【${c.ultimate}】，最吓人的是还没放的时候。`,
    `引而不发，这才叫${c.epithet}！`,
  ]),
];

/**
 * The key states what must hold for its lines to be true: leadDiscipline speaks of a real gold
 * lead, and underdogRedemption names struggleHero in each opening line, so it needs a hero who is
 * doing badly. casterChemistry is plain joking and claims nothing about the score.
 */
export const PHASE_DESK_PAIRS = {
  evenDeadlock: [
    pair('xuanxiao', 'moyuan', (c) => [
      `${c.clock}了，经济还是拉不开。`,
      '这种局比的不是谁高明，是谁晚犯错。',
    ]),
    pair('lingxi', 'xuanxiao', (c) => [
      `${c.blueTeam}和${c.redTeam}像在照镜子。`,
      '暴风雨前都这样，别眨眼。',
    ]),
    pair('moyuan', 'lingxi', () => ['均势里谁先眨眼，谁就得把地盘让出去。', '那我替他们眨，眼睛都酸了。']),
    pair('xuanxiao', 'lingxi', (c) => [
      `打到${c.clock}不分伯仲，我看马上要出事。`,
      '你这句话，上一局说了八遍。',
    ]),
  ],
  leadDiscipline: [
    pair('xuanxiao', 'lingxi', (c) => [
      `领先${c.goldText}，${c.leadTeam}我看是稳了。`,
      `${c.trailTeam}谢谢你这口毒奶。`,
    ]),
    pair('moyuan', 'xuanxiao', (c) => [
      `${c.leadTeam}现在最大的对手是自己的贪心。`,
      `${c.trailTeam}等的就是那多追的一步。`,
    ]),
    pair('lingxi', 'moyuan', (c) => [
      `差${c.goldText}，${c.trailTeam}还有什么办法？`,
      '别打正面，绕后，或者等对面落单。',
    ]),
    pair('xuanxiao', 'moyuan', (c) => [
      `${c.goldText}的优势，${c.leadTeam}该怎么花？`,
      '换成塔和视野。经济只是数字，地盘才是胜势。',
    ]),
  ],
  underdogRedemption: [
    pair('lingxi', 'moyuan', (c) => [
      `${c.struggleHero}这局不顺，可我觉得后面会站出来。`,
      '战绩差，控制又不打折，一波团就够了。',
    ]),
    pair('xuanxiao', 'lingxi', (c) => [
      `${c.struggleHero}还没开张，有点难啊。`,
      '先别急，开局越难的人，越会在后面站出来。',
    ]),
    pair('moyuan', 'xuanxiao', (c) => [
      `${c.struggleHero}现在要做的，是忘掉计分板。`,
      '灵汐也看好呢，主角都是先挨打的。',
    ]),
  ],
  lateGameLegacy: [
    pair('xuanxiao', 'moyuan', (c) => [
      `${c.clock}，复活时间越来越长了。`,
      '从现在起，一次走位就可能是一局比赛。',
    ]),
    pair('moyuan', 'lingxi', (c) => [
      `到了${c.clock}，前面的账都可以一团勾销。`,
      '所以领先的手抖，落后的眼亮。',
    ]),
    pair('lingxi', 'xuanxiao', (c) => [`已经${c.clock}，我都不敢喝水了。`, '别喝，决胜的那一波从不打招呼。']),
  ],
  casterChemistry: [
    pair('xuanxiao', 'lingxi', (c) => [`让我上场，我就选${c.spotlightHero}。`, '那对面一定第一个同意。']),
    pair('lingxi', 'moyuan', (c) => [
      `${c.spotlightHero}的${c.spotlightFlavor}，听着真威风。`,
      '威风的前提是打得中。',
    ]),
    pair('moyuan', 'xuanxiao', (c) => [
      `玄霄，${c.blueTeam}和${c.redTeam}你看好谁？`,
      '不能说，两边粉丝都求我别开口。',
    ]),
    pair('lingxi', 'xuanxiao', () => [
      '导播给玄霄备了个木鱼，毒奶一次敲一下。',
      '我那叫反向预测，是一门学问。',
    ]),
  ],
};

/**
 * A flat list without phases, so its lines avoid claims about who is winning beyond naming
 * leadTeam and trailTeam in one question.
 */
export const DESK_BANTER_PAIRS = [
  pair('xuanxiao', 'lingxi', (c) => [
    `我有预感，${c.spotlightHero}要有大动作。`,
    `${c.spotlightHero}快跑，他点你名了。`,
  ]),
  pair('lingxi', 'moyuan', () => ['墨渊，你最欣赏哪种选手？', '残血肯回家的。']),
  pair('xuanxiao', 'moyuan', (c) => [
    `${c.clock}，${c.leadTeam}和${c.trailTeam}谁压力大？`,
    '谁先想结果，谁压力就大。',
  ]),
  pair('lingxi', 'xuanxiao', () => ['每到这种大场面，我比选手还紧张。', '看出来了，你的稿子拿倒了。']),
  pair('moyuan', 'lingxi', (c) => [
    `${c.clock}，${c.blueTeam}对${c.redTeam}，我想多看看${c.spotlightHero}。`,
    '能让墨渊点名，可不容易。',
  ]),
  pair('xuanxiao', 'moyuan', (c) => [
    `${c.blueTeam}和${c.redTeam}，赛前都说要平常心。`,
    '说平常心的，昨晚多半没睡着。',
  ]),
  pair('lingxi', 'xuanxiao', () => ['你说选手打比赛的时候，听得见我们吗？', '幸好听不见。']),
  pair('moyuan', 'xuanxiao', () => [
    '高手和好手的差别，在没架打的那几分钟。',
    '解说也是，全靠这几分钟见功夫。',
  ]),
];

/**
 * Context falls back to DeskContext when the call gives no type argument, so a pair about a hero
 * must write pair<HeroContext>. The lists above call this while the module loads, which relies on
 * the hoisting of function declarations.
 */
function pair<Context = DeskContext>(
  leadCaster: CasterId,
  replyCaster: CasterId,
  write: (context: Context) => [lead: string, reply: string],
): (context: Context) => DeskPair {
  return (context) => {
    // The order of the tuple decides who says what: the first text goes to leadCaster and the
    // second to replyCaster. Swapping them still compiles, as both are strings.
    const [leadText, replyText] = write(context);
    return { leadCaster, leadText, replyCaster, replyText };
  };
}
