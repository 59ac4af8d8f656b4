/*
 * Encodes the frames for one hero of a team, decodes them again and compares the result with what
 * the world says the team can see. Each tick, look first notes which units are visible, then
 * encodes, and then checks the decoded entities and events. Units are judged by id, zones and
 * walls also by position, and events by the units or places they name. Whatever fails goes to the
 * report callback, and the match plays on.
 */
import { FrameEncoder } from '#battle/host/frame-encoder';
import type { PlayTeam } from '#core/model/basics';
import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import type { WireEntity } from '#shared/wire/entity-record';
import { decodeEventBlock } from '#shared/wire/event-codec';
import type { WireEvent } from '#shared/wire/event-record';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';
import { RELIC_ZONE_SUBTYPE } from '#shared/wire/template-ids';
import { EntityKind, WireEventType, WireTeam } from '#shared/wire/wire-enums';

/** Dead units are still reported for a moment after they were last seen. */
const MEMORY_TICKS = 12;
/** Positions are rounded for transmission. */
const BLUR = 4;
const AROUND = [
  [0, 0],
  [BLUR, BLUR],
  [BLUR, -BLUR],
  [-BLUR, BLUR],
  [-BLUR, -BLUR],
] as const;

/**
 * Reads the frames sent to one player of a match, as the player's client does, and reports everything in them
 * that the player's team cannot see.
 */
export class SightWatch {
  readonly frames: FrameEncoder;
  /**
   * Kept from frame to frame, because decoding updates it in place. After each frame, look checks
   * all entities in it.
   */
  private readonly held = createSnapshotDecodeState();
  private readonly side: WireTeam;
  private readonly heroId: number;
  private readonly lastSeenTick = new Map<number, number>();
  private events: readonly MatchEvent[] = [];

  constructor(
    private readonly world: MatchWorld,
    private readonly team: PlayTeam,
    private readonly report: (key: string, text: string) => void,
  ) {
    this.side = team === 'blue' ? WireTeam.Blue : WireTeam.Red;
    // The first hero of the team stands for its player, so the team must have at least one hero.
    this.heroId = world.heroes.find((hero) => hero.team === team)!.id;
    // The match's event queue is drained only once, for all teams.
    const shown = Object.create(world, { drainEvents: { value: () => this.events } }) as MatchWorld;
    // The encoder reads the real world through the prototype of this object. Only drainEvents
    // differs: it returns the events last passed to look.
    this.frames = new FrameEncoder(shown, { heroId: this.heroId, team, spectates: false });
  }

  /** Call this after each tick with its events. */
  look(events: readonly MatchEvent[]): void {
    const { world, team, held } = this;
    // Must be set before encoding, or the encoder would get the events of the previous tick.
    this.events = events;
    // Must come before the checks: knows accepts a living enemy only if it was noted in this very
    // tick.
    for (const id of world.vision.getTeamVisibleSet(team)) this.lastSeenTick.set(id, world.tick);
    const { snapshotBytes, eventBytes } = this.frames.encode(false);
    decodeSnapshotFrame(snapshotBytes, held);
    for (const entity of held.entities.values()) {
      if (!this.maySee(entity)) this.complain(`entity of kind ${entity.kind}`, entity);
      // Details meant for the player alone may appear only on the player's own hero, not even on
      // teammates. Gold may be shown for the own side, but not for others.
      const isPrivate = entity.id !== this.heroId && entity.selfDetail;
      if (isPrivate || (entity.team !== this.side && entity.gold > 0)) this.complain('purse', entity);
    }
    if (!eventBytes) return;
    for (const { event } of decodeEventBlock(eventBytes)) {
      if (!this.mayHear(event)) this.complain(`event of type ${event.type}`, event);
    }
  }

  private complain(what: string, record: object): void {
    // The key names only the sort of finding, while the text adds the team and the whole record.
    this.report(`sight ${what}`, `${this.team} is told of an unseen ${what}: ${JSON.stringify(record)}`);
  }

  private maySee({ id, kind, team, ownerId, x, y, facing, hp, subType }: WireEntity): boolean {
    if (kind !== EntityKind.Zone && kind !== EntityKind.Wall) return this.knows(id);
    // Everybody knows which relics of the bridge are there.
    if (kind === EntityKind.Zone && subType === RELIC_ZONE_SUBTYPE) return true;
    // A zone or wall may be shown if it is the team's own, if its owner is known, or if its
    // position is in sight.
    if (team === this.side || this.knows(ownerId) || this.seesPlace(x, y)) return true;
    // For a straight wall, seeing one end is enough. Its health is also its length.
    const [dx, dy] = [(Math.cos(facing) * hp) / 2, (Math.sin(facing) * hp) / 2];
    // With facing 0 and 400 health, the ends lie 200 to either side of the centre. Walls of
    // another subtype are judged by their centre alone.
    const isStraight = kind === EntityKind.Wall && subType === 1;
    return isStraight && (this.seesPlace(x + dx, y + dy) || this.seesPlace(x - dx, y - dy));
  }

  private mayHear(event: WireEvent): boolean {
    switch (event.type) {
      case WireEventType.Damage:
      case WireEventType.Crit:
        return this.knows(event.targetId) || this.knows(event.sourceId);
      case WireEventType.Heal:
        return this.knows(event.targetId);
      case WireEventType.Cast:
        return this.knows(event.casterId);
      case WireEventType.LevelUp:
      case WireEventType.Recall:
        return this.knows(event.entityId);
      case WireEventType.Assist:
        return this.knows(event.victimId);
      // All players are told of these events, but not of their position.
      case WireEventType.Kill:
        return this.knows(event.victimId) || isNowhere(event);
      case WireEventType.ObjectiveKill:
        return (
          event.team === this.side ||
          isNowhere(event) ||
          this.knows(event.killerId) ||
          this.seesPlace(event.x, event.y)
        );
      case WireEventType.MissileHit:
        // A hit without a target passes, as there is no unit that it could reveal.
        return !event.targetId || this.knows(event.targetId) || this.seesPlace(event.x, event.y);
      // Turret shots are also reported to players who see only the target.
      case WireEventType.MissileSpawn:
        return (
          this.isOwn(event.ownerId) || this.knows(event.targetId ?? 0) || this.seesPlace(event.x, event.y)
        );
      case WireEventType.WardPlace:
        return event.team === this.side || this.seesPlace(event.x, event.y);
      case WireEventType.WardDestroy:
        return this.knows(event.wardId) || this.knows(event.killerId);
      case WireEventType.Gold:
        return this.isOwn(event.entityId);
      case WireEventType.Ping:
        return this.isOwn(event.senderId);
      case WireEventType.Emote:
        return this.knows(event.senderId);
      default:
        // Any event type not listed above is reported, so a new one needs its own case here.
        return event.type === WireEventType.TowerDestroy || event.type === WireEventType.GameOver;
    }
  }

  /** Units that have been removed cannot be revealed. */
  private isOwn(id: number): boolean {
    // An id without a unit counts as own, except 0, which stands for no unit in these checks.
    const unit = this.world.getUnit(id);
    return id !== 0 && (!unit || unit.team === this.team);
  }

  private knows(id: number): boolean {
    if (this.isOwn(id)) return true;
    const unit = this.world.getUnit(id);
    // Only id 0 can get here without a unit, since isOwn has accepted the others.
    if (!unit) return false;
    const { kind, alive, summonData } = unit;
    const isLandmark = kind === 'turret' || kind === 'inhibitor' || kind === 'nexus';
    if (isLandmark || summonData?.templateId === 'spirit_crystal') return true;
    // A unit that was never seen gets an infinite age and fails the comparison.
    const age = this.world.tick - (this.lastSeenTick.get(id) ?? Number.NEGATIVE_INFINITY);
    // A dead unit last seen at tick 100 is accepted up to tick 112 and reported from 113 on.
    return age <= (alive ? 0 : MEMORY_TICKS);
  }

  private seesPlace(x: number, y: number): boolean {
    const { vision } = this.world;
    // One visible point out of five is enough. A rounded position can fall just outside the
    // visible area although the exact one is inside.
    return AROUND.some(([dx, dy]) => vision.isPointVisibleToTeam(this.team, x + dx, y + dy));
  }
}

/**
 * In kill events, the position 0, 0 is taken to mean that no place is given away.
 */
function isNowhere({ x, y }: { x: number; y: number }): boolean {
  return x === 0 && y === 0;
}
