import { PerspectiveCamera, type Vector2 } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { SceneRenderer, type SceneRendererOptions } from '#client/render/scene-renderer';

/** A renderer that remembers its settings and draws nothing. */
vi.mock('three', async (original) => ({
  ...(await original<object>()),
  WebGLRenderer: class {
    readonly shadowMap = {};
    readonly info = { reset() {} };
    readonly debug = {};
    private pixelRatio = 1;
    setPixelRatio(ratio: number) {
      this.pixelRatio = ratio;
    }
    getPixelRatio = () => this.pixelRatio;
    getSize = (size: Vector2) => size.set(1, 1);
    setSize() {}
    render() {}
  },
}));
vi.mock('three/addons/postprocessing/EffectComposer.js', async (original) => {
  const { EffectComposer } = await original<typeof import('three/addons/postprocessing/EffectComposer.js')>();
  EffectComposer.prototype.render = () => {};
  return { EffectComposer };
});

const camera = new PerspectiveCamera();

function open(options: Partial<SceneRendererOptions>, isMiniGame = false) {
  const getContext = vi.fn((_kind: string, _attributes?: object) => ({}));
  const platform = new HeadlessPlatformAdapter({ isMiniGame, devicePixelRatio: 3 });
  const view = new SceneRenderer({ platform, canvas: { width: 800, height: 400, getContext }, ...options });
  view.render(camera);
  return { view, context: getContext.mock.lastCall?.[1] };
}

function chainOf({ postProcessing: chain }: SceneRenderer): string {
  if (!chain) return 'none';
  const parts = [
    `${chain.composer.readBuffer.samples} samples`,
    chain.bloomPass && 'bloom',
    chain.fxaaPass && 'fxaa',
  ];
  return parts.filter(Boolean).join(', ');
}

describe('scene renderer with a drawing context', () => {
  it.each([
    ['low', false, false, 'none'],
    ['medium', false, true, 'none'],
    ['high', false, false, '2 samples, bloom'],
    ['ultra', false, false, '4 samples, bloom'],
    ['medium', true, false, '0 samples, fxaa'],
    ['high', true, false, 'none'],
  ] as const)('smooths edges once at most on %s (mini-game: %s)', (quality, isMiniGame, antialias, chain) => {
    const { view, context } = open({ quality }, isMiniGame);
    expect(context).toMatchObject({ antialias });
    expect(chainOf(view)).toBe(chain);
  });

  it('smooths in the chain when the context was made without', () => {
    const { view } = open({ quality: 'high' });
    view.setQuality('medium');
    expect(chainOf(view)).toBe('2 samples');
    view.setQuality('low');
    expect([chainOf(view), view.sunLight.castShadow]).toEqual(['none', false]);
  });

  it('offers the reflections that units need when the quality is raised later', () => {
    const { view } = open({ quality: 'low' });
    const atStart = view.getUnitEnvMap();
    view.setQuality('high');
    expect(atStart).not.toBeNull();
    expect(view.getUnitEnvMap()).toBe(atStart);
  });

  it('draws no more pixels than preset and owner allow', () => {
    expect(open({ quality: 'high' }).view.renderer?.getPixelRatio()).toBe(3);
    expect(open({ quality: 'medium', maxPixelRatioOverride: 0.2 }).view.renderer?.getPixelRatio()).toBe(1);
  });

  it.each([
    ['high', 30, false, 8],
    ['medium', 60, false, 8],
    ['medium', 30, false, 4],
    ['high', 60, true, 2],
  ] as const)(
    'redraws shadows on %s at %d fps (fast-forward: %s) in %d frames of 8',
    (quality, fps, isFast, wanted) => {
      const { view } = open({ quality });
      const { shadowMap } = view.renderer!;
      view.setFastForwardMode(isFast);
      const redraws = Array.from({ length: 24 }, () => {
        shadowMap.needsUpdate = false;
        view.render(camera, 1 / fps);
        return shadowMap.needsUpdate;
      });
      expect(redraws.slice(-8).filter(Boolean)).toHaveLength(wanted);
    },
  );
});
