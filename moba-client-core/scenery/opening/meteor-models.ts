/*
 * Builds the meshes, materials and route data of the intro's meteors, and provides the functions
 * that aim and hide them. Each meteor joins a slot of the schedule with its team's side of the
 * spiral, and is then aimed at the expected spawn point of a hero. Shapes are shared by all
 * meteors, while each meteor has its own trail geometry and its own materials for the parts that
 * fade separately. Everything made here is handed to `owned`, and the meshes stay hidden until
 * other code shows them.
 */
import {
  BufferAttribute,
  BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DynamicDrawUsage,
  Group,
  IcosahedronGeometry,
  type IUniform,
  type Material,
  Mesh,
  type Object3D,
  PlaneGeometry,
  type ShaderMaterial,
  Vector3,
} from 'three';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { shareSheetProgram } from '#client/render/glow-material';
import { DRAW_ORDER } from '#client/scenery/draw-order';
import {
  getIntroHeroSpawnPoint,
  type HelixFrame,
  type MeteorRoute,
} from '#client/scenery/opening/meteor-path';
import { METEOR_PALETTES, METEOR_SCHEDULE } from '#client/scenery/opening/meteor-schedule';
import { createMeteorMaterial } from '#client/scenery/opening/meteor-shaders';
import { type OwnedResources, withoutPicking } from '#client/scenery/owned-resources';
import { PLAY_TEAMS, type PlayTeam } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

export interface IntroMeteor extends MeteorRoute {
  team: PlayTeam;
  slotIndex: number;
  /** Its +z axis points in the direction of flight. */
  headGroup: Group;
  shockConeMesh: Mesh;
  flareMesh: Mesh;
  flareMat: ShaderMaterial;
  trailMesh: Mesh;
  trailGeo: BufferGeometry;
  trailMat: ShaderMaterial;
  crownMesh: Mesh;
  crownMat: ShaderMaterial;
  pillarMesh: Mesh;
  pillarMat: ShaderMaterial;
  rippleMesh: Mesh;
  rippleMat: ShaderMaterial;
  impactFired: boolean;
  boundHeroId: number | null;
}

/**
 * What all meteors of one intro share. `uTime` is a single object placed in the materials'
 * uniforms, so it has to be changed through its `value` and not replaced.
 */
export interface MeteorYard {
  riftMap: MapLayout;
  helix: HelixFrame;
  group: Group;
  owned: OwnedResources;
  trailSegments: number;
  uTime: IUniform<number>;
}

/** Heights above the ground. */
const LIFT_M = { landing: 0.08, splash: 0.04, ripple: 0.1 };
/** The two groups of meteors fly side by side and turn in opposite directions. */
const TEAM_ASIDE_M = { start: 5, anchor: 8 };

/**
 * First the five of the blue team, then those of the red team, each in the order of the heroes' seats. All
 * are hidden at first.
 */
export function buildMeteors(yard: MeteorYard): IntroMeteor[] {
  const { owned } = yard;
  // The crown and the pillar are moved up by half their height, so their base is at y = 0 and
  // scaling them makes them grow from the ground. The cone's tip ends at z = 3.2 - 1.2 = 2, ahead
  // of the core, which reaches 0.85 * 1.5 = 1.275.
  const shapes = {
    core: owned.track(new IcosahedronGeometry(0.85, 2).scale(1, 1, 1.5)),
    // The cone's tip points forward. The texture coordinate `v` is 1 there.
    cone: owned.track(new ConeGeometry(1.9, 6.4, 28, 1, true).rotateX(Math.PI / 2).translate(0, 0, -1.2)),
    flare: owned.track(new PlaneGeometry()),
    crown: owned.track(new CylinderGeometry(2.7, 1.15, 2.6, 72, 5, true).translate(0, 1.3, 0)),
    pillar: owned.track(new CylinderGeometry(1.1, 1.7, 24, 32, 1, true).translate(0, 12, 0)),
    ripple: owned.track(new PlaneGeometry(15, 15).rotateX(-Math.PI / 2)),
  };
  return PLAY_TEAMS.flatMap((team) => {
    const palette = METEOR_PALETTES[team];
    // The core and the cone have no strength of their own, so one material of each serves the
    // whole team.
    const coreMat = owned.track(createMeteorMaterial('core', palette, {}));
    const coneMat = owned.track(createMeteorMaterial('shockCone', palette, { uTime: yard.uTime }));
    return METEOR_SCHEDULE.map((slot, slotIndex): IntroMeteor => {
      const strength = (part: 'flare' | 'trail' | 'crown' | 'pillar' | 'ripple', name: string) => {
        // Each call makes a new value holder under the given name. Sharing one between meteors
        // would make them fade together, although they land at different times.
        const uniforms = { uTime: yard.uTime, [name]: { value: 0 } };
        return owned.track(createMeteorMaterial(part, palette, uniforms));
      };
      const place = <Drawn extends Object3D>(drawn: Drawn, renderOrder: number): Drawn => {
        drawn.renderOrder = renderOrder;
        drawn.visible = false;
        yard.group.add(withoutPicking(drawn));
        return drawn;
      };
      const flareMat = strength('flare', 'uFlare');
      const trailMat = strength('trail', 'uTailFade');
      const crownMat = strength('crown', 'uSplash');
      const pillarMat = strength('pillar', 'uFlash');
      const rippleMat = strength('ripple', 'uRipple');
      const trailGeo = owned.track(createEmptyCrossRibbonGeometry(yard.trailSegments));
      const trailMesh = place(new Mesh(trailGeo, trailMat), DRAW_ORDER.meteorTrail);
      // The vertices start at zero and are rewritten during the flight, but three.js keeps the
      // bounding sphere it once computed. Culling by that old sphere could hide a trail that is in
      // view.
      trailMesh.frustumCulled = false;
      // A group's render order applies to all its children, which would then be drawn over everything else,
      // even the flare.
      const headGroup = place(new Group(), 0);
      const shockConeMesh = headPart(shapes.cone, coneMat);
      headGroup.add(headPart(shapes.core, coreMat), shockConeMesh);
      const meteor: IntroMeteor = {
        ...slot,
        ...routeOf(yard.helix, team),
        team,
        slotIndex,
        headGroup,
        shockConeMesh,
        trailMesh,
        trailGeo,
        trailMat,
        flareMat,
        flareMesh: place(new Mesh(shapes.flare, flareMat), DRAW_ORDER.meteorFlare),
        crownMat,
        crownMesh: place(new Mesh(shapes.crown, crownMat), DRAW_ORDER.splashCrown),
        pillarMat,
        pillarMesh: place(new Mesh(shapes.pillar, pillarMat), DRAW_ORDER.splashPillar),
        rippleMat,
        rippleMesh: place(new Mesh(shapes.ripple, rippleMat), DRAW_ORDER.splashRipple),
        impactFired: false,
        boundHeroId: null,
      };
      const { x, y } = getIntroHeroSpawnPoint(yard.riftMap, team, slotIndex);
      // Has to follow the object literal, because it positions the splash meshes as well as the
      // landing point.
      aimMeteor(meteor, x, y);
      return meteor;
    });
  });
}

/** Sets the point of the map that the meteor hits, at the current height of the ground. */
export function aimMeteor(meteor: IntroMeteor, coreX: number, coreY: number): void {
  const { x, z } = coreToScene(coreX, coreY);
  const ground = terrainElevationAtCore(coreX, coreY);
  // The path reads this vector at each evaluation. Aiming again during the flight therefore shifts
  // the straight part after `splitSec` at once, trail included, while the spiral stays as it is.
  meteor.landingPoint.set(x, ground + LIFT_M.landing, z);
  meteor.crownMesh.position.set(x, ground + LIFT_M.splash, z);
  meteor.pillarMesh.position.set(x, ground + LIFT_M.splash, z);
  meteor.rippleMesh.position.set(x, ground + LIFT_M.ripple, z);
}

/**
 * The shock cone is not in the list because it is a child of `headGroup` and disappears with it.
 * `impactFired` and `boundHeroId` keep their values.
 */
export function hideMeteor(meteor: IntroMeteor): void {
  const { headGroup, flareMesh, trailMesh, crownMesh, pillarMesh, rippleMesh } = meteor;
  for (const part of [headGroup, flareMesh, trailMesh, crownMesh, pillarMesh, rippleMesh])
    part.visible = false;
}

/**
 * Two crossed strips from the head of a meteor (`u` is 0) to its tail. The positions are written while it
 * flies.
 */
export function createEmptyCrossRibbonGeometry(segments: number): BufferGeometry {
  // `segments` must be at least 1, since `u` is divided by it. With 12 segments there are 13
  // sections, 52 vertices and 48 triangles.
  const sections = segments + 1;
  const uvs = new Float32Array(8 * sections);
  const index: number[] = [];
  for (let section = 0; section < sections; section++) {
    const u = section / segments;
    uvs.set([u, 0, u, 1, u, 0, u, 1], 8 * section);
    // The last section needs texture coordinates too, but has no next section to be joined to.
    if (section === segments) break;
    // Vertices 0 and 1 of a section are the edges of one strip, 2 and 3 those of the other. Adding
    // 4 gives the same edge in the next section, so the second strip begins with the triangles 2,
    // 3, 7 and 2, 7, 6. `updateMeteorRibbon` relies on this order.
    for (const strip of [0, 2]) {
      const at = 4 * section + strip;
      index.push(at, at + 1, at + 5, at, at + 5, at + 4);
    }
  }
  const geometry = new BufferGeometry();
  const position = new BufferAttribute(new Float32Array(12 * sections), 3);
  geometry.setAttribute('position', position.setUsage(DynamicDrawUsage));
  shareSheetProgram(geometry);
  geometry.setAttribute('uv', new BufferAttribute(uvs, 2));
  return geometry.setIndex(index);
}

/**
 * Stays visible itself, so that `headGroup` can switch the whole head on and off.
 */
function headPart(geometry: BufferGeometry, material: Material): Mesh {
  const mesh = withoutPicking(new Mesh(geometry, material));
  mesh.renderOrder = DRAW_ORDER.meteorHead;
  return mesh;
}

function routeOf(helix: HelixFrame, team: PlayTeam) {
  const side = team === 'blue' ? 1 : -1;
  // Works on a clone because the points of `helix` are shared by both teams. At a map scale of 1
  // the teams start 10 m apart and are 16 m apart at the anchor.
  const aside = (point: Vector3, metres: number) =>
    point.clone().addScaledVector(helix.basisU, side * metres * helix.mapScale);
  // `as const` keeps `helixDir` typed as 1 or -1; otherwise it would widen to `number` and not fit
  // `MeteorRoute`.
  return {
    helixDir: side,
    helixStart: aside(helix.start, TEAM_ASIDE_M.start),
    helixSplitAnchor: aside(helix.anchor, TEAM_ASIDE_M.anchor),
    landingPoint: new Vector3(),
  } as const;
}
