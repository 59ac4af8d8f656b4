/*
 * Turns a monster, camp or tower that is still standing into spoken sentences, with banks split by
 * situation and by length. Health comes in as a bare number and the templates add the sign, so 40
 * is read as 还剩40%, and a value that already carries a sign would show it twice. `countStr` is a
 * phrase here and not a plain number, since it must read well straight after a place or a team
 * name. Where `detail` or `extra` is optional it goes through `and`, while a required one is
 * placed directly beside fixed punctuation and should bring none of its own.
 */
import { bank } from '#app/caster/script/bank';
import { and } from '#app/caster/script/zh/and';

/**
 * Keys shared by `invadedBuff`, `ownBuff` and `monsterFightAnalyst`, where `hpPct` is the health
 * left on the camp. `monsterFightFemale` spells out its own keys because its `hpPct` is the health
 * of the hero instead. A single wording need not print the whole set: the first one of `ownBuff`
 * leaves out `epicName` and `hpPct`, and the second leaves out `zone`. The caller still has to
 * fill them all, as the context must suit whichever wording is used. In the two buff banks
 * `detail` names the prize, and in `ownBuff` `extra` names what the hero gains from it.
 */
type Camp = 'hero' | 'zone' | 'epicName' | 'hpPct';

/** Lines about epic monsters, camps and structures that are still alive. */
export const OBJECTIVE_LINES = {
  epicContestLead: bank<'zone' | 'epicName' | 'countStr' | 'hpPct', 'detail'>(
    (c) => `${c.zone}${c.countStr}！${c.epicName}还剩${c.hpPct}%${and(c.detail)}！`,
    (c) => `${c.epicName}${c.hpPct}%的血，两边都到了${c.zone}，${c.countStr}${and(c.detail)}！`,
    (c) => `要拼了！${c.zone}${c.countStr}，${c.epicName}还有${c.hpPct}%${and(c.detail)}！`,
  ),
  contestBrief: bank<'epicName' | 'hpPct'>(
    (c) => `双方争夺${c.epicName}，还剩${c.hpPct}%！`,
    (c) => `两边都不让！${c.epicName}还有${c.hpPct}%！`,
    (c) => `${c.epicName}${c.hpPct}%的血，就看谁更想要！`,
    (c) => `抢起来了！${c.epicName}，${c.hpPct}%！`,
  ),
  sneakBrief: bank<'team' | 'countStr' | 'epicName' | 'hpPct'>(
    (c) => `${c.team}${c.countStr}在打${c.epicName}，还剩${c.hpPct}%。`,
    (c) => `有人在动${c.epicName}，是${c.team}的${c.countStr}，还剩${c.hpPct}%。`,
    (c) => `没人来拦吗？${c.team}${c.countStr}把${c.epicName}打到${c.hpPct}%了。`,
    (c) => `${c.team}在赶时间，${c.epicName}还有${c.hpPct}%，出手的是${c.countStr}。`,
  ),
  epicSneakFemale: bank<'zone' | 'team' | 'countStr' | 'epicName' | 'hpPct'>(
    (c) => `${c.team}${c.countStr}在${c.zone}动${c.epicName}，还剩${c.hpPct}%。`,
    (c) => `${c.zone}有动静，${c.epicName}被${c.team}${c.countStr}打到${c.hpPct}%了。`,
    (c) => `${c.epicName}还剩${c.hpPct}%，${c.zone}只看到${c.team}的${c.countStr}。`,
  ),
  standoffBrief: bank<'zone' | 'epicName'>(
    (c) => `双方在${c.zone}对峙，都盯着${c.epicName}。`,
    (c) => `谁也不先动，${c.zone}的${c.epicName}就在那儿等着。`,
  ),
  epicStandoffLead: bank<'zone' | 'epicName' | 'countStr' | 'detail'>(
    (c) => `${c.zone}${c.countStr}，围着${c.epicName}对峙，${c.detail}！`,
    (c) => `山雨欲来！${c.epicName}跟前${c.countStr}，${c.zone}这边${c.detail}！`,
  ),
  epicStandoffAnalyst: bank<'epicName' | 'goldPhrase' | 'detail'>(
    (c) => `谁先动${c.epicName}，谁就把后背交给对面。${c.goldPhrase}，${c.detail}。`,
    (c) => `${c.goldPhrase}，${c.epicName}只是个由头，关键是${c.detail}。`,
    (c) => `${c.detail}，${c.goldPhrase}，争${c.epicName}比的是耐心。`,
  ),
  monsterBrief: bank<'hero' | 'zone' | 'epicName'>(
    (c) => `${c.hero}在${c.zone}忙着清理${c.epicName}。`,
    (c) => `镜头给到${c.zone}，${c.hero}在处理${c.epicName}。`,
    (c) => `${c.zone}的${c.epicName}，${c.hero}正在收。`,
    (c) => `${c.hero}没闲着，${c.zone}的${c.epicName}也是钱。`,
    (c) => `发育不能停，${c.hero}在${c.zone}打起了${c.epicName}。`,
  ),
  invasionBrief: bank<'hero' | 'zone' | 'epicName'>(
    (c) => `${c.hero}入侵${c.zone}，在抢${c.epicName}！`,
    (c) => `反野了！${c.hero}在${c.zone}打人家的${c.epicName}！`,
    (c) => `胆子不小，${c.hero}把手伸到了${c.zone}的${c.epicName}上！`,
  ),
  invadedBuff: bank<Camp | 'detail'>(
    (c) => `${c.hero}摸进${c.zone}偷${c.detail}，${c.epicName}只剩${c.hpPct}%，对面打野要饿肚子了！`,
    (c) => `反野！${c.zone}的${c.detail}被${c.hero}打到${c.hpPct}%，丢了它对面节奏就断了！`,
  ),
  ownBuff: bank<Camp | 'detail' | 'extra'>(
    (c) => `${c.hero}在${c.zone}收${c.detail}，图的是${c.extra}。`,
    (c) => `${c.epicName}还剩${c.hpPct}%，${c.hero}拿到${c.detail}就有${c.extra}。`,
  ),
  monsterFightAnalyst: bank<Camp>(
    (c) => `${c.hero}在${c.zone}刷${c.epicName}，还剩${c.hpPct}%，经济就是这样一点点攒的。`,
    (c) => `${c.zone}的${c.epicName}剩${c.hpPct}%，看${c.hero}打完往哪边靠。`,
    (c) => `${c.hero}把${c.zone}的${c.epicName}打到${c.hpPct}%，发育没有落下。`,
  ),
  monsterFightFemale: bank<'hero' | 'level' | 'detail' | 'hpPct', 'extra'>(
    (c) => `${c.hero}${c.level}级，${c.detail}，血量${c.hpPct}%${and(c.extra)}。`,
    (c) => `${c.detail}，${c.level}级的${c.hero}还有${c.hpPct}%的血${and(c.extra)}。`,
  ),
  siege: bank<'hero' | 'towerLabel' | 'hpPct' | 'count'>(
    (c) => `${c.hero}压上来了，${c.towerLabel}还剩${c.hpPct}%！`,
    (c) => `${c.towerLabel}告急，只有${c.hpPct}%了！`,
    (c) => `${c.count}个人在推，${c.towerLabel}守得住吗！`,
    (c) => `再不来人就晚了，${c.towerLabel}还有${c.hpPct}%！`,
    (c) => `${c.hero}打到跟前了，${c.towerLabel}剩${c.hpPct}%！`,
    (c) => `摇摇欲坠！${c.towerLabel}，${c.hpPct}%！`,
  ),
  turretSiegeFemale: bank<'towerLabel' | 'hpPct' | 'hero' | 'detail' | 'extra'>(
    (c) => `${c.towerLabel}只剩${c.hpPct}%！${c.hero}${c.detail}，${c.extra}！`,
    (c) => `${c.hero}${c.detail}，${c.towerLabel}掉到${c.hpPct}%，${c.extra}！`,
  ),
  pioneerSummonLead: bank<'team' | 'zone'>(
    (c) => `${c.team}在${c.zone}放出先锋，要撞塔了！`,
    (c) => `先锋出笼！${c.team}要从${c.zone}撞开一条路！`,
  ),
  buffInvadeAnalyst: bank<'hero' | 'zone' | 'detail' | 'level' | 'cs'>(
    (c) => `${c.hero}带着${c.detail}站在${c.zone}，那可是对面的野区！${c.level}级${c.cs}刀，底气很足。`,
    (c) => `${c.level}级${c.cs}刀的${c.hero}，挂着${c.detail}在${c.zone}如入无人之境！`,
  ),
};
