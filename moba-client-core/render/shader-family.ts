/** Both stages of a shader, each written as if it stood alone: declarations, functions and a `main`. */
export interface ShaderPair {
  vertex: string;
  fragment: string;
}

/**
 * Combines many drawings in one shader program. A driver needs about as long to compile a small program as a
 * large one, and the frame that first uses it has to wait. So effects that differ only in what they draw
 * share a program, and the uniform `uDrawing` selects the drawing. Materials contain only the drawings that
 * were added before they were created.
 */
export class ShaderFamily {
  private count = 0;
  private readonly vertex: Stage;
  private readonly fragment: Stage;
  private shaders: { vertexShader: string; fragmentShader: string } | undefined;

  /** `common` holds the functions that all drawings of a stage may call. */
  constructor(common: ShaderPair) {
    this.vertex = new Stage(common.vertex);
    this.fragment = new Stage(common.fragment);
  }

  /**
   * Returns the value of `uDrawing` for this drawing. Inputs and uniforms with the same name are shared by
   * all drawings.
   */
  add({ vertex, fragment }: ShaderPair): number {
    this.vertex.add(vertex, this.count);
    this.fragment.add(fragment, this.count);
    this.shaders = undefined;
    return this.count++;
  }

  getShaders(): { vertexShader: string; fragmentShader: string } {
    this.shaders ??= { vertexShader: this.vertex.join(), fragmentShader: this.fragment.join() };
    return this.shaders;
  }
}

/**
 * Every device offers 16 attributes. The library needs some of them for positions, normals and texture
 * coordinates.
 */
const MOST_ATTRIBUTES = 13;
const DECLARATION = /^ *((?:uniform|attribute|varying) \w+) (\w+)((?:\[\d+\])?);$/gm;
/** Finds functions and constants at the top level. Only these begin at the start of a line. */
const DEFINITION = /^(?:const )?(?:void|bool|int|float|vec[234]|mat[234]) (\w+)(?= *[(=])/gm;

class Stage {
  /** Maps each piece of source code to the drawings that use it, because many share one. */
  private readonly parts = new Map<string, number[]>();

  constructor(private readonly common: string) {}

  add(source: string, drawing: number): void {
    const drawings = this.parts.get(source);
    if (drawings) drawings.push(drawing);
    else this.parts.set(source, [drawing]);
  }

  join(): string {
    const declared = new Map<string, string>();
    const hoist = (source: string): string =>
      source.replace(DECLARATION, (line: string, _type: string, name: string) => {
        const former = declared.get(name);
        if (former && former !== line.trim())
          throw new Error(`Two kinds of ${name}: ${former} ${line.trim()}`);
        declared.set(name, line.trim());
        return '';
      });
    const common = hoist(this.common);
    const parts = [...this.parts].map(([source, drawings]) => ({
      text: renameOwn(hoist(source), drawings[0]!),
      choice: `${drawings.map((drawing) => `case ${drawing}:`).join(' ')} main_${drawings[0]}(); break;`,
    }));
    const attributes = [...declared.values()].filter((line) => line.startsWith('attribute'));
    if (attributes.length > MOST_ATTRIBUTES)
      throw new Error(`Too many inputs for one program: ${attributes.join(' ')}`);
    return [
      'uniform int uDrawing;',
      ...declared.values(),
      common,
      ...parts.map(({ text }) => text),
      'void main() {\nswitch (uDrawing) {',
      ...parts.map(({ choice }) => choice),
      '}\n}',
    ].join('\n');
  }
}

/**
 * Gives the functions of a drawing unique names, because several drawings may define a `main` or a function
 * of the same name.
 */
function renameOwn(source: string, drawing: number): string {
  const names = new Set([...source.matchAll(DEFINITION)].map(([, name]) => name));
  return source.replace(/\b[a-zA-Z]\w*\b/g, (word) => (names.has(word) ? `${word}_${drawing}` : word));
}
