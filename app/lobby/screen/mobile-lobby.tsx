/*
 * Lays out the lobby for phones, and for desktop players whose window is too small. The hero
 * carousel supplies the stage, the plaque and the step buttons with one shared state, while the
 * other views get the lobby's props. One piece of state here tells which side panel is open; it
 * selects the drawer to render and also pauses the carousel.
 */
import { useEffect, useState } from 'react';
import { LobbyNoticeMarquee } from '#app/account/notices/lobby-notice-marquee.tsx';
import { HeroStage } from '#app/lobby/pictures/hero-stage.tsx';
import { VoiceControlButton } from '#app/online/voice/voice-control-button.tsx';
import { useViewport } from '#app/shell/viewport-model';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import { CHAT_SAMPLE_MS, chatTickerText } from './chat-ticker';
import { ChatTicker, EntryCards, Navigation, WaysToPlay } from './entry-views.tsx';
import { HeroPlaque, HeroStep, StageTools } from './hero-views.tsx';
import styles from './lobby.module.css';
import { LOBBY_CARDS, MOBILE_TABS } from './lobby-entries';
import type { LobbyProps } from './lobby-props';
import { CornerTools, CurrencyButton, Identity, Ping, type SidePanel } from './player-bar.tsx';
import { SIDE_PANELS } from './side-panels.tsx';
import { useHeroCarousel } from './use-hero-carousel';

const COMPACT_HEIGHT = 540;

export function MobileLobby(lobby: LobbyProps) {
  const [panel, setPanel] = useState<SidePanel>();
  // The selector returns a boolean rather than the height. A height of 540 still counts as compact
  // and 541 doesn't; compact screens place the hero's feet at 0.62 instead of 0.77.
  const isCompact = useViewport(({ height }) => height <= COMPACT_HEIGHT);
  // The third argument reports an open side panel, which `isModalOpen` doesn't cover because the
  // panel's state lives in this component.
  const carousel = useHeroCarousel(lobby, 'mobile', panel !== undefined);
  const Side = panel && SIDE_PANELS[panel];
  return (
    <Screen backdrop={<Backdrop />} className={styles.mobile}>
      <HeroStage {...carousel.stage} pedestalFootYRatio={isCompact ? 0.62 : 0.77} className={styles.stage} />
      <header className={styles.top}>
        <Identity lobby={lobby} hasExperience />
        <div className={styles.line}>
          <Ping {...lobby} />
          {lobby.serverOnline && <LobbyNoticeMarquee regionId={lobby.regionId} compact />}
        </div>
        <CurrencyButton {...lobby} />
        <CornerTools lobby={lobby} onOpen={setPanel} />
      </header>
      <div className={styles.left}>
        <EntryCards lobby={lobby} cards={LOBBY_CARDS} />
      </div>
      <div className={styles.steps}>
        <HeroStep carousel={carousel} by={-1} />
        <HeroStep carousel={carousel} by={1} />
      </div>
      <div className={styles.right}>
        <HeroPlaque carousel={carousel} onSelectSkin={lobby.onSelectSkin} />
        <div className={styles.line}>
          <VoiceControlButton scope="party" compact onlyInUse popoverPlacement="top-right" />
          <StageTools carousel={carousel} />
        </div>
        <WaysToPlay {...lobby} />
      </div>
      <footer className={styles.foot}>
        <TurningTicker {...lobby} />
        <Navigation lobby={lobby} tabs={MOBILE_TABS} short />
      </footer>
      {Side && <Side lobby={lobby} layout="mobile" onClose={() => setPanel(undefined)} />}
    </Screen>
  );
}

/**
 * A component of its own, so that each turn renders the ticker again and not the whole lobby with
 * its stage.
 */
function TurningTicker(lobby: LobbyProps) {
  const [turn, setTurn] = useState(0);
  useEffect(() => {
    // The effect runs once per mount and would keep seeing the first `turn`, so the next number is
    // derived from the value that React passes in.
    const timer = setInterval(() => setTurn((before) => before + 1), CHAT_SAMPLE_MS);
    return () => clearInterval(timer);
  }, []);
  return <ChatTicker lobby={lobby} line={chatTickerText(lobby, 'mobile', turn)} />;
}
