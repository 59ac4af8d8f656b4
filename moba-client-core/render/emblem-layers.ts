import { type Group, PlaneGeometry, type Sprite, SpriteMaterial, type Texture } from 'three';
import { addMarkDrawing, MarkLayer } from '#client/render/mark-layer';

/**
 * Small emblems are hard to see from the battle's camera, so they grow with the distance, by this many metres
 * for each metre.
 */
const GROWTH = 0.011;
/** They are drawn this much closer to the camera, so that the unit's model does not hide them. */
const CLEARANCE_M = 0.6;

/** For pictures that face the camera and appear in numbers. `EmblemLayers` draws all of a kind together. */
export class EmblemMaterial extends SpriteMaterial {
  constructor(
    picture: Texture,
    /** Belongs to a unit and must be recognised from afar. */
    readonly isBadge: boolean,
  ) {
    super({ map: picture, depthWrite: false, fog: false });
  }
}

/**
 * Draws all emblems with the same picture and order in a single call. Their owners move, turn and fade them
 * like ordinary sprites.
 */
export class EmblemLayers {
  private readonly layers = new Map<number, MarkLayer>();

  constructor(private readonly group: Group) {}

  begin(): void {
    for (const layer of this.layers.values()) layer.begin(0);
  }

  /** Called in every frame for each visible emblem. Allocates only for a picture that was never shown before. */
  take(sprite: Sprite, { map, rotation, opacity, isBadge }: EmblemMaterial): void {
    const layer = this.layerOf(map!, sprite.renderOrder);
    const { mark } = layer;
    const m = sprite.matrixWorld.elements;
    sprite.layers.mask = 0;
    mark.x = m[12]!;
    mark.y = m[13]!;
    mark.z = m[14]!;
    mark.size = Math.hypot(m[0]!, m[1]!, m[2]!);
    mark.a = Math.hypot(m[4]!, m[5]!, m[6]!);
    mark.b = rotation;
    mark.c = Number(isBadge);
    mark.color = 0xffffff;
    mark.alpha = opacity;
    layer.add();
  }

  end(): void {
    for (const layer of this.layers.values()) layer.end();
  }

  dispose(): void {
    for (const layer of this.layers.values()) layer.dispose();
    this.layers.clear();
  }

  private layerOf(picture: Texture, renderOrder: number): MarkLayer {
    const key = 1000 * picture.id + renderOrder;
    const known = this.layers.get(key);
    if (known) return known;
    const layer = new MarkLayer({
      name: 'Emblems',
      geometry: new PlaneGeometry(1, 1),
      drawing: EMBLEM,
      picture,
      renderOrder,
    });
    layer.begin(0);
    this.layers.set(key, layer);
    this.group.add(layer.mesh);
    return layer;
  }
}

const EMBLEM = addMarkDrawing(
  /* glsl */ `
void main() {
  vec4 seen = viewMatrix * vec4(markPlace.xyz, 1.0);
  vec2 size = vec2(markPlace.w, markShape.x);
  if (markShape.z > 0.5) {
    float away = length(seen.xyz);
    float nearer = max(0.5, 1.0 - ${CLEARANCE_M} / away);
    size = nearer * (size + ${GROWTH} * away * min(vec2(1.0), size / 0.2));
    seen.xyz *= nearer;
  }
  vec2 corner = position.xy * size;
  float s = sin(markShape.y);
  float c = cos(markShape.y);
  seen.xy += vec2(c * corner.x - s * corner.y, s * corner.x + c * corner.y);
  gl_Position = projectionMatrix * seen;
  passMark(uv);
}`,
  /* glsl */ `
void main() {
  vec4 texel = texture2D(uPicture, vAt);
  float alpha = texel.a * vColor.a;
  paintIn(texel.rgb, alpha, alpha);
}`,
);
