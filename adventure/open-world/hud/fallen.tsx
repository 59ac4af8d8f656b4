import { useState } from 'react';
import { groundDistance } from '#adventure/ground-geometry';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { damageMultOf } from '#adventure/world/state/fight/level-gap';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { TextPair } from '#shared/text/text-pair';
import { useI18n } from '#ui/language/use-i18n';
import styles from './world-hud.module.css';

const KILLER_WITHIN_M = 20;

/** Tells a fallen player when the hero rises, and how to survive next time. */
export function Fallen({ open, respawnSec }: { open: OpenWorld; respawnSec: number }) {
  const { say } = useI18n();
  // Found out once, because the killer soon walks home.
  const [advice] = useState(() => findAdvice(open.world));
  return (
    <div className={styles.fallen} role="status">
      {say('神魂归位', 'Returning')} <b>{Math.ceil(respawnSec)}</b>
      {advice && <p>{say(...advice)}</p>}
    </div>
  );
}

function findAdvice(world: WorldPlayerState): TextPair | undefined {
  const foes = world.mobs.filter(
    (mob) => mob.alive && mob.aggroState !== 'idle' && groundDistance(mob, world.player) < KILLER_WITHIN_M,
  );
  if (foes.some((mob) => damageMultOf(world, mob) > 1))
    return [
      '名字发红的妖兽远强于你，先绕开它',
      'Beasts with red names are far too strong for you yet: keep away',
    ];
  if (foes.some(({ isElite, isWorldBoss }) => isElite || isWorldBoss))
    return ['地面亮起时快走出去，或按「闪避」', 'When the ground lights up, leave it or dodge'];
  return undefined;
}
