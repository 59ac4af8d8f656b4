import { and, bank } from '#app/caster/lines/bank';

/** What follows from a kill, a tower or an epic monster. `at` is "在" and a zone, or nothing in the fog. */
export const KILL_LINES = {
  killLead: bank<'hero' | 'victim' | 'at', 'skill'>(
    (c) => `${c.hero}${c.at}击杀${c.victim}！`,
    (c) => `${c.victim}倒了！人头是${c.hero}的！`,
    (c) => `${c.hero}${c.skill ? `一记${c.skill}` : c.at}带走${c.victim}！`,
    (c) => `走不掉了！${c.hero}收下${c.victim}！`,
    (c) => `${c.victim}${c.at}被${c.hero}斩落！`,
    (c) => `漂亮！${c.hero}${c.skill ? `用${c.skill}` : c.at}解决了${c.victim}！`,
    (c) => `${c.hero}得手，${c.victim}${c.at}阵亡！`,
    (c) => `没能撑住！${c.victim}倒在${c.hero}手里！`,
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
  ),
  /** No hero struck the last blow. */
  fallLead: bank<'victim' | 'at', 'killer'>(
    (c) => `${c.victim}${c.at}${c.killer ? `被${c.killer}打倒` : '倒下'}了！`,
    (c) => `哎呀，${c.victim}${c.killer ? `倒在了${c.killer}手里` : '阵亡了'}！`,
  ),
  towerLead: bank<'team' | 'towerLabel'>(
    (c) => `${c.team}推掉了${c.towerLabel}！`,
    (c) => `${c.towerLabel}告破！`,
    (c) => `守不住了，${c.towerLabel}倒下！`,
    (c) => `轰然倒塌！${c.towerLabel}被拔掉！`,
  ),
  epicLead: bank<'team' | 'epicName'>(
    (c) => `${c.team}拿下${c.epicName}！`,
    (c) => `${c.epicName}倒下，归${c.team}！`,
    (c) => `收下了！这条${c.epicName}是${c.team}的！`,
  ),
  stealLead: bank<'who' | 'epicName'>(
    (c) => `抢到了！${c.who}抢下${c.epicName}！`,
    (c) => `被抢了！${c.epicName}落到了${c.who}手里！`,
  ),
  towerAnalysis: bank<'towers' | 'team' | 'enemyTeam'>(
    (c) => `推塔数来到${c.towers}，地图在一点点变样。`,
    (c) => `少了这座塔，${c.enemyTeam}的视野得往回收，小心野区被入侵。`,
    (c) => `看下一波兵线，${c.team}还能不能接着往前推。`,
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
  ),
  multiKillPoeticAnalyst: bank<
    'hero' | 'multiLabel' | 'kdaFrag' | 'goldPhrase' | 'extra' | 'team' | 'scoreFrag'
  >(
    (c) =>
      `${c.extra}！${c.team}${c.hero}${c.multiLabel}，${c.kdaFrag}，人头${c.scoreFrag}，${c.goldPhrase}。`,
    (c) =>
      `${c.extra}！${c.multiLabel}过后${c.hero}已是${c.kdaFrag}，替${c.team}打到${c.scoreFrag}，${c.goldPhrase}。`,
  ),
  firstBloodFemale: bank<'hero' | 'victim' | 'team' | 'kdaFrag', 'hpPct'>(
    (c) =>
      `${c.team}开张了！${c.hero}${c.kdaFrag}${and(c.hpPct && `还剩${c.hpPct}%的血`)}，${c.victim}要难受一阵了。`,
    (c) => `${c.victim}交了学费，${c.team}的${c.hero}${c.kdaFrag}${and(c.hpPct && `血量${c.hpPct}%`)}。`,
  ),
  killFollowFemale: bank<'detail' | 'kdaFrag' | 'goldPhrase', 'extra'>(
    (c) => `${c.detail}，${c.kdaFrag}，${c.extra ?? c.goldPhrase}。`,
    (c) => `${c.extra ?? c.detail}，目前${c.goldPhrase}。`,
    (c) => `这一波打完，${c.detail}，${c.extra ?? `战绩是${c.kdaFrag}`}。`,
    (c) => `${c.goldPhrase}，${c.detail}${and(c.extra)}。`,
  ),
};
