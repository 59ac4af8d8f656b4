/*
 * Turns an order about an epic monster into a place at the pit or a lane to farm. The entry
 * functions first decide who may go on farming, from role, spawn timers, waves and enemies near
 * the pit. Everyone else goes through `takePost`, which asks for a slot and builds the assignment.
 * These functions keep no state of their own, so a member's answer can change from one turn to the
 * next as timers run down.
 */
import { computeObjectiveSlotAnchor } from '#core/bots/command/assignments/formation-posts';
import { type Member, playLane } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { isWithin } from '#core/kernel/geometry';
import type { LaneId, Vec2 } from '#core/model/basics';

/*
 * What members do while the team attacks an epic monster: take a position at the pit, or farm until they
 * are needed.
 */

const EARLY_SEC = 780;

export function orderToBaronPit(turn: CommanderTurn, order: MacroOrder, member: Member): MemberAssignment {
  const { situation: s } = turn;
  const isPreparing = order === 'PREPARE_BARON';
  // Farming is possible only while preparing and when no person has asked for the baron. Once the
  // order is CONTEST_BARON, every member gets a post.
  if (isPreparing && !s.humanAsksBaron && farmsBeforeBaron(turn, member)) {
    return playLane(turn, member.lane, 0.62);
  }
  const isZoner = isPitZoner(turn, member, isPreparing);
  return takePost(turn, member, {
    order,
    lane: 'top',
    pit: s.baronAnchor,
    urgency: isPreparing ? 0.8 : 0.95,
    isZoner,
  });
}

/** The two bottom players are too far from the herald, and would turn back as soon as it spawns. */
function farmsBeforeBaron({ situation: s }: CommanderTurn, member: Member): boolean {
  // Without a finite baron time, the preparation at this pit is timed by the herald instead.
  const isForHerald = !Number.isFinite(s.baronEta);
  if (isForHerald && (member.role === 'bot' || member.role === 'support')) return true;
  // Laners leave their wave when the timer reaches the limit: with `baronEta` at 30 they farm, at
  // 28 they go. A jungler goes at once, and so does a support unless it is for the herald.
  return isLaner(member) && (isForHerald ? s.heraldEta > 24 : s.baronEta > 28);
}

export function orderToDragon(turn: CommanderTurn, order: MacroOrder, member: Member): MemberAssignment {
  const { situation: s } = turn;
  const isPreparing = order === 'PREPARE_DRAGON';
  const farms = isPreparing ? farmsBeforeDragon(turn, member) : farmsDuringDragon(turn, member);
  if (farms) return playLane(turn, member.lane, 0.58);
  const isZoner = isPitZoner(turn, member, isPreparing);
  return takePost(turn, member, {
    order,
    lane: 'bot',
    pit: s.dragonAnchor,
    urgency: isPreparing ? 0.78 : 0.92,
    isZoner,
  });
}

function isLaner({ role }: Member): boolean {
  return role !== 'jungle' && role !== 'support';
}

/**
 * Only a support can be the zoner. During the fight it also takes four living allies; with three,
 * the support gets an ordinary post.
 */
function isPitZoner({ situation: s }: CommanderTurn, { role }: Member, isPreparing: boolean): boolean {
  return s.objectiveSkill >= 0.3 && role === 'support' && (isPreparing || s.allyAlive >= 4);
}

function farmsBeforeDragon(turn: CommanderTurn, member: Member): boolean {
  const { situation: s, now, tactical } = turn;
  if (staysOnTop(turn, member, false)) return true;
  // Junglers and supports do not farm before a dragon, and a person's request calls the laners in
  // as well.
  if (s.humanAsksDragon || !isLaner(member)) return false;
  if (s.soulPoint || s.elderAlive) return s.dragonEta > 28;
  const isBusy = (tactical?.getWave(member.lane).enemyMinions ?? 0) >= 3;
  // Before 780 seconds, a laner facing three minions with one enemy at the dragon still farms at
  // `dragonEta` 15. With two enemies there the limit is 24, and the same laner leaves.
  return s.dragonEta > (now < EARLY_SEC && isBusy && s.enemiesAtDragon < 2 ? 10 : 24);
}

/** Not everyone is needed for an early, uncontested dragon. */
function farmsDuringDragon(turn: CommanderTurn, member: Member): boolean {
  const { situation: s, now, tactical } = turn;
  const isGreat = s.soulPoint || s.elderAlive;
  const isCheap = !isGreat && !s.humanAsksDragon && now < EARLY_SEC && s.enemiesAtDragon <= 1;
  // A cheap dragon keeps the top laner away at any distance. Otherwise only a top laner more than
  // 3900 from the pit stays, and the rule for mid below does not apply.
  if (staysOnTop(turn, member, isCheap)) return true;
  return (
    isCheap &&
    member.role === 'mid' &&
    (tactical?.getWave('mid').enemyMinions ?? 0) >= 2 &&
    !isWithin(member.hero, s.dragonAnchor, 2200)
  );
}

/**
 * Soul point, a living elder, a person's request or 780 seconds on the clock each end the
 * exception for the top laner.
 */
function staysOnTop({ situation: s, now }: CommanderTurn, { hero, role }: Member, isCheap: boolean): boolean {
  if (role !== 'top' || s.soulPoint || s.elderAlive || s.humanAsksDragon || now >= EARLY_SEC) return false;
  return isCheap || !isWithin(hero, s.dragonAnchor, 3900);
}

export function orderToHerald(turn: CommanderTurn, member: Member): MemberAssignment {
  const { role, lane } = member;
  const isSoloLaner = role === 'top' || role === 'mid';
  const isContested = !isUncontested(turn);
  // The jungler always goes and the bot role never does. An uncontested herald adds only solo
  // laners who are already at the pit; they stay even if their lane is busy, so they do not turn
  // back halfway.
  const joins =
    role === 'jungle' ||
    (role === 'support' && isContested && canLeaveBottom(turn)) ||
    (isSoloLaner && (isAtBaronPit(turn, member) || (isContested && !isLaneBusy(turn, member))));
  if (!joins) return playLane(turn, lane, 0.58);
  const { baronAnchor: pit, objectiveSkill } = turn.situation;
  const isZoner = role === 'support' && objectiveSkill >= 0.35;
  return takePost(turn, member, { order: 'CONTEST_HERALD', lane: 'top', pit, urgency: 0.88, isZoner });
}

/**
 * From 780 seconds on, the herald counts as contested even if no enemy is near it.
 */
function isUncontested({ situation: s, now }: CommanderTurn): boolean {
  return s.enemiesAtBaron === 0 && now < EARLY_SEC && !s.humanAsksHerald;
}

function canLeaveBottom({ situation, tactical }: CommanderTurn): boolean {
  // Without a tactical map no threat is known, and the skill value alone decides.
  return situation.tempoSkill >= 0.55 && !tactical?.getWave('bot').unattendedTowerThreat;
}

function isLaneBusy({ tactical }: CommanderTurn, { lane }: Member): boolean {
  const wave = tactical?.getWave(lane);
  return wave !== undefined && (wave.unattendedTowerThreat || wave.enemyMinions >= 3);
}

function isAtBaronPit({ situation }: CommanderTurn, { hero }: Member): boolean {
  return isWithin(hero, situation.baronAnchor, 2500);
}

interface PitPost {
  order: MacroOrder;
  lane: LaneId;
  pit: Vec2;
  urgency: number;
  isZoner: boolean;
}

function takePost(turn: CommanderTurn, { hero, role }: Member, post: PitPost): MemberAssignment {
  const { world, enemyTeam, situation, tactical } = turn;
  const { order, lane, pit, urgency, isZoner } = post;
  const { anchor, holdBushId } = computeObjectiveSlotAnchor(world, {
    role,
    hero,
    point: pit,
    isZoner,
    order,
    enemyTeam,
    visibleEnemies: situation.visibleEnemies,
    tacticalMap: tactical,
  });
  const assignment: MemberAssignment = { order, lane, anchor, urgency, isZoner, isVisionHolder: isZoner };
  // The bush is set only for a zoner and only for an id above 0; otherwise the property stays
  // absent.
  if (isZoner && holdBushId > 0) assignment.holdVisionBushId = holdBushId;
  return assignment;
}
