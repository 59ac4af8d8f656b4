/**
 * Holds the selectable commentary styles with their labels; the keys give both the style type and
 * the check that turns arbitrary text into a known style.
 */
export const CASTER_STYLE_PRESETS = {
  trio_finals: {
    labelZh: '总决赛铁三角',
    shortZh: '铁三角',
    labelEn: 'Finals Trio',
    shortEn: 'Finals',
    descZh: '2男1女巅峰赛事解说席：高燃接话、毒奶互动、细节抓拍与诗意高潮',
  },
  costream_banter: {
    labelZh: '二路整活流',
    shortZh: '二路整活',
    labelEn: 'Co-Stream',
    shortEn: 'Banter',
    descZh: '二路直播间锐评风格：敢毒奶、敢吐槽失误、爱聊选手梗与局外趣闻',
  },
  storyteller: {
    labelZh: '仙侠评书',
    shortZh: '评书',
    labelEn: 'Storyteller',
    shortEn: 'Lore',
    descZh: '仙侠演义与说书腔调：名号典故、短句说书节奏与江湖恩怨叙事',
  },
  tactical: {
    labelZh: '职业战术',
    shortZh: '战术',
    labelEn: 'Tactical',
    shortEn: 'Pro',
    descZh: '教练席复盘视角：线权传导、闪现大招窗口、装备强势期与换资源账本',
  },
} as const;

export type CasterStyle = keyof typeof CASTER_STYLE_PRESETS;

/**
 * Only own keys count, so 'toString' gives 'trio_finals', as does a missing or unknown style.
 */
export function normalizeCasterStyle(style = ''): CasterStyle {
  return Object.hasOwn(CASTER_STYLE_PRESETS, style) ? (style as CasterStyle) : 'trio_finals';
}
