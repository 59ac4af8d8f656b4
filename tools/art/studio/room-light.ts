import { PMREMGenerator, WebGLRenderer } from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { EDGES, encodeRadiance } from '#client/render/room-light';
import { encodeBase64 } from '#core/kernel/base64';

/**
 * The 3D library prepares six levels of gloss. Each of ours is a blend of them, chosen so that interpolation
 * between two of ours comes closest to theirs.
 */
const BLENDS = [
  [0.53, 1.08, -0.68, -0.09, 0.24, -0.08],
  [-0.05, 0.29, 0.83, 0.1, -0.24, 0.08],
  [0.01, -0.05, -0.01, 0.58, 0.69, -0.22],
  [0, 0, 0, 0, 0, 1],
];

interface Face {
  edge: number;
  radiance: Float32Array;
}

/** The reflections of a room with soft lamps, for each level and face. */
export function photographRoom(): string {
  const renderer = new WebGLRenderer();
  const { texture } = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04);
  const gl = renderer.getContext() as WebGL2RenderingContext;
  const { __webglTexture } = renderer.properties.get(texture) as { __webglTexture: WebGLTexture };
  gl.bindFramebuffer(gl.READ_FRAMEBUFFER, gl.createFramebuffer());
  const levels = texture.mipmaps!.map(({ width: edge }, level) =>
    Array.from({ length: 6 }, (_, face): Face => {
      const target = gl.TEXTURE_CUBE_MAP_POSITIVE_X + face;
      gl.framebufferTexture2D(gl.READ_FRAMEBUFFER, gl.COLOR_ATTACHMENT0, target, __webglTexture, level);
      const pixels = new Float32Array(edge * edge * 4);
      gl.readPixels(0, 0, edge, edge, gl.RGBA, gl.FLOAT, pixels);
      // The room is grey, so a single channel is enough.
      return { edge, radiance: pixels.filter((_, index) => index % 4 === 0) };
    }),
  );
  const bytes = EDGES.flatMap((edge, level) =>
    // Textures that were not rendered into a cube map are looked up mirrored.
    [1, 0, 2, 3, 4, 5].flatMap((face) =>
      Array.from({ length: edge * edge }, (_, at) => {
        const across = 1 - ((at % edge) + 0.5) / edge;
        const up = (Math.floor(at / edge) + 0.5) / edge;
        const blend = BLENDS[level]!.reduce(
          (sum, share, source) =>
            sum + (share && share * meanAround(levels[source]![face]!, across, up, edge)),
          0,
        );
        return encodeRadiance(blend);
      }),
    ),
  );
  return encodeBase64(bytes);
}

/** The average over one texel of the coarser grid. */
function meanAround(face: Face, across: number, up: number, edge: number): number {
  const looks = Math.max(1, face.edge / edge);
  let sum = 0;
  for (let row = 0; row < looks; row += 1) {
    for (let column = 0; column < looks; column += 1) {
      const x = across + ((column + 0.5) / looks - 0.5) / edge;
      const y = up + ((row + 0.5) / looks - 0.5) / edge;
      sum += lookUp(face, x, y);
    }
  }
  return sum / looks ** 2;
}

function lookUp({ edge, radiance }: Face, x: number, y: number): number {
  const place = (share: number) => Math.min(edge - 1, Math.max(0, share * edge - 0.5));
  const [left, low] = [Math.floor(place(x)), Math.floor(place(y))];
  const [right, high] = [Math.min(left + 1, edge - 1), Math.min(low + 1, edge - 1)];
  const [aside, above] = [place(x) - left, place(y) - low];
  const row = (at: number) =>
    radiance[at * edge + left]! * (1 - aside) + radiance[at * edge + right]! * aside;
  return row(low) * (1 - above) + row(high) * above;
}
