import { createStore, type StoreApi } from 'zustand/vanilla';
import type { AccountProfile, AssetsPatch } from '#app/account/account-profile';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { failureText } from '#app/shell/shell-model';
import { resolveUiHeroId } from '#catalog/heroes/hero-catalog';
import {
  DEFAULT_ROLE_LOOKS,
  type RenameCost,
  type RoleLooks,
  type RoleRecord,
} from '#shared/account-api/roles';
import { FIRST_PLAYER_TITLE, PLAYER_TITLES } from '#shared/economy/player-titles';
import { say } from '#ui/language/i18n';

export interface AccountTabHost {
  profile: AccountProfile;
  onAssetsUpdated?: (patch?: AssetsPatch) => void;
  onProfileUpdated?: (patch: { summonerName?: string; avatarHeroId?: string }) => void;
  /** By default, signing out closes the window. */
  onLogout?: () => void;
  onClose: () => void;
  onToast: (text: string) => void;
}

interface AccountTabState {
  role: RoleRecord | undefined;
  /** Avatar, frame, title and signature as shown. They may not be saved yet. */
  looks: RoleLooks;
  titles: readonly string[];
  renameText: string;
  nameCheck: { valid: boolean; message: string } | undefined;
  renaming: boolean;
  savingProfile: boolean;
  /** The open dialog. The last two ask guests whether they really want to sign out. */
  dialog: 'rename' | 'account' | 'feedback' | 'guest_without_key' | 'guest_with_key' | undefined;
}

const NAME_CHECK_DELAY_MS = 300;

/** State and actions for the player's role and card while the window is open. */
export class AccountTabModel {
  readonly store: StoreApi<AccountTabState>;
  private pendingCheck: ReturnType<typeof setTimeout> | undefined;
  private lastSave = Promise.resolve();
  /** What the player has changed since the looks were read. Another device may have changed the rest. */
  private lookChanges: Partial<RoleLooks> = {};

  constructor(public host: AccountTabHost) {
    this.store = createStore<AccountTabState>(() => ({
      role: undefined,
      looks: looksOf(apiClient.loggedIn ? host.profile : { ...host.profile, avatarFrame: 'gold' }),
      titles: apiClient.loggedIn ? [FIRST_PLAYER_TITLE] : PLAYER_TITLES,
      renameText: host.profile.summonerName,
      nameCheck: undefined,
      renaming: false,
      savingProfile: false,
      dialog: undefined,
    }));
  }

  async refreshAccount(): Promise<void> {
    if (!apiClient.loggedIn) return;
    const { looks: before } = this.store.getState();
    const [reply, tasks] = await Promise.all([
      orNothing(apiClient.roleMe(this.host.profile.regionId).catch(() => apiClient.roleMe())),
      orNothing(apiClient.tasks()),
    ]);
    if (!reply) return;
    const { role } = reply;
    const titles = new Set(
      [FIRST_PLAYER_TITLE, ...(tasks?.titles ?? []), role.equippedTitle].filter(Boolean),
    );
    this.store.setState({ role, titles: [...titles] });
    // Changes made by the player in the meantime are newer than the reply.
    if (this.store.getState().looks !== before) return;
    this.store.setState({ looks: looksOf(role) });
    this.lookChanges = {};
  }

  showDialog(dialog: AccountTabState['dialog']): void {
    this.store.setState({ dialog });
  }

  openRenameEditor(): void {
    this.store.setState({ dialog: 'rename', renameText: this.name });
  }

  closeRenameEditor(): void {
    this.abandonNameCheck();
    this.store.setState({ dialog: undefined });
  }

  /** Asks the server whether the name is available when the player has stopped typing for a moment. */
  typeName(renameText: string): void {
    this.abandonNameCheck();
    this.store.setState({ renameText });
    const name = renameText.trim();
    if (!name || name === this.name) return;
    const check = setTimeout(async () => {
      const verdict = await orNothing(apiClient.checkName('role', name));
      if (!verdict || check !== this.pendingCheck) return;
      this.store.setState({
        nameCheck: { valid: verdict.valid, message: say(verdict.messageZh, verdict.messageEn) },
      });
    }, NAME_CHECK_DELAY_MS);
    this.pendingCheck = check;
  }

  async submitRename(): Promise<void> {
    const { renameText, nameCheck, renaming } = this.store.getState();
    const name = renameText.trim();
    if (renaming) return;
    if (!name) return this.host.onToast(say('请输入有效道号名称', 'Enter a valid name'));
    if (nameCheck?.valid === false) return this.host.onToast(nameCheck.message);
    if (!apiClient.loggedIn)
      return this.host.onToast(say('请先登录账号后再修改道号', 'Please sign in to rename'));
    this.store.setState({ renaming: true });
    try {
      const { role, balances, cost } = await apiClient.renameRole({ regionId: this.regionId, name });
      this.store.setState({ role });
      this.closeRenameEditor();
      this.host.onAssetsUpdated?.({ balances });
      this.host.onProfileUpdated?.({ summonerName: role.name });
      this.host.onToast(
        say(`道号已更新为【${role.name}】（${costTextZh(cost)}）`, `Renamed to ${role.name}`),
      );
    } catch (error) {
      this.host.onToast(failureText(error, say('改名失败', 'Rename failed')));
    } finally {
      this.store.setState({ renaming: false });
    }
  }

  editLooks(patch: Partial<RoleLooks>): void {
    this.lookChanges = { ...this.lookChanges, ...patch };
    this.store.setState(({ looks }) => ({ looks: { ...looks, ...patch } }));
  }

  /**
   * The card shows changes immediately. Saves are sent one after the other, so that the last choice is
   * kept.
   */
  async saveRoleProfile(patch: Partial<RoleLooks> = {}): Promise<void> {
    this.editLooks(patch);
    if (!apiClient.loggedIn) return this.host.onToast(previewNote('本地资料'));
    this.lastSave = this.lastSave.then(() => this.sendLooks());
    return this.lastSave;
  }

  /** Guests must confirm this first. */
  async signOutFromModal(): Promise<void> {
    if (!apiClient.loggedIn) return this.host.onToast(say('当前为本地试玩会话', 'Local guest session'));
    if (apiClient.guestNeedsBinding) return this.showDialog('guest_without_key');
    return apiClient.isLocalGuest ? this.showDialog('guest_with_key') : this.signOut();
  }

  /** Waits for no answer, because a late one would close a window of the next login. */
  signOut(): void {
    void apiClient.logout();
    this.leave();
    // Shown last, because a closing window removes its messages.
    this.host.onToast(say('已安全退出登录', 'Signed out'));
  }

  leave(): void {
    (this.host.onLogout ?? this.host.onClose)();
  }

  private get name(): string {
    return this.store.getState().role?.name ?? this.host.profile.summonerName;
  }

  private get regionId(): string {
    return (this.store.getState().role ?? this.host.profile).regionId;
  }

  private abandonNameCheck(): void {
    clearTimeout(this.pendingCheck);
    this.pendingCheck = undefined;
    this.store.setState({ nameCheck: undefined });
  }

  private async sendLooks(): Promise<void> {
    this.store.setState({ savingProfile: true });
    try {
      const { role } = await apiClient.updateProfile({
        regionId: this.regionId,
        ...this.lookChanges,
        signature: this.lookChanges.signature?.trim(),
      });
      this.store.setState({ role });
      this.host.onProfileUpdated?.({ avatarHeroId: role.avatarHeroId });
      this.host.onToast(say('仙尊资料已保存并同步！', 'Profile saved!'));
    } catch (error) {
      this.host.onToast(failureText(error, say('资料保存失败', 'Profile update failed')));
    } finally {
      this.store.setState({ savingProfile: false });
    }
  }
}

/** What players without an account change is gone once the window closes. */
export const previewNote = (what: string) =>
  say(`${what}预览已更新（登录后修改才会保存）`, 'Only a preview. Sign in first to save changes.');

function looksOf({ avatarHeroId, avatarFrame, equippedTitle, signature }: RoleLooks): RoleLooks {
  return {
    avatarHeroId: resolveUiHeroId(avatarHeroId),
    avatarFrame: avatarFrame || 'gold',
    equippedTitle,
    signature: signature || DEFAULT_ROLE_LOOKS.signature,
  };
}

function costTextZh({ kind, amount }: RenameCost): string {
  if (kind === 'free') return '首次免费改名';
  return kind === 'rename_card' ? '消耗改名卷轴×1' : `消耗灵石 ${amount}`;
}
