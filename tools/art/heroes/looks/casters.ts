/*
 * Describes four heroes as data plus a dress function that puts head, clothes and floating
 * ornaments on a figure. The build, sash and glow are read by the model builder, which calls dress
 * once the figure exists and finishes the figure afterwards. Within dress the head comes first,
 * because the skin it returns is used again for bare parts of the body. Fabrics are made before
 * the garments that share them. Angles are in degrees, with 0 at the front of the body, and skirts
 * are stacked by their layer number.
 */
import { fabric, hairPaint, lacquer, leather, metal, plain, scatter, silk } from '../../modelling/fabrics';
import {
  ball,
  block,
  cos,
  crystal,
  hoop,
  lathe,
  range,
  sin,
  strand,
  type Triple,
} from '../../modelling/shapes';
import { GRACEFUL, LITHE, STRONG } from '../figure';
import {
  addArm,
  addBelt,
  addBoots,
  addBracer,
  addCollar,
  addHand,
  addKneeGuards,
  addLapels,
  addMantle,
  addPauldron,
  addPendant,
  addPouch,
  addRibbon,
  addSashEnds,
  addShirt,
  addSkirt,
  addSleeve,
  addStrap,
  addTrousers,
  addWrap,
} from '../garments';
import {
  addBeard,
  addCirclet,
  addHair,
  addHairRibbons,
  addHead,
  addLock,
  addLongHair,
  addScalp,
  addSpikes,
} from '../head';
import { banded, braid, GOLD, greave, type Look, rimmed } from './look';

/** The weaver of fates: night-blue court dress before a wheel of stars. */
export const LYRA: Look = {
  build: GRACEFUL,
  sash: '#a8dcff',
  glow: '#78ccff',
  dress(f) {
    const [night, moon] = [silk('#2c4494'), silk('#e4ecf8')];
    const [gold, lining] = [plain(GOLD), plain(silk('#6a9ad8'))];
    const hair = hairPaint('#2a2450', '#4a62b8');
    // A star with four points: the curves all bend towards its centre at 0, -35. The lower tip is
    // 11 away and the upper one 9, because y grows downwards in SVG.
    const marks = '<path d="M0-44Q0-35 6-35Q0-35 0-24Q0-35-6-35Q0-35 0-44" fill="#4a90e0"/>';
    // The returned skin also covers the neckline, arms and hands, so a change of tone here carries
    // over to them.
    const skin = addHead(f, {
      skin: '#f8d8c2',
      iris: '#2c6ce0',
      brows: '#3a3050',
      rouge: '#e0707c',
      lids: '#d890b0',
      open: 14.5,
      slant: 2,
      frown: -1,
      browWidth: 2.4,
      smile: 3.2,
      jaw: 0,
      marks,
    });
    // Places inside onHead are measured from the head and not from the floor, which is why heights
    // here are near 0.1 while the garments below use values above 1.
    f.onHead(() => {
      addHair(f, hair, { fringe: 'parted', sidelocks: 0.27 });
      addLongHair(f, hair, 0.72, 0.12);
      // Shapes inside both are written for one side only, with positive x. This strand rises from
      // 0.12 to 0.265 and comes back down to 0.11, which makes a loop of hair.
      f.both(() => {
        f.add(
          strand(
            [
              [0.02, 0.12, -0.03],
              [0.03, 0.22, -0.04],
              [0.095, 0.265, -0.05],
              [0.135, 0.19, -0.05],
              [0.06, 0.11, -0.03],
            ],
            { widths: [0.022, 0.019, 0.022], rows: 18 },
          ),
          hair,
        );
        f.add(
          strand(
            [
              [0.03, 0.13, 0.03],
              [0.1, 0.13, 0.01],
              [0.17, 0.15, -0.01],
            ],
            { widths: [0.012, 0.012, 0], flat: 0.4, columns: 4, rows: 4 },
          ),
          gold,
        );
        // The three beads hang at heights of 0.12, 0.09 and 0.06, and only the lowest one glows.
        for (const k of range(3))
          f.add(crystal(0.007, 0.014), k === 2 ? f.glow : gold, { at: [0.15, 0.12 - 0.03 * k, -0.005] });
      });
      // The arc from 50 to 310 covers 260 degrees, so the hoop stays open for 100 and reads as a
      // crescent around the crystal.
      f.add(hoop(0.036, 0.008, 12, [50, 310]), gold, { at: [0, 0.168, 0.035] });
      f.add(crystal(0.016, 0.03), f.glow, { at: [0, 0.175, 0.035] });
    });
    addShirt(f, skin);
    addWrap(
      f,
      fabric({ of: moon, trim: GOLD, band: night, cm: [40, 28], borders: [0, 0, 4], emblem: [0.55, 5] }),
      { top: [1.385, 1.4, 1.37, 1.38], bottom: 1.1, lift: 0.006, rows: 9 },
    );
    addMantle(
      f,
      fabric({ of: night, trim: GOLD, cm: [12, 18], borders: [1.8, 0, 1.5], emblem: [0.55, 3.4], size: 128 }),
      lining,
      0.055,
    );
    addCollar(f, banded(night, GOLD), { height: 0.06, flare: 0.004 });
    addBelt(f, banded(night, GOLD), gold, 0.85);
    addTrousers(f, plain(moon));
    addBoots(f, plain(moon), gold, 0.44);
    // The innermost of three skirts goes all the way round. It has to, since the next layer is
    // open at the front.
    addSkirt(
      f,
      fabric({ of: moon, fade: '#8cc0f0', trim: GOLD, cm: [80, 100], borders: [2], folds: 5, size: 128 }),
      { hem: 0.07, flare: 0.2, pleats: 10, lining },
    );
    // From 30 to 330 degrees leaves 60 degrees open at the front, where the pale skirt shows.
    addSkirt(
      f,
      fabric({
        of: night,
        trim: GOLD,
        thread: moon,
        pattern: 'threads',
        cm: [72, 100],
        borders: [2.5, 2.5],
        folds: 3,
      }),
      { hem: 0.06, flare: 0.28, layer: 1, arc: [30, 330], pleats: 6, lengths: [0.66, 0.92, 1], lining },
    );
    // This panel is 34 degrees wide and hangs in the middle of the 60 degree opening, so 13
    // degrees of the pale skirt stay visible on either side. Widening it beyond 60 would hide the
    // opening.
    addSkirt(f, fabric({ of: night, trim: GOLD, cm: [8, 66], borders: [2.5, 1.2], emblem: [0.74, 5] }), {
      hem: 0.36,
      flare: 0.16,
      layer: 2,
      arc: [-17, 17],
      lengths: [0.88, 1],
      lining,
    });
    for (const angle of [-40, 40]) addPendant(f, gold, angle, 0.26);
    // Made once outside both, so that the two sleeves use the same cloth.
    const sleeve = fabric({
      of: night,
      fade: '#5a8ce0',
      trim: GOLD,
      thread: metal('#f4e2a0'),
      band: moon,
      pattern: 'stars',
      cm: [40, 54],
      borders: [5],
      folds: 2,
    });
    f.both(() => {
      addArm(f, skin);
      addSleeve(f, sleeve, { length: 0.48, drape: 0.3, lining });
      addHand(f, skin);
      // The stole hangs from the chest bone and not from an arm, so it does not swing with the
      // sleeves. Its line starts behind the back, passes outwards and ends well behind the body at
      // a height of 0.36.
      addRibbon(f, f.sash, {
        name: 'L_stole',
        parent: 'Spine2',
        width: 0.036,
        facing: [0.3, 0, 1],
        line: [
          [0, 1.3, -0.15],
          [0.26, 1.3, -0.22],
          [0.46, 1.06, -0.18],
          [0.5, 0.72, -0.24],
          [0.56, 0.36, -0.32],
        ],
      });
    });
    // Shapes inside afloat are placed around the given point, here behind the head at a height of
    // 1.66, so the hoops need no place of their own.
    f.afloat('wheel', [0, 1.66, -0.3], () => {
      f.add(hoop(0.4, 0.011, 36), gold);
      f.add(hoop(0.345, 0.005, 32), f.glow);
      // Twelve steps of 30 degrees close the circle, starting at the top. Even steps give six
      // large glowing stars and odd ones six small gold ones.
      for (const k of range(12)) {
        const isStar = k % 2 === 0;
        // The turn follows the place, so that the long axis points away from the centre: for k = 3
        // the crystal is at x = 0.42, y = 0 and lies on its side, turned by -90.
        f.add(crystal(isStar ? 0.024 : 0.014, isStar ? 0.085 : 0.04, 0.012), isStar ? f.glow : gold, {
          at: [0.42 * sin(30 * k), 0.42 * cos(30 * k), 0],
          turn: [0, 0, -30 * k],
        });
      }
    });
  },
};

/** The empress of mirrors: velvet, a fox's ears and tails, and splinters that each show another her. */
export const VESPERA: Look = {
  build: { ...GRACEFUL, bust: 0.044 },
  sash: '#d060c0',
  glow: '#c478ff',
  dress(f) {
    const [velvet, black] = [silk('#6c2c9c'), silk('#261432')];
    const [gold, lining] = [plain(GOLD), plain(silk('#a8306c'))];
    const hair = hairPaint('#dccfee', '#9c64dc');
    // The marks are drawn once for the whole face and not mirrored. The circle at x = 52 has no
    // partner at -52 and so stays a single spot on one cheek.
    const marks =
      '<path d="M0-46q5 9 0 18q-5-9 0-18M6-38q6 3 0 10M-6-38q-6 3 0 10" fill="#b0309c"/><circle cx="52" cy="28" r="1.4" fill="#402030"/>';
    const skin = addHead(f, {
      skin: '#f6d6c6',
      iris: '#8428c8',
      brows: '#7a6490',
      rouge: '#b02858',
      lids: '#a040b0',
      open: 11.5,
      slant: 8,
      frown: 5,
      browWidth: 2.4,
      smile: 3,
      jaw: 0,
      marks,
    });
    f.onHead(() => {
      addHair(f, hair, { fringe: 'swept', sidelocks: 0.3 });
      addLongHair(f, hair, 0.6, 0.17);
      f.both(() => {
        // The outer ear, in the colour of the hair. The strand after it fills the inside.
        f.add(
          strand(
            [
              [0.06, 0.09, -0.01],
              [0.092, 0.17, -0.01],
              [0.115, 0.26, -0.005],
            ],
            { widths: [0.036, 0.04, 0], flat: 0.45 },
          ),
          hair,
        );
        // The inner ear is narrower, ends at 0.23 instead of 0.26 and lies slightly further
        // forward. That leaves a rim of hair around it and keeps the two surfaces from coinciding.
        f.add(
          strand(
            [
              [0.068, 0.11, 0.006],
              [0.092, 0.17, 0.004],
              [0.108, 0.23, 0.002],
            ],
            { widths: [0.018, 0.023, 0], flat: 0.35, columns: 4, rows: 4 },
          ),
          lining,
        );
        f.add(crystal(0.007, 0.024), f.glow, { at: [0.093, -0.075, 0] });
      });
      // A tiara that falls off to both sides: the crystals are 0.062 long in the middle, then
      // 0.048 and 0.034. They also sit lower and lean outwards by 11 degrees per step, up to 22 at
      // the ends.
      for (const k of [-2, -1, 0, 1, 2])
        f.add(crystal(0.012, 0.062 - 0.014 * Math.abs(k), 0.008), k === 0 ? f.glow : gold, {
          at: [0.021 * k, 0.165 - 0.01 * Math.abs(k), 0.05],
          turn: [0, 0, -11 * k],
        });
    });
    addShirt(f, skin);
    addWrap(f, fabric({ of: velvet, trim: GOLD, pattern: 'lattice', cm: [40, 36], borders: [0, 0, 2] }), {
      top: [1.355, 1.395, 1.37, 1.34, 1.33],
      bottom: 0.87,
      lift: 0.006,
      rows: 14,
    });
    // A collar that flares this far shows its inside, so it needs a lining. Lyra's nearly upright
    // collar does without one.
    addCollar(f, fabric({ of: black, trim: GOLD, cm: [30, 22], borders: [0, 1.5, 2], folds: 4, size: 128 }), {
      height: 0.17,
      flare: 0.13,
      lining,
    });
    // The gem sits at the front at 1.45, just below the point at 1.46 where the two straps meet.
    // Move them together.
    f.onTrunk(() => f.add(crystal(0.014, 0.024, 0.01), f.glow, { at: f.trunkAt(0, 1.45, 0.008) }));
    f.both(() =>
      addStrap(f, gold, {
        line: [
          [80, 1.52],
          [34, 1.49],
          [0, 1.46],
        ],
        width: 0.006,
        lift: 0.003,
      }),
    );
    addBelt(f, banded(black, GOLD), gold, 0.9);
    // The legs are covered with skin instead of cloth, because the slit in the skirt below bares
    // them.
    addTrousers(f, skin);
    addBoots(f, rimmed(leather('#261432'), GOLD), gold, 0.66);
    // The arc runs past a full turn: 368 is the same direction as 8, so the cloth covers 326
    // degrees and leaves a slit from 8 to 42, to one side of the front.
    addSkirt(
      f,
      fabric({
        of: silk('#54206c'),
        fade: '#a82c98',
        trim: GOLD,
        thread: silk('#f0dcf8'),
        band: black,
        pattern: 'mirrors',
        cm: [76, 100],
        borders: [7, 3],
        folds: 4,
      }),
      { hem: 0.05, flare: 0.25, arc: [42, 368], pleats: 8, lengths: [0.88, 1, 1], lining },
    );
    // The short black skirt on top is open from 338 to 22 degrees, which is 44 degrees across the
    // front. The sash ends at -20, the same as 340, hang just inside that opening.
    addSkirt(f, fabric({ of: black, trim: GOLD, pattern: 'clouds', cm: [50, 40], borders: [2.4, 2] }), {
      hem: 0.66,
      flare: 0.17,
      layer: 2,
      arc: [22, 338],
      lengths: [0.55, 1, 0.7, 1],
      lining,
    });
    addSashEnds(f, -20, 0.28);
    const sleeve = fabric({
      of: velvet,
      fade: '#b048a8',
      trim: GOLD,
      band: black,
      pattern: 'clouds',
      cm: [38, 54],
      borders: [5],
      folds: 2,
    });
    const plates = rimmed(lacquer('#3a1c54'), GOLD);
    f.both(() => {
      addArm(f, skin);
      addSleeve(f, sleeve, { length: 0.45, drape: 0.22, lining });
      addHand(f, skin);
      addRibbon(f, f.sash, {
        name: 'L_veil',
        parent: 'Spine2',
        width: 0.032,
        line: [
          [0.17, 1.5, -0.06],
          [0.28, 1.36, -0.16],
          [0.34, 1.05, -0.2],
          [0.46, 0.7, -0.22],
        ],
      });
      addPauldron(f, plates, { size: 0.82, lames: 0, trim: gold, horns: 2 });
    });
    const brush = hairPaint('#ece4f6', '#9a50d8');
    // Three tails, one per value of k. Factors of k spread them sideways, and k * k lowers both
    // outer ones alike: the middle tip is at 1.56 and the others at 1.42, with x at 0.66 and
    // -0.66.
    for (const k of [-1, 0, 1]) {
      const line: Triple[] = [
        [0, 1, -0.12],
        [0.16 * k, 0.84, -0.38],
        [0.42 * k, 0.98, -0.58],
        [0.56 * k, 1.3 - 0.08 * k * k, -0.6],
        [0.66 * k, 1.56 - 0.14 * k * k, -0.7],
      ];
      // Adding 1 turns k into an index, so -1, 0 and 1 give R, M and L. Negative x is thus R,
      // which agrees with the L_ ribbons drawn at positive x. The chain and the strand share one
      // line, so that the bones run along the middle of the fur.
      f.onChain({ name: `Plume_${'RML'[k + 1]}_tail`, parent: 'Hips', line }, () =>
        f.add(
          strand(line, {
            widths: [0.025, 0.075, 0.125, 0.1, 0],
            facing: [1, 0, 0.3 * k],
            columns: 8,
            rows: 10,
          }),
          brush,
        ),
      );
    }
    const mirror = plain(metal('#e6d8ff'));
    f.afloat('splinters', [0, 1.4, 0], () => {
      // The angles run from 70 to 290 in steps of 44, which leaves 140 degrees free in front of
      // her. The ring is an oval, 0.56 to the sides and 0.4 to the front and back.
      for (const k of range(6)) {
        const angle = 70 + 44 * k;
        // The tilt feeds k + 5 to scatter where the height feeds k, so that a splinter's tilt is
        // not tied to its height.
        f.add(crystal(0.04, 0.11, 0.008), k % 2 === 0 ? f.glow : mirror, {
          at: [0.56 * sin(angle), 0.1 + 0.4 * scatter(k), 0.4 * cos(angle)],
          turn: [0, 20 * k, 50 * scatter(k + 5) - 25],
        });
      }
    });
  },
};

/** The keeper of the stele: an old scholar in indigo, among tablets that rewrite themselves. */
export const KAZAR: Look = {
  build: { ...LITHE, waist: 0.14, hips: 0.155 },
  sash: '#48a8d8',
  glow: '#58d4ff',
  dress(f) {
    const [indigo, bronze, ink] = [silk('#41389a'), metal('#cfa050'), silk('#1c1838')];
    const [fittings, lining] = [plain(bronze), plain(ink)];
    const hair = hairPaint('#d4d4e0', '#fafaff');
    // Wrinkles across the brow, under the eyes and beside the mouth. They are open strokes, so the
    // fill has to be none, or SVG would close and fill the curves.
    const marks =
      '<path d="M-34-44q34-8 68 0M-26-35q26-6 52 0M24 26q16 8 34-2M-24 26q-16 8-34-2M14 50q12 10 14 24M-14 50q-12 10-14 24" fill="none" stroke="#9a6448" stroke-width="1.4" opacity=".7"/>';
    const skin = addHead(f, {
      skin: '#d8a884',
      iris: '#58d4ff',
      brows: '#f0f0f6',
      open: 6.6,
      slant: 1,
      frown: 8,
      browWidth: 8,
      smile: -1,
      jaw: 0.4,
      marks,
    });
    f.onHead(() => {
      addScalp(f, hair);
      addLongHair(f, hair, 0.42);
      addBeard(f, hair, 0.32, 0.6);
      addHairRibbons(f, [0.04, 0.24, -0.08], 0.7);
      const hat = fabric({
        of: lacquer('#241e4a'),
        trim: bronze,
        cm: [32, 24],
        borders: [4.5, 0, 1.2],
        emblem: [0.45, 4.5],
      });
      // The rows run from the crown down to the brim and read as height, half width, half depth
      // and shift in z. The first row is almost a point, which closes the top. The gem added next
      // sits at z = 0.112, slightly in front of the hat at that height, so a deeper hat would
      // swallow it.
      f.add(
        lathe(
          [
            [0.3, 0.002, 0.002, -0.03],
            [0.29, 0.075, 0.05, -0.03],
            [0.2, 0.082, 0.085, -0.02],
            [0.12, 0.094, 0.108, -0.01],
            [0.05, 0.104, 0.119, -0.008],
          ],
          { columns: 16 },
        ),
        hat,
      );
      f.add(crystal(0.014, 0.022, 0.01), f.glow, { at: [0, 0.085, 0.112] });
      f.both(() => {
        // The wings of the hat. Five widths go with three points here, so the two lists need not
        // be equally long: the strand swells towards its end and then closes.
        f.add(
          strand(
            [
              [0.07, 0.13, -0.08],
              [0.18, 0.14, -0.1],
              [0.32, 0.17, -0.11],
            ],
            { widths: [0.006, 0.014, 0.028, 0.03, 0.004], flat: 0.2, columns: 4 },
          ),
          fittings,
        );
        f.add(
          strand(
            [
              [0.04, 0.024, 0.088],
              [0.078, 0.026, 0.074],
              [0.108, -0.01, 0.062],
              [0.114, -0.06, 0.06],
            ],
            { widths: [0.004, 0.009, 0.006, 0], columns: 4, rows: 6 },
          ),
          hair,
        );
      });
    });
    addShirt(f, fabric({ of: indigo, thread: bronze, pattern: 'lattice', cm: [48, 66], size: 128 }));
    addLapels(f, braid(silk('#e0dccc'), ink), 0.026);
    addMantle(
      f,
      fabric({ of: ink, trim: bronze, cm: [16, 24], borders: [4.5], emblem: [0.5, 3.5], size: 128 }),
      lining,
      0.15,
    );
    addCollar(f, banded(indigo, bronze), { height: 0.12, flare: 0.06, lining });
    addBelt(f, banded(ink, bronze), fittings, 1.1);
    addTrousers(f, plain(indigo));
    addBoots(f, lining, fittings, 0.44);
    // The constant assertion keeps the pattern a literal type. Without it the type would widen to
    // string before the object is spread into the sleeve's fabric.
    const script = { trim: bronze, thread: silk('#8ce4ff'), band: ink, pattern: 'script' } as const;
    // This skirt ends at 0.08, lower than the front panel that follows at 0.22, so the lower edge
    // stays visible beneath the panel.
    addSkirt(
      f,
      fabric({
        of: indigo,
        fade: '#1e1a48',
        trim: bronze,
        band: ink,
        scroll: { width: 17, of: silk('#e0dccc'), ink },
        cm: [78, 100],
        borders: [8],
        folds: 4,
      }),
      { hem: 0.08, flare: 0.19, pleats: 8, lining },
    );
    addSkirt(
      f,
      fabric({
        of: silk('#e0dccc'),
        trim: bronze,
        thread: ink,
        pattern: 'script',
        cm: [10, 80],
        borders: [5, 1.6],
      }),
      { hem: 0.22, flare: 0.18, layer: 2, arc: [-22, 22], lengths: [0.94, 1], lining },
    );
    // The sash ends at 38 degrees and the pendant at -42 hang on opposite sides of the front
    // panel, which reaches only from -22 to 22.
    addSashEnds(f, 38, 0.24);
    addPendant(f, fittings, -42, 0.2);
    const cuff = plain(silk('#b8a878'));
    const sleeve = fabric({ of: indigo, ...script, cm: [42, 56], borders: [7], folds: 2 });
    f.both(() => {
      // The arms wear the dark lining cloth and only the hands are skin, so no bare arm appears
      // inside the wide sleeves.
      addArm(f, lining);
      addSleeve(f, sleeve, { length: 0.49, drape: 0.27, lining: cuff });
      addHand(f, skin);
    });
    const stone = fabric({ of: silk('#3c3c54'), trim: bronze, cm: [8, 30], borders: [2, 0, 2], size: 64 });
    f.afloat('tablets', [0, 1.4, -0.1], () => {
      // Zero is left out, so that no tablet floats straight above his head and two are left on
      // each side.
      for (const k of [-2, -1, 1, 2]) {
        // Gives 40 and 76 degrees on one side and -40 and -76 on the other. The sign is applied
        // last to keep the pairs symmetrical.
        const angle = Math.sign(k) * (4 + 36 * Math.abs(k));
        // The tablets stand on an arc of radius 0.62 and lean outwards by about a third of their
        // angle: 14 degrees for the inner pair and 26.6 for the outer one. Their glyphs are added
        // in the same frame and lean with them.
        f.within({ at: [0.62 * sin(angle), 0.62 * cos(angle), -0.2], turn: [0, 0, -0.35 * angle] }, () => {
          f.add(block(0.07, 0.15, 0.022), stone);
          // The glyphs are deeper than the stone, 0.05 against 0.022, so they stand out of its
          // surface instead of vanishing inside it.
          f.add(crystal(0.013, 0.135, 0.05), f.glow);
          // Three strokes at -0.06, 0 and 0.06 with different lengths. The input n + 3 * k + 9
          // starts at 3 for k = -2 and does not repeat among the tablets, so no two strokes share
          // an input.
          for (const n of range(3))
            f.add(crystal(0.04 + 0.025 * scatter(n + 3 * k + 9), 0.014, 0.05), f.glow, {
              at: [0, 0.06 * n - 0.06, 0],
            });
        });
      }
    });
  },
};

/** The arcane smith: a mage's coat over an apron, goggles on his brow and rings of runes round his wrists. */
export const VAGNER: Look = {
  build: { ...STRONG, shoulders: 0.215, chest: 0.185, limbs: 1.12 },
  sash: '#e07830',
  glow: '#7cf4e8',
  dress(f) {
    const [violet, hide, brass] = [silk('#55409c'), leather('#7c4c2c'), metal('#d4a04c')];
    const [fittings, dark, strap] = [plain(brass), plain(silk('#282038')), plain(hide)];
    const lining = plain(silk('#3c9c98'));
    const hair = hairPaint('#a8a2c0', '#ece8fa');
    // A blurred beard shadow along the jaw and a scar on one side. The filter refers to the id
    // soft0, which the SVG that receives the marks has to define, so renaming it there affects
    // this string.
    const marks =
      '<path d="M-70 60Q-40 122 0 126Q40 122 70 60Q50 96 16 96L0 92L-16 96Q-50 96-70 60" fill="#8a8498" opacity=".5" filter="url(#soft0)"/><path d="M46-30l-6 62" stroke="#a85a50" stroke-width="2.2"/>';
    // The returned skin is not kept, because nothing below the head is bare: the arms are dark
    // cloth and the hands leather.
    addHead(f, {
      skin: '#e4b694',
      iris: '#e88a28',
      brows: '#5c5674',
      open: 8.4,
      slant: 3,
      frown: 8,
      browWidth: 6,
      smile: 3.5,
      jaw: 0.65,
      marks,
    });
    f.onHead(() => {
      addScalp(f, hair);
      addSpikes(f, hair, 0.115, [
        [16, 0, 4],
        [42, 0, 8],
        [76, 100, 5],
        [112, 110, 4],
      ]);
      addCirclet(f, strap, 0.012, 62);
      addHairRibbons(f, [0.02, 0.04, -0.11], 0.36);
      f.both(() => {
        addLock(
          f,
          hair,
          [
            [56, 50],
            [64, 78, 0.008],
            [70, 104, 0.002],
            [62, 124, -0.012],
          ],
          0.02,
        );
        addLock(
          f,
          hair,
          [
            [62, 68],
            [88, 76, 0.014],
            [118, 84, 0.02],
            [138, 84, 0.05],
          ],
          0.024,
        );
      });
      // The goggles are built flat and then tilted as a unit by the frame. The lens has a radius
      // of 0.026 and fits inside the rim of 0.028.
      f.both(() =>
        f.within({ at: [0.04, 0.078, 0.096], turn: [-28, 16, 0] }, () => {
          f.add(hoop(0.028, 0.011, 12), fittings);
          f.add(ball(0.026, 0.026, 0.01, 8), f.glow);
        }),
      );
    });
    addShirt(f, fabric({ of: hide, trim: brass, pattern: 'lattice', cm: [50, 66], size: 128 }));
    addWrap(
      f,
      fabric({
        of: violet,
        trim: brass,
        band: silk('#282038'),
        cm: [48, 44],
        borders: [0, 5],
        emblem: [0.5, 10],
      }),
      { top: 1.53, bottom: 1.1, lift: 0.014, gap: 24 },
    );
    // Two straps bridge the gap at the front of the coat. Their lift of 0.018 exceeds the coat's
    // 0.014, so they lie on top of it, and their middle sags by 0.012.
    for (const y of [1.38, 1.29])
      addStrap(f, fittings, {
        line: [
          [-28, y],
          [0, y - 0.012],
          [28, y],
        ],
        width: 0.007,
        lift: 0.018,
      });
    addCollar(f, banded(violet, brass), { height: 0.16, flare: 0.075, lining });
    addBelt(f, banded(leather('#3a281c'), brass), fittings, 1.15);
    addTrousers(f, dark, 0.025);
    addBoots(f, greave(leather('#4c3020'), brass), plain(leather('#3a281c')));
    addKneeGuards(f, fittings);
    // The apron covers 84 degrees at the front, and the coat tails are cut to leave room for it.
    addSkirt(
      f,
      fabric({
        of: hide,
        fade: '#4a2c1c',
        trim: brass,
        cm: [16, 56],
        borders: [1.4, 1.2],
        emblem: [0.62, 7],
      }),
      { hem: 0.52, flare: 0.07, arc: [-42, 42], lengths: [0.92, 1, 1], lining: dark },
    );
    const coat = fabric({
      of: leather('#5c2c20'),
      fade: '#e07830',
      trim: brass,
      band: silk('#282038'),
      emblem: [0.6, 14],
      cm: [34, 90],
      borders: [6, 4],
      folds: 2,
    });
    // Two coat tails cover 44 to 178 and 182 to 316 degrees. That leaves a vent of 4 degrees at
    // the back and 88 degrees at the front, where the apron fits with 2 to spare on either side.
    // Changing one arc means checking the other.
    for (const from of [44, 182])
      addSkirt(f, coat, {
        hem: 0.14,
        flare: 0.22,
        layer: 1,
        arc: [from, from + 134],
        pleats: 3,
        lengths: [0.84, 0.95, 1],
        lining,
      });
    addSashEnds(f, -36, 0.22);
    for (const angle of [62, 100]) addPouch(f, strap, angle);
    const [sleeve, glove] = [rimmed(violet, brass), rimmed(hide, brass)];
    f.both(() => {
      addArm(f, dark);
      addSleeve(f, sleeve, { length: 0.26, drape: 0.03, lining });
      addBracer(f, glove, 0.022);
      addHand(f, strap);
      addPauldron(f, rimmed(metal('#6a5c9c'), brass), { size: 1.05, lames: 1, trim: fittings });
      // The frame is turned by 90 degrees about x so that the ring encircles the arm instead of
      // standing flat against it. The crystals are placed in the same turned frame, hence their
      // plain x and y on the ring's radius of 0.092.
      f.onArm(() =>
        f.within({ at: [0, -0.46, 0], turn: [90, 0, 0] }, () => {
          f.add(hoop(0.092, 0.005, 18), f.glow);
          for (const k of range(6))
            f.add(crystal(0.012, 0.012, 0.026), fittings, {
              at: [0.092 * sin(60 * k), 0.092 * cos(60 * k), 0],
            });
        }),
      );
    });
    f.afloat('cog', [0, 1.5, -0.3], () => {
      f.add(hoop(0.3, 0.02, 28), fittings);
      f.add(hoop(0.255, 0.007, 28), f.glow);
      // Twelve teeth, 30 degrees apart and each turned to point outwards. They sit at 0.325, just
      // beyond the ring's radius of 0.3, so that their inner ends sink into the rim and no gap
      // shows.
      for (const k of range(12))
        f.add(crystal(0.036, 0.05, 0.018), fittings, {
          at: [0.325 * sin(30 * k), 0.325 * cos(30 * k), 0],
          turn: [0, 0, -30 * k],
        });
    });
  },
};
