import type { TrainingAction } from '#core/sessions/training-records';

/** A button in the training panel. Fields not used by its kind are ignored. */
export interface TrainingActionRequest {
  kind: TrainingAction['type'];
  amount?: number;
  spells?: readonly [string, string];
  trajectory?: 'stationary' | 'strafe' | 'back_and_forth';
  enabled?: boolean;
  paused?: boolean;
}

/** The sandbox's action for a button. */
export function trainingActionOf(request: TrainingActionRequest): TrainingAction {
  const { kind, amount, spells, trajectory, enabled, paused } = request;
  switch (kind) {
    case 'add_gold':
      return { type: kind, amount };
    case 'set_spells':
      return { type: kind, spells };
    case 'spawn_dummy':
      return { type: kind, spec: { trajectory } };
    case 'toggle_invincible':
    case 'toggle_no_cd':
    case 'toggle_infinite_resource':
      return { type: kind, enabled };
    case 'toggle_minions':
      return { type: kind, paused };
    default:
      return { type: kind };
  }
}
