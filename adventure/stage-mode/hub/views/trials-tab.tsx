/*
 * Shows one panel for every entry of the hero trial catalogue, with the hero's picture, the skills
 * to practise, the reward and a button that starts the trial. The list of cleared heroes comes
 * from the hub's store and decides both the badge and how the reward is marked. The button hands
 * the entry's stage to startStageRun and fixes the hero through overrideHeroId, so the tab keeps
 * no state of its own.
 */
import { useStore } from 'zustand';
import { getHeroComboLesson } from '#adventure/stage/catalog/combo-lessons';
import { heroTrials } from '#adventure/stage/catalog/hero-trials';
import { startStageRun } from '#adventure/stage-mode/hub/run-start';
import type { StageHub } from '#adventure/stage-mode/hub/stage-hub';
import { FreeStones, Stamina } from '#adventure/stage-mode/hub/views/marks.tsx';
import { tellSkillKeys } from '#catalog/combo-notation';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './hub.module.css';

interface TrialsTabProps {
  hub: StageHub;
  /** The keys with which the player casts in a trial. Absent on touch screens. */
  castKeys?: readonly string[];
}

export function TrialsTab({ hub, castKeys }: TrialsTabProps) {
  const { say, translate, zh } = useI18n();
  // zustand compares the selected value by identity, so the tab renders again when this list is
  // replaced, but not if it is changed in place. The badge depends on the list alone, while the
  // reward counts as limited only if the player is signed in as well.
  const cleared = useStore(hub.store, ({ progress }) => progress.heroTrialsCleared);
  // Panels are keyed by heroId, so the catalogue may hold only one trial per hero. A hero without
  // a combo lesson gets no numbered steps, because the optional chain yields undefined and React
  // renders nothing for it.
  return (
    <div className={styles.trials}>
      {heroTrials.map(({ heroId, stage, ...trial }) => (
        <Panel key={heroId} className={styles.sheet}>
          <Picture src={heroCardImageUrl(heroId)} loading="lazy" />
          <header className={styles.facts}>
            <HeroAvatar heroId={heroId} size={48} frame="gold" />
            <h3>{say(trial.trialTitleZh, trial.trialTitleEn)}</h3>
            <Badge tone={trial.standardPoolEligible ? 'jade' : 'plain'}>
              {trial.standardPoolEligible ? say('标准训练池', 'Standard') : say('体验试炼', 'Preview')}
            </Badge>
          </header>
          <p>{tellSkillKeys(say(trial.focusZh, trial.focusEn), castKeys, zh)}</p>
          {getHeroComboLesson(heroId)?.segments.map(({ segmentId, titleZh }, index) => (
            <div key={segmentId}>
              {index + 1}. {translate(titleZh)}
            </div>
          ))}
          <footer className={styles.facts}>
            <Stamina>0 {say('仙露', 'Dew')}</Stamina> ·{' '}
            <FreeStones isLimited={hub.isSignedIn && cleared.includes(heroId)}>
              {stage.rewardSpiritStones}
            </FreeStones>
            <Badge tone={cleared.includes(heroId) ? 'gold' : 'plain'}>
              {cleared.includes(heroId) ? say('✓ 已证道', 'Mastered') : say('待考核', 'Pending')}
            </Badge>
          </footer>
          <Button
            variant="jade"
            onClick={() => startStageRun(hub, 'hero_trial', stage, { overrideHeroId: heroId })}
          >
            {say(`使用 ${trial.heroNameZh} 启阵试炼`, `Start ${trial.heroNameEn} Trial`)}
          </Button>
        </Panel>
      ))}
    </div>
  );
}
