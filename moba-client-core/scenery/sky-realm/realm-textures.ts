/*
 * Fetches the pictures of the realm's surfaces and puts them on materials that already exist.
 * loadRealmPictures gathers the requests, runs them in parallel and returns the textures by name;
 * applyPictures then hands them to the materials through cover and emboss. A missing picture is no
 * error at either stage, because a material keeps what it had when it is given nothing.
 */
import { ClampToEdgeWrapping, type MeshStandardMaterial, type Texture } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { TextureLoadOptions } from '#client/assets/texture-cache';
import type { RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import type { CliffStyle } from '#client/scenery/sky-realm/shapes/rock-colours';

export interface SkyRealmFiles {
  cliffStyle: CliffStyle;
  cliffAlbedoUrl?: string;
  cliffNormalUrl?: string;
  /** A detailed model of the figure in the temple. */
  hdRulaiUrl?: string;
}

const DATA = { colorSpace: '' } as const;
/**
 * Only the vertical wrap is set: beyond the top or bottom edge the outermost texels are stretched,
 * so the picture does not start again.
 */
const TILES = { wrapT: ClampToEdgeWrapping } as const;

type Pictures = Partial<Record<keyof typeof PICTURES | 'cliff' | 'cliffNormal', Texture>>;

const PICTURES = {
  grass: ['grass_moss.jpg', {}],
  jadeCourt: ['jade_courtyard.jpg', {}],
  demonCourt: ['demon_courtyard.jpg', {}],
  roof: ['tianting_roof.jpg', TILES],
  roofNormal: ['tianting_roof_normal.jpg', { ...DATA, ...TILES }],
  wall: ['tianting_wall.jpg', {}],
  wallNormal: ['tianting_wall_normal.jpg', DATA],
  plaza: ['tianting_plaza.jpg', {}],
} as const satisfies Record<string, readonly [file: string, options: TextureLoadOptions]>;

/**
 * Textures that could not be loaded are absent. Without an asset catalog there are none, and nothing is
 * requested.
 */
export async function loadRealmPictures(
  assets: AssetManager,
  mapBaseUrl: string,
  files: SkyRealmFiles,
): Promise<Pictures> {
  await assets.loadManifest();
  if (!assets.hasMapFiles) return {};
  // One trailing slash is dropped, so "maps/a" and "maps/a/" both give "maps/a/textures".
  const base = `${mapBaseUrl.replace(/\/$/, '')}/textures`;
  const orders: [keyof Pictures, string, TextureLoadOptions][] = [
    ['cliff', files.cliffAlbedoUrl ?? `${base}/cliff_rock.jpg`, {}],
    ['cliffNormal', files.cliffNormalUrl ?? `${base}/cliff_rock_normal.jpg`, DATA],
  ];
  for (const name in PICTURES) {
    const key = name as keyof typeof PICTURES;
    orders.push([key, `${base}/${PICTURES[key][0]}`, PICTURES[key][1]]);
  }
  const pictures: Pictures = {};
  await Promise.all(
    orders.map(async ([name, url, options]) => {
      // The catch belongs to each picture. Without it, one failed request would reject Promise.all
      // and the others would be lost.
      const picture = await assets.loadTexture(url, { ...options, anisotropy: 2 }).catch(() => null);
      if (picture) pictures[name] = picture;
    }),
  );
  return pictures;
}

export function applyPictures(materials: RealmMaterials, pictures: Pictures, isSlate: boolean): void {
  const { cliffRockMat, celadonWallMat, emeraldTileMat } = materials;
  cover(cliffRockMat, { map: pictures.cliff });
  emboss(cliffRockMat, pictures.cliffNormal, isSlate ? 0.42 : 0.65);
  cover(materials.summitGrassMat, { map: pictures.grass });
  // The courtyard picture is used only if the plaza picture is absent.
  cover(materials.whiteJadeMat, { map: pictures.plaza ?? pictures.jadeCourt });
  cover(materials.danxiaStoneMat, { map: pictures.demonCourt });
  // If the roof's material already has a painted texture, it is the better one.
  if (!emeraldTileMat.map) cover(emeraldTileMat, { map: pictures.roof });
  // The three roofs share one normal texture, so a change to its settings shows on each of them.
  for (const roof of [emeraldTileMat, materials.vermilionTileMat, materials.buddhaGoldTileMat]) {
    emboss(roof, pictures.roofNormal, 0.75);
  }
  cover(celadonWallMat, { map: pictures.wall });
  emboss(celadonWallMat, pictures.wallNormal, 0.6);
}

function emboss(material: MeshStandardMaterial, normalMap: Texture | undefined, depth: number): void {
  cover(material, { normalMap });
  material.normalScale.set(depth, depth);
}

function cover(
  material: MeshStandardMaterial,
  { map, normalMap }: { map?: Texture | undefined; normalMap?: Texture | undefined },
): void {
  if (map) material.map = map;
  if (normalMap) material.normalMap = normalMap;
  // A material that gains its first map needs a different shader, which three.js builds only after
  // this flag is set.
  if (map || normalMap) material.needsUpdate = true;
}
