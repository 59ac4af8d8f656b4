import { bank } from '#app/caster/script/bank';
import { CHINESE_WORDS } from '#app/caster/script/chinese-words';
import { and } from '#app/caster/script/zh/and';

/**
 * Splitting on whitespace turns the spaces and the line break with its indent into separators
 * alike, which gives 14 names. A name therefore can't contain a space, and the text must touch
 * both backticks, since leading or trailing whitespace would add an empty name.
 */
export const SIMULATED_VIEWER_NAMES =
  `青云门扫地僧 筑基三百年 御剑不看路 丹炉又炸了 妖盟头号粉 天庭编外人员 渡劫失败第九次
  河道蟹保护协会 只会补炮车 灵汐后援会长 墨渊的小本本 躺赢真人 草丛散修 元婴期观众`.split(/\s+/);

/**
 * The type argument of each bank names the words its wordings may use, and a wording may leave
 * some out: the second soloKill line ignores the hero. Banks typed with never have fixed texts and
 * need no words. Marks in square brackets, such as [点赞], are part of the text. Some wordings let
 * the victim or the monster speak, as in "${c.victim}：", so those words must be plain names that
 * can stand before a colon.
 */
export const AUDIENCE_REACTION_LINES = {
  firstBlood: bank<'hero' | 'victim' | 'team'>(
    (c) => `一血！${c.hero}开张了[破敌]`,
    (c) => `${c.victim}：我还没坐稳呢[流汗]`,
    (c) => `${c.team}好兆头，这把有了[必胜]`,
  ),
  soloKill: bank<'hero' | 'victim' | 'zone'>(
    (c) => `${c.hero}下手真干脆[点赞]`,
    (c) => `${c.victim}在${c.zone}想什么呢[问号]`,
    (c) => `${c.zone}风水不好，${c.victim}快换个地方`,
  ),
  multiKill: bank<'hero' | 'multiLabel' | 'team'>(
    (c) => `${c.multiLabel}！${c.hero}杀疯了[惊叹]`,
    (c) => `${c.team}给${c.hero}加鸡腿[大笑]`,
    (c) => `见证${c.multiLabel}，此生无憾[抱拳]`,
  ),
  epicTake: bank<'hero' | 'epicName' | 'team'>(
    (c) => `${c.epicName}到手，${c.team}起飞[必胜]`,
    (c) => `${c.hero}收得稳[点赞]`,
    (c) => `${c.epicName}：怎么又是我[流汗]`,
  ),
  narrowEscape: bank<'hero'>(
    (c) => `这都能跑？${c.hero}锁血了吧[惊叹]`,
    (c) => `${c.hero}快去买张彩票`,
    (c) => `替${c.hero}吓出一身汗[流汗]`,
  ),
  comeback: bank<'team'>(
    (c) => `${c.team}真的打回来了[必胜]`,
    (c) => `刚才说${c.team}没了的出来走两步[大笑]`,
  ),
  casterJinx: bank<never>(
    () => '玄霄你快住口[流汗]',
    () => '木鱼已敲，功德减一[大笑]',
  ),
  casterPoem: bank<never>(
    () => '看个比赛还得带诗集[抱拳]',
    () => '好句，抄下来了[点赞]',
  ),
  rivalry: bank<'hero' | 'victim'>(
    (c) => `${c.hero}和${c.victim}，老冤家了[惊叹]`,
    (c) => `${c.victim}：${c.hero}你给我等着`,
  ),
  victory: bank<'team'>(
    (c) => `恭喜${c.team}！[必胜]`,
    (c) => `${c.team}实至名归，下局见[抱拳]`,
  ),
};

/**
 * CHAT_SCRIPT spreads these banks into both allyLines and crowdLines, so a wording has to sound
 * right from a teammate as well as from a spectator. They are spread last in both places: a key
 * that also exists in ALLY_CHAT_LINES or AUDIENCE_REACTION_LINES would silently replace the bank
 * there.
 */
export const CROWD_REACTION_LINES = {
  allyTowerPushCheer: bank<'zone' | 'structure'>(
    (c) => `${c.zone}的${c.structure}拿下，推得好[点赞]`,
    (c) => `${c.zone}通了，别贪，稳一手[稳住]`,
  ),
  clutchMiracle: bank<'hero'>(
    (c) => `${c.hero}这手我能看十遍[惊叹]`,
    (c) => `${c.hero}的手借我用一天[抱拳]`,
  ),
  teamfightExplosion: bank<'zone'>(
    (c) => `${c.zone}打成一锅粥了[惊叹]`,
    () => '眼睛不够用了，求慢放',
  ),
  tacticalInsightReact: bank<never>(
    () => '学到了，下把就送[大笑]',
    () => '这个细节我真没看出来[点赞]',
    () => '脑子会了，手说不会',
  ),
  towerAndHighground: bank<'zone' | 'team' | 'structure'>(
    (c) => `${c.team}拆迁队到${c.zone}了[破敌]`,
    (c) => `推塔才是正事，${c.team}懂的`,
    (c) => `${c.zone}少了一座${c.structure}，心疼[流汗]`,
  ),
};

/**
 * Spoken by players in the match, so the tone is that of a teammate, except for rivalAllChat,
 * which addresses an opponent by name. Two of the three allyPraiseKill wordings speak of the
 * opening kill (一血, 开门红), so the bank suits the first kill rather than later ones. In
 * allyMultiKill the label directly follows the hero in one wording and stands alone before an
 * exclamation mark in the other, so it must be a bare noun such as 双杀.
 */
export const ALLY_CHAT_LINES = {
  allyPraiseKill: bank<'hero'>(
    (c) => `${c.hero}漂亮，一血到手[点赞]`,
    (c) => `开门红！跟着${c.hero}打[必胜]`,
    (c) => `${c.hero}好样的，稳住节奏[稳住]`,
  ),
  allyMultiKill: bank<'hero' | 'multiLabel'>(
    (c) => `${c.multiLabel}！${c.hero}太猛了[惊叹]`,
    (c) => `${c.hero}${c.multiLabel}，趁现在推[破敌]`,
  ),
  allyEpicSecured: bank<'epicName'>(
    (c) => `${c.epicName}到手，辛苦各位[抱拳]`,
    (c) => `拿下${c.epicName}，补好状态再来[稳住]`,
  ),
  allyEncourage: bank<never>(
    () => '没事，先发育，后面有机会[稳住]',
    () => '别落单，抱团还能打[集合]',
  ),
  rivalAllChat: bank<'victim'>(
    (c) => `${c.victim}，久仰，今日分个高下[抱拳]`,
    (c) => `又是你，${c.victim}。下回再讨教`,
  ),
};

/** The first entry with a word from the player's message is used. */
export const ALLY_REPLIES = [
  {
    topic: 'rep_rally',
    words: CHINESE_WORDS.rally,
    lines: ['收到，看准了就上[集合]', '好，人齐再动手[破敌]'],
  },
  {
    topic: 'rep_ret',
    words: CHINESE_WORDS.retreat,
    lines: ['明白，保命要紧[撤退]', '收到，我会留神[稳住]'],
  },
  {
    topic: 'rep_drg',
    words: CHINESE_WORDS.dragon,
    lines: ['好，先把河道视野做好[集合]', '可以，推完线再去最稳'],
  },
  { topic: 'rep_thx', words: CHINESE_WORDS.thanks, lines: ['自家人，客气什么[抱拳]', '应该的[点赞]'] },
  {
    topic: 'rep_sor',
    words: CHINESE_WORDS.sorry,
    lines: ['没事，下一波打回来[稳住]', '谁都有手滑的时候'],
  },
  {
    topic: 'rep_prs',
    words: CHINESE_WORDS.praise,
    lines: ['一起赢[必胜]', '保持住，这把能行[点赞]'],
  },
  { topic: 'rep_gen', words: /./, lines: ['收到', '看到了，专心打[稳住]'] },
];

/** The casters' answers to viewers while the language model is unavailable. */
export const ANSWER_LINES = {
  qa_hero: bank<'hero' | 'form' | 'state', 'item' | 'touch'>(
    (c) => `有观众问${c.hero}：${c.form}${and(c.item && `有${c.item}`)}，${c.state}${and(c.touch)}。`,
    (c) => `弹幕点名${c.hero}，${c.state}，${c.form}${and(c.item && `${c.item}在手`)}${and(c.touch)}。`,
    (c) => `替大家看一眼${c.hero}，${c.form}${and(c.item && `带着${c.item}`)}，${c.state}${and(c.touch)}。`,
  ),
  qa_jinx_1: bank<'score'>(
    () => '弹幕又说我毒奶？我这叫合理推演！',
    (c) => `冤枉啊，${c.score}是选手打的，可不是我说的！`,
    () => '好好好，我不预言了，我只在心里想！',
  ),
  qa_jinx_2: bank<'score'>(
    () => '大家放心，我替你们看着他。回到比赛。',
    (c) => `他每次都这么说。好了，场上${c.score}，继续看。`,
  ),
  qa_mvp: bank<'team' | 'hero' | 'record' | 'level', 'damage' | 'cue'>(
    (c) => `问MVP的朋友，我投${c.team}的${c.hero}，${c.record}${and(c.damage)}！`,
    (c) => `眼下最亮眼的是${c.team}${c.hero}，${c.level}级${c.record}${and(c.damage)}！`,
    (c) => `看${c.team}的${c.hero}，${c.level}级${c.record}${and(c.damage)}！${c.cue ?? ''}`,
  ),
  qa_win: bank<'score' | 'towers' | 'dragons' | 'goldPhrase' | 'verdict'>(
    (c) => `有观众问谁能赢。人头${c.score}，推塔${c.towers}，${c.goldPhrase}，${c.verdict}。`,
    (c) => `说胜负得看账：人头${c.score}，小龙${c.dragons}，${c.goldPhrase}，${c.verdict}。`,
    (c) => `人头${c.score}，塔${c.towers}，龙${c.dragons}，${c.goldPhrase}。我的看法是${c.verdict}。`,
  ),
  qa_next: bank<'point' | 'goldPhrase'>(
    (c) => `弹幕问下一波，${c.point}。目前${c.goldPhrase}。`,
    (c) => `${c.goldPhrase}，接下来的重点：${c.point}。`,
  ),
  qa_cheer: bank<'score' | 'goldPhrase'>(
    (c) => `弹幕热起来了！比分${c.score}，好戏还在后头！`,
    (c) => `看到大家的加油了！${c.score}，${c.goldPhrase}！`,
    (c) => `这气氛才对！场上${c.score}，${c.goldPhrase}，接着看！`,
  ),
};

/** Short labels beside messages of simulated viewers. */
export const CROWD_BADGES = {
  self: '我',
  victory: '总决赛席',
  push: '推进',
  pit: '龙坑',
  frenzy: '沸腾',
  firstBlood: '一血',
  rivals: '宿敌',
  parry_block: '操作怪',
  turret_dive_swap: '抗塔细节',
  jinx: '吃瓜',
  poem: '诗迷',
  escape: '热议',
  comeback: '泪目',
  fight: '高燃',
  tactics: '懂球',
};

/** Used instead of a name that is unknown. */
export const CROWD_WORDS = {
  viewer: '观战道友',
  front: '正面',
  sideLane: '边路',
  turret: '塔',
  inhibitor: '水晶',
  someHero: '这位仙将',
  risingTeam: '翻盘方',
};

/** Words of the casters to which simulated viewers react. */
export const CROWD_HEARS = {
  jinx: /毒奶|木鱼|反向/,
  escape: /居然活下来|丝血.*逃生|跑掉|绝境生还/,
  comeback: /经济反超|大逆转/,
  fight: /炸开了|接团了|神仙打架|全员冲阵|火花四溅/,
  tactics: /草丛|兜里.*金币|四一分推|视野网|黑灯瞎火/,
};

/** Words that show what a viewer asks about. */
export const VIEWER_WORDS = {
  jinx: /毒奶|闭嘴|预言|乌鸦嘴|木鱼/,
  leadCaster: /玄霄/,
  skills: /技能|大招|连招|怎么玩|机制|被动/,
  mvp: /mvp|最肥|谁c|carry|核心|大腿|输出/i,
  win: /赢|胜率|优势|经济|局势|谁强|who|edge/i,
  next: /下波|节奏|大龙|灵龙|先锋|怎么打|next|macro/i,
  cheer: /666|翻盘|牛|帅|绝了|秀|加油|起飞/,
};
