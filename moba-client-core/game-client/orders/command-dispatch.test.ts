/*
 * Checks what the player sees and hears when orders are sent and refused. The tests run a
 * connected battle and spy on messages, sounds and predictions; the spies still call the real
 * methods. Some refusals come from the staged host, others are handed directly to takeAck, which
 * allows exact control of order numbers and times. Changes to battle.hero or battle.enemy happen
 * in the match, and the client learns of them when the battle plays on. The third argument of a
 * toast is its English text.
 */
import { expect, test, vi } from 'vitest';
import { StagedBattle } from '#client/testing/staged-battle';
import { getItemDef, getItemNumericId } from '#core/catalogs/item-catalog';
import { createInventoryItem } from '#core/content/items/item-charges';
import { MoveFlags } from '#shared/wire/command-record';
import { CastTargetKind, CmdRejectCode, PingType, WireCommandType } from '#shared/wire/wire-enums';

async function stage() {
  const spells = ['s_tp', 's_flash'];
  const battle = await new StagedBattle({ hero: { spells } }).connect();
  battle.client.mobileHud.setLocalSpells(spells);
  const { client } = battle;
  const prediction = {
    tryPredictLocalSkillCastVisual: vi.spyOn(client.prediction, 'tryPredictLocalSkillCastVisual'),
    withdrawOrder: vi.spyOn(client.prediction, 'withdrawOrder'),
  };
  const audio = {
    playSfx: vi.spyOn(client.audio, 'playSfx'),
    playHeroVo: vi.spyOn(client.audio, 'playHeroVo'),
  };
  return { battle, client, audio, prediction, toast: vi.spyOn(client.hud, 'pushHudToast') };
}

test('late refusals to raise a skill say whether it is too early or the top rank', async () => {
  const { battle, client, toast } = await stage();
  // After a reconnection, the numbers begin again.
  vi.spyOn(client.session, 'sendCommand').mockReturnValue(1).mockReturnValueOnce(1).mockReturnValueOnce(2);
  client.sendCommand({ type: WireCommandType.LevelUp, slot: 3 });
  client.sendCommand({ type: WireCommandType.LevelUp, slot: 0 });
  // The rank changes after both orders were sent, so the second message depends on the state when
  // the refusal arrives, not on that at the press.
  battle.hero.skills!.Q.rank = 5;
  battle.play(0.2);
  const refuse = (seq: number) =>
    client.commands.takeAck({ seq, code: CmdRejectCode.InvalidState, extra: 0 });
  for (const seq of [1, 2]) refuse(seq);
  // This order gets number 1 again. The slot remembered for the first order with that number must
  // be forgotten, or this refusal would speak of raising a skill.
  client.sendCommand({ type: WireCommandType.Recall });
  refuse(1);
  expect(toast.mock.calls.map(([, , en]) => en)).toEqual([
    "You can't raise this skill yet",
    'Skill already maxed',
    'Cannot cast right now',
  ]);
});

test('a refused potion tells whether the bag or the stack is full', async () => {
  const { battle, client, toast } = await stage();
  battle.hero.gold = 1000;
  const order = (itemId: string) => {
    client.sendCommand({ type: WireCommandType.Buy, itemId: getItemNumericId(itemId) });
    return toast.mock.lastCall?.[2];
  };
  battle.hero.inventory.fill(createInventoryItem('i_ie', 0));
  expect(order('c_hp')).toBe('Inventory full (6/6)');
  // The bag is still full, but now it holds a stack that the potion could join, so the limit of
  // the stack becomes the reason.
  battle.hero.inventory[0] = { ...createInventoryItem('c_hp', 0), stacks: 5 };
  battle.play(0.2);
  expect(order('c_hp')).toMatch("You can't carry more than 5");
});

test('a refusal that arrives during the call is assigned to its order', async () => {
  const { client, prediction, toast } = await stage();
  client.sendCommand({ type: WireCommandType.Buy, itemId: getItemNumericId('i_trinity') });
  expect(toast.mock.lastCall?.[2]).toBe(`Not enough gold for ${getItemDef('i_trinity')?.nameEn}`);
  // The refusal removes the order from the list. Had it been handled before the order was
  // remembered, the order would stay here without an answer to wait for.
  expect(client.commands.pendingShop.list).toEqual([]);
  client.sendCommand({ type: WireCommandType.Sell, invSlot: 1 });
  expect(toast.mock.lastCall?.[2]).toBe('No item in that slot');
  client.sendCommand({ type: WireCommandType.LevelUp, slot: 3 });
  expect(toast.mock.lastCall?.[2]).toBe("You can't raise this skill yet");

  const target = { kind: CastTargetKind.Self };
  const seq = client.sendCommand({ type: WireCommandType.Cast, slot: 3, flags: 0, target });
  expect(prediction.withdrawOrder).toHaveBeenLastCalledWith(seq);
  // If the withdrawal ran before the prediction, it would find nothing to cancel, and the refused
  // cast would remain on the screen.
  expect(prediction.withdrawOrder.mock.invocationCallOrder.at(-1)).toBeGreaterThan(
    prediction.tryPredictLocalSkillCastVisual.mock.invocationCallOrder[0]!,
  );
});

test.each([
  ['Cooldown', 300, 2, 1],
  ['Cooldown', 450, 2, 2],
  ['NotVisible', 1000, 1, 0],
  ['RateLimited', 2000, 2, 0],
  ['PingLimit', 500, 0, 2],
  ['BadArg', 500, 0, 2],
  ['ForbiddenMode', 500, 2, 2],
] as const)(
  'two refusals for %s, %i ms apart, give %i messages and %i sounds',
  async (name, ms, messages, sounds) => {
    const { battle, client, audio, toast } = await stage();
    const ack = { seq: 7, code: CmdRejectCode[name], extra: 0 };
    client.commands.takeAck(ack);
    // The small extra puts the second refusal just past the given gap. For Cooldown, 300 ms are
    // too short for a second sound and 450 ms are enough, while the message appears both times.
    battle.platform.advanceTime(ms + 0.01);
    // Selected only after the first refusal, so the null expected for NotVisible must come from
    // the second one. The target is thus deselected even when the message is held back.
    client.selectUnit(battle.enemy.id);
    client.commands.takeAck(ack);
    expect(toast).toHaveBeenCalledTimes(messages);
    expect(audio.playSfx).toHaveBeenCalledTimes(sounds);
    expect(client.selectedTargetId).toBe(name === 'NotVisible' ? null : battle.enemy.id);
  },
);

test('an attack on somebody who has died in that moment is no mistake, one on somebody long dead or on a protected tower is', async () => {
  const { battle, client, audio, toast } = await stage();
  const attack = (targetId = battle.enemy.id) =>
    client.sendCommand({ type: WireCommandType.AttackUnit, targetId, flags: 0 });
  for (const hero of [battle.hero, battle.enemy]) Object.assign(hero, { x: 4200, y: 4200 });
  battle.play(0.3);
  // The client has not heard of the death yet and still shows a living target, so the refused
  // attack counts as fair and stays silent.
  battle.enemy.alive = false;
  attack();
  expect(toast).not.toHaveBeenCalled();
  expect(audio.playSfx).not.toHaveBeenCalledWith('ui_error');
  // Now the client knows that the target is dead, and the same order gets a message.
  battle.play(0.5);
  attack();
  const units = [...client.latestUnitById.values()];
  attack(units.find(({ team, turretInvulnerable }) => turretInvulnerable && team === battle.enemy.team)!.id);
  expect(toast.mock.calls.map(([, , en]) => en)).toEqual(Array(2).fill('No valid target in range'));
});

test('some clicks are marked and answered, joystick orders never', async () => {
  const { battle, client, audio } = await stage();
  const marker = vi.spyOn(client.vfx, 'spawnMoveOrderPing');
  const moveAfter = (ms: number, flags = 0): void => {
    battle.platform.advanceTime(ms);
    client.sendCommand({ type: WireCommandType.Move, x: 900, y: 900, flags });
  };
  moveAfter(0);
  // Too soon for a second marker, but the hero still answers with the next line.
  moveAfter(100);
  moveAfter(16_000, MoveFlags.ANALOG);
  expect(marker).toHaveBeenCalledTimes(1);
  // Comes at the same instant as the stick order and still gets a marker and a line, so the stick
  // order must not use up either of them.
  moveAfter(0);
  expect(marker).toHaveBeenCalledTimes(2);
  expect(audio.playHeroVo.mock.calls.map(([, line]) => line)).toEqual(['move1', 'move2', 'move1']);
});

test('own pings are shown and heard at once, and not again when the match reports them', async () => {
  const { battle, client, audio } = await stage();
  const shown = vi.spyOn(client.vfx, 'spawnWorldPing');
  const ping = { pingType: PingType.Danger, flags: 0, x: 900, y: 900, targetId: 0 };
  client.sendCommand({ type: WireCommandType.Ping, ...ping });
  client.sendCommand({ type: WireCommandType.Ping, ...ping, pingType: PingType.Retreat });
  expect(shown).toHaveBeenCalledTimes(2);
  // Time for the match to report both pings. The exact lists below would grow if the reports were
  // shown or played too.
  battle.play(0.5);
  expect(shown.mock.calls).toEqual([PingType.Danger, PingType.Retreat].map((type) => [900, 900, type]));
  expect(audio.playSfx.mock.calls).toEqual(
    ['ping_danger', 'ping_retreat'].map((cue) => [cue, { x: 900, y: 900 }]),
  );
});

test('the last sixteen shop orders wait for their answer', async () => {
  const { battle, client } = await stage();
  // The host receives nothing and so can't answer, which leaves the orders in the list. The
  // seventeenth pushes out the oldest, hence slice(1).
  vi.spyOn(battle.host, 'sendCmdBatch').mockReturnValue();
  const seqs = Array.from({ length: 17 }, () => client.sendCommand({ type: WireCommandType.Undo }));
  expect(client.commands.pendingShop.list.map(({ seq }) => seq)).toEqual(seqs.slice(1));
});

test('a double press uses one potion, one ward, or the pioneer eye and not the trinket', async () => {
  const { battle, client } = await stage();
  const { hero } = battle;
  hero.inventory[0] = { ...createInventoryItem('c_hp', 0), stacks: 5 };
  hero.inventory[1] = { ...createInventoryItem('c_vward', 0), stacks: 2 };
  hero.customState.hasPioneerEye = true;
  hero.customState.pioneerEyeExpireAt = 99;
  battle.play(0.2);
  const target = { kind: CastTargetKind.Point, x: hero.x + 100, y: hero.y };
  const press = (slot: number) =>
    client.sendCommand(
      slot === 6
        ? { type: WireCommandType.UseItem, slot }
        : { type: WireCommandType.Cast, slot, flags: 0, target },
    );
  const left = () => [hero.inventory[0]?.stacks, hero.inventory[1]?.stacks, hero.trinket?.charges];
  // Slot 6 uses the potions in the first place of the bag, 7 the wards in the second, and 12 the
  // eye or else the trinket. The second press comes 200 ms after the first and must not count, so
  // the trinket keeps its 2 charges although the eye is gone.
  for (const slot of [6, 7, 12]) {
    press(slot);
    battle.play(0.2);
    press(slot);
  }
  expect([...left(), hero.customState.hasPioneerEye]).toEqual([4, 1, 2, false]);
  // The second half doesn't begin the wait again, or an impatient player would never get his potion.
  battle.play(0.3);
  // For slot 12, this is 500 ms after the press that counted, but only 300 ms after the ignored
  // one. The last ward leaves its place empty, and without the eye a charge of the trinket is
  // spent.
  for (const slot of [6, 7, 12]) press(slot);
  expect(left()).toEqual([3, undefined, 1]);

  hero.alive = false;
  // No time passes from here on. The dead hero's press is refused and takes nothing, and the next
  // one counts at once, from 3 potions to 2.
  press(6);
  hero.alive = true;
  press(6);
  expect(left()[0], 'after a refusal').toBe(2);
});
