/*
 * Finds the role to play with, or creates one under a name that is still free. ensureRole picks
 * from the account's roles first; only without a match does createUnderFreeName send the
 * candidates one by one until the server accepts one. The server decides whether a name is free,
 * so nothing is checked beforehand. Whichever role results, its region becomes the selected one.
 */
import { DEFAULT_ROLE_LOOKS, type RoleRecord } from '#shared/account-api/roles';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { apiClient } from './api-client';
import { isApiError } from './api-error';
import { getSelectedRegionId, saveSelectedRegionId } from './region-choice';

const PRESET_NAMES: readonly TextPair[] = [
  ['青云散仙', 'Drifter'],
  ['昆仑剑客', 'Kunlun'],
  ['天命行者', 'Destined'],
  ['太虚道友', 'Voidwalk'],
  ['紫霄仙徒', 'Skylark'],
  ['瑶池星客', 'Starfall'],
  ['灵霄尊者', 'HighSage'],
  ['蓬莱剑仙', 'Penglai'],
];
const LONGEST_NAME = 12;
const LONGEST_BASE = 8;

/**
 * Returns the account's role in the selected region and creates it if necessary. With `prefersLastRole`, a
 * role in another region is used instead if there is one, and that region is selected.
 */
export async function ensureRole(
  typedName = '',
  avatarHeroId = DEFAULT_ROLE_LOOKS.avatarHeroId,
  prefersLastRole = false,
): Promise<RoleRecord> {
  const regionId = getSelectedRegionId();
  const { roles } = await apiClient.roles();
  const preferred = prefersLastRole ? roles[0] : undefined;
  // A preferred role that has been active wins outright. One that never was gives way to a role in
  // the selected region, and is used only if there is none.
  const existing = preferred?.lastActiveAt ? preferred : (roleIn(roles, regionId) ?? preferred);
  const role = existing ?? (await createUnderFreeName(regionId, typedName, avatarHeroId));
  saveSelectedRegionId(role.regionId);
  return role;
}

async function createUnderFreeName(
  regionId: string,
  typedName: string,
  avatarHeroId: string,
): Promise<RoleRecord> {
  for (const name of nameCandidates(typedName)) {
    try {
      return (await apiClient.createRole(regionId, name, avatarHeroId)).role;
    } catch (error) {
      // Only a taken name leads to the next candidate. Any other error ends the loop, since
      // another name wouldn't help.
      if (isApiError(error, 'ROLE_NAME_TAKEN')) continue;
      // Another page has created the role in the meantime.
      const made = isApiError(error, 'ROLE_EXISTS') && roleIn((await apiClient.roles()).roles, regionId);
      if (made) return made;
      throw error;
    }
  }
  // Reached when all candidates were taken. An error from this last attempt goes to the caller.
  return (await apiClient.createRole(regionId, say('道友', 'Player') + randomNumber(5), avatarHeroId)).role;
}

function nameCandidates(typedName: string): Set<string> {
  const typed = cut(typedName.trim(), LONGEST_NAME);
  const usable = [...typed].length >= 2 && !/^\d+$/.test(typed);
  // 8 characters leave room for 4 digits within the 12 of LONGEST_NAME. The presets have at most 8
  // in either language.
  const base = usable
    ? cut(typed, LONGEST_BASE)
    : say(...PRESET_NAMES[Math.floor(Math.random() * PRESET_NAMES.length)]!);
  const numbered = [3, 4, 4, 4, 4, 4].map((digits) => `${base}${randomNumber(digits)}`);
  // A set keeps the order of insertion, so the typed name is tried first, and a number drawn twice
  // is sent only once.
  return new Set(usable ? [typed, ...numbered] : numbered);
}

function roleIn(roles: RoleRecord[], regionId: string): RoleRecord | undefined {
  return roles.find((role) => role.regionId === regionId);
}

/**
 * Spreading splits by code point, so a character outside the basic plane counts as one and is
 * never cut in half.
 */
function cut(text: string, characters: number): string {
  return [...text].slice(0, characters).join('');
}

function randomNumber(digits: number): number {
  // For 3 digits this is 100 × (1 up to just under 10), so 100 to 999: the first digit is never 0
  // and the length is fixed.
  return Math.floor(10 ** (digits - 1) * (1 + 9 * Math.random()));
}
