import { FullCooldowns } from '#client/touch-hud/draw/buttons/full-cooldowns';
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import { OVER_SEC } from '#shared/view/self-hero-hud-detail';

/** What a button shows of its cooldown. Each slot has one record, which is updated every frame. */
export interface CooldownDial {
  /** Both are 0 when the slot is ready. */
  remainSec: number;
  fullSec: number;
  /** When the last cooldown ended. */
  readyAtMs: number;
}

/**
 * The longest normal interval between snapshots. When none arrives for longer, the match is paused and the
 * dials stop as well.
 */
const LONGEST_PREDICTION_SEC = 0.25;

/**
 * Snapshots report cooldowns a few times a second. In between, the dials count down by themselves so that
 * they move smoothly.
 */
export class CooldownDials {
  private readonly full = new FullCooldowns();
  private readonly dials: (CooldownDial & { reportedSec: number; reportedAtMs: number })[] = [];

  read({ hud, snapshot: { self }, rules: mode, nowMs }: HudFrame, slot: number): CooldownDial {
    this.dials[slot] ??= { remainSec: 0, fullSec: 0, readyAtMs: -Infinity, reportedSec: 0, reportedAtMs: 0 };
    const dial = this.dials[slot];
    const reportedSec = self?.cooldownsSec[slot] ?? 0;
    if (reportedSec !== dial.reportedSec) dial.reportedAtMs = nowMs;
    dial.reportedSec = reportedSec;
    const { localSpells } = hud;
    dial.fullSec = self ? this.full.resolveSlotMaxCooldown(self, slot, { localSpells, mode }) : 0;
    if (dial.fullSec === 0 && dial.remainSec > 0) dial.readyAtMs = nowMs;
    // The last moment of a cooldown is only shown as over when a snapshot says so. Otherwise a button could
    // look ready while a press would still be refused.
    const sinceReportSec = Math.min(LONGEST_PREDICTION_SEC, (nowMs - dial.reportedAtMs) / 1000);
    dial.remainSec = dial.fullSec > 0 ? Math.max(OVER_SEC, reportedSec - sinceReportSec) : 0;
    return dial;
  }
}
