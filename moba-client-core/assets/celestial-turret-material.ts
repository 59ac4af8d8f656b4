/*
 * Walks a model and swaps its standard materials for clones with a patched fragment shader; others
 * stay as they are. The patch at the map step splits the texel into stone and crystal and
 * recolours it. The patch at the emissive step comes later in the shader and derives the glow from
 * the recoloured diffuseColor.
 */
import { type Material, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import { patchShader } from '#client/render/shader-patch';

/**
 * Both teams' turrets share one model file. Its bluish crystals get the team's colour and glow in it, and its
 * stone is brightened.
 */
export function applyUnifiedCelestialTurretMaterial(model: Object3D, isRed: boolean): void {
  const recolor = (original: Material) =>
    original instanceof MeshStandardMaterial ? recoloredCopy(original, isRed) : original;
  model.traverse((object) => {
    const mesh = object as Partial<Mesh>;
    if (Array.isArray(mesh.material)) mesh.material = mesh.material.map(recolor);
    else if (mesh.material) mesh.material = recolor(mesh.material);
  });
}

function recoloredCopy(original: MeshStandardMaterial, isRed: boolean): MeshStandardMaterial {
  const material = original.clone();
  material.color.setRGB(1.24, 1.24, 1.24);
  material.metalness = Math.min(material.metalness, 0.32);
  material.roughness = Math.min(material.roughness, 0.56);
  // By default three.js tells patched programs apart by the text of onBeforeCompile, which is the
  // same for both teams. Without a key per team, one could be drawn with the other's shader.
  material.customProgramCacheKey = () => `unified_celestial_turret_${isRed ? 'red' : 'blue'}`;
  const { color, glow } = isRed ? RED : BLUE;
  material.onBeforeCompile = (shader) =>
    patchShader(shader, {
      fragment: [
        { anchor: '#include <map_fragment>', code: CRYSTAL_MASK + color },
        { anchor: '#include <emissivemap_fragment>', code: glow },
      ],
    });
  return material;
}

/**
 * Declares the variables that the colour code appended to it needs. A texel (0.1, 0.2, 0.5) has a
 * blue excess of 0.5 - 0.176 = 0.324, so crystal is 1; a grey one has no excess and gets 0.
 */
const CRYSTAL_MASK = /* glsl */ `
vec3 stone = diffuseColor.rgb;
float crystal = smoothstep(0.05, 0.20, stone.b - max(stone.r, 0.88 * stone.g)) * smoothstep(0.14, 0.32, stone.b);
vec3 lifted = 1.16 * pow(max(stone, vec3(0.0001)), vec3(0.84));
`;

/**
 * The stone's blue becomes the ruby's red: 0.5 gives 1.18 × 0.5 + 0.16 = 0.75, which is enough for
 * the full glow.
 */
const RED = {
  color: /* glsl */ `
vec3 ruby = clamp(vec3(1.18 * stone.b + 0.16, 0.06 * stone.g, 0.06 * stone.r), 0.0, 1.0);
diffuseColor.rgb = mix(lifted, ruby, crystal);`,
  glow: /* glsl */ `
float ember = smoothstep(0.10, 0.30, diffuseColor.r - max(diffuseColor.g, diffuseColor.b));
totalEmissiveRadiance += vec3(1.0, 0.05, 0.05) * 0.68 * ember * smoothstep(0.28, 0.58, diffuseColor.r);`,
};

const BLUE = {
  color: /* glsl */ `
diffuseColor.rgb = mix(lifted, mix(lifted, vec3(0.06, 0.68, 1.0), 0.45), crystal);`,
  glow: /* glsl */ `
float ember = smoothstep(0.06, 0.22, diffuseColor.b - max(diffuseColor.r, 0.88 * diffuseColor.g));
totalEmissiveRadiance += vec3(0.04, 0.56, 1.0) * 0.68 * ember * smoothstep(0.20, 0.45, diffuseColor.b);`,
};
