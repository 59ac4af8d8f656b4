import type { Context2D } from '#client/overlay/glyphs';
import type { OverlayLocale } from '#client/overlay/overlay-words';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** One crowd-control effect or protection as it stands over a hero. */
export interface CcIndicatorEntry {
  bit: number;
  /** One Chinese character, or two letters. */
  label: Readonly<Record<OverlayLocale, string>>;
  banner: Readonly<Record<OverlayLocale, string>>;
  color: string;
}

const CC = WireCcFlags;

/** The first that a hero has comes first. */
const HERO_CC_INDICATORS: readonly CcIndicatorEntry[] = [
  entry(CC.INVULNERABLE, '免', '无敌', 'Invulnerable', '#FFD76A'),
  entry(CC.UNTARGETABLE, '隐', '不可选', 'Untargetable', '#C4B5FD'),
  entry(CC.STASIS, '凝', '凝滞', 'Stasis', '#FFD76A'),
  entry(CC.UNSTOPPABLE, '霸', '霸体', 'Unstoppable', '#FEF08A'),
  entry(CC.SUPPRESS, '压', '压制', 'Suppressed', '#E040FB'),
  entry(CC.AIRBORNE, '飞', '击飞', 'Airborne', '#FF9A3C'),
  entry(CC.KNOCKBACK, '退', '击退', 'Knocked back', '#FB923C'),
  entry(CC.PULL, '拉', '拉拽', 'Pulled', '#F97316'),
  entry(CC.STUN, '晕', '眩晕', 'Stunned', '#FFE04A'),
  entry(CC.FREEZE, '冻', '冰冻', 'Frozen', '#7FE3FF'),
  entry(CC.SLEEP, '眠', '昏睡', 'Asleep', '#9C8CFF'),
  entry(CC.CHARM, '魅', '魅惑', 'Charmed', '#FF6FAE'),
  entry(CC.FEAR, '恐', '恐惧', 'Feared', '#B070FF'),
  entry(CC.TAUNT, '嘲', '嘲讽', 'Taunted', '#FF4D4D'),
  entry(CC.POLYMORPH, '羊', '变形', 'Polymorphed', '#F5C6FF'),
  entry(CC.ROOT, '锢', '禁锢', 'Rooted', '#7B5BFF'),
  entry(CC.GROUNDED, '缚', '缚地', 'Grounded', '#C46BFF'),
  entry(CC.SILENCE, '默', '沉默', 'Silenced', '#C070FF'),
  entry(CC.BLIND, '盲', '致盲', 'Blinded', '#F0A23A'),
  entry(CC.DISARM, '缴', '缴械', 'Disarmed', '#FF8B5A'),
  entry(CC.SLOW, '缓', '减速', 'Slowed', '#4FA3FF'),
  entry(CC.ASLOW, '慢', '缓攻', 'Attacks slowed', '#818CF8'),
  entry(CC.NEARSIGHT, '暗', '致暗', 'Nearsighted', '#94A3B8'),
  entry(CC.SPELLSHIELD, '盾', '法术护盾', 'Spell shield', '#8FE9FF'),
  entry(CC.REVEALED, '显', '显形', 'Revealed', '#FDE047'),
  entry(CC.GRIEVOUS, '伤', '重伤', 'Grievous wounds', '#FF4D4D'),
];

/** States that alone are no reason to draw anything. */
const QUIET_MASK =
  CC.IN_BUSH |
  CC.RECALLING |
  CC.CHANNELING |
  CC.GHOST |
  CC.STEALTH |
  CC.REVEALED |
  CC.AI_TAKEOVER |
  CC.UNSTOPPABLE;
export const CC_INDICATOR_MASK = HERO_CC_INDICATORS.reduce((mask, { bit }) => mask | bit, 0) & ~QUIET_MASK;

/** What hinders a hero, as against protections and marks. */
const CC_IMPAIR_MASK =
  CC.STASIS |
  CC.SUPPRESS |
  CC.AIRBORNE |
  CC.KNOCKBACK |
  CC.PULL |
  CC.STUN |
  CC.FREEZE |
  CC.SLEEP |
  CC.CHARM |
  CC.FEAR |
  CC.TAUNT |
  CC.POLYMORPH |
  CC.ROOT |
  CC.GROUNDED |
  CC.SILENCE |
  CC.BLIND |
  CC.DISARM |
  CC.SLOW |
  CC.ASLOW |
  CC.NEARSIGHT;

const MOST_ICONS = 3;

/** Fills `into` with the first effects to show, and answers whose name the banner has. */
function pickCcIndicators(ccFlags: number, into: CcIndicatorEntry[]): CcIndicatorEntry | undefined {
  into.length = 0;
  let primary: CcIndicatorEntry | undefined;
  for (let k = 0; k < HERO_CC_INDICATORS.length; k += 1) {
    const one = HERO_CC_INDICATORS[k]!;
    if ((ccFlags & one.bit) === 0) continue;
    if ((one.bit & CC_IMPAIR_MASK) !== 0) primary ??= one;
    if (into.length < MOST_ICONS) into.push(one);
    else if (primary) break;
  }
  return primary ?? into[0];
}

export interface BarCorner {
  x: number;
  y: number;
  width: number;
  scale: number;
}

const SHOWN: CcIndicatorEntry[] = [];

/** Icons over a hero's bar, and how long the worst of them lasts. */
export function drawHeroCcIndicators(
  ctx: Context2D,
  { ccFlags, ccDurationSec = 0, ccMaxDurationSec }: InterpolatedUnit,
  { x, y, width, scale }: BarCorner,
  locale: OverlayLocale,
): void {
  const main = pickCcIndicators(ccFlags, SHOWN);
  if (!main) return;
  const isTimed = ccDurationSec > 0.05;
  if (isTimed) {
    const share = Math.min(1, Math.max(0, ccDurationSec / Math.max(0.25, ccMaxDurationSec ?? ccDurationSec)));
    ctx.fillStyle = 'rgba(15, 18, 26, 0.90)';
    ctx.fillRect(x, y - 6, width, 5);
    ctx.fillStyle = main.color;
    ctx.fillRect(x, y - 6, Math.round(width * share), 5);
    ctx.font = boldFont(Math.max(9, Math.round(10 * scale)));
    ctx.textAlign = 'center';
    ctx.textBaseline = 'bottom';
    const text = `${main.banner[locale]} ${ccDurationSec.toFixed(1)}s`;
    ctx.lineWidth = 2.5;
    ctx.strokeStyle = 'rgba(8, 10, 16, 0.92)';
    ctx.strokeText(text, x + width / 2, y - 8);
    ctx.fillText(text, x + width / 2, y - 8);
  }
  const bottom = isTimed ? y - 21 : y - 8;
  let left = x;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  for (let k = 0; k < SHOWN.length; k += 1) {
    const { color, label } = SHOWN[k]!;
    const size = Math.round((k === 0 ? 18 : 14) * scale);
    ctx.fillStyle = 'rgba(16, 20, 28, 0.9)';
    ctx.fillRect(left, bottom - size, size, size);
    ctx.lineWidth = 1.5;
    ctx.strokeStyle = color;
    ctx.strokeRect(left, bottom - size, size, size);
    ctx.fillStyle = color;
    ctx.font = boldFont(Math.max(8, size - (locale === 'zh' ? 5 : 7)));
    ctx.fillText(label[locale], left + size / 2, bottom - size / 2 + 0.5);
    left += size + 3;
  }
}

const boldFonts: string[] = [];

/** Font texts are made once for each size. */
export function boldFont(px: number): string {
  boldFonts[px] ??= `bold ${px}px sans-serif`;
  return boldFonts[px];
}

function entry(bit: number, label: string, zh: string, en: string, color: string): CcIndicatorEntry {
  return { bit, label: { zh: label, en: en.slice(0, 2) }, banner: { zh, en }, color };
}
