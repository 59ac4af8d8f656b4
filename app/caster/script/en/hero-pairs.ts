import type { CasterScript } from '#app/caster/script/script';

/** Keyed by both hero ids in alphabetical order. */
export const HERO_PAIR_LINES: CasterScript['pairLines'] = new Map(
  Object.entries({
    'pk_jianxian|vagner': {
      rival: ['Sword against fire! Xuanxiao wants in, and Vagner wants him standing in a burning ring!'],
      ally: ['Xuanxiao at the front, Vagner behind him, steel and fire! Where do you even run?'],
    },
    'lyra|pk_jianxian': {
      rival: [
        'The biggest sword in the game against the softest thread! Who do you trust, Xuanxiao or Lyra?',
      ],
      ally: ["Xuanxiao takes the hits, and Lyra's shield is there before they land! What a duo!"],
    },
    'lyra|vagner': {
      rival: ['Starlight and furnace! Vagner closes the road, and Lyra weaves a way out!'],
      ally: ["Vagner drags them in, Lyra's net snaps shut! That should be illegal!"],
    },
  }),
);
