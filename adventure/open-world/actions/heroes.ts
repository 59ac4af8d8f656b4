/*
 * Changes which hero is played, the title he wears and the level of his skills. A switch of hero
 * first changes the world's state and then brings the scene, the other players' view, the panels
 * and the save into line with it. Titles and skills are saved only if the world accepts them.
 */
import { confirmChange, keepChange } from '#adventure/open-world/actions/changes';
import { leaveDuel } from '#adventure/open-world/actions/duels';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { SkillKey } from '#core/model/basics';
import { translate } from '#shared/text/translate';

export function switchWorldHero(open: OpenWorld, heroId: string): void {
  const { world, scene, claimer, keeper } = open;
  // A reward belongs to the hero who has earned it.
  if (claimer.pending || keeper.writer.unconfirmed?.claim) {
    open.notice('正在确认奖励，请稍候', 'One moment: your reward is on its way');
    return;
  }
  // Remembered before the switch, because the new hero may stand in another region.
  const { region } = world.player;
  if (heroId === world.player.heroId) return;
  // Must come before the switch, or the ring would hold the new hero back.
  leaveDuel(open);
  if (!world.switchHero(heroId)) return;
  // Read only now, so that both belong to the new hero; everything below relies on that.
  const { player, heroProfile } = world;
  open.controls.letGo();
  // Without the empty text, others would see the new hero in the skin of the former one.
  const skinId = open.setup.skinOf(player.heroId) ?? '';
  scene.player.swapAppearance(`hero_${player.heroId}`, player.heroId, skinId);
  open.socket.updatePlayerHero(player.heroId, skinId);
  // Not awaited: the switch goes on while the skills get ready.
  if (player.region === region) void scene.readySkills();
  scene.visuals?.spawnBurst('pillar', player.x, player.z, heroProfile.accentColor, 3, 0.65);
  open.publish();
  open.closePanel();
  open.save();
  const { nameZh } = heroProfile;
  open.notice(
    `⚔ 已切换独立角色：${nameZh} (Lv.${player.level} · ${Math.floor(player.gold)}G)`,
    `Switched Hero: ${translate(nameZh)} (Lv.${player.level})`,
  );
}

export function wearTitle(open: OpenWorld, titleId: string): void {
  if (!open.world.equipTitle(titleId)) return;
  keepChange(open);
}

export function levelUpSkill(open: OpenWorld, slot: SkillKey): void {
  if (!open.world.levelUpSkill(slot)) return;
  confirmChange(open);
}
