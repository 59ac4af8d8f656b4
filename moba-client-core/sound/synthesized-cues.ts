import { createGain, holdLevel, jitter, releaseAtEnd } from '#client/sound/audio-context';
import { COMBAT_RECIPES } from '#client/sound/recipes/combat-recipes';
import type { Recipes } from '#client/sound/recipes/layers';
import { SIGNAL_RECIPES } from '#client/sound/recipes/signal-recipes';
import { WORLD_RECIPES } from '#client/sound/recipes/world-recipes';
import { coarseSfxCue, type SfxCue, UNJITTERED_SFX_CUES } from '#client/sound/sound-cues';
import { clamp } from '#core/kernel/geometry';

export const MAX_PAN = 0.85;
const MAX_CONCURRENT_SFX_VOICES = 24;
/** Signals and ultimates are more important than any other sound. */
const PRIVILEGE = 2;
/** Sounds that are scheduled in the past lose their beginning and click. */
const LEAD_SEC = 0.008;
/** A blow that strikes several enemies plays one sound for each. In step, they would add up and distort. */
const ECHO_SEC = 0.005;
const ECHOES = 4;

const RECIPES: Recipes = { ...COMBAT_RECIPES, ...WORLD_RECIPES, ...SIGNAL_RECIPES };
/** These use their general sound at a different pitch. */
const BORROWED_PITCHES: Partial<Record<SfxCue, number>> = {
  ward_destroy: 0.7,
  herald_kill: 1.35,
  ui_hover: 1.8,
};

export interface Placing {
  /** From -1 (left) to 1 (right). */
  pan?: number;
  /** Decides which sounds remain audible when too many are playing. */
  importance?: number;
}

interface Voice {
  cue: SfxCue;
  level: AudioParam;
  importance: number;
  startTime: number;
  endTime: number;
}

/** Plays sounds from their recipes. If too many are playing, the least important one ends early. */
export class SynthesizedCues {
  private voices: Voice[] = [];

  constructor(private readonly bus: AudioNode) {}

  play(cue: SfxCue, gain: number, { pan = 0, importance = gain }: Placing = {}): void {
    const layers = RECIPES[cue] ?? RECIPES[coarseSfxCue(cue)];
    const isSignal = UNJITTERED_SFX_CUES.has(cue);
    const rank = importance + (isSignal || cue.startsWith('ult_') ? PRIVILEGE : 0);
    if (!layers || !this.makeRoom(rank)) return;
    const pitch = (BORROWED_PITCHES[cue] ?? 1) * (isSignal ? 1 : jitter());
    const now = this.bus.context.currentTime;
    const equals = this.voices.filter((voice) => voice.cue === cue && voice.startTime > now).length;
    const startTime = now + LEAD_SEC + (equals % ECHOES) * ECHO_SEC;
    const nodes = createPlacedGain(this.bus, gain, pan);
    const last = layers.reduce((a, b) => (b.at + b.sec > a.at + a.sec ? b : a));
    for (const layer of layers) {
      const source = layer.play(nodes[0], startTime + layer.at, pitch);
      if (layer === last) releaseAtEnd(source, nodes);
    }
    const endTime = startTime + last.at + last.sec;
    this.voices.push({ cue, level: nodes[0].gain, importance: rank, startTime, endTime });
  }

  private makeRoom(importance: number): boolean {
    const now = this.bus.context.currentTime;
    this.voices = this.voices.filter(({ endTime }) => endTime > now);
    if (this.voices.length < MAX_CONCURRENT_SFX_VOICES) return true;
    const weakest = this.voices.reduce((a, b) => (worthOf(b, now) < worthOf(a, now) ? b : a));
    if (worthOf(weakest, now) >= importance) return false;
    this.voices.splice(this.voices.indexOf(weakest), 1);
    holdLevel(weakest.level, now).linearRampToValueAtTime(0, now + LEAD_SEC);
    return true;
  }
}

/** A sound is mostly heard at its beginning. */
function worthOf({ importance, startTime, endTime }: Voice, now: number): number {
  return importance * Math.min(1, (endTime - now) / (endTime - startTime));
}

/** A gain node, followed by a panner unless the sound is centred. */
export function createPlacedGain(bus: AudioNode, gain: number, pan: number): [GainNode, ...AudioNode[]] {
  const { context } = bus;
  if (Math.abs(pan) <= 0.01 || !context.createStereoPanner) return [createGain(bus, gain)];
  const panner = context.createStereoPanner();
  panner.pan.value = clamp(pan, -MAX_PAN, MAX_PAN);
  panner.connect(bus);
  return [createGain(panner, gain), panner];
}
