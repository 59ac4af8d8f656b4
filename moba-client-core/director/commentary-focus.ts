/*
 * Decides whether a commentary cue may steer the camera, and if so stores it as the state's
 * storyLock. takeCue asks first whether the director accepts cues at all, then whether the named
 * heroes and the scene fit, and only then whether the camera may move or hold. Each check returns
 * a reject reason, or undefined to let the cue pass on, so the first failing check decides what
 * the caller hears. The state changes only after the checks have passed.
 */
import type { CommentaryCue, CueRejectReason, StoryLock } from '#client/director/director-records';
import {
  CROSS_MAP_MOVE,
  type DirectorState,
  insideMap,
  isStoryShot,
  MAJOR_MOVE,
  SCENE_REACH,
} from '#client/director/director-state';
import { hasFreshFightAway, isSpotlightNear } from '#client/director/event-intake';
import { heroesInPlay } from '#client/director/hero-watch';
import type { SpectatorDirector } from '#client/director/spectator-director';
import { clamp, distanceBetween, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Minimum time after a camera movement before a cue of this priority may move it again. */
const REST_SEC = [
  { priority: 4, crossMap: 3.5, major: 3 },
  { priority: 3, crossMap: 5.5, major: 4.5 },
  { priority: -Infinity, crossMap: 13, major: 9 },
] as const;

/** Locks the camera as requested by the commentary, or returns why it cannot. */
export function takeCue(director: SpectatorDirector, cue: CommentaryCue): CueRejectReason | undefined {
  const { state } = director;
  const refusal = refusalOfDirector(director, cue) ?? refusalOfActors(director, cue);
  if (refusal) return refusal;
  let holdSec = clamp(cue.holdWallSec, 2.5, 14);
  if (isEmptyScene(state, cue)) {
    if (!isFreshClimax(state, cue)) return 'empty_scene';
    // Set after the clamp, so this hold may be shorter than the usual minimum of 2.5 seconds.
    holdSec = 1.8;
  }
  const untilSec = state.playheadSec + holdSec;
  if (!cue.moveCamera) return holdShot(state, cue, untilSec);

  const place = insideMap(cue);
  // The distance is measured to the clamped place: a cue at x = 200 is judged and locked at x =
  // 600. A storyboard cue skips these pacing rules, but not the checks above.
  const obstacle = cue.storyboardOwned ? undefined : refusalToMove(state, cue, place);
  if (obstacle) return obstacle;
  state.storyLock = lockOf(state, cue, { ...place, heroId: cue.heroId ?? null, untilSec });
  state.storyEmptySinceSec = null;
  return undefined;
}

function refusalOfDirector(director: SpectatorDirector, cue: CommentaryCue): CueRejectReason | undefined {
  const { state } = director;
  if (director.paused) return 'paused';
  if (director.manualOverride) return 'manual_override';
  if (!director.isEnabled()) return 'disabled';
  if (state.highlightLock) return 'highlight_locked';
  if (director.getStyle() === 'pov') return 'pov_locked';
  if (cue.epoch !== undefined && cue.epoch !== director.getEpoch()) return 'stale_epoch';
  // A cue without validUntilSec never expires, and before the first playhead is known there is no
  // time to compare with.
  return state.hasPlayhead && state.playheadSec > (cue.validUntilSec ?? Infinity) ? 'expired' : undefined;
}

function refusalOfActors(director: SpectatorDirector, cue: CommentaryCue): CueRejectReason | undefined {
  const { state } = director;
  const { heroId, heroIds } = cue;
  if (director.getFogViewMode() !== 'all') {
    // When the view is limited, the named hero must be among the heroes near the cue, and so must
    // at least one of heroIds. With an empty list, anyone nearby will do.
    const seen = state.lastAliveHeroes.filter((hero) => isWithin(hero, cue, SCENE_REACH));
    const isNamedHidden = heroId != null && !seen.some(({ id }) => id === heroId);
    if (isNamedHidden || !seen.some(({ id }) => !heroIds?.length || heroIds.includes(id)))
      return 'not_visible_in_fog';
  }
  // findHero knows only living heroes, so a cue about a dead one passes here.
  const named = state.findHero(heroId);
  return named && !cue.storyboardOwned && !isWithin(named, cue, SCENE_REACH) ? 'actor_off_target' : undefined;
}

function isEmptyScene(state: DirectorState, cue: CommentaryCue): boolean {
  // With no heroes in play there is nothing to judge by, so the scene does not count as empty. The
  // cue's own hero fills it from any distance.
  const inPlay = heroesInPlay(state);
  return (
    inPlay.length > 0 && !inPlay.some((hero) => hero.id === cue.heroId || isWithin(hero, cue, SCENE_REACH))
  );
}

function isFreshClimax({ spotlights, playheadSec }: DirectorState, cue: CommentaryCue): boolean {
  return (
    cue.moveCamera &&
    cue.priority >= 4 &&
    spotlights.some(
      (light) =>
        light.isClimax && playheadSec - light.event.timeSec <= 1.5 && isSpotlightNear(light, cue, 1200),
    )
  );
}

function holdShot(state: DirectorState, cue: CommentaryCue, untilSec: number): CueRejectReason | undefined {
  const { focus, storyInForce: story } = state;
  // The default matters: if the cue's hero is not found, the focus is compared with itself and the
  // hero counts as shown.
  const isShown = (place: Vec2 = focus) => isWithin(place, focus, SCENE_REACH);
  if (state.smoothedInitialized && !(isShown(cue) && isShown(state.findHero(cue.heroId))))
    return 'off_screen_hold';
  if (story && !isWithin(cue, story, SCENE_REACH)) return 'off_screen_hold';
  if (story && (story.priority >= cue.priority || story.storyboardOwned)) {
    // A stronger or storyboard lock stays as it is, and the cue is still accepted. Only an equal
    // priority extends the lock, and never shortens it.
    if (story.priority === cue.priority) story.untilSec = Math.max(story.untilSec, untilSec);
    return undefined;
  }
  // Within 900 units the lock may settle on the cue itself; farther away it stays on the present
  // focus, so that a hold does not become a move.
  const place = insideMap(isWithin(cue, focus, 900) ? cue : focus);
  state.storyLock = lockOf(state, cue, { ...place, heroId: cue.heroId ?? state.lastFocusHeroId, untilSec });
  return undefined;
}

function refusalToMove(state: DirectorState, cue: CommentaryCue, place: Vec2): CueRejectReason | undefined {
  const { playheadSec, activeCandidate: active, storyInForce: story } = state;
  const { priority } = cue;
  const way = distanceBetween(place, state.focus);
  const isOutranked = story !== null && story.priority > priority;
  // A forced cut skips all cooldowns; only a stronger story more than 1600 units away can stop it.
  if (cue.forceCut) return isOutranked && way > 1600 ? 'lower_priority' : undefined;
  if (way <= MAJOR_MOVE) return isOutranked ? 'lower_priority' : undefined;

  const shotAgeSec = playheadSec - state.activeSinceSec;
  if (active && !isStoryShot(active)) {
    if (active.priorityTier > priority) return 'lower_priority';
    if (priority >= 2 && active.priorityTier === priority && shotAgeSec < 8.5) return 'cooldown';
  }
  if (isOutranked) return 'lower_priority';
  if (story?.priority === priority && shotAgeSec < 6) return 'cooldown';
  // Prevents swinging back to a place that the camera left less than 12 seconds ago. Priority 4 is
  // exempt once the shot is 4.5 seconds old, priority 3 only for a new fight of at least three
  // named heroes.
  if (state.isRecentShotOrigin(place, 12) && (priority < 4 || shotAgeSec < 4.5)) {
    const isFreshBrawl = priority === 3 && (cue.heroIds?.length ?? 0) >= 3 && hasFreshFightAway(state, place);
    if (!isFreshBrawl) return 'bounce_back';
  }
  // The rows must stay in descending order, because the first match wins. A cue of priority 3 that
  // moves 2500 units needs 5.5 seconds since the last crossing; one of priority 1 needs 13.
  const rest = REST_SEC.find((row) => priority >= row.priority) ?? REST_SEC[2];
  const restedSec =
    way > CROSS_MAP_MOVE
      ? state.lastCrossMapSwitchSec + rest.crossMap
      : state.lastMajorSwitchSec + rest.major;
  return playheadSec < restedSec ? 'cooldown' : undefined;
}

function lockOf(
  { lastReason: [zh, en] }: DirectorState,
  cue: CommentaryCue,
  shot: Pick<StoryLock, 'x' | 'y' | 'heroId' | 'untilSec'>,
): StoryLock {
  // The hero list is copied, so the lock shares no array with the cue. Missing reasons fall back
  // to the director's last ones.
  return {
    ...shot,
    heroIds: [...(cue.heroIds ?? (shot.heroId === null ? [] : [shot.heroId]))],
    priority: cue.priority,
    storyboardOwned: cue.storyboardOwned === true,
    reasonZh: cue.reasonZh || zh || '智能导播追踪',
    reasonEn: cue.reasonEn || en || 'Auto-Director',
  };
}
