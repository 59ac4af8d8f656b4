import type { Gesture } from '../heroes/clips/pose';
import type { Face } from '../heroes/face';
import { type Build, Figure } from '../heroes/figure';
import {
  addArm,
  addBoots,
  addHand,
  addLapels,
  addShirt,
  addSkirt,
  addSleeve,
  addTrousers,
  addWrap,
} from '../heroes/garments';
import { addHead, addScalp } from '../heroes/head';
import type { Paint } from '../modelling/atlas';
import { fabric, hairPaint, leather, plain, silk } from '../modelling/fabrics';

/** A person of the open world who never fights. */
export interface Villager {
  build: Build;
  /** Relative to the common height. */
  size?: number;
  face: Partial<Face>;
  hair: string;
  /** Colours of the robe, its trim, the shirt below it, and the belt. */
  colors: readonly [robe: string, trim: string, shirt: string, girdle: string];
  pattern?: 'clouds' | 'lattice' | 'stars' | 'waves';
  /** Height of the robe's hem. */
  hem: number;
  /** Length of the sleeves along the arm, and how far they hang down; absent for bare arms. */
  sleeves?: readonly [length: number, drape: number];
  stance: Gesture;
  /** Shaped relative to the head. */
  headdress(f: VillagerFigure, hair: Paint): void;
  /** Adds the tools and loads of the villager's trade. */
  belongings?(f: VillagerFigure): void;
}

export class VillagerFigure extends Figure {
  constructor(build: Build) {
    super(build, false);
  }

  /** Villagers hold parts of their own model, so their hands are shaped around them. */
  override get isHandGripping(): boolean {
    return false;
  }

  /** For things held in the right fist: it is the origin, and they point along +z. */
  inRightHand(shape: () => void): void {
    this.mirror(() => this.inLeftHand(shape));
  }

  inLeftHand(shape: () => void): void {
    this.onHand(() => this.within({ at: [0, -0.1, 0] }, shape));
  }
}

const PLAIN_FACE: Face = {
  skin: '#f0c8a4',
  iris: '#5a3c28',
  brows: '#2a2020',
  open: 9,
  slant: 2,
  frown: 1,
  browWidth: 5,
  smile: 3,
  jaw: 0.4,
};

export function dressVillager(villager: Villager): VillagerFigure {
  const { build, face, colors, pattern, hem, sleeves } = villager;
  const f = new VillagerFigure(build);
  const [robe, trim, shirt, girdle] = colors;
  const hair = hairPaint(villager.hair);
  const skin = addHead(f, { ...PLAIN_FACE, brows: villager.hair, ...face });
  f.onHead(() => {
    addScalp(f, hair);
    villager.headdress(f, hair);
  });
  const cloth = (cm: readonly [number, number], size: number) =>
    fabric({ of: silk(robe), trim: silk(trim), pattern, cm, borders: [4, 2], folds: 3, size });
  const lining = plain(silk(shirt));
  addShirt(f, plain(silk(robe)));
  addLapels(f, plain(silk(trim)), 0.026);
  addSkirt(f, cloth([62, 80], 256), { hem, flare: 0.1, arc: [6, 354], pleats: 5, lining });
  addWrap(f, fabric({ of: silk(girdle), trim: silk(trim), cm: [45, 12], borders: [1, 0, 1], size: 64 }), {
    top: 1.17,
    bottom: 1.05,
    lift: 0.034,
    rows: 3,
  });
  addTrousers(f, lining, 0.02);
  addBoots(f, plain(silk('#d8d0c0')), plain(leather('#2c2420')), 0.4);
  f.both(() => {
    addArm(f, skin);
    if (sleeves) addSleeve(f, cloth([40, 54], 128), { length: sleeves[0], drape: sleeves[1], lining });
    addHand(f, skin);
  });
  villager.belongings?.(f);
  return f;
}
