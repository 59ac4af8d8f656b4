import { RESIDENTS } from '../villagers/residents';
import { bustBefore } from './hero-pictures';
import type { Tableau } from './tableau';

/** Portraits of the villagers who talk to players in the open world. */
export function villagerPictures(): Tableau[] {
  return Object.entries(RESIDENTS).map(([model, { colors }]) => ({
    path: `world/people/${model}.webp`,
    width: 160,
    ...bustBefore(colors[3], { model, rim: '#ffe0b0', turn: 0, pixels: 384 }),
  }));
}
