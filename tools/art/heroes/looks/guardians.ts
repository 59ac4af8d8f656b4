/*
 * Builds the outfits of three broad heroes: a few body measures and colours, plus a `dress`
 * function that adds shapes to the figure it is given. The builds spread `MASSIVE` first, so the
 * numbers written after it win. Inside `dress`, fabrics are mixed first and then used by the
 * garment helpers and by loose shapes, which are placed in the frame that the surrounding callback
 * sets up. Nothing is returned, since the figure collects the result. Pieces lie over one another
 * through small lifts and layer numbers, so a changed lift can bury one piece in another.
 */
import type { Paint } from '../../modelling/atlas';
import { fabric, hairPaint, lacquer, leather, metal, plain, silk } from '../../modelling/fabrics';
import {
  ball,
  block,
  cos,
  crystal,
  hoop,
  lathe,
  plate,
  range,
  sin,
  strand,
  type Triple,
} from '../../modelling/shapes';
import { complexion } from '../face';
import { type Figure, MASSIVE } from '../figure';
import {
  addArm,
  addBelt,
  addBoots,
  addBracer,
  addCape,
  addHand,
  addKneeGuards,
  addPauldron,
  addPouch,
  addSashEnds,
  addShirt,
  addSkirt,
  addStrap,
  addTrousers,
  addWrap,
  asShield,
} from '../garments';
import { addBeard, addHead, addScalp, scalp } from '../head';
import { banded, GOLD, greave, type Look, rimmed } from './look';

/** The machine guardian: a temple bell of bronze with light running through it, and fists like anvils. */
export const AGIS: Look = {
  build: { ...MASSIVE, shoulders: 0.37, chest: 0.31, waist: 0.15, hips: 0.2, limbs: 1.7, head: 1.1 },
  sash: '#d8a030',
  glow: '#50e4f4',
  // Neither `addHead` nor `addHand` is called here. The helmet with its dark core and the blocks
  // from `addFist` take their place, so this hero has no skin or face settings.
  dress(f) {
    const [patina, bronze] = [lacquer('#22786f'), metal('#d4a440')];
    const [fittings, shell] = [plain(bronze), rimmed(patina, bronze)];
    const works = fabric({
      of: metal('#33444a'),
      thread: metal('#141c20'),
      pattern: 'stripes',
      cm: [8, 50],
      size: 64,
    });
    const engraved = fabric({
      of: patina,
      trim: bronze,
      thread: lacquer('#78c8b8'),
      pattern: 'clouds',
      cm: [40, 30],
      borders: [4.5, 0, 2],
    });
    f.onHead(() => {
      // The back shell covers 48 to 312 degrees, counted from the front, and the visor after it
      // covers -60 to 60. They share 12 degrees on each side, so no slit opens between them.
      // Narrow one arc and the other has to grow.
      f.add(
        lathe(
          [
            [0.115, 0.002],
            [0.095, 0.075],
            [0.03, 0.112],
            [-0.04, 0.115],
            [-0.13, 0.14],
          ],
          { arc: [48, 312] },
        ),
        shell,
        { lining: works },
      );
      // `hem` shortens the visor towards its ends: u = 0.5 in the middle gives 1, while u = 0 and
      // u = 1 give 0.8, so its lower edge reaches furthest down at the front.
      f.add(
        lathe(
          [
            [0.118, 0.002],
            [0.098, 0.078],
            [0.05, 0.11],
            [0.012, 0.135],
          ],
          { arc: [-60, 60], hem: (u) => 1 - 0.2 * Math.abs(2 * u - 1), columns: 6 },
        ),
        shell,
        { lining: works },
      );
      f.add(ball(0.1, 0.12, 0.1), plain(metal('#141c20')), { at: [0, -0.03, 0] });
      f.add(
        plate([0.085, 0.078, 0.05, 0.02], 0.1, 0.05),
        fabric({ of: bronze, cm: [8, 10], folds: 3, size: 64 }),
        { at: [0, -0.095, 0.068] },
      );
      // The four widths belong to the four points: the crest begins and ends at 0.004 and is
      // broadest, 0.045, at its highest point.
      f.add(
        strand(
          [
            [0, 0.03, 0.125],
            [0, 0.13, 0.08],
            [0, 0.17, -0.02],
            [0, 0.1, -0.14],
          ],
          { widths: [0.004, 0.04, 0.045, 0.004], flat: 0.3, facing: [1, 0, 0], columns: 4 },
        ),
        f.sash,
      );
      // Eyes and horns are written for one side, at positive x, and `both` supplies the other.
      // Parts on the middle line, like the crest, stay outside, or they would be added twice.
      f.both(() => {
        f.add(crystal(0.036, 0.014, 0.014, 6), f.glow, { at: [0.042, -0.016, 0.092], turn: [0, 24, 12] });
        f.add(
          strand(
            [
              [0.1, 0, 0],
              [0.17, 0.05, 0],
              [0.2, 0.14, -0.02],
              [0.17, 0.23, -0.04],
            ],
            { widths: [0.036, 0.028, 0.018, 0], flat: 0.6 },
          ),
          fittings,
        );
      });
    });
    addShirt(f, works);
    addWrap(
      f,
      fabric({
        of: patina,
        trim: bronze,
        thread: lacquer('#78c8b8'),
        pattern: 'clouds',
        cm: [90, 38],
        borders: [5, 0, 2.5],
      }),
      { top: 1.525, bottom: [1.19, 1.26, 1.28, 1.22], lift: 0.035 },
    );
    // `trunkAt` turns an angle, a height and a lift into a point on the chest, and `within` makes
    // that point the origin. The parts of the lamp then need only small offsets, and the whole
    // lamp moves by changing one call.
    f.onTrunk(() =>
      f.within({ at: f.trunkAt(0, 1.36, 0.04) }, () => {
        f.add(hoop(0.095, 0.022, 18), fittings);
        f.add(ball(0.082, 0.082, 0.04, 12), f.glow);
        // Eight steps of 45 degrees close the circle. For k = 2 the crystal sits at x = 0.122, y =
        // 0 and is turned by -90, so its long axis points away from the centre; with a positive
        // turn the diagonal ones would lie across the ring.
        for (const k of range(8))
          f.add(crystal(0.02, 0.04, 0.02), fittings, {
            at: [0.122 * sin(45 * k), 0.122 * cos(45 * k), -0.012],
            turn: [0, 0, -45 * k],
          });
      }),
    );
    // Strap lines are pairs of angle and height on the trunk. The lifts of 0.04 and 0.042 exceed
    // the 0.035 of the wrap beneath, which keeps the strips on its surface.
    f.both(() => {
      addStrap(f, f.glow, {
        line: [
          [22, 1.4],
          [44, 1.44],
          [66, 1.38],
          [84, 1.31],
        ],
        width: 0.011,
        lift: 0.04,
      });
      addStrap(f, fittings, {
        line: [
          [20, 1.44],
          [42, 1.485],
          [90, 1.5],
          [140, 1.47],
          [150, 1.3],
        ],
        width: 0.026,
        lift: 0.042,
      });
    });
    addBelt(f, banded(metal('#33444a'), bronze), fittings, 1.4);
    addTrousers(f, works);
    addSkirt(f, f.sash, { hem: 0.52, flare: 0.08, arc: [-24, 24], lengths: [0.85, 1], lining: f.sash });
    // Each plate spans 84 degrees: 40 to 124, 138 to 222 and 236 to 320. That leaves gaps of 14
    // degrees between them and an opening of 80 in front, where the sash cloth hangs from -24 to
    // 24.
    for (const side of [82, 180, 278])
      addSkirt(f, shell, {
        hem: 0.78,
        flare: 0.12,
        layer: 2,
        arc: [side - 42, side + 42],
        lengths: [0.8, 1, 1],
        lining: works,
      });
    addKneeGuards(f, fittings);
    f.both(() => {
      f.onLeg(() => {
        f.add(
          lathe([
            [0.53, 0.05],
            [0.48, 0.072],
            [0.3, 0.076],
            [0.12, 0.096],
          ]),
          engraved,
          { lining: works },
        );
        f.add(crystal(0.012, 0.09, 0.012), f.glow, { at: [0, 0.32, 0.076] });
        // The foot block goes to the foot bone instead of the leg, so it follows the ankle. Only
        // the left bone is named, because the enclosing `both` takes care of the other side.
        f.on('LeftFoot', () => f.add(block(0.082, 0.062, 0.125), fittings, { at: [0, 0.058, 0.035] }));
      });
      addArm(f, works);
      addPauldron(f, engraved, { size: 1.85, lames: 1, trim: fittings, horns: 2 });
      // Heights run down the arm as negative numbers. The cover is tied to the forearm bone, so it
      // has to start below the elbow or it would cut into the upper arm when the arm bends.
      f.onArm(() =>
        f.on('LeftForeArm', () => {
          f.add(
            lathe([
              [-0.27, 0.04],
              [-0.31, 0.07],
              [-0.44, 0.092],
              [-0.56, 0.088],
              [-0.575, 0.04],
            ]),
            engraved,
          );
          // At -0.47 the cover is about 0.091 wide, between 0.092 at -0.44 and 0.088 at -0.56, so
          // a ring of radius 0.092 just stands out of it. The turn by 90 lays the ring around the
          // arm.
          f.add(hoop(0.092, 0.007, 16), f.glow, { at: [0, -0.47, 0], turn: [90, 0, 0] });
        }),
      );
      f.onHand(() => addFist(f, shell, fittings));
      // Tied to the spine, the pipe stays on the back when the arms swing. The frame tilts its
      // shell and its glow together.
      f.on('Spine2', () =>
        f.within({ at: [0.15, 1.56, -0.25], turn: [-16, 0, -12] }, () => {
          // Radius 0 at the last point closes the bottom, while the top stays open at 0.075 for
          // the glow at 0.24. The two metals swap roles compared with `shell`.
          f.add(
            lathe(
              [
                [0.24, 0.075],
                [0.19, 0.055],
                [0, 0.06],
                [-0.2, 0.075],
                [-0.25, 0],
              ],
              { columns: 10 },
            ),
            rimmed(bronze, patina),
            { lining: works },
          );
          f.add(crystal(0.05, 0.11, 0.05, 6), f.glow, { at: [0, 0.24, 0] });
        }),
      );
    });
  },
};

/**
 * Puts a hand together from blocks in the frame of `onHand`, with the fingers further down than
 * the palm. The glow comes from the figure, so just the two paints for shell and knuckles are
 * passed in.
 */
function addFist(f: Figure, shell: Paint, bronze: Paint): void {
  f.add(block(0.085, 0.095, 0.115), shell, { at: [0.01, -0.1, 0] });
  // Subtracting 1.5 centres the four fingers on the palm: z becomes -0.0855, -0.0285, 0.0285 and
  // 0.0855. Another number of fingers needs another centre, half of the count minus one.
  for (const k of range(4))
    f.add(block(0.085, 0.048, 0.028), bronze, { at: [-0.012, -0.205, 0.057 * (k - 1.5)] });
  f.add(block(0.036, 0.07, 0.034), bronze, { at: [-0.07, -0.13, 0.11], turn: [0, 0, -20] });
  f.add(crystal(0.02, 0.045, 0.045, 6), f.glow, { at: [0.098, -0.1, 0] });
}

/** The desert bulwark: gilded scales, a turban round his helmet, and a shield as tall as a door. */
export const KAZIM: Look = {
  build: { ...MASSIVE, shoulders: 0.275, chest: 0.24, waist: 0.175, hips: 0.185, limbs: 1.42 },
  sash: '#1c8c94',
  glow: '#ffb040',
  dress(f) {
    const [brass, linen, teal] = [metal('#cf9c4c'), silk('#efe2c4'), lacquer('#1c5c68')];
    const [gold, hide] = [plain(GOLD), plain(leather('#4a3020'))];
    const hair = hairPaint('#2a1c1a', '#3e2a22');
    const armour = rimmed(brass, teal);
    addHead(f, {
      skin: '#b87c52',
      iris: '#e0a030',
      brows: '#201412',
      lids: '#3a2018',
      open: 7.6,
      slant: 2,
      frown: 11,
      browWidth: 8,
      smile: -1,
      jaw: 1,
    });
    f.onHead(() => {
      addScalp(f, hair);
      addBeard(f, hair, 0.11, 0.85);
      const cloth = fabric({ of: linen, cm: [10, 40], folds: 2, size: 64 });
      // Three rings are stacked into a turban. Their radii shrink from 0.098 to 0.086 and 0.074
      // while they rise from 0.075 to 0.107 and 0.139, and the changing tilt makes them look
      // wound. The middle one, k = 1, takes the sash colour.
      for (const [k, tilt] of [12, -14, 8].entries()) {
        f.add({ ...hoop(0.098 - 0.012 * k, 0.032, 16), columns: 6 }, k === 1 ? f.sash : cloth, {
          at: [0, 0.075 + 0.032 * k, -0.012],
          turn: [80, tilt, tilt],
          scale: [1, 1.12, 1],
        });
      }
      // The spike's lower edge at 0.14 meets the uppermost ring, centred at 0.139. If the turban
      // grows or shrinks, this profile has to move with it.
      f.add(
        lathe(
          [
            [0.33, 0],
            [0.24, 0.012],
            [0.2, 0.05],
            [0.14, 0.08],
          ],
          { columns: 10 },
        ),
        gold,
        { at: [0, 0, -0.015] },
      );
      f.add(plate([0, 0.022, 0.034, 0.008], 0.12, 0.014, 4), gold, {
        at: [0, 0.125, 0.128],
        turn: [-10, 0, 0],
        lining: gold,
      });
      f.add(crystal(0.015, 0.022), f.glow, { at: [0, 0.11, 0.142] });
      // The neck cloth runs from 78 to 282 degrees, round the back, and leaves 156 degrees open
      // for the face and beard.
      f.add(
        lathe(
          [
            [0.07, 0.108, 0.12],
            [-0.06, 0.116, 0.128],
            [-0.17, 0.15],
          ],
          { arc: [78, 282], columns: 8 },
        ),
        cloth,
        { at: [0, 0, -0.01], lining: cloth },
      );
    });
    addShirt(f, fabric({ of: brass, thread: metal('#7a5424'), pattern: 'scales', cm: [66, 66] }));
    addWrap(f, fabric({ of: teal, trim: GOLD, cm: [70, 26], borders: [4, 0, 2], emblem: [0.46, 7.5] }), {
      top: [1.48, 1.51, 1.51],
      bottom: [1.24, 1.31, 1.32, 1.29],
      lift: 0.028,
      rows: 7,
    });
    addBelt(f, banded(leather('#4a3020'), GOLD), gold, 1.6);
    addTrousers(f, fabric({ of: silk('#6a4428'), cm: [30, 60], folds: 3, size: 64 }), 0.035);
    addBoots(f, greave(teal, GOLD), hide);
    addKneeGuards(f, gold);
    addSkirt(
      f,
      fabric({ of: linen, fade: '#d4b880', trim: GOLD, band: teal, cm: [66, 70], borders: [7, 2], folds: 3 }),
      { hem: 0.36, flare: 0.14, arc: [20, 340], pleats: 6, lining: hide },
    );
    const tasset = fabric({
      of: brass,
      trim: teal,
      thread: metal('#7a5424'),
      pattern: 'scales',
      cm: [18, 36],
      borders: [2.6, 2],
      size: 128,
    });
    // The tassets cover 28 to 116 and 244 to 332 degrees, mirror images of each other because 72
    // and 288 add up to 360. Layer 2 carries them over the linen skirt.
    for (const side of [72, 288])
      addSkirt(f, tasset, {
        hem: 0.68,
        flare: 0.12,
        layer: 2,
        arc: [side - 44, side + 44],
        lengths: [0.8, 1, 1],
        lining: hide,
      });
    addSashEnds(f, -8, 0.14);
    f.both(() => {
      addArm(f, hide);
      addBracer(f, armour, 0.016);
      addHand(f, hide);
      addPauldron(f, armour, { size: 1.45, lames: 2, trim: gold, horns: 1 });
    });
    addCape(
      f,
      fabric({
        of: linen,
        fade: '#c89c58',
        trim: GOLD,
        band: teal,
        cm: [44, 120],
        borders: [9, 2],
        emblem: [0.38, 15],
      }),
      { hem: 0.28, width: 0.46, lining: plain(silk('#17505a')) },
    );
    asShield(f, () => {
      // Half widths of the shield from top to bottom, at even steps. Both the plate and its rim
      // are made from this list, so a change here reshapes the two together.
      const outline = [0.01, 0.22, 0.29, 0.28, 0.26, 0.23, 0.16, 0.01];
      f.add(
        plate(outline, 1.2, 0.09, 8),
        fabric({
          of: teal,
          trim: GOLD,
          band: brass,
          pattern: 'lattice',
          cm: [28, 120],
          borders: [0, 6],
          emblem: [0.42, 19],
        }),
        { at: [0, -0.08, 0], lining: hide },
      );
      f.add(plate([0.05, 0.05, 0.05, 0], 0.3, 0.004, 2), f.sash, { at: [0, -0.4, 0.088], turn: [7, 0, 0] });
      f.add(ball(0.085, 0.085, 0.04), gold, { at: [0, 0.016, 0.09] });
      f.add(block(0.1, 0.12, 0.04), hide, { at: [0, 0, 0.02] });
      f.add(crystal(0.042, 0.055, 0.03, 6), f.glow, { at: [0, 0.016, 0.125] });
      // Traces the plate's edge: heights fall from 0.52 to -0.68, which is the plate's height of
      // 1.2 centred on its offset of -0.08. Change either of those numbers and this formula must
      // follow. The return type keeps the points as triples instead of plain number arrays.
      const rim = outline.map((x, k): Triple => [x, 0.52 - (1.2 * k) / (outline.length - 1), 0]);
      // Half a turn about the upright axis carries the right edge to the left. This works because
      // the rim lies at z = 0, so it stays in the same plane.
      for (const turn of [0, 180])
        f.add(strand(rim, { widths: [0.022], columns: 4 }), gold, { turn: [0, turn, 0] });
    });
  },
};

/** The forge master: bare arms, a beard like embers, and a furnace door whose rim is still red. */
export const ORIK: Look = {
  build: { ...MASSIVE, waist: 0.235, hips: 0.215, limbs: 1.72, head: 1.2 },
  sash: '#c84820',
  glow: '#ff6a14',
  dress(f) {
    const [hide, iron, copper] = [leather('#6a3c28'), metal('#585862'), metal('#c08848')];
    const [fittings, dark, strap] = [plain(copper), plain(leather('#2e2426')), plain(hide)];
    const beard = hairPaint('#9c3416', '#f08424');
    // An SVG fragment painted onto the face. It refers to a filter `soft1` without defining it, so
    // the drawing it is put into has to provide one under that id.
    const marks =
      '<path d="M-10-120v62l10 12l10-12v-62M-34-112v44M34-112v44" fill="none" stroke="#7a2c1c" stroke-width="6" opacity=".7"/><ellipse cy="46" rx="13" ry="10" fill="#d85040" opacity=".4" filter="url(#soft1)"/>';
    // Kept in a constant because it is used twice: for the head and, through `complexion`, for the
    // arms. Their skin tones therefore stay alike.
    const face = {
      skin: '#d09468',
      iris: '#f08820',
      brows: '#8c2c14',
      open: 7,
      slant: 0,
      frown: 12,
      browWidth: 11,
      smile: 1,
      jaw: 1,
      marks,
    };
    const skin = addHead(f, face);
    const plates = rimmed(iron, copper);
    const tattoos = fabric({
      of: complexion(face),
      thread: silk('#6a2014'),
      pattern: 'stripes',
      cm: [14, 44],
      size: 128,
    });
    f.onHead(() => {
      addBeard(f, beard, 0.27, 1.35);
      f.add(hoop(0.03, 0.012, 10), fittings, { at: [0, -0.3, 0.162], turn: [80, 0, 0] });
      // The crest of hair runs over the crown from front to back. 38 - 26k gives 38, 12, -14, -40
      // and -66; the first two lie at direction 0, and the negative ones become positive angles at
      // direction 180, so the tufts stay evenly spaced.
      for (const k of range(5)) {
        const root = scalp([k < 2 ? 0 : 180, Math.abs(38 - 26 * k), -0.025]);
        // `multiplyScalar` and `add` change the vector they are called on. Without `clone`, the
        // root would move out to the tip, and the strand below would start in the wrong place.
        const tip = root.clone().multiplyScalar(1.75).add({ x: 0, y: 0.01, z: -0.05 });
        f.add(
          strand([root, root.clone().multiplyScalar(1.4), tip], {
            widths: [0.04, 0.036, 0],
            flat: 0.6,
            facing: [1, 0, 0],
            columns: 4,
            rows: 4,
          }),
          beard,
        );
      }
      f.both(() => f.add(hoop(0.016, 0.004, 8), fittings, { at: [0.096, -0.055, -0.005], turn: [0, 70, 0] }));
    });
    // The skin paint returned by `addHead` serves as the shirt, which is what makes the chest
    // bare.
    addShirt(f, skin);
    addWrap(
      f,
      fabric({ of: hide, fade: '#4a281c', trim: copper, cm: [76, 36], borders: [0, 0, 2], emblem: [0.6, 8] }),
      { top: [1.43, 1.4, 1.22, 1.2, 1.2], bottom: 1.08, lift: 0.014, rows: 8 },
    );
    // The line climbs over the shoulder at 90 degrees and goes on to 220, past the middle of the
    // back at 180. Together with its mirror image it therefore crosses there, at a height of about
    // 1.34.
    f.both(() =>
      addStrap(f, dark, {
        line: [
          [30, 1.38],
          [44, 1.47],
          [90, 1.505],
          [145, 1.45],
          [185, 1.32],
          [220, 1.18],
        ],
        width: 0.028,
        lift: 0.018,
      }),
    );
    addBelt(f, banded(leather('#2e2426'), copper), fittings, 1.8);
    addTrousers(f, fabric({ of: silk('#3e3236'), cm: [30, 60], folds: 3, size: 64 }), 0.026);
    addBoots(f, greave(iron, copper), plain(iron), 0.48);
    addSkirt(
      f,
      fabric({
        of: hide,
        fade: '#38201a',
        trim: copper,
        emblem: [0.5, 9],
        cm: [26, 64],
        borders: [4, 1.6],
      }),
      { hem: 0.44, flare: 0.08, layer: 1, arc: [-50, 50], lengths: [0.9, 1, 1], lining: dark },
    );
    // The scales start at 46 degrees and the apron ends at 50, so they overlap by 4 on each side
    // and no gap shows when seen from the front.
    addSkirt(f, fabric({ of: iron, trim: copper, pattern: 'scales', cm: [56, 36], borders: [2.5, 2] }), {
      hem: 0.7,
      flare: 0.1,
      arc: [46, 314],
      lining: dark,
    });
    addSashEnds(f, -62, 0.26);
    addPouch(f, strap, 120);
    f.both(() => {
      addArm(f, tattoos);
      addBracer(f, plates, 0.016);
      addHand(f, strap);
    });
    // Without `both`, this band goes on one arm alone, and `mirror` below puts the single pauldron
    // on the opposite side.
    f.onArm(() =>
      f.add(
        lathe(
          [
            [-0.13, 0.059],
            [-0.19, 0.059],
          ],
          { columns: 10, rows: 1 },
        ),
        f.sash,
      ),
    );
    f.mirror(() => addPauldron(f, plates, { size: 1.6, lames: 2, trim: fittings, horns: 3 }));
    asShield(f, () => {
      const door = fabric({ of: iron, trim: copper, cm: [40, 44], borders: [8], folds: 3 });
      // Turning by 90 about x points the axis forward, so the first profile number becomes depth:
      // the hub stands out by 0.08 and the edge lies at 0.
      f.add(
        lathe(
          [
            [0.08, 0.002],
            [0.07, 0.16],
            [0.04, 0.32],
            [0, 0.43],
          ],
          { columns: 24, repeat: 6 },
        ),
        door,
        { turn: [90, 0, 0], lining: dark },
      );
      // A thin disc closes the hollow back. Its radius of 0.42 stays just inside the door's 0.43.
      f.add(ball(0.42, 0.42, 0.006, 14), strap);
      f.add(hoop(0.435, 0.018, 28), f.glow);
      // At radius 0.3 the door's surface is about 0.044 deep, so a depth of 0.045 rests the ring
      // on it.
      f.add(hoop(0.3, 0.016, 24), f.sash, { at: [0, 0, 0.045] });
      f.add(ball(0.19, 0.19, 0.02, 14), f.glow, { at: [0, 0, 0.078] });
      f.add(hoop(0.2, 0.026, 18), fittings, { at: [0, 0, 0.075] });
      // The bars get shorter outwards to fit the round opening: at k = 0.5 the size is 0.1945, at
      // k = 1.5 it is 0.1505. Depth 0.1 keeps them in front of the embers at 0.078.
      for (const k of [-1.5, -0.5, 0.5, 1.5])
        f.add(block(0.013, 0.2 - 0.022 * k * k, 0.01), plain(iron), { at: [0.078 * k, 0, 0.1] });
      // The studs stand at radius 0.37, between the inner ring at 0.3 and the glowing rim at
      // 0.435.
      for (const k of range(8))
        f.add(crystal(0.028, 0.028, 0.05), fittings, { at: [0.37 * sin(45 * k), 0.37 * cos(45 * k), 0.03] });
    });
  },
};
