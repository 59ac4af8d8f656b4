import { QuestList } from '#adventure/open-world/hud/quest-list.tsx';
import type { WorldPanelProps } from '#adventure/open-world/hud/world-panel.tsx';
import { heroIdOfAsset } from '#adventure/world-scene/actors/actor-model';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import styles from './npc-dialog.module.css';

/** What a resident of the region says, and the errands there are. */
export function NpcDialog({ open, snapshot, subject }: WorldPanelProps) {
  const { say } = useI18n();
  const npc = snapshot.region.npcs.find(({ id }) => id === subject);
  if (!npc) return null;
  return (
    <Window title={say(npc.nameZh, npc.nameEn)} size="small" onClose={() => open.closePanel()}>
      <div className={styles.talk}>
        <HeroAvatar heroId={heroIdOfAsset(npc.modelId)} size={72} />
        <p>{say(npc.greetingZh, npc.greetingEn)}</p>
      </div>
      {npc === snapshot.region.npcs[0] ? (
        <QuestList {...{ open, snapshot }} />
      ) : (
        <Button variant="jade" onClick={() => open.showPanel('pavilion', 'auction')}>
          {say('拍卖行', 'Auction house')}
        </Button>
      )}
    </Window>
  );
}
