/*
 * Walks once through the world's units and sorts them into the lists, totals and flags that the
 * later steps build on. Heroes are counted alive or dead, other units while alive, and a dead
 * inhibitor marks its lane as open. The counters are added to, not reset, so the situation must be
 * freshly created. What is seen of enemy items is also stored on the tactical map, which supplies
 * the number again when the hero is out of sight.
 */
import { findSpell, hasSpellWithin } from '#core/bots/command/hero-spells';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import { countLegendaries } from '#core/combat/unit-loadout';
import { holdsPioneerEye } from '#core/jungle/epic/siege-pioneer';
import type { Unit } from '#core/model/unit';

const FLASH_READY_SEC = 1.5;

/**
 * Lists and counts all units in one pass. Totals of both teams are public, as on the scoreboard. Positions,
 * items and monsters of the enemy are only known if visible.
 */
export function countUnits(source: SituationSource, s: TeamSituation): void {
  const { world, team, enemyTeam } = source;
  for (const unit of world.units) {
    if (unit.kind === 'hero') {
      if (unit.team === team) countAlly(source, s, unit);
      else if (unit.team === enemyTeam) countEnemy(source, s, unit);
    } else if (unit.alive) {
      countOther(source, s, unit);
    } else if (unit.inhibitorData) {
      const lanes = unit.team === team ? s.ownInhibDownLanes : s.enemyInhibDownLanes;
      // Reached by dead inhibitors only, since living units are handled in the branch before.
      lanes.add(unit.inhibitorData.lane);
    }
  }
}

function countAlly({ world, now }: SituationSource, s: TeamSituation, hero: Unit): void {
  s.rosterAllies.push(hero);
  s.ownGold += hero.totalGoldEarned;
  s.ownKills += hero.kills;
  s.ownLevels += hero.level;
  s.ownCs += hero.cs;
  s.ownLegendaries += countLegendaries(hero);
  if (world.jungle.hasBaronBuff(hero, now) || world.jungle.hasElderBuff(hero, now)) s.ownBuffed = true;
  // Everything above covers dead heroes too, including the buff check; what follows is for living
  // ones.
  if (!hero.alive) return;
  s.allyAlive++;
  s.aliveAllies.push(hero);
  // If several heroes qualify, the last one in the world's order stays.
  if (holdsPioneerEye(hero, now)) s.pioneerCarrier = hero;
  if (hasSpellWithin(hero, 's_flash', FLASH_READY_SEC)) s.flashReadyAllies++;
}

function countEnemy(source: SituationSource, s: TeamSituation, hero: Unit): void {
  const { world, team, now, tactical, roleByUnitId } = source;
  s.enemyHeroCount++;
  s.enemyGold += hero.totalGoldEarned;
  s.enemyKills += hero.kills;
  s.enemyLevels += hero.level;
  s.enemyCs += hero.cs;
  // Without a tactical map no enemy flash counts as used.
  if (tactical?.isEnemyFlashOnCd(hero.id, now)) s.enemyFlashDown++;
  if (world.jungle.hasElderBuff(hero, now)) s.enemyElder = true;
  // enemyElder stays true once set, so the baron check is skipped for the heroes that follow; the
  // result is the same, because enemyBuffed is already true by then.
  if (s.enemyElder || world.jungle.hasBaronBuff(hero, now)) s.enemyBuffed = true;

  if (world.isUnitVisibleToTeam(team, hero)) {
    // Recorded for a visible hero even if dead, while visibleEnemies takes only the living.
    const legendaries = countLegendaries(hero);
    s.enemyLegendaries += legendaries;
    tactical?.recordObservedEnemyInventory(hero.id, legendaries);
    if (hero.alive) s.visibleEnemies.push(hero);
  } else {
    // Falls back to the last recorded number, so the total does not drop when a hero walks out of
    // sight.
    s.enemyLegendaries += tactical?.getObservedEnemyLegendaries(hero.id) ?? 0;
  }
  // Counts living enemies whether visible or not. A dead one counts as the jungler by assigned
  // role or by carrying s_smite, so an unknown role does not hide the death.
  if (hero.alive) s.enemyAlive++;
  else if (roleByUnitId.get(hero.id) === 'jungle' || findSpell(hero, 's_smite')) s.enemyJunglerDead = true;
}

function countOther(source: SituationSource, s: TeamSituation, unit: Unit): void {
  // Anything not on the own team falls into the enemy branches below, except monsters, which are
  // handled without regard to it.
  const isOwn = unit.team === source.team;
  switch (unit.kind) {
    case 'minion':
      if (isOwn) s.ownMinions.push(unit);
      else s.enemyMinions.push(unit);
      break;
    case 'ward':
      if (isOwn) s.ownWards.push(unit);
      else if (source.world.isUnitVisibleToTeam(source.team, unit)) s.enemyWardsSeen++;
      break;
    case 'summon':
      // Other summons are ignored. The own side keeps a single pioneer, the last one found, while
      // the enemy's are all listed.
      if (!unit.summonData?.siegePioneer) break;
      if (isOwn) s.ownSiegePioneer = unit;
      else s.enemySiegePioneers.push(unit);
      break;
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      countStructure(s, unit, isOwn);
      break;
    case 'monster':
      countEpicMonster(source, s, unit);
      break;
    default:
  }
}

function countStructure(s: TeamSituation, structure: Unit, isOwn: boolean): void {
  const { kind, turretData, selectable } = structure;
  const isBotOuter = turretData?.tier === 'T1' && turretData.lane === 'bot';
  if (isOwn) {
    if (kind === 'turret') s.ownTurretCount++;
    if (isBotOuter) s.ownBotOuterAlive = true;
    // Inhibitors and the nexus carry no T1 tier, so they pass this test along with the inner
    // turrets.
    if (turretData?.tier !== 'T1') s.ownInnerStructures.push(structure);
    return;
  }
  if (kind === 'turret') {
    s.enemyTurretCount++;
    s.enemyTurrets.push(structure);
    if (isBotOuter) s.enemyBotOuterAlive = true;
    if (turretData?.tier === 'nexus') s.enemyNexusTurrets++;
  } else if (kind === 'nexus') {
    s.enemyNexus = structure;
  }
  // Applies to turrets, inhibitors and the nexus alike; one that cannot be attacked yet is left
  // out of the siege candidates.
  if (selectable) s.enemySiegeables.push(structure);
}

function countEpicMonster({ world, team }: SituationSource, s: TeamSituation, monster: Unit): void {
  const data = monster.monsterData;
  if (!data?.isEpic) return;
  const { monsterType } = data;
  // Set before the visibility check on purpose of order: moving it below would lose a living elder
  // dragon that the team cannot see.
  if (monsterType === 'elder_dragon') s.elderAlive = true;
  if (!world.isUnitVisibleToTeam(team, monster)) return;
  // The lower limit of 1 prevents a division by zero. 500 of 2000 health gives 0.25.
  const health = monster.hp / Math.max(1, monster.stats.maxHp);
  // Both dragons share one field, as do baron and pioneer in the next. A hidden monster never gets
  // here, so its value stays 1.
  if (monsterType === 'dragon' || monsterType === 'elder_dragon') s.dragonHp = health;
  else if (monsterType === 'baron' || monsterType === 'pioneer') s.baronHp = health;
}
