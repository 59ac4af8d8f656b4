/*
 * Shapes the distant mountains and a glowing cloud as props. The three peaks share one recipe and
 * differ in colours and girth, which also sets how far the shoulders stand from the summit.
 */
import { boulder } from '#client/assets/fallback/solids';
import { range } from '../modelling/shapes';
import { addCrag, type CragLook } from './crag';
import { type Prop, shaded } from './prop-parts';

/** A single mountain 60 m high: steep walls in steps between two lower shoulders. */
function mountain(look: CragLook): Prop {
  return {
    shadeM: 30,
    sculpt(s) {
      // The crags start 6 m below the ground, so 66 m of rock end 60 m above it.
      addCrag(s, { at: [0, -6, 0], tall: 66, seed: 1, look });
      addCrag(s, { at: [60 * look.girth, -6, 18 * look.girth], tall: 42, seed: 2, look });
      addCrag(s, { at: [-42 * look.girth, -6, 46 * look.girth], tall: 30, seed: 3, look });
    },
  };
}

export const MOUNTAINS = {
  prop_cloud: {
    glow: '#7c8698',
    sculpt(_, light) {
      // Seven flattened lumps in a row, with radii from 4 at the ends to 7 in the middle.
      for (const k of range(7))
        light.add(boulder(7 - Math.abs(k - 3), k, 2), shaded(0xffffff, 0xdce4f0), {
          at: [6.5 * (k - 3), 1.2 * Math.sin(2 * k), 3 * Math.cos(3 * k)],
          scale: [1.25, 0.5, 1],
        });
    },
  },
  prop_green_peak: mountain({ top: 0x4c7c34, rock: 0x808070, girth: 0.36, foot: [0x5c8c38, 0.9] }),
  prop_blue_ridge: mountain({ top: 0x3c7058, rock: 0x5c747c, girth: 0.85, foot: [0x6c8c50, 0.6] }),
  prop_cloud_peak: mountain({ top: 0x447c68, rock: 0x6c7c9c, girth: 0.22, foot: [0xffffff, 0.38] }),
} satisfies Record<string, Prop>;
