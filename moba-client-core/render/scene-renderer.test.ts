/*
 * Checks the scene renderer without a drawing context, then how the render scale follows the frame
 * rate, and last the patching of shaders. Frame durations are passed in as numbers, so minutes of
 * play need no waiting and the results do not depend on the speed of the machine.
 */
import { PerspectiveCamera } from 'three';
import { describe, expect, it, vi } from 'vitest';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { ResolutionController } from '#client/render/resolution-controller';
import { SceneRenderer } from '#client/render/scene-renderer';
import { patchShader } from '#client/render/shader-patch';

describe('scene renderer', () => {
  it('works without a drawing context, and draws nothing', async () => {
    const platform = new HeadlessPlatformAdapter({ devicePixelRatio: 2 });
    const view = new SceneRenderer({ platform, canvas: platform.createCanvas(0, 500) });
    const camera = new PerspectiveCamera();
    expect([view.renderer, view.getUnitEnvMap(), view.width, view.height]).toEqual([null, null, 1, 500]);
    view.render(camera);
    await view.prewarm(camera);
    view.setExportCaptureMode(true);
    // A repeated call must not lose the scale to which the single call below returns.
    view.setExportCaptureMode(true);
    expect(view.getRenderScale()).toBe(0.65);
    view.setExportCaptureMode(false);
    expect(view.getRenderScale()).toBe(1);
    view.dispose();
    view.dispose();
  });

  it.each([
    [500, 360],
    [10, 15],
    [0, 0],
    [Number.NaN, 0],
  ])('takes a refresh rate of %d for %d', (asked, kept) => {
    const resolution = new ResolutionController(1);
    resolution.setFrameRateCeiling(asked);
    expect(resolution.frameRateCeiling).toBe(kept);
  });

  it('lowers the full resolution for slow frames but not for a few, and raises it soon after a short hitch', () => {
    const frame = { preset: RENDER_QUALITY_PRESETS.high, hasBloom: true, exportCapture: false };
    const resolution = new ResolutionController(frame.preset.renderScale);
    const run = (fps: number, seconds: number) => {
      for (let t = 0; t < seconds; t += 1 / fps) resolution.step(1 / fps, frame);
    };
    run(60, 2);
    // A single frame of 333 ms, well short of the 1.2 s that a fall requires.
    run(3, 0.3);
    run(60, 2);
    expect(resolution.dynamicScale).toBe(1);
    // The target is 54 fps, 0.9 of the assumed 60. 20 / 54 is 0.37, but shares below 0.5 count as
    // 0.5, so the scale halves.
    run(20, 1.5);
    expect(resolution.dynamicScale).toBe(0.5);
    // Frames that are rare on purpose prove nothing.
    for (let rare = 0; rare < 200; rare++) {
      // Also restarts the count towards SUSTAINED_SEC. Thus 0.5 is not taken as sustained,
      // fellFrom is still 1, and the next rise leads straight back there.
      resolution.resetSmoothing();
      resolution.step(1 / 15, frame);
    }
    run(60, 6);
    expect(resolution.dynamicScale).toBe(1);
    run(30, 3);
    expect(resolution.bloomBypassed).toBe(true);
    const low = resolution.dynamicScale;
    run(60, 4);
    expect(resolution.dynamicScale).toBe(low);
    // The last fall came within 6 s of a rise, which doubled the wait to 9 s. From 0.56, nine
    // rises of at most 0.05 take about 81 s.
    run(60, 120);
    expect(resolution.dynamicScale).toBe(1);
    expect(resolution.sustainedScale).toBe(1);
    expect(resolution.bloomBypassed).toBe(false);
  });

  it('starts with the last resolution of the device, and is soon sharp if that is fluent again', () => {
    const stored = new Map<string, string>();
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => stored.get(key),
      setItem: (key: string, value: string) => stored.set(key, value),
    });
    const platform = new HeadlessPlatformAdapter({ devicePixelRatio: 1 });
    const open = () => new SceneRenderer({ platform, quality: 'low' });
    const first = open();
    for (let frames = 0; frames < 400; frames++) first.updateDynamicResolution(0.05);
    expect(first.getRenderScale()).toBe(0.5);
    const second = open();
    expect(second.getRenderScale()).toBe(0.5);
    // Before its first fall a controller rises half the way each time, after 4.5 s: 0.75, 0.88,
    // 0.94.
    for (let frames = 0; frames < 15 * 60; frames++) second.updateDynamicResolution(1 / 60);
    expect(second.getRenderScale()).toBeGreaterThan(0.9);
    vi.unstubAllGlobals();
  });

  it('refuses to extend a shader that has changed', () => {
    const shader = { uniforms: {}, vertexShader: 'a\nb', fragmentShader: '' };
    patchShader(shader, { vertex: [{ anchor: 'a', code: 'x' }] });
    expect(shader.vertexShader).toBe('a\nx\nb');
    // The empty fragment shader lacks the anchor, which must throw instead of leaving the shader
    // unchanged unnoticed.
    expect(() => patchShader(shader, { fragment: [{ anchor: 'a', code: 'x' }] })).toThrow('anchor');
  });
});
