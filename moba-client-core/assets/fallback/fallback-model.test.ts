import { type Mesh, PerspectiveCamera, Scene } from 'three';
import { describe, expect, it } from 'vitest';
import { createFallbackModel, inferKindFromAssetId } from '#client/assets/fallback/fallback-model';
import { FigureBatches } from '#client/assets/fallback/figure-batches';
import { FigureLibrary } from '#client/assets/fallback/figure-sculptor';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

const library = new FigureLibrary();

function bodyOf(assetId: string, spec = {}): Mesh {
  return createFallbackModel(assetId, spec, library).getObjectByName('fallback_body') as Mesh;
}

describe('sculpted figures', () => {
  it.each([
    ['hero_libai', 'hero'],
    ['turret_x', 'turret'],
    ['drake_fire', 'monster'],
    ['summon_sheep', 'sheep'],
    ['prop_yangjian_flag', 'flag'],
    ['herald_rift', 'prop'],
  ])('takes %s for a %s', (assetId, kind) => expect(inferKindFromAssetId(assetId)).toBe(kind));

  it('gives every hero a figure and a weapon of his own, and both sides theirs', () => {
    const shapes = new Set<number>();
    for (const heroId of HERO_DATA_TABLE.keys()) {
      const root = createFallbackModel(`hero_${heroId}`, { team: 'blue' }, library);
      const body = root.getObjectByName('fallback_body') as Mesh;
      shapes.add(body.geometry.getAttribute('position').count);
      expect(root.getObjectByName('fallback_weapon')?.children).toHaveLength(1);
      expect(root.getObjectByName('socket_weapon_r')).toBeDefined();
      expect(bodyOf(`hero_${heroId}`, { team: 'red' }).geometry).not.toBe(body.geometry);
      expect(bodyOf(`hero_${heroId}`, { team: 'blue' }).geometry).toBe(body.geometry);
    }
    expect(shapes.size).toBe(HERO_DATA_TABLE.size);
  });

  it('tells monsters by their asset, not by the name that players read', () => {
    const named = bodyOf('boss_baron', { kind: 'monster', subType: '九渊大龙' });
    expect(named.geometry).toBe(bodyOf('boss_baron').geometry);
    expect(named.geometry).not.toBe(bodyOf('mob_golem').geometry);
  });

  it('names the parts that live structures move', () => {
    const partOf = (assetId: string, part: string) =>
      createFallbackModel(assetId, { team: 'red' }, library).getObjectByName(part);
    expect(partOf('tower_celestial_red', 'turret_crystal')).toBeDefined();
    expect(partOf('nexus_citadel_red', 'nexus_ring')).toBeDefined();
    expect(partOf('nexus_citadel_red_ruin', 'nexus_ring')).toBeUndefined();
  });
});

describe('figure batches', () => {
  function stage() {
    const scene = new Scene();
    const camera = new PerspectiveCamera(60, 1, 0.1, 500);
    camera.position.set(0, 10, 10);
    camera.lookAt(0, 0, 0);
    camera.updateMatrixWorld();
    const batches = new FigureBatches();
    scene.add(batches.group);
    const gather = () => {
      scene.updateMatrixWorld();
      batches.gather(scene, camera, null);
      return batches.group.children.map((mesh) => (mesh as unknown as { count: number }).count);
    };
    return { scene, batches, gather };
  }

  it('draws all alike at once, but nobody hidden, fading or out of sight', () => {
    const { scene, gather } = stage();
    const own = new FigureLibrary();
    const minions = Array.from({ length: 12 }, (_, k) => {
      const minion = createFallbackModel('minion_melee', { team: 'blue' }, own);
      minion.position.x = (k - 6) * 0.5;
      scene.add(minion);
      return minion;
    });
    expect(gather()).toEqual([12]);
    minions[0]!.visible = false;
    minions[1]!.position.z = 400;
    const fading = minions[2]!.getObjectByName('fallback_body') as Mesh;
    Object.assign(fading.material, { transparent: true, opacity: 0.5 });
    expect(gather()).toEqual([9]);
    expect(fading.layers.mask).toBe(1);
    Object.assign(fading.material, { transparent: false, opacity: 1 });
    expect(gather()).toEqual([10]);
    expect(fading.layers.mask).toBe(0);
    for (const minion of minions) minion.removeFromParent();
    expect(gather()).toEqual([0]);
    own.dispose();
    expect(gather()).toEqual([]);
  });
});
