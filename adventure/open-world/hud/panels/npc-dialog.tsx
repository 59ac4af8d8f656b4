/*
 * Shows one resident of the current region, found by the `subject` that was given when the panel
 * was opened. The first resident in the region's list is treated as the elder, who speaks
 * according to the quests and shows them; the others give a fixed greeting and lead to the
 * pavilion.
 */
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { QuestList } from '#adventure/open-world/hud/quest-list.tsx';
import { elderLineOf } from '#adventure/world/state/progress/story';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './npc-dialog.module.css';

/** What a resident says, with the region's quests or a button to the pavilion. */
export function NpcDialog({ open, snapshot, subject }: WorldPanelProps) {
  const { say } = useI18n();
  const { region, quests } = snapshot;
  const npc = region.npcs.find(({ id }) => id === subject);
  // Covers a missing subject as well as one who doesn't live in the current region; nothing is
  // drawn then.
  if (!npc) return null;
  // The order of `region.npcs` carries meaning: moving another resident to the front hands the
  // quests to them.
  const isElder = npc === region.npcs[0];
  const { zh, en } = isElder ? elderLineOf(region.id, quests) : { zh: npc.greetingZh, en: npc.greetingEn };
  return (
    <Window title={say(npc.nameZh, npc.nameEn)} size="small" onClose={() => open.closePanel()}>
      <div className={styles.talk}>
        <Picture src={`/assets/world/people/${npc.modelId}.webp`} className={styles.face} />
        <p>{say(zh, en)}</p>
      </div>
      {isElder ? (
        <QuestList {...{ open, snapshot }} />
      ) : (
        <Button variant="jade" onClick={() => open.showPanel('pavilion')}>
          {say('宝阁', 'Pavilion')}
        </Button>
      )}
    </Window>
  );
}
