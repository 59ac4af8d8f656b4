/*
 * Turns the wire event for a fallen epic monster into what the viewer gets: sound and announcement
 * first, then a hint to the director, a feed entry and a highlight. A table supplies names, scores
 * and cues by the kind in the event. Events drop out along the way: unknown kinds and echoes at
 * once, replayed ones before the feed, and kills without a place or a team before the highlight.
 * The last kill is remembered to spot echoes, and a reset lets the same one be reported again.
 */
import { bystanders, factsOfMoment } from '#client/game-client/chronicle/highlight-stories';
import type { GameClient } from '#client/game-client/game-client';
import { decodeObjectiveEvidence } from '#core/match-facts/objective-evidence';
import type { Team, Vec2 } from '#core/model/basics';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import type { WireObjectiveKillEvent } from '#shared/wire/event-record';
import type { EpicKind } from '#shared/wire/template-visuals';
import { ObjectiveKind } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

interface Objective {
  kind: EpicKind;
  nameZh: string;
  nameEn: string;
  titleEn: string;
  zoneZh: string;
  goldSwing: number;
  score: number;
  cue: string;
  priority: number;
}

const OBJECTIVES = new Map<number, Objective>([
  [
    ObjectiveKind.Baron,
    {
      kind: 'baron',
      nameZh: '九渊大龙',
      nameEn: 'Baron',
      titleEn: 'Baron Slain',
      zoneZh: '九渊大龙坑',
      goldSwing: 1500,
      score: 96,
      cue: 'baron_kill',
      priority: 8,
    },
  ],
  [
    ObjectiveKind.Herald,
    {
      kind: 'herald',
      nameZh: '裂隙先锋',
      nameEn: 'Rift Pioneer',
      titleEn: 'Rift Pioneer Slain',
      zoneZh: '九渊大龙坑',
      goldSwing: 650,
      score: 86,
      cue: 'herald_kill',
      priority: 7,
    },
  ],
  [
    ObjectiveKind.ElderDragon,
    {
      kind: 'elder',
      nameZh: '远古巨龙',
      nameEn: 'Elder Dragon',
      titleEn: 'Elder Dragon Slain',
      zoneZh: '灵龙坑',
      goldSwing: 1200,
      score: 94,
      cue: 'dragon_kill',
      priority: 8,
    },
  ],
  [
    ObjectiveKind.Dragon,
    {
      kind: 'dragon',
      nameZh: '元素灵龙',
      nameEn: 'Spirit Dragon',
      titleEn: 'Dragon Slain',
      zoneZh: '灵龙坑',
      goldSwing: 650,
      score: 86,
      cue: 'dragon_kill',
      priority: 7,
    },
  ],
]);
const SIDE_NAMES: Readonly<Record<Team, string>> = { blue: '天庭', red: '妖盟', neutral: '未知' };
/** The same kill reported twice within this time is shown once. */
const ECHO_SEC = 2;
/**
 * Compared for equality, so a count of four is no longer a soul point.
 */
const DRAGONS_AT_SOUL_POINT = 3;

/** Reports the kill of an epic monster to the kill feed, sound, announcer, director and highlights. */
export class ObjectiveKills {
  private last = { key: '', timeSec: 0 };

  constructor(private readonly client: GameClient) {}

  handleObjectiveKill({
    objectiveKind,
    team: teamCode,
    killerId,
    subKind,
    x,
    y,
  }: WireObjectiveKillEvent): void {
    const { client } = this;
    const { session, audio } = client;
    const objective = OBJECTIVES.get(objectiveKind);
    const team = teamFromCode(teamCode);
    const timeSec = session.getMatchTimeSec();
    // Unknown kinds are sorted out first, so they never overwrite the kill that echoes are
    // measured against.
    if (!objective || this.isEcho(`${objective.kind}_${team}`, timeSec)) return;
    const { kind, nameZh } = objective;
    // The sum is finite only if both coordinates are, and 0, 0 counts as no place.
    const place = Number.isFinite(x + y) && (x !== 0 || y !== 0) ? { x, y } : undefined;
    const isTaken = team !== 'neutral';
    audio.playSfx(objective.cue, place);
    audio.enqueueAnnouncement(this.selectObjectiveAnnouncement(kind, team), objective.priority);
    if (place && isTaken) {
      const deed = {
        killerId,
        victimId: 0,
        multiKill: 0,
        isFirstBlood: false,
        isEpic: true,
        epicNameZh: nameZh,
      };
      client.director.notifyEvent({ kind: 'kill', timeSec, coreX: x, coreY: y, ...deed });
    }
    // Feed and highlights stay as they are during an instant replay, while sound, announcer and
    // director have already been served above.
    if (session.isInInstantReplay()) return;

    // Whether the monster was contested is only shown to viewers who see both teams.
    const contest = client.camera.getFogViewMode() === 'all' ? subKind : 0;
    const { isContested, verdict, ...theft } = decodeObjectiveEvidence(contest, isTaken);
    const killer = client.findUnit(killerId);
    // For the baron the label reads 惩戒抢下九渊大龙 after a smite steal, 击杀九渊大龙 after an ordinary kill
    // and 九渊大龙倒下 if no team took it. Without a place the coordinates are left out, not set to 0.
    const entry = client.news.addKill({
      kind: kind === 'baron' ? 'baron' : 'dragon',
      epicKind: kind,
      killerEntityId: killerId || undefined,
      killerName: killer?.name ?? SIDE_NAMES[team],
      killerHeroId: killer?.kind === 'hero' ? killer.heroId : undefined,
      killerTeam: team,
      victimName: nameZh,
      victimTeam: 'neutral',
      multiKill: 0,
      label: isTaken ? `${theftVerb(theft) ?? '击杀'}${nameZh}` : `${nameZh}倒下`,
      ...theft,
      objectiveVerdict: verdict,
      epicContested: isContested,
      positionKnown: place !== undefined,
      ...(place && { coreX: x, coreY: y }),
    });
    if (place && isTaken) this.recordHighlight(objective, entry, place);
  }

  /**
   * Clearing the key is enough, because the time matters only when the keys match, and a real key
   * is never empty.
   */
  reset(): void {
    this.last.key = '';
  }

  /**
   * After a kill at 100 s the same one at 101.5 s is an echo, while at 103 s, or at 90 s after a
   * jump back, it is new. An echo leaves the remembered time alone, so repeats do not prolong the
   * window.
   */
  private isEcho(key: string, timeSec: number): boolean {
    const sinceSec = timeSec - this.last.timeSec;
    if (key === this.last.key && sinceSec >= 0 && sinceSec < ECHO_SEC) return true;
    this.last = { key, timeSec };
    return false;
  }

  /**
   * Players hear `ally_baron_slain` or `enemy_baron_slain`. Spectators get the team's name for the
   * plain dragon, as in `red_dragon_slain`, and a line without a side for the others.
   */
  private selectObjectiveAnnouncement(kind: Objective['kind'], team: Team): string {
    const { viewerTeam, isSpectate } = this.client.getAudience();
    const line = `${kind}_slain`;
    if (team === 'neutral') return line;
    if (isSpectate) return kind === 'dragon' ? `${team}_${line}` : line;
    return `${team === viewerTeam ? 'ally' : 'enemy'}_${line}`;
  }

  private recordHighlight(objective: Objective, entry: KillFeedEntry, place: Vec2): void {
    const { client } = this;
    const { kind, nameZh, nameEn, titleEn, zoneZh, goldSwing, score } = objective;
    const { timeSec, killerName, killerTeam: team, isSteal, epicContested } = entry;
    // The killer may not be found; the highlight then has no focus hero and the English summary
    // says Hero.
    const killer = client.findUnit(entry.killerEntityId ?? 0);
    const facts = factsOfMoment(client, place, killer);
    client.chronicle.recordHighlightMoment({
      kind: 'epic_objective',
      timeSec,
      ...place,
      heroId: entry.killerHeroId,
      focusHeroId: killer?.id ?? null,
      heroName: killerName,
      victimName: nameZh,
      team,
      multiKill: 0,
      goldSwing,
      score,
      titleZh: `${theftVerb(entry) ?? '斩获'}${nameZh}`,
      titleEn,
      summaryZh: `${killerName}${isSteal ? '强行抢下' : '斩获'}${nameZh}，掌控战局节奏！`,
      summaryEn: `${killer?.name ?? 'Hero'} secured ${nameEn}!`,
      facts: {
        ...facts,
        ...bystanders(client, place, entry),
        zoneZh,
        epicContested,
        isSteal,
        lethalSkillName: entry.isSmiteSteal ? '惩戒' : undefined,
        isSoulPoint:
          kind === 'dragon' &&
          (team === 'red' ? facts.redDragons : facts.blueDragons) === DRAGONS_AT_SOUL_POINT,
      },
    });
  }
}

function theftVerb({
  isSteal,
  isSmiteSteal,
}: Pick<KillFeedEntry, 'isSteal' | 'isSmiteSteal'>): string | undefined {
  return isSmiteSteal ? '惩戒抢下' : isSteal ? '抢下' : undefined;
}
