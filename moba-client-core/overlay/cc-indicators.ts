import type { BarDrawEntry } from '#client/overlay/bar-layout';
import { type Box, boldFont, type OverlayFrame } from '#client/overlay/overlay-frame';
import type { OverlayLocale } from '#client/overlay/overlay-viewer';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** How one crowd-control effect or protection is shown above a hero. */
interface CcIndicatorEntry {
  bit: number;
  color: string;
  /**
   * The Chinese character on the icon. English shows the whole word instead, since one or two letters would
   * be unclear.
   */
  sign: string;
  words: Readonly<Record<OverlayLocale, string>>;
}

const CC = WireCcFlags;

/** Ordered by importance: the first that a hero has is shown first. */
const HERO_CC_INDICATORS: readonly CcIndicatorEntry[] = [
  entry(CC.INVULNERABLE, '#FFD76A', '免', { zh: '无敌', en: 'Invulnerable' }),
  entry(CC.UNTARGETABLE, '#C4B5FD', '隐', { zh: '不可选', en: 'Untargetable' }),
  entry(CC.STASIS, '#FFD76A', '凝', { zh: '凝滞', en: 'Stasis' }),
  entry(CC.UNSTOPPABLE, '#FEF08A', '霸', { zh: '霸体', en: 'Unstoppable' }),
  entry(CC.SUPPRESS, '#E040FB', '压', { zh: '压制', en: 'Suppressed' }),
  entry(CC.AIRBORNE, '#FF9A3C', '飞', { zh: '击飞', en: 'Airborne' }),
  entry(CC.KNOCKBACK, '#FB923C', '退', { zh: '击退', en: 'Knocked back' }),
  entry(CC.PULL, '#F97316', '拉', { zh: '拉拽', en: 'Pulled' }),
  entry(CC.STUN, '#FFE04A', '晕', { zh: '眩晕', en: 'Stunned' }),
  entry(CC.FREEZE, '#7FE3FF', '冻', { zh: '冰冻', en: 'Frozen' }),
  entry(CC.SLEEP, '#9C8CFF', '眠', { zh: '昏睡', en: 'Asleep' }),
  entry(CC.CHARM, '#FF6FAE', '魅', { zh: '魅惑', en: 'Charmed' }),
  entry(CC.FEAR, '#B070FF', '恐', { zh: '恐惧', en: 'Feared' }),
  entry(CC.TAUNT, '#FF4D4D', '嘲', { zh: '嘲讽', en: 'Taunted' }),
  entry(CC.POLYMORPH, '#F5C6FF', '羊', { zh: '变形', en: 'Polymorphed' }),
  entry(CC.ROOT, '#7B5BFF', '锢', { zh: '禁锢', en: 'Rooted' }),
  entry(CC.GROUNDED, '#C46BFF', '缚', { zh: '缚地', en: 'Grounded' }),
  entry(CC.SILENCE, '#C070FF', '默', { zh: '沉默', en: 'Silenced' }),
  entry(CC.BLIND, '#F0A23A', '盲', { zh: '致盲', en: 'Blinded' }),
  entry(CC.DISARM, '#FF8B5A', '缴', { zh: '缴械', en: 'Disarmed' }),
  entry(CC.SLOW, '#4FA3FF', '缓', { zh: '减速', en: 'Slowed' }),
  entry(CC.ASLOW, '#818CF8', '慢', { zh: '缓攻', en: 'Attacks slowed' }),
  entry(CC.NEARSIGHT, '#94A3B8', '暗', { zh: '致暗', en: 'Nearsighted' }),
  entry(CC.SPELLSHIELD, '#8FE9FF', '盾', { zh: '法术护盾', en: 'Spell shield' }),
  entry(CC.REVEALED, '#FDE047', '显', { zh: '显形', en: 'Revealed' }),
  entry(CC.GRIEVOUS, '#FF4D4D', '伤', { zh: '重伤', en: 'Grievous wounds' }),
];

/** The word for one of the `WireCcFlags`. */
export function ccBannerOf(flag: number, locale: OverlayLocale): string | undefined {
  return HERO_CC_INDICATORS.find(({ bit }) => bit === flag)?.words[locale];
}

/** Effects that are not shown when they are the only ones. */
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

/** Effects that impair a hero, unlike protections and marks. */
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

/** Fills `into` with the most important effects, and returns the one that is named in the banner. */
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
/** An effect that ends sooner than this gets no time bar. */
const SHORTEST_SEC = 0.05;

/**
 * Draws icons above a hero's bar, and how long the most important effect still lasts. Returns the y of their
 * top edge.
 */
export function drawHeroCcIndicators(frame: OverlayFrame, { unit, scale }: BarDrawEntry, bar: Box): number {
  const { ctx } = frame;
  const { locale } = frame.viewer;
  const { x, y, width } = bar;
  const { ccFlags, ccDurationSec = 0, ccMaxDurationSec = ccDurationSec } = unit;
  const main = pickCcIndicators(ccFlags, SHOWN);
  if (!main) return y;
  ctx.textAlign = 'center';
  const wordPx = Math.max(9, Math.round(10 * scale));
  const isTimed = ccDurationSec > SHORTEST_SEC;
  if (isTimed) {
    const share = Math.min(1, ccDurationSec / Math.max(0.25, ccMaxDurationSec));
    ctx.fillStyle = 'rgba(15, 18, 26, 0.90)';
    ctx.fillRect(x, y - 6, width, 5);
    ctx.fillStyle = main.color;
    ctx.fillRect(x, y - 6, Math.round(width * share), 5);
    ctx.font = boldFont(wordPx);
    ctx.textBaseline = 'bottom';
    const text = `${main.words[locale]} ${ccDurationSec.toFixed(1)}s`;
    ctx.lineWidth = 2.5;
    ctx.strokeStyle = 'rgba(8, 10, 16, 0.92)';
    ctx.strokeText(text, x + width / 2, y - 8);
    ctx.fillStyle = main.color;
    ctx.fillText(text, x + width / 2, y - 8);
  }
  const bottom = isTimed ? y - 21 : y - 8;
  if (locale === 'en') return drawWords(frame, isTimed ? main : undefined, x + width / 2, bottom, wordPx);
  const firstSize = Math.round(18 * scale);
  let left = x;
  ctx.textBaseline = 'middle';
  ctx.lineWidth = 1.5;
  for (let k = 0; k < SHOWN.length; k += 1) {
    const { color, sign } = SHOWN[k]!;
    const size = k === 0 ? firstSize : Math.round(14 * scale);
    ctx.fillStyle = 'rgba(16, 20, 28, 0.9)';
    ctx.fillRect(left, bottom - size, size, size);
    ctx.strokeStyle = color;
    ctx.strokeRect(left, bottom - size, size, size);
    ctx.fillStyle = color;
    ctx.font = boldFont(Math.max(8, size - 5));
    ctx.fillText(sign, left + size / 2, bottom - size / 2 + 0.5, size - 2);
    left += size + 3;
  }
  return bottom - firstSize;
}

/** Draws the effects that the banner does not name, stacked upward. Returns the y of their top edge. */
function drawWords(
  { ctx }: OverlayFrame,
  named: CcIndicatorEntry | undefined,
  x: number,
  bottomY: number,
  wordPx: number,
): number {
  let bottom = bottomY;
  ctx.font = boldFont(wordPx);
  ctx.textBaseline = 'bottom';
  ctx.lineWidth = 2.5;
  ctx.strokeStyle = 'rgba(8, 10, 16, 0.92)';
  for (let k = 0; k < SHOWN.length; k += 1) {
    const one = SHOWN[k]!;
    if (one === named) continue;
    ctx.strokeText(one.words.en, x, bottom);
    ctx.fillStyle = one.color;
    ctx.fillText(one.words.en, x, bottom);
    bottom -= wordPx + 1;
  }
  return bottom;
}

function entry(bit: number, color: string, sign: string, words: CcIndicatorEntry['words']): CcIndicatorEntry {
  return { bit, color, sign, words };
}
