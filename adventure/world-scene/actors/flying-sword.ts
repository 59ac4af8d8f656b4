/*
 * Builds the sword on which a flying hero stands from simple shapes with two shared metals and a
 * glowing ring. MmoActor shows it, turns it and sets its height in each update, so the offsets
 * below the feet are part of the geometries.
 */
import {
  BoxGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Mesh,
  MeshStandardMaterial,
  RingGeometry,
} from 'three';
import { glowMaterial } from '#adventure/world-scene/visuals/marker-shapes';

const QUARTER = Math.PI / 2;

/** The sword points along +z and lies under the hero's feet. */
export function createFlyingSpiritSword(): Group {
  const blade = new MeshStandardMaterial({
    color: 0x38bdf8,
    emissive: 0x0284c7,
    emissiveIntensity: 0.95,
    metalness: 0.78,
    roughness: 0.18,
  });
  const hilt = new MeshStandardMaterial({
    color: 0xfbbf24,
    emissive: 0xd97706,
    emissiveIntensity: 0.55,
    metalness: 0.88,
    roughness: 0.24,
  });
  // The blade ends at z = 0.22 + 1.425 = 1.645, and the tip starts at 1.92 - 0.34 = 1.58, so they
  // overlap without a gap.
  const sword = new Group().add(
    new Mesh(new BoxGeometry(0.32, 0.075, 2.85).translate(0, -0.1, 0.22), blade),
    new Mesh(
      new ConeGeometry(0.22, 0.68, 4)
        .rotateY(QUARTER / 2)
        .rotateX(QUARTER)
        .translate(0, -0.1, 1.92),
      blade,
    ),
    new Mesh(new BoxGeometry(0.92, 0.12, 0.22).translate(0, -0.1, -1.18), hilt),
    new Mesh(new CylinderGeometry(0.065, 0.07, 0.58, 8).rotateX(QUARTER).translate(0, -0.1, -1.52), hilt),
    new Mesh(
      new RingGeometry(0.45, 0.95, 24).rotateX(-QUARTER).translate(0, -0.14, 0),
      glowMaterial(0x38bdf8, 0.45),
    ),
  );
  sword.name = 'FlyingSpiritSword';
  // Stays hidden until syncTransform reports flight.
  sword.visible = false;
  return sword;
}
