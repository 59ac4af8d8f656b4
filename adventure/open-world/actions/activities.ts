/*
 * Starts, refreshes and reports world activities, and switches quest practice on and off. The
 * world decides whether a start or stop succeeds, and only then are controls, panels and notices
 * adjusted. Results are kept with the world first and then sent to the account, if there is one.
 */
import { keepChange } from '#adventure/open-world/actions/changes';
import { leaveDuel } from '#adventure/open-world/actions/duels';
import { mustRiseFirst } from '#adventure/open-world/actions/interaction';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { SHARED_EVENT_KINDS } from '#adventure/visit/world-messages';
import { activityRecordOf } from '#adventure/visit/world-requests';
import { activitiesById } from '#adventure/world/catalog/activities';
import { worldQuests } from '#adventure/world/catalog/quests';
import { chestPlaceOf } from '#adventure/world/state/activities/sky-chest';
import type { ActivitySummary } from '#adventure/world/state/world-records';
import { translate } from '#shared/text/translate';
import { plural } from '#ui/language/amounts';

export function startWorldActivity(open: OpenWorld, id: string): void {
  const { world, socket, controls, scene } = open;
  if (mustRiseFirst(open)) return;
  leaveDuel(open);
  if (!world.startActivity(id)) return;
  // Taken up now, the challenge would end the activity without a reward.
  if (open.challengeId) socket.sendDuelRespond(open.challengeId, false);
  // Cleared only now, because declining needs the id.
  open.challengeId = null;
  // Other kinds give undefined here and are not announced to the server, nor are shared ones while
  // offline.
  const shared = SHARED_EVENT_KINDS.find((kind) => kind === id);
  if (shared && socket.getStatus().mode === 'online') socket.sendEventStart(shared);
  open.closePanel();
  open.publish();
  const chest = chestPlaceOf(world.activity);
  if (chest) {
    controls.walkTo(chest);
    scene.visuals?.showMoveMarker(chest.x, chest.z);
  }
  open.notice(`🎯 奇遇已开启：${world.activity?.nameZh ?? ''}`, 'Activity Started!');
}

/** In the dojo activity, everything is ready immediately and has short cooldowns. */
export function refreshDojo(open: OpenWorld): void {
  const { world } = open;
  world.resetDojoCooldowns();
  if (world.activity) world.activity.dojoInfiniteCd = true;
  open.publish();
}

/** Shows the result of an activity and reports it to the server. */
export function reportActivity(open: OpenWorld, summary: ActivitySummary): void {
  const { world, setup } = open;
  const { kind, nameZh, rank, score, detailZh } = summary;
  open.notice(
    `${nameZh} · ${rank} · ${score} 分 · ${detailZh}`,
    `${activitiesById.get(kind)!.nameEn} · ${rank} · ${plural(score, 'point')} · ${translate(detailZh)}`,
  );
  // Kept before the report below, whose failure therefore only leads to a notice.
  keepChange(open);
  if (!setup.cloud) return;
  // Starting from a resolved promise sends errors thrown by `use()` or while building the record
  // to the same catch as failed requests. Nobody waits for the outcome.
  Promise.resolve()
    .then(() => setup.cloud?.use().worldRecordActivity(activityRecordOf(summary, world.player)))
    .catch(() => open.notice('奇遇成绩同步失败', "Your score couldn't be saved"));
}

/** Starts a practice run of a finished quest; without a quest id, ends the current one. */
export function toggleQuestPractice(open: OpenWorld, questId?: string): void {
  const { world, controls, ring, setup } = open;
  if (questId) {
    if (setup.cloud || world.onlineAuthoritative) {
      open.notice('仅单机漫游可复练', 'Practice is available offline only');
      return;
    }
    // An unknown quest has no region, so it does not count as local.
    const isLocal = worldQuests.get(questId)?.region === world.player.region;
    // The drill is started by the last condition, so it cannot begin when the quest is elsewhere
    // or a duel is on.
    if (!isLocal || ring.duel || !world.startQuestReplayDrill(questId)) {
      open.notice(
        '请在存活、无切磋或奇遇时复练本区已完成任务',
        'Finish your current encounter before practicing a completed local quest',
      );
      return;
    }
  } else if (!world.stopQuestReplayDrill()) return;
  // Both starting and ending get here. A walk or target chosen before the switch must not carry
  // over.
  controls.letGo();
  controls.select(null);
  open.closePanel();
  open.publish();
  if (questId) open.notice('已进入复练，不发放奖励', 'Practice started without rewards');
  else open.notice('已返回原位置', 'Returned to your previous position');
}
