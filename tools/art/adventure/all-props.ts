import type { BufferGeometry } from 'three';
import { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { ARRIVALS } from './arrivals';
import { BONES } from './bones';
import { BUILDINGS } from './buildings';
import { CITY_WALLS } from './city-walls';
import { MOUNTAINS } from './mountains';
import { PLANTS } from './plants';
import type { Prop } from './prop-parts';
import { PROPS } from './props';

/** The props that only the open world has. */
export const REGION_PROPS: Readonly<Record<string, Prop>> = {
  ...PLANTS,
  ...BONES,
  ...BUILDINGS,
  ...ARRIVALS,
  ...CITY_WALLS,
  ...MOUNTAINS,
};

const shapes = new Map<string, BufferGeometry>();

/** The shape of a prop, used to trace the shadow that it casts. */
export function shapeOfProp(type: string): BufferGeometry {
  let shape = shapes.get(type);
  if (!shape) {
    const body = new FigureSculptor();
    const prop = REGION_PROPS[type] ?? (PROPS as Record<string, Prop>)[type];
    prop?.sculpt(body, new FigureSculptor());
    shape = body.build();
    shapes.set(type, shape);
  }
  return shape;
}
