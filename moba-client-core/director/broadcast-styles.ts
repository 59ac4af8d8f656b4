/*
 * Turns the setting of a shot into the pose of the camera, once for a view close to the players
 * and once for a view from high above. Both functions start from `STEADY` and override single
 * values after it, so a value that a style leaves out keeps the steady one. Neither sets a yaw,
 * which therefore stays 0. The caption is not part of the pose: it goes into the director's state
 * as `lastShotTag`, a side effect of each call.
 */
import type { DirectorPose } from '#client/camera/camera-poses';
import { insideMap, meanPoint } from '#client/director/director-state';
import { chaseLead, type ShotSetting } from '#client/director/shot-setting';
import { clamp, clamp01, distanceBetween, isWithin, pointBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { TextPair } from '#shared/text/text-pair';

/* The two styles that look in the players' direction. Each also sets the shot's tag. */

/** Default values for all styles. */
export const STEADY = {
  yawRad: 0,
  rollDeg: 0,
  arcBendScale: 0,
  craneLiftScale: 0.2,
  maxYawRateRad: 0.45,
  maxPitchRateDeg: 10,
  maxDistRateM: 4,
  transitionHint: 'glide',
} as const;

/** The broadcast view. It zooms out as the action spreads. */
export function composeAuto(setting: ShotSetting): DirectorPose {
  const { shot, heroPoints, push, pullback, isUltFocus } = setting;
  // Flanks count only outside calm phases and with at least three heroes. Otherwise the filter
  // keeps nobody, so the focus stays on the shot.
  const mayFlank = shot.heatLevel !== 'calm' && heroPoints.length >= 3;
  const flankers = heroPoints.filter(
    (hero) => mayFlank && isWithin(hero, shot, 2500) && distanceBetween(hero, shot) >= 1150,
  );
  const hasFlank = flankers.length > 0;
  // The focus moves only a share of 0.13 towards the flankers: if their mean point is 2000 units
  // away, that is 260 units, and the main action stays near the middle.
  const focus = hasFlank ? insideMap(pointBetween(shot, meanPoint(flankers), 0.13), 650) : shot;
  // Rises from 0 to 1 as the epic monster's health falls from 30% to 5%; at 17.5% it is 0.5. A
  // missing ratio counts as full health and gives 0.
  const smite = clamp01((0.3 - (shot.epicHpRatio ?? 1)) / 0.25);
  const [pitch, distance, fov] = autoFraming(setting, smite);
  setting.state.lastShotTag = autoTag(setting, smite, hasFlank);
  return {
    ...STEADY,
    focusX: focus.x,
    focusY: focus.y,
    focusVelX: setting.focusVelX,
    focusVelY: setting.focusVelY,
    pitchDeg: clamp(pitch + pullback - (isUltFocus ? 1 : 1.8) * push, 48, 57.5),
    distanceM: clamp(
      distance + (hasFlank ? 2 : 0) + 1.2 * pullback - 1.8 * smite - (isUltFocus ? 0.8 : 1.6) * push,
      16.5,
      35,
    ),
    fovDeg: clamp(fov + (hasFlank ? 0.8 : 0) - (isUltFocus ? 0.8 : 1.5) * push, 38, 45.5),
    focusHeightOffsetM: clamp((shot.isHighlightReplay ? 0.55 : 0.3) + 0.15 * push, 0.2, 0.75),
    screenOffsetRightM: chaseLead(setting, 0, 0.55),
    smoothPosRate: shot.isUrgent ? 3.8 : 3.2,
    smoothAngleRate: 1.9,
    maxDistRateM: 3.6,
  };
}

/**
 * Gives the base values to which `composeAuto` adds push, pullback and flank before it limits them
 * again. A replay is decided first, whatever its heat level.
 */
function autoFraming(setting: ShotSetting, smite: number): [pitch: number, distance: number, fov: number] {
  const { shot, spread, baseDistanceM: base, crowdZoom: zoom, crowdFov } = setting;
  if (shot.isHighlightReplay) return [50, clamp(17.5 + spread / 145, 17, 22.5), 39.5];
  switch (shot.heatLevel) {
    // With a base of 25 and a crowd zoom of 4, the distance is 28 + 1.8 = 29.8 m.
    case 'teamfight':
      return [56, clamp(1.12 * base + 0.45 * zoom, 24.5, 34.5), 44 + 0.35 * crowdFov];
    case 'objective':
      return [
        55.5 - 2 * smite,
        clamp(1.06 * base + 0.35 * zoom, 23, 33.5),
        42.5 + 0.25 * crowdFov - 1.8 * smite,
      ];
    case 'skirmish':
      return [
        54,
        clamp(base + 0.35 * zoom - (shot.fightPhase === 'engage' ? 0.8 : 0), 20.5, 28),
        41.2 + 0.25 * crowdFov,
      ];
    case 'calm':
      return [54.5, 20 + 0.55 * zoom, 41 + 0.25 * crowdFov];
  }
}

/**
 * The first match wins, so the order is the priority: a flank is named only if there is no climax,
 * replay, pit or ambush. The limit of 0.2 for `smite` corresponds to a health ratio below 0.25.
 */
function autoTag({ shot, isClimax, pit }: ShotSetting, smite: number, hasFlank: boolean): TextPair {
  if (isClimax || shot.isHighlightReplay) return ['高光焦点', 'Climax Focus'];
  if (pit) return smite > 0.2 ? ['龙坑斩杀推镜', 'Smite Tension'] : ['龙坑广角', 'Pit Wide'];
  if (shot.isGankAmbush) return ['伏击预判构图', 'Ambush Frame'];
  if (hasFlank) return ['侧翼绕后预警', 'Flank Reveal'];
  if (shot.fightPhase === 'engage') return ['先手锁定', 'Initiator Lock'];
  if (shot.fightPhase === 'chase') return ['残血追击前瞻', 'Chase Lead'];
  if (shot.heatLevel === 'teamfight') return ['团战广角拉远', 'Teamfight Wide'];
  if (shot.heatLevel === 'skirmish') return ['交锋紧跟', 'Skirmish'];
  return shot.hasLaneOpponent ? ['对线双人构图', 'Lane Matchup'] : ['对线跟镜', 'Lane Follow'];
}

/**
 * `reachPerM` is how many map units of reach add one metre of distance. A reach of 1350 gives 31 +
 * 10 = 41 m; from about 1418 on, the limit of 41.5 m holds.
 */
const FORMATION = {
  nearestM: 31,
  farthestM: 41.5,
  reachPerM: 135,
  pitchDeg: 65.5,
  fovDeg: 45.8,
  tag: ['团战阵型俯拍', 'Formation View'],
} as const;
/**
 * Looked up by heat level, so each level needs an entry here.
 */
const OVERVIEWS = {
  teamfight: FORMATION,
  skirmish: FORMATION,
  objective: {
    nearestM: 35,
    farthestM: 45,
    reachPerM: 145,
    pitchDeg: 67.5,
    fovDeg: 47,
    tag: ['资源视野全景', 'Objective Map'],
  },
  calm: {
    nearestM: 37.5,
    farthestM: 48,
    reachPerM: 150,
    pitchDeg: 71,
    fovDeg: 48.2,
    tag: ['全局运营俯瞰', 'Macro Overview'],
  },
} as const;

/** The view from high above, which includes heroes who are still approaching. */
export function composeTactical({
  state,
  shot,
  heroPoints,
  spread,
  focusVelX,
  focusVelY,
}: ShotSetting): DirectorPose {
  const near = heroPoints.filter((hero) => isWithin(hero, shot, 3400));
  const isFlank = (point: Vec2) => !isWithin(point, shot, 1100);
  // Heroes count with 0.72 of their distance, and the spread is the least reach. With nobody near,
  // the spread alone decides.
  const reach = Math.max(spread, ...near.map((hero) => 0.72 * distanceBetween(hero, shot)));
  // The weight of the shot is found by comparing object identity, so `shot` itself must be in the
  // list; a copy would be weighted like a hero. Heroes further out weigh more than those close by,
  // which draws the centre towards a flank.
  const centre = meanPoint([shot, ...near], (point) => (point === shot ? 2.6 : isFlank(point) ? 0.65 : 0.45));
  const hasFlank = near.some(isFlank);
  const focus = hasFlank ? insideMap(pointBetween(shot, centre, 0.26), 900) : shot;
  const { nearestM, farthestM, reachPerM, pitchDeg, fovDeg, tag } = OVERVIEWS[shot.heatLevel];
  state.lastShotTag = hasFlank ? ['战区包夹透视', 'Flank Macro'] : tag;
  return {
    ...STEADY,
    focusX: focus.x,
    focusY: focus.y,
    focusVelX: 0.7 * focusVelX,
    focusVelY: 0.7 * focusVelY,
    distanceM: Math.min(farthestM, nearestM + reach / reachPerM),
    pitchDeg,
    fovDeg,
    focusHeightOffsetM: 0,
    smoothPosRate: 3,
    smoothAngleRate: 1.75,
    craneLiftScale: 0.35,
    maxYawRateRad: 0.42,
    maxPitchRateDeg: 11,
  };
}
