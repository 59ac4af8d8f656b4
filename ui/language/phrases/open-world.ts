import type { Phrases } from '#shared/text/phrase-book';

/** Texts that float over the ground while the player fights, gathers or finds something. */
const CALLOUTS: Phrases = {
  '+{stones} 灵石 · +{exp} 修为': '+{stones} stones · +{exp} XP',
  '+{count} {thing}': '+{count} {thing}',
  '+{stones} 灵石': '+{stones} stones',
  '+{points} 灵珠': '+{points} points',
  'Lv.{level} (+{points} 技能点)':
    'Level {level}! {points, plural, one {# skill point} other {# skill points}}',
  闪避: 'Dodged',
  金身免疫: 'Immune',
  阵亡: 'You fell',
  缩地闪现: 'Flash',
  '盗宝妖闪现!': 'It blinked!',

  '✨ 极限闪避! CD-2.5s': '✨ Perfect dodge! Cooldowns -2.5s',
  '🏆 招牌连招 · {combo}!': '🏆 {combo}!',
  光速QA: 'Fast weave',
  技能闪现: 'Skill Flash',
  打断施法: 'Interrupted!',
  '⚔ 击杀赏金 +{gold}G（{streak}连杀！）': '⚔ Bounty +{gold}g · streak {streak}',
  '战斗中不可御剑，脱战 3 秒后可起飞': 'You can fly 3s after the fight',
  '🔥 毒圈灼烧！快进安全圈！': "🔥 You're burning! Get into the ring!",
  '🔥 熔岩灼烧！快离开！': '🔥 The lava burns you! Get out!',

  '🎯 活动开启：{activity}': '🎯 {activity}',
  '🏆 {activity} [{rank}] +{stones}灵石': '🏆 {activity} [{rank}] +{stones} stones',
  '🔥 裂隙妖潮 · 第 {wave}/{all} 波来袭!': '🔥 Wave {wave} of {all}!',
  '🎁 开启天降宝箱! +{stones} 灵石': '🎁 The chest is yours! +{stones} stones',
  '🎯 无奖励复练：{quest}': '🎯 Practice: {quest}',
  '复练完成 · 不计收益': 'Practice done',
  '复练进度 {kills}/{all}': 'Practice {kills}/{all}',
};

/** Characters that speak in the chats, and their lines. */
const VOICES: Phrases = {
  天道传音: 'The Heavens',
  '九州灵气潮汐已启，击杀野外妖兽与世界首领可掉落灵草、妖丹与星陨玄铁！':
    'The spirit tide is in! Beasts and world bosses now drop herbs, cores and star iron.',
  云溪剑修: 'Yunxi, sword adept',
  '桃源北境玄狐王即将复苏，诸位道友可御剑前往合击！':
    'Something old is stirring north of the Vale. Who flies up there with me?',
  白芷丹师: 'Baizhi the Alchemist',
  '宗门驻地灵脉已开，捐献灵石升级宗门可享全员修为与攻击加成。':
    "The sect's spring flows again. Bring spirit stones, and all of us grow stronger.",
  曜岚演武台: 'The Arena',
  '【赛事传音】穹沙冲突巅峰观战与三人解说席已全线开启，直播间弹幕支持实时向玄霄·灵汐·墨渊提问！':
    'Championship matches are live, with three casters who answer your questions. Find them under Watch.',
  九霄仙使: 'Sky Herald',
  '【奇遇轮换】{activity} 已就绪，点击右上「🎯 奇遇演武」立即参与！':
    '{activity} is on now! Find it under Activities, top right.',

  云溪长老: 'Elder Yunxi',
  青玄剑修: 'Swordsman Qingxuan',
  昆仑散仙: 'Kunlun Wanderer',
  蜀山百宝阁: 'Shushan Treasure House',
};

/** The lesson of a quest, shown when the quest is replayed for practice. */
const PRACTICE: Phrases = {
  走砍拉扯与脱离边界: 'Kite, and know when to leave',
  '边走边打击败三只妖狼，并在残血时退出追击范围':
    'Beat three wolves on the move, and get out of their reach when you run low.',
  安全采集与受击避险: 'Gather in peace',
  '先清理周边妖兽，两次采集均未被打断': 'Clear the beasts first, so that nothing interrupts you.',
  首领缠绕预警与换向走位: 'Read the roots',
  '红圈出现后换向侧移，全程未被裂空重击命中':
    'Turn aside when the red circle shows. Never take the heavy blow.',
  城建拐角卡视野与防遮挡走位: 'Fight around corners',
  '借演武场石柱分割敌人，每次只与一名机关卫交手':
    'Split them with the pillars, and face one automaton at a time.',
  安全补给区小件扣减合成: 'Build up an item',
  '采得两块玄铁，并在补给区用小件合成一件装备':
    'Mine two pieces of iron, then turn small items into a better one at the shop.',
  护甲穿透与针对性防御出装: 'Buy for the fight ahead',
  换上穿甲或护甲装备后击败魔像: 'Bring armor, or something that pierces it, and beat the golem.',
  御剑落地切战与侧风预判: 'Land, fight, fly on',
  '落地后立即接战，脱战三秒后再度御剑转场':
    'Strike as soon as you land. Three seconds after the fight you can fly again.',
  高机动首领打断与协作救援: 'Ground the roc',
  '至少打断一次雷鹏蓄力，并在同伴遇险时施以援手':
    'Interrupt it at least once, and help whoever is in trouble.',
  高危区独立分线标准练兵: 'Survive the Wastes',
  在独立分线中不阵亡地击败三名妖将: 'Beat three warlords without falling, on a quiet channel.',
  高危资源点观察与安全撤离: 'In and out',
  '观察魔弓站位后采得两枚玉髓，并安全撤回营地':
    'Watch the archers, take two pieces of jade, and get back to camp.',
  全职责终章首领综合协作: 'Everybody counts',
  '以输出、护盾、治疗或打断持续作出贡献直至魔尊倒下':
    'Damage, shield, heal or interrupt until the Sovereign falls.',
};

/** Co-op realms. Their panel has narrow cells, so these are short. */
const REALMS: Phrases = {
  组队秘境: 'Co-op realms',
  '组队秘境 · 2 至 4 人': 'Co-op realms · 2 to 4 players',
  双门守炉: 'Two Gates',
  '分守南北门，保住丹炉': 'Hold both gates. Save the furnace.',
  接力破阵: 'Seal Relay',
  '取阵眼，接力击破封印': 'Pass the core on. Break the seal.',
  斩锁救援: 'Broken Chains',
  '破锁救人，打断首领读条': 'Free your friends. Stop its casts.',

  '正在连接秘境…': 'Connecting…',
  '正在确认…': 'One moment…',
  '创建 · {realm}': 'Create · {realm}',
  '加入 · {realm}': 'Join · {realm}',
  '招募中 · {parties} 队': '{parties, plural, one {# party} other {# parties}} looking for players',
  '暂无队伍，可创建秘境等待队友加入': 'No parties yet. Create one, and others can join.',
  '换一页 {page}/{pages}': 'Page {page}/{pages}',
  '{player} · {count}/4': '{player} · {count}/4',
  '使用当前英雄的装备与仙术技能 · 进入战斗后关闭面板不会暂停':
    'You fight with your current items and spells. Closing this panel pauses nothing.',

  '{realm} · 等待队友 · {count}/4': '{realm} · {count}/4 players',
  '{realm} · 通关 · {stars} 星': '{realm} · Won · {stars, plural, one {# star} other {# stars}}',
  等待队友: 'Waiting',
  '{realm} · 有托管': '{realm} · Autopilot',
  // Not with {realm}: that would take the name of a bound player for one, too.
  '双门守炉 · {seconds} 秒': 'Two Gates · {seconds}s',
  '接力破阵 · {seconds} 秒': 'Seal Relay · {seconds}s',
  '斩锁救援 · {seconds} 秒': 'Broken Chains · {seconds}s',
  'Q {skill}': 'Q {skill}',
  'W {skill}': 'W {skill}',
  'E {skill}': 'E {skill}',
  'R {skill}': 'R {skill}',
  'D {spell}': 'D {spell}',
  'F {spell}': 'F {spell}',
  离开队伍: 'Leave party',
  确认离队: 'Really leave?',
  '未领奖，离队将放弃本局奖励': 'Your reward is still here. Leaving gives it up.',
  离队将退出本局挑战: 'Leaving ends this run for you.',
  '托管 {player}（我）': 'AI {player} (you)',
  '离线 {player}（我）': 'Offline {player} (you)',
  '队长 {player}（我）': 'Leader {player} (you)',
  '{player}（我）': '{player} (you)',
  '托管 {player}': 'AI {player}',
  '离线 {player}': 'Offline {player}',
  '队长 {player}': 'Leader {player}',
  '贡献 {score} · 灵石 {stones}': 'Score {score} · {stones} stones',
  '{level} 级 · 装备 {items}': 'Level {level} · Items {items}',
  '还有 {points} 个技能点未分配，离队加点后可重新加入':
    '{points, plural, one {# skill point} other {# skill points}} to spend: leave, learn, and join again.',
  '使用入队时的等级、加点、装备、仙术和符文': 'You fight with what you had when you joined.',
  开启秘境: 'Start',
  等待队长开启: 'Waiting for the leader',
  让队友在组队列表中选择你的名字加入: 'Friends find you by your name in the list of parties.',

  '普攻 · 北门': 'Attack north',
  '普攻 · 南门': 'Attack south',
  '威胁 {threat}': 'Threat {threat}',
  移至北门: 'Go north',
  移至南门: 'Go south',
  左侧防线: 'Left side',
  右侧防线: 'Right side',
  '丹炉 {hp} · 分守两路，普攻自动追击': 'Furnace {hp} · Split up. Attacks follow their target.',
  接应队友: 'Go to the carrier',
  靠近阵眼: 'Go to the core',
  自动寻路: 'Finds the way',
  已持有: 'You have it',
  接过阵眼: 'Take over',
  '受击后 4 米内接力': 'Within 4m, once hit',
  拾取阵眼: 'Pick up the core',
  靠近后拾取: 'When close',
  '普攻 · 破阵': 'Strike the seal',
  '封印 {hp}': 'Seal {hp}',
  靠近封印: 'Go to the seal',
  拦截北卫: 'Stop north guard',
  拦截南卫: 'Stop south guard',
  '气血 {hp}': 'Health {hp}',
  '携带阵眼攻击封印 · 其余队友拦截守卫，靠近接应':
    'The carrier strikes the seal. The others hold the guards off, close by.',
  '普攻 · 首领': 'Attack boss',
  破锁救人: 'Break the chain',
  无人被困: 'Nobody is bound',
  '{player} · {seconds} 秒': '{player} · {seconds}s',
  '打断 · R': 'Interrupt · R',
  尚未学习: 'Not learned',
  正在读条: 'Now!',
  等待时机: 'Not yet',
  冷却中: 'On cooldown',
  靠近首领: 'Go to the boss',
  '已被束缚，等待队友破锁': "You're bound. A friend must break the chain.",
  '优先解救被束缚的队友，保留控制技能打断': 'Free whoever is bound first, and keep a stun for its casts.',
  '点击队友可选中支援目标 · 点击普攻锁定敌人': 'Tap a friend to help them, an attack to pick an enemy',
  '{hint} · 法力 {mana}': '{hint} · Mana {mana}',
  '{hint} · 能量 {energy}': '{hint} · Energy {energy}',
  '已倒下，等待本局结束': "You're down until this run ends",
  '装备 {slot}': 'Item {slot}',

  '托管参与 · 不计标准成绩': 'Played with autopilot: no record',
  '本局用时 {seconds} 秒': 'Time: {seconds}s',
  '按有效输出、治疗、护盾、破锁与救援计算贡献': 'Damage, healing, shields and rescues all count.',
  领取通关奖励: 'Collect reward',
  本局无可领取奖励: 'No reward this time',
  确认到账后再离队: 'Leave once you have it',
  请切回本局出战英雄领奖: 'Switch back to the hero who won it',

  '连接中断，正在重试': 'Connection lost. Trying again…',
  '未能完成操作，正在更新队伍状态': "That didn't work. Checking on your party…",
  奖励已到账: 'Rewards received',
  '未确认到账，请重试': 'Not confirmed yet. Try again.',
  请确认当前角色进度已保存: 'Your hero must be saved first',
  '操作未生效，请检查距离与技能冷却': 'Too far away, or on cooldown',
  '当前出装不符合对战规则，请检查装备和仙术': "These items and spells don't go together",
  该英雄暂不可出战: "This hero can't join",
  '距离过远，请先靠近': 'Too far away. Move closer.',
  当前目标不可选: "You can't target that",
  操作过快: 'Too fast. Slow down.',
  有队友离线: 'Somebody is offline',
  至少需要两人: 'It takes two at least',
  该队已满: 'That party is full.',
  已有队友携带阵眼: 'Somebody has the core already',
  首领未读条: "The boss isn't casting",
  队伍已解散: 'That party is gone',
  队伍已开战: 'They have started already',
  由队长开启: 'The leader starts it',
  未携带该法术: "You don't carry that spell",
};

/** The open world: floating texts, chat lines, lessons and co-op realms. */
export const OPEN_WORLD_PHRASES: Phrases = {
  九州舆图: 'World map',
  任务悬赏: 'Quests & bounties',
  '已接取：{quest}': 'Accepted: {quest}',
  移动: 'Move',
  '技能 Q / W / E / R': 'Skills Q / W / E / R',
  '仙术 D / F': 'Spells D / F',
  '法宝主动 (1-6)': 'Items 1-6',
  身法闪避: 'Dodge',
  鼠标右键: 'Right click',

  ...CALLOUTS,
  ...VOICES,
  ...PRACTICE,
  ...REALMS,

  '存档未确认，请稍后重试': 'Not saved yet. Try again soon.',
  背包已满: 'Your bag is full',

  推荐法爆神装: 'Mage · Burst',
  极速金身秒杀: 'Mage · Stasis',
  法坦持久拉扯: 'Mage · Tanky',
  推荐重装开团: 'Tank · Engage',
  反甲日炎肉搏: 'Tank · Thorns',
  黑煞半肉战神: 'Tank · Bruiser',
  推荐核心神装: 'Core items',
  暴击吸血极致: 'Crit and life steal',
  穿甲半肉单挑: 'Duelist',
  自定义方案: 'Your build',
  '方案 {number}': 'Build {number}',
};
