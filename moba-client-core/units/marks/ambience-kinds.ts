import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';

/** Small lights that circle around a unit and rise. */
interface Gems {
  count: number;
  evenColor: number;
  oddColor: number;
  /** Radii of their circles; the lights alternate between them. */
  reachesM: readonly number[];
  sizeM: number;
  bottomM: number;
  topM: number;
  goBothWays: boolean;
}

/** A ring of light, horizontal except for its tilts. In metres and radians. */
export interface Halo {
  radiusM: number;
  upM: number;
  /** Draws a line instead of a band. */
  isThin: boolean;
  color: number;
  alpha: number;
  tiltX: number;
  tiltZ: number;
  yaw: number;
  spin: number;
}

export interface Ambience {
  gems: Gems;
  crown?: { color: number; upM: number; sizeM: number };
  halos: readonly Halo[];
}

const LEVEL = { tiltX: 0, tiltZ: 0, yaw: 0, spin: 0 };

const CRYSTAL: Ambience = {
  gems: {
    count: 4,
    evenColor: 0xffdf7a,
    oddColor: 0x8ef5ff,
    reachesM: [0.52, 0.64],
    sizeM: 0.16,
    bottomM: 0.3,
    topM: 1.3,
    goBothWays: false,
  },
  halos: [
    { ...LEVEL, radiusM: 0.56, upM: 0.06, isThin: false, color: 0x5df2f5, alpha: 0.7 },
    {
      radiusM: 0.58,
      upM: 1.15,
      isThin: true,
      color: 0xffd66b,
      alpha: 0.9,
      tiltX: 0.3,
      tiltZ: 0.14,
      yaw: 0.25,
      spin: 0.7,
    },
    {
      radiusM: 0.45,
      upM: 1.15,
      isThin: true,
      color: 0x5df2f5,
      alpha: 0.8,
      tiltX: -0.26,
      tiltZ: -0.12,
      yaw: -0.4,
      spin: -0.9,
    },
  ],
};

const OWN_FLAG = flag(0xffe27a);
const ENEMY_FLAG = flag(0xff9f5a);
const BLUE_NEXUS = nexus(0x4ef2f0, 0xa8fcff);
const RED_NEXUS = nexus(0xff7828, 0xffd666);

/** Null for units that have none. */
export function ambienceOf(unit: InterpolatedUnit, viewerTeam: PlayTeam): Ambience | null {
  if (unit.kind === 'nexus') return unit.team === 'red' ? RED_NEXUS : BLUE_NEXUS;
  if (unit.kind === 'flag') return unit.team === viewerTeam ? OWN_FLAG : ENEMY_FLAG;
  return isSummonOf(unit, SummonTemplate.SpiritCrystal) ? CRYSTAL : null;
}

function flag(crownColor: number): Ambience {
  return {
    gems: {
      count: 5,
      evenColor: 0xfacc15,
      oddColor: 0xfacc15,
      reachesM: [0.42, 0.48, 0.54],
      sizeM: 0.14,
      bottomM: 0.2,
      topM: 2.5,
      goBothWays: false,
    },
    crown: { color: crownColor, upM: 2.62, sizeM: 0.42 },
    halos: [],
  };
}

/** Rings lie on the steps of the nexus' base and around its core. */
function nexus(main: number, light: number): Ambience {
  return {
    gems: {
      count: 14,
      evenColor: light,
      oddColor: main,
      reachesM: [1.55, 1.93, 2.31],
      sizeM: 0.28,
      bottomM: 0.5,
      topM: 4.4,
      goBothWays: true,
    },
    halos: [
      { ...LEVEL, radiusM: 2.3, upM: 0.62, isThin: false, color: main, alpha: 0.75, spin: 0.3 },
      { ...LEVEL, radiusM: 1.3, upM: 2.75, isThin: true, color: light, alpha: 0.8, tiltX: -0.19, spin: 0.8 },
    ],
  };
}
