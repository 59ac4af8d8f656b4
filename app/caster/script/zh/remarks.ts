/*
 * Holds sentences that need no choice of wording, as plain strings or as functions of their
 * values, next to banks for callbacks and tables keyed by warning topic and match phase. Some
 * entries wrap or end with text that another entry can produce, so punctuation is a contract
 * between them: a slot followed by nothing needs a complete sentence, and one followed by a comma
 * or full stop needs a bare clause. Numbers are inserted as they come, without rounding. Optional
 * parts are decided by a flag or a missing value, and their separators go with them, so that no
 * stray comma is left behind.
 */
import { bank } from '#app/caster/script/bank';

/** Lines with only one wording, and sentences built around another line. */
export const REMARKS = {
  // Set pieces
  welcome: (c: { blue: string; red: string }) => `各位观众好！蓝方${c.blue}，对阵红方${c.red}！`,
  introduction: '我是灵汐，和玄霄、墨渊一起陪大家看这一局。',
  // Joins the names with 、 and then adds the optional parts. For 蓝方 with 甲 and 乙, `hasMore` true
  // and no `comp`, the result is 蓝方派出甲、乙等人。 An empty `heroes` leaves nothing after 派出, so pass at
  // least one name.
  lineUp: (c: { team: string; heroes: readonly string[]; hasMore: boolean; comp: string | undefined }) =>
    `${c.team}派出${c.heroes.join('、')}${c.hasMore ? '等人' : ''}${c.comp ? `，是一套${c.comp}` : ''}。`,
  // Takes a finished sentence such as the result of `lineUp`, which already ends in a full stop,
  // so none is added here.
  otherLineUp: (lineUp: string) => `另一边，${lineUp}`,
  victory: (team: string) => `比赛结束！恭喜${team}拿下胜利！`,
  // `record` is spoken only together with `hero`. Without a hero the whole clause goes, comma
  // included, and `record` is ignored. `poem` must come without a final mark because a comma
  // follows it.
  farewell: (c: { clock: string; score: string; hero: string | undefined; record: string; poem: string }) =>
    `鏖战${c.clock}，人头${c.score}${c.hero ? `，${c.hero}交出${c.record}` : ''}。${c.poem}，感谢收看！`,
  comeback: (c: { team: string; gold: string }) => `${c.team}一度落后${c.gold}经济，如今完成经济反超！`,
  elsewhere: (line: string) => `另一边，${line}`,

  // Kills and what they bring
  fell: (victim: string) => `${victim}倒下了！`,
  // `line` runs straight into 团灭, so it must end without punctuation.
  teamWiped: (line: string) => `${line}团灭！`,
  superMinions: (enemyTeam: string) => `水晶一破，${enemyTeam}接下来得分人去清超级兵了。`,
  // Nothing follows `standing`, here or in `crownFollow`, so it must close the sentence itself.
  stealFollow: (c: { verse: string; team: string; epicName: string; standing: string }) =>
    `${c.verse}！${c.team}在对手眼皮底下抢走${c.epicName}，${c.standing}`,
  crownFollow: (c: { verse: string; team: string; epicName: string; standing: string }) =>
    `${c.verse}！${c.team}顶住争夺拿稳${c.epicName}，${c.standing}`,
  // Ends in a full stop and therefore fits the `standing` slot of `stealFollow` and `crownFollow`.
  // It does not fit the slot of the same name in `winQuestion`, where a comma follows.
  epicStanding: (c: { goldPhrase: string; scoreFrag: string; towers: string }) =>
    `${c.goldPhrase}，人头${c.scoreFrag}，推塔${c.towers}。`,
  multiKillTactical: (c: { multiLabel: string; hero: string; record: string; goldPhrase: string }) =>
    `这波${c.multiLabel}输出和收割都拉满了，${c.hero}${c.record}，${c.goldPhrase}，对面阵型已经散了。`,
  // No mark is put after `pairLine`, here or in `rivalTrade` and `grudge`, so the text has to
  // carry whatever pause it needs.
  rivalKill: (c: { pairLine: string; hero: string; record: string; goldPhrase: string }) =>
    `哈哈，${c.pairLine}打完${c.hero}${c.record}，${c.goldPhrase}。`,

  // Skills and clashes
  ultimateStory: (c: { zone: string; epithet: string; hero: string; skill: string }) =>
    `且看${c.zone}，${c.epithet}${c.hero}祭出【${c.skill}】！`,
  ultimateTactical: (c: { zone: string; hero: string; skill: string; gist: string }) =>
    `${c.zone}，${c.hero}交出【${c.skill}】，要的就是${c.gist}。`,
  rivalTrade: (c: { pairLine: string; victim: string; detail: string; hero: string; atkHpPct: number }) =>
    `哈哈，${c.pairLine}${c.victim}${c.detail}，${c.hero}自己留了${c.atkHpPct}%的血。`,
  invasion: (c: { hero: string; epicName: string; hpPct: number }) =>
    `胆子真大！${c.hero}在对面野区反${c.epicName}，还剩${c.hpPct}%！`,
  // The smite clause brings its own leading comma, so the sentence stays well formed when
  // `hasSmite` is false.
  invaderForm: (c: { hero: string; level: number; hpPct: number; hasSmite: boolean; zone: string }) =>
    `${c.hero}${c.level}级${c.hpPct}%的血${c.hasSmite ? '，还捏着惩戒' : ''}，主人再不来${c.zone}，这组野就没了！`,

  // The picture
  earlyPost: (c: { hero: string; zone: string }) => `开局${c.hero}选择了${c.zone}，对面可能会来看一眼。`,
  grudge: (pairLine: string) => `${pairLine}难怪一见面就较劲。`,
  // `own` is a bare skill name that gets its brackets here, while `theirs` is printed as given and
  // can be a name or a longer phrase.
  ultimateWindow: (c: { hero: string; own: string; other: string; theirs: string; seconds: number }) =>
    `${c.hero}有【${c.own}】，${c.other}的${c.theirs}还差${c.seconds}秒，可以找机会。`,
  flashDown: (c: { other: string; seconds: number }) => `${c.other}还有${c.seconds}秒才有闪现，不能太靠前。`,
  // `counterplay` stands after the full stop as a sentence of its own, with its own final mark.
  passiveTip: (c: { other: string; hero: string; passive: string; counterplay: string }) =>
    `${c.other}要当心${c.hero}的被动【${c.passive}】。${c.counterplay}`,
  waveStory: (c: { zone: string; epithet: string; hero: string; count: number; cs: number }) =>
    `${c.zone}之上，${c.epithet}${c.hero}独对${c.count}名小卒，已斩${c.cs}刀。`,

  // Lenses
  teleportGap: (c: { hero: string; zone: string; other: string; seconds: number }) =>
    `${c.hero}在${c.zone}捏着传送，${c.other}的还要等${c.seconds}秒呢。`,
  teleportGapTactical: (c: { hero: string; zone: string; other: string; seconds: number }) =>
    `传送差：${c.zone}的${c.hero}有，${c.other}还要${c.seconds}秒。`,
  bushStory: (c: { zone: string; party: string; victim: string }) =>
    `${c.zone}草木皆兵，${c.party}伏于其中，${c.victim}已在左近！`,
  bushNoFlash: (c: { victim: string; seconds: number }) =>
    `${c.victim}的闪现还差${c.seconds}秒，进去可就出不来了。`,
  ultimatesTactical: (c: { team: string; count: number; enemyTeam: string; enemyCount: number }) =>
    `大招窗口：${c.team}${c.count}个就绪，${c.enemyTeam}${c.enemyCount}个。`,
  unspentTactical: (c: { hero: string; gold: number }) => `${c.hero}有${c.gold}经济还没转化成装备。`,
  buildsTactical: (c: { blue: string; red: string }) => `${c.blue}；${c.red}。`,
  armored: (c: { hero: string; armor: number }) => `${c.hero}护甲有${c.armor}，物理爆发不好打动。`,
  warded: (c: { hero: string; mr: number }) => `${c.hero}魔抗有${c.mr}，法术爆发不好打动。`,
  // The flag swaps the whole second half, so that a dragon fight is not promised when there is
  // none to come.
  noDefences: (hasDragons: boolean) =>
    `谁先多出半件穿透或者防装，${hasDragons ? '谁就能赢下一波小龙团' : '下一波就占便宜'}。`,
  splitStory: (c: { team: string; hero: string; lane: string }) =>
    `${c.team}明修栈道于中路，${c.hero}暗度陈仓于${c.lane}。`,
  laneSwap: (c: { from: string; hero: string; to: string; team: string }) =>
    `原本在${c.from}的${c.hero}来了${c.to}，${c.team}转起来了。`,
  minionsHurt: '前几级别小看小兵，一轮下来不比一个技能轻。',

  // How each team means to win
  winQuestion: (c: { phase: string; clash: string; standing: string }) =>
    `${c.phase}，${c.clash}，${c.standing}，墨渊你看关键在哪？`,
  winQuestionStory: (c: { phase: string; clash: string }) =>
    `书到${c.phase}，${c.clash}，敢问墨渊先生，胜负手何在？`,
  winAnswer: '那就下一波团见真章！',
  winAnswerTactical: '控住河道，大招留给对面核心！',

  // Viewers
  kitLesson: (c: {
    hero: string;
    passive: string;
    /**
     * Must end with its own punctuation, since 连招是 follows at once.
     */
    note: string;
    combo: string;
    form: string;
    /**
     * A bare clause, because the template closes the sentence after it.
     */
    state: string;
  }) => `${c.hero}的被动是【${c.passive}】：${c.note}连招是${c.combo}。现在${c.form}，${c.state}。`,
};

/** Lines that refer to something said earlier, and others that belong to no other table. */
export const CALLBACK_LINES = {
  trade: bank<never>(
    () => '有来有回，这个人头马上就讨了回来！',
    () => '你拿一个我还一个，谁都不肯吃亏！',
    () => '还以颜色！两边都有人倒下！',
  ),
  nemesis: bank<'killer' | 'victim' | 'count'>(
    (c) => `这是${c.killer}本局第${c.count}次击杀${c.victim}了`,
    (c) => `${c.victim}已经第${c.count}次倒在${c.killer}手里`,
    (c) => `第${c.count}次了，${c.killer}简直是${c.victim}的克星`,
  ),
  survivor: bank<'hero' | 'danger'>(
    (c) => `刚才还替${c.danger}的${c.hero}捏把汗，人家真沉得住气。`,
    (c) => `${c.danger}，${c.hero}照样没给对面机会。`,
    (c) => `${c.danger}的这一阵，${c.hero}稳稳地活着。`,
    (c) => `都等着抓${c.danger}的${c.hero}，结果人家一步都没走错。`,
  ),
  jinx: bank<'caller' | 'hero'>(
    (c) => `${c.caller}刚夸完${c.hero}，这口奶也太准了。`,
    (c) => `${c.hero}不经夸啊，${c.caller}你下回悠着点。`,
  ),
  spawn: bank<'pit' | 'seconds'>(
    (c) => `${c.pit}还有${c.seconds}秒左右刷新，该去布置视野了。`,
    (c) => `留意时间，再过${c.seconds}秒左右，${c.pit}就有东西可争了。`,
    (c) => `离${c.pit}刷新还有${c.seconds}秒左右，要回家补给得趁现在。`,
  ),
};

/**
 * Each topic gets the same three names, even if its line leaves some out. The `satisfies` below
 * gives `c` this type and still keeps the exact keys, so looking up an unknown topic is a compile
 * error.
 */
type Payoff = (c: { caller: string; killer: string; victim: string }) => string;

/** Said when a warning has come true, by the topic of the warning. */
export const PAYOFF_LINES = {
  no_flash: (c) => `${c.caller}刚说${c.victim}没闪现不能靠前，这就应验了！`,
  no_ult: (c) => `${c.caller}刚提过${c.victim}大招没转好，对面抓的就是这个空当！`,
  no_tp: (c) => `才说${c.victim}没有传送，转眼就被抓了！`,
  unspent_gold: (c) => `${c.caller}说${c.victim}揣着钱没花，差的可能就是这一件装备！`,
  bush: (c) => `这片草丛果然有文章，${c.victim}没能走出去！`,
  bounty: (c) => `赏金兑现了！${c.victim}这颗人头可是金子做的！`,
  // The one payoff told from the side of the killer; the other topics speak of the victim.
  underdog: (c) => `${c.caller}说过${c.killer}开局再难也会站出来，这个人头太提气了！`,
} satisfies Record<string, Payoff>;

/**
 * Both sides have this one type, so swapping the blue and red arguments of a `verdict` compiles
 * and only shows in the spoken line. Not all fields are read in each phase: `team` is used only
 * for red in `early`, and the red `ultimate` only in `mid`.
 */
export interface SidePlan {
  team: string;
  hero: string;
  ultimate: string;
}

/**
 * The name of each phase of the match and what decides it. Question and verdict are short, since the reply to them
 * doesn't wait for long.
 */
export const PHASE_PLANS = {
  early: {
    name: '前期发育',
    verdict: (blue: SidePlan, red: SidePlan) =>
      `看${blue.hero}怎么把线权换成资源，6级有${blue.ultimate}，${red.team}围着${red.hero}稳住。`,
  },
  mid: {
    name: '中期争资源',
    verdict: (blue: SidePlan, red: SidePlan) =>
      `视野，再加两个大招：${blue.hero}的${blue.ultimate}，${red.hero}的${red.ultimate}。`,
  },
  late: {
    name: '后期决胜',
    // The only verdict with a third argument. When `hasPits` is false the sentence starts at 一波团
    // and names no place.
    verdict: (blue: SidePlan, red: SidePlan, hasPits: boolean) =>
      `${hasPits ? '大龙坑前' : ''}一波团。看是${blue.hero}的${blue.ultimate}先到，还是${red.hero}先开起来。`,
  },
};
