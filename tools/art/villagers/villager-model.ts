/*
 * Turns the description of a villager into a model that can be written to a file: it dresses the
 * figure, paints its textures, bakes the idle clip from the stance and scales the result. The
 * figure is built at the common height, and size is applied only at the end.
 */
import { Vector3 } from 'three';
import type { Model } from '../files/glb-writer';
import { bake } from '../heroes/clips/bake';
import { idling } from '../heroes/clips/performances';
import { BODY } from '../heroes/figure';
import { ALBEDO } from '../heroes/hero-model';
import { dressVillager, type Villager } from './villager';

/**
 * There are many villagers, and players see them from some distance, so half a hero's texture size and a
 * single clip are enough.
 */
const TEXTURE_SIZE = 512;

export async function buildVillagerModel(name: string, villager: Villager): Promise<Model> {
  const { size = 1, stance } = villager;
  const figure = dressVillager(villager);
  const { parts, textures, joints } = await figure.finish([{ name: 'body', color: ALBEDO }], TEXTURE_SIZE);
  const open = { kind: 'weapon', tilt: 0 } as const;
  // These joints are still unscaled, which is why bake is given the size separately.
  const rig = { joints: figure.joints, hem: figure.hem, grips: { Left: open, Right: open }, secondGrip: 0 };
  const idle = idling(stance);
  // multiplyScalar changes a vector in place, so each joint's position is cloned first. With a
  // size of 0.94, a point at height 1 ends up at 0.94.
  return {
    name,
    parts: parts.map((part) => ({ ...part, positions: part.positions.map((value) => value * size) })),
    textures,
    joints: joints.map((joint) => ({ ...joint, position: joint.position.clone().multiplyScalar(size) })),
    sockets: [
      { name: 'socket_overhead', parent: null, position: new Vector3(0, (BODY.height + 0.35) * size, 0) },
    ],
    clips: [{ name: 'idle', duration: idle.duration, tracks: bake(rig, idle, size) }],
  };
}
