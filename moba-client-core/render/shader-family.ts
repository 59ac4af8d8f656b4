/** Both stages of a shader as it would stand alone: declarations, functions, and a `main`. */
export interface ShaderPair {
  vertex: string;
  fragment: string;
}

/**
 * Many drawings in one shader program. A driver takes about as long to build a program for a small light as for a large
 * one, and holds the frame that first needs it: what differs only in what it draws shares a program, and says by the
 * uniform `uDrawing` which part of it is meant. What is added after materials were made only reaches later ones.
 */
export class ShaderFamily {
  private count = 0;
  private readonly vertex: Stage;
  private readonly fragment: Stage;
  private shaders: { vertexShader: string; fragmentShader: string } | undefined;

  /** `common` is what all drawings of a stage may call. */
  constructor(common: ShaderPair) {
    this.vertex = new Stage(common.vertex);
    this.fragment = new Stage(common.fragment);
  }

  /** Returns the drawing's `uDrawing`. Inputs and uniforms of the same name are the same for all drawings. */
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

/** Of the 16 that every device has, the library takes a few for places, normals and texture coordinates. */
const MOST_ATTRIBUTES = 13;
const DECLARATION = /^ *((?:uniform|attribute|varying) \w+) (\w+)((?:\[\d+\])?);$/gm;
/** Of functions and constants at the outermost level, which alone begin a line. */
const DEFINITION = /^(?:const )?(?:void|bool|int|float|vec[234]|mat[234]) (\w+)(?= *[(=])/gm;

class Stage {
  /** By its source, for which drawings it stands: many share one. */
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

/** Two drawings may each have a `main`, or their own idea of a flame. */
function renameOwn(source: string, drawing: number): string {
  const names = new Set([...source.matchAll(DEFINITION)].map(([, name]) => name));
  return source.replace(/\b[a-zA-Z]\w*\b/g, (word) => (names.has(word) ? `${word}_${drawing}` : word));
}
