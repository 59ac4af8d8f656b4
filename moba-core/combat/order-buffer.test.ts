/*
 * Checks which orders survive in a unit's buffer when newer ones arrive, when time passes and when
 * it is cleared. The cases go through `bufferCommand` and compare the remaining commands in order,
 * since the first one is also mirrored in `bufferedCmd`.
 */
import { describe, expect, it } from 'vitest';
import { bufferCommand, clearBufferedCommands } from '#core/combat/order-buffer';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import { makeUnit } from '#core/testing/fixtures';

const MOVE: UnitCommand = { type: 'Move', x: 1, y: 1 };
const STOP: UnitCommand = { type: 'Stop' };
const ITEM: UnitCommand = { type: 'UseItem', slot: 0 };
/**
 * In these cases slots 0, 1 and 3 rank as skills, 4 and 5 as spells and 6 as an item.
 */
const cast = (slot: number): UnitCommand => ({ type: 'Cast', slot, targetKind: 'none' });

const waiting = (unit: Unit) => unit.bufferedCmds.map((entry) => entry.cmd);

describe('order buffer', () => {
  it.each<[string, UnitCommand[], UnitCommand[]]>([
    ['the newest of a priority', [MOVE, STOP], [STOP]],
    ['the newest skill', [cast(0), cast(3)], [cast(3)]],
    ['an item cast in place of an item use', [ITEM, cast(6)], [cast(6)]],
    ['spells before skills, and no third order', [cast(0), cast(4), MOVE], [cast(4), cast(0)]],
    ['a late spell, for which the move goes', [MOVE, cast(1), cast(5)], [cast(5), cast(1)]],
  ])('keeps %s', (_rule, orders, kept) => {
    const unit = makeUnit();
    // The time stays at 10, so nothing expires and only priority and the limit of two decide.
    for (const order of orders) bufferCommand(unit, order, 10);
    expect(waiting(unit)).toEqual(kept);
    expect(unit.bufferedCmd).toBe(unit.bufferedCmds[0]);
  });

  it('drops what has expired, but not what expires this moment', () => {
    const unit = makeUnit();
    bufferCommand(unit, cast(0), 0, 1);
    // The skill expires at 0 + 1 = 1, exactly now, and must survive; the move waits until 6.
    bufferCommand(unit, MOVE, 1, 5);
    expect(waiting(unit)).toEqual([cast(0), MOVE]);
    bufferCommand(unit, ITEM, 1.01);
    expect(waiting(unit)).toEqual([ITEM, MOVE]);
  });

  it('forgets the whole list, not only its first order', () => {
    const unit = makeUnit();
    bufferCommand(unit, cast(0), 0);
    bufferCommand(unit, MOVE, 0);
    clearBufferedCommands(unit);
    expect(unit.bufferedCmd).toBeNull();
    expect(unit.bufferedCmds).toEqual([]);
  });
});
