/*
 * Passes hits, heals, casts and kills on to the parts of the client that react to them, such as
 * the overlay, the director, the news, the chronicle and the announcer. Each handler looks up the
 * units it needs and stops early when an essential one is unknown or the event is of no interest.
 * handleKill combines the most sources: the roster, the kill's flags and the last strikers held by
 * the chronicle.
 */
import { selectKillAnnouncement } from '#client/battle-audio/announcer-choice';
import { MELEE_RANGE } from '#client/game-client/events/hit-effects';
import type { GameClient } from '#client/game-client/game-client';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { enemyTeam, type Team } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { WireHitEvent } from '#shared/projection/combat-events';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { isKillPositionHidden, lethalSkillSlotFromKillFlags } from '#shared/wire/event-flags';
import type { WireCastEvent, WireHealEvent, WireKillEvent } from '#shared/wire/event-record';
import { castIdFromWire } from '#shared/wire/id-tables';
import { DamageFlags, HealFlags, KillFlags, WireEventType } from '#shared/wire/wire-enums';

/*
 * Effects and records of damage, heals, casts and kills. An instant replay shows the effects again but
 * records nothing.
 */

const LEGENDARY_STREAK = 8;
const TELEPORT = 's_tp';

export function handleHit(client: GameClient, hit: WireHitEvent): void {
  const { session, chronicle } = client;
  const target = client.findUnit(hit.targetId);
  // Everything below needs the target, but the source may stay unknown.
  if (!target) return;
  const source = client.findUnit(hit.sourceId);
  const flags = hit.type === WireEventType.Damage ? hit.flags : DamageFlags.AUTO_ATTACK;
  const isByHero = source?.kind === 'hero';
  const isHeroVsHero = isByHero && target.kind === 'hero';
  const isLive = !session.isInInstantReplay();
  const isParried = (flags & DamageFlags.SPECIAL_MASK) === DamageFlags.SPELL_BLOCK;
  // Comes before the amount check, so that a blocked skill that deals no damage still counts as a
  // parry.
  if (isLive && isParried && isHeroVsHero) chronicle.recordParry(target, source);
  if (hit.amount <= 0) return;

  if (flags & DamageFlags.SHIELD_HIT) client.overlay3d.triggerShieldBarFlash(target.id);
  // A hit may carry both shield flags. It then flashes the bar, but is not noted as a blow towards
  // the target's fall.
  if (!(flags & DamageFlags.SHIELD_ABSORB)) client.worldWatch.falls.noteHit(target, hit.sourceId, hit.amount);
  if (isLive) chronicle.recordDamage(target, source, hit);
  // Damage by others is recorded above, but the director hears only of hits by heroes.
  if (!isByHero) return;
  // The shots of others land after their attack has ended.
  if (hit.type === WireEventType.Crit && (source.attackRange ?? 0) <= MELEE_RANGE)
    client.units.turnAttackCritical(source.id);
  client.director.notifyEvent({
    kind: 'damage',
    timeSec: session.getMatchTimeSec(),
    coreX: target.x,
    coreY: target.y,
    targetId: target.id,
    amount: hit.amount,
    isHeroVsHero,
    isEpicTarget: target.isEpic === true,
    isTurretTarget: target.kind === 'turret',
  });
}

export function handleHeal(client: GameClient, { targetId, sourceId, amount, flags }: WireHealEvent): void {
  // Shields and mana are no healing. Vampirism is not excluded and counts like any other heal.
  if (amount <= 0 || flags & (HealFlags.SHIELD_GAIN | HealFlags.SHIELD_BREAK | HealFlags.MANA)) return;
  client.worldWatch.heals.credit(targetId, amount);
  const source = client.findUnit(sourceId);
  if (source?.kind === 'hero' && !client.session.isInInstantReplay())
    client.chronicle.recordHeal(source, amount);
}

export function handleCast(client: GameClient, cast: WireCastEvent): void {
  const { session } = client;
  const { casterId, slot, x, y } = cast;
  const isSkill = slot <= ULTIMATE_SLOT;
  // The id must be compared first, so that confirmCast is asked only about the player's own casts.
  // A cast that it confirms triggers no animation here.
  if (isSkill && !(casterId === session.getLocalHeroId() && client.prediction.confirmCast(slot))) {
    client.units.triggerCastAnimation(casterId, slot === ULTIMATE_SLOT, slot);
  }
  const caster = client.findUnit(casterId);
  if (caster?.kind !== 'hero' || !caster.heroId) return;
  const { heroId, name: heroName, team } = caster;
  const spellId = isSkill ? undefined : castIdFromWire(cast.skillId);
  // Above the ultimate slot, whatever is not a summoner spell counts as an item and goes to
  // neither director nor news.
  const isItem = !isSkill && !SUMMONER_SPELLS.has(spellId ?? '');
  if (isItem) return;
  // Shared by the director and the news. The place is where the caster stands; the cast's own x
  // and y are used only as the destination of a teleport.
  const deed = {
    slot,
    spellId,
    coreX: caster.x,
    coreY: caster.y,
    ...(spellId === TELEPORT && { destX: x, destY: y }),
  };
  client.director.notifyEvent({ kind: 'cast', timeSec: session.getMatchTimeSec(), casterId, ...deed });
  if (!session.isInInstantReplay())
    client.news.addCast({ heroEntityId: casterId, heroId, heroName, team, ...deed });
}

export function handleKill(client: GameClient, kill: WireKillEvent): void {
  const { session } = client;
  const { victimId, killerId, multiKill, streak, flags, x, y } = kill;
  // Heroes may also kill and die out of sight.
  const roster = client.getMatchHeroes();
  // Only the roster is searched, so the kill of anything but a match hero ends here.
  const victim = roster.find(({ id }) => id === victimId);
  if (!victim) return;
  const killer = roster.find(({ id }) => id === killerId) ?? client.findUnit(killerId);
  // A turret, a monster or the shrinking ring got the kill, so it counts for nobody.
  const isExecuted = (flags & KillFlags.EXECUTED) !== 0;
  // Used for both the announcement and the news entry, so that the two agree. If the killer is
  // unknown and it was no execution, the kill goes to the team opposing the victim's.
  const facts = {
    killerTeam: isExecuted ? ('neutral' as const) : (killer?.team ?? opponentOf(victim.team)),
    victimTeam: victim.team,
    multiKill,
    isFirstBlood: (flags & KillFlags.FIRST_BLOOD) !== 0,
    isShutdown: (flags & KillFlags.SHUTDOWN) !== 0,
    isExecuted,
    isAce: isLastOfTeam(victim, roster, session),
  };
  // With a hidden position, the director is not told, the last striker is not named, and the news
  // entry has no coordinates.
  const positionKnown = !isKillPositionHidden(x, y, flags);
  if (positionKnown) {
    const { isFirstBlood } = facts;
    const timeSec = session.getMatchTimeSec();
    const deed = { killerId, victimId, multiKill, isFirstBlood, isEpic: false };
    client.director.notifyEvent({ kind: 'kill', timeSec, coreX: x, coreY: y, ...deed });
  }
  const lines = selectKillAnnouncement({
    ...client.getAudience(),
    ...facts,
    localHeroId: session.getLocalHeroId(),
    killerId,
    killerIsHero: killer ? killer.kind === 'hero' : !facts.isExecuted,
    victimId,
    streak,
  });
  for (const { id, priority } of lines) client.audio.enqueueAnnouncement(id, priority);
  // Announcements above are heard in a replay too; everything below is for live play only.
  if (session.isInInstantReplay()) return;
  const isByTeammate = killer?.kind === 'hero' && killer.team === session.getViewerTeam();
  if (isByTeammate && killerId !== session.getLocalHeroId())
    client.mobileHud.notifyTeammateHighlight(killer.name);
  const striker = positionKnown ? client.chronicle.lastStrikers.get(victimId) : undefined;
  // A streak of 8 is legendary, one of 7 is not. A killer id of 0 is stored as undefined, and the
  // last striker's name is used only if the killer has none.
  const entry = client.news.addKill({
    kind: 'kill',
    ...facts,
    isLegendary: streak >= LEGENDARY_STREAK,
    killerEntityId: killerId || undefined,
    victimEntityId: victimId,
    killerName: killer?.name ?? striker ?? '',
    victimName: victim.name,
    killerHeroId: killer?.heroId,
    victimHeroId: victim.heroId,
    scored: !facts.isExecuted,
    lethalSkillSlot: lethalSkillSlotFromKillFlags(flags),
    positionKnown,
    ...(positionKnown && { coreX: x, coreY: y }),
  });
  // Must follow addKill, because the chronicle records the entry that it returns.
  client.chronicle.recordKill(entry);
}

/**
 * Neutral has no opponent and is returned unchanged, so enemyTeam is only asked about the two
 * sides.
 */
export function opponentOf(team: Team): Team {
  return team === 'neutral' ? team : enemyTeam(team);
}

/**
 * A single hero is not a team, so that nobody wipes one out in a duel. One blow may kill several heroes, whom the
 * view still shows alive.
 */
function isLastOfTeam(
  victim: InterpolatedUnit,
  roster: readonly InterpolatedUnit[],
  session: GameClient['session'],
): boolean {
  // In a duel this list is empty and the result is false. In a team of two whose other hero is
  // already dead, it holds that one hero and the result is true.
  const others = roster.filter(({ id, team }) => team === victim.team && id !== victim.id);
  return others.length > 0 && !others.some(({ id, alive }) => alive && !session.hasHeroFallen(id));
}
