/*
 * Shows a dialog while useLeftMatch holds a match; confirming passes it to rejoinMatch, which
 * empties the store and so closes the dialog, while putting it off only records its id.
 */
import { putOffReturn, useLeftMatch } from '#app/battle/launch/left-match';
import { rejoinMatch } from '#app/battle/launch/player-launches';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { getModeRules } from '#core/map/mode-rules';
import { modeIdFromMatchInfo } from '#shared/lobby/match-modes';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';

/** Offers to return to a match that the player has left. */
export function RejoinOffer() {
  const { say } = useI18n();
  const match = useLeftMatch((left) => left.match);
  if (!match) return null;
  const { nameZh, nameEn } = getUiHero(match.heroId);
  // Decides whether the text may speak of a waiting team: with a teamSize of 1, there is nobody
  // but the player on his side.
  const hasMates = getModeRules(modeIdFromMatchInfo(match.mapMode, match.ruleset)).teamSize > 1;
  return (
    <ConfirmDialog
      title={say('对局仍在进行', 'Your match is still on')}
      confirmLabel={say('重返战场', 'Rejoin')}
      cancelLabel={say('稍后', 'Later')}
      onConfirm={() => rejoinMatch(match)}
      onCancel={() => putOffReturn(match.matchId)}
    >
      {hasMates
        ? say(
            `${nameZh}仍在战场上，队友正等你归来。`,
            `${nameEn} is still on the field, and your team is waiting.`,
          )
        : say(`${nameZh}仍在战场上。`, `${nameEn} is still on the field.`)}
    </ConfirmDialog>
  );
}
