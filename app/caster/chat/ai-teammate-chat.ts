/*
 * Turns new kill-feed entries and the player's own messages into chat lines signed by other heroes
 * of the match. Snapshots enter through ingestHud, which considers each entry id once and lets
 * remarkOn word it, while reactToPlayerChat answers typed text. Both use the injected clock and
 * one DiscourseMemory but keep separate timestamps, so a reply does not delay the next remark.
 * Messages are returned to the caller.
 */
import { epicNameOf, isHeroKill, structureOf, zoneOf } from '#app/caster/chat/feed-words';
import { traitsMissingIn } from '#app/caster/facts/match-traits';
import { multiKillWord } from '#app/caster/facts/wording';
import { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import { drawFrom } from '#app/caster/script/bank';
import type { ChatScript } from '#app/caster/script/script';
import type { MapLayout } from '#core/model/map-layout';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import { DUMMY_SUBTYPE } from '#shared/wire/wire-enums';

export interface AllyChatMessage {
  sender: string;
  text: string;
  channel: 'team' | 'all';
}

const FRESH_SEC = 5.5;
/**
 * `remark` and `comfort` both count from the last automatic message, so comfort needs the longer
 * silence; `reply` counts from the last reply.
 */
const GAP_MS = { remark: 18_000, comfort: 32_000, reply: 5000 };
const FAR_BEHIND_KILLS = 3;

/** Lets the player's bots write in the team chat: they cheer, encourage and answer, but rarely. */
export class AiTeammateChat {
  private discourse: DiscourseMemory;
  private readonly seenKillIds = new Set<number>();
  private lastAutoChatWallMs = -Infinity;
  private lastReplyWallMs = -Infinity;

  constructor(
    private readonly map: MapLayout,
    private readonly wallMs: () => number,
    private script: ChatScript,
  ) {
    this.discourse = new DiscourseMemory(script);
  }

  /**
   * The memory starts anew with the script, while seen kills and both timers stay, so entries
   * still in the feed are not remarked on again.
   */
  setScript(script: ChatScript): void {
    this.script = script;
    this.discourse = new DiscourseMemory(script);
  }

  ingestHud(hud: HudSnapshot): AllyChatMessage[] {
    return hud.killFeed.flatMap((entry) => {
      if (this.seenKillIds.has(entry.id)) return [];
      // Marked before the other checks: an entry that arrives during the quiet time is dropped for
      // good, not postponed.
      this.seenKillIds.add(entry.id);
      const isFresh = Math.abs(hud.matchTimeSec - entry.timeSec) <= FRESH_SEC;
      // remarkOn comes last because it draws lines from the memory, and tellTeam needs at least
      // one ally to choose a sender from.
      const remark =
        isFresh && this.hasRested(GAP_MS.remark) && alliesOf(hud).length > 0 && this.remarkOn(entry, hud);
      // Set inside the loop, so a second fresh kill in the same snapshot already meets the quiet
      // time.
      if (remark) this.lastAutoChatWallMs = this.wallMs();
      return remark || [];
    });
  }

  reactToPlayerChat(text: string, hud: HudSnapshot): AllyChatMessage | undefined {
    const reply = this.script.allyReplies.find(({ words }) => words.test(text.trim()));
    if (!reply || this.wallMs() - this.lastReplyWallMs < GAP_MS.reply || alliesOf(hud).length === 0)
      return undefined;
    this.lastReplyWallMs = this.wallMs();
    return this.tellTeam(hud, this.discourse.pick(reply.topic, reply.lines, Math.round(hud.matchTimeSec)));
  }

  private remarkOn(entry: KillFeedEntry, hud: HudSnapshot): AllyChatMessage | undefined {
    const { kind, killerName: hero, victimName, multiKill } = entry;
    this.discourse.missing = traitsMissingIn(hud, this.map);
    const draw = drawFrom(this.script.allyLines, this.discourse, entry.id);
    const isOurs = entry.killerTeam === hud.viewerTeam;
    const cheer = (text: string) => this.tellTeam(hud, text, hero);
    if (isOurs && kind === 'tower')
      return cheer(
        draw('allyTowerPushCheer', {
          zone: zoneOf(this.map, entry) ?? this.script.crowdWords.sideLane,
          structure: structureOf(this.script, entry),
        }),
      );
    if (isOurs && (kind === 'dragon' || kind === 'baron'))
      return cheer(draw('allyEpicSecured', { epicName: epicNameOf(entry) }));
    if (!isHeroKill(entry)) return undefined;
    // Checked before first blood, so an entry that is both gets the multi-kill line.
    if (isOurs && multiKill >= 2)
      return cheer(draw('allyMultiKill', { hero, multiLabel: multiKillWord(this.script, multiKill) }));
    if (isOurs && entry.isFirstBlood) return cheer(draw('allyPraiseKill', { hero }));

    const isPlayers = (isOurs ? entry.killerEntityId : entry.victimEntityId) === hud.localHeroId;
    if (isPlayers && this.discourse.consumePairFlavor(entry.killerHeroId, entry.victimHeroId)) {
      // The sender is always the player's opponent and `victim` the player: if the player 我 kills
      // 丁, then 丁 writes and 我 is the name in the line.
      const [victim, sender] = isOurs ? [hero, victimName] : [victimName, hero];
      return { sender, text: draw('rivalAllChat', { victim }), channel: 'all' };
    }
    // Positive when the viewer's team is behind: with 4 blue and 7 red kills it is 3 for blue,
    // just enough for comfort, and -3 for red.
    const deficit = (hud.redKills - hud.blueKills) * (hud.viewerTeam === 'blue' ? 1 : -1);
    const needsHeart = !isOurs && deficit >= FAR_BEHIND_KILLS && this.hasRested(GAP_MS.comfort);
    return needsHeart ? this.tellTeam(hud, draw('allyEncourage', {}), victimName) : undefined;
  }

  /** Bots do not praise or comfort themselves if another one can. */
  private tellTeam(hud: HudSnapshot, text: string, aboutName?: string): AllyChatMessage {
    const allies = alliesOf(hud);
    const others = allies.filter(({ alive, name }) => alive && name !== aboutName);
    // If no other ally is alive, the choice falls back to all allies, including the dead and the
    // one the text is about.
    return {
      sender: this.discourse.pick('ai_ally', others.length > 0 ? others : allies).name,
      text,
      channel: 'team',
    };
  }

  private hasRested(gapMs: number): boolean {
    return this.wallMs() - this.lastAutoChatWallMs >= gapMs;
  }
}

function alliesOf({ rosterHeroes, units, viewerTeam, localHeroId }: HudSnapshot) {
  return (rosterHeroes ?? units).filter(
    ({ id, kind, subType, team }) =>
      kind === 'hero' && subType !== DUMMY_SUBTYPE && team === viewerTeam && id !== localHeroId,
  );
}
