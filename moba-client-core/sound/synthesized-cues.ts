import { createGain, jitter, releaseAtEnd } from '#client/sound/audio-context';
import { COMBAT_RECIPES } from '#client/sound/recipes/combat-recipes';
import type { Recipes } from '#client/sound/recipes/layers';
import { SIGNAL_RECIPES } from '#client/sound/recipes/signal-recipes';
import { WORLD_RECIPES } from '#client/sound/recipes/world-recipes';
import { coarseSfxCue, type SfxCue, UNJITTERED_SFX_CUES } from '#client/sound/sound-cues';
import { clamp } from '#core/kernel/geometry';

export const MAX_PAN = 0.85;
const MAX_CONCURRENT_SFX_VOICES = 24;
/** Number of simultaneous sounds that are reserved for pings, warnings and other signals during fights. */
const VOICES_KEPT_FOR_SIGNALS = 4;
/** Sounds that are scheduled in the past lose their beginning and click. */
const LEAD_SEC = 0.008;

const RECIPES: Recipes = { ...COMBAT_RECIPES, ...WORLD_RECIPES, ...SIGNAL_RECIPES };
/** These use their general sound at a different pitch. */
const BORROWED_PITCHES: Partial<Record<SfxCue, number>> = {
  ward_destroy: 0.7,
  herald_kill: 1.35,
  ui_hover: 1.8,
};

/** Plays sounds from their recipes. If too many are playing, a new one is dropped. */
export class SynthesizedCues {
  private endTimes: number[] = [];

  constructor(private readonly bus: AudioNode) {}

  get activeSfxVoices(): number {
    const { currentTime } = this.bus.context;
    this.endTimes = this.endTimes.filter((endTime) => endTime > currentTime);
    return this.endTimes.length;
  }

  play(cue: SfxCue, gain: number, pan = 0): void {
    const isSignal = UNJITTERED_SFX_CUES.has(cue);
    const layers = RECIPES[cue] ?? RECIPES[coarseSfxCue(cue)];
    const room = MAX_CONCURRENT_SFX_VOICES - (isSignal ? 0 : VOICES_KEPT_FOR_SIGNALS);
    if (!layers || this.activeSfxVoices >= room) return;
    const pitch = (BORROWED_PITCHES[cue] ?? 1) * (isSignal ? 1 : jitter());
    const startTime = this.bus.context.currentTime + LEAD_SEC;
    const nodes = createPlacedGain(this.bus, gain, pan);
    const last = layers.reduce((a, b) => (b.at + b.sec > a.at + a.sec ? b : a));
    for (const layer of layers) {
      const source = layer.play(nodes[0], startTime + layer.at, pitch);
      if (layer === last) releaseAtEnd(source, nodes);
    }
    this.endTimes.push(startTime + last.at + last.sec);
  }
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
