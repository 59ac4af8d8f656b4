/*
 * Runs a real match in memory and turns its state into the data one receiver would get. Ten bots
 * are seated on construction, step advances the simulation, and frame gathers the receiver's view
 * together with the pending events. The caller decides by its calls how many ticks lie between two
 * frames. View and event source share one hero template table.
 */
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { SEAT_ROLES } from '#core/model/systems';
import { MatchWorld } from '#core/world/match-world';
import { FrameView } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { convertCoreEvents, type EventSource } from '#shared/projection/match-events';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import type { MatchMeta } from '#shared/transport/battle-transport';
import type { WireEventRecord } from '#shared/wire/event-record';
import type { SnapshotFrameInput } from '#shared/wire/snapshot-codec';
import { WireTeam } from '#shared/wire/wire-enums';

/**
 * A player gets fog only on ticks divisible by this, such as 3, 6 and 9; a spectator gets it with
 * every frame.
 */
const FOG_EVERY_TICKS = 3;

export interface PlayedFrame {
  /** Input for the snapshot encoder; its entities are overwritten by the next frame. */
  input: SnapshotFrameInput;
  events: WireEventRecord[];
}

/** A real match of bots as sent to one receiver: the player of the first blue hero, or a spectator. */
export class PlayedMatch {
  readonly world: MatchWorld;
  readonly view: FrameView;
  private readonly isSpectated: boolean;
  private readonly eventSource: EventSource;

  constructor({ seed = 7, spectated = false } = {}) {
    this.world = new MatchWorld({ seed });
    // The heroes must be seated before the view is made, which needs the id of heroes[0].
    seatBots(this.world);
    const heroTemplates = new HeroTemplateTable();
    const { getUnit, heroes } = this.world;
    this.isSpectated = spectated;
    this.eventSource = { getUnit, heroTemplates, nextEventSeq: 1 };
    this.view = new FrameView(this.world, heroTemplates, {
      heroId: spectated ? 0 : heroes[0]!.id,
      team: 'blue',
      spectates: spectated,
    });
  }

  /** Plays one tick. The nexuses cannot be destroyed, so the match never ends. */
  step(): void {
    for (const structure of this.world.allStructures) {
      // Done before every tick, so damage to a nexus cannot add up from one tick to the next.
      if (structure.kind === 'nexus') structure.hp = structure.stats.maxHp;
    }
    this.world.stepTick();
  }

  /** Returns what has happened since the last frame. */
  frame(): PlayedFrame {
    const { world, view, isSpectated } = this;
    // The view is filled before its entities are read and before events are converted with it.
    view.gather();
    const hasFog = isSpectated || world.tick % FOG_EVERY_TICKS === 0;
    // Match time is in tenths of a second, so 95.04 s becomes 950. Viewer team and hero stay
    // undefined for a spectator.
    const input = {
      serverTick: world.tick,
      ackCmdSeq: 0,
      matchTimeDeci: Math.round(world.timeSec * 10),
      entities: view.entities,
      viewerTeam: isSpectated ? undefined : WireTeam.Blue,
      viewerHeroId: isSpectated ? undefined : world.heroes[0]!.id,
      fogGrid: hasFog ? view.refreshFog() : undefined,
      globalStats: computeGlobalStats(world),
    };
    return { input, events: convertCoreEvents(world.drainEvents(), view, this.eventSource) };
  }

  /**
   * The hero with entity id 1 is described as the human one, although a bot plays it as well.
   */
  describe(): MatchMeta {
    const { world } = this;
    return {
      matchId: `played_${world.rng.seed}`,
      mapId: world.map.variant,
      modeId: world.modeId,
      players: world.heroes.map(({ id, playerId, name, heroId, team }) => ({
        entityId: id,
        playerId: playerId!,
        name,
        heroId: heroId!,
        skinId: '',
        team: team === 'red' ? 'red' : 'blue',
        isBot: id !== 1,
      })),
    };
  }
}

function seatBots(world: MatchWorld): void {
  // Seats 0 to 4 are blue and 5 to 9 are red; each team runs through the five roles in the same
  // order.
  for (let seat = 0; seat < 10; seat++) {
    const role = SEAT_ROLES[seat % 5]!;
    // With seed 7, seat 0 takes roster entry 7 and seat 1 entry 8, wrapping around at the end, so
    // another seed shifts the line-up.
    const heroId = DEFAULT_HERO_ROSTER_IDS[(world.rng.seed + seat) % DEFAULT_HERO_ROSTER_IDS.length]!;
    const spells = role === 'jungle' ? ['s_smite', 's_flash'] : getBotHeroProfile(heroId).defaultSpells;
    const team = seat < 5 ? 'blue' : 'red';
    const hero = world.spawnHero({ playerId: `${team}_${role}`, team, heroId, spells });
    world.ai.attachBot(hero, { role, tier: 'hard' });
  }
}
