/*
 * Turns one seed into a card for each skill level, with emblem, average rating and both teams. The
 * rosters are built together and serve twice: LineUps draws their players, and the watch button
 * converts the same roster with exhibitionOf, so the match that starts has the heroes shown on the
 * card.
 */
import { type CSSProperties, useMemo } from 'react';
import type { Exhibition } from '#app/battle/launch/spectator-launches';
import { Button } from '#ui/controls/button.tsx';
import { say } from '#ui/language/i18n';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { buildAllSpectatorRosters, exhibitionOf } from './exhibitions';
import { LineUps } from './line-ups.tsx';
import styles from './watch-centre.module.css';

/** Shows one match between bots for every skill level. */
export function TierMatches({
  seed,
  onLaunch,
}: {
  /**
   * Belongs to the parent, which asks for new line-ups by changing it. It also ends up in the
   * match id in base 36, where 36 becomes "10".
   */
  seed: number;
  /**
   * Receives the match alone; the parent adds the vision and camera settings.
   */
  onLaunch: (exhibition: Exhibition) => void;
}) {
  // The parent also renders again when a view setting changes. The memo keeps the line-ups from
  // being built again until the seed differs.
  const rosters = useMemo(() => buildAllSpectatorRosters(seed), [seed]);
  return (
    <section>
      <Heading>{say('十境排位演武', 'Ranked exhibitions')}</Heading>
      <div className={styles.matches}>
        {rosters.map((roster) => (
          <article
            key={roster.tierKey}
            className={styles.match}
            style={{ '--accent': roster.accentHex } as CSSProperties}
          >
            <header>
              <RankEmblem
                rank={{ tierId: roster.realmId }}
                size={44}
                showDivision={false}
                showStars={false}
                animated={false}
              />
              <div className={styles.words}>
                <h4>{say(roster.titleZh, roster.titleEn)}</h4>
                <p>
                  <b className={styles.tier}>{`#${roster.order} ${say(roster.badgeZh, roster.badgeEn)}`}</b>
                  {` · ${say('均分', 'MMR')} ${roster.avgMmr}`}
                </p>
              </div>
              <Button size="small" variant="jade" glyph="eye" onClick={() => onLaunch(exhibitionOf(roster))}>
                {say('观战', 'Watch')}
              </Button>
            </header>
            <LineUps
              roster={roster.players}
              blueTeamName={roster.blueTeamName}
              redTeamName={roster.redTeamName}
            />
          </article>
        ))}
      </div>
    </section>
  );
}
