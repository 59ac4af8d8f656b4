import type { PitType } from '#client/director/director-records';
import { MAP_EXTENT } from '#client/platform/scene-coordinates';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { TextPair } from '#shared/text/text-pair';

export interface Pit extends Vec2 {
  type: PitType;
  names: TextPair;
}

/** Slightly off the centres of the pits, so that their entrances are visible. On the classic map. */
const PITS: readonly Pit[] = [
  { type: 'dragon', x: 9960, y: 4220, names: ['元素灵龙', 'Dragon'] },
  { type: 'baron', x: 4910, y: 10650, names: ['九渊大龙', 'Abyssal Dragon'] },
];

/** Smaller maps are scaled versions of the classic one, and have only some of its pits or none. */
export function pitsOf({ pits, width }: Pick<MapLayout, 'pits' | 'width'>): Pit[] {
  const scale = width / MAP_EXTENT;
  return PITS.filter(({ type }) => pits.some(({ id }) => id === `pit_${type}`)).map((pit) => ({
    ...pit,
    x: pit.x * scale,
    y: pit.y * scale,
  }));
}
