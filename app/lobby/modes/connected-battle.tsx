import { useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { playAgain } from '#app/battle/launch/launch-battle';
import { BattleScreen } from '#app/battle/screen/battle-screen.tsx';
import { keepsMatesWaiting } from '#app/lobby/party/party-rules';
import { type BattleLaunchConfig, fightsBots } from '#battle/launch-config';
import { MatesQuestion } from './mates-question.tsx';

/** Another match against bots may keep mates waiting, so "Play again" asks about them first, as the lobby does. */
export function ConnectedBattle() {
  const launch = useBattle((battle) => battle.launch);
  const [asked, setAsked] = useState<BattleLaunchConfig>();
  const onPlayAgain = () => {
    if (launch && fightsBots(launch) && keepsMatesWaiting(launch.modeId)) setAsked(launch);
    else playAgain();
  };
  return (
    <>
      <BattleScreen onPlayAgain={onPlayAgain} />
      {/* A match that begins meanwhile closes the question. */}
      {asked && asked === launch && (
        <MatesQuestion
          modeId={asked.modeId}
          aiTier={asked.aiTier}
          onAlone={playAgain}
          onClose={() => setAsked(undefined)}
        />
      )}
    </>
  );
}
