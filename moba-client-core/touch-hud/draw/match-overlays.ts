/*
 * Draws the messages laid over a running match: the call at the start, the countdown to the
 * fountain barrier, the death panel with its damage recap, and short toasts. What appears is
 * worked out again for each frame from the match time, the snapshot and the HUD, and no state is
 * kept here. The death panel first measures how much of its width the item offers cover, then
 * squeezes the contents of its rows into the free part. Helpers share the frame's pen, so position
 * and alpha must be set before painting.
 */
import { atTopCenter, type HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { Stops } from '#client/touch-hud/draw/hud-pen';
import { drawCircularPortrait } from '#client/touch-hud/draw/round-pictures';
import type { HudToast } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';
import { clamp } from '#core/kernel/geometry';
import { gatesOpenSec } from '#core/map/mode-rules';
import { beginningOf, lengthInCharacters, monogramOf } from '#shared/text/text-lengths';
import { isTranslated } from '#shared/text/translate';
import type { DeathRecapEntry } from '#shared/view/hud-snapshot';
import { isOutOfMatch } from '#shared/view/out-of-match';

const OPENING = { sec: 4.5, fadeSec: 0.6, half: 124, halfHeight: 19, point: 18 };
const OPENING_GROUND: Stops = [
  [0, 'rgba(14, 26, 48, 0.3)'],
  [0.5, 'rgba(14, 26, 48, 0.92)'],
  [1, 'rgba(14, 26, 48, 0.3)'],
];
const URGENT_SEC = 3;
const CALM = {
  fill: 'rgba(10, 22, 42, 0.72)',
  rim: 'rgba(125, 211, 252, 0.36)',
  rimWidth: 0.9,
  ink: '#E0F2FE',
};
const URGENT = {
  fill: 'rgba(72, 44, 10, 0.8)',
  rim: 'rgba(255, 224, 125, 0.78)',
  rimWidth: 1.25,
  ink: '#FFE07D',
};
/**
 * At most mostCovered is given up on each side, so of the width of 224 at least 80 remains for the
 * rows.
 */
const DEATH = { top: 96, width: 224, header: 28, row: 22, rows: 3, sum: 52, mostCovered: 72 };
const TOAST_FADE_MS = 320;
const TOAST_COLORS: Record<HudToast['tone'], [fill: string, rim: string, ink: string]> = {
  error: ['rgba(92, 20, 28, 0.72)', 'rgba(248, 113, 113, 0.65)', '#FFE8E2'],
  success: ['rgba(14, 28, 50, 0.74)', 'rgba(245, 208, 106, 0.65)', '#FFF6D6'],
  info: ['rgba(10, 18, 32, 0.70)', 'rgba(125, 211, 252, 0.45)', '#E6FCF6'],
  warn: ['rgba(48, 34, 14, 0.72)', 'rgba(245, 208, 106, 0.58)', '#FEF3C7'],
};

export function drawDeathAndBannerOverlays(frame: HudFrame): void {
  const { snapshot } = frame;
  const { matchTimeSec = 0 } = snapshot;
  // A snapshot without a match time counts as 0 and shows no call. The remaining time is passed on
  // because the fade is measured from the end.
  if (matchTimeSec > 0 && matchTimeSec < OPENING.sec) drawOpeningCall(frame, OPENING.sec - matchTimeSec);
  const barrierSec = getFountainBarrierRemainSec(frame);
  if (barrierSec > 0) drawBarrierCountdown(frame, barrierSec);
  // After the end of a match nobody comes back, and the panel would cover the fall of the nexus.
  if (!snapshot.winner && isLocalHeroDead(snapshot)) drawDeathPanel(frame);
}

function drawOpeningCall(frame: HudFrame, remainSec: number): void {
  const { half, halfHeight: h, point } = OPENING;
  // The quotient exceeds 1 until the last 0.6 s, so the call stays opaque until then; with 0.3 s
  // left its alpha is 0.5.
  const pen = atTopCenter(frame, 38, 0.145).alpha(Math.min(1, remainSec / OPENING.fadeSec));
  pen
    .from(-half, 0)
    .to(point - half, -h)
    .to(half - point, -h)
    .to(half, 0)
    .to(half - point, h)
    .to(point - half, h)
    .close();
  pen.fill(pen.linear(-half, 0, half, 0, OPENING_GROUND)).stroke('rgba(242, 207, 120, 0.76)', 1.2);
  // Both trim lines go into one path, the second begun without clearing the first, so a single
  // stroke paints them.
  pen
    .from(24 - half, 4 - h)
    .to(half - 24, 4 - h)
    .andFrom(24 - half, h - 4)
    .to(half - 24, h - 4);
  pen.stroke('rgba(255, 245, 204, 0.3)', 0.6);
  pen.font(15, 19, 'serif').outlinedText('✦ 全 军 出 击 ✦', 0, 0, '#FFF5CC');
}

/** Whole seconds until the fountain's barrier opens; 0 while no countdown runs. */
function getFountainBarrierRemainSec({ rules, snapshot: { matchTimeSec = 0 } }: HudFrame): number {
  const { isTrainingMode, openingIntroDurationSec } = rules;
  if (isTrainingMode || matchTimeSec < openingIntroDurationSec) return 0;
  // Rounding up keeps 1 on screen until the gates open. With gates at 15 s and a match time of
  // 12.2 s this gives 3, which already selects the urgent colours.
  return Math.max(0, Math.ceil(gatesOpenSec(rules) - matchTimeSec));
}

function drawBarrierCountdown(frame: HudFrame, seconds: number): void {
  const { pen, hud } = frame;
  const { width, top, dp } = hud.layout.screen;
  const { fill, rim, rimWidth, ink } = seconds <= URGENT_SEC ? URGENT : CALM;
  pen
    .at(width / 2, Math.max(top + dp(38), dp(40)))
    .traceChamferRect(-88, 0, 176, 24, 10)
    .fill(fill)
    .stroke(rim, rimWidth);
  pen.font(10, 10.5).outlinedText(`✦ 灵泉启阵倒计时 ${seconds}s ✦`, 0, 12, ink);
}

function drawDeathPanel(frame: HudFrame): void {
  const { snapshot } = frame;
  const { deathRecap = [] } = snapshot;
  const rows = deathRecap.slice(0, DEATH.rows);
  const { width, header, row } = DEATH;
  // Three rows give 28 + 66 + 10 = 104. Without a recap only the header remains, and no separator
  // is drawn.
  const height = header + (rows.length > 0 ? rows.length * row + 10 : 0);
  // From here x runs from 0 at the panel's left edge to its width. The shifts for the rows add to
  // this one, and the final restore undoes them all.
  const pen = atTopCenter(frame, DEATH.top)
    .save()
    .shift(-width / 2, 0);
  pen
    .traceChamferRect(0, 0, width, height, 8)
    .fill('rgba(8, 14, 26, 0.8)')
    .stroke('rgba(148, 190, 240, 0.3)', 0.9);
  pen.font(10.5, 11.5).text(deathWords(snapshot), width / 2, header / 2, '#FFE4E6');
  if (rows.length > 0)
    pen
      .from(10, header)
      .to(width - 10, header)
      .stroke('rgba(251, 113, 133, 0.4)', 0.7);
  // The percentages refer to the rows shown, not to all damage taken: totals of 300, 200 and 100
  // give 50%, 33% and 17%. The minimum of 1 prevents a division by zero.
  const shownTotal = Math.max(
    1,
    rows.reduce((sum, { total }) => sum + total, 0),
  );
  const span = uncoveredSpan(frame);
  pen.shift(0, header + 5);
  for (const entry of rows) {
    drawRecapRow(frame, entry, { share: entry.total / shownTotal, ...span });
    pen.shift(0, row);
  }
  pen.restore();
}

/** The part of the panel's width that is free of offers. Beside it, small phones have no room for long ones. */
function uncoveredSpan({ pen, hud }: HudFrame): { from: number; to: number } {
  const middle = hud.layout.screen.width / 2;
  let from = 0;
  let to = DEATH.width;
  // Offers are measured from the middle of the screen, where the panel's x is 112. One that ends
  // 60 dp left of the middle gives from = 52; one that starts 50 dp right of it gives to = 162.
  // The widest intrusion on each side wins.
  for (const { item, x, w } of hud.buildDynamicRects()) {
    if (!item) continue;
    if (x < middle) from = Math.max(from, pen.inDp(x + w - middle) + DEATH.width / 2);
    else to = Math.min(to, pen.inDp(x - middle) + DEATH.width / 2);
  }
  // An offer that reaches too far in is allowed to overlap the row, so that from never exceeds 72
  // and to never drops below 152.
  return { from: Math.min(from, DEATH.mostCovered), to: Math.max(to, DEATH.width - DEATH.mostCovered) };
}

function deathWords({ self, royaleZone }: HudFrame['snapshot']): string {
  if (self && self.respawnSec > 0) return `已阵亡 · ${self.respawnSec.toFixed(1)}s 后复活`;
  return self && isOutOfMatch(self, royaleZone) ? '已出局 · 末圈不再复活' : '已阵亡 · 等待复活';
}

function drawRecapRow(
  frame: HudFrame,
  entry: DeathRecapEntry,
  { share, from, to }: { share: number; from: number; to: number },
): void {
  const { pen } = frame;
  const { heroId, sourceName, physical, magical, total } = entry;
  const left = from + 28;
  const right = to - 10;
  drawCircularPortrait(frame, {
    heroId,
    x: from + 16,
    y: 11,
    r: 8,
    label: monogramOf(sourceName, 1),
    ground: '#7F1D1D',
  });
  pen.circle(from + 16, 11, 8).stroke('#FDA4AF', 0.9);
  pen.font(8, 8.5);
  // Six characters are a whole name only in Chinese.
  const name = isTranslated()
    ? pen.truncateTextCached(sourceName, right - left - DEATH.sum, true).text
    : beginningOf(sourceName, 6);
  pen.text(name, left, 6.5, '#F8FAFC', 'left');
  pen.text(`${Math.round(total)} (${Math.round(100 * share)}%)`, right, 6.5, '#FDBA74', 'right');
  pen.rect(left, 13.5, right - left, 4.5).fill('rgba(2, 6, 14, 0.8)');
  // Keeps the divisions below valid when the total is 0. For such an entry the remainder counts as
  // 1 and fills the bar with the third colour.
  const whole = Math.max(1, total);
  // A small share still gets 12% of the track so that its colours can be seen; the printed
  // percentage is not raised.
  const length = (right - left) * clamp(share, 0.12, 1);
  const parts = [
    [physical, '#FB923C'],
    [magical, '#38BDF8'],
    [whole - physical - magical, '#F8FAFC'],
  ] as const;
  let x = left;
  for (const [damage, color] of parts) {
    // With a length of 120 and a total of 400, of which 100 is physical and 200 magical, the parts
    // are 30, 60 and 30 wide. A sliver up to 0.5 is not painted, but x still advances, so later
    // parts keep their place.
    const w = (length * damage) / whole;
    if (w > 0.5) pen.rect(x, 13.5, w, 4.5).fill(color);
    x += w;
  }
}

export function drawCombatToast(frame: HudFrame): void {
  const { pen, hud, nowMs } = frame;
  const toast = hud.getActiveToast(nowMs);
  if (!toast) return;
  const [fill, rim, ink] = TOAST_COLORS[toast.tone];
  // In an adventure, panels of the page cover the top of the screen.
  const heightShare = hud.sceneCapabilities.combatControlsOnly ? 0.7 : 0;
  atTopCenter(frame, 76, heightShare).alpha(Math.min(1, (toast.expireMs - nowMs) / TOAST_FADE_MS));
  // The toast takes at most 62% of the HUD's width, and this limit also overrides the minimum of
  // 130 used below.
  const widest = 0.62 * pen.inDp(hud.width);
  const { text, width } = pen.font(10, 11.5).truncateTextCached(toast.message, widest - 8, true);
  // The width of Latin letters varies, so the length is counted in average characters.
  const w = Math.min(widest, Math.max(130, lengthInCharacters(text) * 12 * 0.95 + 28, width + 20));
  pen
    .traceChamferRect(-w / 2, 0, w, 24, 7)
    .fill(fill)
    .stroke(rim, 1);
  pen.text(text, 0, 12, ink);
}
