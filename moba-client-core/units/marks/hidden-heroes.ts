import {
  type BufferGeometry,
  CustomBlending,
  GreaterDepth,
  Group,
  type Material,
  MeshLambertMaterial,
  OneFactor,
  PlaneGeometry,
  Skeleton,
  SkinnedMesh,
  Sphere,
} from 'three';
import { type PatchableShader, patchShader } from '#client/render/shader-patch';
import { compileLater } from '#client/render/shader-prewarm';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import { factionStyleOf, type Viewer } from '#client/units/marks/ground-marks';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

type HeroBody = SkinnedMesh<BufferGeometry, Material>;
type HiddenFigure = SkinnedMesh<BufferGeometry, MeshLambertMaterial>;

const OPACITY = 0.7;
/** For the first figure, whose shader program is compiled before anybody hides. */
const NOBODY = { shape: new PlaneGeometry(), skeleton: new Skeleton([]) };

/**
 * Heroes behind rock or trees shine through them as figures in the colour of their side. These are drawn after
 * the tall scenery and before all units, so that nobody's own body counts as hiding him.
 */
export class HiddenHeroes {
  readonly group = new Group();
  private readonly figures: HiddenFigure[] = [];
  private count = 0;

  constructor() {
    this.addFigure();
    compileLater(this.group);
  }

  begin(): void {
    this.count = 0;
    for (const figure of this.figures) figure.visible = false;
  }

  lay({ id, team, modelHolder, modelRoot, shine }: UnitVisualRecord, viewer: Viewer): void {
    if (shine === 0 || !modelHolder.visible) return;
    // Sashes and jewels come after the body.
    const body = modelRoot.getObjectByProperty('isSkinnedMesh', true) as HeroBody | undefined;
    if (!body) return;
    const figure = this.figures[this.count] ?? this.addFigure();
    this.count += 1;
    figure.visible = true;
    figure.geometry = body.geometry;
    figure.skeleton = body.skeleton;
    figure.material.color.set(factionStyleOf({ id, team }, viewer).color);
    // The body is also fainter in stealth, and while it comes into sight.
    figure.material.opacity = OPACITY * shine * body.material.opacity;
  }

  dispose(): void {
    for (const { material } of this.figures) material.dispose();
  }

  private addFigure(): HiddenFigure {
    const material = new MeshLambertMaterial({
      depthFunc: GreaterDepth,
      depthWrite: false,
      // Not `transparent`, because such objects are drawn after all others.
      blending: CustomBlending,
      blendSrcAlpha: OneFactor,
    });
    material.onBeforeCompile = drawOutline;
    const figure: HiddenFigure = new SkinnedMesh(NOBODY.shape, material);
    figure.skeleton = NOBODY.skeleton;
    figure.frustumCulled = false;
    // Only used for sorting. The renderer would compute it from the skin, which the first figure doesn't have.
    figure.boundingSphere = new Sphere();
    figure.renderOrder = DRAW_ORDER.hiddenHeroes;
    this.group.add(figure);
    this.figures.push(figure);
    return figure;
  }
}

/** Pale, so that a figure stands out also from leaves in its own colour. */
function drawOutline(shader: PatchableShader): void {
  patchShader(shader, { fragment: [{ anchor: '#include <emissivemap_fragment>', code: OUTLINE }] });
}

const OUTLINE = /* glsl */ `
float rim = pow(1.0 - saturate(dot(normal, normalize(vViewPosition))), 2.5);
totalEmissiveRadiance += 0.25 * diffuse + 1.2 * rim * mix(diffuse, vec3(1.0), 0.3);
diffuseColor.a *= 1.0 + 0.4 * rim;`;
