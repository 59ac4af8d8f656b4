/*
 * Supplies the English chat texts and the patterns that sort what people type or what the casters
 * say. The line tables hold functions of a context object, so text is built only when a line is
 * called. Crowd, ally and reply tables go into CHAT_SCRIPT, while the casters' answers and the
 * viewer patterns go into CASTER_SCRIPT. Answers pass through sentence there, but chat lines do
 * not, which keeps their small first letters.
 */
import { CHINESE_WORDS } from '#app/caster/script/chinese-words';
import { and, at, dear, own, tally } from '#app/caster/script/en/grammar';
import type { CasterScript, ChatScript } from '#app/caster/script/script';

/**
 * CHAT_SCRIPT takes this list as it stands, without inEnglish. Two names play on the casters
 * lingxi and moyuan, so they have to follow if a caster is renamed.
 */
export const VIEWER_NAMES = [
  'SweepingMonk',
  'ThreeCenturiesBronze',
  'FliesWithoutLooking',
  'CauldronWentBoom',
  'DemonsNumberOneFan',
  'HeavenlyTemp',
  'TribulationFail9',
  'SaveTheRiverCrab',
  'OnlyHitsCannons',
  'LingxiFanClub',
  'MoyuansNotebook',
  'CarriedToImmortality',
  'BushHermit',
  'NascentLurker',
];

/**
 * Team and monster names may carry an article, so dear strips it where a line addresses or labels
 * them: "the Demons" gives "GG Demons!". The at helper picks the preposition, as in "on the front
 * line". The bracketed tags are part of the returned text.
 */
export const CROWD_LINES: ChatScript['crowdLines'] = {
  firstBlood: [
    (c) => `first blood!! ${c.hero} LET'S GO [破敌]`,
    (c) => `${c.victim}: wait I just sat down [流汗]`,
    (c) => `good omen, ${c.team} take this one [必胜]`,
  ],
  soloKill: [
    (c) => `${c.hero} is ruthless [点赞]`,
    (c) => `what was ${c.victim} doing ${at(c.zone)} [问号]`,
    (c) => `${c.zone} is cursed, move house ${c.victim}`,
  ],
  multiKill: [
    (c) => `${c.multiLabel}!!! ${c.hero} is HIM [惊叹]`,
    (c) => `give ${c.hero} a raise, ${dear(c.team)}`,
    (c) => `i was here for the ${c.multiLabel} [抱拳]`,
  ],
  epicTake: [
    (c) => `${dear(c.epicName)} secured, ${c.team} can't lose now [必胜]`,
    (c) => `clean from ${c.hero}`,
    (c) => `${dear(c.epicName)}: why is it always me [流汗]`,
  ],
  narrowEscape: [
    (c) => `HOW did ${c.hero} live [惊叹]`,
    (c) => `${c.hero} go buy a lottery ticket`,
    (c) => `my heart, ${c.hero}, please [流汗]`,
  ],
  comeback: [
    (c) => `${c.team} actually did it [必胜]`,
    (c) => `everyone who said gg on ${c.team}, say it again [大笑]`,
  ],
  casterJinx: [() => 'Xuanxiao STOP TALKING [流汗]', () => '*ding* another jinx on the bell'],
  casterPoem: [() => 'came for the fights, stayed for the poetry [抱拳]', () => 'writing that one down'],
  rivalry: [
    (c) => `${c.hero} vs ${c.victim}, here we go again [惊叹]`,
    (c) => `${c.victim}: i'll remember this, ${c.hero}`,
  ],
  victory: [(c) => `GG ${dear(c.team)}! [必胜]`, (c) => `${c.team} earned that, see you next game`],
  allyTowerPushCheer: [
    (c) => `${c.structure} down ${at(c.zone)}, nice push [点赞]`,
    (c) => `it's open ${at(c.zone)}, don't get greedy [稳住]`,
  ],
  clutchMiracle: [
    (c) => `could watch that ${c.hero} play all day [惊叹]`,
    (c) => `lend me your hands, ${c.hero}`,
  ],
  teamfightExplosion: [(c) => `it's a riot ${at(c.zone)}`, () => "can't follow, slow-mo please"],
  tacticalInsightReact: [
    () => 'learned something, will die to it next game [大笑]',
    () => "ok i really didn't see that",
    () => 'my brain gets it, my hands say no',
  ],
  towerAndHighground: [
    (c) => `${dear(c.team)} demolition crew at work [破敌]`,
    (c) => `turrets win games, ${c.team} get it`,
    (c) => `one less ${c.structure}, rip`,
  ],
};

/**
 * The label cannot serve as a key, because frenzy and fight share "Hype". Each key of CROWD_HEARS
 * has a badge here, so a pattern added there needs a label too.
 */
export const CROWD_BADGES: ChatScript['crowdBadges'] = {
  self: 'You',
  victory: 'Finals seat',
  push: 'Push',
  pit: 'Pit',
  frenzy: 'Hype',
  firstBlood: 'First blood',
  rivals: 'Rivals',
  parry_block: 'Hands',
  turret_dive_swap: 'Clean',
  jinx: 'Popcorn',
  poem: 'Poet',
  escape: 'Alive?!',
  comeback: 'Tears',
  fight: 'Hype',
  tactics: 'Big brain',
};

/**
 * Articles are chosen to suit the templates: "the front line" works with at, and "the underdogs"
 * loses its article through dear, while "turret" stays bare for "one less turret, rip".
 */
export const CROWD_WORDS: ChatScript['crowdWords'] = {
  viewer: 'Viewer',
  front: 'the front line',
  sideLane: 'the side lane',
  turret: 'turret',
  inhibitor: 'inhibitor',
  someHero: 'that hero',
  risingTeam: 'the underdogs',
};

/**
 * Several patterns follow the wording of caster lines: "is .+ alive" fits "How is Lyra alive?" and
 * "stole a life" fits a narrow escape line in HERO_LINES. Rewording such a line can stop the match
 * without any compile error. The patterns have no g flag, so repeated tests keep no position
 * between calls.
 */
export const CROWD_HEARS: ChatScript['crowdHears'] = {
  jinx: /jinx|bell|forecast/i,
  escape: /gets out|walked away|is .+ alive|by a thread|slips away|lives in|lives at|escapes|stole a life/i,
  comeback: /behind, and now|turned it around|clawed back/i,
  fight: /chaos|brawl|all in|collide|spells everywhere/i,
  tactics: /bush|in the pocket|four-one|wards for|minimap/i,
};

/**
 * The crowd lines are spread in first, so a key of the same name added below would replace the
 * crowd version for allies. Editing a line in CROWD_LINES changes both tables.
 */
export const ALLY_LINES: ChatScript['allyLines'] = {
  ...CROWD_LINES,
  allyPraiseKill: [
    (c) => `nice one ${c.hero}, first blood's ours [点赞]`,
    (c) => `great start! let's play around ${c.hero}`,
    (c) => `gj ${c.hero}, keep it steady [稳住]`,
  ],
  allyMultiKill: [
    (c) => `${c.multiLabel}! ${c.hero} you're a monster [惊叹]`,
    (c) => `${c.hero} with the ${c.multiLabel}, push now [破敌]`,
  ],
  allyEpicSecured: [
    (c) => `${dear(c.epicName)} is ours, gj all [抱拳]`,
    (c) => `got ${dear(c.epicName)}. heal up, then go again [稳住]`,
  ],
  allyEncourage: [
    () => "it's fine, farm up, we scale [稳住]",
    () => "don't go alone, we win if we group [集合]",
  ],
  rivalAllChat: [
    (c) => `${c.victim}, heard a lot about you. let's settle it [抱拳]`,
    (c) => `you again, ${c.victim}. until next time`,
  ],
};

/**
 * Order matters to a search that stops at the first hit: the last pattern matches any character
 * except a line break, so it must stay at the end. Topics can overlap, as "fight at dragon" fits
 * both rally and dragon. The lookarounds in the rally pattern keep "don't push" and "go back" out,
 * and "go back" then fits retreat. The lines are plain strings, not functions of a context.
 */
export const ALLY_REPLIES: ChatScript['allyReplies'] = [
  {
    topic: 'rep_rally',
    words: orChinese(
      'rally',
      /(?<!\b(?:don't|dont|do not|no) )\b(?:group|engage|dive|focus|push|go(?! (?:back|home|dragon|drake|baron))|fight|attack|all in)\b/,
    ),
    lines: ['on it, say when [集合]', 'ok, once everybody is here'],
  },
  {
    topic: 'rep_ret',
    words: orChinese('retreat', /\b(?:back|home|retreat|recall|defend|chase|missing|mia|ss|careful)\b/),
    lines: ['yep, staying alive comes first [撤退]', "got it, i'll be careful"],
  },
  {
    topic: 'rep_drg',
    words: orChinese('dragon', /\b(?:dragon|drake|baron|pioneer|wards?|river|pit)\b/),
    lines: ['ok, vision in the river first [集合]', 'sure, after this wave'],
  },
  {
    topic: 'rep_thx',
    words: orChinese('thanks', /\b(?:thanks|thank you|thx|ty)\b/),
    lines: ['anytime [抱拳]', 'np'],
  },
  {
    topic: 'rep_sor',
    words: orChinese('sorry', /\b(?:sorry|my bad|mb|my fault|oops)\b/),
    lines: ["np, we'll get the next one [稳住]", 'happens to all of us'],
  },
  {
    topic: 'rep_prs',
    words: orChinese('praise', /\b(?:nice|gj|good job|well played|wp|great|wow|lets go|let's go)\b/),
    lines: ["let's win this [必胜]", "keep it up, we've got this"],
  },
  { topic: 'rep_gen', words: /./, lines: ['ok', 'saw it, focus up [稳住]'] },
];

/**
 * Being a function declaration, it is hoisted and can be called while ALLY_REPLIES above is being
 * built.
 */
function orChinese(topic: keyof typeof CHINESE_WORDS, english: RegExp): RegExp {
  // Reading source drops the flags of both patterns, so "i" is set again for the whole, and "THX"
  // matches as well as "thx". Alternation binds weakest, so the lookbehind in an English part does
  // not reach into the Chinese part.
  return new RegExp(`${english.source}|${CHINESE_WORDS[topic].source}`, 'i');
}

/** The casters' answers to viewers while the language model is unavailable. */
export const ANSWER_LINES: CasterScript['answerLines'] = {
  qa_hero: [
    (c) =>
      `Chat's asking about ${c.hero}: ${c.form}${and(c.item && `has ${c.item}`)}, ${c.state}${and(c.touch)}.`,
    (c) => `${c.hero}, by request! ${c.state}, ${c.form}${and(c.item && `${c.item} done`)}${and(c.touch)}.`,
    (c) =>
      `Let me check on ${c.hero} for you. ${c.form}${and(c.item && `with ${c.item}`)}, ${c.state}${and(c.touch)}.`,
  ],
  qa_jinx_1: [
    () => "I don't jinx people! I make educated guesses!",
    (c) => `Not guilty! The players made it ${c.score}, not me!`,
    () => "Fine, fine! I'll only think my predictions!",
  ],
  qa_jinx_2: [
    () => "Don't worry, I'm keeping an eye on him. Back to the game.",
    (c) => `He says that every time. Anyway, ${c.score}, let's keep watching.`,
  ],
  qa_mvp: [
    (c) => `For MVP I'm voting ${c.hero} from ${c.team}, ${c.record}${and(c.damage)}!`,
    (c) =>
      `Nobody shines like ${own(c.team)} ${c.hero} right now, level ${c.level}, ${c.record}${and(c.damage)}!`,
    (c) =>
      `Look at ${own(c.team)} ${c.hero}, level ${c.level} and ${c.record}${and(c.damage)}!${c.cue ? ` ${c.cue}` : ''}`,
  ],
  qa_win: [
    (c) =>
      `Who wins, you ask? ${tally(c.score, 'kills')}, ${tally(c.towers, 'turrets')}, ${c.goldPhrase}, and ${c.verdict}.`,
    (c) =>
      `Let the numbers talk. ${tally(c.score, 'kills')}, ${tally(c.dragons, 'dragons')}, and ${c.goldPhrase}. ${c.verdict}.`,
    (c) =>
      `${tally(c.score, 'kills')}, ${tally(c.towers, 'turrets')}, ${tally(c.dragons, 'dragons')}, and ${c.goldPhrase}. My take? ${c.verdict}.`,
  ],
  qa_next: [
    (c) => `What's next, chat wants to know. Well, ${c.point}. Right now ${c.goldPhrase}.`,
    (c) => `Easy: ${c.point}. As things stand ${c.goldPhrase}.`,
  ],
  qa_cheer: [
    (c) => `Chat is on fire! ${c.score}, and the best is yet to come!`,
    (c) => `We hear you! It's ${c.score}, ${c.goldPhrase}!`,
    (c) => `Now that's an atmosphere! ${c.score} on the board, ${c.goldPhrase}, stay with us!`,
  ],
};

/**
 * The word boundary stands only before the English words, so "predict" also finds "predictions".
 * Chinese characters are not word characters to \b, hence their alternatives stand outside that
 * group. In skills, "play" needs a space after it, which keeps "player" out. A message can fit
 * several keys: "who is the best player" matches both mvp and win, so the order of checking
 * decides.
 */
export const VIEWER_WORDS: CasterScript['viewerWords'] = {
  jinx: /\b(?:jinx|curse|shut up|be quiet|predict)|毒奶|闭嘴|预言|乌鸦嘴|木鱼/i,
  leadCaster: /xuanxiao|玄霄/i,
  skills:
    /\b(?:skill|ult|combo|how (?:do|to)|play(?:ed|s)? |passive|ability)|技能|大招|连招|怎么玩|机制|被动/i,
  mvp: /\b(?:mvp|carry|best player|fed|damage)|最肥|谁c|核心|大腿|输出/i,
  win: /\b(?:win|ahead|lead|gold|who|edge|chance)|赢|胜率|优势|经济|局势|谁强/i,
  next: /\b(?:next|macro|baron|dragon|pioneer|should they)|下波|节奏|大龙|灵龙|先锋|怎么打/i,
  cheer: /666|\b(?:comeback|gg|wow|pog|insane|nice|amazing|let'?s go|hype)|翻盘|牛|帅|绝了|秀|加油|起飞/i,
};
