import { and, bank } from '#app/caster/lines/bank';

/** Fights, casts and the fortunes of single heroes. */
export const HERO_LINES = {
  fightLead: bank<'zone' | 'hero' | 'matchUp' | 'fightWord' | 'count', 'skill'>(
    (c) => `${c.zone}打起来了！`,
    (c) => `${c.hero}在${c.zone}迎上去了，${c.matchUp}！`,
    (c) => `${c.zone}${c.fightWord}，${c.hero}动手了！`,
    (c) => `${c.count === 2 ? '两' : c.count}个人在${c.zone}撞上了，${c.matchUp}！`,
    (c) => (c.skill ? `${c.hero}甩出${c.skill}，${c.zone}开打！` : `${c.zone}，${c.fightWord}爆发！`),
  ),
  fightGoesOn: bank<'zone' | 'matchUp' | 'hero' | 'victim' | 'hpState'>(
    (c) => `${c.zone}一片混战，${c.matchUp}！`,
    (c) => `火力给到${c.victim}，现在是${c.hpState}！`,
    (c) => `${c.hero}在输出，${c.victim}顶得住吗！`,
    (c) => `${c.zone}${c.matchUp}，${c.victim}掉血最快！`,
    (c) => `看${c.hero}！这几秒伤害打得最足！`,
    (c) => `技能满天飞，${c.victim}${c.hpState}还在里面！`,
    (c) => `谁都不肯退！${c.zone}还在打！`,
  ),
  fightRecap: bank<'trade' | 'hero' | 'damage' | 'count' | 'seconds'>(
    (c) => `这一轮交锋，${c.trade}。`,
    (c) => `尘埃落定，结果是${c.trade}。`,
    (c) => `${c.trade}，伤害最高的是${c.hero}。`,
    (c) => `前后${c.count}个人交过手，${c.trade}。`,
    (c) => `${c.trade}，接下来看两边怎么转线。`,
    (c) => `算下来${c.trade}，${c.hero}贡献了${c.damage}伤害。`,
    (c) => `回看这${c.seconds}秒，${c.trade}。`,
  ),
  narrowEscapeLead: bank<'hero' | 'zone' | 'hpPct' | 'victim'>(
    (c) => `跑掉了！${c.hero}在${c.zone}只剩${c.hpPct}%的血，${c.victim}愣是没留住！`,
    (c) => `${c.hpPct}%的血！${c.hero}在${c.zone}从${c.victim}眼皮底下活了下来！`,
    (c) => `${c.zone}这一下太险了，${c.hero}掉到${c.hpPct}%，${c.victim}就差一口气！`,
  ),
  narrowEscapeFemale: bank<'hero' | 'victim'>(
    (c) => `${c.victim}今晚怕是要梦见${c.hero}的血条了。`,
    (c) => `我手心都出汗了，${c.hero}这是从${c.victim}手里捡回一条命。`,
    (c) => `${c.hero}命是真硬，${c.victim}白忙一场。`,
    (c) => `煮熟的鸭子飞了，${c.victim}只能目送${c.hero}。`,
    (c) => `阎王都点到${c.hero}的名了，${c.victim}没接住。`,
  ),
  teleportRescue: bank<'hero' | 'zone'>(
    (c) => `${c.hero}亮传送了，回防${c.zone}！`,
    (c) => `家里要人！${c.hero}传送赶回${c.zone}！`,
  ),
  teleportFlank: bank<'hero' | 'zone'>(
    (c) => `传送亮了！${c.hero}要落到${c.zone}，那边有对手！`,
    (c) => `小心身后！${c.hero}正传送包向${c.zone}！`,
  ),
  skillTpLead: bank<'hero' | 'zone'>(
    (c) => `${c.hero}交出传送，赶往${c.zone}。`,
    (c) => `${c.zone}亮起传送，是${c.hero}。`,
    (c) => `不想走路了，${c.hero}直接传送去${c.zone}。`,
  ),
  smite: bank<'hero' | 'zone' | 'epicName'>(
    (c) => `惩戒！${c.hero}在${c.zone}对残血的${c.epicName}出手了！`,
    (c) => `${c.hero}交惩戒了！${c.zone}就看这一瞬间！`,
  ),
  ultimate: bank<'hero' | 'zone' | 'skill'>(
    (c) => `${c.zone}，${c.hero}开大，${c.skill}！`,
    (c) => `${c.skill}！${c.hero}在${c.zone}交出大招！`,
    (c) => `${c.hero}的${c.skill}在${c.zone}出手了！`,
  ),
  skillFlashFemale: bank<'zone' | 'hero' | 'detail'>(
    (c) => `${c.zone}，${c.hero}${c.detail}！`,
    (c) => `${c.hero}在${c.zone}${c.detail}，这笔账得记下。`,
    (c) => `哎，${c.hero}${c.detail}了，${c.zone}这一下代价不小。`,
  ),
  skillIgniteLead: bank<'zone' | 'hero' | 'victim'>(
    (c) => `点燃交了！${c.hero}在${c.zone}动了杀心，${c.victim}小心！`,
    (c) => `${c.zone}，${c.hero}当着${c.victim}的面掏出点燃！`,
    (c) => `${c.hero}连点燃都给了，${c.victim}在${c.zone}有危险！`,
  ),
  basicSkill: bank<'hero' | 'zone' | 'skill' | 'victim'>(
    (c) => `${c.hero}在${c.zone}用出${c.skill}。`,
    (c) => `${c.zone}这边，${c.hero}一手${c.skill}。`,
    (c) => `${c.hero}的${c.skill}出手，看${c.victim}怎么应对。`,
    (c) => `${c.skill}，${c.hero}先把这个技能交了。`,
  ),
  gankLead: bank<'zone' | 'matchUp' | 'hero' | 'victim' | 'escape'>(
    (c) => `${c.zone}${c.matchUp}！${c.hero}就在旁边，${c.victim}${c.escape}！`,
    (c) => `${c.hero}盯上了${c.victim}，${c.matchUp}，${c.victim}${c.escape}！`,
    (c) => `危险！${c.zone}人数不对，${c.victim}${c.escape}！`,
    (c) => `${c.victim}在${c.zone}要面对${c.hero}他们，${c.matchUp}，${c.escape}！`,
  ),
  trade: bank<'zone' | 'hero' | 'victim' | 'hpPct'>(
    (c) => `${c.zone}换血，${c.victim}还剩${c.hpPct}%！`,
    (c) => `${c.victim}的血量掉到${c.hpPct}%！`,
    (c) => `${c.hero}和${c.victim}在${c.zone}拼上了！`,
    (c) => `${c.hero}就在${c.victim}身边，这下很疼！`,
    (c) => `看${c.victim}的血！只有${c.hpPct}%了！`,
    (c) => `好高的伤害，${c.victim}的血线直往下沉！`,
  ),
  burstTradeLead: bank<'zone' | 'hero' | 'victim' | 'hpPct', 'skill'>(
    (c) => `${c.zone}，${c.hero}${c.skill ? `${c.skill}出手` : '压了上来'}，${c.victim}只剩${c.hpPct}%！`,
    (c) => `${c.victim}在${c.zone}被打到${c.hpPct}%，${c.hero}${c.skill ? `刚交了${c.skill}` : '步步紧逼'}！`,
    (c) =>
      `好疼！${c.hero}${c.skill ? `的${c.skill}` : '这一套'}过后，${c.zone}的${c.victim}还有${c.hpPct}%！`,
  ),
  burstTradeFemale: bank<'hero' | 'victim' | 'detail' | 'atkHpPct'>(
    (c) => `${c.victim}${c.detail}，${c.hero}刚才还有${c.atkHpPct}%的血。`,
    (c) => `${c.hero}换完剩${c.atkHpPct}%，${c.victim}${c.detail}。`,
    (c) => `替${c.victim}捏把汗，${c.detail}，对面${c.hero}是${c.atkHpPct}%的血。`,
  ),
  levelSpikeFemale: bank<'zone' | 'hero' | 'victim' | 'detail'>(
    (c) => `${c.zone}的${c.hero}等级领先${c.victim}，${c.detail}`,
    (c) => `${c.victim}在${c.zone}得退一步了，${c.hero}${c.detail}`,
  ),
  turret_dive_swap: bank<'hero', 'other' | 'seconds'>(
    (c) => `防御塔换了目标，${c.hero}接过了${c.other ?? '队友'}的塔伤！`,
    (c) => `轮流抗塔！现在顶在塔下的是${c.hero}！`,
  ),
  cc_chain: bank<'hero', 'other' | 'seconds'>(
    (c) => `${c.hero}被控得动弹不得${and(c.seconds && `足有${c.seconds}秒`)}！`,
    (c) => `控制太足了，${c.hero}只能站着看！`,
    (c) => `这么长的控制，${c.hero}太难受了！`,
  ),
  parry_block: bank<'hero', 'other' | 'seconds'>(
    (c) => `挡住了！${c.hero}这一下反应真快！`,
    (c) => `${c.hero}把${c.other ?? '对手'}这一击挡了下来！`,
  ),
};
