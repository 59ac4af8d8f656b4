/*
 * Checks how a shader family joins drawings into one program, first with small made-up sources and
 * then with the real effects. The imports without names run those modules only for their side
 * effects.
 */
import { expect, test } from 'vitest';
import { createPointMaterial } from '#client/effects/heroes/point-shaders';
import '#client/indicators/aim-sparks';
import { ShaderFamily } from '#client/render/shader-family';
import '#client/scenery/opening/barrier-shaders';
import { createCloudMaterial } from '#client/scenery/opening/intro-cloud-shaders';
import { createBeaconMaterial } from '#client/scenery/opening/lane-guide-shaders';
import '#client/scenery/opening/meteor-shaders';
import '#client/scenery/palaces/steam-shaders';

test('effects share their inputs but keep their own functions, and an input must have the same type in all', () => {
  // The length of `size` ends up in the function body, so '.x' returns 2.0 * uTime and '.xy.y'
  // returns 5.0 * uTime under the same name.
  const flame = (inputs: string, size: string) => ({
    vertex: `${inputs}\nvoid main() { gl_PointSize = aSize${size}; }`,
    fragment: `uniform float uTime;\nfloat flame() { return ${size.length}.0 * uTime; }\nvoid main() { shine(flame()); }`,
  });
  const family = new ShaderFamily({ vertex: '', fragment: 'void shine(float heat) {}' });
  expect([
    family.add(flame('attribute vec2 aSize;', '.x')),
    family.add(flame('attribute vec2 aSize;', '.xy.y')),
  ]).toEqual([0, 1]);
  const { vertexShader, fragmentShader } = family.getShaders();
  expect(vertexShader.match(/attribute vec2 aSize;/g)).toHaveLength(1);
  expect(fragmentShader).toContain('void main_1() { shine(flame_1()); }');
  // Adding only stores the source and discards the joined result. The conflict between vec2 and
  // vec3 therefore appears in `getShaders`.
  family.add(flame('attribute vec3 aSize;', '.z'));
  expect(() => family.getShaders()).toThrow('aSize');
});

test('all glowing effects of a battle agree on their inputs', () => {
  const palette = { deep: '#000', mid: '#000', bright: '#000', gold: '#000' };
  // Creating a material joins its shaders, so conflicting declarations would throw here.
  expect(createPointMaterial().vertexShader).toContain('vSpark');
  expect(createBeaconMaterial({} as never, palette, 'ring').fragmentShader).toContain('uSteamColor');
  expect(createCloudMaterial('mist', {}).vertexShader).toContain('aTangent');
});
