/*
 * Builds units and shows them with the real visual manager, without a renderer or real model
 * files. A `StagedUnits` answers the manifest and model requests from memory and adds clips of the
 * wanted durations to each loaded template. Call `show` first, so that the manager has records;
 * then `settle` waits for their models, and `run` moves time on in steps of 1/60 second.
 */
import { AnimationClip, type Camera, NumberKeyframeTrack, type Object3D, Scene } from 'three';
import { blankUnit } from '#battle/client/entity-view';
import { AssetManager } from '#client/assets/asset-manager';
import { FilePlatform, makeSquareGlb } from '#client/testing/file-platform';
import { UnitVisualManager } from '#client/units/unit-visual-manager';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const FRAME = 1 / 60;
let nextId = 1;

/** A living unit with full health; a hero by default. */
export function stagedUnit(changes: Partial<InterpolatedUnit> = {}): InterpolatedUnit {
  // The changes come last, so they can replace any default, even the id. The counter advances in
  // either case.
  return {
    ...blankUnit(nextId++),
    kind: 'hero',
    team: 'blue',
    heroId: 'libai',
    name: 'somebody',
    x: 3000,
    y: 3000,
    radius: 65,
    hp: 1000,
    maxHp: 1000,
    ...changes,
  };
}

/**
 * The unit visuals in an empty scene. `models` lists the assets that have a model file, with the durations of
 * their clips.
 */
export class StagedUnits {
  readonly scene = new Scene();
  readonly platform: FilePlatform;
  readonly assets: AssetManager;
  readonly visuals: UnitVisualManager;
  units: InterpolatedUnit[] = [];

  constructor(models: Record<string, Record<string, number>> = {}) {
    const ids = Object.keys(models);
    // Two levels of detail per asset: the id `a` gets `a.glb` and `a_1.glb`, which are served
    // below `/assets/`.
    const assets = Object.fromEntries(ids.map((id) => [id, { lod0: `${id}.glb`, lod1: `${id}_1.glb` }]));
    const files = ids.flatMap((id) =>
      [`${id}.glb`, `${id}_1.glb`].map((name) => [`/assets/${name}`, makeSquareGlb('body', 1)]),
    );
    this.platform = new FilePlatform({ '/assets/manifest.json': { assets }, ...Object.fromEntries(files) });
    this.assets = new AssetManager({ platform: this.platform });
    // Kept before the method is replaced, so that the replacement calls the real loader and not
    // itself.
    const load = this.assets.loadModelTemplate.bind(this.assets);
    this.assets.loadModelTemplate = async (assetId, spec, lod) => {
      const template = await load(assetId, spec, lod);
      // The square model has no clips of its own. They are added to the template here, before the
      // caller receives it.
      template.animations = Object.entries(models[assetId] ?? {}).map(([name, seconds]) =>
        clip(name, seconds),
      );
      return template;
    };
    this.visuals = new UnitVisualManager(this.scene, this.assets);
  }

  show(...units: InterpolatedUnit[]): this {
    this.units = units;
    this.run(0);
    return this;
  }

  run(seconds: number, camera?: Camera): void {
    // Zero seconds still means one update, which `show` uses to bring in the new units without
    // letting time pass.
    if (seconds === 0) this.visuals.syncUnits(this.units, 0, undefined, camera);
    // The small tolerance absorbs rounding in the sum of the steps. Without it, 0.1 seconds could
    // take a seventh step instead of six.
    for (let t = 0; t < seconds - 1e-9; t += FRAME) {
      this.visuals.syncUnits(this.units, FRAME, undefined, camera);
    }
  }

  /** Waits until all models have loaded. */
  async settle(): Promise<this> {
    const isLoading = () =>
      [...this.visuals.records.values()].some((one) => one.upgradingModel || one.lodSwapPending);
    // Waits before the first check, so that loads already under way get a chance to proceed. This
    // is the global timer, not the platform's, which would end short delays at once.
    do await new Promise((resolve) => setTimeout(resolve, 2));
    while (isLoading());
    return this;
  }

  /** The model from which all units of an asset are copied, so that a test can change it. */
  async templateOf(assetId: string): Promise<Object3D> {
    return (await this.assets.loadModelTemplate(assetId)).scene;
  }

  recordOf({ id }: InterpolatedUnit): UnitVisualRecord {
    const record = this.visuals.records.get(id);
    if (!record) throw new Error(`No record of unit ${id}`);
    return record;
  }
}

function clip(name: string, seconds: number): AnimationClip {
  // Both keys are zero, so the clip has a length but moves nothing. The track is bound to `body`,
  // the name given to the square's node.
  return new AnimationClip(name, seconds, [
    new NumberKeyframeTrack('body.position[y]', [0, seconds], [0, 0]),
  ]);
}
