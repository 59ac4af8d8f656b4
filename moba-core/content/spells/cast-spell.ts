import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { accepted, refused } from '#core/content/command-results';
import { dashToMark, throwMark } from '#core/content/spells/dash-mark';
import { getSummonerSpellCooldown } from '#core/content/spells/spell-cooldowns';
import { SPELL_EFFECTS } from '#core/content/spells/spell-effects';
import type { SpellCast } from '#core/content/spells/spell-targets';
import { castTeleport, giveUpTeleport } from '#core/content/spells/teleport-channel';
import { DOUBLE_PRESS_SEC, READY_COOLDOWN_SEC } from '#core/model/balance-rules';
import type { SummonerSpellSlot, Unit } from '#core/model/unit';
import type { CastCommand, CommandCode, CommandResult } from '#core/model/unit-command';
import type { SpellCtx } from '#core/model/world-contexts';

/**
 * Casts one of the hero's two summoner spells. The caller must have checked crowd control and motions. A
 * refused cast changes nothing.
 */
export function castSummonerSpell(
  hero: Unit,
  slot: SummonerSpellSlot,
  order: CastCommand,
  ctx: SpellCtx,
): CommandResult {
  const { spellId } = slot;
  if (!SUMMONER_SPELL_RUNTIME.has(spellId)) return refused('E_BAD_ARG');
  if (!hero.alive) return refused('E_DEAD');
  if (ctx.bannedSpells.has(spellId)) return refused('E_FORBIDDEN_MODE');
  const cast: SpellCast = { hero, slot, order, ctx, cooldown: getSummonerSpellCooldown(hero, spellId, ctx) };
  const code = castReadySpell(cast);
  return code === 'OK' ? accepted() : refused(code);
}

function castReadySpell(cast: SpellCast): CommandCode {
  const { hero, slot, ctx } = cast;
  const { channelState: channel } = hero;
  // The mark's second cast is allowed while the spell is on cooldown.
  const isMarkOpen = slot.markTargetId !== undefined && ctx.timeSec <= (slot.markExpireAt ?? 0);
  if (slot.spellId === 's_snowball' && isMarkOpen) return dashToMark(cast);
  // Casting again during the channel cancels the teleport.
  if (slot.spellId === 's_tp' && channel?.kind === 'teleport')
    return giveUpTeleport(hero, channel, ctx.timeSec);
  if (slot.cooldownRemaining > READY_COOLDOWN_SEC) return 'E_COOLDOWN';

  if (slot.spellId === 's_tp') return castTeleport(cast);
  if (slot.spellId === 's_smite' && slot.maxCharges) return castCharged(cast);
  const code = slot.spellId === 's_snowball' ? throwMark(cast) : castInstantSpell(cast);
  if (code === 'OK') slot.cooldownRemaining = cast.cooldown;
  return code;
}

function castInstantSpell(cast: SpellCast): CommandCode {
  return SPELL_EFFECTS.get(cast.slot.spellId)?.(cast) ?? 'E_BAD_ARG';
}

/** Uses a charge. The button shows a longer cooldown only when no charge is left. */
function castCharged(cast: SpellCast): CommandCode {
  const { slot, cooldown } = cast;
  const { charges = 0 } = slot;
  if (charges <= 0) return 'E_COOLDOWN';
  const code = castInstantSpell(cast);
  if (code !== 'OK') return code;
  // A running timer continues. Without any timer the charge would be restored on the next tick.
  slot.chargeTimer ||= cooldown;
  slot.charges = charges - 1;
  slot.cooldownRemaining = slot.charges > 0 ? DOUBLE_PRESS_SEC : slot.chargeTimer;
  return 'OK';
}
