import {
  type Camera,
  HalfFloatType,
  type Scene,
  type ShaderMaterial,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { EffectComposer } from 'three/addons/postprocessing/EffectComposer.js';
import { OutputPass } from 'three/addons/postprocessing/OutputPass.js';
import { RenderPass } from 'three/addons/postprocessing/RenderPass.js';
import { ShaderPass } from 'three/addons/postprocessing/ShaderPass.js';
import { UnrealBloomPass } from 'three/addons/postprocessing/UnrealBloomPass.js';
import { FXAAShader } from 'three/addons/shaders/FXAAShader.js';
import { applyEdit } from '#client/render/shader-patch';

export interface PostProcessingPlan {
  bloom: boolean;
  fxaa: boolean;
  /** 0 keeps the composer's own render target, without multisampling. */
  samples: number;
}

/** The post-processing passes that follow after the scene has been drawn. */
export class PostProcessingChain {
  readonly composer: EffectComposer;
  readonly renderPass: RenderPass;
  readonly bloomPass: UnrealBloomPass | null;
  readonly fxaaPass: ShaderPass | null;
  readonly outputPass = new OutputPass();

  constructor(
    private readonly renderer: WebGLRenderer,
    view: { scene: Scene; camera: Camera; width: number; height: number },
    plan: PostProcessingPlan,
  ) {
    const { width, height } = view;
    // Half floats can hold values above 1, which the bloom threshold looks for.
    const target =
      plan.samples > 0
        ? new WebGLRenderTarget(Math.max(1, width), Math.max(1, height), {
            samples: plan.samples,
            type: HalfFloatType,
          })
        : undefined;
    this.composer = new EffectComposer(renderer, target);
    this.renderPass = new RenderPass(view.scene, view.camera);
    this.composer.addPass(this.renderPass);
    this.bloomPass = plan.bloom ? new UnrealBloomPass(halfSize(width, height), 0.22, 0.28, 1.15) : null;
    if (this.bloomPass) {
      shareBlurProgram(this.bloomPass.separableBlurMaterials);
      this.composer.addPass(this.bloomPass);
    }
    this.fxaaPass = plan.fxaa ? new ShaderPass(FXAAShader) : null;
    if (this.fxaaPass) this.composer.addPass(this.fxaaPass);
    // It draws on the canvas. A swap would make the next frame use, and thus allocate, the second target.
    this.outputPass.needsSwap = false;
    this.composer.addPass(this.outputPass);
    this.resize(width, height);
  }

  resize(width: number, height: number): void {
    const pixelRatio = this.renderer.getPixelRatio();
    this.composer.setPixelRatio(pixelRatio);
    this.composer.setSize(width, height);
    // The composer gives every pass the same size, but glow needs only a quarter of the pixels.
    const half = halfSize(width, height);
    this.bloomPass?.setSize(half.x, half.y);
    const resolution = this.fxaaPass?.uniforms.resolution?.value as Vector2 | undefined;
    resolution?.set(1 / Math.max(1, width * pixelRatio), 1 / Math.max(1, height * pixelRatio));
  }

  /** Draws one frame; the statistics then cover all of its passes. */
  render(elapsedSec: number): void {
    const { info } = this.renderer;
    info.autoReset = false;
    info.reset();
    this.composer.render(elapsedSec);
    info.autoReset = true;
  }

  dispose(): void {
    for (const pass of this.composer.passes) pass.dispose();
    this.composer.dispose();
  }
}

/**
 * The library compiles one program for each blur width. A single program serves them all if its loop stops
 * early for narrow ones.
 */
function shareBlurProgram(materials: readonly ShaderMaterial[]): void {
  const widest = Math.max(...materials.map(({ defines }) => Number(defines.KERNEL_PAIRS)));
  for (const material of materials) {
    for (const name of ['gaussianOffsets', 'gaussianWeights']) {
      const taps: number[] = material.uniforms[name]!.value;
      while (taps.length < widest) taps.push(0);
    }
    material.defines.KERNEL_PAIRS = widest;
    material.fragmentShader = applyEdit(material.fragmentShader, {
      anchor: 'vec2 uvOffset =',
      place: 'before',
      code: 'if (gaussianWeights[i] == 0.0) break;',
    });
  }
}

function halfSize(width: number, height: number): Vector2 {
  return new Vector2(Math.max(1, Math.floor(width / 2)), Math.max(1, Math.floor(height / 2)));
}
