/*
 * Draws up to three things for the player's hero: a row of buff tiles, a badge for crowd control
 * and the bar of a running channel. Buffs and the flags of the badge come from the HUD detail
 * passed in, while the channel is read from the hero's unit in the snapshot. The layout gives the
 * places in screen units for the number of tiles shown. Before each part the pen is moved there,
 * and the helpers then draw around that origin in dp.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import { hudIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { drawEmblem } from '#client/touch-hud/draw/round-pictures';
import { BUFFS, CHANNEL_HALF, placeSelfBar } from '#client/touch-hud/layout/self-bar-place';
import { localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { clamp, clamp01 } from '#core/kernel/geometry';
import { minutesAndSeconds } from '#shared/text/clock';
import { beginningOf, lengthInCharacters, monogramOf } from '#shared/text/text-lengths';
import { isTranslated, translate } from '#shared/text/translate';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { WireCcFlags } from '#shared/wire/wire-enums';

const INK = 'rgba(8, 14, 26, 0.86)';

/** Only the first active effect is named. */
const CC_BADGES: readonly [flag: number, text: string, color: string][] = [
  [WireCcFlags.FREEZE, '冰冻', '#7FE3FF'],
  [WireCcFlags.SUPPRESS, '压制', '#E040FB'],
  [WireCcFlags.AIRBORNE, '击飞', '#FF9A3C'],
  [WireCcFlags.STUN, '眩晕', '#FFE04A'],
  [WireCcFlags.CHARM, '魅惑', '#FF6FAE'],
  [WireCcFlags.FEAR, '恐惧', '#B070FF'],
  [WireCcFlags.TAUNT, '嘲讽', '#FF4D4D'],
  [WireCcFlags.SLEEP, '昏睡', '#9C8CFF'],
  [WireCcFlags.POLYMORPH, '变形', '#F5C6FF'],
  [WireCcFlags.ROOT, '禁锢', '#8B5CF6'],
  [WireCcFlags.SILENCE, '沉默', '#C084FC'],
  [WireCcFlags.ASLOW, '缓攻', '#818CF8'],
];

/** The bars of a teleport and a recall fill up, while that of any other channel runs out. */
const TELEPORT = { label: '传送', fill: '#C084FC', rim: '#E9D5FF', usualSec: 3.5, fills: true };
const RECALL = { label: '回城', fill: '#38BDF8', rim: '#7DD3FC', usualSec: 8, fills: true };
const EMPOWERED_RECALL = { ...RECALL, label: '强化回城', fill: '#E879F9', rim: '#F5D0FE' };
const OTHER_CHANNEL = { label: '引导中', fill: '#F59E0B', rim: '#FDE68A', usualSec: 2.5, fills: false };
/**
 * A recall that takes at most this long in full is shown as the empowered one.
 */
const EMPOWERED_WITHIN_SEC = 4.5;

/** Buffs, crowd control and the current channel of the player's hero, above the row of utility buttons. */
export function drawSelfBottomBar(frame: HudFrame, self: SelfHeroHudDetail): void {
  const { pen, hud, snapshot } = frame;
  const { buffs = [] } = self;
  // Buffs beyond the limit are left out, in the order in which they arrive. The same count has to
  // go to placeSelfBar, since the row is placed for it.
  const count = Math.min(buffs.length, BUFFS.most);
  const { row, middle } = placeSelfBar(hud, count);
  for (let index = 0; index < count; index++) {
    // The row is in screen units and the step in dp, hence the conversion. Half the row's height
    // leads to the centre of the first tile, around which drawBuff draws.
    pen.at(row.x + row.h / 2 + hud.layout.screen.dp(index * BUFFS.step), row.y + row.h / 2);
    drawBuff(frame, buffs[index]!);
  }

  // The order of the table is the priority: a hero who is both stunned and silenced gets the badge
  // for the stun.
  const badge = CC_BADGES.find(([flag]) => self.ccFlags & flag);
  if (badge) {
    const [, text, color] = badge;
    // Measured after translation, because other languages need more room. A length of 2 gives 18
    // and is raised to 28, while a length of 10 gives 58.
    const half = Math.max(28, 5 * lengthInCharacters(translate(text)) + 8);
    pen.at(middle.x, middle.y + (count > 0 ? hud.layout.screen.dp(2) : 0));
    pen
      .traceChamferRect(-half, 0, 2 * half, 17, 5)
      .fill(INK)
      .stroke(color, 1.2)
      .font(9, 10)
      .text(text, 0, 8.5, color);
  }
  const hero = localHeroOf(snapshot);
  // Comes after the badge and starts at the same place, so the bar lies on top if both are shown.
  if (hero?.alive) drawChannel(pen.at(middle.x, middle.y), hero);
}

function drawBuff(frame: HudFrame, buff: HudBuffEntry): void {
  const { pen } = frame;
  const { key, nameZh, isDebuff, remainingSec, maxDurationSec = 10 } = buff;
  const { side } = BUFFS;
  // Traced twice, since the shade and its clip replace the path between the filling and the
  // outline.
  const traceTile = () => pen.traceChamferRect(-side / 2, -side / 2, side, side, 5);
  traceTile().fill(isDebuff ? 'rgba(92, 20, 28, 0.88)' : 'rgba(18, 46, 78, 0.88)');
  // The shade shrinks with the time left: 4 of 10 seconds give a share of 0.4. Its radius is the
  // whole side of the tile, enough to reach the corners, and the clip cuts off the rest. The
  // divisor is at least 1, so a duration of zero does no harm.
  if (remainingSec > 0) {
    pen
      .save()
      .clip()
      .sectorAfter(side, clamp01(remainingSec / Math.max(1, maxDurationSec)));
    // Restoring also removes the clip, which would otherwise cut off whatever is drawn next.
    pen.fill('rgba(4, 8, 18, 0.52)').restore();
  }
  traceTile().stroke(buff.color || (isDebuff ? '#FB7185' : '#34D399'), 1.1);
  // In Chinese, two characters name the buff. In English, a few letters say little, so they are only shown
  // until the icon has loaded.
  if (!isTranslated() || !drawEmblem(frame, hudIconUrl('buffs', key), { y: -0.12 * side, r: 0.34 * side }))
    pen
      .font(8, 8.5)
      .text(
        isTranslated() ? monogramOf(nameZh, 1.5) : beginningOf(buff.shortZh || nameZh, 2),
        0,
        -0.08 * side,
        '#F8FAFC',
      );
  pen.font(7, 7.2).text(buffFigure(buff), 0, 0.29 * side, isDebuff ? '#FCA5A5' : '#FDE047');
}

/**
 * Stacks take precedence over the time. Seconds are rounded up, so 0.2 is still shown as 1s, and a
 * buff without time left gets no figure.
 */
function buffFigure({ stacks, remainingSec }: HudBuffEntry): string {
  if (stacks > 1) return `×${stacks}`;
  if (remainingSec >= 60) return minutesAndSeconds(remainingSec);
  return remainingSec > 0 ? `${Math.ceil(remainingSec)}s` : '';
}

function drawChannel(
  pen: HudPen,
  { channelKind, ccFlags, castMaxSec, castRemainSec }: InterpolatedUnit,
): void {
  // The flag covers a recall for which the unit has no channel kind.
  const kind = channelKind ?? (ccFlags & WireCcFlags.RECALLING ? 'recall' : undefined);
  if (!kind) return;
  const usual = kind === 'recall' ? RECALL : kind === 'teleport' ? TELEPORT : OTHER_CHANNEL;
  // A length of zero or none falls back to the usual one. The lower limit keeps the divisions
  // below away from zero.
  const fullSec = Math.max(0.25, castMaxSec || usual.usualSec);
  // A recall of 4 seconds is taken as empowered, one of 8 seconds as a normal one. Without a known
  // length it counts as normal.
  const { label, fill, rim, fills } =
    usual === RECALL && fullSec <= EMPOWERED_WITHIN_SEC ? EMPOWERED_RECALL : usual;
  const remainSec = clamp(castRemainSec, 0, fullSec);
  // With 2 of 8 seconds left, a recall is 0.75 full. Another channel with 0.5 of 2.5 seconds left
  // is down to 0.2.
  const share = fills ? 1 - remainSec / fullSec : remainSec / fullSec;
  pen
    .traceChamferRect(-CHANNEL_HALF, 0, 2 * CHANNEL_HALF, 16, 6)
    .fill(INK)
    .stroke(rim, 1.1);
  pen.traceChamferRect(-80, 2, 160 * share, 12, 4.8).fill(fill);
  pen.font(8.5, 9.5).outlinedText(`${label} ${remainSec.toFixed(1)}s`, 0, 8, '#FFFFFF');
}
