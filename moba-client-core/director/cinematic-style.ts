/*
 * Composes low, angled shots. A framing comes first from the action in the shot, or else from the
 * quiet movement stored in the state; `composeCinematic` then applies push and pullback and limits
 * the result. The yaw is eased from call to call through `cinemaSmoothedBaseYawRad`, so each call
 * moves it on and needs the time since the last one.
 */
import { MathUtils } from 'three';
import type { DirectorPose } from '#client/camera/camera-poses';
import { STEADY } from '#client/director/broadcast-styles';
import { chaseLead, type ShotSetting } from '#client/director/shot-setting';
import { easeToward } from '#client/platform/easing';
import { clamp, clamp01, smoothShare } from '#core/kernel/geometry';
import type { TextPair } from '#shared/text/text-pair';

/**
 * `shotMoveIndex` in the director's state points into this list, so changing the order changes
 * which movement a stored index means. The index must stay within the list, and each entry needs a
 * case in `quietFraming`.
 */
export const CINEMATIC_MOVES = [
  'broadcast_3q',
  'hero_dolly_in',
  'left_wing',
  'right_wing',
  'wide_panorama',
] as const;
export type CinematicMove = (typeof CINEMATIC_MOVES)[number];

/**
 * How long the dolly and the panorama take. After that they hold their final framing.
 */
const MOVE_SEC = 5;

/**
 * Read by position, so the order matters. The yaw is in degrees here and is converted in
 * `composeCinematic`.
 */
type Framing = [
  yawDeg: number,
  pitchDeg: number,
  distanceM: number,
  fovDeg: number,
  heightM: number,
  tag: TextPair,
];

/** Low, angled shots for dramatic moments. Also sets the shot's tag. */
export function composeCinematic(setting: ShotSetting, dtSec: number): DirectorPose {
  const { state, shot, push, pullback, isClimax, isUltFocus } = setting;
  const [yawDeg, pitch, distance, fov, height, tag] = actionFraming(setting) ?? quietFraming(setting);
  const goal = MathUtils.degToRad(yawDeg);
  const eased = easeToward(state.cinemaSmoothedBaseYawRad, goal, 2.2, dtSec);
  // Easing only approaches its goal, so the last 0.001 rad are skipped to let the yaw come to
  // rest. The goals lie between -18 and 18 degrees, so none of them is across the wrap of the
  // angle.
  const yawRad = Math.abs(goal - eased) < 0.001 ? goal : eased;
  // A climax takes precedence over an ultimate. With a push of 0.5, a climax brings the camera 1.2
  // m closer and an ultimate 0.7 m; without either, push changes neither pitch, distance nor field
  // of view here.
  const lean = (climax: number, ult: number) => push * (isClimax ? climax : isUltFocus ? ult : 0);
  state.cinemaSmoothedBaseYawRad = yawRad;
  state.lastShotTag = beatTag(setting) ?? tag;
  return {
    ...STEADY,
    focusX: shot.x,
    focusY: shot.y,
    focusVelX: setting.focusVelX,
    focusVelY: setting.focusVelY,
    yawRad,
    pitchDeg: clamp(pitch + 2.2 * pullback - lean(3.5, 2), 30, 56),
    distanceM: clamp(distance + 1.6 * pullback - lean(2.4, 1.4), 13.5, 34.5),
    fovDeg: clamp(fov + 1.2 * pullback - lean(3, 1.5), 34, 46),
    focusHeightOffsetM: clamp(height + 0.15 * push, 0.5, 1.55),
    screenOffsetRightM: chaseLead(setting, yawRad, 0.65),
    smoothPosRate: shot.isUrgent ? 4 : 3.4,
    smoothAngleRate: 1.85,
    craneLiftScale: 0.25,
  };
}

/**
 * Overrides the framing's tag during a dramatic beat. A replay returns nothing, so that it keeps
 * its own tag.
 */
function beatTag({ shot, isClimax, isUltFocus, pullback }: ShotSetting): TextPair | undefined {
  if (shot.isHighlightReplay) return undefined;
  if (isClimax) return ['高光推镜', 'Climax Push'];
  if (isUltFocus) return ['绝学特写', 'Ult Focus'];
  return pullback > 0.35 ? ['余韵拉镜', 'Pullback'] : undefined;
}

/**
 * The two pits are seen from opposite sides, hence the mirrored yaw.
 */
const PIT_SHOTS = {
  dragon: { yawDeg: 18, open: ['龙渊开口构图', 'Dragon Cove'], tense: ['龙渊斩杀推镜', 'Dragon Tension'] },
  baron: { yawDeg: -18, open: ['九渊史诗构图', 'Baron Vista'], tense: ['九渊斩杀推镜', 'Baron Tension'] },
} as const;

/**
 * The checks run from the most specific to the most general, and the first match wins. Calm shots,
 * and objectives without a pit, give `undefined` and leave the choice to `quietFraming`.
 */
function actionFraming(setting: ShotSetting): Framing | undefined {
  const { state, shot, pit, spread, crowd, baseDistanceM: base, crowdZoom: zoom, crowdFov: wider } = setting;
  if (shot.isHighlightReplay)
    return [10, 34, clamp(14.6 + spread / 150, 14, 19.5), 36.5, 1.35, ['高光特写', 'Highlight 3D']];
  if (pit) {
    const { yawDeg, open, tense } = PIT_SHOTS[pit];
    // Grows from 0 at 82% health to 1 at 17%. At 49.5% it is 0.5, which lowers the pitch from 40
    // to 37.75 degrees and takes 1.25 m off the distance before the limits apply. Unknown health
    // means no tension.
    const tension = clamp01((0.82 - (shot.epicHpRatio ?? 1)) / 0.65);
    const distance = clamp(1.02 * base + 0.35 * zoom - 2.5 * tension, 19, 31);
    const fov = 41 + 0.35 * wider - 3.5 * tension;
    return [yawDeg, 40 - 4.5 * tension, distance, fov, 0.95 + 0.2 * tension, tension > 0.35 ? tense : open];
  }
  if (shot.isStructureSiege) {
    const distance = clamp(18.5 + spread / 130 + 0.55 * zoom, 18, 26.5);
    return [0, 34, distance, 39.5 + 0.45 * wider, 1.35, ['低角攻城构图', 'Low-Angle Siege']];
  }
  if (shot.isGankAmbush) {
    // The push runs for 4.5 seconds from when the shot became active, then holds. Halfway through,
    // the pitch has gone from 42.5 to 40 degrees.
    const creep = clamp01((state.playheadSec - state.activeSinceSec) / 4.5);
    const distance = clamp(0.98 * base + 0.35 * zoom - 2.6 * creep, 17, 26);
    return [
      0,
      42.5 - 5 * creep,
      distance,
      41 + 0.4 * wider - 3 * creep,
      1 + 0.2 * creep,
      ['伏击缓推', 'Ambush Push'],
    ];
  }
  if (shot.heatLevel === 'teamfight') {
    const tag: TextPair = ['团战广角构图', 'Teamfight Wide'];
    // Fewer than three heroes in the crowd get a closer, lower view that ignores the crowd zoom.
    if (crowd >= 3) return [0, 49, clamp(1.08 * base + 0.45 * zoom, 22, 34), 43 + 0.5 * wider, 0.75, tag];
    return [0, 41.5, clamp(17.5 + spread / 220, 17.5, 21.5), 39.5, 1.05, tag];
  }
  if (shot.heatLevel !== 'skirmish') return undefined;
  const tension = clamp01((0.62 - (shot.minHeroHpRatio ?? 1)) / 0.45);
  // With at most one hero in the crowd the distance is fixed; tension then shows only in the
  // angle, the field of view and the height.
  const distance = crowd <= 1 ? 19.2 : clamp(0.96 * base + 0.4 * zoom - 2.2 * tension, 17.5, 26);
  const tag: TextPair = tension > 0.35 ? ['对决焦点推镜', 'Duel Focus'] : ['对拼三四视角', 'Skirmish 3/4'];
  return [0, 42 - 4 * tension, distance, 40 + 0.4 * wider - 2.5 * tension, 0.95 + 0.18 * tension, tag];
}

/** The camera movement that the viewer has chosen for quiet phases. */
function quietFraming({ state, shot, crowdZoom: zoom, crowdFov: wider }: ShotSetting): Framing {
  // The share of the movement that is done, held at its end value once the time is up. Only the
  // dolly and the panorama use it.
  const done = smoothShare(clamp01((state.playheadSec - state.shotMoveStartSec) / MOVE_SEC));
  const wing = (yawDeg: number, tag: TextPair): Framing => [
    yawDeg,
    38.5,
    19 + 0.75 * zoom,
    39.5 + 0.5 * wider,
    1.15,
    tag,
  ];
  switch (CINEMATIC_MOVES[state.shotMoveIndex]!) {
    case 'broadcast_3q': {
      const tag: TextPair = shot.hasLaneOpponent
        ? ['双雄三四视角', 'Matchup 3/4']
        : ['赛事三四视角', 'Broadcast 3/4'];
      return [0, 41, 19.5 + 0.75 * zoom, 40 + 0.55 * wider, 1.05, tag];
    }
    // Over the movement the distance falls from 22.5 to 16 m, plus the crowd zoom, while the
    // camera sinks from 45 to 35 degrees.
    case 'hero_dolly_in': {
      const distance = 22.5 - 6.5 * done + 0.55 * zoom;
      return [
        0,
        45 - 10 * done,
        distance,
        42 - 5 * done + 0.35 * wider,
        0.85 + 0.55 * done,
        ['焦点缓推', 'Smooth Dolly-In'],
      ];
    }
    case 'left_wing':
      return wing(-16, ['左翼侧景', 'Left Wing']);
    case 'right_wing':
      return wing(16, ['右翼侧景', 'Right Wing']);
    // The reverse of the dolly: from 18.5 to 27 m, plus the crowd zoom, and from 40 up to 51
    // degrees.
    case 'wide_panorama': {
      const distance = 18.5 + 8.5 * done + 0.65 * zoom;
      return [
        0,
        40 + 11 * done,
        distance,
        40 + 4.5 * done + 0.4 * wider,
        1.05 - 0.45 * done,
        ['全景拉镜', 'Wide Pull-Back'],
      ];
    }
  }
}
