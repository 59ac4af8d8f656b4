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

/** Puts `code` before, after or in place of the one line `anchor` of a shader. */
export interface ShaderEdit {
  anchor: string;
  code: string;
  place?: 'before' | 'after' | 'instead';
}

/**
 * Extends a library shader. A string that is not found would fail silently and leave the plain
 * look, so a missing anchor throws: an update of the library then shows at once.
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
