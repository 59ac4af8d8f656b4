/** The script time and the garbage of a frame with a full pool: `npx tsx tools/bench/particles.ts`. */
import { Scene } from 'three';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';

const FRAMES = 2000;
const particles = new BuffParticleSystem(new Scene(), 'ultra');
const times = new Float64Array(FRAMES);
const garbage = new Float64Array(FRAMES);

for (let frame = 0; frame < FRAMES; frame += 1) {
  particles.beginFrame();
  particles.setUnitAnchor(1, frame / 100, 0, 0);
  for (let burst = 0; burst < 5; burst += 1) {
    particles.emitHealBurst(0, 0, 0, 'burst', 1, 1);
    particles.emitDeathBurst(0, 0, 0, 0xffffff);
    particles.emitHitImpactBurst(0, 0, 0, 0xffffff);
  }
  const heap = process.memoryUsage().heapUsed;
  const started = performance.now();
  particles.update(1 / 60);
  times[frame] = performance.now() - started;
  garbage[frame] = process.memoryUsage().heapUsed - heap;
}

const median = (values: Float64Array) => values.sort()[FRAMES / 2]!;
console.log(
  `${particles.getActiveParticleCount()} live: ${median(times).toFixed(3)} ms and ${median(garbage)} bytes a step, the measuring included`,
);
