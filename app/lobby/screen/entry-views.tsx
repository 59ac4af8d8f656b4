/*
 * The parts of the lobby that lead elsewhere: the tabs, the entry cards, the ways to start a match
 * and the line that opens the chat. They take the lobby's props and answer clicks through its
 * callbacks, or through a card's own open function, which is handed those props. The ways to play
 * also read the lobby store, to show the party or room the player is already in, and remember
 * while a party is being opened.
 */
import { useState } from 'react';
import { Poster } from '#app/lobby/pictures/poster.tsx';
import { teamSizeIn } from '#app/lobby/rooms/room-words';
import { useLobby } from '#app/shell/lobby-model';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { CountBadge } from '#ui/marks/badge.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { RibbonLabel } from '#ui/ornaments/plaques.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import text from '#ui/theme/text.module.css';
import styles from './entry-views.module.css';
import type { LobbyCard, LobbyTab } from './lobby-entries';
import type { LobbyProps } from './lobby-props';

/**
 * Home is marked as the current page, and a click on it does nothing. Every other id goes to
 * onOpenModal as it stands, so a tab's id must also be the name of something that can be opened.
 * The tasks tab is the only one with a mark, and it gets a flag instead of a number.
 */
export function Navigation({
  lobby,
  tabs,
  short,
}: {
  lobby: LobbyProps;
  tabs: readonly LobbyTab[];
  /**
   * Picks the shorter Chinese label and a smaller icon. The English label is the same for both.
   */
  short?: boolean;
}) {
  const { say } = useI18n();
  return (
    <nav className={styles.tabs}>
      {tabs.map(({ id, labelZh, shortZh, labelEn, emblem }) => (
        <button
          key={id}
          type="button"
          aria-current={id === 'home'}
          onClick={() => id !== 'home' && lobby.onOpenModal(id)}
        >
          <Icon folder="ui" name={emblem} size={short ? 24 : 28} />
          {say(short ? shortZh : labelZh, labelEn)}
          <CountBadge count={id === 'tasks' && lobby.eventBadgeCount > 0} />
        </button>
      ))}
    </nav>
  );
}

/**
 * Returns a bare list without a wrapper, so the cards become direct children of whatever layout
 * holds them. The card with the id events gets a dot from the same count that marks the tasks tab.
 */
export function EntryCards({ lobby, cards }: { lobby: LobbyProps; cards: readonly LobbyCard[] }) {
  const { say } = useI18n();
  return cards.map((card) => (
    <Card key={card.id} tone="gold" className={styles.card} onClick={() => card.open(lobby)}>
      <Poster art={card} shade="left" />
      <strong>{say(...card.title)}</strong>
      <small>{say(...card.subtitle)}</small>
      {card.badge && <RibbonLabel label={say(...card.badge)} size="xs" className={styles.ribbon} />}
      {card.id === 'events' && lobby.eventBadgeCount > 0 && (
        <span className={styles.dot}>
          <CountBadge count />
        </span>
      )}
    </Card>
  ));
}

/** The ways to start a match: ranked, in a party or against bots. */
export function WaysToPlay({ rank, onOpenRankedHall, onEnterPartyMode, onOpenModal }: LobbyProps) {
  const { say } = useI18n();
  const party = useLobby((lobby) => lobby.party);
  const room = useLobby((lobby) => lobby.customRoom);
  // A party comes before a room. The room counts the seats of both teams, so 3 members at a team
  // size of 5 read 3/10. With neither, && passes on the room's own null, which the live mark below
  // tests for and which lets the small print fall back to the usual mode.
  const company = party
    ? `${say('组队中', 'In party')} ${party.members.length}/${party.maxSize}`
    : room && `${say('自定义房间中', 'In a room')} ${room.members.length}/${2 * teamSizeIn(room)}`;
  // Disables the party card and shows a spinner on it, so that a second click can't ask for
  // another party while the first request is under way.
  const [isEntering, setIsEntering] = useState(false);
  // The card wakes up again only when the request has resolved, which is why the callback's
  // promise is awaited.
  const enterParty = async () => {
    setIsEntering(true);
    await onEnterPartyMode('match_5v5');
    setIsEntering(false);
  };
  return (
    <div className={styles.ways}>
      <Card tone="violet" className={styles.way} onClick={onOpenRankedHall}>
        <RankEmblem rank={rank} size={44} />
        <strong>{say('问道排位', 'Ranked')}</strong>
        <small>{rankLabel(rank, { compact: true })}</small>
      </Card>
      <Card tone="jade" className={styles.way} disabled={isEntering} onClick={enterParty}>
        {isEntering ? (
          <Spinner className={styles.entering} />
        ) : (
          <Icon folder="ui" name="menu_friends" size={44} />
        )}
        <strong>{say('组队开黑', 'Party')}</strong>
        <small data-live={company !== null}>{company ?? say('5V5 匹配', '5v5 online')}</small>
      </Card>
      <Button
        variant="gold"
        size="large"
        glyph="sword_clash"
        className={styles.play}
        onClick={() => onOpenModal('play_modes')}
      >
        {say('开始对战', 'Play')}
      </Button>
    </div>
  );
}

/**
 * The line comes ready made from the caller; only the unread count and the click come from the
 * lobby. The label gives the button a steady name for screen readers, whatever line it shows at
 * the moment.
 */
export function ChatTicker({ lobby, line }: { lobby: LobbyProps; line: string }) {
  const { say } = useI18n();
  return (
    <button
      type="button"
      className={styles.ticker}
      aria-label={say('打开聊天', 'Open chat')}
      onClick={lobby.onOpenChatDrawer}
    >
      <LineGlyphIcon name="lantern_chat" size={20} />
      <span className={text.oneLine}>{line}</span>
      <CountBadge count={lobby.unreadChatCount} inline />
    </button>
  );
}
