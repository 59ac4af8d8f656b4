/*
 * Lists the heroes of both sides in two tables, with their scores and items. Scoreboard only puts
 * a frame round Teams, which takes everything from the snapshot and can stand without that frame.
 */
import { clock, sayName, sideName } from '#app/plain-hud/texts';
import { CharacterTile, ItemTile } from '#app/plain-hud/tiles.tsx';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { say } from '#ui/language/i18n';

export function Scoreboard({ snapshot }: { snapshot: HudSnapshot }) {
  return (
    <section className="scoreboard">
      <Teams snapshot={snapshot} />
    </section>
  );
}

/** Both teams with what they did and carry. */
export function Teams({ snapshot }: { snapshot: HudSnapshot }) {
  // Without a roster both tables still appear, with headings and no rows. The player's own row is
  // found by hero.id, the hero in this match; hero.heroId only chooses the picture.
  const { rosterHeroes = [], localHeroId, winner } = snapshot;
  // Rows keep the roster's order within each side. A respawn clock stands beside a dead hero's
  // name until there is a winner, then goes even if time was left. Only the first six item places
  // are drawn, and an empty one still gets its tile, so the items keep their places.
  return (
    <div className="teams">
      {(['blue', 'red'] as const).map((team) => (
        <table key={team} className={team}>
          <thead>
            <tr>
              <th colSpan={2}>{sideName(team)}</th>
              <th>{say('战绩', 'K / D / A')}</th>
              <th>{say('补刀', 'CS')}</th>
              <th>{say('装备', 'Items')}</th>
            </tr>
          </thead>
          <tbody>
            {rosterHeroes
              .filter((hero) => hero.team === team)
              .map((hero) => (
                <tr key={hero.id} className={hero.id === localHeroId ? 'me' : ''}>
                  <td>
                    <CharacterTile heroId={hero.heroId} level={hero.level} />
                  </td>
                  <td>
                    {sayName(hero.name)} {hero.respawnSec > 0 && !winner && <i>{clock(hero.respawnSec)}</i>}
                  </td>
                  <td>
                    {hero.kills} / {hero.deaths} / {hero.assists}
                  </td>
                  <td>{hero.cs}</td>
                  <td>
                    <div className="carried">
                      {hero.items.slice(0, 6).map((numericId, index) => (
                        // biome-ignore lint/suspicious/noArrayIndexKey: the place is the identity
                        <ItemTile key={index} numericId={numericId} />
                      ))}
                    </div>
                  </td>
                </tr>
              ))}
          </tbody>
        </table>
      ))}
    </div>
  );
}
