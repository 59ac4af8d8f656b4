/** Replaces the platform's audio context, speech and network, and records how they are used. */
export class FakeSound {
  /** In the order of their start. */
  readonly sources: FakeNode[] = [];
  readonly spoken: { text: string; pitch?: number }[] = [];
  readonly requests: string[] = [];
  /**
   * Requests for these URLs are still recorded and answered, but with `ok` set to false.
   */
  readonly missingUrls = new Set<string>();
  /**
   * Read when a context is created and again in `resume`: while it is true, a context starts
   * suspended and can't be resumed.
   */
  isGestureAwaited = false;

  /** Assign these to the global scope. */
  readonly globals = {
    AudioContext: new Proxy(class {}, { construct: () => this.createContext() }),
    SpeechSynthesisUtterance: class {
      constructor(readonly text: string) {}
    },
    speechSynthesis: {
      getVoices: () => [],
      cancel() {},
      speak: (line: { text: string }) => this.spoken.push(line),
    },
    fetch: async (url: string) => {
      this.requests.push(url);
      // The URL takes the place of the file's bytes. `decodeAudioData` then puts it into the
      // buffer, which is how `files` can tell what was played.
      return { ok: !this.missingUrls.has(url), arrayBuffer: async () => url };
    },
  };

  /** URLs of the files that were played. */
  get files(): string[] {
    // Nodes without a buffer, or with one from `createBuffer`, have no URL and are dropped,
    // because `flatMap` removes the empty lists.
    return this.sources.flatMap(({ buffer }) => buffer?.url ?? []);
  }

  private createContext(): object {
    const create = (): FakeNode => new FakeNode(context, this.sources);
    const kinds = ['Gain', 'Oscillator', 'BufferSource', 'BiquadFilter', 'StereoPanner'];
    const context = {
      ...Object.fromEntries(kinds.map((kind) => [`create${kind}`, create])),
      state: this.isGestureAwaited ? 'suspended' : 'running',
      currentTime: 0,
      sampleRate: 100,
      destination: {},
      createBuffer: () => ({ getChannelData: () => [] }),
      decodeAudioData: async (url: string) => ({ url, duration: 1 }),
      resume: async () => this.isGestureAwaited || Object.assign(context, { state: 'running' }),
      suspend: async () => Object.assign(context, { state: 'suspended' }),
    };
    // Must come after the literal, since `create` reads `context`, which can't be used before its
    // initialisation ends.
    context.destination = create();
    return context;
  }
}

class FakeParam {
  value = 0;
  setValueAtTime() {}
  setTargetAtTime() {}
  linearRampToValueAtTime() {}
  exponentialRampToValueAtTime() {}
  cancelScheduledValues() {}
}

/**
 * One class serves for all kinds of nodes, so it has the parameters of all of them.
 */
class FakeNode extends EventTarget {
  readonly gain = new FakeParam();
  readonly pan = new FakeParam();
  readonly frequency = new FakeParam();
  readonly playbackRate = new FakeParam();
  readonly Q = new FakeParam();
  buffer?: { url?: string };
  output?: FakeNode;

  constructor(
    readonly context: object,
    private readonly started: FakeNode[],
  ) {
    super();
  }

  connect(output: FakeNode): void {
    this.output = output;
  }

  start(): void {
    // The list is shared with `FakeSound.sources`, so a node appears there only once it has been
    // started.
    this.started.push(this);
  }

  stop(): void {}
}
