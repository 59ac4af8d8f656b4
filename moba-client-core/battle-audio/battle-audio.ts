import { AnnouncerQueue } from '#client/battle-audio/announcer-queue';
import type { VoiceHandle } from '#client/battle-audio/battle-audio-synth';
import { BattleMusic } from '#client/battle-audio/battle-music';
import {
  playBroadcastStinger,
  playStadiumCheer,
  type StingerKind,
} from '#client/battle-audio/broadcast-sounds';
import { HeroVoices } from '#client/battle-audio/hero-voices';
import { PlacedEffects } from '#client/battle-audio/placed-effects';
import { prewarmedUrls } from '#client/battle-audio/prewarmed-sounds';
import { type AudioVolumes, SoundDesk, type SoundPlatform } from '#client/battle-audio/sound-desk';
import { cancelSpeech } from '#client/sound/speech';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';

export interface BattleAudioOptions {
  synthEnabled?: boolean;
  locale?: Locale;
  bundledAudioIds?: readonly string[];
}

/** All sounds of a battle: music, effects, heroes, the announcer and the commentators. No method throws. */
export class BattleAudio {
  private readonly desk: SoundDesk;
  private readonly music: BattleMusic;
  private readonly effects: PlacedEffects;
  private readonly announcer: AnnouncerQueue;
  private readonly heroes: HeroVoices;
  private suppressAnnouncer = false;
  private casterAudioAvailable = true;

  constructor(platform: SoundPlatform, baseUrl = '/assets/audio', options: BattleAudioOptions = {}) {
    this.desk = new SoundDesk(platform, baseUrl, options.synthEnabled ?? true);
    this.music = new BattleMusic(this.desk);
    this.effects = new PlacedEffects(this.desk);
    this.announcer = new AnnouncerQueue(this.desk, this.effects);
    this.heroes = new HeroVoices(this.desk, this.announcer);
    this.setLocale(options.locale ?? DEFAULT_LOCALE);
    this.registerBundledAudio(options.bundledAudioIds ?? []);
  }

  // ---------------------------------------------------------------- life

  /** Browsers allow sound only after the player's first action. */
  unlock(): boolean {
    return this.desk.synth?.unlock() ?? false;
  }

  isAudioUnlocked(): boolean {
    return this.desk.synth?.isUnlocked() ?? false;
  }

  /** Called every frame. */
  update(): void {
    this.announcer.pump();
  }

  setBackgroundSuspended(isSuspended: boolean): void {
    this.desk.isResting = isSuspended;
    if (isSuspended) this.silenceVoices();
    this.music.applyLevels();
    this.desk.synth?.setBackgroundSuspended(isSuspended);
  }

  dispose(): void {
    this.desk.isResting = true;
    this.music.stop();
    this.silenceVoices();
    this.desk.synth?.dispose();
  }

  // ---------------------------------------------------------------- files

  registerBundledAudio(ids: readonly string[]): void {
    this.desk.files.register(ids);
  }

  /** Music that started without its file switches to the file. */
  registerManifest(manifest: unknown): void {
    this.desk.files.registerManifest(manifest);
    this.music.catchUp();
  }

  prewarmBattleAudio(localHeroId: string | undefined, heroIds: readonly string[] = []): void {
    for (const url of prewarmedUrls(this.desk.files, localHeroId, heroIds))
      this.desk.synth?.preloadBuffer(url);
  }

  // ---------------------------------------------------------------- settings

  /** The language for all later voice lines. */
  setLocale(locale: Locale): void {
    this.desk.files.locale = locale;
  }

  getLocale(): Locale {
    return this.desk.files.locale;
  }

  /** Music and ambience change immediately. Other sounds keep their volume, but muting ends what is being said. */
  setVolumes(volumes: Partial<AudioVolumes>): void {
    const wasMuted = this.desk.volumes.muted;
    Object.assign(this.desk.volumes, volumes);
    this.music.applyLevels();
    if (this.desk.volumes.muted) {
      this.silenceVoices();
      this.desk.synth?.stopAllCasterBuffers();
      cancelSpeech();
    } else if (wasMuted) this.music.catchUp();
  }

  getVolumes(): AudioVolumes {
    return { ...this.desk.volumes };
  }

  /** Left and right depend on the picture, so they rotate with the camera. */
  setListenerPosition(x: number, y: number, yawRad = 0): void {
    this.effects.moveListener(x, y, yawRad);
  }

  setReplayPlaybackRate(rate: number): void {
    this.desk.playbackRate = rate;
    if (this.desk.isHushed) this.silenceVoices();
  }

  // ---------------------------------------------------------------- music

  playBgm(bgmId: string, fadeSec = 0.9): void {
    this.music.play(bgmId, fadeSec);
  }

  stopBgm(): void {
    this.music.stop();
  }

  getActiveBgmId(): string | undefined {
    return this.music.currentBgmId;
  }

  startAmbience(id = 'ambience_rift', fadeSec = 1.6): void {
    this.music.startAmbience(id, fadeSec);
  }

  stopAmbience(fadeSec = 0.4): void {
    this.music.stopAmbience(fadeSec);
  }

  pauseBgm(): void {
    this.music.setPaused(true);
  }

  resumeBgm(): void {
    this.music.setPaused(false);
    if (!this.desk.volumes.muted) this.unlock();
  }

  // ---------------------------------------------------------------- effects and voices

  /** Without a position, it is equally loud wherever the camera is. */
  playSfx(cue: string, at?: Vec2, gain = 1): void {
    this.effects.play(cue, at, gain);
  }

  /** Returns whether the line was started. With `force`, it does not wait for other lines. */
  playHeroVo(heroId: string, line: string, force = false): boolean {
    return this.heroes.play(heroId, line, force);
  }

  stopActiveHeroVo(): void {
    this.heroes.stop();
  }

  enqueueAnnouncement(id: string, priority: number, textOverride?: string): void {
    if (!this.isAnnouncerSuppressed()) this.announcer.enqueue(id, priority, textOverride);
  }

  isAnnouncerSpeaking(): boolean {
    return this.announcer.isSpeaking();
  }

  // ---------------------------------------------------------------- broadcasts

  /** The announcer is silent while commentators are speaking. */
  setSuppressAnnouncer(isSuppressed: boolean): void {
    this.suppressAnnouncer = isSuppressed;
    if (this.isAnnouncerSuppressed()) this.announcer.silence();
  }

  setCasterAudioAvailable(isAvailable: boolean): void {
    this.casterAudioAvailable = isAvailable;
    if (this.isAnnouncerSuppressed()) this.announcer.silence();
  }

  isAnnouncerSuppressed(): boolean {
    return this.suppressAnnouncer && this.casterAudioAvailable;
  }

  getCasterPlaybackReadiness(): 'muted' | 'locked' | 'ready' {
    if (this.getCasterLevel() === 0) return 'muted';
    return this.desk.synth?.isAwaitingGesture() ? 'locked' : 'ready';
  }

  /** For commentators who speak with the platform's voice, which does not pass through the mix. */
  getCasterLevel(): number {
    const { muted, master, announcer } = this.desk.volumes;
    return muted ? 0 : master * Math.max(0.55, announcer);
  }

  /** For code that decodes its own voice files. */
  getAudioContext(): AudioContext | undefined {
    return this.desk.synth?.getAudioContext();
  }

  playCasterBuffer(buffer: AudioBuffer, gain = 1, casterId?: string): VoiceHandle | undefined {
    const level = this.getCasterLevel();
    if (level === 0) return undefined;
    return this.desk.synth?.playCasterBuffer({
      buffer,
      casterId,
      gain: clamp(level * gain, 0.1, 1.35),
    });
  }

  playStadiumCheer(scale = 1): void {
    const level = this.desk.levelOf('sfx');
    if (level > 0)
      this.desk.synth?.play((graph) => playStadiumCheer(graph, Math.max(0.12, 0.42 * level * scale)));
  }

  playBroadcastStinger(kind: StingerKind): void {
    const level = this.desk.levelOf('sfx');
    if (level > 0) this.desk.synth?.play((graph) => playBroadcastStinger(graph, kind, Math.max(0.25, level)));
  }

  /** The complete mix for a recording. It does not contain the platform's speech synthesis. */
  getCaptureStream(): MediaStream | undefined {
    return this.desk.synth?.getCaptureStream();
  }

  private silenceVoices(): void {
    this.heroes.stop();
    this.announcer.silence();
  }
}
