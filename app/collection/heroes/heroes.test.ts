/*
 * Checks build plans, the hero search, the chronicles and the bag, using a test server where an
 * account is involved. A page is opened either as a guest with `openPage` or as a player with
 * `pagePlayer`, and `otherDevice` adds a second client for the same player. Lost connections are
 * played by making single client calls fail, after which the next call works again. Most plan
 * tests watch the first item of the first plan, as one changed item is enough to tell whose
 * version won.
 */
import { readFileSync } from 'node:fs';
import { afterAll, expect, test, vi } from 'vitest';
import { describeBagItem } from '#app/collection/bag/bag-items';
import { refreshBag, useBag } from '#app/collection/bag/bag-model';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { startTestServer } from '#server/testing/test-server';
import { createBuildPlans, openBuildPlans } from './build-plans';
import { chooseBuild, chosenBuild } from './chosen-builds';
import { filterHeroes, NO_FILTER } from './hero-filter';
import { loadHeroLoreDatabase, searchLore } from './lore-database';
import { defaultBuildPlans, loadSavedPlans, renewChosenBuild } from './saved-plans';

/**
 * All tests share this server, so those that need an account of their own ask for a new player.
 */
const running = await startTestServer();
afterAll(() => running.close());

const firstItems = (plans: ReturnType<typeof createBuildPlans>) => plans.getState().plans[0]!.items;

test('kept plans are repaired, and stay without gaps', () => {
  running.openPage();
  localStorage.setItem('vantor_rift_builds_v1_lyra', '[{"items":["i_ie",7,"gone","i_ga"]},null]');
  const plans = createBuildPlans('lyra');
  expect(plans.getState().plans.slice(1)).toEqual(defaultBuildPlans('lyra').slice(1));
  // The number 7 and the unknown "gone" were dropped, which leaves i_ie and i_ga. Slot 5 lies
  // beyond the end, so i_lw moves up to third place, and emptying slot 0 closes that gap as well.
  plans.setBuildPlanItem(5, 'i_lw');
  plans.setBuildPlanItem(0, '');
  expect(firstItems(plans)).toEqual(['i_ga', 'i_lw']);
});

test("unsaved edits survive a look at another hero and the arrival of the account's plans, but not of another player", async () => {
  const { client } = await running.pagePlayer();
  await client.saveBuilds('lyra', [{ name: '旧', items: ['i_ga'] }]);
  // Waits for the load each time, so that the account's plans get their chance to replace the
  // unsaved edit.
  const open = async (heroId: string) => {
    const plans = openBuildPlans(heroId);
    await plans.load();
    return plans;
  };
  (await open('lyra')).setBuildPlanItem(0, 'i_ie');
  await open('vagner');
  expect(firstItems(await open('lyra'))).toEqual(['i_ie']);
  // Opens the page as a different player, for whom the edit must be gone.
  await running.pagePlayer();
  expect((await open('lyra')).getState().isEdited).toBe(false);
});

test('without an account, a saved plan is offered for matches, and the current one is in use until another is chosen', async () => {
  running.openPage();
  const plans = createBuildPlans('lyra');
  // Saves one item in the first slot of the given plan and returns the build that is chosen
  // afterwards.
  const saveItem = async (planIndex: number, itemId: string) => {
    plans.setState({ planIndex });
    plans.setBuildPlanItem(0, itemId);
    await plans.saveBuildPlans();
    await renewChosenBuild('lyra');
    return chosenBuild('lyra');
  };
  expect(await loadSavedPlans('lyra')).toEqual([]);
  expect((await saveItem(0, 'i_ga'))?.items[0]).toBe('i_ga');
  expect((await loadSavedPlans('lyra'))[0]).toEqual(chosenBuild('lyra'));
  // From here on the third plan is the chosen one. Saving the first plan must leave it in place,
  // and only saving the third one changes its items.
  chooseBuild('lyra', plans.getState().plans[2]!);
  expect(await saveItem(0, 'i_ie')).toMatchObject({ id: 'slot_2' });
  expect((await saveItem(2, 'i_ie'))?.items[0]).toBe('i_ie');
});

test("plans that did not reach the server are sent at the next look, but never over another device's or as a guest's", async () => {
  const player = await running.pagePlayer();
  const { client } = player;
  const other = await running.otherDevice(player);
  const plans = createBuildPlans('lyra');
  await plans.load();
  const saveItem = async (itemId: string) => {
    plans.setBuildPlanItem(0, itemId);
    await plans.saveBuildPlans();
  };
  // A new store has no memory of the earlier one, so what it shows must come from the device or
  // the server. The comparison makes sure that both hold the same items by then.
  const lookAgain = async () => {
    const reopened = createBuildPlans('lyra');
    await reopened.load();
    expect((await client.builds('lyra')).builds[0]?.items).toEqual(firstItems(reopened));
    return firstItems(reopened)[0];
  };
  // Keeps the real method from before the spy, so that the replacements below can still reach the
  // server.
  const { saveBuilds } = client;
  const save = vi.spyOn(client, 'saveBuilds');
  // Holds the first save back until the server has i_bt, which would let the older plans arrive
  // last. If i_bt does not come in time, the wait throws and the save counts as failed. In either
  // case i_bt has to remain.
  save.mockImplementationOnce(async (...list) => {
    await vi.waitFor(async () => expect((await client.builds('lyra')).builds[0]?.items).toContain('i_bt'));
    return saveBuilds(...list);
  });
  await Promise.all([saveItem('i_lw'), saveItem('i_bt')]);
  expect(await lookAgain()).toBe('i_bt');

  // The server stores i_ga, but the page is told that it failed. The server's newer state is thus
  // the page's own and must not stop i_ie from being sent at the next look.
  save.mockImplementationOnce((...list) => saveBuilds(...list).then(() => Promise.reject(new Error('late'))));
  await saveItem('i_ga');
  save.mockRejectedValueOnce(new Error('offline'));
  await saveItem('i_ie');
  expect(await lookAgain()).toBe('i_ie');

  // This time the other device saves after the failed attempt, so its i_bt wins and i_lw is given
  // up.
  save.mockRejectedValueOnce(new Error('offline'));
  await saveItem('i_lw');
  await other.client.saveBuilds('lyra', [{ name: '新', items: ['i_bt'] }]);
  expect(await lookAgain()).toBe('i_bt');

  await plans.load();
  save.mockRejectedValueOnce(new Error('offline'));
  await saveItem('i_lw');
  // For one reading the client passes as logged out, so i_ga is saved as a guest's plan and must
  // not reach the account.
  vi.spyOn(client, 'loggedIn', 'get').mockReturnValueOnce(false);
  await saveItem('i_ga');
  expect(await lookAgain()).toBe('i_bt');

  // This is how earlier releases noted them.
  localStorage.setItem('vantor_rift_builds_unsent_v1_lyra', JSON.stringify(player.accountId));
  // With the account's id in the note, the kept plans count as this player's, and i_ga is sent
  // after all.
  expect(await lookAgain()).toBe('i_ga');
});

test('saving a plan keeps those that another device has changed since they were read here', async () => {
  const player = await running.pagePlayer();
  const other = await running.otherDevice(player);
  const plans = createBuildPlans('lyra');
  await plans.load();
  const theirs = defaultBuildPlans('lyra').map(({ name }) => ({ name, items: ['i_ga'] }));
  await other.client.saveBuilds('lyra', theirs);
  // Only the third plan is edited here. The other four must keep i_ga from the other device,
  // although this page read them before that change.
  plans.setState({ planIndex: 2 });
  plans.setBuildPlanItem(0, 'i_ie');
  await plans.saveBuildPlans();
  const { builds } = await other.client.builds('lyra');
  expect(builds.map(({ items }) => items[0])).toEqual(['i_ga', 'i_ga', 'i_ie', 'i_ga', 'i_ga']);
  expect(plans.getState().plans).toEqual(builds);
});

test('whoever discards his edits sees what he has saved last, also on another device', async () => {
  const { client } = await running.pagePlayer();
  const plans = createBuildPlans('lyra');
  await plans.load();
  plans.setBuildPlanItem(0, 'i_ie');
  // Saved behind the page's back after its load, so discarding has to ask the server again instead
  // of returning to what was read first.
  await client.saveBuilds('lyra', [{ name: '新', items: ['i_bt'] }]);
  await plans.discardEdits();
  expect([firstItems(plans), plans.getState().isEdited]).toEqual([['i_bt'], false]);
});

test('an item that is chosen again leaves nothing to save', () => {
  running.openPage();
  const plans = createBuildPlans('lyra');
  // Puts the item that is already in the slot there again, which must not count as an edit.
  plans.setBuildPlanItem(0, firstItems(plans)[0]!);
  expect(plans.getState().isEdited).toBe(false);
});

test('the chosen plan follows changes made on another device, but not before those made here were sent', async () => {
  const player = await running.pagePlayer();
  const other = await running.otherDevice(player);
  const plans = createBuildPlans('lyra');
  chooseBuild('lyra', plans.getState().plans[0]!);
  await other.client.saveBuilds('lyra', [{ name: '新', items: ['i_ga'] }]);
  await renewChosenBuild('lyra');
  expect(chosenBuild('lyra')).toEqual({ id: 'current', name: '新', items: ['i_ga'] });
  await plans.load();
  plans.setBuildPlanItem(0, 'i_ie');
  // The server still has i_ga after this failure, yet the renewed choice must show the unsent
  // i_ie.
  vi.spyOn(player.client, 'saveBuilds').mockRejectedValueOnce(new Error('offline'));
  await plans.saveBuildPlans();
  await renewChosenBuild('lyra');
  expect(chosenBuild('lyra')?.items[0]).toBe('i_ie');

  await other.client.saveBuilds('lyra', [{ name: '新', items: ['i_bt'] }]);
  await renewChosenBuild('lyra');
  // With the server out of reach, the plans come from what the device kept at the last renewal:
  // i_bt first, then the defaults for the other plans.
  vi.spyOn(player.client, 'builds').mockRejectedValueOnce(new Error('offline'));
  expect((await loadSavedPlans('lyra')).map(({ items }) => items[0])).toEqual([
    'i_bt',
    ...defaultBuildPlans('lyra')
      .map(({ items }) => items[0])
      .slice(1),
  ]);
});

test('a search finds heroes by what their cards say in either language, and nobody else by a name', () => {
  const found = (search: string) => filterHeroes({ ...NO_FILTER, search }).map(({ id }) => id);
  // Each name and each English title must lead to exactly one hero, so a new hero whose name
  // occurs in another's searched texts fails here.
  for (const { id, nameZh, nameEn, titleEn } of UI_HEROES)
    expect([nameZh, nameEn, titleEn].map(found)).toEqual([[id], [id], [id]]);
  expect(found('marksman')).toEqual(found('射手'));
});

test('the chronicles are asked for again after a failure, and tell of every hero from both sides', async () => {
  // A response body can be read only once, so a second successful fetch would need another
  // Response.
  const file = new Response(readFileSync('public/assets/data/hero_lore.json'));
  vi.spyOn(globalThis, 'fetch')
    .mockResolvedValueOnce(new Response('', { status: 404 }))
    .mockResolvedValueOnce(file);
  // A failed load answers with an empty result instead of throwing, and it must not be remembered,
  // or the next call would never reach the real file.
  expect((await loadHeroLoreDatabase()).loaded).toBe(false);
  const lore = await loadHeroLoreDatabase();
  expect(lore.list.map(({ heroId, nameZh }) => [heroId, nameZh])).toEqual(
    UI_HEROES.map(({ id, nameZh }) => [id, nameZh]),
  );
  // For each relationship the target must list this hero in return, so a jump in the chronicle can
  // also be made backwards.
  for (const { heroId, relationships } of lore.list) {
    for (const { targetId } of relationships)
      expect(lore.byId.get(targetId)?.relationships).toContainEqual(
        expect.objectContaining({ targetId: heroId }),
      );
  }
  // The blanks around the search text must not count.
  expect(searchLore(lore, ' 幽霜 ').map(({ heroId }) => heroId)).toEqual(['aeria_frost_archer', 'vespera']);
});

test('the bag holds only what is left, and nothing if the server sends no list', async () => {
  const { client } = await running.pagePlayer();
  const left = { itemId: 'rename_card', quantity: 1 };
  // Each row pairs what the server sends with what the bag shows: an item with quantity 0
  // disappears, and a missing list becomes an empty one.
  for (const [items, shown] of [
    [[left, { itemId: 'speaker_horn', quantity: 0 }], [left]],
    [undefined, []],
  ]) {
    // The cast is needed because the second row breaks the type of the answer on purpose.
    vi.spyOn(client, 'assets').mockResolvedValueOnce({ items } as never);
    await refreshBag();
    expect(useBag.getState().bagItems).toEqual(shown);
  }
});

test('a trial card names its hero, whatever underscores the id holds', () => {
  // The first id holds a hero id with underscores of its own, followed by the skin, so splitting
  // at a fixed underscore would cut the name short. The second has nothing after its prefix and
  // must still give a name.
  const names = ['skin_trial_aeria_frost_archer_snow', 'hero_trial_'].map((id) => describeBagItem(id).nameEn);
  expect(names).toEqual(['Aeria Skin Trial (3d)', 'Xuanxiao Hero Trial (3d)']);
});
