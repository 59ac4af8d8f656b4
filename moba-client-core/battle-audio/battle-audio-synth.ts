/*
 * Owns the audio graph of a battle and starts effects, voices, music and ambience on it. The graph
 * is created when first needed. A gesture of the player or the return from the background resumes
 * its context, after which the waiting music and ambience start. Effects are dropped while the
 * context is not running, whereas voices wait for it to resume. Volumes are stored here as well,
 * so that they apply to music and ambience that start later. After disposal no new graph is
 * created, and requests for sound have no effect.
 */
import { type CasterVoice, restoreMusic, startCasterVoice } from '#client/battle-audio/broadcast-sounds';
import { attempt } from '#client/platform/attempt';
import { createAudioContext, createGain, GESTURES, switchContext } from '#client/sound/audio-context';
import { AudioGraph } from '#client/sound/audio-graph';
import { createBufferSource } from '#client/sound/sound-buffers';
import type { SfxCue } from '#client/sound/sound-cues';
import { cancelSpeech } from '#client/sound/speech';
import { createPlacedGain, type Placing } from '#client/sound/synthesized-cues';
import { clamp } from '#core/kernel/geometry';

export interface VoiceHandle {
  stop(): void;
}

export interface VoiceBufferOptions {
  gain: number;
  bus: 'announcer' | 'voice';
  delaySec?: number;
  duckBgm: number;
  duckSfx: number;
  /** Includes the delay. */
  onResolvedDurationMs?(ms: number): void;
  onEnded?(): void;
  onFailed?(): void;
}

/**
 * A battle's audio output. Browsers allow sound only after the player's first action; music requested
 * earlier starts then. Never throws.
 */
export class BattleAudioSynth {
  private graph: AudioGraph | undefined;
  private bgmVolume = 0;
  private ambienceVolume = 0;
  /**
   * Holds one start for each slot, so a newer request replaces the one that was waiting.
   */
  private readonly pending = new Map<'ambience' | 'music', (graph: AudioGraph) => void>();
  /**
   * Contains the stop function of each caster voice that is waiting or playing. Being in this set
   * is what marks a voice as live.
   */
  private readonly activeCasterStops = new Set<() => void>();
  /**
   * Aborting this removes the gesture listeners from the window.
   */
  private readonly gestures = new AbortController();
  private disposed = false;
  private backgroundSuspended = false;
  private wasRunningBeforeSuspend = false;

  constructor() {
    // In the capture phase, the listeners run before handlers of inner elements, which could stop
    // the event from bubbling.
    const options = { passive: true, capture: true, signal: this.gestures.signal };
    for (const gesture of GESTURES)
      globalThis.window?.addEventListener?.(gesture, () => this.unlock(), options);
  }

  // ---------------------------------------------------------------- the output

  getAudioContext(): AudioContext | undefined {
    return this.ensureGraph()?.ctx;
  }

  isUnlocked(): boolean {
    return this.graph?.ctx.state === 'running';
  }

  isAwaitingGesture(): boolean {
    return this.graph?.ctx.state === 'suspended';
  }

  unlock(): boolean {
    const graph = this.backgroundSuspended ? undefined : this.ensureGraph();
    if (!graph) return false;
    // Called with every order of the player, so it must be fast.
    if (this.isUnlocked()) {
      this.open(graph);
      return true;
    }
    this.wake(graph);
    // Phones only enable audio if a sound starts directly during the player's action.
    const silence = attempt(() =>
      createBufferSource(graph.ctx.createBuffer(1, 1, 22050), [createGain(graph.ctx.destination, 1)]),
    );
    attempt(() => silence?.start(0));
    return silence !== undefined;
  }

  /**
   * Plays a sound immediately. Sounds requested while audio is disabled are dropped; otherwise they would
   * all play at the first touch.
   */
  play(sound: (graph: AudioGraph) => void): boolean {
    const graph = this.getReadyGraph();
    if (!graph || !this.isUnlocked()) return false;
    // A sound function that returns nothing still counts as played, hence the inner `true`.
    return attempt(() => sound(graph) ?? true) ?? false;
  }

  getCaptureStream(): MediaStream | undefined {
    return attempt(() => this.ensureGraph()?.getCaptureStream());
  }

  setBackgroundSuspended(isSuspended: boolean): void {
    if (this.disposed || isSuspended === this.backgroundSuspended) return;
    this.backgroundSuspended = isSuspended;
    if (isSuspended) {
      this.stopAllCasterBuffers();
      cancelSpeech();
      // Must be read before the context is suspended below, or the return would not know that it
      // has to resume.
      this.wasRunningBeforeSuspend = this.isUnlocked();
    }
    // An output that was not running is left alone, unless music or ambience is waiting for it.
    if (!this.graph || !(this.wasRunningBeforeSuspend || this.pending.size > 0)) return;
    if (isSuspended) void switchContext(this.graph.ctx, 'suspend');
    else this.wake(this.graph);
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    this.stopAllCasterBuffers();
    this.stopBgm();
    this.stopBufferAmbience(0.05);
    cancelSpeech();
    this.gestures.abort();
    if (this.graph) void switchContext(this.graph.ctx, 'close');
    // Cleared last, because the stops above still need the graph.
    this.graph = undefined;
  }

  // ---------------------------------------------------------------- effects and voices

  playSfx(cue: SfxCue, gain: number, placing?: Placing): void {
    this.play(({ cues }) => cues.play(cue, gain, placing));
  }

  preloadBuffer(url: string): void {
    void this.ensureGraph()?.buffers.load(url);
  }

  /** Returns false while the file is not loaded yet, and starts loading it. */
  playBufferSfx(url: string, gain: number, { pan = 0, jitter = 0.04 } = {}): boolean {
    const buffer = this.graph?.buffers.get(url);
    if (!buffer) {
      this.preloadBuffer(url);
      return false;
    }
    return this.play(({ sfxBus }) =>
      createBufferSource(buffer, createPlacedGain(sfxBus, clamp(gain, 0, 1.25), pan), jitter).start(),
    );
  }

  /** Stopping a voice triggers neither the end nor the error callback. */
  playBufferVoice(url: string, options: VoiceBufferOptions): VoiceHandle | undefined {
    const graph = this.getReadyGraph();
    if (!graph) return undefined;
    // Covers a stop while the file is still loading: there is no source to stop yet, so this flag
    // keeps it from starting later.
    let isStopped = false;
    let source: AudioBufferSourceNode | undefined;
    // Loading and resuming run side by side, and the voice needs both. A missing buffer or a
    // context that does not run ends in `onFailed`.
    void Promise.all([graph.buffers.load(url), this.isUnlocked() || switchContext(graph.ctx, 'resume')]).then(
      ([buffer, runs]) => {
        if (isStopped || this.disposed) return;
        source = buffer && runs ? attempt(() => startVoice(graph, buffer, options)) : undefined;
        // A source also fires `ended` when it is stopped by hand, so the flag has to be checked
        // here.
        if (source) source.addEventListener('ended', () => isStopped || options.onEnded?.());
        else options.onFailed?.();
      },
    );
    return {
      stop() {
        isStopped = true;
        attempt(() => source?.stop());
      },
    };
  }

  playCasterBuffer(voice: CasterVoice): VoiceHandle | undefined {
    const graph = this.getReadyGraph();
    if (!graph) return undefined;
    let source: AudioBufferSourceNode | undefined;
    const stop = () => {
      // Deleting also tests whether the voice is still live, so a second stop, or one after the
      // natural end, does nothing. A voice without a source was never heard, so there is no music
      // level to restore.
      if (!this.activeCasterStops.delete(stop) || !source) return;
      attempt(() => source?.stop());
      attempt(() => restoreMusic(graph, this.bgmVolume));
    };
    const start = () => {
      // The voice may have been stopped while the context was resuming.
      if (!this.activeCasterStops.has(stop)) return;
      source = attempt(() => startCasterVoice(graph, voice, this.bgmVolume));
      if (source) source.addEventListener('ended', () => this.activeCasterStops.delete(stop));
      else stop();
    };
    this.activeCasterStops.add(stop);
    if (this.isUnlocked()) start();
    else void switchContext(graph.ctx, 'resume').then((runs) => (runs ? start() : stop()));
    // A start that failed at once has already removed itself from the set, so the caller gets no
    // handle.
    return this.activeCasterStops.has(stop) ? { stop } : undefined;
  }

  stopAllCasterBuffers(): void {
    // Each stop deletes itself from the set during the loop, which iteration over a Set permits.
    for (const stop of this.activeCasterStops) stop();
  }

  // ---------------------------------------------------------------- music and ambience

  /**
   * Plays the file, or generated music for that id if the file is missing or fails to load. Returns false
   * without an audio output.
   */
  startBgm(bgmId: string, url?: string, fadeSec = 0.9): boolean {
    return this.whenOpen('music', ({ music }) => {
      // Runs only when the output opens, so it uses the volume of that moment and not that of the
      // request.
      music.setLevel(this.bgmVolume, 0.12);
      music.start(bgmId, url, fadeSec);
    });
  }

  stopBgm(): void {
    // Without this, music that is still waiting would start at the next gesture although it was
    // stopped.
    this.pending.delete('music');
    this.graph?.music.stop();
    this.graph?.music.setLevel(0, 0.08);
  }

  startBufferAmbience(url: string, fadeSec = 1.6): void {
    this.whenOpen('ambience', ({ ambienceLoop }) => {
      ambienceLoop.setLevel(this.ambienceVolume, 0.15);
      void ambienceLoop.start(url, fadeSec);
    });
  }

  stopBufferAmbience(fadeSec = 0.4): void {
    this.pending.delete('ambience');
    this.graph?.ambienceLoop.stop(fadeSec);
  }

  setBgmVolume(level: number): void {
    this.bgmVolume = clamp(level, 0, 1);
    this.graph?.music.setLevel(this.bgmVolume, 0.08);
  }

  setAmbienceVolume(level: number): void {
    this.ambienceVolume = clamp(level, 0, 0.75);
    this.graph?.ambienceLoop.setLevel(this.ambienceVolume, 0.1);
  }

  private whenOpen(slot: 'ambience' | 'music', start: (graph: AudioGraph) => void): boolean {
    const graph = this.ensureGraph();
    if (!graph) return false;
    // Stored before the check, because `open` starts whatever is in the map. If the context is not
    // running yet, or the page is in the background, the entry stays until a later wake opens the
    // output.
    this.pending.set(slot, start);
    if (this.getReadyGraph() && this.isUnlocked()) this.open(graph);
    return true;
  }

  /**
   * Expects a running context. The gesture listeners have done their work by then, and clearing
   * the map keeps later calls from starting the same music again.
   */
  private open(graph: AudioGraph): void {
    this.gestures.abort();
    for (const start of this.pending.values()) start(graph);
    this.pending.clear();
  }

  private wake(graph: AudioGraph): void {
    // Resuming takes time, and the battle may have been disposed of meanwhile.
    void switchContext(graph.ctx, 'resume').then((runs) => runs && !this.disposed && this.open(graph));
  }

  private getReadyGraph(): AudioGraph | undefined {
    const graph = this.backgroundSuspended ? undefined : this.ensureGraph();
    // Before the player's first action, the browser would only show a warning.
    if (graph && !this.isUnlocked() && globalThis.navigator?.userActivation?.hasBeenActive !== false)
      this.wake(graph);
    return graph;
  }

  private ensureGraph(): AudioGraph | undefined {
    // If creating the context or graph fails, the field stays undefined, and the next call tries
    // again.
    if (this.graph || this.disposed) return this.graph;
    const ctx = createAudioContext();
    this.graph = ctx && attempt(() => new AudioGraph(ctx));
    return this.graph;
  }
}

function startVoice(
  graph: AudioGraph,
  buffer: AudioBuffer,
  options: VoiceBufferOptions,
): AudioBufferSourceNode {
  const delaySec = Math.max(0, options.delaySec ?? 0);
  const bus = options.bus === 'announcer' ? graph.announcerBus : graph.voiceBus;
  const source = createBufferSource(buffer, [createGain(bus, clamp(options.gain, 0, 1.35))]);
  // The delay is part of both the reported length and the ducking: a buffer of 2 s with a delay of
  // 0.09 s is reported as 2090 ms, and the music stays lowered until the voice is over.
  options.onResolvedDurationMs?.(Math.round(1000 * (buffer.duration + delaySec)));
  graph.duckMix(options.duckBgm, options.duckSfx, buffer.duration + delaySec);
  source.start(graph.ctx.currentTime + delaySec);
  return source;
}
