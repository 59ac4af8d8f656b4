import { Texture } from 'three';
import { MeshoptDecoder } from 'three/addons/libs/meshopt_decoder.module.js';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';

const loader = new GLTFLoader()
  .setMeshoptDecoder(MeshoptDecoder)
  .register(() => ({ name: 'EXT_texture_webp', loadTexture: async () => new Texture() }));

/** Reads one of the game's model files, without its textures. */
export function readModelFile(file: Uint8Array): Promise<GLTF> {
  return loader.parseAsync(new Uint8Array(file).buffer, '');
}
