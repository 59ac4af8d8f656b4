/**
 * Holds the symbols of the inscriptions as SVG paths and draws one by its name. A symbol has a
 * filled path, an outline with its own line width, or both, and the fill is drawn first so that
 * the outline lies on top. The paths carry no colour: they take the text colour of whatever SVG
 * surrounds them, which must use the same square of 32 units.
 */
interface Glyph {
  filled?: string;
  outline?: readonly [path: string, width: number];
}

/**
 * Also serves as the start of longer paths. What is appended must begin with an absolute `M`, as
 * in `bastion` and `ward`, so that it is placed independently of where the shield ends.
 */
const SHIELD = 'M16 6l8 3v7q0 7-8 11-8-4-8-11V9z';

/**
 * Filled paths use the even-odd rule, so a shape inside another becomes a hole: the inner diamond
 * of `prism` and the small shield of `bastion` are cut out. Circles, as in `orb`, are arcs that
 * end 0.01 units beside their start and are then closed, because an arc that ends exactly where it
 * starts is not drawn.
 */
const GLYPHS: ReadonlyMap<string, Glyph> = new Map(
  Object.entries<Glyph>({
    blade: { filled: 'M25 7l-1 5-8 8 2 2-2 2-3-3-4 4-2-2 4-4-3-3 2-2 2 2 8-8z' },
    crescent: { filled: 'M18 7a9 9 0 1 0 7 13A8 8 0 0 1 18 7z' },
    flame: { filled: 'M16 5c1 5 7 8 7 14a7 7 0 0 1-14 0q0-4 3-6 0 3 2 3 2-4 2-11z' },
    prism: { filled: 'M16 5l9 11-9 11-9-11zm0 7-3 4 3 4 3-4z' },
    spear: { filled: 'M16 4l5 10-4 3v10h-2V17l-4-3z' },
    orb: { filled: 'M16 11a5 5 0 1 0 .01 0z', outline: ['M7 16a9 9 0 0 1 9-9m9 9a9 9 0 0 1-9 9', 1.6] },
    bastion: { filled: `${SHIELD}M16 11l4 1.5V16q0 3.5-4 5.5-4-2-4-5.5v-3.5z` },
    lotus: {
      filled: 'M16 6q6 8 0 15-6-7 0-15zM6 13q6 2 8 9-8-1-8-9zm20 0q-6 2-8 9 8-1 8-9zM11 23h10l-2 3h-6z',
    },
    gale: { outline: ['M7 12h11a3 3 0 1 0-3-3M7 16.5h18M9 21h11a3 3 0 1 1-3 3', 2.1] },
    shadow: { filled: 'M19 5 9 18h6l-2 9 10-13h-6z' },
    fang: { filled: 'M8 9h7l-3 16q-4-7-4-16zm9 0h7q0 9-4 16z' },
    spring: { outline: ['M16 6c3 5 7 8 7 13a7 7 0 0 1-14 0c0-5 4-8 7-13zm-3 13a3 3 0 0 0 3 3', 2] },
    vortex: { outline: ['M24 16a8 8 0 1 0-8 8m-4-8a4 4 0 1 1 4 4', 2.1] },
    chalice: { filled: 'M9 7h14q0 10-6 11v5h4v2H11v-2h4v-5Q9 17 9 7z' },
    jade: { filled: 'M16 6l9 5v10l-9 5-9-5V11zm0 6a4 4 0 1 0 .01 0z' },
    bell: { filled: 'M16 6q7 1 6 12l3 4H7l3-4Q9 7 16 6zm-3 17h6a3 3 0 0 1-6 0z' },
    talon: { filled: 'M11 7h10q6 7 3 16l-4-9-4 13-4-13-4 9Q5 14 11 7z' },
    eye: { filled: 'M16 13a3 3 0 1 0 .01 0z', outline: ['M6 16q10-13 20 0-10 13-20 0z', 2] },
    void: { outline: ['M16 6l10 10-10 10L6 16zm0 6 4 4-4 4-4-4z', 2] },
    hourglass: { filled: 'M9 7h14q0 6-5 9 5 3 5 9H9q0-6 5-9-5-3-5-9z' },
    scroll: { outline: ['M9 7h14v18H9zm4 5h6m-6 4h6m-6 4h4', 1.9] },
    scales: { outline: ['M16 7v18m-4 0h8M9 10h14M9 10l-3 8h6zm14 0-3 8h6z', 1.8] },
    aegis: { filled: SHIELD },
    ward: { outline: [`${SHIELD}M16 12v8m-4-4h8`, 2] },
  }),
);

/** Draws the symbol in the current colour, in a square of 32 units. */
export function InscriptionGlyph({ glyph }: { glyph: string }) {
  // An unknown name falls back to an empty object, so nothing is drawn and the gem stays without a
  // symbol.
  const { filled, outline } = GLYPHS.get(glyph) ?? {};
  return (
    <>
      {filled && <path d={filled} fill="currentColor" fillRule="evenodd" />}
      {outline && (
        <path
          d={outline[0]}
          fill="none"
          stroke="currentColor"
          strokeWidth={outline[1]}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      )}
    </>
  );
}
