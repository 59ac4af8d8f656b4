/*
 * Builds the notices from the draft on each render, in a fixed order: suggested bans, a warning
 * about the current ban target, and the offers to swap heroes. Only the offers have buttons, and
 * these answer with the playerId of the asker. Two delays run through useRecentChange: one takes a
 * suggestion away again, the other keeps the buttons of new offers disabled.
 */
import { heroName } from '#app/battle/hud/hud-texts';
import { type DraftActions, type DraftReading, isWantedByUs } from '#app/lobby/draft/draft-reading';
import { Button } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';
import { useI18n } from '#ui/language/use-i18n';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './draft-screen.module.css';

/**
 * How long a suggestion stays in view, in milliseconds.
 */
const SUGGESTION_MS = 3500;

/** Shows requests from teammates below the heroes. */
export function DraftNotices(props: {
  draft: DraftReading;
  banTarget: string | undefined;
  actions: DraftActions;
}) {
  const { draft, banTarget, actions } = props;
  const { say } = useI18n();
  const { me, mates, seats, swaps, mySeat } = draft;
  // Takes at most one mate, the first in seat order with a suggestion, and then the player. The
  // mate is undefined if nobody suggests a ban, which the optional chaining below skips.
  const suggesting = draft.phase === 'ban' ? [mates.find(({ banSuggest }) => banSuggest), me] : [];
  const askers = swaps.filter(({ to }) => to === mySeat).map(({ from }) => seats[from]!);
  // Each offer moves the others, so a press may have been meant for another one, or for what they cover.
  const isUnread = useRecentChange(askers.map(({ playerId }) => playerId).join(), ASLEEP_MS);
  return (
    <div className={styles.notices} role="status">
      {suggesting.map(
        (seat) =>
          seat?.banSuggest && <Suggestion key={seat.playerId} name={seat.name} heroId={seat.banSuggest} />,
      )}
      {banTarget && isWantedByUs(draft, banTarget) && (
        <Panel data-tone="cinnabar">
          {say(`己方已预选「${heroName(banTarget)}」，请慎重禁用`, `Your team wants ${heroName(banTarget)}`)}
        </Panel>
      )}
      {askers.map(({ playerId, name, heroId }) => (
        <Panel key={playerId}>
          {say(
            `「${name}」申请用「${heroName(heroId)}」交换你的「${heroName(me.heroId)}」`,
            `${name} offers ${heroName(heroId)} for your ${heroName(me.heroId)}`,
          )}
          <Button
            size="small"
            variant="jade"
            disabled={isUnread}
            onClick={() => actions.onSwapAccept(playerId)}
          >
            {say('接受', 'Accept')}
          </Button>
          <Button size="small" disabled={isUnread} onClick={() => actions.onSwapDecline(playerId)}>
            {say('拒绝', 'Decline')}
          </Button>
        </Panel>
      ))}
    </div>
  );
}

/**
 * A component of its own, so that each suggestion has its own delay. The caller's key is the
 * player, so a new hero from the same player reaches the same hook as a changed value.
 */
function Suggestion({ name, heroId }: { name: string; heroId: string }) {
  const { say } = useI18n();
  const hero = heroName(heroId);
  return (
    useRecentChange(heroId, SUGGESTION_MS) && (
      <Panel>{say(`${name} 想禁「${hero}」`, `${name} suggests banning ${hero}`)}</Panel>
    )
  );
}
