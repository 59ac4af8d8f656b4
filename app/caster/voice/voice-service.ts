/*
 * Turns caster lines into audio buffers. A request is looked up in the cache first, then joined to
 * an equal one under way or sent to the speech endpoint, whose reply is decoded. Whatever goes
 * wrong comes back as a result with a reason, and a recorded file can be used instead if the
 * caller permits it. Running requests share one abort signal, and a failed round sets a pause
 * during which only cached voices and recorded files are available.
 */
import type { CasterEmotion, CasterId } from '#app/caster/desk/personas';
import { languageOf } from '#app/caster/voice/spoken-language';

export interface CasterVoiceRequest {
  text: string;
  caster: CasterId;
  emotion: CasterEmotion;
  locale?: string;
  rate?: number;
  modelVersion?: string;
  priority?: 'live' | 'export';
  /** Allows the recorded file at `fallbackUrl` to be used instead. */
  allowGenericFallback?: boolean;
  fallbackUrl?: string;
}

export interface CasterVoiceResult {
  buffer?: AudioBuffer;
  isDynamic: boolean;
  synthMs?: number;
  decodeMs?: number;
  reason: 'ok' | 'empty' | 'aborted' | 'fallback_used' | 'decode_failed' | 'tts_unavailable';
}

type Decoder = Pick<BaseAudioContext, 'decodeAudioData'>;
type Synthesis = Pick<CasterVoiceResult, 'buffer' | 'synthMs' | 'decodeMs'> & { isUndecodable?: boolean };

const ENDPOINT = '/api/v1/caster-tts';
const DEVELOPMENT_ENDPOINT = '/api/caster-tts';
const TIMEOUT_MS = 16_000;
/**
 * A 5xx status, a timeout or a network error counts as broken. A reply without usable audio counts
 * as refused and pauses longer.
 */
const BACK_OFF_MS = { broken: 15_000, refused: 30_000 };
const LEAST_AUDIO_BYTES = 128;
const MOST_CACHED = 141;

/**
 * Requests voices from the speech service, which may not exist. Errors are never thrown; after a failure, no
 * requests are made for a while.
 */
export class VoiceService {
  /** Replaced by `abortPending`, which ends all requests made with the old one. */
  private generation = new AbortController();
  private pausedUntilMs = 0;
  /**
   * Tried first on a local host, so that once the development endpoint has answered, later
   * requests don't have to fail elsewhere before reaching it.
   */
  private lastEndpoint = ENDPOINT;
  /** The oldest entry is removed first. */
  private readonly cache = new Map<string, AudioBuffer>();
  /**
   * Uses the keys of the cache, so that equal requests made at the same time cost one synthesis.
   */
  private readonly inFlight = new Map<string, Promise<Synthesis>>();

  prefetchCasterVoice(context: Decoder, request: CasterVoiceRequest): void {
    void this.synthesizeCasterVoice(context, request);
  }

  async synthesizeCasterVoice(context: Decoder, request: CasterVoiceRequest): Promise<CasterVoiceResult> {
    const text = request.text.trim();
    if (!text) return { isDynamic: false, reason: 'empty' };
    const { locale = languageOf(text), rate = 1, modelVersion = 'v1', priority = 'live' } = request;
    const { caster, emotion } = request;
    // Priority is left out, so a live request and an export of the same line share one voice. The
    // text is already trimmed: " Go " and "Go" give the same key.
    const key = `dyn:${[locale, rate, modelVersion, caster, emotion, text].join('|')}`;
    const cached = this.cache.get(key);
    if (cached) return { buffer: cached, isDynamic: true, synthMs: 0, decodeMs: 0, reason: 'ok' };

    // Taken before the wait, because abortPending replaces the controller and this call must keep
    // watching the signal it started with.
    const { signal } = this.generation;
    const body = JSON.stringify({ text, caster, emotion, locale, rate, modelVersion, priority });
    // During a pause the empty object acts as a synthesis without a buffer, which leads straight
    // to the recorded file or to tts_unavailable.
    const { isUndecodable, ...voice }: Synthesis =
      Date.now() < this.pausedUntilMs
        ? {}
        : await this.joinOrStart(key, () => this.synthesize(context, body, signal));
    // A voice that arrives after abortPending is dropped without being cached, and no recorded
    // file is loaded for it.
    if (signal.aborted) return { isDynamic: false, reason: 'aborted' };
    if (voice.buffer) {
      this.cache.set(key, voice.buffer);
      // With 141 voices held, a new one makes 142 and the first inserted goes. Reading a voice
      // doesn't renew its place.
      if (this.cache.size > MOST_CACHED) this.cache.delete(this.cache.keys().next().value!);
      return { ...voice, isDynamic: true, reason: 'ok' };
    }
    const { allowGenericFallback, fallbackUrl } = request;
    const buffer =
      allowGenericFallback && fallbackUrl ? await loadGenericCasterVoice(context, fallbackUrl) : undefined;
    if (buffer) return { ...voice, buffer, isDynamic: false, reason: 'fallback_used' };
    return { ...voice, isDynamic: false, reason: isUndecodable ? 'decode_failed' : 'tts_unavailable' };
  }

  /** Cancels all requests without treating them as failures of the service. */
  abortPending(): void {
    this.generation.abort();
    this.generation = new AbortController();
    // Otherwise a new request for the same line would join a cancelled one and get no voice.
    this.inFlight.clear();
  }

  private async joinOrStart(key: string, start: () => Promise<Synthesis>): Promise<Synthesis> {
    const running = this.inFlight.get(key);
    if (running) return { buffer: (await running).buffer };
    const started = start();
    this.inFlight.set(key, started);
    const synthesis = await started;
    // After abortPending a newer request may hold this key, and the old one must not remove it.
    if (this.inFlight.get(key) === started) this.inFlight.delete(key);
    return synthesis;
  }

  private async synthesize(context: Decoder, body: string, signal: AbortSignal): Promise<Synthesis> {
    const askedMs = performance.now();
    const bytes = await this.postCasterTts(body, signal);
    const answeredMs = performance.now();
    const synthMs = answeredMs - askedMs;
    if (!bytes) return { synthMs };
    const buffer = await context.decodeAudioData(bytes).catch(() => undefined);
    return { buffer, synthMs, decodeMs: performance.now() - answeredMs, isUndecodable: !buffer };
  }

  private async postCasterTts(body: string, signal: AbortSignal): Promise<ArrayBuffer | undefined> {
    const isOwnMachine = /^(localhost|127\.0\.0\.1)$/i.test(globalThis.location?.hostname ?? '');
    let isBroken = false;
    // The set drops repeats, so at most two endpoints remain. Each attempt has its own 16 seconds:
    // two silent ones take up to 32.
    for (const endpoint of new Set(
      isOwnMachine ? [this.lastEndpoint, ENDPOINT, DEVELOPMENT_ENDPOINT] : [ENDPOINT],
    )) {
      try {
        const reply = await fetch(endpoint, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body,
          signal: AbortSignal.any([signal, AbortSignal.timeout(TIMEOUT_MS)]),
        });
        // A web page sent with status 200 must not pass as audio.
        const isAudio = reply.ok && /audio\/|octet-stream/i.test(reply.headers.get('Content-Type') ?? '');
        const bytes = isAudio ? await reply.arrayBuffer() : undefined;
        if (bytes && bytes.byteLength >= LEAST_AUDIO_BYTES) {
          this.lastEndpoint = endpoint;
          return bytes;
        }
        isBroken ||= reply.status >= 500;
      } catch {
        isBroken = true;
      }
      // Returns before the pause is set, since a cancelled request says nothing about the state of
      // the service.
      if (signal.aborted) return undefined;
    }
    this.pausedUntilMs = Date.now() + (isBroken ? BACK_OFF_MS.broken : BACK_OFF_MS.refused);
    return undefined;
  }
}

/** The single instance of the page, so that live commentary and video exports share cached voices. */
export const casterVoice = new VoiceService();

async function loadGenericCasterVoice(context: Decoder, url: string): Promise<AudioBuffer | undefined> {
  try {
    const reply = await fetch(url, { signal: AbortSignal.timeout(TIMEOUT_MS) });
    return reply.ok ? await context.decodeAudioData(await reply.arrayBuffer()) : undefined;
  } catch {
    return undefined;
  }
}
