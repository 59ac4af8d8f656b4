/*
 * Sets up still figures for pictures of the map. `people` takes positions from the map layout and
 * `fight` computes two facing armies, but both end in `stand`, which converts map coordinates to
 * the scene, puts the figure on the terrain and adds it to `group`. The caller has to add `group`
 * to a scene; `clear` empties it for the next arrangement.
 */
import { Group } from 'three';
import type { AssetManager } from '#client/assets/asset-manager';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { coreFacingToSceneYaw, coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { findFigureMaterials, poseFigure } from '#client/render/figure-material';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { HEROES } from './lineups';

/** Places on the map that represent the different kinds of terrain. */
export const PLACES: Readonly<Record<string, readonly [x: number, y: number]>> = {
  base: [1900, 1900],
  fountain: [800, 800],
  red_base: [12900, 12900],
  gate: [3500, 3500],
  lane: [5950, 6150],
  top_lane: [980, 8300],
  river: [9300, 5600],
  ford: [7435, 7435],
  pit: [9780, 4400],
  baron: [5050, 10500],
  jungle: [4040, 7500],
  woods: [7600, 4300],
  edge: [13200, 1600],
};

/**
 * From the type of a camp to the end of an asset id: a `gromp` camp gets `mob_toad`.
 */
const SPECIES = {
  blue: 'blue_buff',
  red: 'red_buff',
  wolf: 'wolf',
  bird: 'raptor',
  golem: 'golem',
  gromp: 'toad',
};

/** Places figures on the map in the same way as a match. */
export class Stage {
  readonly group = new Group();

  constructor(private readonly assets: AssetManager) {}

  stand(assetId: string, spec: FallbackModelSpec, at: Vec2, facing = 0): void {
    const { root } = this.assets.createSyncFallbackInstance(assetId, spec);
    const { x, z } = coreToScene(at.x, at.y);
    root.position.set(x, terrainElevationAtCore(at.x, at.y), z);
    root.rotation.y = coreFacingToSceneYaw(facing);
    // The phase comes from the position, so neighbours differ in pose, yet the same place gives
    // the same pose in each run.
    poseFigure(findFigureMaterials(root), { phase: at.x + at.y, stride: 0.5 });
    this.group.add(root);
  }

  /** Adds the structures and monsters of a new match. */
  people({ turrets, inhibitors, nexus, camps, pits, crabs }: MapLayout): void {
    for (const { team, pos } of turrets) this.stand(`tower_celestial_${team}`, { team }, pos);
    for (const { team, pos } of inhibitors) this.stand(`inhibitor_crystal_${team}`, { team }, pos);
    for (const team of ['blue', 'red'] as const) this.stand(`nexus_citadel_${team}`, { team }, nexus[team]);
    for (const { campType, pos, facing } of camps) this.stand(`mob_${SPECIES[campType]}`, {}, pos, facing);
    for (const { pos } of crabs) this.stand('mob_crab', {}, pos, 0.8);
    for (const { id, center, mouthTarget } of pits) {
      // The angle from the centre of the pit to its mouth, so that the monster looks at the
      // entrance.
      const facing = Math.atan2(mouthTarget.y - center.y, mouthTarget.x - center.x);
      this.stand(id === 'pit_baron' ? 'boss_baron' : 'drake_fire', {}, center, facing);
    }
  }

  /** Two teams fighting, with `waves` of 7 minions on each side. */
  fight([x, y]: readonly [number, number], waves: number): void {
    // Blue and red alternate, and each pair shares a place along the front, 200 apart from -400 to
    // 400. Index 3 is red with `out` 190 and `across` -200; index 4 is blue with 300 and 0.
    for (const [index, [assetId]] of HEROES.slice(0, 10).entries()) {
      const team = index % 2 === 0 ? 'blue' : 'red';
      const out = 190 + 110 * (index % 3);
      this.standInRank({ x, y }, team, out, (Math.floor(index / 2) - 2) * 200, [assetId, { team }]);
    }
    const ranks = ['melee', 'melee', 'melee', 'ranged', 'ranged', 'cannon', 'super'];
    for (const team of ['blue', 'red'] as const) {
      for (let index = 0; index < waves * ranks.length; index += 1) {
        const subType = ranks[index % ranks.length]!;
        // Six minions stand in a line, 110 apart, and each further line is 120 behind. Index 7,
        // the first of the second wave, gets `across` -340 and `out` 210.
        const across = (index % 6) * 110 - 450;
        const out = 90 + 120 * Math.floor(index / 6);
        const minion = { kind: 'minion', subType, team } as const;
        this.standInRank({ x, y }, team, out, across, [`minion_${subType}`, minion]);
      }
    }
  }

  clear(): void {
    this.group.clear();
  }

  /** `out` points back to the team's base, `across` along the front line. */
  private standInRank(
    centre: Vec2,
    team: 'blue' | 'red',
    out: number,
    across: number,
    [assetId, spec]: readonly [string, FallbackModelSpec],
  ): void {
    // The bases lie on the diagonal of the map, blue at the low end, so both axes are turned by 45
    // degrees. For blue with `out` 190 and `across` -400 the offset from the centre is about 148,
    // -417.
    const back = team === 'blue' ? -out : out;
    const at = {
      x: centre.x + (back - across) * Math.SQRT1_2,
      y: centre.y + (back + across) * Math.SQRT1_2,
    };
    // About a quarter of pi and its opposite, so the teams look at each other along the diagonal.
    this.stand(assetId, spec, at, team === 'blue' ? 0.8 : -2.35);
  }
}
