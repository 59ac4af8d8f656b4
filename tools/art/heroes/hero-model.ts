/*
 * Turns a hero's data into a model that can be written as a GLB. The look dresses a figure, which
 * is then finished into parts, textures and joints, while the style and the weapon kit decide the
 * grips and the clips. Dressing has to come before finishing, and the rig is read from the figure
 * after both. All of this happens at the figure's own size, and the hero's scale is applied to
 * places at the end.
 */
import { Color, Vector3 } from 'three';
import { SIDE_CLOTH_MATERIAL } from '#client/units/skins/hero-skin-material';
import { HERO_WEAPON_KITS } from '#client/units/weapons/hero-weapon-kits';
import { createWeaponKit, type WeaponKitSpec } from '#client/units/weapons/weapon-kit';
import type { HeroData } from '#core/heroes/data/hero-data';
import type { Model, ModelClip } from '../files/glb-writer';
import { mix } from '../modelling/fabrics';
import { bake } from './clips/bake';
import { type Performance, performancesOf } from './clips/performances';
import type { Grip, Rig } from './clips/pose-solver';
import { STYLES, type Style } from './clips/styles';
import { BODY, Figure, GLOW_MATERIAL } from './figure';
import { LOOKS } from './looks/hero-looks';

/**
 * Factor for all colours: they are chosen as they should appear, and the game's bright light would make them
 * too pale.
 */
export const ALBEDO = '#dcdada';

/** Builds a hero's body, clothes and clips, and scales them to its size. */
export async function buildHeroModel(hero: HeroData): Promise<Model> {
  const look = LOOKS.get(hero.id);
  const style = STYLES.get(hero.id);
  if (!look || !style) throw new Error(`The hero ${hero.id} has no look or no style.`);
  const kit = HERO_WEAPON_KITS.get(hero.id)?.(createWeaponKit(null)) ?? {};
  const grips = gripsOf(kit, style);
  const figure = new Figure(look.build, grips.Left.kind === 'weapon' || Boolean(kit.twoHandedPolearm));
  look.dress(figure);
  const shape = await figure.finish([
    { name: 'body', color: ALBEDO },
    { name: SIDE_CLOTH_MATERIAL, color: mix(look.sash, '#000', 0.15) },
    { name: GLOW_MATERIAL, color: mix(look.glow, '#000', 0.6), emissive: deepened(look.glow) },
  ]);

  const scale = hero.bodyScale ?? 1;
  const rig: Rig = {
    joints: figure.joints,
    hem: figure.hem,
    grips,
    secondGrip: style.secondGrip ?? 0,
  };
  const castTimes = (['Q', 'W', 'E', 'R'] as const).map((slot) => hero.skills?.[slot]?.castTime ?? 0);
  // Several names may lead to the same performance. It is baked once and its clips hold the very
  // same tracks array, by which light-model.ts recognises shared tracks.
  const baked = new Map<Performance, ModelClip['tracks']>();
  const clips = [...performancesOf(style, castTimes, scale)].map(([name, performance]) => {
    if (!baked.has(performance)) baked.set(performance, bake(rig, performance, scale));
    return { name, duration: performance.duration, tracks: baked.get(performance)! };
  });

  const placeOf = (bone: string) => figure.joints.find(({ name }) => name === bone)!.position;
  // The sockets are still unscaled here. Dividing 0.35 by the scale cancels the later
  // multiplication: at a scale of 1.25 it is 0.28 now and 0.35 in the model.
  const sockets = [
    { name: 'socket_chest', parent: 'Spine2', position: placeOf('Spine2') },
    { name: 'socket_head', parent: 'Head', position: placeOf('Head') },
    { name: 'socket_weapon_r', parent: 'RightHand', position: placeOf('RightHand') },
    { name: 'socket_weapon_l', parent: 'LeftHand', position: placeOf('LeftHand') },
    { name: 'socket_overhead', parent: null, position: new Vector3(0, BODY.height + 0.35 / scale, 0) },
  ];
  // The position is cloned because sockets and joints share the same vectors. Scaling in place
  // would scale a bone such as Head twice.
  const sized = <T extends { position: Vector3 }>(node: T): T => ({
    ...node,
    position: node.position.clone().multiplyScalar(scale),
  });
  return {
    name: `hero_${hero.id}`,
    parts: shape.parts.map((part) => ({ ...part, positions: part.positions.map((value) => value * scale) })),
    textures: shape.textures,
    joints: shape.joints.map(sized),
    sockets: sockets.map(sized),
    clips,
  };
}

/** Glowing parts look pale on the screen unless their colour is more saturated. */
function deepened(color: string): string {
  // Multiplying a colour by itself leaves a channel of 1 alone and lowers 0.5 to 0.25, so the
  // weaker channels fall behind the strongest.
  return `#${new Color(color).multiply(new Color(color)).getHexString()}`;
}

/**
 * Weapons are mounted at an angle. The clips rotate the hands so that each weapon points where the pose says.
 */
function gripsOf(kit: WeaponKitSpec, { level }: Style): Rig['grips'] {
  // A level hand wins over a held weapon, but keeps the weapon's tilt. An empty hand has a tilt of
  // 0 whatever the kit says.
  const grip = (side: string, holds: unknown, tilt = 0): Grip => ({
    kind: level === side ? 'level' : holds ? 'weapon' : 'open',
    tilt: holds ? tilt : 0,
  });
  return {
    Right: grip('Right', kit.rightModel && !kit.archeryRig, kit.rightGripTiltX),
    Left: grip('Left', kit.leftModel && !kit.leftFloatingUpright, kit.leftGripTiltX),
  };
}
