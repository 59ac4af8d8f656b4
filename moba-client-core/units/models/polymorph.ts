/*
 * Swaps a polymorphed unit for a sheep and back by toggling visibility, so the unit's own model
 * can go on loading or change meanwhile. The sheep is created at the first polymorph and then kept
 * on the record. It starts as a sculpted figure posed through its materials; once the model file
 * arrives, install replaces it and clips take over. After dispose, a model that is still loading
 * is no longer wanted.
 */
import { type AnimationAction, AnimationMixer, type Object3D } from 'three';
import type { AssetManager, ModelInstance } from '#client/assets/asset-manager';
import { type FigureMaterial, findFigureMaterials, poseFigure } from '#client/render/figure-material';
import { disposeModel, loadRealModel } from '#client/units/models/model-copies';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { WireCcFlags } from '#shared/wire/wire-enums';

const SHEEP_ASSET = 'polymorph_sheep';
const SHEEP_SPEC = { kind: 'sheep' };
const TROT = { radPerSec: 12, stride: 0.8, hopM: 0.12 };

/** Shows a sheep instead of a unit that is polymorphed. */
export function updatePolymorph(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const { ccFlags, alive } = record.lastState;
  // A dead unit shows its own body again, even if the flag is still set.
  const isSheep = alive && (ccFlags & WireCcFlags.POLYMORPH) !== 0;
  if (isSheep) {
    record.sheep ??= new Sheep(stage.assets, record.root);
    record.sheep.step(record.isRunningHysteresis, dtSec);
  }
  if (record.sheep) showSheep(record, isSheep);
}

/**
 * Works without a sheep too; then only the holder changes.
 */
export function showSheep({ sheep, modelHolder }: UnitVisualRecord, isShown: boolean): void {
  if (sheep) sheep.model.visible = isShown;
  modelHolder.visible = !isShown;
}

/** Shows a sculpted sheep at once, and the model file when it has loaded. */
export class Sheep {
  model: Object3D;
  private isReal = false;
  private isDisposed = false;
  private figure: FigureMaterial[];
  /**
   * The figure is posed from this object, which step changes in place.
   */
  private readonly gait = { phase: 0, stride: 0 };
  private mixer: AnimationMixer | null = null;
  private idle: AnimationAction | undefined;
  private trot: AnimationAction | undefined;

  constructor(
    assets: AssetManager,
    private readonly parent: Object3D,
  ) {
    this.model = assets.createSyncFallbackInstance(SHEEP_ASSET, SHEEP_SPEC).root;
    this.figure = findFigureMaterials(this.model);
    parent.add(this.model);
    loadRealModel(assets, { assetId: SHEEP_ASSET, spec: SHEEP_SPEC, isWanted: () => !this.isDisposed }).then(
      (instance) => instance && this.install(instance),
      // If loading fails, the sculpted sheep stays.
      () => {},
    );
  }

  step(isTrotting: boolean, dtSec: number): void {
    const { gait, trot } = this;
    // The phase rests while the sheep stands, so the next trot continues from there.
    if (isTrotting) gait.phase += TROT.radPerSec * dtSec;
    gait.stride = isTrotting ? TROT.stride : 0;
    poseFigure(this.figure, gait);
    // Hops only if no clip moves the legs. The absolute sine gives two hops per turn of the phase,
    // about 3.8 a second at 12 rad/s.
    this.model.position.y = isTrotting && !trot ? TROT.hopM * Math.abs(Math.sin(gait.phase)) : 0;
    trot?.setEffectiveWeight(isTrotting ? 1 : 0);
    // A model without a trot clip keeps its idle clip at full weight while it hops.
    this.idle?.setEffectiveWeight(isTrotting && trot ? 0 : 1);
    this.mixer?.update(dtSec);
  }

  dispose(): void {
    this.isDisposed = true;
    this.mixer?.stopAllAction();
    disposeModel(this.model, this.isReal ? 'copied' : 'built');
  }

  private install({ root, animations }: ModelInstance): void {
    // The polymorph may have ended during loading, so the new model takes over the visibility of
    // the old one.
    root.visible = this.model.visible;
    disposeModel(this.model, 'built');
    this.parent.add(root);
    this.model = root;
    this.isReal = true;
    // poseFigure would otherwise go on with materials of the disposed figure.
    this.figure = [];
    const mixer = new AnimationMixer(root);
    // Returns undefined if no clip matches. Both clips play all the time, and step blends them by
    // weight.
    const play = (name: RegExp) => {
      const clip = animations.find((one) => name.test(one.name));
      return clip && mixer.clipAction(clip).play();
    };
    this.mixer = mixer;
    this.idle = play(/^idle$/i);
    this.trot = play(/^(run|walk)$/i);
  }
}
