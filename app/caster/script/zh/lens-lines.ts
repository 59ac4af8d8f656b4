import { bank } from '#app/caster/script/bank';
import { and } from '#app/caster/script/zh/and';
import { CASTER_LEXICON } from '#app/caster/script/zh/macro-lines';

/**
 * Names ending in 1 are observations of the tactical lenses, those ending in 2 the replies of another caster.
 */
export const LENS_LINES = {
  lens_dive_1: bank<'zone' | 'hero' | 'shots' | 'team' | 'count' | 'victim'>(
    (c) => `${c.zone}要越塔！${c.hero}扛着第${c.shots}下塔，${c.team}${c.count}人逼向${c.victim}！`,
    (c) => `${c.hero}在${c.zone}吃到第${c.shots}发塔伤，${c.team}${c.count}人盯着${c.victim}！`,
    (c) => `进塔了！${c.team}${c.count}人在${c.zone}找${c.victim}，${c.hero}抗第${c.shots}下！`,
  ),
  lens_dive_2: bank<'team' | 'hero'>(
    (c) => `换抗慢一步，${c.team}的${c.hero}就能换掉一个。`,
    (c) => `塔可是${c.team}的，${c.hero}只管留住抗塔的人。`,
    (c) => `就看塔伤怎么交接，${c.team}这边${c.hero}未必没机会。`,
  ),
  lens_bush_1: bank<'zone' | 'party' | 'victim'>(
    (c) => `嘘，${c.zone}的草丛里有${c.party}，${c.victim}就在附近！`,
    (c) => `${c.party}藏在${c.zone}的草丛里，${c.victim}知道吗？`,
    (c) => `${c.victim}当心，${c.zone}这片草丛里是${c.party}！`,
  ),
  lens_bush_2: bank<'victim'>(
    (c) => `${c.victim}可别用脸探草，先丢个技能问问路。`,
    (c) => `草里没眼就当有人，${c.victim}绕一步不丢人。`,
  ),
  lens_ult_1: bank<'team' | 'count' | 'enemyTeam' | 'enemyCount', 'named'>(
    (c) => `数一下大招，${c.team}有${c.count}个${and(c.named)}，${c.enemyTeam}是${c.enemyCount}个。`,
    (c) => `大招${c.count}比${c.enemyCount}${and(c.named)}，${c.team}的弹药比${c.enemyTeam}足。`,
  ),
  lens_ult_2: bank<'team' | 'enemyTeam'>(
    (c) => `${c.enemyTeam}清线拖时间，等大招转好再说。`,
    (c) => `强队会拿这个空当逼资源，看${c.team}敢不敢。`,
  ),
  lens_nf_1: bank<'team' | 'hero' | 'seconds' | 'enemyTeam'>(
    (c) => `${c.team}的${c.hero}闪现还差${c.seconds}秒，是${c.enemyTeam}最好的目标。`,
    (c) => `记个时间，${c.team}${c.hero}${c.seconds}秒内没有闪现，${c.enemyTeam}可以做文章。`,
  ),
  lens_nf_fact: bank<'hero' | 'seconds'>(
    (c) => `${c.hero}的闪现还有${c.seconds}秒。`,
    (c) => `没有闪现的是${c.hero}，要等${c.seconds}秒。`,
    (c) => `数着点，${c.seconds}秒之后${c.hero}才有闪现。`,
    (c) => `${c.hero}闪现没转好，差${c.seconds}秒，站位得靠后。`,
  ),
  lens_nf_2: bank<'hero'>(
    (c) => `没闪就少走两步，${c.hero}得贴着队友站。`,
    (c) => `这段时间${c.hero}宁可漏兵，也别漏身位。`,
  ),
  lens_gold_1: bank<'hero' | 'gold'>(
    (c) => `${c.hero}兜里揣着${c.gold}金币，还不回家呢。`,
    (c) => `${c.gold}金币没花，${c.hero}这是要存利息吗？`,
    (c) => `商店老板等急了，${c.hero}身上有${c.gold}金币。`,
    (c) => `${c.hero}的钱包鼓起来了，${c.gold}金币。`,
  ),
  lens_gold_2: bank<'hero'>(
    (c) => `钱又不能拿来砸人，${c.hero}得把它变成装备。`,
    (c) => `找个兵线的空当，${c.hero}就该按回城了。`,
    (c) => `这要是倒一次，${c.hero}的心都在滴血。`,
    (c) => `战场上花不出去的钱，${c.hero}等于没有。`,
  ),
  lens_rally_1: bank<'span' | 'team' | 'gold'>(
    (c) => `这${c.span}，${c.team}追回了${c.gold}经济！`,
    (c) => `曲线掉头了，${c.team}${c.span}抢回${c.gold}！`,
  ),
  lens_rally_2: bank<'team'>(
    (c) => `这口气缓过来了，${c.team}还有得打！`,
    (c) => `谁说没悬念？${c.team}第一个不答应！`,
  ),
  lens_surge_1: bank<'span' | 'team' | 'gold'>(
    (c) => `最近${c.span}，${c.team}比对面多赚了${c.gold}。`,
    (c) => `看经济曲线，${c.span}里${c.team}净赚${c.gold}。`,
  ),
  lens_surge_2: bank<'enemyTeam' | 'tempo'>(
    (c) => `雪球就是这么滚的，${c.enemyTeam}得止血了！`,
    (c) => `再这么下去，${c.enemyTeam}的装备要跟不上了！`,
    (c) => `还是那句话：${c.tempo}！`,
  ),
  lens_split_1: bank<'team' | 'hero' | 'lane'>(
    (c) => `${c.team}主力留在中路，${c.hero}一个人在${c.lane}这一侧。`,
    (c) => `分推的架势，${c.team}中路牵制，${c.lane}交给${c.hero}。`,
  ),
  lens_split_2: bank<'enemyTeam'>(
    (c) => `抓边丢中，守中丢边，${c.enemyTeam}得选一个。`,
    (c) => `派一个怕打不过，派两个正面少人，${c.enemyTeam}好难。`,
  ),
  lens_grp_1: bank<'team' | 'count'>(
    (c) => `${c.team}${c.count}个人聚到中路，这是想找架打！`,
    (c) => `中路集合了，${c.team}来了${c.count}个！`,
  ),
  lens_grp_2: bank<'enemyTeam'>(
    (c) => `人不齐就别接，${c.enemyTeam}可以去边路找补。`,
    (c) => `抱团是要付兵线的，${c.enemyTeam}拖住就不亏。`,
  ),
  lens_jgi_1: bank<'hero' | 'zone' | 'aim' | 'other' | 'otherZone'>(
    (c) => `${c.hero}进了${c.zone}，${c.aim}，${c.other}在${c.otherZone}。`,
    (c) => `${c.other}人在${c.otherZone}，${c.hero}已经摸到${c.zone}，${c.aim}。`,
  ),
  lens_jgi_2: bank<'hero' | 'quarter'>(
    (c) => `就算空手而归，${c.hero}也看清了${c.quarter}的底细。`,
    (c) => `进${c.quarter}容易出来难，${c.hero}得看线上跟不跟。`,
  ),
  lens_jgc_1: bank<'zone' | 'blue' | 'red'>(
    (c) => `两个打野都在${c.zone}一带，${c.blue}对${c.red}。`,
    (c) => `${c.blue}和${c.red}，在${c.zone}离得很近了。`,
  ),
  lens_jgc_2: bank<'zone'>(
    () => '冤家路窄！就看谁的队友先到！',
    (c) => `${c.zone}就这么大，可容不下两个打野！`,
  ),
  lens_jgm_1: bank<'blue' | 'blueZone' | 'red' | 'redZone'>(
    (c) => `${c.blue}在${c.blueZone}，${c.red}在${c.redZone}，一人一个半区。`,
    (c) => `打野错开了，${c.blueZone}是${c.blue}，${c.redZone}是${c.red}。`,
    (c) => `两个打野隔得老远，${c.blue}在${c.blueZone}，${c.red}在${c.redZone}。`,
  ),
  lens_jgm_2: bank<never>(
    () => '那两条边路都得当心，自家打野不在的那边要收着打。',
    () => '这就是换半区，谁先动手都不怕反蹲。',
    () => '线上的人心里要有数，哪一侧有帮手，哪一侧没有。',
  ),
  lens_dmg_1: bank<'hero' | 'damage' | 'share', 'cue'>(
    (c) => `${c.hero}已经打了${c.damage}伤害，占全队${c.share}%！`,
    (c) => `全队${c.share}%的输出是${c.hero}的，足足${c.damage}！${c.cue ?? ''}`,
  ),
  lens_dmg_2: bank<'hero'>(
    (c) => `人头会骗人，伤害不会，${c.hero}得保好。`,
    (c) => `反过来说，${c.hero}一倒，火力就缺一大块。`,
  ),
  lens_tank_1: bank<'hero' | 'taken', 'share'>(
    (c) => `说个容易漏掉的数，${c.hero}已经吃了${c.taken}伤害。`,
    (c) => `${c.hero}承伤${c.taken}，全场最高${and(c.share && `参团率${c.share}%`)}。`,
  ),
  lens_taken_fact: bank<'hero' | 'taken'>(
    (c) => `${c.hero}已经承受了${c.taken}点伤害。`,
    (c) => `翻一下数据，${c.hero}扛了${c.taken}点伤害。`,
    (c) => `${c.taken}点伤害，${c.hero}一个人吃下来的。`,
    (c) => `${c.hero}这局没少挨打，${c.taken}点伤害了。`,
  ),
  lens_tank_2: bank<'hero'>(
    (c) => `挨打也是功劳，得给${c.hero}记一笔！`,
    (c) => `这些伤害总得有人吃，${c.hero}辛苦了！`,
  ),
  lens_sup_1: bank<'hero' | 'detail' | 'share'>(
    (c) => `夸一下${c.hero}，${c.detail}，参团率${c.share}%。`,
    (c) => `别忘了${c.hero}，参团率${c.share}%，${c.detail}。`,
  ),
  lens_sup_2: bank<'hero'>(
    (c) => `${c.hero}做的事上不了集锦，队友心里有数。`,
    (c) => `一支队伍顺不顺，就看有没有${c.hero}这样的人。`,
  ),
  lens_build_1: bank<'blue' | 'red'>(
    (c) => `看看装备，${c.blue}；${c.red}。`,
    (c) => `比一下家底：${c.blue}，而${c.red}。`,
    (c) => `核心对核心，${c.blue}，${c.red}。`,
  ),
  lens_plate_1: bank<'zone' | 'plates' | 'team' | 'count' | 'defence'>(
    (c) => `${c.zone}外塔还有${c.plates}层镀层，${c.team}来了${c.count}个，${c.defence}！`,
    (c) => `${c.team}${c.count}人压到${c.zone}塔前，镀层剩${c.plates}层，${c.defence}！`,
    (c) => `${c.plates}层镀层就在眼前，${c.team}${c.count}人在${c.zone}，${c.defence}！`,
  ),
  lens_plate_2: bank<never>(
    () => '一层镀层一份钱，这可比补兵香。',
    () => `守的一方要是能${CASTER_LEXICON.waveControl[1]}，就没这么被动。`,
    () => '吃完就走，贪最后一层最容易出事。',
  ),
  lens_bty_1: bank<'hero' | 'kills' | 'deaths' | 'enemyTeam'>(
    (c) => `${c.hero}${c.kills}杀${c.deaths}死，${c.enemyTeam}做梦都想要这颗人头！`,
    (c) => `${c.kills}杀${c.deaths}死的${c.hero}，在${c.enemyTeam}眼里就是行走的赏金！`,
  ),
  lens_bty_2: bank<'hero'>(
    (c) => `越肥越要惜命，${c.hero}倒一次就是一大笔。`,
    (c) => `所以${c.hero}不能先手，得等控制交完再进场。`,
  ),
  lens_maggro_1: bank<'hero'>(
    (c) => `${c.hero}惹到兵线了，一群小兵追着打！`,
    (c) => `小兵的火力全到了${c.hero}身上！`,
  ),
};
