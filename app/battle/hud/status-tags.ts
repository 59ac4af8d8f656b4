import { ccBannerOf } from '#client/overlay/cc-indicators';
import { WireCcFlags } from '#shared/wire/wire-enums';

export interface StatusTag {
  label: string;
  color: string;
}

/** Sorted by severity, the most severe first. In English, most are called what they are called over a head. */
const TAGS: readonly (readonly [keyof typeof WireCcFlags, zh: string, color: string, en?: string])[] = [
  ['INVULNERABLE', '无敌', '#fde047'],
  ['UNTARGETABLE', '不可选', '#a78bfa'],
  ['STASIS', '凝滞', '#facc15'],
  ['UNSTOPPABLE', '霸体', '#fde68a'],
  ['SUPPRESS', '压制', '#d946ef'],
  ['AIRBORNE', '击飞', '#fb923c'],
  ['KNOCKBACK', '击退', '#fdba74'],
  ['PULL', '拉拽', '#fb923c'],
  ['STUN', '眩晕', '#fbbf24'],
  ['FREEZE', '冰冻', '#67e8f9'],
  ['SLEEP', '昏睡', '#818cf8'],
  ['CHARM', '魅惑', '#f472b6'],
  ['FEAR', '恐惧', '#c084fc'],
  ['TAUNT', '嘲讽', '#f87171'],
  ['POLYMORPH', '变形', '#f0abfc'],
  ['ROOT', '禁锢', '#a78bfa'],
  ['GROUNDED', '缚地', '#a855f7'],
  ['SILENCE', '沉默', '#c084fc'],
  ['BLIND', '致盲', '#f59e0b'],
  ['DISARM', '缴械', '#fdba74'],
  ['SLOW', '减速', '#38bdf8'],
  ['ASLOW', '缓攻', '#818cf8'],
  ['NEARSIGHT', '致暗', '#94a3b8'],
  ['SPELLSHIELD', '法盾', '#67e8f9'],
  ['GRIEVOUS', '重伤', '#fb7185'],
  ['GHOST', '幽灵疾步', '#2dd4bf', 'Ghosted'],
  ['REVEALED', '显形', '#fde047'],
  ['IN_BUSH', '草丛隐匿', '#14b8a6', 'In bush'],
];

export function ccStatusTags(ccFlags: number, isZh: boolean): StatusTag[] {
  return TAGS.filter(([bit]) => ccFlags & WireCcFlags[bit]).map(([bit, zh, color, en]) => ({
    label: isZh ? zh : (en ?? ccBannerOf(WireCcFlags[bit], 'en') ?? zh),
    color,
  }));
}
