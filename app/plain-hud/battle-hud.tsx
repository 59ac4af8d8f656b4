/*
 * Puts the plain HUD together from its parts, as three separate layers: the lasting one, the shop
 * and the scoreboard. Each reads the latest snapshot from the battle model and hands it down, so
 * the parts share one state of the match. The layers lie in a `Sheet`, which keeps mouse presses
 * from disturbing the browser or the keyboard focus.
 */
import '#app/plain-hud/plain-hud.css';
import { type ReactNode, useEffect, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { toggleBattlePanel } from '#app/battle/battle-panels';
import type { PingWheelState } from '#app/battle/input/input-records';
import type { BattlePartProps } from '#app/battle/screen/battle-parts';
import { ActionBar } from '#app/plain-hud/action-bar.tsx';
import { Minimap } from '#app/plain-hud/minimap.tsx';
import { GateNotice, HeroNotice, KillFeed, ScoreBar, Toast } from '#app/plain-hud/notices.tsx';
import { PingWheel } from '#app/plain-hud/ping-wheel.tsx';
import { Scoreboard } from '#app/plain-hud/scoreboard.tsx';
import { Shop } from '#app/plain-hud/shop.tsx';

/** All that lies over the battle for good: score, skills and minimap. */
export function BattleHud({ session }: Pick<BattlePartProps, 'session'>) {
  const snapshot = useBattle((battle) => battle.hud);
  const [pingWheel, setPingWheel] = useState<PingWheelState>();
  // The input has one place for this callback, so the last HUD mounted for a session receives the
  // ping wheel. A new session needs the setter again.
  useEffect(() => {
    session.input.callbacks.onPingWheelChange = setPingWheel;
  }, [session]);

  // There is nothing to draw until the first snapshot has come.
  if (!snapshot) return null;
  // Without an own hero, the score, kills, minimap and toasts remain. A decided match takes away
  // the hero notice only.
  const { self, winner } = snapshot;
  return (
    <Sheet>
      <ScoreBar snapshot={snapshot} />
      <KillFeed snapshot={snapshot} />
      <Minimap session={session} snapshot={snapshot} />
      {self && <ActionBar session={session} self={self} onShop={() => toggleBattlePanel('shop')} />}
      {self && !winner && <HeroNotice self={self} />}
      {self && <GateNotice snapshot={snapshot} />}
      {pingWheel && <PingWheel wheel={pingWheel} />}
      <Toast snapshot={snapshot} />
    </Sheet>
  );
}

export function ShopPanel({ session, onClose }: BattlePartProps) {
  const snapshot = useBattle((battle) => battle.hud);
  return (
    <Sheet>
      {snapshot?.self && (
        <Shop client={session.client} self={snapshot.self} snapshot={snapshot} onClose={onClose} />
      )}
    </Sheet>
  );
}

export function ScoreboardPanel() {
  const snapshot = useBattle((battle) => battle.hud);
  return <Sheet>{snapshot && <Scoreboard snapshot={snapshot} />}</Sheet>;
}

/**
 * Cancelling the press keeps the focus where it is, but clicks still arrive, so buttons work. A
 * text field in here could not be focused with the mouse.
 */
function Sheet({ children }: { children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the browser's menu shut, and the keys with the battle
    <div className="hud" onContextMenu={prevent} onMouseDown={prevent}>
      {children}
    </div>
  );
}

function prevent(event: Pick<Event, 'preventDefault'>): void {
  event.preventDefault();
}
