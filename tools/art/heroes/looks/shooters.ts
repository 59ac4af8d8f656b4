/*
 * Dresses two slender heroes with the shared garment helpers and adds what is particular to them,
 * such as a quiver with arrows and a hat with a plume. Both builds start from `GRACEFUL` and
 * override a few measures. `dress` mixes the fabrics, finishes the head and then works down the
 * trunk to the skirts and arms, adding everything to the figure it receives. Several details
 * repeat numbers of the piece they sit on, so the two have to be changed together.
 */
import { fabric, hairPaint, lacquer, leather, metal, plain, silk } from '../../modelling/fabrics';
import { cos, crystal, lathe, plate, range, sin, strand, type Triple } from '../../modelling/shapes';
import { GRACEFUL } from '../figure';
import {
  addArm,
  addBelt,
  addBoots,
  addBracer,
  addCape,
  addCollar,
  addFurCollar,
  addHand,
  addLapels,
  addPauldron,
  addPouch,
  addSashEnds,
  addShirt,
  addSkirt,
  addStrap,
  addTrousers,
  addWrap,
} from '../garments';
import { addHair, addHairRibbons, addHead, addLongHair, addPonytail } from '../head';
import { banded, braid, GOLD, greave, type Look, rimmed } from './look';

/** The frost huntress: a snow leopard's collar, a diadem of ice and a full quiver. */
export const AERIA: Look = {
  build: { ...GRACEFUL, limbs: 0.88 },
  sash: '#58b8f0',
  glow: '#70d4ff',
  dress(f) {
    const [blue, snow, silver] = [silk('#2c70ac'), silk('#eef4fa'), metal('#d4e4f0')];
    const [fittings, navy, pale] = [plain(silver), plain(leather('#223450')), plain(snow)];
    const hair = hairPaint('#c4d8f0', '#5ca8ec');
    const marks = '<path d="M44 30l20-3l-17 8zM-44 30l-20-3l17 8z" fill="#58a8e0"/>';
    // The returned skin paint is kept for `addArm` further down, so the bare arms match the face.
    const skin = addHead(f, {
      skin: '#f6dccc',
      iris: '#38b0f0',
      brows: '#546c94',
      rouge: '#d88490',
      lids: '#88a8d8',
      open: 11.5,
      slant: 5.5,
      frown: 6,
      browWidth: 2.8,
      smile: 0,
      jaw: 0.05,
      marks,
    });
    f.onHead(() => {
      addHair(f, hair, { fringe: 'swept', sidelocks: 0.2 });
      addPonytail(f, hair, fittings, 0.55);
      addHairRibbons(f, [0.02, 0.14, -0.09], 0.42);
      f.both(() => {
        // The three ice spikes shrink and lean further back: lengths 0.075, 0.061 and 0.047 with
        // turns of -25, -47 and -69. The first, largest one glows.
        for (const k of range(3))
          f.add(crystal(0.012, 0.075 - 0.014 * k, 0.008), k === 0 ? f.glow : fittings, {
            at: [0.112, 0.085 - 0.024 * k, -0.015 - 0.016 * k],
            turn: [-25 - 22 * k, 0, -16],
          });
      });
      f.add(crystal(0.014, 0.04, 0.01), f.glow, { at: [0, 0.145, 0.075] });
    });
    addShirt(f, navy);
    addWrap(
      f,
      fabric({
        of: lacquer('#3480c0'),
        trim: silver,
        cm: [40, 28],
        borders: [1.6, 0, 1.8],
        emblem: [0.62, 4.5],
      }),
      { top: [1.39, 1.42, 1.39, 1.42], bottom: [1.16, 1.2, 1.18], lift: 0.01, rows: 9 },
    );
    addFurCollar(
      f,
      fabric({ of: snow, thread: silk('#6b7884'), pattern: 'spots', cm: [10, 14], size: 64 }),
      0.115,
    );
    addBelt(f, banded(leather('#4a3c38'), silver), fittings, 0.85);
    addTrousers(f, pale);
    addBoots(
      f,
      fabric({
        of: leather('#2c5484'),
        trim: silver,
        band: blue,
        cm: [18, 56],
        borders: [0, 0, 5],
        emblem: [0.36, 4],
        size: 128,
      }),
      fittings,
      0.68,
    );
    // The skirt leaves 52 degrees open in front, from 334 round to 26. The white panel that
    // follows fills -24 to 24 on layer 1, so a slit of 2 degrees remains on each side.
    addSkirt(
      f,
      fabric({
        of: blue,
        fade: '#8cd0f4',
        trim: snow,
        pattern: 'stars',
        cm: [48, 60],
        borders: [2.8, 2],
        folds: 3,
      }),
      { hem: 0.46, flare: 0.17, arc: [26, 334], pleats: 6, lengths: [0.5, 0.66, 1], lining: pale },
    );
    addSkirt(
      f,
      fabric({ of: snow, trim: blue, cm: [8, 40], borders: [2.4, 1], emblem: [0.6, 4], size: 128 }),
      { hem: 0.68, flare: 0.06, layer: 1, arc: [-24, 24], lengths: [0.75, 1], lining: pale },
    );
    addSashEnds(f, 52, 0.28);
    const plates = rimmed(lacquer('#3480c0'), silver);
    f.both(() => {
      addArm(f, skin);
      addBracer(f, plates, 0.018);
      addHand(f, navy);
    });
    // Outside `both` on purpose of the design: this pauldron sits on a single shoulder, while the
    // bracers made from the same plates go on both arms.
    addPauldron(f, plates, { size: 0.9, lames: 2, trim: fittings, horns: 2 });
    addCape(
      f,
      fabric({
        of: silk('#245c94'),
        fade: '#7cc4ec',
        trim: snow,
        pattern: 'stars',
        cm: [32, 105],
        borders: [6, 1.6],
        emblem: [0.4, 11],
      }),
      { hem: 0.42, width: 0.34, lining: plain(silk('#1c3c68')) },
    );
    // Tied to the hips, the quiver moves with the pelvis and not with the legs. Quiver and arrows
    // share one tilted frame, so the arrows stay in line with the opening.
    f.on('Hips', () =>
      f.within({ at: [-0.2, 0.95, -0.08], turn: [-28, 0, 14] }, () => {
        // The profile runs from the open mouth, radius 0.052 at height 0.17, down to radius 0,
        // which closes the bottom.
        f.add(
          lathe(
            [
              [0.17, 0.052],
              [0, 0.044],
              [-0.2, 0.036],
              [-0.23, 0],
            ],
            { columns: 8 },
          ),
          rimmed(leather('#4a3c38'), silver, 'lattice'),
          { lining: navy },
        );
        // The arrows stand a quarter turn apart at radius 0.026, half that of the mouth. Each
        // rises 0.012 above the one before and is twisted by another 50 degrees, so they don't
        // look copied: k = 1 sits at x = 0.026, height 0.252.
        for (const k of range(4))
          f.add(crystal(0.016, 0.08, 0.008), f.glow, {
            at: [0.026 * sin(90 * k), 0.24 + 0.012 * k, 0.026 * cos(90 * k)],
            turn: [0, 50 * k, 0],
          });
      }),
    );
  },
};

/** The thunder constable: a lacquered hat with strings of beads, and a pleated coat stitched with gold. */
export const VALERIA: Look = {
  build: { ...GRACEFUL, shoulders: 0.168, limbs: 0.88 },
  sash: '#c8302c',
  glow: '#58e8ff',
  dress(f) {
    const [teal, black] = [silk('#1f6070'), leather('#20202a')];
    const [gold, dark, lining] = [plain(GOLD), plain(black), plain(silk('#9c2428'))];
    const hair = hairPaint('#4a2028', '#8c3430');
    addHead(f, {
      skin: '#f2cbb0',
      iris: '#e0a030',
      brows: '#3a1c22',
      rouge: '#c43038',
      lids: '#b86058',
      open: 11.5,
      slant: 6,
      frown: 8,
      browWidth: 3.2,
      smile: 2.4,
      jaw: 0.1,
    });
    f.onHead(() => {
      addHair(f, hair, { fringe: 'swept', sidelocks: 0.16 });
      addLongHair(f, hair, 0.56, 0.07);
      // One frame tilts the entire hat. The numbers inside describe it as if it stood upright,
      // with its axis at x = 0 and z = 0.
      f.within({ at: [0, 0.092, -0.012], turn: [-12, 0, -5] }, () => {
        // Six repeats of a 22 cm pattern make 1.32 m, about the circumference at radius 0.21, so
        // the trim is hardly stretched on the outer brim. The inner edge at 0.1 hides under the
        // crown, whose foot is 0.114 wide.
        f.add(
          lathe(
            [
              [0.022, 0.1],
              [0.006, 0.17],
              [-0.012, 0.245],
            ],
            { columns: 24, rows: 3, repeat: 6 },
          ),
          fabric({ of: lacquer('#1c1c26'), trim: GOLD, cm: [22, 15], borders: [3], size: 128 }),
          { lining },
        );
        f.add(
          lathe(
            [
              [0.135, 0.002],
              [0.122, 0.06],
              [0.075, 0.1],
              [0.015, 0.114],
            ],
            { columns: 16 },
          ),
          plain(lacquer('#1c1c26')),
        );
        // The ribbon is about 0.005 wider than the crown at the same heights, for example 0.11
        // against 0.105 at 0.055. Any narrower and the lacquer would show through it.
        f.add(
          lathe(
            [
              [0.055, 0.11],
              [0.018, 0.118],
            ],
            { columns: 16, rows: 1 },
          ),
          f.sash,
        );
        f.add(plate([0, 0.026, 0.03, 0.012], 0.075, 0.012, 4), gold, {
          at: [0, 0.06, 0.116],
          turn: [-12, 0, 0],
        });
        f.add(crystal(0.011, 0.018), f.glow, { at: [0, 0.058, 0.128] });
        f.add(crystal(0.018, 0.036, 0.018, 6), gold, { at: [0, 0.155, 0] });
        // These points serve both the chain and the strand drawn on it, so the plume bends where
        // its joints are. The type is spelled out because the literal would otherwise be inferred
        // as `number[][]`.
        const line: Triple[] = [
          [0, 0.15, -0.01],
          [0, 0.21, -0.1],
          [0, 0.17, -0.24],
          [0, 0.04, -0.36],
        ];
        f.onChain({ name: 'Plume_hat', parent: 'Head', line }, () =>
          f.add(
            strand(line, { widths: [0.006, 0.026, 0.036, 0], flat: 0.5, facing: [1, 0, 0], columns: 4 }),
            f.sash,
          ),
        );
      });
      // The beads are placed after the hat's frame has ended, so they hang straight although the
      // hat is tilted.
      f.both(() => {
        // Beads follow at steps of 0.028 downwards, from 0.055 to -0.085. The remainder picks k =
        // 2 and k = 5, so the third and the last one glow.
        for (const k of range(6))
          f.add(crystal(0.007, 0.011), k % 3 === 2 ? f.glow : gold, {
            at: [0.128 - 0.002 * k, 0.055 - 0.028 * k, 0.01],
          });
      });
    });
    addShirt(f, fabric({ of: teal, thread: GOLD, pattern: 'clouds', cm: [42, 50] }));
    addLapels(f, braid(silk('#ece6d8'), teal), 0.018);
    addCollar(f, banded(black, GOLD), { height: 0.075, flare: 0.012, lining });
    // Used once, without `both`, the strap runs from the back at -160 degrees over one shoulder
    // and down across the chest to 85.
    addStrap(f, plain(leather('#5a3420')), {
      line: [
        [-160, 1.44],
        [-75, 1.5],
        [-24, 1.4],
        [22, 1.28],
        [85, 1.17],
      ],
      width: 0.016,
      lift: 0.02,
    });
    f.onTrunk(() => {
      // These cartridges follow the strap: k = 0 lies at -22 degrees and height 1.395, k = 3 at 23
      // and 1.281, close to the strap's points (-24, 1.4) and (22, 1.28). Their lift of 0.032 puts
      // them above its 0.02. Move the strap and this formula must move too.
      for (const k of range(4))
        f.add(crystal(0.009, 0.028, 0.009, 6), f.glow, {
          at: f.trunkAt(-22 + 15 * k, 1.395 - 0.038 * k, 0.032),
          turn: [0, 0, -45],
        });
    });
    addBelt(f, banded(black, GOLD), gold, 0.95);
    addTrousers(f, plain(silk('#2c2c3a')));
    addBoots(f, greave(black, GOLD), dark, 0.64);
    addSkirt(
      f,
      fabric({
        of: teal,
        fade: '#123440',
        trim: GOLD,
        band: black,
        pattern: 'waves',
        cm: [62, 70],
        borders: [7, 2],
        folds: 5,
      }),
      { hem: 0.34, flare: 0.22, arc: [30, 330], pleats: 10, lengths: [0.74, 0.92, 1], lining },
    );
    const plates = rimmed(lacquer('#22262e'), GOLD, 'scales');
    // The hip plates span 40 to 120 and 240 to 320 degrees, mirrored about the front. They start
    // 10 degrees behind the coat's opening, which ends at 30, and layer 2 puts them over the
    // cloth.
    for (const side of [80, 280])
      addSkirt(f, plates, {
        hem: 0.82,
        flare: 0.09,
        layer: 2,
        arc: [side - 40, side + 40],
        lengths: [0.7, 1],
        lining: dark,
      });
    addSashEnds(f, -8, 0.12);
    addPouch(f, plain(leather('#5a3420')), 130);
    // The same stuff as the shirt, but 20 cm wide instead of 42, so that the clouds keep their
    // size on the narrower arm.
    const sleeve = fabric({ of: teal, thread: GOLD, pattern: 'clouds', cm: [20, 50], size: 128 });
    f.both(() => {
      addArm(f, sleeve);
      addBracer(f, plates, 0.016);
      addHand(f, dark);
      addPauldron(f, plates, { size: 0.86, lames: 1, trim: gold, horns: 1 });
    });
  },
};
