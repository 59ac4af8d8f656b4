/*
 * Turns the facts of kills, towers and inhibitors into an announcement id with a priority, and
 * maps ids to the sound cue that accompanies them. For players the ids are worded from their own
 * side, for spectators by team colour or without a side. The cue lookup normalizes the id and
 * takes the first pattern that fits, so a change to the wording of an id here can silently change
 * its sound.
 */
import type { SfxCue } from '#client/sound/sound-cues';
import type { PlayTeam, Team } from '#core/model/basics';

/*
 * The line that announces an event. Players hear of their own and the enemy team, spectators of blue and red.
 */

export interface AnnouncementChoice {
  id: string;
  priority: number;
}

/** The result of the match. It outranks everything else. */
export const RESULT_PRIORITY = 10;

/** To whom the announcer speaks. */
export interface Audience {
  viewerTeam: PlayTeam;
  isSpectate: boolean;
}

export interface KillAnnouncementFacts extends Audience {
  localHeroId: number;
  killerId: number;
  killerTeam?: Team;
  killerIsHero: boolean;
  victimId: number;
  victimTeam: Team;
  multiKill: number;
  streak: number;
  isFirstBlood: boolean;
  isShutdown: boolean;
  isExecuted: boolean;
  isAce: boolean;
}

interface StructureFacts extends Audience {
  /** The team that owned the structure. */
  structureTeam: Team;
}

/**
 * The first entry stands for two kills, so a count is looked up at count - 2.
 */
const MULTI_KILLS = ['double_kill', 'triple_kill', 'quadra_kill', 'penta_kill'];
/**
 * The first entry stands for a streak of 3, the last for 8 or more. The names are also built into
 * a stinger pattern below.
 */
const STREAKS = ['killing_spree', 'rampage', 'unstoppable', 'dominating', 'godlike', 'legendary'];

/**
 * Maps alternative spellings to the ids used here, for example `ann_multi_2` to `double_kill` and
 * `ann_multi_5` to `penta_kill`.
 */
const ANNOUNCER_ID_ALIASES: ReadonlyMap<string, string> = new Map([
  ['ann_kill', 'enemy_slain'],
  ['ann_first_blood', 'first_blood'],
  ...MULTI_KILLS.map((id, index) => [`ann_multi_${index + 2}`, id] as const),
]);

/** The first match counts. Losses of the player's team are checked before successes. */
const STINGERS: readonly (readonly [RegExp, SfxCue])[] = [
  [/^(blue_|red_)?victory$/, 'victory'],
  [/^defeat$/, 'defeat'],
  [/^(welcome|thirty_seconds_to_minions|match_start|minions_spawned)$/, 'announcer_match_horn'],
  [/^(self|ally)_(slain|executed)$/, 'announcer_loss_toll'],
  [/^ally_(shutdown|ace|turret_destroyed|first_tower|inhibitor_destroyed)$/, 'announcer_loss_toll'],
  [/^enemy_(dragon|elder|herald|baron)_slain$/, 'announcer_loss_toll'],
  [new RegExp(`^enemy_(double|triple|quadra|penta|${STREAKS.join('|')})`), 'announcer_loss_toll'],
  [/^(turret|inhibitor|nexus)_under_attack$/, 'ping_danger'],
  [/inhibitor_respawn/, 'buff_acquire'],
  [/baron|hydra/, 'baron_kill'],
  [/herald/, 'herald_kill'],
  [/dragon|elder/, 'dragon_kill'],
  [/nexus/, 'nexus_explode'],
  [/inhibitor/, 'inhibitor_fall'],
  [/turret|tower/, 'tower_fall'],
  [/^first_blood$/, 'stinger_first_blood'],
  [/^(blue_|red_)?double_kill$/, 'stinger_double_kill'],
  [/^(blue_|red_)?triple_kill$/, 'stinger_triple_kill'],
  [/^(blue_|red_)?quadra_kill$/, 'stinger_quadra_kill'],
  [/^(blue_|red_)?penta_kill$/, 'stinger_penta_kill'],
  [/^shutdown$/, 'stinger_shutdown'],
  [/^(blue_|red_)?ace$/, 'stinger_ace'],
  [/multi|spree|rampage|unstoppable|dominating|godlike|legendary/, 'multikill'],
];

/** The line for a kill, followed by one for an ace. */
export function selectKillAnnouncement(facts: KillAnnouncementFacts): AnnouncementChoice[] {
  const kill = selectKillLine(facts);
  if (!facts.isAce) return [kill];
  const playersAce = facts.victimTeam === facts.viewerTeam ? 'ally_ace' : 'ace';
  // Not by the killer, which may be a monster.
  const id = facts.isSpectate ? `${facts.victimTeam === 'red' ? 'blue' : 'red'}_ace` : playersAce;
  // The ace ranks one above its kill, but not above 8: a kill with 4 gives 5, while a first blood
  // with 8 and a penta kill with 9 both give 8.
  return [kill, { id, priority: Math.min(8, kill.priority + 1) }];
}

export function selectStructureAnnouncement(
  facts: StructureFacts & { isInhibitor: boolean; isFirstTower: boolean },
): AnnouncementChoice {
  const owner = ownerOf(facts);
  // Inhibitors are decided first, so the first tower flag has no influence on them.
  if (facts.isInhibitor) return { id: `${owner}_inhibitor_destroyed`, priority: 7 };
  if (facts.isFirstTower)
    return { id: facts.isSpectate ? 'first_tower' : `${owner}_first_tower`, priority: 7 };
  return { id: `${owner}_turret_destroyed`, priority: 6 };
}

export function selectInhibitorRespawnAnnouncement(
  facts: StructureFacts & { stage: 'soon' | 'respawned' },
): AnnouncementChoice {
  return facts.stage === 'soon'
    ? { id: `${ownerOf(facts)}_inhibitor_respawning`, priority: 4 }
    : { id: `${ownerOf(facts)}_inhibitor_respawned`, priority: 5 };
}

/**
 * Ids are compared trimmed and in lower case. One without an alias is returned in that form.
 */
export function normalizeAnnouncerId(id: string): string {
  const name = id.trim().toLowerCase();
  return ANNOUNCER_ID_ALIASES.get(name) ?? name;
}

export function announcementToStingerCue(id: string): SfxCue {
  const name = normalizeAnnouncerId(id);
  // `ally_inhibitor_destroyed` meets the pattern for losses before the general one for inhibitors.
  // An id that fits no pattern, such as `enemy_slain`, gets the plain kill sound.
  return STINGERS.find(([pattern]) => pattern.test(name))?.[1] ?? 'kill';
}

/**
 * The checks run from special to ordinary, and an earlier one hides the later ones: execution,
 * first blood, multi kill, shutdown, streak, single kill. A shutdown that is also a double kill is
 * therefore announced as the double kill.
 */
function selectKillLine(facts: KillAnnouncementFacts): AnnouncementChoice {
  const { isSpectate, viewerTeam, localHeroId, killerTeam, multiKill, streak } = facts;
  // Spectators have no hero of their own, and an id of 0 or less means that there is no local
  // hero.
  const isMe = (id: number) => !isSpectate && localHeroId > 0 && id === localHeroId;
  // An unknown killer team does not count as the enemy's.
  const isTheirs = !isSpectate && killerTeam !== undefined && killerTeam !== viewerTeam;
  const weLostOne = facts.victimTeam === viewerTeam;
  if (facts.isExecuted || !facts.killerIsHero) {
    if (isSpectate) return { id: 'executed', priority: 4 };
    if (isMe(facts.victimId)) return { id: 'self_executed', priority: 5 };
    return { id: weLostOne ? 'ally_executed' : 'enemy_executed', priority: 4 };
  }
  if (facts.isFirstBlood) return { id: 'first_blood', priority: 8 };
  const enemy = isTheirs ? 'enemy_' : '';
  if (multiKill >= 2) {
    const whose = isSpectate ? `${sideOf(killerTeam)}_` : enemy;
    // Two kills give `double_kill` with priority 6. Five or more give `penta_kill` with priority
    // 9.
    return { id: whose + MULTI_KILLS[Math.min(5, multiKill) - 2], priority: Math.min(9, 4 + multiKill) };
  }
  if (facts.isShutdown) return { id: isTheirs ? 'ally_shutdown' : 'shutdown', priority: 7 };
  if (streak >= 3) {
    // The enemy prefix comes first, then the player's own. Streaks of team mates, and those seen
    // by spectators, have no prefix.
    const whose = enemy || (isMe(facts.killerId) ? 'self_' : '');
    const step = Math.min(8, streak) - 3;
    // The step runs from 0 to 5, and the priority rises with every second step: a streak of 3
    // gives 5, one of 5 gives 6, and one of 8 or more gives 7.
    return { id: whose + STREAKS[step], priority: 5 + Math.floor(step / 2) };
  }
  if (isSpectate) return { id: `${sideOf(killerTeam)}_kill`, priority: 4 };
  if (isMe(facts.killerId)) return { id: 'self_kill', priority: 5 };
  if (killerTeam === viewerTeam) return { id: 'enemy_slain', priority: 4 };
  if (isMe(facts.victimId)) return { id: 'self_slain', priority: 5 };
  return { id: weLostOne ? 'ally_slain' : 'enemy_slain', priority: 4 };
}

function ownerOf({ isSpectate, viewerTeam, structureTeam }: StructureFacts): string {
  if (isSpectate) return sideOf(structureTeam);
  return structureTeam === viewerTeam ? 'ally' : 'enemy';
}

/**
 * A team other than red, or an undefined one, is reported as blue.
 */
function sideOf(team: Team | undefined): PlayTeam {
  return team === 'red' ? 'red' : 'blue';
}
