/*
 * Builds up a stacking rune buff on the caster and turns a full set into movement speed and a
 * shield. The buff itself is the only state: W and E raise its stacks, and Q reads them and clears
 * them.
 */
import { KAZAR } from '#core/heroes/data/heroes/kazar';
import { type HeroKit, precededBy } from '#core/heroes/kits/hero-kit';
import { giveBuff, removeBuffByKey, stacksOf } from '#core/heroes/kits/kit-buffs';
import { giveShield } from '#core/heroes/kits/kit-effects';
import type { SkillCommitContext } from '#core/model/hero-definition';

const { passive } = KAZAR;
const RUNE_KEY = 'kazar_rune';

/** A mage that collects runes with W and E and spends them with Q. */
export const KAZAR_KIT: HeroKit = {
  roles: ['法师'],
  skills: { Q: precededBy(spendRunes), W: precededBy(addRune), E: precededBy(addRune) },
};

function addRune({ world, caster }: SkillCommitContext): void {
  const { maxRunes, runeSec } = passive.numbers;
  // At the cap the count stays put, but the cast still restarts the full `runeSec` for all runes.
  giveBuff(world, caster, {
    key: RUNE_KEY,
    duration: runeSec,
    replaceExpire: true,
    maxStacks: maxRunes,
    setStacks: Math.min(maxRunes, stacksOf(caster, RUNE_KEY) + 1),
  });
}

function spendRunes({ world, caster }: SkillCommitContext): void {
  const { maxRunes, hasteAmount, hasteSec, shield, shieldApRatio, shieldSec } = passive.numbers;
  // With fewer than `maxRunes`, Q leaves the runes and their timer untouched.
  if (stacksOf(caster, RUNE_KEY) < maxRunes) return;
  removeBuffByKey(caster, RUNE_KEY);
  giveBuff(world, caster, { key: 'kazar_haste', duration: hasteSec, modifiers: { msPct: hasteAmount } });
  const amount = shield + shieldApRatio * caster.stats.ap;
  giveShield(world, caster, { key: passive.id, amount, duration: shieldSec });
}
