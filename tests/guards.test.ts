/*
 * Tests the project's own lint and compiler rules by breaking them on purpose in a temporary
 * project. That project gets copies of the configuration and a link to the installed packages.
 * `check` writes sample files into it, runs one tool and removes them again, so the samples of one
 * test don't disturb the next.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, expect, test } from 'vitest';

/** An empty project with the rules of this one, which contains only the given files. */
const house = mkdtempSync(join(tmpdir(), 'house-'));
/**
 * Paths are relative to the working directory, so the tests must be started from the root of the
 * repository.
 */
const RULES = ['biome.json', 'package.json', 'tsconfig.base.json', 'moba-core/tsconfig.json', 'tools/lint'];
for (const path of RULES) cpSync(path, join(house, path), { recursive: true });
// Windows lets only administrators create other links.
symlinkSync(join(process.cwd(), 'node_modules'), join(house, 'node_modules'), 'junction');
spawnSync('git', ['init', '-q'], { cwd: house });
afterAll(() => rmSync(house, { recursive: true, force: true }));

function check(tool: 'biome' | 'tsc', files: Record<string, string>): { passed: boolean; output: string } {
  for (const [path, text] of Object.entries(files)) {
    mkdirSync(dirname(join(house, path)), { recursive: true });
    writeFileSync(join(house, path), text);
  }
  // The tool's script is run with the current Node, without a shell or a package manager in
  // between.
  const script = tool === 'biome' ? '@biomejs/biome/bin/biome' : 'typescript/bin/tsc';
  const args = tool === 'biome' ? ['lint', '--diagnostic-level=error'] : ['-b', 'moba-core'];
  const result = spawnSync(process.execPath, [join('node_modules', script), ...args], {
    cwd: house,
    encoding: 'utf8',
  });
  // Only the files go; folders made for them stay and do no harm, as they are empty or reused.
  for (const path of Object.keys(files)) rmSync(join(house, path));
  return { passed: result.status === 0, output: result.stdout + result.stderr };
}

const body = (expression: string) => `export const value = (x: number) => ${expression};\n`;

test.each([
  ['Math.sqrt(x) + Math.abs(x)', true],
  ['Math.sin(x)', false],
  ['Math.random() + x', false],
  ['x ** 2', false],
  ['Date.now() + x', false],
  ['performance.now() + x', false],
])('whether the simulation may use %s: %s', (expression, allowed) => {
  expect(check('biome', { 'moba-core/rule.ts': body(expression) }).passed).toBe(allowed);
});

test('an import cycle is refused', () => {
  const { passed, output } = check('biome', {
    'moba-core/a.ts': "import { b } from '#core/b';\nexport const a = () => b;\n",
    'moba-core/b.ts': "import { a } from '#core/a';\nexport const b = () => a;\n",
  });
  expect(passed).toBe(false);
  // The name of the rule is checked too, as the lint could also fail for another reason.
  expect(output).toContain('noImportCycles');
});

test('a floor cannot import a floor below it', () => {
  const shared = 'moba-shared/wire.ts';
  // The same two files must first compile without a message. The failure below is then due to the
  // import and not to the set-up.
  expect(check('tsc', { 'moba-core/rule.ts': body('x'), [shared]: body('x') }).output).toBe('');
  const { passed, output } = check('tsc', {
    'moba-core/rule.ts': "import { value } from '#shared/wire';\nexport const twice = value;\n",
    [shared]: body('x'),
  });
  expect(passed).toBe(false);
  expect(output).toContain('not listed within the file list of project');
});
