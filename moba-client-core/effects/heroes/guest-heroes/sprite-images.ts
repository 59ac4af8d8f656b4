/*
 * Shows a catalog hero's own picture as a tinted, additive quad that grows, spins, may travel and
 * fades. The picture is chosen by slot, and a hero without any is skipped silently, so callers
 * need not check first. Textures load on first use and are then shared by URL.
 */
import { AdditiveBlending, Mesh, SRGBColorSpace, type Texture, TextureLoader, type Vector3 } from 'three';
import {
  ahead,
  createUprightGeometry,
  groupAt,
  put,
  type TimedEffects,
} from '#client/effects/heroes/timed-effects';
import { createPictureMaterial } from '#client/effects/toolkit/picture-material';
import { getCatalogHero } from '#core/heroes/guest-heroes/guest-heroes';

const SLOTS = ['burst', 'ring', 'trail', 'ult'] as const;

export interface NativeSpriteOptions {
  heroId: string;
  slot: (typeof SLOTS)[number];
  sizeM: number;
  durationSec: number;
  tintHex: number;
  /** Lies flat on the ground. Otherwise it leans back toward the camera. */
  ground?: boolean;
  spinSpeed?: number;
  travelYaw?: number;
  travelDist?: number;
}

/** Heroes of the catalog may have their own pictures, which are added to the common effects. */
export function spawnVuzNativeSprite(vfx: TimedEffects, pos: Vector3, options: NativeSpriteOptions): void {
  const {
    heroId,
    slot,
    sizeM,
    tintHex,
    ground,
    spinSpeed = ground ? 1.8 : 0.9,
    travelYaw = 0,
    travelDist = 0,
  } = options;
  const urls = getCatalogHero(heroId)?.vfxSprites;
  // Tries the wanted slot first and then the others in the order of SLOTS, so one picture is
  // enough to serve all four.
  const map = loadNativeSpriteTexture([slot, ...SLOTS].map((key) => urls?.[key]).find(Boolean));
  if (!map) return;
  const sprite = new Mesh(
    vfx.shape(createUprightGeometry, sizeM),
    createPictureMaterial({ map, color: tintHex, blending: AdditiveBlending }),
  );
  const root = groupAt(pos);
  const end = ahead(pos, travelYaw, travelDist);
  put(root, sprite, { order: 36, turn: [ground ? -Math.PI / 2 : -Math.PI / 4, 0, 0] });
  vfx.addEffect(root, options.durationSec, (p, dt) => {
    root.position.lerpVectors(pos, end, p);
    // Applied before the tilt around x, so the picture spins within its own plane.
    sprite.rotation.z += spinSpeed * dt;
    // Swells from 0.45 to 1.1 in the first 18% of the time, then creeps on to about 1.39.
    sprite.scale.setScalar(p < 0.18 ? 0.45 + (0.65 * p) / 0.18 : 1.1 + 0.35 * (p - 0.18));
    // Rises to 0.92 at 15% of the time, where both terms equal 1, and then falls evenly to 0 at
    // the end.
    sprite.material.opacity = 0.92 * Math.min(p / 0.15, (1 - p) / 0.85);
  });
}

const textures = new Map<string, Texture>();

/** The texture is empty until its picture has loaded. */
function loadNativeSpriteTexture(url: string | undefined): Texture | undefined {
  // TextureLoader needs the browser's Image, so where it is absent, as in plain Node, sprites are
  // left out.
  if (!url || typeof Image === 'undefined') return undefined;
  if (!textures.has(url))
    textures.set(url, Object.assign(new TextureLoader().load(url), { colorSpace: SRGBColorSpace }));
  return textures.get(url);
}
