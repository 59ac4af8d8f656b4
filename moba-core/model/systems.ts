import type { EnvCounter, HeroCounter } from '#core/match-facts/telemetry-records';
import type { PlayTeam, Team } from '#core/model/basics';
import type { DoctrineNotice, DoctrineUnitUpgrade, LaneDoctrineConfig } from '#core/model/doctrine';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/*
 * Interfaces between the systems of a match (jungle, lanes, pickups, support commander) and their callers.
 */

/** Whether a unit is visible to a team now. */
export type TeamVisibilityTest = (team: Team, unit: Unit) => boolean;
export type UnitLookup = (id: number) => Unit | undefined;
export type DeclareWinner = (winner: PlayTeam, reason: string) => void;

/** The part of the bots' statistics that the simulation writes to. No rule may depend on it. */
export interface TelemetrySink {
  readonly enabled: boolean;
  incEnv(counter: EnvCounter, n?: number): void;
  maxEnv(counter: EnvCounter, value: number): void;
  incHero(unitId: number, counter: HeroCounter, n?: number): void;
  log(timeSec: number, category: string, message: string, extra?: TelemetryLogExtra): void;
}

export interface TelemetryLogExtra {
  team?: Team;
  unitId?: number;
  data?: unknown;
}

export type DragonElement = 'fire' | 'mountain' | 'ocean' | 'cloud' | 'thunder';
export type DragonCounts = Record<DragonElement, number>;

/** What is needed to summon a siege pioneer; a world provides all of it. */
export type SiegePioneerSummonContext = Pick<World, 'spawnSummon' | 'map' | 'navGrid'>;

export type SpiritFruitZoneId = 'upper' | 'lower';

/** The role of a hero's seat; undefined if it has none. */
export type HeroRoleLookup = (hero: Unit) => string | undefined;

export interface SupportElectionContext {
  units: readonly Unit[];
  getHeroRole: HeroRoleLookup;
  isTrainingMode: boolean;
  teamSize: number;
}

export interface DoctrineNoticeContext {
  timeSec: number;
  nextWaveInSec: number;
  onNotice: (notice: DoctrineNotice) => void;
}

export interface DoctrineCommandContext extends DoctrineNoticeContext {
  fountainPos: Record<PlayTeam, { x: number; y: number }>;
  isTrainingMode: boolean;
}

/** Composition and upgrades of a lane's next wave. */
export interface LaneDoctrineForWave {
  laneConfig: LaneDoctrineConfig;
  units: Record<string, DoctrineUnitUpgrade>;
}

export const SEAT_ROLES = ['top', 'jungle', 'mid', 'bot', 'support'] as const;
export type SeatRole = (typeof SEAT_ROLES)[number];
export type SeatController = 'BOT' | 'HUMAN' | 'AI_TAKEOVER';

export type ObservedCastKind = 'ult' | 'cc' | 'flash' | 'tp' | 'stasis';
