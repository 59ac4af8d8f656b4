/*
 * Runs one battle after another, showing a loading screen until the view has loaded and the HUD
 * after that. A round counter serves as the key of the inner component, so a new round remounts it
 * with fresh canvases, state and view. The view is opened in an effect because both canvases must
 * be in the page first, and the cleanup of that effect disposes of it.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { type BattleView, openBattleView } from '#app/battle/battle-view';
import '#app/plain-hud/plain-hud.css';
import type { BattleLaunch } from '#app/battle/launch-from-address';
import { BattleHud } from '#app/plain-hud/battle-hud.tsx';
import { LoadingScreen } from '#app/plain-hud/loading-screen.tsx';

interface Loading {
  percent: number;
  message: string;
  error?: string;
}

/** One battle from its loading screen to its end; "again" starts the next. */
export function BattleScreen({ launch }: { launch: BattleLaunch }) {
  const [round, setRound] = useState(0);
  const playAgain = useCallback(() => setRound((before) => before + 1), []);
  // Round 0 plays the launch as given. Later rounds get a copy without the seed, so a rematch is
  // not bound to the seed of the first match.
  return (
    <Battle
      key={round}
      launch={round === 0 ? launch : { ...launch, match: { ...launch.match, seed: undefined } }}
      onAgain={playAgain}
    />
  );
}

function Battle({ launch, onAgain }: { launch: BattleLaunch; onAgain: () => void }) {
  const canvas3d = useRef<HTMLCanvasElement>(null);
  const overlay = useRef<HTMLCanvasElement>(null);
  const [view, setView] = useState<BattleView | null>(null);
  // Not null from the start, so the loading screen already shows on the first render, before the
  // effect runs. After a failed load it stays set and carries the error, which keeps the HUD away.
  const [loading, setLoading] = useState<Loading | null>({ percent: 0, message: '' });

  useEffect(() => {
    if (!canvas3d.current || !overlay.current) return;
    const opened = openBattleView({ canvas3d: canvas3d.current, overlay: overlay.current, launch });
    setView(opened);
    opened
      .load((percent, message) => setLoading({ percent, message }))
      .then(() => setLoading(null))
      .catch((error: unknown) => setLoading({ percent: 0, message: '', error: String(error) }));
    return () => {
      setView(null);
      opened.dispose();
    };
  }, [launch]);

  return (
    <main className="battle">
      <canvas ref={canvas3d} className="battle-canvas" data-battle-canvas="true" />
      <canvas ref={overlay} className="battle-overlay" />
      {view && !loading && <BattleHud view={view} onAgain={onAgain} />}
      {loading && <LoadingScreen {...loading} />}
    </main>
  );
}
