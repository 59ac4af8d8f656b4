import { nothing } from '#client/game-client/ports/nothing';
import type { PlayTeam, Team, Vec2 } from '#core/model/basics';
import type { Locale } from '#shared/text/locale';

/** Music, effects, the heroes' voices and the announcer. No operation fails. */
export interface BattleSound {
  /** Browsers stay silent until the player's first gesture. */
  unlock(): void;
  /** Each from 0 to 1. */
  setVolumes(volumes: Record<SoundChannel, number>): void;
  /** The language of later voice lines. */
  setLocale(locale: Locale): void;
  /** The list of sound files that the release has, as it was read. */
  registerManifest(manifest: object): void;
  prewarmBattleAudio(localHeroId: string | undefined, heroIds: readonly string[]): void;
  playBgm(id: string): void;
  stopBgm(): void;
  startAmbience(id: string): void;
  stopAmbience(): void;
  playSfx(cue: string, at?: Vec2): void;
  /** Answers whether the line started. A forced one does not wait for its turn. */
  playHeroVo(heroId: string, line: string, force?: boolean): boolean;
  /** Of two lines that are due, the one of higher priority is heard. */
  enqueueAnnouncement(id: string, priority: number): void;
  /** The announcer chooses its own words for these. */
  announceKill(facts: KillAnnouncementFacts): void;
  announceStructure(facts: StructureFacts & { isInhibitor: boolean; isFirstTower: boolean }): void;
  announceInhibitorRespawn(facts: StructureFacts & { stage: 'soon' | 'respawned' }): void;
  playBroadcastStinger(kind: 'highlight'): void;
  setListenerPosition(x: number, y: number): void;
  setReplayPlaybackRate(rate: number): void;
  update(): void;
  dispose(): void;
}

type SoundChannel = 'master' | 'bgm' | 'sfx' | 'voice' | 'announcer' | 'ui' | 'ambient' | 'ping';

/** To whom the announcer speaks. */
export interface Audience {
  viewerTeam: PlayTeam;
  isSpectate: boolean;
}

export interface KillAnnouncementFacts extends Audience {
  localHeroId: number;
  killerId: number;
  killerTeam?: Team;
  killerIsHero: boolean;
  victimId: number;
  victimTeam: Team;
  multiKill: number;
  streak: number;
  isFirstBlood: boolean;
  isShutdown: boolean;
  isExecuted: boolean;
  isAce: boolean;
}

interface StructureFacts extends Audience {
  /** Its owner. */
  structureTeam: Team;
}

export const SILENCE: BattleSound = {
  unlock: nothing,
  setVolumes: nothing,
  setLocale: nothing,
  registerManifest: nothing,
  prewarmBattleAudio: nothing,
  playBgm: nothing,
  stopBgm: nothing,
  startAmbience: nothing,
  stopAmbience: nothing,
  playSfx: nothing,
  playHeroVo: () => false,
  enqueueAnnouncement: nothing,
  announceKill: nothing,
  announceStructure: nothing,
  announceInhibitorRespawn: nothing,
  playBroadcastStinger: nothing,
  setListenerPosition: nothing,
  setReplayPlaybackRate: nothing,
  update: nothing,
  dispose: nothing,
};
