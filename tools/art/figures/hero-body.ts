/*
 * Supplies the parts from which a hero is assembled, each added to the sculptor by its own
 * function. Callers choose the parts and pass either single surfaces or a look that bundles
 * surfaces with the position of the weapon hand. The limbs defined at the top tie the parts
 * together in motion: arms and shoulder plates share joints, and both pieces of the cape share
 * one. Widths and heights of neighbouring parts are matched by number, so changing one often means
 * adjusting the next.
 */
import { blend, matte, SKIN } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor, Limb, Triple } from '#client/assets/fallback/figure-sculptor';
import type { Surface } from '#client/assets/fallback/figure-shape';
import { ball, box, cloth, dome, draped, ring, tube, turned } from '#client/assets/fallback/solids';

/**
 * The body parts and clothes of heroes. One unit is the height of a hero, who stands on the origin and faces
 * +z: the eyes are at 0.85, the shoulders at 0.7, the belt at 0.45.
 */

export interface HeroLook {
  /**
   * Colours the robe's skirt; the torso and legs take their surfaces as separate arguments.
   */
  body: Surface;
  trim: Surface;
  glow: Surface;
  /** Cloth in the team's colour. */
  side: Surface;
  /**
   * Covers the upper 80 percent of the cape, and side covers the rest.
   */
  cape: Surface;
  /** Position of the hand that holds the weapon. */
  hand: Triple;
}

/**
 * Used both for the joints and for the start of each arm, so that an arm turns about the point
 * where it begins.
 */
const SHOULDER_Y = 0.69;

/** The arm that holds the weapon, with everything attached to it. */
export const WEAPON_ARM: Limb = { kind: 'strike', joint: [SHOULDER_Y, 0], share: 1 };
/**
 * Belongs to the side x = -1, where the leg has a share of 0.75, so the free arm swings against
 * that leg.
 */
const FREE_ARM: Limb = { kind: 'stride', joint: [SHOULDER_Y, 0], share: -0.5 };
/**
 * The joint lies close to the top edge of the cape, so the cloth moves from the shoulders.
 */
const BACK_CLOTH: Limb = { kind: 'cloth', joint: [0.72, -0.09], share: 0.8 };

/**
 * Spins a profile of radius and height pairs around the vertical axis, then flattens it from front
 * to back: the widest radius of 0.152 becomes about 0.109 deep.
 */
export function addTorso(s: FigureSculptor, surface: Surface): void {
  const chest = [
    [0.1, 0.43],
    [0.108, 0.49],
    [0.138, 0.58],
    [0.152, 0.655],
    [0.128, 0.71],
    [0.05, 0.748],
  ] as const;
  s.add(turned(chest, 18), surface, { scale: [1, 1, 0.72] });
}

/** Legs in trousers and boots. */
export function addLegs(s: FigureSculptor, trousers: Surface, boots: Surface): void {
  for (const x of [-1, 1]) {
    const limb = { kind: 'stride', joint: [0.44, 0], share: -x * 0.75 } as const;
    const leg = [
      [x * 0.055, 0.46, 0],
      [x * 0.075, 0.27, 0.018],
      [x * 0.082, 0.1, -0.008],
    ] as const;
    s.within({ limb }, () => {
      // The trouser leg ends at y 0.1, inside the boot shaft that rises to 0.19, so its open end
      // stays hidden.
      s.add(
        tube(leg, 0.054, (t) => 1.15 - 0.45 * t, { along: 7, around: 9 }),
        trousers,
      );
      const shaft = [
        [0.034, 0.01],
        [0.04, 0.07],
        [0.046, 0.17],
        [0.05, 0.19],
      ] as const;
      s.add(turned(shaft, 10), boots, { at: [x * 0.081, 0, -0.004] });
      s.add(ball(0.04, 10, 7), boots, {
        at: [x * 0.084, 0.024, 0.034],
        scale: [1, 0.62, 1.75],
        turn: [0, x * 0.14, 0],
      });
    });
  }
}

/** A robe from the belt down to `hem`, with a panel in the team's colour at the front. */
export function addRobe(s: FigureSculptor, look: HeroLook, cut: { hem: number; width: number }): void {
  const { hem, width } = cut;
  // Turns a share into a height, with 0 at the hem and 1 at 0.46 under the belt. For a hem of 0.1,
  // a share of 0.5 gives 0.28; the border uses -0.01 to reach slightly below the hem.
  const at = (share: number) => hem + (0.46 - hem) * share;
  const skirt = [
    [width, at(0)],
    [width * 0.9, at(0.3)],
    [0.5 * width + 0.055, at(0.68)],
    [0.104, at(1)],
  ] as const;
  const folds = { count: 9, depth: 0.085 };
  s.add(draped(skirt, folds), look.body, { scale: [1, 1, 0.9] });
  const border = [
    [width * 1.03, at(-0.01)],
    [width * 0.995, at(0.085)],
  ] as const;
  // The border has the same fold count as the skirt so that the folds line up. Its greater width
  // and depth keep it outside the cloth.
  s.add(draped(border, { count: 9, depth: 0.09 }), look.trim, { scale: [1, 1, 0.9] });
  // The panel leans with the skirt, whose depth is scaled by 0.9, and the division by the cosine
  // makes up for the height lost by leaning. With a hem of 0.1 and a width of 0.2, the lean is
  // about 0.236 and the length about 0.35 for a vertical span of 0.34.
  const lean = Math.atan2((width - 0.104) * 0.9, 0.46 - hem);
  const length = (0.44 - hem) / Math.cos(lean);
  s.add(box(0.085, length, 0.02), look.side, {
    at: [0, (0.45 + hem) / 2, (0.5 * (width + 0.104) + 0.026) * 0.92],
    turn: [-lean, 0, 0],
  });
}

/** A belt with a sash, whose ends hang down in the team's colour. */
export function addBelt(s: FigureSculptor, look: HeroLook): void {
  const band = [
    [0.104, 0.425],
    [0.118, 0.43],
    [0.118, 0.468],
    [0.104, 0.475],
  ] as const;
  s.add(turned(band, 18), look.trim, { scale: [1, 1, 0.8] });
  // The band's front lies at 0.118 * 0.8, about 0.094, so the buckle at z 0.095 is half sunk into
  // it.
  s.add(ball(0.026, 8, 6), look.glow, { at: [0, 0.448, 0.095], scale: [1, 1, 0.5] });
}

/**
 * Splits an arm at the elbow: the sleeve covers it from the shoulder down, the cuff from there to
 * the hand.
 */
export interface ArmCut {
  sleeve: Surface;
  /** Bracers, or bare forearms. */
  cuff: Surface;
}

/**
 * The weapon hand comes from the look, but its elbow is fixed, so a hand placed further away
 * stretches the forearm.
 */
export function addArms(s: FigureSculptor, look: HeroLook, cut: ArmCut): void {
  const hand = look.hand;
  s.within({ limb: WEAPON_ARM }, () => addArm(s, 1, [0.235, 0.585, -0.02], hand, cut));
  s.within({ limb: FREE_ARM }, () => addArm(s, -1, [-0.235, 0.56, -0.015], [-0.235, 0.43, 0.07], cut));
}

/**
 * The side x mirrors just the shoulder and the middle of the upper arm; elbow and hand must arrive
 * with the right sign already. Sleeve and cuff meet at the elbow with radii of about 0.041 and
 * 0.043, which avoids a visible step.
 */
function addArm(s: FigureSculptor, x: 1 | -1, elbow: Triple, hand: Triple, cut: ArmCut): void {
  const { sleeve, cuff } = cut;
  const shoulder = [x * 0.145, SHOULDER_Y, 0] as const;
  const upper = [shoulder, [x * 0.2, 0.63, -0.008], elbow] as const;
  s.add(
    tube(upper, 0.046, (t) => 1.1 - 0.2 * t, { along: 6, around: 9 }),
    sleeve,
  );
  // Finds a point on the straight line from elbow to hand. The forearm stops at a share of 0.94,
  // so the ball of the hand covers its end.
  const toward = (share: number): Triple => [
    elbow[0] + (hand[0] - elbow[0]) * share,
    elbow[1] + (hand[1] - elbow[1]) * share,
    elbow[2] + (hand[2] - elbow[2]) * share,
  ];
  s.add(
    tube([elbow, toward(0.5), toward(0.94)], 0.042, (t) => 1.02 - 0.3 * t, { along: 6, around: 9 }),
    cuff,
  );
  s.add(ball(0.034, 9, 7), SKIN, { at: hand, scale: [0.95, 1.1, 1] });
}

/** Face, ears and a cap of hair. */
export function addHead(s: FigureSculptor, hair: Surface): void {
  const dark = matte(0x2a1d1c, 0.4);
  s.add(ball(0.098, 16, 12), SKIN, { at: [0, 0.85, 0.004], scale: [0.93, 1.05, 0.97] });
  s.add(ball(0.062, 12, 9), SKIN, { at: [0, 0.795, 0.03], scale: [0.95, 0.85, 0.9] });
  s.add(ball(0.014, 7, 5), SKIN, { at: [0, 0.832, 0.1], scale: [0.8, 1.1, 1] });
  for (const x of [-1, 1]) {
    s.add(ball(0.0155, 8, 6), dark, { at: [x * 0.037, 0.852, 0.088], scale: [1.25, 0.85, 0.5] });
    // The brows mix the hair colour half and half with a dark brown, so they follow the hair but
    // stay visible on the face.
    s.add(box(0.036, 0.009, 0.012), matte(blend(hair.color, 0x241a18, 0.5)), {
      at: [x * 0.037, 0.877, 0.088],
      turn: [0, x * 0.3, x * 0.16],
    });
    s.add(ball(0.02, 7, 6), SKIN, { at: [x * 0.093, 0.843, 0], scale: [0.5, 1.1, 0.9] });
  }
  s.add(tube(NECK, 0.042, undefined, { along: 2, around: 9 }), SKIN);
  // Tilted backwards so that the cap of hair leaves the face free; the ball below fills in the
  // back of the head.
  s.add(dome(0.112, 0.56, 16), hair, { at: [0, 0.862, -0.008], turn: [-0.78, 0, 0], scale: [0.96, 1, 1] });
  s.add(ball(0.085, 11, 8), hair, { at: [0, 0.82, -0.05], scale: [1.12, 1.15, 0.75] });
}

/**
 * Starts below the top of the torso at 0.748 and ends inside the lower ball of the face, so
 * neither end of the tube shows.
 */
const NECK: readonly Triple[] = [
  [0, 0.72, -0.004],
  [0, 0.8, 0],
];

/** A cape in the hero's own colour, with a hem in the team's. */
export function addCape(s: FigureSculptor, look: HeroLook): void {
  // Both pieces are cut from the same shape and meet at 0.8. Sharing the shape and the limb keeps
  // the seam closed when the cape moves.
  const shape = { topWidth: 0.3, bottomWidth: 0.46, top: 0.725, bottom: 0.09, back: [0.095, 0.235] } as const;
  s.add(cloth({ ...shape, part: [0, 0.8] }), look.cape, { limb: BACK_CLOTH });
  s.add(cloth({ ...shape, part: [0.8, 1] }), look.side, { limb: BACK_CLOTH });
}

/** Shoulder plates in two layers. */
export function addPauldrons(s: FigureSculptor, plate: Surface, edge: Surface, size = 1): void {
  for (const x of [-1, 1]) {
    const frame = { at: [x * 0.172, 0.7, 0], turn: [0, 0, -x * 0.42], scale: size } as const;
    // The plates turn about the arm's joint with 30 percent of its share, 0.3 instead of 1 and
    // -0.15 instead of -0.5, so they give way to the arm without following it fully.
    s.within(
      { ...frame, limb: x > 0 ? { ...WEAPON_ARM, share: 0.3 } : { ...FREE_ARM, share: -0.15 } },
      () => {
        s.add(dome(0.074, 0.5, 14), plate, { at: [x * 0.012, -0.022, 0], scale: [1.12, 0.72, 1.12] });
        // The ring is scaled before its quarter turn lays it flat, so its x and y factors match
        // the plate's x and z. Its slightly larger radius, 0.076 against 0.074, keeps the edge
        // visible.
        s.add(ring(0.076, 0.0085), edge, {
          at: [x * 0.012, -0.02, 0],
          turn: [Math.PI / 2, 0, 0],
          scale: [1.12, 1.12, 1],
        });
        s.add(dome(0.062, 0.5, 14), plate, { at: [0, 0.006, 0], scale: [1.1, 0.85, 1.1] });
        s.add(ring(0.064, 0.0075), edge, {
          at: [0, 0.008, 0],
          turn: [Math.PI / 2, 0, 0],
          scale: [1.1, 1.1, 1],
        });
      },
    );
  }
}
