/*
 * Builds the hanging rock in two parts that end up in one coloured geometry. The ring table of the
 * chosen style is bent by noise into closed rings of points, which buildRingSurface joins and
 * narrows to a single tip; no summit is passed, so the surface stays open above. Ten downward
 * cones are then added around the flank through the same PieceList. Positions already contain
 * SKY_REALM_CENTER, so the result must not be moved there again.
 */
import { type BufferGeometry, Color, ConeGeometry, Vector3 } from 'three';
import { roundedSquareRadius, SKY_REALM_CENTER } from '#client/scenery/sky-realm/realm-places';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { placedAt } from '#client/scenery/sky-realm/shapes/piece-table';
import { buildRingSurface, type SurfacePoint } from '#client/scenery/sky-realm/shapes/ring-surface';
import {
  blend,
  type CliffStyle,
  rockColoursOf,
  WARM_ROCK,
} from '#client/scenery/sky-realm/shapes/rock-colours';
import { smoothNoise2D } from '#client/scenery/sky-realm/shapes/rock-noise';
import { clamp, clamp01 } from '#core/kernel/geometry';

/** Half the side of the rounded square, the height, and how far ridges stick out. */
type Ring = readonly [span: number, height: number, ridges: number];

/**
 * Rings must run from the highest to the lowest, because buildRingSurface derives the facing of
 * its triangles from that order.
 */
const SHAPES = {
  slate_cracked: {
    rings: [
      [71.8, -2.2, 1.2],
      [74.8, -7.5, 2.8],
      [72.2, -15, 4.2],
      [64, -24.5, 5],
      [50.5, -35.8, 4.8],
      [34, -47.2, 3.6],
      [18, -57.8, 2.4],
      [7.5, -66.2, 1.2],
    ] satisfies Ring[],
    ceiling: -1.1,
    wraps: 26,
    texturePerMetre: 0.068,
    spurSpan: 75.5,
  },
  qinglv: {
    rings: [
      [88, -4.2, 2.4],
      [98, -8.6, 4.8],
      [102, -15.5, 6.5],
      [90, -24.5, 7.5],
      [71, -35.5, 7],
      [48, -47, 5.5],
      [25, -57.5, 3.8],
      [9, -66, 1.8],
    ] satisfies Ring[],
    ceiling: -3.8,
    wraps: 16,
    texturePerMetre: 0.055,
    spurSpan: 91,
  },
};

const POINTS = 72;
/**
 * Must stay below the last ring, which noise can lower by 1.8: -66.2 - 1.8 = -68.
 */
const TIP = -73;
const SPURS = 10;

/** The rock below the battlefield, at its position in the scene. It has no top. */
export function createFloatingIslandUndersideGeo(style: CliffStyle = 'qinglv'): BufferGeometry {
  const shape = SHAPES[style] ?? SHAPES.qinglv;
  const colourAt = undersideColours(style);
  const rings = shape.rings.map(([span, height, ridges], e) =>
    Array.from({ length: POINTS + 1 }, (_, i): SurfacePoint => {
      // The modulo gives point 72 exactly the position of point 0, while its u below still reaches
      // the full number of wraps.
      const angle = (2 * Math.PI * (i % POINTS)) / POINTS;
      const cos = Math.cos(angle);
      const sin = Math.sin(angle);
      // Sampling the noise on a circle makes it meet itself after a full turn. The shift by `e`
      // gives neighbouring rings different bumps.
      const bump = smoothNoise2D(2.8 * cos + 0.43 * e, 2.8 * sin - 0.51 * e, 3) - 0.5;
      const ridge = 0.32 * Math.sin(8 * angle + 0.7 * e) + 1.8 * bump;
      const out = Math.max(2, roundedSquareRadius(span, angle) + ridge * ridges);
      // The top ring moves by 0.3 at most, so for qinglv it reaches -4.2 + 0.3 = -3.9 and stays
      // under the ceiling of -3.8.
      const y = Math.min(shape.ceiling, height + bump * (e === 0 ? 0.6 : 3.6));
      const at = new Vector3(SKY_REALM_CENTER.x + out * cos, y, SKY_REALM_CENTER.z + out * sin);
      return { at, uv: [(i / POINTS) * shape.wraps, y * shape.texturePerMetre], colour: colourAt(at) };
    }),
  );
  const tip = new Vector3(SKY_REALM_CENTER.x, TIP, SKY_REALM_CENTER.z);
  const rock = new PieceList(true);
  rock.add(buildRingSurface(rings, { tip: { at: tip, uv: [0, -4], colour: colourAt(tip) } }));
  const { spur, warmSpur } = rockColoursOf(style);
  for (let k = 0; k < SPURS; k += 1) {
    const angle = (2 * Math.PI * k) / SPURS + 0.18;
    const out = roundedSquareRadius(shape.spurSpan, angle);
    // Heights cycle through 26, 35 and 44. The cone is centred on its origin, so a height of 26
    // puts its wide end at -15 + 0.08 * 26 = -12.92 and its point at -38.92.
    const height = 26 + 9 * (k % 3);
    const cone = new ConeGeometry(11 + 4 * (k % 2), height, 10).rotateX(Math.PI);
    const x = SKY_REALM_CENTER.x + out * Math.cos(angle);
    const z = SKY_REALM_CENTER.z + out * Math.sin(angle);
    const tint = new Color(k === 1 || k === 8 ? warmSpur : spur);
    rock.add(cone, placedAt(x, -15 - 0.42 * height, z), tint);
  }
  return rock.build();
}

/** The green stone becomes sandier toward the red base and paler toward the blue one. */
function undersideColours(style: CliffStyle) {
  const { islandTop, islandMiddle, islandLow } = rockColoursOf(style);
  return ({ x, y, z }: Vector3): Color => {
    // Runs from 0 at the tip to 1 at y = -4; the colour pairs meet at 0.65, about y = -28.
    const up = clamp01((y - TIP) / 69);
    const stone =
      up > 0.65
        ? blend(islandMiddle, islandTop, (up - 0.65) / 0.35)
        : blend(islandLow, islandMiddle, up / 0.65);
    if (style === 'slate_cracked') return stone;
    const toRed = (x - SKY_REALM_CENTER.x - (z - SKY_REALM_CENTER.z)) / 180;
    // Changing `stone` in place is allowed because blend returns a fresh colour. At x + 90, z - 90
    // from the centre, toRed is 1 and the share 0.408 * up, capped at 0.38.
    if (toRed > 0.15) stone.lerp(new Color(WARM_ROCK.sand), clamp((toRed - 0.15) * 0.48 * up, 0, 0.38));
    if (toRed < -0.15) stone.lerp(new Color(WARM_ROCK.paleJade), clamp((-toRed - 0.15) * 0.42 * up, 0, 0.34));
    return stone;
  };
}
