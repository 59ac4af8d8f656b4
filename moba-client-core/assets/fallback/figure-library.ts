import { BufferGeometry, Mesh } from 'three';
import { colorShape, type FigureShape, type Surface } from '#client/assets/fallback/figure-shape';
import {
  type PackedShape,
  type ShapePack,
  type SurfacesByName,
  unpackShape,
} from '#client/assets/fallback/packed-shape';
import { FigureMaterial } from '#client/render/figure-material';
import type { MinionSkinId } from '#core/catalogs/minion-skins';

/**
 * A geometry that many figures use at the same time. Removing a figure disposes its parts, but this one is
 * kept until its library releases it.
 */
export class FigureGeometry extends BufferGeometry {
  override dispose(): void {}

  /** Releases the data on the graphics card. The geometry can be filled and drawn again. */
  release(): void {
    super.dispose();
  }
}

export interface FigureShadows {
  cast?: boolean;
  receive?: boolean;
}

export function figureMesh(name: string, geometry: BufferGeometry, shadows: FigureShadows = {}): Mesh {
  const mesh = new Mesh(geometry, new FigureMaterial());
  mesh.name = name;
  mesh.castShadow = shadows.cast ?? true;
  mesh.receiveShadow = shadows.receive ?? true;
  return mesh;
}

/**
 * Written by `tools/art/figures.ts`. Because they are scripts, they are always available together with the
 * game.
 */
const PACKS = {
  structures: () => import('#client/assets/fallback/packs/structures'),
  minions: () => import('#client/assets/fallback/packs/minions'),
  heroes: () => import('#client/assets/fallback/packs/heroes'),
  ruins: () => import('#client/assets/fallback/packs/ruins'),
  monsters: () => import('#client/assets/fallback/packs/monsters'),
  beasts: () => import('#client/assets/fallback/packs/beasts'),
  smallThings: () => import('#client/assets/fallback/packs/small-things'),
};

export type PackName = keyof typeof PACKS;

/** After a pack could not be loaded. */
const RETRY_MS = 3000;

const loadedPacks = new Map<PackName, ShapePack>();

async function loadPack(name: PackName): Promise<ShapePack> {
  const pack: ShapePack = loadedPacks.get(name) ?? (await PACKS[name]()).SHAPES;
  loadedPacks.set(name, pack);
  return pack;
}

const unpackedShapes = new Map<PackedShape, FigureShape>();

/** Both teams share it. */
function unpackOnce(packed: PackedShape): FigureShape {
  const shape = unpackedShapes.get(packed) ?? unpackShape(packed);
  unpackedShapes.set(packed, shape);
  return shape;
}

/** Loads what every match needs at its start, while the players are still choosing their heroes. */
export async function prepareFigures(): Promise<void> {
  const prepare = async (name: PackName) => Object.values(await loadPack(name)).forEach(unpackOnce);
  await Promise.all((['structures', 'minions', 'heroes'] as const).map(prepare));
}

/** The geometries of the figures that one asset manager has created. */
export class FigureLibrary {
  /** Minions use the colours of this skin set. */
  minionSkinId: MinionSkinId = 'default';
  private readonly geometries = new Map<string, FigureGeometry>();
  private readonly awaited = new Set<Promise<void>>();

  /**
   * A shape in the colours of a certain unit. The geometry is empty until its pack has loaded, and then
   * appears in every figure that uses it.
   */
  get(shape: `${PackName}/${string}`, wearer = '', dress: () => SurfacesByName = () => ({})): FigureGeometry {
    const key = `${shape}:${wearer}`;
    let geometry = this.geometries.get(key);
    if (!geometry) {
      geometry = new FigureGeometry();
      this.geometries.set(key, geometry);
      this.fill(key, geometry, dress());
    }
    return geometry;
  }

  /** Resolves when all figures requested so far have their shapes. */
  async whenFilled(): Promise<void> {
    await Promise.all(this.awaited);
  }

  dispose(): void {
    for (const geometry of this.geometries.values()) geometry.release();
    this.geometries.clear();
  }

  private fillLater(key: string, geometry: FigureGeometry, dyes: SurfacesByName): void {
    if (this.geometries.get(key) === geometry) this.fill(key, geometry, dyes);
  }

  private fill(key: string, geometry: FigureGeometry, dyes: SurfacesByName): void {
    const [packName, shapeName = ''] = key.split(/[/:]/) as [PackName, string?];
    const paint = (pack: ShapePack): void => {
      const packed = pack[shapeName];
      if (!packed) throw new Error(`There is no shape for ${key}`);
      const surfaces = packed.surfaces.map(({ dye = '', ...own }) => ({ ...dyes[dye], ...own }) as Surface);
      geometry.release();
      colorShape(unpackOnce(packed), surfaces, geometry);
    };
    const pack = loadedPacks.get(packName);
    if (pack) {
      paint(pack);
      return;
    }
    const filled = loadPack(packName)
      .then(paint)
      .catch((error: unknown) => {
        console.warn(`[AssetManager] no shape for ${key}:`, error);
        // Figures that already use the geometry, such as turrets, are never created again.
        if (!loadedPacks.has(packName)) setTimeout(() => this.fillLater(key, geometry, dyes), RETRY_MS);
      })
      .finally(() => this.awaited.delete(filled));
    this.awaited.add(filled);
  }
}
