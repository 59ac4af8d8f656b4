import type { GameClient } from '#client/game-client/game-client';
import { isWithin } from '#core/kernel/geometry';
import { getModeRules } from '#core/map/mode-rules';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Players who join later than this do not hear the opening lines. */
const OPENING_GRACE_SEC = 5;
const OPENING_PRIORITY = 4;
const SIEGE_WARNING = { everyMs: 40_000, priority: 4, unseenBeyond: 2000 };
/** How long a hero's line waits for the announcer to finish. */
const LINE_PATIENCE_MS = 3500;

/**
 * Sounds that are not caused by single events: music, opening lines, warnings, and
 * remarks of the player's hero.
 */
export class Soundtrack {
  /** Set while the player changes the volume of the music. */
  isHeardInPauses = false;
  private isPaused = false;
  private readonly lastSiegeWarningMs = new Map<string, number>();
  private readonly openingLines: { id: string; atSec: number }[];
  private waitingLine: { heroId: string; line: string; untilMs: number } | undefined;
  private readonly listeners = new AbortController();

  constructor(private readonly client: GameClient) {
    const mode = getModeRules(client.modeId);
    // On the training ground, the minions wait until the player calls them.
    const firstWaveSec = mode.isTrainingMode ? Number.POSITIVE_INFINITY : mode.firstWaveSec;
    this.openingLines = [
      { id: 'welcome', atSec: 1 },
      { id: 'thirty_seconds_to_minions', atSec: firstWaveSec - 30 },
      { id: 'minions_spawned', atSec: firstWaveSec },
    ].filter(({ atSec }) => atSec > 0);
    const rest = () => client.audio.setBackgroundSuspended(document.hidden);
    globalThis.document?.addEventListener?.('visibilitychange', rest, { signal: this.listeners.signal });
  }

  start(): void {
    this.client.audio.setBackgroundSuspended(globalThis.document?.hidden === true);
    this.client.audio.playBgm('battle_normal');
    this.client.audio.startAmbience();
  }

  /** Called every frame, after the camera has moved. */
  step(): void {
    const { audio, camera } = this.client;
    const { x, y } = camera.getFocusCore();
    audio.setListenerPosition(x, y, camera.yawRad);
    audio.update();
    this.pauseWithPicture();
    this.announceOpening();
    this.sayWaitingLine();
  }

  /** Warns a team now and then that its structure is attacked, unless the player is looking at it. */
  noteSiege(structure: InterpolatedUnit): void {
    const { audio, camera, platform } = this.client;
    const { viewerTeam, isSpectate } = this.client.getAudience();
    if (
      isSpectate ||
      structure.team !== viewerTeam ||
      isWithin(structure, camera.getFocusCore(), SIEGE_WARNING.unseenBeyond)
    )
      return;
    if (platform.now() - (this.lastSiegeWarningMs.get(structure.kind) ?? -Infinity) < SIEGE_WARNING.everyMs)
      return;
    this.lastSiegeWarningMs.set(structure.kind, platform.now());
    audio.enqueueAnnouncement(`${structure.kind}_under_attack`, SIEGE_WARNING.priority);
  }

  /** The line waits for the announcer's line about the same event. */
  say(heroId: string, line: string): void {
    this.waitingLine = { heroId, line, untilMs: this.client.platform.now() + LINE_PATIENCE_MS };
  }

  dispose(): void {
    this.listeners.abort();
  }

  /** The picture may be that of the match, or of an instant replay while the match waits. */
  private pauseWithPicture(): void {
    const { audio, session } = this.client;
    const isPaused = session.pace === 0 && !this.isHeardInPauses;
    if (isPaused === this.isPaused) return;
    this.isPaused = isPaused;
    if (isPaused) audio.pauseBgm();
    else audio.resumeBgm();
  }

  private announceOpening(): void {
    const [next] = this.openingLines;
    if (!next) return;
    const lateSec = this.client.session.getMatchTimeSec() - next.atSec;
    if (lateSec < 0) return;
    this.openingLines.shift();
    if (lateSec < OPENING_GRACE_SEC) this.client.audio.enqueueAnnouncement(next.id, OPENING_PRIORITY);
  }

  private sayWaitingLine(): void {
    const { audio, platform, session } = this.client;
    if (!this.waitingLine || audio.isAnnouncerSpeaking()) return;
    const { heroId, line, untilMs } = this.waitingLine;
    this.waitingLine = undefined;
    // After the match, the hero only cheers.
    if (platform.now() < untilMs && !session.getWinner()) audio.playHeroVo(heroId, line);
  }
}
