/*
 * Creates the materials of the realm in one object whose keys are the names by which parts refer
 * to them. Most come from `createStoneMaker`, which adds the same shader edits to a standard
 * material and varies only uniforms. The moving surfaces, such as water, clouds and halos, have
 * their own creators and share the `time` uniform, so advancing that one value animates them
 * together. At the end each material is handed to `owned` and given a name.
 */
import {
  type IUniform,
  type Material,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Texture,
} from 'three';
import { DISPLAY_COLOR_GLSL } from '#client/render/display-color';
import { extendMaterial, WORLD_POINT } from '#client/render/material-extension';
import type { ShaderEdit } from '#client/render/shader-patch';
import type { OwnedResources } from '#client/scenery/owned-resources';
import type { CliffStyle } from '#client/scenery/sky-realm/shapes/rock-colours';
import { createGlazedTileTexture } from '#client/scenery/sky-realm/surfaces/glazed-tiles';
import { createSanctuaryHaloMaterial } from '#client/scenery/sky-realm/surfaces/halo';
import { createPlaqueTextTexture } from '#client/scenery/sky-realm/surfaces/plaque';
import {
  createCraneMaterial,
  createMistPlumeMaterial,
  createVolumetricCloudMaterial,
  createWaterfallMaterial,
} from '#client/scenery/sky-realm/surfaces/sky-surfaces';
import { createPlainTexture, type StonePicture } from '#client/scenery/sky-realm/surfaces/stone-pictures';
import { createSunriseGlowMaterial } from '#client/scenery/sky-realm/surfaces/sunrise-glow';

/**
 * Follows from the returned object, so a key added there extends this type. `RealmBatches` also
 * makes a batch for each key, so it costs another draw call.
 */
export type RealmMaterials = ReturnType<typeof createRealmMaterials>;

/** The materials that all parts of the realm share. */
export function createRealmMaterials(
  style: CliffStyle,
  time: IUniform<number>,
  stones: Record<StonePicture, Texture>,
  owned: OwnedResources,
) {
  // The style changes only the rock and the grass. Every style other than this one takes the
  // second values.
  const isSlate = style === 'slate_cracked';
  const plain = owned.track(createPlainTexture());
  const stone = createStoneMaker(plain);
  // Tracks the texture only if one was created.
  const tiles = (palette: Parameters<typeof createGlazedTileTexture>[0]) => {
    const texture = createGlazedTileTexture(palette);
    return texture && owned.track(texture);
  };
  // May be missing. The gate then shows the plain texture, and the call before drawing does
  // nothing.
  const plaque = createPlaqueTextTexture(GATE_PLAQUE);
  const materials = {
    cliffRockMat: stone(
      {
        map: stones.rock,
        emissive: isSlate ? 0x5c7288 : 0x1c4f52,
        emissiveIntensity: isSlate ? 0.42 : 0.36,
        roughness: isSlate ? 0.8 : 0.84,
        metalness: 0.02,
      },
      { isPainted: true, tilesPerMeter: 0.07, worn: 0.65, cloudFade: 0.82 },
    ),
    summitGrassMat: stone(
      {
        map: stones.turf,
        emissive: isSlate ? 0x244820 : 0x1a4434,
        emissiveIntensity: 0.14,
        roughness: 0.92,
      },
      { isPainted: true, tilesPerMeter: 0.21 },
    ),
    whiteJadeMat: stone({ ...WHITE_JADE, map: stones.masonry }, { tilesPerMeter: 0.14, isMasonry: true }),
    /** For what is carved from one piece instead of built. */
    carvedJadeMat: stone(WHITE_JADE),
    danxiaStoneMat: stone(
      {
        map: stones.masonry,
        color: 0xf8efe6,
        emissive: 0x48382c,
        emissiveIntensity: 0.18,
        roughness: 0.4,
        metalness: 0.04,
      },
      { tilesPerMeter: 0.14, isMasonry: true },
    ),
    celadonWallMat: stone(
      {
        map: stones.masonry,
        color: 0xeaf4f0,
        emissive: 0x243c3c,
        emissiveIntensity: 0.16,
        roughness: 0.44,
        metalness: 0.04,
      },
      { tilesPerMeter: 0.14, isMasonry: true },
    ),
    emeraldTileMat: stone({
      map: tiles('emerald'),
      emissive: 0x227c72,
      emissiveIntensity: 0.34,
      roughness: 0.28,
      metalness: 0.1,
    }),
    vermilionTileMat: stone({
      map: tiles('vermilion'),
      emissive: 0x8e2820,
      emissiveIntensity: 0.36,
      roughness: 0.28,
      metalness: 0.1,
    }),
    buddhaGoldTileMat: stone({
      map: tiles('gold'),
      emissive: 0xa4741a,
      emissiveIntensity: 0.4,
      roughness: 0.24,
      metalness: 0.24,
    }),
    cinnabarPillarMat: stone({
      color: 0xb23428,
      emissive: 0x260805,
      emissiveIntensity: 0.16,
      roughness: 0.4,
      metalness: 0.14,
    }),
    lotusPearlMat: stone({
      color: 0xffdce6,
      emissive: 0x8a4860,
      emissiveIntensity: 0.38,
      roughness: 0.32,
      metalness: 0.08,
    }),
    purpleBambooMat: stone({
      color: 0x63507d,
      emissive: 0x1a1428,
      emissiveIntensity: 0.18,
      roughness: 0.58,
      metalness: 0.08,
    }),
    goldTrimMat: stone({
      color: 0xf2c85c,
      emissive: 0x765012,
      emissiveIntensity: 0.36,
      roughness: 0.24,
      metalness: 0.66,
    }),
    warmWindowMat: stone({
      color: 0xffe9a8,
      emissive: 0xffb83c,
      emissiveIntensity: 1.25,
      roughness: 0.26,
      metalness: 0.08,
    }),
    trunkMat: stone({ color: 0x3e3a2d, roughness: 0.92 }),
    foliageMat: stone({ roughness: 0.8 }, { isPainted: true, isFaceted: true }),
    spiritCyanMat: stone({ color: 0x5df2f5 }, { isLight: true }),
    spiritGoldMat: stone({ color: 0xf4d47c }, { isLight: true }),
    waterfallMat: createWaterfallMaterial(time),
    mistPlumeMat: createMistPlumeMaterial(time),
    volumetricCloudMat: createVolumetricCloudMaterial(time),
    craneMat: createCraneMaterial(time),
    haloRingMatBlue: createSanctuaryHaloMaterial(time, 0x4eeef2, 0x8efcf8, 0xffe490),
    haloRingMatRed: createSanctuaryHaloMaterial(time, 0xffaa4c, 0xff7058, 0xfff0b2),
    sunriseGlowMat: createSunriseGlowMaterial(time),
    gatePlaqueMat: stone({ map: plaque ? owned.track(plaque) : plain }, { isLight: true }),
    dharmaHaloMat: createSanctuaryHaloMaterial(time, 0xffc850, 0xffe9a0, 0xfff6d8),
    guanyinHaloMat: createSanctuaryHaloMaterial(time, 0xffc4dc, 0x9ff4e6, 0xfff0f6),
  };
  // Runs whenever something with this material is about to be drawn.
  materials.gatePlaqueMat.onBeforeRender = () => plaque?.followLanguage();
  for (const [name, material] of Object.entries(materials) as [string, Material][]) {
    // `||=` keeps a name that the material's creator has already set.
    owned.track(material).name ||= name;
  }
  return materials;
}

/**
 * Shared by the built and the carved jade, so a change here affects both. Only the built one adds
 * the masonry texture.
 */
const WHITE_JADE = {
  color: 0xf4faf8,
  emissive: 0x2e4648,
  emissiveIntensity: 0.18,
  roughness: 0.36,
  metalness: 0.04,
};

/**
 * Drawn with the piece's own texture coordinates, since its material sets no `tilesPerMeter`. The
 * picture's proportions are 7 to 3.
 */
const GATE_PLAQUE = {
  texts: ['南天门'],
  width: 448,
  height: 192,
  isVertical: false,
  edgeColour: '#e2bd62',
  borderColour: '#8a5a14',
  textColour: '#8c1f14',
};

/**
 * Each option becomes a uniform. The shader tests `isMasonry` first, then `tilesPerMeter`, so
 * `worn` has no effect on masonry. Masonry also needs a `tilesPerMeter`: with 0, all points would
 * read the same spot of the texture.
 */
interface StoneDrawing {
  /** The pieces have vertex colours. All others are white. */
  isPainted?: boolean;
  /**
   * Projects the texture onto a piece from above and from the sides, so that it moves with the piece. Without
   * it, the piece's texture coordinates are used.
   */
  tilesPerMeter?: number;
  /**
   * Rows of stones run horizontally around each wall. Without it, the texture is blended around corners, as
   * on rock.
   */
  isMasonry?: boolean;
  /** How much of the texture is hidden on horizontal surfaces, as if covered by grass. */
  worn?: number;
  /** How much the sea of clouds hides far below. */
  cloudFade?: number;
  /**
   * Gives each triangle one normal, computed from the change of position between neighbouring
   * pixels, so that edges look sharp even if the shape has smooth normals.
   */
  isFaceted?: boolean;
  /** Keeps its own colour, regardless of light and distance. */
  isLight?: boolean;
}

/**
 * All lit materials share one program. They differ only in their uniforms, and those without a texture use a
 * white one.
 */
function createStoneMaker(plain: Texture) {
  return (look: MeshStandardMaterialParameters, drawing: StoneDrawing = {}): MeshStandardMaterial => {
    // The zeros switch each effect off. A value of 0.07 tiles per metre repeats the picture about
    // every 14.3 m, and 0.14 about every 7.1 m.
    const { tilesPerMeter = 0, isMasonry = false, worn = 0, cloudFade = 0 } = drawing;
    const { isPainted = false, isFaceted = false, isLight = false } = drawing;
    // Texture and vertex colours are switched on for all, because three.js compiles different
    // programs with and without them. `look` comes last and so overrides the defaults.
    const material = new MeshStandardMaterial({ metalness: 0, map: plain, vertexColors: true, ...look });
    // The key can be the same for all, because the shader edits are too. Whatever differs between
    // materials has to be a uniform.
    extendMaterial(material, {
      key: 'xianxia_cliff_cloud_fade_v1',
      uniforms: {
        uIsPainted: { value: isPainted },
        uTilesPerMeter: { value: tilesPerMeter },
        uIsMasonry: { value: isMasonry },
        uWorn: { value: worn },
        uCloudFade: { value: cloudFade },
        uIsFaceted: { value: isFaceted },
        uIsLight: { value: isLight },
      },
      vertex: [...WORLD_POINT, ...PIECE_POINT],
      fragment: STONE_FRAGMENT,
    });
    return material;
  };
}

/**
 * Passes on position and normal as they are before the piece is placed, so that the texture sticks
 * to a piece that moves. Shapes that are not painted get white, as their vertex colours would
 * otherwise tint the texture.
 */
const PIECE_POINT: ShaderEdit[] = [
  {
    anchor: '#include <common>',
    code: 'uniform bool uIsPainted;\nvarying vec3 vPiecePoint;\nvarying vec3 vPieceNormal;',
  },
  { anchor: '#include <color_vertex>', code: 'if (!uIsPainted) vColor.rgb = vec3(1.0);' },
  { anchor: '#include <begin_vertex>', code: 'vPiecePoint = position;\nvPieceNormal = normal;' },
];

/**
 * On masonry, faces with a normal steeper than 0.8 in y use x and z. Others use the distance along
 * the wall and the height, and the 0.0001 avoids normalizing a zero vector. On rock, three
 * projections are mixed by the fourth power of the normal: (0.6, 0.8, 0) gives 0.24 from the side
 * and 0.76 from above. Haze grows slowly, from about 6.5 % at a depth of 200 to 34 % at 500. The
 * cloud colour sets in 15 m below the world's zero and is strongest from 48 m down, where a
 * `cloudFade` of 0.82 leaves 18 % of the rock.
 */
const STONE_FRAGMENT: ShaderEdit[] = [
  {
    anchor: '#include <common>',
    code: /* glsl */ `
uniform float uTilesPerMeter;
uniform bool uIsMasonry;
uniform float uWorn;
uniform float uCloudFade;
uniform bool uIsFaceted;
uniform bool uIsLight;
varying vec3 vPiecePoint;
varying vec3 vPieceNormal;
varying vec3 vWorldPoint;
${DISPLAY_COLOR_GLSL}`,
  },
  {
    anchor: '#include <map_fragment>',
    place: 'instead',
    code: /* glsl */ `
#ifdef USE_MAP
if (uIsMasonry) {
  vec3 wall = normalize(cross(dFdx(vPiecePoint), dFdy(vPiecePoint)));
  vec3 tile = vPiecePoint * uTilesPerMeter;
  vec2 along = normalize(vec2(-wall.z, wall.x) + vec2(0.0001, 0.0));
  diffuseColor.rgb *= texture2D(map, abs(wall.y) > 0.8 ? tile.xz : vec2(dot(along, tile.xz), tile.y)).rgb;
} else if (uTilesPerMeter > 0.0) {
  vec3 upright = normalize(vPieceNormal);
  vec3 facing = pow(abs(upright), vec3(4.0));
  facing /= max(facing.x + facing.y + facing.z, 0.0001);
  vec3 tile = vPiecePoint * uTilesPerMeter;
  vec3 picture = facing.x * texture2D(map, tile.zy).rgb + facing.y * texture2D(map, tile.xz).rgb
    + facing.z * texture2D(map, tile.xy).rgb;
  diffuseColor.rgb *= mix(picture, vec3(0.8), uWorn * smoothstep(0.6, 0.9, upright.y));
} else {
  diffuseColor *= texture2D(map, vMapUv);
}
#endif`,
  },
  {
    anchor: '#include <normal_fragment_begin>',
    code: 'if (uIsFaceted) normal = normalize(cross(dFdx(vViewPosition), dFdy(vViewPosition)));',
  },
  {
    anchor: '#include <opaque_fragment>',
    place: 'before',
    code: 'if (uIsLight) outgoingLight = diffuseColor.rgb;',
  },
  {
    // The battle's own fog would completely hide everything beyond the battlefield. Here it only makes
    // distant islands slightly paler than near ones.
    anchor: '#include <fog_fragment>',
    place: 'instead',
    code: /* glsl */ `
#ifdef USE_FOG
float haze = uIsLight ? 0.0 : 0.0013 * vFogDepth;
gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, 1.0 - exp(-haze * haze));
#endif`,
  },
  {
    anchor: '#include <dithering_fragment>',
    place: 'before',
    code: /* glsl */ `
float sunken = uCloudFade * smoothstep(15.0, 48.0, -vWorldPoint.y);
gl_FragColor.rgb = mix(gl_FragColor.rgb, displayToOutput(vec3(0.84, 0.94, 0.94)), sunken);`,
  },
];
