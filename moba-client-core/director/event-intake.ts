/*
 * Turns match events into the two traces that the director reads: heat impulses and kill
 * spotlights. queueEvent only stores an event; it has an effect once applyEvent is called with it.
 * Impulses keep their original weight and time, and their cooling is worked out from the playhead
 * at each reading, so nothing has to be updated per frame. The remaining functions query these
 * traces around a place or a hero.
 */
import type {
  DirectorEvent,
  DirectorKill,
  HeatImpulse,
  KillSpotlight,
} from '#client/director/director-records';
import { CROSS_MAP_MOVE, type DirectorState, SCENE_REACH } from '#client/director/director-state';
import { clamp, dist, isWithin } from '#core/kernel/geometry';
import { getPlaceInfo } from '#core/map/map-areas';
import type { Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { TextPair } from '#shared/text/text-pair';
import { streakWords } from '#shared/view/streak-words';

/* Hits and casts leave "heat" at their position, which decreases over time; kills leave a spotlight. */

const MOST_KEPT = 96;
/**
 * Per second, as an exponent: heat halves in about 1.5 seconds. An impulse of 56 is worth about 23
 * after two seconds.
 */
const COOLING_RATE = 0.45;

/** When the queue is full, the oldest event is dropped, but kills last. */
export function queueEvent({ pendingEvents: queue }: DirectorState, event: DirectorEvent): void {
  // A NaN time would turn every heat sum that includes it into NaN, and an infinite one would
  // never cool.
  if (!Number.isFinite(event.timeSec)) return;
  if (queue.length >= MOST_KEPT) {
    // If only kills are queued, the index is -1: a new hit or cast is then refused, while a new
    // kill replaces the oldest one.
    const least = queue.findIndex(({ kind }) => kind !== 'kill');
    if (least < 0 && event.kind !== 'kill') return;
    queue.splice(Math.max(0, least), 1);
  }
  queue.push(event);
}

export function applyEvent(state: DirectorState, event: DirectorEvent): void {
  const { timeSec, coreX: x, coreY: y } = event;
  const heat = (kind: HeatImpulse['kind'], weight: number, more?: Partial<HeatImpulse>): void => {
    // The extra fields are spread last, so that they can replace the position.
    if (state.impulses.push({ timeSec, x, y, kind, weight, ...more }) > MOST_KEPT) state.impulses.shift();
  };
  if (event.kind === 'kill') addSpotlight(state, event);
  else if (event.kind === 'cast') {
    // The heat belongs where the caster arrives, with the cast position as a fallback for each
    // missing coordinate.
    if (event.spellId === 's_tp') heat('ult', 112, { x: event.destX ?? x, y: event.destY ?? y });
    if (event.slot !== ULTIMATE_SLOT) return;
    state.recentUltCaster = { heroId: event.casterId, x, y, timeSec };
    heat('ult', 56);
  } else if (event.amount > 0) {
    const { amount, targetId } = event;
    // Damage of 360 gives 20, while 50 is raised to 6 and anything from 756 up stays at 42. Only
    // this kind stores the target, which heatOnHero relies on.
    if (event.isHeroVsHero) heat('combat', clamp(amount / 18, 6, 42), { targetId });
    else if (event.isEpicTarget) heat('epic', clamp(amount / 24, 8, 34));
    else if (event.isTurretTarget) heat('siege', clamp(amount / 30, 5, 22));
  }
}

function addSpotlight(state: DirectorState, event: DirectorKill): void {
  const { multiKill, isEpic, isFirstBlood } = event;
  // The same kill reported twice within a second gets one spotlight, and the first report is kept.
  const isKnown = state.spotlights.some(
    ({ event: known }) =>
      known.victimId === event.victimId &&
      known.killerId === event.killerId &&
      known.isEpic === isEpic &&
      Math.abs(known.timeSec - event.timeSec) <= 1,
  );
  // A plain kill with a multiKill of 0 leaves no spotlight.
  if (isKnown || (multiKill === 0 && !isEpic && !isFirstBlood)) return;
  const [labelZh, labelEn]: TextPair = isEpic
    ? [`${event.epicNameZh ?? '史诗首领'}争夺`, 'Epic Objective!']
    : atPlace(state, { x: event.coreX, y: event.coreY }, streakWords(event) ?? ['击杀', 'Kill Spotlight']);
  // A multiKill of 2 weighs 185 + 76 = 261, more than the fixed 245 of an epic kill.
  state.spotlights.push({
    id: state.nextSpotlightId++,
    event,
    offered: false,
    isClimax: isEpic || isFirstBlood || multiKill >= 2,
    weight: isEpic ? 245 : 185 + 38 * multiKill + (isFirstBlood ? 30 : 0),
    labelZh,
    labelEn,
  });
}

/** The words that follow the name of the place. */
export function atPlace({ map }: DirectorState, place: Vec2, [zh, en]: TextPair): TextPair {
  const area = getPlaceInfo(map, place);
  return [`${area.zh} · ${zh}`, `${area.en} · ${en}`];
}

const HEAT_FILTERS = {
  all: ['ult', 'combat', 'epic', 'siege'],
  pvp: ['ult', 'combat'],
  epic: ['epic'],
  siege: ['siege'],
};

export function sumImpulseHeatNear(
  state: DirectorState,
  place: Vec2,
  radius: number,
  filter: keyof typeof HEAT_FILTERS = 'all',
): number {
  let heat = 0;
  for (const impulse of state.impulses) {
    if (isWithin(impulse, place, radius) && HEAT_FILTERS[filter].includes(impulse.kind))
      heat += heatOf(state, impulse);
  }
  return heat;
}

/** The heat of the damage that one hero has taken from others. */
export function heatOnHero(state: DirectorState, heroId: number): number {
  let heat = 0;
  for (const impulse of state.impulses) if (impulse.targetId === heroId) heat += heatOf(state, impulse);
  return heat;
}

function heatOf({ playheadSec }: DirectorState, { weight, timeSec }: HeatImpulse): number {
  // An event slightly ahead of the playhead counts with its full weight; without the lower limit
  // it would exceed it.
  return weight * Math.exp(-COOLING_RATE * Math.max(0, playheadSec - timeSec));
}

export function hasRecentCombat(state: DirectorState, place: Vec2, windowSec = 1): boolean {
  return state.impulses.some(
    (impulse) =>
      impulse.kind === 'combat' &&
      state.playheadSec - impulse.timeSec <= windowSec &&
      isWithin(impulse, place, SCENE_REACH),
  );
}

/**
 * Tells whether a fight is worth crossing the map for: heroes were hit there within the last
 * second, but not around the present focus, and the last crossing is at least 6.5 seconds old.
 */
export function hasFreshFightAway(state: DirectorState, place: Vec2): boolean {
  return (
    state.playheadSec - state.lastCrossMapSwitchSec >= 6.5 &&
    !isWithin(place, state.focus, CROSS_MAP_MOVE) &&
    hasRecentCombat(state, place) &&
    !hasRecentCombat(state, state.focus)
  );
}

export function isSpotlightNear({ event }: KillSpotlight, { x, y }: Vec2, reach: number): boolean {
  return dist(event.coreX, event.coreY, x, y) <= reach;
}

export function beatSecOf({ isClimax }: KillSpotlight): number {
  return isClimax ? 2.2 : 1.25;
}

/** The camera zooms in on a kill or ultimate, and out again after a kill. */
export interface Beat {
  /** Falls from 1 at the event to 0. */
  pushRemain: number;
  isMajorClimax: boolean;
  isUlt: boolean;
  /**
   * Seconds since the last nearby kill beat ended, whether a climax or not. Negative while one is
   * running, Infinity if there is none.
   */
  postClimaxAge: number;
}

export function localBeat(state: DirectorState, place: Vec2): Beat {
  const { playheadSec, recentUltCaster: caster } = state;
  let climax = 0;
  let other = 0;
  let lastEndSec = -Infinity;
  for (const spotlight of state.spotlights) {
    if (!isSpotlightNear(spotlight, place, 1800)) continue;
    const endSec = spotlight.event.timeSec + beatSecOf(spotlight);
    // A climax at 100 ends at 102.2, so at 101.1 half of it remains. Finished beats turn negative
    // and cannot raise the maximum above 0.
    const remain = (endSec - playheadSec) / beatSecOf(spotlight);
    if (spotlight.isClimax) climax = Math.max(climax, remain);
    else other = Math.max(other, remain);
    lastEndSec = Math.max(lastEndSec, endSec);
  }
  const ult =
    caster && isWithin(caster, place, 2100) ? Math.max(0, 1 - (playheadSec - caster.timeSec) / 0.95) : 0;
  // The order is a ranking, not a maximum: a climax with 0.1 left still hides a lesser kill at
  // 0.9, and an ultimate counts only when no kill beat is running.
  return {
    pushRemain: climax || other || ult,
    isMajorClimax: climax > 0,
    isUlt: climax === 0 && other === 0 && ult > 0,
    postClimaxAge: playheadSec - lastEndSec,
  };
}
