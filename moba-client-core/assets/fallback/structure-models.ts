import type { BufferGeometry, Group, Mesh } from 'three';
import { blend, type FigureSide, GOLD, glowing, matte, metal } from '#client/assets/fallback/figure-palette';
import {
  type FigureLibrary,
  FigureSculptor,
  figureMesh,
  type Surface,
} from '#client/assets/fallback/figure-sculptor';
import {
  ball,
  box,
  cone,
  crystal,
  cylinder,
  hewn,
  ring,
  sweptRoof,
  tube,
  turned,
} from '#client/assets/fallback/solids';
import { ensureStandardSockets } from '#client/assets/model-sockets';

/** A pagoda of white stone and jade tiles, or of black stone and cinnabar ones. */
export function buildTurretFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  const look = structureLook(side);
  root.add(
    figureMesh(
      'turret_tower',
      library.get(`turret:${look.key}`, () => sculptTurret(look)),
    ),
  );
  const color = look.isBlue ? 0x2fa4d6 : 0xff3d2b;
  root.add(floatingCrystal('turret_crystal', { color, glow: 1.8, radius: 0.45, y: 4.65 }, library));
  ensureStandardSockets(root, 5.1);
  return root;
}

export function buildInhibitorFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  const look = structureLook(side);
  const altar = library.get(`inhibitor:${look.key}`, () => sculptInhibitor(look));
  root.add(figureMesh('inhibitor_altar', altar));
  const color = look.isBlue ? 0x2fa4d6 : 0xe03828;
  root.add(floatingCrystal('inhibitor_crystal', { color, glow: 1.6, radius: 0.88, y: 1.65 }, library));
  ensureStandardSockets(root, 2.8);
  return root;
}

export function buildNexusFallback(root: Group, side: FigureSide, library: FigureLibrary): Group {
  const look = structureLook(side);
  root.add(
    figureMesh(
      'nexus_citadel',
      library.get(`nexus:${look.key}`, () => sculptNexus(look)),
    ),
  );
  const ringGeometry = library.get(`nexus_ring:${look.key}`, () => sculptNexusRing(look));
  const halo = figureMesh('nexus_ring', ringGeometry, { receive: false });
  halo.position.y = 2.6;
  halo.rotation.x = Math.PI / 4;
  root.add(halo);
  const color = look.isBlue ? 0x2fbdf0 : 0xff3226;
  root.add(floatingCrystal('nexus_crystal', { color, glow: 2, radius: 1.2, y: 2.75 }, library));
  ensureStandardSockets(root, 4.5);
  return root;
}

interface StructureLook {
  key: string;
  isBlue: boolean;
  stone: Surface;
  /** Plinths and bands between the courses. */
  band: Surface;
  tile: Surface;
  trim: Surface;
  lamp: Surface;
}

function structureLook(side: FigureSide): StructureLook {
  const isBlue = side === 'blue';
  return {
    key: isBlue ? 'blue' : 'red',
    isBlue,
    stone: matte(isBlue ? 0xc2c9bf : 0x4a3c44, 0.72),
    band: matte(isBlue ? 0x7f9894 : 0x2c232c, 0.75),
    tile: { color: isBlue ? 0x16867f : 0xb02620, roughness: 0.42, metalness: 0.2 },
    trim: isBlue ? metal(0xd4a64a, 0.35) : metal(0xc9873a, 0.35),
    lamp: glowing(isBlue ? 0x7fe8e0 : 0xff7a3c, 1.3),
  };
}

function floatingCrystal(
  name: string,
  look: { color: number; glow: number; radius: number; y: number },
  library: FigureLibrary,
): Mesh {
  const geometry = library.get(`${name}:${look.color}`, () => {
    const surface = glowing(look.color, look.glow * 0.2);
    const core = glowing(blend(look.color, 0xffffff, 0.5), look.glow * 0.3);
    const sculptor = new FigureSculptor();
    sculptor.add(crystal(look.radius), surface, { scale: [0.78, 1.25, 0.78] });
    // Slim facets in a paler light make the stone sparkle as it turns.
    sculptor.add(crystal(look.radius), core, { scale: [0.3, 1.27, 0.84], turn: [0, 0.4, 0] });
    return sculptor.build();
  });
  const mesh = figureMesh(name, geometry, { receive: false });
  mesh.position.y = look.y;
  return mesh;
}

function sculptTurret({ stone, band, tile, trim, lamp }: StructureLook): BufferGeometry {
  const s = new FigureSculptor();
  s.add(hewn(cylinder(1.3, 1.42, 0.28, 8)), band, { at: [0, 0.14, 0] });
  s.add(hewn(cylinder(1.12, 1.24, 0.3, 8)), stone, { at: [0, 0.42, 0] });
  s.add(ring(1.14, 0.05, Math.PI * 2, 24), trim, { at: [0, 0.58, 0], turn: [Math.PI / 2, 0, 0] });
  const shaft = [
    [0.98, 0.55],
    [0.82, 0.9],
    [0.72, 1.8],
    [0.7, 2.5],
    [0.84, 2.72],
  ] as const;
  s.add(hewn(turned(shaft, 8)), stone);
  for (let k = 0; k < 8; k += 1) {
    const angle = ((k + 0.5) / 8) * Math.PI * 2;
    const out = (radius: number, y: number) =>
      [Math.sin(angle) * radius, y, Math.cos(angle) * radius] as const;
    s.add(box(0.1, 1.95, 0.1), band, { at: out(0.8, 1.65), turn: [0, angle, 0] });
    s.add(box(0.17, 0.42, 0.05), lamp, { at: out(0.71, 1.9), turn: [0, angle + Math.PI / 8, 0] });
  }
  s.add(ring(0.84, 0.07, Math.PI * 2, 24), trim, { at: [0, 2.72, 0], turn: [Math.PI / 2, 0, 0] });
  addRoof(s, { y: 2.82, radius: 1.42, height: 0.56 }, tile, trim);
  s.add(hewn(cylinder(0.5, 0.58, 0.5, 8)), stone, { at: [0, 3.5, 0] });
  for (let k = 0; k < 4; k += 1) {
    const angle = (k / 4) * Math.PI * 2;
    const at = [Math.sin(angle) * 0.53, 3.5, Math.cos(angle) * 0.53] as const;
    s.add(box(0.2, 0.26, 0.06), lamp, { at, turn: [0, angle, 0] });
  }
  addRoof(s, { y: 3.72, radius: 1.02, height: 0.42 }, tile, trim);
  // A lotus cup holds the crystal.
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    const lean = 0.75;
    const at = [Math.sin(angle) * 0.24, 4.24, Math.cos(angle) * 0.24] as const;
    s.add(cone(0.09, 0.34, 4), trim, { at, turn: [Math.cos(angle) * lean, 0, -Math.sin(angle) * lean] });
  }
  return s.build(2.4);
}

/** An eight-sided roof with gilt ridges that end in curled tips. */
function addRoof(
  s: FigureSculptor,
  roof: { y: number; radius: number; height: number },
  tile: Surface,
  trim: Surface,
): void {
  const { y, radius, height } = roof;
  const lift = height * 0.5;
  s.add(sweptRoof({ sides: 8, innerRadius: 0.18, outerRadius: radius, height, lift }), tile, {
    at: [0, y, 0],
  });
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    const at = (share: number, up: number) =>
      [Math.sin(angle) * radius * share, y + up, Math.cos(angle) * radius * share] as const;
    const ridge = [
      at(0.2, height * 0.95),
      at(0.65, height * 0.36),
      at(1.08, lift * 0.96),
      at(1.2, lift * 1.5),
    ];
    s.add(
      tube(ridge, 0.04, (t) => 1.1 - 0.5 * t, { along: 6, around: 4 }),
      trim,
    );
  }
  s.add(ball(0.14, 8, 6), trim, { at: [0, y + height, 0] });
}

function sculptInhibitor({ stone, band, tile, trim, lamp }: StructureLook): BufferGeometry {
  const s = new FigureSculptor();
  s.add(hewn(cylinder(1.58, 1.7, 0.22, 8)), band, { at: [0, 0.11, 0] });
  s.add(hewn(cylinder(1.36, 1.46, 0.24, 8)), stone, { at: [0, 0.34, 0] });
  s.add(hewn(cylinder(0.78, 0.98, 0.22, 8)), stone, { at: [0, 0.56, 0] });
  s.add(ring(0.8, 0.045, Math.PI * 2, 24), lamp, { at: [0, 0.68, 0], turn: [Math.PI / 2, 0, 0] });
  s.add(ring(1.38, 0.05, Math.PI * 2, 24), trim, { at: [0, 0.47, 0], turn: [Math.PI / 2, 0, 0] });
  for (let k = 0; k < 4; k += 1) {
    const angle = ((k + 0.5) / 4) * Math.PI * 2;
    const out = (radius: number, y: number) =>
      [Math.sin(angle) * radius, y, Math.cos(angle) * radius] as const;
    s.add(cylinder(0.11, 0.14, 0.9, 6), tile, { at: out(1.14, 0.9) });
    s.add(ball(0.15, 8, 6), trim, { at: out(1.14, 1.4) });
    const claw = [out(1.14, 1.4), out(1.2, 1.85), out(0.95, 2.25), out(0.62, 2.4)];
    s.add(
      tube(claw, 0.075, (t) => 1.15 - 0.9 * t, { along: 8, around: 5 }),
      trim,
    );
  }
  return s.build(1.2);
}

function sculptNexus({ stone, band, tile, trim, lamp }: StructureLook): BufferGeometry {
  const s = new FigureSculptor();
  s.add(hewn(cylinder(2.5, 2.62, 0.24, 12)), band, { at: [0, 0.12, 0] });
  s.add(hewn(cylinder(2.2, 2.32, 0.28, 12)), stone, { at: [0, 0.38, 0] });
  s.add(hewn(cylinder(1.55, 1.75, 0.34, 12)), stone, { at: [0, 0.68, 0] });
  s.add(ring(2.22, 0.06, Math.PI * 2, 36), trim, { at: [0, 0.53, 0], turn: [Math.PI / 2, 0, 0] });
  s.add(ring(1.55, 0.06, Math.PI * 2, 36), lamp, { at: [0, 0.86, 0], turn: [Math.PI / 2, 0, 0] });
  // Two rows of lotus petals round the heart of the base.
  for (const [petals, radius, size, lean] of [
    [12, 1.5, 0.95, 1.0],
    [8, 0.95, 1.1, 0.55],
  ] as const) {
    for (let k = 0; k < petals; k += 1) {
      const angle = (k / petals) * Math.PI * 2;
      s.within({ turn: [0, angle, 0] }, () => {
        const place = { at: [0, 1.02, radius], turn: [lean, 0, 0], scale: [1, 1, 0.35] } as const;
        s.add(cone(0.36, size, 6), petals === 12 ? tile : trim, place);
      });
    }
  }
  for (let k = 0; k < 4; k += 1) {
    const angle = ((k + 0.5) / 4) * Math.PI * 2;
    const out = (radius: number, y: number) =>
      [Math.sin(angle) * radius, y, Math.cos(angle) * radius] as const;
    s.add(hewn(cylinder(0.17, 0.24, 1.5, 6)), stone, { at: out(2.08, 1.25) });
    const roof = { sides: 6, innerRadius: 0.05, outerRadius: 0.46, height: 0.26, lift: 0.14 };
    s.add(sweptRoof(roof), tile, { at: out(2.08, 2.0) });
    s.add(ball(0.1, 8, 6), lamp, { at: out(2.08, 2.36) });
  }
  return s.build(1.4);
}

function sculptNexusRing({ trim, lamp }: StructureLook): BufferGeometry {
  const s = new FigureSculptor();
  s.add(ring(1.65, 0.12, Math.PI * 2, 40), trim);
  for (let k = 0; k < 8; k += 1) {
    const angle = (k / 8) * Math.PI * 2;
    const at = [Math.cos(angle) * 1.65, Math.sin(angle) * 1.65, 0] as const;
    s.add(crystal(0.19), k % 2 === 0 ? lamp : GOLD, { at });
  }
  return s.build();
}
