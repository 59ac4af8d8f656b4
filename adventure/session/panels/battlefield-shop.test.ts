/*
 * Plays through the shop by tapping cells, once in the world and once in a stage, and compares the
 * cells with the player's state. The steps depend on each other: the item bought lands in slot 0,
 * moves to slot 3, is sold from there and comes back by undo.
 */
import { expect, test } from 'vitest';
import { AdventureSession } from '#adventure/session/adventure-session';
import { AdventureShell } from '#server/testing/adventure-shell';

test.each(['world', 'stage'])('in the %s items are bought, moved, sold and given back', async (adventure) => {
  const session = new AdventureSession({ adventure });
  const shell = new AdventureShell(session);
  const cell = (id: string) => shell.view.adventure.cells?.find((one) => one.id === id);
  const tap = (id: string) => {
    shell.tap(id);
    // A purchase in a stage takes effect with the next step.
    shell.frame();
    shell.frame();
  };
  // Looked up at each call, because the stage's player exists only after the stage has been chosen
  // and loaded.
  const player = () => (session.stage ?? session.world)!.player;
  await shell.play(() => session.panel !== 'loading');
  if (adventure === 'stage') {
    tap('c1_s2');
    await shell.play(() => session.stage);
  }
  shell.act('shop');
  shell.frame();
  const { gold } = player();

  // Going back from the first page wraps round to the last, and going on from there wraps to page
  // 1.
  tap('prev');
  const [page, pages] = cell('page')!.title.split(' / ');
  expect(page).toBe(pages);
  tap('next');
  expect(cell('page')!.title).toBe(`1 / ${pages}`);
  const ware = shell.view.adventure.cells!.find(({ id }) => id.startsWith('item_'))!;
  tap('buy');
  expect([cell('slot_0')!.title, player().gold < gold]).toEqual([ware.title, true]);

  tap('slot_0');
  tap('slot_3');
  expect([player().items[0], `item_${player().items[3]}`]).toEqual([null, ware.id]);
  // The swap has cleared the selection, so the slot is tapped again to turn the buy button into
  // the sell button.
  tap('slot_3');
  const refund = Number(/\d+/.exec(cell('sell')!.title));
  const poorer = player().gold;
  tap('sell');
  expect(player().items).not.toContain(ware.icon);
  // A precision of -1 accepts a difference of less than 5 gold.
  expect(Math.round(player().gold - poorer)).toBeCloseTo(refund, -1);
  tap('undo');
  expect(player().items[3]).toBe(ware.icon);

  if (session.world) {
    // Too far away from the shop.
    Object.assign(player(), { x: 40, z: 40 });
    tap('slot_3');
    expect(cell('sell')).toMatchObject({ title: '需回补给点', disabled: true });
  }
});
