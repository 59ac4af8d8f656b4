/*
 * Describes what is on screen, from single facts about two heroes up to whole sentences about a
 * duel or one hero. The short comparisons `cmp_hp`, `cmp_lvl`, `cmp_cs`, `cmp_wave` and
 * `cmp_footsie` end without punctuation, while the lane banks put their own full stop after
 * `gist`, so a clause of that shape can be set inside them. Roles matter in comparisons: `hero` is
 * the one ahead, and in `cmp_hp` the percentage belongs to `other`, whereas in `solo_low` and
 * `duelHurtBrief` it belongs to `hero`. An optional `item` or `kit` is tested before its clause is
 * built, and a missing `cue` becomes empty text.
 */
import { bank } from '#app/caster/script/bank';
import { and } from '#app/caster/script/zh/and';

/**
 * Keys shared by the three lane banks. `gist` must be a clause without a final mark. With 甲 at 80
 * last hits and 12 ahead, the first wording of `cmp_cs` gives 甲80刀，多出12刀, and the first wording of
 * `cmp_lane_tc` turns that into 中路对位，甲对乙：甲80刀，多出12刀。 A full stop inside `gist` would be doubled.
 * `cmp_lane_st` also asks for `epithet`, which only its first wording prints, directly before the
 * name of the hero. `duelBrief` and `duelHurtBrief` list their keys themselves because they have
 * no `gist`.
 */
type Duel = 'zone' | 'hero' | 'other' | 'gist';

/** Lines about what the camera shows: comparisons of two heroes, and what a single hero is doing. */
export const SCENE_LINES = {
  cmp_hp: bank<'hero' | 'other' | 'hpPct'>(
    (c) => `${c.hero}血量占优，${c.other}剩${c.hpPct}%`,
    (c) => `${c.other}只有${c.hpPct}%的血，不如${c.hero}健康`,
    (c) => `状态是${c.hero}好，${c.other}掉到了${c.hpPct}%`,
    (c) => `${c.other}${c.hpPct}%的血，得让${c.hero}三分`,
  ),
  cmp_lvl: bank<'hero' | 'level'>(
    (c) => `${c.hero}先到了${c.level}级`,
    (c) => `${c.level}级的${c.hero}有等级优势`,
    (c) => `等级是${c.hero}高，已经${c.level}级`,
  ),
  cmp_cs: bank<'hero' | 'lead' | 'cs'>(
    (c) => `${c.hero}${c.cs}刀，多出${c.lead}刀`,
    (c) => `补刀${c.hero}${c.cs}个，领先${c.lead}个`,
    (c) => `${c.cs}刀的${c.hero}压了${c.lead}刀`,
  ),
  cmp_wave: bank<'team' | 'count'>(
    (c) => `${c.team}${c.count}个小兵在往塔下推`,
    (c) => `线权在${c.team}，${c.count}个兵压了过去`,
    (c) => `${c.team}带着${c.count}个兵往前顶`,
  ),
  cmp_footsie: bank<'level'>(
    (c) => `都是${c.level}级，卡着距离试探`,
    (c) => `${c.level}级对${c.level}级，谁也不多走一步`,
    (c) => `同为${c.level}级，比的是走位`,
  ),
  cmp_lane_st: bank<Duel | 'epithet'>(
    (c) => `话说${c.zone}，${c.epithet}${c.hero}会上${c.other}，${c.gist}。`,
    (c) => `花开两朵，单表${c.zone}：${c.hero}对${c.other}，${c.gist}。`,
    (c) => `${c.hero}与${c.other}狭路相逢于${c.zone}，只见${c.gist}。`,
  ),
  cmp_lane_tc: bank<Duel>(
    (c) => `${c.zone}对位，${c.hero}对${c.other}：${c.gist}。`,
    (c) => `算算${c.zone}${c.hero}和${c.other}的账，${c.gist}。`,
    (c) => `${c.hero}打${c.other}，${c.zone}的细节是${c.gist}。`,
  ),
  cmp_lane_tr: bank<Duel>(
    (c) => `${c.zone}是${c.hero}和${c.other}，${c.gist}。`,
    (c) => `来看${c.zone}，${c.hero}碰上${c.other}，${c.gist}。`,
    (c) => `${c.hero}跟${c.other}在${c.zone}较着劲，${c.gist}。`,
    (c) => `镜头里是${c.zone}的${c.hero}与${c.other}，${c.gist}。`,
    (c) => `${c.other}在${c.zone}面对${c.hero}，${c.gist}。`,
  ),
  cmp_f_jg: bank<'hero' | 'zone'>(
    (c) => `${c.hero}离${c.zone}不远，对面可别压太深。`,
    (c) => `留神，打野${c.hero}就在${c.zone}附近，别压太深。`,
  ),
  cmp_f_mac: bank<'score' | 'goldPhrase' | 'zone'>(
    (c) => `人头${c.score}，${c.goldPhrase}，${c.zone}谁占上风谁先动。`,
    (c) => `眼下${c.score}，${c.goldPhrase}，赢下${c.zone}才能先去支援。`,
  ),
  duelBrief: bank<'zone' | 'hero' | 'other'>(
    (c) => `${c.hero}在${c.zone}对上了${c.other}。`,
    (c) => `${c.hero}和${c.other}都在${c.zone}，看谁先动手。`,
    (c) => `镜头停在${c.zone}，${c.hero}对${c.other}。`,
    (c) => `${c.other}想过${c.zone}，得先问问${c.hero}。`,
    (c) => `${c.hero}跟${c.other}在${c.zone}隔着几步，都在等机会。`,
    (c) => `这一对有意思，${c.zone}的${c.hero}和${c.other}。`,
    (c) => `${c.zone}离得最近的，是${c.hero}和${c.other}。`,
    (c) => `${c.zone}，${c.hero}看着${c.other}，${c.other}也看着${c.hero}。`,
    (c) => `先来${c.zone}，${c.hero}面前是${c.other}。`,
  ),
  duelHurtBrief: bank<'zone' | 'hero' | 'other' | 'hpPct'>(
    (c) => `${c.zone}碰上${c.other}，${c.hero}还有${c.hpPct}%的血。`,
    (c) => `${c.hero}在${c.zone}带着${c.hpPct}%的血，对面就是${c.other}。`,
    (c) => `状态先看一眼，${c.zone}的${c.hero}${c.hpPct}%，旁边是${c.other}。`,
  ),
  soloLevelBrief: bank<'zone' | 'hero' | 'level'>(
    (c) => `${c.hero}在${c.zone}，目前${c.level}级。`,
    (c) => `看看${c.hero}，${c.level}级，人在${c.zone}。`,
    (c) => `${c.level}级的${c.hero}，这会儿在${c.zone}。`,
  ),
  soloFarmBrief: bank<'zone' | 'hero' | 'cs'>(
    (c) => `${c.hero}来到${c.zone}，补了${c.cs}刀。`,
    (c) => `${c.zone}的${c.hero}有${c.cs}刀了。`,
    (c) => `补刀数报一下，${c.zone}的${c.hero}，${c.cs}。`,
  ),
  soloHurtBrief: bank<'zone' | 'hero' | 'hpPct'>(
    (c) => `看一下${c.zone}的${c.hero}，血量${c.hpPct}%。`,
    (c) => `${c.hero}在${c.zone}状态一般，${c.hpPct}%的血。`,
  ),
  soloHeadingBrief: bank<'zone' | 'hero' | 'heading'>(
    (c) => `${c.hero}从${c.zone}动身，往${c.heading}去了。`,
    (c) => `${c.hero}离开${c.zone}，方向是${c.heading}。`,
    (c) => `下一站${c.heading}，${c.hero}从${c.zone}上路了。`,
  ),
  soloBushBrief: bank<'zone' | 'hero'>(
    (c) => `${c.hero}进了${c.zone}的草丛，留意视野。`,
    (c) => `草丛里多了个${c.hero}，就在${c.zone}。`,
  ),
  solo_low: bank<'hero' | 'hpPct'>(
    (c) => `${c.hero}只有${c.hpPct}%的血，该往回收一收了。`,
    (c) => `${c.hpPct}%的血量，${c.hero}每一步都得小心。`,
    (c) => `状态不太好，${c.hero}剩${c.hpPct}%，别再逞强。`,
  ),
  solo_hot: bank<'team' | 'hero' | 'kills' | 'deaths', 'item' | 'cue'>(
    (c) => `${c.team}的${c.hero}${c.kills}杀${c.deaths}死${and(c.item && `${c.item}在手`)}！${c.cue ?? ''}`,
    (c) =>
      `${c.kills}杀${c.deaths}死${and(c.item && `带着${c.item}`)}，${c.hero}是${c.team}的王牌！${c.cue ?? ''}`,
  ),
  solo_clr: bank<'hero' | 'zone' | 'count' | 'cs' | 'level', 'kit'>(
    (c) =>
      `${c.hero}在${c.zone}处理${c.count}个小兵，${c.level}级${c.cs}刀${and(c.kit && `靠的是${c.kit}`)}。`,
    (c) => `${c.zone}有${c.count}个兵等着${c.hero}，${c.level}级，${c.cs}刀${and(c.kit && `还有${c.kit}`)}。`,
    (c) =>
      `${c.level}级的${c.hero}在${c.zone}收${c.count}个兵，${c.cs}刀${and(c.kit && `看家本事是${c.kit}`)}。`,
    (c) =>
      `没人打扰，${c.level}级的${c.hero}在${c.zone}安心吃${c.count}个兵，${c.cs}刀了${and(c.kit && `本事是${c.kit}`)}。`,
  ),
  solo_psh: bank<'hero' | 'zone' | 'count' | 'cs' | 'level'>(
    (c) => `${c.hero}在${c.zone}跟着${c.count}个小兵，${c.level}级${c.cs}刀。`,
    (c) => `${c.count}个小兵开路，${c.level}级${c.cs}刀的${c.hero}在${c.zone}压阵。`,
    (c) => `${c.zone}的兵线归${c.hero}带，${c.level}级${c.cs}刀，身边${c.count}个兵。`,
  ),
  solo_jg_inv: bank<'hero' | 'cs' | 'level'>(
    (c) => `${c.level}级的${c.hero}逛进了对面野区，${c.cs}刀还嫌不够。`,
    (c) => `${c.hero}到对面野区串门了，${c.level}级${c.cs}刀，胆子不小。`,
  ),
  solo_jg: bank<'hero' | 'route' | 'cs' | 'level'>(
    (c) => `${c.hero}${c.route}，${c.level}级${c.cs}刀。`,
    (c) => `看路线，${c.level}级的${c.hero}${c.route}，${c.cs}刀。`,
    (c) => `${c.cs}刀的${c.hero}${c.route}，现在${c.level}级。`,
  ),
  solo_riv: bank<'hero' | 'kit'>(
    (c) => `${c.hero}走在河道里，靠的是${c.kit}。`,
    (c) => `河道里的${c.hero}在找机会，要防着${c.kit}。`,
    (c) => `${c.hero}游到了河道，${c.kit}随时用得上。`,
  ),
};
