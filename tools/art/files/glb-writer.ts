import { type Accessor, Document, type Node, NodeIO, type TypedArray } from '@gltf-transform/core';
import { EXTMeshoptCompression, EXTTextureWebP, KHRMeshQuantization } from '@gltf-transform/extensions';
import { MeshoptEncoder } from 'meshoptimizer';
import { Color, Matrix4, Quaternion, Vector3 } from 'three';

/** A bone at rest, in the model's frame. Parents come before their children. */
export interface Joint {
  name: string;
  parent: string | null;
  position: Vector3;
  rotation: Quaternion;
}

export interface ModelMaterial {
  name: string;
  /** Multiplied with the texture. */
  color?: string;
  emissive?: string;
  /** Whatever is transparent in the texture is not drawn. */
  isCutOut?: boolean;
}

/** Flat lists; each vertex has four colour channels, joints and weights. */
export interface ModelPart {
  /** Defaults to the name of the material. */
  name?: string;
  material: ModelMaterial;
  positions: number[];
  normals: number[];
  uvs: number[];
  /** A second pair of texture coordinates for each vertex, between 0 and 1. */
  uv1s?: number[];
  colors: number[];
  joints: number[];
  weights: number[];
  indices: number[];
  /** The part of a split model rotates and scales around this point; its positions are relative to it. */
  pivot?: readonly [number, number, number];
}

/**
 * Evenly spaced frames; values are relative to the parent bone. Clips may share their tracks. The bones of a
 * split model are its parts, and "body", which contains them all.
 */
export interface ModelClip {
  name: string;
  duration: number;
  tracks: { bone: string; path: 'rotation' | 'translation' | 'scale'; values: number[] }[];
}

export interface Model {
  name: string;
  parts: ModelPart[];
  /** WebP textures shared by all parts: one for colour, one for occlusion, roughness and metalness. */
  textures?: { base: Uint8Array; orm?: Uint8Array };
  /** Empty for a rigid model. */
  joints: Joint[];
  clips: ModelClip[];
  /**
   * Each part becomes a separate mesh named like its material, because map parts are identified by their
   * names.
   */
  isSplit?: boolean;
  /** Empty nodes, positioned relative to the model. */
  sockets: { name: string; parent: string | null; position: Vector3 }[];
}

/** Positions are rounded to this fraction of a metre, which halves their size in the file. */
const GRAIN = 4096;

/** A compressed binary glTF file. The same model always gives the same bytes. */
export async function writeGlb(model: Model): Promise<Uint8Array> {
  const document = new Document();
  document.createBuffer();
  document.createExtension(KHRMeshQuantization).setRequired(true);
  const compression = document.createExtension(EXTMeshoptCompression).setRequired(true);
  compression.setEncoderOptions({ method: EXTMeshoptCompression.EncoderMethod.FILTER });
  const scene = document.createScene(model.name);
  const body = document.createNode('body');
  scene.addChild(body);
  const rests = new Map<string | null, Matrix4>();
  const nodes = new Map<string | null, Node>([['body', body]]);
  if (model.isSplit) {
    for (const part of model.parts) {
      const { name = part.material.name, pivot = [0, 0, 0] } = part;
      const node = document.createNode(name).setMesh(writeMesh(document, { ...model, parts: [part] }));
      body.addChild(node.setTranslation([...pivot]));
      nodes.set(name, node);
    }
  } else body.setMesh(writeMesh(document, model));

  for (const one of [...model.joints, ...model.sockets]) {
    const rotation = 'rotation' in one ? one.rotation : new Quaternion();
    const rest = new Matrix4().compose(one.position, rotation as Quaternion, new Vector3(1, 1, 1));
    const local = (rests.get(one.parent)?.clone().invert() ?? new Matrix4()).multiply(rest);
    const node = document
      .createNode(one.name)
      .setTranslation(new Vector3().setFromMatrixPosition(local).toArray())
      .setRotation(new Quaternion().setFromRotationMatrix(local).toArray());
    (nodes.get(one.parent) ?? scene).addChild(node);
    rests.set(one.name, rest);
    nodes.set(one.name, node);
  }
  if (model.joints.length > 0) {
    const inverses = model.joints.flatMap(({ name }) => rests.get(name)!.clone().invert().toArray());
    const skin = document
      .createSkin()
      .setInverseBindMatrices(accessor(document, 'MAT4', new Float32Array(inverses)));
    for (const { name } of model.joints) skin.addJoint(nodes.get(name)!);
    body.setSkin(skin);
  }
  writeClips(document, model.clips, nodes);

  await MeshoptEncoder.ready;
  return new NodeIO()
    .registerExtensions([EXTMeshoptCompression, EXTTextureWebP, KHRMeshQuantization])
    .registerDependencies({ 'meshopt.encoder': MeshoptEncoder })
    .writeBinary(document);
}

function writeMesh(document: Document, { parts, textures, joints }: Model) {
  if (textures) document.createExtension(EXTTextureWebP).setRequired(true);
  const picture = (bytes?: Uint8Array) =>
    bytes ? document.createTexture().setImage(bytes).setMimeType('image/webp') : null;
  const [base, orm] = [picture(textures?.base), picture(textures?.orm)];
  const linear = (color: string) => new Color(color).toArray() as [number, number, number];
  const bytes = (shares: number[]) =>
    accessor(
      document,
      'VEC4',
      Uint8Array.from(shares, (one) => Math.round(one * 255)),
    ).setNormalized(true);
  const coordinates = (pairs: number[]) =>
    accessor(
      document,
      'VEC2',
      Uint16Array.from(pairs, (one) => Math.round(one * 4095) * 16),
    ).setNormalized(true);
  const mesh = document.createMesh('body');
  for (const part of parts) {
    const { name, color = '#fff', emissive = '#000', isCutOut = false } = part.material;
    const material = document
      .createMaterial(name)
      .setBaseColorFactor([...linear(color), 1])
      .setEmissiveFactor(linear(emissive))
      .setMetallicFactor(orm ? 1 : 0)
      .setAlphaMode(isCutOut ? 'MASK' : 'OPAQUE')
      .setBaseColorTexture(base)
      .setOcclusionTexture(orm)
      .setMetallicRoughnessTexture(orm);
    const positions = Float32Array.from(part.positions, (one) => Math.round(one * GRAIN) / GRAIN);
    const primitive = document
      .createPrimitive()
      .setMaterial(material)
      .setIndices(accessor(document, 'SCALAR', new Uint16Array(part.indices)))
      .setAttribute('POSITION', accessor(document, 'VEC3', positions))
      .setAttribute('NORMAL', accessor(document, 'VEC3', new Float32Array(part.normals)))
      .setAttribute('TEXCOORD_0', coordinates(part.uvs))
      .setAttribute('COLOR_0', bytes(part.colors));
    if (part.uv1s) primitive.setAttribute('TEXCOORD_1', coordinates(part.uv1s));
    if (joints.length > 0) {
      primitive.setAttribute('JOINTS_0', accessor(document, 'VEC4', new Uint8Array(part.joints)));
      primitive.setAttribute('WEIGHTS_0', bytes(part.weights));
    }
    mesh.addPrimitive(primitive);
  }
  return mesh;
}

function writeClips(
  document: Document,
  clips: readonly ModelClip[],
  nodes: ReadonlyMap<string | null, Node>,
): void {
  const written = new Map<number[], Accessor>();
  for (const { name, duration, tracks } of clips) {
    const animation = document.createAnimation(name);
    let times: Accessor | undefined;
    for (const { bone, path, values } of tracks) {
      const output =
        written.get(values) ??
        accessor(document, path === 'rotation' ? 'VEC4' : 'VEC3', new Float32Array(values));
      written.set(values, output);
      const length = output.getCount();
      times ??= accessor(
        document,
        'SCALAR',
        Float32Array.from({ length }, (_, frame) => (frame * duration) / (length - 1)),
      );
      const sampler = document.createAnimationSampler().setInput(times).setOutput(output);
      const channel = document.createAnimationChannel().setTargetNode(nodes.get(bone)!).setTargetPath(path);
      animation.addSampler(sampler).addChannel(channel.setSampler(sampler));
    }
  }
}

function accessor(document: Document, type: Parameters<Accessor['setType']>[0], array: TypedArray): Accessor {
  return document
    .createAccessor()
    .setType(type)
    .setArray(array)
    .setBuffer(document.getRoot().listBuffers()[0]!);
}
