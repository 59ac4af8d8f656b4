/**
 * Script engines lay out records by the values they have seen. The first fraction in a field that so far held whole
 * numbers, or the first object in place of a null, changes the layout of all such records and throws away the compiled
 * code that reads them: for units that is the whole simulation, anew for each of their fields.
 *
 * This lets every field of a fresh record hold once what it may come to hold, so that the layout is final from the
 * start. It changes no value. The numbers named in `counts` stay whole. List optional fields as `undefined`: records
 * that get them later, each in its own order, have no common layout at all.
 */
export function settleShape<Shape extends object>(
  record: Shape,
  counts: readonly (keyof NoInfer<Shape>)[] = [],
): Shape {
  for (const key in record) {
    const value = record[key];
    if (typeof value === 'function' || (typeof value === 'object' && value !== null)) continue;
    record[key] = (counts.includes(key) ? ~Number(value) : A_FRACTION) as never;
    record[key] = value;
  }
  return record;
}

const A_FRACTION = 0.5;
