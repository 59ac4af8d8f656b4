/*
 * Checks that each look in beastLooks still belongs to an enemy named in the adventures' sources.
 * Paths are relative, so it must run from the directory that contains `adventure`.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { beastLooks, figureOf } from '#adventure/world-scene/actors/beast-looks';

test('no enemy has lost its figure with its old name', () => {
  const files = readdirSync('adventure', { recursive: true, encoding: 'utf8' });
  const code = files
    .filter((file) => file.endsWith('.ts'))
    .map((file) => readFileSync(`adventure/${file}`, 'utf8'));
  // The backreference ends a name at its opening quote, so the other quote may occur inside.
  const names = Array.from(code.join().matchAll(/nameEn: (['"])(.+?)\1/gi), ([, , nameEn]) => nameEn);
  const figures = new Set(names.map((nameEn) => figureOf({ nameEn, modelId: '' })));
  expect([...beastLooks.keys()].filter((figure) => !figures.has(figure))).toEqual([]);
});
