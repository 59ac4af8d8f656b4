/*
 * Checks which announcer lines and which stinger follow from a kill or from the fall of the first
 * tower. Each kill case overrides a few facts of a base kill, compares the chosen ids and
 * priorities as one string, and then looks up the stinger of the first line.
 */
import { expect, test } from 'vitest';
import {
  announcementToStingerCue,
  type KillAnnouncementFacts,
  selectKillAnnouncement,
  selectStructureAnnouncement,
} from '#client/battle-audio/announcer-choice';
import { resolveAnnouncementText } from '#client/battle-audio/announcer-texts';

const MY_KILL: KillAnnouncementFacts = {
  viewerTeam: 'blue',
  isSpectate: false,
  localHeroId: 1,
  killerId: 1,
  killerTeam: 'blue',
  killerIsHero: true,
  victimId: 2,
  victimTeam: 'red',
  multiKill: 1,
  streak: 1,
  isFirstBlood: false,
  isShutdown: false,
  isExecuted: false,
  isAce: false,
};
/**
 * Spread over the base facts, this swaps the roles: the local hero 1 of blue dies to hero 2 of
 * red.
 */
const MY_DEATH = { killerId: 2, killerTeam: 'red', victimId: 1, victimTeam: 'blue' } as const;

// The cases also cover the upper limits. A multi kill of 6 is still a penta kill, with 4 + 6 cut
// to priority 9, and a streak of 9 counts as 8, which gives 5 + 2 = 7.
test.each<[Partial<KillAnnouncementFacts>, string, string]>([
  [{}, 'self_kill 5', 'kill'],
  [{ killerId: 3 }, 'enemy_slain 4', 'kill'],
  [{ isFirstBlood: true, isAce: true }, 'first_blood 8, ace 8', 'stinger_first_blood'],
  [{ multiKill: 6 }, 'penta_kill 9', 'stinger_penta_kill'],
  [{ streak: 9 }, 'self_legendary 7', 'multikill'],
  [{ isShutdown: true, streak: 3 }, 'shutdown 7', 'stinger_shutdown'],
  [{ ...MY_DEATH, isAce: true }, 'self_slain 5, ally_ace 6', 'announcer_loss_toll'],
  [{ ...MY_DEATH, streak: 5 }, 'enemy_unstoppable 6', 'announcer_loss_toll'],
  [{ ...MY_DEATH, multiKill: 3 }, 'enemy_triple_kill 7', 'announcer_loss_toll'],
  [{ ...MY_DEATH, multiKill: 3, isSpectate: true }, 'red_triple_kill 7', 'stinger_triple_kill'],
  [{ ...MY_DEATH, multiKill: 3, killerIsHero: false }, 'self_executed 5', 'announcer_loss_toll'],
  [
    { ...MY_DEATH, killerTeam: 'neutral', isExecuted: true, isAce: true, isSpectate: true },
    'executed 4, red_ace 5',
    'kill',
  ],
])('a kill with %j is "%s"', (facts, expected, stinger) => {
  const lines = selectKillAnnouncement({ ...MY_KILL, ...facts });
  // The order is compared too, so the ace has to come after its kill.
  expect(lines.map(({ id, priority }) => `${id} ${priority}`).join(', ')).toBe(expected);
  expect(announcementToStingerCue(lines[0]!.id)).toBe(stinger);
  for (const { id } of lines) expect(resolveAnnouncementText(id, 'zh-CN')).not.toBe('');
});

test.each([
  ['blue', false, 'ally_first_tower', 'announcer_loss_toll'],
  ['red', false, 'enemy_first_tower', 'tower_fall'],
  ['red', true, 'first_tower', 'tower_fall'],
] as const)('the first tower, a %s one (spectating: %s), is %s', (structureTeam, isSpectate, id, stinger) => {
  const facts = {
    viewerTeam: 'blue',
    structureTeam,
    isSpectate,
    isInhibitor: false,
    isFirstTower: true,
  } as const;
  expect(selectStructureAnnouncement(facts)).toEqual({ id, priority: 7 });
  expect(announcementToStingerCue(id)).toBe(stinger);
});
