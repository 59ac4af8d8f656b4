/*
 * Holds the state of the player's own profile in a store and carries out its changes. Loading
 * fills the store part by part from separate requests. Edits appear at once and are also
 * remembered apart from the server data, so a response that arrives later is laid underneath them
 * and does not undo them. Saves of the card and of the looks share one queue, while renaming goes
 * its own way. Saved roles are copied to the account store, which keeps the rest of the app in
 * step.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { setBalances, useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { previewNote } from '#app/account/tab/account-tab-model';
import type { RankDetail } from '#app/lobby/ranked/ranked-rules';
import { perform } from '#app/shell/server-actions';
import { resolveUiHeroId } from '#catalog/heroes/hero-catalog';
import type { MatchHistoryItem, MatchHistoryStats } from '#shared/account-api/matches';
import {
  type CallingCard,
  DEFAULT_ROLE_LOOKS,
  type RoleLooks,
  type RoleRecord,
} from '#shared/account-api/roles';
import { isForGood } from '#shared/account-api/wallet';
import { FIRST_PLAYER_TITLE, PROFILE_TITLES } from '#shared/economy/player-titles';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { type LocalCallingCard, loadCallingCard, overlayCard, saveCallingCard } from './calling-card';

export interface ProfileState {
  role: RoleRecord | undefined;
  name: string;
  /** Avatar, frame, title and signature as shown. They may not be saved yet. */
  looks: RoleLooks;
  titles: readonly string[];
  card: LocalCallingCard;
  rankDetail: RankDetail | undefined;
  /**
   * Undefined means not loaded yet. Players without an account start with an empty list instead.
   */
  history: MatchHistoryItem[] | undefined;
  stats: MatchHistoryStats | undefined;
  loading: boolean;
  ownedHeroes: readonly string[];
  skinCount: number;
  renameCards: number;
  /** Players without an account can like their own card. */
  liked: boolean;
  renaming: boolean;
}

const HISTORY_LENGTH = 20;
const MIN_NAME_LENGTH = 2;
/**
 * Used for the first figure only. Loaded assets replace it with the real count, which may be
 * lower.
 */
const MIN_SKINS = 3;

/**
 * State and actions of the player's own profile while its window is open. Without an account, changes are
 * only a preview.
 */
export class ProfileModel {
  readonly store: StoreApi<ProfileState>;
  /**
   * Fixed for the life of the model, so a change of region needs a new model.
   */
  private readonly regionId = useAccount.getState().profile.regionId;
  /**
   * The end of the save queue. The next save is chained to it.
   */
  private lastSave = Promise.resolve();
  /** Changed in this window. Another device may have changed the rest of the card or the looks. */
  private readonly cardChanges: Partial<LocalCallingCard> = {};
  /**
   * Kept after a successful save too, so a role read later cannot bring back older looks. A failed
   * save clears it.
   */
  private lookChanges: Partial<RoleLooks> = {};

  constructor() {
    const { profile } = useAccount.getState();
    // Laid over the stored profile for players without an account, who have no server looks to
    // show.
    const tryingOn = { avatarFrame: 'gold', equippedTitle: '穹沙剑仙', signature: '' };
    // `loading` already starts as true for a logged-in player, so the first render before `load`
    // does not pass for a finished, empty profile.
    this.store = createStore<ProfileState>(() => ({
      role: undefined,
      name: profile.summonerName || say('无名仙尊', 'Immortal'),
      looks: looksOf(apiClient.loggedIn ? profile : { ...profile, ...tryingOn }),
      titles: apiClient.loggedIn ? [FIRST_PLAYER_TITLE] : PROFILE_TITLES,
      card: loadCallingCard(),
      rankDetail: undefined,
      history: apiClient.loggedIn ? undefined : [],
      stats: undefined,
      loading: apiClient.loggedIn,
      ownedHeroes: profile.ownedHeroes,
      skinCount: Math.max(MIN_SKINS, profile.ownedHeroes.length),
      renameCards: 0,
      liked: false,
      renaming: false,
    }));
  }

  /** Loads all parts independently. If one fails, its old value is kept. */
  async load(): Promise<void> {
    // Without an account the initial state is all there is.
    if (!apiClient.loggedIn) return;
    const { setState: set } = this.store;
    set({ loading: true });
    // Each part writes to the store as soon as it arrives. `allSettled` waits for all of them,
    // whereas `Promise.all` would reject on the first failure. The role is asked for once more
    // without a region if the regional request fails.
    await Promise.allSettled([
      apiClient
        .roleMe(this.regionId)
        .catch(() => apiClient.roleMe())
        .then(({ role }) => this.wear(role)),
      apiClient
        .rankMe(this.regionId)
        .then(({ rank, ...season }) => set({ rankDetail: { ...rank, ...season } })),
      apiClient.history(undefined, HISTORY_LENGTH).then(({ items }) => set({ history: items })),
      apiClient.historyStats().then(({ stats }) => set({ stats })),
      apiClient.tasks().then(({ titles }) => set({ titles: [FIRST_PLAYER_TITLE, ...titles] })),
      this.loadAssets(),
      this.readCard(),
    ]);
    set({ loading: false });
  }

  /**
   * Applies a card change locally at once and queues the server save for logged-in players.
   */
  updateCard(change: Partial<LocalCallingCard>): void {
    // Has to come before `keepCard`, which lays these recorded changes over the stored card.
    Object.assign(this.cardChanges, change);
    this.keepCard();
    if (apiClient.loggedIn) this.inTurn(() => orNothing(this.saveCard()));
  }

  /**
   * Changes the shown looks without saving. The change is still recorded, so the next `saveLooks`
   * sends it along.
   */
  editLooks(change: Partial<RoleLooks>): void {
    Object.assign(this.lookChanges, change);
    this.store.setState(({ looks }) => ({ looks: { ...looks, ...change } }));
  }

  /** Shows the change immediately and reverts it if the server refuses it. */
  async saveLooks(change: Partial<RoleLooks>): Promise<void> {
    this.editLooks(change);
    if (!apiClient.loggedIn) return showToast(previewNote('个人资料'));
    // Runs when its turn in the queue comes, not when the save is requested.
    const run = async () => {
      try {
        // Read this late, `lookChanges` also contains edits made while waiting. `change` is added
        // again because an earlier save in the queue may have failed and cleared the record.
        const changes = { ...this.lookChanges, ...change };
        const { role } = await apiClient.updateProfile({ regionId: this.regionId, ...changes });
        this.wear(role);
        shareRole(role);
        return ['个人资料已保存并同步！', 'Profile saved & synced!'] as const;
      } catch (error) {
        // Drops all recorded look edits, not just this change. They must go before the looks are
        // restored, or the next `wear` would bring them back.
        this.lookChanges = {};
        // Falls back to the last role from the server, or to the account profile if no role was
        // loaded.
        this.store.setState(({ role }) => ({ looks: looksOf(role ?? useAccount.getState().profile) }));
        // Passed on so that `perform` learns of the failure.
        throw error;
      }
    };
    return this.inTurn(() => perform({ marker: 'looks', failure: ['保存失败', 'Save failed'], run }));
  }

  /**
   * Checks the trimmed name, so surrounding spaces do not count towards the minimum length.
   * Without an account the new name lives in this window only.
   */
  async rename(typed: string): Promise<void> {
    const name = typed.trim();
    if (name.length < MIN_NAME_LENGTH)
      return showToast(say('道号至少需要 2 个字符', 'Name must be at least 2 characters'));
    if (!apiClient.loggedIn) {
      this.store.setState({ name, renaming: false });
      return showToast(previewNote('道号'));
    }
    return perform({
      marker: 'rename',
      failure: ['改名失败', 'Rename failed'],
      // Reads the assets again, among them the number of rename cards left.
      reload: () => orNothing(this.loadAssets()),
      run: async () => {
        const { role, balances } = await apiClient.renameRole({ regionId: this.regionId, name });
        // The input closes here, after the server has accepted the name, so a refused name leaves
        // it open.
        this.store.setState({ role, name: role.name, renaming: false });
        setBalances(balances);
        shareRole(role);
        return [`改名成功！当前道号：${role.name}`, `Renamed to ${role.name}`];
      },
    });
  }

  /**
   * Counts only what `isForGood` accepts. Hero ids are resolved and deduplicated, and a missing
   * rename card entry counts as 0.
   */
  private async loadAssets(): Promise<void> {
    const { heroes, skins, items } = await apiClient.assets();
    this.store.setState({
      ownedHeroes: [...new Set(heroes.filter(isForGood).map(({ heroId }) => resolveUiHeroId(heroId)))],
      skinCount: skins.filter(isForGood).length,
      renameCards: items.find(({ itemId }) => itemId === 'rename_card')?.quantity ?? 0,
    });
  }

  /**
   * Takes over a role from the server but keeps the look edits of this window on top.
   */
  private wear(role: RoleRecord): void {
    this.store.setState({ role, name: role.name, looks: { ...looksOf(role), ...this.lookChanges } });
  }

  private async readCard(): Promise<void> {
    const { loadout } = await apiClient.getLoadout();
    this.keepCard(loadout.callingCard);
  }

  /**
   * Reads the card again before writing, so changes from another device survive unless this window
   * changed the same field. If the read fails, nothing is written.
   */
  private async saveCard(): Promise<void> {
    await this.readCard();
    // The local like boost is held back, as it belongs to the card kept on this device.
    const { likesLocalBoost, ...callingCard } = this.store.getState().card;
    await apiClient.updateLoadout({ callingCard });
  }

  /**
   * Later layers win: the current card, then what was read from the server, then the changes of
   * this window. The result goes to the store and to local storage alike.
   */
  private keepCard(read?: CallingCard): void {
    const card = { ...overlayCard(this.store.getState().card, read), ...this.cardChanges };
    this.store.setState({ card });
    saveCallingCard(card);
  }

  /** Saves one after the other, so that the last change wins. */
  private inTurn(save: () => Promise<unknown>): Promise<void> {
    // `save` must not reject, since a rejected promise would skip the callbacks chained after it
    // and with them the later saves.
    this.lastSave = this.lastSave.then(async () => void (await save()));
    return this.lastSave;
  }
}

/** Signatures written before the game's realm was renamed contain its old name. */
export function looksOf({ avatarHeroId, avatarFrame, equippedTitle, signature }: RoleLooks): RoleLooks {
  // The longer phrase must be replaced first. The shorter name is part of it, so the other order
  // would leave nothing for the longer pattern to match. Missing frames, titles and signatures get
  // defaults.
  return {
    avatarHeroId: resolveUiHeroId(avatarHeroId),
    avatarFrame: avatarFrame || 'gold',
    equippedTitle: equippedTitle || FIRST_PLAYER_TITLE,
    signature:
      signature.replaceAll('征战曜岚', '剑指穹沙').replaceAll('曜岚', '穹沙') || DEFAULT_ROLE_LOOKS.signature,
  };
}

/**
 * Copies name and looks into the account profile, where the name is called `summonerName`. The
 * other profile fields stay untouched.
 */
function shareRole({
  name: summonerName,
  avatarHeroId,
  avatarFrame,
  equippedTitle,
  signature,
}: RoleRecord): void {
  useAccount.setState(({ profile }) => ({
    profile: { ...profile, summonerName, avatarHeroId, avatarFrame, equippedTitle, signature },
  }));
}
