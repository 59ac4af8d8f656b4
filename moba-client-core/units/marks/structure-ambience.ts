/*
 * Draws lasting effects around the units for which ambienceOf returns a description, using one
 * layer for lights and one for rings. The owner puts the meshes into the scene, then calls begin,
 * lay for each unit, and end. Positions follow from the time and the index of a light alone, so
 * nothing is remembered between calls. Both layers reuse a single mark that is filled and then
 * added, and the shaders are registered once, when the module loads.
 */
import { PlaneGeometry } from 'three';
import { addMarkDrawing, type Mark, MarkLayer } from '#client/render/mark-layer';
import { type Ambience, ambienceOf, type Halo } from '#client/units/marks/ambience-kinds';
import { opacityOf } from '#client/units/models/see-through';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { PlayTeam } from '#core/model/basics';

/** Radians per second, and rises per second. */
const SPIN = 0.9;
const CLIMB = 0.16;
/** This angle between neighbours keeps all lights of a unit apart. */
const GOLDEN_ANGLE = 2.4;

/**
 * The permanent effects around a nexus, a flag or a spirit crystal: lights that circle and rise, and rings of
 * light.
 */
export class StructureAmbience {
  private readonly gems = new MarkLayer({
    name: 'StructureAmbience',
    geometry: new PlaneGeometry(2, 2),
    drawing: GEMS,
    renderOrder: 34,
  });
  /**
   * The plane is turned to lie flat, which is why the vertex shader of the rings reads
   * position.xz, while that of the lights reads position.xy.
   */
  private readonly halos = new MarkLayer({
    name: 'StructureHalos',
    geometry: new PlaneGeometry(2, 2).rotateX(-Math.PI / 2),
    drawing: HALOS,
    renderOrder: 28,
  });

  get meshes() {
    return [this.gems.mesh, this.halos.mesh];
  }

  begin(elapsedSec: number): void {
    this.gems.begin(elapsedSec);
    this.halos.begin(elapsedSec);
  }

  /** Allocates nothing. */
  lay(record: UnitVisualRecord, viewerTeam: PlayTeam, timeSec: number): void {
    // The viewer's team only matters for flags, whose crown differs between the own side and the
    // enemy.
    const ambience = ambienceOf(record.lastState, viewerTeam);
    if (!ambience) return;
    this.layGems(record, ambience, timeSec);
    for (let k = 0; k < ambience.halos.length; k += 1) this.layHalo(record, ambience.halos[k]!, timeSec);
  }

  end(): void {
    this.gems.end();
    this.halos.end();
  }

  dispose(): void {
    this.gems.dispose();
    this.halos.dispose();
  }

  private layGems(record: UnitVisualRecord, { gems, crown }: Ambience, timeSec: number): void {
    const { mark } = this.gems;
    const { position } = record.root;
    for (let k = 0; k < gems.count; k += 1) {
      // Runs from 0 to 1 and starts again, 6.25 seconds per climb. With five lights, these start
      // at 0, 0.2, 0.4, 0.6 and 0.8 of the way.
      const way = (CLIMB * timeSec + k / gems.count) % 1;
      const turn = (k % 2 === 0 ? 1 : -1) * SPIN * timeSec;
      // Goes through the radii in turn: with three of them, the fourth light uses the first radius
      // again.
      const reach = gems.reachesM[k % gems.reachesM.length]!;
      const angle = (gems.goBothWays ? turn : SPIN * timeSec) + k * GOLDEN_ANGLE;
      mark.x = position.x + reach * Math.cos(angle);
      mark.z = position.z + reach * Math.sin(angle);
      mark.y = position.y + gems.bottomM + (gems.topM - gems.bottomM) * way;
      mark.size = gems.sizeM;
      mark.color = k % 2 === 0 ? gems.evenColor : gems.oddColor;
      // Full strength between one sixth and five sixths of the way, and zero at both ends, which
      // hides the jump back to the bottom.
      mark.alpha = opacityOf(record) * Math.min(1, 2 * Math.sin(Math.PI * way));
      this.gems.add();
    }
    // The crown is one more, larger light in the same layer. It doesn't circle, but floats up and
    // down by 6 centimetres.
    if (!crown) return;
    place(mark, position.x, position.y + crown.upM + 0.06 * Math.sin(2 * timeSec), position.z);
    mark.size = crown.sizeM;
    mark.color = crown.color;
    mark.alpha = opacityOf(record);
    this.gems.add();
  }

  private layHalo(record: UnitVisualRecord, halo: Halo, timeSec: number): void {
    const { mark } = this.halos;
    const { x, y, z } = record.root.position;
    place(mark, x, y + halo.upM, z);
    mark.size = halo.radiusM;
    mark.a = halo.tiltX;
    mark.b = halo.tiltZ;
    mark.c = halo.yaw + halo.spin * timeSec;
    // The fragment shader uses this number to mix its two drawings, so it must be exactly 0 or 1.
    mark.kind = halo.isThin ? 1 : 0;
    mark.color = halo.color;
    mark.alpha = opacityOf(record) * halo.alpha;
    this.halos.add();
  }
}

function place(mark: Mark, x: number, y: number, z: number): void {
  mark.x = x;
  mark.y = y;
  mark.z = z;
}

const GEM_VERTEX = /* glsl */ `
void main() {
  passMark(position.xy);
  vec4 seen = viewMatrix * vec4(markPlace.xyz, 1.0);
  seen.xy += position.xy * markPlace.w;
  gl_Position = projectionMatrix * seen;
}`;

/**
 * Added light alone would be invisible against bright stone, so a light also covers part of the background.
 */
const GEM_FRAGMENT = /* glsl */ `
void main() {
  float light = 2.2 * pow(max(0.0, 1.0 - length(vAt)), 2.0);
  paint(light * vColor.a, min(1.0, 0.9 * light) * vColor.a);
}`;

/** A mark's `shape` holds the tilts about both horizontal axes and the rotation about the vertical one. */
const HALO_VERTEX = /* glsl */ `
vec2 turned(vec2 p, float angle) {
  float c = cos(angle);
  float s = sin(angle);
  return vec2(c * p.x - s * p.y, s * p.x + c * p.y);
}

void main() {
  passMark(position.xz);
  vec3 p = vec3(position.x, 0.0, position.z) * markPlace.w;
  p.xy = turned(p.xy, markShape.y);
  p.yz = turned(p.yz, markShape.x);
  p.zx = turned(p.zx, markShape.z);
  gl_Position = projectionMatrix * viewMatrix * vec4(markPlace.xyz + p, 1.0);
}`;

/**
 * The ripple of the broad ring repeats six times per turn. It has to be a whole number, or a seam
 * would show where atan jumps from pi to -pi.
 */
const HALO_FRAGMENT = /* glsl */ `
void main() {
  float r = length(vAt);
  float broad = smoothstep(0.6, 0.7, r) * (1.0 - smoothstep(0.88, 1.0, r)) * (0.75 + 0.25 * sin(6.0 * atan(vAt.y, vAt.x) + uTime));
  float thin = band(r, 0.95, 0.035);
  float light = mix(broad, thin, vShape.w) * vColor.a;
  paint(light, 0.35 * light);
}`;

/**
 * These calls must stay below the shader texts, because a const can't be read before its
 * declaration. The class may stand above them, since its fields read GEMS and HALOS only when an
 * instance is created.
 */
const GEMS = addMarkDrawing(GEM_VERTEX, GEM_FRAGMENT);
const HALOS = addMarkDrawing(HALO_VERTEX, HALO_FRAGMENT);
