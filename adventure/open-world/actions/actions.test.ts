/*
 * Runs open-world actions against a staged visit and checks their effect on the world. The first
 * test chains actions that build on each other and counts the saves; the second walks towards a
 * boss that moves.
 */
import { expect, test } from 'vitest';
import { buyEquipment, chooseSpell, sellEquipment, undoTrade } from '#adventure/open-world/actions/equipment';
import { levelUpSkill, wearTitle } from '#adventure/open-world/actions/heroes';
import {
  contributeToSect,
  craft,
  equipArtifact,
  joinSect,
  takeElixir,
} from '#adventure/open-world/actions/pavilion';
import { setOffForQuest } from '#adventure/open-world/actions/travel';
import { stageVisit } from '#adventure/open-world/testing/staged-visit';
import { worldQuests } from '#adventure/world/catalog/quests';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';

test('what a player trades, learns, wears, gives, makes and drinks takes effect and is saved at once', async () => {
  const save = {
    spiritStones: 1000,
    craftedItems: { frost_sword: 1, bagua_mirror: 1 },
    unlockedTitles: ['title_duel_king'],
    roster: { pk_jianxian: { gold: 900, spells: ['s_flash', 's_ignite'] } },
  };
  const open = stageVisit(new WorldPlayerState({ save, now: () => 0 }));
  const { world } = open;
  // The order matters: the sale needs the purchase, the undo needs the sale, giving needs a sect,
  // and the elixir must be made before it is taken.
  const actions = [
    () => buyEquipment(open, 'i_long'),
    () => sellEquipment(open, 0),
    () => undoTrade(open),
    () => chooseSpell(open, 1, 's_heal'),
    () => levelUpSkill(open, 'Q'),
    () => wearTitle(open, 'title_duel_king'),
    () => joinSect(open, 'shushan'),
    () => contributeToSect(open, 100),
    () => craft(open, 'qi_elixir'),
    () => takeElixir(open, 'qi_elixir'),
    () => equipArtifact(open, 'bagua_mirror'),
  ];
  for (const [index, act] of actions.entries()) {
    await act();
    // Each action must save exactly once; its source text is the message that tells which one
    // failed.
    expect(open.saves, String(act)).toBe(index + 1);
  }
  expect(world.sect).toMatchObject({ sectId: 'shushan', contribution: 100 });
  // The undone sale leaves the item in the first slot. Of 1000 stones, 100 go to the sect and 30
  // into the elixir, which leaves 870.
  expect(world.player).toMatchObject({
    items: ['i_long', null, null, null, null, null],
    spells: ['s_flash', 's_heal'],
    skillRanks: { Q: 1 },
    equippedTitleId: 'title_duel_king',
    equippedArtifactId: 'bagua_mirror',
    spiritStones: 1000 - 100 - 30,
    craftedItems: { qi_elixir: 0 },
  });
});

test('the way to a boss ends before it, although it comes to meet the hero', () => {
  const open = stageVisit();
  const { world, controls } = open;
  const boss = world.mobs.find(({ isWorldBoss }) => isWorldBoss)!;
  world.teleportTo('taoyuan', boss.x, boss.z + 25);
  setOffForQuest(open, worldQuests.get('q_taoyuan_treant')!);
  while (controls.moveTarget) controls.step(0);
  // Shows that the boss really left its home; otherwise the next check would say nothing about a
  // moving target.
  expect(boss.z).toBeGreaterThan(boss.homeZ);
  expect(world.player.z).toBeGreaterThan(boss.z);
});
