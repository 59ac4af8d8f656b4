/*
 * Computes the camera pose for following a single hero. A chosen hero is followed while the state
 * can find him; after that the camera rests on his last position for a moment and then moves to
 * somebody near it. Without a choice, the hero with the best record and most action nearby is kept
 * until he drops out of play. Both ways end in the same pose, and focus, tag and reason are
 * written to the state on the way.
 */
import type { DirectorPose } from '#client/camera/camera-poses';
import { STEADY } from '#client/director/broadcast-styles';
import { bestOf, type DirectorState, insideMap, LONG_AGO, meanPoint } from '#client/director/director-state';
import { localBeat, sumImpulseHeatNear } from '#client/director/event-intake';
import { aheadOf, findLocalHeroNear, heroesInPlay, velocityOf } from '#client/director/hero-watch';
import { clamp, distanceBetween, isWithin, pointBetween } from '#core/kernel/geometry';
import { getPlaceInfo } from '#core/map/map-areas';
import type { Vec2 } from '#core/model/basics';
import { translate } from '#shared/text/translate';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';

const AFTERMATH_SEC = 2.2;
const IDLE_WATCH_SEC = 18;

/**
 * Follows one hero: the viewer's choice, or else the one with the most action. Also sets focus, heat, tag and
 * reason.
 */
export function computePovPose(state: DirectorState): DirectorPose | null {
  if (state.preferredHeroId === null) return poseOfHero(state, trackedHero(state));
  const preferred = state.findHero(state.preferredHeroId);
  if (preferred) {
    state.povTrackedHeroId = preferred.id;
    state.povLastAlivePos = { x: preferred.x, y: preferred.y };
    state.povDeathLingerUntilSec = LONG_AGO;
    return poseOfHero(state, preferred);
  }
  const grave = state.povLastAlivePos;
  // LONG_AGO means that the wait has not begun. It begins in the first frame without the hero and
  // is not restarted, because the value stays until he is found again.
  if (grave && state.povDeathLingerUntilSec === LONG_AGO)
    state.povDeathLingerUntilSec = state.playheadSec + AFTERMATH_SEC;
  if (grave && state.playheadSec < state.povDeathLingerUntilSec) return aftermath(state, grave);
  // The hero nearest to the last position within 2600 comes first, then any living one. With
  // nobody left, the result is a null pose.
  return poseOfHero(state, (grave && findLocalHeroNear(state, grave, 2600)) ?? state.lastAliveHeroes[0]);
}

function trackedHero(state: DirectorState): InterpolatedUnit | undefined {
  const inPlay = heroesInPlay(state);
  const tracked = state.findHero(state.povTrackedHeroId);
  // When every hero is idle at home, the tracked one is kept for up to IDLE_WATCH_SEC instead of
  // choosing again each frame.
  const mayIdle = inPlay.length === 0 && state.playheadSec - state.povLastSwitchSec < IDLE_WATCH_SEC;
  if (tracked && (mayIdle || inPlay.includes(tracked))) return tracked;
  // Four kills, two assists, level 10 and one death give 56 + 10 + 25 - 4 = 87. A heat of 20
  // nearby adds 28, so a fight can outweigh two kills, but not three.
  const star = bestOf(
    inPlay.length > 0 ? inPlay : state.lastAliveHeroes,
    (hero) =>
      1.4 * sumImpulseHeatNear(state, hero, 1200) +
      14 * hero.kills +
      5 * hero.assists +
      2.5 * hero.level -
      4 * hero.deaths,
  );
  state.povTrackedHeroId = star?.id ?? null;
  state.povLastSwitchSec = state.playheadSec;
  return star;
}

function aftermath(state: DirectorState, grave: Vec2): DirectorPose {
  Object.assign(state.focus, grave);
  state.lastHeatLevel = 'skirmish';
  // A hero can be lost by dying or by leaving sight. Only the first puts him in the set, and the
  // caption depends on it.
  const hasFallen = state.fallenHeroIds.has(state.preferredHeroId ?? 0);
  const [zh, en] = hasFallen ? ['阵亡回望', 'Aftermath'] : ['目标已进入迷雾', 'Out of sight'];
  state.lastShotTag = [zh, en];
  state.lastReason = [`第一视角 · ${zh}`, `POV · ${en}`];
  return {
    ...STEADY,
    focusX: grave.x,
    focusY: grave.y,
    distanceM: 20,
    pitchDeg: 52,
    fovDeg: 40,
    focusHeightOffsetM: 0.45,
    smoothPosRate: 2.6,
    smoothAngleRate: 1.8,
    maxPitchRateDeg: 11,
  };
}

function poseOfHero(state: DirectorState, hero: InterpolatedUnit | undefined): DirectorPose | null {
  if (!hero) return null;
  const enemies = state.lastAliveHeroes.filter(
    (other) => other.team !== hero.team && isWithin(other, hero, 1400),
  );
  const isFight =
    enemies.length > 0 &&
    (sumImpulseHeatNear(state, hero, 1300) > 8 || isPressed(hero) || enemies.some(isPressed));
  const ahead = aheadOf(state, hero, { sec: 0.22, most: 140 });
  const focus = insideMap(isFight ? pointBetween(ahead, meanPoint(enemies), 0.24) : ahead, 500);
  const beat = localBeat(state, focus);
  const push = beat.isUlt ? 0 : beat.pushRemain;
  // The 0 covers the case without enemies, where Math.max of nothing would be -Infinity.
  const farthest = Math.max(0, ...enemies.map((enemy) => distanceBetween(enemy, hero)));
  const isOutnumbered = enemies.length >= 2;
  const { vx, vy } = velocityOf(state, hero.id);
  const pace = isFight ? 0.76 : 1;

  const { name } = hero;

  Object.assign(state.focus, focus);
  state.lastFocusHeroId = hero.id;
  // Two enemies within 1400 are enough for 'teamfight', even if nobody is hurt or casting and the
  // shot itself is composed as a calm one.
  state.lastHeatLevel = isOutnumbered ? 'teamfight' : isFight ? 'skirmish' : 'calm';
  if (push > 0) state.lastShotTag = ['高光特写', 'Kill Close-Up'];
  else state.lastShotTag = isFight ? ['贴身激战', 'Action Duel'] : ['选手视角追踪', 'Pro View'];
  state.lastReason = isFight
    ? [`第一视角激战 · ${name} (${getPlaceInfo(state.map, hero).zh})`, `POV Clash · ${translate(name)}`]
    : [`第一视角追踪 · ${name}`, `POV Follow · ${translate(name)}`];
  // With the farthest enemy at 960, a fight is seen from 17.5 + 4 = 21.5 m, and from 19.9 m at a
  // full push. The distance stops growing at 1320 units, where it reaches 23 m.
  return {
    ...STEADY,
    focusX: focus.x,
    focusY: focus.y,
    focusVelX: vx * pace,
    focusVelY: vy * pace,
    distanceM: clamp((isFight ? Math.min(23, 17.5 + farthest / 240) : 16.2) - 1.6 * push, 14.5, 23.5),
    pitchDeg: clamp((isFight ? (isOutnumbered ? 52 : 50) : 48) - 2.5 * push, 44, 54),
    fovDeg: clamp((isFight ? 41 : 39.5) - 1.5 * push, 37.5, 42.5),
    focusHeightOffsetM: clamp((isFight ? 0.45 : 0.6) + 0.15 * push, 0.35, 0.85),
    smoothPosRate: isFight ? 4.8 : 4.6,
    smoothAngleRate: 2,
    maxPitchRateDeg: 11,
  };
}

function isPressed(hero: InterpolatedUnit): boolean {
  return hpShare(hero) < 0.82 || hero.castSkillId > 0;
}
