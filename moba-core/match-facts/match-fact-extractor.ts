/*
 * Turns kill and objective events of a match into self-contained facts that hold copied names and
 * positions instead of live units. A call to ingest first observes the units of the world and then
 * walks the events in order, so that damage is tallied before the kill it led to is judged. The
 * extractor keeps a contest tracker and a count of scored kills between calls; both belong to one
 * match and have to be reset before the next. Evidence already attached to an event takes
 * precedence over the extractor's own.
 */
import { disambiguateHeroName } from '#core/match-facts/hero-names';
import { ObjectiveContestTracker, trackedTypeOf } from '#core/match-facts/objective-contest-tracker';
import type { PlayTeam, Team, Vec2 } from '#core/model/basics';
import type { LethalCauseKind } from '#core/model/damage';
import type { KillEvent, MatchEvent, ObjectiveKillEvent } from '#core/model/match-events';
import type { ContestedObjective, ObjectiveEvidence } from '#core/model/objective-evidence';
import type { DragonElement } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

interface FactHead {
  matchId: string;
  eventId: string;
  occurredTick: number;
  timeSec: number;
  tickPrecision: 'exact_tick';
  actorId?: number;
  actorName?: string;
  actorHeroId?: string;
  team?: PlayTeam;
  position: Vec2;
  /**
   * False for a hero kill whose victim has coordinates that are not finite; objective facts set it
   * to true even when a fallback position is used.
   */
  positionKnown: boolean;
  causeId?: string;
  causeKind: LethalCauseKind;
  /** Whether a hero made the kill, so that it counts for the score. */
  scored: boolean;
  isExecuted: boolean;
  isFirstBlood: boolean;
  isShutdown: boolean;
}

export interface KillFact extends FactHead {
  kind: 'kill';
  targetId: number;
  targetName: string;
  /**
   * Present only if the lethal cause was a skill.
   */
  skillSlot?: number;
  /** 0 when the kill is not scored. */
  multiKill: number;
  evidence: { assisterIds: number[]; bountyGold: number; victimTeam: Team };
}

export interface ObjectiveKillFact extends FactHead {
  kind: 'objective_kill';
  objectiveEvidence: ObjectiveEvidence;
  evidence: {
    objectiveType: ContestedObjective;
    element?: DragonElement;
    dragonSoulGranted?: DragonElement;
  };
}

/** Something that happened in a match, ready to be told. */
export type MatchFact = KillFact | ObjectiveKillFact;

export interface MatchFactOptions {
  matchId?: string;
  /** Whether the extractor has received all events since the start of the match. */
  consumedFromMatchStart?: boolean;
}

const TURRET_NAME = '防御塔';
/** Used when an epic monster's position is unknown. */
const BARON_PIT = { x: 4950, y: 10440 };
const DRAGON_PIT = { x: 9860, y: 4410 };

/** Converts match events into facts for the commentary. */
export class MatchFactExtractor {
  readonly objectiveTracker = new ObjectiveContestTracker();
  matchId: string;
  consumedFromMatchStart: boolean;
  /**
   * Serves only to infer first blood when an event carries no flag of its own.
   */
  scoredKillCount = 0;

  constructor({ matchId = 'local', consumedFromMatchStart = true }: MatchFactOptions = {}) {
    this.matchId = matchId;
    this.consumedFromMatchStart = consumedFromMatchStart;
  }

  /** Prepares for a new match; values not given are kept. */
  reset({ matchId, consumedFromMatchStart }: MatchFactOptions = {}): void {
    this.objectiveTracker.reset();
    this.matchId = matchId ?? this.matchId;
    this.consumedFromMatchStart = consumedFromMatchStart ?? this.consumedFromMatchStart;
    this.scoredKillCount = 0;
  }

  observeWorldState(world: World): void {
    for (const unit of world.units) {
      // Dead units are passed over, so observing them cannot create or change a state.
      const objectiveType = unit.alive ? trackedTypeOf(unit) : undefined;
      if (objectiveType) this.objectiveTracker.observeUnit(unit, objectiveType);
    }
  }

  /**
   * Returns the facts of the events, in order. Units that no longer exist are omitted or replaced by a
   * fallback.
   */
  ingestEvents(world: World, events: readonly MatchEvent[]): MatchFact[] {
    // Runs once per batch and before its events, so a reset or healing seen here wipes only damage
    // from earlier batches, not the damage added below.
    this.observeWorldState(world);
    const facts: MatchFact[] = [];
    events.forEach((event, index) => {
      // Damage yields no fact itself; it feeds the tally that a later objective kill in this or a
      // following batch is judged by.
      if (event.type === 'Damage') this.objectiveTracker.recordWorldDamage(world, event);
      if (event.type !== 'Kill' && event.type !== 'ObjectiveKill') return;
      // An event without a sequence number uses its index in the batch, which also counts events
      // that yield no fact.
      const eventId = factEventId(this.matchId, event.tick, event.seqInTick ?? index);
      const fact =
        event.type === 'Kill'
          ? this.readKill(world, event, eventId)
          : this.readObjectiveKill(world, event, eventId);
      if (fact) facts.push(fact);
    });
    return facts;
  }

  private readKill(world: World, event: KillEvent, eventId: string): KillFact | undefined {
    const victim = world.getUnit(event.victimId);
    // Deaths of other units are not told, and a victim already gone from the world cannot be named
    // or placed.
    if (victim?.kind !== 'hero') return undefined;
    const killer = event.killerId ? world.getUnit(event.killerId) : undefined;
    // A missing killer counts as an execution too, so a scored kill always has a hero as its
    // killer.
    const isExecuted = event.isExecuted || killer?.kind !== 'hero';
    const scored = !isExecuted;
    // Judged before the count goes up. With the order swapped, the first kill of a match would
    // already see a count of 1 and never be inferred as first blood.
    const isFirstBlood = isFirstBloodKill({
      authoritativeFlag: event.isFirstBlood,
      isExecuted,
      consumedFromMatchStart: this.consumedFromMatchStart,
      priorScoredKills: this.scoredKillCount,
    });
    if (scored) this.scoredKillCount++;
    // The actor's id is set only for heroes, while the name also covers turrets and monsters. The
    // team is given only for scored kills, and the position is the victim's. A scored kill without
    // a multi-kill value counts as 1.
    return {
      ...this.headOf(event, eventId, killer),
      kind: 'kill',
      actorName: killerName(world, killer),
      targetId: victim.id,
      targetName: disambiguateHeroName(victim, world.heroes),
      team: scored && killer?.team !== 'neutral' ? killer?.team : undefined,
      position: { x: victim.x, y: victim.y },
      positionKnown: Number.isFinite(victim.x) && Number.isFinite(victim.y),
      causeId: event.lethalCauseId,
      causeKind: event.lethalCauseKind ?? 'unknown',
      skillSlot: event.lethalCauseKind === 'skill' ? event.lethalSkillSlot : undefined,
      scored,
      isExecuted,
      isFirstBlood,
      isShutdown: scored && event.isShutdown,
      multiKill: scored ? (event.multiKill ?? 1) : 0,
      evidence: {
        assisterIds: [...event.assisterIds],
        bountyGold: Math.round(event.bountyGold ?? 0),
        victimTeam: victim.team,
      },
    };
  }

  private readObjectiveKill(
    world: World,
    event: ObjectiveKillEvent,
    eventId: string,
  ): ObjectiveKillFact | undefined {
    const { objectiveType, objectiveUnitId, killerId, lethalCauseId, element, dragonSoulGranted } = event;
    // Crabs are not tracked as contested objectives, so there is no evidence to tell about.
    if (objectiveType === 'crab') return undefined;
    // Always called, because it also removes the monster from this extractor's own tracker.
    const own = this.objectiveTracker.resolveKill({
      ...event,
      unitId: objectiveUnitId || undefined,
      objectiveType,
      killerTeam: event.killerTeam ?? null,
      killerId: killerId ?? null,
    });
    // Evidence attached to the event wins; the extractor's own may rest on fewer events if it
    // joined late.
    const objectiveEvidence = event.objectiveEvidence ?? own;
    const killer = killerId ? world.getUnit(killerId) : undefined;
    // A named cause decides alone, even against the flag. The flag is asked only when no cause is
    // named.
    const isSmite = lethalCauseId ? lethalCauseId === 's_smite' : event.lethalIsSmite;
    // The team comes from the evidence, not from the killing unit, so it can be known while the
    // actor is not. Objective kills never count for the score or for first blood.
    return {
      ...this.headOf(event, eventId, killer),
      kind: 'objective_kill',
      actorName: killer?.kind === 'hero' ? killerName(world, killer) : undefined,
      team: objectiveEvidence.killerTeam ?? undefined,
      position: objectivePosition(event, world.getUnit(objectiveUnitId), killer),
      positionKnown: true,
      causeId: lethalCauseId,
      causeKind: isSmite ? 'summoner_spell' : 'unknown',
      scored: false,
      isExecuted: false,
      isFirstBlood: false,
      isShutdown: false,
      objectiveEvidence,
      evidence: { objectiveType, element, dragonSoulGranted },
    };
  }

  private headOf({ tick, timeSec }: MatchEvent, eventId: string, killer: Unit | undefined) {
    // Killers that are not heroes leave both actor ids undefined.
    const hero = killer?.kind === 'hero' ? killer : undefined;
    return {
      matchId: this.matchId,
      eventId,
      occurredTick: tick,
      timeSec,
      tickPrecision: 'exact_tick' as const,
      actorId: hero?.id,
      actorHeroId: hero?.heroId,
    };
  }
}

/** An id that is the same every time the event is processed. */
export function factEventId(matchId: string, tick: number, sequence: number): string {
  // Fractions are cut off and negative numbers become 0, so 3.7 gives 3 and -1 gives 0.
  const place = (value: number) => Math.max(0, Math.floor(value));
  // Tick 915 and sequence 3 of the match local give local:915:3.
  return `${matchId || 'local'}:${place(tick)}:${place(sequence)}`;
}

export interface FirstBloodQuestion {
  /** The match's own verdict, if it provides one. */
  authoritativeFlag?: boolean;
  isExecuted: boolean;
  consumedFromMatchStart: boolean;
  /**
   * Must not include the kill in question.
   */
  priorScoredKills: number;
}

export function isFirstBloodKill(question: FirstBloodQuestion): boolean {
  if (question.isExecuted) return false;
  // An explicit false is final. Only a missing flag leads to the inference, which needs the full
  // history, because a count of 0 proves nothing after joining late.
  return question.authoritativeFlag ?? (question.consumedFromMatchStart && question.priorScoredKills === 0);
}

function killerName(world: World, killer: Unit | undefined): string | undefined {
  switch (killer?.kind) {
    case 'hero':
      return disambiguateHeroName(killer, world.heroes);
    case 'turret':
      return TURRET_NAME;
    case 'monster':
      return killer.name;
    // Minions and missing killers get no name.
    default:
      return undefined;
  }
}

function objectivePosition(
  { objectivePosition: known, objectiveType }: ObjectiveKillEvent,
  monster: Unit | undefined,
  killer: Unit | undefined,
): Vec2 {
  const pit = objectiveType === 'baron' || objectiveType === 'pioneer' ? BARON_PIT : DRAGON_PIT;
  // Takes the first that exists: the position stored on the event, the monster, the killer, then
  // the pit. Only x and y are copied, so the fact does not hold on to a live unit.
  const { x, y } = known ?? monster ?? killer ?? pit;
  return { x, y };
}
