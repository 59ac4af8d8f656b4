/*
 * Turns match snapshots and caster lines into simulated crowd messages and keeps them, with the
 * viewer's own messages, in one short chat list. An event first passes a check that it is new,
 * then a reaction is chosen for it, and a single emitter applies the shared gap, picks sender and
 * wording and stores the message. The state lives in one room object, which is replaced on a
 * reset. Reactions to caster lines take hero and team names from earlier snapshots, so they are
 * vaguer before the first one.
 */
import { epicNameOf, isHeroKill, structureOf, zoneOf } from '#app/caster/chat/feed-words';
import { findName } from '#app/caster/chat/names-in-text';
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import { heroNameOf } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { multiKillWord } from '#app/caster/facts/wording';
import { SIDE_NAMES } from '#app/caster/facts/zones';
import { DiscourseMemory, type LineTemplate } from '#app/caster/memory/discourse-memory';
import type { ChatScript } from '#app/caster/script/script';
import type { MapLayout } from '#core/model/map-layout';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import type { MicroEvent } from '#shared/view/spectate-records';

export interface BroadcastChatMessage {
  id: string;
  sender: string;
  text: string;
  kind: 'viewer' | 'audience';
  source: 'user' | 'simulated';
  timeSec: number;
  badge?: string;
}

interface Reaction {
  topic: string;
  lines: string[];
  badge?: string;
  /**
   * Minimum time since the last reaction that has such a gap. Great moments have none and are always shown.
   */
  gapSec?: number;
}

const KEPT_MESSAGES = 40;
const MOST_LENGTH = 140;
/**
 * In seconds of the match. The keys also prefix the entries in the set of seen events, so a kill
 * and a fine play with the same id stay apart.
 */
const FRESH_SEC = { kill: 6.5, micro: 5 };
const CASTER_GAP_SEC = 3.5;

/** The chat of a local broadcast: the viewer's own messages, and a crowd that reacts to the match and the casters. */
export class ViewerBarrage {
  private room: ReturnType<typeof emptyRoom>;

  constructor(
    private readonly map: MapLayout,
    private script: ChatScript,
  ) {
    this.room = emptyRoom(script);
  }

  /** Existing messages stay as they are; new ones use the new language. */
  setScript(script: ChatScript): void {
    this.script = script;
    // Seen events and the message counter survive, so a change of language does not bring back
    // reactions to old events.
    this.room.discourse = new DiscourseMemory(script);
  }

  reset(): void {
    this.room = emptyRoom(this.script);
  }

  getMessages(): readonly BroadcastChatMessage[] {
    return this.room.messages;
  }

  /**
   * Returns undefined for blank text, which uses up no number. Spaces at the ends are removed
   * before the cut, so they do not count towards the limit.
   */
  addViewerMessage(sender: string, words: string, timeSec: number): BroadcastChatMessage | undefined {
    const text = words.trim().slice(0, MOST_LENGTH);
    if (!text) return undefined;
    const id = `bc_v_${this.room.seq++}`;
    return this.push({
      id,
      text,
      timeSec,
      sender: sender.trim() || this.script.crowdWords.viewer,
      kind: 'viewer',
      source: 'user',
      badge: this.script.crowdBadges.self,
    });
  }

  /** Returns the new messages. */
  ingestHud(hud: HudSnapshot, blue: string, red: string): BroadcastChatMessage[] {
    const { matchTimeSec: nowSec, winner, rosterHeroes = [] } = hud;
    // When match time drops, say from 300 to 20, the chat starts over; otherwise ids already seen
    // would silence the events that follow.
    if (nowSec < this.room.nowSec) this.reset();
    const { room } = this;
    const { crowdLines, crowdBadges } = this.script;
    room.nowSec = nowSec;
    room.teamNames = { blue, red, neutral: '' };
    // Marked on first sight, so a winner still reported by later snapshots brings no second cheer.
    // The early return leaves this snapshot's kills unmarked, and the next one can react to them
    // while they are fresh.
    if (winner && this.isUnseen('victory')) {
      const lines = fill(crowdLines.victory, { team: room.teamNames[winner] });
      return this.emitAudience({ topic: 'aud_win', lines, badge: crowdBadges.victory }, nowSec);
    }
    // An empty roster keeps the names known so far.
    if (rosterHeroes.length > 0) room.rosterNames = rosterHeroes.map(heroNameOf);
    // The order of the tests matters: an event from the future stays unmarked and can react later,
    // while a stale one is marked without a reaction. A kill at 100 is news until 106.5, but not
    // at 107.
    const isNews = (list: keyof typeof FRESH_SEC) => (event: { id: number; timeSec: number }) =>
      event.timeSec <= nowSec && this.isUnseen(list + event.id) && nowSec - event.timeSec <= FRESH_SEC[list];
    // Kills come first, so they claim the shared gap before fine plays of the same snapshot.
    return [
      ...hud.killFeed.filter(isNews('kill')).map((entry) => this.reactToKillFeed(entry)),
      ...(hud.recentMicroEvents ?? []).filter(isNews('micro')).map((event) => this.reactToFinePlay(event)),
    ].flatMap((reaction) => this.emitAudience(reaction, nowSec));
  }

  ingestCasterLine(line: ActiveCasterLine | null, nowSec: number): BroadcastChatMessage[] {
    // The id is marked even if no reaction fits or the gap is too short, so a line is not tried
    // again.
    const reaction = line && this.isUnseen(line.id) ? this.reactToCaster(line) : undefined;
    return this.emitAudience(reaction && { ...reaction, gapSec: CASTER_GAP_SEC }, nowSec);
  }

  private reactToKillFeed(entry: KillFeedEntry): Reaction | undefined {
    const { kind, multiKill } = entry;
    const { name, crowdLines: lines, crowdBadges: badges, crowdWords } = this.script;
    const [hero, victim] = [name(entry.killerName), name(entry.victimName)];
    const facts = {
      hero,
      victim,
      team: this.room.teamNames[entry.killerTeam],
      zone: zoneOf(this.map, entry) ?? crowdWords.front,
      structure: structureOf(this.script, entry),
    };
    if (kind === 'tower')
      return { topic: 'aud_tw', lines: fill(lines.towerAndHighground, facts), badge: badges.push, gapSec: 8 };
    if (kind === 'dragon' || kind === 'baron') {
      const taking = { ...facts, hero: hero || facts.team, epicName: epicNameOf(entry) };
      return {
        topic: 'aud_epic',
        lines: fill([...lines.epicTake, ...lines.clutchMiracle], taking),
        badge: badges.pit,
      };
    }
    if (!isHeroKill(entry)) return undefined;
    // Tested before first blood, so a triple kill gets these lines even if it is both. A double
    // kill falls through to the cases below.
    if (multiKill >= 3) {
      const multiLabel = multiKillWord(this.script, multiKill);
      return {
        topic: 'aud_mk',
        lines: fill(lines.multiKill, { ...facts, multiLabel }),
        badge: badges.frenzy,
      };
    }
    if (entry.isFirstBlood)
      return { topic: 'aud_fb', lines: fill(lines.firstBlood, facts), badge: badges.firstBlood };
    return this.room.discourse.consumePairFlavor(entry.killerHeroId, entry.victimHeroId)
      ? { topic: 'aud_riv', lines: fill(lines.rivalry, facts), badge: badges.rivals }
      : { topic: 'aud_solo', lines: fill(lines.soloKill, facts), gapSec: 9 };
  }

  private reactToFinePlay({ kind, heroName: hero }: MicroEvent): Reaction | undefined {
    if (kind === 'cc_chain') return undefined;
    const { crowdLines, crowdBadges } = this.script;
    const lines = fill(crowdLines.clutchMiracle, { hero });
    return { topic: 'aud_micro', lines, badge: crowdBadges[kind], gapSec: 6.5 };
  }

  private reactToCaster({ text, emotion }: ActiveCasterLine): Reaction | undefined {
    const { rosterNames, teamNames } = this.room;
    const { name: say, crowdLines: lines, crowdBadges: badges, crowdHears: hears, crowdWords } = this.script;
    const named = rosterNames.map(say).filter((name) => findName(text, name) >= 0);
    // If the text names both teams, blue is taken, whichever comes first in the text.
    const facts = {
      // The line names the hero who escaped before the one they escaped from.
      hero: bestOf(named, (name) => -findName(text, name)) ?? crowdWords.someHero,
      team:
        [teamNames.blue, teamNames.red].find((name) => findName(text, say(name)) >= 0) ??
        crowdWords.risingTeam,
      zone: crowdWords.front,
    };
    // The first row that applies wins, so a poetic line about a fight gets the poem reaction.
    // Without a match all parts are undefined, and so is the result.
    const [, topic, group, badge] =
      (
        [
          [hears.jinx.test(text), 'aud_jinx', lines.casterJinx, badges.jinx],
          [emotion === 'poetic', 'aud_poem', lines.casterPoem, badges.poem],
          [hears.escape.test(text), 'aud_esc', lines.narrowEscape, badges.escape],
          [hears.comeback.test(text), 'aud_cb', lines.comeback, badges.comeback],
          [hears.fight.test(text), 'aud_tf', lines.teamfightExplosion, badges.fight],
          [hears.tactics.test(text), 'aud_tac', lines.tacticalInsightReact, badges.tactics],
        ] as const
      ).find(([applies]) => applies) ?? [];
    return topic && group && { topic, badge, lines: fill<typeof facts>(group, facts) };
  }

  private emitAudience(reaction: Reaction | undefined, timeSec: number): BroadcastChatMessage[] {
    const { room } = this;
    if (!reaction) return [];
    const { topic, lines, badge, gapSec } = reaction;
    // Reactions without a gap skip this call, so they neither wait nor restart the clock. After a
    // solo kill at 100, a tower at 107 needs 8 seconds and is dropped.
    if (gapSec && !room.discourse.takeTopic('spaced', timeSec, gapSec)) return [];
    // With 5 as the next number at 61.6 seconds, the seed is 67. The number rises only when the id
    // is built, after both picks.
    const seed = room.seq + Math.round(timeSec);
    const sender = room.discourse.pick('aud_name', this.script.viewerNames, seed);
    const text = room.discourse.pick(topic, lines, seed);
    return [
      this.push({
        id: `bc_a_${room.seq++}`,
        sender,
        text,
        timeSec,
        badge,
        kind: 'audience',
        source: 'simulated',
      }),
    ];
  }

  /**
   * Tests and marks in one step: the set returned by add is truthy, so a key gives true once and
   * then false until the next reset.
   */
  private isUnseen(key: string): boolean {
    const { seen } = this.room;
    return !seen.has(key) && Boolean(seen.add(key));
  }

  private push(message: BroadcastChatMessage): BroadcastChatMessage {
    // Builds a new array, so a list handed out earlier keeps its content. The 41st message pushes
    // out the oldest.
    this.room.messages = [...this.room.messages, message].slice(-KEPT_MESSAGES);
    return message;
  }
}

function emptyRoom(script: ChatScript) {
  return {
    discourse: new DiscourseMemory(script),
    seen: new Set<string>(),
    messages: [] as readonly BroadcastChatMessage[],
    seq: 1,
    nowSec: 0,
    teamNames: SIDE_NAMES,
    rosterNames: [] as string[],
  };
}

/**
 * NoInfer lets the facts argument alone decide the type, so a template that needs a missing fact
 * does not compile.
 */
function fill<Facts>(group: readonly LineTemplate<NoInfer<Facts>>[], facts: Facts): string[] {
  return group.map((template) => template(facts));
}
