/*
 * Provides the parts of the lobby's top bar that concern the player: identity, balances,
 * connection and the corner buttons. Both layouts use them, and they keep no state of their own.
 * Presses go either to the callbacks in the lobby's props or, for friends and the menu, to
 * `onOpen`, through which the layout learns which side panel to show.
 */
import { balancesOf } from '#app/account/account-model';
import { CURRENCIES, CURRENCY_IDS } from '#shared/economy/currencies';
import { IconButton } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { formatAmount } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import text from '#ui/theme/text.module.css';
import type { LobbyProps } from './lobby-props';
import styles from './player-bar.module.css';

const LEGENDARY_FRAME = { level: 20, tierIndex: 5 };
/**
 * The highest ping that still counts as good: 100 ms is shown in jade, 101 ms in gold.
 */
const GOOD_PING_MS = 100;

export function Identity({
  lobby: { profile, rank, accountXpPct, onOpenModal },
  hasExperience,
}: {
  lobby: LobbyProps;
  hasExperience?: boolean;
}) {
  const { say } = useI18n();
  // Either condition is enough. Level 20 without a rank gets the legendary frame, and so does
  // level 3 with a `tierIndex` of 5; level 19 without a rank gets the gold one, because a missing
  // rank counts as tier 0.
  const isLegend =
    profile.level >= LEGENDARY_FRAME.level || (rank?.tierIndex ?? 0) >= LEGENDARY_FRAME.tierIndex;
  return (
    <button
      type="button"
      className={styles.identity}
      title={say('个人主页', 'Profile')}
      // It appears in the place of other screens' way back.
      onClick={onFirstClick(() => onOpenModal('profile'))}
    >
      <HeroAvatar heroId={profile.avatarHeroId} size={42} frame={isLegend ? 'legendary' : 'gold'} />
      <span className={styles.words}>
        <strong className={text.oneLine}>
          {profile.summonerName || say('无名仙尊', 'Immortal Wanderer')}
        </strong>
        <span className={styles.standing}>
          Lv.{profile.level}
          <RankEmblem rank={rank} size={18} />
          {rankLabel(rank)}
        </span>
        {hasExperience && (
          <Progress
            label={say('账号经验', 'Account experience')}
            value={Math.round(accountXpPct || 0)}
            max={100}
            className={styles.experience}
          />
        )}
      </span>
    </button>
  );
}

/**
 * The whole row of balances is one button, so a press on any currency leads to the same place. The
 * order comes from `CURRENCY_IDS`, and a currency added there also needs an icon called
 * `currency_` plus its id.
 */
export function CurrencyButton({ profile, onOpenCurrencyEarn }: LobbyProps) {
  const { say } = useI18n();
  const amounts = balancesOf(profile);
  return (
    <button
      type="button"
      className={styles.currencies}
      title={say('获取货币', 'Earn currency')}
      onClick={onOpenCurrencyEarn}
    >
      {CURRENCY_IDS.map((id) => (
        <span key={id}>
          <Icon
            folder="ui"
            name={`currency_${id}`}
            size={20}
            alt={say(CURRENCIES[id].nameZh, CURRENCIES[id].nameEn)}
          />
          {formatAmount(amounts[id])}
        </span>
      ))}
      <LineGlyphIcon name="plus" size={12} />
    </button>
  );
}

export function Ping({ serverOnline, pingMs }: LobbyProps) {
  const { say } = useI18n();
  // Zero is a valid ping, hence the comparison with null instead of a check for truthiness.
  // Without an answer, the tone chosen below is ignored in favour of `plain`.
  const answers = serverOnline && pingMs !== null;
  const tone = answers && pingMs > GOOD_PING_MS ? 'gold' : 'jade';
  return (
    <span className={styles.ping} data-tone={answers ? tone : 'plain'}>
      <LineGlyphIcon name="signal" size={14} />
      {answers ? `${Math.round(pingMs)} ms` : say('离线', 'Offline')}
    </span>
  );
}

/**
 * The key type of `SIDE_PANELS`, so a name added here doesn't compile until a drawer is registered
 * for it.
 */
export type SidePanel = 'friends' | 'menu';

/**
 * Friends and the menu open as drawers within the layout, so they go through `onOpen`. Mail is a
 * panel of the app and goes through `onOpenModal`.
 */
export function CornerTools({ lobby, onOpen }: { lobby: LobbyProps; onOpen: (panel: SidePanel) => void }) {
  const { say } = useI18n();
  return (
    <div className={styles.tools}>
      {/* On phones, it appears in the place of the button that leaves a party. */}
      <IconButton
        glyph="people"
        label={say('仙友', 'Friends')}
        count={lobby.socialBadgeCount}
        onClick={onFirstClick(() => onOpen('friends'))}
      />
      <IconButton
        glyph="mail"
        label={say('仙邮', 'Mail')}
        count={lobby.unreadMailCount}
        onClick={() => lobby.onOpenModal('social', 'mail')}
      />
      <IconButton glyph="menu" label={say('更多', 'More')} onClick={() => onOpen('menu')} />
    </div>
  );
}
