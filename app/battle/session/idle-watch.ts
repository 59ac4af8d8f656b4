import { type AfkWarning, type BattleState, isCutOff, useBattle } from '#app/battle/battle-model';
import { localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { gatesOpenSec, getModeRules } from '#core/map/mode-rules';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { WireCcFlags } from '#shared/wire/wire-enums';

const CHECK_INTERVAL_MS = 250;
const USUAL = { warnSec: 20, limitSec: 30 };
const CONFIGURING = { warnSec: 45, limitSec: 60 };

/** Warns an inactive player before a bot takes over. Uses match time. */
export class IdleWatch {
  /** Undefined until the match has started. */
  private lastActivitySec: number | undefined;
  private readonly timer = setInterval(() => this.check(), CHECK_INTERVAL_MS);

  noteActivity(): void {
    this.lastActivitySec = undefined;
    this.check();
  }

  dispose(): void {
    clearInterval(this.timer);
  }

  private check(): void {
    const battle = useBattle.getState();
    const shown = battle.afkWarning;
    const due = this.warningFor(battle);
    if (due?.remainSec !== shown?.remainSec || due?.isConfigMode !== shown?.isConfigMode) {
      useBattle.setState({ afkWarning: due });
    }
  }

  private warningFor(battle: BattleState): AfkWarning | null {
    const { hud, ready, result } = battle;
    if (!hud || !ready || result || isCutOff(battle) || !isExpectedToAct(hud)) {
      this.lastActivitySec = undefined;
      return null;
    }
    const { matchTimeSec } = hud;
    this.lastActivitySec = Math.min(this.lastActivitySec ?? matchTimeSec, matchTimeSec);
    const isConfigMode = isCommandingWaves(battle);
    const { warnSec, limitSec } = isConfigMode ? CONFIGURING : USUAL;
    const idleSec = matchTimeSec - this.lastActivitySec;
    return idleSec < warnSec ? null : { remainSec: Math.max(1, Math.ceil(limitSec - idleSec)), isConfigMode };
  }
}

/**
 * Whether the player has the panel of the waves open and may change something there. A panel that an absent player
 * left open doesn't count: the match would return the hero whenever the bot walks home. While cut off, nobody
 * commands, so that the match, which forgets those who stay away, is told again afterwards.
 */
export function isCommandingWaves(battle: BattleState): boolean {
  const { panels, hud } = battle;
  if (!panels.has('doctrine') || !hud?.self || isTakenOver(hud) || isCutOff(battle)) return false;
  return hud.self.inBaseDoctrineZone === true && hud.self.entityId === hud.minionDoctrine?.supportHeroId;
}

function isExpectedToAct(hud: HudSnapshot): boolean {
  return (
    hud.matchTimeSec >= gatesOpenSec(getModeRules(hud.modeId)) &&
    localHeroOf(hud)?.alive === true &&
    !isTakenOver(hud)
  );
}

/** Whether a bot is controlling the local hero. */
export function isTakenOver(hud: HudSnapshot): boolean {
  return ((localHeroOf(hud)?.ccFlags ?? 0) & WireCcFlags.AI_TAKEOVER) !== 0;
}
