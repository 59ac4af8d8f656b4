/*
 * Renders the loading screen to static markup and checks which words appear for matches that are
 * played, watched or replayed. Each test writes a launch into the battle store first, because the
 * component reads its match from there. The stores are not reset in between. The last test also
 * fills the lobby's match, which takes precedence over a launch, so a test added after it would
 * have to clear that.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it } from 'vitest';
import { useAccount } from '#app/account/account-model';
import { useBattle } from '#app/battle/battle-model';
import { buildVsMatchPreview } from '#app/battle/launch/versus-preview';
import { useLobby } from '#app/shell/lobby-model';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { aiTierNames } from '#catalog/ai-tier-cards';
import { buildSpectatorMatchRoster } from '#core/bots/exhibitions/spectator-roster';
import { BattleLoading } from './battle-loading.tsx';

/**
 * Attributes vanish together with their tags, so a title has to be looked for in the markup
 * itself.
 */
const read = () => renderToStaticMarkup(<BattleLoading />).replace(/<[^>]+>/g, ' ');

it('shows who plays in an exhibition before that has begun', () => {
  // The screen takes name, hero, team and lane from this roster, but no spells. The title expected
  // below therefore depends on the spells derived from a lane.
  const { players, realmId } = buildSpectatorMatchRoster('dacheng', 999);
  const showcaseRoster = players.map((player) => ({ ...player, heroName: '' }));
  const launch = { kind: 'local', modeId: 'classic_5v5', aiTier: realmId, spectate: true, showcaseRoster };
  useBattle.setState({ launch: launch as BattleLaunchConfig });
  for (const { name } of players) expect(read()).toContain(name);
  expect(renderToStaticMarkup(<BattleLoading />)).toContain('title="惩戒"');
});

it('claims no difficulty of the bots in a film', () => {
  const showcaseRoster = [{ name: '玄霄', heroId: 'pk_jianxian', team: 'red' }];
  // The two launches differ only in their kind. Both lead to a red team without a local player,
  // which is where a difficulty may be shown.
  const readAs = (kind: string) => {
    const launch = { kind, modeId: 'classic_1v1', aiTier: 'normal', spectate: true, showcaseRoster };
    useBattle.setState({ launch: launch as BattleLaunchConfig });
    return read();
  };
  expect([readAs('local'), readAs('replay')].map((text) => text.includes('难度'))).toEqual([true, false]);
});

it('tells the difficulty that the bots of the doom mode have, whatever was chosen', () => {
  const showcaseRoster = [{ name: '玄霄', heroId: 'pk_jianxian', team: 'red' }];
  // The launch says novice, but the expected word is the name of the doom tier, so the mode must
  // outweigh the choice.
  const launch = { kind: 'local', modeId: 'doom', aiTier: 'novice', spectate: true, showcaseRoster };
  useBattle.setState({ launch: launch as BattleLaunchConfig });
  expect(read()).toContain(aiTierNames('doom')![0]);
});

it('tells players, and nobody who watches a film, how to walk', () => {
  // Both launches have a local hero, so the screen shows a combo in both. Only the kind decides
  // about the hint.
  const tells = (kind: string) => {
    useBattle.setState({
      launch: { kind, modeId: 'classic_1v1', localHeroId: 'lyra' } as BattleLaunchConfig,
    });
    return read().includes('右键移动');
  };
  expect([tells('local'), tells('replay')]).toEqual([true, false]);
});

it('shows the same players when a match is played again', () => {
  const pairing = {
    modeId: 'classic_3v3',
    localHeroId: 'lyra',
    localLane: 'bot' as const,
    spells: ['s_heal', 's_flash'],
    allyHeroes: ['kazar', 'libai'],
    allyLanes: ['top' as const, 'jungle' as const],
    enemyHeroes: ['vagner', 'orik', 'agis'],
    enemyLanes: ['bot' as const, 'top' as const, 'jungle' as const],
  };
  // Without a lobby match, the first reading builds its roster from the launch. The second takes
  // the one from the lobby. As lyra is the local hero, her combo is the tip, and the randomly
  // drawn one can't make the texts differ.
  useBattle.setState({ launch: { kind: 'local', ...pairing } as BattleLaunchConfig });
  const again = read();
  const { summonerName } = useAccount.getState().profile;
  useLobby.setState({ matchStart: buildVsMatchPreview(pairing, summonerName) });
  expect(again).toContain('青狮精');
  expect(again).toBe(read());
});
