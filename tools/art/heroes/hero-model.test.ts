/*
 * Builds each hero in the data table and checks the result in two forms: as a model, against the
 * catalogue's file names, the size and triangle limits and finite clip values, and as a GLB that
 * is read back and played.
 */
import { readFileSync } from 'node:fs';
import { AnimationMixer, Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import { readModelFile } from '#client/testing/model-file';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { writeGlb } from '../files/glb-writer';
import { buildHeroModel } from './hero-model';

const catalog = JSON.parse(readFileSync('public/assets/manifest.json', 'utf8'));

describe('hero models', () => {
  it.each([...HERO_DATA_TABLE.values()])(
    '$id is in the catalog, within its budget, and stands firm while it runs',
    async (hero) => {
      const model = await buildHeroModel(hero);
      const glb = await writeGlb(model);
      const { lod0, lod1 } = catalog.assets[model.name];
      expect([lod0, lod1]).toEqual([`web/${model.name}.glb`, `web/${model.name}_light.glb`]);
      expect(glb.length).toBeLessThan(600_000);
      expect(model.parts.reduce((sum, { indices }) => sum + indices.length / 3, 0)).toBeLessThan(15_000);
      expect(
        model.clips.every(({ tracks }) => tracks.every(({ values }) => values.every(Number.isFinite))),
      ).toBe(true);

      const { scene, animations } = await readModelFile(glb);
      const mixer = new AnimationMixer(scene);
      mixer.clipAction(animations.find(({ name }) => name === 'run')!).play();
      // Both moments must fall while the left foot is on the ground, where it slides back under
      // the body as fast as the hero runs. With 0 digits, toBeCloseTo accepts a difference below
      // 0.5, so speeds between 2.95 and 3.95 pass.
      const [early, late] = [0.03, 0.13].map((sec) => {
        mixer.setTime(sec);
        return scene.getObjectByName('LeftFoot')!.getWorldPosition(new Vector3());
      });
      // The game plays the clip at its normal rate for a hero with a speed of 3.45 metres per second.
      expect((early!.z - late!.z) / 0.1).toBeCloseTo(3.45, 0);
      expect(Math.max(early!.y, late!.y)).toBeLessThan(0.13);
    },
  );
});
