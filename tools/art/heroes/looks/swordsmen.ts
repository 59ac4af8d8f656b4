/*
 * Describes four heroes as looks: each one sets a build, a sash colour and a glow, and supplies a
 * dress method that adds the clothes, hair and ornaments to the figure it is given. A dress method
 * returns nothing; its whole effect is the series of calls on the figure. It prepares materials
 * first, then the head, then the trunk and legs from the shirt outwards. Pairs such as arms and
 * bracers go inside f.both, while a call outside it is made once. Overlapping pieces are kept
 * apart by their lift or layer, so those numbers must be changed together.
 */
import { fabric, hairPaint, lacquer, leather, metal, plain, silk } from '../../modelling/fabrics';
import { ball, crystal, hoop, lathe, plate, range, sin, strand, type Triple } from '../../modelling/shapes';
import { LITHE, STRONG } from '../figure';
import {
  addArm,
  addBelt,
  addBoots,
  addBracer,
  addCape,
  addCollar,
  addHand,
  addKneeGuards,
  addLapels,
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
  addCirclet,
  addHair,
  addHairRibbons,
  addHead,
  addLongHair,
  addPonytail,
  addScalp,
  addSpikes,
  addTopknot,
} from '../head';
import { banded, braid, GOLD, greave, type Look, rimmed } from './look';

/** The sword master: crimson lacquer and gold over black silk, under a cape like a banner. */
export const JIANXIAN: Look = {
  build: STRONG,
  sash: '#e03020',
  glow: '#ff4a2a',
  dress(f) {
    // The names red and black hold raw materials, which fabric, rimmed and banded combine with
    // others. The results of plain are finished surfaces for f.add, linings and trims, so gold and
    // GOLD are not interchangeable.
    const [red, black] = [lacquer('#b3201f'), silk('#2c2028')];
    const [gold, dark] = [plain(GOLD), plain(black)];
    const armour = rimmed(red, GOLD);
    const hair = hairPaint('#231c28', '#5a1a20');
    // A diamond on the middle line of the face, 8 units wide and 24 high: it runs from y -46
    // through its widest point at -35 down to -22.
    const marks = '<path d="M0-46l4 11l-4 13l-4-13z" fill="#c8201c"/>';
    addHead(f, {
      skin: '#f6cfae',
      iris: '#c8401e',
      brows: '#1e161c',
      open: 7.5,
      slant: 5,
      frown: 12,
      browWidth: 7,
      smile: -0.5,
      jaw: 0.7,
      marks,
    });
    // Positions in here are small because they are counted from the head. The crystal at 0.168
    // sits on the hair, whereas trunk pieces use heights such as 1.34.
    f.onHead(() => {
      addHair(f, hair, { fringe: 'parted', sidelocks: 0.17 });
      addPonytail(f, hair, gold, 0.42);
      addHairRibbons(f, [0.03, 0.14, -0.08], 0.55);
      f.add(plate([0, 0.018, 0.034, 0.026], 0.12, 0.015, 4), gold, {
        at: [0, 0.185, -0.02],
        turn: [-14, 0, 0],
        lining: gold,
      });
      f.add(crystal(0.012, 0.02), f.glow, { at: [0, 0.168, 0] });
      // One horn of the crown for each side. It climbs from 0.14 to 0.22 while moving outwards and
      // back, and the last width of 0 closes it to a point.
      f.both(() =>
        f.add(
          strand(
            [
              [0.02, 0.14, -0.02],
              [0.075, 0.16, -0.04],
              [0.11, 0.22, -0.08],
            ],
            { widths: [0.014, 0.016, 0], flat: 0.4, columns: 4 },
          ),
          gold,
        ),
      );
    });
    addShirt(f, dark);
    // The scaled band round the waist lies under the breastplate, so its lift of 0.012 has to stay
    // below the 0.03 used there.
    addWrap(f, fabric({ of: red, trim: GOLD, pattern: 'scales', cm: [50, 22], size: 128 }), {
      top: 1.34,
      bottom: 1.14,
      lift: 0.012,
      rows: 4,
    });
    // The lower edge runs between 1.23 and 1.31, below the band's top at 1.34, so the two overlap
    // and no shirt shows between them. Lists in place of single numbers let both edges rise and
    // fall around the body.
    addWrap(
      f,
      fabric({
        of: red,
        trim: GOLD,
        pattern: 'clouds',
        cm: [58, 24],
        borders: [2.2, 0, 2],
        emblem: [0.52, 7],
      }),
      { top: [1.46, 1.5, 1.49, 1.51], bottom: [1.23, 1.3, 1.31, 1.28], lift: 0.03, rows: 7 },
    );
    // The offset of 0.034 is just more than the breastplate's lift of 0.03. With a smaller one the
    // stone would sink into the plate.
    f.onTrunk(() => f.add(crystal(0.022, 0.03, 0.016), f.glow, { at: f.trunkAt(0, 1.342, 0.034) }));
    addCollar(f, banded(black, GOLD), { height: 0.1, flare: 0.03, lining: plain(red) });
    addBelt(f, banded(black, GOLD), gold, 1.35);
    addTrousers(f, dark, 0.03);
    addBoots(f, greave(lacquer('#3a2228'), GOLD), plain(lacquer('#3a2228')));
    addKneeGuards(f, armour);
    // Angles start at the front. The arc from 38 to 322 leaves 76 degrees open there, and the
    // black panel added next hangs in that opening.
    addSkirt(
      f,
      fabric({
        of: silk('#9c1a1e'),
        fade: '#4a0c14',
        trim: GOLD,
        band: black,
        pattern: 'waves',
        cm: [62, 80],
        borders: [7, 2],
        folds: 3,
      }),
      { hem: 0.26, flare: 0.15, arc: [38, 322], pleats: 6, lengths: [0.86, 1, 0.95], lining: dark },
    );
    // This panel spans 52 of the 76 open degrees, which leaves a slit of 12 degrees on each side,
    // from 26 to 38 and its mirror image. Its hem at 0.42 ends above the outer skirt's 0.26.
    addSkirt(f, fabric({ of: black, trim: GOLD, cm: [10, 62], borders: [2.5, 1.4], emblem: [0.66, 6.5] }), {
      hem: 0.42,
      flare: 0.07,
      layer: 1,
      arc: [-26, 26],
      lengths: [0.86, 1],
      lining: dark,
    });
    const tasset = fabric({
      of: red,
      trim: GOLD,
      pattern: 'scales',
      cm: [18, 34],
      borders: [2.6, 1.8],
      size: 128,
    });
    // The two hip plates cover 42 to 138 and 222 to 318 degrees. Both stay inside the red skirt's
    // 38 to 322, so the front slits remain open, and layer 2 puts them outside the other skirts.
    for (const side of [90, 270])
      addSkirt(f, tasset, {
        hem: 0.72,
        flare: 0.11,
        layer: 2,
        arc: [side - 48, side + 48],
        lengths: [0.75, 0.95, 1],
        lining: dark,
      });
    addSashEnds(f, 24, 0.2);
    const sleeve = fabric({ of: black, thread: GOLD, pattern: 'lattice', cm: [20, 60], size: 128 });
    // The sleeve fabric is made before this block so that both arms share it. The hands take the
    // black silk as gloves, which is why the result of addHead is not kept here.
    f.both(() => {
      addArm(f, sleeve);
      addBracer(f, armour, 0.02);
      addHand(f, dark);
      addPauldron(f, armour, { size: 1.42, lames: 3, trim: gold, horns: 2 });
    });
    // With its hem at 0.22 the cape hangs a little lower than the red skirt, which ends at 0.26.
    addCape(
      f,
      fabric({
        of: silk('#8c1418'),
        fade: '#3a080e',
        trim: GOLD,
        band: black,
        pattern: 'clouds',
        cm: [42, 125],
        borders: [9, 2],
        emblem: [0.36, 15],
      }),
      { hem: 0.22, width: 0.44, lining: plain(silk('#5a1016')) },
    );
  },
};

/** The exiled immortal: white silk dipped in ink and jade, wide sleeves, and wine at his hip. */
export const LIBAI: Look = {
  build: LITHE,
  sash: '#2aa89c',
  glow: '#58e8d4',
  dress(f) {
    const [white, jade, silver] = [silk('#eef0ea'), silk('#1f7f7c'), metal('#cfdde0')];
    // The name lining matters: the skirts and sleeves below pass it on by shorthand, so renaming
    // it means spelling out the property in each of those calls.
    const [lining, pale] = [plain(jade), plain(white)];
    const hair = hairPaint('#20222e', '#24505a');
    // The skin paint that addHead returns is kept for the hands, so they match the face.
    const skin = addHead(f, {
      skin: '#f1cbad',
      iris: '#2fa8a0',
      brows: '#1e2028',
      open: 8.6,
      slant: 4,
      frown: 5,
      browWidth: 4,
      smile: 2.4,
      jaw: 0.25,
    });
    f.onHead(() => {
      addHair(f, hair, { fringe: 'swept', sidelocks: 0.24 });
      addLongHair(f, hair, 0.62);
      addTopknot(f, hair, plain(lacquer('#62cdb8')));
      addHairRibbons(f, [0.02, 0.15, -0.06], 0.65);
    });
    addShirt(f, fabric({ of: white, thread: silk('#2f9c94'), pattern: 'clouds', cm: [48, 66] }));
    addLapels(f, braid(jade, silver), 0.025);
    addCollar(f, pale, { height: 0.06, flare: 0.004 });
    addBelt(f, banded(silk('#1c3440'), silver), plain(silver));
    addTrousers(f, plain(silk('#22343e')), 0.025);
    addBoots(f, greave(leather('#22343e'), silver), plain(leather('#22343e')), 0.5);
    // The jade underskirt is almost closed, with only the 20 degrees around the front left open.
    // The two skirts after it depend on that for what shows between them.
    addSkirt(
      f,
      fabric({
        of: jade,
        fade: '#12303c',
        trim: silver,
        cm: [70, 80],
        borders: [2, 1.5],
        folds: 4,
        size: 128,
      }),
      { hem: 0.24, flare: 0.12, arc: [10, 350], pleats: 8, lining },
    );
    // The white overskirt lies one layer further out and hangs lower, at 0.11 against 0.24. Its
    // wider opening of 64 degrees lets the jade show at the front.
    addSkirt(
      f,
      fabric({
        of: white,
        fade: '#58b8b0',
        trim: silver,
        thread: silk('#fff'),
        band: jade,
        pattern: 'waves',
        cm: [66, 95],
        borders: [6, 4],
        folds: 3,
      }),
      { hem: 0.11, flare: 0.2, layer: 1, arc: [32, 328], pleats: 6, lengths: [0.78, 0.96, 1], lining },
    );
    // Reaching 20 degrees to each side, the panel hides the jade skirt's opening with 10 degrees
    // to spare. From 20 to 32 degrees on either side the jade stays visible beside it.
    addSkirt(f, fabric({ of: white, trim: jade, cm: [8, 60], borders: [2.5, 1], emblem: [0.72, 5] }), {
      hem: 0.42,
      flare: 0.1,
      layer: 2,
      arc: [-20, 20],
      lengths: [0.88, 1],
      lining,
    });
    // The negative angle puts the sash ends on the other side of the front from the pendant, which
    // hangs at 42.
    addSashEnds(f, -50, 0.24);
    const sleeve = fabric({
      of: white,
      fade: '#9ad8d0',
      trim: silver,
      thread: jade,
      band: jade,
      pattern: 'clouds',
      cm: [36, 56],
      borders: [6],
      folds: 2,
    });
    const cuff = rimmed(silk('#1c3440'), silver);
    f.both(() => {
      addSleeve(f, sleeve, { length: 0.46, drape: 0.2, lining });
      addBracer(f, cuff, 0);
      addHand(f, skin);
    });
    // Called outside f.both, so he wears a single shoulder guard. Moving it into the block above
    // would give him two.
    addPauldron(f, rimmed(lacquer('#2a968c'), silver, 'clouds'), {
      size: 1.02,
      lames: 1,
      trim: plain(silver),
      horns: 1,
    });
    addPendant(f, plain(lacquer('#62cdb8')), 42, 0.2);
    // Each pair is a height and a radius, listed from the top down. The radius swells to 0.036,
    // narrows to 0.024 at the waist, swells again to 0.056, and ends at 0 so that the bottom is
    // closed.
    const gourd = lathe(
      [
        [0.1, 0.004],
        [0.085, 0.014],
        [0.06, 0.036],
        [0.025, 0.024],
        [-0.02, 0.056],
        [-0.06, 0.046],
        [-0.078, 0],
      ],
      { columns: 10 },
    );
    // The gourd's own heights run from -0.078 to 0.1, so the position sets its middle at hip
    // height, out to the side, and the turn tips it by 18 degrees.
    f.onSkirt(() => f.add(gourd, plain(lacquer('#c8843a')), { at: [0.235, 0.92, 0.05], turn: [0, 0, 18] }));
  },
};

/** The wind swordsman: river blue, one arm bare, a straw hat on his back and a scarf that never hangs still. */
export const LAN_ZEPHYR: Look = {
  build: { ...LITHE, shoulders: 0.205, chest: 0.175, limbs: 1.06 },
  sash: '#48c8c0',
  glow: '#70f0e0',
  dress(f) {
    const [blue, linen, brass] = [silk('#2f5a8c'), silk('#e6dcc2'), metal('#c9a560')];
    const [navy, fittings] = [plain(silk('#1e2c44')), plain(brass)];
    const hair = hairPaint('#252c40', '#3c6a88');
    const marks =
      '<path d="M-62 26l22 20M-58 40l9-8" stroke="#a85a50" stroke-width="2" stroke-linecap="round"/>';
    // Arms and hands both reuse this skin paint, so a change of complexion here carries through to
    // the bare arm.
    const skin = addHead(f, {
      skin: '#e2b28c',
      iris: '#48a8c8',
      brows: '#20242e',
      open: 8,
      slant: 4,
      frown: 9,
      browWidth: 5.5,
      smile: 1.2,
      jaw: 0.45,
      marks,
    });
    f.onHead(() => {
      addHair(f, hair, { fringe: 'swept', sidelocks: 0.11 });
      addSpikes(f, hair, 0.07, [
        [38, 40, 5],
        [85, 85, 5],
      ]);
      addPonytail(f, hair, f.sash, 0.26);
    });
    addShirt(f, fabric({ of: blue, thread: silk('#8fc4dc'), pattern: 'clouds', cm: [50, 66] }));
    addLapels(f, braid(linen, blue), 0.026);
    // Each point is an angle and a height. The strap starts behind one shoulder at -150 degrees,
    // passes the front at a height of about 1.33, and ends on the opposite side at 1.16.
    addStrap(f, plain(leather('#5a3c28')), {
      line: [
        [-150, 1.46],
        [-70, 1.5],
        [-20, 1.38],
        [30, 1.25],
        [85, 1.16],
      ],
      width: 0.014,
      lift: 0.026,
    });
    addBelt(f, banded(linen, silk('#8a7650')), fittings, 0.9);
    addTrousers(f, fabric({ of: silk('#283850'), fade: '#182234', cm: [30, 60], folds: 3, size: 64 }), 0.062);
    addBoots(
      f,
      fabric({ of: linen, thread: silk('#6a5a40'), pattern: 'lattice', cm: [16, 40], size: 128 }),
      plain(leather('#3a2c24')),
      0.44,
    );
    // The skirt and the single sleeve share this fabric, which makes them read as one garment.
    const tunic = fabric({
      of: blue,
      fade: '#3f8fae',
      trim: linen,
      pattern: 'waves',
      cm: [50, 52],
      borders: [4.5, 2],
      folds: 3,
    });
    // The opening at the front is 32 degrees wide, from -16 to 16. The apron has to cover it.
    addSkirt(f, tunic, {
      hem: 0.5,
      flare: 0.16,
      arc: [16, 344],
      pleats: 6,
      lengths: [0.7, 0.85, 0.72, 1],
      lining: navy,
    });
    const apron = fabric({
      of: linen,
      trim: blue,
      cm: [8, 46],
      borders: [3.5, 1],
      emblem: [0.58, 4.6],
      size: 128,
    });
    // At 24 degrees to each side the apron overlaps the tunic's edges by 8 degrees, so there is no
    // slit here. It ends at 0.6, above the tunic's hem at 0.5.
    addSkirt(f, apron, { hem: 0.6, flare: 0.1, layer: 1, arc: [-24, 24], lengths: [0.88, 1], lining: navy });
    addSashEnds(f, 40, 0.3);
    addPouch(f, plain(leather('#6a4630')), -70);
    const bracer = rimmed(leather('#24344c'), brass, 'lattice');
    // Both arms are made bare first. The sleeve and shoulder guard that follow are added once,
    // over one of them.
    f.both(() => {
      addArm(f, skin);
      addBracer(f, bracer);
      addHand(f, skin);
    });
    addSleeve(f, tunic, { length: 0.25, drape: 0.04, lining: navy });
    addPauldron(f, rimmed(metal('#7f9ab4'), brass, 'scales'), {
      size: 1.15,
      lames: 3,
      trim: fittings,
      horns: 1,
    });
    // Unlike the pieces on the head, these keep the heights of the whole figure: the scarf's
    // collar runs from 1.6 down to 1.47. The relief raises or sinks its surface by up to 0.006.
    // Taken as degrees, 720 * u makes two full waves around the neck, so the folds meet where the
    // ring closes, and 500 * v slants them.
    f.on('Spine2', () => {
      f.add(
        lathe(
          [
            [1.6, 0.062],
            [1.575, 0.092],
            [1.54, 0.088],
            [1.515, 0.118, 0.112],
            [1.47, 0.1],
          ],
          { relief: (u, v) => 0.006 * sin(720 * u + 500 * v) },
        ),
        f.sash,
      );
      const straw = fabric({
        of: silk('#d9b768'),
        trim: leather('#7a5428'),
        thread: silk('#9a7434'),
        pattern: 'lattice',
        cm: [30, 34],
        borders: [2],
        folds: 5,
        size: 128,
      });
      // A flat cone, 0.13 high and 0.66 across, listed from the peak down to the brim.
      const hat = lathe(
        [
          [0.13, 0.002],
          [0.085, 0.07],
          [0.035, 0.2],
          [0, 0.33],
        ],
        { columns: 24, rows: 4, repeat: 6 },
      );
      // A turn of -80 degrees tips the peak backwards, so the hat hangs almost upright against the
      // back. The lining repeats the straw because the inside of the cone would otherwise have no
      // surface of its own here.
      f.add(hat, straw, { at: [0, 1.3, -0.165], turn: [-80, 0, 0], lining: straw });
    });
    // The line begins at the neck and trails outwards and back, dipping and rising on the way as
    // if in the wind. The facing is the same for both tails, which keeps them turned alike.
    addRibbon(f, f.sash, {
      name: 'L_scarf',
      parent: 'Spine2',
      width: 0.05,
      facing: [0.3, 1, -0.6],
      line: [
        [0.06, 1.55, -0.06],
        [0.24, 1.6, -0.2],
        [0.44, 1.48, -0.34],
        [0.66, 1.5, -0.5],
        [0.84, 1.38, -0.6],
      ],
    });
    // The second tail leaves the neck 0.01 lower and falls faster, to 1.2 instead of 1.38, so the
    // two spread apart. Both stream towards positive x, despite the L and R in their names.
    addRibbon(f, f.sash, {
      name: 'R_scarf',
      parent: 'Spine2',
      width: 0.042,
      facing: [0.3, 1, -0.6],
      line: [
        [0.05, 1.54, -0.07],
        [0.22, 1.5, -0.2],
        [0.38, 1.3, -0.3],
        [0.56, 1.2, -0.42],
      ],
    });
  },
};

/** The Great Sage: jade armour, a tiger's skin, golden fur and two pheasant plumes. */
export const WUKONG: Look = {
  build: { ...LITHE, shoulders: 0.21, chest: 0.18, limbs: 1.1, head: 1.16 },
  sash: '#d83424',
  glow: '#ffb830',
  dress(f) {
    const [jade, red] = [lacquer('#2c9474'), silk('#b8281e')];
    const [gold, crimson] = [plain(GOLD), plain(red)];
    const armour = rimmed(jade, GOLD);
    const fur = hairPaint('#b86c20', '#f0b850');
    // The outline of the bare part of the face: a dip between the brows, two round eye areas, and
    // a narrower muzzle that ends at 118.
    const mask =
      'M0-22C14-56 76-52 76 4C76 34 52 44 46 60C52 104 20 118 0 118C-20 118-52 104-46 60C-52 44-76 34-76 4C-76-52-14-56 0-22';
    // The rectangle first colours the whole face like fur, then the mask lays skin over the middle
    // with a softened edge. Its fill must equal the skin given to addHead, and the picture that
    // takes these marks must define the filter soft0.
    const marks = `<rect x="-100" y="-128" width="200" height="256" fill="#c8802c"/><path d="${mask}" fill="#f4cba0" filter="url(#soft0)"/>`;
    addHead(f, {
      skin: '#f4cba0',
      iris: '#ffb018',
      brows: '#fbe6b0',
      lids: '#e02818',
      open: 12,
      slant: 7,
      frown: 13,
      browWidth: 7,
      smile: 6,
      jaw: 0.9,
      marks,
    });
    f.onHead(() => {
      addScalp(f, fur);
      addSpikes(f, fur, 0.085, [
        [14, 0, 3],
        [44, 0, 8],
        [88, 100, 5],
        [120, 110, 4],
      ]);
      addCirclet(f, gold, 0.011, 66);
      const ear = plain(silk('#eab48c'));
      const pheasant = fabric({
        of: silk('#e04424'),
        fade: '#ffc850',
        thread: silk('#3a1410'),
        pattern: 'stripes',
        cm: [8, 110],
        size: 128,
      });
      // The hoop covers 300 of 360 degrees and sits 0.019 from the middle, so the two sides form a
      // pair of open curls on the brow.
      f.both(() => {
        f.add(ball(0.034, 0.04, 0.012, 8), ear, { at: [0.118, 0, -0.005], turn: [0, 20, -15] });
        f.add(hoop(0.017, 0.007, 10, [-170, 130]), gold, { at: [0.019, 0.074, 0.104], turn: [-18, 0, 0] });
        // Four tufts of whisker go down the cheek. From the first to the last, the root drops from
        // -0.025 to -0.103 and the reach shrinks from 0.145 to 0.079, which follows the narrowing
        // of the jaw.
        for (const k of range(4)) {
          const y = -0.025 - 0.026 * k;
          f.add(
            strand(
              [
                [0.07 - 0.009 * k, y, 0.035],
                [0.105 - 0.013 * k, y - 0.008, 0.03],
                [0.145 - 0.022 * k, y - 0.008 * k, 0],
              ],
              { widths: [0.02, 0.02, 0], flat: 0.6, columns: 4, rows: 3 },
            ),
            fur,
          );
        }
        // The chain and the strand use the same points. Giving them different lines would let the
        // plume bend away from its joints.
        const line: Triple[] = [
          [0.03, 0.11, 0.06],
          [0.08, 0.34, 0.04],
          [0.19, 0.5, -0.12],
          [0.32, 0.46, -0.38],
          [0.4, 0.22, -0.56],
        ];
        f.onChain({ name: 'Plume_L', parent: 'Head', line }, () =>
          f.add(
            strand(line, {
              widths: [0.007, 0.018, 0.022, 0.018, 0.002],
              flat: 0.5,
              facing: [1, 0, 0.5],
              columns: 4,
              rows: 16,
            }),
            pheasant,
          ),
        );
        // The ball encloses the plume just above its root, where the strand passes at about x
        // 0.035, and so hides the join with the circlet.
        f.add(ball(0.02, 0.02, 0.02, 6), f.sash, { at: [0.034, 0.135, 0.066] });
      });
    });
    addShirt(f, crimson);
    addWrap(f, fabric({ of: jade, trim: GOLD, pattern: 'scales', cm: [52, 34], borders: [2, 0, 2.4] }), {
      top: [1.45, 1.49, 1.5],
      bottom: 1.16,
      lift: 0.018,
      rows: 8,
    });
    // Within this frame the pieces are placed from the middle of the medallion, so moving it takes
    // one change. Its offset of 0.022 clears the armour's lift of 0.018, and the stone stands
    // another 0.018 forward of the disc.
    f.onTrunk(() =>
      f.within({ at: f.trunkAt(0, 1.33, 0.022) }, () => {
        f.add(ball(0.06, 0.06, 0.02), gold);
        f.add(hoop(0.066, 0.009, 14), gold);
        f.add(crystal(0.024, 0.024, 0.014, 6), f.glow, { at: [0, 0, 0.018] });
      }),
    );
    // The hem function shapes the neckerchief into a point. At u = 0.5 it gives the full length of
    // 1, at 0.25 about 0.67, and at 0 and 1 it gives 0.5, so both ends agree where the cloth
    // closes.
    f.on('Spine2', () =>
      f.add(
        lathe(
          [
            [1.57, 0.06],
            [1.54, 0.098],
            [1.5, 0.115],
            [1.44, 0.1, 0.125],
          ],
          { hem: (u) => 1 - 0.5 * Math.abs(2 * u - 1) ** 0.6 },
        ),
        f.sash,
      ),
    );
    addBelt(f, banded(leather('#3a2418'), GOLD), gold, 1.3);
    addTrousers(f, fabric({ of: red, fade: '#7a1614', cm: [30, 60], folds: 3, size: 64 }), 0.05);
    addBoots(f, greave(leather('#2a2428'), GOLD), gold, 0.48);
    // The tiger's skin leaves 24 degrees open at the front. The uneven lengths give it a ragged
    // hem.
    addSkirt(
      f,
      fabric({
        of: silk('#eaa030'),
        trim: silk('#f6ead0'),
        thread: silk('#2c1a14'),
        pattern: 'stripes',
        cm: [56, 40],
        borders: [2.5],
      }),
      { hem: 0.66, flare: 0.12, arc: [12, 348], lengths: [0.8, 1, 0.72, 1], lining: crimson },
    );
    // The jade panel reaches 12 degrees past each edge of the opening and hangs lower than the
    // skin, at 0.58 against 0.66.
    addSkirt(
      f,
      fabric({ of: jade, trim: GOLD, pattern: 'scales', cm: [10, 46], borders: [2.6, 1.6], size: 128 }),
      { hem: 0.58, flare: 0.1, layer: 1, arc: [-24, 24], lengths: [0.8, 1], lining: crimson },
    );
    addSashEnds(f, 60, 0.34);
    // The colours are the reverse of armour with a golden rim: here gold is the field and red the
    // edge.
    const bracer = rimmed(GOLD, red, 'clouds');
    f.both(() => {
      addArm(f, fur);
      addBracer(f, bracer, 0.018);
      addHand(f, plain(silk('#dca060')));
      addPauldron(f, armour, { size: 1.12, lames: 2, trim: gold, horns: 3 });
    });
    // This cape stops at 0.72, above the lowest bend of the tail at 0.56, so the curl stays
    // visible beneath it.
    addCape(
      f,
      fabric({ of: red, fade: '#6a1010', trim: GOLD, pattern: 'clouds', cm: [32, 90], borders: [2.5, 1.5] }),
      { hem: 0.72, width: 0.33, lining: plain(silk('#7a1614')) },
    );
    // From the hips the tail drops to 0.56, swings to one side, and curls up again to 0.94.
    const tail: Triple[] = [
      [0, 0.95, -0.1],
      [-0.06, 0.66, -0.3],
      [-0.26, 0.56, -0.44],
      [-0.44, 0.74, -0.46],
      [-0.38, 0.94, -0.42],
    ];
    // The tail thickens to 0.034 shortly before its end, and the final 0.002 closes the tuft. As
    // with the plumes, the chain and the strand must share one line.
    f.onChain({ name: 'Plume_tail', parent: 'Hips', line: tail }, () =>
      f.add(strand(tail, { widths: [0.026, 0.02, 0.02, 0.024, 0.034, 0.002], rows: 14 }), fur),
    );
  },
};
