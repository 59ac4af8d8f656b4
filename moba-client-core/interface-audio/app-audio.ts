/*
 * Decides whether, when and how loud a sound of the screens is played, and hands the playing to an
 * audio graph and to the voice playback. The graph is built on first need, once sound is audible
 * and the player has acted. Effects arriving before that are dropped, while the requested music is
 * remembered and tried again whenever the context resumes, the volumes change or a manifest
 * arrives. The volumes are one object shared with the voice playback, which calls back into the
 * engine to load the manifest, lower the music or chirp.
 */
import { NAMED_CUES, type NamedCue, type Tone } from '#client/interface-audio/named-cues';
import {
  type BusVolumes,
  urlOfPath,
  type VoiceLine,
  type VoiceLinePlayback,
  VoicePlayback,
} from '#client/interface-audio/voice-playback';
import { attempt } from '#client/platform/attempt';
import {
  createAudioContext,
  createGain,
  holdLevel,
  jitter,
  switchContext,
} from '#client/sound/audio-context';
import { AudioGraph } from '#client/sound/audio-graph';
import { createBufferSource } from '#client/sound/sound-buffers';
import { channelOfCue, normalizeSfxCue } from '#client/sound/sound-cues';
import { triggerTone } from '#client/sound/tone-kit';
import { type ListedFile, readVoiceManifest, VOICE_MANIFEST_URL } from '#client/sound/voice-manifest';
import { HERO_ID_ALIASES } from '#core/heroes/hero-lookup';
import { clamp } from '#core/kernel/geometry';
import type { Locale } from '#shared/text/locale';
import { ANNOUNCER_LINES, announcerVoicePath, heroVoicePath } from '#shared/voice/announcer-lines';
import { spokenHeroLine, VOICE_LINE_FALLBACKS } from '#shared/voice/hero-voice-lines';

/**
 * Loaded ahead by `catchUp`, so that the answer to a click does not wait for a file.
 */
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
/** Recorded music is lowered under the sounds of the screens. Generated music is soft enough by itself. */
const MUSIC_SHARE = 0.55;
const MUSIC_FADE_SEC = 0.6;
const DUCKED_SHARE = 0.32;
/**
 * The levels that `setBusVolumes` clamps. `muted` is left out because it is a boolean and is
 * copied separately.
 */
const CHANNELS = ['master', 'bgm', 'sfx', 'voice', 'announcer', 'ui', 'ping'] as const;
/**
 * At or below this level a channel counts as off, and no sound is started for it.
 */
const INAUDIBLE = 0.005;
const FILE_CACHE = { limit: 96, drops: 'first_stored' } as const;

/**
 * All sounds outside the battle view. Sounds that the manifest lists are played from files, all others are
 * generated. Requested music starts as soon as possible. No method throws.
 */
export class AppAudioEngine {
  /**
   * The voice playback holds this same object, so it has to be changed in place. It must also stay
   * above `voices`, because fields are initialized in order.
   */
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
  private mix: AudioGraph | undefined;
  private sfxUrls = new Map<string, string>();
  private bgmUrls = new Map<string, string>();
  private manifestLoad: Promise<void> | undefined;
  /**
   * Survives muting and suspension. Only `stopBgm` clears it, which is how music can return by
   * itself.
   */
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
    // A context that is not yet running is resumed by `ensureMix`, which catches up afterwards.
    // This line covers the one that already runs.
    if (this.ensureMix()?.ctx.state === 'running') this.catchUp();
  }

  setBackgroundSuspended(isSuspended: boolean): void {
    if (this.disposed || isSuspended === this.backgroundSuspended) return;
    this.backgroundSuspended = isSuspended;
    if (isSuspended) this.voices.stop();
    // Wakes up even if muted, so that music starts as soon as sound is turned on.
    const wish = isSuspended ? 'suspend' : 'resume';
    if (this.mix) void switchContext(this.mix.ctx, wish).then(() => this.catchUp());
  }

  dispose(): void {
    this.disposed = true;
    // Makes the end permanent: `setBusVolumes` does nothing from now on, so the engine stays
    // silent and `ensureMix` cannot build another graph.
    this.volumes.muted = true;
    clearTimeout(this.draftVoTimer);
    // Has to come before `mix` is cleared, since the music is stopped through it.
    this.stopBgm();
    this.voices.stop();
    if (this.mix) void switchContext(this.mix.ctx, 'close');
    this.mix = undefined;
  }

  // ---------------------------------------------------------------- settings

  setBusVolumes(volumes: Partial<BusVolumes>): void {
    if (this.disposed) return;
    // Channels that are not given keep their level, and others are limited, so 1.4 is stored as 1.
    for (const channel of CHANNELS)
      this.volumes[channel] = clamp(volumes[channel] ?? this.volumes[channel], 0, 1);
    this.volumes.muted = volumes.muted ?? this.volumes.muted;
    this.applyBusGains();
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
    // Callers during and after the load share one promise. A failed load is therefore not
    // repeated.
    this.manifestLoad ??= fetch(VOICE_MANIFEST_URL)
      .then((reply) => (reply.ok ? reply.json() : undefined))
      .catch(() => undefined)
      .then((manifest) => this.loadVoiceManifestData(manifest));
    return this.manifestLoad;
  }

  loadVoiceManifestData(manifest: unknown): void {
    const { voices, sfx, bgm } = readVoiceManifest(manifest);
    const urlsOf = (files: ListedFile[]) => new Map(files.map(({ id, path }) => [id, urlOfPath(path)]));
    // Data handed in directly counts as the load, so that no later fetch replaces it.
    this.manifestLoad ??= Promise.resolve();
    // Even an empty set matters: it tells the voices that the manifest is known and that they may
    // go on to speech.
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

  /**
   * With the default, music sinks towards 0.32 of its level at once and starts to return after 2.4
   * s. This uses a gain of its own, so a volume change in the meantime does not end it.
   */
  duckBgm(ms = 2400): void {
    const { mix } = this;
    if (!mix) return;
    const now = mix.ctx.currentTime;
    attempt(() =>
      holdLevel(mix.bgmDuckGain.gain, now)
        .setTargetAtTime(DUCKED_SHARE, now, 0.05)
        .setTargetAtTime(1, now + ms / 1000, 0.18),
    );
  }

  // ---------------------------------------------------------------- effects

  /** Returns whether the sound is played, now or when its file has loaded. */
  playSfx(id: string, volume = 0.85, pitchJitter = 0): boolean {
    // The master volume is not included because the graph applies it to everything. With the
    // defaults an effect gets 0.85 * 0.85 = 0.7225.
    const gain = volume * this.volumes[channelOfCue(id)];
    const url = this.sfxUrls.get(id);
    const cue = normalizeSfxCue(id);
    // The graph is requested only for a sound that has a file or a known cue and can be heard.
    const mix = (url ?? cue) && gain > INAUDIBLE ? this.ensureMix() : undefined;
    if (!mix) return false;
    this.effectsPlayed++;
    const synthesize = () => cue && attempt(() => mix.cues.play(cue, gain));
    // A file that cannot be loaded is replaced by the generated cue, if there is one.
    if (url)
      void mix.buffers
        .load(url)
        .then((buffer) =>
          buffer
            ? attempt(() => createBufferSource(buffer, [createGain(mix.sfxBus, gain)], pitchJitter).start())
            : synthesize(),
        );
    else synthesize();
    return true;
  }

  playTone(...[startFreq, endHz, duration, type, gain, delaySec = 0]: Tone): void {
    const { sfx } = this.volumes;
    const mix = sfx > INAUDIBLE ? this.ensureMix() : undefined;
    if (!mix) return;
    // One factor for both ends keeps the interval of the glide, except where the end is raised to
    // 40 Hz.
    const detune = jitter(0.06);
    const tone = {
      type,
      startFreq: startFreq * detune,
      endFreq: Math.max(40, endHz * detune),
      duration,
      gain: gain * sfx,
      attack: 0.015,
    };
    attempt(() => triggerTone(mix.sfxBus, { ...tone, startTime: mix.ctx.currentTime + delaySec }));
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

  /** A `locale` becomes that of the voices from now on. */
  playHeroVoice(
    heroId: string,
    line: string,
    options: { locale?: Locale; bypassCooldown?: boolean } = {},
  ): VoiceLinePlayback {
    const { locale = this.voices.locale, bypassCooldown } = options;
    this.voices.locale = locale;
    return this.voices.playBundledOrSpeech({ ...heroLine(heroId, line, locale), bypassCooldown });
  }

  /** Whether the hero has a file or a text for the line. */
  hasHeroVoice(heroId: string, line: string, locale: Locale): boolean {
    return this.voices.has(heroLine(heroId, line, locale));
  }

  playAnnouncerCue(key: string, bypassCooldown = false): VoiceLinePlayback {
    const { locale } = this.voices;
    // Languages other than zh-CN get the English text. An unknown key has no text, so it can sound
    // only if a file is listed.
    const text = ANNOUNCER_LINES.get(key)?.[locale === 'zh-CN' ? 'zh' : 'en'] ?? '';
    const paths = [announcerVoicePath(locale, key)];
    return this.voices.playBundledOrSpeech({
      locale,
      paths,
      text,
      pitch: 1,
      rate: 1.06,
      channel: 'announcer',
      bypassCooldown,
    });
  }

  speakAnnouncement(zh: string, en: string): void {
    const { locale } = this.voices;
    const text = locale === 'zh-CN' ? zh : en;
    // Without paths the line need not wait for the manifest and goes straight to speech.
    this.voices.playBundledOrSpeech({ locale, paths: [], text, pitch: 1, rate: 1.08, channel: 'announcer' });
  }

  private sayInAMoment(heroId: string, line: string, ms: number): void {
    // Only the latest choice is spoken. If a ban is followed by a lock 100 ms later, the ban's
    // line, due at 150 ms, is dropped and the pick is heard at 210 ms.
    clearTimeout(this.draftVoTimer);
    this.draftVoTimer = setTimeout(() => this.playHeroVoice(heroId, line, { bypassCooldown: true }), ms);
  }

  private playNamed(cue: NamedCue): void {
    this.playSfx(cue.id, cue.volume, cue.jitter);
    // The tones enrich the generated cue and would double a recording. They do not count in
    // `effectsPlayed`.
    if (!this.hasBundledSfx(cue.id)) for (const tone of cue.tones) this.playTone(...tone);
  }

  private catchUp(): void {
    for (const id of CORE_UI_SFX) {
      const url = this.sfxUrls.get(id);
      if (url) void this.mix?.buffers.load(url);
    }
    this.startRequestedMusic();
  }

  /**
   * Safe to call after any change of state. If the context is not running yet, nothing happens
   * here, and `catchUp` calls again once it has resumed.
   */
  private startRequestedMusic(): void {
    const { mix, desiredBgmId: id } = this;
    if (!id || this.isSilent() || this.volumes.bgm <= INAUDIBLE) mix?.music.stop();
    else if (mix?.ctx.state === 'running') mix.music.start(id, this.bgmUrls.get(id), MUSIC_FADE_SEC);
  }

  /**
   * Effects are absent because their volume is multiplied in when they start. A changed effects
   * volume thus reaches only later sounds, whereas master and music change while playing.
   */
  private applyBusGains(): void {
    const { mix } = this;
    const { muted, master, bgm } = this.volumes;
    attempt(() => mix?.master.gain.setTargetAtTime(muted ? 0 : master, mix.ctx.currentTime, 0.04));
    mix?.music.setLevel(MUSIC_SHARE * bgm, 0.08);
  }

  private ensureMix(): AudioGraph | undefined {
    // Before the player's first action, sounds would be delayed and then all play at once.
    const isAllowed = globalThis.navigator?.userActivation?.hasBeenActive !== false;
    // A platform that does not report user activation counts as allowed.
    if (this.isSilent() || this.backgroundSuspended || !isAllowed) return undefined;
    if (!this.mix) {
      const ctx = createAudioContext();
      // The generated music cancels the share of recorded music: 0.55 * (1 / 0.55) = 1.
      const levels = { masterGain: this.volumes.master, bandGain: 1 / MUSIC_SHARE, cache: FILE_CACHE };
      this.mix = ctx && attempt(() => new AudioGraph(ctx, levels));
      this.applyBusGains();
    }
    // Resuming takes time, so the returned graph may not be running yet. Music waits for
    // `catchUp`.
    if (this.mix && this.mix.ctx.state !== 'running')
      void switchContext(this.mix.ctx, 'resume').then(() => this.catchUp());
    return this.mix;
  }

  private isSilent(): boolean {
    return this.volumes.muted || this.volumes.master <= INAUDIBLE;
  }
}

/**
 * A line with its own text looks for the hero's file, then for that of the alias. A line without
 * one looks under the alias, first for the line itself and then for its substitute. The spread
 * comes after the defaults, so a spoken line replaces text, pitch and rate.
 */
function heroLine(heroId: string, line: string, locale: Locale): VoiceLine {
  const spoken = spokenHeroLine(heroId, line, locale);
  const alias = HERO_ID_ALIASES.get(heroId) ?? heroId;
  const substitute = spoken ? line : (VOICE_LINE_FALLBACKS.get(line) ?? line);
  const paths = [
    heroVoicePath(locale, spoken ? heroId : alias, line),
    heroVoicePath(locale, alias, substitute),
  ];
  return { text: '', pitch: 1, rate: 1, ...spoken, locale, paths, channel: 'voice' };
}

/** Shared by all screens. The shell sets the volumes and the music, and reports the player's first action. */
export const appAudio = new AppAudioEngine();
