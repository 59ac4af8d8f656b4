/*
 * Lists a region's quests and offers for each one the step that fits its state. While a practice
 * run is active, a single row for that run replaces the list. The rows keep no state: they read
 * the snapshot, and their buttons call world actions, whose results come back with the next
 * snapshot.
 */
import { toggleQuestPractice } from '#adventure/open-world/actions/activities';
import { claimWorldReward } from '#adventure/open-world/actions/claims';
import { mustRiseFirst } from '#adventure/open-world/actions/interaction';
import { setOffForQuest } from '#adventure/open-world/actions/travel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { type WorldQuest, worldQuests } from '#adventure/world/catalog/quests';
import { listRegionQuests } from '#adventure/world/state/progress/quest-progress';
import { nextRegionOf } from '#adventure/world/state/progress/story';
import type { QuestReplayDrill } from '#adventure/world/state/world-records';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './quest-list.module.css';

interface QuestProps {
  open: OpenWorld;
  snapshot: WorldSnapshot;
}

/** The region's accepted, finished and available quests. After the last one, it says where the story goes on. */
export function QuestList({ open, snapshot, isBrief }: QuestProps & { isBrief?: boolean }) {
  // Called before the early return below, because React needs the same hooks in the same order on
  // each render.
  const { say } = useI18n();
  const { region, quests, activeQuestDrill: drill } = snapshot;
  // During practice the quest rows are not rendered, so nothing can be accepted or claimed from
  // this list until the run has ended.
  if (drill) return <PracticeRow {...{ open, drill }} />;
  const next = nextRegionOf(region.id, quests);
  // The brief list leaves out claimed quests. A quest without a record counts as unclaimed and
  // stays.
  const listed = listRegionQuests(region.id, quests).filter(({ id }) => !isBrief || !quests[id]?.claimed);
  return (
    <section className={styles.quests}>
      {next && (
        <article className={styles.quest}>
          <div>
            <h3>{say(`主线在${next.nameZh}继续`, `The story goes on in ${next.nameEn}`)}</h3>
          </div>
          <Button size="small" onClick={() => open.showPanel('map')}>
            {say('舆图', 'Map')}
          </Button>
        </article>
      )}
      {listed.map((quest) => (
        <QuestRow key={quest.id} {...{ open, snapshot, quest }} />
      ))}
    </section>
  );
}

/**
 * Ends the run with the same action that starts it in a quest row, but passes no quest id here.
 */
function PracticeRow({ open, drill }: { open: OpenWorld; drill: QuestReplayDrill }) {
  const { say, translate } = useI18n();
  // The drill must name a quest from the catalogue. An unknown id would make this line throw.
  const { titleZh, titleEn, trainingSpec } = worldQuests.get(drill.questId)!;
  return (
    <section className={styles.quests}>
      <article className={styles.quest}>
        <div>
          <h3>
            {say('复练', 'Practice')} · {say(titleZh, titleEn)}
          </h3>
          <p className={styles.lesson}>
            {translate(trainingSpec.primarySkillZh)}
            {say('：', ': ')}
            {translate(trainingSpec.evidenceCriteriaZh)}
          </p>
        </div>
        <output>
          {drill.kills}/{drill.targetKills}
        </output>
        <Button size="small" onClick={() => toggleQuestPractice(open)}>
          {say('结束', 'End')}
        </Button>
      </article>
    </section>
  );
}

/**
 * A quest goes through four states: no record (accept), a record (go), completed (claim) and
 * claimed (done). The checks run from the last state back to the first, since a later state also
 * has a record.
 */
function QuestRow({ open, snapshot, quest }: QuestProps & { quest: WorldQuest }) {
  const { say } = useI18n();
  const { id, titleZh, titleEn, descZh, descEn, targetKills, trainingSpec } = quest;
  // A practice run can only be started without a cloud setup. With one, the button stays visible
  // but disabled and says why.
  const isOnline = open.setup.cloud !== null;
  const progress = snapshot.quests[id];
  // No line begins with the dot between chapter and task.
  const title = say(titleZh, titleEn).replace(' ·', '\u00a0·');
  // Comes before the check for completion, so a quest whose reward has been claimed does not offer
  // it again. The drill button also needs a quest that may be replayed without a reward.
  if (progress?.claimed)
    return (
      <article className={styles.done}>
        <h3>✓ {title}</h3>
        {trainingSpec.replayableZeroReward && (
          <Button
            size="small"
            variant="quiet"
            disabled={isOnline}
            onClick={() => toggleQuestPractice(open, id)}
          >
            {isOnline ? say('仅离线可复练', 'Drill offline') : say('再练本段', 'Drill')}
          </Button>
        )}
      </article>
    );
  // The quest is accepted before the journey to it begins, and publishing comes last, when both
  // calls have been made.
  const accept = () => {
    open.world.acceptQuest(id);
    setOffForQuest(open, quest);
    open.publish();
  };
  // If the player must rise first, neither the journey nor the notice follows, so no journey is
  // announced that has not begun.
  const guide = () => {
    if (mustRiseFirst(open)) return;
    setOffForQuest(open, quest);
    open.notice(`自动寻路前往：${titleZh}`, `Auto-pathing to ${titleEn}`);
  };
  return (
    <article className={styles.quest}>
      <div>
        <h3>{title}</h3>
        <p>{say(descZh, descEn)}</p>
      </div>
      <output>
        {progress?.kills ?? 0}/{targetKills}
      </output>
      {progress?.completed ? (
        <Button variant="gold" size="small" onClick={() => claimWorldReward(open, 'quest', id)}>
          {say('领奖', 'Claim')}
        </Button>
      ) : progress ? (
        <Button size="small" onClick={guide}>
          {say('寻路', 'Go')}
        </Button>
      ) : (
        <Button variant="jade" size="small" onClick={accept}>
          {say('接取', 'Accept')}
        </Button>
      )}
    </article>
  );
}
