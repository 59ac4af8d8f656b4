import { RESIDENTS } from '../villagers/residents';
import { bustBefore } from './hero-pictures';
import type { Tableau } from './tableau';

/** The faces of those who speak to the player in the open world. */
export function villagerPictures(): Tableau[] {
  return Object.entries(RESIDENTS).map(([model, { colors }]) => ({
    path: `world/people/${model}.webp`,
    width: 160,
    ...bustBefore(colors[3], { model, rim: '#ffe0b0', turn: 0, pixels: 384 }),
  }));
}
