/*
 * Draws the seats of one team and, on the player's own side, what can be done with each of them.
 * DraftSeats derives the hero, frame and status from the draft, then SeatEnd asks seatOffers for
 * the possible actions. A press calls the action that the offer names, with the playerId of the
 * seat. A seat without offers shows a spell instead.
 */
import type { PlayTeam } from '#core/model/basics';
import type { DraftViewSeat } from '#shared/draft/draft-view';
import type { DraftSeatMeta } from '#shared/lobby/lobby-records';
import { IconButton, Pressable } from '#ui/controls/button.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { SpellBadge } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Seat } from './draft-hall.tsx';
import type { DraftActions, DraftReading } from './draft-reading';
import styles from './draft-screen.module.css';
import { seatStatus } from './draft-titles';
import { seatOffers } from './seat-offers';

interface DraftSeatsProps {
  draft: DraftReading;
  side: PlayTeam;
  seatsMeta: readonly DraftSeatMeta[];
  actions: DraftActions;
}

export function DraftSeats({ draft, side, seatsMeta, actions }: DraftSeatsProps) {
  const { say } = useI18n();
  return draft.seats
    .filter((seat) => seat.side === side)
    .map((seat) => {
      // Matched by player, so the order of seatsMeta doesn't matter. A player without an entry
      // gets no rank and no avatar hero.
      const meta = seatsMeta.find(({ playerId }) => playerId === seat.playerId);
      const heroId = seat.heroId ?? seat.intent;
      // Comparing by identity works because readDraft takes `me` from the same list of seats that
      // it returns. Copying the seats in between would leave no seat marked as the player's.
      const isMe = seat === draft.me;
      return (
        <Seat
          key={seat.playerId}
          heroId={heroId ?? meta?.avatarHeroId ?? ''}
          skinId={seat.skinId}
          frame={seat.locked ? 'gold' : seat.acting ? 'select' : side}
          choice={heroId ? (seat.locked ? 'locked' : 'open') : 'none'}
          name={
            <>
              {isMe && <Badge tone="gold">{say('我', 'Me')}</Badge>} {seat.name}
            </>
          }
          status={seatStatus(draft, seat, meta?.rank)}
          lane={draft.isRanked ? seat.lane : undefined}
          badge={seat.pickOrder ? say(`${seat.pickOrder}楼`, `#${seat.pickOrder}`) : undefined}
          isMe={isMe}
          acting={seat.acting}
        >
          {side === draft.me.side && <SeatEnd draft={draft} seat={seat} actions={actions} />}
        </Seat>
      );
    });
}

function SeatEnd({
  draft,
  seat,
  actions,
}: {
  draft: DraftReading;
  seat: DraftViewSeat;
  actions: DraftActions;
}) {
  const offers = seatOffers(draft, seat);
  // Watches the text of the first urgent offer, so a different request counts as a new one, and
  // false stands for no request. The hook must stay above the early return, because React needs
  // the same hooks to run in every render.
  const isUnread = useRecentChange(offers.find(({ urgent }) => urgent)?.tooltip ?? false, ASLEEP_MS);
  if (offers.length === 0)
    return (
      <span className={styles.spell}>
        <SpellBadge spellId={seat.spells?.[0] ?? 's_flash'} shape="circle" />
        {seat.ready && <LineGlyphIcon name="check" size={16} />}
      </span>
    );
  // With two offers, place 0 answers at once and place 1 sleeps while the request is new. The
  // action serves as the key, so the offers of one seat must all have different actions.
  return offers.map(({ face, tooltip, action, urgent, disabled }, place) => {
    // Of what a mate asks for, the last button takes the place of what the player may just be about to ask himself.
    const isAsleep = isUnread && place === offers.length - 1;
    // After a trade, the same place offers to trade back.
    const onClick = onFirstClick(() => actions[action](seat.playerId));
    return 'glyph' in face ? (
      <IconButton
        key={action}
        glyph={face.glyph}
        label={tooltip}
        disabled={disabled || isAsleep}
        onClick={onClick}
      />
    ) : (
      <Pressable
        key={action}
        className={styles.offer}
        data-urgent={urgent}
        title={tooltip}
        disabled={isAsleep}
        onClick={onClick}
      >
        {face.label}
      </Pressable>
    );
  });
}
