/*
 * Checks the path from stored or edited bindings to the action of a key press: conflict handling,
 * refusals, cleaning of old records, key mapping in both schemes, and labels. The cases use the
 * real default bindings, so changing a default can change the expected results.
 */
import { expect, test } from 'vitest';
import { type ListedAction, refuseKey } from '#shared/input/fixed-keys';
import { type KeyActionContext, mapKeyToAction } from '#shared/input/key-actions';
import { formatKeyCodeLabel, readStoredKeybinds, rebindKey, resolveKeybinds } from '#shared/input/keybinds';

test('bindings stay free of conflicts', () => {
  expect(rebindKey({}, 'skill_q', 'KeyW')).toMatchObject({ skill_q: 'KeyW', skill_w: 'KeyQ' });
  // X and F3 are reserved, Q belongs to a skill and the empty string is no key, so each falls back
  // to the first spare.
  for (const dodge of ['KeyX', 'F3', 'KeyQ', '']) expect(resolveKeybinds({ dodge }).dodge).toBe('KeyT');
  // The map occupies T, so the next spare is used.
  expect(resolveKeybinds({ dodge: 'KeyX', map: 'KeyT' }).dodge).toBe('KeyJ');
});

test.each<[ListedAction, string, ListedAction | undefined]>([
  ['skill_q', 'KeyG', undefined],
  ['stop', 'KeyG', 'stop'],
  ['skill_q', 'Tab', 'skill_q'],
  ['skill_w', 'KeyS', 'stop'],
  ['skill_w', 'KeyV', 'skill_w'],
])('%s on %s would leave %s with a dead key', (action, code, dead) => {
  // W starts on Z here. Moving it to S would hand Z to stop, and Z is open to casts only, so the
  // refusal names stop.
  expect(refuseKey({ skill_w: 'KeyZ' }, action, code)?.action).toBe(dead);
});

test('stored records are cleaned', () => {
  expect(readStoredKeybinds({ sweep: 'Digit6' })).toMatchObject({ sweep: 'Digit8', item_6: 'Digit6' });
  // With the sixth item stored on 9, the sweep's 6 is a deliberate choice and is kept.
  expect(readStoredKeybinds({ sweep: 'Digit6', item_6: 'Digit9' })).toMatchObject({
    sweep: 'Digit6',
    item_6: 'Digit9',
  });
  // The skill first swaps with interact and holds V; the final rebinding of interact to V swaps
  // them back.
  expect(readStoredKeybinds({ skill_q: 'KeyV', interact: 'KeyQ' }).skill_q).toBe('KeyQ');
  const defaults = resolveKeybinds();
  for (const broken of [null, 7, 'text', { skill_q: 5, toString: 'KeyZ' }]) {
    expect(readStoredKeybinds(broken)).toEqual(defaults);
  }
});

test.each<[string, KeyActionContext, object | null]>([
  ['Digit2', { altKey: true }, { kind: 'cast_slot', slot: 7, selfCast: true }],
  ['KeyE', { ctrlKey: true }, { kind: 'cast_slot', slot: 2, levelUp: true, selfCast: false }],
  ['Digit8', {}, { kind: 'cast_slot', slot: 12, selfCast: false }],
  ['KeyA', { ctrlKey: true }, null],
  ['Space', { scheme: 'wasd_explore' }, null],
  ['Space', { scheme: 'wasd_explore', allowAgilityDodge: true }, { kind: 'dodge' }],
  ['KeyP', { activePanel: 'shop' }, { kind: 'shop' }],
  ['Escape', { activePanel: 'shop', hasActiveAim: true }, null],
  ['KeyQ', { isTextInputFocused: true }, null],
])('%s with %j asks for %j', (code, context, action) => {
  expect(mapKeyToAction(code, undefined, context)).toEqual(action);
});

test('an action whose key walks or fights while exploring has its usual key there', () => {
  // Giving N to the ward pushes flight onto 4, which casts while exploring. The ward's key has no
  // effect there, so flight can return to N.
  const binds = rebindKey(rebindKey({}, 'recall', 'KeyJ'), 'ward', 'KeyN');
  const scheme = 'wasd_explore';
  expect(mapKeyToAction('KeyB', binds, { scheme })).toEqual({ kind: 'recall' });
  expect(mapKeyToAction('KeyN', binds, { scheme, allowFlight: true })).toEqual({ kind: 'flight' });
  expect(mapKeyToAction('KeyJ', binds)).toEqual({ kind: 'recall' });
  const shopOnB = rebindKey(rebindKey({}, 'shop', 'KeyB'), 'recall', 'KeyJ');
  expect(mapKeyToAction('KeyP', shopOnB, { scheme })).toEqual({ kind: 'recall' });
});

test('labels keys', () => {
  // Only the prefixes Key and Digit are cut off; other codes stay whole, apart from Space.
  expect(['KeyQ', 'Digit1', 'Space', 'ArrowLeft'].map(formatKeyCodeLabel)).toEqual([
    'Q',
    '1',
    'SPACE',
    'ArrowLeft',
  ]);
});
