import type { BarDrawEntry } from '#client/overlay/bar-layout';
import { type Box, boldFont, type OverlayFrame } from '#client/overlay/overlay-frame';
import type { OverlayLocale } from '#client/overlay/overlay-viewer';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** One crowd-control effect or protection as it stands over a hero. */
interface CcIndicatorEntry {
  bit: number;
  color: string;
  /** The label of an icon is one Chinese character, or two letters. */
  words: Readonly<Record<OverlayLocale, readonly [label: string, banner: string]>>;
}

const CC = WireCcFlags;

/** The first that a hero has comes first. */
const HERO_CC_INDICATORS: readonly CcIndicatorEntry[] = [
  entry(CC.INVULNERABLE, '#FFD76A', { zh: ['免', '无敌'], en: ['IN', 'Invulnerable'] }),
  entry(CC.UNTARGETABLE, '#C4B5FD', { zh: ['隐', '不可选'], en: ['UT', 'Untargetable'] }),
  entry(CC.STASIS, '#FFD76A', { zh: ['凝', '凝滞'], en: ['SS', 'Stasis'] }),
  entry(CC.UNSTOPPABLE, '#FEF08A', { zh: ['霸', '霸体'], en: ['US', 'Unstoppable'] }),
  entry(CC.SUPPRESS, '#E040FB', { zh: ['压', '压制'], en: ['SU', 'Suppressed'] }),
  entry(CC.AIRBORNE, '#FF9A3C', { zh: ['飞', '击飞'], en: ['UP', 'Airborne'] }),
  entry(CC.KNOCKBACK, '#FB923C', { zh: ['退', '击退'], en: ['KB', 'Knocked back'] }),
  entry(CC.PULL, '#F97316', { zh: ['拉', '拉拽'], en: ['PU', 'Pulled'] }),
  entry(CC.STUN, '#FFE04A', { zh: ['晕', '眩晕'], en: ['ST', 'Stunned'] }),
  entry(CC.FREEZE, '#7FE3FF', { zh: ['冻', '冰冻'], en: ['FZ', 'Frozen'] }),
  entry(CC.SLEEP, '#9C8CFF', { zh: ['眠', '昏睡'], en: ['Zz', 'Asleep'] }),
  entry(CC.CHARM, '#FF6FAE', { zh: ['魅', '魅惑'], en: ['CH', 'Charmed'] }),
  entry(CC.FEAR, '#B070FF', { zh: ['恐', '恐惧'], en: ['FE', 'Feared'] }),
  entry(CC.TAUNT, '#FF4D4D', { zh: ['嘲', '嘲讽'], en: ['TA', 'Taunted'] }),
  entry(CC.POLYMORPH, '#F5C6FF', { zh: ['羊', '变形'], en: ['PO', 'Polymorphed'] }),
  entry(CC.ROOT, '#7B5BFF', { zh: ['锢', '禁锢'], en: ['RO', 'Rooted'] }),
  entry(CC.GROUNDED, '#C46BFF', { zh: ['缚', '缚地'], en: ['GD', 'Grounded'] }),
  entry(CC.SILENCE, '#C070FF', { zh: ['默', '沉默'], en: ['SI', 'Silenced'] }),
  entry(CC.BLIND, '#F0A23A', { zh: ['盲', '致盲'], en: ['BL', 'Blinded'] }),
  entry(CC.DISARM, '#FF8B5A', { zh: ['缴', '缴械'], en: ['DA', 'Disarmed'] }),
  entry(CC.SLOW, '#4FA3FF', { zh: ['缓', '减速'], en: ['SL', 'Slowed'] }),
  entry(CC.ASLOW, '#818CF8', { zh: ['慢', '缓攻'], en: ['AS', 'Attacks slowed'] }),
  entry(CC.NEARSIGHT, '#94A3B8', { zh: ['暗', '致暗'], en: ['NS', 'Nearsighted'] }),
  entry(CC.SPELLSHIELD, '#8FE9FF', { zh: ['盾', '法术护盾'], en: ['SH', 'Spell shield'] }),
  entry(CC.REVEALED, '#FDE047', { zh: ['显', '显形'], en: ['RV', 'Revealed'] }),
  entry(CC.GRIEVOUS, '#FF4D4D', { zh: ['伤', '重伤'], en: ['GW', 'Grievous wounds'] }),
];

/** The word for one of the `WireCcFlags`. */
export function ccBannerOf(flag: number, locale: OverlayLocale): string | undefined {
  return HERO_CC_INDICATORS.find(({ bit }) => bit === flag)?.words[locale][1];
}

/** States that alone are no reason to draw anything. */
const CC_INDICATOR_EXCLUDED_MASK =
  CC.IN_BUSH |
  CC.RECALLING |
  CC.CHANNELING |
  CC.GHOST |
  CC.STEALTH |
  CC.REVEALED |
  CC.AI_TAKEOVER |
  CC.UNSTOPPABLE;
export const CC_INDICATOR_MASK =
  HERO_CC_INDICATORS.reduce((mask, { bit }) => mask | bit, 0) & ~CC_INDICATOR_EXCLUDED_MASK;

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

const SHOWN: CcIndicatorEntry[] = [];
/** An effect with less left has no bar. */
const SHORTEST_SEC = 0.05;

/** Icons over a hero's bar, and how long the worst of them lasts. Answers how far up they reach. */
export function drawHeroCcIndicators(frame: OverlayFrame, { unit, scale }: BarDrawEntry, bar: Box): number {
  const { ctx } = frame;
  const { locale } = frame.viewer;
  const { x, y, width } = bar;
  const { ccFlags, ccDurationSec = 0, ccMaxDurationSec = ccDurationSec } = unit;
  const main = pickCcIndicators(ccFlags, SHOWN);
  if (!main) return y;
  ctx.textAlign = 'center';
  const isTimed = ccDurationSec > SHORTEST_SEC;
  if (isTimed) {
    const share = Math.min(1, ccDurationSec / Math.max(0.25, ccMaxDurationSec));
    ctx.fillStyle = 'rgba(15, 18, 26, 0.90)';
    ctx.fillRect(x, y - 6, width, 5);
    ctx.fillStyle = main.color;
    ctx.fillRect(x, y - 6, Math.round(width * share), 5);
    ctx.font = boldFont(Math.max(9, Math.round(10 * scale)));
    ctx.textBaseline = 'bottom';
    const text = `${main.words[locale][1]} ${ccDurationSec.toFixed(1)}s`;
    ctx.lineWidth = 2.5;
    ctx.strokeStyle = 'rgba(8, 10, 16, 0.92)';
    ctx.strokeText(text, x + width / 2, y - 8);
    ctx.fillText(text, x + width / 2, y - 8);
  }
  const bottom = isTimed ? y - 21 : y - 8;
  const firstSize = Math.round(18 * scale);
  let left = x;
  ctx.textBaseline = 'middle';
  ctx.lineWidth = 1.5;
  for (let k = 0; k < SHOWN.length; k += 1) {
    const { color, words } = SHOWN[k]!;
    const size = k === 0 ? firstSize : Math.round(14 * scale);
    ctx.fillStyle = 'rgba(16, 20, 28, 0.9)';
    ctx.fillRect(left, bottom - size, size, size);
    ctx.strokeStyle = color;
    ctx.strokeRect(left, bottom - size, size, size);
    ctx.fillStyle = color;
    ctx.font = boldFont(Math.max(8, size - 5));
    ctx.fillText(words[locale][0], left + size / 2, bottom - size / 2 + 0.5, Math.max(8, size - 4));
    left += size + 3;
  }
  return bottom - firstSize;
}

function entry(bit: number, color: string, words: CcIndicatorEntry['words']): CcIndicatorEntry {
  return { bit, color, words };
}
