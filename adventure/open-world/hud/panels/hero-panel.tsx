/*
 * Shows every hero of the catalog as a card and switches to the one that is clicked. The panel
 * holds no selection of its own: the highlighted card follows `player.heroId` in the snapshot, so
 * it moves when the switch has reached the snapshot and not at the click. If `activityAtStake` has
 * something to say, its text replaces the usual subtitle.
 */
import { switchWorldHero } from '#adventure/open-world/actions/heroes';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { getHeroMasteryTier } from '#adventure/world/catalog/ranks';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { HeroCard } from '#ui/heroes/hero-card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import styles from './hero-panel.module.css';

/**
 * Each hero has its own progress in the open world. Choosing a hero continues with that hero's, perhaps in another
 * region.
 */
export function HeroPanel({ open, snapshot }: WorldPanelProps) {
  const { say, zh } = useI18n();
  const { heroRoster, heroMastery, player } = snapshot;
  return (
    <Window
      title={say('切换英雄', 'Heroes')}
      subtitle={
        activityAtStake(snapshot) ??
        say(
          '每位英雄各有等级、装备、任务与所在之地',
          'Each hero has a level, items, quests and a place of its own',
        )
      }
      size="large"
      onClose={() => open.closePanel()}
    >
      <div className={styles.heroes}>
        {UI_HEROES.map((hero) => {
          // Undefined for a hero without an entry in the roster, whose card then shows no level at
          // all instead of a made-up one.
          const level = heroRoster[hero.id]?.level;
          // Missing mastery counts as 0 points, which still gives a tier to read from. The tier's
          // name is shown only if its level is above 0.
          const mastery = getHeroMasteryTier(heroMastery[hero.id]?.points ?? 0);
          return (
            <div key={hero.id} className={styles.hero}>
              <HeroCard
                hero={hero}
                isZh={zh}
                compact
                selected={hero.id === player.heroId}
                onClick={() => switchWorldHero(open, hero.id)}
              />
              {level !== undefined && <b>Lv.{level}</b>}
              {mastery.level > 0 && (
                <i style={{ color: mastery.color }}>{say(mastery.tierZh, mastery.tierEn)}</i>
              )}
            </div>
          );
        })}
      </div>
    </Window>
  );
}
