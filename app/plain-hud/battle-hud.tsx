import { useEffect, useState } from 'react';
import type { BattleView } from '#app/battle/battle-view';
import type { PingWheelState } from '#app/battle/input/input-records';
import { ActionBar } from '#app/plain-hud/action-bar.tsx';
import { EndScreen } from '#app/plain-hud/end-screen.tsx';
import { Minimap } from '#app/plain-hud/minimap.tsx';
import { GateNotice, HeroNotice, KillFeed, ScoreBar, Toast } from '#app/plain-hud/notices.tsx';
import { PingWheel } from '#app/plain-hud/ping-wheel.tsx';
import { Scoreboard } from '#app/plain-hud/scoreboard.tsx';
import { Shop } from '#app/plain-hud/shop.tsx';
import { useHudSnapshot } from '#app/plain-hud/use-hud-snapshot';
import type { GameClient } from '#client/game-client/game-client';
import { getModeRules } from '#core/map/mode-rules';
import { enemyTeam, type PlayTeam } from '#core/model/basics';

/** All that lies over the battle: score, skills, shop, minimap, and how it ended. */
export function BattleHud({ view, onAgain }: { view: BattleView; onAgain: () => void }) {
  const { client, input, inputCallbacks } = view;
  const snapshot = useHudSnapshot(client);
  const [shopOpen, setShopOpen] = useState(false);
  const [scoreboardShown, setScoreboardShown] = useState(false);
  const [pingWheel, setPingWheel] = useState<PingWheelState>();

  useEffect(() => {
    inputCallbacks.onPingWheelChange = setPingWheel;
    inputCallbacks.onToggleShop = () => setShopOpen((open) => !open);
    inputCallbacks.onScoreboardChange = setScoreboardShown;
  }, [inputCallbacks]);
  useEffect(() => input.setUiState({ shopOpen }), [input, shopOpen]);
  const isPlaying = Boolean(snapshot?.self && !snapshot.winner);
  useEffect(() => (isPlaying ? askBeforeLeaving() : undefined), [isPlaying]);
  const winner = snapshot?.winner;
  useEffect(() => (winner ? lookAtLosers(client, winner) : undefined), [client, winner]);

  if (!snapshot) return null;
  const { self } = snapshot;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the browser's menu shut, and the keys with the battle
    <div
      className={`hud ${self && self.respawnSec > 0 && !winner ? 'fallen' : ''}`}
      onContextMenu={prevent}
      onMouseDown={prevent}
    >
      <ScoreBar snapshot={snapshot} />
      <KillFeed snapshot={snapshot} />
      <Minimap view={view} snapshot={snapshot} />
      {self && <ActionBar view={view} self={self} onShop={() => setShopOpen(!shopOpen)} />}
      {self && !winner && <HeroNotice self={self} />}
      {self && <GateNotice snapshot={snapshot} />}
      {pingWheel && <PingWheel wheel={pingWheel} />}
      <Toast snapshot={snapshot} />
      {scoreboardShown && !winner && <Scoreboard snapshot={snapshot} />}
      {shopOpen && self && !winner && (
        <Shop client={client} self={self} snapshot={snapshot} onClose={() => setShopOpen(false)} />
      )}
      {winner && <EndScreen snapshot={snapshot} onAgain={onAgain} />}
    </div>
  );
}

function prevent(event: Pick<Event, 'preventDefault'>): void {
  event.preventDefault();
}

/** Wherever the player stands, the match ends at the losers' nexus. */
function lookAtLosers({ camera, mapScene, modeId }: GameClient, winner: PlayTeam): void {
  if (getModeRules(modeId).isRoyaleMode) return;
  const { x, y } = mapScene.riftMap.nexus[enemyTeam(winner)];
  camera.setLocked(false);
  camera.setEdgePanEnabled(false);
  camera.jumpToCore(x, y);
}

/** Ctrl + W learns a skill, but browsers keep it for closing the page. Returns what stops the asking. */
function askBeforeLeaving(): () => void {
  window.addEventListener('beforeunload', prevent);
  return () => window.removeEventListener('beforeunload', prevent);
}
