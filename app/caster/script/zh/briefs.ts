/*
 * Builds the Chinese phrases that describe a match to the language model, together with calm lines
 * that casters can say without it. Entries are pure templates: callers choose which facts matter,
 * and pass in names and rounded numbers ready to print. Short notes carry no end mark so that
 * `joined` can string them together with semicolons, while headlines and calm lines close
 * themselves. Where a fact may be absent, its template drops the words around it too, or uses a
 * general word in its place.
 */
import type { LookaheadEvent } from '#battle/host/lookahead-beat';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/**
 * Facts for one headline, as printable text. An empty `killer` means that no hero is credited, and
 * the headline then says 团队. Sides and teams are put directly in front of the names, so empty
 * strings simply vanish.
 */
export interface FeedHeadline {
  killer: string;
  killerSide: string;
  killerTeam: string;
  zone: string;
  verb: string;
  victim: string;
  victimSide: string;
  victimTeam: string;
  /**
   * Takes precedence over `multiKill`: if both apply, only first blood is mentioned.
   */
  isFirstBlood: boolean;
  /**
   * Mentioned from 2 upward, so 0 and 1 both mean that there is nothing to say.
   */
  multiKill: number;
  isSteal: boolean;
  /** Only known for a living killer. */
  health: string | undefined;
}

/** Texts for the language model. Facts of headlines are also said by the casters if the model fails. */
export const BRIEFS = {
  // Headlines
  feedHeadline: (c: FeedHeadline) =>
    [
      `${c.killerSide}${c.killerTeam}${c.killer || '团队'}在${c.zone}${c.verb}`,
      `${c.victimSide}${c.victimTeam}${c.victim}`,
      c.isFirstBlood ? '，拿下一血！' : c.multiKill >= 2 ? `（${c.multiKill}连杀！）` : '',
      c.isSteal ? '（抢龙成功！）' : '',
      c.health ? `，${c.killer}自身剩${c.health}` : '',
    ].join(''),
  verbs: { kill: '击杀', tower: '推掉', dragon: '拿下', baron: '拿下' },
  // Leaves out the score until somebody has fallen. With 6 fighters and kills of 2 and 1 it adds
  // 本轮击杀2比1, and with 0 and 0 it stops after the number of fighters.
  liveFight: (c: { count: number; blue: number; red: number }) =>
    `双方交锋，${c.count}人参战！${c.blue + c.red > 0 ? `本轮击杀${c.blue}比${c.red}。` : ''}`,
  fightOver: (c: { zone: string; trade: string }) => `${c.zone}团战结束，${c.trade}！`,
  ultimate: (c: { hero: string; skill: string }) => `${c.hero}交出【${c.skill}】！`,
  epicFight: (c: { epicName: string; hpPct: number }) => `${c.epicName}正在被围攻，还剩${c.hpPct}%`,

  // Set pieces and talk
  opening: (c: { blue: string; red: string }) => `${c.blue}对阵${c.red}，聊聊阵容和开局站位`,
  recap: (standing: string) => `盘点局势：${standing}`,
  angles: [
    '聊聊镜头里选手的打法和趣事',
    '比较镜头里英雄的发育',
    '说说下一个资源该怎么争',
    '互相打趣，预测下一波',
  ],
  viewer: '直播间观众发弹幕提问/吐槽：',
  quote: (caster: string) => `${caster}：`,
  // Uses the full-width semicolon, so notes passed in should not end with a mark of their own.
  joined: (notes: readonly string[]) => notes.join('；'),

  // The state of the match
  fountain: '比赛刚开局，双方仍在泉水购买出门装等待结界开启。',
  levelOne: '双方刚出泉水正在进行一级野区站位与视野防守，小兵尚未到达线上。',
  newItem: (c: { team: string; hero: string; item: string }) => `${c.team}${c.hero}刚做出【${c.item}】`,
  seats: ['上单', '打野', '中单', '下路', '辅助'],
  seat: (number: number) => `分路${number}`,
  seatRow: (c: { seat: string; blue: string; red: string }) => `${c.seat}: 蓝[${c.blue}] vs 红[${c.red}]`,
  seatEmpty: '空缺',
  // `form` goes in as finished text, and `hpPct` without its sign, since the percent sign is added
  // here.
  seatHero: (c: { hero: string; level: number; form: string; hpPct: number }) =>
    `${c.hero}(${c.level}级/${c.form}/${c.hpPct}%血)`,
  // Gives the seconds in place of level and health, which say nothing about a dead hero.
  seatDead: (c: { hero: string; form: string; seconds: number }) => `${c.hero}(阵亡${c.seconds}秒/${c.form})`,
  seatForm: (c: { cs: number; record: string }) => `${c.cs}刀/${c.record}`,
  flashDown: (c: { team: string; hero: string; seconds: number }) =>
    `${c.team}${c.hero}闪现冷却剩${c.seconds}秒`,
  ultimateReady: (c: { team: string; hero: string }) => `${c.team}${c.hero}大招已就绪`,
  standing: (c: { blue: number; red: number }) => `存活蓝${c.blue}v红${c.red}`,
  laning: '前期对线阶段',
  dragonUp: '小龙在场可争夺',
  dragonDue: (seconds: number) => `小龙${seconds}秒后刷新`,
  baronDue: (seconds: number) => `大龙/先锋${seconds}秒后刷新`,
  epicUp: (epicName: string) => `${epicName}在场`,

  // What has just happened
  cast: (c: { hero: string; zone: string; skill: string }) => `${c.hero}在${c.zone}交出【${c.skill}】`,
  keySkill: '关键技能',
  farming: (c: { hero: string; zone: string; monster: string }) => `${c.hero}正在${c.zone}刷【${c.monster}】`,
  bigItem: (c: { team: string; hero: string; item: string }) => `${c.team}${c.hero}刚刚合出大件【${c.item}】`,
  levelSix: (c: { hero: string }) => `${c.hero}升到六级解锁大招`,
  teleport: (c: { hero: string; zone: string }) => `${c.hero}在${c.zone}亮起传送`,
  recall: (c: { hero: string; zone: string }) => `${c.hero}在${c.zone}读条回城`,
  lurking: (c: { hero: string; zone: string; prey: string }) => `${c.hero}潜伏在${c.zone}草丛盯着${c.prey}`,
  // An empty killer becomes 团队, and an empty zone drops 在 along with the place, because the empty
  // string is what `&&` returns.
  took: (c: { killer: string; zone: string; victim: string }) =>
    `${c.killer || '团队'}${c.zone && `在${c.zone}`}击杀${c.victim}`,
  // Up to two seconds count as just now, so 2 gives 刚才 and 5 gives 5秒前. The summary follows
  // without a space or comma.
  ago: (c: { seconds: number; summary: string }) =>
    `${c.seconds <= 2 ? '刚才' : `${c.seconds}秒前`}${c.summary}`,

  // The storyline
  player: (c: { handle: string; hero: string }) => `${c.handle}（${c.hero}）`,
  hot: (c: { player: string; kda: string }) => `${c.player}${c.kda}，手感火热，正在接管比赛`,
  cold: (c: { player: string; deaths: number }) => `${c.player}已经阵亡${c.deaths}次，急需一波机会回到比赛`,
  // `gold` is the deficit the team has made up, not its present lead.
  turned: (c: { team: string; gold: number }) => `${c.team}从落后${c.gold}经济的局面追了回来，完成反超`,
  clawing: (team: string) => `${team}不断追回经济，比赛又有了悬念`,
  justKilled: (c: { killer: string; zone: string; victim: string }) =>
    `${c.killer}刚在${c.zone}击杀${c.victim}`,
  inTheFog: '迷雾里',
  oldRivals: (c: { blue: string; red: string }) => `${c.blue}与${c.red}是老对手，上单Qing和Cang更是宿敌`,
  closeGame: '双方经济咬得很紧，每条元素龙、每处河道视野都可能打破平衡',
  holdsLead: (c: { team: string; gold: number }) => `${c.team}手握约${c.gold}经济领先，正在寻找突破口`,
  believes: (c: { caster: string; hero: string }) => `${c.caster}看好${c.hero}`,

  // A plan for what lies ahead
  roles: { top: '上单', jungle: '打野', mid: '中单', bot: '射手', support: '辅助' } satisfies Record<
    SeatRole,
    string
  >,
  roleRow: (c: { role: string; blue: string; red: string }) => `${c.role}：${c.blue} vs ${c.red}`,
  roleHero: (c: { hero: string; kda: string; items: number }) => `${c.hero}${c.kda}(${c.items}件套)`,
  spiritUp: '元素灵龙在场',
  respawn: (c: { epicName: string; seconds: number }) => `${c.epicName}还有${c.seconds}秒刷新`,
  smallDragon: '小龙',
  /** Leaves out first blood, because the model would claim it again. */
  past: (event: LookaheadEvent) => event.detail.replace(/拿下一血[！!]?/g, ''),
  // Adds the closing mark only if the detail lacks it, which avoids a doubled one. Just the
  // full-width exclamation mark counts.
  event: ({ detail }: LookaheadEvent) => (detail.endsWith('！') ? detail : `${detail}！`),
  // The number of items appears from two upward, so a hero with one item is described by kills and
  // deaths alone.
  richest: (c: { team: string; hero: string; kills: number; deaths: number; items: number }) =>
    `全场最肥核心：${c.team}${c.hero}${c.kills}杀${c.deaths}死${c.items >= 2 ? `(${c.items}件套)` : ''}`,
  starved: (c: { team: string; hero: string; deaths: number }) =>
    `${c.team}${c.hero}已阵亡${c.deaths}次发育受阻`,
  swing: (c: { team: string; isRally: boolean }) =>
    `近两分钟${c.team}${c.isRally ? '连续追回经济' : '持续滚大雪球'}`,
  soulPoint: (team: string) => `${team}手握三条小龙进入龙魂听牌`,
  // The caller must pass the higher level first, as nothing is sorted here. Level 6 is where the
  // ultimate arrives, so 6 against 5 mentions that only one side has it. For 8 against 6 or 4
  // against 3, the text speaks of a plain level lead.
  levelGap: (c: { role: string; high: string; highLevel: number; low: string; lowLevel: number }) =>
    `${c.role}${c.high}${c.highLevel}级打${c.low}${c.lowLevel}级${
      c.highLevel >= 6 && c.lowLevel < 6 ? '（有大招，对面还没到六级没有大招）' : '（卡了一波等级差）'
    }`,
  noFlash: (c: { hero: string; noUltimate: boolean }) =>
    `${c.hero}目前没闪现${c.noUltimate ? '也没大招' : ''}，走位不能太深`,
  holdsTeleport: (hero: string) => `${hero}手里握着传送，换血或边线支援更主动`,
  // `count` picks the phrase at `count - 1`, so it has to be 1, 2 or 3. It is not compared with
  // `items`, whose names are listed in full whatever the count.
  itemSpike: (c: { hero: string; count: number; items: readonly string[] }) =>
    `${c.hero}已做出${['第一件成装', '两件套', '三件套'][c.count - 1]}（${c.items.join('、')}），正处强势期`,
  noItems: '双方核心还没出齐核心大件，现阶段更偏发育运营',
  lanePriority: (c: { lane: string; team: string }) => `${c.lane}${c.team}有线权，可以先推先动靠河道`,
  junglers: (c: { blue: string; red: string }) => `打野动向：${c.blue}，${c.red}`,
  // Turns the half of the map into words. `mid` stands for the river near the middle lane, not for
  // the lane itself.
  junglerAt: (c: { hero: string; half: LaneId }) =>
    `${c.hero}在${{ top: '上半区', mid: '中路河道附近', bot: '下半区' }[c.half]}`,
  compTiming: {
    early: '偏前中期强开找节奏的进攻阵容',
    late: '偏中后期双C发力的发育阵容',
    steady: '攻守均衡的稳健运营阵容',
  },
  // `blue` and `red` are the printed team names, each followed directly by the description of its
  // lineup.
  compThesis: (c: Record<PlayTeam, string> & { blueComp: string; redComp: string }) =>
    `${c.blue}${c.blueComp}对阵${c.red}${c.redComp}`,
  arcPattern: '第一句只铺垫、不说结果，第二句喊出结果',
  calmPattern: '一人观察，一人解读',
  calmGoals: ['对位细节与线权', '装备与强势期', '下一个资源的争夺', '解说之间的打趣'],
  introduceTeams: '开场介绍双方阵容',
  reviewLanes: '盘点各路局势',
  heroAt: (c: { hero: string; zone: string }) => `${c.hero}在${c.zone}`,

  // Calm lines for when the model returns nothing
  calm: {
    opening: (c: { blue: string; red: string }) =>
      `比赛正式开启，${c.blue}对阵${c.red}，双方正在泉水选购出门装准备上线！`,
    // Without a hero the possessive 的 goes too, so the camera simply shows the zone.
    levelOne: (c: { zone: string; hero: string | undefined }) =>
      `开局不久，镜头给到${c.zone}${c.hero ? `的${c.hero}` : ''}，先看双方一级站位和打野动向。`,
    // `gold` is a whole clause set between commas, which is the form that `evenGold`, `blueLead`
    // and `redLead` below have.
    duel: (c: { zone: string; hero: string; other: string; gold: string }) =>
      `镜头切到${c.zone}，${c.hero}正面对位${c.other}，目前${c.gold}，两边都在抢下一波线权和节奏。`,
    farming: (c: { zone: string; gold: string }) =>
      `目前场上${c.gold}，镜头给到${c.zone}，两边都在抓紧发育并布置下一波资源视野。`,
    evenGold: '双方经济咬得很紧',
    // The two leads differ in wording and not just in the team name, so the caller has to pick the
    // entry by side.
    blueLead: (team: string) => `${team}手握经济领先`,
    redLead: (team: string) => `${team}暂时掌握经济主动`,
  },
};
