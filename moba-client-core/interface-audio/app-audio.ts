import { type BusVolumes, InterfaceMix } from '#client/interface-audio/interface-mix';
import { NAMED_CUES, type NamedCue, type Tone, tonesOf } from '#client/interface-audio/named-cues';
import { urlOfPath, type VoiceLinePlayback, VoicePlayback } from '#client/interface-audio/voice-playback';
import { attempt, createAudioContext, switchContext } from '#client/sound/audio-context';
import { channelOfCue, normalizeSfxCue } from '#client/sound/sound-cues';
import { type ListedFile, readVoiceManifest, VOICE_MANIFEST_URL } from '#client/sound/voice-manifest';
import { clamp } from '#core/kernel/geometry';
import { ANNOUNCER_LINES, announcerVoicePath, heroVoicePath } from '#shared/social/announcer-lines';
import type { Locale } from '#shared/text/locale';
import { spokenHeroLine, VOICE_LINE_FALLBACKS } from '#shared/voice/hero-voice-lines';
import { HERO_ID_ALIASES } from '#shared/world/hero-lookup';

const CORE_UI_SFX = [
  'ui_click',
  'ui_queue_start',
  'ui_match_found',
  'ui_match_accept',
  'ui_countdown_tick',
  'ui_draft_your_turn',
  'ui_draft_lock',
  'ui_draft_ban',
];
const CHANNELS = ['master', 'bgm', 'sfx', 'voice', 'announcer', 'ui', 'ping'] as const;
const INAUDIBLE = 0.005;

/**
 * All sounds outside the battle view. Sounds that the manifest lists are played from files, all others are
 * generated. Requested music starts as soon as possible. No method throws.
 */
export class AppAudioEngine {
  private readonly volumes: BusVolumes = {
    master: 0.85,
    bgm: 0.65,
    sfx: 0.85,
    voice: 0.92,
    announcer: 0.95,
    ui: 0.85,
    ping: 0.85,
    muted: false,
  };
  private readonly voices = new VoicePlayback(this, this.volumes);
  private mix: InterfaceMix | undefined;
  private sfxUrls = new Map<string, string>();
  private bgmUrls = new Map<string, string>();
  private manifestLoad: Promise<void> | undefined;
  private desiredBgmId: string | undefined;
  private draftVoTimer: ReturnType<typeof setTimeout> | undefined;
  private disposed = false;
  private backgroundSuspended = false;
  /**
   * The number of effects played so far, so that callers can tell whether another sound was played meanwhile.
   */
  effectsPlayed = 0;

  // ---------------------------------------------------------------- life

  /** Must be called during an action of the player. */
  unlock(): void {
    if (this.ensureMix()?.ctx.state === 'running') this.catchUp();
  }

  setBackgroundSuspended(isSuspended: boolean): void {
    if (this.disposed || isSuspended === this.backgroundSuspended) return;
    this.backgroundSuspended = isSuspended;
    if (isSuspended) this.voices.stop();
    if (!this.mix) return;
    if (isSuspended) void switchContext(this.mix.ctx, 'suspend');
    else this.ensureMix();
  }

  dispose(): void {
    this.disposed = true;
    this.volumes.muted = true;
    clearTimeout(this.draftVoTimer);
    this.stopBgm();
    this.voices.stop();
    if (this.mix) void switchContext(this.mix.ctx, 'close');
    this.mix = undefined;
  }

  // ---------------------------------------------------------------- settings

  setBusVolumes(volumes: Partial<BusVolumes>): void {
    if (this.disposed) return;
    for (const channel of CHANNELS)
      this.volumes[channel] = clamp(volumes[channel] ?? this.volumes[channel], 0, 1);
    this.volumes.muted = volumes.muted ?? this.volumes.muted;
    attempt(() => this.mix?.applyBusGains());
    this.voices.applyVolume();
    if (this.volumes.muted) this.voices.stop();
    this.startRequestedMusic();
  }

  /** In percent. */
  setVolume(master: number, sfx: number): void {
    this.setBusVolumes({ master: master / 100, sfx: sfx / 100 });
  }

  /** Returns whether the sound is now off. */
  toggleMute(): boolean {
    this.setBusVolumes({ muted: !this.volumes.muted });
    return this.volumes.muted;
  }

  isMuted(): boolean {
    return this.volumes.muted;
  }

  setVoiceLocale(locale: Locale): void {
    this.voices.locale = locale;
  }

  getVoiceLocale(): Locale {
    return this.voices.locale;
  }

  // ---------------------------------------------------------------- files

  /** Loads the manifest once. If that fails, it counts as empty. */
  syncVoiceManifest(): Promise<void> {
    this.manifestLoad ??= fetch(VOICE_MANIFEST_URL)
      .then((reply) => (reply.ok ? reply.json() : undefined))
      .catch(() => undefined)
      .then((manifest) => this.loadVoiceManifestData(manifest));
    return this.manifestLoad;
  }

  loadVoiceManifestData(manifest: unknown): void {
    const { voices, sfx, bgm } = readVoiceManifest(manifest);
    const urlsOf = (files: ListedFile[]) => new Map(files.map(({ id, path }) => [id, urlOfPath(path)]));
    this.manifestLoad ??= Promise.resolve();
    this.voices.bundledPaths = new Set(voices.map(({ path }) => path));
    this.sfxUrls = urlsOf(sfx);
    this.bgmUrls = urlsOf(bgm);
    this.catchUp();
  }

  hasBundledSfx(id: string): boolean {
    return this.sfxUrls.has(id);
  }

  hasBundledBgm(id: string): boolean {
    return this.bgmUrls.has(id);
  }

  // ---------------------------------------------------------------- music

  playBgm(id: string): void {
    this.desiredBgmId = id;
    this.startRequestedMusic();
  }

  stopBgm(): void {
    this.desiredBgmId = undefined;
    this.startRequestedMusic();
  }

  duckBgm(ms = 2400): void {
    attempt(() => this.mix?.duckMusic(ms));
  }

  // ---------------------------------------------------------------- effects

  /** Returns whether the sound is played, now or when its file has loaded. */
  playSfx(id: string, volume = 0.85, pitchJitter = 0): boolean {
    const { volumes } = this;
    // The bus applies the volume of effects to every channel.
    const channel = channelOfCue(id);
    const gain =
      volume * (channel === 'sfx' ? 1 : Math.min(1.5, volumes[channel] / Math.max(0.05, volumes.sfx)));
    const url = this.sfxUrls.get(id);
    const cue = normalizeSfxCue(id);
    const mix = (url ?? cue) && gain > INAUDIBLE ? this.mixForEffects() : undefined;
    if (!mix) return false;
    this.effectsPlayed++;
    const synthesize = () => cue && attempt(() => mix.cues.play(cue, gain));
    if (url)
      void mix.buffers
        .load(url)
        .then((buffer) => (buffer ? mix.playDecodedSfx(buffer, gain, pitchJitter) : synthesize()));
    else synthesize();
    return true;
  }

  playTone(...tone: Tone): void {
    this.mixForEffects()?.playTone(tone);
  }

  chirp(pitch: number): void {
    this.playTone(520 * pitch, 680 * pitch, 0.14, 'sine', 0.06);
  }

  playAttack(): void {
    this.playNamed(NAMED_CUES.attack);
  }

  playSkill(isUlt = false): void {
    this.playNamed(isUlt ? NAMED_CUES.ult : NAMED_CUES.skill);
  }

  playHit(isCrit = false): void {
    this.playNamed(isCrit ? NAMED_CUES.crit : NAMED_CUES.hit);
  }

  playExplosion(): void {
    this.playNamed(NAMED_CUES.explosion);
  }

  playKill(): void {
    this.playNamed(NAMED_CUES.kill);
  }

  playBuy(): void {
    this.playNamed(NAMED_CUES.buy);
  }

  playVictory(hasWon: boolean): void {
    this.playNamed(hasWon ? NAMED_CUES.victory : NAMED_CUES.defeat);
  }

  playDraftLock(heroId: string): void {
    this.playSfx('ui_draft_lock', 0.9);
    this.sayInAMoment(heroId, 'pick', 110);
  }

  playDraftBan(heroId: string): void {
    this.playSfx('ui_draft_ban', 0.92);
    this.sayInAMoment(heroId, 'ban', 150);
  }

  // ---------------------------------------------------------------- voices

  /** If a `locale` is given, it also applies to later lines. */
  playHeroVoice(
    heroId: string,
    line: string,
    options: { locale?: Locale; bypassCooldown?: boolean } = {},
  ): VoiceLinePlayback {
    const { locale = this.voices.locale, bypassCooldown } = options;
    this.setVoiceLocale(locale);
    const spoken = spokenHeroLine(heroId, line, locale);
    const alias = HERO_ID_ALIASES.get(heroId) ?? heroId;
    const paths = spoken
      ? [heroVoicePath(locale, heroId, line), heroVoicePath(locale, alias, line)]
      : [
          heroVoicePath(locale, alias, line),
          heroVoicePath(locale, alias, VOICE_LINE_FALLBACKS.get(line) ?? line),
        ];
    return this.voices.playBundledOrSpeech({
      text: '',
      pitch: 1,
      rate: 1,
      ...spoken,
      paths,
      channel: 'voice',
      bypassCooldown,
    });
  }

  playAnnouncerCue(key: string, bypassCooldown = false): VoiceLinePlayback {
    const { locale } = this.voices;
    const text = ANNOUNCER_LINES.get(key)?.[locale === 'zh-CN' ? 'zh' : 'en'] ?? '';
    const paths = [announcerVoicePath(locale, key)];
    return this.voices.playBundledOrSpeech({
      paths,
      text,
      pitch: 1,
      rate: 1.06,
      channel: 'announcer',
      bypassCooldown,
    });
  }

  speakAnnouncement(zh: string, en: string): void {
    const text = this.voices.locale === 'zh-CN' ? zh : en;
    this.voices.playBundledOrSpeech({ paths: [], text, pitch: 1, rate: 1.08, channel: 'announcer' });
  }

  private sayInAMoment(heroId: string, line: string, ms: number): void {
    clearTimeout(this.draftVoTimer);
    this.draftVoTimer = setTimeout(() => this.playHeroVoice(heroId, line, { bypassCooldown: true }), ms);
  }

  private playNamed(cue: NamedCue): void {
    this.playSfx(cue.id, cue.volume, cue.jitter);
    if (!this.hasBundledSfx(cue.id)) for (const tone of tonesOf(cue)) this.playTone(...tone);
  }

  private catchUp(): void {
    for (const id of CORE_UI_SFX) {
      const url = this.sfxUrls.get(id);
      if (url) void this.mix?.buffers.load(url);
    }
    this.startRequestedMusic();
  }

  private startRequestedMusic(): void {
    const { mix, desiredBgmId: id } = this;
    if (!id || this.isSilent() || this.volumes.bgm <= INAUDIBLE) attempt(() => mix?.stopMusic());
    else if (mix?.ctx.state === 'running') void mix.playMusic(id, this.bgmUrls.get(id));
  }

  private mixForEffects(): InterfaceMix | undefined {
    return this.volumes.sfx > INAUDIBLE ? this.ensureMix() : undefined;
  }

  private ensureMix(): InterfaceMix | undefined {
    // Before the player's first action, sounds would be delayed and then all play at once.
    const isAllowed = globalThis.navigator?.userActivation?.hasBeenActive !== false;
    if (this.isSilent() || this.backgroundSuspended || !isAllowed) return undefined;
    if (!this.mix) {
      const ctx = createAudioContext();
      this.mix = ctx && attempt(() => new InterfaceMix(ctx, this.volumes));
    }
    if (this.mix && this.mix.ctx.state !== 'running')
      void switchContext(this.mix.ctx, 'resume').then(() => this.catchUp());
    return this.mix;
  }

  private isSilent(): boolean {
    return this.volumes.muted || this.volumes.master <= INAUDIBLE;
  }
}

/** Shared by all screens. The shell sets the volumes and the music, and reports the player's first action. */
export const appAudio = new AppAudioEngine();
