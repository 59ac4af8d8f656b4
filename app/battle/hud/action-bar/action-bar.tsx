/*
 * Puts the player's own hero on screen: a portrait button, and beside it the buffs, the skill
 * slots and the gauges. The session is used just for its input controller, which goes to the buff
 * strip and the skill slots, the parts that answer presses with commands. Portrait, gauges and
 * stats each reduce the hero state to display values in a useSelf selector and draw nothing while
 * there is no hero. A click on the portrait toggles statsExpanded in the battle model, and
 * ActionBar mounts the stats panel from that flag.
 */
import { useBattle } from '#app/battle/battle-model';
import { toggleStats } from '#app/battle/battle-panels';
import { BuffStrip } from '#app/battle/hud/action-bar/buff-strip.tsx';
import { SkillSlots } from '#app/battle/hud/action-bar/skill-slots.tsx';
import { useOpensPanel } from '#app/battle/hud/action-bar/slot.tsx';
import { exactStats } from '#app/battle/hud/hero-estimates';
import { heroName } from '#app/battle/hud/hud-texts';
import { Gauge, healthShares, healthText, shareOf } from '#app/battle/hud/pieces.tsx';
import { useSelf } from '#app/battle/hud/use-hud';
import type { BattleSession } from '#app/battle/session/battle-session';
import { heroCardImageUrl, heroPortraitUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { useI18n } from '#ui/language/use-i18n';
import { PortraitXpButton } from '#ui/ornaments/portrait-xp-button.tsx';
import styles from './action-bar.module.css';

/** Portrait, health, resource, skills and spells of the player's hero. */
export function ActionBar({ session }: { session: BattleSession }) {
  const showsStats = useBattle((battle) => battle.statsExpanded);
  return (
    <div className={styles.bar}>
      {showsStats && <StatsPanel />}
      <Portrait />
      <div className={styles.console}>
        <BuffStrip input={session.input} />
        <SkillSlots input={session.input} />
        <Bars />
      </div>
    </div>
  );
}

function Portrait() {
  const { say } = useI18n();
  // The title names the key just while no cast is bound to it, since a bound cast takes precedence
  // over the panel.
  const hasKey = useOpensPanel('C');
  // Without an xpRatio the ring is full at the level cap and empty below it, so a hero who can
  // gain no more experience does not look as if they had just levelled up.
  const self = useSelf(({ heroId, level, xpRatio, hp }) => ({
    heroId,
    level,
    xpRatio: shareOf(xpRatio ?? (level >= HERO_LEVEL_CAP ? 1 : 0), 1),
    isDead: hp <= 0,
  }));
  if (!self) return null;
  // What remains after heroId is spread into the button as props, so a field added to the selector
  // also reaches PortraitXpButton.
  const { heroId, ...state } = self;
  const title = say('详细属性', 'Stats');
  return (
    <div className={styles.portrait}>
      <PortraitXpButton
        {...state}
        portraitUrl={heroPortraitUrl(heroId) ?? heroCardImageUrl(heroId)}
        heroName={heroName(heroId)}
        fallbackChar={heroName(heroId).charAt(0)}
        fallbackBg={`radial-gradient(at 35% 25%, ${getUiHero(heroId).secondaryColor}, var(--ink-0) 85%)`}
        title={hasKey ? `${title} [C]` : title}
        onClick={toggleStats}
      />
    </div>
  );
}

function Bars() {
  // With a maxMp of 0, children is false and the resource gauge is left out. Current mp is rounded
  // down, so 49.9 of 300 reads "49 / 300" and a point not yet regained is not shown.
  const bars = useSelf((self) => ({
    health: { ...healthShares(self), extraKind: self.shieldType, children: healthText(self) },
    resource: {
      share: shareOf(self.mp, self.maxMp),
      kind: sharedHeroRegistry.get(self.heroId)?.resourceType ?? 'mana',
      children: self.maxMp > 0 && `${Math.floor(self.mp)} / ${Math.round(self.maxMp)}`,
    },
  }));
  if (!bars) return null;
  return (
    <>
      <Gauge {...bars.health} kind="health" className={styles.health} />
      {bars.resource.children && <Gauge {...bars.resource} className={styles.resource} />}
    </>
  );
}

function StatsPanel() {
  const { say } = useI18n();
  const stats = useSelf((self) => ({ ...exactStats(self), range: Math.round(self.attackRange) }));
  if (!stats) return null;
  // The labels double as React keys below, so they must differ from one another within each
  // language. Attack speed keeps two decimals, as 0.658 becomes "0.66".
  const lines = [
    [say('攻击', 'AD'), stats.ad],
    [say('法强', 'AP'), stats.ap],
    [say('护甲', 'Armor'), stats.armor],
    [say('魔抗', 'MR'), stats.mr],
    [say('攻速', 'AS'), stats.as.toFixed(2)],
    [say('暴击', 'Crit'), `${stats.critPct}%`],
    [say('移速', 'MS'), stats.ms],
    [say('冷缩', 'CDR'), `${stats.cdrPct}%`],
    [say('射程', 'Range'), stats.range],
  ];
  return (
    <dl className={styles.stats}>
      {lines.map(([label, value]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
