/*
 * Paints the scoreboard strip at the place of its button, and nothing when the layout has no such
 * button. The pen is first moved to the strip's corner, so that the later positions are dp inside
 * it. Texts come straight from the snapshot of the frame, and missing numbers are shown as zero.
 * The pen keeps its font from one call to the next, so the order of font and text calls matters.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen, StampPainter, Stops } from '#client/touch-hud/draw/hud-pen';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { clockOf } from '#shared/text/clock';

const WHITE = '#F8FAFC';
const BAND: Stops = [
  [0, 'rgba(6, 11, 20, 0)'],
  [0.14, 'rgba(6, 11, 20, 0.28)'],
  [0.86, 'rgba(6, 11, 20, 0.28)'],
  [1, 'rgba(6, 11, 20, 0)'],
];
const LINK_COLORS = { good: '#4ADE80', fair: '#FDE047', poor: '#FB923C', critical: '#FB7185' };
const SIGNAL_BARS = [2.2, 3.6, 5];
/**
 * The glyphs have to stay within this distance of their centre. The corners of the menu lines lie
 * about 4.3 away (3.6 across, 2.4 up), before the width of the stroke.
 */
const GLYPH_REACH = 6;

/** Each with its position in the right block. */
const TALLIES: readonly { of: 'kills' | 'deaths' | 'assists'; at: number; glyph: StampPainter }[] = [
  { of: 'kills', at: 0.12, glyph: (pen) => pen.cross(0, 0, 2.4).strokeOutlined('#93C5FD', 1.2) },
  {
    of: 'deaths',
    at: 0.35,
    glyph(pen) {
      pen.from(-1.3, 2.1).to(1.3, 2.1).strokeOutlined(WHITE, 1.2);
      pen.circle(0, -0.5, 1.9).strokeOutlined(WHITE, 0.3).fill(WHITE);
    },
  },
  {
    of: 'assists',
    at: 0.58,
    glyph: (pen) =>
      pen
        .from(0, -2.5)
        .to(2.1, 0)
        .to(0, 2.5)
        .to(-2.1, 0)
        .close()
        .strokeOutlined('#E2E8F0', 0.3)
        .fill('#E2E8F0'),
  },
];

const paintMenuGlyph: StampPainter = (pen) => {
  pen.path();
  for (const y of [-2.4, 0, 2.4]) pen.andFrom(-3.6, y).to(3.6, y);
  pen.strokeOutlined('#60C5FF', 1.1);
};

/**
 * Clock and score on the left; the connection and the player's own kills, deaths and assists on the right.
 */
export function drawScoreboard({ pen, hud, snapshot }: HudFrame): void {
  const rect = hud.layout.rects.find(({ id }) => id === 'scoreboardBtn');
  if (!rect) return;
  const { dp } = hud.layout.screen;
  const w = pen.inDp(rect.w);
  const h = pen.inDp(rect.h) + 2;
  const divider = 0.38 * w;
  const upper = 0.3 * h;
  const lower = 0.72 * h;
  // With the two extra dp of height, the strip reaches one dp beyond the button above and below.
  // Close to the top of the screen it stays one dp inside instead.
  pen.at(rect.x, Math.max(dp(1), rect.y - dp(1)), rect.opacity);
  pen.rect(-6, 0, w + 10, h).fill(pen.linear(-6, 0, w + 4, 0, BAND));
  pen
    .from(divider, 5)
    .to(divider, h - 5)
    .stroke('rgba(226, 238, 255, 0.18)', 0.75);

  const middle = 0.48 * divider;
  pen.font(8.5, 9).outlinedText(clockText(snapshot), middle, upper, WHITE);
  if (snapshot.modeId === 'royale')
    pen.font(9.5, 10.5).outlinedText(survivorsText(snapshot), middle, lower, '#FDE68A');
  else {
    pen.font(11, 12.5).outlinedText(String(snapshot.blueKills ?? 0), middle - 6.5, lower, '#4FC3FF', 'right');
    // Uses the font of the blue count. The two counts are aligned toward the middle, so longer
    // numbers grow away from the "vs" and do not run into it.
    pen.outlinedText(String(snapshot.redKills ?? 0), middle + 6.5, lower, '#FF5C5C', 'left');
    pen.font(7.2, 7.8).outlinedText('vs', middle, lower, '#CBD5E1');
  }

  // Turns a share of the right block into a position. With w = 200 the divider is at 76, so a
  // share of 0.5 gives 80 + 0.5 * 120 = 140.
  const across = (share: number) => divider + 4 + share * (w - divider - 4);
  drawLink(pen, snapshot, { x: across(0.44), y: upper, showFps: hud.displayConfig.showFps });
  // Set again because drawLink leaves its own smaller font on the pen.
  pen.font(8, 8.6);
  for (const { of, at, glyph } of TALLIES) {
    const x = across(at) - 4.2;
    pen.stamp(x, lower, GLYPH_REACH, glyph);
    pen.outlinedText(String(snapshot.self?.[of] ?? 0), x + 3.6, lower + 0.3, WHITE, 'left');
  }
  pen.stamp(across(0.84), lower, GLYPH_REACH, paintMenuGlyph);
}

function clockText({ matchTimeSec = 0, modeId, royaleZone }: TouchHudSnapshot): string {
  const clock = clockOf(matchTimeSec);
  // The phase index counts from zero, so index 0 is shown as circle 1.
  return modeId === 'royale' && royaleZone ? `${clock} 第${royaleZone.phaseIndex + 1}圈` : clock;
}

function survivorsText({ rosterHeroes, units }: TouchHudSnapshot): string {
  const heroes = rosterHeroes?.length ? rosterHeroes : units.filter(({ kind }) => kind === 'hero');
  // An empty list is shown as 0/1 rather than 0/0.
  return `存活 ${heroes.filter(({ alive }) => alive).length}/${Math.max(1, heroes.length)}`;
}

function drawLink(
  pen: HudPen,
  snapshot: TouchHudSnapshot,
  { x, y, showFps }: { x: number; y: number; showFps: boolean },
): void {
  const { networkQuality, rttMs = 0, fps = 0, isLocalSession } = snapshot;
  const isReconnecting = networkQuality?.state === 'reconnecting';
  // Estimated from the round trip if no quality was reported: 79 ms is good, 80 ms fair and 150 ms
  // critical. "poor" can only come from a report.
  const level = networkQuality?.level ?? (rttMs < 80 ? 'good' : rttMs < 150 ? 'fair' : 'critical');
  const color = LINK_COLORS[isReconnecting ? 'critical' : level];
  const status = isLocalSession ? '本地' : isReconnecting ? '重连中' : `${Math.round(rttMs)}ms`;
  pen.font(7.2, 7.8);
  if (!showFps) {
    pen.outlinedText(status, x, y, color);
    return;
  }
  pen
    .outlinedText(`FPS ${Math.round(fps)}`, x - 2, y, '#E2E8F0', 'right')
    .outlinedText(status, x + 11, y, color, 'left');
  // The bars stand on a common base line at y + 2.8. All of them are drawn at any quality, which
  // shows in their colour alone.
  for (const [index, tall] of SIGNAL_BARS.entries())
    pen.rect(x + 3 + 2.1 * index, y + 2.8 - tall, 1.3, tall).fill(color);
}
