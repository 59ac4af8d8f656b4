import { MeshoptSimplifier } from 'meshoptimizer';
import sharp from 'sharp';
import { Quaternion, Vector3 } from 'three';
import { HAND_BONE } from '#client/units/weapons/hand-frame';
import type { Joint, Model, ModelClip, ModelPart } from '../files/glb-writer';

/** Share of the triangles that is left. Small parts keep more of theirs. */
const KEPT = { large: 0.3, small: 0.6 };
const SMALL_PART = 1500;
/** How far a surface may move, as a share of the model's size. */
const MOST_ERROR = 0.02;
const HANDS = Object.values(HAND_BONE);
const KEPT_FRAMES = 0.44;
const TEXTURE_SIZE = 512;
/** No battle plays this clip. */
const ENTRANCE = 'showcase';
/**
 * Differences of normals, texture coordinates, shades and anchors count as much as this distance in metres. An
 * anchor is the mean place of the bones that a vertex follows. Without it, layers of cloth would cut through
 * each other in a stride.
 */
const WEIGHTS = [...Array(3).fill(0.25), ...Array(2).fill(1.5), 0.4, ...Array(3).fill(6)];

/**
 * The same hero with a third of the triangles, a smaller texture and fewer frames in his clips, for devices
 * on which he is small anyway.
 */
export async function lightened(model: Model): Promise<Model> {
  await MeshoptSimplifier.ready;
  const { base, orm } = model.textures!;
  const [smallBase, smallOrm] = await Promise.all([
    sharp(base).resize(TEXTURE_SIZE).webp({ quality: 64, smartSubsample: true }).toBuffer(),
    sharp(orm)
      .resize(TEXTURE_SIZE / 2)
      .webp({ quality: 60 })
      .toBuffer(),
  ]);
  return {
    ...model,
    parts: model.parts.map((part) => simplify(part, model.joints)),
    textures: { base: smallBase, orm: smallOrm },
    clips: thinOut(model.clips.filter(({ name }) => name !== ENTRANCE)),
  };
}

/** Clips that share their tracks still do so afterwards. */
function thinOut(clips: readonly ModelClip[]): ModelClip[] {
  const done = new Map<ModelClip['tracks'], ModelClip['tracks']>();
  return clips.map((clip) => {
    const tracks =
      done.get(clip.tracks) ??
      clip.tracks.map((track) => ({ ...track, values: thinned(track.values, track.path === 'rotation') }));
    done.set(clip.tracks, tracks);
    return { ...clip, tracks };
  });
}

function thinned(values: readonly number[], isRotation: boolean): number[] {
  const size = isRotation ? 4 : 3;
  const last = values.length / size - 1;
  const steps = Math.ceil(KEPT_FRAMES * last);
  return Array.from({ length: steps + 1 }, (_, step) => {
    const at = (last * step) / steps;
    const [before, after] = [Math.floor(at), Math.ceil(at)].map((frame) => size * frame) as [number, number];
    if (!isRotation)
      return new Vector3()
        .fromArray(values, before)
        .lerp(new Vector3().fromArray(values, after), at % 1)
        .toArray();
    return new Quaternion()
      .fromArray(values, before)
      .slerp(new Quaternion().fromArray(values, after), at % 1)
      .toArray();
  }).flat();
}

function simplify(part: ModelPart, bones: readonly Joint[]): ModelPart {
  const { positions, normals, uvs, colors, joints, weights, indices } = part;
  const vertices = [...Array(positions.length / 3).keys()];
  const holdsOf = (vertex: number) =>
    [0, 1, 2, 3].map((k) => ({ bone: bones[joints[4 * vertex + k]!]!, weight: weights[4 * vertex + k]! }));
  const anchorOf = (vertex: number) =>
    holdsOf(vertex).reduce(
      (sum, { bone, weight }) => sum.addScaledVector(bone.position, weight),
      new Vector3(),
    );
  // Hands stay as they are, because weapons are fitted to their measures.
  const isOfHand = (vertex: number) =>
    holdsOf(vertex).some(({ bone, weight }) => weight > 0.2 && HANDS.some((hand) => hand.test(bone.name)));
  const looks = vertices.flatMap((vertex) => [
    ...normals.slice(3 * vertex, 3 * vertex + 3),
    ...uvs.slice(2 * vertex, 2 * vertex + 2),
    colors[4 * vertex]!,
    ...anchorOf(vertex).toArray(),
  ]);
  const share = indices.length / 3 > SMALL_PART ? KEPT.large : KEPT.small;
  const [kept] = MeshoptSimplifier.simplifyWithAttributes(
    new Uint32Array(indices),
    new Float32Array(positions),
    3,
    new Float32Array(looks),
    WEIGHTS.length,
    WEIGHTS,
    Uint8Array.from(vertices, (vertex) => Number(isOfHand(vertex))),
    3 * Math.round((share * indices.length) / 3),
    MOST_ERROR,
  );
  return pick(part, [...kept]);
}

/** Drops the vertices that no triangle uses. */
function pick(part: ModelPart, indices: readonly number[]): ModelPart {
  const used = [...new Set(indices)];
  const places = new Map(used.map((vertex, place) => [vertex, place]));
  const of = (values: number[], size: number) =>
    used.flatMap((vertex) => values.slice(size * vertex, size * vertex + size));
  return {
    ...part,
    positions: of(part.positions, 3),
    normals: of(part.normals, 3),
    uvs: of(part.uvs, 2),
    colors: of(part.colors, 4),
    joints: of(part.joints, 4),
    weights: of(part.weights, 4),
    indices: indices.map((vertex) => places.get(vertex)!),
  };
}
