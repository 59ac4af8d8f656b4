import { bank } from '#app/caster/script/bank';
import { and } from '#app/caster/script/zh/and';

/**
 * Comments that follow a kill, a destroyed tower or a slain epic monster. `at` is "在" with a zone, or empty
 * for a kill in the fog.
 */
export const KILL_LINES = {
  killLead: bank<'hero' | 'victim' | 'at', 'skill'>(
    (c) => `击杀！${c.hero}${c.at}拿下${c.victim}！`,
    (c) => `${c.victim}倒了！人头是${c.hero}的！`,
    (c) => `人被带走了！${c.hero}${c.skill ? `一记${c.skill}` : c.at}了结${c.victim}！`,
    (c) => `走不掉了！${c.hero}收下${c.victim}！`,
    (c) => `${c.victim}${c.at}倒地，${c.hero}斩获一个人头！`,
    (c) => `漂亮！${c.hero}${c.skill ? `用${c.skill}` : c.at}解决了${c.victim}！`,
    (c) => `${c.hero}得手，${c.victim}${c.at}阵亡！`,
    (c) => `没能撑住！${c.victim}倒在${c.hero}手里！`,
    (c) => `出手见血！${c.hero}${c.at}放倒${c.victim}！`,
    (c) => `干净利落！${c.victim}被${c.hero}送回了泉水！`,
    (c) => `拿到了！${c.hero}收走${c.victim}的人头！`,
    (c) => `${c.victim}交代在这里了，${c.hero}得分！`,
    (c) => `救不回来了！${c.victim}${c.at}倒在${c.hero}面前！`,
    (c) => `血条空了！${c.victim}败给了${c.hero}！`,
    (c) => `说倒就倒！${c.hero}${c.at}解决${c.victim}！`,
    (c) => `少一个人了！${c.hero}击倒${c.victim}！`,
    (c) => `这一回合归${c.hero}，${c.victim}阵亡！`,
    (c) => `终究是没躲过去，${c.victim}栽在${c.hero}手上！`,
    (c) => `${c.victim}${c.at}应声倒地，这一下是${c.hero}的！`,
    (c) => `${c.hero}把${c.victim}留在了这里！`,
    (c) => `没有悬念！${c.hero}解决${c.victim}！`,
    (c) => `一击定音！${c.victim}${c.at}倒在${c.hero}脚下！`,
    (c) => `技不如人，${c.victim}输给了${c.hero}！`,
    (c) => `复活见！${c.victim}被${c.hero}击倒！`,
    (c) => `灯灭了！${c.hero}送走${c.victim}！`,
    (c) => `再见了${c.victim}！${c.hero}${c.at}得手！`,
    (c) => `躺下了！${c.victim}${c.at}没扛住${c.hero}！`,
    (c) => `${c.hero}伸手一拿，${c.victim}的人头就到了！`,
  ),
  firstBloodLead: bank<'hero' | 'victim' | 'at'>(
    (c) => `一血！${c.hero}${c.at}击杀${c.victim}！`,
    (c) => `第一滴血来了！${c.hero}${c.at}带走${c.victim}！`,
  ),
  multiKillLead: bank<'hero' | 'victim' | 'multiLabel'>(
    (c) => `${c.multiLabel}！${c.hero}再斩${c.victim}！`,
    (c) => `${c.victim}也倒了！${c.hero}${c.multiLabel}！`,
    (c) => `收割开始！${c.hero}收下${c.victim}，${c.multiLabel}！`,
    (c) => `拦不住了！${c.victim}成全了${c.hero}的${c.multiLabel}！`,
    (c) => `还有！${c.hero}带走${c.victim}，${c.multiLabel}！`,
  ),
  shutdownLead: bank<'hero' | 'victim' | 'at'>(
    (c) => `终结！${c.hero}${c.at}拿下${c.victim}的赏金！`,
    (c) => `${c.victim}身上有赏金！${c.hero}完成终结！`,
    (c) => `肥羊倒了！${c.hero}把${c.victim}的赏金装进口袋！`,
    (c) => `连胜到头了！${c.victim}${c.at}被${c.hero}终结！`,
    (c) => `值钱的人头！${c.hero}${c.at}拿下${c.victim}！`,
    (c) => `一大笔赏金！${c.hero}终结了${c.victim}！`,
    (c) => `神话破灭！${c.victim}倒在${c.hero}手里，赏金兑现！`,
    (c) => `逮到大鱼了！${c.hero}${c.at}收下${c.victim}，连本带利！`,
  ),
  /** For deaths in which the last hit did not come from a hero. */
  fallLead: bank<'victim' | 'at', 'killer'>(
    (c) => `${c.victim}${c.at}${c.killer ? `被${c.killer}打倒` : '倒下'}了！`,
    (c) => `哎呀，${c.victim}${c.killer ? `倒在了${c.killer}手里` : '阵亡了'}！`,
    (c) => `没有英雄领这个人头，${c.victim}倒下了${and(c.killer && `最后一下是${c.killer}`)}！`,
    (c) => `可惜了，${c.victim}${c.at}${c.killer ? `被${c.killer}送走` : '没能回来'}！`,
  ),
  towerLead: bank<'team' | 'towerLabel'>(
    (c) => `${c.team}推掉了${c.towerLabel}！`,
    (c) => `${c.towerLabel}告破！`,
    (c) => `守不住了，${c.towerLabel}倒下！`,
    (c) => `轰然倒塌！${c.towerLabel}被拔掉！`,
    (c) => `塔没了！${c.team}拆下${c.towerLabel}！`,
    (c) => `${c.team}啃下了${c.towerLabel}！`,
    (c) => `最后一下！${c.towerLabel}归了${c.team}！`,
  ),
  epicLead: bank<'team' | 'epicName'>(
    (c) => `${c.team}把${c.epicName}拿下了！`,
    (c) => `${c.epicName}倒下了，归${c.team}！`,
    (c) => `收下了！${c.epicName}是${c.team}的！`,
    (c) => `打完了！${c.epicName}进了${c.team}的口袋！`,
    (c) => `血条见底，${c.team}把${c.epicName}带走了！`,
  ),
  stealLead: bank<'who' | 'epicName'>(
    (c) => `抢到了！${c.who}抢下${c.epicName}！`,
    (c) => `被抢了！${c.epicName}落到了${c.who}手里！`,
  ),
  towerAnalysis: bank<'towers' | 'team' | 'enemyTeam'>(
    (c) => `推塔数来到${c.towers}，地图在一点点变样。`,
    (c) => `少了这座塔，${c.enemyTeam}的视野得往回收，小心野区被入侵。`,
    (c) => `看下一波兵线，${c.team}还能不能接着往前推。`,
    (c) => `${c.enemyTeam}的外围又薄了一层，得防着人绕后。`,
    (c) => `塔就是路，${c.team}这条路宽了一截。`,
  ),

  resourceTradeAnalyst: bank<'tradeDetail' | 'goldPhrase'>(
    (c) => `这是在换资源：${c.tradeDetail}，${c.goldPhrase}。`,
    (c) => `${c.tradeDetail}，各取所需，眼下${c.goldPhrase}。`,
    (c) => `算笔账，${c.tradeDetail}，换完${c.goldPhrase}。`,
  ),
  epicSoulPointFemale: bank<'team' | 'enemyTeam' | 'dragonCount' | 'goldPhrase'>(
    (c) => `${c.team}${c.dragonCount}条龙听牌了！下一条${c.enemyTeam}不能再放，${c.goldPhrase}。`,
    (c) => `第${c.dragonCount}条！${c.team}离龙魂只差一步，${c.goldPhrase}，${c.enemyTeam}得拼了。`,
  ),
  epicAnalystFollow: bank<'team' | 'epicName' | 'goldPhrase' | 'scoreFrag'>(
    (c) => `${c.epicName}到手，${c.team}多了一份底气。人头${c.scoreFrag}，${c.goldPhrase}。`,
    (c) => `人头${c.scoreFrag}，${c.goldPhrase}，就看${c.team}怎么用好${c.epicName}。`,
    (c) => `${c.team}把${c.epicName}记到了账上，比分${c.scoreFrag}，${c.goldPhrase}。`,
    (c) => `有了${c.epicName}，${c.team}下一步就好走了，${c.goldPhrase}，人头${c.scoreFrag}。`,
  ),
  multiKillPoeticAnalyst: bank<
    'hero' | 'multiLabel' | 'kdaFrag' | 'goldPhrase' | 'extra' | 'team' | 'scoreFrag'
  >(
    (c) =>
      `${c.extra}！${c.team}${c.hero}${c.multiLabel}，${c.kdaFrag}，人头${c.scoreFrag}，${c.goldPhrase}。`,
    (c) =>
      `${c.extra}！${c.multiLabel}过后${c.hero}已是${c.kdaFrag}，${c.team}更有底气了，人头${c.scoreFrag}，${c.goldPhrase}。`,
  ),
  firstBloodFemale: bank<'hero' | 'victim' | 'team' | 'kdaFrag', 'hpPct'>(
    (c) =>
      `${c.team}开张了！${c.hero}${c.kdaFrag}${and(c.hpPct && `还剩${c.hpPct}%的血`)}，${c.victim}要难受一阵了。`,
    (c) => `${c.victim}交了学费，${c.team}的${c.hero}${c.kdaFrag}${and(c.hpPct && `血量${c.hpPct}%`)}。`,
  ),
  killFollowFemale: bank<'detail' | 'kdaFrag' | 'goldPhrase', 'extra'>(
    (c) => `${c.detail}，${c.kdaFrag}，${c.goldPhrase}${and(c.extra)}。`,
    (c) => `这一波打完，${c.detail}，战绩是${c.kdaFrag}，${c.goldPhrase}${and(c.extra)}。`,
    (c) => `记一下，${c.detail}，${c.kdaFrag}，目前${c.goldPhrase}${and(c.extra)}。`,
    (c) => `算上这个人头，来到${c.kdaFrag}，${c.detail}，${c.goldPhrase}${and(c.extra)}。`,
    (c) => `打得漂亮，${c.kdaFrag}了，${c.detail}，${c.goldPhrase}${and(c.extra)}。`,
    (c) => `场面上${c.goldPhrase}，${c.detail}，${c.kdaFrag}${and(c.extra)}。`,
    (c) => `得给点掌声，${c.detail}，${c.kdaFrag}，${c.goldPhrase}${and(c.extra)}。`,
    (c) => `再看一眼，${c.detail}，${c.kdaFrag}，${c.goldPhrase}${and(c.extra)}。`,
  ),
  killStreak: bank<'hero' | 'count'>(
    (c) => `${c.hero}连斩${c.count}人，手感火热`,
    (c) => `${c.hero}已经连下${c.count}城`,
    (c) => `连拿${c.count}个人头，谁来管管${c.hero}`,
    (c) => `${c.count}连斩，${c.hero}停不下来了`,
    (c) => `一口气收了${c.count}个，${c.hero}越打越顺`,
  ),
  deathStreak: bank<'victim' | 'count'>(
    (c) => `${c.victim}连着倒了${c.count}次，得先稳住别再接战`,
    (c) => `这是${c.victim}接连第${c.count}次阵亡，先发育吧`,
    (c) => `连倒${c.count}次，${c.victim}得换个活法`,
  ),
};
