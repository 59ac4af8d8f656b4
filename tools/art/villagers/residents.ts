/*
 * Describes the open world's people as a table from model id to build, face, colours, stance and
 * belongings. The entries are mostly data; their functions run only when dressVillager builds a
 * figure. It calls headdress within the head's frame, after the scalp, and belongings last, over
 * the finished clothes. The key becomes the name under which the model is published, and the names
 * given on the command line are compared with it.
 */
import type { ArmPose, Gesture } from '../heroes/clips/pose';
import { GRACEFUL, LITHE, MASSIVE, STRONG } from '../heroes/figure';
import { addPauldron, addWrap } from '../heroes/garments';
import { addBeard, addHair, addLongHair, addTopknot } from '../heroes/head';
import { fabric, leather, metal, plain, silk } from '../modelling/fabrics';
import {
  addArmillary,
  addBasket,
  addBun,
  addCap,
  addGourd,
  addHammer,
  addHelmet,
  addLedger,
  addPack,
  addSlungSword,
  addSpear,
  addStrawHat,
  addWalkingStaff,
  addWhisk,
} from './belongings';
import type { Villager } from './villager';

/**
 * For a pole in the right fist. The elder, the watch captain and the wanderer share it, so a
 * change moves all three.
 */
const STAFF: ArmPose = [42, -36, 0.76, 30, 86];
/**
 * Holds out the left hand with something in it, as the alchemist and the merchant do.
 */
const OFFERED: ArmPose = [24, -42, 0.7, 60, 76];
const BEHIND: ArmPose = [-150, -62, 0.86, 0, 10];
/**
 * The base of every stance in the table. Entries spread it and then name what differs. A field
 * named again is replaced as a whole, so a new body needs all three of its numbers.
 */
const AT_EASE: Gesture = {
  body: [0, -8, -2],
  head: [2, 4, 2],
  leftFoot: [0.07, 0, 0.12, 8],
  rightFoot: [0.02, 0, -0.04, 0],
};
/**
 * Keeps the feet of AT_EASE, but lowers the figure and bends it forward.
 */
const STOOPED: Gesture = { ...AT_EASE, shift: [0, -0.06, -0.03], body: [17, -4, 0], head: [8, 4, 0] };
/**
 * SVG strokes laid over the face of the elder and the sage. Apart from the lines across the
 * forehead, they come in pairs mirrored at x = 0, the middle of the face, so a change on one side
 * needs its counterpart.
 */
const WRINKLES =
  '<path d="M-34-62Q0-68 34-62M-28-52Q0-57 28-52M60 14l12-5M60 18l13 1M-60 14l-12-5M-60 18l-13 1M22 54Q34 66 32 84M-22 54Q-34 66-32 84" stroke="#8a4c3c" stroke-width="1.6" fill="none" opacity=".6"/>';
const brass = plain(metal('#c89a48'));

/**
 * Fields that are left out have a meaning: without a size the figure keeps the common height, and
 * without sleeves the arms are bare, as for the smith.
 */
export const RESIDENTS: Readonly<Record<string, Villager>> = {
  npc_village_elder: {
    build: { ...LITHE, shoulders: 0.18 },
    size: 0.94,
    face: { marks: WRINKLES, open: 7, smile: 5, browWidth: 8 },
    hair: '#d8d4cc',
    colors: ['#7c6444', '#c8b084', '#e4dcc8', '#4c5c44'],
    hem: 0.2,
    sleeves: [0.5, 0.16],
    stance: { ...STOOPED, right: STAFF, left: BEHIND },
    // The paint passed in is made from the entry's own hair colour, so topknot and beard match the
    // scalp.
    headdress(f, hair) {
      addTopknot(f, hair, plain(leather('#5c4430')));
      addBeard(f, hair, 0.24, 0.9);
    },
    belongings: (f) => f.inRightHand(() => addWalkingStaff(f)),
  },
  npc_alchemist: {
    build: GRACEFUL,
    size: 0.95,
    face: { rouge: '#c05058', open: 11, browWidth: 2.6, jaw: 0.05, smile: 4 },
    hair: '#2c2024',
    colors: ['#d4e4cc', '#4c8c64', '#f4f0e4', '#4c8c64'],
    hem: 0.12,
    sleeves: [0.46, 0.14],
    stance: { ...AT_EASE, right: [50, -70, 0.9, 20, 20], left: OFFERED },
    headdress(f, hair) {
      addHair(f, hair, { fringe: 'parted', sidelocks: 0.15 });
      addBun(f, hair, plain(silk('#5cac7c')));
    },
    // The basket finds its own place on the back, whereas the gourd needs the frame of the hand.
    belongings(f) {
      addBasket(f);
      f.inLeftHand(() => addGourd(f));
    },
  },
  npc_sage: {
    build: LITHE,
    face: { marks: WRINKLES, open: 8, browWidth: 8 },
    hair: '#f0eee8',
    colors: ['#e8ecf0', '#3c6c9c', '#c8d8e8', '#3c6c9c'],
    pattern: 'clouds',
    hem: 0.08,
    sleeves: [0.5, 0.28],
    stance: { ...AT_EASE, right: [20, -40, 0.62, -40, 70], left: BEHIND },
    headdress(f, hair) {
      // Slightly taller than the default of 0.07: the top rises from 0.215 to 0.22.
      addCap(f, plain(silk('#24486c')), 0.075);
      addBeard(f, hair, 0.42, 0.7);
    },
    belongings: (f) => f.inRightHand(() => addWhisk(f)),
  },
  npc_merchant: {
    build: { ...MASSIVE, shoulders: 0.235, limbs: 1.15, waist: 0.215, chest: 0.215 },
    size: 0.93,
    face: { open: 8, smile: 8, jaw: 0.8 },
    hair: '#282024',
    colors: ['#7c3464', '#dcb060', '#f0e4d0', '#2c2430'],
    pattern: 'lattice',
    hem: 0.16,
    sleeves: [0.5, 0.18],
    stance: { ...AT_EASE, body: [-4, -8, 0], right: [30, -46, 0.66, -30, 40], left: OFFERED },
    headdress(f, hair) {
      // Without a height, the cap keeps its default of 0.07.
      addCap(
        f,
        fabric({ of: silk('#241c28'), trim: metal('#dcb060'), cm: [30, 12], borders: [2.5], size: 64 }),
      );
      addBeard(f, hair, 0.07, 0.3);
    },
    belongings: (f) => f.inLeftHand(() => addLedger(f)),
  },
  npc_smith: {
    build: STRONG,
    face: { skin: '#d09c74', open: 8, frown: 6, browWidth: 9, smile: 1, jaw: 0.9 },
    hair: '#241c1c',
    colors: ['#5c5048', '#8c6c4c', '#3c3430', '#3c2c24'],
    hem: 0.62,
    stance: {
      ...AT_EASE,
      leftFoot: [0.12, 0, 0.1, 0],
      rightFoot: [0.1, 0, -0.08, 0],
      right: [40, -42, 0.62, -30, 140],
      left: [-70, -100, 0.6, 180, 0],
    },
    headdress(f, hair) {
      addTopknot(f, hair, plain(silk('#8c3424')));
      addBeard(f, hair, 0.1, 1);
    },
    // The apron reaches from above the belt down to 0.9, so it has to pass over it. Its lift of
    // 0.045 is therefore greater than the 0.034 that dressVillager gives the belt. The four values
    // of top make it higher in some places than in others.
    belongings(f) {
      // The apron.
      addWrap(
        f,
        fabric({
          of: leather('#7c5030'),
          trim: leather('#4c3020'),
          cm: [40, 70],
          borders: [2, 2],
          size: 128,
        }),
        {
          top: [1.42, 1.36, 1.2, 1.16],
          bottom: 0.9,
          lift: 0.045,
          rows: 6,
        },
      );
      f.inRightHand(() => addHammer(f));
    },
  },
  npc_swordsman: {
    build: LITHE,
    face: { open: 8.5, slant: 5, frown: 6 },
    hair: '#20242c',
    colors: ['#3c8088', '#d8e4e4', '#eef2f0', '#24404c'],
    pattern: 'waves',
    hem: 0.24,
    sleeves: [0.48, 0.1],
    stance: { ...AT_EASE, right: [-34, -34, 0.6, 10, 60], left: BEHIND },
    headdress(f, hair) {
      addHair(f, hair, { fringe: 'swept', sidelocks: 0.2 });
      addTopknot(f, hair, plain(metal('#b8c8d0')));
    },
    belongings: addSlungSword,
  },
  npc_stargazer: {
    build: GRACEFUL,
    face: { rouge: '#a84870', open: 11.5, iris: '#4860b0', browWidth: 2.6, jaw: 0 },
    hair: '#2c2c44',
    colors: ['#30387c', '#d8c078', '#b8b4e0', '#d8c078'],
    pattern: 'stars',
    hem: 0.08,
    sleeves: [0.48, 0.24],
    stance: { ...AT_EASE, head: [-12, 4, 4], right: [50, -70, 0.9, 20, 20], left: [30, -26, 0.74, 80, 80] },
    // Three pieces make up this hairstyle: the hair around the face, the long hair and the bun,
    // whose pin is of the same brass colour as her instrument.
    headdress(f, hair) {
      addHair(f, hair, { fringe: 'parted', sidelocks: 0.26 });
      addLongHair(f, hair, 0.55);
      addBun(f, hair, brass);
    },
    belongings: (f) => f.inLeftHand(() => addArmillary(f)),
  },
  npc_watch_captain: {
    build: STRONG,
    size: 1.03,
    face: {
      skin: '#d8a880',
      open: 8,
      frown: 9,
      browWidth: 8,
      smile: -1,
      jaw: 0.9,
      marks: '<path d="M30-30L52 40" stroke="#a8584c" stroke-width="3" opacity=".7"/>',
    },
    hair: '#2c2424',
    colors: ['#7c2c24', '#8c8478', '#3c3434', '#2c2420'],
    hem: 0.5,
    sleeves: [0.3, 0.04],
    stance: { ...AT_EASE, right: STAFF, left: [-70, -100, 0.6, 180, 0] },
    headdress: addHelmet,
    belongings(f) {
      // One paint for the body armour and both shoulders, so that their scales match.
      const scales = fabric({
        of: metal('#7c7c84'),
        trim: leather('#4c3020'),
        pattern: 'scales',
        cm: [50, 40],
        borders: [2, 0, 2],
        size: 128,
      });
      // The lift of 0.026 stays below the belt's 0.034. Where the two overlap, between 1.12 and
      // 1.17, the belt therefore lies outside the armour.
      addWrap(f, scales, { top: [1.46, 1.5, 1.49, 1.51], bottom: 1.12, lift: 0.026, rows: 7 });
      f.both(() => addPauldron(f, scales, { size: 1, lames: 1, trim: plain(leather('#4c3020')) }));
      // The spear is held at its middle, in the same arm pose as the walking staffs.
      f.inRightHand(() => addSpear(f));
    },
  },
  npc_wanderer: {
    build: LITHE,
    face: { skin: '#d8a880', open: 7.5, smile: 5 },
    hair: '#4c4440',
    colors: ['#5c7468', '#a89468', '#d8ccb0', '#7c4c30'],
    hem: 0.34,
    sleeves: [0.46, 0.06],
    stance: { ...AT_EASE, body: [8, -8, 0], right: STAFF, left: [50, -70, 0.9, 20, 20] },
    // The wide hat takes the place of a hairstyle; only the scalp from dressVillager lies beneath
    // it.
    headdress(f, hair) {
      addStrawHat(f);
      addBeard(f, hair, 0.08, 0.5);
    },
    // The pack goes on the back by itself; only the staff needs the frame of the right hand.
    belongings(f) {
      addPack(f);
      f.inRightHand(() => addWalkingStaff(f));
    },
  },
};
