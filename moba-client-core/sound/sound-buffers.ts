import { jitter, releaseAtEnd } from '#client/sound/audio-context';

export interface CacheRule {
  limit: number;
  /** Which one is removed when the cache is full. */
  drops: 'longest_unused' | 'first_stored';
}

/** Decoded sound files by URL. Concurrent requests for the same file share one load. */
export class SoundBuffers {
  private readonly decoded = new Map<string, AudioBuffer>();
  private readonly loading = new Map<string, Promise<AudioBuffer | undefined>>();

  constructor(
    private readonly context: BaseAudioContext,
    private readonly cache: CacheRule,
  ) {}

  get(url: string): AudioBuffer | undefined {
    const buffer = this.decoded.get(url);
    if (buffer && this.cache.drops === 'longest_unused') {
      this.decoded.delete(url);
      this.decoded.set(url, buffer);
    }
    return buffer;
  }

  /** Undefined if the file cannot be loaded. */
  async load(url: string): Promise<AudioBuffer | undefined> {
    const known = this.get(url) ?? this.loading.get(url);
    if (known) return known;
    const load = this.decode(url)
      .catch(() => undefined)
      .finally(() => this.loading.delete(url));
    this.loading.set(url, load);
    return load;
  }

  private async decode(url: string): Promise<AudioBuffer | undefined> {
    const reply = await fetch(url);
    if (!reply.ok) return undefined;
    const buffer = await this.context.decodeAudioData(await reply.arrayBuffer());
    if (this.context.state === 'closed') return undefined;
    if (this.decoded.size >= this.cache.limit) this.decoded.delete(this.decoded.keys().next().value!);
    this.decoded.set(url, buffer);
    return buffer;
  }
}

/**
 * Creates a source that plays into the first of `nodes`, and disconnects all of them at its end. The caller
 * must start it.
 */
export function createBufferSource(
  buffer: AudioBuffer,
  nodes: readonly [AudioNode, ...AudioNode[]],
  pitchJitter = 0,
): AudioBufferSourceNode {
  const source = nodes[0].context.createBufferSource();
  source.buffer = buffer;
  if (pitchJitter > 0.001) source.playbackRate.value = jitter(pitchJitter);
  source.connect(nodes[0]);
  releaseAtEnd(source, nodes);
  return source;
}
