/*
 * Takes one visitor through founding a sect and a second one through starting his own and then
 * joining the first. Their pages stay open side by side, so a promotion or a chat line on one
 * depends on what the other has just done. The first visitor then goes on alone to rewards, a gift
 * code, the bag and the match history. The match behind these is not played but settled directly
 * on the server, with both roles in it.
 */
import { type FoughtSeat, settleMatch } from '#server/matches/settlement';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/**
 * Two players join the same sect without reloading. One of them then collects the reward of a match and
 * reports the other.
 */
export const route: Route = {
  async walk(visitor) {
    await enterAsGuest(visitor);
    await visitor.press('宗门', 'Sect');
    // Both patterns are anchored, since the button that completes the founding, "Found now",
    // begins with the same English word.
    await visitor.press(/^开宗立派$/, /^Found$/);
    await visitor.page
      .getByLabel(visitor.say('宗门名号', 'Sect name'))
      .fill(visitor.say('青云门', 'Azure Gate'));
    await visitor.stop('found');
    await visitor.press('创立宗门', 'Found now');
    await visitor.see('(我)', '(Me)');

    // The companion comes after the sect exists, so that he can find it in the directory. His role
    // is also created second, which decides his seat in the match below.
    const friend = await visitor.companion();
    await enterAsGuest(friend);
    await friend.press('宗门', 'Sect');
    await friend.press(/^开宗立派$/, /^Found$/);
    await friend.page
      .getByLabel(friend.say('宗门名号', 'Sect name'))
      .fill(friend.say('天音寺', 'Temple Bell'));
    await friend.press('免费发起筹备', 'Gather 5');
    await friend.see('取消响应', 'Withdraw');
    await friend.stop('forming');
    await friend.press('仙门招新', 'Recruit');
    await friend.see('免审批直入', /· Instant Join/);
    await friend.stop('directory');
    await friend.press('加入宗门', /^Join$/);
    // The founder has somebody to promote only after the friend has joined, and his page was not
    // reloaded in between.
    await visitor.press('晋升职务', 'Promote');
    await visitor.stop('roster');
    await friend.press('传音', /^Chat$/);
    await friend.page
      .getByRole('dialog')
      .getByRole('textbox')
      .fill(friend.say('拜见宗主！', 'Greetings, Leader!'));
    await friend.press('发送', 'Send');
    await friend.see('拜见宗主！', 'Greetings, Leader!');
    // The founder opens the chat after the message was sent, so the line must reach him although
    // he was not looking at the chat then.
    await visitor.press('传音', /^Chat$/);
    await visitor.see('拜见宗主！', 'Greetings, Leader!');
    await visitor.stop('chat');
    await visitor.press('修行', 'Duties');
    await visitor.press('每日签到', 'Daily check-in');
    await visitor.press('捐 500', 'Donate 500');
    await visitor.stop('duties');
    await visitor.press('宗门天榜', 'Ranking');
    await visitor.stop('ranking');
    await walkEarnings(visitor);
  },
};

async function walkEarnings(visitor: Visitor): Promise<void> {
  // The match must be settled before the events are opened, because the rewards claimed below and
  // the entry in the history depend on it.
  settleMatchOfBoth(visitor);
  await visitor.press(/^活动/, /^Events/);
  await visitor.press('一键领取', 'Claim all');
  await visitor.see('奖励已成功入账', 'Reward claimed');
  // Each reward is claimed by itself.
  await visitor.see('已领', 'Done');
  await visitor.stop('claimed');
  await visitor.press('礼包口令', 'Gift codes');
  await visitor.page.getByRole('dialog').getByRole('textbox').fill('qiongsha');
  await visitor.press('立即兑换', 'Redeem');
  await visitor.see('兑换成功', 'Redeemed');
  await visitor.press(/^背包$/, /^Bag$/);
  await visitor.press('全部使用', 'Use all');
  await visitor.see('获得 金币×100', 'Received 100');
  await visitor.press(/^战绩$/, /^History$/);
  await visitor.press('KDA');
  await visitor.see('蓝方阵容', 'Blue Team');
  await visitor.stop('history');
  await visitor.press(/^举报$/, /^Report$/);
  await visitor.stop('report');
  await visitor.press('提交举报', 'Submit report');
  await visitor.see('天衡司已受理投诉', 'Report submitted');
}

function settleMatchOfBoth({ server: { server } }: Visitor): void {
  // Ordering by creation puts the visitor in seat 0 and the friend in seat 1, so both play for
  // blue, the winning side.
  const roles = server.db.all<{ id: string; name: string }>('SELECT id, name FROM roles ORDER BY created_at');
  const heroIds = [
    'pk_jianxian',
    'lyra',
    'orik',
    'libai',
    'vagner',
    'kazar',
    'agis',
    'kazim',
    'vespera',
    'lan_zephyr',
  ];
  // Seats without a role become bots with an empty name. The numbers fall with the seat: seat 0
  // has 11 kills, no deaths and 24,300 hero damage, while seat 9 has 2 kills, 9 deaths and 10,800.
  // A longer list would bring the kills down to zero at seat 11 and below it afterwards.
  const seats = heroIds.map(
    (heroId, seat): FoughtSeat => ({
      heroId,
      playerId: `seat_${seat}`,
      team: seat < 5 ? 'blue' : 'red',
      lane: 'mid',
      level: 14,
      cs: 120,
      roleId: roles[seat]?.id,
      playerName: roles[seat]?.name ?? '',
      isBot: !roles[seat],
      absentSec: 0,
      kills: 11 - seat,
      deaths: seat,
      assists: 6,
      gold: 9000,
      items: ['i_boot_zerk', 'i_ie', 'i_ga'],
      heroDamage: 24_300 - 1500 * seat,
      damageTaken: 15_000,
      buildingDamage: 2000,
    }),
  );
  const heading = { matchId: 'tour', modeId: 'match_5v5', mapMode: '5v5', ruleset: 'match', reason: 'nexus' };
  settleMatch(server, { ...heading, durationSec: 1105, winner: 'blue', seats });
}
