/*
 * Shows portals, one banner and one duel ring on the stage. Portals are rebuilt as a whole
 * whenever their list is set, while the banner and the duel ring are built on first use and
 * afterwards only moved, shown or hidden. Their motion follows the absolute time passed in with
 * each call, whereas portal rings turn by the elapsed time given to update.
 */
import { BoxGeometry, CylinderGeometry, Group, Mesh, MeshStandardMaterial } from 'three';
import {
  discard,
  glowMaterial,
  glowRing,
  type Marker,
  standOnGround,
  UNIT_SHAPES,
  type VisualStage,
} from '#adventure/world-scene/visuals/marker-shapes';

export interface WorldPortalMarker {
  id: string;
  x: number;
  z: number;
  color?: string;
}

export interface BannerPlace {
  x: number;
  y: number;
  z: number;
  radius: number;
}

export interface DuelRing {
  centerX: number;
  centerZ: number;
  radius: number;
}

const PILLAR_HALF_HEIGHT = 2.6;

/** Permanent marks of places: portals, banners and the rings of duels. */
export class PlaceMarks {
  private readonly portals = new Group();
  private portalRings: Marker[] = [];
  private banner: ReturnType<typeof createBanner> | undefined;
  private duel: ReturnType<typeof createDuelRing> | undefined;

  constructor(private readonly stage: VisualStage) {
    this.portals.name = 'MmoPortals';
    stage.root.add(this.portals);
  }

  setPortals(portals: readonly WorldPortalMarker[]): void {
    // Loops over a copy, because taking a child out of the live array would make the loop skip the
    // next one.
    for (const portal of [...this.portals.children]) discard(portal);
    // The list of rings is replaced together with the portals, so update doesn't go on turning
    // rings of discarded ones.
    this.portalRings = portals.map(({ color = '#38bdf8', ...place }) => {
      const ring = glowRing(color, 0.85, { radius: 3.6 });
      const pillar = new Mesh(UNIT_SHAPES.pillar, glowMaterial(color, 0.24));
      pillar.scale.set(2.4, 1, 2.4);
      pillar.position.y = PILLAR_HALF_HEIGHT;
      const portal = new Group().add(ring, pillar);
      standOnGround(this.stage, portal, place, 0.08);
      this.portals.add(portal);
      return ring;
    });
  }

  setBanner(place: BannerPlace | null, timeSec: number): void {
    // Null hides an existing banner but keeps its meshes for the next place. If there was none
    // yet, nothing is built.
    if (this.banner) this.banner.group.visible = place !== null;
    if (!place) return;
    this.banner ??= createBanner(this.stage);
    const { group, flag, aura } = this.banner;
    group.position.set(place.x, place.y, place.z);
    // Only the aura grows with the radius. Scaling the group would stretch the pole and the flag
    // too.
    aura.scale.setScalar(place.radius);
    aura.rotation.y = 0.7 * timeSec;
    flag.rotation.y = 0.18 * Math.sin(5 * timeSec);
  }

  setDuelRing(place: DuelRing | null, timeSec: number): void {
    if (this.duel) this.duel.group.visible = place !== null;
    if (!place) return;
    this.duel ??= createDuelRing(this.stage);
    const { centerX, centerZ, radius } = place;
    this.duel.group.position.set(centerX, this.stage.groundY(centerX, centerZ), centerZ);
    // The wall has radius 1, so this scale gives it the duel's radius, while y stays 1 and keeps
    // it 3.6 high.
    this.duel.group.scale.set(radius, 1, radius);
    this.duel.ring.rotation.y = 0.45 * timeSec;
  }

  update(dtSec: number): void {
    for (const ring of this.portalRings) ring.rotation.y += 0.9 * dtSec;
  }
}

function createBanner({ root }: VisualStage) {
  const pole = new Mesh(
    new CylinderGeometry(0.08, 0.1, 4.4, 8).translate(0, 2.2, 0),
    new MeshStandardMaterial({ color: 0xfbbf24, metalness: 0.85, roughness: 0.25 }),
  );
  // The cloth reaches from x 0.03 to 1.53, so turning the mesh around its origin swings it about
  // the pole.
  const flag = new Mesh(
    new BoxGeometry(1.5, 1.15, 0.08).translate(0.78, 3.65, 0),
    new MeshStandardMaterial({
      color: 0xf59e0b,
      emissive: 0xd97706,
      emissiveIntensity: 0.8,
      roughness: 0.35,
    }),
  );
  const aura = glowRing(0xfde047, 0.52, { y: 0.14 });
  const group = new Group().add(pole, flag, aura);
  root.add(group);
  return { group, flag, aura };
}

function createDuelRing({ root }: VisualStage) {
  const wall = new Mesh(
    new CylinderGeometry(1, 1, 3.6, 48, 1, true).translate(0, 1.8, 0),
    glowMaterial(0xf59e0b, 0.18),
  );
  const ring = glowRing(0xfde047, 0.9, { y: 0.15 });
  const group = new Group().add(wall, ring);
  root.add(group);
  return { group, ring };
}
