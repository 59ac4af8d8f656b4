/*
 * Defines the operations on a player's roles and loadout, with the default looks and the rule for
 * showing a signature. Changes of name, looks and loadout are settled once, so a late repeat gets
 * the first reply and can't undo a newer change. `createRole` is merely repeatable, because a
 * second role is refused anyway.
 */
import { translate } from '#shared/text/translate';
import type { CurrencyBalances } from '../economy/currencies';
import { get, post, repeatable, settledOnce } from './operation';

/** The character of an account in one region. */
export interface RoleRecord {
  roleId: string;
  regionId: string;
  name: string;
  avatarHeroId: string;
  avatarFrame: string;
  equippedTitle: string;
  signature: string;
  likesReceived: number;
  creditScore: number;
  masterySummary?: MasterySummary;
  createdAt: string;
  /** Set once the role has been played. */
  lastActiveAt?: string;
}

export interface MasterySummary {
  topHeroes: { heroId: string; level: number; masteryPoints: number }[];
  totalPoints: number;
  masteredCount: number;
}

/**
 * `updateProfile` takes any subset of these fields, so a caller can send just what has changed.
 */
export type RoleLooks = Pick<RoleRecord, 'avatarHeroId' | 'avatarFrame' | 'equippedTitle' | 'signature'>;

/**
 * `updateLoadout` takes a whole card, not single fields, so an edit should start from the loaded
 * card. `getLoadout` may reply without one.
 */
export interface CallingCard {
  showcaseHeroId?: string;
  playTime: string;
  tags: string[];
  lanes: string[];
}

export interface RenameCost {
  kind: 'free' | 'rename_card' | 'spirit_stone';
  amount: number;
}

/** Price in gold for players who have used the free rename and have no rename card. */
export const RENAME_PRICE = 2000;

/**
 * `shownSignature` recognises the default signature by its exact text. If the text is changed
 * here, roles stored with the old one are shown untranslated.
 */
export const DEFAULT_ROLE_LOOKS: RoleLooks = {
  avatarHeroId: 'pk_jianxian',
  avatarFrame: 'default',
  equippedTitle: '',
  signature: '剑指穹沙，问道巅峰',
};

/** The default signature is shown in the viewer's language. */
export function shownSignature(signature: string): string {
  // Text that differs in any way, even an empty one, is returned as the player wrote it.
  return signature === DEFAULT_ROLE_LOOKS.signature ? translate(signature) : signature;
}

export const ROLE_OPERATIONS = {
  /** The most recently played role comes first. */
  roles: get('/roles').answers<{ roles: RoleRecord[] }>(),
  createRole: repeatable(
    post('/roles', (regionId: string, name: string, avatarHeroId: string) => ({
      regionId,
      name,
      avatarHeroId,
    })).answers<{ role: RoleRecord }>(),
  ),
  roleMe: get('/roles/me', (regionId?: string) => ({ regionId })).answers<{ role: RoleRecord }>(),
  renameRole: settledOnce(
    post('/roles/name', (request: { regionId: string; name: string }) => request).answers<{
      role: RoleRecord;
      balances: CurrencyBalances;
      cost: RenameCost;
    }>(),
  ),
  updateProfile: repeatable(
    settledOnce(
      post('/roles/looks', (request: { regionId: string } & Partial<RoleLooks>) => request).answers<{
        role: RoleRecord;
      }>(),
    ),
  ),
  getLoadout: get('/loadout').answers<{
    loadout: { callingCard?: CallingCard; selectedSkins?: Record<string, string> };
  }>(),
  updateLoadout: repeatable(
    settledOnce(post('/loadout', (request: { callingCard: CallingCard }) => request).answers()),
  ),
};
