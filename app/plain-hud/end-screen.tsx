/*
 * Shows the result, the duration and both teams after a match, with a button to start again.
 */
import { Teams } from '#app/plain-hud/scoreboard.tsx';
import { clock, say, sideName } from '#app/plain-hud/texts';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

export function EndScreen({ snapshot, onAgain }: { snapshot: HudSnapshot; onAgain: () => void }) {
  const { winner, viewerTeam, self, matchTimeSec } = snapshot;
  const isVictory = winner === viewerTeam;
  const outcome = isVictory ? say('胜利', 'Victory') : say('败北', 'Defeat');
  // Victory and defeat make sense only for a player. Someone without a hero reads which side has
  // won and gets the victory style in either case.
  const title = self ? outcome : sideName(winner ?? 'neutral') + say('获胜', ' wins');
  return (
    <section className={`end ${isVictory || !self ? 'victory' : 'defeat'}`}>
      <h1>{title}</h1>
      <p>{clock(matchTimeSec)}</p>
      <Teams snapshot={snapshot} />
      <button type="button" onClick={onAgain}>
        {say('再来一局', 'Play again')}
      </button>
    </section>
  );
}
