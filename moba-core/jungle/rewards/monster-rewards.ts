/*
 * Settles the death of a monster by paying the killer, granting experience, recording the death
 * for the camp and handing out buffs or objective rewards. settleMonsterDeath runs these steps in
 * a fixed order and passes the same MonsterDeath to each. Gold and item effects need a hero as
 * killer, while experience and team rewards need just a killer from a playing team. Rewards for
 * objectives are chosen by monster type and carried out in objective-rewards.
 */
import { applyHeal, restoreMana } from '#core/combat/heals-and-shields';
import { grantGold, grantXp, shareMonsterXp } from '#core/combat/rewards';
import { holdsItem } from '#core/combat/unit-loadout';
import { noteMonsterGone } from '#core/jungle/camp/camps';
import { averageHeroLevel } from '#core/jungle/camp/spawn-camp';
import type { JungleManager } from '#core/jungle/jungle-manager';
import { grantBlueBuff, grantRedBuff } from '#core/jungle/rewards/jungle-buffs';
import {
  rewardBaron,
  rewardCrab,
  rewardDragon,
  rewardElderDragon,
  rewardPioneer,
} from '#core/jungle/rewards/objective-rewards';
import type { EventBus } from '#core/kernel/event-bus';
import type { PlayTeam } from '#core/model/basics';
import type { MonsterData } from '#core/model/monsters';
import type { Unit } from '#core/model/unit';
import { isHeroOf } from '#core/model/unit-kinds';
import type { VisionSystem } from '#core/vision/vision-system';

/** The data about a monster's death that all rewards use. */
export interface MonsterDeath {
  monster: Unit;
  data: MonsterData;
  /** A hero, minion, structure or nobody. */
  killer: Unit | null;
  timeSec: number;
  tick: number;
  /**
   * Searched for the team's heroes and for the average level, so it must hold the dead as well as
   * the living.
   */
  units: readonly Unit[];
  events: EventBus;
  vision: VisionSystem;
  /** Key of the damage that killed it. */
  sourceKey: string | undefined;
}

const JUNGLE_ITEM = {
  gold: 10,
  heal: { base: 60, perLevel: 5 },
  mana: 35,
  firstXp: 170,
  laterXp: 65,
};
/**
 * Paid on top of the jungle item's healing: at level 3 the gromp gives 84 health and 42 mana.
 */
const GROMP = { heal: { base: 60, perLevel: 8 }, mana: { base: 30, perLevel: 4 } };
/** Bonus experience for each full level that the killer is below the average hero. */
const CATCH_UP = { perLevel: 0.15, most: 1 };

export function settleMonsterDeath(jungle: JungleManager, death: MonsterDeath): void {
  const { monster, data, killer, timeSec } = death;
  // Null for a neutral killer or none. Then no experience and no team reward is given.
  const team = killer && killer.team !== 'neutral' ? killer.team : null;
  if (killer?.kind === 'hero') payKiller(jungle, death, killer);
  if (team && data.xpReward > 0) grantMonsterXp(jungle, death, team);
  // Must come before the spoils: a dragon soul sets its own respawn time for the pit, which has to
  // be the last one written.
  noteMonsterGone(jungle, monster.id, data, timeSec);
  // Bosses of stage fights use the same monster types, but do not count as team objectives.
  if (monster.customState.pveTag === undefined) grantSpoils(jungle, death, team);
}

function payKiller(jungle: JungleManager, death: MonsterDeath, killer: Unit): void {
  const { data, events, tick, timeSec } = death;
  const { goldMult, xpMult } = jungle.mode;
  const report = { events, tick };
  let gold = data.goldReward;
  // Epic monsters give the extra gold too, but not the healing, mana and experience inside.
  if (data.isLarge && holdsItem(killer, 'i_jg')) {
    gold += JUNGLE_ITEM.gold;
    if (!data.isEpic) {
      const { heal, mana, firstXp, laterXp } = JUNGLE_ITEM;
      applyHeal(killer, killer, heal.base + heal.perLevel * killer.level, timeSec, report);
      restoreMana(killer, mana);
      const state = killer.customState;
      // The flag is set only after this line, so the higher amount is paid once per hero.
      grantXp(killer, state._jgFirstCampXpDone ? laterXp : firstXp, events, tick, timeSec, xpMult);
      state._jgFirstCampXpDone = true;
    }
  }
  if (data.monsterType === 'gromp') {
    const { heal, mana } = GROMP;
    applyHeal(killer, killer, heal.base + heal.perLevel * killer.level, timeSec, report);
    restoreMana(killer, mana.base + mana.perLevel * killer.level);
  }
  grantGold(killer, gold, 'monster_kill', events, tick, timeSec, goldMult);
  killer.cs++;
}

/**
 * A camp's experience goes to its killer. That of epic monsters, and of camps that no hero killed, is
 * shared by nearby heroes.
 */
function grantMonsterXp(jungle: JungleManager, death: MonsterDeath, team: PlayTeam): void {
  const { monster, data, killer, units, events, tick, timeSec } = death;
  const { xpMult } = jungle.mode;
  const { x, y } = monster;
  if (data.isEpic || killer?.kind !== 'hero') {
    shareMonsterXp(units, team, x, y, data.xpReward, events, tick, timeSec, xpMult);
    return;
  }
  // Rounds down: with an average of 8.6, a level 6 killer is 2 levels behind. A killer above the
  // average gets 0, not a penalty.
  const levelsBehind = Math.max(0, Math.floor(averageHeroLevel(units) - killer.level));
  // Two levels behind give 0.3, which turns 90 experience into 117. Seven levels would give 1.05
  // and are held at 1, so the reward at most doubles.
  const catchUp = data.isLarge ? Math.min(CATCH_UP.most, CATCH_UP.perLevel * levelsBehind) : 0;
  grantXp(killer, data.xpReward * (1 + catchUp), events, tick, timeSec, xpMult);
}

function grantSpoils(jungle: JungleManager, death: MonsterDeath, team: PlayTeam | null): void {
  const { monsterType } = death.data;
  // Camp buffs come before the team check because grantCampBuff handles a missing team itself.
  if (monsterType === 'blue_main') grantCampBuff(jungle, death, team, grantBlueBuff);
  else if (monsterType === 'red_main') grantCampBuff(jungle, death, team, grantRedBuff);
  if (!team) return;
  switch (monsterType) {
    case 'crab':
      rewardCrab(jungle, death, team);
      break;
    case 'dragon':
      rewardDragon(jungle, death, team);
      break;
    case 'elder_dragon':
      rewardElderDragon(jungle, death, team);
      break;
    case 'pioneer':
      rewardPioneer(jungle, death, team);
      break;
    case 'baron':
      rewardBaron(jungle, death, team);
      break;
  }
}

/** Once the baron can spawn, the whole team gets the buff. */
function grantCampBuff(
  jungle: JungleManager,
  { killer, units, timeSec }: MonsterDeath,
  team: PlayTeam | null,
  grant: (hero: Unit, now: number) => void,
): void {
  // In this phase the killer may be a minion or turret, as its team is enough. Before it, only a
  // living hero who made the kill gets the buff.
  if (team && timeSec >= jungle.mode.baronFirstSpawnSec) {
    for (const unit of units) if (unit.alive && isHeroOf(unit, team)) grant(unit, timeSec);
  } else if (killer?.kind === 'hero' && killer.alive) {
    grant(killer, timeSec);
  }
}
