/*
 * Lays out the lobby for a desktop, with all tabs in the header and the cards that have no tab on
 * the right. As on a phone, a single carousel drives the stage, the plaque, the strip and the step
 * buttons, so they agree on the hero. The corner tools set the open side panel, and closing it
 * sets the state back to undefined, which lets the carousel go on.
 */
import { useState } from 'react';
import { RisingMotes } from '#app/account/gate/rising-motes.tsx';
import { LobbyNoticeMarquee } from '#app/account/notices/lobby-notice-marquee.tsx';
import { HeroStage } from '#app/lobby/pictures/hero-stage.tsx';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import { chatTickerText } from './chat-ticker';
import { ChatTicker, EntryCards, Navigation, WaysToPlay } from './entry-views.tsx';
import { HeroPlaque, HeroStep, HeroStrip, StageTools } from './hero-views.tsx';
import styles from './lobby.module.css';
import { LOBBY_TABS, PC_CARDS } from './lobby-entries';
import type { LobbyProps } from './lobby-props';
import { CornerTools, CurrencyButton, Identity, Ping, type SidePanel } from './player-bar.tsx';
import { SIDE_PANELS } from './side-panels.tsx';
import { useHeroCarousel } from './use-hero-carousel';

export function PcLobby(lobby: LobbyProps) {
  const [panel, setPanel] = useState<SidePanel>();
  // With `'pc'`, a hero stays for 12 seconds and the showcase button uses the shorter list of
  // clips. While a side panel is open, the automatic change stops.
  const carousel = useHeroCarousel(lobby, 'pc', panel !== undefined);
  // Undefined without an open panel, so nothing is rendered below. The capital letter matters: JSX
  // would take a lower-case name for an HTML element.
  const Side = panel && SIDE_PANELS[panel];
  return (
    <Screen backdrop={<Backdrop />} className={styles.pc}>
      <RisingMotes />
      <HeroStage {...carousel.stage} className={styles.stage} />
      <header className={styles.top}>
        <Identity lobby={lobby} />
        <Navigation lobby={lobby} tabs={LOBBY_TABS} />
        <CurrencyButton {...lobby} />
        <VoiceControlButton scope="party" compact onlyInUse popoverPlacement="bottom-right" />
        <CornerTools lobby={lobby} onOpen={setPanel} />
      </header>
      <div className={styles.left}>
        <div className={styles.line}>
          <Ping {...lobby} />
          {lobby.serverOnline && <LobbyNoticeMarquee regionId={lobby.regionId} />}
        </div>
        <HeroPlaque carousel={carousel} onSelectSkin={lobby.onSelectSkin} />
        <div className={styles.stack}>
          <div className={styles.line}>
            <StageTools withCamera carousel={carousel} />
          </div>
          <ChatTicker lobby={lobby} line={chatTickerText(lobby, 'pc')} />
        </div>
      </div>
      <div className={styles.steps}>
        <HeroStep carousel={carousel} by={-1} />
        <HeroStrip carousel={carousel} />
        <HeroStep carousel={carousel} by={1} />
      </div>
      <div className={styles.right}>
        <EntryCards lobby={lobby} cards={PC_CARDS} />
        <WaysToPlay {...lobby} />
      </div>
      {Side && <Side lobby={lobby} layout="pc" onClose={() => setPanel(undefined)} />}
    </Screen>
  );
}
