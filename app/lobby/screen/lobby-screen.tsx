/*
 * Chooses the lobby's layout: the desktop's needs both a roomy viewport and the control mode `pc`,
 * and any other combination gets the phone's.
 */
import { useViewport } from '#app/shell/viewport-model';
import { isDesktopViewport } from '#client/viewport/device-kind';
import type { LobbyProps } from './lobby-props';
import { MobileLobby } from './mobile-lobby.tsx';
import { PcLobby } from './pc-lobby.tsx';

export function LobbyScreen(props: LobbyProps) {
  const isRoomy = useViewport(({ width, height }) => isDesktopViewport(width, height));
  return isRoomy && props.effectiveControlMode === 'pc' ? <PcLobby {...props} /> : <MobileLobby {...props} />;
}
