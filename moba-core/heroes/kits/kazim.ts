/*
 * Counts hits from heroes towards a shield with a cooldown, and makes the ultimate shed slows and
 * grant a timed defensive buff. The hit count and the cooldown are both buffs on the unit, under
 * separate keys.
 */
import { KAZIM } from '#core/heroes/data/heroes/kazim';
import { type HeroKit, precededBy } from '#core/heroes/kits/hero-kit';
import { countTowards, findBuffByKey, giveBuff, startRecharge } from '#core/heroes/kits/kit-buffs';
import { cleanseNonSelfSlows, giveShield } from '#core/heroes/kits/kit-effects';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = KAZIM;
const RECHARGE_KEY = 'kazim_resolve_cd';

/** A tank that becomes tougher when heroes hit him, and is unstoppable during his ultimate. */
export const KAZIM_KIT: HeroKit = {
  roles: ['坦克', '辅助'],
  passive: { onTakeDamage: gatherResolve },
  skills: { R: precededBy(startRampage) },
};

function gatherResolve(world: World, kazim: Unit, source: Unit): void {
  // The recharge check comes before counting, so hits taken during the cooldown build no progress.
  if (!kazim.alive || source.kind !== 'hero' || findBuffByKey(kazim, RECHARGE_KEY)) return;
  const { hits, windowSec, maxHpRatio, duration, rechargeSec } = passive.numbers;
  // With `hits` at 3, two hits store 1 and 2 stacks, and the third clears the count and goes on.
  // Each counted hit restarts `windowSec`.
  if (!countTowards(world, kazim, { key: 'kazim_resolve', goal: hits, duration: windowSec })) return;
  startRecharge(world, kazim, RECHARGE_KEY, rechargeSec);
  giveShield(world, kazim, { key: passive.id, amount: maxHpRatio * kazim.stats.maxHp, duration });
}

function startRampage({ world, caster }: SkillCommitContext): void {
  const { rampageSec, armor, mr, damageReduction } = skills.R.numbers;
  // Slows that are the price of his own skills stay.
  cleanseNonSelfSlows(caster);
  giveBuff(world, caster, {
    key: 'kazim_r_rampage',
    duration: rampageSec,
    unstoppable: true,
    modifiers: { armor, mr, damageReductionPct: damageReduction },
  });
}
