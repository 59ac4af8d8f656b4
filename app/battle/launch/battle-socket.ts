import { apiClient } from '#app/account/api-client';
import { BATTLE_WS_PATH } from '#shared/transport/battle-messages';

/** The server specifies either a full address or a path on the page's own host. */
export function battleSocketUrl(path = BATTLE_WS_PATH): string {
  if (/^wss?:\/\//.test(path)) return path;
  const { protocol, host } = location;
  return `${protocol === 'https:' ? 'wss:' : 'ws:'}//${host}${path.startsWith('/') ? '' : '/'}${path}`;
}

/** Returns an empty string if the player is not signed in. */
export async function battleToken(): Promise<string> {
  return (await apiClient.ensureFreshAccessToken()) ?? apiClient.accessToken ?? '';
}
