import { VALERIA_HEX_SHERIFF } from '#core/heroes/data/heroes/valeria-hex-sheriff';
import { followedBy, type HeroKit } from '#core/heroes/kits/hero-kit';
import { countTowards, removeBuffByKey } from '#core/heroes/kits/kit-buffs';
import { dealBonusDamage } from '#core/heroes/kits/kit-effects';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import { hasCc } from '#core/model/crowd-control';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = VALERIA_HEX_SHERIFF;
const FOCUS_KEY = 'valeria_focus';

/** A marksman whose every sixth shot is empowered; shots at immobilised targets are empowered at once. */
export const VALERIA_HEX_SHERIFF_KIT: HeroKit = {
  roles: ['射手'],
  passive: { onHit: focus },
  skills: { E: followedBy(hopBack) },
};

function focus(world: World, valeria: Unit, target: Unit): void {
  if (!isValidSkillTarget(valeria, target)) return;
  const { shots, focusSec, adRatio } = passive.numbers;
  const isHeld = hasCc(target, 'root');
  if (isHeld) removeBuffByKey(valeria, FOCUS_KEY);
  else if (!countTowards(world, valeria, { key: FOCUS_KEY, goal: shots, duration: focusSec })) return;
  const amount = adRatio * valeria.stats.ad;
  dealBonusDamage(world, valeria, target, { key: passive.id, amount, damageType: 'physical' });
}

/** The recoil moves her backwards, away from the aimed point, but never out of a teleport begun meanwhile. */
function hopBack({ world, caster, angle }: SkillCommitContext): void {
  if (caster.channelState) return;
  const { hopDist, hopSec } = skills.E.numbers;
  // A knockback drops the orders that wait for the end of a cast; her own must not.
  const waiting = caster.bufferedCmds.splice(0);
  world.primitives.applyDisplace(world.getPrimCtx(), caster, {
    mode: 'knockback',
    dirX: -cos(angle),
    dirY: -sin(angle),
    distance: hopDist,
    durationSec: hopSec,
    sourceId: caster.id,
  });
  caster.bufferedCmds.push(...waiting);
  caster.bufferedCmd = waiting[0] ?? null;
}
