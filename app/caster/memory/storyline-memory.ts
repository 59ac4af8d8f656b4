import { describeGoldLead } from '#app/caster/facts/wording';
import {
  BLUE_PLAYER_PERSONAS,
  type PlayerPersona,
  RED_PLAYER_PERSONAS,
} from '#app/caster/lines/player-personas';
import type { Hero, Moment } from '#app/caster/moment';
import { enemyTeam, type PlayTeam } from '#core/model/basics';

const KEPT_KILLS = 12;
const KEPT_PREDICTIONS = 4;
const SWING = { leastPeak: 2500, clawedBack: 1400 };
const LAST_KILL_SEC = 55;
const OPENING_SEC = 120;
const CLOSE_GOLD = 900;

/** Gives every hero a player, and condenses the match into a clause or two for the language model. */
export class StorylineMemory {
  readonly predictionNotes: string[] = [];
  private readonly unitToProfile = new Map<number, PlayerPersona>();
  private readonly killMemory: { t: number; killer: string; victim: string; zone: string }[] = [];
  private peakGoldLead = 0;
  private peakLeader: PlayTeam | null = null;

  getProfile(hero: Hero, roster: readonly Hero[]): PlayerPersona {
    const personas = hero.team === 'red' ? RED_PLAYER_PERSONAS : BLUE_PLAYER_PERSONAS;
    const seat = roster.filter(({ team }) => team === hero.team).findIndex(({ id }) => id === hero.id);
    const profile = this.unitToProfile.get(hero.id) ?? personas[Math.max(0, seat) % personas.length]!;
    this.unitToProfile.set(hero.id, profile);
    return profile;
  }

  recordKill(kill: (typeof this.killMemory)[number]): void {
    if (this.killMemory.push(kill) > KEPT_KILLS) this.killMemory.shift();
  }

  recordPrediction(note: string): void {
    if (this.predictionNotes.push(note) > KEPT_PREDICTIONS) this.predictionNotes.shift();
  }

  buildStorylineSummary(moment: Moment): string {
    const { roster, nowSec, teamNames } = moment;
    const { diff } = describeGoldLead(moment);
    const leader = diff >= 0 ? 'blue' : 'red';
    const lead = Math.abs(diff);
    if (lead > this.peakGoldLead) [this.peakGoldLead, this.peakLeader] = [lead, leader];

    const who = (hero: Hero) => `${this.getProfile(hero, roster).handle}（${moment.nameOf(hero)}）`;
    const [hot] = roster
      .filter(({ kills, deaths }) => kills >= 3 && kills - deaths >= 2)
      .sort((a, b) => b.kills - b.deaths - (a.kills - a.deaths));
    const [cold] = roster
      .filter(({ kills, deaths }) => deaths >= 3 && kills <= 1)
      .sort((a, b) => b.deaths - a.deaths);
    const kill = this.killMemory.at(-1);
    const facts = [
      hot && `${who(hot)}${hot.kills}/${hot.deaths}/${hot.assists}，手感火热，正在接管比赛`,
      cold && `${who(cold)}已经阵亡${cold.deaths}次，急需一波机会回到比赛`,
      this.describeSwing(moment, leader, lead),
      kill && nowSec - kill.t <= LAST_KILL_SEC && `${kill.killer}刚在${kill.zone}击杀${kill.victim}`,
    ].filter(Boolean);
    if (facts.length > 0) return facts.slice(0, 2).join('；');
    if (nowSec < OPENING_SEC) return `${teamNames.blue}与${teamNames.red}是老对手，上单Qing和Cang更是宿敌`;
    if (lead < CLOSE_GOLD) return '双方经济咬得很紧，每条元素龙、每处河道视野都可能打破平衡';
    return `${teamNames[leader]}手握约${Math.round(lead / 100) * 100}经济领先，正在寻找突破口`;
  }

  private describeSwing({ teamNames }: Moment, leader: PlayTeam, lead: number): string | undefined {
    const { peakGoldLead, peakLeader } = this;
    if (peakGoldLead < SWING.leastPeak) return undefined;
    if (leader !== peakLeader) return `${teamNames[leader]}从落后${peakGoldLead}经济的局面追了回来，完成反超`;
    if (peakGoldLead - lead <= SWING.clawedBack) return undefined;
    return `${teamNames[enemyTeam(leader)]}不断追回经济，比赛又有了悬念`;
  }
}
