/*
 * Defines the record that one commander decision works from and fills it step by step.
 * takeTeamSituation creates a new record with neutral values, then hands the same object to one
 * survey after another, each writing its fields in place. Nothing enforces the order by type: a
 * step placed too early would read initial values without an error. What has to last beyond a
 * decision lives on the commander or the tactical map, not here.
 */
import { existingLane } from '#core/bots/command/assignments/member-lanes';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { assessBaseThreats } from '#core/bots/command/situation/base-threats';
import { judgeChances, readHumanRequests, surveyLanes } from '#core/bots/command/situation/chances';
import { surveyPits } from '#core/bots/command/situation/pit-survey';
import { surveySiege } from '#core/bots/command/situation/siege-survey';
import { compareTeams } from '#core/bots/command/situation/team-comparison';
import { countUnits } from '#core/bots/command/situation/unit-census';
import type { CompStyle } from '#core/bots/command/team-plan';
import {
  type BotCognitionFactors,
  deriveBotCognition,
  profileSkillScalar,
} from '#core/bots/difficulty/difficulty-profile';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { LaneId, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** All information about the match used in one commander decision. "Own" refers to the commander's team. */
export interface TeamSituation {
  /**
   * True if the map has no top lane. It turns off sieges, pits and the scaling of turret counts.
   */
  singleLaneMap: boolean;

  // Units, in the world's order.
  rosterAllies: Unit[];
  /**
   * A subset of rosterAllies, which also holds the dead.
   */
  aliveAllies: Unit[];
  /**
   * Alive and visible right now, so it can be shorter than enemyAlive suggests.
   */
  visibleEnemies: Unit[];
  ownMinions: Unit[];
  enemyMinions: Unit[];
  /**
   * Living own structures except T1 turrets, so inhibitors and the nexus are included.
   */
  ownInnerStructures: Unit[];
  /** Alive and attackable. */
  enemySiegeables: Unit[];
  /**
   * Includes turrets that cannot be attacked yet, unlike enemySiegeables.
   */
  enemyTurrets: Unit[];
  /**
   * Undefined once the nexus is no longer alive.
   */
  enemyNexus: Unit | undefined;
  enemySiegePioneers: Unit[];
  pioneerCarrier: Unit | undefined;
  ownSiegePioneer: Unit | undefined;
  enemyInhibDownLanes: Set<LaneId>;
  ownInhibDownLanes: Set<LaneId>;

  // Sums and counts.
  ownGold: number;
  /**
   * Total gold earned during the match, whether spent or not.
   */
  enemyGold: number;
  ownKills: number;
  enemyKills: number;
  ownLevels: number;
  enemyLevels: number;
  ownCs: number;
  enemyCs: number;
  allyAlive: number;
  enemyAlive: number;
  enemyHeroCount: number;
  /**
   * A plain count after the census, but scaled to the classic map by compareTeams, so it may be a
   * fraction. The same holds for enemyTurretCount; enemyNexusTurrets stays a real count.
   */
  ownTurretCount: number;
  enemyTurretCount: number;
  enemyNexusTurrets: number;
  ownLegendaries: number;
  /**
   * For enemies out of sight this uses the number last recorded on the tactical map, or 0 if there
   * is none.
   */
  enemyLegendaries: number;
  ownWards: Unit[];
  enemyWardsSeen: number;
  flashReadyAllies: number;
  enemyFlashDown: number;
  ownBotOuterAlive: boolean;
  enemyBotOuterAlive: boolean;
  /**
   * True if any own hero holds the baron or elder buff.
   */
  ownBuffed: boolean;
  enemyBuffed: boolean;
  enemyElder: boolean;
  /**
   * Known even if the elder dragon is not visible, unlike its health.
   */
  elderAlive: boolean;
  enemyJunglerDead: boolean;
  /** Health of the epic monsters as a fraction; 1 if not visible. */
  dragonHp: number;
  baronHp: number;

  // Team comparison.
  rosterSize: number;
  avgLevel: number;
  levelLead: number;
  goldLead: number;
  aliveLead: number;
  turretLead: number;
  dragonLead: number;
  buffLead: number;
  /**
   * Limited to -3 to 3.
   */
  legendaryLead: number;
  /** -1 to 1. */
  teamScore: number;
  /**
   * Mean over living allies; 0 if none is alive.
   */
  avgHealth: number;
  ultReadiness: number;
  compStyle: CompStyle;

  // How well the team uses its time.
  tempoSkill: number;
  objectiveSkill: number;
  visionSkill: number;
  cognition: BotCognitionFactors;
  /**
   * The profile's own value if it has one, otherwise a value derived from the profile.
   */
  teamSkillElo: number;

  // Siege.
  siegeAllowed: boolean;
  siegeTarget: Unit | undefined;
  /**
   * Needs siegeAllowed as well as an open window at the target.
   */
  siegeWindow: boolean;
  highValueTarget: boolean;
  targetCrumbling: boolean;
  deepTarget: boolean;
  towerThreatWhileAhead: boolean;
  pushLane: LaneId;
  groupAnchor: Vec2;
  /** Average distance of living allies to it. */
  groupDistance: number;
  alliesNearGroup: number;
  clusterMin: number;
  enemyNexusExposed: boolean;
  midGameRamp: number;

  // Own base.
  laneThreatAny: boolean;
  threatenedLaneCount: number;
  baseMinionPressure: boolean;
  threatenedStructure: Unit | undefined;
  threatScore: number;
  threatHeroes: number;
  threatPioneer: boolean;
  fullDefense: boolean;
  defenseAnchor: Vec2 | undefined;
  baseDefenders: Unit[];

  // Pits. Times are seconds until the monster spawns; infinite if it does not.
  hasPits: boolean;
  dragonUp: boolean;
  /**
   * Never true together with heraldUp, since the clock assigns the shared camp to one of them.
   */
  baronUp: boolean;
  heraldUp: boolean;
  /**
   * Also infinite while the dragon is alive, so check dragonUp before reading it as a waiting
   * time.
   */
  dragonEta: number;
  baronEta: number;
  heraldEta: number;
  /**
   * Keeps its preset position if the map has no pit with the matching id.
   */
  dragonAnchor: Vec2;
  baronAnchor: Vec2;
  dragonQuorum: number;
  baronQuorum: number;
  /**
   * True if either team has at least three dragons, not just the own one.
   */
  soulPoint: boolean;
  enemiesAtDragon: number;
  enemiesAtBaron: number;
  alliesAtDragon: number;
  alliesAtBaron: number;
  enemiesInDragonPit: number;
  enemiesInBaronPit: number;
  smiteAtDragon: boolean;
  smiteAtBaron: boolean;
  setupLead: number;

  // Human players, hidden enemies and opportunities.
  missingEnemies: number;
  sneakSuspected: boolean;
  junglerSeenTop: boolean;
  junglerSeenBot: boolean;
  humanAsksDragon: boolean;
  humanAsksBaron: boolean;
  humanAsksHerald: boolean;
  enemyDead: number;
  enemyRouted: boolean;
  /**
   * Stays 0 unless at least three enemies are dead.
   */
  longestEnemyRespawn: number;
  aceWindow: boolean;
  isolatedEnemy: boolean;
}

/** The input for collecting this information. */
export type SituationSource = Omit<CommanderTurn, 'situation'>;

/** Collects the information. Each step uses the results of the previous ones. */
export function takeTeamSituation(source: SituationSource): TeamSituation {
  const situation = createEmptySituation(source);
  // Runs on the commander's first decision only, and before any step has written to the record.
  if (source.commander.decisionSeq === 0) fixRecordLayout(situation);
  // Comes first, because the comparison works on these totals and the surveys on these unit lists.
  countUnits(source, situation);
  compareTeams(source, situation);
  surveyLanes(source, situation);
  // Needs the leads and scaled turret counts from compareTeams; the pits after it need rosterSize
  // from there too.
  surveySiege(source, situation);
  surveyPits(source, situation);
  assessBaseThreats(source, situation);
  readHumanRequests(source, situation);
  judgeChances(source, situation);
  return situation;
}

/** Initial values before units are counted. */
function createEmptySituation({ world, profile }: SituationSource): TeamSituation {
  // Gives groupAnchor a valid point until surveySiege replaces it.
  const centre = { x: world.map.width / 2, y: world.map.height / 2 };
  // Lists and sets are created anew for each decision, so filling them cannot affect an earlier
  // record. The numbers are neutral where 0 would mislead: unseen monsters have full health,
  // ultimates count as ready and spawn times are infinite.
  return {
    singleLaneMap: world.map.lanes.top.length === 0,
    rosterAllies: [],
    aliveAllies: [],
    visibleEnemies: [],
    ownMinions: [],
    enemyMinions: [],
    ownInnerStructures: [],
    enemySiegeables: [],
    enemyTurrets: [],
    enemyNexus: undefined,
    enemySiegePioneers: [],
    pioneerCarrier: undefined,
    ownSiegePioneer: undefined,
    enemyInhibDownLanes: new Set(),
    ownInhibDownLanes: new Set(),
    ownGold: 0,
    enemyGold: 0,
    ownKills: 0,
    enemyKills: 0,
    ownLevels: 0,
    enemyLevels: 0,
    ownCs: 0,
    enemyCs: 0,
    allyAlive: 0,
    enemyAlive: 0,
    enemyHeroCount: 0,
    ownTurretCount: 0,
    enemyTurretCount: 0,
    enemyNexusTurrets: 0,
    ownLegendaries: 0,
    enemyLegendaries: 0,
    ownWards: [],
    enemyWardsSeen: 0,
    flashReadyAllies: 0,
    enemyFlashDown: 0,
    ownBotOuterAlive: false,
    enemyBotOuterAlive: false,
    ownBuffed: false,
    enemyBuffed: false,
    enemyElder: false,
    elderAlive: false,
    enemyJunglerDead: false,
    dragonHp: 1,
    baronHp: 1,
    rosterSize: 1,
    avgLevel: 0,
    levelLead: 0,
    goldLead: 0,
    aliveLead: 0,
    turretLead: 0,
    dragonLead: 0,
    buffLead: 0,
    legendaryLead: 0,
    teamScore: 0,
    avgHealth: 0,
    ultReadiness: 1,
    compStyle: 'balanced',
    tempoSkill: profile.macroTempoSkill,
    objectiveSkill: profile.objectiveSetupSkill,
    visionSkill: profile.visionControlSkill,
    cognition: deriveBotCognition(profile),
    teamSkillElo: profile.teamSkillElo ?? profileSkillScalar(profile),
    siegeAllowed: false,
    siegeTarget: undefined,
    siegeWindow: false,
    highValueTarget: false,
    targetCrumbling: false,
    deepTarget: false,
    towerThreatWhileAhead: false,
    pushLane: existingLane(world, 'mid'),
    groupAnchor: centre,
    groupDistance: 0,
    alliesNearGroup: 0,
    clusterMin: 2,
    enemyNexusExposed: false,
    midGameRamp: 0,
    laneThreatAny: false,
    threatenedLaneCount: 0,
    baseMinionPressure: false,
    threatenedStructure: undefined,
    threatScore: 0,
    threatHeroes: 0,
    threatPioneer: false,
    fullDefense: false,
    defenseAnchor: undefined,
    baseDefenders: [],
    hasPits: false,
    dragonUp: false,
    baronUp: false,
    heraldUp: false,
    dragonEta: Number.POSITIVE_INFINITY,
    baronEta: Number.POSITIVE_INFINITY,
    heraldEta: Number.POSITIVE_INFINITY,
    dragonAnchor: { x: 9720, y: 4560 },
    baronAnchor: { x: 5125, y: 10240 },
    dragonQuorum: 1,
    baronQuorum: 1,
    soulPoint: false,
    enemiesAtDragon: 0,
    enemiesAtBaron: 0,
    alliesAtDragon: 0,
    alliesAtBaron: 0,
    enemiesInDragonPit: 0,
    enemiesInBaronPit: 0,
    smiteAtDragon: false,
    smiteAtBaron: false,
    setupLead: 0,
    missingEnemies: 0,
    sneakSuspected: false,
    junglerSeenTop: false,
    junglerSeenBot: false,
    humanAsksDragon: false,
    humanAsksBaron: false,
    humanAsksHerald: false,
    enemyDead: 0,
    enemyRouted: false,
    longestEnemyRespawn: 0,
    aceWindow: false,
    isolatedEnemy: false,
  };
}
