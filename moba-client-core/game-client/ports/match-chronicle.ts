import { nothing } from '#client/game-client/ports/nothing';
import type { DeathRecapEntry, KillFeedEntry } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { HighlightMoment, MicroEvent, SpectateAnalytics } from '#shared/view/spectate-records';

/** Keeps account of a match: the heroes' totals, teamfights, gold, what killed the player, and the great moments. */
export interface MatchChronicle {
  recordDamage(target: InterpolatedUnit, source: InterpolatedUnit | undefined, hit: RecordedHit): void;
  recordHeal(source: InterpolatedUnit, amount: number): void;
  /** A hero has warded off another's spell. */
  recordParry(hero: InterpolatedUnit, attacker: InterpolatedUnit): void;
  recordKill(kill: KillFeedEntry): void;
  /** Every frame of the free camera. */
  stepAnalytics(units: readonly InterpolatedUnit[], matchTimeSec: number): void;
  /** With every HUD snapshot of the free camera. */
  sampleMicroTelemetry(units: readonly InterpolatedUnit[], matchTimeSec: number): void;
  /** The list with each hero's totals of damage and healing. */
  withHeroTelemetry(units: InterpolatedUnit[]): InterpolatedUnit[];
  getDeathRecap(): DeathRecapEntry[];
  getAnalytics(): SpectateAnalytics | undefined;
  readonly microEvents: readonly MicroEvent[];
  readonly highlights: readonly HighlightMoment[];
  /** The match goes on from another moment: its events will be told again. */
  reset(): void;

  /** Answers whether the replay began. */
  startInstantReplay(highlight: HighlightMoment, options?: object): boolean;
  stopInstantReplay(options?: object): void;
  getActiveInstantReplay(): { highlight: HighlightMoment } | null;
}

interface RecordedHit {
  amount: number;
  /** `WireDamageType`. */
  damageType: number;
}

export const NO_CHRONICLE: MatchChronicle = {
  recordDamage: nothing,
  recordHeal: nothing,
  recordParry: nothing,
  recordKill: nothing,
  stepAnalytics: nothing,
  sampleMicroTelemetry: nothing,
  withHeroTelemetry: (units) => units,
  getDeathRecap: () => [],
  getAnalytics: () => undefined,
  microEvents: [],
  highlights: [],
  reset: nothing,
  startInstantReplay: () => false,
  stopInstantReplay: nothing,
  getActiveInstantReplay: () => null,
};
