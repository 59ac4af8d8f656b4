/*
 * Checks the parts of the showcase that work without a 3D context: the choice of the model file,
 * the sequence of animations and the framing on a pedestal. The clips are advanced by hand and the
 * catalog is supplied by the test, so neither real time nor a network is involved.
 */
import { AnimationClip, Group, PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { FIELD_OF_VIEW_DEG, presetView } from '#app/collection/showcase/camera-framing';
import { resolveHeroModelUrl } from '#app/collection/showcase/hero-model-source';
import { ShowcaseClips } from '#app/collection/showcase/showcase-clips';
import { loadAssetCatalog } from '#app/release/asset-catalog';

// The classic skin uses the hero's own file although the catalog has an entry for it, and the
// unlisted star skin falls back to that file too. A hero without an entry gets an address made
// from its name.
test.each([
  ['lyra', undefined, '/assets/web/lyra.glb?v=a%2Fb', false],
  ['lyra', 'lyra_classic', '/assets/web/lyra.glb?v=a%2Fb', false],
  ['lyra', 'lyra_star', '/assets/web/lyra.glb?v=a%2Fb', false],
  ['lyra', 'lyra_frost', '/skins/frost.glb?v=all', true],
  ['lyra', 'hero_lyra_frost', '/skins/frost.glb?v=all', true],
  ['orik', undefined, '/assets/web/hero_orik.glb?v=all', false],
])('%s in skin %s comes from %s', async (heroId, skinId, url, usesDedicatedSkinGlb) => {
  // `lod0` wins over `url`, and an entry without `versionHash` takes the hash of the whole
  // manifest.
  const assets = {
    hero_lyra: { url: 'web/lyra.glb', versionHash: 'a/b' },
    hero_lyra_classic: { url: 'web/never.glb' },
    hero_lyra_frost: { url: 'web/coarse.glb', lod0: '/skins/frost.glb' },
  };
  // The catalog outlives a single case, so each one forces a fresh load.
  await loadAssetCatalog({ forceRefresh: true, fetcher: async () => ({ manifestHash: 'all', assets }) });
  expect(await resolveHeroModelUrl(heroId, skinId)).toMatchObject({ url, usesDedicatedSkinGlb });
});

// The columns are the clips in the file, the clip asked for after the entrance, and the names
// expected to start, in order and in lower case.
test.each([
  [
    'an entrance and a break hand back to idle',
    'Idle victory idle_break_2',
    '',
    'idle victory idle idle_break_2 idle',
  ],
  ['a loop stays', 'idle run idle_break_1', 'RUN', 'idle run'],
  ['a missing clip is idle', 'idle', 'attack5', 'idle idle'],
  ['without idle nothing hands back', 'walk salute', 'attack5', 'walk salute'],
])('clips: %s', (_, names, asked, expected) => {
  const played: string[] = [];
  const file = names.split(' ').map((name) => new AnimationClip(name, 2, []));
  const clips = new ShowcaseClips(new Group(), file, (name) => played.push(name));
  clips.playEntrance();
  if (asked) clips.play(asked, 0.16);
  // Clips last 2 seconds, so 18 seconds leave room for the entrance, a break and both returns to
  // idle.
  for (let sec = 0; sec < 18; sec += 0.05) clips.step(0.05);
  expect(played.join(' ')).toBe(expected);
});

test('on a pedestal the feet stand where the host has painted it', () => {
  const figure = { modelHeight: 1.92, size: new Vector3(1, 1.92, 1) };
  const layout = { variant: 'pedestal', pedestalFootYRatio: 0.8, pedestalHeroFrac: 0.55 };
  const { position, target } = presetView('threeQuarter', figure, layout);
  const camera = new PerspectiveCamera(FIELD_OF_VIEW_DEG);
  camera.position.copy(position);
  camera.lookAt(target);
  camera.updateMatrixWorld();
  // Projection gives 1 at the top and -1 at the bottom; a result of -0.6 becomes 0.8 of the height
  // from the top.
  const fromTop = (y: number) => (1 - new Vector3(0, y, 0).project(camera).y) / 2;
  expect(fromTop(0)).toBeCloseTo(0.8, 1);
  expect(fromTop(0) - fromTop(1.92)).toBeCloseTo(0.55, 1);
});
