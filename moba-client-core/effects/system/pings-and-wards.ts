/*
 * Shows pings, the placing and destruction of wards, and the finds of a scanner. Each exported
 * function turns map coordinates into a point on the ground, looks up its colours, and layers
 * pooled shapes with particles from a recipe. The particles are left out where the stage offers no
 * particle system near the point, while the shapes are requested regardless. The ping's icon and
 * the ward's band are created for each call and animated by a function of their progress.
 */
import { type Group, Mesh } from 'three';
import {
  every,
  ODD,
  ORB,
  RING,
  recipe,
  SECONDARY,
  shard,
  spark,
  stairs,
  star,
  WHITE,
} from '#client/effects/particles/burst-recipe';
import { ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnEnergyBeam } from '#client/effects/system/energy-beam';
import {
  spawnGroundDecal,
  spawnGroundRipple,
  spawnShockwaveDome,
  spawnSkyPillar,
  spawnSoftPulseRing,
} from '#client/effects/system/pooled-shapes';
import { playSilkDance } from '#client/effects/system/silk-ribbons';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import type { VfxSpriteKey } from '#client/effects/toolkit/sprite-textures';
import { createCurvedBandGeometry } from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';
import type { WardKind } from '#core/model/unit';
import { type PingTable, PingType } from '#shared/wire/wire-enums';

/** Pings and wards of a team, at positions on the map. */

interface PingLook {
  /**
   * The main colour of the rings, pillar and particles; bright is the lighter second colour.
   */
  color: number;
  bright: number;
  icon: VfxSpriteKey;
}

/**
 * Used for normal pings too, and for any type that the table does not contain.
 */
const ASSIST: PingLook = { color: 0x0284c7, bright: 0xbae6fd, icon: 'ping_assist' };
const DANGER: PingLook = { color: 0xe11d48, bright: 0xffd0cc, icon: 'ping_danger' };
const PING_LOOKS: PingTable<PingLook> = {
  [PingType.Normal]: ASSIST,
  [PingType.Danger]: DANGER,
  [PingType.Missing]: { color: 0xd97706, bright: 0xfef08a, icon: 'ping_missing' },
  [PingType.OnMyWay]: { color: 0x059669, bright: 0x9bf0b8, icon: 'ping_omw' },
  [PingType.Assist]: ASSIST,
  [PingType.Retreat]: { color: 0xea580c, bright: 0xfed7aa, icon: 'ping_retreat' },
  [PingType.Attack]: DANGER,
  [PingType.Rally]: { color: 0xca8a04, bright: 0xfef9c3, icon: 'ping_rally' },
};
/**
 * The life is in seconds, the other two are fractions of it: the icon pops up during the first
 * 0.18 s and begins to fade after about 0.83 s.
 */
const ICON = { life: 1.15, pops: 0.16, fadesFrom: 0.72 };

export function spawnWorldPing(stage: EffectStage, coreX: number, coreY: number, pingType: number): void {
  const { color, bright, icon } = PING_LOOKS[pingType] ?? ASSIST;
  const { x, y, z } = groundPoint(coreX, coreY);
  spawnSoftPulseRing(stage, x, z, y, color, bright, 0.26, 2.95, 0.68, 0.94);
  // A smaller, brighter ring inside the first, raised slightly so that the two do not lie in the
  // same plane.
  spawnSoftPulseRing(stage, x, z, y + 0.015, bright, WHITE, 0.16, 1.75, 0.44, 0.86);
  spawnSkyPillar(stage, x, z, color, 0.2, 0.92, y, 0.68);
  stage.particlesNear(x, z)?.at(x, y, z).colored(color, bright).play(PING_SPARKS);

  const root = createSpriteBillboard(icon, 1.12, 1.12, 1, 44, false);
  const update = (t: number) => {
    // The pop overshoots: the size starts at 0.35, peaks at 1.31 when t is about 0.13, and
    // afterwards sways by 0.04 around 1.05.
    const size =
      t < ICON.pops
        ? 0.35 + 0.96 * Math.sin((0.62 * Math.PI * t) / ICON.pops)
        : 1.05 + 0.04 * Math.sin(9 * t);
    // The icon climbs 0.32 m until t is about 0.38, then stays up and only bobs by 0.05 m.
    const rise = 0.32 * Math.sin((Math.min(1, 2.6 * t) * Math.PI) / 2) + 0.05 * Math.sin(7.5 * t);
    root.scale.set(size, size, 1);
    root.position.set(x, y + 1.85 + rise, z);
    // Fully opaque until t reaches 0.72, then falls evenly to 0; at 0.86 it is 0.5.
    root.material.opacity = Math.min(1, (1 - t) / (1 - ICON.fadesFrom));
  };
  stage.addTransientFx({ root, age: 0, life: ICON.life, update });
}

/**
 * Settings common to the sparks of pings and the motes of new wards. They are spread first, so
 * that a recipe can replace them.
 */
const RISING = { colorB: WHITE, opacity: 0.94, addMix: 0.44, size: 0.24, sizeEnd: 0.02, radius: 0.36 };

/**
 * The entries in but replace settings for some of the particles, here the odd ones, which become
 * smaller sparks in the second colour.
 */
const PING_SPARKS = recipe({
  ...RISING,
  count: 10,
  form: star(2.6),
  life: 0.62,
  height: stairs(0.22, 0.18, 3),
  out: 0.85,
  vy: stairs(2.35, 0.55, 3),
  drag: 1.4,
  but: [[ODD, { form: spark(0.82, 0.28), colorB: SECONDARY, size: 0.18 }]],
});

const WARD_COLORS: Readonly<Record<WardKind, { color: number; bright: number; deep: number }>> = {
  stealth: { color: 0x10b981, bright: 0xbbf7d0, deep: 0x064e3b },
  control: { color: 0xc026d3, bright: 0xf5d0fe, deep: 0x4a044e },
  farsight: { color: 0x0284c7, bright: 0xbae6fd, deep: 0x082f49 },
};

export function spawnWardPlaceEffect(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  wardKind: WardKind,
): void {
  // The deep colour is needed only for the silk band; the other effects use the two lighter ones.
  const { color, bright, deep } = WARD_COLORS[wardKind];
  const { x, y, z } = groundPoint(coreX, coreY);
  spawnGroundDecal(stage, {
    x,
    y,
    z,
    fillColor: color,
    rimColor: bright,
    startScale: 0.35,
    endScale: 1.65,
    life: 0.68,
    spinSpeed: 2.4,
  });
  spawnSoftPulseRing(stage, x, z, y + 0.015, color, bright, 0.3, 2.85, 0.56, 0.88);
  stage.particlesNear(x, z)?.at(x, y, z).colored(color).play(WARD_MOTES);

  // Geometry and material are made anew for every ward, unlike the pooled decal and ring above.
  const band = new Mesh(
    createCurvedBandGeometry(0.56, 0.11, 1.85 * Math.PI, 32, 0.04),
    createSilkRibbonMaterial(color, bright, deep, 0.92),
  );
  // The band widens from 0.45 to 1.5 times its size, quickly at first, while it rises from 0.38 to
  // 1 m above the ground. The ground height is captured here because playSilkDance receives only x
  // and z.
  const pose = (root: Group, t: number) => {
    root.scale.setScalar(0.45 + 1.05 * Math.sin((t * Math.PI) / 2));
    root.position.y = y + 0.38 + 0.62 * t;
  };
  playSilkDance(stage, { ribbons: [ordered(band, 30)], x, z, life: 0.56, spinSpeed: 5.2, flow: 2.2, pose });
}

const WARD_MOTES = recipe({
  ...RISING,
  count: 12,
  form: star(2.8),
  life: 0.58,
  height: stairs(0.16, 0.14, 3),
  out: 0.65,
  vy: stairs(1.45, 0.42, 3),
  drag: 1.5,
  but: [[ODD, { form: ORB, size: 0.16 }]],
});

export function spawnWardDestroyEffect(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  wardKind: WardKind = 'stealth',
): void {
  const { color, bright } = WARD_COLORS[wardKind];
  const { x, y, z } = groundPoint(coreX, coreY);
  spawnSoftPulseRing(stage, x, z, y, color, bright, 0.22, 1.95, 0.42, 0.9);
  // The dome starts 0.24 m above the ground.
  spawnShockwaveDome(stage, x, z, color, 0.18, 1.15, 0.28, 0.48, y + 0.24);
  stage.particlesNear(x, z)?.at(x, y, z).colored(color, bright).play(WARD_SHARDS);
}

/**
 * Even and odd shards get opposite signs in their form, and every third one is white.
 */
const WARD_SHARDS = recipe({
  count: 16,
  form: shard(({ i }) => (i % 2 ? -8.5 : 8.5)),
  opacity: 0.96,
  addMix: 0.34,
  life: 0.52,
  size: 0.24,
  sizeEnd: 0.03,
  // Odd shards are shifted by 0.14 from their place on the ring, so the spacing is uneven.
  angle: (mote) => RING(mote) + 0.14 * (mote.i % 2),
  radius: 0.16,
  height: stairs(0.58, 0.18, 3),
  out: stairs(1.85, 0.58, 4),
  vy: stairs(2, 0.55, 4),
  gravity: -7.2,
  drag: 1.4,
  but: [
    [every(3), { colorB: WHITE }],
    [every(3, 2), { form: star(3), gravity: -1.2, life: 0.44, size: 0.2, addMix: 0.46 }],
  ],
});

/**
 * A hidden hero gets a higher beam end, a wider ripple and a larger burst than other finds.
 */
const FOUND_HERO = { color: 0xff2d44, heightM: 1.15, rippleM: 1.55, burstScale: 1.3 };
const FOUND_THING = { color: 0xff6b78, heightM: 0.72, rippleM: 1.05, burstScale: 0.85 };

export function spawnScannerDetectPulse(
  stage: EffectStage,
  scannerCoreX: number,
  scannerCoreY: number,
  targetCoreX: number,
  targetCoreY: number,
  isStealthHero: boolean,
): void {
  const { color, heightM, rippleM, burstScale } = isStealthHero ? FOUND_HERO : FOUND_THING;
  const { x, y, z } = groundPoint(targetCoreX, targetCoreY);
  // The beam takes map coordinates for both ends, whereas the shapes below need the converted
  // scene position. It runs from 2.45 m above the scanner to the height given for the target.
  spawnEnergyBeam(stage, scannerCoreX, scannerCoreY, 2.45, targetCoreX, targetCoreY, heightM, color, 0.34);
  spawnGroundRipple(stage, x, z, y, color, 0.25, rippleM, 0.48, 0.92);
  if (isStealthHero) spawnShockwaveDome(stage, x, z, color, 0.32, 0.95, 0.44, 0.3, y);
  stage.particlesNear(x, z)?.emitHeroMorphologyBurst('gold', x, y, z, color, 0xffd180, burstScale, false);
}
