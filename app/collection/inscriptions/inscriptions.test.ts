/*
 * Runs the inscription model and the workshop actions together, against a test server for accounts
 * and against stored records for the device. `enter` opens a page for a new player, and `restart`
 * reads everything again as a reloaded page would, which shows what was really kept. The model and
 * the workshop hold their state in shared stores, so a test has to enter before it edits. Lost
 * answers, second devices and other tabs are imitated by spying on client calls or by writing to
 * the server or the storage directly.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { createMatchFlow } from '#app/lobby/match-flow/match-flow';
import { writeStored } from '#app/settings/stored-record';
import { openPanel } from '#app/shell/shell-model';
import { spawnLineUp } from '#battle/host/spawn-line-up';
import { localCoreConfigOf, resolveLocalCoreConfig } from '#battle/launch-config';
import { DEFAULT_RUNE_PAGE } from '#core/catalogs/rune-catalog';
import { INSCRIPTION_DUST_VALUE } from '#core/content/inscriptions/inscription-inventory';
import { MatchWorld } from '#core/world/match-world';
import { openBattle } from '#server/testing/online-match';
import { startTestServer } from '#server/testing/test-server';
import { applyLedger } from '#server/wallet/ledger';
import { item } from '#shared/economy/reward-grants';
import { SHOP_PACKS } from '#shared/economy/shop-packs';
import {
  bindPageToHero,
  createDefaultInscriptionStore,
  fitAllPages,
  getInscriptionPageForHero,
  type InscriptionStore,
} from '#shared/inscriptions/inscription-store';
import { inscriptionStoreToServerPages } from '#shared/inscriptions/server-pages';
import { keepToastThrough, toastStore } from '#ui/layers/toast-store';
import { loadInscriptionStore, STORE_KEY, saveInscriptionStore } from './device-inscriptions';
import {
  adoptFromOtherTab,
  discardChanges,
  refreshInscriptions,
  resetInscriptions,
  runePageFor,
  savePages,
  useInscriptions,
} from './inscription-model';
import { selectMinor, selectPrimaryTree, selectShard } from './workshop/dao-choices';
import { recycleUnusedInscriptions, resetOwnedInscription, upgradePageToMax } from './workshop/dust-actions';
import {
  createInscriptionPage,
  deleteInscriptionPage,
  duplicateInscriptionPage,
  renameCurrentPage,
  toggleBoundHero,
} from './workshop/page-editing';
import { saveBeforeLeaving, saveWorkshopPages } from './workshop/page-saving';
import { batchEquipInscription, clearInscriptionSlots, equipInscription } from './workshop/slot-editing';
import {
  currentMatrix,
  currentPage,
  currentStore,
  enterWorkshop,
  selectPage,
  selectSlot,
  setCurrentRunePage,
  useWorkshop,
} from './workshop/workshop-model';

/**
 * One server runs for the whole file. Tests with an account ask it for a new player, so they don't
 * see each other's pages.
 */
const server = await startTestServer();
afterAll(() => server.close());

/**
 * An empty slot is null in the matrix and shows up here as undefined.
 */
const redLevels = () => currentMatrix().red.map((slot) => slot?.level);
/**
 * Adds the dust value of every owned copy to the dust in hand. Upgrading, resetting and recycling
 * only turn one into the other, so this sum must not change.
 */
const allDust = ({ dust, inventory }: InscriptionStore) =>
  Object.values(inventory)
    .flat()
    .reduce((sum, level) => sum + INSCRIPTION_DUST_VALUE[level]!, dust);
const toast = () => toastStore.getState()?.text;

/**
 * On the device there is no player: `void` makes the value undefined, and the `!` hides that from
 * the types. Only tests on the account road may use the result.
 */
async function enter(road: 'account' | 'device') {
  const player = road === 'account' ? await server.pagePlayer() : void server.openPage();
  await restart();
  return player!;
}

/**
 * The reset drops the state in memory and reads the stored records, then the refresh asks the
 * server, which does nothing for a guest. The workshop is entered last, with the pages already
 * loaded, and for the hero to whom later choices go.
 */
async function restart() {
  resetInscriptions();
  await refreshInscriptions();
  enterWorkshop('pk_jianxian');
}

test.each(['account', 'device'] as const)('%s: a page is made, raised, bound and kept', async (road) => {
  await enter(road);
  createInscriptionPage();
  batchEquipInscription('ins_r_yanhuo', 10);
  // These are the owned copies, best first: three at level 5, three at level 3, and the rest at
  // level 1.
  expect(redLevels()).toEqual([5, 5, 5, 3, 3, 3, 1, 1, 1, 1]);
  // Two upgrades at once stand for a double press. The third call must find nothing left to raise.
  await Promise.all([upgradePageToMax(), upgradePageToMax()]);
  await upgradePageToMax();
  expect(toast()).toBe('当前铭文页已全部达到 Lv.5 满级！');
  await resetOwnedInscription('ins_r_yanhuo', 'one');
  await recycleUnusedInscriptions();
  toggleBoundHero('pk_jianxian');
  expect(await saveWorkshopPages()).toBe(true);
  await restart();
  // The reset took one of the ten copies from level 5 back to 1. Fitting gives the best copies out
  // first, so the weak one ends up in the last slot.
  expect(redLevels()).toEqual([5, 5, 5, 5, 5, 5, 5, 5, 5, 1]);
  expect(runePageFor('pk_jianxian')).toEqual(currentPage().runePage);
  expect(currentStore().inventory.ins_b_jiling).toEqual(new Array(10).fill(1));
  // Dust was spent, refunded and gained on the way, but the total still equals that of a store
  // nobody has touched.
  expect(allDust(currentStore())).toBe(allDust(createDefaultInscriptionStore()));
});

/** The hero at the start of a match against bots. */
function heroInBattle(initialHeroId: string) {
  // The flow only has to produce the launch request, so its callbacks do nothing.
  const flow = createMatchFlow({
    modeId: 'classic_1v1',
    aiTier: 'normal',
    isRankedBp: false,
    initialHeroId,
    initialSpells: [],
    inscriptionStore: currentStore(),
    playerName: 'Me',
    seed: 1,
    onCommitLaunch() {},
    onOpenRuneWorkshop() {},
    onCancel() {},
  });
  // Takes the same steps from request to config to line-up, but places the heroes in a bare world,
  // so that their stats can be read without playing.
  const config = resolveLocalCoreConfig(localCoreConfigOf({ kind: 'local', ...flow.request() }), 0);
  return spawnLineUp(new MatchWorld({ modeId: config.modeId, seed: 1 }), config).localHero;
}

test.each(['account', 'device'] as const)(
  '%s: a bound page counts in battle, though another is active',
  async (road) => {
    await enter(road);
    const { activePageId } = currentStore();
    createInscriptionPage();
    toggleBoundHero('lyra');
    // Measured while the bound page is still empty, so the later difference comes from the
    // inscriptions alone.
    const bare = heroInBattle('lyra').stats;
    batchEquipInscription('ins_r_zhenming', 10);
    await upgradePageToMax();
    // Makes the earlier page active again. As the change isn't marked as alone, the unsaved new
    // page and its binding are saved with it.
    await savePages(activePageId, (store) => ({ ...store, activePageId }));
    await restart();
    // Ten copies at full level give 1.2 armor each, 12 in all. The active page would not give this
    // difference.
    expect(heroInBattle('lyra').stats.armor - bare.armor).toBeCloseTo(10 * 1.2);
  },
);

test('a slot takes the next owned copy until a battle sorts them once saved, and the selection moves on to an empty one', async () => {
  await enter('device');
  equipInscription('ins_r_chengfeng');
  expect(currentMatrix().red[9]).toEqual({ id: 'ins_r_chengfeng', level: 1 });
  createInscriptionPage();
  selectSlot('red', 4);
  equipInscription('ins_r_yanhuo');
  // Slot 4 was filled by hand, so the selection goes to the first empty slot, which is 0.
  expect(useWorkshop.getState().selectedSlot).toEqual({ color: 'red', index: 0 });
  batchEquipInscription('ins_r_yanhuo', 5);
  // Slot 4 already holds one of the three level 5 copies. The five new ones take the next best in
  // order: 5 and 5 for slots 0 and 1, 3 and 3 for slots 2 and 3, then 3 for slot 5. Slot 6 stays
  // empty.
  expect(redLevels().slice(0, 7)).toEqual([5, 5, 3, 3, 5, 3, undefined]);
  toggleBoundHero('lyra');
  const redInBattle = () => runePageFor('lyra').inscriptions?.red.map((slot) => slot?.level);
  // Battles use the last saved pages, so the unfinished page with its empty slots does not count
  // yet, though it is bound to this hero.
  expect(redInBattle()).not.toContain(undefined);
  await saveWorkshopPages();
  // The same six copies as before, now sorted: fitting for battle moves the level 5 copy from slot
  // 4 to slot 2.
  expect(redInBattle()?.slice(0, 7)).toEqual([5, 5, 5, 3, 3, 3, undefined]);
});

test("unsaved pages outlive a refresh, a save that was under way and the page, and never become the device's", async () => {
  const { client } = await enter('account');
  renameCurrentPage('first');
  await refreshInscriptions();
  // Taken before the spy replaces it, so that the mock can still send the real request.
  const { saveRunePages } = client;
  vi.spyOn(client, 'saveRunePages').mockImplementationOnce((...list) => {
    // Renames while the save is under way. The request already carries 'first', so 'second' must
    // remain as an unsaved change on top of it.
    renameCurrentPage('second');
    return saveRunePages(...list);
  });
  await saveWorkshopPages();
  await refreshInscriptions();
  expect(currentPage().name).toBe('second');
  discardChanges();
  expect(currentPage().name).toBe('first');
  renameCurrentPage('third');
  // Without an account id, and with nothing stored for the device, this reads the copy of the last
  // account. Discarding wrote that copy with 'first', while 'third' went only into the record of
  // unsaved changes.
  expect(loadInscriptionStore().pages[0]!.name).toBe('first');
  await restart();
  expect(currentPage().name).toBe('third');
  expect(await saveWorkshopPages()).toBe(true);
  await restart();
  expect([currentPage().name, useInscriptions.getState().lastSaved]).toEqual(['third', null]);
});

test("an account's pages serve without its server, but never replace newer ones, nor a guest's own", async () => {
  const { client } = await enter('account');
  const { accountId } = client;
  renameCurrentPage('mine');
  await saveWorkshopPages();
  // The refresh swallows this rejection, so the stored copy is shown but `isRead` stays false. The
  // save then fails before it asks the server for anything.
  const failing = vi.spyOn(client, 'runePages').mockRejectedValue(new Error('offline'));
  await restart();
  expect([currentPage().name, useInscriptions.getState().isRead]).toEqual(['mine', false]);
  expect(await saveWorkshopPages()).toBe(false);
  failing.mockRestore();

  // With the session set aside there is no account id. The device has no pages of its own yet, so
  // it starts from the account's copy.
  client.setSessionAside();
  await restart();
  expect(currentPage().name).toBe('mine');
  // From here on the device has its own record, which is preferred to the account's copy.
  renameCurrentPage('offline');
  await restart();
  expect(currentPage().name).toBe('offline');
  client.takeUpStoredSession();
  expect(client.accountId).toBe(accountId);
  await restart();
  // The guest's rename stayed in the device's record and did not reach the account.
  expect(currentPage().name).toBe('mine');
});

test("a change of the device's pages keeps what another tab has stored since", async () => {
  await enter('device');
  const { pages, ...rest } = currentStore();
  // Writes straight to the storage, past the model, as another tab would. The state in memory is
  // now out of date.
  saveInscriptionStore({ ...rest, pages: pages.with(1, { ...pages[1]!, name: 'other' }) });
  // Must come before the rename: a change stores the whole list, so the old state in memory would
  // overwrite 'other'.
  adoptFromOtherTab({ key: STORE_KEY });
  renameCurrentPage('mine');
  expect(loadInscriptionStore().pages.slice(0, 2)).toMatchObject([{ name: 'mine' }, { name: 'other' }]);
});

test('recycling leaves the levels of saved pages, which the player may still go back to', async () => {
  await enter('account');
  const before = currentMatrix();
  clearInscriptionSlots('red');
  // The red copies are free in the edited page but still used by the saved one, so recycling has
  // to leave them. Otherwise discarding would bring the page back with lower levels.
  await recycleUnusedInscriptions();
  discardChanges();
  expect(currentMatrix()).toEqual(before);
  clearInscriptionSlots('red');
  await recycleUnusedInscriptions();
  // The first recycling already took what neither version uses. Only copies held by the saved page
  // are left, so the toast asks the player to save first.
  expect(toast()).toMatch('请先保存修改');
  discardChanges();
  await recycleUnusedInscriptions();
  // After discarding, the page uses those copies again, so now the toast says that none are
  // unequipped.
  expect(toast()).toMatch('没有未装配');
});

test('dust that moved while the answer was lost is shown, with the true words', async () => {
  const { client } = await enter('account');
  const { fetch } = client.device;
  // The request reaches the server and takes effect there, and only its answer is lost. This holds
  // for one request, so those after it can find out what happened.
  const loseAnswer = () =>
    vi.spyOn(client.device, 'fetch').mockImplementationOnce(async (...request) => {
      await fetch(...request);
      throw new TypeError('Failed to fetch');
    });
  createInscriptionPage();
  batchEquipInscription('ins_r_yanhuo', 10);
  loseAnswer();
  await upgradePageToMax();
  expect(toast()).toMatch('一键升级成功');
  loseAnswer();
  await resetOwnedInscription('ins_r_yanhuo', 'one');
  const { dust, inventory } = await client.inscriptionsState();
  // Compared with the server's own numbers, since a guess from before the lost answer could show
  // dust that is already spent.
  expect(currentStore()).toMatchObject({ dust, inventory });
  expect(toast()).toMatch('已无损重置');
});

test('recycling leaves the levels of pages that were saved on another device in the meantime', async () => {
  const player = await enter('account');
  const other = await server.otherDevice(player);
  batchEquipInscription('ins_r_yanhuo', 10);
  // Builds the list here and then discards it, so this device does not know about the page that
  // the other one saves next.
  const { pages } = inscriptionStoreToServerPages(currentStore());
  discardChanges();
  await other.client.saveRunePages(pages, 0);
  await recycleUnusedInscriptions();
  // The first call recycles what is really unused, the second must find nothing. Had the first one
  // missed the other device's page, the levels read below would be lower.
  await recycleUnusedInscriptions();
  expect(toast()).toMatch('没有未装配');
  await restart();
  expect(redLevels()).toEqual([5, 5, 5, 3, 3, 3, 1, 1, 1, 1]);
});

test('a save keeps what was changed on another device in the meantime', async () => {
  const player = await enter('account');
  const other = await server.otherDevice(player);
  const [first, second, third] = inscriptionStoreToServerPages(currentStore()).pages;
  const names = () => currentStore().pages.map(({ name }) => name);
  const theirs = { ...third!, name: 'theirs', boundHeroIds: ['lyra'] };
  await other.client.saveRunePages([first!, { ...second!, name: 'renamed' }, theirs], 1);
  // Both saves start at once but run in turn. Each reads the latest pages first, so the second
  // builds on the result of the first.
  await Promise.all(
    ['lyra', 'vagner'].map((heroId, index) => {
      const pageId = `page_default_${index + 1}`;
      return savePages(pageId, (store) => bindPageToHero(store, pageId, heroId));
    }),
  );
  expect(names()).toEqual([first!.name, 'renamed', 'theirs']);
  // The other device's active page, at index 1, is kept. A hero is bound to one page at most, so
  // binding lyra to the first page takes her off 'theirs'.
  expect(currentStore()).toMatchObject({
    activePageId: 'page_default_2',
    pages: [
      { boundHeroIds: expect.arrayContaining(['lyra']) },
      { boundHeroIds: expect.arrayContaining(['vagner']) },
      { boundHeroIds: [] },
    ],
  });

  selectPage('page_default_1');
  renameCurrentPage('mine');
  toggleBoundHero('vagner');
  // While this device has unsaved edits in the first page, the other one replaces all the pages
  // after it. The save must join both: the own name on page one, then the seven new pages, eight
  // in all.
  await other.client.saveRunePages([first!, ...Array.from({ length: 7 }, () => theirs)], 1);
  expect([await saveWorkshopPages(), names()[0]]).toEqual([true, 'mine']);
  expect((await other.client.runePages()).pages.map(({ name }) => name)).toEqual(names());
  expect(names()).toHaveLength(8);

  await other.client.saveRunePages([theirs], 0);
  renameCurrentPage('still mine');
  // The other device deleted the first page, but it was edited here, so it comes back. The pages
  // that were not edited here stay deleted.
  expect([await saveWorkshopPages(), names()]).toEqual([true, ['still mine', 'theirs']]);
});

test('a save that got no answer neither doubles a new page nor brings back what was undone since', async () => {
  const { client } = await enter('account');
  const { saveRunePages } = client;
  // The server stores the list, then the client is told that it failed. The new page now has an id
  // on the server that this device has not seen.
  vi.spyOn(client, 'saveRunePages').mockImplementationOnce(async (...list) => {
    await saveRunePages(...list);
    throw new Error('offline');
  });
  const { name } = currentPage();
  renameCurrentPage('undone');
  toggleBoundHero('lyra');
  const { id } = currentPage();
  createInscriptionPage();
  expect(await saveWorkshopPages()).toBe(false);
  renameCurrentPage('mine');
  selectPage(id);
  // Goes back to the name and heroes from before the failed save. Compared with the last known
  // save this looks like no change at all, so the model has to notice that the failed save did
  // arrive, or 'undone' would return.
  renameCurrentPage(name);
  toggleBoundHero('lyra');
  expect(await saveWorkshopPages()).toBe(true);
  expect([currentPage().name, currentPage().boundHeroIds.includes('lyra')]).toEqual([name, false]);
  // Six pages come by default, so exactly one may follow. A doubled page would make this list
  // longer.
  expect(currentStore().pages.slice(6)).toMatchObject([{ name: 'mine' }]);
});

test.each(['account', 'device'] as const)(
  "%s: choosing a hero's page outside of the workshop saves nothing that is unfinished in it",
  async (road) => {
    await enter(road);
    const red = currentMatrix().red;
    clearInscriptionSlots('red');
    // The last argument marks the change as alone: it is applied to the saved pages and sent, and
    // also to the edited ones, which stay unsaved.
    await savePages('page_default_1', (store) => bindPageToHero(store, 'page_default_1', 'lyra'), true);
    // In battle the hero gets the red slots as saved, not the emptied ones of the workshop.
    expect(runePageFor('lyra').inscriptions?.red).toEqual(red);
    const boundHeroIds = expect.arrayContaining(['lyra']);
    expect(currentPage()).toMatchObject({
      boundHeroIds,
      runePage: { inscriptions: { red: red.map(() => null) } },
    });
    discardChanges();
    // Discarding brings back the red slots but keeps the binding, because that was saved.
    expect(currentPage()).toMatchObject({ boundHeroIds, runePage: { inscriptions: { red } } });
  },
);

test('an assignment is kept when a refresh arrives before the response to its save', async () => {
  const { client } = await enter('account');
  const { saveRunePages } = client;
  vi.spyOn(client, 'saveRunePages').mockImplementationOnce(async (...list) => {
    // Nothing is unsaved here, so the refresh replaces the very pages the save started from. If
    // that were taken for a change by the player, the old pages would stay on show and the new
    // binding would be missing.
    await refreshInscriptions();
    return saveRunePages(...list);
  });
  await savePages('page_default_3', (store) => bindPageToHero(store, 'page_default_3', 'lyra'));
  const { store, lastSaved } = useInscriptions.getState();
  expect([store.pages[2]!.boundHeroIds, lastSaved]).toEqual([expect.arrayContaining(['lyra']), null]);
});

const heroIds = ['pk_jianxian', 'libai', 'aeria_frost_archer', 'vagner', 'orik', 'lyra'];
/**
 * Looks at the pages as shown, unsaved changes included. The names come in the order of `heroIds`,
 * so the first belongs to the hero for whom the workshop was entered.
 */
const usedPages = () => heroIds.map((heroId) => getInscriptionPageForHero(currentStore(), heroId).name);
const suitingOthers = ['暴击吸血', '攻速暴击', '法穿爆发', '坦度回血', '极速冷却'];

test('until the player chooses, each hero has the page that suits him; what he makes or chooses goes to the hero for whom he came', async () => {
  await enter('account');
  expect(usedPages()).toEqual(['物理百穿', ...suitingOthers]);
  selectPage('page_default_3');
  clearInscriptionSlots('red');
  await saveWorkshopPages();
  // Editing a page and saving it does not assign it to the hero, and neither does a second save
  // with nothing new in it.
  await saveWorkshopPages();
  expect(usedPages()).toEqual(['物理百穿', ...suitingOthers]);
  // This time the page is only selected and then saved without an edit, which counts as choosing
  // it.
  selectPage('page_default_2');
  await saveWorkshopPages();
  expect(usedPages()).toEqual(['攻速暴击', ...suitingOthers]);
  createInscriptionPage({ name: 'mine', runePage: currentPage().runePage });
  await saveWorkshopPages();
  expect(usedPages()).toEqual(['mine', ...suitingOthers]);
  createInscriptionPage({ name: 'his', runePage: currentPage().runePage });
  // Bound to another hero before it is saved, so the new page does not go to the first hero as
  // well. He keeps 'mine', and the toast says so.
  toggleBoundHero('vagner');
  await saveWorkshopPages();
  expect(usedPages()[0]).toBe('mine');
  expect(toast()).toContain('（玄霄仍用【mine】）');
  deleteInscriptionPage(currentPage().id);
  // Looked up by name, as deleting the current page has changed which one is shown. With both
  // pages gone, the heroes fall back to those that suit them.
  deleteInscriptionPage(currentStore().pages.find(({ name }) => name === 'mine')!.id);
  expect(usedPages()).toEqual(['物理百穿', ...suitingOthers]);
});

test('whoever had one page for all before pages bore heroes keeps it, unless it was the first he was given', async () => {
  const { client } = await enter('account');
  const withoutLevels = fitAllPages({ ...createDefaultInscriptionStore(), inventory: {} });
  const { pages } = inscriptionStoreToServerPages(withoutLevels);
  // Sends a list past the model, with a chosen active page, and then loads it as a returning
  // player would.
  const read = async (activeIndex: number, ...own: typeof pages) => {
    await client.saveRunePages([...pages, ...own], activeIndex);
    await restart();
    return usedPages();
  };
  expect(await read(0)).toEqual(['物理百穿', ...suitingOthers]);
  // An active page other than the first shows a choice, so all heroes keep it. The set has one
  // entry if they agree.
  expect(new Set(await read(3))).toEqual(new Set(['暴击吸血']));
  // Here the first page is active, but a page of the player's own has been added. That is enough
  // to leave the active page to everyone.
  expect(new Set(await read(0, { ...pages[1]!, name: 'own' }))).toEqual(new Set(['物理百穿']));
  selectPage(currentStore().pages[6]!.id);
  toggleBoundHero('lyra');
  deleteInscriptionPage(currentPage().id);
  // Without its own page, lyra falls back to the active one like the others, not to the page that
  // would suit her.
  expect(new Set(usedPages())).toEqual(new Set(['物理百穿']));
});

test('saving activates the page that is shown, and leaving waits for a save under way', async () => {
  await enter('account');
  const chosenId = currentStore().pages[1]!.id;
  selectPage(chosenId);
  equipInscription('ins_r_yanhuo');
  // The second call starts while the first save is still running, and both have to report success.
  expect(await Promise.all([saveWorkshopPages(), saveBeforeLeaving()])).toEqual([true, true]);
  expect(currentStore()).toMatchObject({ activePageId: chosenId, pages: { 1: { id: chosenId } } });
});

test('a page stays the one shown and chosen, though another has its name or it gets a new one', async () => {
  await enter('account');
  // Two copies of one page are alike, so only their ids can tell them apart.
  duplicateInscriptionPage();
  duplicateInscriptionPage();
  await saveWorkshopPages();
  const ids = () => currentStore().pages.map(({ id }) => id);
  // Read after saving, so these are the ids as they stand once the server has answered.
  const before = ids();
  selectPage(before[6]!);
  equipInscription('ins_r_yanhuo');
  await saveWorkshopPages();
  renameCurrentPage('mine');
  await saveWorkshopPages();
  // Neither an edit nor a new name may change an id or move the shown page to its twin.
  expect([ids(), currentStore().pages[6]]).toEqual([before, currentPage()]);
  expect(currentPage()).toMatchObject({ name: 'mine', id: before[6] });
});

test('nothing is saved over pages that were never loaded, nor with a locked shard unless the player leaves', async () => {
  await enter('account');
  setCurrentRunePage(selectShard(currentPage().runePage, 0, 'as'));
  // In the workshop a locked shard stops the save with a message, so that the player can choose
  // another.
  expect([await saveWorkshopPages(), toast()]).toEqual([false, expect.stringContaining('尚未解锁')]);
  renameCurrentPage('攻速');
  // On leaving nobody is there to choose, so the save goes through with a free shard in its place:
  // 'as' in the first slot becomes 'adaptive'.
  expect(await saveBeforeLeaving()).toBe(true);
  // Opening another panel must not take the message away before it is read.
  keepToastThrough(() => openPanel('store'));
  expect(toast()).toContain('暂由免费碎片代替');
  expect(currentPage()).toMatchObject({ name: '攻速', runePage: { shards: ['adaptive', 'adaptive', 'hp'] } });
  // A reset without a refresh: the account's pages have not been read, so saving is refused.
  resetInscriptions();
  expect([await saveWorkshopPages(), useInscriptions.getState().isRead]).toEqual([false, false]);
});

test('the server checks all levels, shards and counts, and gives an online hero its assigned page', async () => {
  const player = await server.player();
  const { client } = player;
  const { pages } = inscriptionStoreToServerPages(createDefaultInscriptionStore());
  const page = pages[0]!;
  // An empty list and a doubled one break the count of pages. The two between them differ from a
  // valid page in a single field.
  for (const bad of [
    [],
    [{ ...page, keystone: 'r_k_aery' }],
    [{ ...page, shards: ['attack_speed', 'mr', 'hp'] }],
    [...pages, ...pages],
  ]) {
    await expect(client.saveRunePages(bad, 0)).rejects.toThrow();
  }
  // Claims level 5 for an inscription that a new player owns at level 1. The list is accepted, but
  // the hero enters the match with level 1, on the bound page and not on the active one at index
  // 0.
  const inscriptions = { red: [{ id: 'ins_r_chengfeng', level: 5 }], blue: [], green: [] };
  await client.saveRunePages([page, { ...page, inscriptions, boundHeroIds: ['pk_jianxian'] }], 0);
  const { hero } = openBattle(server, 'match_3v3', { blue: [player], red: [] }).seats[0]!;
  expect(hero.runePage?.inscriptions?.red[0]).toEqual({ id: 'ins_r_chengfeng', level: 1 });

  // Some of the twenty resets may be refused, so they are only awaited. However they overlap, the
  // dust must end at 48000; a copy paid out twice would push it higher.
  await Promise.allSettled(Array.from({ length: 20 }, () => client.resetInscription('ins_r_posha', 'all')));
  expect((await client.inscriptionsState()).dust).toBe(32000 + 16000);
});

test('a stored page with runes and heroes that an update has removed is played online as shown, and can be saved', async () => {
  const player = await enter('account');
  toggleBoundHero('pk_jianxian');
  await saveWorkshopPages();
  const { db } = server.server;
  const { data } = db.get<{ data: string }>(
    'SELECT data FROM inscriptions WHERE account_id = ?',
    player.accountId,
  )!;
  // Edits the stored text directly, since a save would not accept unknown ids. With a string as
  // pattern, only the first match is replaced.
  const older = data.replace('r_k_conq', 'r_k_gone').replace('"pk_jianxian"', '"gone","pk_jianxian"');
  db.run('UPDATE inscriptions SET data = ? WHERE account_id = ?', older, player.accountId);
  await restart();
  const { hero } = openBattle(server, 'match_3v3', { blue: [player], red: [] }).seats[0]!;
  // Server and client repair the old record separately, and must arrive at the same runes.
  expect(hero.runePage).toEqual(runePageFor('pk_jianxian'));
  renameCurrentPage('mine');
  expect(await saveWorkshopPages()).toBe(true);
});

test('a player who has bought every page slot can fill, save and recycle all pages', async () => {
  const { client, accountId } = await enter('account');
  const packs = SHOP_PACKS.filter(({ id }) => id.startsWith('rune_page_slot'));
  // Adds up how often each pack can be bought. The ledger then grants that many slots at once,
  // without a purchase.
  const slots = packs.reduce((sum, { limit }) => sum + limit!.count, 0);
  applyLedger(server.server, { accountId, reason: 'test', grant: [item('rune_page_slot', slots)] });
  await restart();
  const { maxPages } = currentStore();
  // Relies on every call adding a page. If one were refused below the limit, the loop would not
  // end.
  while (currentStore().pages.length < maxPages) duplicateInscriptionPage();
  expect(await saveWorkshopPages()).toBe(true);
  expect((await client.runePages()).pages).toHaveLength(maxPages);
  // Leaves an unsaved change, so recycling has to cope with two versions of a full list.
  renameCurrentPage('edited');
  await recycleUnusedInscriptions();
  expect(toast()).toContain('已无损回收');
});

test('a spoiled record is repaired field by field, and keeps every page', () => {
  server.openPage();
  const runePage = {
    primaryTree: 'pojun',
    secondaryTree: 'pojun',
    primaryMinors: ['x', 'r_m_coup', 'r_m_coup'],
    shards: ['armor', 'as', 'cdr'],
  };
  // The first page has a blank name, no id, a hero given twice and a number among the heroes. The
  // other 59 are null, and each must still become a page.
  const pages = [{ name: '  ', runePage, boundHeroIds: ['lyra', 'lyra', 7] }, ...new Array(59).fill(null)];
  writeStored('vantor_rift_v4_inscriptions_v1', { pages, dust: 12.7, maxPages: 60, activePageId: 'gone' });
  const store = loadInscriptionStore();
  // 12.7 is rounded down to 12, and the unknown active id falls back to the first page, which gets
  // its id from its position.
  expect(store).toMatchObject({ dust: 12, maxPages: 60, activePageId: 'page_1' });
  expect(store.pages).toHaveLength(60);
  expect(store.pages[0]).toMatchObject({
    name: '铭文页 1',
    boundHeroIds: ['lyra'],
    runePage: {
      secondaryTree: 'duopo',
      primaryMinors: ['r_m_coup', 'r_m_triumph', 'r_m_legend'],
      shards: ['adaptive', 'adaptive', 'hp'],
    },
  });
});

test('the secondary tree changes if it equals the primary one, and the oldest minor rune is replaced by a new one', () => {
  expect(selectPrimaryTree(DEFAULT_RUNE_PAGE, 'panshi')).toMatchObject({
    keystone: 'r_k_grasp',
    secondaryTree: 'pojun',
    secondaryMinors: ['r_m_triumph', 'r_m_legend'],
  });
  // The first of the three runes drops out, the others move up, and the new one goes to the end,
  // so the order tells which is oldest.
  expect(selectMinor(DEFAULT_RUNE_PAGE, 'primaryMinors', 'r_m_calm').primaryMinors).toEqual([
    'r_m_legend',
    'r_m_coup',
    'r_m_calm',
  ]);
});
