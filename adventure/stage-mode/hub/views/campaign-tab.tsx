/*
 * Draws the campaign tab: the chapters, the stages of the chosen chapter, and a row with its
 * chests and the goals of the selected stage. The hub's store holds the choice, and
 * `campaignChoice` turns it into the chapter and stages to show. Clicks either write to the store
 * through `hub.set` or call `startStageRun`, `sweepStage` or `claimChapterChest`. None of the
 * components keeps state of its own, so new stars and claimed chests appear as soon as the store
 * changes.
 */
import { useStore } from 'zustand';
import { chapterStars, chestIdOf, FULL_STARS } from '#adventure/save/stage-profile';
import { type StageChapter, stageChapters } from '#adventure/stage/catalog/campaign-stages';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import { campaignChoice, chapterPicture, stagePicture } from '#adventure/stage-mode/hub/hub-choices';
import { startStageRun } from '#adventure/stage-mode/hub/run-start';
import type { StageHub } from '#adventure/stage-mode/hub/stage-hub';
import { claimChapterChest, sweepStage } from '#adventure/stage-mode/hub/sweeps-and-chests';
import { Power, Stamina, StarRow, Stones } from '#adventure/stage-mode/hub/views/marks.tsx';
import { OBJECTIVES } from '#adventure/stage-mode/stage-texts';
import { StarGoals } from '#adventure/stage-mode/star-goals.tsx';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './campaign.module.css';
import shared from './hub.module.css';

export function CampaignTab({ hub }: { hub: StageHub }) {
  const { say } = useI18n();
  const state = useStore(hub.store);
  // The cards below compare these with catalog entries by `===`, so `campaignChoice` must return
  // the catalog's own objects. Equal copies would leave no card marked as chosen.
  const { chapter, current, selected } = campaignChoice(state);
  return (
    <div className={styles.campaign}>
      <nav className={styles.chapters}>
        {stageChapters.map((one, chapterIndex) => {
          // Shown against the chapter's maximum, `FULL_STARS` times its number of stages. Clicking
          // the card also clears `selectedStageId`, because a stage picked earlier may belong to a
          // different chapter.
          const stars = chapterStars(state.progress, one);
          return (
            <Card
              key={one.chapter}
              selected={one === chapter}
              data-shown={one === chapter}
              onClick={() => hub.set({ chapterIndex, selectedStageId: null })}
            >
              <Picture src={chapterPicture(one.chapter)} />
              <strong>{say(one.titleZh, one.titleEn)}</strong>
              <small className={shared.roomy}>{say(one.subtitleZh, one.subtitleEn)}</small>
              <span className={shared.stones}>
                {stars > 0 ? '★' : '☆'} {stars}/{FULL_STARS * one.stages.length}
              </span>
            </Card>
          );
        })}
      </nav>
      <div className={styles.stages}>
        {chapter.stages.map((stage) => (
          <StageCard
            key={stage.id}
            {...{ hub, stage }}
            isCurrent={stage === current}
            isSelected={stage === selected}
          />
        ))}
      </div>
      <ChestRow {...{ hub, chapter }} selected={selected} />
    </div>
  );
}

/**
 * `isCurrent` and `isSelected` are separate marks: the first comes from `campaignChoice`, the
 * second follows a click on the card. One stage can carry both, and each drives the color of a
 * different start button.
 */
interface StageCardProps {
  hub: StageHub;
  stage: StageDefinition;
  isCurrent: boolean;
  isSelected: boolean;
}

function StageCard({ hub, stage, isCurrent, isSelected }: StageCardProps) {
  const { say } = useI18n();
  // A stage without an entry counts as 0 stars. Exactly 0 shows the bonus for the first clear, and
  // only `FULL_STARS` brings up the sweep buttons, so `sweepStage` itself does not check the
  // stars.
  const stars = useStore(hub.store, ({ progress }) => progress.starsByStage[stage.id] ?? 0);
  const { label, glyph } = OBJECTIVES[stage.objective];
  const title = say(stage.titleZh, stage.titleEn);
  // Both start buttons share this. It starts the stage of its own card, even if another one is
  // selected.
  const start = () => startStageRun(hub, 'campaign', stage);
  // A boss stage is gold in any case; other stages are gold only when preferred. The `roomy`
  // button passes `isSelected` and the `compact` one `isCurrent`, so for an ordinary stage that is
  // current but not selected, the first is jade and the second gold.
  const callOn = (isPreferred: boolean) => (stage.isBossStage || isPreferred ? 'gold' : 'jade');
  return (
    <article
      className={styles.stage}
      data-boss={stage.isBossStage}
      data-current={isCurrent}
      data-selected={isSelected}
    >
      <Picture src={stagePicture(stage)} />
      <button
        type="button"
        className={styles.choose}
        aria-label={title}
        aria-pressed={isSelected}
        onClick={() => hub.set({ selectedStageId: stage.id })}
      />
      <header>
        <span className={shared.fact}>
          {stage.chapter}-{stage.index} · <LineGlyphIcon name={glyph} size={14} /> {say(...label)}
        </span>
        <StarRow stars={stars} />
      </header>
      <h3>{title}</h3>
      <p className={shared.roomy}>
        {say(stage.descZh, stage.descEn).replaceAll('Q/W/E/R', say('神通', 'skill'))}
      </p>
      <div className={shared.facts}>
        <Stamina>
          {stage.staminaCost} {say('仙露', '')}
        </Stamina>
        <Stones>
          {stage.rewardSpiritStones}
          {stars === 0 && <span className={shared.roomy}>(+{stage.firstClearBonusStones})</span>}
        </Stones>
        <Power>{stage.recommendedPower}</Power>
      </div>
      <footer>
        <Button size="small" className={shared.roomy} variant={callOn(isSelected)} onClick={start}>
          {isSelected ? say('已选 · 出战', 'Selected · Go') : say('出战破关', 'Challenge')}
        </Button>
        <Button size="small" className={shared.compact} variant={callOn(isCurrent)} onClick={start}>
          {say('出战', 'Go')}
        </Button>
        {stars === FULL_STARS && (
          <>
            <Button size="small" onClick={() => sweepStage(hub, stage, 1)}>
              <span className={shared.roomy}>{say('扫荡×1', 'x1')}</span>
              <span className={shared.compact}>{say('扫荡', 'Swp')}</span>
            </Button>
            <Button size="small" className={shared.roomy} onClick={() => sweepStage(hub, stage, 5)}>
              ×5
            </Button>
          </>
        )}
      </footer>
    </article>
  );
}

/**
 * `selected` only feeds the star goals. The chests depend on `chapter` and the stored progress.
 */
interface ChestRowProps {
  hub: StageHub;
  chapter: StageChapter;
  selected: StageDefinition;
}

/** Also shows the goals of the selected stage. */
function ChestRow({ hub, chapter, selected }: ChestRowProps) {
  const { say } = useI18n();
  // Read from the store here, so that a claim made with one of the buttons below disables that
  // button once `claimedChests` has changed.
  const progress = useStore(hub.store, (state) => state.progress);
  // Used twice: as the value of the progress bar and as the measure for the chests.
  const stars = chapterStars(progress, chapter);
  return (
    <div className={styles.chests}>
      <div className={styles.goals}>
        <StarGoals stage={selected} />
      </div>
      <Progress
        className={styles.bar}
        label={say('章节星数', 'Chapter stars')}
        value={stars}
        max={FULL_STARS * chapter.stages.length}
      />
      {chapter.chests.map((chest, index) => {
        // Chests are numbered from 1, so the chest at index 0 has number 1. The click below passes
        // the same `index + 1` to `claimChapterChest`, which builds its id with the same function.
        // If the two numbers differed, a claimed chest would still look closed.
        const isClaimed = progress.claimedChests.includes(chestIdOf(chapter.chapter, index + 1));
        // With `starsRequired` at 6, the button is disabled at 5 stars, enabled at 6 or more, and
        // disabled again after the claim. Stars are a threshold and are not spent, so one total
        // can make several chests due.
        const isDue = !isClaimed && stars >= chest.starsRequired;
        return (
          <Button
            key={chest.starsRequired}
            size="small"
            variant={isDue ? 'jade' : 'ink'}
            disabled={!isDue}
            onClick={() => claimChapterChest(hub, chapter.chapter, index + 1, chest)}
          >
            <Icon folder="ui" name={isClaimed ? 'chest_open' : 'chest_closed'} size={26} />
            <span className={styles.prize}>
              <span>★ {chest.starsRequired}</span>
              <span>
                <Icon folder="ui" name="currency_spirit_stone" size={14} alt={say('灵石', 'Stones')} />
                {chest.rewardSpiritStones}
                <Icon folder="ui" name="currency_jade" size={14} alt={say('仙玉', 'Jade')} />
                {chest.rewardJade}
              </span>
            </span>
          </Button>
        );
      })}
    </div>
  );
}
