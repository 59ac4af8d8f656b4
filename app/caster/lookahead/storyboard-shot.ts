/*
 * Turns upcoming battle events into one camera shot per call, or none. Events whose kind has a
 * weight compete to be the centre of the shot. The winner fixes the place, and events near it
 * supply the start, the end, the heroes and the caption. Lead-ins have no weight, so they can
 * stretch a shot backwards but cannot cause one. The events have to arrive in time order, because
 * the first and last are taken by position.
 */
import { bestOf } from '#app/caster/facts/ranking';
import type { LookaheadEvent, LookaheadEventKind } from '#battle/host/lookahead-beat';
import { isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

export type ShotKind = 'fight_arc' | 'tactical_desk' | 'objective' | 'siege' | 'opening' | 'recap';

/** A period of match time for which the camera is reserved. */
export interface StoryboardShot {
  kind: ShotKind;
  camStartSec: number;
  endSec: number;
  climaxSec?: number;
  reasonZh: string;
  camPriority: number;
  focusHeroIds: readonly number[];
  primaryHeroId: number | undefined;
  /** Where the camera looks if there is no living hero to follow. */
  fallback: Vec2;
  /** Reserved for an event that is not covered by a plan. */
  isEmergencyFight: boolean;
}

export const FIGHT_PRIORITY = 5;
export const SAME_SCENE = 2800;

const WEIGHTS: Partial<Record<LookaheadEventKind, number>> = {
  match_over: 9,
  base_siege: 8,
  kill: 7,
  objective_kill: 6.8,
  teamfight_peak: 6.4,
};
const SHOT_KINDS: Partial<Record<LookaheadEventKind, ShotKind>> = {
  objective_kill: 'objective',
  base_siege: 'siege',
};
const LEAD_INS: ReadonlySet<LookaheadEventKind> = new Set(['skirmish_start', 'combat_turn', 'key_cast']);

/** Plans a shot for the most important event of the next seconds. It starts before the fight does. */
export function foreseeFightShot(
  events: readonly LookaheadEvent[],
  nowSec: number,
  captionOf: (place: Vec2, atSec: number, isClash: boolean) => string,
): { shot: StoryboardShot & { climaxSec: number }; best: LookaheadEvent } | undefined {
  const near = events.filter(
    ({ kind, timeSec }) => WEIGHTS[kind] && timeSec >= nowSec - 0.25 && timeSec <= nowSec + 13.5,
  );
  // A second of distance costs 0.45 points, so a near event can beat a weightier one: a kill 2 s
  // away scores 7 - 0.9 = 6.1, a match_over 10 s away 9 - 4.5 = 4.5.
  const best = bestOf(near, (event) => weightOf(event) - 0.45 * Math.max(0, event.timeSec - nowSec));
  if (!best) return undefined;
  const isThere = (event: LookaheadEvent) => isWithin(event, best, SAME_SCENE);
  const climaxes = near.filter(isThere);
  const leadIns = events.filter(
    (event) =>
      LEAD_INS.has(event.kind) &&
      event.timeSec >= best.timeSec - 9 &&
      event.timeSec <= best.timeSec &&
      isThere(event),
  );
  // The climaxes include the best event itself, so the story is not empty and the assertions below
  // hold.
  const story = [...leadIns, ...climaxes];
  const opening = story[0]!;
  const climaxSec = climaxes.at(-1)!.timeSec;
  const isClash = best.kind === 'kill' || best.kind === 'teamfight_peak';
  const heroIds = story.flatMap((event) => [event.actorId, event.targetId, ...(event.heroIds ?? [])]);
  // Without a lead-in the camera starts 5.2 + 3.2 = 8.4 s before the best event, though not before
  // 0.
  const shot = {
    kind: SHOT_KINDS[best.kind] ?? 'fight_arc',
    camStartSec: Math.max(0, (leadIns[0]?.timeSec ?? best.timeSec - 5.2) - 3.2),
    endSec: climaxSec + 2.6,
    climaxSec,
    reasonZh: captionOf(opening, best.timeSec, isClash),
    camPriority: FIGHT_PRIORITY,
    focusHeroIds: [...new Set(heroIds.flatMap((id) => id ?? []))],
    primaryHeroId: best.actorId ?? opening.actorId,
    fallback: { x: opening.x, y: opening.y },
    isEmergencyFight: true,
  };
  return { shot, best };
}

function weightOf({ kind, isFirstBlood, multiKill = 1, isAce }: LookaheadEvent): number {
  return (WEIGHTS[kind] ?? 0) + (isFirstBlood || multiKill >= 2 || isAce ? 0.5 : 0);
}
