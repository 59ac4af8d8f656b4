/**
 * Prepares a new record so that the script engine compiles fast code for it. Engines choose an object's
 * internal layout by the values seen so far. The first fraction in a field of whole numbers, or the first
 * object in place of a null, changes the layout and discards the compiled code that uses such records; for
 * units that is the whole simulation. This function briefly stores in every field the kinds of values it
 * may hold later, so that the layout is final from the start. No value is changed. Fields named in `counts`
 * always hold whole numbers. List optional fields as `undefined`, because records that gain them later in
 * different orders do not share a layout.
 */
export function fixRecordLayout<Shape extends object>(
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
