import { nothing } from '#client/game-client/ports/nothing';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireOrder } from '#shared/wire/command-record';
import type { WireCommandType } from '#shared/wire/wire-enums';

/** Lets the player's hero swing and cast before the match has answered. Times are of the platform's clock. */
export interface ActionPrediction {
  /** When the match will let the hero strike again; 0 for now. */
  readonly authAaReadyAtMs: number;
  /** A predicted attack or cast is being shown. */
  isActionLive(nowMs: number): boolean;
  /** A swing at nothing, along the angle or else the hero's facing; answers whether it is shown. */
  triggerLocalDryBasicAttack(angle?: number): boolean;
  tryPredictLocalAttackVisual(targetId: number, seq: number, nowMs: number): void;
  tryPredictLocalSkillCastVisual(cast: CastOrder, seq: number, nowMs: number): void;
  /** The hero was told to walk or to stand instead. */
  withdrawAttack(): void;
  /** The match has refused the order of this number. */
  withdrawOrder(seq: number): void;
  /** The match tells of a blow of the hero. */
  confirmAttack(nowMs: number): void;
  /** The match tells of a cast of the hero; answers whether that has been shown already. */
  confirmCast(slot: number): boolean;
  /** The same list, or a copy with another record of the hero. */
  prepareUnitsForPredictedVisualSync(units: InterpolatedUnit[], nowMs: number): InterpolatedUnit[];
}

type CastOrder = Extract<WireOrder, { type: typeof WireCommandType.Cast }>;

/** Figures show what the match has done, and nothing sooner. */
export const NO_PREDICTION: ActionPrediction = {
  authAaReadyAtMs: 0,
  isActionLive: () => false,
  triggerLocalDryBasicAttack: () => false,
  tryPredictLocalAttackVisual: nothing,
  tryPredictLocalSkillCastVisual: nothing,
  withdrawAttack: nothing,
  withdrawOrder: nothing,
  confirmAttack: nothing,
  confirmCast: () => false,
  prepareUnitsForPredictedVisualSync: (units) => units,
};
