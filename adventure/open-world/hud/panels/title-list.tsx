/*
 * Lists the titles of the catalog with a button to wear each one. The rows are returned as a bare
 * array, so the caller supplies the container and its layout. What is earned and what is worn both
 * come from the snapshot's player.
 */
import { wearTitle } from '#adventure/open-world/actions/heroes';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { useSkillKeys } from '#adventure/open-world/hud/use-skill-keys';
import { worldTitles } from '#adventure/world/catalog/titles';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Row } from '#ui/surfaces/list.tsx';

/** All titles and how to earn them. The selected one is shown above the player's head. */
export function TitleList({ open, snapshot }: Pick<WorldPanelProps, 'open' | 'snapshot'>) {
  const { say } = useI18n();
  // Each hint goes through this function after its language has been chosen.
  const tell = useSkillKeys(open);
  const { unlockedTitles, equippedTitleId } = snapshot.player;
  return worldTitles.map(({ id, nameZh, nameEn, color, unlockHintZh, unlockHintEn }) => {
    // Tested before `isWon` in the label. The button is enabled only for a title that is earned
    // and not already worn.
    const isWorn = id === equippedTitleId;
    const isWon = unlockedTitles.includes(id);
    return (
      <Row
        key={id}
        title={<span style={isWon ? { color } : undefined}>{say(nameZh, nameEn)}</span>}
        detail={tell(say(unlockHintZh, unlockHintEn))}
      >
        <Button size="small" disabled={isWorn || !isWon} onClick={() => wearTitle(open, id)}>
          {isWorn ? say('已佩戴', 'Worn') : isWon ? say('佩戴', 'Wear') : say('未获得', 'Locked')}
        </Button>
      </Row>
    );
  });
}
