import { apiClient } from '#app/account/api-client';
import { BATTLE_WS_PATH } from '#shared/transport/battle-messages';

/** A server names the socket by a full address, or by a path on the page's own host. */
export function battleSocketUrl(path = BATTLE_WS_PATH): string {
  if (/^wss?:\/\//.test(path)) return path;
  const { protocol, host } = location;
  return `${protocol === 'https:' ? 'wss:' : 'ws:'}//${host}${path.startsWith('/') ? '' : '/'}${path}`;
}

/** Empty for a player who is signed out. */
export async function battleToken(): Promise<string> {
  return (await apiClient.ensureFreshAccessToken()) ?? apiClient.accessToken ?? '';
}
