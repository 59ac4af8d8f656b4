/*
 * Turns a sprite key into a texture, painting it on a canvas at the first request and sharing it
 * from then on. A table links keys to painters, and the key type and key list are derived from it,
 * so a new entry there extends both. Textures are kept in one map per language state. Without a
 * document or a 2D context, a white pixel takes the place of the picture.
 */
import { CanvasTexture, DataTexture, SRGBColorSpace, type Texture } from 'three';
import { type Pen, SPRITE_PIXELS } from '#client/effects/toolkit/painted/brush';
import {
  drawFearMask,
  drawSilence,
  drawStunStar,
  drawTauntBlades,
  drawTauntHeart,
} from '#client/effects/toolkit/painted/control-icons';
import {
  drawAngelMote,
  drawCleanseStar,
  drawFlashGlint,
  drawVerticalFlash,
} from '#client/effects/toolkit/painted/glints';
import { drawPingMarker } from '#client/effects/toolkit/painted/ping-markers';
import {
  drawAcidBubble,
  drawExhaustChevrons,
  drawSnowflake,
  drawUnstoppableBadge,
  drawVisionEye,
} from '#client/effects/toolkit/painted/status-icons';
import { isTranslated } from '#shared/text/translate';

/**
 * Two keys may share a painter, as the silence keys do. Textures are stored by key, so each of
 * them still gets its own.
 */
const PAINTERS = {
  stun_star: drawStunStar,
  fear_mask: drawFearMask,
  taunt_blades: drawTauntBlades,
  taunt_heart: drawTauntHeart,
  silence_bubble: drawSilence,
  silence_exclaim: drawSilence,
  unstoppable_badge: drawUnstoppableBadge,
  vision_eye: drawVisionEye,
  exhaust_chevrons: drawExhaustChevrons,
  snowflake: drawSnowflake,
  acid_bubble: drawAcidBubble,
  cleanse_star: drawCleanseStar,
  flash_glint: drawFlashGlint,
  flash_vertical: drawVerticalFlash,
  angel_mote: drawAngelMote,
  ping_danger: (pen) => drawPingMarker(pen, 'danger'),
  ping_missing: (pen) => drawPingMarker(pen, 'missing'),
  ping_omw: (pen) => drawPingMarker(pen, 'omw'),
  ping_retreat: (pen) => drawPingMarker(pen, 'retreat'),
  ping_rally: (pen) => drawPingMarker(pen, 'rally'),
  ping_assist: (pen) => drawPingMarker(pen, 'assist'),
} satisfies Record<string, (pen: Pen) => void>;

export type VfxSpriteKey = keyof typeof PAINTERS;

/**
 * `Object.keys` is typed as plain strings, hence the cast. The order is that of the table.
 */
export const VFX_SPRITE_KEYS = Object.keys(PAINTERS) as readonly VfxSpriteKey[];

type Sprites = Map<VfxSpriteKey, Texture>;

/** Some sprites contain a Chinese character, and another sign in English. */
const painted: { chinese: Sprites; english: Sprites } = { chinese: new Map(), english: new Map() };

/**
 * Painted when it is first needed, then shared and never released. Plain white where no canvas is available.
 */
export function getSpriteTexture(key: VfxSpriteKey): Texture {
  // Read on each call, so a change of language takes effect at the next request. Textures handed
  // out earlier stay as they are. Sprites without text are also painted once per language.
  const sprites = isTranslated() ? painted.english : painted.chinese;
  const texture = sprites.get(key) ?? paintSprite(key);
  sprites.set(key, texture);
  return texture;
}

export function createWhitePixelTexture(): DataTexture {
  const texture = new DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
  // three.js does not upload the data of such a texture until this flag is set.
  texture.needsUpdate = true;
  return texture;
}

function paintSprite(key: VfxSpriteKey): Texture {
  if (typeof document === 'undefined') return createWhitePixelTexture();
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = SPRITE_PIXELS;
  // Painted in memory and uploaded once, because drawing with the graphics card would need additional
  // shader programs.
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  if (!pen) return createWhitePixelTexture();
  // A key outside the table leaves the canvas transparent instead of throwing. The check for own
  // properties also keeps inherited names such as `toString` from being called as painters.
  if (Object.hasOwn(PAINTERS, key)) PAINTERS[key](pen);
  const texture = new CanvasTexture(canvas);
  // Canvas colours are sRGB values. Without this mark three.js would treat them as linear, and the
  // icons would look too pale.
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
