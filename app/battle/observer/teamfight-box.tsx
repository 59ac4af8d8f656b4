/*
 * Shows the tally of one fight as a button, with bars of the heroes' damage below it when open.
 * Whether it is open depends on both the parent's wish and the viewer's presses.
 */
import { useState } from 'react';
import { formatCompactGold } from '#app/battle/hud/hud-texts';
import { HeroBars } from '#app/battle/observer/analysis/damage-tab.tsx';
import { formatSigned } from '#app/battle/observer/watched-match';
import type { TeamfightSummary } from '#shared/view/spectate-records';
import { say } from '#ui/language/i18n';
import styles from './analysis/analysis.module.css';

/** Sums up a current or recent fight in one line, which can be opened to show the damage of each hero. */
export function TeamfightBox({ fight, isFeatured }: { fight: TeamfightSummary; isFeatured: boolean }) {
  const [isToggled, setToggled] = useState(false);
  // The first hero's damage sets the scale of the bars, so `heroes` has to come with the largest
  // first. The sign of `goldSwing` only chooses the tone, as the amount is printed without it.
  const { active, durationSec, blueKills, redKills, blueDamage, redDamage, goldSwing, heroes } = fight;
  // A press reverses the default instead of setting a state. A featured box starts open and closes
  // on the first press, an ordinary one the other way round.
  const isOpen = isFeatured !== isToggled;
  return (
    <section className={styles.fight} data-open={isOpen}>
      <button
        type="button"
        className={styles.tally}
        aria-expanded={isOpen}
        onClick={() => setToggled(!isToggled)}
      >
        <span>
          {active ? say('团战进行中', 'Teamfight') : say('团战结果', 'Fight result')} {durationSec}s
        </span>
        <span data-tone="jade">{formatCompactGold(blueDamage)}</span>
        <strong>
          {blueKills} : {redKills}
        </strong>
        <span data-tone="cinnabar">{formatCompactGold(redDamage)}</span>
        {goldSwing !== 0 && (
          <span data-tone={goldSwing > 0 ? 'jade' : 'cinnabar'}>
            {say('经济', 'Gold')} {formatSigned(Math.abs(goldSwing))}
          </span>
        )}
      </button>
      {isOpen && (
        <HeroBars
          rows={heroes.map((row) => ({ ...row, id: row.entityId, value: row.damage }))}
          largest={heroes[0]?.damage ?? 0}
        />
      )}
    </section>
  );
}
