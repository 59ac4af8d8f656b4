/** Script time and garbage of the particle system: `npx tsx tools/bench/particles.ts`. */
import { Scene } from 'three';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { allocatedPerRound } from './allocated-bytes';

const FRAMES = 2000;
const particles = new BuffParticleSystem(new Scene(), 'ultra');

/** Called in every frame, this needs more particles than the pool has. */
function fight(): void {
  particles.beginFrame();
  particles.setUnitAnchor(1, particles.elapsedSec, 0, 0);
  for (let burst = 0; burst < 5; burst += 1) {
    particles.emitHealBurst(0, 0, 0, 'burst', 1, 1);
    particles.emitDeathBurst(0, 0, 0, 0xffffff);
    particles.emitHitImpactBurst(0, 0, 0, 0xffffff);
  }
}

const times = new Float64Array(FRAMES).map(() => {
  fight();
  const started = performance.now();
  particles.update(1 / 60);
  return performance.now() - started;
});
const stepMs = times.sort()[FRAMES / 2]!.toFixed(3);
const stepBytes = allocatedPerRound(() => particles.update(1e-6));
console.log(`a step of ${particles.getActiveParticleCount()} particles: ${stepMs} ms, ${stepBytes} bytes`);
console.log(`15 bursts: ${allocatedPerRound(fight)} bytes`);
