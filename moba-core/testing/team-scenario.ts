import { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { CommanderUpdateOptions } from '#core/bots/command/commander-turn';
import { TeamCommander } from '#core/bots/command/team-commander';
import type { MemberAssignment, TeamPlan } from '#core/bots/command/team-plan';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import { BotTierProfiles } from '#core/bots/difficulty/tier-profiles';
import { type LaneId, type PlayTeam, TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { TurretTier } from '#core/model/map-layout';
import type { MinionType } from '#core/model/minions';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { jungleScenario } from '#core/testing/jungle-scenario';
import { laneMinion } from '#core/testing/lane-scenario';
import type { Scenario, ScenarioOptions } from '#core/testing/scenario';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';

const TEAM_ROLES: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];

export interface TeamScenarioOptions extends ScenarioOptions {
  /** Match time at the start; 700 s by default. */
  atSec?: number;
  /** Skill level of the blue team's commander. */
  tier?: BotTierId;
  /** Where all heroes start, with a little space between the teams; at their fountains by default. */
  at?: Vec2;
}

/**
 * Two full teams on the real map that stay passive, and a commander for the blue team that decides when
 * asked.
 */
export class TeamScenario {
  readonly match: Scenario;
  readonly blue: Readonly<Record<SeatRole, Unit>>;
  readonly red: Readonly<Record<SeatRole, Unit>>;
  readonly map = new TacticalMap('blue');
  readonly commander = new TeamCommander('blue');
  readonly roles = new Map<number, SeatRole>();
  private readonly tier: BotTierId;

  constructor({ atSec = 700, tier = 'hard', at, ...options }: TeamScenarioOptions = {}) {
    this.match = jungleScenario({ map: 'real', structures: true, atSec, ...options });
    this.tier = tier;
    this.blue = this.spawnTeam('blue', at);
    this.red = this.spawnTeam('red', at && { x: at.x + 300, y: at.y + 300 });
    this.match.ticks(1);
  }

  /** Updates the team's knowledge and lets the commander decide. */
  decide(options: CommanderUpdateOptions = {}): TeamPlan {
    this.look();
    const { world } = this.match;
    const avgTier = BotTierProfiles[this.tier];
    return this.commander.update(world, this.roles, { tacticalMap: this.map, avgTier, ...options });
  }

  /** Updates what the blue team knows. */
  look(): TacticalMap {
    const { world } = this.match;
    world.rebuildSpatialHash();
    runOptimizedVisionUpdate(world);
    this.map.update(world, []);
    return this.map;
  }

  /** The latest assignment of the blue team's member with this role. */
  orderOf(role: SeatRole): MemberAssignment {
    return this.commander.getAssignment(this.blue[role].id)!;
  }

  /** Advances time without running the match. */
  wait(seconds: number): void {
    const { world } = this.match;
    world.tick += Math.round(seconds * TICKS_PER_SECOND);
    world.timeSec = world.tick / TICKS_PER_SECOND;
  }

  kill(...units: Unit[]): void {
    for (const unit of units) {
      Object.assign(unit, { alive: false, hp: 0, respawnAt: this.match.world.timeSec + 25 });
    }
  }

  /** Places heroes side by side. */
  gather(heroes: readonly Unit[], { x, y }: Vec2): void {
    for (const [index, hero] of heroes.entries())
      this.match.world.setUnitPosition(hero.id, x + index * 60, y);
  }

  structure(team: PlayTeam, lane: LaneId | 'nexus', tier: TurretTier | 'inhibitor'): Unit {
    return this.match.world.allStructures.find(
      ({ team: owner, turretData, inhibitorData }) =>
        owner === team &&
        (tier === 'inhibitor'
          ? inhibitorData?.lane === lane
          : turretData?.tier === tier && turretData.lane === lane),
    )!;
  }

  /** Places lane minions at a point of their lane. */
  wave(team: PlayTeam, lane: LaneId, { x, y }: Vec2, count = 5, minionType: MinionType = 'melee'): Unit[] {
    return Array.from({ length: count }, (_, index) =>
      laneMinion(this.match, team, minionType, { lane, x: x + index * 20, y }),
    );
  }

  private spawnTeam(team: PlayTeam, at = this.match.world.map.fountain[team]): Record<SeatRole, Unit> {
    const heroes = TEAM_ROLES.map((role, index) => {
      const spells = role === 'jungle' ? ['s_flash', 's_smite'] : ['s_flash', 's_ignite'];
      const hero = this.match.hero(team, { x: at.x + index * 60, y: at.y, level: 10, spells });
      this.roles.set(hero.id, role);
      return [role, hero] as const;
    });
    return Object.fromEntries(heroes) as Record<SeatRole, Unit>;
  }
}
