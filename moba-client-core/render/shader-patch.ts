import type { IUniform, WebGLProgramParametersWithUniforms } from 'three';

/** A shader of the 3D library before it is compiled. */
export type PatchableShader = Pick<
  WebGLProgramParametersWithUniforms,
  'uniforms' | 'vertexShader' | 'fragmentShader'
>;

export interface ShaderPatch {
  uniforms?: Record<string, IUniform>;
  vertex?: ShaderEdit[];
  fragment?: ShaderEdit[];
}

/** Inserts `code` before or after the line `anchor` of a shader, or replaces that line. */
export interface ShaderEdit {
  anchor: string;
  code: string;
  place?: 'before' | 'after' | 'instead';
}

/**
 * Extends a shader of the library. Throws if an anchor is missing, so that a library update that changes the
 * shader is noticed at once instead of silently losing the effect.
 */
export function patchShader(shader: PatchableShader, patch: ShaderPatch): void {
  Object.assign(shader.uniforms, patch.uniforms);
  for (const edit of patch.vertex ?? []) {
    shader.vertexShader = applyEdit(shader.vertexShader, edit);
  }
  for (const edit of patch.fragment ?? []) {
    shader.fragmentShader = applyEdit(shader.fragmentShader, edit);
  }
}

export function applyEdit(source: string, { anchor, code, place = 'after' }: ShaderEdit): string {
  if (!source.includes(anchor)) throw new Error(`Shader anchor not found: ${anchor}`);
  const parts = { before: [code, anchor], after: [anchor, code], instead: [code] }[place];
  return source.replace(anchor, () => parts.join('\n'));
}
