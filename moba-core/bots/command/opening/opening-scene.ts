/*
 * Gathers what an opening decision needs into one scene and picks standing points in bushes from
 * it. The scene copies the fields of the question and adds the clock, both fountains, the map
 * centre and the two pits, with fixed coordinates for a pit that the map query doesn't find. Bush
 * picks share the scene's set of taken bushes, so the order in which members ask decides who gets
 * which bush.
 */
import { listBushesNear, pickBushAmbushPoint } from '#core/bots/awareness/places/bushes';
import { getObjectivePitCenter } from '#core/bots/awareness/places/map-queries';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { RoleByUnitId } from '#core/bots/command/commander-turn';
import type { OpeningPlan } from '#core/bots/command/team-plan';
import { enemyTeam, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface OpeningQuestion {
  openingPlan: OpeningPlan;
  roster: readonly Unit[];
  aliveAllies: readonly Unit[];
  visibleEnemies: readonly Unit[];
  roleByUnitId: RoleByUnitId;
  avgHealth: number;
  tempoSkill: number;
  tacticalMap: TacticalMap | undefined;
  humanAllyIds: ReadonlySet<number>;
}

/** The map data used during the opening, and the bushes already taken. Created for each decision. */
export interface OpeningScene extends OpeningQuestion {
  readonly world: World;
  readonly team: PlayTeam;
  readonly now: number;
  readonly centre: Vec2;
  readonly home: Vec2;
  readonly enemyHome: Vec2;
  readonly dragon: Vec2;
  readonly baron: Vec2;
  readonly takenBushes: Set<number>;
}

const DRAGON_PLACE = { x: 9800, y: 4600 };
const BARON_PLACE = { x: 5070, y: 10270 };

export function setOpeningScene(world: World, team: PlayTeam, question: OpeningQuestion): OpeningScene {
  const { width, height, fountain } = world.map;
  return {
    ...question,
    world,
    team,
    now: world.timeSec,
    centre: { x: width / 2, y: height / 2 },
    home: fountain[team],
    enemyHome: fountain[enemyTeam(team)],
    dragon: getObjectivePitCenter(world, 'dragon') ?? DRAGON_PLACE,
    baron: getObjectivePitCenter(world, 'baron') ?? BARON_PLACE,
    takenBushes: new Set(),
  };
}

export interface OpeningBushPost extends Vec2 {
  /** 0 if outside of bushes. */
  bushId: number;
}

export interface BushSearch {
  radius: number;
  skipEdgeBushes: boolean;
  /** 0 for the nearest bush, 1 for the next one. */
  slot: number;
}

/** A position in a bush near a point, avoiding bushes already taken if possible. */
export function pickOpeningBushPost(scene: OpeningScene, near: Vec2, search: BushSearch): OpeningBushPost {
  const { world, team, takenBushes, openingPlan, enemyHome } = scene;
  const bushes = listBushesNear(world, team, near.x, near.y, search.radius, search.skipEdgeBushes);
  let free = 0;
  for (const candidate of bushes) if (!takenBushes.has(candidate.bushId)) free++;
  // Clamps the slot to the last usable bush. With three bushes, one of them taken, two are free,
  // so slot 5 becomes index 1, the second free one. If all are taken, they all count again and get
  // shared. An empty list gives -1, and the loop never runs.
  let index = Math.min(search.slot, (free || bushes.length) - 1);
  for (const { bush, bushId } of bushes) {
    // Taken bushes are skipped before the index counts down, so the slot counts free bushes only.
    if (free > 0 && takenBushes.has(bushId)) continue;
    if (index-- > 0) continue;
    takenBushes.add(bushId);
    const slot = openingPlan.variantSalt + bushId;
    const { x, y } = pickBushAmbushPoint(world, team, bush, enemyHome.x, enemyHome.y, slot);
    return { x, y, bushId };
  }
  // No bush in range: the requested point itself is used, and nothing is marked as taken.
  return { ...walkable(scene, near.x, near.y), bushId: 0 };
}

export function walkable({ world, team }: OpeningScene, x: number, y: number): Vec2 {
  return world.navGrid.clampToWalkable(x, y, team);
}
