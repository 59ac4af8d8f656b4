/*
 * Builds finished Chinese sentences about the wider state of the game, with several wordings to a
 * topic, each a function of one context object. The values arrive already worded, and the
 * templates add only the text and units around them. That makes the meaning of a shared key depend
 * on its topic: `countStr` is read as waiting players before 人, as wards before 个眼, and as fallen
 * towers after 推塔. `itemName` may be missing, so it is tested before its clause is built, and the
 * word "undefined" cannot reach the sentence. The phrase lists below stand apart from these
 * sentences and are exported for other tables.
 */
import { bank } from '#app/caster/script/bank';
import { and } from '#app/caster/script/zh/and';

/** Lines about the state of the match, for quiet periods. */
export const MACRO_LINES = {
  baronPowerplayAnalyst: bank<'team' | 'enemyTeam' | 'goldText'>(
    (c) => `${c.team}这条大龙到现在换来${c.goldText}经济，就看${c.enemyTeam}还要交多少。`,
    (c) => `大龙期间${c.team}的账面是${c.goldText}，${c.enemyTeam}少丢一座塔都算赚。`,
  ),
  baronPowerplayFemale: bank<'team' | 'enemyTeam'>(
    (c) => `${c.enemyTeam}先别急着开，把${c.team}的大龙时间熬过去。`,
    (c) => `${c.team}得抓紧了，${c.enemyTeam}可是掐着表在等呢。`,
  ),
  lateDeathCrisisLead: bank<'team' | 'enemyTeam' | 'countStr' | 'nextObj' | 'clock'>(
    (c) => `${c.clock}，${c.enemyTeam}${c.countStr}人在等复活！${c.nextObj}，${c.team}机会来了！`,
    (c) => `打到${c.clock}可倒不起了，${c.enemyTeam}少了${c.countStr}个人，拿什么去守${c.nextObj}！`,
  ),
  visionControlLead: bank<'team' | 'enemyTeam' | 'countStr'>(
    (c) => `场上${c.countStr}个眼，${c.team}的地图比${c.enemyTeam}亮堂多了。`,
    (c) => `${c.team}视野做得真勤快，${c.countStr}个眼，${c.enemyTeam}出门得摸黑。`,
    (c) => `看小地图，${c.team}插着${c.countStr}个眼，${c.enemyTeam}在跟影子打。`,
    (c) => `${c.enemyTeam}该补眼了，${c.team}可是有${c.countStr}个。`,
  ),
  visionControlFollow: bank<'nextObj'>(
    (c) => `这些眼到争${c.nextObj}的时候就值钱了。`,
    (c) => `看得见才敢动手，${c.nextObj}之前这一步省不得。`,
    (c) => `视野先到，人再到，${c.nextObj}就是这么拿的。`,
    (c) => `买眼的钱最不起眼，等${c.nextObj}的时候都能赚回来。`,
  ),
  carrySpotlightLead: bank<'team' | 'hero' | 'kdaFrag' | 'detail', 'itemName'>(
    (c) => `看看${c.team}的${c.hero}，${c.kdaFrag}${and(c.itemName && `${c.itemName}在手`)}，${c.detail}。`,
    (c) =>
      `${c.hero}已经${c.kdaFrag}了${and(c.itemName && `还有${c.itemName}`)}，${c.detail}，${c.team}就指着这个点。`,
  ),
  carrySpotlightCounter: bank<'enemyTeam' | 'hero'>(
    (c) => `${c.enemyTeam}的控制得给${c.hero}留着，交给别人就是浪费。`,
    (c) => `不先处理${c.hero}，${c.enemyTeam}的团很难接。`,
    (c) => `${c.enemyTeam}得有人专门看住${c.hero}。`,
  ),
  macroTempoAnalyst: bank<'clock' | 'scoreFrag' | 'countStr' | 'goldPhrase' | 'detail'>(
    (c) => `${c.clock}，人头${c.scoreFrag}，推塔${c.countStr}，${c.goldPhrase}，${c.detail}。`,
    (c) =>
      `盘一下局面：${c.goldPhrase}，人头${c.scoreFrag}，推塔${c.countStr}。打到${c.clock}，${c.detail}。`,
    (c) =>
      `给刚来的观众报个数：${c.clock}，人头${c.scoreFrag}，推塔${c.countStr}，${c.goldPhrase}，${c.detail}。`,
  ),
  macroTempoReply: bank<'nextObj'>(
    (c) => `那下一个看点就是${c.nextObj}了。`,
    (c) => `我猜两边心里惦记的都是${c.nextObj}。`,
    (c) => `谁先为${c.nextObj}落位，谁就主动。`,
    (c) => `所以${c.nextObj}这一仗，谁都躲不开。`,
  ),
  recallBrief: bank<'zone' | 'hero'>(
    (c) => `${c.hero}在${c.zone}按下回城。`,
    (c) => `回家补给，${c.hero}在${c.zone}读条。`,
    (c) => `${c.zone}的${c.hero}准备回家了。`,
    (c) => `读条了，${c.zone}的${c.hero}先回一趟家。`,
  ),
  recallCalm: bank<'zone' | 'hero' | 'detail'>(
    (c) => `${c.hero}在${c.zone}读条回城，${c.detail}。`,
    (c) => `${c.zone}的${c.hero}准备回家，${c.detail}。`,
  ),
};

/**
 * Phrases without closing punctuation, so that they can sit inside a longer sentence. Position
 * matters: `lens_plate_2` in the lens table reads `waveControl[1]` and puts it after 要是能, which
 * gives 守的一方要是能把兵线卡在自家塔前，就没这么被动. Reordering that list changes the advice without a type error, and
 * the second entry has to stay a verb phrase that can follow 能.
 */
export const CASTER_LEXICON = {
  waveControl: ['慢推囤一大波线', '把兵线卡在自家塔前', '快推进塔再游走', '等一波回推线'],
  visionChess: ['排掉河道的眼', '把眼插进对面野区', '留一片黑区做文章', '用视野换先手'],
  resourceTrade: ['放龙换塔', '上下半区互换', '拿先锋换小龙', '丢一座塔换两路兵线'],
  tempoAndMindset: ['稳住，比赛还长', '节奏比人头值钱', '越是顺风越不能急', '等对面先犯错'],
  fightVerbs: ['先手强开', '侧翼切入', '反手控制', '极限拉扯', '集火秒杀', '残局收割'],
  rolePraise: ['前排扛得够久', '输出位置找得干净', '辅助的保护滴水不漏'],
};
