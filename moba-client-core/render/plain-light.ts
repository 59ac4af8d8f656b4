import { ShaderChunk } from 'three';

/*
 * Views without shadows run on weak devices, many of which render on the processor. There all lit surfaces
 * are matt, because the usual model of gloss and reflection costs several times as much as the rest of a
 * pixel.
 */
const PLAIN_LIGHT = /* glsl */ `
#if defined(USE_FOG) && !defined(USE_SHADOWMAP)
// Skylight replaces what materials expect from their surroundings, most of all those with an occlusion map.
#ifdef USE_AOMAP
#undef USE_AOMAP
#define SKY_GAIN 2.6
#elif defined(USE_ENVMAP)
#define SKY_GAIN 1.7
#else
#define SKY_GAIN 1.0
#endif
#undef USE_ENVMAP
// Without reflections metals would be black. Even matt things have a pale sheen, without which grass would be
// garish, and dark clothes would be holes.
vec3 mattColor(const in PhysicalMaterial material) {
  return RECIPROCAL_PI * (0.016 + mix(material.diffuseContribution, material.diffuseColor, 0.65));
}
void lightPlainly(const in IncidentLight light, const in vec3 position, const in vec3 normal, const in vec3 viewDir,
  const in vec3 clearcoatNormal, const in PhysicalMaterial material, inout ReflectedLight reflected) {
  reflected.directDiffuse += saturate(dot(normal, light.direction)) * light.color * mattColor(material);
}
void shadePlainly(const in vec3 irradiance, const in vec3 position, const in vec3 normal, const in vec3 viewDir,
  const in vec3 clearcoatNormal, const in PhysicalMaterial material, inout ReflectedLight reflected) {
  reflected.indirectDiffuse += SKY_GAIN * irradiance * mattColor(material);
}
#undef RE_Direct
#undef RE_IndirectDiffuse
#undef RE_IndirectSpecular
#define RE_Direct lightPlainly
#define RE_IndirectDiffuse shadePlainly
#endif`;

let isInstalled = false;

/** Extends the lit shaders of the 3D library. Must be called before the first of them is compiled. */
export function installPlainLight(): void {
  if (isInstalled) return;
  isInstalled = true;
  ShaderChunk.lights_physical_pars_fragment += PLAIN_LIGHT;
}
