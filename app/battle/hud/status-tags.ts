/*
 * Translates the bits of a unit's crowd control flags into coloured labels in Chinese or English.
 * The table above all decides which bits are shown, in which order and with which words, and
 * `ccStatusTags` merely reads it.
 */
import { WireCcFlags } from '#shared/wire/wire-enums';

export interface StatusTag {
  label: string;
  color: string;
}

/** Sorted by severity, the most severe first. */
const TAGS: readonly (readonly [keyof typeof WireCcFlags, zh: string, en: string, color: string])[] = [
  ['INVULNERABLE', '无敌', 'INVULN', '#fde047'],
  ['UNTARGETABLE', '不可选', 'UNTARGET', '#a78bfa'],
  ['STASIS', '凝滞', 'STASIS', '#facc15'],
  ['UNSTOPPABLE', '霸体', 'UNSTOPPABLE', '#fde68a'],
  ['SUPPRESS', '压制', 'SUPPRESS', '#d946ef'],
  ['AIRBORNE', '击飞', 'AIRBORNE', '#fb923c'],
  ['KNOCKBACK', '击退', 'KNOCKBACK', '#fdba74'],
  ['PULL', '拉拽', 'PULL', '#fb923c'],
  ['STUN', '眩晕', 'STUN', '#fbbf24'],
  ['FREEZE', '冰冻', 'FREEZE', '#67e8f9'],
  ['SLEEP', '昏睡', 'SLEEP', '#818cf8'],
  ['CHARM', '魅惑', 'CHARM', '#f472b6'],
  ['FEAR', '恐惧', 'FEAR', '#c084fc'],
  ['TAUNT', '嘲讽', 'TAUNT', '#f87171'],
  ['POLYMORPH', '变形', 'POLY', '#f0abfc'],
  ['ROOT', '禁锢', 'ROOT', '#a78bfa'],
  ['GROUNDED', '缚地', 'GROUNDED', '#a855f7'],
  ['SILENCE', '沉默', 'SILENCE', '#c084fc'],
  ['BLIND', '致盲', 'BLIND', '#f59e0b'],
  ['DISARM', '缴械', 'DISARM', '#fdba74'],
  ['SLOW', '减速', 'SLOW', '#38bdf8'],
  ['ASLOW', '缓攻', 'CRIPPLE', '#818cf8'],
  ['NEARSIGHT', '致暗', 'NEARSIGHT', '#94a3b8'],
  ['SPELLSHIELD', '法盾', 'SPELLSHIELD', '#67e8f9'],
  ['GRIEVOUS', '重伤', 'GRIEVOUS', '#fb7185'],
  ['GHOST', '幽灵疾步', 'GHOST', '#2dd4bf'],
  ['REVEALED', '显形', 'REVEALED', '#fde047'],
  ['IN_BUSH', '草丛隐匿', 'BUSH', '#14b8a6'],
];

/**
 * Filtering keeps the order of TAGS, whatever the values of the bits: a unit that is slowed and
 * stunned gets the stun first. A caller with little room can therefore take the first tags. Flags
 * of 0 give an empty list, and bits without an entry are ignored.
 */
export function ccStatusTags(ccFlags: number, isZh: boolean): StatusTag[] {
  return TAGS.filter(([bit]) => ccFlags & WireCcFlags[bit]).map(([, zh, en, color]) => ({
    label: isZh ? zh : en,
    color,
  }));
}
