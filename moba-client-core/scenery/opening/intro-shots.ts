/*
 * Computes the camera pose for any moment of the meteor intro, in one of several styles.
 * `IntroDirector.pose` limits the time, refreshes a reused `Setting` with the meteors' centres and
 * then runs one of four phases: rise, middle, dive and, common to all styles, the return to the
 * player's camera. A style supplies times, angles and small functions that write into vectors
 * given to them. Several vectors are shared, so the order of writes matters, and finished poses
 * are copied into plain objects.
 */
import { Vector3 } from 'three';
import type { CameraPose } from '#client/camera/camera-poses';
import type { IntroMeteor } from '#client/scenery/opening/meteor-models';
import {
  evalMeteorPosAtTime,
  type HelixFrame,
  smootherstepRange,
  smoothstepRange,
} from '#client/scenery/opening/meteor-path';
import { HAND_BACK_SEC, INTRO_SEC, LOCAL_SLOT } from '#client/scenery/opening/meteor-schedule';
import { clamp, lerp } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';

/** The data for the camera at one moment. The vectors are reused in every frame. */
interface Setting {
  /** The time of the intro. */
  now: number;
  isBlue: boolean;
  /** 1 for blue and -1 for red. */
  side: number;
  /**
   * The map scale, which converts the styles' distances to the present map.
   */
  k: number;
  /**
   * This and `landing` refer to vectors owned by the helix and the meteor. They must only be read
   * here, and changes made to them in place take effect in the next pose.
   */
  centre: Vector3;
  landing: Vector3;
  /** The centre of all meteors, and that of the two that the camera follows. */
  flock: Vector3;
  followed: Vector3;
}

type Pair = readonly [number, number];
/**
 * Writes into `out` and returns it, so calls can be chained with `lerp`.
 */
type Place = (setting: Setting, out: Vector3) => Vector3;

/**
 * One version of the camera's flight: a rise from below the clouds, a characteristic movement toward the
 * team's meteors, and a dive to the landing. Distances are metres on the largest map; times are those of the
 * intro.
 */
interface ShotStyle {
  labelZh: string;
  rise: {
    untilSec: number;
    fromHeight: number;
    to: readonly [x: number, y: number, z: number];
    /**
     * Exponent on the eased share of the rise. Below 1 the camera gains height early: halfway,
     * 0.78 gives 58 percent of the climb, while 1.25 gives 42.
     */
    heightPower: number;
    /**
     * Seconds of the intro during which the view turns from `FIRST_LOOK` to the flock.
     */
    lookSec: Pair;
    fov: Pair;
    /**
     * The tilt at the middle of the rise; it is zero at both ends.
     */
    rollDeg: number;
  };
  middle: {
    untilSec: number;
    fov: Pair;
    rollDeg(t: number, setting: Setting): number;
    /**
     * Must set both `camera` and `look`, which still hold the previous frame's values. `t` is the
     * eased share of this phase, from 0 to 1.
     */
    film(t: number, setting: Setting, camera: Vector3, look: Vector3): void;
  };
  /**
   * `lookShare` is a part of the dive's own progress and not a time in seconds, unlike `lookSec`.
   */
  dive: { from: Place; lookShare: Pair; fromFov: number; rollDeg(t: number): number };
}

const RISE_FROM = [190, 212] as const;
const FIRST_LOOK = [-14, 16, -16] as const;
/** The position above the landing where every dive ends. */
const TOP = { aside: 3.2, height: 23, back: 15.2, lookHeight: 1.1, fov: 44 };
/**
 * Angles are in radians. Blue's grows and red's shrinks, so the teams circle in opposite
 * directions from the same point. Radius and height fall on the way.
 */
const ORBIT = { from: 0.75, to: { blue: 1.55, red: -0.25 }, radius: [148, 86], height: [96, 68] } as const;

/**
 * Goes from 0 up to 1 at the middle and back to 0, so a tilt built on it joins level phases
 * without a jerk.
 */
const arch = (t: number) => Math.sin(Math.PI * t);
const level = () => 0;

/** In the order in which they are used. */
const SHOT_STYLES: Readonly<Record<string, ShotStyle>> = {
  cloud_pierce: {
    labelZh: '破云冲霄 · 仰拍长镜',
    rise: {
      untilSec: 2.6,
      fromHeight: 15.5,
      to: [135, 90, 148],
      heightPower: 0.82,
      lookSec: [0.22, 1.95],
      fov: [46, 61],
      rollDeg: -4.2,
    },
    middle: {
      untilSec: 5.1,
      fov: [61, 51],
      rollDeg: (t) => 5.2 * arch(t),
      film(t, setting, camera, look) {
        // Starts exactly where this style's rise ends, so the camera does not jump; keep the three
        // numbers equal to `rise.to`.
        at(setting, 135, 90, 148, camera).lerp(overTheSide(setting, SCRATCH), t);
        look.lerpVectors(setting.flock, setting.followed, smoothstepRange(3.2, 4.9, setting.now));
      },
    },
    dive: {
      from: overTheSide,
      lookShare: [0.18, 0.82],
      fromFov: 51,
      // Zero at both ends, and 0.9 degrees halfway.
      rollDeg: (t) => 1.8 * arch(t) * (1 - t),
    },
  },
  tilted_orbit: {
    labelZh: '天旋地转 · 倾角推镜',
    rise: {
      untilSec: 3.2,
      fromHeight: 15.5,
      to: [115, 96, 125],
      heightPower: 0.78,
      lookSec: [0.25, 2.1],
      fov: [46, 62],
      rollDeg: -10.5,
    },
    middle: {
      untilSec: 5.4,
      fov: [62, 42],
      rollDeg: (t) => lerp(-4, 8.5, arch(t)),
      film(t, setting, camera, look) {
        onOrbit(t, setting, camera);
        look.lerpVectors(setting.flock, setting.followed, smoothstepRange(3.4, 5.1, setting.now));
      },
    },
    dive: {
      // Share 1 is where the middle phase leaves the orbit, so the dive continues from there.
      from: (setting, out) => onOrbit(1, setting, out),
      lookShare: [0.2, 0.85],
      fromFov: 42,
      rollDeg: (t) => 3 * (1 - t),
    },
  },
  three_cut_dive: {
    labelZh: '流星三镜 · 硬切俯冲',
    rise: {
      untilSec: 2.45,
      fromHeight: 15.5,
      to: [148, 86, 158],
      heightPower: 0.85,
      lookSec: [0.18, 1.85],
      fov: [46, 58],
      rollDeg: -2.2,
    },
    middle: {
      untilSec: 5.05,
      fov: [64, 54],
      // `side` mirrors the tilt: blue goes from -8.5 to 4.5 degrees and red from 8.5 to -4.5.
      rollDeg: (t, { side }) => side * lerp(-8.5, 4.5, t),
      film(t, { flock, followed, side, k, now }, camera, look) {
        // The position follows the meteors instead of continuing from the rise, so the picture
        // cuts at this point. The two quick waves add a slight shake, which is not scaled with the
        // map.
        camera.set(
          followed.x + side * lerp(24, 15, t) * k + 0.22 * Math.sin(24 * now),
          followed.y + lerp(4, 18, t) * k + 0.18 * Math.cos(19 * now),
          followed.z + lerp(22, 16, t) * k,
        );
        look.lerpVectors(flock, followed, smoothstepRange(2.9, 4.4, now));
      },
    },
    dive: {
      // Begins 55 percent of the way from the map's centre to the landing, shifted to the team's
      // side.
      from: ({ centre, landing, side, k }, out) =>
        out.set(
          lerp(centre.x, landing.x, 0.55) + 16 * k * side,
          82 * k,
          lerp(centre.z, landing.z, 0.55) + 34 * k,
        ),
      lookShare: [0.15, 0.85],
      fromFov: 52,
      rollDeg: level,
    },
  },
  counter_arc: {
    labelZh: '逆弧掠空 · 双泉俯冲',
    rise: {
      untilSec: 2.8,
      fromHeight: 13.5,
      to: [178, 88, 96],
      heightPower: 1.25,
      lookSec: [0.3, 2],
      fov: [48, 60],
      rollDeg: 6.5,
    },
    middle: {
      untilSec: 5.3,
      fov: [60, 50],
      rollDeg: (t) => -4.2 * arch(t),
      film(t, setting, camera, look) {
        const { flock, followed, isBlue, now } = setting;
        const height = lerp(88, 108, Math.sin(0.7 * Math.PI * t));
        // Ends at 32, 102 for blue and 98, 28 for red, the same ground position from which the
        // dive starts.
        at(setting, lerp(178, isBlue ? 32 : 98, t), height, lerp(96, isBlue ? 102 : 28, t), camera);
        // `SCRATCH` is consumed at once by `lerp`, before anything else can overwrite it.
        look.copy(flock).lerp(at(setting, 0, 18, 0, SCRATCH), 0.65 * t);
        look.lerp(followed, 0.75 * smoothstepRange(4.1, 5.3, now));
      },
    },
    dive: {
      from: (setting, out) => (setting.isBlue ? at(setting, 32, 96, 102, out) : at(setting, 98, 96, 28, out)),
      lookShare: [0.15, 0.82],
      fromFov: 50,
      rollDeg: level,
    },
  },
};
const STYLE_NAMES = Object.keys(SHOT_STYLES);

/** The version that comes next. The first one after loading the page is random. */
let rotation = Math.floor(Math.random() * STYLE_NAMES.length);

/** The order only advances if no particular version was requested. */
export function pickIntroShotStyle(requested?: string): string {
  // The name is returned unchecked. `pose` films an unknown style as `cloud_pierce`, while the
  // label function returns undefined for it.
  if (requested) return requested;
  const style = STYLE_NAMES[rotation]!;
  rotation = (rotation + 1) % STYLE_NAMES.length;
  return style;
}

export function shotStyleLabelZh(style: string): string | undefined {
  // Checking own keys keeps names inherited by every object, such as `toString`, from passing as a
  // style.
  return Object.hasOwn(SHOT_STYLES, style) ? SHOT_STYLES[style]!.labelZh : undefined;
}

/** Moves the camera through one intro for one team. It ends where the player's camera will be. */
export class IntroDirector {
  private readonly setting: Setting;
  private readonly camera = new Vector3();
  private readonly look = new Vector3();
  private readonly goal = new Vector3();
  private readonly anchor: IntroMeteor;

  constructor(
    private readonly helix: HelixFrame,
    private readonly meteors: readonly IntroMeteor[],
    private readonly team: PlayTeam,
  ) {
    const isBlue = team === 'blue';
    // Without a matching local slot the first meteor serves as the anchor. The list must not be
    // empty, as the landing point is read from it right away.
    this.anchor =
      meteors.find((meteor) => meteor.team === team && meteor.slotIndex === LOCAL_SLOT) ?? meteors[0]!;
    this.setting = {
      now: 0,
      isBlue,
      side: isBlue ? 1 : -1,
      k: helix.mapScale,
      centre: helix.mapCenter,
      landing: this.anchor.landingPoint,
      flock: new Vector3(),
      followed: new Vector3(),
    };
  }

  /**
   * Depends on nothing from earlier calls, so times may be skipped or repeated. `gameplay` is the
   * pose to arrive at, and it may change between frames.
   */
  pose(elapsedSec: number, style: string, gameplay: CameraPose): CameraPose {
    const { setting, camera, look, goal } = this;
    const { landing, side } = setting;
    const now = clamp(elapsedSec, 0, INTRO_SEC);
    setting.now = now;
    // Half of the players see the map rotated. For them the dive ends on their side, so that the camera does
    // not turn over at the top.
    const turn = gameplay.camPos.z < gameplay.lookAt.z ? -1 : 1;
    // `top` is the same object as `goal`, so `goal` must not be reused until `top` has been read.
    const top = goal.set(
      landing.x + TOP.aside * side * turn,
      landing.y + TOP.height,
      landing.z + TOP.back * turn,
    );
    // The last phase moves from the top of the dive to the player's camera. At `INTRO_SEC` the
    // share is 1, and the pose equals `gameplay` with no tilt.
    if (now >= HAND_BACK_SEC) {
      const t = smootherstepRange(HAND_BACK_SEC, INTRO_SEC, now);
      camera.copy(top).lerp(gameplay.camPos, t);
      look.set(landing.x, landing.y + TOP.lookHeight, landing.z).lerp(gameplay.lookAt, t);
      return placed(camera, look, lerp(TOP.fov, gameplay.fovDeg, t), 0);
    }
    this.computeFlockCentroid(now, 'all', 'all', setting.flock);
    // Time stops at the anchor's impact for this group, so the view rests on where its meteors
    // were then. Both centres must be current before a style reads them below.
    this.computeFlockCentroid(Math.min(now, this.anchor.impactSec), this.team, 2, setting.followed);
    const { rise, middle, dive } = Object.hasOwn(SHOT_STYLES, style)
      ? SHOT_STYLES[style]!
      : SHOT_STYLES.cloud_pierce!;

    if (now < rise.untilSec) {
      const t = smootherstepRange(0, rise.untilSec, now);
      const [x, y, z] = rise.to;
      // The power bends just the climb; the sideways movement keeps the plain eased share.
      const height = lerp(rise.fromHeight, y, t ** rise.heightPower);
      at(setting, lerp(RISE_FROM[0], x, t), height, lerp(RISE_FROM[1], z, t), camera);
      at(setting, ...FIRST_LOOK, look).lerp(setting.flock, smoothstepRange(...rise.lookSec, now));
      return placed(camera, look, lerp(...rise.fov, t), rise.rollDeg * arch(t));
    }
    // The limits are exclusive: at exactly `rise.untilSec` the middle begins with a share of 0.
    if (now < middle.untilSec) {
      const t = smootherstepRange(rise.untilSec, middle.untilSec, now);
      middle.film(t, setting, camera, look);
      return placed(camera, look, lerp(...middle.fov, t), middle.rollDeg(t, setting));
    }
    const t = smootherstepRange(middle.untilSec, HAND_BACK_SEC, now);
    // Ends at `top`, where the last phase starts. The next line overwrites that vector, so the two
    // lines cannot change places.
    dive.from(setting, camera).lerp(top, t);
    goal.set(landing.x, landing.y + TOP.lookHeight, landing.z);
    look.lerpVectors(setting.followed, goal, smoothstepRange(...dive.lookShare, t));
    return placed(camera, look, lerp(dive.fromFov, TOP.fov, t), dive.rollDeg(t));
  }

  /** The centre of the meteors that match both filters, or the origin. */
  computeFlockCentroid(timeSec: number, team: PlayTeam | 'all', batch: 1 | 2 | 'all', out: Vector3): Vector3 {
    out.set(0, 0, 0);
    let count = 0;
    for (const meteor of this.meteors) {
      if ((team !== 'all' && meteor.team !== team) || (batch !== 'all' && meteor.batch !== batch)) continue;
      // The position passes through `SCRATCH`, so a caller must not give `SCRATCH` as `out`.
      out.add(evalMeteorPosAtTime(meteor, this.helix, timeSec, SCRATCH));
      count += 1;
    }
    // With no match the sum stays at the origin, and the division by zero is avoided.
    return count > 0 ? out.divideScalar(count) : out;
  }
}

/**
 * One temporary vector for the whole module. Its content lasts only until the next use, so read or
 * copy it immediately.
 */
const SCRATCH = new Vector3();

function overTheSide(setting: Setting, out: Vector3): Vector3 {
  return setting.isBlue ? at(setting, 28, 78, 116, out) : at(setting, 124, 78, 18, out);
}

function onOrbit(t: number, setting: Setting, out: Vector3): Vector3 {
  // Halfway, blue is at 1.15 radians and red at 0.25, both with radius 117 and height 82 before
  // scaling.
  const angle = lerp(ORBIT.from, ORBIT.to[setting.isBlue ? 'blue' : 'red'], t);
  const radius = lerp(...ORBIT.radius, t);
  return at(setting, Math.cos(angle) * radius, lerp(...ORBIT.height, t), Math.sin(angle) * radius, out);
}

/** Converts a position relative to the centre of the map. */
function at({ centre, k }: Setting, x: number, y: number, z: number, out: Vector3): Vector3 {
  // Only x and z are relative to the centre; height counts from 0. At scale 0.5, an x of 100 lies
  // 50 from the centre.
  return out.set(centre.x + x * k, y * k, centre.z + z * k);
}

function placed({ x, y, z }: Vector3, look: Vector3, fovDeg: number, rollDeg: number): CameraPose {
  // Copies the numbers, because the vectors are overwritten by the next pose while a caller may
  // still hold this one.
  return { camPos: { x, y, z }, lookAt: { x: look.x, y: look.y, z: look.z }, fovDeg, rollDeg };
}
