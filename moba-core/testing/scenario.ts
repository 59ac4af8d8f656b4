import { createPlaceholderHeroDef } from '#core/heroes/hero-registry';
import { type PlayTeam, type SkillKey, type Team, TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { MapLayout, MapWall } from '#core/model/map-layout';
import type { MatchEvent, MatchEventOf, MatchEventType } from '#core/model/match-events';
import type { SpawnHeroOptions, Unit } from '#core/model/unit';
import type { CommandResult, UnitCommand } from '#core/model/unit-command';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { Ground, groundOf } from '#core/world/ground';
import { MatchWorld } from '#core/world/match-world';
import { finishNewUnit } from '#core/world/spawning/create-unit';

/*
 * A small real match for tests:
 *
 *   const match = scenario();
 *   const hero = match.hero('blue', { x: 1000, y: 1000 });
 *   const foe = match.hero('red', { x: 1100, y: 1000 });
 *   match.order(hero, { type: 'AttackUnit', targetId: foe.id });
 *   match.run(2);
 *   expect(match.eventsOf('Damage').length).toBeGreaterThan(0);
 */

export interface ScenarioOptions {
  /** "open" (default): empty flat ground of 6000 by 6000. "real": the mode's own map. */
  map?: 'open' | 'real';
  /** Walls on the open map, each given by the corners of a polygon. */
  walls?: Vec2[][];
  modeId?: string;
  seed?: number;
  /** Whether turrets, inhibitors and nexuses exist and act. */
  structures?: boolean;
  /** Waves, jungle and pickups. */
  spawners?: boolean;
  /** If false, both teams see everything. */
  fog?: boolean;
  /** Seconds for which heroes are locked in their fountains. */
  barrierSec?: number;
}

export interface ScenarioHeroOptions extends Partial<Omit<SpawnHeroOptions, 'team'>> {
  /** Stats of a simple hero that differ from `PLAIN_STATS`. */
  base?: Partial<UnitBaseStats>;
  /** Skills of a simple hero; those not given do nothing. */
  skills?: Partial<Record<SkillKey, SkillDefinition>>;
  /** Fields to set on the spawned unit. */
  set?: Partial<Unit>;
}

export interface ScenarioUnitOptions extends Vec2 {
  /** Stats that differ from `PLAIN_STATS`. */
  base?: Partial<UnitBaseStats>;
  /** Fields to set on the spawned unit. */
  set?: Partial<Unit>;
}

export function scenario(options: ScenarioOptions = {}): Scenario {
  return new Scenario(options);
}

export class Scenario {
  readonly world: MatchWorld;
  /** All events so far. */
  readonly events: MatchEvent[] = [];
  private heroCount = 0;

  constructor(options: ScenarioOptions) {
    const modeId = options.modeId ?? 'classic_5v5';
    const ground = options.map === 'real' ? groundOf(modeId) : openGround(options.walls ?? []);
    this.world = new MatchWorld({
      modeId,
      seed: options.seed ?? 1,
      ...ground.share(),
      skipStructures: !options.structures,
      skipSpawners: !options.spawners,
      disableFogOfWar: !options.fog,
      fountainBarrierDurationSec: options.barrierSec ?? 0,
      openingIntroDurationSec: 0,
    });
  }

  /** A simple hero with round numbers and no runes; or, with a `heroId`, the real one. */
  hero(team: PlayTeam, options: ScenarioHeroOptions = {}): Unit {
    const { base, skills, set, ...spawn } = options;
    const plain =
      spawn.heroId || spawn.heroDef
        ? undefined
        : {
            ...createPlaceholderHeroDef('plain', { skills }),
            baseStats: { ...PLAIN_STATS, ...base },
          };
    const hero = this.world.spawnHero({
      playerId: `player_${++this.heroCount}`,
      heroDef: plain,
      x: 3000,
      y: 3000,
      ...spawn,
      team,
    });
    if (plain && !spawn.runePage) {
      hero.runePage = null;
      finishNewUnit(this.world, hero);
    }
    Object.assign(hero, set);
    return hero;
  }

  /** A simple unit of another kind with `PLAIN_STATS`; it does nothing by itself. */
  place(kind: 'minion' | 'monster' | 'summon' | 'turret', team: Team, options: ScenarioUnitOptions): Unit {
    const { base, set, x, y } = options;
    const baseStats = { ...PLAIN_STATS, ...base };
    const unit = this.world.spawnPveUnit({ tag: kind, team, name: kind, x, y, baseStats });
    return Object.assign(unit, set);
  }

  /** Gives one order and returns the world's result. */
  order(unit: Unit, command: UnitCommand): CommandResult {
    return this.world.applyUnitCommand(unit, command);
  }

  run(seconds: number): this {
    return this.ticks(Math.round(seconds * TICKS_PER_SECOND));
  }

  ticks(count: number): this {
    for (let i = 0; i < count; i++) this.step();
    return this;
  }

  /** Runs until the condition is met; throws if that takes too long. */
  runUntil(condition: () => boolean, maxSeconds = 60): this {
    for (let i = 0; i < maxSeconds * TICKS_PER_SECOND; i++) {
      if (condition()) return this;
      this.step();
    }
    if (!condition()) throw new Error(`the condition did not hold within ${maxSeconds} s: ${condition}`);
    return this;
  }

  eventsOf<Type extends MatchEventType>(type: Type): MatchEventOf<Type>[] {
    return this.events.filter((event): event is MatchEventOf<Type> => event.type === type);
  }

  private step(): void {
    this.world.stepTick();
    this.events.push(...this.world.drainEvents());
  }
}

let emptyGround: Ground | undefined;

function openGround(walls: Vec2[][]): Ground {
  if (walls.length > 0) return new Ground(openMap(walls));
  emptyGround ??= new Ground(openMap([]));
  return emptyGround;
}

const OPEN_SIZE = 6000;

function openMap(walls: Vec2[][]): MapLayout {
  const corner = { x: 400, y: 400 };
  const farCorner = { x: OPEN_SIZE - 400, y: OPEN_SIZE - 400 };
  return {
    variant: 'classic_3v3',
    size: OPEN_SIZE,
    width: OPEN_SIZE,
    height: OPEN_SIZE,
    turrets: [],
    inhibitors: [],
    nexus: { blue: corner, red: farCorner },
    fountain: { blue: corner, red: farCorner },
    camps: [],
    pits: [],
    crabs: [],
    riverSpine: [],
    lanes: { top: [], mid: [corner, farCorner], bot: [] },
    gates: [],
    bushes: [],
    walls: walls.map(toWall),
    visionLayerZones: [],
    healthRelics: [],
  };
}

function toWall(polygon: Vec2[], index: number): MapWall {
  const id = `wall_${index + 1}`;
  return { id, name: id, team: 'neutral', thin: false, thickness: 100, blocksVision: true, polygon };
}
