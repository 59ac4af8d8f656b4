/*
 * Turns match events into sound cues placed at the units involved. playEventSound picks a handler
 * by event type; most handlers look their units up through seen, which drops those that are not
 * visible, and choose a cue from flags, unit kind or skill slot. playAt then plays the cue with a
 * gain that gainOf derives from who acts on whom. Some events also reach the soundtrack: alarming
 * hits on structures, and the lines that the player's own hero speaks. No state is kept here
 * between events.
 */
import { isBasicAttackShot } from '#battle/client/client-projectiles';
import { getHeroAudioCue } from '#client/battle-audio/hero-sound-cues';
import { MELEE_RANGE } from '#client/game-client/events/hit-effects';
import type { GameClient } from '#client/game-client/game-client';
import { normalizeSfxCue, type SfxCue } from '#client/sound/sound-cues';
import type { Vec2 } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { WireHitEvent } from '#shared/projection/combat-events';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import {
  INHIBITOR_TIER,
  type WireCastEvent,
  type WireEvent,
  type WireHealEvent,
  type WireKillEvent,
  type WireMissileSpawnEvent,
} from '#shared/wire/event-record';
import { castIdFromWire } from '#shared/wire/id-tables';
import { DamageFlags, HealFlags, RecallPhase, WireEventType } from '#shared/wire/wire-enums';

/** The player's own fights are louder than those of others, and hits between minions are quietest. */
const GAIN = { mine: 1, hero: 0.65, crowd: 0.2 };
/**
 * Applies to plain heals only: one of 39 is silent and one of 40 is heard, while shields sound at
 * any amount.
 */
const LEAST_HEAL = 40;
const STRUCTURES: ReadonlySet<string> = new Set(['turret', 'inhibitor', 'nexus']);
/**
 * A miss has no entry, so its lookup gives undefined and the hit stays silent.
 */
const CUES_OF_BLOCKS: ReadonlyMap<number, SfxCue> = new Map([
  [DamageFlags.SPELL_BLOCK, 'spell_block'],
  [DamageFlags.INVULNERABLE, 'invuln_clang'],
]);

/** Plays the sounds of the match's events. Units that the viewer cannot see make no sound. */
export function playEventSound(client: GameClient, event: WireEvent): void {
  switch (event.type) {
    case WireEventType.Damage:
    case WireEventType.Crit:
      playHit(client, event);
      break;
    case WireEventType.Heal:
      playHeal(client, event);
      break;
    case WireEventType.Cast:
      playCast(client, event);
      break;
    case WireEventType.MissileSpawn:
      playLaunch(client, event);
      break;
    case WireEventType.Kill:
      playDeath(client, event);
      break;
    case WireEventType.TowerDestroy:
      // No unit is looked up here. The event itself serves as the place, so visibility plays no
      // part.
      client.audio.playSfx(event.tier === INHIBITOR_TIER ? 'inhibitor_fall' : 'tower_fall', event);
      break;
    case WireEventType.WardPlace:
      client.audio.playSfx('ward_place', event);
      break;
    case WireEventType.WardDestroy:
      playAt(client, 'ward_destroy', seen(client, event.wardId));
      break;
    case WireEventType.Recall:
      // The player's own recall already made its sound when it was ordered.
      if (event.phase === RecallPhase.Start && event.entityId !== client.session.getLocalHeroId())
        playAt(client, 'recall_start', seen(client, event.entityId));
      break;
    case WireEventType.LevelUp:
      if (event.entityId === client.session.getLocalHeroId()) client.audio.playSfx('level_up');
  }
}

function playHit(client: GameClient, hit: WireHitEvent): void {
  const target = seen(client, hit.targetId);
  const source = seen(client, hit.sourceId);
  // Crits are read as bare auto attacks, so they skip the block and shield branches below.
  const flags = hit.type === WireEventType.Crit ? DamageFlags.AUTO_ATTACK : hit.flags;
  // Burns and poison are silent. The blows of a lasting skill are of neither kind.
  if (!target || (flags & DamageFlags.DOT && flags & DamageFlags.KIND_MASK)) return;
  // If the attacker is unseen, the target stands in for it, so a hit on the player's own hero
  // still gets full gain.
  const play = (cue: SfxCue | undefined) =>
    cue && playAt(client, cue, target, gainOf(client, source ?? target, target));
  // Only one cue is played per hit: a block or miss goes before a shield, and a shield before the
  // ordinary hit.
  if (flags & DamageFlags.SPECIAL_MASK) play(CUES_OF_BLOCKS.get(flags & DamageFlags.SPECIAL_MASK));
  else if (flags & DamageFlags.SHIELD_ABSORB) play('shield_hit');
  else play(hit.type === WireEventType.Crit ? 'attack_crit' : cueOfHit(source, target, flags));
  if (STRUCTURES.has(target.kind) && isAlarming(source, target)) client.soundtrack.noteSiege(target);
}

/** Minions always attack turrets, but where they reach the base, they can end the match. */
function isAlarming(source: InterpolatedUnit | undefined, structure: InterpolatedUnit): boolean {
  // Hits on an inhibitor or nexus always count. A turret needs a visible attacker that is not a
  // minion.
  return structure.kind !== 'turret' || (source !== undefined && source.kind !== 'minion');
}

/**
 * The first match decides, so the order matters: a structure sounds like brick whoever hits it,
 * and the epic test precedes the monster test so that epic sources sound heavy. An unseen source
 * ends at the blunt hit.
 */
function cueOfHit(source: InterpolatedUnit | undefined, target: InterpolatedUnit, flags: number): SfxCue {
  if (STRUCTURES.has(target.kind)) return 'turret_hit_brick';
  if (source?.kind === 'turret' || source?.isEpic) return 'hit_heavy';
  if (source?.kind === 'monster') return 'aa_claw_rend';
  if (source?.kind !== 'hero') return 'hit_blunt';
  if (!(flags & DamageFlags.AUTO_ATTACK)) return getHeroAudioCue(source.heroId, 'hit');
  const weapon = getHeroAudioCue(source.heroId, 'aa');
  // A missing range counts as 0 and thus as melee, as does a range of exactly 320.
  if ((source.attackRange ?? 0) <= MELEE_RANGE) return weapon;
  // The sound of a ranged weapon was already played when the shot was fired.
  return weapon === 'aa_bow_release' ? 'hit_arrow' : 'hit_arcane';
}

function playHeal(client: GameClient, { targetId, amount, flags }: WireHealEvent): void {
  const target = seen(client, targetId);
  if (target?.kind !== 'hero') return;
  // Vampirism and mana are left out whatever their size, since this cue is for direct heals.
  const isFelt = amount >= LEAST_HEAL && !(flags & (HealFlags.VAMP | HealFlags.MANA | HealFlags.SHIELD_GAIN));
  if (flags & HealFlags.SHIELD_BREAK) playAt(client, 'shield_break', target);
  else if (flags & HealFlags.SHIELD_GAIN) playAt(client, 'shield_gain', target);
  else if (isFelt) playAt(client, 'heal', target);
}

/**
 * Slots up to the ultimate take their cue from the hero; higher ones take it from the cast's own
 * id, which may yield none.
 */
function playCast(client: GameClient, { casterId, skillId, slot }: WireCastEvent): void {
  const caster = seen(client, casterId);
  if (!caster?.heroId) return;
  // Wards and scanners have no number here, because they are heard when they appear.
  const cue =
    slot > ULTIMATE_SLOT
      ? normalizeSfxCue(castIdFromWire(skillId))
      : getHeroAudioCue(caster.heroId, slot === ULTIMATE_SLOT ? 'ult' : 'cast', slot);
  if (cue) playAt(client, cue, caster);
  if (slot === ULTIMATE_SLOT) sayIfMine(client, caster, 'ult');
}

/**
 * Skill missiles are silent here because playCast already handles the cast. Turret shots have a
 * fixed gain, whoever they are aimed at.
 */
function playLaunch(client: GameClient, shot: WireMissileSpawnEvent): void {
  const owner = seen(client, shot.ownerId);
  if (owner?.kind === 'turret') playAt(client, 'turret_fire', owner, GAIN.hero);
  else if (owner?.heroId && isBasicAttackShot(shot))
    playAt(client, getHeroAudioCue(owner.heroId, 'aa'), owner);
}

function playDeath(client: GameClient, kill: WireKillEvent): void {
  // Both units are looked up without the visibility test, so the player's hero speaks even if the
  // other one is hidden.
  const victim = client.findUnit(kill.victimId);
  const killer = client.findUnit(kill.killerId);
  if (victim?.kind !== 'hero') return;
  sayIfMine(client, victim, 'death');
  sayIfMine(client, killer, 'kill');
}

export function playCreatureFall(client: GameClient, place: Vec2): void {
  // Gives 0.4, above the 0.2 of minion hits but below the 0.65 of other heroes' fights.
  client.audio.playSfx('hit_minion_death', place, 2 * GAIN.crowd);
}

function sayIfMine(client: GameClient, hero: InterpolatedUnit | undefined, line: string): void {
  if (hero?.heroId && hero.id === client.session.getLocalHeroId()) client.soundtrack.say(hero.heroId, line);
}

/**
 * Accepts a missing unit and then does nothing, so callers can pass the result of seen directly.
 */
function playAt(client: GameClient, cue: SfxCue, unit: InterpolatedUnit | undefined, gain?: number): void {
  if (unit) client.audio.playSfx(cue, unit, gain ?? gainOf(client, unit, unit));
}

function gainOf(client: GameClient, doer: InterpolatedUnit, target: InterpolatedUnit): number {
  const localHeroId = client.session.getLocalHeroId();
  // Tested first, so a minion that hits the player's hero gets 0.4 and not the full 1.
  if (doer.kind === 'minion') return target.id === localHeroId ? 2 * GAIN.crowd : GAIN.crowd;
  return doer.id === localHeroId || target.id === localHeroId ? GAIN.mine : GAIN.hero;
}

function seen(client: GameClient, unitId: number): InterpolatedUnit | undefined {
  const unit = client.findUnit(unitId);
  return unit?.visible ? unit : undefined;
}
