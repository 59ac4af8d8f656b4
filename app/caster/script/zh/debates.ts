/*
 * Builds short scripted exchanges of two or three lines between the casters on strategic topics.
 * Each topic holds two versions, and each version is a function that waits for the match context
 * and then returns its turns in speaking order. The authors' short tuples pass through debate(),
 * which turns them into objects with named fields. Nothing here picks a topic or a version, so the
 * caller must choose one that fits the state of the game.
 */
import type { CasterEmotion, CasterId } from '#app/caster/desk/personas';
import type { CasterTurn } from '#battle/services/local-ai-client';

/**
 * The required words are inserted without a fallback. goldText must read as a bare amount, because
 * the sentences add the direction themselves, as in 领先 or 落后 before it; a sign or a verb inside it
 * would break them.
 */
export interface PlaybookContext
  extends Record<'blueTeam' | 'redTeam' | 'leadTeam' | 'trailTeam' | 'goldText' | 'clock', string> {
  /**
   * Lines that use the zone give it a default suited to their own topic, such as 高地 for a siege or
   * 塔下 for a dive. Defaults apply to undefined only, so an unknown zone should be left out: an
   * empty string would leave a gap in the sentence.
   */
  zone?: string;
  hero?: string;
  /**
   * Tested for truth instead of given a default, so both a missing and an empty score drop the
   * whole 小龙 phrase and the line starts with 龙魂就在眼前.
   */
  dragonScore?: string;
}

/**
 * Derived from CasterTurn with the caster given by id instead. A new required field in CasterTurn
 * makes debate() fail to compile until it is filled in there.
 */
type Debate = (context: PlaybookContext) => {
  turns: (Omit<CasterTurn, 'caster'> & { casterId: CasterId })[];
};
type Turn = [casterId: CasterId, emotion: CasterEmotion, text: string];

/** Debates about strategy, with two versions for each topic. */
export const PLAYBOOK_DEBATES = {
  early_snowball: [
    debate((c) => [
      ['moyuan', 'calm', `${c.leadTeam}前期领先${c.goldText}，该趁热把地图打开。`],
      ['lingxi', 'calm', `是啊，别给${c.trailTeam}安心发育的时间。`],
    ]),
    debate((c) => [
      ['lingxi', 'calm', `才${c.clock}，${c.leadTeam}就多了${c.goldText}，是不是稳了？`],
      ['moyuan', 'calm', '还早。领先时最忌落单，一个赏金就还回去了。'],
    ]),
  ],
  early_mitigate: [
    debate((c) => [
      ['moyuan', 'calm', `${c.trailTeam}落后${c.goldText}，不必硬接，换资源就好。`],
      ['xuanxiao', 'tension', '忍字头上一把刀，就看忍不忍得住！'],
    ]),
    debate((c) => [
      ['lingxi', 'calm', `差了${c.goldText}，${c.trailTeam}该怎么办呢？`],
      ['moyuan', 'calm', '把塔下的兵补好，拖到关键装备出来再说话。'],
    ]),
  ],
  mid_deadlock: [
    debate((c) => [
      ['xuanxiao', 'tension', `${c.clock}了，两边还是难分高下！`],
      ['lingxi', 'calm', '那突破口在哪儿呢？'],
      ['moyuan', 'calm', '中路线权。先推完线的，才能先进河道。'],
    ]),
    debate((c) => [
      ['moyuan', 'calm', `${c.clock}，${c.blueTeam}和${c.redTeam}比的是河道视野。`],
      ['xuanxiao', 'tension', '这种局，一步走错就是一波团！'],
    ]),
  ],
  baron_bait: [
    debate((c) => [
      ['lingxi', 'tension', `${c.leadTeam}要是动大龙，${c.trailTeam}来还是不来？`],
      ['moyuan', 'calm', '难就难在这儿，龙是饵，钓的是人。'],
    ]),
    debate((c) => [
      ['xuanxiao', 'tension', `领先${c.goldText}，${c.leadTeam}有本钱拿大龙逼团！`],
      ['lingxi', 'tension', `${c.trailTeam}可千万别用脸探草。`],
    ]),
  ],
  dragon_soul_point: [
    debate(({ dragonScore }) => [
      ['xuanxiao', 'hype', `${dragonScore ? `小龙${dragonScore}，` : ''}龙魂就在眼前！`],
      ['moyuan', 'calm', '下一条龙没有退路，得提前一分钟落位。'],
    ]),
    debate((c) => [
      ['lingxi', 'tension', `${c.leadTeam}和${c.trailTeam}都清楚下一条龙的分量。`],
      ['xuanxiao', 'hype', '龙魂团，躲不掉的一战！'],
    ]),
  ],
  highground_siege: [
    debate(({ leadTeam, trailTeam, zone = '高地' }) => [
      ['xuanxiao', 'hype', `${leadTeam}兵临${zone}！`],
      ['lingxi', 'tension', `${trailTeam}背后就是家，退无可退了。`],
    ]),
    debate((c) => [
      ['moyuan', 'tension', `两边差着${c.goldText}不假，高地塔下照样有得打。`],
      ['xuanxiao', 'hype', '多少好局，都是折在这道坡上！'],
    ]),
  ],
  backdoor_crisis: [
    debate(({ hero = '有人', zone = '高地' }) => [
      ['xuanxiao', 'climax', `看家里！${hero}摸到${zone}了！`],
      ['lingxi', 'climax', '得有人回去啊，再不回来不及了！'],
    ]),
    debate(({ hero = '带线的人', zone = '高地' }) => [
      ['xuanxiao', 'climax', `${hero}单枪匹马杀到${zone}！`],
      ['moyuan', 'hype', '队友只要拖住，不让对面回城就行！'],
    ]),
  ],
  lane_swap_rotation: [
    debate((c) => [
      ['moyuan', 'calm', `${c.leadTeam}换线了，双人组来到中路。`],
      ['lingxi', 'calm', '对位一变，对面也得跟着调人。'],
    ]),
    debate(({ hero = '双人组' }) => [
      ['lingxi', 'calm', `${hero}怎么换了一条路？`],
      ['moyuan', 'calm', '把压力带到还有得打的地方去。'],
    ]),
  ],
  tp_flank_split: [
    debate(({ hero = '带线的人', zone = '边路' }) => [
      ['moyuan', 'tension', `${hero}在${zone}带线，手里是有传送的。`],
      ['xuanxiao', 'hype', '人在天边，说到就到！'],
    ]),
    debate((c) => [
      ['lingxi', 'tension', `${c.leadTeam}这样分带，正面不怕少人吗？`],
      ['moyuan', 'calm', '一个传送人就齐了，对面反而两头难顾。'],
    ]),
  ],
  tower_dive_handoff: [
    debate(({ leadTeam, zone = '塔下' }) => [
      ['xuanxiao', 'hype', `${leadTeam}在${zone}有越塔的意思！`],
      ['lingxi', 'tension', '谁先抗、谁来接，可得商量好。'],
    ]),
    debate((c) => [
      ['moyuan', 'tension', `塔越打越疼，${c.trailTeam}只要控住抗塔的那个。`],
      ['xuanxiao', 'hype', '换抗慢半拍，猎人就变猎物！'],
    ]),
  ],
  wave_freeze_punish: [
    debate(({ hero = '这边', zone = '线上' }) => [
      ['moyuan', 'calm', `${hero}把${zone}的兵线控在了塔前。`],
      ['lingxi', 'calm', '对面上来怕被抓，不上来又没得吃。'],
    ]),
    debate(({ hero = '这边' }) => [
      ['lingxi', 'calm', `${hero}怎么不推线呀？`],
      ['moyuan', 'calm', '这叫控线，不动刀也能让对面亏经济。'],
    ]),
  ],
} satisfies Record<string, readonly Debate[]>;

/**
 * Has to remain a function declaration: PLAYBOOK_DEBATES calls it above this point while the
 * module loads, which works only because declarations are hoisted. A const arrow function would
 * throw there.
 */
function debate(write: (context: PlaybookContext) => Turn[]): Debate {
  // The wording is written anew on each call, so one debate can serve many contexts. A tuple
  // ['moyuan', 'calm', '还早。'] becomes { casterId: 'moyuan', emotion: 'calm', text: '还早。' }, and
  // the order of the turns is kept.
  return (context) => ({
    turns: write(context).map(([casterId, emotion, text]) => ({ casterId, emotion, text })),
  });
}
