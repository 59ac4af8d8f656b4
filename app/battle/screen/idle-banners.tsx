/*
 * Notices that hang over a running match: a countdown before the AI takes over an idle hero, a
 * banner while it plays, and one while an online match has not begun. Each component reads the
 * battle store through selectors and renders nothing when its condition fails. Otherwise it puts
 * its content into the shared banner, inside a layer. The two idle notices also ask whether a
 * surrender vote is running, so that the banner can make room for it.
 */
import type { ReactNode } from 'react';
import { type BattleState, isCutOff, useBattle } from '#app/battle/battle-model';
import { KEEPS_FOCUS } from '#app/battle/hud/pieces.tsx';
import type { BattleSession } from '#app/battle/session/battle-session';
import { isTakenOver } from '#app/battle/session/idle-watch';
import { useViewport } from '#app/shell/viewport-model';
import { WireCommandType } from '#shared/wire/wire-enums';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Layer } from '#ui/layers/layer.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import styles from './idle-banners.module.css';

/* These messages are in their own layer, so that they appear above any open panel. */

export function IdleWarning() {
  const { say } = useI18n();
  const warning = useBattle((battle) => battle.afkWarning);
  // Read before the early return, because React needs the same hooks in the same order on every
  // render.
  const isVoting = useIsVoting();
  if (!warning) return null;
  return (
    <Layer>
      <Banner isSecond={isVoting} tone="cinnabar">
        <b className={styles.seal}>{warning.remainSec}</b>
        <p role="alert">
          <strong className={text.lettering}>{say('即将由 AI 托管', 'Autopilot soon')}</strong>
          <span className={text.soft}>
            {warning.isConfigMode
              ? say('兵线配置中久未操作，任意操作即可继续', 'Still there? Do anything to keep your hero.')
              : say('久未操作，任意操作即可继续', 'Still there? Do anything to keep your hero.')}
          </span>
        </p>
      </Banner>
    </Layer>
  );
}

export function AiTakeoverBanner({ session }: { session: BattleSession }) {
  const { say } = useI18n();
  const isShown = useBattle(showsTakeover);
  const isVoting = useIsVoting();
  // Serves as the layer's key below. When the doctrine panel opens or closes, the key flips
  // between "true" and "false", so React mounts a fresh layer instead of updating the old one.
  const isOverDoctrine = useBattle(({ panels }) => panels.has('doctrine'));
  if (!isShown) return null;
  // Hides nothing by itself. The banner goes when showsTakeover turns false for a later state of
  // the battle.
  const resume = () => session.client.sendCommand({ type: WireCommandType.Stop });
  return (
    <Layer key={String(isOverDoctrine)}>
      <Banner isSecond={isVoting} tone="gold" role="status">
        <span className={styles.seal}>
          <Picture
            src="/assets/ui/pc-xianxia/icon_ai_takeover_seal.webp"
            className={styles.turning}
            fallback={<Spinner />}
          />
        </span>
        <p>
          <strong className={text.lettering}>{say('AI 托管中', 'AI TAKEOVER')}</strong>
          <span className={text.soft}>{say('任意操作或点击接管', 'Act or click to resume')}</span>
        </p>
        <Button variant="gold" size="small" onClick={resume}>
          {say('立即接管', 'Resume')}
        </Button>
      </Banner>
    </Layer>
  );
}

/** The match stands still until everybody has loaded. */
export function PlayersLoading({ session: { launch } }: { session: BattleSession }) {
  const { say } = useI18n();
  // Having no snapshot counts as begun, so the notice doesn't appear before the first one. After
  // that it stays while the clock is at 0 and there is no winner.
  const hasBegun = useBattle(({ hud }) => !hud || hud.matchTimeSec > 0 || hud.winner !== null);
  if (hasBegun || launch.kind !== 'online' || launch.spectate) return null;
  return (
    <Layer>
      <Banner tone="gold" role="status">
        <span className={styles.seal}>
          <Spinner />
        </span>
        <p>{say('玩家正在载入…', 'The players are loading…')}</p>
      </Banner>
    </Layer>
  );
}

/**
 * A winner ends the vote for the page, even if the snapshot still carries it. The result is a
 * plain boolean, so a new vote object in the next snapshot causes no render.
 */
export function useIsVoting(): boolean {
  return useBattle(({ hud }) => Boolean(hud?.surrenderVote && !hud.winner));
}

interface BannerProps {
  isVote?: boolean;
  /** On phones, leaves room above for the team's vote. */
  isSecond?: boolean;
  tone: 'cinnabar' | 'gold';
  /**
   * The idle warning leaves this out, because its paragraph has the alert role. The seconds stand
   * outside that paragraph, so their ticking doesn't change the announced text.
   */
  role?: 'status';
  children: ReactNode;
}

/** Hangs below the score, where nothing of the HUD is covered. At the desk, a vote stands at the edge. */
export function Banner({ isVote, isSecond, tone, role, children }: BannerProps) {
  const controlMode = useViewport((viewport) => viewport.controlMode);
  return (
    <div
      className={styles.banner}
      data-tone={tone}
      data-controls={controlMode}
      data-vote={isVote}
      data-second={isSecond}
      role={role}
      {...KEEPS_FOCUS}
    >
      {children}
    </div>
  );
}

function showsTakeover(battle: BattleState): boolean {
  const { hud, failure, panels } = battle;
  if (!hud || failure || panels.has('pause') || isCutOff(battle)) return false;
  return !hud.winner && isTakenOver(hud);
}
