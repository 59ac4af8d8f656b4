import { advanced, facingTo, facingVector, groundDistance } from '#adventure/common/ground-geometry';
import type { PveCombatEvent } from '#adventure/common/pve-records';
import { castRangeAt } from '#adventure/world/heroes/skill-derivation';
import { actionCore, copyCombatState, copyEquipment } from '#adventure/world/state/fight/live-sandbox';
import { applyCombatPosition, prepareCombat } from '#adventure/world/state/fight/sandbox-mirror';
import { addStylePoints, recordComboToken } from '#adventure/world/state/fight/style';
import { unlockTitle } from '#adventure/world/state/progress/rewards';
import {
  STICK_AT_REST,
  STICK_DEAD_ZONE,
  type Stick,
  type WorldMob,
  type WorldPlayer,
  type WorldStepInput,
} from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { getItemDef } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { isInAttackRange } from '#core/combat/auto-attacks';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { coreToMeters, type ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';
import { commandErrorReasonZh } from '#core/sessions/command-reasons';

/** The joystick direction, aim and target of an order. */
export type OrderAim = Pick<WorldStepInput, 'aimX' | 'aimZ' | 'targetId'> & { stick?: Stick };

const FIRST_CAST_SLOT = { spell: 4, item: 6 };
/** How far beyond its range an order still finds a target. */
const TARGET_SLACK = { attack: 2.4, skill: 1.5, spell: 1 };
const ITEM_TARGET_REACH = 12;
const TARGETED_SPELLS = ['s_ignite', 's_smite', 's_exhaust'];
const SKILL_FLASH_WINDOW_SEC = 0.32;

export function giveOrders(
  state: WorldState,
  sandbox: CombatSandbox,
  input: WorldStepInput,
  stick: Stick,
): void {
  const { player } = state;
  if (!input.attack) {
    const walks = stick.length > STICK_DEAD_ZONE && !player.flying && state.dashTimer <= 0;
    if (walks) sandbox.setAnalogMoveScene(stick.x, stick.z);
    else if (sandbox.hero.analogDir) sandbox.dispatchCommand({ type: 'Stop' });
  }
  const spellIndex = input.castSpellSlot ?? (input.flash ? player.spells.indexOf('s_flash') : -1);
  if (spellIndex >= 0) castSummonerSpell(state, spellIndex, { ...input, stick });
  if (typeof input.useItemSlot === 'number') activateItem(state, input.useItemSlot, input);
  if (input.attack) attack(state, sandbox, { ...input, stick });
  const skill = input.castSkill ?? (input.castBurst ? 'E' : undefined);
  if (skill) castSkill(state, sandbox, skill, input);
}

/** Returns the given mob if it is in range, otherwise the player's target or the nearest mob. */
export function resolveTargetMob(
  state: WorldState,
  reach: number,
  preferredId?: string | null,
): WorldMob | undefined {
  return chooseMob(state, mobsWithin(state, reach), preferredId);
}

function chooseMob(
  { player }: WorldState,
  mobs: WorldMob[],
  preferredId: string | null | undefined,
): WorldMob | undefined {
  return (
    mobs.find(({ id }) => id === preferredId) ??
    mobs.find(({ id }) => id === player.activeTargetId) ??
    nearestTo(player, mobs)
  );
}

function mobsWithin({ mobs, player }: WorldState, reach: number): WorldMob[] {
  return mobs.filter((mob) => mob.alive && groundDistance(player, mob) <= reach);
}

function nearestTo(place: ScenePoint, mobs: WorldMob[]): WorldMob | undefined {
  return mobs.sort((a, b) => groundDistance(place, a) - groundDistance(place, b))[0];
}

/**
 * Attack orders stop the hero, so they are only given when the next attack is ready, and until the blow has
 * landed, even if the target moves off; in between, the hero walks.
 */
export function isReadyToStrike(state: WorldState): boolean {
  const { player, combat } = state;
  if (combat?.hero.autoAttack.phase === 'windup') return true;
  return player.attackCooldown <= 0 && findStrikable(state) !== undefined;
}

/** Whom the hero can strike from where he stands. Close to a selected player, he strikes no beasts. */
function findStrikable(state: WorldState, preferredId?: string | null): WorldMob | undefined {
  const { combat, player } = state;
  if (!combat) return undefined;
  const rival = findRival(state);
  const isClose =
    rival && groundDistance(player, rival) <= combat.getHeroAttackRangeM() + TARGET_SLACK.attack;
  const inReach = (isClose ? [rival] : state.mobs).filter(({ alive, id }) => {
    const enemy = alive && combat.enemy(id);
    return enemy && isInAttackRange(combat.hero, enemy);
  });
  return chooseMob(state, inReach, preferredId);
}

/** The selected player, if a fight is allowed. */
function findRival({ mobs, player }: WorldState): WorldMob | undefined {
  return mobs.find(({ id, isHero }) => isHero && id === player.activeTargetId);
}

/** Whether the hero strikes this mob now. The blow reaches one who moves off, but following him would take it back. */
export function isWindingUpAt({ combat }: WorldState, { id }: Pick<WorldMob, 'id'>): boolean {
  const attack = combat?.hero.autoAttack;
  return attack?.phase === 'windup' && attack.targetId === combat?.enemy(id)?.id;
}

/** Reports an action of the hero, so that it can be sent to the world server. */
export function reportCommand(
  state: WorldState,
  order: Pick<PveCombatEvent, 'slot' | 'spellIndex' | 'itemIndex'>,
  target?: WorldMob,
  point: ScenePoint | undefined = target,
): void {
  const { player } = state;
  state.pushEventAbove(player, 0, {
    kind: 'combat_command',
    ...order,
    heroId: player.heroId,
    targetId: target?.id,
    targetX: point?.x,
    targetZ: point?.z,
  });
}

function attack(
  state: WorldState,
  sandbox: CombatSandbox,
  { targetId, stick = STICK_AT_REST }: OrderAim,
): void {
  const { player } = state;
  const { hero } = sandbox;
  const reach = sandbox.getHeroAttackRangeM() + TARGET_SLACK.attack;
  // Whoever is steered would rather strike somebody at hand than run after his target.
  const atHand = stick.length > STICK_DEAD_ZONE ? findStrikable(state, targetId) : undefined;
  const target = atHand ?? resolveTargetMob(state, reach, targetId);
  if (!target) {
    // Otherwise the last joystick direction would keep moving the hero while the attack button is held.
    if (hero.analogDir) sandbox.dispatchCommand({ type: 'Stop' });
    return;
  }
  if (hero.autoAttack.targetId === sandbox.enemy(target.id)?.id || !sandbox.attack(target.id).ok) return;
  // Whoever strikes a beast on the way to another player still means him.
  if (target.isHero || !findRival(state)) player.activeTargetId = target.id;
  player.facing = facingTo(player, target);
}

function castSkill(state: WorldState, sandbox: CombatSandbox, slot: SkillKey, aim: OrderAim): void {
  const { player } = state;
  const target = preyOfSkill(state, slot, aim);
  const point =
    aimedPoint(aim) ?? target ?? advanced(player, facingVector(player.facing), skillRangeM(state, slot));
  const result = sandbox.cast(SKILL_KEYS.indexOf(slot), point.x, point.z, target?.id);
  if (result.ok) reportCommand(state, { slot }, target, point);
  // Its button shows a cooldown.
  else if (result.code !== 'E_COOLDOWN') {
    const isTooFar = result.code === 'E_NO_TARGET' && state.mobs.some((mob) => isChosen(state, mob, point));
    const label = isTooFar ? commandErrorReasonZh('E_OUT_OF_RANGE') : result.reasonZh;
    state.pushEventAbove(player, 2, { kind: 'callout', label });
  }
}

/** Whether the player points at this mob or has selected it. */
function isChosen({ player }: WorldState, mob: WorldMob, place: ScenePoint): boolean {
  return mob.alive && (mob.id === player.activeTargetId || groundDistance(mob, place) <= mob.radius);
}

/** Whom a skill means. One that needs nobody may be aimed at a place where nobody stands. */
export function preyOfSkill(state: WorldState, slot: SkillKey, aim: OrderAim = {}): WorldMob | undefined {
  const mob = preyWithin(state, skillRangeM(state, slot) + TARGET_SLACK.skill, aim);
  const place = aim.targetId ? undefined : aimedPoint(aim);
  return place && mob && !state.combat?.isMeant(mob.id, slot, place) ? undefined : mob;
}

/** Whom a spell means that needs somebody. */
export function preyOfSpell(state: WorldState, spellIndex: number, aim: OrderAim = {}): WorldMob | undefined {
  const spellId = state.player.spells[spellIndex] ?? '';
  if (!TARGETED_SPELLS.includes(spellId)) return undefined;
  return preyWithin(state, spellRangeM(spellId) + TARGET_SLACK.spell, aim);
}

/** The mob named by the order or nearest to the place at which it is aimed, otherwise the player's target. */
function preyWithin(state: WorldState, reach: number, aim: OrderAim): WorldMob | undefined {
  const place = aimedPoint(aim);
  if (!place || aim.targetId) return resolveTargetMob(state, reach, aim.targetId);
  return nearestTo(place, mobsWithin(state, reach));
}

function skillRangeM({ combat }: WorldState, slot: SkillKey): number {
  const skill = combat?.hero.skills?.[slot];
  return coreToMeters(castRangeAt(skill?.def, skill?.rank ?? 0));
}

function spellRangeM(spellId: string): number {
  return coreToMeters(SUMMONER_SPELLS.get(spellId)?.range ?? 0);
}

export function castSummonerSpell(state: WorldState, spellIndex: number, aim: OrderAim = {}): boolean {
  const { player } = state;
  const spellId = player.spells[spellIndex];
  if (!spellId || !player.alive || player.stasisTimer > 0) return false;
  const sandbox = preparedSandbox(state);
  const isFlash = spellId === 's_flash';
  const target = preyOfSpell(state, spellIndex, aim);
  const range = spellRangeM(spellId);
  const point = aimedPoint(aim) ?? (isFlash ? advanced(player, headingOf(player, aim.stick), range) : target);
  const result = sandbox.cast(FIRST_CAST_SLOT.spell + spellIndex, point?.x, point?.z, target?.id);
  if (!result.ok) return false;
  reportCommand(state, { spellIndex }, target, point);
  copyCombatState(state, sandbox);
  applyCombatPosition(state, sandbox);
  if (isFlash) creditFlash(state);
  return true;
}

function creditFlash(state: WorldState): void {
  const { lastSkillCast, player } = state;
  recordComboToken(state, 'D');
  const { heroId } = player;
  state.pushEventAbove(player, 1, { kind: 'dodge', heroId, label: '缩地闪现', color: '#DFB658' });
  if (!lastSkillCast?.skill.flashBufferable || state.simTimeSec - lastSkillCast.time > SKILL_FLASH_WINDOW_SEC)
    return;
  state.lastSkillCast = null;
  state.style.skillFlashCount++;
  addStylePoints(state, 145, '技能闪现', '#DFB658');
  unlockTitle(state, 'title_flash_master');
}

/** An item for allies serves the hero alone, so it needs no target. */
export function activateItem(
  state: WorldState,
  itemIndex: number,
  { targetId }: Pick<OrderAim, 'targetId'> = {},
): boolean {
  const { player } = state;
  const active = getItemDef(player.items[itemIndex] ?? '')?.active;
  if (!active || !player.alive) return false;
  const sandbox = preparedSandbox(state);
  const slot = FIRST_CAST_SLOT.item + itemIndex;
  const hasTarget = active.targetKind !== 'none' && !sandbox.isForAllies(slot);
  const target = hasTarget ? resolveTargetMob(state, ITEM_TARGET_REACH, targetId) : undefined;
  if (!sandbox.cast(slot, target?.x, target?.z, target?.id).ok) return false;
  reportCommand(state, { itemIndex }, target);
  copyEquipment(state, sandbox);
  return true;
}

export function preparedSandbox(state: WorldState): CombatSandbox {
  const sandbox = actionCore(state);
  prepareCombat(state, sandbox);
  return sandbox;
}

function aimedPoint({ aimX, aimZ }: OrderAim): ScenePoint | undefined {
  return aimX === undefined || aimZ === undefined ? undefined : { x: aimX, z: aimZ };
}

function headingOf({ facing }: WorldPlayer, { x, z, length }: Stick = STICK_AT_REST): ScenePoint {
  return length > STICK_DEAD_ZONE ? { x: x / length, z: z / length } : facingVector(facing);
}
