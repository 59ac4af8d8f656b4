/*
 * Checks the fallback models from outside: the kind that an asset id is taken for, the height of
 * the sockets, and parts found by name. All tests share one library, and several compare
 * geometries by identity, so they rely on it returning the same object for the same figure.
 */
import type { Mesh } from 'three';
import { describe, expect, it } from 'vitest';
import { createFallbackModel, inferKindFromAssetId } from '#client/assets/fallback/fallback-model';
import { FigureLibrary } from '#client/assets/fallback/figure-library';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';

const library = new FigureLibrary();

/**
 * The cast hides a missing body; reading its geometry then throws and fails the test.
 */
function bodyOf(assetId: string, spec = {}): Mesh {
  return createFallbackModel(assetId, spec, library).getObjectByName('fallback_body') as Mesh;
}

describe('sculpted figures', () => {
  // The herald is a prop here although the monsters' species list has that word, as species do not
  // decide the kind.
  it.each([
    ['hero_libai', 'hero'],
    ['turret_x', 'turret'],
    ['drake_fire', 'monster'],
    ['summon_sheep', 'sheep'],
    ['prop_yangjian_flag', 'flag'],
    ['herald_rift', 'prop'],
  ])('takes %s for a %s', (assetId, kind) => expect(inferKindFromAssetId(assetId)).toBe(kind));

  it('gives every hero a figure and a weapon, and both sides theirs', () => {
    for (const heroId of HERO_DATA_TABLE.keys()) {
      const root = createFallbackModel(`hero_${heroId}`, { team: 'blue' }, library);
      const body = root.getObjectByName('fallback_body') as Mesh;
      expect(root.getObjectByName('fallback_weapon')?.children).toHaveLength(1);
      expect(root.getObjectByName('socket_weapon_r')).toBeDefined();
      // Asked for after the blue one, so that a cache which ignores the team would be noticed.
      expect(bodyOf(`hero_${heroId}`, { team: 'red' }).geometry).not.toBe(body.geometry);
      expect(bodyOf(`hero_${heroId}`, { team: 'blue' }).geometry).toBe(body.geometry);
    }
  });

  // Monsters hang theirs at 1.85 × species size × scale. The drake at scale 2 gets 1.85 × 2.1 × 2
  // = 7.77, so its overhead socket is expected at 8.12. Its capital letter also covers the
  // lower-casing of names.
  it.each([
    ['hero_agis', {}, 1.93],
    ['minion_melee', { subType: 'super_ranged' }, 1.52],
    ['minion_mage_red', {}, 0.88],
    ['tower_celestial_red', {}, 5.1],
    ['old_ruin', { kind: 'turret' }, 1.8],
    ['inhibitor_crystal_blue_ruin', {}, 1.15],
    ['nexus_citadel_blue', {}, 4.5],
    ['mob_x', { subType: 'Drake', scale: 2 }, 1.85 * 2.1 * 2],
    ['drake_elder', {}, 1.85 * 2.1],
    ['mob_red_buff', {}, 1.85 * 1.45],
    ['mob_wolf', {}, 1.85],
    ['herald_rift', {}, 1.1],
    ['ward_x', { subType: 'constructor' }, 1.1],
    ['prop_yangjian_flag', {}, 2.5],
    ['sheep', {}, 0.95],
    ['prop_spirit_crystal', { kind: 'summon' }, 1.45],
  ])('hangs the sockets of %s %j at its own height', (assetId, spec, height) => {
    const root = createFallbackModel(assetId, spec, library);
    expect(root.children.filter(({ name }) => name.startsWith('socket_'))).toHaveLength(6);
    expect(root.getObjectByName('socket_overhead')?.position.y).toBeCloseTo(height + 0.35);
  });

  it('recognises monsters by their asset, not by their displayed name', () => {
    // The displayed name contains no species word and would lead to the golem.
    const named = bodyOf('boss_baron', { kind: 'monster', subType: '九渊大龙' });
    expect(named.geometry).toBe(bodyOf('boss_baron').geometry);
    // Without this, the test would also pass if both ids fell back to the golem.
    expect(named.geometry).not.toBe(bodyOf('mob_golem').geometry);
  });

  it('names the parts that move on living structures', () => {
    const partOf = (assetId: string, part: string) =>
      createFallbackModel(assetId, { team: 'red' }, library).getObjectByName(part);
    expect(partOf('tower_celestial_red', 'turret_crystal')).toBeDefined();
    expect(partOf('nexus_citadel_red', 'nexus_ring')).toBeDefined();
    // A ruin has no moving ring, so a lookup by name must cope with finding nothing.
    expect(partOf('nexus_citadel_red_ruin', 'nexus_ring')).toBeUndefined();
  });
});
