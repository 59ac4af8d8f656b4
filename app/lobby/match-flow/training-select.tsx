/*
 * Lets the player choose a hero and skin for practice and then start. A training flow has neither
 * bans nor lanes, so it is in the pick phase from the beginning and this screen checks no phase.
 * Cards change the hero through the flow, the hero view writes the skin into its store, and both
 * are read back from there. The button at the end hands over to the flow's lockIn, which builds
 * and commits the launch request.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { filterHeroes, NO_FILTER } from '#app/collection/heroes/hero-filter';
import { CommitButton } from '#app/lobby/draft/commit-button.tsx';
import { DRAFT_HALL_PAINTING } from '#app/lobby/draft/draft-hall.tsx';
import { HeroShow } from '#app/lobby/draft/hero-brief.tsx';
import { HeroFilters, NoHeroes, playTileClick } from '#app/lobby/draft/hero-pool.tsx';
import { useViewport } from '#app/shell/viewport-model';
import { getUiSkin, UI_HEROES } from '#catalog/heroes/hero-catalog';
import { appAudio } from '#client/interface-audio/app-audio';
import { Button } from '#ui/controls/button.tsx';
import { HeroCard } from '#ui/heroes/hero-card.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { List } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import text from '#ui/theme/text.module.css';
import type { MatchFlow } from './match-flow';
import styles from './match-flow.module.css';

export function TrainingSelect({ flow }: { flow: MatchFlow }) {
  const { say, zh } = useI18n();
  // Decides more than the layout: other devices get a different backdrop and shorter headings, and
  // neither the search nor the count of filtered heroes.
  const isPc = useViewport((viewport) => viewport.controlMode === 'pc');
  // After a change of hero skinId is undefined, as selectHero clears it. That is why the hero view
  // below gets its skin through getUiSkin and not directly from the state.
  const { heroId, skinId } = useStore(flow);
  const [filter, setFilter] = useState(NO_FILTER);
  // The filter narrows only the cards. A selected hero that it hides stays selected and is still
  // the one that starts.
  const heroes = filterHeroes(filter);
  // The sound is requested first, since flow.lockIn calls onCommitLaunch before it returns.
  // Further presses launch nothing, as the flow ignores them once it is loading.
  const lockIn = () => {
    appAudio.playDraftLock(heroId);
    flow.lockIn();
  };
  return (
    <Screen
      backdrop={<Backdrop dim src={isPc ? DRAFT_HALL_PAINTING : '/assets/ui/stage_bp_xianxia.jpg'} />}
      className={styles.training}
    >
      <Panel className={styles.roster}>
        <header className={styles.head}>
          <Button
            size="small"
            variant="quiet"
            glyph="back"
            data-way-back=""
            title={say('返回大厅', 'Back to lobby')}
            onClick={flow.inputs.onCancel}
          >
            {isPc ? say('返回大厅', 'Back to lobby') : say('英雄', 'Heroes')}
          </Button>
          <strong className={text.lettering}>
            {isPc ? say('训练选将', 'Practice') : say('皮肤', 'Skins')}
          </strong>
          <span className={text.faint}>
            {say(`${UI_HEROES.length}位`, plural(UI_HEROES.length, 'hero', 'heroes'))}
          </span>
        </header>
        <HeroFilters filter={filter} onChange={setFilter} hasSearch={isPc}>
          {isPc && <span className={text.faint}>{`${heroes.length}/${UI_HEROES.length}`}</span>}
        </HeroFilters>
        <List items={heroes} keyOf={({ id }) => id} empty={<NoHeroes />} className={styles.cards}>
          {(hero) => (
            <HeroCard
              hero={hero}
              compact
              isZh={zh}
              selected={hero.id === heroId}
              onClick={() => {
                playTileClick();
                // Pressing the card of the current hero changes nothing: selectHero returns at
                // once and so keeps the chosen skin.
                flow.selectHero(hero.id);
              }}
            />
          )}
        </List>
      </Panel>
      <div className={styles.main}>
        <HeroShow
          heroId={heroId}
          skinId={getUiSkin(heroId, skinId).id}
          onSelectSkin={(id) => flow.setState({ skinId: id })}
          caption={say('英雄练习 / 自由连招测试', 'Free practice')}
        >
          <span className={styles.pairing}>
            <HeroAvatar heroId={heroId} size={32} />
            <b className={text.lettering}>VS</b>
            <Icon folder="ui" name="menu_training" size={28} />
            {say('训练人偶', 'Dummy')}
          </span>
        </HeroShow>
        <CommitButton onClick={lockIn}>{say('确定 · 进入测试', 'Begin practice')}</CommitButton>
      </div>
    </Screen>
  );
}
