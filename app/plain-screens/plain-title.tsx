/*
 * Sets up and starts a match from a single screen. The cards and the two drop-downs keep nothing
 * in the component: a change goes to the shared selections store, and the new values come back
 * through its hook and mark the chosen card and options. Play hands these values to the launch of
 * a local match, while Watch passes none of them. Going back leads to the gate screen.
 */
import { useAccount } from '#app/account/account-model';
import { LobbyNoticeMarquee } from '#app/account/notices/lobby-notice-marquee.tsx';
import { commitLocalLaunch } from '#app/battle/launch/player-launches';
import { spectateRoom } from '#app/battle/launch/spectator-launches';
import { selectHero, useSelections } from '#app/shell/selections-model';
import { showScreen } from '#app/shell/shell-model';
import { AI_TIER_CARDS } from '#catalog/ai-tier-cards';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { MODE_CARDS } from '#catalog/mode-cards';
import { Button } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { HeroCard } from '#ui/heroes/hero-card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Panel } from '#ui/surfaces/panel.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import styles from './plain-screens.module.css';

/** A hero, a mode, a difficulty, and off. */
export function PlainTitle() {
  const { say, zh } = useI18n();
  const regionId = useAccount((account) => account.regionId);
  const name = useAccount((account) => account.profile.summonerName);
  const { heroId, modeId, aiTier, skins, runePage } = useSelections();
  // Works for modes and difficulties alike, since both kinds of card have an id and two names. The
  // id becomes the value that goes into the store; the label is chosen at each render, so it
  // follows the language of that render.
  const optionsOf = (cards: readonly { id: string; nameZh: string; nameEn: string }[]) =>
    cards.map(({ id, nameZh, nameEn }) => ({ value: id, label: say(nameZh, nameEn) }));
  // Skins are looked up by hero, so the one sent belongs to the selected hero, and a choice made
  // for another hero has no effect here.
  const play = () =>
    commitLocalLaunch({ modeId, aiTier, localHeroId: heroId, skinId: skins.get(heroId), runePage });
  return (
    <Screen
      title={say('穹沙冲突', 'Vantor Rift')}
      onBack={() => showScreen('gate')}
      tools={
        <>
          <LobbyNoticeMarquee regionId={regionId} />
          {name}
        </>
      }
      className={styles.title}
    >
      <div className={styles.heroes}>
        {UI_HEROES.map((hero) => (
          <HeroCard
            key={hero.id}
            hero={hero}
            isZh={zh}
            compact
            selected={hero.id === heroId}
            onClick={() => selectHero(hero.id)}
          />
        ))}
      </div>
      <Panel className={styles.stack}>
        <Select
          label={say('模式', 'Mode')}
          options={optionsOf(MODE_CARDS)}
          value={modeId}
          onChange={(id) => useSelections.setState({ modeId: id })}
        />
        <Select
          label={say('难度', 'Difficulty')}
          options={optionsOf(AI_TIER_CARDS)}
          value={aiTier}
          onChange={(id) => useSelections.setState({ aiTier: id })}
        />
        <Button variant="gold" size="large" glyph="sword_clash" onClick={play}>
          {say('开始对战', 'Play')}
        </Button>
        <Button glyph="eye" onClick={() => spectateRoom()}>
          {say('观战', 'Watch')}
        </Button>
      </Panel>
    </Screen>
  );
}
