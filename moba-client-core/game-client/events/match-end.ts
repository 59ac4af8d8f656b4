import { RESULT_PRIORITY } from '#client/battle-audio/announcer-choice';
import type { GameClient } from '#client/game-client/game-client';
import type { PlatformTimer } from '#shared/platform/platform-adapter';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const NEXUS_SHAKE = { metres: 0.65, sec: 0.45 };
/** The hero speaks after the announcer, who takes longer in English. */
const VICTORY_LINE_MS = 1350;
const VICTORY_LINE_RETRY_MS = 150;

/** The end of a match: the nexus collapses, the winners celebrate, and the announcer speaks. */
export class MatchEnd {
  /** Each collapses only once, even if its end is reported repeatedly. */
  readonly collapsedNexusIds = new Set<number>();
  private voiceTimer: PlatformTimer;

  constructor(private readonly client: GameClient) {}

  play({ winner, reason }: MatchOverInfo): void {
    if (!winner) return;
    const { client } = this;
    const { audio, platform } = client;
    const nexus = client.latestUnits.find(({ kind, team }) => kind === 'nexus' && team !== winner);
    if (nexus && reason !== 'surrender') this.collapseNexus(nexus, 'nexus_explode');
    client.units.triggerVictoryAnimation(winner);
    client.forceHudPublishNextFrame = true;

    const { viewerTeam, isSpectate } = client.getAudience();
    const outcome = isSpectate || winner === viewerTeam ? 'victory' : 'defeat';
    audio.stopBgm();
    audio.stopAmbience();
    audio.playSfx(outcome);
    audio.enqueueAnnouncement(isSpectate ? `${winner}_victory` : outcome, RESULT_PRIORITY);
    const heroId = client.getLocalHeroRenderState()?.heroId;
    if (!heroId || isSpectate || outcome !== 'victory') return;
    platform.clearTimeout(this.voiceTimer);
    this.voiceTimer = platform.setTimeout(() => this.cheer(heroId), VICTORY_LINE_MS);
  }

  dispose(): void {
    this.client.platform.clearTimeout(this.voiceTimer);
  }

  /** Called for the end of the match or for a frame without the nexus, whichever comes first. */
  collapseNexus(nexus: InterpolatedUnit, sound: 'nexus_explode' | 'tower_fall'): void {
    const { audio, camera, units, vfx } = this.client;
    if (this.collapsedNexusIds.has(nexus.id)) return;
    this.collapsedNexusIds.add(nexus.id);
    units.markUnitDead(nexus.id);
    vfx.spawnTowerCollapseVfx(nexus.x, nexus.y, nexus.team, 'nexus');
    camera.addScreenShake(NEXUS_SHAKE.metres, NEXUS_SHAKE.sec);
    audio.playSfx(sound, nexus);
  }

  private cheer(heroId: string): void {
    const { audio, platform } = this.client;
    if (audio.isAnnouncerSpeaking())
      this.voiceTimer = platform.setTimeout(() => this.cheer(heroId), VICTORY_LINE_RETRY_MS);
    else audio.playHeroVo(heroId, 'victory', true);
  }
}
