/*
 * Gives heroes a lasting player persona and condenses the match into at most two notes, with a
 * fallback when nothing stands out. Kills arrive through recordKill, while buildStorylineSummary
 * reads gold and scores from the moment. That method also updates the peak gold lead, so it
 * changes state, and a peak between two calls goes unnoticed.
 */
import { describeGoldLead } from '#app/caster/facts/wording';
import type { Hero, Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import type { PlayerPersona } from '#app/caster/script/zh/player-personas';
import { enemyTeam, type PlayTeam } from '#core/model/basics';

const KEPT_KILLS = 12;
const KEPT_PREDICTIONS = 4;
/**
 * A lead must once have reached 2500 to be worth a story, and must have shrunk by more than 1400
 * to count as clawed back.
 */
const SWING = { leastPeak: 2500, clawedBack: 1400 };
const LAST_KILL_SEC = 55;
const OPENING_SEC = 120;
const CLOSE_GOLD = 900;

/** Invents a player for every hero and sums up the match in a few words for the language model. */
export class StorylineMemory {
  readonly predictionNotes: string[] = [];
  /**
   * Keeps a hero's persona the same even if the order of the roster changes later.
   */
  private readonly unitToProfile = new Map<number, PlayerPersona>();
  private readonly killMemory: { t: number; killer: string; victim: string; zone: string }[] = [];
  private peakGoldLead = 0;
  private peakLeader: PlayTeam | null = null;

  constructor(private readonly script: CasterScript) {}

  getProfile(hero: Hero, roster: readonly Hero[]): PlayerPersona {
    const personas = this.script.personas[hero.team === 'red' ? 'red' : 'blue'];
    // The position among teammates picks the persona. A hero not in the roster gives -1, which
    // becomes seat 0 below, and seats past the end of the list start over.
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
    // Has to run before describeSwing, which measures against this peak. An equal lead does not
    // replace it.
    if (lead > this.peakGoldLead) [this.peakGoldLead, this.peakLeader] = [lead, leader];

    const { briefs } = this.script;
    const who = (hero: Hero) =>
      briefs.player({ handle: this.getProfile(hero, roster).handle, hero: moment.nameOf(hero) });
    // Ranked by kills minus deaths: 5/1 comes before 6/3. filter makes a new array, so sorting
    // leaves the roster as it is.
    const [hot] = roster
      .filter(({ kills, deaths }) => kills >= 3 && kills - deaths >= 2)
      .sort((a, b) => b.kills - b.deaths - (a.kills - a.deaths));
    const [cold] = roster
      .filter(({ kills, deaths }) => deaths >= 3 && kills <= 1)
      .sort((a, b) => b.deaths - a.deaths);
    const kill = this.killMemory.at(-1);
    // The order is the priority, since only the first two that apply are told.
    const facts = [
      hot && briefs.hot({ player: who(hot), kda: `${hot.kills}/${hot.deaths}/${hot.assists}` }),
      cold && briefs.cold({ player: who(cold), deaths: cold.deaths }),
      this.describeSwing(moment, leader, lead),
      kill && nowSec - kill.t <= LAST_KILL_SEC && briefs.justKilled(kill),
    ];
    // Drops undefined, false and empty texts alike.
    const told = facts.flatMap((fact) => fact || []);
    if (told.length > 0) return briefs.joined(told.slice(0, 2));
    if (nowSec < OPENING_SEC) return briefs.oldRivals(teamNames);
    if (lead < CLOSE_GOLD) return briefs.closeGame;
    // Rounded to hundreds: a lead of 1260 is told as 1300.
    return briefs.holdsLead({ team: teamNames[leader], gold: Math.round(lead / 100) * 100 });
  }

  private describeSwing({ teamNames }: Moment, leader: PlayTeam, lead: number): string | undefined {
    const { peakGoldLead, peakLeader } = this;
    if (peakGoldLead < SWING.leastPeak) return undefined;
    const { briefs } = this.script;
    // If red once led by 3000 and blue now leads, blue gets the line with 3000, not with its
    // present lead.
    if (leader !== peakLeader) return briefs.turned({ team: teamNames[leader], gold: peakGoldLead });
    // A peak of 3000 and a lead of 1500 make 1500 lost, enough for a line about the team behind.
    if (peakGoldLead - lead <= SWING.clawedBack) return undefined;
    return briefs.clawing(teamNames[enemyTeam(leader)]);
  }
}
