/*
 * Turns the kill feed into banners that pop in, stay for a while and fade out near the top of the
 * screen. In each frame the new entries join a queue, the queue yields the current banner, and its
 * age sets the opacity and zoom. One ranking decides which entry is dropped, which is shown next
 * and which gets the larger golden style. The queue and the running banner live in a KillBanners
 * object, which the caller must keep between frames.
 */
import { atTopCenter, type HudFrame } from '#client/touch-hud/draw/hud-frame';
import { hudIconUrl } from '#client/touch-hud/draw/hud-pictures';
import { drawCircularPortrait, drawEmblem } from '#client/touch-hud/draw/round-pictures';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';
import { monogramOf } from '#shared/text/text-lengths';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

const BANNER_MS = 2500;
const FADE_MS = 400;
const POP_MS = 250;
const MAX_WAITING = 4;
const BIG_PRIORITY = 5;
const HEIGHT = 40;
const FACE_R = 15;
const MULTI_KILLS = ['双杀', '三杀', '四杀', '五杀'];
const GOOD = { accent: '#5DF2F5', plate: '16, 62, 66', nameless: '我' };
const BAD = { accent: '#FF7B73', plate: '112, 28, 30', nameless: '敌' };
/** In place of an unknown killer if no hero got the kill. */
const NOBODY = '×';
const KILLER_GROUNDS = { blue: '#1D4ED8', red: '#B91C1C', neutral: '#475569' };
const MONSTER_GROUNDS = { baron: '#6B21A8', dragon: '#B45309' };

/**
 * Shows one banner at a time, each for its full duration. Of the waiting ones, the most important comes
 * first.
 */
export class KillBanners {
  /**
   * Ids must rise through the feed. Entries up to this id count as seen, so a feed that is passed
   * again in every frame adds nothing twice.
   */
  private lastBannerId = 0;
  private readonly bannerQueue: KillFeedEntry[] = [];
  private activeBanner: { item: KillFeedEntry; startMs: number } | null = null;

  /** Adds new entries of the kill feed, and returns the banner to show now. */
  step(killFeed: readonly KillFeedEntry[], nowMs: number): KillBanners['activeBanner'] {
    for (const entry of killFeed) {
      if (entry.id <= this.lastBannerId) continue;
      this.lastBannerId = entry.id;
      this.bannerQueue.push(entry);
    }
    // Drops at most one entry per call, before the next banner is chosen: of the priorities 2, 3,
    // 2, 6, 9 the first 2 goes, and 9 is the next to be shown.
    if (this.bannerQueue.length > MAX_WAITING) this.takeOut(Math.min);
    if (this.activeBanner && nowMs - this.activeBanner.startMs >= BANNER_MS) this.activeBanner = null;
    if (!this.activeBanner && this.bannerQueue.length > 0)
      this.activeBanner = { item: this.takeOut(Math.max), startMs: nowMs };
    return this.activeBanner;
  }

  /** Removes the earliest entry with that priority. */
  private takeOut(extreme: (...priorities: number[]) => number): KillFeedEntry {
    // The queue must not be empty here, which both calls in `step` ensure.
    const priorities = this.bannerQueue.map(bannerPriority);
    return this.bannerQueue.splice(priorities.indexOf(extreme(...priorities)), 1)[0]!;
  }
}

/**
 * The checks run from the highest rank down, so the best deed counts: a dragon with a double kill
 * ranks 6, not 5.
 */
function bannerPriority({
  kind,
  multiKill,
  isAce,
  isLegendary,
  isFirstBlood,
  isShutdown,
}: KillFeedEntry): number {
  if (multiKill >= 5) return 9;
  if (multiKill === 4) return 8;
  if (multiKill === 3 || isAce || isLegendary) return 7;
  if (kind === 'baron' || multiKill === 2) return 6;
  if (kind === 'dragon' || isFirstBlood) return 5;
  if (isShutdown) return 4;
  return kind === 'tower' ? 3 : 2;
}

export function drawKillFeed(frame: HudFrame, banners: KillBanners): void {
  const { pen, hud, snapshot, nowMs } = frame;
  const banner = banners.step(snapshot.killFeed, nowMs);
  if (!banner) return;
  const { item } = banner;
  const ageMs = nowMs - banner.startMs;
  const isTower = item.kind === 'tower';
  // For towers and executions the side of the victim decides, otherwise the side of the killer.
  const isGood =
    isTower || item.isExecuted
      ? item.victimTeam !== snapshot.viewerTeam
      : item.killerTeam === snapshot.viewerTeam;
  const { accent, plate, nameless } = isGood ? GOOD : BAD;
  const isBig = bannerPriority(item) >= BIG_PRIORITY;
  const half = (isBig ? 250 : 224) / 2;

  // Below the plate of the target, but not under the panel that tells a dead player when he is back.
  const hasPlate = hud.computeTargetBannerLayout() !== null;
  // With a share of the height, the lower of two places wins: with a plate, a dp scale of 1 and no
  // inset, a screen 400 high gives max(84, 88) = 88.
  const place = isLocalHeroDead(snapshot)
    ? atTopCenter(frame, 70)
    : hasPlate
      ? atTopCenter(frame, 84, 0.22)
      : atTopCenter(frame, 46, 0.18);
  // At an age of 125 ms the zoom is 1 + 0.18 * 0.5 ** 3 = 1.0225, and at 2300 ms the opacity is
  // 200 / 400 = 0.5. The `restore` at the end undoes both.
  place
    .save()
    .fade(Math.min(1, (BANNER_MS - ageMs) / FADE_MS))
    .zoom(1 + 0.18 * Math.max(0, 1 - ageMs / POP_MS) ** 3);
  const faint = `rgba(${plate}, 0.22)`;
  pen.traceChamferRect(-half, -HEIGHT / 2, 2 * half, HEIGHT, 10);
  pen.fill(
    pen.linear(-half, 0, half, 0, [
      [0, faint],
      [0.5, `rgba(${plate}, 0.94)`],
      [1, faint],
    ]),
  );
  // Filling keeps the path, so this still strokes the plate traced above.
  pen.stroke(isBig ? '#F7E094' : accent, isBig ? 1.8 : 1.2);

  const ink = isBig ? '#FEF08A' : '#F8FAFC';
  pen.cross(0, -7, 6).stroke(ink, 1.6);
  pen.font(10, isTower ? 11 : isBig ? 13.5 : 12).outlinedText(bannerLabel(item), 0, 9, ink);

  const x = half - FACE_R - 8;
  const label = monogramOf(item.killerName, 1) || (item.isExecuted ? NOBODY : nameless);
  drawCircularPortrait(frame, {
    heroId: item.killerHeroId,
    x: -x,
    r: FACE_R,
    label,
    ground: KILLER_GROUNDS[item.killerTeam],
  });
  // After the shift the origin is the centre of the victim's face, 102 dp right of the middle on a
  // big banner and 89 dp on a small one.
  pen.circle(-x, 0, FACE_R).stroke(accent, 2).shift(x, 0);
  drawVictim(frame, item);
  pen.restore();
}

function bannerLabel({ label, multiKill, isFirstBlood, isShutdown }: KillFeedEntry): string {
  const deed = isFirstBlood ? '第一滴血' : isShutdown ? '终结' : '击败';
  // Two kills give index 0, and more than five still read as five. A single kill gives index -1,
  // which finds nothing, so the deed is used.
  return label || (MULTI_KILLS[Math.min(multiKill, 5) - 2] ?? deed);
}

function drawVictim(
  frame: HudFrame,
  { kind, epicKind, victimTeam, victimHeroId, victimName }: KillFeedEntry,
): void {
  const { pen, snapshot } = frame;
  const isMonster = kind === 'dragon' || kind === 'baron';
  const face = { heroId: victimHeroId, r: FACE_R, label: monogramOf(victimName, 1) };
  if (kind === 'tower') {
    const b = FACE_R / 2;
    pen.circle(0, 0, FACE_R).fill('rgba(8, 14, 26, 0.92)');
    pen
      .from(0, -1.4 * b)
      .to(b, -0.4 * b)
      .to(0.7 * b, 1.1 * b)
      .to(-0.7 * b, 1.1 * b)
      .to(-b, -0.4 * b);
    pen.fill(victimTeam === snapshot.viewerTeam ? '#7DD3FC' : '#FDA4AF');
  } else if (isMonster) {
    const ground = MONSTER_GROUNDS[kind];
    pen.circle(0, 0, FACE_R).fill(ground);
    // If no emblem was drawn, a round face with the victim's monogram takes its place on the same
    // ground.
    if (!drawEmblem(frame, hudIconUrl('objectives', epicKind ?? kind), { r: FACE_R - 2 }))
      drawCircularPortrait(frame, { ...face, ground });
  } else
    drawCircularPortrait(frame, {
      ...face,
      ground: victimTeam === 'blue' ? '#1E3A8A' : '#7F1D1D',
      dimmed: true,
    });
  pen.circle(0, 0, FACE_R).stroke(isMonster ? '#FDE047' : '#94A3B8', 1.6);
}
