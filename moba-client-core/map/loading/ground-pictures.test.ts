import { Texture } from 'three';
import { expect, it } from 'vitest';
import { replaceLayers } from '#client/map/loading/ground-pictures';
import { GROUND_LAYERS, type GroundLayer } from '#client/map/procedural/ground-layers';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

/** All canvases have a single pixel, and each picture is replaced by the colour of that pixel. */
const platform = {
  createCanvas() {
    let pixel: number[] = [];
    const context = {
      setTransform() {},
      drawImage(image: number[]) {
        pixel = image;
      },
      getImageData: () => ({ data: Uint8ClampedArray.from([...pixel, 255]) }),
    };
    return { getContext: () => context };
  },
} as unknown as PlatformAdapter;

it('replaces painted ground textures with existing pictures, and brightens those that are tinted', () => {
  const painted = new Uint8Array(GROUND_LAYERS.length * 4).fill(7);
  const files = { grass: new Texture([30, 90, 60]), demon: new Texture([40, 40, 40]) };
  const texels = replaceLayers(painted, files, { size: 1, tiles: 1, platform });
  const layer = (name: GroundLayer) => [...texels.subarray(GROUND_LAYERS.indexOf(name) * 4).subarray(0, 4)];
  expect(layer('meadow')).toEqual([30, 90, 60, 60]);
  expect(layer('redMarble')).toEqual([220, 220, 220, 40]);
  expect(layer('earth')).toEqual([7, 7, 7, 7]);
  // Painted textures are reused for the next battle on the same page.
  expect(painted.every((value) => value === 7)).toBe(true);
});
