import { Teams } from '#app/plain-hud/scoreboard.tsx';
import { clock, say } from '#app/plain-hud/texts';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

export function EndScreen({ snapshot, onAgain }: { snapshot: HudSnapshot; onAgain: () => void }) {
  const { winner, viewerTeam, self, matchTimeSec } = snapshot;
  const isVictory = winner === viewerTeam;
  const title = self
    ? isVictory
      ? say('胜利', 'Victory')
      : say('败北', 'Defeat')
    : winner === 'blue'
      ? say('青霄方获胜', 'Azure wins')
      : say('赤炎方获胜', 'Cinnabar wins');
  return (
    <section className={`end ${isVictory ? 'victory' : 'defeat'}`}>
      <h1>{title}</h1>
      <p>{clock(matchTimeSec)}</p>
      <Teams snapshot={snapshot} />
      <button type="button" onClick={onAgain}>
        {say('再来一局', 'Play again')}
      </button>
    </section>
  );
}
